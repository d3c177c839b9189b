#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeTheme.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "features/cafe/view/NCafeCameraController.h"

// The themes that the player owns. ThemePreview.h has those that he only looks at.
namespace Game {
void NCafeSceneController::OnApplyTheme(NCafeAreaType type, Guid guid) {
    const auto theme = NCafeManager::Data->GetTheme(guid);
    if (!theme || NCafeManager::Utils->IsUsedTheme(theme)) return;
    OnDiyObjSelected(0);
    RemoveAreaItems(type);

    std::vector<NCafeItemPtr> items;
    NCafeManager::Utils->CalcThemeItems(type, guid, items);
    for (const auto& wanted : theme->Items) {
        if (!wanted) continue;
        const auto found = std::ranges::find(items, wanted->Id, &NCafeItem::Id);
        if (found == items.end()) continue;
        const NCafeItemPtr item = *found;
        items.erase(found);
        // One that still stands in another room is taken from there.
        if (item->Room != static_cast<std::uint32_t>(type)) OnRemoveObject(item->Guid);
        item->Parent = wanted->ParentGuid;
        item->Room = static_cast<std::uint32_t>(type);
        item->X = wanted->X;
        item->Y = wanted->Y;
        item->Rotate = wanted->Rotate % 360;
        item->IsNew = false;
    }

    ResetAreaItems(type, nullptr);
    NCafeManager::Camera->UpdateRoomWall(/*refresh=*/true);
    if (const auto room = NCafeManager::Data->GetArea(type)) room->ThemeGuid = guid;
}

void NCafeSceneController::RemoveAreaDiffItems(NCafeAreaType room, const ThemePreview::Items& clones) {
    for (const NCafeItemPtr& clone : clones) {
        const NCafeItemPtr item = clone ? NCafeManager::Data->GetItem(clone->Guid) : nullptr;
        if (!item || item->Room != static_cast<std::uint32_t>(room) || item->Parent == clone->Parent) continue;
        OnRemoveObject(item->Guid);
        HandelDefaultShow(clone);
    }
}

void NCafeSceneController::AddYuLanItems(const ThemePreview::Items& items) {
    for (const NCafeItemPtr& item : items) preview.AddItem(item);
}
} // namespace Game
