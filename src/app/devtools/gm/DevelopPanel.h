#pragma once
#include "engine/io/LogListener.h"
#include "engine/scene/Component.h"
#include <memory>
#include <string>
#include <vector>

namespace Engine {
class Button;
}

namespace Game {
// A bubble that testers can drag about. It collects errors; a tap opens the scripts' window "UI_DevelopLog", which
// lists them by the methods of this class.
class DevelopPanel : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using ButtonPtr = Engine::Ref<Engine::Button>;
    using Kind = Engine::Log::Kind;

    struct LogMessage {
        std::string content;
        std::string traceBack; // number, content and stack trace
        Kind type = Kind::Log;
        int index = 0;

        DESCRIBE(LogMessage, (), content, traceBack, type, index)
    };

    using Messages = std::vector<std::shared_ptr<LogMessage>>;

    static constexpr std::string_view UI_Develop = "UI/UI_DevelopLog.prefab";
    static constexpr std::string_view UI_LogBubble = "UI/UI_LogBubble.prefab";

    static inline ObjectPtr Bubble;
    static inline Engine::Ref<DevelopPanel> ins;
    static inline std::string code; // goes on to the window

    // Both open the bubble.
    static void Init(const std::string& code) { OpenBubble(code); }

    static void OpenBubble(const std::string& code);
    static void OpenPanel();
    static void Destroy();

    static void ClearLog();
    static Messages GetLogList();
    static std::string GetTrackBack(int index);

    // Of the window; set in the template, and wired by the window's script.
    ObjectPtr PnlInfo;
    ButtonPtr Reset;
    ButtonPtr BtnVoice;
    ButtonPtr BtnLoading;
    ButtonPtr ClosePnlInfo;
    ButtonPtr BtnCopyTxt;

    // Fills a row of the window.
    void listUpdateData(const ObjectPtr& row, const std::shared_ptr<LogMessage>& message);
    void ShowTrackBack(const std::string& text);
    void CloseLoading();

    bool CheckKey(const std::string& key) const { return false; }

    static void LogCallback(std::string_view content, std::string_view traceBack, Kind type);
    // Any thread may call.
    void OnLogCallback(std::string_view content, std::string_view traceBack, Kind type);

    void Created() override;
    void Frame() override;
    void Destroyed() override;

  private:
    struct Store;

    std::shared_ptr<Store> store; // shared with the listener, which other threads run
    Engine::Log::Listener listener;

    DESCRIBE_CLASS(DevelopPanel, (Engine::Component)) {
        MEMBERS(DevelopPanel, Bubble, ins, code, PnlInfo, Reset, BtnVoice, BtnLoading, ClosePnlInfo, BtnCopyTxt, Init,
                OpenBubble, OpenPanel, ClearLog, GetLogList, GetTrackBack, listUpdateData, ShowTrackBack, CloseLoading,
                CheckKey, LogCallback, OnLogCallback)
        d.Member("Destroy", Engine::Overload<void()>(&DevelopPanel::Destroy));
        d.Constant("UI_Develop", UI_Develop);
        d.Constant("UI_LogBubble", UI_LogBubble);
    }
};
} // namespace Game
