/*
 * Runs a draw from the closed door to the end scene. SetBathGirl fills the scenes, ShowStartSence
 * sets up smoke, curtain and cats and keeps a callback, FinishDoorAnimation lets that callback
 * run, and ShowSence then rolls the mask, moves the camera and times the next step. LastPoint ties
 * these together: it is the scene the main camera stands in, so whatever needs the earlier scene
 * must read it before MountCamera replaces it. Timers made through Later end with DestroyAll,
 * while those given straight to Timer::Add are not in its list.
 */
#include "features/gacha/GachaCamera.h"
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/animation/Animator.h"
#include "engine/bundle/Resources.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "features/gacha/GachaCat.h"
#include "features/gacha/GachaCharactor.h"
#include "features/gacha/MaskController.h"
#include "game/assets/AssetCache.h"
#include "game/audio/Audio.h"
#include "game/camera/CameraEffects.h"
#include "game/config/FeatureManage.h"
#include "game/config/records/Features.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using ObjectPtr = GachaCamera::ObjectPtr;

template <class Reader>
void GachaCamera::DescribeMembers(Reader& d) {
    using Self = GachaCamera;
    MEMBERS(Self, mainCamera, programPoint, cardCurtainAnimator, cardCameraAnimator, smokeEffectPoint, lowLevelDelay,
            highLevelDelay, m_main_camera_mask)
    MEMBERS(Self, curMaxLevel, isCardAnimating, isInAnimation, LastPoint, gachaCat)
    MEMBERS(Self, Awake, SetActive, SetCameraEnabled, CreateMask, HideAllBathGirls, StartMount, RemoveMount,
            StartCardAnimtion, CancelCardAnimation, FinishDoorAnimation, SetIsInAnimation, GetIsInAnimation, DestroyAll,
            SetNpcGirl, EnableNpc, SetBlur, SetBlurParams, StopCardAnimation, StartCharactorAnimation,
            StartSoapAnimation, PlaySoapHitEffect)
    d.Member("ins", &Self::ins, ReadOnly);
    d.Property("IsCard", &Self::IsCard, &Self::SetIsCard);
    d.Member("SetBathGirl", &Self::SetBathGirl, Defaults(1, false));
    d.Member("ShowStartSence", &Self::ShowStartSence, Defaults(Action()));
    // Without `next` the scene is shown, but ShowSence sets no timer for a following step or for
    // hiding the earlier scene.
    d.Member("ShowSence", &Self::ShowSence, Defaults(Action()));
}

REGISTER(GachaCamera)

namespace {
constexpr int FirstEffectRarity = 3;
constexpr float OpenSoundDelay = 1.5f;
constexpr float UsualMaskSeconds = 1; // where the screen has no mask
constexpr std::string_view StartScene = "SenceStart";
constexpr std::string_view EndScene = "SenceEnd";
constexpr std::string_view TotalScene = "SenceTotal";
constexpr Vec3 Backwards{0, 180, 0};

constexpr const char* CatPath = "Gacha/jsk_cat.prefab";
constexpr const char* LevelEffects = "Gacha/LevelEffect.prefab";
// Indexed by curMaxLevel, so the order must stay: best rarities 1 and 2 share the first entry, 3
// takes the second, 4 the third.
constexpr const char* SmokePaths[] = {"Particle/other/G4_UI/choujiang/e_CF_A_WJ_door001_mesh_open02.prefab",
                                      "Particle/other/G4_UI/choujiang/e_CF_A_WJ_door001_mesh_open_sr.prefab",
                                      "Particle/other/G4_UI/choujiang/e_CF_A_WJ_door001_mesh_open_ssr.prefab"};
constexpr const char* LevelEffectPaths[] = {"Particle/other/G4_UI/choujiang/e_ui_gacha_showtime_sr_3d.prefab",
                                            "Particle/other/G4_UI/choujiang/e_ui_gacha_showtime_ssr_3d.prefab"};

struct SceneSound {
    std::string_view scene;
    const char* sound;
    float delay = 0;
};

constexpr SceneSound SceneSounds[] = {
    {"SenceA1", "Play_S_UI_Gacha_Cc_1a_Girl"},       {"SenceB1", "Play_S_UI_Gacha_Cc_1b_Girl", 0.5f},
    {"SenceA2", "Play_S_UI_Gacha_Cc_2a_Girl"},       {"SenceB2", "Play_S_UI_Gacha_Cc_2b_Girl"},
    {"SenceA3", "Play_S_UI_Gacha_Cc_3a_Girl", 0.7f}, {"SenceB3", "Play_S_UI_Gacha_Cc_3b_Girl", 1},
    {"SenceC3", "Play_S_UI_Gacha_Cc_3c_Girl", 0.5f}, {"SenceA4", "Play_S_UI_Gacha_Cc_4a_Girl", 1}};

bool HasStillHair(const std::string& controllerPath) {
    const std::string path = Engine::Text::Lower(controllerPath);
    return std::ranges::any_of(std::array{"girl01", "girl02", "girl03", "girl04", "girl07"},
                               [&](const char* girl) { return path.find(girl) != path.npos; });
}

void PlayState(const Ref<Animator>& animator, const char* state) {
    if (animator) animator->Play(state);
}
} // namespace

