#pragma once
#include "engine/math/Curve.h"
#include "engine/routine/Event.h"
#include "engine/scene/SceneObject.h"
#include <array>
#include <map>

namespace Engine {
class LineRenderer;
class Material;
} // namespace Engine

namespace Game {
// The 3-D map behind the choice of levels. The children of "Level_1" to "Level_7" are each chapter's points; the
// unlocked ones get an effect and lines between them. The static methods reach the one live map, if there is one.
class UI_LevelMapBg : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using ClickMapEvent = Engine::Event<void(int)>;

    Engine::Ref<Engine::Camera> selfCamera;
    std::vector<ObjectPtr> objEffs; // templates by effect type; type 0 marks a point
    // By line type.
    std::vector<Engine::Ref<Engine::Material>> materialLight;
    std::vector<float> lineWidth;
    float tiline = 1;                 // repeats of a line's texture in a metre
    std::vector<ObjectPtr> cameraPos; // for each chapter; its children, named by number, are those of its levels
    Engine::Curve curve;              // a camera move's progress over its seconds
    ClickMapEvent callBack;           // gets the number of a tapped level

    static void ShowLevel(int chapter, int diff, int LevelCount);
    static void ShowOrHide(bool bActive);
    // Replaces the listener of `callBack`.
    static void AddListener(const Engine::Callback<void(int)>& call);
    // A chapter or an index of 0 leaves that step out.
    static void MoveCamera(int chapter, int index);

    // Returns an effect that isn't shown; null for an unknown type.
    ObjectPtr GetEff(int type);
    // Shows a chapter with its first levels unlocked.
    void Show(int chapter, int diff, int levelCount);
    // Joins two points of the chapter that is shown.
    void ShowLine(int start, int end, int lineType);

    void Created() override;
    void Frame() override;

  private:
    static constexpr int EffectTypes = 3;

    // Free while its renderer is disabled.
    struct LineRender {
        Engine::Ref<Engine::LineRenderer> line;
        int start = 0, end = 0;
    };

    void HideAll();
    LineRender& LineFor(int start, int end);
    void SetCurrCameraPos(int chapter, int index);
    void AdvanceCamera();
    void CheckTap() const;

    static inline Engine::Ref<UI_LevelMapBg> _ins;

    std::map<int, std::vector<ObjectPtr>> points; // by chapter
    std::vector<ObjectPtr> currPoints;
    std::array<std::vector<ObjectPtr>, EffectTypes> effPoints;
    std::vector<LineRender> lineRenders;

    ObjectPtr currCameraPos;
    bool isMoving = false;
    float elapesTime = 0;
    // Where the move began.
    Engine::Vec3 camPos;
    Engine::Rotation camRot;

    DESCRIBE_CLASS(UI_LevelMapBg, (Engine::Component)) {
        MEMBERS(UI_LevelMapBg, selfCamera, objEffs, materialLight, lineWidth, tiline, cameraPos, curve, callBack)
        MEMBERS(UI_LevelMapBg, ShowLevel, ShowOrHide, AddListener, MoveCamera, GetEff, Show, ShowLine)
    }
};
} // namespace Game
