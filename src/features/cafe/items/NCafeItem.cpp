/*
 * Keeps where a piece stands on its surface, beside the placement that the server last reported.
 * UpdateInfo sets both, edits change only the public fields, and IsChanged compares the two until
 * Confirm replaces the record. Turning and dragging both end in SetPos, which limits the piece to
 * its surface and derives X and Y from the cells covered; CalcLocalPosition then turns these cells
 * into a place in the scene.
 */
#include "features/cafe/items/NCafeItem.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/items/NCafeTree.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "protocol/gsproto/House.h"

REGISTER(Game::NCafeItem)

namespace Game {
using Engine::Vec2, Engine::Vec3;

NCafeItem::NCafeItem(const gsproto::furniture& data) : Guid(data.objId()) { UpdateInfo(data); }

// Without a pose the piece counts as lying at cell (0, 0), unturned. The angle is reduced here, so
// a record with 360 doesn't differ from a piece at 0.
NCafeItem::Placement NCafeItem::PlacementOf(const gsproto::furniture& data) {
    Placement placement{data.parentId(), data.roomId(), 0, 0, 0, static_cast<int>(data.status())};
    if (const auto& pose = data.pose()) {
        placement.x = pose->posX();
        placement.y = pose->posY();
        placement.rotate = pose->rotate() % 360;
    }
    return placement;
}

// Region and RegionSize aren't set here; OnRotate(0) computes them once the piece has its scene
// object and its surface.
void NCafeItem::UpdateInfo(const gsproto::furniture& data) {
    netdata = PlacementOf(data);
    Parent = netdata->parent;
    Room = netdata->room;
    X = netdata->x;
    Y = netdata->y;
    Rotate = netdata->rotate;
    State = netdata->state;
    IsNew = data.isNew();
    Template = NCafeManager::Settings->ItemTemplate(data.templateId());
}

// The clone shares the pool entry and tree node instead of getting its own. Without a server's
// record its IsChanged returns false, and a drag under way isn't taken along.
NCafeItemPtr NCafeItem::Clone() const {
    auto clone = std::make_shared<NCafeItem>();
    clone->Copy(*this);
    clone->ForYuLan = ForYuLan;
    clone->Pool = Pool;
    clone->Node = Node;
    return clone;
}

void NCafeItem::Copy(const NCafeItem& o) {
    Guid = o.Guid;
    Parent = o.Parent;
    Room = o.Room;
    X = o.X;
    Y = o.Y;
    Rotate = o.Rotate;
    State = o.State;
    IsNew = o.IsNew;
    Region = o.Region;
    RegionSize = o.RegionSize;
    Template = o.Template;
}

// The guid, template, covered cells and pool entry stay.
void NCafeItem::Clear() {
    Parent = 0;
    Room = 0;
    X = 0;
    Y = 0;
    Rotate = 0;
    State = 0;
}

bool NCafeItem::IsEqual(const NCafeItemPtr& o) const { return !o || (Guid == o->Guid && Present() == o->Present()); }

bool NCafeItem::IsChanged() const { return netdata && *netdata != Present(); }

// Only the record is replaced. What the player has moved since the save was sent stays as it is
// and still counts as a change.
void NCafeItem::Confirm(const gsproto::furniture& saved) { netdata = PlacementOf(saved); }

NCafeItemPtr NCafeItem::Surface() const { return NCafeManager::Data->GetItem(Parent); }

void NCafeItem::OnRotate(int delta) {
    const NCafeItemPtr surface = Surface();
    if (!Pool || !Template || !surface) return;

    const Vec2 start{static_cast<float>(X), static_cast<float>(Y)};
    // Needs the old angle, so it must come before Rotate is updated. RegionSize in turn must be
    // set before SetPos, which reads it.
    const TurnedFootprint turned(start, Template->Size, static_cast<float>(Rotate % 360), static_cast<float>(delta));
    Rotate = TurnedBy(Rotate, delta);
    RegionSize = turned.Extent();
    // Upright angles round down and sideways ones up, so that half a cell gained in one quarter
    // turn is given back in the next. Rounding both the same way would let the piece creep.
    if (Rotate % 180 == 0)
        SetPos(Engine::Floor(turned.low.x), Engine::Floor(turned.low.y));
    else
        SetPos(Engine::Ceil(turned.low.x), Engine::Ceil(turned.low.y));

    if (!Pool->Obj) return;
    // On a wall the turn changes only the cells covered, not the object's angle.
    const float yaw = NCafeManager::Utils->IsWall(surface) ? 0 : static_cast<float>(Rotate);
    Pool->Obj->SetLocalAngles({0, yaw, 0});
}

void NCafeItem::SetPos(int x, int y) {
    const NCafeItemPtr surface = Surface();
    if (!surface || !surface->Template) return;

    Region = CoveredCells(surface->Template->InnerSize, RegionSize, x, y);
    // X and Y are unsigned, so a negative start must be raised to 0 before the cast. Region keeps
    // the value as computed.
    X = static_cast<std::uint32_t>(std::max(0.0f, Region.xMin));
    Y = static_cast<std::uint32_t>(std::max(0.0f, Region.yMin));
}

Vec3 NCafeItem::CalcLocalPosition() const {
    const NCafeItemPtr surface = Surface();
    if (!surface || !surface->Pool || !surface->Pool->Grid || !surface->Template) return {};

    const Vec3 center = surface->Pool->Grid->CenterOf(Region), offset = surface->Template->InnerOffset;
    // On a wall the depth of the offset is left out.
    if (NCafeManager::Utils->IsWall(surface)) return center + Vec3{offset.x, offset.y, 0};
    const bool isCarpet = Type() == static_cast<int>(NCafeManager::Settings->CarpetTypeId());
    // A carpet on a floor lies without the surface's offset, which lifts or shifts everything
    // else.
    return isCarpet && NCafeManager::Utils->IsFloor(surface) ? center : center + offset;
}

bool NCafeItem::IsInitRegion() const {
    return Template && RegionSize.Length() == Engine::Cut(Template->Size.x) * Engine::Cut(Template->Size.y);
}

void NCafeItem::ResetDeltaMove() { drag = {}; }

bool NCafeItem::AddDeltaMove(float deltaX, float deltaY) {
    const auto step = drag.Add(deltaX, deltaY);
    if (!step) return false;

    // The casts to int matter at the edge: a step of -1 from the unsigned 0 would otherwise wrap
    // to a huge number.
    SetPos(static_cast<int>(X) + step->x, static_cast<int>(Y) + step->y);
    return true;
}

template <class Reader>
void NCafeItem::DescribeMembers(Reader& d) {
    MEMBERS(NCafeItem, Guid, Parent, Room, X, Y, Rotate, State, IsNew, Region, RegionSize, ForYuLan, Pool, Node,
            Template)
    MEMBERS(NCafeItem, Clone, Clear, IsEqual, UpdateInfo)
    d.Member("CheckDataChanged", &NCafeItem::IsChanged);
    d.Member("Copy", &NCafeItem::Copy);
    d.Property("Id", &NCafeItem::Id);
    d.Property("Type", &NCafeItem::Type);
}
} // namespace Game
