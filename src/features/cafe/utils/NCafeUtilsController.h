#pragma once
#include "engine/math/Rotation.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/random/Random.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "features/cafe/frame/NCafeController.h"
#include "features/cafe/items/NCafeTree.h"
#include "game/effects/props/NCafeAreaType.h"

namespace Game {
class NCafeAiChar;
class NCafeGirl;
class NCafeGuest;
class NCafeItemObjectCollider;
struct NCafeArea;
struct NCafeGuestSeat;
struct NCafeTheme;

// The rules of the cafe: what a piece is and where it may stand, who can reach what, and how weights are drawn. It has
// no state; every answer is that of the shown house at the moment. What is asked about a missing piece is answered with
// false, 0 or nothing, and isn't logged.
class NCafeUtilsController : public NCafeController {
  public:
    using Guid = std::uint32_t;
    using Vec3 = Engine::Vec3;
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using MaterialPtr = Engine::Ref<Engine::Material>;
    using AgentPtr = Engine::Ref<Engine::NavigationAgent>;
    using Names = std::vector<std::string>;
    using SeatPtr = std::shared_ptr<NCafeGuestSeat>;

    // Kinds of items
    bool IsSystemItem(const NCafeItemPtr& item) const;  // belongs to the scene
    bool IsDefaultItem(const NCafeItemPtr& item) const; // stands there until the player replaces it
    bool IsCustomItem(const NCafeItemPtr& item) const;  // a player can own it
    bool IsCustomItemId(std::uint32_t id) const;
    bool IsNormalItem(const NCafeItemPtr& item) const; // custom, and neither of the first two
    bool IsWall(const NCafeItemPtr& item) const;
    bool IsFloor(const NCafeItemPtr& item) const;
    bool IsCarptet(const NCafeItemPtr& item) const;
    bool IsFirstWall(const NCafeItemPtr& item) const;
    bool IsWallPaper(const NCafeItemPtr& item) const;
    bool IsDoorWindow(const NCafeItemPtr& item) const;
    bool CanPlaceInArea(const NCafeItemPtr& item, NCafeAreaType area) const;
    bool IsInWall(Guid guid) const; // hangs on a wall, perhaps by way of other pieces
    bool IsInScene(const NCafeItemPtr& item) const;
    bool IsInSceneAndActive(const NCafeItemPtr& item) const;

    // The house
    std::uint32_t GetRoomDefaultObjId(Guid defaultId) const; // the placed item that replaces this default one, or 0
    std::vector<NCafeItemPtr> GetAvailableParents(Guid guid, NCafeAreaType area) const; // what it could stand on
    std::vector<NCafeTreeNode::Ptr> GetChildNodes(Guid guid) const;                     // what stands on it
    int MaxAreaItemCount(int level, NCafeAreaType type) const;

    // What a level of the cafe opens
    bool IsOpenRest(int level) const;
    bool IsOpenDrom(int level) const;
    bool IsOpenShop(int level) const;
    bool IsOpenGirlMission(int level) const;
    bool IsOpenRandomMission(int level) const;
    int OpenTrainCount(int level) const; // places

    // Themes
    int CheckAppyTheme(NCafeAreaType, Guid) const { return 0; } // they can always be applied

    bool IsCustomTheme(const std::shared_ptr<NCafeTheme>& theme) const; // the player has made it
    bool IsUsedTheme(const std::shared_ptr<NCafeTheme>& theme) const;   // a room still has an item as it says
    int GetThemeScore(Guid guid) const;
    // Finds the pieces that a theme needs. Returns true if the area and the store have them all; otherwise the list
    // also has what other areas can give, and may lack some.
    bool CalcThemeItems(NCafeAreaType area, Guid themeGuid, std::vector<NCafeItemPtr>& items) const;

    // Seats, and the named points of models: "girl_1", "guest_1_2", "biz_1", "event_1"
    Guid GetSeatItem(const SeatPtr& seat) const; // its furniture
    int GetSeatIndex(const SeatPtr& seat) const; // on that
    Names GetSeatPoints(const SeatPtr& seat, const std::string& type) const;
    Names GetSeatGirlPoints(const SeatPtr& seat) const;
    Names GetItemPoints(Guid guid, const std::string& type) const;    // whose names begin so
    ObjectPtr GetItemPoint(Guid guid, const std::string& name) const; // a missing one is logged
    Vec3 GetItemPointGrid(Guid guid, const std::string& name, Vec3& position, Engine::Rotation& rotation) const;
    // The same, moved to the nearest node of the room's floor.
    Vec3 GetItemPointNearestGrid(Guid guid, const std::string& name, Vec3& position, Engine::Rotation& rotation) const;

    // Fixed places of the scene: the bar counter, the entrance, the coffee machine
    Vec3 BataiPos() const;
    Vec3 EnterDoorPos() const;
    Vec3 MakeCoffeePos() const;
    SVector2 BataiGridPos() const; // the nearest node of the cafe's floor
    SVector2 EnterDoorGridPos() const;
    SVector2 MakeCoffeeGridPos() const;
    ObjectPtr GetBaTaiPos(const std::string& name) const; // a point of the best bar counter
    void UpdateBossPosition() const;                      // to behind it

