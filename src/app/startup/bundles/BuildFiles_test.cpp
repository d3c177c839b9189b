// The files that the build writes for new packages.
#include "app/startup/bundles/BuildBundleMgr.h"
#include "app/startup/bundles/BuildBundlePack.h"
#include "app/startup/bundles/BuildBundleStage.h"
#include "core/text/TableText.h"
#include "engine/io/File.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include "testing/Log.h"
#include <gtest/gtest.h>

using namespace Game;
using namespace Game::Update;
using namespace Engine;

namespace {
std::string InData(const std::string& name) { return Path::DataFolder() + "/" + name; }

TEST(BundleDepend, HasItsBytesAndRefusesLargeNumbers) {
    Testing::ExpectError("BundleDepend.bytes");
    const std::string file = InData("Build/BundleDepend.bytes");
    ASSERT_TRUE(BundleDepend::SaveDepend(file, {{7, {3, {1, 2}}}}));
    EXPECT_EQ(Text::Hex(File::ReadBytes(file)), "01000000070000000300020001000200");
    EXPECT_FALSE(BundleDepend::SaveDepend(file, {{7, {40000, {}}}}));
    BundleDepend read;
    BundleDepend::LoadDepend(file, read.bundledepend);
    EXPECT_EQ(read.bundledepend.at(7u).bundleDepends, (std::vector{1, 2})) << "the old file stays";
    File::Write(file, BytesView(File::ReadBytes(file)).first(13));
    BundleDepend::LoadDepend(file, read.bundledepend);
    EXPECT_EQ(read.bundledepend.size(), 1u) << "a cut-off one is only logged";
    EXPECT_EQ(BundleDepend::KeyOf("123456789"), 0xCBF43926u);
    EXPECT_EQ(read.getBundleIDFromPath("none"), -1);
}

TEST(BundleIds, RefuseNamesThatLeadOutside) {
    Testing::ExpectError("leads outside");
    const std::string file = InData("bundleIds.bytes");
    BundleIds ids;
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
    ASSERT_TRUE(SceneIds::Save({{"arena", {0, 2}}, {"学校", {}}, {"club", {1}}}, file));
    SceneIds read;
    SceneIds::LoadBinaryFile(read.list, file);
    EXPECT_EQ(read.list.size(), 3u);
    EXPECT_EQ(read.GetBundlesByName("arena"), (std::vector{0, 2}));
    EXPECT_EQ(read.GetBundlesByName("club"), std::vector{1});
    File::Write(file, BytesView(File::ReadBytes(file)).first(25));
    read = {};
    SceneIds::LoadBinaryFile(read.list, file);
    EXPECT_EQ(read.list.size(), 1u);
}

TEST(BundleState, ReadsBackAndShowsDamage) {
    Testing::ExpectError("leads outside");
    auto state = std::make_shared<BundleState>();
    state->bundleID = "scenes/ssc_arena.u";
    state->size = 5'000'000'000;
    state->storePos = BundleStorePos::PersistentDataPath;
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
    file.back() ^= 1;
    EXPECT_FALSE(BundleStateListSeriallizer::CheckCRC(file));

    state->bundleID = "../outside.u";
    BundleStateListSeriallizer::SaveToStream({state}, stream);
    stream.Seek(0);
    EXPECT_TRUE(BundleStateListSeriallizer::LoadFromStram(stream).empty());
}

TEST(BundleState, ReadsAnOldFileAndAppendsInTheCurrentFormat) {
    const std::string name = "02000000c3a975";                            // "éu", of two characters
    const std::string sums = "01000000020000000300000001000000";          // crc, compressCrc, size
    const std::string kinds = "0200000001000000010000000300000007000000"; // type, state, place, unloading, version
    const std::string file = InData("state.bytes");
    File::Write(file, Text::FromHex("01000000020000003f3f3f3f" + name + sums + kinds + "01"));

    ASSERT_TRUE(BundleStateListSeriallizer::SaveAppendToFile({}, file));
    const std::string crc = "c3b4ad96"; // by Python's zlib
    const std::string defaultOption = "04000000";
    EXPECT_EQ(Text::HexLower(File::ReadBytes(file)),
              "01000000040000003f3f3f3f" + crc + name + sums + kinds + defaultOption + "01");

    ASSERT_TRUE(
        BundleStateListSeriallizer::SaveAppendToFile({std::make_shared<BundleState>(BundleState{"b.u"})}, file));
    EXPECT_TRUE(BundleStateListSeriallizer::CheckCRC(File::ReadBytes(file)));
    const auto all = BuildBundleMgr::LoadBundleStateAll(file);
    ASSERT_EQ(all->GetBundleCount(), 2);
    const BundleState& first = *all->GetBundleStateByName("éu");
    EXPECT_EQ(first.size, 0x1'0000'0003);
    EXPECT_EQ(first.storePos, BundleStorePos::PersistentDataPath);
    EXPECT_EQ(first.loadState, BundleLoadState::UnloadImmediately);
}

TEST(BuildDepend, FallsBackOnTheFixedBundles) {
    Testing::ExpectError("找不到文件对应的Bundle: other");
    File::Write(InData("depend.json"), R"({"depList": {"a/LuaGen/x": {"name": "own.u", "dep": ["b.u"]}}})");
    BuildDepend depend;
    depend.LoadFromStream(InData("depend.json"));
    EXPECT_TRUE(depend.GetBundleDependAll("", "a/LuaGen/x").contains("b.u"));

    const std::pair<const char*, const char*> cases[] = {{"a/LuaGen/x", "own.u"},
                                                         {"a/LuaGen/y", "lua.u"},
                                                         {"a/SettingGen/Language/generate/x", "lang.u"},
                                                         {"a/SettingGen/Cartoon/x", "com.u"},
                                                         {"a/SettingGen/x", "setting.u"},
                                                         {"other", ""}};
    for (const auto& [path, bundle] : cases) EXPECT_EQ(depend.GetBundleNameByFileName(path), bundle);
}

TEST(BuildBundlePack, WritesNothingOfADamagedPack) {
    const auto packOf = [](const std::string& node, int lengthError = 0) {
        const std::string index = R"({"lstPackNode": [{"bundleName": "good", "nLength": 1}, )" + node + "]}";
        ByteStream pack;
        pack.WriteBytes(Text::BytesOf("abc" + index));
        pack.Write<std::int32_t>(index.size() + lengthError);
        return pack.Take();
    };
    for (const Bytes& pack : {Bytes(3), packOf("{"), packOf("{}", 4), packOf("{}", -1000),
                              packOf(R"({"bundleName": "b", "nStart": 2, "nLength": 2})"),
                              packOf(R"({"bundleName": "b", "nStart": -1, "nLength": 1})"),
                              packOf(R"({"bundleName": "b", "nStart": 2147483647, "nLength": 2147483647})")})
        EXPECT_FALSE(BuildBundlePack::Unpack(pack, InData("out/")));
    EXPECT_EQ(Testing::TakeErrors().size(), 7u);
    EXPECT_FALSE(Folder::Exists(InData("out")));

    EXPECT_TRUE(BuildBundlePack::Unpack(packOf(R"({"bundleName": "empty", "nStart": 3})"), InData("out/")));
    EXPECT_EQ(File::Length(InData("out/empty")), 0);
}

TEST(BuildBundlePack, PacksInOrderAndUnpacksWithinItsFolder) {
    Testing::ExpectError("can not find pack file");
    Testing::ExpectError("would lie outside");
    File::Write(InData("a"), std::string(20, 'a'));
    File::Write(InData("b"), std::string(10, 'b'));
    std::vector<std::string> files{"b", "gone", "a"};
    BuildBundlePack::Pack(files, "sub/all.pack", InData(""), InData(""));
    EXPECT_EQ(File::ReadText(InData("sub/all.pack.manifest")), InData("a") + "\n" + InData("b") + "\n");
    const Bytes pack = File::ReadBytes(InData("sub/all.pack"));
    const std::string index = R"({"lstPackNode":[{"bundleName":"a","nStart":0,"nLength":20,"hashKey":null},)"
                              R"({"bundleName":"b","nStart":20,"nLength":10,"hashKey":null}]})";
    EXPECT_EQ(Text::FromBytes(BytesView(pack).subspan(30, index.size())), index);
    EXPECT_EQ(pack.size(), 30 + index.size() + 4);
    BuildBundlePack::Unpack(pack, InData("out/"));
    EXPECT_EQ(File::ReadText(InData("out/b")), std::string(10, 'b'));

    std::string forged = R"({"lstPackNode":[{"bundleName":"../x","nStart":0,"nLength":1}]})";
    forged.append({static_cast<char>(forged.size()), 0, 0, 0});
    BuildBundlePack::Unpack(Text::BytesOf(forged), InData("out/"));
    EXPECT_FALSE(File::Exists(InData("x")));
}

TEST(BuildBundleStage, SortsMapsIntoStages) {
    TableText::SetSource([](std::string_view) -> std::string {
        return "INT\tSTR\tSTR\tSTR\nnote\tnote\tnote\tnote\nid\tscene\ttype\tprefab\n"
               "5\tA5\tChapter\tLevel1_01\n14\tA14\tChapter\tLevel2_03\n15\tA15\tChapter\tLevel5_01\n"
               "16\tA16\tChapter\tLevel_2\n17\tA17\tChapter\tLevelBoss\n18\tA18\tMain\tHdMain\n"
               "19\tA19\tClub\tClub\n999\tA999\tClub\tClub\n20\tA20\tMain\tMain\n6\tA6\tChapter\tLevel1_02\n";
    });
    BuildBundleStage::Configuration = BuildBundleStage::Output = InData("");
    BuildBundleStage::Content = InData("Resources/");
    File::Write(InData("StageOne.txt"), "login\r\n");
    for (auto file : {"Preload/GirlResource/Girl7.asset", "Live2D/girl/suit/a.txt"}) {
        Folder::Create(Path::FolderOf(InData("Resources/") + file));
        File::Write(InData("Resources/") + file, "");
    }
    auto state = std::make_shared<BundleState>();
    state->bundleID = "a.u";
    state->size = 10;
    SceneIdsReadable scenes;
    scenes.list = {{"a5", {"a.u", "a.u"}}, {"5", {"a.u"}}, {"a15", {"gone.u"}}};
    const BundleStateAll::States states{state};
    BuildBundleStage::SaveMapStages(&states, &scenes);
    const auto saved = Json::Read<BuildBundleStage::LoadData>(File::ReadText(InData("stages.json")));
    EXPECT_EQ(Text::Join(saved->sceneLoadDatas.Get("stage1"), " "),
              "login a5 5 7 girlvoice audio girl_suit a14 14 a18");
    EXPECT_EQ(Text::Join(saved->sceneLoadDatas.Get("stage2"), " "), "a15 15 a19 19");
    EXPECT_EQ(saved->bundleSize.Get("stage1"), 20);
}
} // namespace
