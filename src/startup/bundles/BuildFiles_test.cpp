// The files that the build writes for new packages.
#include "core/TableText.h"
#include "devtools/build/ResAssets.h"
#include "engine/io/File.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include "startup/bundles/BuildBundlePack.h"
#include "startup/bundles/BuildBundleStage.h"
#include "testing/Log.h"
#include <gtest/gtest.h>

using namespace Game;
using namespace Game::Update;
using namespace Engine;

namespace {
// An empty name gives the folder with its final slash, which is the form that Pack needs, since it
// joins folder and name directly.
std::string InData(const std::string& name) { return Path::DataFolder() + "/" + name; }

TEST(BundleDepend, HasItsBytesAndRefusesLargeNumbers) {
    Testing::ExpectError("BundleDepend.bytes");
    const std::string file = InData("Build/BundleDepend.bytes");
    ASSERT_TRUE(BundleDepend::SaveDepend(file, {{7, {3, {1, 2}}}}));
    // In low-byte-first order: 01000000 is the count of entries, 07000000 the key 7, 0300 the
    // bundle 3, 0200 the count of its dependencies, then 0100 and 0200 are the dependencies 1 and
    // 2.
    EXPECT_EQ(Text::Hex(File::ReadBytes(file)), "01000000070000000300020001000200");
    // Bundle numbers take two signed bytes, which end at 32767, so 40000 has to be refused rather
    // than cut down.
    EXPECT_FALSE(BundleDepend::SaveDepend(file, {{7, {40000, {}}}}));
    BundleDepend read;
    BundleDepend::LoadDepend(file, read.bundledepend);
    EXPECT_EQ(read.bundledepend.at(7u).bundleDepends, (std::vector{1, 2})) << "the old file stays";
    // The whole file has 16 bytes, so 13 of them end in the middle of the first dependency.
    File::Write(file, BytesView(File::ReadBytes(file)).first(13));
    BundleDepend::LoadDepend(file, read.bundledepend);
    EXPECT_EQ(read.bundledepend.size(), 1u) << "a cut-off one is only logged";
    // This is the well-known check value of CRC-32 for these nine digits, so it pins down the
    // exact variant that the keys use.
    EXPECT_EQ(BundleDepend::KeyOf("123456789"), 0xCBF43926u);
    // GetBundleNameByPath and Lists rely on a negative number for paths that aren't in the table.
    EXPECT_EQ(read.getBundleIDFromPath("none"), -1);
}

TEST(BundleIds, RefuseNamesThatLeadOutside) {
    Testing::ExpectError("leads outside");
    const std::string file = InData("bundleIds.bytes");
    BundleIds ids;
    // The first list is good and the next two are refused, so the same two names must still be
    // there after each round. The last list starts with a valid name, which shows that one bad
    // name rejects the list as a whole.
    for (auto [names, count] : {std::pair(R"({"bundles": ["a.u", "scenes/b.u"]})", 2u),
                                {R"({"bundles": ["/etc/x"]})", 2u},
                                {R"({"bundles": ["a.u", "b/../../x.u"]})", 2u}}) {
        File::Write(file, std::string(names));
        ids.LoadBundles(file);
        EXPECT_EQ(ids.bundles.size(), count);
        EXPECT_EQ(ids.GetBundleIdxByName("scenes/b.u"), 1) << names;
    }
}

TEST(SceneIds, KeepNamesOfAnyLetters) {
    Testing::ExpectError("SceneToBundleID.bytes");
    const std::string file = InData("SceneToBundleID.bytes");
    Folder::Create(file); // an empty folder makes room
    // The scene without bundles is saved too, and counts among the three that are read back.
    ASSERT_TRUE(SceneIds::Save({{"arena", {0, 2}}, {"学校", {}}, {"club", {1}}}, file));
    SceneIds read;
    SceneIds::LoadBinaryFile(read.list, file);
    EXPECT_EQ(read.list.size(), 3u);
    EXPECT_EQ(read.GetBundlesByName("arena"), (std::vector{0, 2}));
    EXPECT_EQ(read.GetBundlesByName("club"), std::vector{1});
    // One scene of three remains after the cut, so a damaged file gives a shorter list and not an
    // empty one.
    File::Write(file, BytesView(File::ReadBytes(file)).first(25));
    read = {};
    SceneIds::LoadBinaryFile(read.list, file);
    EXPECT_EQ(read.list.size(), 1u);
}

TEST(BundleState, ReadsBackAndShowsDamage) {
    Testing::ExpectError("leads outside");
    auto state = std::make_shared<BundleState>();
    state->bundleID = "scenes/ssc_arena.u";
    // More than 32 bits can hold, whose largest value is 4,294,967,295, so the size has to survive
    // in a wider field.
    state->size = 5'000'000'000;
    state->storePos = BundleStorePos::PersistentDataPath;
    // The twin has the same bundleID. Only one of the two comes back, and its crc of 9 shows that
    // the later entry wins.
    auto twin = std::make_shared<BundleState>(*state);
    twin->crc = 9;
    ByteStream stream;
    BundleStateListSeriallizer::SaveToStream({state, twin}, stream);
    Bytes file = stream.Take();
    EXPECT_TRUE(BundleStateListSeriallizer::CheckCRC(file));
    ByteReader from(file);
    const auto read = BundleStateListSeriallizer::LoadFromStram(from);
    ASSERT_EQ(read.size(), 1u);
    EXPECT_TRUE(read[0]->crc == 9 && read[0]->size == state->size && read[0]->storePos == state->storePos);
    // One flipped bit in the last byte is enough to fail the check.
    file.back() ^= 1;
    EXPECT_FALSE(BundleStateListSeriallizer::CheckCRC(file));

    // An entry whose name climbs out of the folder is dropped on reading, which leaves the list
    // empty.
    state->bundleID = "../outside.u";
    BundleStateListSeriallizer::SaveToStream({state}, stream);
    // The save leaves the stream at its end, and reading has to begin at the start.
    stream.Seek(0);
    EXPECT_TRUE(BundleStateListSeriallizer::LoadFromStram(stream).empty());
}

TEST(BuildBundlePack, PacksInOrderAndUnpacksWithinItsFolder) {
    Testing::ExpectError("can not find pack file");
    Testing::ExpectError("would lie outside");
    File::Write(InData("a"), std::string(20, 'a'));
    File::Write(InData("b"), std::string(10, 'b'));
    // The names are out of order and one has no file, so the pack must sort them and leave a
    // gap-free index of two.
    std::vector<std::string> files{"b", "gone", "a"};
    BuildBundlePack::Pack(files, "sub/all.pack", InData(""), InData(""));
    EXPECT_EQ(File::ReadText(InData("sub/all.pack.manifest")), InData("a") + "\n" + InData("b") + "\n");
    const Bytes pack = File::ReadBytes(InData("sub/all.pack"));
    // The 20 bytes of "a" come first, so "b" starts at 20, and the index follows at 20 + 10 = 30.
    const std::string index = R"({"lstPackNode":[{"bundleName":"a","nStart":0,"nLength":20,"hashKey":null},)"
                              R"({"bundleName":"b","nStart":20,"nLength":10,"hashKey":null}]})";
    EXPECT_EQ(Text::FromBytes(BytesView(pack).subspan(30, index.size())), index);
    EXPECT_EQ(pack.size(), 30 + index.size() + 4);
    BuildBundlePack::Unpack(pack, InData("out/"));
    EXPECT_EQ(File::ReadText(InData("out/b")), std::string(10, 'b'));

    std::string forged = R"({"lstPackNode":[{"bundleName":"../x","nStart":0,"nLength":1}]})";
    // The forged index has 62 bytes, which fit in the first of the four length bytes; the other
    // three are zero.
    forged.append({static_cast<char>(forged.size()), 0, 0, 0});
    BuildBundlePack::Unpack(Text::BytesOf(forged), InData("out/"));
    // From "out/", the name "../x" would have landed here.
    EXPECT_FALSE(File::Exists(InData("x")));
}

TEST(BuildBundleStage, SortsMapsIntoStages) {
    // Three heading rows come before the maps: types, notes and column names.
    TableText::SetSource([](std::string_view) -> std::string {
        return "INT\tSTR\tSTR\tSTR\nnote\tnote\tnote\tnote\nid\tscene\ttype\tprefab\n"
               "5\tA5\tChapter\tLevel1_01\n14\tA14\tChapter\tLevel2_03\n15\tA15\tChapter\tLevel5_01\n"
               "16\tA16\tChapter\tLevel_2\n17\tA17\tChapter\tLevelBoss\n18\tA18\tMain\tHdMain\n"
               "19\tA19\tClub\tClub\n999\tA999\tClub\tClub\n20\tA20\tMain\tMain\n6\tA6\tChapter\tLevel1_02\n";
    });
    // These folders are static, so they keep their values after this test ends.
    BuildBundleStage::Configuration = BuildBundleStage::Output = InData("");
    BuildBundleStage::Content = InData("Resources/");
    // The line ends in "\r\n", yet the expected entry is a bare "login", so the "\r" has to be
    // removed.
    File::Write(InData("StageOne.txt"), "login\r\n");
    for (auto file : {"Preload/GirlResource/Girl7.asset", "Live2D/girl/suit/a.txt"}) {
        Folder::Create(Path::FolderOf(InData("Resources/") + file));
        File::Write(InData("Resources/") + file, "");
    }
    auto state = std::make_shared<BundleState>();
    state->bundleID = "a.u";
    state->size = 10;
    SceneIdsReadable scenes;
    // "a.u" has 10 bytes and is listed three times here, but the expected size is 20, so the
    // repeat within one scene isn't added again. "gone.u" has no state.
    scenes.list = {{"a5", {"a.u", "a.u"}}, {"5", {"a.u"}}, {"a15", {"gone.u"}}};
    const BundleStateAll::States states{state};
    BuildBundleStage::SaveMapStages(&states, &scenes);
    const auto saved = Json::Read<BuildBundleStage::LoadData>(File::ReadText(InData("stages.json")));
    // Maps 6, 16, 17, 20 and 999 belong to neither stage. Map 18 appears only by its scene name,
    // while the other chosen maps also appear by their number.
    EXPECT_EQ(Text::Join(saved->sceneLoadDatas.Get("stage1"), " "),
              "login a5 5 7 girlvoice audio girl_suit a14 14 a18");
    EXPECT_EQ(Text::Join(saved->sceneLoadDatas.Get("stage2"), " "), "a15 15 a19 19");
    EXPECT_EQ(saved->bundleSize.Get("stage1"), 20);
}

TEST(ResAssets, DeletesATableOnlyForItsAsset) {
    ResAssets::Source = InData("Setting/");
    for (auto folder : {"Setting/Skill/Json/deep/", "Setting/Skill/BulletTrack/deep/", "out/Skill/"})
        Folder::Create(InData(folder));
    for (auto file : {"Setting/Skill/Json/deep/a.json", "Setting/Skill/BulletTrack/b.txt",
                      "Setting/Skill/BulletTrack/deep/c.txt", "out/Skill/Bullet.txt", "out/Skill/StateEff.txt"})
        File::Write(InData(file), "x");
    ResAssets::Converters["Game.FileBulletInfoReader.GenAsset"] = [](auto&, auto& to) { File::Write(to, "made"); };
    // This converter writes nothing, so its table has no asset to take its place.
    ResAssets::Converters["Game.FileStateEffInfoReader.GenAsset"] = [](auto&, auto&) {};
    ResAssets::GenerateAllFiles(InData("out/"), true);
    EXPECT_EQ(ResAssets::MakeAssetTb.size(), 32u);
    EXPECT_TRUE(ResAssets::MakeAssetTb.contains("Skill/Json/deep/a.json"));
    // "Bullet.txt" is gone because "Bullet.asset" was made; "StateEff.txt" stays, since deleting
    // it would lose the only copy in the output.
    EXPECT_EQ(Folder::Files(InData("out/Skill"), "", Folder::Depth::Direct, Folder::Names::Bare),
              (std::vector<std::string>{"Bullet.asset", "StateEff.txt"}));
    ResAssets::UpdateAndCheck();
    EXPECT_FALSE(ResAssets::infos.at("Skill/BulletTrack/b.txt").LastTime.empty());
}
} // namespace