// The room

void GachaCamera::Awake() {
    ins = this;
    // The mask is taken only while it is 0; otherwise a second call during SetCameraEnabled(false)
    // would store 0 layers as the camera's usual ones.
    if (m_main_camera_mask == 0 && mainCamera) m_main_camera_mask = mainCamera->layers;
}

void GachaCamera::Started() {
    if (!ins) ins = this;
    shakeCamera = Object()->GetOrAdd<ShakeCamera>();
    backUpCamera = Object()->Child("BackCamera");
    rt = new RenderTexture(Screen::Width(), Screen::Height(), /*depthBits=*/0);
    // SetBathGirl calls LoadData itself, once a girl has her controllers.
    AnimatorEventHandler::SetLoadInAwake(false);
}

void GachaCamera::Destroyed() {
    // A newer room may have taken `ins` already; then it stays.
    if (ins == this) ins = nullptr;
    if (rt) Engine::Scene::Destroy(rt);
}

void GachaCamera::SetActive(bool isActive) { Object()->SetActive(isActive); }

void GachaCamera::SetCameraEnabled(bool isEnabled) {
    if (mainCamera) mainCamera->layers = isEnabled ? m_main_camera_mask : 0;
}

void GachaCamera::CreateMask(const ObjectPtr& mask) {
    mask->SetParent(nullptr);
    const auto canvas = mask->GetOrAdd<Canvas>();
    canvas->SetMode(CanvasMode::Camera);
    canvas->SetCamera(Object()->Get<Engine::Camera>());
    canvas->SetPlaneDistance(1);
}

// Scenes are loaded on first use and then found by name below programPoint. DestroyAll doesn't
// remove them, so a later draw finds them again.
ObjectPtr GachaCamera::Scene(Text name) {
    if (const ObjectPtr known = programPoint->Child(name)) return known;

    const ObjectPtr scene = Panels::Instantiate("Gacha/" + name + ".prefab", programPoint); // keeps its place
    // The lookup above needs exactly this name; under another one each call would load one more
    // copy.
    if (scene) scene->SetName(name);
    return scene;
}

ObjectPtr GachaCamera::CameraNode(Text name) {
    const ObjectPtr scene = Scene(name);
    return scene ? scene->Child("Camera") : nullptr;
}

// Without the node or the main camera nothing changes, LastPoint included. It only switches the
// new scene on; hiding the earlier one is up to the callers.
void GachaCamera::MountCamera(Text name) {
    const ObjectPtr node = CameraNode(name);
    if (!node || !mainCamera) return;

    LastPoint = node->Parent();
    const ObjectPtr& eye = mainCamera->Object();
    eye->SetParent(node->ChildCount() > 0 ? node->Child(0) : node);
    eye->SetLocalPosition({});
    eye->SetLocalAngles(Backwards);
    eye->SetLocalScale({});
    LastPoint->SetActive(true);
}

