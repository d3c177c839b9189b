/*
 * Runs the room where weapons are drawn: the camera's way in, the charge under the player's
 * finger, the star effect and the weapon that emerges. CameraAnimation slides the screen away and
 * starts the camera, and Frame resets the room when that move ends. SetWeaponRarity must come
 * before the charge, since the star is chosen from it. StartPressEffect and EndPressEffect then
 * set times and flags from which Frame drives walls, animators and ring until DoEndPressNextFunc
 * hands over to the caller. ShowWeapon works on timers whose ids are kept, so that a reset or
 * another weapon can cancel them.
 */
#include "features/gacha/WQGachaCamera.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/tween/Tween.h"
#include "engine/ui/UiRect.h"
#include "game/camera/CameraEffects.h"
#include "game/effects/screen/ScreenFade.h"
#include "game/items/inventory/EquipManager.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Self = WQGachaCamera;
using ObjectPtr = Self::ObjectPtr;

template <class Reader>
void WQGachaCamera::DescribeMembers(Reader& d) {
    MEMBERS(Self, shakeCamera, weaponPos, surface, effectRoot, delayTime, longPressTime, longPressValve,
            cameraMoveSpeed, lightChangeSpeed, taiziAnimChangeSpeed, clickEffectSpeed, clickEffScale, taiziAnim,
            uiMoveX, uiMoveTime, cameraAnimSpeed, screenFadeDelay, dissolveDuration, dissolveColor, dissolveText2d,
            dissolveSize, cameraAnim, lightAnimator, backPlan)
    MEMBERS(Self, effectShakeTime, effectDelay, effectStrength, effectCameraTime, effectVibrato, effectRandomness,
            isTen)
    MEMBERS(Self, CameraAnimation, SetWeaponRarity, ShowWeaponEffect, InitWeaponParticleSystem, EndPressEffect,
            DoEndPressNextFunc, PlayAnimation, HideClickEffect, SetClickEffectParent, UpdateClickEffectPosition,
            ShakeOnce, ForceEnd, ResetState, SetActive, SetIsInAnimation, GetIsInAnimation)
    d.Member("ins", &Self::ins, ReadOnly);
    d.Member("StartPressEffect", &Self::StartPressEffect, Defaults(Action()));
    d.Member("ShowWeapon", &Self::ShowWeapon, Defaults(Action()));
    d.Member("ShakeCamera", &Self::ShakeCameraBy);
    d.Member("ShowClickEffect", Overload<void(bool)>(&Self::ShowClickEffect));
    d.Member("ShowClickEffect", Overload<void(Text, float)>(&Self::ShowClickEffect));
}

REGISTER(WQGachaCamera)

namespace {
constexpr float DissolveStep = 0.05f; // seconds
constexpr const char* SpeedParameter = "AnimationSpeed";
constexpr const char* LitValue = "_OffOn"; // of the walls and the progress ring, 0 to 1
constexpr const char* WeaponScreen = "UI_WeaponSystemNEW";

// By rarity from 1, and by the level of a ten draw from 0.
constexpr const char* StarEffects[] = {"Particle/other/G4_wqk/e_gacha_weapon_star1_effect.prefab",
                                       "Particle/other/G4_wqk/e_gacha_weapon_star2_effect.prefab",
                                       "Particle/other/G4_wqk/e_gacha_weapon_star3_effect.prefab",
                                       "Particle/other/G4_wqk/e_gacha_weapon_star4_effect.prefab"};
constexpr const char* TenStarEffects[] = {"Particle/other/G4_wqk/e_gacha_weapon_star5_effect.prefab",
                                          "Particle/other/G4_wqk/e_gacha_weapon_star6_effect.prefab",
                                          "Particle/other/G4_wqk/e_gacha_weapon_star7_effect.prefab"};
constexpr const char* ShowSounds[] = {"Play_S_UI_Gacha_Weapon_Show_N", "Play_S_UI_Gacha_Weapon_Show_R",
                                      "Play_S_UI_Gacha_Weapon_Show_Sr", "Play_S_UI_Gacha_Weapon_Show_Ssr"};
constexpr const char* PressEffect = "Particle/other/G4_wqk/e_gacha_weapon_click_effect.prefab";
constexpr const char* ReleaseEffect = "Particle/other/G4_wqk/e_gacha_weapon_clickend_effect.prefab";

// Destroys at once rather than at the end of the frame, so child counts are right straight
// afterwards.
void DestroyAndForget(ObjectPtr& object) {
    if (object) Scene::DestroyNow(object);
    object = nullptr;
}

// An animator's share may leave the range from 0 to 1, while callers use it as a part of the
// charge.
float ShareOf(const Self::AnimatorPtr& animator) { return animator ? Clamp01(animator->Current().share) : 0; }
} // namespace

