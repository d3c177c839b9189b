/*
 * Puts the asset loader, its cache and the unloading of bundles to the test with small packages
 * made up on the spot. Each test calls TestContent::Begin before it loads anything, and names the
 * errors it expects, or allows, to be logged. Asynchronous loads and timed unloads move on only as
 * Pass or StepFrames lets time run, so a test starts them, steps, and then looks at the open
 * bundles, the answers or the errors. Settings such as AssetsUnload::dontUnloadList and the loader
 * itself are static, hence shared by whatever runs within a test.
 */
#include "app/startup/App.h"
#include "engine/bundle/Resources.h"
#include "engine/bundle/TextAsset.h"
#include "engine/io/LogListener.h"
#include "engine/reflect/Call.h"
#include "engine/reflect/Type.h"
#include "engine/render/Sprite.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/account/Player.h"
#include "game/assets/AssetsUnload.h"
#include "game/assets/bundles/BundleEncrypt.h"
#include "game/config/records/Levels.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include "testing/TestContent.h"
#include <gtest/gtest.h>
#include <numeric>
#include <openssl/evp.h>
#include <random>

using namespace Game;
using namespace Engine;
using Way = Cache::Unload;

namespace {
// Short paths such as A.prefab are looked up below this folder; the first test checks that both
// forms give the same object.
const std::string prefabs = "Assets/_Game/AssetBundle/Prefabs/";

// Sorted, so that a test can compare with a fixed list whatever the order of opening.
std::vector<std::string> OpenNames() {
    std::vector<std::string> names;
    for (auto& bundle : Bundle::AllOpen()) names.push_back(bundle->Name());
    std::ranges::sort(names);
    return names;
}

void Pass(float seconds) { Testing::StepSeconds(seconds, 0.5); }

TEST(Assets, LoadsFromBundlesWithWhatTheyNeed) {
    Testing::ExpectError("gone.u");
    Testing::ExpectError("tables.u");
    Testing::ExpectError("dontupdate/d.u");
    Testing::ExpectError("None.prefab");
    Testing::ExpectError("before Assets.Initialize");
    // Each bundle gives its files first and then the bundles it needs. b.u and c.u need each
    // other, so loading has to cope with a circle; gone.u does not exist, which is logged but must
    // not stop A.prefab.
    TestContent::Begin({{"a.u", {{{prefabs + "A.prefab", R"({"name": "x"})"}}, {"b.u", "gone.u"}}},
                        {"b.u", {{{prefabs + "B.prefab", "{}"}}, {"c.u"}}},
                        {"c.u", {{{"Assets/_Game/SettingGen/Cartoon/C.txt", "text"}}, {"b.u"}}},
                        {"dontupdate/d.u", {{{prefabs + "D.prefab", "{}"}}, {}}},
                        {"tables.u", {{{"Assets/_Game/SettingGen/T.txt", "table"}}, {}}}});
    auto a = Assets::Load<SceneObject>("A.prefab", Way::Temp5);
    ASSERT_TRUE(a);
    EXPECT_EQ(a, Assets::Load<SceneObject>(prefabs + "A.prefab", Way::Temp5));
    EXPECT_EQ(OpenNames(), (std::vector<std::string>{"a.u", "b.u", "c.u"}));
    EXPECT_EQ(Assets::LoadText("Assets/_Game/Setting/Cartoon/C.txt"), "text");
    EXPECT_EQ(Assets::LoadText("T.txt"), "") << "old packages keep their tables in one bundle";
    EXPECT_FALSE(Assets::Load<SceneObject>("D.prefab", Way::Temp5));
    EXPECT_FALSE(Assets::Load<SceneObject>("None.prefab", Way::Temp5));
    // The same table that LoadText could not deliver still counts as existing.
    EXPECT_TRUE(Assets::Exists("Assets/_Game/Setting/T.txt"));
    auto isNeeded = [](const char* line) { return Assets::GetBundleRefInfo().find(line) != std::string::npos; };
    // b.u is needed by a.u and c.u, which makes 2; c.u is needed by b.u alone, which makes 1. Once
    // a.u is unloaded below, only c.u still counts for b.u.
    EXPECT_TRUE(isNeeded("abname:b.u, abRef:2, objRef:0\n") && isNeeded("abname:c.u, abRef:1, objRef:0\n"));

    Assets::UnloadBundleByPath(prefabs + "A.prefab", true);
    // Unloading with true takes the loaded assets along, so even a Ref that is still held turns
    // false.
    EXPECT_FALSE(a);
    EXPECT_TRUE(isNeeded("abname:b.u, abRef:1, objRef:0\n"));
    Assets::Destroy();
    EXPECT_FALSE(Assets::Load<SceneObject>("A.prefab", Way::Temp5));
}

// Whatever was loaded, failed, unloaded and left, the open bundles are those in use, and no others.
class RandomLoads : public testing::TestWithParam<bool> {};

// Runs everything twice: false makes an old package, true a new one.
INSTANTIATE_TEST_SUITE_P(Packages, RandomLoads, testing::Bool());

TEST_P(RandomLoads, LeaveExactlyTheBundlesOpenThatAreInUse) {
    Testing::AllowError("--> Assets.Load");
    Testing::AllowError(".prefab is null");
    Testing::AllowError("failed to load asset");
    Testing::AllowError(".prefab: JSON");
    constexpr int count = 12;
    // The fixed seed makes a failure repeatable. The remainder is used instead of a standard
    // distribution because the generator's numbers are the same with every library, while those of
    // the distributions are not.
    std::mt19937 random(7);
    // Gives 0 to n - 1. n must not be 0, which would divide by zero, so callers check for empty
    // lists first.
    auto any = [&](int n) { return static_cast<int>(random() % static_cast<unsigned>(n)); };
    auto path = [](int i) { return prefabs + std::to_string(i) + ".prefab"; };
    std::map<std::string, TestContent::Packed, std::less<>> bundles;
    for (int i = 0; i < count; ++i) {
        // The first bundle is named to match the "font" prefix, so it is the one that UnloadAll
        // may leave open.
        auto& bundle = bundles[i == 0 ? "font.u" : std::to_string(i) + ".u"];
        // Prefabs 4 and 9 are no valid JSON: their bundles open, but the asset in them fails to
        // load.
        bundle.files[path(i)] = i % 5 == 4 ? "broken" : "{}";
        // Up to two needs, drawn from 1 to i - 1, so there are no circles and nobody needs font.u.
        // Bundle 2 can only need 1.u, and the same need may be drawn twice.
        for (int n = any(3); n > 0 && i > 1; --n) bundle.needs.push_back(std::to_string(1 + any(i - 1)) + ".u");
    }
    const auto content = TestContent::Begin(bundles, GetParam());
    // Two bundles that can't be opened, one absent and one with senseless content, though others
    // may need them.
    File::Delete(Assets::Storage() + "3.u");
    File::Write(Assets::Storage() + "5.u", "no bundle");

    std::vector<std::pair<Ref<SceneObject>, std::string>> instances; // with the bundle that each of them holds
    std::vector<std::string> forced;                                 // closed although others need them
    // Stands for the game making an object from a prefab. It also serves as the callback of
    // asynchronous loads, so it may run long after the action that began them, and gets null when
    // a load failed.
    auto make = [&](const Ref<SceneObject>& source) {
        if (!source) return;
        const auto instance = Scene::Copy(source);
        Assets::AddObjectRef(source, instance);
        std::string held;
        // The holder is the open bundle that gives back this very object, not merely one of the
        // same name. If none does, held stays empty and the instance keeps nothing open in the
        // reckoning.
        for (auto& bundle : Bundle::AllOpen())
            if (bundle->Load<SceneObject>(prefabs + source->Name() + ".prefab") == source) held = bundle->Name();
        instances.emplace_back(instance, held);
    };
    // Works out which bundles should be open, from the cache and the living instances, and
    // compares them with those that are. The minute beforehand lets pending loads end and the
    // timed cache entries run out, so only WithScene and Never still count.
    auto check = [&](const char* when) {
        Pass(60);
        std::vector<std::string> used, open = OpenNames();
        // Follows the needs of a bundle down to the last. A lambda can't call itself by name, so
        // it is handed itself as the first argument. Names already noted end the descent, which
        // keeps the list free of doubles.
        auto use = [&](auto& self, const std::string& name, bool isRoot = false) -> void {
            if (std::ranges::find(used, name) != used.end()) return;
            // A closed bundle needs nothing; new packages list for each asset all that it needs.
            if (std::ranges::count(forced, name) > 0 && std::ranges::count(open, name) == 0 && (isRoot || !GetParam()))
                return;
            used.push_back(name);
            if (!GetParam() && (name == "3.u" || name == "5.u")) return; // never opened, so they need nothing
            for (auto& need : content->bundles.at(name).needs) self(self, need);
        };
        for (auto& [name, entry] : Assets::GetBundles()->contents)
            if (entry.data && (entry.way == Way::WithScene || entry.way == Way::Never)) use(use, name, true);
        // Destroyed instances remain in the list but test false, and those that gave up their
        // claim have an empty name.
        for (auto& [instance, held] : instances)
            if (instance && !held.empty()) use(use, held, true);
        // Whether a forcibly closed bundle is open again depends on later loads, so it is left out
        // on both sides. 3.u and 5.u may well be needed, but can't appear among the open ones.
        std::erase_if(
            used, [&](auto& name) { return name == "3.u" || name == "5.u" || std::ranges::count(forced, name) > 0; });
        std::erase_if(open, [&](auto& name) { return std::ranges::count(forced, name) > 0; });
        std::ranges::sort(used);
        EXPECT_EQ(open, used) << when;
        // A failed load must not leave an entry without an asset in the cache.
        for (auto& [name, entry] : Assets::GetBundles()->contents) EXPECT_TRUE(entry.data) << name;
    };
    for (int round = 0; round < 30; ++round) {
        for (int n = 0; n < 15; ++n) {
            const int i = any(count);
            const Way way = static_cast<Way>(any(3));
            // The cases serve as weights: three of eight numbers lead to the doubled asynchronous
            // load, one to each of the others.
            switch (any(8)) {
            case 0:
                make(Assets::Load<SceneObject>(path(i), way));
                break;
            case 1:
            case 2:
            case 3: // the same one at once, twice
                for (int twice = 0; twice < 2; ++twice)
                    Start(Assets::ins->LoadAssetAsync<SceneObject>(path(i), Assets::Then<SceneObject>(make), way));
                break;
            case 4:
                Start(Assets::ins->LoadBundleAsync(std::to_string(i) + ".u", path(i), way));
                break;
            case 5:
                // Goes on only when the draw is 0, which keeps forced closing rare: a third of
                // this case, or one action in 24.
                if (any(3)) break;
                forced.push_back(content->GetBundleNameByFileName(path(i)));
                Assets::UnloadBundleByPath(path(i), any(2));
                break;
            case 6:
                for (auto& [instance, held] : instances)
                    if (any(2)) Scene::Destroy(instance);
                break;
            default:
                if (!instances.empty()) {
                    auto& [instance, held] = instances[any(int(instances.size()))];
                    // The instance gives up its claim on the bundle but lives on, so its entry
                    // must no longer count in check.
                    Assets::DecObjectRef(instance);
                    held.clear();
                }
                // Among the actions only this one lets time pass, 0 to 3 seconds, so the others
                // can meet loads that are still under way.
                Pass(any(4));
            }
        }
        if (any(2)) check("in a scene");
        Pass(20); // what is still loading makes instances, too
        for (auto& [instance, held] : instances) Scene::DestroyNow(instance);
        instances.clear();
        AssetsUnload::UnloadAll();
        // After UnloadAll no forcibly closed bundle is in doubt any more, and the next round can
        // count them all again.
        forced.clear();
        const auto left = OpenNames();
        // font.u may be open or not, depending on whether the round loaded it; any other name is a
        // leak.
        EXPECT_TRUE(left.empty() || left == std::vector<std::string>{"font.u"}) << Text::Join(left, " ");
    }
}

TEST(Assets, ScriptsNeedASignature) {
    Testing::ExpectError("code.u");
    // A fresh key pair for each run: the public half goes to BundleTrust, the private half signs
    // the list below.
    const auto key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"),
                                                                         EVP_PKEY_free);
    // A raw Ed25519 public key has 32 bytes and a signature 64. OpenSSL reads size as the room in
    // the buffer and writes back the length used, so it has to be set again before signing.
    std::size_t size = 32;
    Bytes publicKey(size), list(64);
    EVP_PKEY_get_raw_public_key(key.get(), publicKey.data(), &size);
    BundleTrust::SetKey(publicKey);

