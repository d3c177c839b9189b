#include "engine/scene/Scene.h"
#include "game/assets/AssetCache.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/online/bigmap/BigWorldPoints.h"
#include "game/online/bigmap/PlayerStatusRegion.h"
#include "game/online/link/MemStream.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/royale/ChickenDropItem.h"
#include "testing/Near.h"
#include "testing/fight/BattleTest.h"
#include <set>

using namespace Engine;
using namespace Game;
using namespace Online;
using testing::ElementsAre, testing::IsEmpty, testing::SizeIs;

namespace {
constexpr int Rifle = 2; // rows of the sample's loot pool
constexpr int Bullets = 30;
constexpr int Halo = 41;

// The test's map has six cells in a row along z, from the origin on. Object N stands in cell N at x = N, and object 9
// reaches into cells 0 and 1.
class BigMapTest : public Testing::BattleTest {
  protected:
    void SetUp() override {
        std::vector<std::string> objects;
        std::vector<std::string> cells;
        for (const int id : {0, 1, 2, 3, 4, 5, 9})
            objects.push_back(Text::Format(R"("{0}": {{"path": "Scenery/FlowerBed.prefab", "position": {{"x": {0}}},
                                                      "rotation": {{"w": 1}}}})",
                                           id));
        for (int id = 0; id < 6; ++id)
            cells.push_back(Text::Format(R"("{0}": {{"originZ": {1}, "prefabsInfo": [{0}{2}]}})", id, 20 * id,
                                         id < 2 ? ", 9" : ""));

        AddFile("Setting/Pvp/BigScenes/TestBattle.json", R"({"prefabTable": {)" + Text::Join(objects, ",") +
                                                             R"(}, "meshInfo": {)" + Text::Join(cells, ",") + "}}");
        StartBattle({.girls = 1});
        MoveGirl(0, {5, 0, 5});
        World().init();
    }

    static RegionManager& World() { return *Fight::Ins->regionManager; }

    static PlayerStatusRegion& Record() { return Fight::GetLocalPlayer()->playerStatus->playerStatusRegion(); }

    static std::multiset<int> StreamedObjects() {
        std::multiset<int> ids;
        for (const auto& object : Scene::AllObjects())
            if (AssetCache::GetPath(object).ends_with("FlowerBed.prefab")) ids.insert(Round(object->Position().x));
        return ids;
    }

    static std::vector<int> IdsInView() {
        World().Update();
        std::vector<int> ids;
        for (const auto& [id, region] : Record().regions) ids.push_back(id);
        return ids;
    }

    static void Receive(std::string_view hex) {
        const Bytes body = Text::FromHex(Text::Replace(hex, " ", ""));
        MemReader reader(body);
        Record().Read(reader);
    }
};

