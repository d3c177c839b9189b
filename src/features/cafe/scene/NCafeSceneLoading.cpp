/*
 * Brings the furniture described by the item data into the scene. The scene tree is walked from
 * carriers to what they carry; an item with an object is moved to its stored cell, and one without
 * gets an object from the pool. OnObjectLoad then joins the new object to its surface, runs the
 * handlers for light, companions, walls, actors, clicks and pets, and sets its position. It also
 * serves pieces added by the player. Walkable cells and obstacles are updated after the whole
 * walk, since they depend on where everything stands.
 */
#include "core/Logger.h"
#include "engine/render/SceneLight.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/ai/NCafeAiItem.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/path/NCafePathController.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "features/cafe/view/NCafeItemClick.h"

// How the house's furniture comes into the scene.
namespace Game {
using Engine::Text::Format;

// Player stands for all rooms in LoadSceneTreeItems, so one walk covers the house. The callback
// runs before that call returns, which is what lets it borrow onCompleted.
void NCafeSceneController::InitObjects(const Done& onCompleted) {
    LoadSceneTreeItems(NCafeAreaType::Player, [&] {
        constexpr NCafeAreaType Rooms[] = {NCafeAreaType::Cafe, NCafeAreaType::Rest, NCafeAreaType::Dorm};
        for (const NCafeAreaType room : Rooms) NCafeManager::Path->UpdateWalkable(room);
        for (const NCafeAreaType room : Rooms) NCafeManager::Utils->UpdateNavMeshObstacle(room);
        onCompleted();
    });
}

// Works on a single room. Pieces that are in the scene return to their stored cells, and absent
// ones are loaded; nothing is taken out here.
void NCafeSceneController::ResetAreaItems(NCafeAreaType type, const Done& onCompleted) {
    LoadSceneTreeItems(type, [&] {
        NCafeManager::Path->UpdateWalkable(type);
        NCafeManager::Utils->UpdateNavMeshObstacle(type);
        onCompleted();
    });
}

// Needs the scene tree and throws without it. System items and nodes without an item are passed
// over.
void NCafeSceneController::LoadSceneTreeItems(NCafeAreaType type, const Done& onCompleted) {
    if (!SceneTree) throw Engine::Error("Furniture can only be loaded in the cafe's scene.");
    SceneTree->InitNodes();
    const auto load = [&](const NCafeItemPtr& item) {
        if (item->Pool && item->Pool->Obj) {
            if (NCafeManager::Utils->IsDefaultItem(item)) return; // it has one place, and the sun its own turn
            // X and Y are the start corner, as OnUpdateObjPosition stores it, so they go in
            // directly. Passing them through GetObjValidGirdPos would shift the piece by half its
            // size.
            const Engine::Vec2 start{static_cast<float>(item->X), static_cast<float>(item->Y)};
            OnUpdateObjPosition(item->Guid, item->Parent, start);
            return;
        }
        NCafeManager::Pool->LoadItem(item->Id(), item->Guid, nullptr, [&](const ObjectPtr& object) {
            // If the load fails, the item stays without an object, and pieces standing on it are
            // hidden by OnObjectLoad when their turn comes.
            if (object) OnObjectLoad(item, /*initPos=*/true);
        });
    };
    // What carries something comes before it.
    for (const NCafeTreeNode::Ptr& node : SceneTree->GetAllNodes()) {
        const NCafeItemPtr item = node->Data();
        const bool isWanted = type == NCafeAreaType::Player || (item && item->Room == static_cast<std::uint32_t>(type));
        if (!item || !isWanted || NCafeManager::Utils->IsSystemItem(item)) continue;
        // The guard is put around one item rather than the whole loop, so its label names the very
        // item that was being loaded.
        Engine::Log::Guard(Format("NCafe: item {0} of template {1}", item->Guid, item->Id()), [&] { load(item); });
    }
    onCompleted();
}

// initPos is true for pieces from the stored layout, which still need a parent and a position, and
// false for those that OnAddDiyObj has just placed.
void NCafeSceneController::OnObjectLoad(const NCafeItemPtr& item, bool initPos) {
    if (!NCafeManager::Utils->IsInScene(item)) return;
    const NCafeItemPtr surface = NCafeManager::Data->GetItem(item->Parent);
    if (!NCafeManager::Utils->IsInScene(surface)) {
        // With no surface in the scene there is nowhere to put the piece. It stays loaded but
        // hidden, and none of the handlers below run for it.
        item->Pool->Obj->SetActive(false);
        return;
    }
    // Both items need a tree node by now: the loader takes its items from the tree, and
    // OnAddDiyObj makes the node before it calls.
    surface->Node.lock()->AddChild(item->Node.lock());

    HandleDefaultItem(item);
    HandleLightItem(item);
    HandleAddObjectOnLoad(item);
    HandleWallTexOnLoaded(item);
    HandleAiItem(item);
    HandleItemClick(item);
    HandleItemPet(item);
    // The view outside decides where rooms and points lie, so its template id selects the layout.
    if (item->Type() == NCafeManager::Settings->OutDoorScene()) {
        UpdateScenePoint(static_cast<int>(item->Id()));
        SetRestShow(NCafeManager::Data->IsRestOpen());
        SetDormShow(NCafeManager::Data->IsDormOpen());
    }
    // Asked again because a handler can take the piece out: a companion that is a default item
    // removes others of its type.
    if (!NCafeManager::Utils->IsInScene(item)) return;
    walls.Join(*item);
    if (!initPos) return;

    item->Pool->Obj->SetParent(surface->Pool->Obj, Engine::Keep::Local);
    // As in OnAddDiyObj, the turn by 0 gives the piece its size, so it comes before the position
    // is worked out.
    if (!NCafeManager::Utils->IsDefaultItem(item)) item->OnRotate(0);
    PlaceObject(*item);
}

// The item must have an object. Default items sit at the origin of their carrier without any
// rotation; for the rest, the position comes from the item's cell and offset.
void NCafeSceneController::PlaceObject(const NCafeItem& item) const {
    const ObjectPtr& object = item.Pool->Obj;
    if (NCafeManager::Utils->IsDefaultItem(NCafeManager::Data->GetItem(item.Guid))) {
        object->SetLocalPosition({});
        object->SetLocalRotation(Engine::Rotation::Identity);
    } else {
        object->SetLocalPosition(item.CalcLocalPosition());
    }
}

// There is one piece of each such type in a room.
void NCafeSceneController::HandleDefaultItem(const NCafeItemPtr& item) {
    if (!NCafeManager::Utils->IsDefaultItem(item)) return;
    for (const NCafeItemPtr& other : NCafeManager::Data->GetItems({item->Type()}, area))
        if (other != item) OnRemoveObject(other->Guid);
}

// The ambient colour is shared by the whole scene, so the piece loaded last with a render type
// sets it. A type of 0 or less, or one without a setting, leaves the colour alone.
void NCafeSceneController::HandleLightItem(const NCafeItemPtr& item) {
    if (!item || !item->Template || item->Template->RenderType <= 0) return;
    if (const auto setting = NCafeManager::Settings->RenderSetting(item->Template->RenderType)) {
        const Vec3 color = setting->AmbientColor;
        Engine::SceneLight::ambient = {color.x, color.y, color.z, 1};
    }
}

// Companions are pieces that a template brings along. Each goes on the surface named by its own
// template and, if it has to be loaded, passes through OnObjectLoad itself and can bring further
// ones.
void NCafeSceneController::HandleAddObjectOnLoad(const NCafeItemPtr& item) {
    if (!item || !item->Template) return;
    for (const int id : item->Template->AddObjs) {
        const auto companions = NCafeManager::Data->GetItemByTemplate(static_cast<std::uint32_t>(id), /*onlyOne=*/true);
        if (companions.empty()) {
            Logger::Error("NCafe: cannot find AddObject {0}", id);
            continue;
        }
        const NCafeItemPtr& companion = companions.front();
        // Clearing the old placement makes OnAddDiyObj treat the companion as new and register it
        // in the current area, even if its object is already there.
        companion->Parent = 0;
        companion->Room = 0;
        OnAddDiyObj(companion->Guid, static_cast<Guid>(companion->Template->Parent), 0, 0, nullptr);
    }
}

void NCafeSceneController::HandleWallTexOnLoaded(const NCafeItemPtr& item) {
    const auto& utils = NCafeManager::Utils;
    if (!utils->IsInScene(item)) return;
    const auto room = static_cast<NCafeAreaType>(item->Room);
    // The first wall gives the room its wall material. Wallpaper, doors and windows are matched
    // against the material the pool holds for that room, not against each other.
    if (utils->IsFirstWall(item))
        NCafeManager::Pool->OnChangeWallMat(room, utils->FindWallMaterial(item->Pool->Obj));
    else if (utils->IsWallPaper(item) || utils->IsDoorWindow(item))
        NCafePoolController::CopyWallLook(NCafeManager::Pool->WallMat(room), utils->FindWallMaterial(item->Pool->Obj));
}

// An item becomes an actor if its template names an event type. TakeOut later looks for this same
// component to know that the actor has to be destroyed.
void NCafeSceneController::HandleAiItem(const NCafeItemPtr& item) {
    if (!item || !item->Template || item->Template->EventType.empty()) return;
    // An object can already carry the component, and a second one would make two actors of one
    // piece.
    const auto actor = item->Pool->Obj->GetOrAdd<NCafeAiItem>();
    actor->Init(item);
    NCafeManager::Ai->AddAiObject(actor, /*think=*/false);
}

void NCafeSceneController::HandleItemClick(const NCafeItemPtr& item) {
    const std::string kind = item && item->Template ? item->Template->ClickType : "";
    if (kind.empty()) return;
    const auto click = NCafeIC::NCafeItemClick::Find(*item->Pool->Obj, kind);
    if (!click) {
        // ClickType is the end of a class name: "Door" would be reported as
        // Game.NCafeIC.NCafeItemClickDoor. The piece stays in the scene, just without a click
        // handler.
        Logger::Error("NCafe: cannot create itemclick {0} {1}", kind, "Game.NCafeIC.NCafeItemClick" + kind);
        return;
    }
    // Set before OnState, so that the handler knows its item when its state is set up.
    click->Guid = item->Guid;
    click->OnState();
}

// The pet is loaded under the guid of its item, by which TakeOut finds it again when the item
// leaves.
void NCafeSceneController::HandleItemPet(const NCafeItemPtr& item) {
    if (item && item->Template && item->Template->PetType > 0) NCafeManager::Character->LoadPet(item->Guid);
}
} // namespace Game