    TestContent::Begin({{"code.u", {{{"Assets/_Game/LuaGen/Main.lua.txt", "return 1"}}, {}}}}, true);
    EXPECT_FALSE(Assets::Load<TextAsset>("Main.lua", Way::Temp5));
    // The list has a serial line, then for each bundle its SHA-256 in lower-case hex, a space and
    // the name.
    const std::string text = "serial 1\n" + Text::HexLower(Sha256OfFile(Assets::Storage() + "code.u")) + " code.u\n";
    const auto context = std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)>(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    // Ed25519 does its own hashing, so OpenSSL wants no digest here and signs the whole text in
    // one call.
    EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, key.get());
    size = list.size();
    EVP_DigestSign(context.get(), list.data(), &size, Text::BytesOf(text).data(), text.size());
    // The file is the 64 bytes of the signature followed by the text it covers.
    list.insert(list.end(), text.begin(), text.end());
    File::Write(Assets::Storage() + std::string(BundleTrust::FileName), list);
    // The bundle is the same as before; only the signed list has been added, and the earlier
    // refusal must not stick.
    EXPECT_TRUE(Assets::Load<TextAsset>("Main.lua", Way::Temp5));

    AssetsUnload::dontUnloadList.clear();
    AssetsUnload::UnloadAll();
    // A well-formed bundle under the listed name, but its hash differs from the signed one. The
    // unloading before it matters, since a bundle still open could answer without the file being
    // read.
    BundleWriter forged("code.u");
    forged.Add("Assets/_Game/LuaGen/Main.lua.txt", Text::BytesOf("return 2"));
    File::Write(Assets::Storage() + "code.u", forged.Finish());
    EXPECT_FALSE(Assets::Load<TextAsset>("Main.lua", Way::Temp5));
}

