/*
 * Turns world positions into places on the two map pictures. Update does the work at a limited
 * rate: it reads the map's corners once they are known, scrolls the small map, moves the player's
 * mark on the large one, and places the present and the next circle on both. Everything goes
 * through PlaceOn, which divides by extent, so nothing is placed while either side is zero.
 */
#include "game/hud/modes/RoyaleMaps.h"
#include "engine/ui/Controls.h"
#include "engine/ui/UiRect.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/online/bigmap/BigWorldPoints.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/royale/CircleMesh.h"
#include "game/ui/widgets/Panels.h"

namespace Game {
using namespace Engine;
using Panels::Part, Panels::Show;

constexpr float UpdatePeriodSeconds = 0.05f;

// MiniObj and MaxObj are used to find the parts after them, so the class must go on declaring them
// before those parts.
RoyaleMaps::RoyaleMaps(const ObjectPtr& screen)
    : MiniObj(Part(screen, "MiniMap")), MiniMap(Part<UiRect>(MiniObj, "Mask/Map")), MaxObj(Part(screen, "MaxMap")),
      MaxMap(Part<UiRect>(MaxObj, "Map")), MaxMapPlayer(Part<UiRect>(MaxObj, "Player")),
      nowCircle{Part<UiRect>(MiniObj, "Mask/Map/NowCircle"), Part<UiRect>(MaxObj, "Mask/NowCircle")},
      nextCircle{Part<UiRect>(MiniObj, "Mask/Map/NextCircle"), Part<UiRect>(MaxObj, "Mask/NextCircle")} {
    for (const CircleMarker& marker : {nowCircle, nextCircle}) {
        Show(marker.onMiniMap, false);
        Show(marker.onMaxMap, false);
    }
    Show(MiniObj, false);
    Show(MaxObj, false);

    const ObjectPtr whole = MaxObj;
    Part<Button>(MiniObj, "Mask/Map")->OnClick().Add({whole, [whole] { whole->SetActive(true); }});
    Part<Button>(screen, "MaxMap")->OnClick().Add({whole, [whole] { whole->SetActive(false); }});
}

void RoyaleMaps::Update(float seconds) {
    PosUpdateCD -= seconds;
    const auto leader = Fight::GetLocalLeader();
    // Without a leader the countdown stays at or below zero, so the next call tries again at once.
    if (PosUpdateCD > 0 || !leader) return;
    PosUpdateCD = UpdatePeriodSeconds;

    // A zero extent means the corners are not yet known, so they are asked for again at each
    // update until they differ. Corner 1 gives the length along x, corner 2 the length along z,
    // which is kept in extent.y.
    if (extent == Vec2()) {
        std::array<Vec3, 4> corners{};
        BigWorldPoints::GetFourMapPoint(corners);
        origin = corners[0];
        extent = {corners[1].x - origin.x, corners[2].z - origin.z};
    }
    if (extent.x == 0 || extent.y == 0) return;

    const Vec3 player = leader->Object()->Position();
    // The picture moves against the player, which keeps her under the middle. If she belongs 250
    // right of the picture's middle, the picture goes 250 left.
    MiniMap->SetAnchoredPosition(-PlaceOn(*MiniMap, player));
    MaxMapPlayer->SetAnchoredPosition(PlaceOn(*MaxMap, player));

    const auto circle = Fight::GetLocalPlayer()->BattleGroundCirCle->GetRenderer();
    if (!circle) return;
    ShowCircle(nowCircle, circle->NowCenter, circle->NowRange);
    ShowCircle(nextCircle, circle->NextCenter, circle->NextRange);
}

// Returns where a point of the world lies on a map's picture, measured from its middle.
Vec2 RoyaleMaps::PlaceOn(const UiRect& map, Vec3 point) const {
    // Share 0 is the origin's edge and 1 the opposite one. On a picture 1000 wide, 0.75 gives 750
    // - 500 = 250 from the middle.
    const Vec2 share{(point.x - origin.x) / extent.x, (point.z - origin.z) / extent.y};
    return map.Size() * share - map.Size() / 2;
}

void RoyaleMaps::ShowCircle(const CircleMarker& marker, Vec3 center, float radius) const {
    // The marker spans the diameter: radius 50 on a 1000 metre map, drawn 800 wide, gives 80. One
    // size and place serve both maps because their pictures are equally large.
    const Vec2 size = MaxMap->Size() * Vec2{2 * radius / extent.x, 2 * radius / extent.y};
    for (const RectPtr& rect : {marker.onMiniMap, marker.onMaxMap}) {
        Show(rect, true);
        rect->SetSize(size);
        rect->SetAnchoredPosition(PlaceOn(*MaxMap, center));
    }
}
} // namespace Game