// What turns with the charge: an animator, the field with its speed, and its state. The order
// matters: `playing` uses the same indices, and StartPressEffect reads the camera's direction from
// the first.
const std::array<WQGachaCamera::Part, 3> WQGachaCamera::Parts{{
    {&Self::cameraAnim, &Self::cameraMoveSpeed, "Move3"},
    {&Self::lightAnimator, &Self::lightChangeSpeed, "wqk_light_shansuo"},
    {&Self::taiziAnim, &Self::taiziAnimChangeSpeed, "wq_taizi_01_ani"},
}};

// The room

void WQGachaCamera::Created() {
    ins = this;
    for (const ObjectPtr& wall : surface)
        if (const auto renderer = wall ? wall->Get<MeshRenderer>() : nullptr)
            surfaceMats.push_back(renderer->OwnMaterial());
    fade = Object()->Get<ScreenFade>();
    if (fade) fade->DisableFade();
}

void WQGachaCamera::Started() { ResetState(); }

void WQGachaCamera::Destroyed() {
    if (ins == this) ins = nullptr;
}

void WQGachaCamera::SetSurfaces(float share) {
    for (const auto& material : surfaceMats)
        if (material) material->SetFloat(LitValue, share);
}

void WQGachaCamera::SetBackLight(float share) {
    // This is the shared material, so everything else that uses it changes along.
    if (const auto material = backPlan ? backPlan->SharedMaterial() : nullptr) material->SetFloat("TintColor", share);
}

// The star effect outlives a reset and the arrival of a weapon unless `withStar` is set. The
// renderers belong to the destroyed weapon and have to go with it.
void WQGachaCamera::DestroyWeapon(bool withStar) {
    DestroyAndForget(curWeapon);
    DestroyAndForget(curWeaponShowEffect);
    if (withStar) DestroyAndForget(curWeaponGachaEffect);
    renderers.clear();
}

void WQGachaCamera::CancelWeaponTimers() {
    // These are the dissolve, the weapon's appearance and the call of the button. The ids become
    // 0, so a later cancel can't hit a timer that isn't theirs.
    for (std::uint32_t* timer : {&process, &process2, &complete}) Timer::Delete(std::exchange(*timer, 0));
}

// Brings the room to rest without calling a pending EndPressNextFunc. A StartPressTime of 0 means
// that nothing is being charged, a StartShakeTime of 0 that the next press may vibrate. The star
// effect stays; SetActive removes it as well.
void WQGachaCamera::ResetState() {
    CancelWeaponTimers();
    SetSurfaces(0);
    for (const Part& part : Parts) {
        const AnimatorPtr& animator = this->*part.animator;
        // This animator keeps its present pose.
        if (!animator || part.animator == &Self::taiziAnim) continue;
        animator->Play(part.state, /*layer=*/0, /*start=*/0);
        animator->SetFloat(SpeedParameter, -1);
    }
    playing = {};
    currentClickEffectState = Click::None;
    DestroyWeapon(/*withStar=*/false);
    SetBackLight(0);
    particles.clear();
    EndPressNextFunc = {};
    StartPressTime = 0;
    StartShakeTime = 0;
    isRunningBack = false;
}