void GachaCamera::ShowAllScenes(bool isShown) {
    for (const ObjectPtr& scene : programPoint->Children()) scene->SetActive(isShown);
}

void GachaCamera::Later(float seconds, const Action& action) {
    timmer.push_back(Timer::Add(seconds, {this, [action] { action(); }}));
}

// The girls

void GachaCamera::SetBathGirl(int girl, int index, int soap, Text name, int suit, bool randomPos) {
    if (soap < 1 || soap > GachaParts::MaxRarity) {
        Logger::Error("A girl can't be drawn with the rarity {0}.", soap);
        return;
    }
    const auto drawn = GachaCharactor::Create(girl, suit);
    if (!drawn) {
        Logger::Error("错误：bathGirl 为空！");
        return;
    }

    const ObjectPtr body = drawn->Object();
    const auto events = body->GetOrAdd<AnimatorEventHandler>();
    events->IsUpdateEventInStateEndFrame = true;
    // Hidden until she stands in place with her controllers set. Without a place she stays hidden,
    // but is already in a list, so DestroyAll still removes her. Girls for a SenceTotal scene go
    // to destroyLst, which HideAllBathGirls leaves alone; the others go to hideList.
    body->SetActive(false);
    body->SetLayerBelow(Engine::Layers::Default);
    (name.find(TotalScene) == name.npos ? hideList : destroyLst).push_back(body);

    const ObjectPtr scene = Scene(name);
    const ObjectPtr places = scene ? scene->Child("Characters") : nullptr;
    // Scripts count places from 1, ChoosePlace from 0: index 1 means the first child.
    const ObjectPtr place = places ? ChoosePlace(places, index - 1, randomPos, name, girl) : nullptr;
    if (!place) return;

    PutInPlace(body, place);
    // The place's name, without any @, is the state put into the controller paths: "x@2" asks for
    // "x2".
    Animate(body, girl, suit, Engine::Text::Replace(place->Name(), "@", ""));
    // Comes after PutInPlace, because GachaMount looks for the girl as the place's first child.
    MountAt(place);

    drawn->npc = false;
    drawn->index = index - 1;
    drawn->soap = soap;
    body->SetActive(true);
    PreloadExpressions(girl);
    events->LoadData(/*isReuseData=*/false);
    if (soap >= FirstEffectRarity && name.find(TotalScene) != name.npos) AddLevelEffect(soap, name, place);
}

// Earlier children leave the place before the new girl enters, which makes her its first child.
// They are only hidden and unparented here; destroying drawn girls is left to DestroyAll.
void GachaCamera::PutInPlace(const ObjectPtr& girl, const ObjectPtr& place) {
    for (const ObjectPtr& earlier : place->Children()) {
        earlier->SetActive(false);
        earlier->SetParent(nullptr);
    }
    Utils::SetParent(place, girl, /*bReset=*/true, /*bNotScale=*/true);
}

void GachaCamera::MountAt(const ObjectPtr& place) {
    const auto mount = place->Get<GachaMount>();
    if (!mount) return;

    if (std::ranges::count(mounts, mount) == 0) mounts.push_back(mount);
    mount->Mount();
}

ObjectPtr GachaCamera::ChoosePlace(const ObjectPtr& places, int index, bool isRandom, Text name, int girl) const {
    const int count = places->ChildCount();
    // Random::Int is used with an exclusive upper end: 3 places give 0, 1 or 2. With no places at
    // all, even a random choice falls through to the errors below.
    if (isRandom && count > 0) return places->Child(Random::Int(0, count));
    if (index >= 0 && index < count) return places->Child(index);

    Engine::Log::Error(Engine::Text::Format("{0}    index:{1}  girl:{2}", name, index, girl));
    Engine::Log::Error(name + "/Characters 下子节点的数量不符合");
    return nullptr;
}

