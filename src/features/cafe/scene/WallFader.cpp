/*
 * Fades out walls that stand between the camera and a room, with what hangs on them, and fades
 * them in again. Update turns the camera's position into an angle, compares it with arcs and calls
 * Fade for walls whose state has to change. Fade collects materials, effects and colliders into a
 * Group that lives as long as its tween. The usual alpha, queue and tag of a material are kept in
 * looks for later fades. Decorations can be registered at any time, while Fade does nothing until
 * Update has called Start.
 */
#include "features/cafe/scene/WallFader.h"
#include "engine/io/Log.h"
#include "engine/render/ParticleSystem.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/scene/NCafeItemEditorMode.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "features/cafe/view/NCafeItemClick.h"
#include <array>

namespace Game {
using Engine::Include, Engine::Material, Engine::Ref, Engine::Vec3;

namespace {
constexpr float FadeSeconds = 0.5f;
constexpr std::string_view NeverFaded = "CF_function"; // how the names of such objects and materials begin
constexpr std::string_view RenderType = "RenderType";

// Degrees of the camera; from a higher one to a lower one it runs through 0.
struct Arc {
    float from, to;

    constexpr bool Contains(float angle) const {
        // The arc from 290 to 70 takes 300 by the first half of the test and 40 by the second, but
        // not 180.
        return from <= to ? angle >= from && angle <= to : angle >= from || angle <= to;
    }
};

// Each room has four walls, in this order.
constexpr std::size_t WallsInRoom = 4;
// Neighbouring arcs overlap, so that a view from a corner hides two walls: 0 hides just the first,
// 40 the first and the third.
constexpr std::array<Arc, WallsInRoom> HiddenFrom{{{290, 70}, {190, 350}, {10, 170}, {110, 250}}};
// WallTypeIds has to follow the same order, four walls a room: index 5 is the second wall of the
// rest room.
constexpr std::array WalledRooms{NCafeAreaType::Cafe, NCafeAreaType::Rest, NCafeAreaType::Dorm};

// What the view from outside hides together.
struct House {
    NCafeAreaType room;
    std::array<std::uint32_t, 3> walls; // guids
    Arc hidden;
};

constexpr std::array Houses{House{NCafeAreaType::Rest, {12, 13, 14}, {300, 40}},
                            House{NCafeAreaType::Cafe, {3, 4, 6}, {40, 140}},
                            House{NCafeAreaType::Dorm, {31, 32, 34}, {20, 60}}};

const NCafeSettingsController::Configure::Ids& WallGuids() { return NCafeManager::Settings->WallTypeIds(); }
} // namespace

// Share 0 is where the current fade began and 1 where it ends.
void WallFader::Look::SetShare(float share) const {
    if (!material) return;
    material->SetMainColor(material->MainColor().WithAlpha(alpha.At(share)));
    if (isMetallic) material->SetFloat("_Metallic", metallic.At(share));
}

void WallFader::Look::SetTransparent(bool isTransparent) const {
    if (!material) return;
    // Going back uses what the material had when it was first met, which need not be the opaque
    // queue.
    material->SetQueue(isTransparent ? Material::Transparent : queue);
    material->SetTag(std::string(RenderType), isTransparent ? "Transparent" : renderType);
}

void WallFader::Group::SetEffectsActive(bool isActive) const {
    for (const ObjectPtr& effect : effects)
        if (effect) effect->SetActive(isActive);
}

void WallFader::Group::SetCollidersShown(bool isShown) const {
    for (const auto& collider : colliders)
        if (collider) collider->SetShow(isShown);
}

float WallFader::AngleOf(Vec3 camPos, Vec3 lookat) {
    // Height is dropped. The result runs from 0 on the side of +x through 90 at -z, and -90
    // becomes 270.
    const Vec3 way = camPos - lookat;
    const float angle = NCafeUtilsController::AngleSigned(Vec3::Right, {way.x, 0, way.z}, Vec3::Up);
    return Engine::Wrap(angle, 360);
}

void WallFader::Start() {
    isStarted = true;
    for (const Guid wall : WallGuids()) walls[wall] = {};
    // Fade refuses a guid without an entry, so the counter needs one beside the walls.
    walls[NCafeManager::Settings->CafeBatai()] = {};
}

// Leaves materials as they were before the last fade began.
void WallFader::StopFades() {
    for (auto& [guid, wall] : walls) {
        if (!wall.fade.IsAlive() && wall.isShown) continue;
        wall.fade.Kill();
        wall = {};
    }
    for (const auto& [material, look] : looks) {
        look->SetShare(0);
        look->SetTransparent(false);
    }
}

void WallFader::Update(Vec3 camPos, Vec3 lookat, bool refresh) {
    if (refresh && isStarted) StopFades();
    if (!isStarted) Start();

    const float angle = AngleOf(camPos, lookat);
    if (NCafeManager::Scene->Area() == NCafeAreaType::Outdoor) {
        UpdateOutside(angle);
        return;
    }

    const auto isInScene = [](Guid guid) {
        return NCafeManager::Utils->IsInSceneAndActive(NCafeManager::Data->GetItem(guid));
    };
    const auto& guids = WallGuids();
    for (std::size_t i = 0; i < std::min(guids.size(), WallsInRoom * WalledRooms.size()); ++i) {
        const bool isShown = !IsHiddenByCamera(i, angle);
        // A refresh also fades walls whose state is unchanged, since their objects or materials
        // may be new. A wall that isn't in the scene keeps its old state and is tried again at the
        // next call.
        if ((!refresh && isShown == walls[guids[i]].isShown) || !isInScene(guids[i])) continue;
        Fade(guids[i], isShown);
        const Guid counter = NCafeManager::Settings->CafeBatai();
        // The counter goes with the cafe's first wall and shares its fades.
        if (i == 0 && isInScene(counter)) Fade(counter, isShown);
    }
}

// Of the shown room, the walls towards the camera are hidden. Of a room that stands before it, all are.
bool WallFader::IsHiddenByCamera(std::size_t index, float angle) const {
    constexpr float MaxAside = 60; // degrees
    const NCafeAreaType room = WalledRooms[index / WallsInRoom];
    const NCafeAreaType shown = NCafeManager::Scene->Area();
    if (room == shown) return HiddenFrom[index % WallsInRoom].Contains(angle);

    const ObjectPtr other = NCafeManager::Scene->AreaRoot(room);
    const ObjectPtr own = NCafeManager::Scene->AreaRoot(shown);
    if (!other || !own) return false;
    // The shorter way round counts: a camera at 10 and a room at 350 give 20, and min(20, 340) is
    // less than 60, so the room is hidden.
    const float aside = Engine::Wrap(angle - AngleOf(other->Position(), own->Position()), 360);
    return std::min(aside, 360 - aside) < MaxAside;
}

void WallFader::UpdateOutside(float angle) {
    const auto isInHouse = [](Guid wall) {
        return std::ranges::any_of(Houses, [&](const House& house) { return std::ranges::count(house.walls, wall); });
    };
    for (const auto& [guid, wall] : walls) // the last room may have hidden the others
        if (!wall.isShown && !isInHouse(guid)) Fade(guid, /*bShow=*/true);
    for (const House& house : Houses) {
        const bool isShown = !house.hidden.Contains(angle);
        const Wall* first = walls.Find(house.walls.front());
        if (first && first->isShown != isShown)
            for (const Guid wall : house.walls) Fade(wall, isShown);
        NCafeManager::Scene->SetTopsShow(house.room, isShown);
    }
}

void WallFader::FadeAll(bool bShow) {
    for (const Guid wall : WallGuids()) Fade(wall, bShow);
}

bool WallFader::IsShown(Guid guid) const {
    // A guid that isn't known counts as hidden, also before Start.
    const Wall* wall = walls.Find(guid);
    return wall && wall->isShown;
}

void WallFader::Join(const NCafeItem& item) {
    const NCafeItemPtr carrier = NCafeManager::Data->GetItem(item.Parent);
    const NCafeTreeNode::Ptr node = carrier ? carrier->Node.lock() : nullptr;
    const NCafeItemPtr root =
        node ? node->GetRootData() : nullptr; // by the tree: in a broken house, pieces carry each other
    const Wall* wall = root ? walls.Find(root->Guid) : nullptr;
    // Fades the whole wall once more: what is at alpha 0 stays there, while the new piece goes
    // from its own alpha to 0.
    if (wall && !wall->isShown) Fade(root->Guid, /*bShow=*/false);
}

void WallFader::Fade(Guid guid, bool bShow) {
    if (!isStarted) return;
    Wall* wall = walls.Find(guid);
    if (!wall) {
        Engine::Log::Warning(Engine::Text::Format("隐藏墙面时，出错！墙面ID不包含:{0}", guid));
        return;
    }
    // Two tweens would otherwise write to the same looks, and the old one's end would undo the new
    // one's state.
    wall->fade.Complete();
    wall->isShown = bShow;
    const NCafeItemPtr item = NCafeManager::Data->GetItem(guid);
    if (!item || !item->Pool || !item->Pool->Obj) return;

    ShowExtras(guid, item->Pool->Obj, bShow);
    const auto group = std::make_shared<Group>();
    if (const NCafeTreeNode::Ptr node = item->Node.lock())
        for (const NCafeTreeNode::Ptr& below : node->GetAllChild())
            if (const NCafeItemPtr hanging = below->Data()) AddItem(*group, *hanging, bShow);
    AddDecorations(*group, guid, bShow);

    // Colliders work from the start of a fade in to the end of a fade out. Effects are the
    // reverse: they go at once and come back last, as they are switched and not faded.
    if (bShow)
        group->SetCollidersShown(true);
    else
        group->SetEffectsActive(false);

    const auto update = [group, bShow](float share) {
        for (const LookPtr& look : group->looks) {
            look->SetShare(share);
            // Once past the halfway point, the material returns to its usual queue, before the
            // fade has ended.
            if (bShow && share > 0.5f) look->SetTransparent(false);
        }
    };
    const auto end = [group, bShow] {
        group->SetEffectsActive(bShow);
        for (const LookPtr& look : group->looks) look->SetTransparent(!bShow);
        if (!bShow) group->SetCollidersShown(false);
    };
    wall->fade = Engine::Tween::Run(0.0f, 1.0f, FadeSeconds, update).OnComplete(end);
}

// Parts of the scene itself that go with a wall.
void WallFader::ShowExtras(Guid wall, const ObjectPtr& object, bool bShow) {
    constexpr Guid BehindTheCounter = 9;
    if (const ObjectPtr obstacle = object->Child("EditObstacle")) obstacle->SetActive(bShow);
    if (wall != BehindTheCounter) return;
    const ObjectPtr cafe = NCafeManager::Scene->AreaRoot(NCafeAreaType::Cafe);
    const ObjectPtr shelf = cafe ? cafe->Child("Bataiqiang/object_10002/e_CF_C_WJ_bar001_2") : nullptr;
    if (shelf) shelf->SetActive(bShow);
}

void WallFader::AddItem(Group& group, const NCafeItem& item, bool bShow) {
    const ObjectPtr object = item.Pool ? item.Pool->Obj : nullptr;
    if (!object) return;
    // Inactive parts are included, or one that is switched on later would appear on a hidden wall.
    for (const auto& renderer : object->AllBelow<Engine::Renderer>(Include::Inactive)) {
        if (renderer->Object()->Name().starts_with(NeverFaded)) continue;
        for (const Ref<Material>& material : renderer->OwnMaterials()) AddMaterial(group, material, bShow);
    }
    for (const auto& system : object->AllBelow<Engine::ParticleSystem>(Include::Inactive)) {
        const ObjectPtr above = system->Object()->Parent();
        const std::string name = above ? above->Name() : "";
        // They tell where people stand.
        if (name.starts_with("e_cafe_point_customer") || name.starts_with("e_cafe_point_waiter")) continue;
        group.effects.push_back(system->Object());
    }
    for (const auto& lamp : object->AllBelow<NCafeItemTwinkle>(Include::Inactive))
        group.effects.push_back(lamp->Object());
    if (const auto collider = NCafeManager::Utils->GetItemObjectShow(NCafeManager::Data->GetItem(item.Guid)))
        group.colliders.push_back(collider);
}

void WallFader::AddDecorations(Group& group, Guid wall, bool bShow) {
    const auto own = decorations.find(wall);
    if (own == decorations.end()) return;
    // A decoration on walls 3 and 4 stays hidden when 3 returns while 4 is still away, and comes
    // back with the last of them. It disappears with the first that goes.
    const auto isHiddenByAnother = [&](const ObjectPtr& decoration) {
        const auto several = wallsOf.find(decoration);
        return several != wallsOf.end() && std::ranges::any_of(several->second, [&](Guid other) {
                   const Wall* state = walls.Find(other);
                   return other != wall && state && !state->isShown;
               });
    };
    for (const ObjectPtr& decoration : own->second) {
        if (!decoration || (bShow && isHiddenByAnother(decoration))) continue;
        if (const auto renderer = decoration->Get<Engine::Renderer>())
            for (const Ref<Material>& material : renderer->OwnMaterials()) AddMaterial(group, material, bShow);
    }
}

void WallFader::AddMaterial(Group& group, const Ref<Material>& material, bool bShow) {
    if (!material || material->Name().starts_with(NeverFaded) || !material->Has("_Color")) return;
    LookPtr& look = looks[material];
    const float alpha = material->MainColor().a;
    const float metallic = material->Has("_Metallic") ? material->GetFloat("_Metallic") : 0;
    // The usual values are taken once, at the first fade of the material. With an alpha of 0.8,
    // hiding goes from 0.8 to 0 and showing from 0 back to 0.8. Taking them again while the wall
    // is hidden would make 0 the usual alpha.
    if (!look) {
        look = std::make_shared<Look>(Look{.material = material,
                                           .queue = material->Queue(),
                                           .renderType = material->Tag(std::string(RenderType)),
                                           .isMetallic = material->Has("_Metallic")});
        look->alpha.usual = alpha;
        look->metallic.usual = metallic;
    }
    look->alpha.from = alpha;
    look->alpha.to = bShow ? look->alpha.usual : 0;
    look->metallic.from = metallic;
    look->metallic.to = bShow ? look->metallic.usual : 0;
    // Has to precede the fade, as a material drawn as opaque ignores its alpha. Fading in leaves
    // the queue to the tween.
    if (!bShow) look->SetTransparent(true);
    group.looks.push_back(look);
}

void WallFader::Register(Guid wall, const ObjectPtr& decoration) { decorations[wall].push_back(decoration); }

void WallFader::Unregister(Guid wall, const ObjectPtr& decoration) { std::erase(decorations[wall], decoration); }

// Replaces an earlier list for the same decoration.
void WallFader::RegisterWalls(const ObjectPtr& decoration, const Guids& guids) { wallsOf[decoration] = guids; }

void WallFader::UnregisterWalls(const ObjectPtr& decoration) { wallsOf.erase(decoration); }

void WallFader::LeaveScene() {
    // Fades stop before their walls and looks go. The decorations stay on their lists, from which
    // Unregister takes them. After this, Fade does nothing until the next Update.
    for (const auto& [guid, wall] : walls) wall.fade.Kill();
    walls.clear();
    looks.clear();
    isStarted = false;
}
} // namespace Game
