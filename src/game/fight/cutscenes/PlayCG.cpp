#include "game/fight/cutscenes/PlayCG.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/timeline/CutScene.h"
#include "game/audio/SoundManager.h"
#include "game/combat/skills/Tags.h"
#include "game/fight/script/Game_Base.h"
#include "game/hud/overlay/HUD_Hp.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/online/FightConfig.h"
#include "game/ui/CanvasCamera.h"

using namespace Engine;
using Online::FightConfig;

REGISTER(LuaSkipMovie, Game::PlayCG::CameraInfo)

namespace Game {
namespace {
constexpr float CameraReturn = 1;        // seconds before the end
constexpr float IntroductionLead = 0.1f; // … also before the end
constexpr float StateDelay = 0.1f;       // after it
constexpr float HudDelay = 2;
constexpr float MusicFade = 1;
constexpr float ApplyNow = 0.001f; // lets a cut-scene show its present moment

void HideBars() {
    const auto& fight = UIFightInterface::Current;
    if (!fight || !HUD_Hp::ins) return;
    for (int i = 0; i < fight->GetGirlsCount(); ++i)
        if (const auto girl = fight->GetGirlInfo(i); girl && !girl->isPet) HUD_Hp::ins->ImmediatelyHideHp(i);
}
} // namespace

PlayCG& PlayCG::Ins() {
    static auto& player = *new PlayCG;
    return player;
}

// The main camera

Ref<Camera> PlayCG::CameraInfo::GetMainCamera() {
    if (!_mainCamera) {
        const auto object = Scene::FindTagged(Tags::TAG_MAINCAMER);
        _mainCamera = object ? object->Get<Camera>() : nullptr;
    }
    return _mainCamera;
}

void PlayCG::CameraInfo::Active(bool isActive) {
    const auto camera = GetMainCamera();
    if (!camera) return;
    if (isHideMainCamera) camera->SetEnabled(isActive);
    if (!isCullMainCamera) return;
    if (isActive) {
        if (lastMainCameraCull) camera->layers = *lastMainCameraCull;
    } else {
        if (camera->layers != 0) lastMainCameraCull = camera->layers;
        camera->layers = 0;
    }
}

std::shared_ptr<PlayCG::CameraInfo> PlayCG::GetCameraInfo(const Sequence& sequence) {
    const auto& info = Ins().curCamInfo;
    return info && info->seq == sequence ? info : nullptr;
}

void PlayCG::RecoverCamera() {
    if (const auto info = std::exchange(curCamInfo, nullptr)) info->Active(true);
}

std::vector<Ref<Camera>> PlayCG::GetCameras() {
    std::vector<Ref<Camera>> cameras;
    Camera::All(cameras);
    std::erase_if(cameras, [](const Ref<Camera>& camera) {
        return camera->layers == 0 || camera == CanvasCamera::Camera() || camera == BackgoundCamera::Camera;
    });
    return cameras;
}

// The beginning

// Returns the child of the object that holds the level's cut-scenes, and shows it.
PlayCG::Sequence PlayCG::Find(const std::string& CG, const std::string& sequenceCG) {
    const ObjectPtr holder = CG.empty() ? nullptr : Scene::Find(CG);
    const ObjectPtr found = holder && !sequenceCG.empty() ? holder->Child(sequenceCG) : nullptr;
    if (!found) return {};
    found->SetActive(true);
    return found->Below<CutScene>(Include::Inactive);
}

void PlayCG::Show(const Sequence& sequence) {
    sequence->SetEnabled(true);
    for (ObjectPtr object = sequence->Object(); object && !sequence->Object()->IsActive(); object = object->Parent())
        object->SetActive(true);
}

PlayCG::Sequence PlayCG::PlayeCG(const Request& request) {
    FinishSequence(); // of another one that still plays
    Timer::Delete(std::exchange(hudTimer, 0));

    bHideSkipMovieMenu = request.bHideSkipMovieMenu;
    isResumeBGMusicInEnd = request.isResumeBGMusicInEnd;
    needOpenBossDescripte = request.needOpenBossDescripte;
    user = nullptr;
    playing = request.sequence ? request.sequence : Find(request.CG, request.sequenceCG);
    isExecuted = true;
    if (!playing) {
        FinishSequence();
        if (request.whenSkipped) request.whenSkipped();
        return {};
    }

    NoteParents();
    Show(playing);
    length = playing->Length();
    playing->destroysAtEnd = true;
    if (request.whenFinished) playing->SetFinished([call = request.whenFinished](const Sequence&) { call(); });
    playing->whenFinished.Add([this](const Sequence&) { GiveBack(); }); // before its objects are destroyed
    TakeCamera(request);
    playing->Play();
    playing->Update(ApplyNow);

    OpenSkipButton(request);
    if (request.isPauseBGMusicInBegin) SoundManager::PauseMusic(ObjectPtr(), MusicFade);
    UI_FightProxy::SetUIFightEnable(false);
    HideBars();
    return playing;
}

// Remembers where the camera and the girls hang, for GiveBack.
void PlayCG::NoteParents() {
    parents.clear();
    const auto note = [this](const ObjectPtr& object) {
        if (object) parents.emplace_back(object, object->Parent());
    };
    note(Scene::FindTagged(Tags::TAG_MAINCAMER));
    for (const ObjectPtr& girl : Scene::AllTagged(Tags::TAG_PLAYER)) note(girl);
}

void PlayCG::TakeCamera(const Request& request) {
    curCamInfo = std::make_shared<CameraInfo>();
    curCamInfo->seq = playing;
    curCamInfo->isHideMainCamera = request.isHideMainCamera;
    curCamInfo->isCullMainCamera = request.isCullMainCamera;
    curCamInfo->Active(false);
}

void PlayCG::OpenSkipButton(const Request& request) {
    const Call skipScene = [this, scene = playing, whenSkipped = request.whenSkipped,
                            introduceBoss = request.introduceBoss] {
        if (playing != scene || !isExecuted) return;
        FinishSequence();
        if (whenSkipped) whenSkipped();
        if (introduceBoss && std::exchange(needOpenBossDescripte, false)) introduceBoss();
    };
    if (request.skipCalls) request.skipCalls->skip = skipScene;
    if (bHideSkipMovieMenu || FightConfig::IsServer()) return;

    skip = std::make_shared<LuaSkipMovie>();
    skip->call = request.skipCalls && request.skipCalls->vote ? request.skipCalls->vote : skipScene;
    Game::Lua::Call("UI.Open", "UI_SkipMovie", skip);
}

// The end

void PlayCG::OnUpdate(const Sequence&, float transitionPreTime, Game_Base& action, const Call& pEndCall) {
    if (!isExecuted) return;
    user = action;
    const float end = length * transitionPreTime;
    const bool isOver = !playing || !playing->IsPlaying(); // it may have destroyed itself
    const float left = isOver ? 0 : end - playing->RunningTime();
    if (left < CameraReturn) RecoverCamera();
    if (left < IntroductionLead && std::exchange(needOpenBossDescripte, false)) pEndCall();
    if (left > 0) return;
    FinishSequence();
    action.FinishAction();
}

void PlayCG::OnDestroy(const Sequence& sequence) {
    if (sequence == playing) FinishSequence();
}

void PlayCG::FinishSequence() {
    if (!std::exchange(isExecuted, false)) return;
    SkipToEnd();
    RecoverCamera();
    GiveBack();
    const auto showHud = [] { UI_FightProxy::SetUIFightEnable(true); };
    hudTimer = Timer::Add(HudDelay, showHud);
    if (std::exchange(skip, nullptr)) Game::Lua::Call("UI.Close", "UI_SkipMovie");
    if (isResumeBGMusicInEnd) SoundManager::ResumeMusic(ObjectPtr(), MusicFade);
    FinishState();
}

// Takes the camera and the girls out of the cut-scene, which may end without having done so.
void PlayCG::GiveBack() {
    for (const auto& [object, parent] : std::exchange(parents, {}))
        if (object && playing && playing->Object()->IsOrIsAbove(object)) object->SetParent(parent, Keep::World);
}

// Does everything that the rest of the cut-scene would have done.
void PlayCG::SkipToEnd() const {
    if (!playing || !playing->IsPlaying()) return;
    for (const auto& inner : playing->Children())
        if (inner && inner->IsPlaying()) inner->SkipTo(inner->Length());
    playing->SkipTo(length);
    if (playing) playing->Update(ApplyNow);
}

// A moment later, the level's machine leaves the state in which the cut-scene has played.
void PlayCG::FinishState() {
    if (!user || !user->State()) return;
    const auto finish = [state = user->State()] {
        if (!state || !state->Machine() || state->Machine()->ActiveState() != state) return;
        for (const auto& action : state->ActiveActions()) action->Finish();
    };
    Timer::Add(StateDelay, finish);
}
} // namespace Game