TEST(Assets, UnscramblesAndIgnoresNamesThatLeadOutside) {
    Testing::ExpectError("setting.u");
    Testing::ExpectError("../x.u");
    const auto content = TestContent::Begin({{"setting.u", {{{"Assets/_Game/SettingGen/T.txt", "table"}}, {}}}});
    EXPECT_EQ(Assets::LoadText("T.txt"), "table");
    // The "setting" prefix would otherwise keep setting.u open, and the asynchronous load would
    // not have to open and unscramble it anew.
    AssetsUnload::dontUnloadList.clear();
    AssetsUnload::UnloadAll();
    Ref<TextAsset> table;
    Start(Assets::ins->LoadAssetAsync<TextAsset>(
        "T.txt", Assets::Then<TextAsset>([&](Ref<TextAsset> found) { table = found; }), Way::Temp5));
    Pass(1);
    EXPECT_TRUE(table);
    AssetsUnload::UnloadAll();
    BundleEncrypt::Encrypt(Path::DataFolder()); // back to the plain form
    // Loading unscrambles this bundle in any case, which spoils a file that is already plain.
    EXPECT_EQ(Assets::LoadText("T.txt"), "");
    // Lists a bundle whose name climbs out of the data folder. A real file is put there, so that
    // its absence can't be what stops the load, and it has to be deleted by hand afterwards.
    content->bundles["../x.u"].files["Assets/X.txt"] = "";
    File::Write(Path::DataFolder() + "/../x.u", File::ReadBytes(Path::DataFolder() + "/setting.u"));
    EXPECT_FALSE(Assets::Load<TextAsset>("Assets/X.txt", Way::Temp5));
    File::Delete(Path::DataFolder() + "/../x.u");

    // Unscrambling twice must give back the input, at every length from 0 to 39. Up to 6 bytes it
    // must change nothing at all.
    for (std::size_t size = 0; size < 40; ++size) {
        Bytes bytes(size);
        // Counting up makes every byte different, so a misplaced one shows.
        std::iota(bytes.begin(), bytes.end(), 0);
        Bytes twice = bytes;
        BundleEncrypt::Decrypt(twice);
        EXPECT_TRUE(size > 6 || twice == bytes);
        BundleEncrypt::Decrypt(twice);
        EXPECT_EQ(twice, bytes);
    }
}

