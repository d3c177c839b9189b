#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"
#include "features/live2d/Live2DInterface.h"
#include "features/live2d/pledge/PromiseSky.h"
#include "game/audio/Audio.h"

namespace Engine {
class Animator;
}

namespace Game {
DEFINE_ENUM(ViewState, int, Far, ToNear, Near, ToFar)
DEFINE_ENUM(TouchState, int, Stop, Moving)
DEFINE_ENUM(ControlType, int, Touch = 1, Gyoscope)

class PromiseCamera;

// Stories and windows know a girl by her last two digits.
std::string PromiseNumber(int girlID);

// A girl of the pledge's sky. Her small figure shows while she is in the middle of the screen.
struct GirlInSky {
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    int girlID = 0;
    bool isOpen = false; // the player may make a pledge with her
    int spineSuit = 0;   // not 0: she has a figure
    ObjectPtr girlObj;   // what is touched
    Engine::Ref<Engine::Animator> animatorGirl, animatorStar;
    ObjectPtr promiseIcon, stars;
    Engine::Ref<PromiseLine> line;
    ObjectPtr spineParent; // holds the figure
    Live2DInterface::Ptr spine;

    bool isInScreenCenter() const { return _isInScreenCenter; }

    void SetInScreenCenter(bool value);

    DESCRIBE_CLASS(GirlInSky, ()) {
        MEMBERS(GirlInSky, girlID, isOpen, spineSuit, girlObj, animatorGirl, animatorStar, promiseIcon, stars, line,
                spineParent)
        d.Member("spine", &GirlInSky::spine, Engine::NotSaved);
        d.Property("isInScreenCenter", &GirlInSky::isInScreenCenter, &GirlInSky::SetInScreenCenter);
    }

  private:
    void ShowFigure();

    bool _isInScreenCenter = false;
};

// The music of the pledge screens.
class PromiseMusic {
  public:
    static const std::shared_ptr<PromiseMusic>& ins();

    PromiseBGMusicState bg{}; // what was asked for last

    void SetBackGroundMusic(int girlID, PromiseBGMusicState state);

    void PlayBackGroundMusic(int girlID, PromiseBGMusicState state) { SetBackGroundMusic(girlID, state); }

    void Reset() { bg = {}; }

    DESCRIBE_CLASS(PromiseMusic, ()) {
        MEMBERS(PromiseMusic, bg, SetBackGroundMusic, PlayBackGroundMusic, Reset)
        d.Property("ins", &PromiseMusic::ins);
    }
};

// Turns the sky's camera with the device.
class PromiseGyoscope : public Engine::Component {
  public:
    Engine::Ref<PromiseCamera> promiseCamera;

    void Enabled() override;
    void Frame() override;

    DESCRIBE(PromiseGyoscope, (Engine::Component), promiseCamera)
};

// The camera of the sky in which the player chooses a girl to make a pledge with. He looks around by dragging or
// tilting the device, flies to a girl with a tap, and holds her until her line is full to begin the pledge. The rules
// are those of the scripts "GirlPromise" and "UI_PromiseMain".
class PromiseCamera : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using GirlPtr = std::shared_ptr<GirlInSky>;

    ObjectPtr targetLook; // the girl to whom it was turned last
    int yMinLimit = -70;  // degrees; upwards is negative
    int yMaxLimit = -20;
    float Speedx = 200; // of a drag
    float Speedy = 100;
    float SpeedRorate = 2; // shares of the way in a second
    float xDeg = 0;        // where it turns to, in degrees
    float yDeg = 0;
    bool isCheckYLimit = false;
    float screenCenterLength = 12;                  // degrees from the middle in which a girl counts as being there
    Engine::Curve animationFOV{{{0, 30}, {1, 60}}}; // the field of view, from near to far
    float timeFOV = 1;                              // seconds
    ViewState viewState = ViewState::Far;
    TouchState touchState = TouchState::Stop;
    ControlType controlType = ControlType::Touch;
    ObjectPtr transitionPartical;
    std::string newGirlPlot; // the story of a new pledge; "?" is the girl's number
    bool can = true;         // input counts
    std::vector<GirlPtr> listGirlInSky;
    Engine::Ref<PromiseGyoscope> gyoscope;
    int girlIDNow = 0; // in the middle; 0 for nobody
    bool isUIGirlListDraging = false;
    ObjectPtr orgCamera; // where the opening flight begins
    float lerpTime = 1;  // seconds of the flight
    float fadeTime = 1;  // … and of the fade from black
    Engine::Ease lerpEase = Engine::Ease::Linear;
    Engine::Ease fadeEase = Engine::Ease::Linear;
    bool isClickUI = false; // the next release belongs to a window
    int storingState = 0;   // 1 while a girl's line fills, 2 when it is full

    bool bInit() const { return bCameraMove || bFade; } // the opening runs

    void Init();
    void HideUnopened();
    void SetStarStep(); // shows how far each pledge has come
    void ChangeControlType(int type);
    void Look2Girl(int girlID);
    void LookTarget(const ObjectPtr& target);
    void PushNearCamera();
    void PushFarCamera();
    int GetGirlIDByObj(const ObjectPtr& object) const; // -1 when it is none
    GirlPtr GetGirlByID(int girlID) const;
    static float CalculateIncludedAngle(const ObjectPtr& A, const ObjectPtr& B); // degrees
    bool IsTargetInScreenCenter(const ObjectPtr& target) const;
    void PlayTranstionEffect();
    void PlayOneGirlBG(int girlID);
    void SetChangeXY(float x, float y); // from the gyroscope
    void ReceiveOpenGirlList(const std::vector<Engine::Value>& data);

    void TranslateBigIcon() {} // kept for the scripts

    void TranslateSmallIcon() {}

    void Started() override;
    void Enabled() override;
    void LateFrame() override;
    void Disabled() override;
    void Destroyed() override;

  private:
    bool IsInTransition() const { return viewState == ViewState::ToNear || viewState == ViewState::ToFar; }

    void ViewControl();
    void CameraControl();
    void CameraRotation();
    void ClickControl();
    void Release();
    void Hold();
    void OnTouchGirling(const GirlInSky& girl);
    GirlPtr GirlUnderPointer() const;
    void Zoom(float from, float to, ViewState during, ViewState after, const Engine::Callback<void()>& then);

    bool bCameraMove = false;
    bool bFade = false;
    Engine::Tween tweenPos, tweenRot, tweenFade, tweenZoom;
    Engine::Vec3 cameraPos;
    Engine::Rotation cameraRot = Engine::Rotation::Identity;
    float changeX = 0; // asked for in this frame
    float changeY = 0;
    int chargedGirl = 0;

    DESCRIBE_CLASS(PromiseCamera, (Engine::Component)); // in the source
};
} // namespace Game
