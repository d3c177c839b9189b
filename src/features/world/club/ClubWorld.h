#pragma once
#include "engine/input/Input.h"
#include "engine/math/Curve.h"
#include "engine/render/Camera.h"
#include "engine/routine/Callback.h"
#include "engine/routine/Routine.h"
#include "engine/tween/Tween.h"
#include "engine/ui/UiRect.h"
#include "features/world/club/ClubGrid.h"
#include "features/world/club/ClubMgr.h"
#include "features/world/club/ClubWayPoints.h"
#include <optional>

namespace Game {
// A cell that stands on the ball.
struct ClubGridInfo {
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    ObjectPtr parent; // its pivot, which turns it to its place
    ObjectPtr grid;
    Engine::Ref<ClubGrid> gridScript;
    std::string gridPath;
    bool isPosUp = false; // raised

    DESCRIBE(ClubGridInfo, (), parent, grid, gridScript, gridPath, isPosUp)
};

// An element of the interface that follows a cell.
struct ClubMappingLink {
    int gridId = 0;
    Engine::Ref<Engine::Camera> uiCamera;
    Engine::Ref<Engine::UiRect> parent;
    Engine::Ref<Engine::UiRect> uiRect;
    Engine::Ref<Engine::SceneObject> worldTrans; // the cell

    DESCRIBE(ClubMappingLink, (), gridId, uiCamera, parent, uiRect, worldTrans)
};

// The club's map: a ball with the cells of ClubMgr, which a finger turns and two fingers zoom. A tap flies to a cell,
// and the scripts show its level. The ball's centre is the world's origin; below `root` is a pivot for each cell,
// "jichu001" for cell 1. Cells are colliders on the layer "BossColliderLayer" or "DiyWall".
//
//     Game.ClubMgr.Instance:ClubMgrLoad(1)
//     Game.ClubMgr.SetClubBossData(12, 100, 0, true)   -- for each cell with progress
//     world:OnEnter(function() world:InitInfo(labels) end)
//     function ClubCommon.OnClickGrid(cell, hasArrived) … end
class ClubWorld : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Action = Engine::Callback<void()>;
    using GridInfo = std::shared_ptr<ClubGridInfo>;
    using Way = std::vector<int>; // cells
    static inline float ballRaduis = 53.9f;

    ObjectPtr root;
    ObjectPtr ball;
    ObjectPtr startCameraPos; // where the opening flight begins
    ObjectPtr minCameraPos;   // the ends of the zoom
    ObjectPtr maxCameraPos;
    ObjectPtr centerCameraPos;    // in front of the chosen cell
    Engine::Curve infoScaleCurve; // a label's size by its cell's distance
    Engine::Curve moveToCenterCurve;
    Engine::Curve moveBackCurve;
    std::string selectEffPath = "Particle/other/scene/e_club_tip_choose.prefab";
    std::vector<Engine::Ref<Engine::Renderer>> ballBoundaryRender;
    Engine::Color ballBoundaryColor{0.749f, 0.749f, 0.749f, 0.502f};
    float moveSpeedx = 5;
    float moveSpeedy = 5;
    float maxAngleX = 7.5f;
    float minAngleX = -5.5f;
    float maxAngleY = 7.5f;
    float minAngleY = -13;
    float ZoomSpeed = 0.1f;
    float startMoveTime = 1; // seconds
    float moveToCenterTime = 0.5f;
    float startLerpPoint = 0.8f; // the zoom, from 0 at minCameraPos to 1
    float gridMoveHight = 0.3f;  // of raised cells
    float effectScaleY = 0.2f;   // of the cells' effects while one is chosen
    bool isHideBlood = true;
    bool bTest = false; // repeats the opening flight once
    float eachWayPointShowTime = 0.2f;
    float lineIntervalTime = 2;
    int maxWayPoint = -1;

    Engine::OrderedMap<int, GridInfo> GridParents; // the cells that can be chosen
    std::vector<ClubMappingLink> infoLinks;

    // The cells
    void OnEnter(const Action& callback); // builds them over some frames
    void RefreshGrid();                   // after their progress has changed
    void OnClickGrid(int gridId);
    void InitScreenCenterPos(Engine::Vec2 point); // where chosen cells go on the screen; only the first call counts
    void LuaCallMoveBack();
    void SetLevelInfo(const ObjectPtr& node);
    void InitInfo(const ObjectPtr& node); // its children are labels, each named like its cell

