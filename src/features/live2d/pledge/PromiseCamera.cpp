/*
 * Runs the pledge's sky: which girl is in the middle, where the camera turns, how near it is and
 * what a tap or a hold does. LateFrame works in a fixed order: ViewControl finds girlIDNow,
 * CameraControl settles touchState, and ClickControl then tells a tap from a drag by it. Drags,
 * the gyroscope and LookTarget write the wanted angles xDeg and yDeg, toward which CameraRotation
 * eases. viewState goes from Far through ToNear to Near and back through ToFar; in between, drags,
 * taps and new zooms are ignored.
 */
#include "features/live2d/pledge/PromiseCamera.h"
#include "core/Lua.h"
#include "core/events/GameEvent.h"
#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "engine/math/Arithmetic.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/live2d/touch/Pointers.h"
#include "game/config/Girl.h"
#include "game/config/settings/Localization.h"
#include "game/ui/animation/UI_Fade.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"
#include <algorithm>

using namespace Engine;

namespace Game {
template <class Reader>
void PromiseCamera::DescribeMembers(Reader& d) {
    using Self = PromiseCamera;
    MEMBERS(Self, targetLook, yMinLimit, yMaxLimit, Speedx, Speedy, SpeedRorate, xDeg, yDeg, isCheckYLimit,
            screenCenterLength, animationFOV, timeFOV, viewState, touchState, controlType, transitionPartical,
            newGirlPlot, can, listGirlInSky, gyoscope, girlIDNow, isUIGirlListDraging, orgCamera, lerpTime, fadeTime,
            lerpEase, fadeEase)
    MEMBERS(Self, isClickUI, storingState, Init, HideUnopened, SetStarStep, ChangeControlType, Look2Girl, LookTarget,
            PushNearCamera, PushFarCamera, GetGirlIDByObj, GetGirlByID, CalculateIncludedAngle, IsTargetInScreenCenter,
            PlayTranstionEffect, PlayOneGirlBG, SetChangeXY, ReceiveOpenGirlList, TranslateBigIcon, TranslateSmallIcon)
    d.Property("bInit", &Self::bInit);
}

REGISTER(GirlInSky, PromiseMusic, PromiseGyoscope, PromiseCamera)

static void CallWindow(const auto&... arguments) { Lua::Call("UI.Call", "UI_PromiseMain", arguments...); }

// 1012 gives "12" and 1005 gives "05"; the zero is kept for the name of the story.
std::string PromiseNumber(int girlID) { return Text::Format("{0:D2}", girlID % 100); }

// The girls

void GirlInSky::SetInScreenCenter(bool value) {
    // The flag is stored even for a girl who is not open, because ViewControl reads it back for
    // girlIDNow. As that happens every frame, the comparison keeps the animators and the window
    // from being told again and again.
    const bool changes = std::exchange(_isInScreenCenter, value) != value;
    if (!isOpen || !changes) return;
    if (value)
        ShowFigure();
    else if (spine)
        spine->SetActiveSelf(false);
    if (animatorStar) animatorStar->SetBool("IsStarOpen", value);
    if (animatorGirl) animatorGirl->SetBool("IsGirlShow", value);
    if (!value) CallWindow("HideTips", "");
}

void GirlInSky::ShowFigure() {
    constexpr int figureSuit = 3009;
    // Loaded at her first showing and kept; leaving the middle only hides it. spineSuit merely
    // decides whether there is a figure, since the suit loaded is figureSuit for every girl.
    if (!spine && spineParent && spineSuit != 0) spine = Live2DMgr::Preload(girlID, figureSuit, /*forceNew=*/false);
    if (!spine || !spine->Model()) return;
    spine->SetActiveSelf(true);
    spine->SetIsDisableUpdatePosition(true);
    spine->SetParent(spineParent);
    spine->SetLocalScale(Vec3::One * 0.2f);
    spine->SetLocalPosition({0, -0.7f, 0});
    const auto& figure = spine->Model()->Object();
    figure->SetLocalRotation(Rotation::Identity);
    figure->SetLayerBelow(Layers::Default);
}

const std::shared_ptr<PromiseMusic>& PromiseMusic::ins() {
    static const auto instance = std::make_shared<PromiseMusic>();
    return instance;
}

void PromiseMusic::SetBackGroundMusic(int girlID, PromiseBGMusicState state) {
    bg = state;
    Audio::SetPromiseGirlState(girlID, state);
}

// The gyroscope

void PromiseGyoscope::Enabled() {
    if (Input::HasGyroscope()) {
        Input::SetGyroscopeOn(true);
        return;
    }
    Log::Warning("无陀螺仪，陀螺仪相关功能关闭");
    // Switched off, the component sends no more rates to the camera, whose controlType stays as it
    // is.
    SetEnabled(false);
}

void PromiseGyoscope::Frame() {
    const Vec3 rate = Input::RotationRate();
    // Turning about the upright axis moves the view sideways and turning about the x axis moves it
    // up or down, hence the swapped order.
    if (promiseCamera) promiseCamera->SetChangeXY(rate.y, rate.x);
}

// The camera

void PromiseCamera::Started() {
    const Vec3 angles = Object()->Angles();
    xDeg = angles.y;
    // Looking up by 40 degrees reads as 320 and becomes -40, the signed form in which yMinLimit
    // and yMaxLimit are given.
    yDeg = angles.x - 360;
    // The resting place must be kept before Init, which puts the camera at orgCamera and flies it
    // back to here.
    cameraPos = Object()->Position();
    cameraRot = Object()->Rotation();
    ChangeControlType(static_cast<int>(ControlType::Gyoscope));
    Init();
    HideUnopened();
}

void PromiseCamera::Enabled() {
    SetStarStep();
    can = true;
    const bool isNear = viewState == ViewState::Near;
    PromiseMusic::ins()->SetBackGroundMusic(girlIDNow,
                                            isNear ? PromiseBGMusicState::BigGirl : PromiseBGMusicState::Grass);
    GlobalEvent::AddLuaEvent(eEventName::OnRecivePromiseOpenList, {this, &PromiseCamera::ReceiveOpenGirlList});
}

void PromiseCamera::Disabled() {
    Panels::Show(transitionPartical, false);
    can = false;
    GlobalEvent::RemoveLuaEvent(eEventName::OnRecivePromiseOpenList, {this, &PromiseCamera::ReceiveOpenGirlList});
}

void PromiseCamera::Destroyed() {
    for (const Tween& tween : {tweenPos, tweenRot, tweenFade, tweenZoom}) tween.Kill();
    // A fade cut short never reaches its own end, and the black cover would stay on the screen.
    if (bFade) UI_Fade::Display(false);
}

void PromiseCamera::Init() {
    // Flight and fade are independent: each is left out when its time is 0 or less, and the flight
    // also without orgCamera. While either runs, bInit() makes LateFrame skip all control.
    if (orgCamera && lerpTime > 0) {
        bCameraMove = true;
        Object()->SetPosition(orgCamera->Position());
        Object()->SetRotation(orgCamera->Rotation());
        const Callback<void()> land(this, [this] { bCameraMove = false; });
        tweenPos = Tween::Move(Object(), cameraPos, lerpTime).Ease(lerpEase).OnComplete(land);
        tweenRot = Tween::Turn(Object(), cameraRot, lerpTime).Ease(lerpEase).OnComplete(land);
    }
    if (fadeTime <= 0) return;
    bFade = true;
    UI_Fade::Init();
    UI_Fade::Display(true);
    UI_Fade::UpdateColor(Color::Black);
    const auto end = [this] {
        bFade = false;
        UI_Fade::Display(false);
    };
    tweenFade = Tween::Run(1.0f, 0.0f, fadeTime,
                           [](float alpha) {
                               UI_Fade::UpdateColor({0, 0, 0, alpha});
                           })
                    .Ease(fadeEase)
                    .OnComplete({this, end});
}

// The sky has a constellation for every girl that there may ever be: "Star0012".
void PromiseCamera::HideUnopened() {
    constexpr std::size_t prefixLength = 4;
    const ObjectPtr stars = Scene::Find("hd_star_main/Stars");
    if (!stars) return;
    for (const ObjectPtr& child : stars->Children()) {
        if (child->Name().size() <= prefixLength) continue;
        // "Star0012" leaves "0012", which is 12. A child without a number after the prefix stays
        // as it was.
        const auto id = Text::Try<int>(child->Name().substr(prefixLength));
        if (id) child->SetActive(std::ranges::count(Girl::GirlIdList, *id) > 0);
    }
}

void PromiseCamera::SetStarStep() {
    constexpr int lastStage = 6;
    for (const GirlPtr& girl : listGirlInSky) {
        if (!girl->line) continue;
        int stage = Lua::Call<int>("GirlPromise.GetGirlPromiseStage", girl->girlID);
        // Stage 6 becomes 7 once its reward has been taken. SetLineStage makes the same step, but
        // only from 6, so a 7 passed to it is not raised again.
        if (stage == lastStage && Lua::Call<bool>("GirlPromise.IsStageRewardHasGet", girl->girlID, lastStage)) ++stage;
        girl->line->SetMaterials(stage > 0 ? 2 : 1);
        girl->line->SetLineStage(girl->girlID, stage);
    }
}

// A list of numbers, or a script's table of them.
static std::vector<int> NumbersOf(const Value& list) {
    if (list.CanBe(TypeOf<std::vector<int>>())) return list.As<std::vector<int>>();
    std::vector<int> numbers;
    // Script tables count from 1. An entry that is no number becomes 0, and a value that is
    // neither list nor table gives an empty list.
    if (const LuaTable* table = list.Get<LuaTable>())
        for (std::int64_t i = 1; i <= table->Length(); ++i) numbers.push_back(table->Get<int>(i).value_or(0));
    return numbers;
}

void PromiseCamera::ReceiveOpenGirlList(const std::vector<Value>& data) {
    // The message replaces the whole state: a girl who is not in it is closed, and with any number
    // of arguments other than one, all of them are.
    const std::vector<int> open = data.size() == 1 ? NumbersOf(data.front()) : std::vector<int>();
    for (const GirlPtr& girl : listGirlInSky) girl->isOpen = std::ranges::count(open, girl->girlID) > 0;
}

void PromiseCamera::ChangeControlType(int type) {
    controlType = static_cast<ControlType>(type);
    // An unknown type is stored but leaves the gyroscope on or off as it was.
    const bool isKnown = controlType == ControlType::Touch || controlType == ControlType::Gyoscope;
    if (gyoscope && isKnown) gyoscope->SetEnabled(controlType == ControlType::Gyoscope);
}

// Who is where

int PromiseCamera::GetGirlIDByObj(const ObjectPtr& object) const {
    const auto found =
        std::ranges::find_if(listGirlInSky, [&](const GirlPtr& girl) { return girl->girlObj == object; });
    // The test for null is needed because a null object would equal the girlObj of a girl who has
    // none.
    return found == listGirlInSky.end() || !object ? -1 : (*found)->girlID;
}

PromiseCamera::GirlPtr PromiseCamera::GetGirlByID(int girlID) const {
    const auto found = std::ranges::find_if(listGirlInSky, [&](const GirlPtr& girl) { return girl->girlID == girlID; });
    return found == listGirlInSky.end() ? nullptr : *found;
}

float PromiseCamera::CalculateIncludedAngle(const ObjectPtr& A, const ObjectPtr& B) {
    // 180 is the widest angle there is, so a girl without an object stays out of the middle at the
    // default 12 degrees.
    return A && B ? Angle(A->Forward(), B->Position() - A->Position()) : 180;
}

bool PromiseCamera::IsTargetInScreenCenter(const ObjectPtr& target) const {
    return CalculateIncludedAngle(Object(), target) == 0;
}

PromiseCamera::GirlPtr PromiseCamera::GirlUnderPointer() const {
    const auto camera = Camera::Main();
    if (!camera) return nullptr;
    const Ray ray = camera->ScreenToRay(Input::Pointer());
    const Hit hit = Physics::Ray(ray.origin, ray.direction);
    // A hit on something that is no girl gives -1, for which GetGirlByID finds nobody.
    return hit ? GetGirlByID(GetGirlIDByObj(hit.collider->Object())) : nullptr;
}

void PromiseCamera::ViewControl() {
    girlIDNow = 0;
    for (const GirlPtr& girl : listGirlInSky) {
        girl->SetInScreenCenter(CalculateIncludedAngle(Object(), girl->girlObj) <= screenCenterLength);
        // When several girls are within the angle, the last in the list wins.
        if (girl->isInScreenCenter()) girlIDNow = girl->girlID;
    }
}

// Looking around

void PromiseCamera::LateFrame() {
    if (bInit() || isUIGirlListDraging || !can) return;
    ViewControl();
    CameraControl();
    ClickControl();
}

void PromiseCamera::CameraControl() {
    // SetChangeXY leaves its values here too; without the reset, the last tilt would be added once
    // more below.
    changeX = changeY = 0;
    const auto pointers = Pointers();
    if (!pointers.empty() && Input::PointerHeld()) {
        if (IsInTransition()) return;
        // The value outlives the release, so the last held frame decides whether ClickControl sees
        // a drag or a tap.
        touchState = TouchState::Stop;

        const bool isMouse = Input::Touches().empty();
        const Vec2 moved = isMouse ? Vec2{Input::Axis("Mouse X"), Input::Axis("Mouse Y")} : pointers[0].movement;
        // Mouse axes and finger movements differ in scale. With Speedx at 200, a mouse value of
        // 0.5 turns by 0.5 * 200 * 0.02 = 2 degrees, and a finger movement of 10 by 10 * 200 *
        // 0.002 = 4.
        const float speed = isMouse ? 0.02f : 0.002f;
        const float least = isMouse ? 0.1f : 5;
        // The signs make the sky follow the pointer: a drag to the right lowers xDeg, a drag
        // upwards raises yDeg.
        changeX = -(moved.x * Speedx * speed);
        changeY = moved.y * Speedy * speed;
        // Returning before CameraRotation drops the change, so a trembling finger neither turns
        // the camera nor sends it away from her.
        if (viewState == ViewState::Near && storingState > 0) return; // a girl's line fills
        // Smaller movements still turn the camera, but they leave the control type and the zoom
        // alone and can end as a tap.
        if (std::abs(moved.x) > least || std::abs(moved.y) > least) {
            isCheckYLimit = true;
            touchState = TouchState::Moving;
            ChangeControlType(static_cast<int>(ControlType::Touch));
            CallWindow("ScreenIsTouch");
            PushFarCamera();
        }
    }
    CameraRotation();
}

void PromiseCamera::CameraRotation() {
    xDeg += changeX;
    yDeg += changeY;
    if (isCheckYLimit) yDeg = Clamp(yDeg, static_cast<float>(yMinLimit), static_cast<float>(yMaxLimit));
    const Rotation target = Rotation::FromAngles({yDeg, xDeg, 0});
    // Covers a share of the remaining way: at 0.02 s and a SpeedRorate of 2 it is 4 percent. The
    // clamp keeps a very long frame from overshooting.
    Object()->SetRotation(Lerp(Object()->Rotation(), target, Clamp01(Time::Delta() * SpeedRorate)));
}

void PromiseCamera::SetChangeXY(float x, float y) {
    changeX = -2 * x;
    changeY = -y;
    isCheckYLimit = true;
    CameraRotation();
}

void PromiseCamera::Look2Girl(int girlID) {
    // She may stand outside the limits for looking around; with the check on, CameraRotation would
    // stop short of her.
    isCheckYLimit = false;
    if (const GirlPtr girl = GetGirlByID(girlID)) LookTarget(girl->girlObj);
}

void PromiseCamera::LookTarget(const ObjectPtr& target) {
    if (!target) return;
    targetLook = target;
    // Only the wanted angles are set here; the turn itself happens over the following frames,
    // alongside the zoom.
    const Vec3 angles = Rotation::Along(target->Position() - Object()->Position()).Angles();
    xDeg = angles.y;
    yDeg = angles.x - 360;
    PushNearCamera();
}

// Runs the field of view from one end of its curve to the other.
void PromiseCamera::Zoom(float from, float to, ViewState during, ViewState after, const Callback<void()>& then) {
    // Set at once, so that IsInTransition blocks a second zoom until this one has landed. On the
    // curve 0 is near and 1 is far, so going near runs from 1 to 0.
    viewState = during;
    const auto show = [this](float share) {
        if (const auto camera = Camera::Main()) camera->fieldOfView = animationFOV.At(share);
    };
    const auto end = [this, after, then] {
        viewState = after;
        then();
    };
    tweenZoom = Tween::Run(from, to, timeFOV, Callback<void(float)>(this, show)).OnComplete({this, end});
}

static bool ShowsFieldOfView(float degrees) {
    const auto camera = Camera::Main();
    // Without a camera the answer is yes, which keeps both pushes from starting a zoom that nobody
    // could see.
    return !camera || camera->fieldOfView == degrees;
}

void PromiseCamera::PushNearCamera() {
    if (IsInTransition() || ShowsFieldOfView(animationFOV.At(0))) return;
    // Otherwise tilting the device would turn the camera away from her. controlType is kept, and
    // PushFarCamera switches the gyroscope on again by it.
    if (controlType == ControlType::Gyoscope && gyoscope) gyoscope->SetEnabled(false);
    const auto arrive = [this] {
        CallWindow("ShowTip");
        // girlIDNow is read on arrival, when the girl flown to has had time to reach the middle.
        PlayOneGirlBG(girlIDNow);
    };
    Zoom(1, 0, ViewState::ToNear, ViewState::Near, arrive);
    CallWindow("HideBtnCompass", true);
}

void PromiseCamera::PushFarCamera() {
    if (IsInTransition() || ShowsFieldOfView(animationFOV.At(1))) return;
    const auto arrive = [this] {
        PromiseMusic::ins()->SetBackGroundMusic(girlIDNow, PromiseBGMusicState::Grass);
        // A drag has already set the type to Touch by now; then the gyroscope stays off and the
        // window is told to stop hiding its compass button.
        if (controlType != ControlType::Gyoscope)
            CallWindow("HideBtnCompass", false);
        else if (gyoscope)
            gyoscope->SetEnabled(true);
    };
    Zoom(0, 1, ViewState::ToFar, ViewState::Far, arrive);
    CallWindow("HideTips");
}

void PromiseCamera::PlayTranstionEffect() { Panels::Show(transitionPartical, true); }

void PromiseCamera::PlayOneGirlBG(int girlID) {
    PromiseMusic::ins()->SetBackGroundMusic(girlID, PromiseBGMusicState::BigGirl);
}

// Tapping and holding

void PromiseCamera::ClickControl() {
    const bool isBusy = touchState == TouchState::Moving || IsInTransition();
    if (isBusy) return;
    if (Input::PointerUp())
        Release();
    else if (Input::PointerHeld())
        Hold();
}

void PromiseCamera::Release() {
    constexpr int full = 2;
    if (std::exchange(isClickUI, false)) return;
    // Reset by whatever release gets this far. A line that was only partly filled falls through
    // and counts as a tap.
    if (std::exchange(storingState, 0) == full) {
        const std::string number = PromiseNumber(chargedGirl);
        // For girl 1005 the window gets the number 5, while the story's name gets "05".
        CallWindow("SetGirlNow", Text::To<int>(number));
        CallWindow("PromiseNewGirl", Text::Replace(newGirlPlot, "?", number));
        return;
    }

    const GirlPtr girl = GirlUnderPointer();
    if (!girl) return;
    isCheckYLimit = false;
    if (!Lua::Call<bool>("GirlPromise.IsGirlOpen", girl->girlID)) {
        MessageBox::Simple(Localization::Get("ui.UI_ChallengeTower.TemplateNone"));
        return;
    }
    if (viewState == ViewState::Far) {
        LookTarget(girl->girlObj);
        CallWindow("ClickIcon", girl->girlID);
    }
    // Not reached by the tap that flew to her: LookTarget has made the state ToNear, or left it at
    // Far if no zoom began.
    if (viewState == ViewState::Near) CallWindow("ClickBigImage", girl->girlID);
}

void PromiseCamera::Hold() {
    // Runs on every held frame, so the ray and the script calls are saved while the camera is not
    // near.
    const GirlPtr girl = viewState == ViewState::Near ? GirlUnderPointer() : nullptr;
    if (!girl || !Lua::Call<bool>("GirlPromise.IsGirlOpen", girl->girlID)) return;
    const bool isActivated = Lua::Call<bool>("GirlPromise.IsGirlActivation", girl->girlID);
    if (Lua::Call<bool>("GirlPromise.IsCostItemSatisfyingConditions", girl->girlID) && !isActivated)
        OnTouchGirling(*girl);
}

void PromiseCamera::OnTouchGirling(const GirlInSky& girl) {
    // The line's own Frame takes 0.05 away again, so holding gains 0.03 a frame and an empty line
    // is full after about 32 frames.
    constexpr float fillPerFrame = 0.08f;
    if (!girl.line) return;
    PromiseLine& line = *girl.line;
    line.SetProgress(line.lineProgress() + fillPerFrame);
    line.SetLineProgress();
    if (line.lineProgress() < 1) {
        storingState = line.lineProgress() > 0 ? 1 : 0;
    } else if (storingState == 1) {
        // Only a line that was seen filling can become full, and only once. The girl is remembered
        // because the release no longer looks under the pointer, and the pause keeps the line from
        // draining meanwhile.
        storingState = 2;
        chargedGirl = girl.girlID;
        line.SetLinePuse();
    }
}
} // namespace Game
