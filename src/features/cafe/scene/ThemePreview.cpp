/*
 * Swaps the furniture of the house for pieces that the player doesn't own, and swaps it back. Show
 * copies the items, empties the rooms and adds the theme's items to the data before InitObjects
 * builds the scene; Reset empties the rooms again and rebuilds them from the copies. Single pieces
 * live in a list of their own and need no copies. LeaveScene undoes both kinds in the data alone,
 * without a call to the scene.
 */
#include "features/cafe/scene/ThemePreview.h"
#include "engine/scene/Layers.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/editor/NCafeEditorController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "game/utils/Utils.h"

namespace Game {
namespace {
constexpr NCafeAreaType PreviewedRooms[] = {NCafeAreaType::Cafe, NCafeAreaType::Rest, NCafeAreaType::Dorm};
}

void ThemePreview::Show(NCafeAreaType area, const Items& items) {
    // Otherwise the copies would be taken from a previewed house, and the player's own arrangement
    // would be lost.
    if (isShown) Reset();
    for (const auto& [guid, item] : NCafeManager::Data->Items())
        if (!item->ForYuLan) snapshot.push_back(item->Clone());
    // The theme may be made of single preview items, which haven't been shown then.
    for (const NCafeItemPtr& item : single)
        if (item->Pool) NCafeManager::Scene->OnRemoveObject(item->Guid);
    // Comes before new guids are given below, since the same items may be removed here by their
    // old ones.
    RemoveItems();
    areaBefore = NCafeManager::Scene->Area();
    isShown = true;

    NCafeManager::Scene->ChangeArea(area, /*NotChangeCameraPos=*/false, /*forceUpdate=*/false);
    for (const NCafeAreaType room : PreviewedRooms) NCafeManager::Scene->RemoveAreaItems(room);
    for (const NCafeItemPtr& item : items) {
        if (!item) continue;
        item->Guid = NCafeManager::Data->AllocGUID();
        NCafeManager::Data->AddItem(item);
        added.push_back(item->Guid);
    }
    NCafeManager::Scene->InitObjects(nullptr);
    NCafeManager::Editor->StartThemeYulanMode();
}

void ThemePreview::Reset() {
    if (!isShown) return;
    for (const NCafeAreaType room : PreviewedRooms) NCafeManager::Scene->RemoveAreaItems(room);
    for (const std::uint32_t guid : added) NCafeManager::Data->RemoveItem(guid);
    Restore();
    NCafeManager::Scene->InitObjects(nullptr);
    NCafeManager::Scene->ChangeArea(areaBefore, /*NotChangeCameraPos=*/false, /*forceUpdate=*/false);
    isShown = false; // else the characters would stay hidden
    NCafeManager::Editor->EndThemeYulanMode();
    snapshot.clear();
    added.clear();
}

void ThemePreview::Restore() {
    // Default pieces have come back meanwhile. Those that the player had replaced must go again.
    for (const NCafeItemPtr& copy : snapshot)
        if (copy->Parent == 0) NCafeManager::Scene->OnRemoveObject(copy->Guid);
    // Values are copied into the existing items, so pointers to them held elsewhere stay good. A
    // piece that has gone from the data is passed over.
    for (const NCafeItemPtr& copy : snapshot)
        if (const NCafeItemPtr item = NCafeManager::Data->GetItem(copy->Guid)) item->Copy(*copy);
    for (const NCafeAreaType room : PreviewedRooms) NCafeManager::Data->ResetAreaItems(room, snapshot);
}

// The piece is in the data but stands nowhere yet: its Parent and Room are left to the caller.
NCafeItemPtr ThemePreview::NewItem(std::uint32_t templateId) {
    const auto item = std::make_shared<NCafeItem>();
    item->Guid = NCafeManager::Data->AllocGUID();
    item->ForYuLan = true;
    item->Template = NCafeManager::Settings->ItemTemplate(templateId);
    AddItem(item);
    return item;
}

void ThemePreview::AddItem(const NCafeItemPtr& item) {
    if (!item) return;
    single.push_back(item);
    NCafeManager::Data->AddItem(item);
}

int ThemePreview::RemoveItems() {
    for (const NCafeItemPtr& item : single) NCafeManager::Data->RemoveItem(item->Guid);
    // The list is emptied and counted in one go: three pieces give 3, and a second call gives 0.
    return static_cast<int>(std::exchange(single, {}).size());
}

void ThemePreview::RemoveFromScene(NCafeAreaType area) {
    for (const NCafeItemPtr& item : NCafeManager::Data->GetAreaItems(area)) {
        if (!item->ForYuLan) continue;
        NCafeManager::Scene->OnRemoveObject(item->Guid);
        NCafeManager::Scene->HandelDefaultShow(item);
    }
}

int ThemePreview::Layer() const { return isSolid ? Engine::Layers::DiyFloor : Engine::Layers::Number("Distortion"); }

void ThemePreview::SetSolid(bool value) {
    constexpr int LastFixedType = 99; // floors, walls and the like
    // Set before the loop, as Layer() reads it. Type 99 keeps its layer and 100 gets the new one.
    isSolid = value;
    for (const NCafeItemPtr& item : single)
        if (item->Pool && item->Pool->Obj && item->Type() > LastFixedType) Utils::setLayer(item->Pool->Obj, Layer());
}

void ThemePreview::LeaveScene() {
    const auto& data = NCafeManager::Data;
    for (const NCafeItemPtr& item : single) {
        const auto room = static_cast<NCafeAreaType>(item->Room);
        // Looked up while the piece still has its parent, before Place2Area is called with 0. The
        // default piece returns to its template's parent if it has none now; one that has a parent
        // is left alone.
        const NCafeItemPtr replaced =
            item->Parent != 0 && item->Template ? data->GetItem(item->Template->DefaultShow) : nullptr;
        data->Place2Area(item, 0, room);
        if (replaced && replaced->Parent == 0) data->Place2Area(replaced, replaced->Template->Parent, room);
    }
    // Single pieces may be there without a theme, so they go before the early return.
    RemoveItems();
    if (!isShown) return;
    for (const std::uint32_t guid : added) NCafeManager::Data->RemoveItem(guid);
    for (const NCafeItemPtr& copy : snapshot)
        if (const NCafeItemPtr item = NCafeManager::Data->GetItem(copy->Guid)) item->Copy(*copy);
    for (const NCafeAreaType room : PreviewedRooms) NCafeManager::Data->ResetAreaItems(room, snapshot);
    isShown = false;
    snapshot.clear();
    added.clear();
}
} // namespace Game