void WQGachaCamera::InitSence() {
    // Fills a field just if it is still empty, so parts assigned in the scene win over the search
    // by name. The component type follows from the field.
    const auto find = [](auto& part, std::string_view name) {
        using T = std::remove_cvref_t<decltype(*part)>;
        const ObjectPtr object = part ? nullptr : Scene::Find(name, Include::Inactive);
        if (object) part = object->template Get<T>();
    };
    if (!weaponPos) weaponPos = Scene::Find("Weapons", Include::Inactive);
    find(lightAnimator, "wqk_light_shansuo");
    find(backPlan, "Plane002");
    find(taiziAnim, "wq_taizi_01_mesh");

    CancelWeaponTimers();
    particles.clear();
    playing = {};
    DestroyWeapon(/*withStar=*/true);
    SetBackLight(0);
    SetSurfaces(0);
    for (const char* name : {"e_gacha_weapon_show_effect", "Effect_wqk"})
        if (const ObjectPtr effect = Scene::Find(name, Include::Inactive)) Utils::setLayer(effect, Layers::Effect);
    bAutoCameraAnim = false;
}

// Moves a part for a while. `way` is in its parent's space.
void WQGachaCamera::SlideAside(const ObjectPtr& part, Vec3 way) {
    // The start is kept because the part jumps back there when the slide ends, which is when
    // CameraAnimation has the screen hidden.
    const Vec3 home = part->LocalPosition();
    const auto goHome = [part, home] { part->SetLocalPosition(home); };
    Tween::MoveLocal(part, home + way, uiMoveTime).OnComplete({part, goHome});
}

void WQGachaCamera::CameraAnimation() {
    InitSence();
    const Vec3 way{uiMoveX, 0, 0};
    if (const ObjectPtr background = Scene::Find("UI/UI_Background/PnlBG")) SlideAside(background, way);
    if (const ObjectPtr panel = Scene::Find("UI/UI_WeaponSystemNEW/Panel")) {
        // The previewed model goes with the panel, but doesn't hang below it: the screen may close meanwhile.
        if (const ObjectPtr anchor = Scene::Find("CanvasCamera/Anchor")) {
            // The two objects may hang in spaces of different scale, so the way is taken through
            // world space and its difference applied. If the panel's parent scales by 2 and the
            // anchor's by 1, 100 units of the panel become 200 of the anchor. The panel must not
            // have moved yet, so its own slide comes last.
            const Vec3 end = panel->Parent()->ToWorld(panel->LocalPosition() + way);
            SlideAside(anchor, anchor->Parent()->ToLocal(end) - anchor->Parent()->ToLocal(panel->Position()));
        }
        SlideAside(panel, way);
    }

    Lua::Call("UI.Call", WeaponScreen, "Live2DMove", uiMoveTime);
    if (fade) fade->EnableFade(screenFadeDelay);
    // Waits for the slide to end, then hides the screen and lets the camera go.
    Timer::Add(uiMoveTime, {this, [this] {
                                Lua::Call("UI.Call", WeaponScreen, "HideAll");
                                if (!cameraAnim) return;
                                cameraAnim->Play("Move2", /*layer=*/0, /*start=*/0);
                                cameraAnim->SetFloat(SpeedParameter, cameraAnimSpeed);
                            }});
    // Tells Frame to watch for the end of "Move2" and reset the room then.
    bShowUIMove = true;
}

// The star

void WQGachaCamera::SetWeaponRarity(int Rarity) {
    if (Rarity < 1 || Rarity > GachaParts::MaxRarity) {
        Logger::Error("There is no weapon of the rarity {0}.", Rarity);
        return;
    }
    // Remembers the music from before the room once. A second call would otherwise store the
    // room's own music; SetIsInAnimation plays the old one again and empties this.
    if (bgMusic.empty()) bgMusic = Audio::GetIsPlayingMusic().value_or("");
    Audio::PlayMusic("Play_S_UI_Gacha_Weaponroom");
    // A ten draw counts levels from 0: the rarities 1 and 2 become 0, 3 becomes 1 and 4 becomes 2.
    // A single draw keeps 1 to 4.
    currentWeaponRarity = isTen ? std::max(Rarity - 2, 0) : Rarity;
    CancelWeaponTimers();
    DestroyWeapon(/*withStar=*/true);
}

ObjectPtr WQGachaCamera::PutEffect(Text path) const {
    const ObjectPtr effect = GachaParts::Put(path, effectRoot);
    if (effect) Utils::setLayer(effect, Layers::Effect);
    return effect;
}

