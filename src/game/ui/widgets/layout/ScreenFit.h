#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/math/Curve.h"
#include "engine/ui/Graphic.h"
#include "game/config/records/Screens.h"
#include <memory>

namespace Engine {
class CanvasScaler;
}

// Components that fit the interface, which is made for 1280 by 720, to the phone's screen.
namespace Game {
// The root of a screen's content, which shrinks to the safe area on the devices of UISafeArea.txt.
class ModifyUISafePos : public Engine::Component {
  public:
    using ScreenAndSafePos = ModifyUISafePosScreenAndSafePos;

    // What one screen takes instead of the device's own safe area.
    struct UIOffsetInfo {
        float UISafeWidthRate = 1;
        float UISafeHeightRate = 1;
        Engine::Vec2 offset; // the root's anchored position

        DESCRIBE(UIOffsetInfo, (), UISafeWidthRate, UISafeHeightRate, offset)
    };

    static inline Engine::OrderedMap<std::string, std::shared_ptr<ScreenAndSafePos>> SafePosInfo; // by device model
    static inline std::string ServiceName;                                                        // this device's model
    // The safe area's share of the screen.
    static inline float SafeWidthRate = 0;
    static inline float SafeHeightRate = 0;
    // Both by the screen's name.
    static inline Engine::OrderedMap<std::string, UIOffsetInfo> UIoffset;
    static inline Engine::OrderedMap<std::string, std::vector<Engine::Ref<ModifyUISafePos>>> modifyUISafePosList;

    Engine::Ref<Engine::CanvasScaler> canvasScaler; // the name of its object is the screen's

    // Fits every root of a screen.
    static void GetAndInitSclassSafePos(const std::string& name);
    // Returns whether the table has a row for this device.
    static bool CheckHasSafeArea();
    // Reads the table.
    static void InitInfo();
    // Fits this root.
    void Init(const std::string& uiName) const;

    void Created() override;

  private:
    static void ReadScreenOffsets(const ScreenAndSafePos& device);

    static inline bool isTableRead = false;

    DESCRIBE(ModifyUISafePos, (Engine::Component), SafePosInfo, ServiceName, SafeWidthRate, SafeHeightRate, UIoffset,
             modifyUISafePosList, canvasScaler, GetAndInitSclassSafePos, CheckHasSafeArea, InitInfo, Init)
};

// A stretched background below a safe root, which covers the whole screen nevertheless.
class SafeAreaModifyBg : public Engine::Component {
  public:
    Engine::Ref<Engine::CanvasScaler> canvasScaler;

    // Returns true unless both anchors are in the middle.
    static bool CheckNeedModify(const Engine::UiRect& rect);

    void Created() override;

    DESCRIBE(SafeAreaModifyBg, (Engine::Component), canvasScaler)
};

// Lets the canvas of its object keep the reference height on screens wider than 16:9, and the width on all others.
class AspectFitter : public Engine::Component {
  public:
    // Switched off, the canvas always keeps the width.
    bool Apply() const { return apply; }

    void SetApply(bool value);
    void ApplyMatch() const;

    void Created() override { ApplyMatch(); }

  private:
    bool apply = true;

    DESCRIBE_CLASS(AspectFitter, (Engine::Component)) {
        MEMBERS(AspectFitter, apply, ApplyMatch)
        d.Property("Apply", &AspectFitter::Apply, &AspectFitter::SetApply);
    }
};

// Keeps the screen awake for as long as there is any such component.
class SetScreenSleep : public Engine::Component {
  public:
    void Created() override;
    void Destroyed() override;

  private:
    static inline int count = 0;
    static inline int orgTime = 0; // the timeout before the first one

    DESCRIBE(SetScreenSleep, (Engine::Component))
};

// Multiplies the scale of some objects by looping curves, after whatever else has set it in the frame.
class UIResetScale : public Engine::Component {
  public:
    bool containAllChild = false; // adds all children to `scaleTrans`
    std::vector<Engine::Ref<Engine::SceneObject>> scaleTrans;
    bool changeScaleX = false;
    bool changeScaleY = false;
    bool changeScaleZ = false;
    // Factors over seconds.
    Engine::Curve x;
    Engine::Curve y;
    Engine::Curve z;

    void Created() override;

    void Enabled() override { elapesTime = 0; }

    void LateFrame() override;

  private:
    float elapesTime = 0;

    DESCRIBE(UIResetScale, (Engine::Component), containAllChild, scaleTrans, changeScaleX, changeScaleY, changeScaleZ,
             x, y, z)
};

// Takes hits and draws nothing.
class UIRect : public Engine::Graphic {
    void Fill(Engine::UiMesh&) override {}

    DESCRIBE(UIRect, (Engine::Graphic))
};
} // namespace Game

// Scales its object by a curve over the screen's aspect ratio.
class ScreenAdaptation : public Engine::Component {
  public:
    Engine::Curve curve;

    // Returns the screen's width divided by its height.
    static float GetScale();

    float GetLocalScale(float aspect) const { return curve.At(aspect); }

    void Started() override;
    void Frame() override;

  private:
    Engine::Vec3 oldScale;

    DESCRIBE(ScreenAdaptation, (Engine::Component), curve, GetScale, GetLocalScale)
};

// Sizes the root of a comic screen: as wide as the screen, but at most twice its height.
class CartoonUIModify : public Engine::Component {
  public:
    Engine::Ref<Engine::CanvasScaler> scaler;

    void Started() override;

    DESCRIBE(CartoonUIModify, (Engine::Component), scaler)
};

// Marks the screen of the big world.
class BigWorldUI : public Engine::Component {
    DESCRIBE(BigWorldUI, (Engine::Component))
};