TEST(Assets, ReadFilesOnlyWhereTheyMay) {
    Testing::ExpectError("failed to load asset");
    Testing::ExpectError("can not load file");
    TestContent::Begin({});
    const std::string data = Path::DataFolder() + "/";
    Folder::Create(data + "tables");
    // One file inside the folder for local tables and one just beside it, so that the refusals
    // below concern files that do exist.
    File::Write(data + "tables/T.txt", "local");
    File::Write(data + "secret.txt", "secret");
    Assets::LocalTables = data + "tables";
    EXPECT_EQ(Assets::LoadText("T.txt"), "") << "a client";
    // Local tables need both a server and IsOpenGM. The two are switched on one after the other,
    // to show that the first alone is not enough.
    Engine::App::SetServer(true);
    EXPECT_EQ(Assets::LoadText("T.txt"), "") << "no developer";
    Online::FightConfig::IsOpenGM = true;
    EXPECT_EQ(Assets::LoadText("Assets/_Game/Setting/T.txt"), "local");
    // Seen from the tables folder this is secret.txt in the data folder, which is there but out of
    // bounds for tables.
    EXPECT_EQ(Assets::LoadText("../secret.txt"), "");

    const Method& load = *TypeOf<Assets>().FindMethod("LoadFile"); // as scripts call it
    // LoadFile has wider bounds than LoadText: anything within the data folder, so secret.txt is
    // allowed here.
    EXPECT_EQ(Invoke(load, nullptr, std::vector<Value>{data + "secret.txt"}).Text(), "secret");
    // The first path begins with the data folder but ends up beside it: one step up leaves tables,
    // the next the data folder. Comparing the beginning of the unresolved path would let it
    // through.
    for (const std::string& outside : {data + "tables/../../x", std::string("/etc/hostname")})
        EXPECT_EQ(Invoke(load, nullptr, std::vector<Value>{outside}).Text(), "");
}

