// The cafe's business: customers and their coffee, where the girls work, training and pets. The house is in House.cpp.
#include "game/config/records/Cafe.h"
#include "app/localserver/LocalSubject.h"
#include "engine/Error.h"
#include "engine/random/Random.h"
#include "engine/time/Date.h"
#include "game/assets/Assets.h"
#include "game/config/tables/CsvFile.h"
#include "protocol/gsproto/House.h"
#include "protocol/gsproto/Ids.h"
#include <algorithm>

namespace Game {
using namespace gsproto;
using Engine::Json::Node;

namespace {
constexpr int MaxQueue = 3;
constexpr std::uint32_t MaxCups = 20;
constexpr int MaxRoomGirls = 3;
constexpr std::uint32_t CafeRoom = 1;
// The position of an area here is also its index in roomgirlslist, so another order would move the
// girls of cafes that are already kept.
constexpr std::uint32_t Rooms[] = {CafeRoom, 2, 6}; // the areas of CafePb's lists of girls

constexpr int CupPrice = 2;
constexpr int CupEarns = 10;
constexpr std::uint32_t ComfortForGold = 50; // gives one more

// Groups of task values. A girl's training, by her id:
constexpr std::uint32_t TrainingPlaces = 60;
constexpr std::uint32_t TrainingEnds = 61; // server time
constexpr std::uint32_t TrainingSeconds = 3600;
constexpr std::uint32_t TrainingVigor = 40; // that it costs

// The girl who comes along to other cafes.
constexpr std::uint32_t CompanionGroup = 2;
constexpr std::uint32_t CompanionTask = 2;

// The bowls outside, by place: since when they hold food.
constexpr std::uint32_t Bowls = 62;
constexpr std::uint32_t BowlCount = 3;
constexpr std::uint32_t EatingSeconds = 10; // then a pet has come

std::uint32_t Now() { return static_cast<std::uint32_t>(Engine::Date::UnixNow()); }

// Throws to refuse a request. What a handler changed before isn't undone here, so checks belong
// before the changes.
void Require(bool condition, const char* refusal) {
    if (!condition) throw Engine::Error(refusal);
}

std::uint32_t Number(const Node& parameters, std::string_view name) { return parameters[name].As<std::uint32_t>(); }

// Sets up a cafe that was never used: two kinds of coffee, each half full with 10 cups, and
// customer numbers from 1.
void Open(CafePb& cafe, const std::vector<std::shared_ptr<GirlInfo>>& girls) {
    cafe.set_level(1);
    cafe.set_comfort(100);
    cafe.set_hot(0);
    cafe.set_nextidx(1);
    cafe.set_basetime(Now());
    for (const std::uint32_t kind : {1u, 2u}) {
        auto& coffee = AddTo(cafe.coffeelist());
        coffee.set_coffeetype(kind);
        coffee.set_count(MaxCups / 2);
    }

    // One girl in each room.
    std::size_t next = 0;
    for ([[maybe_unused]] const std::uint32_t room : Rooms) {
        auto& here = AddTo(cafe.roomgirlslist());
        // The room's entry is added even when no girl is left for it, since SendCafe and Assign
        // find rooms by index. With two girls, the third room gets an empty list.
        if (next >= girls.size()) continue;
        here.add_girls(girls[next]->girlid());
        here.add_modelid(girls[next]->modelid());
        ++next;
    }
}

// The clock may have been ahead and put right since. What began in the future has begun now, or it would last until
// then.
void CorrectTimes(LocalPlayer& player, CafePb& cafe) {
    const std::uint32_t now = Now();
    cafe.set_basetime(std::min<std::uint64_t>(cafe.basetime(), now));
    for (const auto* guests : {&cafe.customerqueue(), &cafe.seatlist()})
        for (const auto& guest : *guests) guest->set_starttime(std::min(guest->starttime(), now));

    const auto limit = [&](std::uint32_t group, std::uint32_t task, std::uint32_t latest) {
        if (player.Task(group, task) > static_cast<int>(latest)) player.SetTask(group, task, static_cast<int>(latest));
    };
    // A training that starts now would end after 3600 seconds, so no end may lie further ahead.
    // The bowls hold a start instead, which can't be later than now.
    for (const auto& girl : player.Girls()) limit(TrainingEnds, girl->girlid(), now + TrainingSeconds);
    for (std::uint32_t place = 1; place <= BowlCount; ++place) limit(Bowls, place, now);
}

// Handlers reach the cafe through this. It opens the cafe on first use, recognised by level 0, and
// corrects its times before anything compares them. The reference leads to the kept record, so
// changes through it last.
CafePb& CafeOf(LocalPlayer& player) {
    CafePb& cafe = player.Kept<CafePb>("cafe");
    if (cafe.level() == 0) Open(cafe, player.Girls());
    CorrectTimes(player, cafe);
    return cafe;
}

template <class Row>
std::vector<std::shared_ptr<Row>> Table(const char* name) {
    // Without assets there are no rows, which callers have to allow for: no customer comes, no pet
    // visits, and coffee takes no time.
    return Assets::IsInit() ? CsvFile::Load<Row>(name, 2) : std::vector<std::shared_ptr<Row>>();
}

// Returns the pet that comes to a bowl. The moment when the bowl was filled decides which.
CafePet VisitorSince(int filled) {
    CafePet pet;
    const auto kinds = Table<NCafePetTmpInfo>("NPet/PetInfo.txt");
    // An empty bowl or an empty table gives a pet with template 0, which Adopt refuses.
    if (filled <= 0 || kinds.empty()) return pet;
    const auto moment = static_cast<std::uint32_t>(filled);
    const auto count = static_cast<std::uint32_t>(kinds.size());
    // With 5 kinds, a bowl filled at 1007 draws row 1007 % 5 = 2, counted from 0, and gender 1 +
    // 201 % 2 = 2. The same moment gives the same pet, so SendCafe can show it before Adopt hands
    // it over.
    pet.set_templateid(static_cast<std::uint32_t>(kinds[moment % count]->Id));
    pet.set_gender(1 + moment / count % 2);
    return pet;
}

// The client gets bare numbers, so their order is the format: seat, customer, kind, coffee, start.
Node GuestNode(const CafePb::GuestPb& guest) {
    return Node::List(
        {guest.position(), guest.customeridx(), guest.customertype(), guest.coffeetype(), guest.starttime()});
}

// What the client's scripts need: lists of numbers.
void SendCafe(LocalPlayer& player) {
    const CafePb& cafe = CafeOf(player);
    Node state = Node::Object({{"time", cafe.basetime()}, {"comfort", cafe.comfort()}, {"hot", cafe.hot()}});
    const auto list = [&](const char* name, const auto& entries, auto&& write) {
        Node& nodes = state.Set(name, Node::List());
        for (const auto& entry : entries) nodes.Add(write(*entry));
    };
    list("queue", cafe.customerqueue(), GuestNode);
    list("seats", cafe.seatlist(), GuestNode);
    list("coffee", cafe.coffeelist(), [](const auto& coffee) {
        return Node::List({coffee.coffeetype(), coffee.count()});
    });

    Node& girls = state.Set("girls", Node::List()); // area, id, outfit
    for (std::size_t room = 0; room < cafe.roomgirlslist().size(); ++room) {
        const auto& here = *cafe.roomgirlslist()[room];
        // The girls and their outfits are parallel lists: entry i of both belongs to one girl.
        for (int i = 0; i < here.girls_size(); ++i)
            girls.Add(Node::List({Rooms[room], here.girls(i), here.modelid(i)}));
    }

    Node& training = state.Set("training", Node::List()); // girl, place, end, length
    // Place 0 means that she isn't training, so she is left out.
    for (const auto& girl : player.Girls())
        if (const int place = player.Task(TrainingPlaces, girl->girlid()))
            training.Add(
                Node::List({girl->girlid(), place, player.Task(TrainingEnds, girl->girlid()), TrainingSeconds}));

    Node& bowls = state.Set("bowls", Node::List()); // when a pet will have come to each, or 0; its kind and gender
    for (std::uint32_t place = 1; place <= BowlCount; ++place) {
        const int since = player.Task(Bowls, place);
        const CafePet visitor = VisitorSince(since);
        // A bowl filled at 1000 reports 1010, the moment from which Adopt lets the pet stay. An
        // empty one reports 0.
        bowls.Add(Node::List(
            {since == 0 ? 0 : since + static_cast<int>(EatingSeconds), visitor.templateid(), visitor.gender()}));
    }
    player.CallClient("Cafe", Engine::Json::Write(state));
}

void ChooseCompanion(LocalPlayer& player) {
    if (player.Task(CompanionGroup, CompanionTask) == 0 && !player.Girls().empty())
        player.SetTask(CompanionGroup, CompanionTask, static_cast<int>(player.Girls().front()->girlid()));
}

void ShowCafe(LocalPlayer& player, const Node&) { SendCafe(player); }

// A customer comes, of a kind drawn by the table's weights.
void Invite(LocalPlayer& player, const Node&) {
    CafePb& cafe = CafeOf(player);
    cafe.set_basetime(Now());
    const auto kinds = Table<NCafeGuestTemplate>("NCafe/NCafeGuests.txt");
    int sum = 0;
    for (const auto& kind : kinds) sum += kind->Weight;
    // With a full queue, or no kinds with any weight, nobody comes, but the client still gets the
    // current state.
    if (sum > 0 && cafe.customerqueue_size() < MaxQueue) {
        int drawn = Engine::Random::Int(0, sum);
        // Weights 3, 5 and 2 give a sum of 10. Drawing 3 leaves 0 after the first row and -5 after
        // the second, which is chosen; 0 to 2 take the first row, and 8 or 9 the third.
        const auto kind = std::ranges::find_if(kinds, [&](const auto& row) { return (drawn -= row->Weight) < 0; });
        auto& guest = AddTo(cafe.customerqueue());
        guest.set_customeridx(cafe.nextidx());
        guest.set_customertype((*kind)->Id);
        guest.set_coffeetype(static_cast<std::uint32_t>((*kind)->NeedCoffee));
        guest.set_starttime(Now());
        cafe.set_nextidx(cafe.nextidx() + 1);
    }
    SendCafe(player);
}

// Finds a customer in the queue or among the seats and throws if he isn't there, so callers can
// use the iterator unchecked. It is lost once that list changes.
auto FindGuest(std::vector<std::shared_ptr<CafePb::GuestPb>>& guests, std::uint32_t id) {
    const auto found = std::ranges::find_if(guests, [&](const auto& guest) { return guest->customeridx() == id; });
    Require(found != guests.end(), "There is no such customer.");
    return found;
}

// {"guest": GUID, "seat": GUID}: a customer sits down, and gets a cup of his coffee, or of another if that is used up.
void Seat(LocalPlayer& player, const Node& parameters) {
    CafePb& cafe = CafeOf(player);
    const std::uint32_t seat = Number(parameters, "seat");
    const auto guest = FindGuest(cafe.customerqueue(), Number(parameters, "guest"));
    const auto isTaken = [&](const auto& other) { return other->position() == seat; };
    Require(std::ranges::none_of(cafe.seatlist(), isTaken), "The seat is taken.");

    // Pairs compare by stock first and by kind second. If he wants kind 2 with no cups left and
    // kind 1 has 4, (true, false) beats (false, true), and he gets kind 1. With nothing in stock
    // even the best is empty, which the check of its count refuses.
    const auto fits = [&](const auto& coffee) {
        return std::pair(coffee->count() > 0, coffee->coffeetype() == (*guest)->coffeetype());
    };
    const auto coffee = std::ranges::max_element(cafe.coffeelist(), {}, fits);
    Require(coffee != cafe.coffeelist().end() && (*coffee)->count() > 0, "The coffee is used up.");
    (*coffee)->set_count((*coffee)->count() - 1);
    (*guest)->set_coffeetype((*coffee)->coffeetype());

    (*guest)->set_position(seat);
    (*guest)->set_starttime(Now());
    // Added to the seats before the erase, which invalidates the iterator. Both lists hold
    // pointers, so it stays the same record.
    cafe.seatlist().push_back(*guest);
    cafe.customerqueue().erase(guest);
    SendCafe(player);
}

// {"guest": GUID}: a customer who has drunk his coffee pays and leaves. One whose seat is gone only leaves.
void Pay(LocalPlayer& player, const Node& parameters) {
    CafePb& cafe = CafeOf(player);
    const auto guest = FindGuest(cafe.seatlist(), Number(parameters, "guest"));
    // The time is that of the coffee he got, which Seat has written over the one he wanted. A kind
    // that the table lacks takes no time.
    std::uint32_t seconds = 0;
    for (const auto& coffee : Table<NCoffeeItemTemplate>("NCafe/CoffeeList.txt"))
        if (static_cast<std::uint32_t>(coffee->Id) == (*guest)->coffeetype())
            seconds = static_cast<std::uint32_t>(coffee->Time);
    Require(Now() >= (*guest)->starttime() + seconds, "He is still drinking.");

    // Whole steps only: a comfort of 100 gives 2 extra, 12 gold in all, and so does 149.
    const int extra = static_cast<int>(cafe.comfort() / ComfortForGold);
    // Has to come before the erase, while the iterator still points to the customer.
    player.CallClient("CafePaid", Engine::Json::Write(Node::List({(*guest)->customeridx(), CupEarns, extra})));
    cafe.seatlist().erase(guest);
    cafe.set_hot(cafe.hot() + 1);
    player.Earn(CupEarns + extra);
    SendCafe(player);
}

// {"guest": GUID}: a customer gives up, since his seat has gone.
void SendAway(LocalPlayer& player, const Node& parameters) {
    auto& seats = CafeOf(player).seatlist();
    seats.erase(FindGuest(seats, Number(parameters, "guest")));
    SendCafe(player);
}

// {"coffee": KIND, "cups": NUMBER}
void Brew(LocalPlayer& player, const Node& parameters) {
    const std::uint32_t cups = Number(parameters, "cups");
    for (const auto& coffee : CafeOf(player).coffeelist()) {
        if (coffee->coffeetype() != Number(parameters, "coffee")) continue;
        // With 18 cups in stock at most 2 more fit, for 4 gold. The inner min keeps the unsigned
        // difference from wrapping if the stock exceeds the limit. This comes before Earn, so that
        // a refusal for lack of room costs nothing.
        Require(cups <= MaxCups - std::min(MaxCups, coffee->count()), "There is no room for so much coffee.");
        Require(player.Earn(-CupPrice * static_cast<int>(cups)), "She hasn't enough gold.");
        coffee->set_count(coffee->count() + cups);
    }
    SendCafe(player);
}

const std::shared_ptr<GirlInfo>& OwnGirl(LocalPlayer& player, std::uint32_t id) {
    const auto& girls = player.Girls();
    const auto girl = std::ranges::find_if(girls, [&](const auto& one) { return one->girlid() == id; });
    Require(girl != girls.end(), "She has no such girl.");
    return *girl;
}

void SetVigor(LocalPlayer& player, const std::shared_ptr<GirlInfo>& girl, std::uint32_t vigor) {
    girl->set_vigor(vigor);
    GirlDataNtf notice;
    notice.set_girl(girl);
    player.Send(CMD_GIRL_UPDATE_NTF, notice);
}

// {"area": AREA, "girls": [ID, …]}: they, and no others, live there from now on. Away from the cafe they rest.
void Assign(LocalPlayer& player, const Node& parameters) {
    const auto room = std::ranges::find(Rooms, Number(parameters, "area"));
    Require(room != std::end(Rooms), "Girls can't live there.");
    auto& rooms = CafeOf(player).roomgirlslist();
    std::vector<std::shared_ptr<GirlInfo>> girls;
    // The girls and their number are checked before a room changes, so a refused request moves
    // nobody.
    for (const Node& id : parameters["girls"].Items()) girls.push_back(OwnGirl(player, id.As<std::uint32_t>()));
    Require(girls.size() <= MaxRoomGirls, "The room is too small for so many girls.");

    // Removes the girls that match from a room. It rebuilds both lists from a copy, so that girls
    // and outfits stay paired.
    const auto leave = [](CafePb::girlswrap& from, auto&& isLeaving) {
        const CafePb::girlswrap old = from;
        from = CafePb::girlswrap();
        for (int i = 0; i < old.girls_size(); ++i) {
            if (isLeaving(old.girls(i))) continue;
            from.add_girls(old.girls(i));
            from.add_modelid(old.modelid(i));
        }
    };
    const auto isMoved = [&](std::uint32_t id) {
        return std::ranges::any_of(girls, [&](const auto& girl) { return girl->girlid() == id; });
    };
    // Moved girls leave every room first, or they would live in two at once. Those who lived in
    // the target room and aren't named then live nowhere.
    for (const auto& other : rooms) leave(*other, isMoved);
    auto& here = *rooms[static_cast<std::size_t>(room - std::begin(Rooms))];
    here = CafePb::girlswrap();
    for (const auto& girl : girls) {
        here.add_girls(girl->girlid());
        here.add_modelid(girl->modelid());
        if (*room != CafeRoom) SetVigor(player, girl, LocalPlayer::FullVigor);
    }
    SendCafe(player);
}

// {"girl": ID, "place": PLACE}: its tens are the kind of training.
void Train(LocalPlayer& player, const Node& parameters) {
    const auto girl = OwnGirl(player, Number(parameters, "girl"));
    const int place = parameters["place"].As<int>();
    // This allows the kinds 1 to 4: place 23, for example, is of kind 2.
    Require(place >= 10 && place < 50, "There is no such place.");
    // The loop includes the girl herself, so asking again for the place she has is refused as
    // well.
    for (const auto& other : player.Girls())
        Require(player.Task(TrainingPlaces, other->girlid()) != place, "The place is taken.");
    player.SetTask(TrainingPlaces, girl->girlid(), place);
    player.SetTask(TrainingEnds, girl->girlid(), static_cast<int>(Now() + TrainingSeconds));
    // The cost is capped at what she has, since vigor is unsigned: 25 goes to 0 rather than
    // wrapping.
    SetVigor(player, girl, girl->vigor() - std::min(girl->vigor(), TrainingVigor));
    SendCafe(player);
}

// {"girl": ID}
void EndTraining(LocalPlayer& player, const Node& parameters) {
    // Place 0 frees the place and marks her as idle. The old end stays behind and is replaced by
    // her next training.
    player.SetTask(TrainingPlaces, OwnGirl(player, Number(parameters, "girl"))->girlid(), 0);
    SendCafe(player);
}

// {"place": PLACE}
void FillBowl(LocalPlayer& player, const Node& parameters) {
    const std::uint32_t place = Number(parameters, "place");
    // A filled bowl is refused, since a new moment would change the pet that it draws.
    Require(place >= 1 && place <= BowlCount && player.Task(Bowls, place) == 0, "The bowl can't be filled.");
    player.SetTask(Bowls, place, static_cast<int>(Now()));
    SendCafe(player);
}

// {"place": PLACE, "name": TEXT}: the pet that has come to this bowl stays.
void Adopt(LocalPlayer& player, const Node& parameters) {
    const std::uint32_t place = Number(parameters, "place");
    const int since = place <= BowlCount ? player.Task(Bowls, place) : 0;
    Require(since != 0 && Now() >= static_cast<std::uint32_t>(since) + EatingSeconds, "No pet has come yet.");
    const CafePet visitor = VisitorSince(since);
    Require(visitor.templateid() != 0, "There are no pets.");

    auto& pets = player.Kept<HouseCache>("house").petList();
    // One above the highest in use, taken before the new pet joins the list: uids 1 and 4 lead to
    // 5, and no pets to 1.
    std::uint32_t id = 1;
    for (const auto& other : pets) id = std::max(id, other->uid() + 1);
    CafePet& pet = AddTo(pets);
    // Copies the whole record, so what belongs to this pet alone has to be set afterwards.
    pet = visitor;
    pet.set_uid(id);
    pet.set_name(parameters["name"].Or(std::string()));
    pet.set_lv(1);
    pet.set_meetday(Now());
    // Empties the bowl, so that the pet can't be adopted twice and the bowl can be filled again.
    player.SetTask(Bowls, place, 0);
    player.CallClient("CafePet", Engine::Json::Write(Node::List({place, id, pet.templateid(), pet.gender()})));
    SendCafe(player);
}

// The initialisation itself registers the handlers, each under the name that a request calls.
const bool isCafeAdded = LocalSubject::Add({.calls = {{"Cafe", &ShowCafe},
                                                      {"CafeInvite", &Invite},
                                                      {"CafeSeat", &Seat},
                                                      {"CafePay", &Pay},
                                                      {"CafeSendAway", &SendAway},
                                                      {"CafeBrew", &Brew},
                                                      {"CafeGirls", &Assign},
                                                      {"CafeTrain", &Train},
                                                      {"CafeTrainEnd", &EndTraining},
                                                      {"CafeFood", &FillBowl},
                                                      {"CafeAdopt", &Adopt}},
                                            .greet = &ChooseCompanion});
} // namespace
} // namespace Game