void WQGachaCamera::ShowWeaponEffect() {
    // Each press comes through here, so an existing star is kept. A single draw at 0 has no rarity
    // to show, and the index below would underflow.
    if (curWeaponGachaEffect || (!isTen && currentWeaponRarity == 0)) return;

    // A script may have changed `isTen` since the rarity was set.
    const auto level = static_cast<std::size_t>(currentWeaponRarity);
    // A level of 4 left from a single draw is cut to 2, the last effect of a ten draw.
    curWeaponGachaEffect =
        PutEffect(isTen ? TenStarEffects[std::min(level, std::size(TenStarEffects) - 1)] : StarEffects[level - 1]);
    InitWeaponParticleSystem();
    // The levels of a ten draw end at 2, so this concerns the rarities 3 and 4 of a single draw.
    // The 0 selects the star's own shake, not a rarity.
    if (currentWeaponRarity > 2) Timer::Add(effectShakeTime, {this, [this] { ShakeCameraBy(0); }});
    Audio::PlaySound("Play_S_UI_Gacha_Weapon_Star_Effect01");
}

void WQGachaCamera::InitWeaponParticleSystem() {
    if (!curWeaponGachaEffect) return;
    const ObjectPtr core = curWeaponGachaEffect->Child("1");
    particles = (core ? core : curWeaponGachaEffect)->AllBelow<ParticleSystem>(Include::Inactive);
}

// Switching off first makes the effect begin again; with `isOn` false it just stays off. Without a
// child "1" the whole effect root is switched.
void WQGachaCamera::RestartStar(bool isOn) {
    const ObjectPtr core = curWeaponGachaEffect ? curWeaponGachaEffect->Child("1") : nullptr;
    const ObjectPtr star = core ? core : effectRoot;
    GachaParts::SetActive(star, false);
    GachaParts::SetActive(star, isOn);
}

// The charge

float WQGachaCamera::Held() const { return Time::Real() - StartPressTime; }

// Is called in every frame of a charge. Walls and back light are set to the share directly, while
// the animators run by themselves and are touched just when the direction changes.
void WQGachaCamera::PlayAnimation(float fPercent, bool bReverse) {
    SetSurfaces(fPercent);
    for (std::size_t i = 0; i < Parts.size(); ++i) {
        const AnimatorPtr& animator = this->*Parts[i].animator;
        // An idle animator can start forwards but has nothing to run back from.
        const bool turns = bReverse ? playing[i] == Play::Forward : playing[i] != Play::Forward;
        if (!animator || !turns) continue;

        // Taking over the present share lets a turn in the middle go on from the same pose.
        const float start = playing[i] == Play::Idle ? 0 : ShareOf(animator);
        const float speed = this->*Parts[i].speed;
        animator->Play(Parts[i].state, /*layer=*/0, start);
        animator->SetFloat(SpeedParameter, bReverse ? -speed : speed);
        playing[i] = bReverse ? Play::Backward : Play::Forward;
    }
    SetBackLight(fPercent * 0.5f);
}

void WQGachaCamera::StartPressEffect(const Action& next) {
    // A charge that completes by itself after the release must not be disturbed by a new press.
    if (bAutoCameraAnim) return;

    ShowWeaponEffect();
    const float share = playing[0] == Play::Backward ? ShareOf(cameraAnim) : 0;
    // A press during the way back resumes there by putting its start into the past. At a share of
    // 0.25 and a longPressTime of 2 it seems to have begun half a second ago, so the next frame
    // goes on from 0.25.
    StartPressTime = Time::Real() - share * longPressTime;
    isRunningBack = false;
    PlayAnimation(share, /*bReverse=*/false);
    ShowClickEffect(/*bClickEnd=*/false);
    RestartStar(/*isOn=*/true);
    EndPressNextFunc = next;
    if (StartShakeTime == 0) ShakeOnce();

    // The ids are about to be overwritten, after which the old sounds couldn't be stopped.
    StopChargeSounds();
    Effect2ID = Audio::PlaySound("Play_S_UI_Gacha_Weapon_Star_Effect02");
    Effect3ID = Audio::PlaySound("Play_S_UI_Gacha_Weapon_Star_Effect03");
}

