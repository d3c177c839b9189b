#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeTheme.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "features/cafe/view/NCafeCameraController.h"

// The themes that the player owns. ThemePreview.h has those that he only looks at.
namespace Game {
namespace {
using Pieces = std::vector<NCafeItemPtr>;

// A theme knows a carrier, such as a table, by its guid, but another one may have taken its place in the room. Returns
// that one, or null. `carriers` has the guids of those that are taken.
NCafeItemPtr StandInFor(const NCafeItemPtr& carrier, const Pieces& placed, const std::set<std::uint32_t>& carriers) {
    const auto fits = [&](const NCafeItemPtr& piece) {
        return carrier && piece->Id() == carrier->Id() && !carriers.contains(piece->Guid);
    };
    const auto found = std::ranges::find_if(placed, fits);
    return found == placed.end() ? nullptr : *found;
}

// What stood on a missing carrier stands on its stand-in, or is stored if there is none.
void FindCarriers(const Pieces& placed) {
    std::set<std::uint32_t> carriers;
    for (const NCafeItemPtr& piece : placed) carriers.insert(piece->Parent);

    std::map<std::uint32_t, std::uint32_t> standIns; // guids, 0 for none
    for (const NCafeItemPtr& piece : placed) {
        const NCafeItemPtr carrier = NCafeManager::Data->GetItem(piece->Parent);
        const bool isFixed = carrier && !NCafeManager::Utils->IsCustomItem(carrier);
        if (isFixed || std::ranges::count(placed, carrier) > 0) continue;

        const auto [known, isNew] = standIns.try_emplace(piece->Parent);
        if (isNew)
            if (const NCafeItemPtr standIn = StandInFor(carrier, placed, carriers)) {
                known->second = standIn->Guid;
                carriers.insert(standIn->Guid);
            }
        piece->Parent = known->second;
        if (piece->Parent == 0) piece->Clear();
    }
}
} // namespace

void NCafeSceneController::OnApplyTheme(NCafeAreaType type, Guid guid) {
    const auto theme = NCafeManager::Data->GetTheme(guid);
    if (!theme || NCafeManager::Utils->IsUsedTheme(theme)) return;
    OnDiyObjSelected(0);
    RemoveAreaItems(type);

    Pieces items;
    Pieces placed;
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
        placed.push_back(item);
    }
    FindCarriers(placed);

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