TEST(Assets, TellOfTemplatesThatWereNotPreloaded) {
    TestContent::Begin({});
    const Ref<TextAsset> asset = new TextAsset;
    // From here to the interface below, sets the stage for the warning: a player who is not
    // offline, on a map of type Online, with the fight interface present.
    Player::me = std::make_shared<Player>();
    const auto object = Scene::New("Map");
    Game::App::isInited = true; // or the map would begin the entry flow
    Map::current = object->Add<Map>();
    Map::current->info = std::make_shared<MapInfo>();
    Map::current->info->type = "Online";
    UIFightInterface::Current = std::make_shared<UIFightInterface>();
    // Twenty misses are tolerated in silence. The UI path after them is not counted, or the next
    // monster would be reported as 22 instead of 21.
    for (int i = 0; i < 20; ++i) Assets::CheckPath("Monster/a.prefab", asset);
    Assets::CheckPath("UI/a.prefab", asset);
    EXPECT_EQ(Assets::ResWarning, "");
    Assets::CheckPath("Monster/a.prefab", asset);
    EXPECT_NE(Assets::ResWarning.find("<color=red>21</color>"), std::string::npos);
    Assets::TryShowResWarning();
    EXPECT_EQ(Assets::ResWarning, "") << "told once";
    // Offline play is exempt: the miss that follows leaves the count at 0.
    Player::me->isOffline = true;
    Assets::CheckPath("Monster/a.prefab", asset);
    EXPECT_EQ(Assets::PreloadFileMissingCount, 0);
}