void WQGachaCamera::EndPressEffect() {
    if (bAutoCameraAnim) return;

    const float held = StartPressTime > 0 ? Held() : longPressTime; // it has completed already
    if (held >= longPressTime) {
        DoEndPressNextFunc();
    } else if (held >= longPressValve) {
        bAutoCameraAnim = true;
        // StartPressTime stays set, so Frame keeps the charge growing meanwhile. The timer uses
        // real time because Held does.
        Timer::Add(longPressTime - held, {this, &Self::DoEndPressNextFunc}, /*bUseRealtime=*/true);
    } else {
        RestartStar(/*isOn=*/false);
        runBackFrom = held / longPressTime;
        runBackAt = Time::Real();
        isRunningBack = true;
        // Ends the forward charge in Frame, which would otherwise work against the way back. The
        // time held has been read by now.
        StartPressTime = 0;
        PlayAnimation(runBackFrom, /*bReverse=*/true);
        StopChargeSounds();
    }
    ShowClickEffect(/*bClickEnd=*/true);
    StartShakeTime = 0;
}

void WQGachaCamera::DoEndPressNextFunc() {
    StartPressTime = 0;
    HideClickEffect();
    // The callback is taken out first, so a second completion of the same charge finds an empty
    // one. It runs last, when all flags are settled, and may therefore start another press.
    const Action next = std::exchange(EndPressNextFunc, {});
    bAutoCameraAnim = false;
    StartShakeTime = 0;
    StopChargeSounds();
    next();
}

void WQGachaCamera::StopChargeSounds() {
    for (Audio::PlayingId* sound : {&Effect2ID, &Effect3ID})
        if (*sound != 0) Audio::StopSound(std::exchange(*sound, 0));
}

void WQGachaCamera::Frame() {
    if (bShowUIMove && cameraAnim) {
        const auto move = cameraAnim->Current();
        if (move.Is("Move2") && move.share >= 1) {
            // Stops the camera's "Move2" by putting it into the state of the charge, so the room
            // is ready for a press.
            ResetState();
            bShowUIMove = false;
        }
    }
    if (currentClickEffectState != Click::None) UpdateClickEffectPosition();

    if (isRunningBack) {
        // Falls as fast as the charge rises. From 0.15 with a longPressTime of 2, it is 0.1 after
        // a tenth of a second and 0 after 0.3; the 0 is still applied before the way back ends.
        const float share = std::max(runBackFrom - (Time::Real() - runBackAt) / longPressTime, 0.0f);
        PlayAnimation(share, /*bReverse=*/true);
        isRunningBack = share > 0;
    }
    if (StartPressTime <= 0) return;

    const float share = std::min(Held() / longPressTime, 1.0f);
    PlayAnimation(share, /*bReverse=*/false);
    // The ring may fill sooner than the charge: with a clickEffectSpeed of 2 it is full at half of
    // it.
    const float ring = std::min(share * clickEffectSpeed, 1.0f);
    if (ClickEffectProcessingMat) ClickEffectProcessingMat->SetFloat(LitValue, ring);
    // The full ring gives way to the release effect though the finger is still down. The check of
    // the state keeps this to one time per press.
    if (ring >= 1 && currentClickEffectState == Click::Press) ShowClickEffect(/*bClickEnd=*/true);
    // Completes without waiting for the finger to lift.
    if (share >= 1) DoEndPressNextFunc();
}

// The effect below the finger

void WQGachaCamera::ShowClickEffect(bool bClickEnd) {
    if (!bClickEnd) Audio::PlaySound("Play_S_UI_Gacha_Weaponroom_Click");
    const Click wanted = bClickEnd ? Click::Release : Click::Press;
    // A wanted effect that already shows isn't built again; the click sound above has played
    // nonetheless.
    if (currentClickEffectState == wanted) return;

    currentClickEffectState = wanted;
    ShowClickEffect(bClickEnd ? ReleaseEffect : PressEffect, clickEffScale);
}