void GachaCamera::Animate(const ObjectPtr& girl, int girlId, int suit, std::string state) const {
    const auto paths = FeatureManage::Instance().GetGachaAnimator(girlId, suit);
    if (!paths) {
        Logger::Error("not find animPath for girl {0} suit {1}", girlId, suit);
        return;
    }

    const auto load = [&](const std::string& path) {
        return Assets::Load<AnimatorController>(Engine::Text::Format(path, state), Assets::Way::Temp10);
    };
    if (const auto animator = girl->Get<Animator>()) animator->SetController(load(paths->bodyAnimator));

    const ObjectPtr socket = Utils::SearchHierarchyForBone(girl, "hair_socket");
    const auto hair = socket ? socket->Below<Animator>(Include::Inactive) : nullptr;
    if (!hair) return;
    // Filled in here only to test the result; `load` fills in the pattern by itself.
    const std::string hairPath = Engine::Text::Format(paths->hairAnimator, state);
    hair->SetController(hairPath.empty() || HasStillHair(hairPath) ? nullptr : load(paths->hairAnimator));
}

void GachaCamera::AddLevelEffect(int rarity, Text name, const ObjectPtr& place) {
    // The tree of effect places is loaded once; its nodes mirror the scenes as
    // NAME/Characters/PLACE. A place without a node there gets no effect. Rarity 3 takes the first
    // effect path, rarity 4 the second.
    if (!levelEffectPoint) levelEffectPoint = GachaParts::Put(LevelEffects, nullptr);
    const ObjectPtr node = levelEffectPoint ? levelEffectPoint->Child(name + "/Characters/" + place->Name()) : nullptr;
    if (!node) return;
    if (const ObjectPtr effect = GachaParts::Put(LevelEffectPaths[rarity - FirstEffectRarity], node))
        destroyLst.push_back(effect);
}

// The loaded textures aren't used here; the calls only fill the cache. Picture ids of 0 or less
// and empty paths are skipped.
void GachaCamera::PreloadExpressions(int girl) const {
    for (const int type : {1, 60, 61, 62}) {
        const auto row = FeatureManage::Instance().GetExpressionInfo(type);
        if (!row) continue;
        for (const int picture : {row->FaceId1, row->FaceId2, row->MouthId1, row->MouthId2}) {
            const std::string path = picture > 0 ? row->GetExpressionPath(picture, girl) : "";
            if (!path.empty()) AssetCache::LoadObject<Texture>(path, AssetCache::ObjectRef::Always);
        }
    }
}

void GachaCamera::HideAllBathGirls() {
    for (const ObjectPtr& girl : hideList) GachaParts::SetActive(girl, false);
}

void GachaCamera::StartMount() {
    for (const auto& mount : mounts)
        if (mount) mount->Mount();
    for (const auto& renderer : programPoint->AllBelow<SkinnedMeshRenderer>(Include::Inactive))
        renderer->updatesWhileUnseen = true;
}

void GachaCamera::RemoveMount() {
    for (const auto& mount : mounts)
        if (mount) mount->DeMount();
}

void GachaCamera::DestroyAll() {
    // Each list is emptied before its objects go, so a second call finds nothing to destroy.
    // Scenes, smoke and the cats' object are kept for the next draw; the cats are only hidden.
    for (auto* list : {&destroyLst, &hideList})
        for (const ObjectPtr& object : std::exchange(*list, {})) Engine::Scene::Destroy(object);
    for (const std::uint32_t timer : std::exchange(timmer, {})) Timer::Delete(timer);
    if (gachaCat) gachaCat->CloseCat();
}

// The door

