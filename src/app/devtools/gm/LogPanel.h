#pragma once
#include "engine/io/LogListener.h"
#include "engine/scene/Component.h"
#include <array>
#include <deque>
#include <string>

namespace Engine {
class Button;
class ScrollView;
class UiText;
} // namespace Engine

namespace Game {
// Shows the log on the device: 12 entries on a page, the newest first, with a filter for each kind.
class LogPanel : public Engine::Component {
  public:
    using Kind = Engine::Log::Kind;
    static constexpr int PageShow = 12;

    struct LogMessage {
        std::string Content; // with a colour by its kind
        std::string TraceBack;
        int nCount = 1; // how often it came
        Kind Type = Kind::Log;

        DESCRIBE(LogMessage, (), Content, TraceBack, nCount, Type)
    };

    // Stores an entry, unless the developers' tools are off. Any thread may call.
    static void OnLogCallback(std::string_view content, std::string_view traceBack, Kind type);

    // Returns a copy of all that is stored, the oldest first.
    static std::deque<LogMessage> AllMessages();

    void OnChangePageIndex(int change);
    int GetMaxPageIndex() const;
    // Takes the place of a stored entry, counted from 0.
    bool CheckItemShow(int index) const;
    void UpdateLogItems();
    void OnLogItemSelected(int index);
    void OnButtonClickClear();

    void Created() override;
    void Enabled() override;
    void Frame() override;

  private:
    struct LogInfo {
        Engine::Ref<Engine::SceneObject> obj;
        Engine::Ref<Engine::UiText> txtLog;
        Engine::Ref<Engine::UiText> txtCount;
        int index = -1; // of the entry that it shows
    };

    bool IsShown(const LogMessage& message) const;
    void BindPageButton(std::string_view name, int change);
    void BindToggle(std::string_view name, bool LogPanel::*flag);

    Engine::Ref<Engine::UiText> TxtContent;
    Engine::Ref<Engine::UiText> TxtCurPage;
    Engine::Ref<Engine::SceneObject> objInfo;
    Engine::Ref<Engine::ScrollView> scrollRect;
    std::array<LogInfo, PageShow> infos;
    bool bShowNormalLog = true;
    bool bShowWarningLog = true;
    bool bShowErrorLog = true;
    int nCurrentPageIndex = 1;
    float nextUpdateTime = 0; // game time

    DESCRIBE_CLASS(LogPanel, (Engine::Component)) {
        MEMBERS(LogPanel, OnChangePageIndex, GetMaxPageIndex, CheckItemShow, UpdateLogItems, OnLogItemSelected,
                OnButtonClickClear)
        d.Member(
            "OnLogCallback", +[](std::string_view content, std::string_view traceBack, Kind type) {
                OnLogCallback(content, traceBack, type);
            });
        d.Property(
            "AllMessages", +[] { return AllMessages(); });
        d.Constant("PageShow", PageShow);
    }
};
} // namespace Game
