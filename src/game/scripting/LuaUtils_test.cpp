/*
 * Calls the script functions from Lua, as the game's scripts do, and checks what they leave
 * behind. Each test walks a table of rows: a statement to run, which may be empty, and an
 * expression that must then hold. The rows of a table share Lua's globals, so a later row may use
 * what an earlier one stored, and their order matters. The first test is about LuaUtils, the
 * second about Game.Utils.
 */
#include "engine/device/Device.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "game/assets/AssetCache.h"
#include "testing/GameTest.h"

using namespace Engine;

class LuaUtilsTest : public Testing::GameTest {
  protected:
    void SetUp() override {
        StartAllSystems();
        // LoadMaterial goes through AssetCache, so the cache is set up before any row runs.
        Game::AssetCache::Init();
    }
};

// Each line is one call as scripts make it, and what must hold afterwards.
TEST_F(LuaUtilsTest, EachMethodDoesItsJob) {
    std::string opened;
    // Notes the address in place of a real browser; the check after the loop compares it with the
    // one in the last row.
    Device::WhenAddressOpens().Add([&](std::string address) {
        opened = std::move(address);
        return true;
    });
    // The renderer is for the SetRendererSprite row, which adds none itself. The two children are
    // for the ClearChild row: the count of 0 at the end shows that both went.
    const auto box = Scene::New("Box");
    box->Add<SpriteRenderer>();
    for (const char* child : {"A", "B"}) Scene::New(child, box);
    RunLua("LU, box = Game.LuaUtils, Engine.Scene.Find('Box')");
    // The row that sets prefab and copy must stay ahead of the one that destroys the copy.
    const std::pair<const char*, const char*> cases[] = {
        {"", "#LU.CreateIntList() == 0 and #LU.CreateUIntList() == 0 and LU.CreateStringDictionary() ~= nil"},
        {"", "LU.LoadText('team.txt'):find('Mira') ~= nil"},
        {"", "LU.LoadMaterial('Assets/FastShadow/Materials/yinying.mat') ~= nil"},
        {"sprite = LU.GetSprite('Assets/_Game/AssetBundle/Textures/BG/bg_loading01.png')", "sprite ~= nil"},
        {"LU.SetRendererSprite(box, 'Assets/_Game/AssetBundle/Textures/BG/bg_loading01.png')",
         "box:Get('Engine.SpriteRenderer').sprite ~= nil"},
        {"LU.RemoveSprite('Assets/_Game/AssetBundle/Textures/BG/bg_loading01.png')  "
         "LU.RemoveTexture2D('Assets/_Game/AssetBundle/Textures/BG/bg_loading01.png')",
         "true"},
        {"", "LU.GetConfigure('Login', 'none', 'else') == 'else'"},
        {"LU.PreloadAtlas('UI_Fight')  LU.RemoveSpriteAtlas('UI_Fight')", "true"},
        {"", "LU.ExistFile('team.txt') == false"},
        {"prefab = LU.LoadPrefab('UI/Parts/Label.prefab')  copy = LU.InstantiateFromAB(prefab)",
         "copy.name:find('Label')"},
        {"LU.SetUnloadWithScene(copy)  LU.DestroyABObject(copy)", "type(LU.BundleRefInfo()) == 'string'"},
        {"tween = Game.DoTweenHelpter.DoScale(box, 0, 3, 9, 1)  LU.TweenComplete(tween)", "box.localScale.x == 3"},
        {"LU.ClearChild(box)", "true"},
        {"LU.Disconnect()", "not LU.IsAndroid() and not LU.IsIphone()"},
        {"", "not LU.IsLoginNode() and not LU.IsUpdating() and not LU.IsEntryMgrValid()"},
        {"", "type(LU.IsPackFirstLevel()) == 'boolean'"},
        {"LU.OpenUrl('https://example.org')", "true"},
    };
    for (const auto& [call, holds] : cases) {
        SCOPED_TRACE(std::string(call) + "  " + holds);
        EXPECT_NO_THROW(RunLua(call));
        // A frame passes between call and check, so effects that the engine puts off until then
        // can show.
        Testing::StepFrames();
        // Turns any Lua value into a boolean. find, for one, gives a position such as 1, or nil,
        // and these become true and false. The inner brackets also cut several results down to the
        // first.
        EXPECT_TRUE(Eval<bool>("(" + std::string(holds) + ") and true or false"));
    }
    EXPECT_EQ(opened, "https://example.org");
    EXPECT_EQ(box->ChildCount(), 0);
}

// Where a row only claims "true", the test is that the call doesn't throw, as with
// SetAutoReconnectTime given -1 and 99. The other claims are comparisons or yes-or-no answers, so
// they are evaluated without the conversion used above.
TEST_F(LuaUtilsTest, ThePlatformAnswers) {
    RunLua("U = Game.Utils");
    const std::pair<const char*, const char*> cases[] = {
        {"", "not U.IsIOS() and U.IsNetworkOk() and U.IsSupportOpenGLES3()"},
        {"", "U.GetMemorySize() > 0 and #U.GetOperatingSystem() > 0 and U.GetTimeStamp() > 1e9"},
        {"U.SetPlatform('elsewhere')", "U.GetPlatform() == 'elsewhere'"},
        {"", "type(U.IsNotifyPermissionEnabled()) == 'boolean' and not U.CanOpenDeeplink('squad://')"},
        {"U.DoVibrate()  U.AddLocalNotification('title', 'text', 60)", "true"},
        {"U.CopyTxt('copied')", "Engine.Device.Clipboard() == 'copied'"},
        {"U.SetAutoReconnectTime(0, 7)  U.SetAutoReconnectTime(-1, 7)  U.SetAutoReconnectTime(99, 7)", "true"},
        {"U.LinkGameSir()  U.InitAdjustEvent()", "true"},
        {"U.DeleteAllPlayerPrefs()", "true"},
    };
    for (const auto& [call, holds] : cases) {
        SCOPED_TRACE(std::string(call) + "  " + holds);
        EXPECT_NO_THROW(RunLua(call));
        EXPECT_TRUE(Eval<bool>(holds));
    }
}
