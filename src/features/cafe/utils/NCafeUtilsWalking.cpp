/*
 * Answers whether characters can get to the points of furniture, and prepares what the answer
 * depends on: agents with their allowed areas, and obstacles that cut the mesh. Reachability asks
 * for a path between two positions, while walkability looks at a single node of a room's grid, so
 * the two can differ for the same point. The remaining methods look for objects by ray or place
 * the boss at the counter. Most of it works on the spawned objects of items, and a piece without
 * one has no points, obstacle or collider to offer.
 */
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/input/Input.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/navigation/World.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/path/NCafePathController.h"
#include "features/cafe/scene/NCafeItemEditorMode.h"
#include "features/cafe/utils/NCafeUtilsController.h"

// Who can reach what, and what stands in the way.
namespace Game {
using Engine::Vec3, Engine::Text::Format;

namespace {
constexpr int BarCounterType = 58;
}

// One reachable point is enough, and the search stops there. Points that can't be found are passed
// over, and an item with no point of that prefix counts as unreachable.
bool NCafeUtilsController::IsAnyPointReachable(Vec3 from, Guid item, const std::string& prefix) const {
    return std::ranges::any_of(GetItemPoints(item, prefix), [&](const std::string& name) {
        const ObjectPtr point = GetItemPoint(item, name);
        return point && NCafeManager::Path->NavIsReachalbe(from, point->Position());
    });
}

// Turns a table place into the seats that belong to it: "biz_2" becomes the prefix "guest_2_",
// which fits "guest_2_1". The closing underscore matters, as "guest_2" would also fit
// "guest_21_1". A name without "biz_" or without a number after it gives false.
bool NCafeUtilsController::IsGuest2SeatReachable(const NCafeItemPtr& item, const std::string& point) const {
    constexpr std::string_view Seat = "biz_";
    if (!item || !point.starts_with(Seat)) return false;
    const auto number = Engine::Text::Try<int>(std::string_view(point).substr(Seat.size()));
    return number && IsAnyPointReachable(BataiPos(), item->Guid, Format("guest_{0}_", *number));
}

bool NCafeUtilsController::IsDoor2BaitaiReachable() const {
    return NCafeManager::Path->NavIsReachalbe(EnterDoorPos(), BataiPos());
}

bool NCafeUtilsController::IsGirl2TableReachable(const NCafeItemPtr& item) const {
    return item && IsAnyPointReachable(MakeCoffeePos(), item->Guid, "girl_");
}

// A point is first moved to the nearest node and that node is tested, so it needn't lie exactly on
// the grid. One missing or blocked point fails the whole list, and an empty list fails too, unlike
// in the overload for an item.
bool NCafeUtilsController::CheckPointWalkable(NCafeAreaType area, Guid item, const Names& ps) const {
    const auto isWalkable = [&](const std::string& name) {
        const ObjectPtr point = GetItemPoint(item, name);
        if (!point) return false;
        const Vec3 node = NCafeManager::Path->WorldPos2NearestGridPos(area, point->Position());
        return NCafeManager::Path->IsWalkable(area, node.XY());
    };
    return !ps.empty() && std::ranges::all_of(ps, isWalkable);
}

bool NCafeUtilsController::CheckPointWalkable(const NCafeItemPtr& item) const {
    const Names free = FreeEventPoints(item);
    // A null item also has no free points, so the first test returns before the item is read. The
    // two sides can't be swapped.
    return free.empty() || CheckPointWalkable(static_cast<NCafeAreaType>(item->Room), item->Guid, free);
}

void NCafeUtilsController::AllowAreaMask(const ObjectPtr& obj, const std::string& areaName, bool flag) const {
    if (obj) AllowAreaMask(obj->Get<Engine::NavigationAgent>(), areaName, flag);
}

void NCafeUtilsController::AllowAreaMask(const AgentPtr& agent, const std::string& areaName, bool flag) const {
    const int area = Engine::Navigation::AreaOf(areaName);
    // An unknown area name gives a negative index, which must not reach the shift below.
    if (!agent || area < 0) return;
    const std::uint32_t bit = 1u << area;
    // Changes this one bit and leaves the other areas as they were: opening area 7 on a mask of
    // 256 gives 384, and closing it again gives 256.
    agent->areaMask = flag ? agent->areaMask | bit : agent->areaMask & ~bit;
}

NCafeAreaType NCafeUtilsController::GetAreaByNavmeshAgentMask(int mask) const {
    // A mask of 384 has bits 7 and 8 set, its width is 9, and so area 8 decides: Rest. An empty
    // mask gives no valid area and ends up in the default, like the areas not listed.
    switch (std::bit_width(static_cast<std::uint32_t>(mask)) - 1) { // the highest area
    case 5:
    case 6:
        return NCafeAreaType::Dorm;
    case 7:
        return NCafeAreaType::Cafe;
    case 8:
        return NCafeAreaType::Rest;
    default:
        return NCafeAreaType::Outdoor;
    }
}

Engine::Ref<Engine::NavigationAgent> NCafeUtilsController::AddNavMeshAgent(const ObjectPtr& obj) const {
    if (!obj) return nullptr;
    const AgentPtr agent = obj->Add<Engine::NavigationAgent>();
    agent->radius = 0.1f;
    agent->height = 1;
    agent->baseOffset = 0;
    agent->SetStoppingDistance(0);
    agent->crossesLinks = false;
    // AllowAreaMask only adds or removes single bits, so starting from 0 is what keeps areas the
    // caller hasn't named out of the mask.
    agent->areaMask = 0; // the caller allows what it may enter
    agent->avoidance = Engine::AvoidanceQuality::Low;
    agent->angularSpeed = 240;
    agent->acceleration = 10;
    return agent;
}

// The order of the tests matters. The counter blocks even where it is a default item, while other
// default items don't. A piece standing directly on the floor blocks unless it is a carpet. A vase
// on a table has the table as its parent, so it adds no obstacle of its own; the table does that.
bool NCafeUtilsController::BlocksWay(const NCafeItemPtr& item) const {
    if (item->Type() == BarCounterType) return true;
    if (IsDefaultItem(item)) return false;
    if (IsFloor(NCafeManager::Data->GetItem(item->Parent))) return !IsCarptet(item);
    return IsInWall(item->Guid);
}

// Reads the pieces as they stand now, so one that has been moved since counts only after another
// call. An item without an object is logged and passed over, and the rest are still handled.
void NCafeUtilsController::UpdateNavMeshObstacle(NCafeAreaType type) const {
    for (const NCafeItemPtr& item : NCafeManager::Data->GetAreaItems(type)) {
        const ObjectPtr object = item->Pool ? item->Pool->Obj : nullptr;
        if (!object) {
            Logger::Error("obj id {0} is null", item->Id());
            continue;
        }

        auto obstacle = object->Get<Engine::NavigationObstacle>();
        if (!BlocksWay(item)) {
            // Switched off rather than removed, so the same obstacle serves again once the piece
            // is back on the floor.
            if (obstacle) obstacle->SetEnabled(false);
            continue;
        }
        const auto box = object->Get<Engine::BoxCollider>();
        // Only a box collider gives the measures for a new obstacle. An obstacle that is there
        // without a box keeps its own size; with a box, its size is taken over again on each call.
        if (!obstacle && box) obstacle = object->Add<Engine::NavigationObstacle>();
        if (!obstacle) continue;
        if (box) {
            obstacle->center = box->Center();
            obstacle->size = box->Size();
        }
        obstacle->carving = true;
        obstacle->SetEnabled(true);
    }
}

bool NCafeUtilsController::GetAroundHaveCollider(Vec3 position, const std::string& colliderName, float R) const {
    // Written this way round so that a NaN is refused along with 0 and negative values.
    if (!(R > 0)) return false;
    constexpr Vec3 Forward = Vec3::Forward, Right = Vec3::Right, Up = Vec3::Up;
    // The diagonals are tilted: the two towards the front rise, and their opposites towards the
    // back fall. Together with the four level directions that makes eight rays, and something
    // lying between them isn't noticed.
    constexpr Vec3 FrontRight = Right + Up + Forward, FrontLeft = Up + Forward - Right;
    const Vec3 directions[] = {Forward,    Right,       Forward * -1.0f, Right * -1.0f,
                               FrontRight, -FrontRight, FrontLeft,       -FrontLeft};
    return std::ranges::any_of(directions, [&](Vec3 direction) {
        const Engine::Hit hit = Engine::Physics::Ray(position, direction, R);
        if (!hit) return false;
        const ObjectPtr& object = hit.collider->Object();
        // The name has to match in full, but any obstacle counts whatever its name.
        return object->Name() == colliderName || object->Get<Engine::NavigationObstacle>();
    });
}

Engine::Ref<Engine::SceneObject> NCafeUtilsController::GetBaTaiPos(const std::string& name) const {
    NCafeItemPtr best;
    // The highest id wins, and of equal ids the first one found stays. Without a counter in the
    // cafe the result is null.
    for (const NCafeItemPtr& item : NCafeManager::Data->GetPlacedItems({BarCounterType}, NCafeAreaType::Cafe))
        if (!best || item->Id() > best->Id()) best = item;
    return best ? GetItemPoint(best->Guid, name) : nullptr;
}

void NCafeUtilsController::UpdateBossPosition() const {
    const ObjectPtr place = GetBaTaiPos("BossPos");
    if (!place) return;
    // Holds its own reference to the place, since it runs again after this method has returned.
    // Both the place and the character controller are tested on each run because either may be
    // gone by then.
    const auto moveBoss = [place] {
        if (place && NCafeManager::Character) NCafeManager::Character->UpdateBossTrans(place);
    };
    moveBoss();
    Timer::Add(0.1f, moveBoss); // the counter may still be moving
}

// The component is added on first use and found again on later calls. An object without a collider
// doesn't get one.
Engine::Ref<NCafeItemObjectCollider> NCafeUtilsController::GetItemObjectShow(const NCafeItemPtr& item) const {
    const ObjectPtr object = item && item->Pool ? item->Pool->Obj : nullptr;
    if (!object) return nullptr;
    if (auto shown = object->Get<NCafeItemObjectCollider>()) return shown;
    return object->Get<Engine::Collider>() ? object->Add<NCafeItemObjectCollider>() : nullptr;
}

Engine::Ref<Engine::SceneObject> NCafeUtilsController::ClickNamesIsContainx(const std::string& text) const {
    const auto camera = Engine::Camera::Main();
    // An empty text would be found in every name and pick whatever was hit, so it is refused.
    if (text.empty() || !camera) return nullptr;
    const Engine::Ray ray = camera->ScreenToRay(Engine::Input::Pointer());
    std::vector<Engine::Hit> hits;
    // Takes all hits along the ray, so an object can be found even with others in front of it. If
    // several names fit, the first in the list of hits is returned.
    Engine::Physics::RayAll(ray.origin, ray.direction, Engine::Physics::Endless, hits);
    for (const Engine::Hit& hit : hits)
        if (hit.collider->Object()->Name().find(text) != std::string::npos) return hit.collider->Object();
    return nullptr;
}
} // namespace Game