void GachaCamera::ShowStartSence(Text name, int maxLevel, const Action& next) {
    if (maxLevel < 1 || maxLevel > GachaParts::MaxRarity) {
        Logger::Error("There is no draw of the rarity {0}.", maxLevel);
        return;
    }
    // Tested before any state changes, so a missing scene leaves the earlier one as it was.
    if (!CameraNode(name)) return;

    if (shakeCamera) shakeCamera->SetEnabled(true);
    if (smokeParent) Engine::Scene::DestroyNow(smokeParent);
    // Rarity 1 gives max(0, -1) = 0, 2 gives 0, 3 gives 1 and 4 gives 2.
    curMaxLevel = std::max(0, maxLevel - 2);
    smokeParent = GachaParts::Put(SmokePaths[curMaxLevel], smokeEffectPoint);
    smokeEffect = smokeParent ? smokeParent->Child("01") : nullptr;
    GachaParts::SetActive(smokeEffect, false);

    PlayState(cardCurtainAnimator, "Default");
    // Lets the door react again; once opened, it ignores StartCardAnimtion, CancelCardAnimation
    // and FinishDoorAnimation until this line runs.
    isCardAnimating = false;
    // Must precede MountCamera, which overwrites LastPoint. If both are the same scene,
    // MountCamera switches it on again.
    GachaParts::SetActive(LastPoint, false);
    startAction = next;
    MountCamera(name);

    if (!gachaCat)
        if (const ObjectPtr cats = Panels::Instantiate(CatPath)) gachaCat = cats->GetOrAdd<GachaCat>();
    if (!cardCameraAnimator)
        if (const ObjectPtr node = CameraNode(std::string(StartScene))) cardCameraAnimator = node->Get<Animator>();
    if (gachaCat) gachaCat->ShowCat(maxLevel);
}

void GachaCamera::StartCardAnimtion(float delta) {
    if (!isCardAnimating && cardCurtainAnimator) cardCurtainAnimator->PlaySeconds("openDoor", 0, delta);
}

void GachaCamera::CancelCardAnimation() {
    if (isCardAnimating) return;
    PlayState(cardCurtainAnimator, "Default");
    PlayState(cardCameraAnimator, "Idle");
}

void GachaCamera::FinishDoorAnimation(float) {
    if (isCardAnimating) return;

    // Set before the steps below, so a second call while the door opens can't queue the sound, the
    // shakes and startAction twice.
    isCardAnimating = true;
    Engine::Log::Guard("GachaCamera.FinishDoorAnimation", [&] {
        const char* sound = curMaxLevel == 0 ? "Play_S_UI_Gacha_Cc_Open_R_Card" : "Play_S_UI_Gacha_Cc_Open_Sr_Card";
        Later(OpenSoundDelay, [sound] { Audio::PlaySound(sound); });
        GachaParts::SetActive(smokeEffect, true);
        PlayState(cardCameraAnimator, "OpenDoor");

        const float move = cardCameraAnimator ? GachaParts::FirstClipSeconds(cardCameraAnimator->Object()) : 0;
        // With the delays as declared and a camera move of 2 seconds, a best rarity of 4 waits 2.3
        // + 2 = 4.3 seconds and the others 0.8 + 2 = 2.8. Without an animator only the delay
        // counts.
        Later((curMaxLevel == 2 ? highLevelDelay : lowLevelDelay) + move, startAction);
        // Rarity 3 gets the purple shake alone; rarity 4 gets the purple and the golden one, each
        // after its own delay.
        if (curMaxLevel >= 1) Later(purpleDelay, {this, [this] { Shake(/*isGolden=*/false); }});
        if (curMaxLevel < 2) return;
        Later(goldenDelay, {this, [this] {
                                Audio::PlaySound("Play_S_UI_Gacha_Cc_Open_Ssr_Card");
                                Shake(/*isGolden=*/true);
                            }});
    });
}

void GachaCamera::Shake(bool isGolden) const {
    const GachaParts::Shake shake = isGolden ? Golden() : Purple();
    if (GachaParts::Start(shake, Object())) Utils::DoVibrate();
}

// The scenes