    int CurSelectGrid() const { return curSelectGrid; } // 0 without one

    void SetCurSelectGrid(int gridId);

    // The route (ClubWorldWay.cpp)
    void InitLines();
    void RefreshWay(const Way& way);

    void SetMaxEidtWayCount(int count) { maxWayPoint = count; }

    void PreviewEditWay(bool bEdit, const Way& way);
    void SetEditWay(bool bEdit, const Way& way);
    void ResetWayPoint();
    void ClearEditWayPoint();

    const Way& GetEditWayPoint() const { return wayPoints.cells; }

    void OnSelectWayPoint(Engine::Vec2 point);

    void Created() override;
    void Frame() override;
    void Destroyed() override;

    DESCRIBE_CLASS(ClubWorld, (Engine::Component));

  private:
    struct Pose {
        Engine::Vec3 position;
        Engine::Rotation rotation = Engine::Rotation::Identity;
    };

    static Pose PoseOf(const ObjectPtr& object);
    static Pose Blend(const Pose& from, const Pose& to, float share);
    void PlaceCamera(const Pose& pose);
    Pose ZoomPose() const;

    // The cells
    Engine::Routine Build(Action callback);
    void AddCell(int id);
    void RemoveCells();
    void ShowProgressOf(ClubGridInfo& info, const ClubMgr::Data& data);
    void SetRaised(ClubGridInfo& info, bool isRaised) const;
    ObjectPtr NewCell(const std::string& path, const ObjectPtr& pivot, int id) const;
    Engine::Vec3 SurfacePoint(const ObjectPtr& cell, bool isRaised) const;
    static int CellAt(Engine::Vec2 screenPoint); // 0 without one
    void FollowCells();
    bool PlaceOnScreen(const Engine::Ref<Engine::UiRect>& element, const Engine::Ref<Engine::UiRect>& parent,
                       const Engine::Ref<Engine::Camera>& uiCamera, Engine::Vec3 point) const;

    // Motions (ClubWorldMotion.cpp)
    void PlayOpening();
    void HandleTouches();
    void Drag(float x, float y);
    void TurnBall(float x, float y);
    void Zoom();
    void Tap();
    void StartInertia();
    float AdvanceMotion(const Engine::Curve& curve);
    void MoveToCenter();
    void MoveBack();
    void FadeRing(float share);
    void ShowSelection(bool isShown);
    void ScaleEffects(float height);

    // The route
    void BuildLine(const Way& way);
    void SweepLine();
    void BeginMode(const Way& way);
    void EndModes();
    void EditTap();
    void MarkWayPoint(int cell, bool isMarked);

    ObjectPtr cameraTrans;
    ObjectPtr objSelectEff;
    Engine::Ref<Engine::UiRect> rectLevelInfo;
    Engine::RoutineHandle building;
    std::vector<ObjectPtr> decoration; // cells that can't be chosen

    int curSelectGrid = 0;
    GridInfo curGrid;
    GridInfo lastGrid; // loses its glow
    Pose cameraFrom;
    Engine::Rotation orgBallRot = Engine::Rotation::Identity;
    Engine::Rotation curBallRot = Engine::Rotation::Identity;
    Engine::Rotation centerBallRot = Engine::Rotation::Identity;
    std::optional<Engine::Rotation> centerInitialRot; // turns the world's up to where chosen cells go

    float rotAngleX = 0;
    float rotAngleY = 0;
    float changeX = 0; // of the last drag
    float changeY = 0;
    bool isMove = false; // the touch has become a drag
    bool isClickUI = false;
    Engine::Touch oldTouch1;
    Engine::Touch oldTouch2;

    bool isAutoMoving = false;
    bool isMoveToCenter = false;
    float lerpTime = -1; // of the flight to a cell or back; below 0 without one
    Engine::Tween startSequence;
    Engine::ShaderValues ring;

    ObjectPtr objLine;
    Engine::Ref<Engine::MeshRenderer> lineRender;
    Engine::Ref<Engine::Mesh> line;
    Engine::ShaderValues sweep;
    float lineTime = 0;
    float realWayPointTime = 0;
    bool bEditWay = false;
    bool bPreviewEditWay = false;
    Way currWayPoins; // as given when the mode began
    ClubWayPoints wayPoints;
};
} // namespace Game