TEST(Cache, LetsGoOfWhatWasNotUsedForItsTime) {
    TestContent::Begin({});
    const auto cache = Scene::New("x")->Add<Cache>();
    std::vector<std::string> gone;
    cache->onUnload.Add([&](std::string key, Ref<Object>, bool) { gone.push_back(key); });
    const Ref<Object> asset = new TextAsset;
    for (auto [key, way] :
         {std::pair("5", Way::Temp5), {"10", Way::Temp10}, {"scene", Way::WithScene}, {"used", Way::Temp5}})
        cache->Add(key, asset, way);
    // At 4 seconds "used" is asked for, which moves its end from 5 to 9. So "5" is gone at 5.5
    // seconds, and by 10.5 "used" has gone at 9 and "10" at 10, in that order.
    Pass(4);
    EXPECT_FALSE(cache->Get<SceneObject>("used")) << "another class, but a use";
    Pass(1.5f);
    EXPECT_EQ(gone, std::vector<std::string>{"5"});
    Pass(5);
    EXPECT_EQ(gone, (std::vector<std::string>{"5", "used", "10"}));
    // "5" has already left the cache, so there is nothing to modify.
    EXPECT_FALSE(cache->ModifyUnload("5", Way::Never));
    EXPECT_TRUE(cache->ModifyUnload("scene", Way::Temp5));
    cache->Del("scene");
    // The second Del finds no entry and must not report again: "5", "used", "10" and "scene" make
    // 4.
    cache->Del("scene");
    EXPECT_EQ(gone.size(), 4u);
}

TEST(Assets, TellOnceOfABundleThatCantBeOpened) {
    Testing::ExpectError("hall.u");
    Testing::ExpectError("not countains bundle : setting.u");
    // hall.u holds a scene and a prefab, so that all three ways of loading run into the same bad
    // bundle.
    TestContent::Begin({{"hall.u", {{{"Assets/Hall.scene", "[]"}, {prefabs + "Hall.prefab", "{}"}}, {}}},
                        {"other.u", {{{prefabs + "Other.prefab", "{}"}}, {}}},
                        {"setting.u", {{{"Assets/_Game/SettingGen/T.txt", "table"}}, {}}}});
    Logger::SetLevel(static_cast<int>(Logger::Level::Error));
    Online::FightConfig::IsShowLog = false;
    std::vector<std::string> errors;
    const Log::Listener listener([&](std::string_view text, auto, Log::Kind kind) {
        if (kind == Log::Kind::Error) errors.emplace_back(text);
    });
    const std::string file = Assets::Storage() + "hall.u";
    Bytes half = File::ReadBytes(file);
    half.resize(half.size() / 2);
    // Stays loaded throughout, because the second case puts a copy of other.u in place of hall.u,
    // and that must not disturb the real one.
    const auto other = Assets::Load<SceneObject>("Other.prefab", Way::WithScene);
    // hall.u is in turn cut in half, replaced by another bundle, and deleted, which is what the
    // empty bytes stand for. Beside each is a piece of text that the error must contain.
    const std::pair<Bytes, const char*> cases[] = {{half, "it is cut off"},
                                                   {File::ReadBytes(Assets::Storage() + "other.u"), "other.u"},
                                                   {{}, "missing bundle : hall.u"}};
    for (auto& [bytes, reason] : cases) {
        bytes.empty() ? File::Delete(file) : File::Write(file, bytes);
        int answers = 0;
        // An asset adds 100 and a null adds 1, so a sum of exactly 1 means one answer, without a
        // result. No answer gives 0, two give 2.
        auto take = [&](const auto& found) { answers += found ? 100 : 1; };
        const std::function<void()> loads[] = {
            [&] {
                Start(Assets::LoadSceneBundleSync("hall.u", "Assets/Hall.scene", Assets::Then<Bundle>(take), {},
                                                  nullptr, Way::WithScene));
            },
            [&] { take(Assets::Load<SceneObject>("Hall.prefab", Way::Temp5)); },
            [&] {
                Start(Assets::ins->LoadAssetAsync<SceneObject>("Hall.prefab", Assets::Then<SceneObject>(take),
                                                               Way::Temp5));
            }};
        for (auto& load : loads) {
            answers = 0;
            errors.clear();
            load();
            // Gives the asynchronous loads time to answer; it also brings out a second answer or
            // error, should there be one.
            Pass(1);
            EXPECT_EQ(answers, 1);
            EXPECT_EQ(errors.size(), 1u) << Text::Join(errors, "\n");
            EXPECT_NE(Text::Join(errors, "\n").find(reason), std::string::npos) << Text::Join(errors, "\n");
        }
    }
    EXPECT_TRUE(other) << "its bundle stays open";

    // setting.u must not be spared here: while it is open, the deleted file would go unnoticed.
    AssetsUnload::dontUnloadList.clear();
    AssetsUnload::UnloadAll();
    File::Delete(Assets::Storage() + "setting.u");
    errors.clear();
    EXPECT_EQ(Assets::LoadText("T.txt"), "");
    EXPECT_EQ(errors, std::vector<std::string>{"--> Dir.storage not countains bundle : setting.u"});
}

