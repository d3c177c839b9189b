/*
 * Tests bundles and built-in assets: what a path and a type find, how broken data is refused, and
 * how long objects live after their bundle. Pack builds the bundles in memory, and the types below
 * are registered so that JSON inside them can name these classes and fields. Requests do their
 * work within App::Step, so a test steps the app before it looks at their results. Refs turn null
 * when their object is destroyed, which many checks rely on.
 */
#include "engine/bundle/AssetKind.h"
#include "engine/bundle/Bundle.h"
#include "engine/bundle/BundleFile.h"
#include "engine/bundle/BundleManifest.h"
#include "engine/bundle/Resources.h"
#include "engine/bundle/TextAsset.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/routine/Routine.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "testing/Log.h"
#include <gtest/gtest.h>

using namespace Engine;

namespace {
struct Song {
    std::string title;
    float beats = 0;
    DESCRIBE(Song, (), title, beats)
};

struct Songs : DataAsset {
    std::shared_ptr<std::vector<Song>> songs;
    Ref<TextAsset> note;
    DESCRIBE(Songs, (DataAsset), songs, note)
};

// Can point at its own prefab and at another one, which gives the unloading test both a cycle and
// a chain of references.
struct Board : Component {
    Ref<TextAsset> text;
    Ref<SceneObject> self, other;
    DESCRIBE(Board, (Component), text, self, other)
};
REGISTER(Song, Songs, Board)

// Pictures come with a list of the sprites on them.
struct Sheet : Asset {
    DESCRIBE(Sheet, (Asset))
};

struct Piece : Asset {
    explicit Piece(std::string name = {}) : Asset(std::move(name)) {}
    DESCRIBE(Piece, (Asset))
};
REGISTER(Sheet, Piece)
const AssetKind sheets({".sheet"}, &TypeOf<Sheet>, [](AssetFile&) -> Ref<Object> { return new Sheet; });
// Has the same ending as sheets, so the wanted type decides between them. The list "ok,no" adds
// the parts ok and no, while the piece returned is named after the file.
const AssetKind pieces({".sheet"}, &TypeOf<Piece>, [](AssetFile& file) -> Ref<Object> {
    for (auto& name : Text::Split(Text::FromBytes(file.Beside(".pieces")), ",")) file.AddPart(new Piece(name));
    return new Piece(file.name);
});

using Files = std::vector<std::pair<std::string, std::string>>;

Bytes Pack(const std::string& name, const Files& files) {
    BundleWriter writer(name);
    for (auto& [path, text] : files) writer.Add(path, Text::BytesOf(text));
    return writer.Finish();
}

TEST(Bundle, GivesAssetsByPathAndKind) {
    const std::string file = Path::DataFolder() + "/ui.u";
    Bytes bytes = Pack("scenes/ui.u", {{"Assets/B/Note.txt", "\xEF\xBB\xBFhi\r\n"},
                                       {"Assets/A/Long.lua", std::string(5000, 'x')},
                                       {"Assets/A/Icons.sheet", "picture"},
                                       {"Assets/A/Icons.sheet.pieces", "ok,no"}});
    const Bytes before(7, 1); // a bundle may begin anywhere in its file
    bytes.insert(bytes.begin(), before.begin(), before.end());
    File::Write(file, bytes);
    auto bundle = Bundle::Open(file, 0, 7);
    ASSERT_TRUE(bundle);
    EXPECT_EQ(bundle->Name(), "scenes/ui.u");
    EXPECT_EQ(bundle->Paths(), (std::vector<std::string>{"assets/b/note.txt", "assets/a/long.lua",
                                                         "assets/a/icons.sheet", "assets/a/icons.sheet.pieces"}));
    EXPECT_EQ(Bundle::Open(file, 0, 7), bundle) << "one that is open is answered itself";
    File::Delete(file); // it stays readable

    auto note = bundle->Load<TextAsset>("assets/b/NOTE.txt");
    ASSERT_TRUE(note);
    // The name keeps the case it was packed with, though Paths answers in lower case and the
    // request used another.
    EXPECT_EQ(note->Name(), "Note");
    EXPECT_EQ(note->Text(), "hi\r\n");
    // Text drops the three bytes of the byte order mark, but Bytes keeps them: 3 + 4 = 7.
    EXPECT_EQ(note->Bytes().size(), 7u);
    EXPECT_EQ(bundle->Load<TextAsset>("Assets/B/Note.txt"), note) << "a shared object";
    EXPECT_EQ(bundle->Load<TextAsset>("Assets/A/Long.lua")->Bytes().size(), 5000u);
    EXPECT_FALSE(bundle->Load<TextAsset>("Assets/A/Icons.sheet")) << "another kind";
    EXPECT_FALSE(bundle->Load<TextAsset>("Assets/none.txt"));
    EXPECT_TRUE(bundle->Load<Sheet>("Assets/A/Icons.sheet"));
    EXPECT_EQ(bundle->Load<Piece>("Assets/A/Icons.sheet")->Name(), "Icons");
    // LoadAll gives just the parts here, without the piece Icons that Load answers.
    auto parts = bundle->LoadAll<Piece>("Assets/A/Icons.sheet");
    ASSERT_EQ(parts.size(), 2u);
    EXPECT_EQ(parts[1]->Name(), "no");
}

TEST(Bundle, RefusesBrokenFiles) {
    Testing::AllowError("asset ");
    Testing::ExpectError("can't be opened");
    // Covers both forms of storage: 9 bytes are too few to compress, while 900 equal ones shrink
    // far below their limit of 840.
    const Bytes good = Pack("a.u", {{"a.txt", "some text"}, {"b.txt", std::string(900, 'b')}});
    auto opens = [](Bytes bytes, std::uint32_t crc = 0) {
        testing::internal::CaptureStderr();
        auto bundle = Bundle::Open(std::move(bytes), crc);
        const std::string log = testing::internal::GetCapturedStderr();
        EXPECT_EQ(std::ranges::count(log, '\n'), bundle ? 0 : 1) << log;
        if (bundle) {
            testing::internal::CaptureStderr(); // a forged asset gives none or a text, never a crash
            for (auto& path : bundle->Paths()) bundle->Load<TextAsset>(path);
            testing::internal::GetCapturedStderr();
            bundle->Unload(true);
        }
        // Unload(true) has turned bundle null by now, so for one that opened, the empty log is
        // what gives true.
        return bool(bundle) || log.empty();
    };
    EXPECT_TRUE(opens(good));
    // A checksum of 0, the default, isn't compared; another one has to match.
    EXPECT_TRUE(opens(good, BundleFile(good).Crc()));
    EXPECT_FALSE(opens(good, 5));
    for (std::size_t length = 0; length < good.size(); ++length)
        EXPECT_FALSE(opens({good.begin(), good.begin() + std::ptrdiff_t(length)})) << length;
    for (std::size_t at = 0; at < 110; ++at)
        for (std::uint8_t value : {0x00, 0x7f, 0xff}) {
            Bytes forged = good;
            forged[at] = value;
            // The result isn't checked, as some changes do no harm: a zero written over the upper
            // bytes of the version, which are 0 already, leaves a good bundle.
            opens(forged);
        }
    testing::internal::CaptureStderr();
    EXPECT_FALSE(Bundle::Open("/nowhere/x.u"));
    EXPECT_NE(testing::internal::GetCapturedStderr().find("/nowhere/x.u"), std::string::npos);
}

TEST(Bundle, UnloadsWithAndWithoutItsObjects) {
    const Bytes bytes = Pack("a.u", {{"a.txt", "a"}, {"b.txt", "b"}, {"t.prefab", R"({"children": [{"name": "x"}]})"}});
    auto bundle = Bundle::Open(bytes);
    auto a = bundle->Load<TextAsset>("a.txt");
    auto child = bundle->Load<SceneObject>("t.prefab")->Child("x");
    bundle->Unload(true);
    EXPECT_FALSE(bundle || a || child);
    EXPECT_TRUE(Bundle::AllOpen().empty());

    bundle = Bundle::Open(bytes);
    a = bundle->Load<TextAsset>("a.txt");
    // Only the number is kept, so no Ref here holds b, and ById can still tell whether it exists.
    const int b = bundle->Load<TextAsset>("b.txt").Id();
    Resources::Unload(a);
    EXPECT_FALSE(a);
    a = bundle->Load<TextAsset>("a.txt");
    bundle->Unload(false);
    EXPECT_TRUE(!bundle && a);
    EXPECT_EQ(a->Text(), "a");
    // Unload(false) leaves even b, which nobody holds; it takes UnloadUnused and the next step to
    // end it.
    EXPECT_TRUE(Scene::ById(b));
    Resources::UnloadUnused();
    App::Step(0.1);
    EXPECT_TRUE(a) << "someone holds it";
    EXPECT_FALSE(Scene::ById(b));
}

TEST(Bundle, EndsUnusedAssetsThatHoldEachOther) {
    auto bundle = Bundle::Open(
        Pack("a.u", {{"note.txt", "a"},
                     {"inner.prefab", R"({"components": [{"type": "Board", "self": ".", "text": "note.txt"}]})"},
                     {"outer.prefab", R"({"components": [{"type": "Board", "other": "inner.prefab"}]})"},
                     {"songs.asset", R"({"type": "Songs", "songs": [{"title": "One"}], "note": "note.txt"})"}}));
    auto outer = bundle->Load<SceneObject>("outer.prefab");
    auto songs = bundle->Load<Songs>("songs.asset");
    ASSERT_TRUE(outer && songs);
    auto list = songs->songs;
    EXPECT_EQ(list->at(0).title, "One");
    // Numbers instead of Refs, since a Ref would keep the assets alive. In order: the songs, the
    // outer prefab, the inner one, the note.
    const int ids[] = {songs.Id(), outer.Id(), outer->Get<Board>()->other.Id(), songs->note.Id()};
    auto left = [&] {
        auto request = Resources::UnloadUnused();
        EXPECT_FALSE(request->Done());
        App::Step(0.1);
        EXPECT_TRUE(request->Done());
        return std::ranges::count_if(ids, [](int id) { return bool(Scene::ById(id)); });
    };
    EXPECT_EQ(left(), 4);
    songs = nullptr;
    EXPECT_EQ(left(), 3) << "the note is also used by the prefab";
    // Holds a component only, yet the inner prefab and the note it uses stay, which makes 2.
    Ref<Component> part = outer->Get<Board>()->other->Get<Board>();
    outer = nullptr;
    EXPECT_EQ(left(), 2) << "a part of a prefab holds all of it";
    part = nullptr;
    // The inner prefab still points at itself through self, so references among unused assets
    // don't count as use.
    EXPECT_EQ(left(), 0);
    EXPECT_EQ(list->size(), 1u);
}

TEST(Bundle, AManifestOutlivesItsBundle) {
    // An empty hash keeps its bundle in Names but gives nullopt from HashOf, just like a bundle
    // that isn't listed.
    auto bundle = Bundle::Open(
        Pack("m", {{"m.asset", R"({"type": "Engine.BundleManifest", "hashes": {"a.u": "12ab", "b.u": ""}})"}}));
    auto manifest = bundle->Load<BundleManifest>("m.asset");
    bundle->Unload(false);
    ASSERT_TRUE(manifest);
    EXPECT_EQ(manifest->Names(), (std::vector<std::string>{"a.u", "b.u"}));
    EXPECT_EQ(manifest->HashOf("a.u"), "12ab");
    EXPECT_FALSE(manifest->HashOf("b.u") || manifest->HashOf("c.u"));
}

TEST(Bundle, RequestsAreDoneInALaterFrame) {
    Testing::ExpectError("/nowhere can't be opened");
    File::Write(Path::DataFolder() + "/a.u", Pack("a.u", {{"a.txt", "a"}}));
    auto open = Bundle::OpenLater(Path::DataFolder() + "/a.u"), none = Bundle::OpenLater("/nowhere");
    std::string text;
    // The lambda captures nothing, as it is gone after this statement while the routine goes on.
    // The request is copied into the routine, but text is a reference and has to outlive it.
    Start([](auto request, std::string& to) -> Routine {
        co_await request;
        auto asset = request->result->template LoadLater<TextAsset>("a.txt");
        co_await asset;
        to = asset->result->Text();
    }(open, text));
    EXPECT_FALSE(open->Done());
    App::Step(0.1);
    EXPECT_TRUE(open->Done() && none->Done() && open->result && !none->result);
    // The routine asks for the asset only once the bundle is open, so that load needs a second
    // frame.
    EXPECT_EQ(text, "");
    App::Step(0.1);
    EXPECT_EQ(text, "a");
}

TEST(Resources, AreFoundWithoutTheirEnding) {
    const std::string app = Path::DataFolder() + "/app";
    Folder::Create(app + "/Resources/Prefabs");
    Folder::Create(app + "/Scenes");
    File::Write(app + "/Resources/tips.json", "{}");
    File::Write(app + "/Resources/Prefabs/Box.prefab", R"({"layer": 5})");
    File::Write(app + "/Scenes/Empty.scene", "[]");
    Path::SetFolders({.app = app});
    EXPECT_EQ(Resources::Load<TextAsset>("tips")->Text(), "{}");
    EXPECT_EQ(Resources::Load<SceneObject>("Prefabs/Box")->Layer(), 5);
    // Prefabs/Box is there, but as a prefab, whose ending isn't among those of TextAsset.
    EXPECT_FALSE(Resources::Load<TextAsset>("Prefabs/Box"));
    EXPECT_FALSE(Resources::Load<TextAsset>("../Scenes/Empty"));

    // The bundle only has to be open for LoadNow to find its scene by name; the template in it
    // comes from the app's Resources.
    auto scenes = Bundle::Open(Pack("s.u", {{"Assets/Hall.scene", R"([{"name": "Box", "template": "Prefabs/Box"}])"}}));
    auto hall = Scene::LoadNow("Hall");
    ASSERT_TRUE(hall);
    // A scene from a bundle has -1, while Empty, from the app's Scenes folder, has 0.
    EXPECT_EQ(hall->Index(), -1);
    EXPECT_EQ(Scene::Find("Box")->Layer(), 5);
    auto empty = Scene::LoadNow("Empty");
    EXPECT_TRUE(empty && empty->Index() == 0 && !Scene::Find("Box"));
}
} // namespace