void WQGachaCamera::ShowClickEffect(Text path, float scale) {
    if (!ClickEffectParent) return;

    // Removes the old effect at once, so the parent holds one effect and Child(0) is the present
    // one.
    if (ClickEffectParent->ChildCount() > 0) Scene::DestroyNow(ClickEffectParent->Child(0));
    const ObjectPtr effect = Panels::Instantiate(path, ClickEffectParent);
    if (!effect) return;
    effect->SetLocalPosition({});
    // The prefab's own scale is kept as a factor, and a `scale` of 0.5 leaves it unchanged.
    effect->SetLocalScale(effect->LocalScale() * (2 * scale));
    Utils::setLayer(effect, Layers::UI);
    UpdateClickEffectPosition();

    const ObjectPtr ring = effect->Child("E_loky_rangpoint_01/polySurface8");
    const auto renderer = ring ? ring->Get<MeshRenderer>() : nullptr;
    // An effect without the ring clears this, and Frame then has no ring to fill.
    ClickEffectProcessingMat = renderer ? renderer->OwnMaterial() : nullptr;
}

void WQGachaCamera::HideClickEffect() {
    currentClickEffectState = Click::None;
    ClickEffectProcessingMat = nullptr;
    if (ClickEffectParent && ClickEffectParent->ChildCount() > 0) Scene::DestroyNow(ClickEffectParent->Child(0));
}

void WQGachaCamera::SetClickEffectParent(const ObjectPtr& trans) {
    ClickEffectParent = trans;
    // Positions of the finger are converted into the space of this parent.
    ClickEffectUI = trans ? trans->Parent() : nullptr;
}

void WQGachaCamera::UpdateClickEffectPosition() {
    const auto& touches = Input::Touches();
    // Without a touch the effect stays where it was last. The parent is moved rather than the
    // effect, so a swap of effects keeps the place.
    if (!ClickEffectParent || !ClickEffectUI || touches.empty()) return;
    if (touches.front().phase == TouchPhase::Stationary) return;
    if (const auto rect = ClickEffectParent->Get<UiRect>())
        rect->SetAnchoredPosition(Panels::LocalPoint(ClickEffectUI, touches.front().position));
}

// Shakes

void WQGachaCamera::ShakeOnce() {
    Utils::DoVibrate();
    // A time other than 0 also marks that this press has vibrated; the release clears it.
    StartShakeTime = Time::Real();
}

// Knows the rarities 3 and 4, which also vibrate, and 0 for the star effect, which doesn't. Other
// values, such as the rarities 1 and 2 from ShowWeapon, do nothing.
void WQGachaCamera::ShakeCameraBy(int iRarity) {
    struct Kind {
        float delay;
        GachaParts::Shake shake;
        bool vibrates;
    };

    std::optional<Kind> kind;
    if (iRarity == 4)
        kind = {goldenDelay, Golden(), true};
    else if (iRarity == 3)
        kind = {purpleDelay, Purple(), true};
    else if (iRarity == 0)
        kind = {effectDelay, {effectStrength, effectCameraTime, effectVibrato, effectRandomness}, false};
    if (!kind || !shakeCamera) return;

    // The settings are copied now, so later changes don't affect a waiting shake. The camera is
    // checked again after the delay, since it may be gone by then.
    Timer::Add(kind->delay, {this, [this, kind = *kind] {
                                 const bool shakes =
                                     shakeCamera && GachaParts::Start(kind.shake, shakeCamera->Object());
                                 if (shakes && kind.vibrates) ShakeOnce();
                             }});
}

// The weapon

void WQGachaCamera::SetWeaponValue(const char* name, float value) {
    for (const auto& renderer : renderers)
        if (const auto material = renderer ? renderer->OwnMaterial() : nullptr) material->SetFloat(name, value);
}

