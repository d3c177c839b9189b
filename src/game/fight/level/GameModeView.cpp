// Spectating, and the effects of the main camera.
#include "core/Lua.h"
#include "engine/render/Camera.h"
#include "engine/render/ImageEffect.h"
#include "engine/scene/Scene.h"
#include "game/camera/FightingCamera.h"
#include "game/effects/screen/CameraInverseRender.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/LocalStatus.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Online::FightConfig, Online::RoomPlayer;

std::shared_ptr<TeamFighting> GameMode::followTeam;

namespace {
// Follows this player's squad, or none, and tells the room server.
void Watch(const RoomPlayer* player) {
    // The shared_ptr keeps the watched squad alive until someone else is watched or ResetSettings
    // lets go of it.
    GameMode::followTeam = player ? player->team : nullptr;
    GameMode::LookPlayerName = player ? std::optional(player->GetName()) : std::nullopt;
    // Index 0 tells the server that nobody is watched, which fits because OnlineLookOther counts
    // players from 1. Without a local player only the two static fields change.
    if (const auto me = Fight::GetLocalPlayer()) me->localStatus->LocalLookOther().Update(player ? player->index : 0);
}

Ref<FightingCamera> LevelCamera() { return GameMode::instance ? GameMode::instance->fightCamera : nullptr; }

Ref<SceneObject> MainCameraObject() {
    const auto camera = GameMode::instance ? Utils::GetMainCamera() : nullptr;
    return camera ? camera->Object() : nullptr;
}
} // namespace

// Returns false, with nothing changed, unless this is an online client. True means the mode was
// set, not that somebody was found to watch.
bool GameMode::SetOnlineLook(bool IsLook) {
    if (!FightConfig::IsOnlineClient()) return false;

    if (IsLook && instance && Fight::Ins->room) {
        const auto players = Fight::Players();
        // Takes the first player with a living girl, which can be the local player. If nobody has
        // one, the earlier followTeam stays.
        const auto alive = std::ranges::find_if(players, [](const auto& one) { return one->team->AliveGirlCount > 0; });
        if (alive != players.end()) Watch(alive->get());
    } else {
        // Also reached when looking is asked for without a level or a room; IsInOnlineLook is
        // still set to true then.
        Watch(nullptr);
    }
    IsInOnlineLook = IsLook;
    return true;
}

void GameMode::OnlineLookOther(int id) {
    const auto players = Fight::Players();
    // The id counts from 1, so with three players 1 to 3 are accepted and 3 picks players[2].
    // Looking must already have been switched on by SetOnlineLook.
    if (!LevelCamera() || !IsInOnlineLook || id < 1 || id > std::ssize(players)) return;

    Watch(players[id - 1].get());
    // Called after Watch, so the script already finds the new followTeam and LookPlayerName.
    Lua::Call("PvpClient.ChangeWatching");
}

void GameMode::ShakeCamera(float strength, float time, int vibrato, float randomness, bool fadeout,
                           bool IsInDependentOfTime) {
    if (const auto camera = LevelCamera())
        camera->ShakeCamera(strength, time, vibrato, randomness, fadeout, IsInDependentOfTime);
}

void GameMode::ShakeCameraCancel() {
    if (const auto camera = LevelCamera()) camera->CancelShakeCamera();
}

void GameMode::AddBlurOptimized() {
    if (const auto blur = Utils::CheckandBindComponent<BlurEffect>(MainCameraObject(), /*bEnable=*/true))
        blur->shader = Utils::FindShader("Hidden/FastBlur");
}

// The component can be present but disabled, so a result that isn't null doesn't mean the blur is
// showing.
Ref<BlurEffect> GameMode::GetBlur() {
    const auto camera = MainCameraObject();
    return camera ? camera->Get<BlurEffect>() : nullptr;
}

void GameMode::DeleteBlurOptimized() {
    if (const auto blur = GetBlur()) Scene::Destroy(blur);
}

Ref<CameraInverseRender> GameMode::AddCameraInverseRender(const std::string& matPath) {
    const auto camera = MainCameraObject();
    if (!camera) return nullptr;

    // An existing effect is reused, so a second call replaces its material path instead of
    // stacking another effect; updateMat marks the path as changed.
    const auto effect = camera->GetOrAdd<CameraInverseRender>();
    effect->matPath = matPath;
    effect->updateMat = true;
    return effect;
}

void GameMode::LastMonsCam() {
    // Position and rotation are both needed. ResetSettings clears them, so a new level can't jump
    // to a place from the last one.
    if (FightConfig::IsServer() || !IsTestCameraAnim || !lastMonsPos || !lastMonsRoa) return;
    if (const auto camera = LevelCamera()) camera->SetMainCameraPos(*lastMonsPos, *lastMonsRoa);
}
} // namespace Game