    // Modes
    bool IsEditorMode() const;
    bool IsYulanMode() const; // a theme is being previewed
    bool IsOperatingCamera() const;
    NCafeAreaType GetAreaTypeEditor(NCafeAreaType type) const;

    // Scene objects
    void SetActive(const ObjectPtr& obj, bool active) const;
    // Moves an object onto another one, or to its parent's origin if there is none. Its own scale becomes 1.
    void ResetTransform(const ObjectPtr& trans, const ObjectPtr& other) const;
    MaterialPtr FindWallMaterial(const ObjectPtr& obj) const; // whose name has "wall" in it, but not in front
    Engine::Ref<NCafeItemObjectCollider> GetItemObjectShow(const NCafeItemPtr& item) const;
    ObjectPtr ClickNamesIsContainx(const std::string& text) const; // under the pointer, with the text in its name

    // Walking
    void AllowAreaMask(const ObjectPtr& obj, const std::string& areaName, bool flag) const;
    void AllowAreaMask(const AgentPtr& agent, const std::string& areaName, bool flag) const;
    NCafeAreaType GetAreaByNavmeshAgentMask(int mask) const;
    AgentPtr AddNavMeshAgent(const ObjectPtr& obj) const; // as all characters of the cafe have it
    void UpdateNavMeshObstacle(NCafeAreaType type) const; // whatever stands in the way cuts the mesh
    // Returns true if a collider of that name, or an obstacle, is within reach around the point.
    bool GetAroundHaveCollider(Vec3 position, const std::string& colliderName, float R) const;

    void DrawPlaneGird(NCafeAreaType) const {} // drew the floor's outline for developers

    bool IsGuest2SeatReachable(const NCafeItemPtr& item, const std::string& point) const;
    bool IsDoor2BaitaiReachable() const;
    bool IsGirl2TableReachable(const NCafeItemPtr& item) const;
    // Whether all points are on walkable ground. An item alone means its free event points; none of them is fine.
    bool CheckPointWalkable(NCafeAreaType area, Guid item, const Names& ps) const;
    bool CheckPointWalkable(const NCafeItemPtr& item) const;

    // What girls do with furniture
    bool CanInteractive(const std::shared_ptr<NCafeItemTemplate>& row) const;
    bool CanInteractive(const NCafeItemPtr& item) const;
    // Chooses one by the girl's weights. Returns false if she can't go there, or if there is none.
    bool RandomAreaItemCanInteraction(NCafeAreaType Areatype, Guid guid, NCafeItemPtr& item, Names& retPos,
                                      std::string& ev) const;
    // The result is 1 if a girl can use it, or if nobody ever can; -1 if its places are taken, -2 if there's no way.
    bool GirlControlItemInteraction(const NCafeItemPtr& item, Names& pos, std::string& ev, int& result) const;
    bool CheckEventCD(Guid guid) const; // her last event is long enough ago
    void UpdateCharacterEventPos(const Engine::Ref<NCafeAiChar>& who, Guid itemGuid, const std::string& prefix) const;
    int GetGirlTrainPos(std::uint64_t roleId, int girlId) const; // 0 if she doesn't train, -1 for others' girls
    bool IsGirlTraining(std::uint64_t roleId, int girlId) const;

    // Customers and bubbles
    std::string RandomHUDAction(const std::shared_ptr<NCafeHUDAction>& action) const;
    std::string GetGuestSeatType(const Engine::Ref<NCafeGuest>& guest) const; // the ending of animations' names
    std::string GetGirlUpCoffeeType(const Engine::Ref<NCafeGirl>& girl) const;
    void CalcGuestProb(int id, int& baseProb, int& addProb) const;
    bool IsObjectHUDShow(Guid guid) const;

    // The rest
    NCafeItemPtr GetAreaLightItem() const; // the sun
    std::string GetLanguageByArea(NCafeAreaType area) const;
    int RandomPick(const std::vector<int>& list) const; // 0 of an empty list
    std::string StringReverse(const std::string& s) const;
    static float AngleSigned(Vec3 from, Vec3 to, Vec3 axis); // degrees

    // Returns the same elements in a random order.
    template <class T>
    static std::vector<T> Shuffle(std::vector<T> lst) {
        for (int n = static_cast<int>(lst.size()); n > 1; --n) std::swap(lst[n - 1], lst[Engine::Random::Int(0, n)]);
        return lst;
    }

    // Returns the index that was drawn, or -1 if no weight is above 0.
    static int DrawByWeight(const std::vector<int>& weights);

  private:
    std::shared_ptr<NCafeLevel> Level(int level) const;
    Vec3 PointPosition(const std::string& scenePoint) const;
    SVector2 PointCell(const std::string& scenePoint) const;
    bool IsAnyPointReachable(Vec3 from, Guid item, const std::string& prefix) const;
    bool BlocksWay(const NCafeItemPtr& item) const;
    // The event points of an item that nobody holds; none if it has no events.
    static Names FreeEventPoints(const NCafeItemPtr& item);

    DESCRIBE_CLASS(NCafeUtilsController, (NCafeController)); // in the source
};
} // namespace Game
