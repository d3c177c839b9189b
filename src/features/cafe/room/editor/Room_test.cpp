/*
 * Plays the room editor, the storing of a house and the walks of the girls through the real
 * managers, with server answers made by hand. SetUp shows the player's empty room before each
 * test; Show can be called again to replace it with another house. Tests then create pieces with
 * Own or Put, act through RoomDiyManager and compare the records, the scene objects and the paths.
 * The managers are reached through static access, so what a test does to them is seen by its later
 * steps.
 */
#include "core/events/GameEvent.h"
#include "engine/scene/Scene.h"
#include "features/cafe/room/editor/DiyRoomController.h"
#include "features/cafe/room/editor/DiyRoomEditor.h"
#include "features/cafe/room/editor/RoomDiyCameraController.h"
#include "features/cafe/room/girls/RoomDiyGirlController.h"
#include "features/cafe/room/girls/RoomDiyPathController.h"
#include "features/cafe/room/house/HouseManager.h"
#include "features/cafe/room/house/RoomDiyTask.h"
#include "features/cafe/room/house/RoomThemeData.h"
#include "features/cafe/room/pieces/RoomDiyPool.h"
#include "game/account/Player.h"
#include "protocol/gsproto/Girls.h"
#include "protocol/gsproto/House.h"
#include "testing/GameTest.h"
#include <random>

namespace {
using namespace Game;
using Id = std::uint32_t;

// These are ids of objects that belong to the room itself, so they can be passed as a surface. The
// next line holds kinds, which become objects with ids of their own in Own.
constexpr Id Floor = 2, FrontWall = 6;
constexpr Id Chair = 2001, Table = 2002, Vase = 2003, Carpet = 2004, Shelf = 2006, Tiles = 2007; // kinds
constexpr std::uint64_t Me = 77;
constexpr int OwnRoom = 3;

// The player's own room, empty at first. Its floor has 16 by 14 cells, of which (0, 0) and (1, 0) are blocked.
class RoomTest : public Testing::GameTest {
  protected:
    void SetUp() override {
        StartAllSystems();
        RunLua("CafeServer.Ask = function() end"); // there is no server
        Player::me = std::make_shared<Player>();
        Player::me->id = Me;
        Show(std::make_shared<gsproto::HouseCache>());
    }

    static RoomDiyManager& Rooms() { return RoomDiyManager::Instance(); }

    // Adds the room to the given house, so the caller's object is changed too. The answer is
    // handed to HouseManager before the room is initialised, in the order in which a real visit
    // would need the data.
    static void Show(const std::shared_ptr<gsproto::HouseCache>& house, std::uint64_t role = Me) {
        Engine::Scene::LoadNow("Room");
        Engine::Scene::DestroyNow(Engine::Scene::Find("Map")); // which would open the sample's screen
        const auto room = std::make_shared<gsproto::roomData>();
        room->set_roomId(OwnRoom);
        house->add_roomList(room);
        gsproto::GetHouseInfoRsp answer;
        answer.set_roleid(role);
        answer.set_houseInfo(house);
        HouseManager::OnGetHouseInfoRsp(0, answer);
        bool isShown = false;
        Rooms().Init(role, /*force=*/true, /*initScene=*/true,
                     [&] { Rooms().ChangeRoom(OwnRoom, [&] { isShown = true; }); });
        // No frame is stepped in between, so this also demands that both callbacks have run by the
        // time Init returns.
        ASSERT_TRUE(isShown);
        Rooms().SetRoomStatus(RoomDiyStatus::EditorMode);
    }

    // The piece belongs to the player but stands in no room yet. Ids count up from 20001, which
    // keeps them clear of the room's own small ids.
    DiyObjData::Ptr Own(Id kind) {
        gsproto::furniture record;
        record.set_templateId(kind);
        record.set_objId(++lastId);
        Rooms().diyTask->UpdateObjInfo(record);
        return Rooms().GetObjInfo(lastId);
    }

