/*
 * Gathers the parts of a model, describes her members by name and runs her frame. InitController
 * finds what the prefab has and decides between a body and a flat skeleton; InitComponents and
 * OnReady then take up the parts added later. Within a frame, CustomUpdate advances the motion and
 * steps the body, and CustomLateUpdate has breath, gaze, physics and mouth act before parameters,
 * masks and renderers finish. Render works only once she has been updated. Live2DMotionStop holds
 * a motion by switching her animators off.
 */
#include "features/live2d/model/Live2DModel.h"
#include "engine/live2d/Live2DControllers.h"
#include "engine/live2d/Live2DRendering.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/UiRect.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/effects/Live2DEffectBase.h"
#include "features/live2d/effects/Live2DTextures.h"
#include "features/live2d/model/Comics.h"
#include "features/live2d/model/L2DAnimator.h"
#include "features/live2d/model/Live2DAnimation.h"
#include "features/live2d/model/Live2DBreath.h"
#include "features/live2d/model/Live2DLookAt.h"
#include "features/live2d/touch/L2DTouchInfo.h"
#include "features/live2d/touch/Live2DEvent.h"
#include "features/live2d/touch/Live2DTransform.h"
#include "game/config/Girl.h"

using namespace Engine;

namespace Game {
template <class Reader>
void Live2DModel::DescribeMembers(Reader& d) {
    using Self = Live2DModel;
    using Engine::Overload;
// LIVE2D_SWITCHES also declares the fields in the header, so a switch added to that list is
// described here without another line.
#define SWITCH(name, Set, otherwise) d.Member(#name, &Self::name, Engine::NotSaved);
    LIVE2D_SWITCHES(SWITCH)
#undef SWITCH
#define STATE(Class, name) d.Member(#name, &Class::name, Engine::NotSaved);
    ENGINE_FOR_EACH(STATE, Self, girl, suit, Interface, isMultGirl, isMultGirlAndHasUsed, lastActiveTime, isReady, body,
                    renderController, maskController, physicController, mouthController, lookController,
                    eyeBlinkController, mouthInput, harmonicController, hxParameter, live2dAnimaton, animators)
    ENGINE_FOR_EACH(STATE, Self, l2dEvent, effects, l2dTransform, l2dLookAt, breath, l2dTexture, curMotion, standMotion,
                    needToNext, idle, szIdel, allMotions, autoLoadAnimatorController, animatorControllerLoaded,
                    motionStop, audioInfo, aliveTime, color, opacity, offsetCamera, scale, offsetUI, offsetInfo,
                    isDisableUpdatePosition, IsModifyUI)
    ENGINE_FOR_EACH(STATE, Self, isHX, isCustomMouth, ignorePhysic, enableLevel, actions, BoneTrans)
#undef STATE
    MEMBERS(Self, isMadeWith2DAnimation, InitController, InitComponents, OnReady, UpdateMotion, GetMotionCfg,
            GetStandMotion, SetStandMotion, ResetStandMotions, PlayWithStop, PlayWithStopWithFade, PlayMotionOrSequence,
            PlayAction, IsPlay, IsStand, ClearNext, ClearSequence, SetSecondSequence, OnAnimatorControllerLoaded,
            SetAnimatorEnabled, FirstAnimator, IsDisableAutoMouth, HasCartoonConf)
    MEMBERS(Self, TryPlayAudio, StopAudioPlay, Speek, UpdatePosition, SetScale, SetOffsetType, ReloadUIPos,
            GetOffsetTypePos, MoveTo, Init, SetActive, SetOrderInLayer, MirrorTransition, GetSocketPosition, Reset,
            UpdateHXStatus, ResetParameters, ResetParameterValue, SetParameterValue, ModifyMaterial,
            ModifyMaterialValue, UnLoadTextures, ReloadSetting)
    MEMBERS(Self, ForeachModels, ForeachRendererController, ForeachMouth, GetMouthController, GetPhysicsController,
            IsCustomMouthMovement, IsIgnorePhysic, CanTouch, isDisableAllAction, GetAction, GetGirl, GetHeadScreenPoint,
            IsTouchGift, PlaySoundWithRelativePath, SelfOnEnable)
    d.Member("Play", Overload<bool(const std::string&, float)>(&Self::Play));
    d.Member("Play", Overload<bool(const std::vector<std::string>&)>(&Self::Play));
    d.Member("SetSequence", Overload<void(const std::string&)>(&Self::SetSequence));
    d.Member("SetSequence", Overload<void(const std::vector<std::string>&)>(&Self::SetSequence));
    d.Member("SetIdelType", &Self::SetIdelType, Engine::Defaults(std::string()));
    d.Member("LoadAnimatorController", &Self::LoadAnimatorController, Engine::Defaults(false));
    d.Member("ReloadTextures", &Self::ReloadTextures, Engine::Defaults(nullptr));
    d.Property("StandMotion", &Self::StandMotion);
    d.Property("lastMotionPlay", &Self::lastMotionPlay, &Self::SetLastMotionPlay);
    d.Property("layer", &Self::layer, &Self::SetLayer);
    d.Property("renderCamera", &Self::renderCamera);
    d.Property("Actions", &Self::Actions);
    d.Property("Level", &Self::Level);
    d.Property("Name", &Self::Name);
}

REGISTER(Live2DModel, Live2DMotionStop)
REGISTER_AS(Live2DAudioInfo, "Game.Live2DModel.AudioInfo")

void Live2DMotionStop::Set(std::shared_ptr<Live2D::MotionCfg> cfg, float start, float end) {
    __cfg = std::move(cfg);
    __beginPlayTime = start;
    __endPlayTime = end;
    // A hold left from an earlier range would keep the animators off, so a new range begins by
    // ending it.
    Continue();
}

void Live2DMotionStop::Continue() {
    isHolding = false;
    if (_model.animators && !_model.animators->enabled()) _model.SetAnimatorEnabled(true);
}

// Takes the hold only when this call itself switches the animators off; if they are missing or
// already off, isHolding stays as it was.
void Live2DMotionStop::Stop() {
    if (!_model.animators || !_model.animators->enabled()) return;
    _model.SetAnimatorEnabled(false);
    isHolding = true;
}

void Live2DModel::InitController() {
    // Enabled comes here whenever there is no body, which for a flat skeleton is every time. The
    // second test keeps it from building another L2DAnimator then.
    if (body || live2dAnimaton) return;
    const auto& object = Object();
    // The object's name decides: one that contains "2da", such as "girl_2da_3", gets a flat
    // skeleton. The early return leaves body and the controllers below unset, so code that uses
    // them has to test for null.
    if (object->Name().find("2da") != std::string::npos) {
        live2dAnimaton = object->GetOrAdd<Live2DAnimation>();
        animators = std::make_shared<L2DAnimator>(object->Below<Animator>(Include::Inactive), Self());
        return;
    }

    body = object->Get<Live2DBody>();
    renderController = object->Get<Live2DRenderController>();
    maskController = object->Get<Live2DMaskController>();
    physicController = object->Get<Live2DPhysicsController>();
    mouthController = object->Get<Live2DMouthController>();
    lookController = object->Get<Live2DLookController>();
    eyeBlinkController = object->Get<Live2DBlinkController>();
    animators = std::make_shared<L2DAnimator>(object->Get<Animator>(), Self());
    animators->SetLogWarnings(false);
    if (renderController) {
        renderController->opacity = 1;
        renderController->color = Color::White;
        renderController->sortingOrder = 0;
    }
    if (body) hxParameter = body->Parameter("PARAM_HX");
    if (physicController) physicController->Initialize();
}

void Live2DModel::InitComponents() {
    const auto& object = Object();
    l2dEvent = object->Get<Live2DEvent>();
    effects = object->All<Live2DEffectBase>(); // the loader adds them in the order in which they shall act
    l2dTransform = object->Get<Live2DTransform>();
    if (l2dTransform) l2dTransform->SetEnabled(false);
    l2dLookAt = object->Get<Live2DLookAt>();
    breath = object->Get<Live2DBreath>();
    if (lookController) lookController->StartStep();
}

void Live2DModel::OnReady() {
    l2dTexture = Object()->Get<Live2DTextures>();
    if (l2dTexture) {
        l2dTexture->InitTextures();
        UpdateHXStatus();
    }
    // Set even when she has no Live2DTextures, so being ready doesn't mean that l2dTexture is
    // there.
    isReady = true;
}

void Live2DModel::Enabled() {
    if (!body) InitController();
    if (body) {
        body->EnableStep();
        if (renderController) renderController->EnableStep();
        if (maskController) maskController->EnableStep();
    }
    if (body || live2dAnimaton) SelfOnEnable();
}

void Live2DModel::SelfOnEnable() {
    if (physicController) {
        physicController->SetEnabled(false);
        physicController->SetEnabled(true);
    }
    ForeachEffect([](Live2DEffectBase& effect) { effect.BeginPlay(std::nullopt); });
    ForeachAnimator([](const Engine::Ref<Animator>& animator) { animator->SetLayerWeight(1, 1); }, {});
    // While a comic plays, showing her starts no stand motion, loads no clips and leaves aliveTime
    // running on.
    if (Comics::IsPlaying()) return;

    if (standMotion) Play(standMotion->motion, 0.3f);
    // Clips that are still to be fetched come first. Failing that, an empty allMotions means that
    // the controller already in the animator is handed on as if just loaded; with clips known she
    // jumps to her stand motion. Without clips or animators nothing happens.
    if (autoLoadAnimatorController && !animatorControllerLoaded)
        LoadAnimatorController();
    else if (allMotions.empty() && animators)
        OnAnimatorControllerLoaded(animators->runtimeAnimatorController(), /*isTest=*/true);
    else if (!allMotions.empty())
        ResetStandMotions();
    aliveTime = 0;
}

void Live2DModel::Disabled() {
    if (renderController) renderController->DisableStep();
    if (maskController) maskController->DisableStep();
    StopAudioPlay();
}

// A new scene destroys the models of the old one without asking their owners.
void Live2DModel::Destroyed() { Live2DMgr::Forget(Self()); }

void Live2DModel::BeforeDraw(Camera&) { Render(); }

void Live2DModel::Render() {
    // She may be drawn more than once within a frame, and the frame number lets her body render
    // only the first time. It starts at -1, so that frame 0 isn't taken for one already rendered.
    if (!body || !isUpdated || currentRenderFrame == Time::Frame()) return;
    body->RenderStep();
    isRenderer = true;
    currentRenderFrame = Time::Frame();
}

const std::string& Live2DModel::Name() {
    if (name.empty()) name = Object()->Name();
    return name;
}

void Live2DModel::CustomUpdate() {
    const bool isPlaced = !isDisableUpdatePosition;
    // A flat skeleton is placed even while allMotions is empty. A body has to wait for its clips,
    // as the next line returns without them.
    if (live2dAnimaton && isPlaced) UpdatePosition();
    if ((!body && !live2dAnimaton) || allMotions.empty()) return;

    // Has to be set before Render, which does nothing without it. While isRenderer is false a body
    // renders right here, without waiting to be drawn.
    isUpdated = true;
    if (!isRenderer) Render();
    if (isPlaced) UpdatePosition();
    // Until InitComponents has found l2dEvent she can be placed and rendered, but no motion
    // advances.
    if (!l2dEvent) return;

    Log::Guard("Live2D model", [&] {
        UpdateMotion();
        if (l2dLookAt && enableLevel >= 1) l2dLookAt->CustomUpdate();
        // The mouth steps in one of two places: here when there is no enabled voice input, or else
        // in CustomLateUpdate, after that input's own LateStep. Stepping it in both would advance
        // it twice in a frame.
        const bool isMouthAutomatic = mouthInput && mouthInput->IsEnabled();
        if (!isMouthAutomatic && mouthController && mouthController->IsEnabled()) mouthController->Step();
        if (body) body->Step();
    });
}

void Live2DModel::CustomLateUpdate() {
    if (!body) return;
    const auto step = [](const auto& controller) {
        if (controller && controller->IsEnabled()) controller->LateStep();
    };
    Log::Guard("Live2D model", [&] {
        // Breath mixes its value into a parameter, so it has to run before the loop below finishes
        // the parameters. Masks and renderers follow that loop, so they work with this frame's
        // values and not those of the last.
        if (breath && breath->IsEnabled()) breath->CustomLateUpdate();
        step(eyeBlinkController);
        step(lookController);
        step(physicController);
        if (mouthInput && mouthInput->IsEnabled()) {
            mouthInput->LateStep();
            if (mouthController && mouthController->IsEnabled()) mouthController->Step();
        }
        step(harmonicController);
        for (const auto& parameter : body->Parameters())
            if (parameter) parameter->LateStep(); // and keeps it in its range
        if (maskController) maskController->LateStep();
        if (renderController) renderController->LateStep();
    });
}
} // namespace Game
