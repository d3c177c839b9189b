#include "app/devtools/gm/DevelopPanel.h"
#include "app/devtools/Gate.h"
#include "app/devtools/LockedList.h"
#include "core/Lua.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/ui/Controls.h"
#include "engine/ui/UiText.h"
#include "game/ui/dialogs/Loading.h"
#include "game/ui/widgets/Panels.h"
#include "game/ui/widgets/input/DragMovers.h"
#include <algorithm>
#include <atomic>

REGISTER(Game::DevelopPanel, Game::DevelopPanel::LogMessage)
SCRIPT_LIMITS(Game::DevelopPanel).NotNull("listUpdateData", {1});

namespace Game {
using namespace Engine;

namespace {
constexpr std::size_t MaxErrors = 1000;
constexpr float LongestTapSeconds = 2;
constexpr float LongestTapDistance = 50;

// Errors that testers need not see.
constexpr std::string_view Known[] = {"dontupdate", "_MainTex", "wwisedata/", "Sub-emitters must be", "not use pool!!"};

thread_local bool isRefreshing = false; // errors of the refresh itself cause no other one
} // namespace

struct DevelopPanel::Store {
    DevTools::LockedList<std::shared_ptr<LogMessage>> messages{MaxErrors};
    std::atomic<int> count = 0;        // since the list was cleared
    std::atomic<bool> isDirty = false; // the window has not heard of the newest

    void Add(std::string_view content, std::string_view traceBack, Kind type) {
        const auto isIn = [content](std::string_view part) { return content.find(part) != content.npos; };
        if (type != Kind::Error || std::ranges::any_of(Known, isIn)) return;

        const int index = count++;
        messages.Add(std::make_shared<LogMessage>(LogMessage{
            std::string(content), Text::Format("{0}. {1}\n\n{2}", index, content, traceBack), Kind::Error, index}));
        if (!isRefreshing) isDirty = true;
    }
};

void DevelopPanel::OpenBubble(const std::string& newCode) {
    if (!Bubble) {
        if (!DevTools::Allow("The log bubble")) return;
        Bubble = Panels::Instantiate(UI_LogBubble);
        if (!Bubble) return;
        Scene::Survive(Bubble);
        ins = Bubble->GetOrAdd<DevelopPanel>();
    }
    Bubble->SetActive(true);
    code = newCode;

    const auto button = Panels::Part<Button>(Bubble, "Panel/Button");
    button->OnClick().Clear();
    button->OnClick().Add({ins, [button] {
                               const auto drag = button->Object()->Get<UIDrag>();
                               const bool isTap = !drag || (drag->GetPointerTimerInterval() <= LongestTapSeconds &&
                                                            drag->GetDragDistance() <= LongestTapDistance);
                               if (isTap) OpenPanel();
                           }});
}

void DevelopPanel::OpenPanel() { Game::Lua::Call("UI.Open", "UI_DevelopLog", code); }

void DevelopPanel::Destroy() {
    if (Bubble) Scene::Destroy(Bubble);
    Bubble = nullptr;
    ins = nullptr;
}

void DevelopPanel::ClearLog() {
    if (!ins) return;
    ins->store->messages.Clear();
    ins->store->count = 0;
}

DevelopPanel::Messages DevelopPanel::GetLogList() {
    if (!ins) return {};
    const auto messages = ins->store->messages.Copy();
    return {messages.begin(), messages.end()};
}

std::string DevelopPanel::GetTrackBack(int index) {
    const Messages messages = GetLogList();
    return index >= 0 && index < std::ssize(messages) ? messages[index]->traceBack : "";
}

void DevelopPanel::listUpdateData(const ObjectPtr& row, const std::shared_ptr<LogMessage>& message) {
    Panels::Part<UiText>(row, "Content/Name/Text")->SetText(message->content);
    auto& clicks = Panels::Part<Button>(row, "Content")->OnClick();
    clicks.Clear();
    clicks.Add({this, [this, message] { ShowTrackBack(message->traceBack); }});
}

void DevelopPanel::ShowTrackBack(const std::string& text) {
    if (!PnlInfo) return;
    Panels::Part<UiText>(PnlInfo, "Content/Scroll/Text")->SetText(text);
    Panels::Part<UiText>(PnlInfo, "Content/Options/Btn/Text")->SetText("复制");
    PnlInfo->SetActive(true);
}

void DevelopPanel::CloseLoading() { Loading::Destroy(); }

void DevelopPanel::LogCallback(std::string_view content, std::string_view traceBack, Kind type) {
    if (ins && type == Kind::Error) ins->OnLogCallback(content, traceBack, type);
}

void DevelopPanel::OnLogCallback(std::string_view content, std::string_view traceBack, Kind type) {
    if (store) store->Add(content, traceBack, type);
}

void DevelopPanel::Created() {
    store = std::make_shared<Store>();
    if (!DevTools::Admit(*this)) return;
    listener = Log::Listener([kept = store](std::string_view content, std::string_view trace, Kind type) {
        kept->Add(content, trace, type);
    });
}

void DevelopPanel::Frame() {
    if (!store->isDirty.exchange(false)) return;
    isRefreshing = true;
    Log::Guard("UI_DevelopLog", [] { Game::Lua::Call("UI.Call", "UI_DevelopLog", "RefreshScroll"); });
    isRefreshing = false;
}

void DevelopPanel::Destroyed() { listener.Remove(); }
} // namespace Game
