/*
 * Decides which furniture a girl goes to and with which event, and works out how strongly pieces
 * attract customers, which animation ending a seat needs and whether a bubble may show. Both the
 * random choice and the direct one start from an item's free event points and end with the
 * walkability check, so a point has to be free before its ground is looked at. The weights come
 * from the settings and go through one shared draw. Nothing is kept between calls; positions,
 * rooms and cooldowns are read anew from the other controllers.
 */
#include "core/Logger.h"
#include "core/Lua.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/ai/NCafeAiItem.h"
#include "features/cafe/ai/NCafeGuest.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/characters/NCafeGirl.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/path/NCafePathController.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "game/net/ServerStatus.h"

// What girls do with furniture, and what customers are drawn to.
namespace Game {
using Engine::Text::Format;

namespace {
constexpr int FloorSeat = 1; // a template's SeatType
}

// A piece whose object isn't spawned, or has no NCafeAiItem, gives the same empty list as one with
// all its places taken, so callers can't tell these cases apart.
std::vector<std::string> NCafeUtilsController::FreeEventPoints(const NCafeItemPtr& item) {
    const auto events = item && item->Pool && item->Pool->Obj ? item->Pool->Obj->Get<NCafeAiItem>() : nullptr;
    return events ? events->FreePoints() : Names();
}

// Only the first point's name counts, and the word may be anywhere in it: a template with the
// points "guest_1_1", "girl_1" is refused, the reverse order is accepted.
bool NCafeUtilsController::CanInteractive(const std::shared_ptr<NCafeItemTemplate>& row) const {
    if (!row || row->Points.empty()) return false;
    const std::string& first = row->Points.front();
    return first.find("event") != std::string::npos || first.find("girl") != std::string::npos;
}

bool NCafeUtilsController::CanInteractive(const NCafeItemPtr& item) const {
    if (!item) return false;
    const auto room = static_cast<NCafeAreaType>(item->Room);
    return (room == NCafeAreaType::Rest || room == NCafeAreaType::Dorm) && CanInteractive(item->Template);
}

// The outputs are emptied first, so a failure before the draw leaves them blank. If only the final
// walk check fails, they still hold the drawn piece, and the caller has to go by the return value.
bool NCafeUtilsController::RandomAreaItemCanInteraction(NCafeAreaType Areatype, Guid guid, NCafeItemPtr& item,
                                                        Names& retPos, std::string& ev) const {
    item = nullptr;
    retPos.clear();
    ev.clear();
    const auto girl = NCafeManager::Character->GetChar(guid).As<NCafeGirl>();
    if (!girl) {
        Logger::Error(Format("[NCafeUtils.RandomAreaItemCanInteraction] Can't find the girl, guid={0}", guid));
        return false;
    }

    // Keeps the points that were found free while collecting, so that the caller gets just those
    // that made the piece a candidate.
    struct Candidate {
        NCafeItemPtr item;
        Names points;
    };

    // Grouping by event gives the weight to the event and not to each piece. With three sofas of
    // one event and a single piece of another, both weighted 50, each sofa is drawn in 1 of 6
    // cases and the other piece in 1 of 2.
    Engine::OrderedMap<std::string, std::vector<Candidate>> byEvent;
    for (const NCafeItemPtr& one : NCafeManager::Data->GetAreaItems(Areatype)) {
        if (!one->Template || one->Template->EventType.empty()) continue;
        if (Names points = FreeEventPoints(one); !points.empty())
            byEvent[one->Template->EventType].push_back({one, std::move(points)});
    }

    // Filled in the map's own order, because the drawn index is used below to step through that
    // map. An entry left out here would shift the events after it.
    std::vector<int> weights;
    for (const auto& [event, items] : byEvent)
        weights.push_back(NCafeManager::Settings->GirlEventProb(event, girl->OwnerId(), girl->Id));
    const int drawn = DrawByWeight(weights);
    if (drawn < 0) return false;

    // A group exists only if a piece was put in it, so the random index has at least one candidate
    // to choose from.
    const auto& [event, items] = *std::next(byEvent.begin(), drawn);
    const Candidate& chosen = items[Engine::Random::Int(0, static_cast<int>(items.size()))];
    item = chosen.item;
    retPos = chosen.points;
    ev = event;
    // Only the drawn piece is checked, and a blocked one isn't replaced by another draw.
    return CheckPointWalkable(Areatype, item->Guid, retPos);
}

// A piece without an event returns false with result 1, so the return value and the result have to
// be read together. The event name stays set when the places are taken or can't be walked to.
bool NCafeUtilsController::GirlControlItemInteraction(const NCafeItemPtr& item, Names& pos, std::string& ev,
                                                      int& result) const {
    pos.clear();
    ev = item && item->Template ? item->Template->EventType : "";
    result = 1;
    if (ev.empty()) return false;
    pos = FreeEventPoints(item);
    // Has to come before the walk check, which accepts an item without free points and would let a
    // fully taken piece pass.
    if (pos.empty()) {
        result = -1;
    } else if (!CheckPointWalkable(item)) {
        result = -2;
        pos.clear();
    }
    return result == 1;
}

// A guid that belongs to no girl has no cooldown and gives true. The wait has to be exceeded, not
// just reached: with 60 seconds and an event at 1000, 1060 is still too early and 1061 is enough.
bool NCafeUtilsController::CheckEventCD(Guid guid) const {
    const auto girl = NCafeManager::Ai->GetObject(guid).As<NCafeGirl>();
    if (!girl) return true;
    const int seconds = NCafeManager::Settings->GirlEventCd(girl->OwnerId(), girl->Id);
    return ServerStatus::Timestamp() - girl->EventTime > static_cast<std::uint64_t>(seconds);
}

void NCafeUtilsController::UpdateCharacterEventPos(const Engine::Ref<NCafeAiChar>& who, Guid itemGuid,
                                                   const std::string& prefix) const {
    if (!who) return;
    Names names = GetItemPoints(itemGuid, prefix);
    // Sorted as text, so the order doesn't depend on how the points were listed, but "event_10"
    // comes before "event_2".
    std::ranges::sort(names);
    std::vector<ObjectPtr> points;
    // Points that can't be found are dropped and the later ones move up, so an index in the list
    // needn't match the number in a name. An empty list is handed over as well.
    for (const std::string& name : names)
        if (const ObjectPtr point = GetItemPoint(itemGuid, name)) points.push_back(point);
    who->SetEventPos(points);
}

// The script is asked only about the player's own girls.
int NCafeUtilsController::GetGirlTrainPos(std::uint64_t roleId, int girlId) const {
    return roleId == NCafeManager::Data->RoleId() ? Lua::Call<int>("GirlCommon.CsGet", girlId, "TrainPos") : -1;
}

bool NCafeUtilsController::IsGirlTraining(std::uint64_t roleId, int girlId) const {
    return GetGirlTrainPos(roleId, girlId) > 0;
}

std::string NCafeUtilsController::RandomHUDAction(const std::shared_ptr<NCafeHUDAction>& action) const {
    if (!action) return "";
    const int drawn = DrawByWeight(action->Weights);
    // When nothing is drawn, the index points just past the weights. Weights of {0, 0} with three
    // HUDS thus give the third as a fallback, and with two HUDS they give an empty string.
    const std::size_t index = drawn < 0 ? action->Weights.size() : static_cast<std::size_t>(drawn);
    return index < action->HUDS.size() ? action->HUDS[index] : "";
}

std::string NCafeUtilsController::GetGuestSeatType(const Engine::Ref<NCafeGuest>& guest) const {
    const NCafeItemPtr furniture = guest ? NCafeManager::Data->GetItem(GetSeatItem(guest->Seat)) : nullptr;
    return furniture && furniture->Template && furniture->Template->SeatType == FloorSeat ? "_floor" : "";
}

std::string NCafeUtilsController::GetGirlUpCoffeeType(const Engine::Ref<NCafeGirl>& girl) const {
    return girl ? GetGuestSeatType(girl->gs) : "";
}

// The bonus adds up over the pieces in all rooms, not just the shown one; those with room 0 don't
// count. Two placed pieces with the values 5 and 10 for this id give 15. An id without a template
// has a base of 0 but keeps its bonus.
void NCafeUtilsController::CalcGuestProb(int id, int& baseProb, int& addProb) const {
    addProb = 0;
    for (const auto& [guid, item] : NCafeManager::Data->Items())
        if (item->Room != 0 && item->Template && item->Template->AddCustomerType == id)
            addProb += item->Template->AddCustomerValue;
    const auto guest = NCafeManager::Settings->GuestTemplate(static_cast<std::uint32_t>(id));
    baseProb = guest ? guest->Weight : 0;
}

bool NCafeUtilsController::IsObjectHUDShow(Guid guid) const {
    if (IsEditorMode() || IsYulanMode()) return false;
    const NCafeAreaType shown = NCafeManager::Scene->Area();
    // Characters are looked up first, and one that is found settles the answer by its real area
    // alone. Only other guids are treated as furniture, which must also be active.
    if (const auto actor = NCafeManager::Ai->GetObject(guid)) return actor->RealArea() == shown;
    const NCafeItemPtr item = NCafeManager::Data->GetItem(guid);
    return item && item->Room == static_cast<std::uint32_t>(shown) && IsInSceneAndActive(item);
}

NCafeItemPtr NCafeUtilsController::GetAreaLightItem() const {
    const auto lights = NCafeManager::Data->GetItemsByType(NCafeManager::Settings->OutDoorLight());
    const auto shown = std::ranges::find_if(lights, [this](const auto& item) { return IsInSceneAndActive(item); });
    // With no light active in the scene, the first one owned still serves, so the result is null
    // only when the list is empty.
    if (shown != lights.end()) return *shown;
    return lights.empty() ? nullptr : lights.front();
}
} // namespace Game
