// The entry screen's permission prompts and launch notices.
#include "app/startup/App.h"
#include "app/startup/entry/Entry.h"
#include "app/startup/entry/NoticeNode.h"
#include "app/startup/versions/UpdaterDB.h"
#include "core/Logger.h"
#include "engine/ui/Controls.h"
#include "engine/ui/UiText.h"
#include "game/config/settings/Localization.h"
#include "game/package/PackageInfo.h"
#include "game/package/PermissionManager.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"

namespace Game::Update {
using Engine::Routine, Engine::Seconds, Engine::Until;
using enum LangType;

namespace {
// What the updaters' store remembers of the explanation.
constexpr int PromptShown = 1;
// CheckShowPermission compares only with PromptShown, so a stored 2 merely stops the repeat on
// later starts; a first start can still ask.
constexpr int PromptAnswered = 2;

constexpr float ChineseLogoSeconds = 2.5f;
constexpr float NoticeSeconds = 3;
constexpr float PromptPauseSeconds = 0.1f;
constexpr float SystemPromptSeconds = 0.4f;

// Reads PackageInfo::Instance without a null check, which is why ShowNotice waits for the instance
// before anything else.
bool IsLanguage(std::initializer_list<LangType> languages) {
    return Utils::IsContains(languages, PackageInfo::Instance->langType);
}

void Report(const std::string& event) { App::AppFlysEventKR(event, event); }

// Gives null both when there is no entry manager and when the flow stands at another node.
// ShowNotice therefore asks again after its waits instead of keeping the pointer.
std::shared_ptr<NoticeNode> CurrentNoticeNode() {
    return EntryMgr::Ins ? std::dynamic_pointer_cast<NoticeNode>(EntryMgr::Ins->GetCurNode()) : nullptr;
}

void SetTip(const Entry::ObjectPtr& panel, std::string_view path, std::string_view tip) {
    Entry::SetText(panel->Child(path), TipLoad::Get(tip));
}

// The old handlers must go first because the same button serves several prompts. Btn1 of the
// Japanese Pn1 first leads to ShowPermissionConfirm and later quits the game; without Clear one
// click would do both.
void SetButton(const Entry::ObjectPtr& panel, const std::string& path, std::string_view tip,
               const Entry::Action& onClick) {
    SetTip(panel, path + "/Text", tip);
    auto& clicks = Panels::Part<Engine::Button>(panel, path)->OnClick();
    clicks.Clear();
    clicks.Add(onClick);
}
} // namespace

// Runs the prompts first and the timed pictures second, and reports the end of each part to the
// notice node. With no prompt to answer, zh_CN takes 2.5 + 3 + 3 = 8.5 seconds, zh_TC 3 and the
// other languages 6.
Routine Entry::ShowNotice() {
    co_await Until([] { return PackageInfo::Instance != nullptr; });
    if (IsBarBare()) Panels::Show(Object()->Child("PnlBG/BgProgress"), false);
    if (IsLanguage({zh_CN})) {
        co_await Seconds(ChineseLogoSeconds);
        SetBg("Texture/Launch/bg_start2_Mul");
    }
    if (isFirstStartup) {
        Report("gameevent_11");
        App::AppFlysEventKR("af_install", "gameevent_11");
    }

    if (CheckShowPermission()) co_await WaitForPermissionPrompt();
    // Unlike the explanation above, this is not tied to the first start. Where the permission is
    // already held, its loop ends before the first round.
    if (IsLanguage({zh_TC, ja_JP, ko_KR})) co_await EnumAnroidOriginalPermission();
    if (const auto node = CurrentNoticeNode()) node->SetPermissionEnd();

    co_await Seconds(NoticeSeconds);
    SetBg("Texture/Launch/bg_LaunchTip_JP");
    if (!IsLanguage({zh_TC})) co_await Seconds(NoticeSeconds);
    if (const auto node = CurrentNoticeNode()) node->SetNoticeEnd();
}

// A stored PromptShown means that a prompt was begun and never closed, so it is due again in
// whatever language. Otherwise a first start is needed: Korean asks on every platform, zh_TC and
// ja_JP on Android.
bool Entry::CheckShowPermission() const {
    if (UpdaterDB::GetCheckPermissionFlag() == PromptShown) return true;
    return isFirstStartup && (IsLanguage({ko_KR}) || (IsLanguage({zh_TC, ja_JP}) && Utils::IsAndroid()));
}

Routine Entry::WaitForPermissionPrompt() {
    // Must come before ShowPermission, which sets the flag itself when it has nothing to show.
    // Cleared afterwards, the wait below would never end.
    permissionOK = false;
    ShowPermission();
    co_await Until([this] { return permissionOK; });
}

void Entry::ShowPermission() {
    // Stored before the player answers, so that a game closed in the middle of the prompt finds 1
    // at its next start and asks again.
    UpdaterDB::SetCheckPermissionFlag(PromptShown);
    executedShowPermission = true;

    const bool isJapanese = IsLanguage({ja_JP});
    transRoot = Object()->Child(isJapanese ? "PnlBG/Popup" : "PnlBG/PopupKR");
    // With no popup to click, or in a language outside this list, the waiting routine is released
    // at once. The stored flag then stays at PromptShown.
    if (!transRoot || !IsLanguage({ja_JP, ko_KR, en_US, zh_TC})) {
        permissionOK = true;
        return;
    }

    transRoot->SetActive(true);
    objPnl1 = Panels::Part(transRoot, "Pn1");
    if (isJapanese) {
        objPnl2 = Panels::Part(transRoot, "Pnl2");
        ShowPermissionNotice();
    } else {
        ShowPermissionKR(objPnl1);
    }
    Report("gameevent_21");
}

void Entry::ShowPermissionNotice() {
    objPnl1->SetActive(true);
    objPnl2->SetActive(false);
    SetTip(objPnl1, "Text", "Tip29");
    SetTip(objPnl1, "Title", "Tip28");
    SetButton(objPnl1, "Btn1", "Tip30", {this, &Entry::ShowPermissionConfirm});
}

// In Japanese the last line closes the popup within the same click, so the first page's button
// already ends the prompt.
void Entry::ShowPermissionConfirm() {
    objPnl1->SetActive(false);
    objPnl2->SetActive(true);
    SetTip(objPnl2, "Text", "Tip31");
    SetButton(objPnl2, "Buttons/Btn1", "Tip32", {this, &Entry::ClosePermission});
    SetButton(objPnl2, "Buttons/Btn2", "Tip33", {this, &Entry::ShowPermissionNotice});
    if (IsLanguage({ja_JP})) ClosePermission();
}

void Entry::ShowPermissionKR(const ObjectPtr& root) {
    SetTip(root, "Text", "Tip31");
    SetButton(root, "Btn1", "Tip32", {this, &Entry::ClosePermission});
}

void Entry::ClosePermission() {
    // A second call finds the popup switched off and changes nothing, so the answer is stored once
    // for each showing.
    if (!transRoot || !transRoot->IsSwitchedOn()) return;
    transRoot->SetActive(false);
    permissionOK = true;
    UpdaterDB::SetCheckPermissionFlag(PromptAnswered);
}

// A missing object or one without a UiText is passed over silently, so callers can hand in the
// result of Child unchecked.
void Entry::SetText(const ObjectPtr& trans, const std::string& content) {
    if (const auto text = trans ? trans->Get<Engine::UiText>() : nullptr) text->SetText(content);
}

// Borrows the first page of the Japanese popup for any language. Without that page callOnClick
// runs immediately, since a routine may be waiting for what it sets.
void Entry::ShowPermissionRefuseNoDisplay(const Action& callOnClick, const std::string& tipText,
                                          const std::string& tipTitle, const std::string& tipButton) {
    const ObjectPtr popup = Object()->Child("PnlBG/Popup");
    const ObjectPtr panel = popup ? popup->Child("Pn1") : nullptr;
    if (!panel) {
        callOnClick();
        return;
    }

    popup->SetActive(true);
    panel->SetActive(true);
    Panels::Show(popup->Child("Pnl2"), false);
    SetTip(panel, "Text", tipText);
    SetTip(panel, "Title", tipTitle);
    // The popup and the action are captured by value because the click comes after this method has
    // returned.
    SetButton(panel, "Btn1", tipButton, [popup, callOnClick] {
        popup->SetActive(false);
        callOnClick();
    });
}

void Entry::ShowRefusedForGood() {
    if (IsLanguage({ja_JP})) {
        ShowPermissionRefuseNoDisplay(&Utils::QuitGame, "Tip35", "Tip28", "Tip30");
        return;
    }

    const auto openSettings = [this] {
        PermissionManager::GotoSystemPermissionUI();
        // Set on leaving for the settings, whatever the player does there. The loop in
        // EnumAnroidOriginalPermission then tests the permission again and starts another round if
        // it is still lacking.
        permissionOK = true;
    };
    ShowPermissionRefuseNoDisplay({this, openSettings}, "Tip35", "Tip24", "Tip14");
}

// Repeats explanation, system request and check until the permission is held. Each refusal shows a
// panel, and its button sets permissionOK to begin the next round, or quits the game.
Routine Entry::EnumAnroidOriginalPermission() {
    if (!IsLanguage({zh_TC, en_US, ko_KR, ja_JP})) co_return;

    const std::string permission(PermissionManager::StoragePermission);
    while (!PermissionManager::HasUserAuthorizedPermission(permission)) {
        // Reached when ShowNotice has skipped the explanation, as on a later start. ShowPermission
        // sets executedShowPermission, so this holds in the first round at most.
        if (!executedShowPermission) co_await WaitForPermissionPrompt();

        co_await Seconds(PromptPauseSeconds);
        Report("gameevent_22");
        PermissionManager::RequestPermission(permission);
        co_await Seconds(SystemPromptSeconds);
        if (PermissionManager::HasUserAuthorizedPermission(permission)) {
            Report("gameevent_23");
            co_return;
        }

        co_await Seconds(PromptPauseSeconds);
        // Cleared before either branch, because both can set it at once when their popup is
        // missing.
        permissionOK = false;
        // After a refusal Android answers true while it would still show its own dialog, and false
        // once the player has barred further questions. Only the system settings can help then.
        if (PermissionManager::shouldShowRequestPermissionRationale(permission)) {
            Report("gameevent_24");
            ShowPermission();
        } else {
            Report("gameevent_25");
            ShowRefusedForGood();
        }
        Logger::Info("refuse permission.");
        co_await Until([this] { return permissionOK; });
    }
}
} // namespace Game::Update