// If the weapon or its preview is missing, `activeBtn` is called at once, so the screen can go on.
// Otherwise it is called after `dissolveDuration`, unless a reset or another weapon cancels the
// timer.
void WQGachaCamera::ShowWeapon(std::uint32_t guid, const Action& activeBtn) {
    const auto weapon = EquipManager::GetWeapon(guid);
    if (!weapon) {
        Logger::Error("The player has no weapon {0} to show.", guid);
        activeBtn();
        return;
    }
    CancelWeaponTimers();
    DestroyWeapon(/*withStar=*/false);
    curWeapon = GachaParts::Put(weapon->TemplateInfo()->PreviewPrefab, weaponPos);
    if (!curWeapon) { // its preview is missing, and the screen goes on without
        activeBtn();
        return;
    }

    curWeapon->SetAngles({0, 180, 0});
    Utils::setLayer(curWeapon, Layers::Effect);
    PrepareDissolve();

    // Keeps the row within the four sounds, whatever rarity the template holds.
    const int rarity = Clamp(weapon->TemplateInfo()->Rarity, 1, GachaParts::MaxRarity);
    const auto row = static_cast<std::size_t>(rarity - 1);
    curWeapon->SetActive(false);
    // A rarity without an entry in `delayTime` appears with no delay. The dissolve starts now
    // regardless: with a delay of 0.5 and a duration of 2 seconds, the weapon comes into view a
    // quarter emerged.
    process2 = Timer::Add(row < delayTime.size() ? delayTime[row] : 0,
                          {this, [this] { GachaParts::SetActive(curWeapon, true); }});
    StartDissolve();
    complete = Timer::Add(dissolveDuration, activeBtn);

    curWeaponShowEffect =
        PutEffect(Engine::Text::Format("Particle/other/G4_wqk/e_gacha_weapon_star{0}_show.prefab", rarity));
    ShakeCameraBy(rarity);
    Audio::PlaySound(ShowSounds[row]);
}

// Collects the weapon's skinned meshes or, if it has none, its plain ones, and gives them the room's dissolve.
void WQGachaCamera::PrepareDissolve() {
    for (const auto& skin : curWeapon->AllBelow<SkinnedMeshRenderer>(Include::Inactive)) renderers.push_back(skin);
    if (renderers.empty())
        for (const auto& mesh : curWeapon->AllBelow<MeshRenderer>(Include::Inactive)) renderers.push_back(mesh);

    for (const auto& renderer : renderers) {
        // Using the weapon's own material keeps the burn colour off other objects made from the
        // same one.
        const auto material = renderer->OwnMaterial();
        if (!material) continue;
        material->SetColor("_echoBurnColor", dissolveColor);
        material->SetFloat("_echoBurnSize", dissolveSize);
        material->SetTexture("_DissolveTex", dissolveText2d);
    }
}

// Lets the weapon emerge: dissolved at first, whole after `dissolveDuration`.
void WQGachaCamera::StartDissolve() {
    SetWeaponValue("_echoMix", 1);
    // The passed time lives in the lambda between calls. With a duration of 2 seconds there are 40
    // steps, and after 10 of them the mix is 0.75. The limit at 0 catches a last step that goes
    // beyond the duration.
    const auto step = [this, passed = 0.0f]() mutable {
        passed += DissolveStep;
        SetWeaponValue("_echoMix", std::max(1 - passed / dissolveDuration, 0.0f));
    };
    process = Timer::Add(DissolveStep, {this, step}, Ceil(dissolveDuration / DissolveStep));
}

void WQGachaCamera::ForceEnd() {
    Timer::Delete(std::exchange(process, 0));
    Timer::ForceEnd(std::exchange(complete, 0));
}

void WQGachaCamera::SetActive(bool b) {
    if (!b) {
        ResetState();
        // ResetState leaves the star in place, so it is removed here together with the finger's
        // effect and the charge sounds.
        DestroyWeapon(/*withStar=*/true);
        HideClickEffect();
        StopChargeSounds();
    }
    GachaParts::SetActive(Object()->Parent(), b);
}

bool WQGachaCamera::SetIsInAnimation(bool b) {
    if (!b) {
        // The stored name is emptied as it is used, so leaving twice doesn't start the old music
        // again.
        if (!bgMusic.empty()) Audio::PlayMusic(std::exchange(bgMusic, ""));
        Timer::Delete(std::exchange(process, 0));
        Timer::Delete(std::exchange(process2, 0));
    }
    return isInAnimation = b;
}
} // namespace Game
