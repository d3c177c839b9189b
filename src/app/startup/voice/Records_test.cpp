/*
 * Checks the bookkeeping of sound bundles without a running game: the choice of optional groups,
 * the comparison of two records, the flags of optional bundles and the copying of what a manifest
 * lists anew. The tests write small files below the data folder, call the static functions of
 * BundleWwise on them and compare the results. A folder with file URLs plays the server, so the
 * routines run without a network.
 */
#include "app/startup/voice/AvaliableUpdate.h"
#include "app/startup/voice/BundleWwise.h"
#include "engine/bundle/BundleFile.h"
#include "engine/text/Text.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include <gmock/gmock.h>

namespace {
using namespace Engine;
using namespace testing;
using Game::AvaliableUpdate;

TEST(AvaliableUpdate, ListsWhatIsLeftOfItsGroups) {
    AvaliableUpdate groups;
    groups.SetSelectResult(/*isDownload=*/true);
    EXPECT_FALSE(groups.EndOfSelection()) << "there is no current group to keep the choice";

    // Group 5 has two bundles and 10 bytes, group 6 has one and 20.
    groups.Init({{5, {"a.u", "b.u"}}, {6, {"c.u"}}}, {{5, 10}, {6, 20}});
    groups.CurrentFlag = 5;
    // Taken before the changes below, to show that a copy doesn't share its groups with the
    // original.
    const AvaliableUpdate copy = groups;
    groups.Get().AddCompletedPath("a.u");
    groups.dicInfo.Find(6)->SetState(AvaliableUpdate::ChooseState::Completed);
    EXPECT_THAT(groups.GetNoUpdateBundleNames(), ElementsAre("b.u"));
    EXPECT_THAT(copy.GetNoUpdateBundleNames(), ElementsAre("a.u", "b.u", "c.u"));
    // Finished bundles still count: 10 + 20.
    EXPECT_EQ(groups.GetTotalSize(), 30);

    // Both flags are refused, yet just 5 is then ignored: 4 can't be turned down.
    for (const int flag : {4, 5}) AvaliableUpdate::StoreChoice(flag, /*download=*/false);
    EXPECT_TRUE(AvaliableUpdate::IsIngoreUpdate(5) && !AvaliableUpdate::IsIngoreUpdate(4));
}

TEST(BundleWwise, ComparesRecordsAndDeletesOnlyBelowItsFolder) {
    const std::string folder = Path::DataFolder() + "/banks/";
    // The file outside the folder is there to survive, though the old record lists it under
    // "gone".
    for (auto name : {"same", "gone", "../outside"}) BundleWwise::Write(folder + name, {}, /*checkDir=*/true);
    BundleWwise::StreamPath old{"root", {{"same", "1"}, {"changed", "1"}, {"gone", "1"}}};
    old.wwiseInfos = {{"same", {.depends = {"same"}}}, {"gone", {.depends = {"gone", "../outside"}}}};
    // Against the old record, "same" is equal, "changed" has another value, "New" is added and
    // "gone" is dropped.
    const BundleWwise::StreamPath next{"root", {{"same", "1"}, {"changed", "2"}, {"New", "1"}}};

    BundleWwise::BundlesByKey entries;
    EXPECT_TRUE(
        BundleWwise::DifferentStreamPath(old, next, /*isRemoveRedundantFile=*/true, "w/", folder, true, entries));
    // The bundle name keeps the case of the key; whoever opens the file has to lower it.
    EXPECT_TRUE(entries.size() == 2 && entries.Get("changed") == "w/changed.u" && entries.Get("New") == "w/New.u");
    EXPECT_TRUE(File::Exists(folder + "same") && File::Exists(folder + "../outside") && !File::Exists(folder + "gone"));

    // The entries are equal in both rounds, so the result depends on the root alone.
    for (const std::string root : {"root", "other"}) {
        BundleWwise::StreamPath same{root, next.path};
        EXPECT_EQ(BundleWwise::DifferentStreamPath(same, next, false, "w/", folder, true, entries), root == "other");
    }
}

TEST(BundleWwise, ReportsTheFlagsOfOptionalBundles) {
    const std::string file = Path::DataFolder() + "/RecordPath.json";
    // The function is given the path without ".bytes". A has flag 1 and isn't reported; B has flag
    // 5 and is.
    File::Write(file + ".bytes", R"({"path": {"A": "", "B": ""}, "wwiseInfos": {"A": {"flag": 1}, "B": {"flag": 5}}})");
    std::string reported;
    BundleWwise::SetUpdateFlag([&](std::string name, int flag) { reported += name + Text::Of(flag); }, file, true);
    EXPECT_EQ(reported, "wwisedata/b.u5");
    EXPECT_EQ(BundleWwise::GetRecordPathBundleName(), "wwisedata/recordpath_json_bytes.u");
}

TEST(BundleWwise, CopiesTheBundlesInWhichAManifestDiffers) {
    const std::string server = Path::DataFolder() + "/server/";
    const std::string saved = Path::DataFolder() + "/saved/";
    const auto writeManifest = [](const std::string& folder, const std::string& hashes) {
        BundleWriter writer("all");
        writer.Add("all.asset", Text::BytesOf(R"({"type": "Engine.BundleManifest", "hashes": {)" + hashes + "}}"));
        BundleWwise::Write(folder + "all", writer.Finish(), /*checkDir=*/true);
    };
    // A routine goes on from frame to frame, so the test has to step until it is done.
    const auto run = [](Routine routine) {
        const RoutineHandle handle = Start(std::move(routine));
        ASSERT_TRUE(Testing::WaitUntil([&] { return handle.Done(); }));
    };
    writeManifest(saved, R"("same.u": "1")");
    // The server has one name more than the saved manifest. Its hash, 2f, is also the end of the
    // file name.
    writeManifest(server, R"("same.u": "1", "WwiseData/RecordPath.json_2f": "2f")");
    BundleWwise::Write(server + "wwisedata/recordpath.json_2f", Text::BytesOf("record"), /*checkDir=*/true);

    std::string name;
    run(BundleWwise::EnumGetRecordJsonNameFromManifest(BundleWwise::Url(server), "all", "old name",
                                                       [&](std::string found) { name = found; }));
    EXPECT_EQ(name, "WwiseData/RecordPath.json_2f");
    run(BundleWwise::EnumUpdateManifestAssetBundles(BundleWwise::Url(server), "all", saved));
    // The copy is stored in lower case and without the hash, and the saved manifest then equals
    // the server's.
    EXPECT_EQ(File::ReadText(saved + "wwisedata/recordpath.json"), "record");
    EXPECT_EQ(File::ReadBytes(saved + "all"), File::ReadBytes(server + "all"));
}
} // namespace
