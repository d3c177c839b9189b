// Customers, seats and coffee.
#include "core/Logger.h"
#include "core/Lua.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "game/config/records/Cafe.h"
#include "game/net/Connection.h"
#include "game/net/ServerStatus.h"
#include <algorithm>

namespace Game {
using CafeData = NCafeDataController;

namespace {
// Keeps the customers, seats, coffee stock and guest weights of the shown house, and asks for new
// customers while the player is in their own cafe. Customers wait in a queue or sit on a seat;
// MakeGuest() builds the record for both, and nothing here moves one from the queue to a seat. The
// lists come from HouseInfo(), so a change of the shown house changes what these methods work on.
std::shared_ptr<NCafeGuestData> MakeGuest(std::uint32_t guid, std::uint32_t type, std::uint64_t start,
                                          std::uint32_t coffee, std::uint64_t coffeeTime) {
    auto guest = std::make_shared<NCafeGuestData>();
    guest->Guid = guid;
    guest->Template = NCafeManager::Settings->GuestTemplate(type);
    guest->StartTime = start;
    guest->Coffee = coffee;
    guest->coffeeTime = coffeeTime;
    return guest;
}

// Calls a function with each entry. It may change the list.
void ForEach(auto list, const auto& func) {
    // The list is taken by value, so this runs over a copy: entries that func erases from the
    // house are still visited, and added ones are not.
    for (const auto& entry : list)
        if (func) func(entry);
}
} // namespace

void CafeData::ClearGuestQueue() { CustomerQueue().clear(); }

void CafeData::AddGuest2Queue(std::uint32_t id, Guid guid, std::uint64_t start) {
    CustomerQueue().push_back(MakeGuest(guid, id, start, /*coffee=*/0, /*coffeeTime=*/0));
}

int CafeData::GuestQueueCount() { return static_cast<int>(CustomerQueue().size()); }

void CafeData::ForeachGuestQueue(const Func<Guest>& func) { ForEach(CustomerQueue(), func); }

CafeData::Seat CafeData::GetGuestSeat(Guid guid) {
    const auto seat = std::ranges::find(Seats(), guid, [](const Seat& one) { return one->Guid; });
    return seat == Seats().end() ? nullptr : *seat;
}

void CafeData::UpdateSeatGuest(Guid guid, Guid customer, std::uint32_t type, std::uint32_t coffee, std::uint64_t start,
                               std::uint64_t coffeeTime) {
    // A seat that exists is not checked against the furniture again. Its guest is replaced by a
    // new object, so a pointer to the former one no longer follows the seat.
    if (const Seat seat = GetGuestSeat(guid)) {
        // The coffee's own time counts, whatever the caller says.
        seat->guest = customer == 0 ? nullptr : MakeGuest(customer, type, start, coffee, /*coffeeTime=*/0);
        return;
    }

    auto seat = std::make_shared<NCafeGuestSeat>();
    seat->Guid = guid;
    if (customer != 0) seat->guest = MakeGuest(customer, type, start, coffee, coffeeTime);
    // GetSeatItem() works from the seat, hence the seat is built first. Without a table in the
    // cafe room it is dropped, so the furniture must be loaded before the seats.
    const Item table = GetItem(NCafeManager::Utils->GetSeatItem(seat));
    if (table && table->Room == static_cast<std::uint32_t>(NCafeAreaType::Cafe)) Seats().push_back(seat);
}

void CafeData::DeleteSeat(Guid guid) {
    // The local pointer gives std::erase a value that does not lie in the list it is shifting.
    if (const Seat seat = GetGuestSeat(guid)) std::erase(Seats(), seat);
}

void CafeData::ForeachSeat(const Func<Seat>& func) { ForEach(Seats(), func); }

int CafeData::GetSeatCount() { return static_cast<int>(Seats().size()); }

int CafeData::GetEmptySeatCount() {
    return static_cast<int>(std::ranges::count_if(Seats(), [](const Seat& seat) { return !seat->guest; }));
}

int CafeData::CalcAreaSeatCount() {
    const auto& utils = NCafeManager::Utils;
    std::size_t places = 0;
    for (const Item& item : GetAreaItems(NCafeAreaType::Cafe))
        if (utils->IsCustomItem(item) && utils->IsInSceneAndActive(item))
            places += utils->GetItemPoints(item->Guid, "biz_").size();
    return static_cast<int>(places);
}

void CafeData::ClearGuestWight() { GuestWeight().clear(); }

void CafeData::AddGuestWight(int id, float weight) { GuestWeight()[id] = weight; }

void CafeData::ForeachGuestWeight(const Engine::Callback<void(int, float)>& func) {
    for (const auto& [id, weight] : Engine::OrderedMap(GuestWeight()))
        if (func) func(id, weight);
}

float CafeData::GetGuestWeight(int id) { return GuestWeight().Get(id, -1.0f); }

void CafeData::ClearCoffeeItems() { CoffeeItems().clear(); }

void CafeData::AddCoffeeItems(std::uint32_t coffeetype, std::uint32_t count, int time) {
    // Entries of one type are not merged: after adding 3 and then 2 cups of a type,
    // GetCoffeeCount() counts 5, but GetCoffee() returns the entry with 3.
    CoffeeItems().push_back(std::make_shared<NCoffeeItem>(NCoffeeItem{coffeetype, count, time}));
}

void CafeData::GetAllCoffeeItems(std::vector<Coffee>& coffee) { coffee = CoffeeItems(); }

int CafeData::GetCoffeeCount() {
    std::uint32_t cups = 0;
    for (const Coffee& coffee : CoffeeItems()) cups += coffee->count;
    return static_cast<int>(cups);
}

CafeData::Coffee CafeData::GetCoffee(std::uint32_t id) {
    const auto coffee = std::ranges::find(CoffeeItems(), id, [](const Coffee& one) { return one->coffeetype; });
    return coffee == CoffeeItems().end() ? nullptr : *coffee;
}

void CafeData::ForeachCoffeeItem(const Func<Coffee>& func) { ForEach(CoffeeItems(), func); }

// Asks for new customers: at most once in the level's period, the first time when that has passed since the queue's
// base time. A base time in the future counts as long past.
void CafeData::OnLateUpdate() {
    if (!IsInSelfCafe() || !UNet::Connection::Get().IsConnected()) return;
    const auto level = NCafeManager::Settings->CafeLevelConfig(CafeLevel());
    if (!level) return;

    const std::uint64_t now = ServerStatus::Timestamp();
    const auto period = static_cast<std::uint64_t>(level->Customer);
    // With a base time of 1000 and a period of 60, the first request goes out at 1060 and the next
    // one not before 1121. The subtraction is unsigned, so a base time after now wraps to a huge
    // value and passes the test.
    if (now <= lastReqCustomerTime || now - ReqCustomerTime < period) return;

    lastReqCustomerTime = now + period; // also when the script fails: it would in the next frame, too
    Lua::Call("NCafeNet.ReqCustomerQueue");
}
} // namespace Game
