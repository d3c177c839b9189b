#pragma once
#include "engine/math/Curve.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include <optional>
#include <vector>

// Components that give bullets their look and leave their logic alone.
namespace Engine {
class Mesh;
}

DEFINE_ENUM(SimpleBulletShowType, int, Normal, Billboard, StretchedBillboard)

// Turns a bullet's mesh to the camera, spins and colours it, and fades it out at the end.
class SimpleBulletFeature : public Engine::Component {
  public:
    SimpleBulletShowType showType = SimpleBulletShowType::Billboard;
    bool isShowBack = false; // faces away from the camera
    bool isShowLeft = false; // a stretched billboard lies along the reverse of its parent's forward
    bool isCustomColor = false;
    Engine::Color customColor = Engine::Color::White;
    bool isUpdateColor = false; // the colour runs through `updateColor`
    float updateColorTime = 1;  // seconds
    Engine::Gradient updateColor;
    Engine::Vec3 rotateSpeed;  // degrees a second
    float FadeOutTime = 0.25f; // seconds; 0 or less for no fade

    // Starts the fade of all visuals of a bullet and returns how many seconds it lasts. A bullet whose time ran out
    // fades without growing.
    static float GetFadeOutTime(const Engine::Ref<Engine::SceneObject>& obj, bool isTimeEnd);
    void StartFadeOut();
    // Starts over. The effect pool calls it for objects that it hands out without activating them.
    void Show();

    void Created() override;

    void Enabled() override { Show(); }

    void Frame() override;
    void BeforeDraw(Engine::Camera& camera) override;

  private:
    static float FadeOutBelow(const Engine::SceneObject& object);
    void Paint(Engine::Color color);
    void Spin();
    void FaceAlongAxis(Engine::Vec3 cameraPosition);

    float startTime = 0;
    float billboardAngle = 0; // degrees
    std::optional<float> fadeOutStartTime;
    float fadeOutAlpha = 1;
    Engine::Ref<Engine::Mesh> mesh;
    std::vector<float> meshAlpha; // of each vertex, as loaded
    Engine::Color lastSetCol = Engine::Color::White;

    DESCRIBE(SimpleBulletFeature, (Engine::Component), showType, isShowBack, isShowLeft, isCustomColor, customColor,
             isUpdateColor, updateColorTime, updateColor, rotateSpeed, FadeOutTime, GetFadeOutTime, StartFadeOut)
};

// Scales a bullet along a curve when it appears, and lets it swell while it fades.
class SimpleBulletScale : public Engine::Component {
  public:
    float ScaleTime = 1; // seconds
    bool isXScale = false;
    bool isYScale = false; // with both, z is scaled as well
    Engine::Curve ScaleClip;
    float FadeOutTime = 0.25f; // seconds
    float FadeOutSize = 1.5f;  // factor at the end of the fade

    void StartFadeOut();
    // Starts over.
    void Show();

    void Created() override;

    void Enabled() override { Show(); }

    void LateFrame() override;

  private:
    float startTime = 0;
    Engine::Vec3 oriScale = Engine::Vec3::One;
    bool isScaleEnd = false;
    std::optional<float> fadeOutStartTime;
    Engine::Vec3 oriFadeOutScale;

    DESCRIBE(SimpleBulletScale, (Engine::Component), ScaleTime, isXScale, isYScale, ScaleClip, FadeOutTime, FadeOutSize,
             StartFadeOut)
};

namespace Game {
// Stretches a chain of links between two objects.
class SchoolChain : public Engine::Component {
  public:
    Engine::Ref<Engine::SceneObject> LinkObject; // the prefab of one link
    float ObjLen = 0;                            // its length in metres
    float AngleOffset = 0;                       // degrees of roll from one link to the next
    Engine::Ref<Engine::SceneObject> ChainStart;
    Engine::Ref<Engine::SceneObject> ChainEnd;

    float Length() const;
    int ObjCount() const;

    void Frame() override;

  private:
    std::vector<Engine::Ref<Engine::SceneObject>> lstObj;

    DESCRIBE_CLASS(SchoolChain, (Engine::Component)) {
        MEMBERS(SchoolChain, LinkObject, ObjLen, AngleOffset, ChainStart, ChainEnd)
        d.Property("Length", &SchoolChain::Length);
        d.Property("ObjCount", &SchoolChain::ObjCount);
    }
};
} // namespace Game
