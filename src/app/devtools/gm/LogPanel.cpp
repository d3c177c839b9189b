/*
 * Collects log entries in one mutex-guarded deque and shows a filtered page of them in a fixed set
 * of rows. OnLogCallback may run on any thread: it asks IsStoring, hands the entry to StoreMessage
 * and passes errors from the main thread to ShowInScripts as well. The buttons and toggles go
 * through OnChangePageIndex, which clamps the page and redraws the rows, while Frame redraws them
 * at intervals. The mutex is not recursive, so code that holds it must not call a method that
 * locks it again.
 */
#include "app/devtools/gm/LogPanel.h"
#include "app/devtools/Gate.h"
#include "app/devtools/gm/GM.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiText.h"
#include "game/maps/Map.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"
#include <atomic>
#include <mutex>

REGISTER(Game::LogPanel, Game::LogPanel::LogMessage)

namespace Game {
using namespace Engine;

namespace {
constexpr std::size_t MaxMessages = 10000; // the oldest go first
constexpr std::size_t RepeatsLookedAt = 12;
constexpr float RefreshSeconds = 2;
constexpr float ErrorViewDelay = 0.1f;

struct Store {
    std::mutex lock;
    std::deque<LogPanel::LogMessage> messages;
};

// Never destroyed: worker threads may log to the very end.
Store& TheStore() {
    static Store& store = *new Store;
    return store;
}

// Other threads must not read the package's settings, so they go by what the main thread has seen last.
bool IsStoring() {
    static std::atomic<bool> isEnabled = false;
    // Until the main thread has come through here once, other threads see false and their entries
    // are dropped.
    if (App::IsMainThread()) isEnabled = Utils::IsEnableGM();
    return isEnabled && Logger::GetLevel() > static_cast<int>(Logger::Level::None);
}

std::string Coloured(std::string_view content, Log::Kind type) {
    if (type == Log::Kind::Log) return std::string(content);
    return Text::Format("<color={0}>{1}</color>", type == Log::Kind::Warning ? "yellow" : "red", content);
}

// Counts a repeat on the known entry or appends a new one. The known entry keeps its place, so a
// repeat doesn't bring it back to the first page.
void StoreMessage(std::string_view content, std::string_view traceBack, Log::Kind type) {
    LogPanel::LogMessage message{Coloured(content, type), std::string(traceBack), 1, type};
    Store& store = TheStore();
    const std::lock_guard guard(store.lock);

    const std::size_t count = store.messages.size();
    // Taking the smaller number first keeps the unsigned subtraction from wrapping: with 5 entries
    // the search starts at 0, with 40 at 28.
    for (std::size_t i = count - std::min(count, RepeatsLookedAt); i < count; ++i) {
        LogPanel::LogMessage& known = store.messages[i];
        if (known.Type != type || known.Content != message.Content || known.TraceBack != message.TraceBack) continue;
        ++known.nCount;
        return;
    }

    if (count == MaxMessages) store.messages.pop_front();
    store.messages.push_back(std::move(message));
}

bool isTellingScripts = false; // errors of the view itself are not shown by it

void ShowInScripts(const std::string& content) {
    const bool isInGame = Map::current && Map::current->info && Map::type() != "Entry";
    if (!GM::ShowError || isTellingScripts || !isInGame) return;

    Timer::Add(ErrorViewDelay, [content] {
        isTellingScripts = true;
        Log::Guard("GM.view.showLogError", [&] { Game::Lua::Call("GM.view.showLogError", content); });
        isTellingScripts = false;
    });
}
} // namespace

void LogPanel::OnLogCallback(std::string_view content, std::string_view traceBack, Kind type) {
    if (!IsStoring()) return;
    StoreMessage(content, traceBack, type);
    if (type == Kind::Error && App::IsMainThread()) ShowInScripts(std::string(content));
}

// The copy is made before the guard is released, so callers can walk it without holding the lock.
std::deque<LogPanel::LogMessage> LogPanel::AllMessages() {
    const std::lock_guard guard(TheStore().lock);
    return TheStore().messages;
}

// The panel

void LogPanel::Created() {
    if (!DevTools::Admit(*this)) return;
    const auto grid = Panels::Part(Object(), "ObjLogs/ScrollRect/Mask/Grid");
    const auto row = Panels::Part(grid, "Template");
    for (LogInfo& info : infos) {
        info.obj = Utils::Clone(row, grid, /*active=*/false);
        info.txtLog = Panels::Part<UiText>(info.obj, "TxtLog");
        info.txtCount = Panels::Part<UiText>(info.obj, "TxtCount");
        // The elements of infos don't move, so the reference stays valid. The index is read at the
        // click, and is thus that of the entry the row shows by then.
        const auto select = [this, &info] { OnLogItemSelected(info.index); };
        Panels::Part<Button>(info.obj, "BtnInfo")->OnClick().Add({this, select});
    }
    row->SetActive(false);

    scrollRect = Panels::Part<ScrollView>(Object(), "ObjLogs/ScrollRect");
    objInfo = Panels::Part(Object(), "ObjLogInfo");
    TxtContent = Panels::Part<UiText>(Object(), "ObjLogInfo/ObjInfo/Region/TxtContent");
    TxtCurPage = Panels::Part<UiText>(Object(), "ObjLogs/Btns/ObjPage/TxtPage");
    objInfo->SetActive(false);

    Panels::Part<Button>(Object(), "ObjLogs/Btns/BtnClear")->OnClick().Add({this, &LogPanel::OnButtonClickClear});
    BindPageButton("BtnFirst", -50);
    BindPageButton("BtnPrePage", -1);
    BindPageButton("BtnNextPage", 1);
    BindPageButton("BtnLastPage", 50);
    BindToggle("ToggleNormal", &LogPanel::bShowNormalLog);
    BindToggle("ToggleWaring", &LogPanel::bShowWarningLog);
    BindToggle("ToggleError", &LogPanel::bShowErrorLog);
}

void LogPanel::BindPageButton(std::string_view name, int change) {
    const auto button = Panels::Part<Button>(Object(), "ObjLogs/Btns/" + std::string(name));
    button->OnClick().Add({this, [this, change] { OnChangePageIndex(change); }});
}

void LogPanel::BindToggle(std::string_view name, bool LogPanel::*flag) {
    const auto toggle = Panels::Part<Toggle>(Object(), "ObjLogs/ObjToggles/" + std::string(name));
    toggle->onValueChanged.Add({this, [this, flag](bool isOn) {
                                    this->*flag = isOn;
                                    // Another filter changes the number of pages, so a change of 0
                                    // clamps the current page anew and redraws.
                                    OnChangePageIndex(0);
                                }});
}

void LogPanel::Enabled() { OnChangePageIndex(0); }

void LogPanel::Frame() {
    // UpdateLogItems copies the whole store, so it runs about once in two seconds and not in each
    // frame. The page label isn't refreshed here.
    if (Time::Now() <= nextUpdateTime) return;
    nextUpdateTime = Time::Now() + RefreshSeconds;
    UpdateLogItems();
}

bool LogPanel::IsShown(const LogMessage& message) const {
    if (message.Type == Kind::Log) return bShowNormalLog;
    return message.Type == Kind::Warning ? bShowWarningLog : bShowErrorLog;
}

bool LogPanel::CheckItemShow(int index) const {
    const std::lock_guard guard(TheStore().lock);
    const auto& messages = TheStore().messages;
    return index >= 0 && index < std::ssize(messages) && IsShown(messages[index]);
}

int LogPanel::GetMaxPageIndex() const {
    const std::lock_guard guard(TheStore().lock);
    const auto count = std::ranges::count_if(TheStore().messages, [this](auto& message) { return IsShown(message); });
    // Rounds up: 24 shown entries give (24 + 11) / 12 = 2 pages, 25 give 3, and none give 0.
    return static_cast<int>((count + PageShow - 1) / PageShow);
}

void LogPanel::OnChangePageIndex(int change) {
    const int pages = GetMaxPageIndex();
    // The outer max wins, so the page stays 1 even when there are 0 pages. UpdateLogItems needs
    // that for a skip count that isn't negative.
    nCurrentPageIndex = std::max(1, std::min(nCurrentPageIndex + change, pages));
    UpdateLogItems();
    TxtCurPage->SetText(Text::Format("{0} / {1}", nCurrentPageIndex, pages));
    scrollRect->SetVerticalPosition(1);
}

void LogPanel::UpdateLogItems() {
    const std::deque<LogMessage> messages = AllMessages();
    int toSkip = PageShow * (nCurrentPageIndex - 1);
    std::size_t row = 0;
    for (int i = static_cast<int>(messages.size()) - 1; i >= 0 && row < infos.size(); --i) {
        // toSkip goes down only for entries that pass the filter, since || stops at the first true
        // operand. On page 2 it starts at 12, so the 13th shown entry from the end fills row 0.
        if (!IsShown(messages[i]) || toSkip-- > 0) continue;
        LogInfo& info = infos[row++];
        info.index = i;
        info.txtLog->SetText(Text::Format("{0}. {1}", i + 1, messages[i].Content));
        info.txtCount->SetText(std::to_string(messages[i].nCount));
        info.obj->SetActive(true);
    }
    for (; row < infos.size(); ++row) infos[row].obj->SetActive(false);
}

void LogPanel::OnLogItemSelected(int index) {
    const std::deque<LogMessage> messages = AllMessages();
    // The store may have been cleared since the row was drawn, and a row that was never filled has
    // index -1.
    if (index < 0 || index >= std::ssize(messages)) return;
    TxtContent->SetText(messages[index].Content + "\n" + messages[index].TraceBack);
    objInfo->SetActive(true);
}

void LogPanel::OnButtonClickClear() {
    {
        // The block releases the lock before OnChangePageIndex, which locks again in
        // GetMaxPageIndex and would otherwise deadlock.
        const std::lock_guard guard(TheStore().lock);
        TheStore().messages.clear();
    }
    OnChangePageIndex(-10000);
}
} // namespace Game