    // Returns null if the room refuses it.
    DiyObjData::Ptr Put(Id kind, Id surface, int x, int y) {
        const auto piece = Own(kind);
        bool isThere = false;
        // The flag is read straight after the call, so Put suits pieces that are added at once.
        // Views that load a scene need AddDiyObj and some frames instead.
        Rooms().AddDiyObj(piece->ObjId, surface, x, y, [&](bool isAdded) { isThere = isAdded; });
        if (!isThere) return nullptr;
        // Sets the start cell itself. OnMoveObj would take (x, y) as the cell touched, and the
        // piece would begin elsewhere.
        Rooms().roomController->OnUpdateObjPosition(piece->ObjId, surface, {x, y});
        return piece;
    }

    static bool IsValid(const DiyObjData::Ptr& piece) { return Rooms().roomEditor->CheckPosValided(piece->ObjId); }

    static std::pair<Id, Id> StartOf(const DiyObjData::Ptr& piece) { return {piece->StartX, piece->StartY}; }

    Id lastId = 20000;
};

// The shelf covers columns 3 to 6 of row 3. Turned about its middle it covers column 4, rows 1 to
// 4, so its start moves to (4, 1).
TEST_F(RoomTest, PiecesTurnInPlace) {
    const auto shelf = Put(Shelf, Floor, 3, 3); // 4 by 1
    ASSERT_TRUE(shelf);
    Rooms().OnDiyObjSelected(shelf->ObjId);
    // With 0 for the id, the selected piece is turned, which is why it has to be selected first.
    Rooms().RotateDiyObj(0, 90);
    EXPECT_EQ(StartOf(shelf), std::pair(4u, 1u));
    // RegionSize is the number of cells less one on each axis, so 1 by 4 cells give (0, 3).
    EXPECT_EQ(shelf->RegionSize(), SVector2(0, 3));
    // Twelve more quarter turns are three full circles. The angle has to wrap, so that it reads 90
    // again and not 1170.
    for (int i = 0; i < 12; ++i) Rooms().RotateDiyObj(0, 90);
    EXPECT_EQ(shelf->Rotate, 90u);
    EXPECT_EQ(shelf->RegionSize(), SVector2(0, 3));
}

// As after a reconnection, while she furnishes it.
TEST_F(RoomTest, WhatIsBeingMovedStaysWhenTheHouseComesAgain) {
    const auto chair = Put(Chair, Floor, 5, 6);
    gsproto::GetHouseInfoRsp answer;
    answer.set_roleid(Me);
    answer.set_houseInfo(std::make_shared<gsproto::HouseCache>());
    // The first record is the chair that stands in the room, sent without room, surface or pose,
    // as if it were still in store. The second has an id that the client hasn't met, to show that
    // new pieces are still taken from the same answer.
    for (const Id guid : {chair->ObjId, chair->ObjId + 1}) {
        const auto record = std::make_shared<gsproto::furniture>();
        record->set_templateId(Chair);
        record->set_objId(guid);
        answer.houseInfo()->add_furnitureList(record);
    }
    HouseManager::OnGetHouseInfoRsp(0, answer);
    EXPECT_EQ(StartOf(chair), std::pair(5u, 6u));
    EXPECT_EQ(chair->RoomId, static_cast<Id>(OwnRoom));
    EXPECT_TRUE(chair->IsChanged()) << "it has yet to be saved";
    EXPECT_TRUE(Rooms().GetObjInfo(chair->ObjId + 1));
}

TEST_F(RoomTest, ATouchedCellIsThePiecesMiddle) {
    const auto table = Put(Table, Floor, 5, 5); // 4 by 3
    const auto touch = [&](int x, int y) {
        Rooms().OnMoveObj(table->ObjId, Floor, x, y);
        return StartOf(table);
    };
    // The table's region is (3, 2), and half of it, rounded down, is (1, 1): a touch at (8, 8)
    // starts the table at (7, 7).
    EXPECT_EQ(touch(8, 8), std::pair(7u, 7u));
    // Column 0 less 1 would be outside, so it is held at 0, while row 5 less 1 gives 4.
    EXPECT_EQ(touch(0, 5), std::pair(0u, 4u));
    // The last start that fits is 16 - 4 = 12 across and 14 - 3 = 11 down.
    EXPECT_EQ(touch(15, 13), std::pair(12u, 11u)); // as near as it fits
    EXPECT_TRUE(IsValid(table));
}

TEST_F(RoomTest, TellsWherePiecesMayStand) {
    // It covers columns 4 to 8 and rows 4 to 7, so the second carpet, which starts at (8, 7),
    // meets it in that one cell.
    const auto carpet = Put(Carpet, Floor, 4, 4); // 5 by 4
    const auto other = Put(Carpet, Floor, 8, 7);  // shares a cell
    const auto chair = Put(Chair, Floor, 5, 5);
    EXPECT_FALSE(IsValid(carpet));
    EXPECT_FALSE(IsValid(other));
    EXPECT_TRUE(IsValid(chair)); // on the carpet
    // The count is of misplaced pieces, here both carpets; an overlap is charged to each side and
    // not just to the later one.
    EXPECT_EQ(Rooms().roomEditor->CheckRoomObjPosValid(false), 2u);
    Rooms().RemoveDiyObj(other->ObjId);
    EXPECT_TRUE(IsValid(carpet));
    // Put does return the chair here. A bad cell doesn't make the room refuse a piece, it makes
    // the position invalid.
    EXPECT_FALSE(IsValid(Put(Chair, Floor, 1, 0))); // a blocked cell
}

// Two ways of keeping a limit are checked: a third chair is refused with an error, while new tiles
// push out the ones that lie there.
TEST_F(RoomTest, KeepsToTheNumberOfEachType) {
    ASSERT_TRUE(Put(Chair, Floor, 3, 3));
    ASSERT_TRUE(Put(Chair, Floor, 6, 3));
    Testing::ExpectError("场景中物件数量达到上限"); // there are enough
    EXPECT_FALSE(Put(Chair, Floor, 9, 3));
    const auto old = Put(Tiles, Floor, 0, 0);
    // The room's own boards are hidden while tiles lie on the floor and have to come back once the
    // last tiles are gone.
    const auto boards = Rooms().GetObjInfo(17);
    EXPECT_FALSE(boards->Pool->obj->IsSwitchedOn());
    const auto next = Put(Tiles, Floor, 0, 0); // takes the old ones' place
    ASSERT_TRUE(next);
    // A room id of 0 means that the piece is in store.
    EXPECT_EQ(old->RoomId, 0u);
    Rooms().RemoveDiyObj(next->ObjId);
    EXPECT_TRUE(boards->Pool->obj->IsSwitchedOn());
}

// The vase is placed with the table's object id as its surface, which makes it a child of the
// table. Taking the table away must therefore take the vase and end its selection.
TEST_F(RoomTest, WhatStandsOnAPieceGoesWithIt) {
    const auto table = Put(Table, Floor, 5, 5);
    const auto vase = Put(Vase, table->ObjId, 1, 1);
    ASSERT_TRUE(vase);
    // Kept in order to compare it after the removal: the next table should get this same scene
    // object from the pool and not a fresh copy.
    const auto model = table->Pool->obj;
    EXPECT_FALSE(Rooms().roomController->OnUpdateObjPosition(table->ObjId, vase->ObjId, {})); // no ring
    Rooms().OnDiyObjSelected(vase->ObjId);
    Rooms().RemoveDiyObj(table->ObjId);
    EXPECT_EQ(vase->RoomId, 0u);
    EXPECT_EQ(Rooms().GetSelectedObjId(), 0u);
    EXPECT_EQ(Put(Table, Floor, 2, 2)->Pool->obj, model); // used again
}

// Just one outside view can be there at a time, so the forest has to unload the sea, and leaving
// the room has to unload the forest.
TEST_F(RoomTest, AnotherSceneIsTheViewOutside) {
    constexpr Id Outside = 3, Sea = 2008, Forest = 2009;
    const auto isLoaded = [](const char* scene) { return Engine::Scene::Loaded(scene) != nullptr; };
    // Replaces the scripts' DiyCommon by a table whose one function passes the scene's name
    // straight to the manager.
    RunLua("DiyCommon = {NotifySubSceneLoadSuccess = function(name) "
           "Game.RoomDiyManager.Instance:NotifySubSceneLoadSuccess(name) end}");
    const auto sea = Own(Sea), forest = Own(Forest);
    Rooms().AddDiyObj(sea->ObjId, Outside, 0, 0, [](bool) {});
    // The scene takes some frames to load, and the piece has no Pool until then, so the test steps
    // frames until it appears.
    ASSERT_TRUE(Testing::StepUntil([&] { return sea->Pool != nullptr; }));
    EXPECT_TRUE(isLoaded("RoomSea"));
    EXPECT_FALSE(Rooms().GetObjInfo(16)->Pool->obj->IsSwitchedOn()); // the built-in view

    Rooms().AddDiyObj(forest->ObjId, Outside, 0, 0, [](bool) {});
    ASSERT_TRUE(Testing::StepUntil([&] { return forest->Pool != nullptr; }));
    EXPECT_FALSE(isLoaded("RoomSea"));
    Rooms().ChangeRoom(-1, [] {});
    EXPECT_FALSE(isLoaded("RoomForest"));
}

TEST_F(RoomTest, UndoesAnEdit) {
    const auto table = Put(Table, Floor, 5, 5);
    const auto vase = Put(Vase, table->ObjId, 1, 1);
    const auto& editor = *Rooms().roomEditor;
    // The state at this moment is what a reset goes back to. Both pieces are put before it, so
    // they count as part of the room and not as edits.
    Rooms().roomEditor->OnBeginEditorMode();
    EXPECT_FALSE(editor.IsRoomDirty());
    Rooms().OnMoveObj(table->ObjId, Floor, 10, 10);
    EXPECT_TRUE(editor.IsRoomDirty());
    // The vase goes with the table, so the reset has to restore both and hang the vase on the
    // table's model again.
    Rooms().RemoveDiyObj(table->ObjId);
    const auto added = Put(Chair, Floor, 3, 3);

    bool isDone = false;
    Rooms().roomEditor->OnResetRoomObjs([&] { isDone = true; });
    EXPECT_TRUE(isDone);
    EXPECT_FALSE(editor.IsRoomDirty());
    EXPECT_EQ(StartOf(table), std::pair(5u, 5u));
    EXPECT_EQ(vase->Pool->obj->Parent(), table->Pool->obj);
    EXPECT_EQ(added->RoomId, 0u);
}

TEST_F(RoomTest, SavesWhatHasChangedUntilItIsStored) {
    const auto chair = Put(Chair, Floor, 3, 3);
    const auto& task = *Rooms().diyTask;
    EXPECT_EQ(Rooms().diyTask->SaveTask(), std::vector{chair->ObjId});
    // Asking for the changes doesn't clear them. If it did, a save that got lost would leave the
    // chair unsaved.
    EXPECT_EQ(Rooms().diyTask->SaveTask(), std::vector{chair->ObjId}); // nobody has stored it yet

    gsproto::UpdateHouseReq save;
    // Copies the chair's record and fills in its present room, surface and pose, so what is
    // confirmed matches where the chair stands.
    const auto record = std::make_shared<gsproto::furniture>(*chair->dbData);
    record->set_roomId(OwnRoom);
    record->set_parentId(Floor);
    record->set_pose(RoomThemeData::PoseOf(*chair));
    save.add_furnitures(record);
    Rooms().diyTask->Confirm(save);
    EXPECT_TRUE(Rooms().diyTask->SaveTask().empty());
    EXPECT_TRUE(task.IsMe());
}

TEST_F(RoomTest, GirlsWalkRoundFurniture) {
    // Nodes are the corners of cells: four cells from column 3 on touch the nodes 3 to 7, and one
    // row of cells touches two rows of nodes.
    Put(Shelf, Floor, 3, 4); // blocks the nodes 3 to 7 of rows 4 and 5
    const auto& path = *Rooms().pathController;
    EXPECT_TRUE(path.GetPath({2, 3}, {5, 5}).empty());
    // Straight through the shelf it would be three steps, so more than three points show a detour.
    EXPECT_GT(path.GetPath({5, 3}, {5, 6}).size(), 3u);
    // A path from a node to itself is empty, just like one that doesn't exist. Callers have to
    // compare the cells before they take an empty path for a blocked one.
    EXPECT_TRUE(path.GetPath({5, 3}, {5, 3}).empty());

    constexpr SVector2 Left{3, 9}, Middle{7, 9}, Right{11, 9};
    const auto nearest = [&](const RoomDiyPathController::Points& way) {
        float least = 100;
        for (const Engine::Vec3 point : way)
            least = std::min(least, Engine::Distance(point, path.GetWorldPosByGridPos(Middle)));
        return least;
    };
    // The width of a cell in world units, so that the limits below hold whatever the size of the
    // grid.
    const float cell = Engine::Distance(path.GetWorldPosByGridPos({7, 9}), path.GetWorldPosByGridPos({8, 9}));
    EXPECT_LT(nearest(path.GetPath(Left, Right)), cell);
    // The straight way along row 9 leads through the middle cell. With that cell taken, the path
    // has to keep nearly two cells away from it.
    EXPECT_GT(nearest(path.GetPathRound({Middle}, Left, Right)), 1.9f * cell) << "another girl stands there";
}

// Runs two minutes of simulated time and records the smallest distance between two girls in any
// frame.
TEST_F(RoomTest, GirlsWalkRoundEachOther) {
    constexpr int Girls[] = {1, 2, 3, 6};
    for (const int id : Girls) {
        gsproto::GirlDataNtf news;
        news.set_girl(std::make_shared<gsproto::GirlInfo>());
        news.girl()->set_girlid(id);
        news.girl()->set_modelid(1);
        // The player has to own the girl before Init, since the controller loads no girl whom the
        // player doesn't have.
        Player::OnGirlUpdate(0, news);
        Rooms().girlController->Init(id);
    }
    Rooms().UpdateRoomData();
    Rooms().SetRoomStatus(RoomDiyStatus::NormalMode);

    const auto place = [](int id) { return Rooms().girlController->GetDiyGirl(id)->Object()->Position(); };
    float nearest = 100;
    for (float seconds = 0; seconds < 120; seconds += Testing::FrameSeconds) {
        Testing::StepFrames();
        for (const int id : Girls)
            for (const int other : Girls)
                if (id < other) nearest = std::min(nearest, Engine::Distance(place(id), place(other)));
    }
    // The limit is below the 0.5 at which the girls begin to give way. They are pushed apart pair
    // by pair, so a step away from one girl can bring her nearer to another.
    EXPECT_GT(nearest, 0.35f);
}

TEST_F(RoomTest, HidesTheWallsInFrontOfTheCamera) {
    const auto hidden = [](float angle) {
        const auto& camera = Rooms().cameraController;
        // RotateCamera takes a change of angle, so the present angle is subtracted to reach the
        // wanted one whatever the previous call left.
        camera->RotateCamera(angle - camera->GetCameraAngle(), 0);
        std::vector<Id> walls;
        // Walls are gathered in rising order of id, which lets the results be compared as plain
        // vectors.
        for (Id wall = 4; wall <= 7; ++wall)
            if (!Rooms().GetObjInfo(wall)->Pool->obj->IsSwitchedOn()) walls.push_back(wall);
        return walls;
    };
    EXPECT_EQ(hidden(20), std::vector<Id>{5});
    EXPECT_EQ(hidden(45), (std::vector<Id>{5, FrontWall}));
    EXPECT_EQ(hidden(180), std::vector<Id>());
    EXPECT_EQ(hidden(230), std::vector<Id>{7});
    EXPECT_EQ(hidden(320), (std::vector<Id>{5, 7}));
}

TEST_F(RoomTest, ATurnedPieceDirtiesTheTheme) {
    const auto chair = Put(Chair, Floor, 3, 3), table = Put(Table, Floor, 8, 8);
    gsproto::UpdateHouseRsp stored;
    // The poses are taken while both pieces stand at their first places. The removal and the move
    // that follow give the theme something to put right.
    const auto theme = std::make_shared<gsproto::decorationTheme>();
    theme->set_themeId(5);
    theme->add_poses(RoomThemeData::PoseOf(*chair));
    theme->add_poses(RoomThemeData::PoseOf(*table));
    stored.set_roleid(Me);
    stored.add_newThemes(theme);
    Rooms().RemoveDiyObj(chair->ObjId);
    Rooms().OnMoveObj(table->ObjId, Floor, 3, 12);

    HouseManager::OnUpdateHouseRsp(0, stored); // a new theme is applied
    EXPECT_EQ(Rooms().ThemeID(), 5);
    EXPECT_EQ(StartOf(chair), std::pair(3u, 3u));
    EXPECT_EQ(StartOf(table), std::pair(8u, 8u));
    EXPECT_FALSE(Rooms().IsThemeDirty());
    // The chair keeps its cell when it is turned, so this shows that the angle alone counts as a
    // change.
    Rooms().OnDiyObjSelected(chair->ObjId);
    Rooms().RotateDiyObj(0, 90);
    EXPECT_TRUE(Rooms().IsThemeDirty());

    // An unknown theme has to leave the room as it is and not clear it first.
    Rooms().ApplyTheme(99); // there is none
    EXPECT_EQ(chair->RoomId, static_cast<Id>(OwnRoom));
}

// Records, tree and scene agree, and nothing piles up.
TEST_F(RoomTest, LastsThroughManyEdits) {
    constexpr int Edits = 3000;
    std::vector<DiyObjData::Ptr> pieces;
    for (const Id kind : {Chair, Chair, Table, Table, Vase, Vase, Carpet, Shelf, Tiles, Tiles})
        pieces.push_back(Own(kind));
    // A fixed seed makes a failure come back at the same edit. The remainder is used because the
    // standard fixes the numbers of mt19937 but not those of its distributions.
    std::mt19937 random(7);
    const auto below = [&](std::size_t count) { return static_cast<int>(random() % count); };
    std::size_t objects = 0;
    for (int edit = 0; edit < Edits; ++edit) {
        const auto& piece = pieces[below(pieces.size())];
        const auto surfaces = Rooms().diyTask->GetAreaObjs(piece->ObjId);
        const auto surface = surfaces.empty() ? nullptr : surfaces[below(surfaces.size())];
        // A piece in store is added if it has a surface. Otherwise 0 to 7 move it, 8 to 13 select
        // and turn it, 14 to 18 remove it, and 19 leaves the room and enters it again. A case that
        // can't be carried out falls through to the next.
        const int action = below(20);
        if (piece->RoomId == 0 && surface)
            Rooms().AddDiyObj(piece->ObjId, surface->ObjId, below(16), below(14), [](bool) {});
        else if (action < 8 && surface)
            Rooms().OnMoveObj(piece->ObjId, surface->ObjId, below(16), below(14));
        else if (action < 14 && Rooms().OnDiyObjSelected(piece->ObjId))
            Rooms().RotateDiyObj(piece->ObjId, 90);
        else if (action < 19)
            Rooms().RemoveDiyObj(piece->ObjId);
        else
            Rooms().ChangeRoom(-1, [] { Rooms().ChangeRoom(OwnRoom, [] {}); });

        // After each edit a piece either has a room, a model and a node in the tree, or none of
        // the three, and its model hangs on the model of its parent.
        for (const auto& one : pieces) {
            const bool isHere = one->RoomId != 0;
            ASSERT_EQ(isHere, one->Pool != nullptr) << "edit " << edit;
            ASSERT_EQ(isHere, one->Node.lock() != nullptr) << "edit " << edit;
            if (isHere) ASSERT_EQ(one->Pool->obj->Parent(), Rooms().GetObjInfo(one->ParentId)->Pool->obj);
        }
        // By halfway the pools should hold as many models as they will need. Inactive objects are
        // counted too, so pieces moving in and out of store don't change the number and a leak
        // does.
        if (edit == Edits / 2) objects = Engine::Scene::AllObjects(Engine::Include::Inactive).size();
    }
    EXPECT_EQ(Engine::Scene::AllObjects(Engine::Include::Inactive).size(), objects);
}

// Whatever a house says, the room shows what can be shown.
TEST_F(RoomTest, SurvivesBrokenHouses) {
    const auto house = std::make_shared<gsproto::HouseCache>();
    const auto add = [&](Id kind, Id id, Id parent, std::shared_ptr<gsproto::objPose> pose = nullptr) {
        const auto record = std::make_shared<gsproto::furniture>();
        record->set_templateId(kind);
        record->set_objId(id);
        record->set_parentId(parent);
        record->set_roomId(OwnRoom);
        record->set_pose(pose);
        house->add_furnitureList(record);
    };
    const auto farAway = std::make_shared<gsproto::objPose>();
    // Fits an unsigned 32-bit number but not a signed one, so a careless conversion would turn it
    // negative.
    farAway->set_posX(4'000'000'000);
    farAway->set_rotate(100'000);
    add(Table, 30001, Floor);          // without a pose
    add(Table, 30002, Floor, farAway); // beyond the floor
    // Each of the two names the other as its surface, so neither can be reached from the floor,
    // and following the parents would go round forever.
    add(Table, 30003, 30004);          // a ring
    add(Table, 30004, 30003);
    add(Vase, 30005, 99'999); // on nothing
    add(4242, 30006, Floor);  // of an unknown kind
    add(Chair, Floor, Floor); // claims to be the floor
    add(Shelf, 30007, Floor); // has no model
    add(Vase, 30008, 30007);
    house->add_furnitureList(nullptr);
    // Breaks the shelf's model before the house is shown, so that the vase on it loses its support
    // as well.
    Rooms().GetObjCfg(Shelf)->Prefab = "Room/None.prefab";
    Testing::ExpectError("不存在的物件");
    Testing::ExpectError("failed to load asset: Room/None.prefab");
    // Leaves the room that SetUp has shown, so the broken house is built from an empty scene.
    Engine::Scene::LoadNow("Empty");
    Show(house);
    EXPECT_TRUE(Rooms().GetObjInfo(30001)->Pool);
    EXPECT_TRUE(Rooms().GetObjInfo(30002)->Pool);
    EXPECT_FALSE(Rooms().GetObjInfo(30003)->Pool);
    EXPECT_FALSE(Rooms().GetObjInfo(30006));
    EXPECT_FALSE(Rooms().GetObjInfo(30008)->Pool);
    EXPECT_EQ(Rooms().roomEditor->CheckRoomObjPosValid(false), 2u) << "the two tables, which can be moved";
    // The record that claimed the floor's id must not have replaced the floor.
    EXPECT_EQ(Rooms().GetObjInfo(Floor)->ObjIndex, static_cast<int>(Floor));

    constexpr std::uint64_t Neighbour = 88;
    Engine::Scene::LoadNow("Empty");
    Show(std::make_shared<gsproto::HouseCache>(), Neighbour);
    // A visitor can't save somebody else's room, and the visit must leave the records of the
    // player's own house untouched.
    EXPECT_FALSE(Rooms().RequestSaveRoomChange());
    EXPECT_EQ(HouseManager::GetHouseInfo(Me)->furnitureList().size(), house->furnitureList().size());
}
} // namespace
