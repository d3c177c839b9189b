#include "app/devtools/build/Packer.h"
#include "app/devtools/build/Signing.h"
#include "app/startup/bundles/BuildBundleMgr.h"
#include "core/Logger.h"
#include "engine/bundle/BundleFile.h"
#include "engine/bundle/TextAsset.h"
#include "engine/io/File.h"
#include "engine/io/LogListener.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include "game/assets/Assets.h"
#include "game/assets/bundles/BundleTrust.h"
#include "testing/Content.h"
#include "testing/FullDisk.h"
#include "testing/Log.h"
#include "testing/Memory.h"
#include "testing/Step.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <random>
#include <sys/stat.h>

using namespace Game;
using namespace Engine;
using Way = Assets::Way;

namespace {
std::vector<std::string> OpenNames() {
    std::vector<std::string> names;
    for (auto& bundle : Bundle::AllOpen()) names.push_back(bundle->Name());
    std::ranges::sort(names);
    return names;
}

struct Errors {
    std::vector<std::string> lines;
    Log::Listener listener{[this](std::string_view text, auto, Log::Kind kind) {
        if (kind != Log::Kind::Log) lines.emplace_back(text);
    }};

    std::string All() const { return Text::Join(lines, "\n"); }
};

// The sample game's content with a little more, in a temporary folder, and the program as it starts.
struct Packed : testing::Test {
    const std::string base = Path::DataFolder(), content = base + "/content", package = base + "/package",
                      bundles = package + "/app!assets/Build/", downloads = base + "/data/Build/";

    void SetUp() override {
        Logger::SetLevel(static_cast<int>(Logger::Level::Error));
        for (auto& file : Folder::Files("content", "", Folder::Depth::All)) {
            const std::string copy = base + "/" + file;
            Folder::Create(Path::FolderOf(copy));
            File::Copy(file, copy);
        }
        Write("Resources/Prefabs/Block.prefab", R"({"components": [{"type": "BoxCollider"}]})");
        Write("Resources/Prefabs/Girl.prefab", R"({"components": [{"type": "SphereCollider"}]})");
        Write("Scenes/Arena.scene", R"([{"name": "Girl", "template": "Prefabs/Girl"}])");
        Write("Scenes/Garden.scene", R"([{"name": "Prefabs/Block", "template": "Prefabs/Block"}])");
        Write("Lua/Main.lua", "return 1");
        Write("Resources/tip.txt", "built in");
    }

    void Write(const std::string& name, std::string_view text) const {
        Folder::Create(Path::FolderOf(content + "/" + name));
        File::Write(content + "/" + name, text);
    }

    bool Pack() const { return Packer::Run({content, package, base + "/signing.key"}); }

