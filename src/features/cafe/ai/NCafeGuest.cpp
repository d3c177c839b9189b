/*
 * Keeps a customer's seat, meal time and earnings, and finds the points of the table where he
 * stands, sits and drops things. RefreshGuest prepares a body that may be reused, tells the
 * scripts and then enters it in the think loop. DoBizLogic later gives him a seat, reports his
 * action as finished and starts a repeating timer for the scripts' HUD actions. The meal's end is
 * computed once from the seat's data, while Frame adds up the time spent decorating, which
 * EatEndTime puts on top.
 */
#include "features/cafe/ai/NCafeGuest.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/machine/StateMachine.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/path/NCafePathController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "game/config/records/Cafe.h"
#include "game/net/ServerStatus.h"

using namespace Engine;

namespace Game {
// GenerateCoins is registered twice, since a bare name can't tell its two signatures apart.
// EatEndTime has a getter only, so scripts can't set it this way.
template <class Reader>
void NCafeGuest::DescribeMembers(Reader& d) {
    using Guest = NCafeGuest;
    MEMBERS(NCafeGuest, Seat, Init, RefreshGuest, DoBizLogic, DoHUDAction, ReturnSeat, CalcEatCoffeeTime,
            RandomSeatTrans, RandomLeaveTrans, GetSeatBizPoint, GetSeatDropPoint, SetEarn, GetEarnBase, GetEarnEx,
            BuyCoins)
    d.Property("EatEndTime", &Guest::EatEndTime);
    d.Member("GenerateCoins", Overload<void(bool) const>(&Guest::GenerateCoins));
    d.Member("GenerateCoins", Overload<void(bool, int, int, Vec3, float, bool)>(&Guest::GenerateCoins));
}

REGISTER(NCafeGuest)

namespace {
// Seconds between two of the scripts' HUD actions.
constexpr int MinPauseSeconds = 5;
constexpr int MaxPauseSeconds = 14;

constexpr int MaxLateMealSeconds = 29; // if his time is over before he begins
} // namespace

void NCafeGuest::RefreshGuest(int id, std::uint32_t guid, const std::shared_ptr<NCafeGuestSeat>& seat) {
    InitFSM();
    if (Machine()) Machine()->Restart(); // the body may have been another customer's
    Guid = guid;
    Id = id;
    Seat = seat;
    SetRealArea(NCafeAreaType::Cafe);
    // Both times belong to the previous customer of this body. EatEndTime adds them up, so they
    // are cleared together.
    editorTime = 0;
    eatEndTime = 0;
    SetAnim(Object()->Get<Animator>());
    // The guid, id, seat and area are filled in by now, so the scripts can read them, but this
    // call comes before he is added to the think loop.
    Lua::Call("NCafeLogic.OnGuestLoaded", Ref(this));
    NCafeManager::Ai->AddAiObject(this, /*doAi=*/true);
}

void NCafeGuest::DoBizLogic(const std::shared_ptr<NCafeGuestSeat>& seat) {
    Seat = seat;
    DoHUDAction();
    NCafeManager::Ai->OnActionFinish(this);
}

// Nothing is shown at once: the script is called after the pause, and then the next pause is
// drawn. Calling this again replaces the running timer, so there is one chain per customer.
void NCafeGuest::DoHUDAction() {
    Timer::Delete(timer);
    const auto seconds = static_cast<float>(Random::Int(MinPauseSeconds, MaxPauseSeconds + 1));
    timer = Timer::Add(seconds, {this, [this] {
                                     timer = 0;
                                     Log::Guard("NCafeLogic.OnHUDAction",
                                                [this] { Lua::Call("NCafeLogic.OnHUDAction", Ref(this)); });
                                     DoHUDAction();
                                 }});
}

// Only the seat forgets him; his own Seat stays set. CalcEatCoffeeTime does nothing from then on,
// until the seat has a guest again.
void NCafeGuest::ReturnSeat() {
    if (Seat) Seat->guest = nullptr;
}

void NCafeGuest::OnObjectDestroy() {
    // DoHUDAction sets itself again without end, so the chain has to be stopped here.
    Timer::Delete(std::exchange(timer, 0));
    RemoveAllAttach(); // also what stands before him
}

void NCafeGuest::CalcEatCoffeeTime() {
    if (!Seat || !Seat->guest) return;
    const NCafeGuestData& guest = *Seat->guest;
    const auto coffee = NCafeManager::Settings->CoffeeItem(static_cast<int>(guest.Coffee)); // which logs a missing one
    if (!coffee) {
        eatEndTime = 0;
        return;
    }

    const std::uint64_t now = ServerStatus::Timestamp();
    // The guest's own time goes before the coffee's. With a start at 1000, no own time and a
    // coffee of 60, he ends at 1060; an own time of 90 makes it 1090.
    const std::uint64_t length = guest.coffeeTime != 0 ? guest.coffeeTime : static_cast<std::uint64_t>(coffee->Time);
    eatEndTime = guest.StartTime + length;
    // If that is already over, he still gets a short meal from now on. An end of 1060 seen at 1100
    // becomes something from 1101 to 1129.
    if (eatEndTime <= now) eatEndTime = now + static_cast<std::uint64_t>(Random::Int(1, MaxLateMealSeconds + 1));
}

// The names count seats from 1, so the seat with index 0 has the points that begin with
// "guest_1_". Without a seat the list is empty, and both callers then log their error.
std::vector<NCafeGuest::Node> NCafeGuest::StandingPoints() const {
    if (!Seat) return {};
    const auto& utils = NCafeManager::Utils;
    const std::uint32_t table = utils->GetSeatItem(Seat);
    std::vector<Node> points;
    for (const std::string& name :
         utils->GetItemPoints(table, Text::Format("guest_{0}_", utils->GetSeatIndex(Seat) + 1)))
        if (const Node point = utils->GetItemPoint(table, name)) points.push_back(point);
    return points;
}

void NCafeGuest::RandomSeatTrans(Vec3& position, Rotation& rotation) {
    position = {};
    rotation = {};
    const auto& path = NCafeManager::Path;
    const Vec3 counter = NCafeManager::Utils->BataiPos();

    Node nearest;
    int least = 0;
    for (const Node& point : StandingPoints()) {
        const int cost = path->NavCalcPathCost(counter, point->Position());
        // A cost of 0 or less counts as no path. On a tie the later point wins: of the costs 7, 0,
        // 4 and 4 the last is taken.
        if (cost <= 0 || (nearest && cost > least)) continue;
        nearest = point;
        least = cost;
    }
    if (!nearest) {
        Logger::Error("Cannot find guest point {0}", Seat ? Seat->Guid : 0);
        return;
    }
    // The position is moved to the nearest one of the path grid, while the rotation remains the
    // point's own.
    position = path->WorldPos2NearestWorldPos(Area(), nearest->Position());
    rotation = nearest->Rotation();
}

void NCafeGuest::RandomLeaveTrans(Vec3& position, Rotation& rotation) {
    position = {};
    rotation = {};
    const auto& path = NCafeManager::Path;
    const Vec3 door = NCafeManager::Utils->EnterDoorPos();
    for (const Node& point : StandingPoints()) {
        // Cost plays no part here: the first point with a way to the door ends the search.
        if (!path->NavIsReachalbe(point->Position(), door)) continue;
        position = path->WorldPos2NearestWorldPos(Area(), point->Position());
        rotation = point->Rotation();
        return;
    }
    Logger::Error("Cannot find guest leave point.");
}

NCafeGuest::Node NCafeGuest::GetSpecialPoint(const std::string& prefix) const {
    const auto& utils = NCafeManager::Utils;
    const std::uint32_t table = utils->GetSeatItem(Seat);
    if (!utils->IsInSceneAndActive(NCafeManager::Data->GetItem(table))) return {}; // the player may have removed it
    const auto names = utils->GetSeatPoints(Seat, prefix);
    const auto index = static_cast<std::size_t>(utils->GetSeatIndex(Seat));
    // The seat's index picks the name, so the seat with index 1 takes the second. A table with
    // fewer such points gives null, which callers have to expect.
    return index < names.size() ? utils->GetItemPoint(table, names[index]) : Node();
}

// Looks the seat's point up anew and makes it the target of both positions. It is null if the
// table is no longer in the scene.
void NCafeGuest::DiyFinishUpdatePos() {
    const Node place = GetSeatBizPoint();
    SetSetPos(place);
    SetBreakSetPos(place);
}

void NCafeGuest::SetEarn(int gold1, int coffeecoin1, int hot1, int gold2, int coffeecoin2, int hot2) {
    earn_base = {gold1, coffeecoin1, hot1};
    earn_ex = {gold2, coffeecoin2, hot2};
}

void NCafeGuest::Frame() {
    const auto& utils = NCafeManager::Utils;
    // Fractions add up here, and EatEndTime drops them: 12.7 seconds postpone the end by 12.
    if (utils->IsEditorMode() || utils->IsYulanMode()) editorTime += Time::Delta();
}
} // namespace Game
