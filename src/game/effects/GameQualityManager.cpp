/*
 * Turns the player's graphics settings and the kind of scene into engine state. Events on the
 * global bus change static switches or scene flags, and RefreshGameQuality then hands the switches
 * to the engine, the main camera and the canvas camera. A change of level or scene first reapplies
 * the level's preset, which overwrites switches that were set one by one, unless the level is
 * Custom. The screen size takes a separate path: scene events only raise a flag, which is served
 * shortly after the loading screen closes, under a fade. Only a change of level during a battle
 * resizes the screen at once.
 */
#include "game/effects/GameQualityManager.h"
#include "core/events/GameEvent.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/ImageEffect.h"
#include "engine/render/SceneLight.h"
#include "engine/render/Screen.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "game/config/settings/GameSetting.h"
#include "game/effects/props/SceneLighting.h"
#include "game/effects/screen/CameraRealtimeReflection.h"
#include "game/effects/screen/ScreenFade.h"
#include "game/effects/shadows/SimpleShadowMap.h"
#include "game/fight/level/Fight.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/LocalStatus.h"

using namespace Engine;
using Online::FightConfig;

namespace Game {
namespace {
using Manager = GameQualityManager;

// Both the check in Intialize and the lookup in Destroy go by this name, so it is what keeps the
// manager single.
constexpr std::string_view ObjectName = "GameQualityManager";
constexpr int MinRowsToReduce = 720;
constexpr float ResolutionDelaySeconds = 0.2f;

// One row of the table in ApplyPreset. The frame rate has no column because it is the same for
// every preset.
struct Preset {
    Manager::QualitySH resolution;
    Manager::QualityEffect effect;
    Manager::QualityMSAA msaa;
    int reflectionLevel;
    bool isRich; // real shadows, post-processing, outlines and dynamic bones
    bool hasHdr;
    int maxEffects;
    int maxHitEffects;
    int maxFloatTexts;
};

// The single settings count only at Custom. At the other levels, Created applies a preset right
// afterwards that overwrites them. _DynamicBone, _reflectionLevel and the three limits aren't read
// here, so at Custom they keep the values they already had.
void ReadSettings() {
    const GameSetting& settings = GameSetting::Instance();
    Manager::_configQualityLevel = Manager::QualityLevel(settings.GameQualitySetting());
    Manager::_Resolution = Manager::QualitySH(settings.GameQualitySetting_Resolution());
    Manager::_Effect = Manager::QualityEffect(settings.GameQualitySetting_Effect());
    Manager::_MSAA = Manager::QualityMSAA(settings.GameQualitySetting_MSAA());
    Manager::_FrameRate = Manager::QualitySH(settings.GameQualitySetting_FrameRate());
    Manager::_RealReflection = settings.GameQualitySetting_Reflection();
    Manager::_RealShadow = settings.GameQualitySetting_Shadow();
    Manager::_Post = settings.GameQualitySetting_PostProcess();
    Manager::_Outline = settings.GameQualitySetting_Outline();
    Manager::_HDR = settings.GameQualitySetting_HDR();
}

// Shaders know a feature by a pair of keywords.
void SwitchFeature(const std::string& feature, bool on) {
    // Each call sets both halves, so exactly one is on: "Dissolve" with true turns Dissolve_On on
    // and Dissolve_Off off.
    Shader::SetKeyword(feature + "_On", on);
    Shader::SetKeyword(feature + "_Off", !on);
}

// At once, so that a second refresh in the same frame finds it gone.
template <class T>
void Remove(SceneObject& object) {
    Scene::DestroyNow(object.Get<T>());
}

// There are three outcomes. The switch or the road can forbid reflections, which removes the
// component; a road that allows them supplies its values; and with the switch on but no road, the
// component stays as it is, since there is nothing to configure it from.
void RefreshReflection(SceneObject& camera) {
    const auto reflections = camera.All<CameraRealtimeReflection>();
    // Starts at 1 to keep the first component and drop duplicates, whatever the switches say.
    for (std::size_t i = 1; i < reflections.size(); ++i) Scene::DestroyNow(reflections[i]);

    const Ref<RoadRenderManager> road = RoadRenderManager::_roadRenderManager;
    if (!Manager::_RealReflection || (road && !road->realReflection)) {
        Remove<CameraRealtimeReflection>(camera);
    } else if (road) {
        const auto reflection = camera.GetOrAdd<CameraRealtimeReflection>();
        reflection->surfaceOffset = CameraRealtimeReflection::RoadOffset;
        reflection->intensity = road->reflectionIntensity;
        reflection->reflectionLayerMask = road->reflectionLayerMask;
        Shader::SetKeyword("_Rain", road->rain);
    }
}

// Decides by the same three cases as RefreshReflection, with the road's realShadow and
// shadowIntensity.
void RefreshShadowMap(SceneObject& camera) {
    const Ref<RoadRenderManager> road = RoadRenderManager::_roadRenderManager;
    if (!Manager::_RealShadow || (road && !road->realShadow))
        Remove<SimpleShadowMap>(camera);
    else if (road)
        camera.GetOrAdd<SimpleShadowMap>()->intensity = road->shadowIntensity;
}
} // namespace

void GameQualityManager::Intialize() {
    if (Scene::Find(ObjectName)) return;
    const Ref<SceneObject> object = Scene::New(ObjectName);
    Scene::Survive(object);
    object->Add<GameQualityManager>();
}

void GameQualityManager::Destroy() { Scene::DestroyNow(Scene::Find(ObjectName)); }

bool GameQualityManager::IsDynamicBoneEnable() { return _DynamicBone && !FightConfig::IsOnline(); }

void GameQualityManager::SetFightShaderVariables() {
    SwitchFeature("Transparency", true);
    SwitchFeature("Dissolve", true);
}

// FlashLight is cleared here but left alone by SetFightShaderVariables, so a change of level
// during a battle doesn't cut off a flash that is showing.
void GameQualityManager::SetUsualShaderVariables() {
    for (const char* feature : {"Transparency", "Dissolve", "FlashLight"}) SwitchFeature(feature, false);
}

// The event passes color before range, while SetFlashLight takes range before color. The fourth
// argument is ignored.
void GameQualityManager::EnableFlashLight(Argument position, Argument color, Argument range, Argument) {
    SwitchFeature("FlashLight", true);
    SetFlashLight(Shader::Globals(), position.As<Vec3>(), range.As<float>(), color.As<Color>());
}

void GameQualityManager::DisableFlashLight(Argument, Argument, Argument, Argument) {
    SwitchFeature("FlashLight", false);
    ClearFlashLight(Shader::Globals());
}

// ReadSettings must run before SetUsualQuality, which picks the preset by the level read there.
void GameQualityManager::Created() {
    Listen(true);
    ReadSettings();
    SetUsualQuality();
}

void GameQualityManager::Destroyed() {
    Listen(false);
    ResetResolution(); // or the next manager would take the reduced size for the original
}

// Adding and removing walk the same table with the same pairs of this and method, so whatever
// Created registers, Destroyed takes back. A new event needs just one new row.
void GameQualityManager::Listen(bool listens) {
    using enum eEventName;
    // Chapter selection shares the cafe's handlers, so bInCafe is true there too and brings the
    // cafe's shadow distance and bloom.
    static const std::pair<eEventName, void (Manager::*)(Arguments)> handlers[] = {
        {OnGameQulitySettingChanged, &Manager::SetLevel},
        {OnGameQulitySettingChanged_Resolution, &Manager::SetItem<&_Resolution>},
        {OnGameQulitySettingChanged_Effect, &Manager::SetItem<&_Effect>},
        {OnGameQulitySettingChanged_MSAA, &Manager::SetItem<&_MSAA>},
        {OnGameQulitySettingChanged_FrameRate, &Manager::SetItem<&_FrameRate>},
        {OnGameQulitySettingChanged_Reflection, &Manager::SetItem<&_RealReflection>},
        {OnGameQulitySettingChanged_Shadow, &Manager::SetItem<&_RealShadow>},
        {OnGameQulitySettingChanged_PostProcess, &Manager::SetItem<&_Post>},
        {OnGameQulitySettingChanged_Outline, &Manager::SetItem<&_Outline>},
        {OnGameQulitySettingChanged_HDR, &Manager::SetItem<&_HDR>},
        {OnGameQulitySettingChanged_OnlineMode, &Manager::SetOnlineQuality},
        {OnEnterScene, &Manager::SetConditionPlayerEnterFb},
        {OnLeaveScene, &Manager::SetConditionPlayerLeaveFb},
        {OnEnterCafe, &Manager::SetConditionPlayerEnterCafe},
        {OnLeaveCafe, &Manager::SetConditionPlayerLeaveCafe},
        {OnEnterSelectChapter, &Manager::SetConditionPlayerEnterCafe},
        {OnLeaveSelectChapter, &Manager::SetConditionPlayerLeaveCafe},
        {OnEnterGacha, &Manager::SetConditionPlayerEnterGacha},
        {OnLeaveGacha, &Manager::SetConditionPlayerLeaveGacha},
        {OnUILoadingClosed, &Manager::SetConditionUILoadingUIClosed}};
    for (const auto& [event, handler] : handlers) {
        if (listens)
            GlobalEvent::add(event, {this, handler});
        else
            GlobalEvent::remove(event, {this, handler});
    }
}

// Custom has no preset.
void GameQualityManager::ApplyPreset(QualityLevel level) {
    using enum QualitySH;
    using enum QualityEffect;
    using enum QualityMSAA;
    // This is 1 + 2 + 4 + 8, the four REFLECTIONLEVEL bits together.
    constexpr int AllReflections = 15;
    // clang-format off
    static constexpr Preset presets[] = {
        // resolution, effect, msaa, reflectionLevel, isRich, hasHdr, maxEffects, maxHitEffects, maxFloatTexts
        {SD, LOW,    NONE, 0,              false, false, 50,        20, 50},
        {HD, MIDDLE, NONE, 0,              false, true,  75,        20, 50},
        {HD, HIGH,   X2,   0,              true,  true,  100,       30, 75},
        {HD, HIGH,   X4,   AllReflections, true,  true,  Unlimited, 40, 100}};
    // clang-format on
    const auto index = static_cast<std::size_t>(level);
    // A negative level turns into a huge unsigned index, so it is turned away here just like
    // Custom, whose index 4 is one past the last row. The switches then keep their values.
    if (index >= std::size(presets)) return;

    const Preset& preset = presets[index];
    Quality::level = static_cast<int>(level);
    _Resolution = preset.resolution;
    _Effect = preset.effect;
    _MSAA = preset.msaa;
    // Each preset goes back to 30 frames a second, so a choice of 60 must arrive after the level
    // to have an effect.
    _FrameRate = SD;
    // Both values come from one number: Cinema's 15 gives true and 15, and the 0 of the other rows
    // gives false and 0.
    _RealReflection = preset.reflectionLevel != 0;
    _reflectionLevel = preset.reflectionLevel;
    _RealShadow = _Post = _Outline = _DynamicBone = preset.isRich;
    _HDR = preset.hasHdr;
    _activeEffectNumLimit = preset.maxEffects;
    _activeHitEffectLimit = preset.maxHitEffects;
    _activeFloatTextLimit = preset.maxFloatTexts;
}

// The preset comes first because RefreshGameQuality only passes on what the switches hold at that
// moment.
void GameQualityManager::SetConfigQuality() {
    ApplyPreset(_configQualityLevel);
    RefreshGameQuality();
}

void GameQualityManager::SetUsualQuality() {
    SetConfigQuality();
    SetUsualShaderVariables();
}

void GameQualityManager::SetFbQuality() {
    SetConfigQuality();
    SetFightShaderVariables();
}

void GameQualityManager::RefreshGameQuality() {
    Quality::samples = _MSAA == QualityMSAA::NONE ? 0 : 2;
    Quality::frameRate = _FrameRate == QualitySH::HD ? 60 : 30;
    if (!FightConfig::IsServer()) Engine::App::SetFrameRate(Quality::frameRate); // the room server keeps its own pace

    Quality::shadows = _RealShadow ? ShadowQuality::Hard : ShadowQuality::Off;
    // The shadow distance is 20 in the cafe, 10 at the gacha and 30 elsewhere, and the cafe wins
    // if both flags are set. With shadows off, the resolution and distance keep their last values.
    if (_RealShadow) {
        Quality::shadowResolution = 1;
        Quality::shadowDistance = bInCafe ? 20 : bInGacha ? 10 : 30;
    }

    // Without a main camera this part is skipped. The switches keep their values and reach a
    // camera with the next refresh.
    if (const Ref<Camera> camera = Camera::Main()) RefreshMainCamera(*camera);
    if (const Ref<SceneObject> canvas = Scene::Find("CanvasCamera"); canvas && canvas->Get<Camera>())
        canvas->Get<Camera>()->hasHdr = _HDR;
    // Being online outranks the outline switch: the limit is then 200 even with _Outline on.
    // Otherwise it is 400 with outlines and 300 without.
    Shader::highestDetailOfAll = FightConfig::IsOnline() ? 200 : _Outline ? 400 : 300;
}

void GameQualityManager::RefreshMainCamera(Camera& camera) const {
    SceneObject& object = *camera.Object();
    RefreshReflection(object);
    RefreshShadowMap(object);
    RefreshBloom(object);
    camera.hasHdr = _HDR;
    // _PostProcess needs both _Post and the level Cinema. At High, _Post is on as well, so bloom
    // stays, yet the depth texture and the sun shafts still go.
    if (_PostProcess()) return;

    camera.hasDepthTexture = false;
    Remove<SunShaftsEffect>(object);
}

// Which bloom is used depends on the place. In the cafe, _Post enables or destroys the plain
// BloomEffect, and the exact type is compared so that effects derived from it are left alone.
// Elsewhere, _Post creates or removes a FastBloomEffect. FlareBloomEffect goes in either case.
void GameQualityManager::RefreshBloom(SceneObject& camera) const {
    Remove<FlareBloomEffect>(camera);
    if (bInCafe) {
        for (const Ref<BloomEffect>& bloom : camera.All<BloomEffect>()) {
            if (&bloom->DynamicType() != &TypeOf<BloomEffect>()) continue; // the cafe's is the plain one
            if (_Post)
                bloom->SetEnabled(true);
            else
                Scene::DestroyNow(bloom);
        }
    } else if (!_Post) {
        if (const auto stack = camera.Get<StackBloomEffect>()) stack->SetEnabled(false);
        Remove<FastBloomEffect>(camera);
    } else {
        auto bloom = camera.Get<FastBloomEffect>();
        // The shader and the three values below are set only on a new component, so one that the
        // camera already has keeps its own. The iterations are set to 2 either way.
        if (!bloom) {
            bloom = camera.Add<FastBloomEffect>();
            bloom->shader = Shader::Find("Hidden/FastBloom");
            bloom->intensity = 0.25f;
            bloom->blurSize = 1.5f;
            bloom->threshold = 0.5f;
        }
        bloom->iterations = 2;
    }
}

// One handler serves enums and booleans, since the target type is taken from the template
// argument: an event value of 1 becomes QualitySH::HD for _Resolution and true for _HDR. The
// vector's at throws if the event carries no value. What is set here lasts until the next preset
// is applied.
template <auto* item>
void GameQualityManager::SetItem(Arguments args) {
    *item = static_cast<std::remove_pointer_t<decltype(item)>>(args.at(0).As<int>());
    RefreshGameQuality();
}

void GameQualityManager::SetLevel(Arguments args) {
    // The old level is kept because IsLowQuality below already answers for the new one.
    const QualityLevel old = std::exchange(_configQualityLevel, QualityLevel(args.at(0).As<int>()));
    if (bInFb) {
        if (old == QualityLevel::Low && !IsLowQuality()) ResetResolution();
        // The force is needed because _Resolution still belongs to the old level until
        // SetFbQuality applies the new preset. Going from High to Low it is still HD here, and
        // ReduceResolution would return without it.
        if (old != QualityLevel::Low && IsLowQuality()) ReduceResolution(/*force=*/true);
        SetFbQuality();
    } else {
        SetUsualQuality();
    }

    // The local player's status gets the level counted from 1, so Low arrives as 1 and Cinema as
    // 4. Without a player or a status there is nothing to update.
    if (const auto player = Fight::GetLocalPlayer(); player && player->localStatus)
        player->localStatus->LocalBaseInfo().UpdateGraphics(GetGraphicsSetting());
}

// Changes only these switches, on top of whatever preset is in force, and doesn't apply the preset
// again. They hold until something else sets them, such as the next preset.
void GameQualityManager::SetOnlineQuality(Arguments) {
    _RealReflection = _RealShadow = _Outline = false;
    _MSAA = QualityMSAA::NONE;
    if (FightConfig::isEC()) {
        _Effect = QualityEffect::LOW;
        _DynamicBone = false;
    }
    RefreshGameQuality();
}

void GameQualityManager::SetConditionPlayerEnterFb(Arguments) {
    bInFb = true;
    // The size isn't touched yet. ChangeResolution looks at _Resolution when the loading screen
    // has closed, so a level chosen in between still counts.
    bNeedReduceResolution = true;
    SetFbQuality();
    for (const Ref<Light>& light : Scene::All<Light>()) Scene::Destroy(light->Object()); // battles have baked light
}

void GameQualityManager::SetConditionPlayerLeaveFb(Arguments) {
    bInFb = false;
    bNeedResetResolution = true;
    SetUsualQuality();
}

void GameQualityManager::SetConditionPlayerEnterCafe(Arguments) {
    bInCafe = true;
    // ResetResolution does nothing unless the screen is reduced, so this may be requested wherever
    // the player came from.
    bNeedResetResolution = true;
    SetUsualQuality();
}

void GameQualityManager::SetConditionPlayerLeaveCafe(Arguments) {
    bInCafe = false;
    SetUsualQuality();
}

void GameQualityManager::SetConditionPlayerEnterGacha(Arguments) {
    bInGacha = true;
    SetUsualQuality();
}

void GameQualityManager::SetConditionPlayerLeaveGacha(Arguments) {
    bInGacha = false;
    SetUsualQuality();
}

void GameQualityManager::SetConditionUILoadingUIClosed(Arguments args) {
    // The event may come without arguments, which means no fade is asked for. A pending change of
    // size brings one anyway, to cover the switch.
    const bool wantsFade = !args.empty() && args[0].As<bool>();
    if (wantsFade || bNeedResetResolution || bNeedReduceResolution)
        Object()->GetOrAdd<ScreenFade>()->EnableFade(ResolutionDelaySeconds);
    // Started even when neither flag is set, in which case ChangeResolution has nothing to do.
    Start(ChangeResolutionDelay(ResolutionDelaySeconds));
}

Routine GameQualityManager::ChangeResolutionDelay(float delay) {
    co_await Until([due = Time::Real() + delay] { return Time::Real() >= due; }); // as the fade over it
    if (bNeedReduceResolution) co_await EndOfFrame();
    ChangeResolution();
}

// Each flag is cleared as it is served, so one request changes the size once. If both are set, the
// reduction goes first.
void GameQualityManager::ChangeResolution() {
    if (std::exchange(bNeedReduceResolution, false))
        ReduceResolution(/*force=*/false);
    else if (std::exchange(bNeedResetResolution, false))
        ResetResolution();
}

void GameQualityManager::ReduceResolution(bool force) {
    // The size is saved only while the screen is at full size. Otherwise a second call would take
    // 1280 by 720 for the original and shrink it again to 853 by 480.
    if (!isReduceResolution) { // a window may have been resized since the manager was created
        originalWidth = Screen::Width();
        originalHeight = Screen::Height();
    }
    // The force overrides only the resolution switch. A screen with fewer than 720 rows keeps its
    // size in any case.
    if ((_Resolution == QualitySH::HD && !force) || originalHeight < MinRowsToReduce) return;

    // Multiplying before dividing matters with integers, as 2 / 3 alone would be 0. A screen of
    // 1920 by 1080 becomes 1280 by 720.
    Screen::SetResolution(originalWidth * 2 / 3, originalHeight * 2 / 3);
    isReduceResolution = true;
}

// The exchange turns a second call into a no-op, so level changes, scene changes and Destroyed can
// all call this without checking first.
void GameQualityManager::ResetResolution() {
    if (std::exchange(isReduceResolution, false)) Screen::SetResolution(originalWidth, originalHeight);
}

// Names what scripts can reach. Methods listed in MEMBERS are called, as in
// q.GetGraphicsSetting(), while those given to Property are read like fields, as in
// q.ActiveHitEffectLimit. Moving a name from one group to the other changes how scripts must write
// it.
template <class Reader>
void GameQualityManager::DescribeMembers(Reader& d) {
    MEMBERS(Manager, REFLECTIONLEVEL_ENABLE, REFLECTIONLEVEL_FULLSIZE, REFLECTIONLEVEL_EVERYTICK,
            REFLECTIONLEVEL_EFFECT)
    MEMBERS(Manager, _configQualityLevel, _Resolution, _Effect, _MSAA, _FrameRate, _RealReflection, _RealShadow, _Post,
            _Outline, _HDR, _DynamicBone, _reflectionLevel)
    MEMBERS(Manager, Intialize, Destroy, IsLowQuality, IsMiddleQuality, IsHighQuality, IsCinemaQuality,
            GetGraphicsSetting, IsEffectLow, IsEffectMiddle, IsEffectHD, IsDynamicBoneEnable, IsReflectionEnable,
            IsReflectionFullSize, IsReflectionEveryTick, IsReflectionEffect, SetReflectionFullSize,
            SetReflectionHalfSize, SetReflectionEveryTick, SetReflectionSkipTick, SetFightShaderVariables,
            SetUsualShaderVariables, EnableFlashLight, DisableFlashLight, CanSpawnEffect, ShowSceneEffects,
            DisableRealShadow, DisableReflection)
    MEMBERS(Manager, SetLowQuality, SetMiddleQuality, SetHighQuality, SetCinemaQuality, SetConfigQuality,
            RefreshGameQuality, ReduceResolution, ResetResolution)
    d.Property("_qualityLevel", &_qualityLevel);
    d.Property("_PostProcess", &_PostProcess);
    d.Property("IsPerformancePriority", &IsPerformancePriority);
    d.Property("ActiveEffectNumLimit", &ActiveEffectNumLimit);
    d.Property("ActiveHitEffectLimit", &ActiveHitEffectLimit);
    d.Property("ActiveFloatTextLimit", &ActiveFloatTextLimit);
}

REGISTER(GameQualityManager)
} // namespace Game
