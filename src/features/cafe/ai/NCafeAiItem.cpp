/*
 * Makes a piece of furniture an actor whose points can be taken by other actors. Init collects the
 * point names; marking and unmarking then record who holds which, and the free ones are worked out
 * from both on demand.
 */
#include "features/cafe/ai/NCafeAiItem.h"
#include "engine/reflect/Register.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include <algorithm>

using namespace Engine;

namespace Game {
REGISTER(NCafeAiItem)

void NCafeAiItem::Init(const std::shared_ptr<NCafeItem>& item) {
    if (!item) return;
    SetRealArea(static_cast<NCafeAreaType>(item->Room));
    // Keeps the item's own guid instead of allotting a new one, because the points below are
    // looked up by it.
    Guid = item->Guid;
    Id = static_cast<int>(item->Id());
    SetAnim(Object()->Below<Animator>());

    // Names with a second "_" are places around a point.
    pos = NCafeManager::Utils->GetItemPoints(Guid, "event_");
    // "event_1" stays, "event_1_2" goes.
    std::erase_if(pos, [](const std::string& name) { return std::ranges::count(name, '_') > 1; });
    // Forgets all holders, since their points may no longer exist.
    posObjects.clear();
}

// With points event_1 and event_2, and event_1 held, this returns event_2. A name that occurs
// twice is listed once.
std::vector<std::string> NCafeAiItem::FreePoints() const {
    std::vector<std::string> free;
    for (const std::string& name : pos) {
        const auto isHolder = [&](const auto& entry) { return entry.second == name; };
        if (std::ranges::none_of(posObjects, isHolder) && std::ranges::find(free, name) == free.end())
            free.push_back(name);
    }
    return free;
}

std::optional<std::vector<std::string>> NCafeAiItem::AvaiblePos() const {
    auto free = FreePoints();
    if (free.empty()) return std::nullopt;
    return free;
}

// Marking again moves the actor to the new point and frees its old one. Whether the point exists
// or is taken is not checked.
void NCafeAiItem::MarkObjectUsePos(std::uint32_t obj, const std::string& pos) { posObjects[obj] = pos; }

void NCafeAiItem::UnmarkObject(std::uint32_t obj) { posObjects.erase(obj); }

void NCafeAiItem::ResetItem() {
    // Both spellings are played; SetAnim has turned off the animator's warnings.
    AnimatorDo([](Animator& animator) {
        animator.Play("Stand");
        animator.Play("stand");
    });
}
} // namespace Game
