/*
 * Keeps one bubble that is created on the first Open and afterwards shown or hidden. Each physics
 * step reads the byte counts of the background download and writes the percentage. A tap, told
 * from a drag by time and distance, opens the download screen through Lua.
 */
#include "app/startup/UI_DownloadBubble.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/bundles/BuildBundleDownload.h"
#include "app/startup/bundles/BuildBundleMgr.h"
#include "core/Lua.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/ui/Controls.h"
#include "engine/ui/UiText.h"
#include "game/online/FightConfig.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/widgets/Panels.h"
#include "game/ui/widgets/input/DragMovers.h"

REGISTER(Game::UI_DownloadBubble)

using namespace Engine;

namespace Game {
constexpr std::string_view ButtonPart = "Panel/Button";

// A longer or farther press was a drag.
constexpr float MaxTapSeconds = 2;
constexpr float MaxTapDistance = 50;

// Gives null until both the entry and its bundle manager exist.
static std::shared_ptr<Update::BuildBundleDownload> Download() {
    const auto& entry = Update::EntryMgr::Ins;
    return entry && entry->buildBundleMgr ? entry->buildBundleMgr->downloadHandler() : nullptr;
}

void UI_DownloadBubble::Open() {
    if (Online::FightConfig::IsServer()) return;
    if (!ins) {
        const Ref<SceneObject> bubble = Panels::Instantiate("UI/UI_DownloadBubble.prefab");
        CanvasCamera::ShowPanel(bubble);
        if (bubble) ins = bubble->GetOrAdd<UI_DownloadBubble>();
    }
    Panels::Show(ins, true);
}

void UI_DownloadBubble::Close() { Panels::Show(ins, false); }

void UI_DownloadBubble::Started() {
    txtProgress = Panels::Part<UiText>(Object(), "Panel/Button/Progress");
    txtProgress->SetText("0%");
    Panels::Part<Button>(Object(), ButtonPart)->OnClick().Add(this, &UI_DownloadBubble::OnClick);
}

void UI_DownloadBubble::OnClick() const {
    // A button without a UIDrag takes each click as a tap.
    const Ref<UIDrag> drag = Panels::Part(Object(), ButtonPart)->Get<UIDrag>();
    if (drag && (drag->GetPointerTimerInterval() > MaxTapSeconds || drag->GetDragDistance() > MaxTapDistance)) return;
    Lua::Call("UI.Open", "UI_DownloadRes");
}

void UI_DownloadBubble::PhysicsStep() {
    const auto download = Download();
    if (!download || download->needDownloadBytes <= 0) return;

    const double percent = 100.0 * download->CurrentDownloadBytes() / download->needDownloadBytes;
    // 50 of 200 bytes show as "25.0%". From 100 on the text is fixed, so a count beyond the total
    // never shows.
    txtProgress->SetText(percent >= 100 ? "100%" : Text::Format("{0:N1}%", percent));
}
} // namespace Game
