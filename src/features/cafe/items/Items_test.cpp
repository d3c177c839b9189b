/*
 * Tests how a piece of the cafe turns, moves, compares itself with the server's record, and hangs
 * in the tree of what carries what. Each test starts in a cafe that has just been entered, adds
 * pieces under guids of its own choice, and puts them on the floor or on each other.
 */
#include "engine/scene/Scene.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/items/NCafeTree.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "protocol/gsproto/House.h"
#include "testing/CafeTest.h"

namespace {
using namespace Game;
using Engine::Vec3;

struct CafeItemTest : Testing::CafeTest {
    void SetUp() override {
        CafeTest::SetUp();
        EnterCafe();
    }

    // Puts the whole placement into one string, so that a failed check shows all of it. RegionSize
    // is one less than the number of cells, hence the added ones.
    static std::string PlaceOf(const NCafeItem& item) {
        return Engine::Text::Format("({0}, {1}) {2} by {3} at {4}", item.X, item.Y, item.RegionSize.x + 1,
                                    item.RegionSize.y + 1, item.Rotate);
    }
};

TEST_F(CafeItemTest, APieceTurnsInPlace) {
    const auto item = AddPiece(Plant, 57);
    // The template is copied before its size changes, as other pieces may hold the same one.
    item->Template = std::make_shared<NCafeItemTemplate>(*item->Template);
    item->Template->Size = {2, 1};
    ASSERT_TRUE(Place(57, CafeFloor, 3, 2));
    EXPECT_EQ(PlaceOf(*item), "(3, 2) 2 by 1 at 0");

    // The first cell swings between x = 3 and x = 4 but doesn't creep, since OnRotate rounds up
    // and down in turn.
    const char* const quarters[] = {"(4, 2) 1 by 2 at 90", "(3, 2) 2 by 1 at 180", "(4, 2) 1 by 2 at 270",
                                    "(3, 2) 2 by 1 at 0"};
    for (const char* expected : quarters) {
        item->OnRotate(90);
        EXPECT_EQ(PlaceOf(*item), expected);
    }
    item->OnRotate(-90);
    EXPECT_EQ(item->Rotate, 270u);
    // 270 + 450 = 720, which is two full turns and so 0.
    item->OnRotate(450);
    EXPECT_EQ(item->Rotate, 0u);
}

TEST_F(CafeItemTest, APieceStaysNearItsSurface) {
    const auto item = AddPiece(RoundTable, 57); // 6 by 5 cells, on a floor of 45 by 24
    // With 6 cells on 45 the last fitting start is 39, so 100 is cut to 40, and -3 becomes 0.
    ASSERT_TRUE(Place(57, CafeFloor, 100, -3));
    EXPECT_EQ(PlaceOf(*item), "(40, 0) 6 by 5 at 0") << "one cell beyond the edge, where it shows red";

    // The sums are -0.6 and 0.4 after this call, and -1.2 and 0.8 after the next. Only x has then
    // passed a full cell, and the last call brings y to 1.
    EXPECT_FALSE(item->AddDeltaMove(-0.6f, 0.4f));
    EXPECT_TRUE(item->AddDeltaMove(-0.6f, 0.4f));
    EXPECT_EQ(item->X, 39u);
    EXPECT_EQ(item->Y, 0u);
    EXPECT_TRUE(item->AddDeltaMove(0, 0.2f)) << "the rest of a cell along one axis is kept while the other steps";
}

TEST_F(CafeItemTest, OnlyWhatTheServerLacksCountsAsChanged) {
    gsproto::furniture record;
    record.set_templateId(Plant);
    record.set_objId(57);
    record.set_parentId(CafeFloor);
    const auto pose = std::make_shared<gsproto::objPose>();
    pose->set_posX(3);
    record.set_pose(pose);

    NCafeItem item(record);
    EXPECT_FALSE(item.IsChanged());
    item.State = 1;
    EXPECT_TRUE(item.IsChanged());
    EXPECT_TRUE(item.IsChanged()) << "asking doesn't save it";

    // The save carries x = 3 and status 1. Confirming it while the piece stands at x = 4 must
    // leave a difference, which goes once x is 3 again.
    gsproto::furniture saved = record;
    saved.set_status(1);
    item.X = 4; // moved while the save was under way
    item.Confirm(saved);
    EXPECT_TRUE(item.IsChanged());
    item.X = 3;
    EXPECT_FALSE(item.IsChanged());
}

TEST_F(CafeItemTest, TheTreeFollowsWhatCarriesWhat) {
    AddPiece(RoundTable, 101);
    AddPiece(Vase, 102);
    ASSERT_TRUE(Place(101, CafeFloor, 3, 3));
    ASSERT_TRUE(Place(102, 101, 1, 1));
    const auto vase = NCafeManager::Data->GetItem(102)->Node.lock();
    EXPECT_EQ(vase->Depth, 4);
    EXPECT_EQ(vase->GetRootData()->Guid, CafeFloor);
    EXPECT_FALSE(NCafeManager::Scene->OnUpdateObjPosition(101, 102, {})) << "the table can't stand on its own vase";

    // A house from the server may hold a ring. It is left out, and the rest stands.
    AddPiece(Plant, 201)->Parent = 202;
    // The two name each other as parents. Writing Parent directly goes round the check that has
    // just refused such a move.
    AddPiece(Plant, 202)->Parent = 201;
    NCafeManager::Scene->SceneTree->InitNodes();
    EXPECT_TRUE(NCafeManager::Data->GetItem(201)->Node.expired());
    EXPECT_EQ(NCafeManager::Data->GetItem(102)->Node.lock()->Depth, 4);
}

TEST_F(CafeItemTest, ARemovedPieceTakesAlongWhatStandsOnIt) {
    AddPiece(RoundTable, 101);
    const auto vase = AddPiece(Vase, 102);
    ASSERT_TRUE(Place(101, CafeFloor, 3, 3));
    ASSERT_TRUE(Place(102, 101, 1, 1));
    NCafeManager::Scene->OnRemoveObject(101);
    EXPECT_EQ(vase->Parent, 0u);
    EXPECT_EQ(vase->Room, 0u);
    EXPECT_FALSE(vase->Pool);
    // UsePoolItem names scene objects after the guid, so this would be the table's.
    EXPECT_FALSE(Engine::Scene::Find("object_101"));
}
} // namespace
