/*
 * Keeps one reusable overlay up until its deadline passes or Hide is called. Show creates it on
 * first use and sets a new deadline; Frame watches the deadline and brings in the mask after a
 * delay. A reconnection outranks both, since Hide then leaves the overlay active.
 */
#include "game/ui/dialogs/Blocking.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "game/config/settings/Localization.h"
#include "game/fight/level/GameMode.h"
#include "game/maps/Map.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/RunState.h"
#include "game/utils/Utils.h"

REGISTER(Game::Blocking)

using namespace Engine;

namespace Game {
constexpr float MaskDelaySeconds = 1;

void Blocking::Show(float time, bool bForceHideMask) {
    if (RunState::IsServer() || MessageBox::IsReconnectShow()) return;
    if (Map::isFight() && !Map::isOnline() && !GameMode::IsEnd()) {
        Logger::Info("战斗过程中不显示blocking");
        return;
    }

    if (!ins) {
        const auto object = Panels::Instantiate("UI/UI_Blocking.prefab", CanvasCamera::Root());
        if (!object) return;
        object->SetName("UI_Blocking");
        CanvasCamera::ShowPanel(object);
        ins = Utils::CheckandBindComponent<Blocking>(object, /*bEnable=*/true);
    }

    ins->bForceHideMask = bForceHideMask;
    ins->Object()->SetActive(true);
    // A repeated Show takes the mask away and starts the delay anew, except during a reconnection.
    ins->ShowMask(ins->isReconn && !bForceHideMask);
    ins->nextCloseTime = Time::Real() + time;
    ins->showTime = 0;
}

void Blocking::Hide() {
    if (ins && !ins->isReconn) ins->Object()->SetActive(false);
}

bool Blocking::IsReconn() { return ins && ins->isReconn; }

void Blocking::SetIsReconn(bool value) {
    if (!ins) return;
    ins->isReconn = value;
    ins->ShowMask(value);
}

void Blocking::Started() {
    if (!mask) return;
    // Cleared first, so that one tap opens one message whatever was attached before.
    mask->OnClick().Clear();
    mask->OnClick().Add([] { MessageBox::Simple(Localization::Get("ui.blocking")); });
}

void Blocking::Frame() {
    // During a reconnection Hide has no effect, so this repeats each frame and closes the overlay
    // once the flag is cleared.
    if (Time::Real() >= nextCloseTime) {
        Hide();
        return;
    }

    showTime += Time::Delta();
    if (showTime > MaskDelaySeconds && !bForceHideMask) ShowMask(true);
}

void Blocking::ShowMask(bool show) { Panels::Show(mask, show); }
} // namespace Game