    void Start() const { Content::UsePackage(package, base + "/data"); }
};

TEST_F(Packed, ChangesScenesWithoutLeavingAnythingBehind) {
    Testing::ExpectError("Nowhere");
    Errors errors;
    Pack();
    Start();
    auto round = [] {
        for (auto name : {"Arena", "Garden"}) {
            ASSERT_TRUE(Content::ChangeScene(name));
            EXPECT_TRUE(Assets::Load<SceneObject>("Girl.prefab", Way::WithScene));
            Testing::StepFrames(3, 1 / 30.0);
        }
    };
    round();
    const auto names = OpenNames();
    const auto memory = Testing::HeapBytes();
    for (int i = 0; i < 50; ++i) round();
    EXPECT_EQ(OpenNames(), names);
    if (Testing::IsHeapExact) EXPECT_EQ(Testing::HeapBytes(), memory);
    EXPECT_EQ(Scene::Active()->Roots()[0]->Name(), "Prefabs/Block") << "a name is no reference";
    EXPECT_EQ(errors.All(), "");
    EXPECT_FALSE(Content::ChangeScene("Nowhere"));
    EXPECT_EQ(errors.All(), "There is no scene \"Nowhere\".");
}

TEST_F(Packed, AreMadeAnewOnlyForAnotherContent) {
    Testing::ExpectError("找不到文件对应的Bundle");
    EXPECT_TRUE(Pack());
    EXPECT_FALSE(Pack());
    Folder::Delete(package + "/server");
    EXPECT_TRUE(Pack()) << "half of the package is gone";

    Folder::Create(package + ".old");
    Write("Setting/New.txt", "table");
    EXPECT_TRUE(Pack());
    EXPECT_TRUE(Folder::Exists(package + ".old")) << "somebody's copy";

    Write("Resources/Prefabs/girl.prefab", "{}"); // the same to a bundle
    EXPECT_THROW(Pack(), Engine::Error);
    Start();
    EXPECT_EQ(Assets::LoadText("New.txt"), "table");
    EXPECT_EQ(Assets::Load<TextAsset>("/Resources/tip", Way::Temp5)->Text(), "built in");
    EXPECT_EQ(Assets::Load<TextAsset>("Main.lua", Way::Temp5)->Text(), "return 1") << "the signature fits";
}

TEST_F(Packed, TellTheirHintsEachTime) {
    const auto told = [&](auto check) {
        testing::internal::CaptureStdout();
        Packer::Run({.content = content, .package = package, .key = base + "/signing.key", .check = check});
        return testing::internal::GetCapturedStdout();
    };
    const auto hint = [](const std::string&, const std::string&) {
        Log::Hint("asset Assets/_Game/Lua/Main.lua:1: x");
        Log::Hint("routine : Main.lua:2: y"); // a script's error at the start
    };
    const auto nothing = [](const std::string&, const std::string&) {};
    const std::string lines = "hint: Lua/Main.lua:1: x\nhint: Lua/Main.lua:2: y\n";

    EXPECT_NE(told(hint).find(lines), std::string::npos);
    EXPECT_EQ(told(hint), lines) << "there was nothing to pack";
    EXPECT_EQ(told(hint), lines);
    Write("Lua/Main.lua", "return 2 + 2");
    EXPECT_EQ(told(nothing).find("hint"), std::string::npos);
    EXPECT_EQ(told(nothing), "");
}

TEST_F(Packed, AsAPatchKeepTheAppUntilABuiltInFileChanges) {
    for (const Packer::Style style : {Packer::Style::Old, Packer::Style::New}) {
        const Packer::Job job{content, package, base + "/signing.key", /*anew=*/false, style, /*asPatch=*/true};
        const std::string shipped = style == Packer::Style::New ? bundles : package + "/app!assets/";
        const std::string served = package + "/server/10123/Android/Bundles/";
        const auto isShipped = [&] { return File::ReadBytes(shipped + "lua.u") == File::ReadBytes(served + "lua.u"); };
        const std::string mark = Text::Of(static_cast<int>(style));
        EXPECT_TRUE(Packer::Run(job));
        EXPECT_TRUE(isShipped());

        Write("Lua/Main.lua", "return 'patched " + mark + "'");
        EXPECT_TRUE(Packer::Run(job));
        EXPECT_FALSE(Packer::Run(job));
        EXPECT_FALSE(isShipped());
        Path::SetFolders({.app = package + "/app"});
        BundleTrust::Offer(File::ReadBytes(served + "bundles.signed"), downloads).Accept();
        EXPECT_NO_THROW(BundleTrust::CheckFile("lua.u", served + "lua.u", downloads));

        Write("Resources/tip.txt", "changed " + mark);
        EXPECT_TRUE(Packer::Run(job));
        EXPECT_TRUE(isShipped());
    }

    const std::string otherKey = base + "/other.key";
    EXPECT_THROW(Packer::Run({.content = content, .package = package, .key = otherKey, .anew = true, .asPatch = true}),
                 Engine::Error);
    EXPECT_FALSE(File::Exists(otherKey)) << "installed games would take no patches of a new key";
}

TEST_F(Packed, GetANewVersionCodeOnlyWhenPlayersGamesCantUseThem) {
    struct Step {
        bool isRelease;
        const char* key;
        Packer::Style style;
        int versionCode;
    };

    using enum Packer::Style;
    for (const auto& [isRelease, key, style, versionCode] : {Step{true, "/first.key", New, 10123},
                                                             {false, "/first.key", New, 10123},
                                                             {true, "/second.key", New, 10124},
                                                             {false, "/second.key", Old, 10125},
                                                             {false, "/second.key", New, 10125}}) {
        Packer::Run({content, package, base + key, /*anew=*/true, style, /*asPatch=*/false, isRelease});
        const auto folders = Folder::Subfolders(package + "/server", Folder::Depth::Direct, Folder::Names::Bare);
        EXPECT_EQ(folders.back(), Text::Of(versionCode));
        EXPECT_EQ(folders.front(), "10123") << "its games go on";
    }

    File::Delete(package + "/packed.json");
    Packer::Run({content, package, base + "/second.key", /*anew=*/true, New, /*asPatch=*/false, /*isRelease=*/true});
    EXPECT_TRUE(Folder::Exists(package + "/server/10126")) << "no number is given twice";
}

// The note is older than the served files if a packing was killed at its end.
TEST_F(Packed, GetNumbersByTheTimeInsteadOfTheNoteAlone) {
    const std::string file = package + "/packed.json";
    const auto number = [&] { return Json::Parse(File::ReadText(file))["version"].As<int>(); };
    Pack();
    const int served = number();
    File::Write(file, Text::Replace(File::ReadText(file), Text::Format("\"version\": {0}", served), "\"version\": 1"));
    ASSERT_EQ(number(), 1);
    Write("Setting/New.txt", "table");
    Pack();
    EXPECT_GE(number(), served);
}

TEST_F(Packed, GiveNoneAndOneLineWhenDamaged) {
    Testing::ExpectError("missing bundle");

    struct Case {
        const std::string& folder;
        const char *bundle, *error;
        void (*damage)(const std::string& file);
    };

    const Case cases[] = {
        {bundles, "scenes/ssc_arena.u", "scenes/ssc_arena.u", [](const std::string& file) { File::Delete(file); }},
        {bundles, "scenes/ssc_arena.u", "scenes/ssc_arena.u, it is cut off",
         [](const std::string& file) {
             Bytes bytes = File::ReadBytes(file);
             bytes.resize(bytes.size() / 2);
             File::Write(file, bytes);
         }},
        {bundles, "scenes/ssc_arena.u", "scenes/ssc_arena.u, it is the bundle scenes/ssc_garden.u",
         [](const std::string& file) { File::Copy(Path::FolderOf(file) + "/ssc_garden.u", file); }},
        {bundles, "lua.u", "lua.u, its maker hasn't signed for it",
         [](const std::string& file) {
             BundleWriter forged("lua.u");
             forged.Add("Assets/_Game/LuaGen/Main.lua.txt", Text::BytesOf("return 2"));
             File::Write(file, forged.Finish());
         }},
        {downloads, "scenes/ssc_arena.u", "scenes/ssc_arena.u, its maker hasn't signed for it",
         [](const std::string& file) {
             BundleWriter forged("scenes/ssc_arena.u");
             forged.Add("Assets/_Game/Scenes/Arena.scene", Text::BytesOf("[]"));
             Folder::Create(Path::FolderOf(file));
             File::Write(file, forged.Finish());
         }},
    };
    for (const Case& one : cases) {
        Packer::Run({content, package, base + "/signing.key", true});
        one.damage(one.folder + one.bundle);
        const Errors errors;
        Start();
        EXPECT_EQ(Content::ChangeScene("Arena"), one.bundle == std::string("lua.u"));
        EXPECT_EQ(errors.All(), std::string("--> Assets.LoadBundle missing bundle : ") + one.error);
        Assets::Destroy();
        for (auto& bundle : Bundle::AllOpen()) bundle->Unload(true);
    }
}

TEST_F(Packed, StayAsTheyAreWhenPackingFails) {
    Pack();
    const auto files = Folder::Files(package, "", Folder::Depth::All);
    std::string noise(200'000, ' ');
    std::ranges::generate(noise, std::mt19937(1));
    Write("Resources/Big/noise.bytes", noise);
    {
        const Testing::FullDisk full(100'000);
        EXPECT_THROW(Pack(), Engine::Error);
    }
    EXPECT_EQ(Folder::Files(package, "", Folder::Depth::All), files);
    EXPECT_FALSE(Folder::Exists(package + ".being-packed"));
    EXPECT_TRUE(Pack());
    EXPECT_FALSE(Packer::Run({content + "/", package + "/", base + "/signing.key"})) << "the same folders";
    EXPECT_THROW(Packer::Run({package, content, base + "/signing.key"}), Engine::Error);
    EXPECT_TRUE(File::Exists(content + "/Lua/Main.lua")) << "only packages are replaced";
}

TEST_F(Packed, AreFoundAgainAfterAKillWhileTheyWereReplaced) {
    ASSERT_TRUE(Pack());
    for (const std::string& folder : {package + "/server", package}) {
        File::Move(folder, folder + ".being-replaced");
        EXPECT_FALSE(Pack()) << "there is nothing to do";
        EXPECT_TRUE(Folder::Exists(folder));
    }
}

TEST_F(Packed, TakeOnlyRegularFilesOfTheContentFolder) {
    std::filesystem::create_symlink("/etc/passwd", content + "/Setting/users.txt");
    std::filesystem::create_symlink("/dev/zero", content + "/Setting/endless.txt");
    std::filesystem::create_directory_symlink("/etc", content + "/Setting/etc");
    ASSERT_EQ(mkfifo((content + "/Setting/pipe.txt").c_str(), 0600), 0);
    Write("Setting/skill/New.txt", "");
    EXPECT_THROW(Pack(), Engine::Error);
    const std::string told = Text::Join(Testing::TakeErrors(), "\n");
    EXPECT_NE(told.find("Setting/skill/New.txt: this folder is also called \"Setting/Skill\""), told.npos);
    for (const char* name : {"users.txt", "endless.txt", "etc", "pipe.txt"})
        EXPECT_NE(told.find(std::string("Setting/") + name + ": only files"), told.npos) << name;
}

TEST(SigningKey, IsKeptForItsOwnerAndMustBeWhole) {
    const std::string file = Path::DataFolder() + "/keys/signing.key";
    {
        const Testing::FullDisk full(10);
        EXPECT_THROW(SigningKey::FromFile(file), Engine::Error);
    }
    const Bytes made = SigningKey::FromFile(file).Public();
    EXPECT_EQ(SigningKey::FromFile(file).Public(), made);
    File::Write(file, "0011");
    EXPECT_THROW(SigningKey::FromFile(file), Engine::Error);
}
} // namespace
