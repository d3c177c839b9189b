// Houses: their furniture, themes and rooms, and two neighbours to visit.
#include "protocol/gsproto/House.h"
#include "app/localserver/LocalSubject.h"
#include "engine/time/Date.h"
#include "game/assets/Assets.h"
#include "game/config/records/Cafe.h"
#include "game/config/tables/CsvFile.h"
#include "protocol/gsproto/Ids.h"

namespace Game {
using namespace gsproto;
using Frame = LocalServer::Frame;

namespace {
constexpr std::uint32_t FirstGuid = 10001;                 // built-in pieces have smaller ones
constexpr std::uint32_t HouseRooms[] = {1, 2, 6, 5, 3, 4}; // the cafe's, its garden, and two girls'
constexpr std::uint32_t Roommates[] = {6, 9, 11};          // girls who only live there

// The neighbours have no accounts, so that a player may be called like one of them. Their role ids, 1 and 2, are below
// those of all players, and are the numbers of their houses in the table.
constexpr std::string_view Neighbours[] = {"Mio", "Hana"};
// Matches the "House" column of StartHouse.txt, where the neighbours' rows have 1 and 2.
constexpr std::uint32_t OwnHouse = 0; // the number of what a player has at first

constexpr std::uint32_t CafeGroup = 1;
constexpr std::uint32_t CafeLevelTask = 32;

constexpr std::uint32_t NeighboursTable = 1001; // her guests sit there
constexpr std::uint32_t GuidsPerSeat = 10;

// A piece of a house as it is at first.
struct StartPiece {
    std::uint32_t Id = 0;
    std::uint32_t Room = 0; // 0: it is stored
    // A template id, not the guid of a single piece.
    std::uint32_t Parent = 0;
    std::uint32_t X = 0;
    std::uint32_t Y = 0;
    std::uint32_t Rotate = 0;
};

// Appends a piece under the next free guid: after 10001 and 10002 comes 10003, while a house with
// nothing but built-in pieces starts at 10001. It doesn't touch the rooms' lists, so whoever adds
// a piece with a room must call ListPieces afterwards; stored pieces need no such call.
std::shared_ptr<furniture> AddPiece(HouseCache& house, const StartPiece& piece) {
    std::uint32_t guid = FirstGuid;
    for (const auto& other : house.furnitureList()) guid = std::max(guid, other->objId() + 1);

    const auto pose = std::make_shared<objPose>();
    pose->set_templateId(piece.Id);
    pose->set_parentTemplateId(piece.Parent);
    pose->set_posX(piece.X);
    pose->set_posY(piece.Y);
    pose->set_rotate(piece.Rotate);

    const auto added = std::make_shared<furniture>();
    added->set_templateId(piece.Id);
    added->set_objId(guid);
    added->set_parentId(piece.Parent);
    added->set_roomId(piece.Room);
    added->set_pose(pose);
    added->set_isNew(piece.Room == 0);
    house.add_furnitureList(added);
    return added;
}

// Rebuilds each room's list of guids from the pieces, whose room ids are what counts. Stored
// pieces have room 0 and so end up in no list. Call it after pieces were added to rooms or moved
// between them.
void ListPieces(HouseCache& house) {
    for (const auto& room : house.roomList()) {
        room->clear_furnitureIds();
        for (const auto& piece : house.furnitureList())
            if (piece->roomId() == room->roomId()) room->add_furnitureIds(piece->objId());
    }
}

// Fills an empty house with its rooms and the pieces of the table's rows for that number. It only
// appends, so a second call on the same house would double everything. Without assets, the house
// gets its rooms but no pieces.
void Furnish(HouseCache& house, std::uint64_t roleId, std::uint32_t number) {
    house.set_roleid(roleId);
    for (const std::uint32_t room : HouseRooms) AddTo(house.roomList()).set_roomId(room);
    if (!Assets::IsInit()) return;
    const CsvFile table = CsvFile::Load("NCafe/StartHouse.txt", 2);
    const auto cell = [&](int row, const char* column) { return table.Get<std::uint32_t>(row, column); };
    for (int row = 0; row < table.Count(); ++row) {
        if (table.Get<std::uint32_t>(row, "House") != number) continue;
        AddPiece(house, {cell(row, "Id"), cell(row, "Room"), cell(row, "Parent"), cell(row, "X"), cell(row, "Y"),
                         cell(row, "Rotate")});
    }
    ListPieces(house);
}

// Returns the kept house itself, so changes to it last. Having no rooms is the sign that it was
// never furnished; once Furnish has run, even without assets, the rooms keep it from running
// again.
HouseCache& HouseOf(LocalPlayer& player) {
    HouseCache& house = player.Kept<HouseCache>("house");
    if (house.roomList().empty()) Furnish(house, player.record.roleid(), OwnHouse);
    return house;
}

// Returns null if that role is no neighbour's.
std::shared_ptr<HouseCache> NeighboursHouse(std::uint64_t roleId) {
    // Role 0 is refused as well, so a result other than null also means that roleId - 1 is a valid
    // index into Neighbours.
    if (roleId < 1 || roleId > std::size(Neighbours)) return nullptr;
    // Built anew for each request and kept nowhere, so nothing done to it outlasts the answer.
    const auto house = std::make_shared<HouseCache>();
    Furnish(*house, roleId, static_cast<std::uint32_t>(roleId));
    return house;
}

// Leaves the house empty on purpose: the next HouseOf finds no rooms and furnishes it.
void Begin(LocalPlayer& player) {
    // Earlier versions kept the neighbours' houses in accounts of their names.
    player.Kept<HouseCache>("house") = {};
    for (const std::uint32_t id : Roommates) player.AddGirl(id);
    player.SetTask(CafeGroup, CafeLevelTask, 1);
}

// Earlier versions gave a player who is called like a neighbour that one's house. It has less than a new player's, and
// a table that stands a row off the floor, so that it can't be saved.
void MendHouse(LocalPlayer& player) {
    // Runs with each greeting, so it must do no harm when repeated: on a mended house, no table is
    // too low and no piece is lacking.
    if (std::ranges::count(Neighbours, player.account) == 0) return;
    HouseCache& house = HouseOf(player);
    for (const auto& piece : house.furnitureList()) {
        constexpr std::uint32_t CafeFloor = 2, LastRow = 19;
        const bool isOnFloor = piece->templateId() == NeighboursTable && piece->parentId() == CafeFloor;
        // A table in row 20 goes to row 19; its column stays, and so does a table that is already
        // within the floor.
        if (isOnFloor && piece->pose()->posY() > LastRow) piece->pose()->set_posY(LastRow);
    }

    // A new player's house, made only to compare with and then dropped.
    HouseCache usual;
    Furnish(usual, player.record.roleid(), OwnHouse);
    for (const auto& piece : usual.furnitureList()) {
        const auto isAlike = [&](const auto& other) { return other->templateId() == piece->templateId(); };
        // Counted anew for each piece, so that those just added are included. If four chairs are
        // usual and she has one, the first three passes add one each, and the fourth finds four
        // and adds none. What is added goes to the store, where it can't collide with her layout.
        const auto owned = std::ranges::count_if(house.furnitureList(), isAlike);
        if (owned < std::ranges::count_if(usual.furnitureList(), isAlike)) AddPiece(house, {.Id = piece->templateId()});
    }
}

// Refuses what is meant for another player's house.
bool IsOwn(LocalPlayer& player, std::uint64_t roleId, const Frame& request, int answerId, auto answer) {
    if (roleId == player.record.roleid()) return true;
    // The answer is a copy, so the caller's stays as it was. The refusal has been sent when this
    // returns false, and the caller must return without answering again.
    answer.set_roleid(roleId);
    player.Answer(request, answerId, answer, ERR_PERMISION_DENIED);
    return false;
}

// Doesn't use IsOwn, because the neighbours' houses may be looked at too. Any other role gets an
// empty house together with the error, so that the field is set in each answer.
void SendHouse(LocalPlayer& player, const Frame& request) {
    GetHouseInfoRsp answer;
    answer.set_roleid(request.As<GetHouseInfoReq>().roleid());
    const bool isOwn = answer.roleid() == player.record.roleid();
    const auto house = isOwn ? std::make_shared<HouseCache>(HouseOf(player)) : NeighboursHouse(answer.roleid());
    answer.set_houseInfo(house ? house : std::make_shared<HouseCache>());
    if (house) answer.set_visitinfo(std::make_shared<VisitedData>());
    player.Answer(request, CMD_GET_HOUSEINFO_RSP, answer, house ? 0 : ERR_PERMISION_DENIED);
}

// The furniture of the girls' rooms is free.
int PriceOf(const std::vector<std::uint32_t>& pieces) {
    // Adds up the prices with repeats: two pieces at 100 and one at 30 cost 230. A piece that the
    // table doesn't list adds nothing, and without assets all is free.
    int price = 0;
    if (!Assets::IsInit()) return price;
    for (const auto& row : CsvFile::Load<NCafeItemTemplate>("NCafe/NCafeItems.txt", 2))
        price += row->SellPrice * static_cast<int>(std::ranges::count(pieces, row->Id));
    return price;
}

void BuyFurniture(LocalPlayer& player, const Frame& request) {
    const auto wanted = request.As<AddFornituresReq>();
    AddFornituresRsp answer;
    if (!IsOwn(player, wanted.roleid(), request, CMD_ADD_FORNIATURES_RSP, answer)) return;

    answer.set_roleid(wanted.roleid());
    const std::vector<std::uint32_t> pieces(wanted.templateIds().begin(), wanted.templateIds().end());
    // Paid in one sum before any piece is added, so she gets either all of them or none.
    if (!player.Earn(-PriceOf(pieces))) {
        player.Answer(request, CMD_ADD_FORNIATURES_RSP, answer, ERR_PERMISION_DENIED);
        return;
    }
    // They arrive in the store, with room 0, so the rooms' lists stay right without ListPieces.
    for (const std::uint32_t id : wanted.templateIds()) answer.add_newFurnitures(AddPiece(HouseOf(player), {.Id = id}));
    player.Answer(request, CMD_ADD_FORNIATURES_RSP, answer);
}

// Stores a copy of the theme, either as a new one or in place of the one with its id. A new one
// gets the highest id plus 1: after 1 and 4 comes 5. Returns what was stored, since the client
// must learn the id and time given here.
std::shared_ptr<decorationTheme> StoreTheme(HouseCache& house, const decorationTheme& sent) {
    const auto theme = std::make_shared<decorationTheme>(sent);
    auto& themes = house.themeList();
    if (theme->newGenerate() || theme->themeId() == 0) {
        std::uint32_t id = 1;
        for (const auto& other : themes) id = std::max(id, other->themeId() + 1);
        theme->set_themeId(id);
        theme->set_newGenerate(false);
        theme->set_createtime(static_cast<std::uint64_t>(Engine::Date::UnixNow()));
    }
    // A replaced theme moves to the end of the list. For a new one this removes nothing, its id
    // being unused.
    std::erase_if(themes, [&](const auto& old) { return old->themeId() == theme->themeId(); });
    return themes.emplace_back(theme);
}

void AddTheme(LocalPlayer& player, const Frame& request) {
    const auto wanted = request.As<AddDecorationThemeReq>();
    AddDecorationThemeRsp answer;
    // Set before the checks, so that refusals carry a theme too, if an empty one.
    answer.set_newTheme(std::make_shared<decorationTheme>());
    if (!IsOwn(player, wanted.roleid(), request, CMD_ADD_THEME_RSP, answer)) return;

    answer.set_roleid(wanted.roleid());
    // A message may lack its theme, and StoreTheme needs one to copy.
    if (!wanted.theme()) {
        player.Answer(request, CMD_ADD_THEME_RSP, answer, ERR_PERMISION_DENIED);
        return;
    }
    answer.set_newTheme(StoreTheme(HouseOf(player), *wanted.theme()));
    for (const std::uint32_t id : wanted.templateIds()) answer.add_newFurnitures(AddPiece(HouseOf(player), {.Id = id}));
    player.Answer(request, CMD_ADD_THEME_RSP, answer);
}

void DeleteTheme(LocalPlayer& player, const Frame& request) {
    const auto wanted = request.As<DelDecorationThemeRsp>(); // the request has the same fields
    if (!IsOwn(player, wanted.roleid(), request, CMD_DEL_THEME_RSP, DelDecorationThemeRsp())) return;
    // An unknown id removes nothing and is answered like any other.
    std::erase_if(HouseOf(player).themeList(), [&](const auto& theme) { return theme->themeId() == wanted.themeId(); });
    player.Answer(request, CMD_DEL_THEME_RSP, wanted);
}

// A save holds only what has changed.
void SaveHouse(LocalPlayer& player, const Frame& request) {
    const auto sent = request.As<UpdateHouseReq>();
    UpdateHouseRsp answer;
    if (!IsOwn(player, sent.roleid(), request, CMD_UPDATE_HOUSE_RSP, answer)) return;

    HouseCache& house = HouseOf(player);
    answer.set_roleid(sent.roleid());
    for (const auto& piece : sent.furnitures()) {
        auto& all = house.furnitureList();
        // A known guid has its piece replaced as a whole. An unknown one is accepted only below
        // FirstGuid; from 10001 on, guids are AddPiece's to give, so such a piece is skipped and
        // is absent from the answer.
        const auto old = std::ranges::find_if(all, [&](const auto& one) { return one->objId() == piece->objId(); });
        if (old != all.end())
            *old = piece;
        else if (piece->objId() < FirstGuid)
            all.push_back(piece); // a built-in one, which the client knows by itself
        else
            continue;
        answer.add_newFurnitures(piece);
    }
    // Only the theme is taken from a room that was sent. Its list of pieces is ignored, as
    // ListPieces works that out, and rooms that the house doesn't have are passed over.
    for (const auto& changed : sent.rooms()) {
        for (const auto& room : house.roomList()) {
            if (room->roomId() != changed->roomId()) continue;
            room->set_themeId(changed->themeId());
            answer.add_newRooms(room);
        }
    }
    for (const auto& theme : sent.themes()) answer.add_newThemes(StoreTheme(house, *theme));
    // Must follow the loop over the pieces, which may have changed rooms.
    ListPieces(house);
    player.Answer(request, CMD_UPDATE_HOUSE_RSP, answer);
}

// Makes up a cafe at the moment of the visit, with one guest for each of the neighbour's tables
// that stands in a room.
std::shared_ptr<CafePb> NeighboursCafe(const HouseCache& house) {
    const auto cafe = std::make_shared<CafePb>();
    cafe->set_level(2);
    cafe->set_comfort(80);
    for (std::uint32_t girl = 1; girl <= 3; ++girl) { // one in each room
        auto& girls = AddTo(cafe->roomgirlslist());
        girls.add_girls(girl);
        girls.add_modelid(1);
    }
    for (const auto& piece : house.furnitureList()) {
        if (piece->templateId() != NeighboursTable || piece->roomId() == 0) continue;
        auto& guest = AddTo(cafe->seatlist());
        // Seats are numbered by table: the one with guid 10003 has its first at 100030.
        guest.set_position(piece->objId() * GuidsPerSeat);
        guest.set_coffeetype(1);
        // The list already includes this guest, so the numbers start at 1.
        guest.set_customeridx(static_cast<std::uint32_t>(cafe->seatlist_size()));
        guest.set_customertype(1);
        guest.set_starttime(static_cast<std::uint32_t>(Engine::Date::UnixNow()));
    }
    return cafe;
}

// Serves neighbours only: the player's own role is refused here, though SendHouse accepts it.
// Whether a house was set decides between success and error.
void SendOtherHouse(LocalPlayer& player, const Frame& request) {
    OtherHouseInfoRsp answer;
    answer.set_roleid(request.As<OtherHouseInfoReq>().roleid());
    if (const auto house = NeighboursHouse(answer.roleid())) {
        answer.set_rolename(std::string(Neighbours[answer.roleid() - 1]));
        answer.set_houseinfo(house);
        answer.set_cafeinfo(NeighboursCafe(*house));
    }
    player.Answer(request, CMD_HOUSE_OTHER_RSP, answer, answer.has_houseinfo() ? 0 : ERR_PERMISION_DENIED);
}

void ListHouses(LocalPlayer& player, const Frame& request) {
    HouseRandomListRsp answer;
    // Names the same neighbours each time, in order; their role ids run from 1 without a gap.
    for (std::uint64_t roleId = 1; roleId <= std::size(Neighbours); ++roleId) answer.add_rolelist(roleId);
    player.Answer(request, CMD_HOUSE_RANDOM_RSP, answer);
}

// Registers the handlers while the program's static objects are initialised. The constant exists
// only for that effect.
const bool isHouseAdded = LocalSubject::Add({.requests = {{CMD_GET_HOUSEINFO_REQ, &SendHouse},
                                                          {CMD_ADD_FORNIATURES_REQ, &BuyFurniture},
                                                          {CMD_ADD_THEME_REQ, &AddTheme},
                                                          {CMD_DEL_THEME_REQ, &DeleteTheme},
                                                          {CMD_UPDATE_HOUSE_REQ, &SaveHouse},
                                                          {CMD_HOUSE_OHTER_REQ, &SendOtherHouse},
                                                          {CMD_HOUSE_RANDOM_REQ, &ListHouses}},
                                             .begin = &Begin,
                                             .greet = &MendHouse});
} // namespace
} // namespace Game
