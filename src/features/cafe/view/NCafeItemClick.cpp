/*
 * Handles taps on furniture, the music outside and a twinkling colour. For furniture, Click() is
 * the way in: it finds the piece's guid, checks the cooldown, lets the subclass react in OnClick
 * and then asks for the piece to be saved. State lives in the item held by NCafeManager::Data and
 * not in the component, so it is looked up anew each time. The sound and twinkle components stand
 * alone and are driven by being enabled and by becoming visible.
 */
#include "features/cafe/view/NCafeItemClick.h"
#include "core/Lua.h"
#include "engine/animation/Animator.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/SceneLight.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "features/cafe/ai/NCafeAiItem.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "game/audio/Audio.h"
#include "game/audio/SoundManager.h"
#include "game/scripting/LuaBind.h"

using namespace Engine;

namespace Game::NCafeIC {
REGISTER(NCafeItemClick, NCafeItemClickAnimation, NCafeItemClickParticle, NCafeItemClickPointLight,
         OutDoorItemPlaySound)

Ref<NCafeItemClick> NCafeItemClick::Find(const SceneObject& object, const std::string& clickType) {
    if (clickType == "Animation") return object.Get<NCafeItemClickAnimation>();
    if (clickType == "Particle") return object.Get<NCafeItemClickParticle>();
    if (clickType == "PointLight") return object.Get<NCafeItemClickPointLight>();
    return {};
}

std::shared_ptr<NCafeItem> NCafeItemClick::Item() const { return NCafeManager::Data->GetItem(Guid); }

// Without an item the state reads as 0, and SetState does nothing.
int NCafeItemClick::State() const {
    const auto item = Item();
    return item ? item->State : 0;
}

void NCafeItemClick::SetState(int value) {
    if (const auto item = Item()) item->State = value;
}

// A ClickCD of 0 means no cooldown, and a ClickTime of 0 means no tap yet. With a ClickCD of 3 and
// a tap at 100, a tap at 102 is refused and one at 103 accepted.
bool NCafeItemClick::IsCoolingDown() const {
    const auto item = Item();
    const float coolDown = item && item->Template ? item->Template->ClickCD : 0;
    return coolDown > 0 && ClickTime > 0 && Time::Real() - ClickTime < coolDown;
}

void NCafeItemClick::Click() {
    // The guid is taken at the first tap; if the actor isn't there yet, the next tap tries again.
    if (!isIllage) {
        const auto actor = Object()->Get<NCafeAiItem>();
        if (!actor) return;
        Guid = actor->Guid;
        isIllage = true;
    }
    if (!Item() || IsCoolingDown()) return;
    OnClick();
    // Set only for accepted taps, so impatient tapping doesn't prolong the cooldown. The save
    // comes after OnClick, when a changed state is already in the item.
    ClickTime = Time::Real();
    NCafeManager::Data->ReqSaveItems({Guid});
}

void NCafeItemClick::ListenToTaps() {
    if (!Object()->Get<LuaColliderTrigger>()) Object()->Add<LuaColliderTrigger>()->EventName = "NCafeItemClick";
}

void NCafeItemClick::ReportToServer() const {
    if (const auto item = Item()) Lua::Call("NCafeNet.ReqClickItem", item->Template);
}

void NCafeItemClickAnimation::OnClick() {
    const auto animator = animName.empty() ? Ref<Animator>() : Object()->Below<Animator>();
    if (animator) animator->Play(animName);
    ReportToServer();
}

// Each tap gets its own copy, which lives for ten seconds, so bursts may overlap and the original
// stays ready for the next.
void NCafeItemClickParticle::OnClick() {
    constexpr float Seconds = 10;
    if (particle) {
        const auto burst = Scene::Copy(particle, {.parent = Object()});
        burst->SetActive(true);
        Scene::Destroy(burst, Seconds);
    }
    ReportToServer();
}

// Any state other than 0 turns back to 0. The lights are set from the stored state, so without an
// item they stay on.
void NCafeItemClickPointLight::OnClick() {
    SetState(State() == 0 ? 1 : 0);
    OnState();
}

void NCafeItemClickPointLight::OnState() {
    for (const auto& light : Object()->AllBelow<Light>(Include::Inactive)) light->SetEnabled(State() == 0);
}

void OutDoorItemPlaySound::PlayOutDoorSound() {
    const std::string key = std::to_string(NCafeDataController::RoleId()) + "ZareBGMSetting_Cafe";
    // The default "0" has one character and means no choice; only a longer text counts as the
    // player's own music.
    const bool hasOwnMusic = Settings::GetText(key, "0").size() > 1;
    if (hasOwnMusic) return;
    if (const auto place = NCafeManager::Settings->GetNCafePointPos(static_cast<int>(itemid)))
        soundid = Audio::PlayMusic(place->bgmID);
}

void OutDoorItemPlaySound::Enabled() { PlayOutDoorSound(); }

void OutDoorItemPlaySound::Disabled() {
    const auto id = std::exchange(soundid, 0);
    const auto playing = SoundManager::GetPlayingIdsFromMusic();
    if (std::ranges::find(playing, id) != playing.end()) Audio::StopMusic(id); // else another view has ended it
}
} // namespace Game::NCafeIC

namespace Game {
REGISTER(NCafeItemTwinkle)

void NCafeItemTwinkle::Created() { SetEnabled(false); }

void NCafeItemTwinkle::BecameVisible() { SetEnabled(true); }

void NCafeItemTwinkle::BecameHidden() { SetEnabled(false); }

void NCafeItemTwinkle::Frame() {
    const auto renderer = Object()->Get<Renderer>();
    if (!renderer) return;
    // The direction turns before the step, so alpha may overshoot by one step: with steps of 0.1
    // it goes from 0.95 to 1.05, then back to 0.95.
    if (isRising ? alpha >= 1 : alpha <= 0) isRising = !isRising;
    alpha += Time::Delta() * Speed * (isRising ? 1.0f : -1.0f);

    for (const auto& material : renderer->OwnMaterials()) {
        if (!material || !material->Has("_Color")) continue;
        Color color = material->GetColor("_Color");
        color.a = alpha;
        material->SetColor("_Color", color);
    }
}
} // namespace Game
