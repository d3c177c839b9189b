/*
 * Packs the sample content with the real packer into a temporary folder, starts the game on the
 * result, and checks what it loads and logs. The fixture Packed prepares content and paths but
 * leaves packing and starting to each test, so that a test can change or damage files in between.
 * Errors collects the log's complaints for comparison with the exact expected text. One further
 * test checks the signing key file alone.
 */
#include "assets/Assets.h"
#include "core/Logger.h"
#include "devtools/build/Packer.h"
#include "devtools/build/Signing.h"
#include "engine/bundle/BundleFile.h"
#include "engine/bundle/TextAsset.h"
#include "engine/io/File.h"
#include "engine/io/LogListener.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "sample/Content.h"
#include "startup/BuildBundleMgr.h"
#include <gtest/gtest.h>
#include <malloc.h>
#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>
#endif

using namespace Game;
using namespace Engine;
using Way = Assets::Way;

namespace {
// Address sanitizer replaces malloc, so its own count is asked for instead of that of glibc.
std::size_t MemoryInUse() {
#if __has_feature(address_sanitizer)
    return __sanitizer_get_current_allocated_bytes();
#else
    return mallinfo2().uordblks;
#endif
}

std::vector<std::string> OpenNames() {
    std::vector<std::string> names;
    for (auto& bundle : Bundle::AllOpen()) names.push_back(bundle->Name());
    // Sorted, so that two lists can be compared whatever order the bundles were opened in.
    std::ranges::sort(names);
    return names;
}

// The listener holds a pointer to this object, so it must stay where it was made. The lines are
// declared first: they exist before the listener starts and go after it has stopped.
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
                      bundles = package + "/app!assets/Build/";

    void SetUp() override {
        Logger::SetLevel(static_cast<int>(Logger::Level::Error));
        // Cuts off "content/", which has 8 characters: "content/Scenes/Arena.scene" is written as
        // "Scenes/Arena.scene". The source path is relative, so the tests must run in the folder
        // that holds the sample content.
        for (auto& file : Folder::Files("content", "", Folder::Depth::All)) Write(file.substr(8), File::ReadText(file));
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
    Errors errors;
    Pack();
    Start();
    auto round = [] {
        for (auto name : {"Arena", "Garden"}) {
            ASSERT_TRUE(Content::ChangeScene(name));
            EXPECT_TRUE(Assets::Load<SceneObject>("Girl.prefab", Way::WithScene));
            for (int i = 0; i < 3; ++i) App::Step(1 / 30.0);
        }
    };
    // The first round fills whatever stays loaded for good. Only then are the names and the memory
    // noted, and 50 more rounds, which are 100 scene changes, must come back to exactly the same.
    round();
    const auto names = OpenNames();
    // Taken after names, whose own strings are thereby part of both measurements.
    const auto memory = MemoryInUse();
    for (int i = 0; i < 50; ++i) round();
    EXPECT_EQ(OpenNames(), names);
    EXPECT_EQ(MemoryInUse(), memory);
    EXPECT_EQ(Scene::Active()->Roots()[0]->Name(), "Prefabs/Block") << "a name is no reference";
    EXPECT_EQ(errors.All(), "");
    EXPECT_FALSE(Content::ChangeScene("Nowhere"));
    EXPECT_EQ(errors.All(), "There is no scene \"Nowhere\".");
}

// The failed fourth run must leave the package of the third, so the table New.txt that was added
// for the third is still found after the start.
TEST_F(Packed, AreMadeAnewOnlyForAnotherContent) {
    EXPECT_TRUE(Pack());
    EXPECT_FALSE(Pack());
    Write("Setting/New.txt", "table");
    EXPECT_TRUE(Pack());
    Write("Resources/Prefabs/girl.prefab", "{}"); // the same to a bundle
    EXPECT_THROW(Pack(), Engine::Error);
    Start();
    EXPECT_EQ(Assets::LoadText("New.txt"), "table");
    EXPECT_EQ(Assets::Load<TextAsset>("/Resources/tip", Way::Temp5)->Text(), "built in");
    EXPECT_EQ(Assets::Load<TextAsset>("Main.lua", Way::Temp5)->Text(), "return 1") << "the signature fits";
}

TEST_F(Packed, GiveNoneAndOneLineWhenDamaged) {
    struct Case {
        const char *bundle, *error;
        void (*damage)(const std::string& file);
    };
    const Case cases[] = {
        {"scenes/ssc_arena.u", "scenes/ssc_arena.u", [](const std::string& file) { File::Delete(file); }},
        {"scenes/ssc_arena.u", "scenes/ssc_arena.u, it is cut off",
         [](const std::string& file) {
             // Half of the file keeps the beginning intact, so the damage is a missing end.
             Bytes bytes = File::ReadBytes(file);
             bytes.resize(bytes.size() / 2);
             File::Write(file, bytes);
         }},
        {"lua.u", "lua.u, its maker hasn't signed for it",
         [](const std::string& file) {
             // This is a well-formed bundle with other content, so only the signature can tell
             // that it is wrong.
             BundleWriter forged("lua.u");
             forged.Add("Assets/_Game/LuaGen/Main.lua.txt", Text::BytesOf("return 2"));
             File::Write(file, forged.Finish());
         }},
    };
    for (const Case& one : cases) {
        // The damage is in the package, not in the content, so without the last argument Run would
        // see nothing to do and the next case would start with the damaged file.
        Packer::Run({content, package, base + "/signing.key", true});
        one.damage(bundles + one.bundle);
        const Errors errors;
        Start();
        // A missing lua.u doesn't keep the scene from opening, but the scene's own bundle does.
        // Comparing with a std::string compares the text, not the pointers.
        EXPECT_EQ(Content::ChangeScene("Arena"), one.bundle == std::string("lua.u"));
        EXPECT_EQ(errors.All(), std::string("--> Assets.LoadBundle missing bundle : ") + one.error);
        // Closes everything, so that the next case opens the bundles from disk again.
        Assets::Destroy();
        for (auto& bundle : Bundle::AllOpen()) bundle->Unload(true);
    }
}

// The first call makes the key, as there is no file yet, and the second must read the same one
// back. A file with only four hex digits is refused.
TEST(SigningKey, IsKeptForItsOwnerAndMustBeWhole) {
    const std::string file = Path::DataFolder() + "/keys/signing.key";
    const Bytes made = SigningKey::FromFile(file).Public();
    EXPECT_EQ(SigningKey::FromFile(file).Public(), made);
    File::Write(file, "0011");
    EXPECT_THROW(SigningKey::FromFile(file), Engine::Error);
}
} // namespace