// An update replaces the loader while others wait for it.
TEST(Assets, AnswerLoadsThatOutliveTheLoader) {
    Testing::ExpectError("b.u for packed sprite");
    Testing::ExpectError("none.prefab");
    Testing::ExpectError("B.png");
    // The loader goes away right after the requests, then one frame and then two frames into them,
    // to catch the loads at different stages.
    for (int frames = 0; frames < 3; ++frames) {
        TestContent::Begin({{"a.u", {{{prefabs + "A.prefab", "{}"}}, {"b.u"}}},
                            {"b.u", {{{"Assets/_Game/AssetBundle/Textures/UI/B/B.png", "picture"}}, {}}}});
        int answers = 0;
        auto take = [&](const auto&) { ++answers; };
        // Three requests with different fates: a prefab that exists, one that does not, and a
        // sprite that is not in its bundle.
        for (auto path : {"A.prefab", "none.prefab"})
            Start(Assets::ins->LoadAssetAsync<SceneObject>(path, Assets::Then<SceneObject>(take), Way::Temp5));
        Start(Assets::ins->LoadAssetAsync<Sprite>("UI/B/x.png", Assets::Then<Sprite>(take), Way::Temp5));
        Testing::StepFrames(frames, 0.1);
        Assets::Destroy();
        // Takes the bundles away from the waiting loads as well, so they can't finish on what
        // happened to be open.
        for (auto& bundle : Bundle::AllOpen()) bundle->Unload(true);
        Pass(2);
        // Every callback runs exactly once, with or without a result, or the caller would wait
        // forever.
        EXPECT_EQ(answers, 3) << frames;
        EXPECT_EQ(OpenNames(), std::vector<std::string>()) << frames;
    }
}

TEST(Assets, ScenesLoadWithTheirBundles) {
    Testing::ExpectError("gone.u");
    TestContent::Begin({{"hall.u", {{{"Assets/Hall.scene", R"([{"name": "Door"}])"}}, {"wood.u", "gone.u"}}},
                        {"wood.u", {{{prefabs + "Wood.prefab", "{}"}}, {}}}});
    std::vector<std::string> loaded;
    std::vector<float> progress;
    Ref<Bundle> bundle;
    auto load = [&](const std::string& name) {
        Start(Assets::LoadSceneBundleSync(
            name, "Assets/Hall.scene", Assets::Then<Bundle>([&](Ref<Bundle> b) { bundle = b; }),
            Callback<void(float)>([&](float p) { progress.push_back(p); }), &loaded, Way::WithScene));
    };
    // An unknown bundle brings neither progress nor a bundle, and adds no name to the list checked
    // further down.
    load("none.u");
    EXPECT_TRUE(progress.empty() && !bundle);
    load("hall.u");
    ASSERT_TRUE(bundle);
    // The list is still empty from the failed attempt, so the single 1 belongs to hall.u.
    EXPECT_EQ(progress, std::vector<float>{1});
    // The scene's own bundle comes first, then its needs in their listed order, even gone.u, which
    // could not be opened.
    EXPECT_EQ(loaded, (std::vector<std::string>{"hall.u", "wood.u", "gone.u"}));
    EXPECT_TRUE(Assets::CheckBundleRef("wood.u"));
    // With hall.u open the scene is found by its bare name, and Door comes from the JSON packed
    // above.
    EXPECT_TRUE(Scene::LoadNow("Hall") && Scene::Find("Door"));
}
} // namespace
