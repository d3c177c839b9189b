/*
 * Checks that settings pass rightly between the store and the one GameSetting object, by comparing
 * its getters with the raw stored values. The fixture empties the store first. Instance reads the
 * device's part on its first call, so raw values meant for it must be stored before. The player's
 * part comes in with ReadSetting, and the graphics alone with ApplySetting.
 */
#include "core/events/GameEvent.h"
#include "engine/io/Settings.h"
#include "engine/scene/App.h"
#include "game/account/Player.h"
#include "game/config/settings/GameSetting.h"
#include "testing/GameTest.h"

using namespace Game;
namespace Store = Engine::Settings;

namespace {
struct GameSettingTest : Testing::GameTest {
    GameSettingTest() { Store::DeleteAll(); }

    // The id must be set before ReadSetting, as the keys of the player's settings end in it.
    static void LogIn(std::uint64_t id) {
        Player::me = std::make_shared<Player>();
        Player::me->id = id;
        GameSetting::Instance().ReadSetting();
    }
};

TEST_F(GameSettingTest, TheDevicesPart) {
    // Both are stored as off. Music belongs to the session, so it begins as true again and is
    // written back as 1; vibration belongs to the device and stays off.
    Store::SetInt("GameMusic", 0);
    Store::SetInt("GameVibrate", 0);
    GameSetting& settings = GameSetting::Instance();
    EXPECT_TRUE(settings.MusicSetting());
    EXPECT_EQ(Store::GetInt("GameMusic"), 1);
    EXPECT_FALSE(settings.VibrateSetting());
    // Nobody is logged in, hence the 0 in the key. A result of -1 would mean that nothing was
    // stored.
    EXPECT_EQ(Store::GetInt("GameGraph0", -1), 1);
    settings.SetSoundScale(-0.5f);
    EXPECT_EQ(settings.SoundScale(), -0.5f);
    EXPECT_EQ(Store::GetFloat("GameSoundScale", 1), 0);
}

TEST_F(GameSettingTest, EachPlayerHasHisOwnPart) {
    GameSetting& settings = GameSetting::Instance();
    LogIn(123);
    EXPECT_TRUE(settings.BubbleSetting());
    // 7 is what is read when nothing is stored; the field itself starts at 0.
    EXPECT_EQ(settings.AutoSkill(), 7u);
    settings.SetOnOffFire(true);
    settings.SetAutoAim(true); // switches the toggle off
    EXPECT_FALSE(settings.OnOffFire());
    settings.SetOnOffFire(true);
    // The stored wish for aiming stays true, but AutoAim yields false while OnOffFire is on.
    EXPECT_FALSE(settings.AutoAim());
    EXPECT_TRUE(settings.AutoAimForUI());
    settings.SetBubbleSetting(true);
    EXPECT_EQ(Store::GetInt("SettingBubble123", -1), 0);

    LogIn(5);
    EXPECT_FALSE(settings.OnOffFire());
    LogIn(123); // both choices come back, though they exclude each other
    EXPECT_TRUE(settings.OnOffFire() && settings.AutoAimForUI());
    EXPECT_EQ(Store::GetInt("GS_OnOffFire123"), 1);
}

TEST_F(GameSettingTest, GraphicsTellTheirChange) {
    GameSetting& settings = GameSetting::Instance();
    std::vector<int> heard;
    // Both events write to one list, so their order is checked along with the new value each one
    // carries.
    const auto hear = [&](const EventArguments& arguments) { heard.push_back(arguments.at(0).As<int>()); };
    GlobalEvent::add(eEventName::OnGameQulitySettingChanged, hear);
    GlobalEvent::add(eEventName::OnGameQulitySettingChanged_Resolution, hear);
    settings.SetGameQualitySetting(2);
    settings.SetGameQualitySetting_Resolution(0);
    EXPECT_EQ(heard, (std::vector{2, 0}));
    EXPECT_TRUE(Store::Has("GameGraph_Resolution0"));
    // The preset is 2 here, not the custom 4 used below, so the part has no second copy under
    // "_Save".
    EXPECT_FALSE(Store::Has("GameGraph_Resolution_Save0"));

    // A custom preset brings back its parts.
    Store::SetInt("GameGraph0", 4);
    Store::SetInt("GameGraph_MSAA_Save0", 1);
    settings.ApplySetting();
    EXPECT_EQ(settings.GameQualitySetting_MSAA(), 1);
    // FrameRate starts at 1 and PostProcess at true, so 0 and false prove that both were read with
    // their defaults for an empty store.
    EXPECT_EQ(settings.GameQualitySetting_FrameRate(), 0);
    EXPECT_FALSE(settings.GameQualitySetting_PostProcess());
}

TEST_F(GameSettingTest, ARoomServerStoresNothing) {
    // Must come before the first Instance, which would otherwise read and store the device's
    // settings.
    Engine::App::SetServer(true);
    EXPECT_FALSE(GameSetting::Instance().MusicSetting() || GameSetting::Instance().GameQualitySetting_HDR());
    EXPECT_FALSE(Store::Has("GameMusic"));
}
} // namespace