void GachaCamera::RollMask(Text name) {
    if (!mc)
        if (const ObjectPtr screen = Engine::Scene::Find("UI_Gacha")) {
            const ObjectPtr picture = screen->Child("RT");
            mc = picture ? picture->Get<MaskController>() : nullptr;
        }
    if (!mc || !backUpCamera) return;

    const auto camera = backUpCamera->Get<Engine::Camera>();
    // The back camera draws into rt, and the same rt becomes the mask's picture, so the mask shows
    // what that camera sees.
    if (camera) camera->target = rt;
    backUpCamera->SetActive(true);
    backUpCamera->SetParent(Object()->Parent());
    backUpCamera->SetLocalPosition({});
    backUpCamera->SetLocalAngles(Backwards);
    backUpCamera->SetLocalScale(Vec3::One);
    if (const auto material = mc->Material()) material->SetMainTexture(rt);

    if (name == StartScene) return;
    // LastPoint is still the scene being left, as ShowSence mounts the camera later. Leaving
    // SenceStart and entering SenceEnd use the special roll; other changes use StartRoll, with
    // true unless the new scene is a SenceTotal one.
    if (LastPoint && LastPoint->Name() == StartScene)
        mc->RollSpecial();
    else if (name.find(EndScene) == name.npos)
        mc->StartRoll(name.find(TotalScene) == name.npos);
    else
        mc->RollSpecial();
}

void GachaCamera::ShowSence(Text name, const Action& next) {
    const ObjectPtr node = CameraNode(name);
    if (!node) return;

    // Comes before mc->allTime is read, since RollMask is what finds mc.
    RollMask(name);
    const bool isEnd = name == EndScene;
    // Hides all scenes, so it must run before MountCamera switches the end scene on.
    if (isEnd) LeaveScenes();

    const auto animator = node->Get<Animator>();
    if (animator && !animator->Controller())
        Engine::Log::Error(name + "上的摄像机没有animatorcontroller，请检查，如果没有，请删除animator");
    const float maskSeconds = mc ? mc->allTime : UsualMaskSeconds;
    const float clipSeconds = GachaParts::FirstClipSeconds(node);
    // A camera without a clip counts as long as the mask, which makes the wait for `next` 0.
    const float duration = clipSeconds > 0 ? clipSeconds : maskSeconds;

    if (next) {
        // Read now, because MountCamera below replaces LastPoint before the timer runs.
        const ObjectPtr earlier = LastPoint == node->Parent() ? nullptr : LastPoint; // shown again, it stays
        // The next step starts while the clip still has one mask's length to go: a clip of 5
        // seconds and a mask of 1 give 4. For the end scene it waits for the mask alone, in a
        // timer that is not in `timmer`, so a DestroyAll straight after this call doesn't cancel
        // it.
        if (isEnd)
            Timer::Add(maskSeconds, {this, [next] { next(); }});
        else
            Later(duration - maskSeconds, next);
        Later(maskSeconds, {this, [this, earlier] { HideBehindMask(earlier); }});
    }
    MountCamera(name);
    PlaySceneSound(name);
}

void GachaCamera::LeaveScenes() {
    if (shakeCamera) shakeCamera->SetEnabled(false);
    // With smokeEffect cleared, the timed HideBehindMask skips its door part, and the smokeParent
    // switched on here stays on.
    smokeEffect = nullptr;
    GachaParts::SetActive(smokeParent, true);
    isInAnimation = false;
    RemoveMount();
    ShowAllScenes(false);
}

// The mask covers the screen: the scene before and the opened door can go.
void GachaCamera::HideBehindMask(const ObjectPtr& earlierScene) {
    GachaParts::SetActive(earlierScene, false);
    // Set only from ShowStartSence until the first scene after the door, so the door is put back
    // once per draw.
    if (!smokeEffect) return;

    smokeEffect->SetActive(false);
    smokeEffect = nullptr;
    GachaParts::SetActive(smokeParent, false);
    PlayState(cardCurtainAnimator, "Default");
}

void GachaCamera::PlaySceneSound(Text name) {
    // Not kept in `timmer`, so DestroyAll doesn't cancel a waiting sound.
    for (const SceneSound& one : SceneSounds)
        if (one.scene == name) Timer::Add(one.delay, {this, [sound = one.sound] { Audio::PlaySound(sound); }});
}
} // namespace Game