TEST(BigWorldLoader, CellsRoundDownAndWrapAround) {
    const BigWorldLoader::OriginPrefabs zero{.originX = -10, .originZ = -10};
    const std::pair<Vec3, std::uint32_t> cases[] = {{{-10, 0, -10}, 0},
                                                    {{9.9f, 0, 10}, 1},
                                                    {{35, 0, 0}, 2 * 65'536},
                                                    {{0, 0, -11}, 0xFFFF'FFFF},
                                                    {{-11, 0, 0}, 0xFFFF'0000}};
    for (const auto& [position, cell] : cases) EXPECT_EQ(BigWorldLoader::CellAt(position, zero), cell);

    EXPECT_EQ(BigWorldLoader::getMoveMeshId(1, BigWorldLoader::MinusX, 2), 0xFFFE'0001);
    EXPECT_EQ(BigWorldLoader::GetSavePath("Park_Client"), BigWorldLoader::GetSavePath("Park_Server"));
}

TEST_F(BigMapTest, LoadsTheNeighboursAndReleasesWhatIsThreeCellsAway) {
    const auto squad = Scene::New("Squad");
    const auto loader = squad->Add<BigWorldLoader>();
    const auto walkTo = [&](float z) {
        squad->SetPosition({0, 0, z});
        Testing::StepFrames();
        return StreamedObjects();
    };

    EXPECT_THAT(StreamedObjects(), ElementsAre(0, 1, 9)) << "the shared object is made once";
    EXPECT_THAT(walkTo(45), ElementsAre(0, 1, 2, 3, 9)) << "two cells away is still near";
    EXPECT_THAT(walkTo(60), ElementsAre(1, 2, 3, 4, 9)) << "cell 1 still holds the shared one";
    EXPECT_THAT(walkTo(-70), IsEmpty()) << "beyond the map";
    EXPECT_THAT(walkTo(-1), ElementsAre(0, 9));

    loader->MoveTo({0, 0, 110});
    EXPECT_THAT(StreamedObjects(), ElementsAre(4, 5));
}

TEST_F(BigMapTest, APlayerSeesTheObjectsOfTheCellsAroundHer) {
    const auto near = World().AddObject({1, 0, 30}, Bullets, {});
    const int far = World().AddObject_NonAlloc({1, 0, 50}, Bullets, {});
    EXPECT_EQ(World().AddObject_NonAlloc({1, 0, -1}, Bullets, {}), 0) << "south of the map";
    EXPECT_THAT(IdsInView(), ElementsAre(near->id));

    MoveGirl(0, {5, 0, 25});
    EXPECT_THAT(IdsInView(), ElementsAre(near->id, far));

    const auto shown = near->obj;
    World().RemoveObject(near->id);
    World().RemoveObject(near->id);
    EXPECT_THAT(IdsInView(), ElementsAre(far));
    EXPECT_FALSE(shown->IsActive());
}

TEST_F(BigMapTest, IdsStayWithinSixteenBitsAndSkipThoseInUse) {
    const auto add = [] { return World().AddObject_NonAlloc({}, Bullets, {}); };
    EXPECT_EQ(add(), 1);
    for (int id = 2; id <= RegionManager::MaxId; ++id) World().RemoveObject(add());
    EXPECT_EQ(add(), 2);
}

TEST_F(BigMapTest, WritesTheSnapshot) {
    World().AddObject_NonAlloc({1, 0, 2}, Rifle, {});
    World().AddObject_NonAlloc({}, Vec3{2, 2, 2}, Rotation::Identity, Bullets, {0x1'0007, 8});
    World().Update();

    MemWrite body;
    Record().Write(body);
    EXPECT_EQ(Text::Hex(body.GetBuffer()),
              Text::Replace("0200"
                            "0100 0200 0000803F 00000000 00000040 00 00 0100 0000"
                            "0200 1E00 00000000 00000000 00000000 01 00000040 00000040 00000040"
                            "01 00000000 00000000 00000000 0000803F 0200 0700 0800",
                            " ", ""));
}

TEST_F(BigMapTest, AClientShowsEachSnapshotWithPooledObjects) {
    const std::string place = " 0000803F 00000000 00000040 00 00 0100 0200";

    Receive("0100 0700 0200" + place);
    const auto rifle = Find("7");
    EXPECT_THAT(rifle->Position(), Testing::IsNear({1, 0, 2}));
    EXPECT_TRUE(rifle->Get<ChickenDropItem>()) << "weapons turn and shine";

    Receive("0200 0700 0200" + place + "0800");
    EXPECT_THAT(Testing::TakeErrors(), SizeIs(1));
    EXPECT_TRUE(rifle->IsActive()) << "a body that is cut off changes nothing";

    Receive("0100 0700 1E00" + place);
    EXPECT_FALSE(rifle->IsActive()) << "the id now names another object";

    Receive("0100 0900 0200" + place);
    EXPECT_EQ(Find("9"), rifle);
    EXPECT_TRUE(rifle->Get<ChickenDropItem>());

    Receive("0200 0A00 6300" + place + "0B00" + Text::Format("{0:X2}00", Halo) + place);
    EXPECT_THAT(Testing::TakeErrors(), ElementsAre(testing::HasSubstr("99"), testing::HasSubstr("handle")));
    EXPECT_FALSE(rifle->IsActive());
}

TEST_F(BigMapTest, PointsAreHandedOutInPasses) {
    using enum BigWorldPoints::PointType;
    AddFile("Resources/Prefabs/Points.prefab", R"({
      "components": [{"type": "Game.BigWorldPoints", "BirthPoints": "Three", "WaitPoints": "Empty",
                      "MapFourPoints": "Three", "PathFindPoints": "Three"}],
      "children": [{"name": "Three", "children": [{"children": [{}]}, {}, {"active": false}]}, {"name": "Empty"}]})");
    Scene::Copy(Assets::Load<SceneObject>("Points.prefab", Assets::Way::Temp10));

    for (int pass = 0; pass < 2; ++pass) {
        std::set<int> drawn;
        for (int i = 0; i < 3; ++i) drawn.insert(BigWorldPoints::GetPoint_NoRe(birthPoint)->InstanceId());
        EXPECT_THAT(drawn, SizeIs(3));
    }

    EXPECT_EQ(Eval<int>("#Game.BigWorldPoints.GetAllPathPoints()"), 3);
    EXPECT_FALSE(BigWorldPoints::GetOneRandomWaitPoint(/*isFromFirst=*/false));
    EXPECT_FALSE(BigWorldPoints::GetPoint(FixedSkill));

    std::array<Vec3, 4> corners{Vec3::One};
    BigWorldPoints::GetFourMapPoint(corners);
    EXPECT_EQ(corners[0], Vec3::One) << "three points span no map";
}
} // namespace
