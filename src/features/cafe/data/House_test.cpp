/*
 * Checks how the cafe's data takes in what the server sends: the own house, a neighbour's house,
 * guests on seats and the confirmation of a save. The tests build protocol messages by hand, pass
 * them to the data controller or the net handler, and then look at the pieces, the seats or the
 * map being loaded. They share the managers behind NCafeManager, which the fixture's helpers such
 * as EnterCafe and AddPiece work on as well. One test feeds random broken houses through whole
 * visits.
 */
#include "engine/random/Random.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/editor/NCafeEditorController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/net/NCafeNetController.h"
#include "game/maps/Map.h"
#include "protocol/gsproto/House.h"
#include "testing/CafeTest.h"

namespace {
using namespace Game;
using M = NCafeManager;

using CafeHouseTest = Testing::CafeTest;

// Has to differ from the role id of the test's own player, or its answers would describe the own
// house.
constexpr std::uint64_t Neighbour = 77;

// Leaves the pose unset; whoever needs a position adds one.
std::shared_ptr<gsproto::furniture> FurnitureOf(std::uint32_t id, std::uint32_t guid, std::uint32_t room,
                                                std::uint32_t parent) {
    const auto piece = std::make_shared<gsproto::furniture>();
    piece->set_templateId(id);
    piece->set_objId(guid);
    piece->set_roomId(room);
    piece->set_parentId(parent);
    return piece;
}

// What a broken or hostile server may send: pieces without places, on themselves, with the guids of built-in ones.
std::shared_ptr<gsproto::HouseCache> AnyHouse() {
    const auto house = std::make_shared<gsproto::HouseCache>();
    const auto any = [](std::initializer_list<std::uint32_t> values) {
        // Relies on an exclusive upper bound, since the size itself would index past the last
        // value.
        return values.begin()[Engine::Random::Int(0, static_cast<int>(values.size()))];
    };
    // Forty pieces draw from eight guids, so every house holds duplicates. With guid among the
    // parents, a piece may also stand on itself.
    for (int i = 0; i < 40; ++i) {
        const std::uint32_t guid = any({0, 2, 58, 20001, 20002, 20003, 20004, 0xFFFFFFFF});
        const auto piece = FurnitureOf(any({0, 2, 58, 1001, 1002, 1003, 1006, 9999}), guid, any({0, 1, 2, 6, 99}),
                                       any({0, 2, 9, 10, guid, 20001, 20002, 20003}));
        // Pieces 0, 3, 6 and so on up to 39 stay without a pose, which makes 14 of the 40.
        if (i % 3 != 0) {
            const auto pose = std::make_shared<gsproto::objPose>();
            // Read as a signed 32-bit number, 0xFFFFFFFF is -1 and 0x80000000 the lowest value
            // there is, so these probe both ends of the range.
            pose->set_posX(any({0, 3, 44, 1000000, 0xFFFFFFFF}));
            pose->set_posY(any({0, 5, 0x80000000}));
            pose->set_rotate(any({0, 90, 91, 0xFFFFFFFF}));
            piece->set_pose(pose);
        }
        house->add_furnitureList(piece);
    }
    for (const std::uint32_t id : {1u, 2u, 6u, 77u}) {
        const auto room = std::make_shared<gsproto::roomData>();
        room->set_roomId(id);
        // Drawn apart from the pieces above, so a room may list one that the house doesn't
        // contain.
        room->add_furnitureIds(any({0, 20001, 20002}));
        if (any({0, 1}) == 1) house->add_roomList(room);
    }
    return house;
}

// As after a reconnection, while she decorates.
TEST_F(CafeHouseTest, WhatIsBeingMovedStaysWhenTheHouseComesAgain) {
    constexpr std::uint32_t Moved = 20001, Bought = 20002;
    EnterCafe();
    AddPiece(RoundTable, Moved);
    ASSERT_TRUE(Place(Moved, CafeFloor, 3, 2));

    gsproto::GetHouseInfoRsp answer;
    answer.set_roleid(M::Data->RoleId());
    answer.set_houseInfo(std::make_shared<gsproto::HouseCache>());
    // The server reports both as stored, in room 0 and on parent 0. For the moved table this
    // contradicts the unsaved local place, which has to win; the other is new and has to be taken
    // over.
    for (const std::uint32_t guid : {Moved, Bought})
        answer.houseInfo()->add_furnitureList(FurnitureOf(RoundTable, guid, /*room=*/0, /*parent=*/0));
    M::Data->UpdatePlayerHouseInfo(answer);

    const auto table = M::Data->GetItem(Moved);
    EXPECT_EQ(std::tuple(table->Parent, table->X, table->Y), std::tuple(+CafeFloor, 3u, 2u));
    EXPECT_TRUE(table->IsChanged()) << "it has yet to be saved";
    EXPECT_TRUE(M::Data->GetItem(Bought));
}

TEST_F(CafeHouseTest, BrokenHousesAreShownAsFarAsTheyGo) {
    // Put into the own house before the visits, to be found there unharmed after them.
    AddPiece(RoundTable, 57);
    for (int round = 0; round < 30; ++round) {
        gsproto::OtherHouseInfoRsp answer;
        answer.set_roleid(Neighbour);
        answer.set_houseinfo(AnyHouse());
        answer.set_cafeinfo(std::make_shared<gsproto::CafePb>());
        const auto guest = std::make_shared<gsproto::CafePb::GuestPb>();
        guest->set_position(0xFFFFFFFF);
        guest->set_customeridx(58); // a piece's guid
        guest->set_customertype(1);
        // The same guest sits and queues at once, which a sound answer wouldn't contain.
        answer.cafeinfo()->add_seatlist(guest);
        answer.cafeinfo()->add_customerqueue(guest);
        M::Data->UpdateOtherHouseInfo(answer);
        EnterCafe();
        // A few frames let the scene work with the broken data, beyond merely reading it.
        Testing::StepFrames(5);
        LeaveCafe();
    }
    EXPECT_TRUE(M::Data->HouseOf(M::Data->RoleId())->dicItems.contains(57)) << "a visit leaves the own house alone";
    // Broken pieces may well log errors, so these are taken and dropped.
    std::ignore = Testing::TakeErrors();
}

TEST_F(CafeHouseTest, ALateVisitInterruptsNothing) {
    constexpr int RoomMap = 7;
    EnterCafe();
    gsproto::OtherHouseInfoRsp answer;
    answer.set_roleid(Neighbour);
    answer.set_houseinfo(std::make_shared<gsproto::HouseCache>());

    M::Editor->StartEditorMode();
    NCafeNetController::OnOtherHouseInfoRsp(/*code=*/0, answer);
    // A negative id means that no map is being loaded, so the answer didn't start the visit.
    EXPECT_LT(Map::loadingId(), 0) << "she decorates";
    // Ended first, so that the second half tests a running load alone and not the editor again.
    M::Editor->EndEditorMode();

    ASSERT_TRUE(Map::Load(RoomMap));
    NCafeNetController::OnOtherHouseInfoRsp(/*code=*/0, answer);
    EXPECT_EQ(Map::loadingId(), RoomMap);
    EXPECT_TRUE(M::Data->IsInSelfCafe());
}

TEST_F(CafeHouseTest, SeatsNeedATableOfTheCafe) {
    const auto& data = M::Data;
    // A seat's id is the table's guid times ten plus the seat's number: 570 is seat 0 of piece 57,
    // and 571 is seat 1.
    data->UpdateSeatGuest(570, 1, 1, 1, 1000, 5);
    EXPECT_EQ(data->GetSeatCount(), 0) << "there is no piece 57";

    AddPiece(RoundTable, 57)->Room = 1;
    data->UpdateSeatGuest(570, 1, 1, 1, 1000, 5);
    // All zeros describe a free seat. It counts as a seat, hence two in all and one empty.
    data->UpdateSeatGuest(571, 0, 0, 0, 0, 0);
    EXPECT_EQ(data->GetSeatCount(), 2);
    EXPECT_EQ(data->GetEmptySeatCount(), 1);
    EXPECT_EQ(data->GetGuestSeat(570)->guest->coffeeTime, 5u);
    // Only the second argument differs from the guest's first update. The 5 is passed again, yet
    // must not be kept.
    data->UpdateSeatGuest(570, 2, 1, 1, 1000, 5);
    EXPECT_EQ(data->GetGuestSeat(570)->guest->coffeeTime, 0u) << "from now on, the coffee's own time counts";
}

TEST_F(CafeHouseTest, ASaveConfirmsOnlyWhatItCarried) {
    const auto item = AddPiece(Plant, 57);
    item->X = 3;
    gsproto::UpdateHouseReq save;
    const auto record = FurnitureOf(Plant, 57, 0, 0);
    record->set_pose(std::make_shared<gsproto::objPose>());
    record->pose()->set_posX(3);
    save.add_furnitures(record);

    item->X = 4; // moved while the save travels
    // The 3 from the record becomes the saved state, not the 4 at which the piece stands now. So
    // it still counts as changed at 4, and no longer once it is back at 3.
    M::Data->ConfirmSave(save);
    EXPECT_TRUE(item->IsChanged());
    item->X = 3;
    EXPECT_FALSE(item->IsChanged());
}
} // namespace
