/*
 * Drives the player account, the pets and the phone's planned notices through Lua and compares the
 * answers with expected text. The fixtures bring the game into a known state, a logged-in player
 * or a set clock, and leave helper functions in Lua globals. A test then sends notices as the
 * server would and reads the state back. A change made in one row of an Expect shows in later
 * rows, so their order matters.
 */
#include "engine/io/File.h"
#include "engine/io/Settings.h"
#include "engine/time/Date.h"
#include "engine/time/Time.h"
#include "testing/AccountTest.h"

using namespace Engine;
using namespace Testing;

namespace {
// Logs in player 77 before each test. The global me is that player's record, and change sends one
// notice and returns what was noted meanwhile.
class PlayerTest : public AccountTest {
  protected:
    void SetUp() override {
        AccountTest::SetUp();
        // A level id packs three numbers, one per byte: GetPlayerLevelData(1, 2, 1) asks for
        // 0x10201. 0x10301 comes twice, and the second entry without stars must not undo the
        // first.
        RunLua(R"(
            local function money(id, amount) return new.MoneyInfo{id = id, curnum = amount} end
            local function stars(id, count) return new.Level{id = id, star = count} end
            local function girl(id) return new.GirlInfo{girlid = id, modelid = 4} end
            Player.Login('mika', 77, new.PlayerNtf{
                moneyinfo = {money(3, 10), money(12, 5), money(18, 2), money(2, 4)},
                levellist = new.LevelList{levels = {stars(0x10201, 0), stars(0x10301, 2), stars(0x10301, 0)}},
                girllist = new.GirlList{girls = {girl(2), girl(101), girl(50)}}})
            me = Player.me
            function change(types, values)
                Player.OnPlayerDataChange(0, new.PlayerDataNtf{updatetype = types, updatevalue = values})
                return notes()
            end)");
    }
};

TEST_F(PlayerTest, IsFilledByTheLogin) {
    // Diamonds add up over the ids 3, 12 and 18 to 10 + 5 + 2 = 17; payDiamond leaves out id 3 and
    // gives 7. A girl the player doesn't have gives model 1 and a nil record.
    Expect(
        {{"me.id, me.account, '<' .. me.name .. '>', me.level, me.headframe, Player.EntryFlag", "77 mika <> 1 1 true"},
         {"me.diamond, me.payDiamond, me.gold, me.vigour", "17 7 4 0"},
         {"me:GetPlayerLevelData(1, 2, 1), me:GetPlayerLevelData(1, 3, 1)", "false true"},
         {"me.needExp, me.LevelMaxSpirit, me.MaxLevel", "100 60 10"},
         {"me:GetGirlModelId(2), me:GetGirlModelId(3), me:GetGirl(3), #me.Girls", "4 1 nil 3"},
         {"Player.ForeachGirl(function(girl) note(girl.Id) end) Player.ForeachGirl(nil) return notes()", "2"},
         {"local before = Player.MainGirlId Player.MainGirlId = 2 return before, Player.MainGirlId", "7 2"},
         {"(pcall(function() me.level = 9 end))", "false"},
         {"Player.OnOfflineLogin() return Player.me.name, Player.me.isOffline, me:GetGirl(1).Level", "主角 true 1"}});
}

TEST_F(PlayerTest, FollowsTheServersNotices) {
    // Type 3 with the value 7 in the first row ends in this log line, while the level in the same
    // notice still changes.
    ExpectError("玩家零散数据改变:3 : 7");
    RunLua(R"(PlayerLogic.AddLevelUpMsg = noting('up')
              ClubCommon = {NotifyJoinClub = noting('joined'), NotifyByKick = noting('kicked')}
              noteEvent('OnNotifyPlayerDataChange') noteEvent('OnNotifyMoneyChange'))");
    // At level 12, above MaxLevel 10, needExp is -1. Club 55 sent twice tells of one joining, and
    // the 0 after it of a kick. Two types with one value change nothing and raise no event. Money
    // 17 counts as gold: 4 + 3 = 7.
    Expect(
        {{"change({1, 3}, {12, 7}), me.level, me.needExp", "up 1 12, OnNotifyPlayerDataChange 12 -1"},
         {"change({6, 6, 6}, {55, 55, 0})", "joined 55, kicked, OnNotifyPlayerDataChange"},
         {"change({2, 5}, {1}), me.exp", " 0"},
         {"Player.OnMoneyChange(0, new.MoneyUpdateNtf{info = new.MoneyInfo{id = 17, curnum = 3}}) return notes(), "
          "me.gold",
          "OnNotifyMoneyChange 17 7"},
         {"Player.OnMoneyChange(0, new.MoneyUpdateNtf{}) Player.OnGirlUpdate(0, new.GirlDataNtf{}) return notes()", ""},
         {R"(local girl = me:GetGirl(2)
                Player.OnGirlUpdate(0, new.GirlDataNtf{girl = new.GirlInfo{girlid = 2, moodvalue = 9}}) return girl.Mood)",
          "9"},
         {R"(Player.OnChapterChange(0, new.ChapterUpdateNtf{info = {new.Level{id = 0x10201, star = 1}}})
                return me:GetPlayerLevelData(1, 2, 1))",
          "true"},
         {R"(local list = new.ZareList{zaredata = {new.ZareData{zareid = 9}, new.ZareData{zareid = 4}}}
                Player.OnZareListSyncRsp(0, list) Player.OnZareListCleanRsp(1, new.ZareListClean{})
                return join(me:GetAllZareState()))",
          "9 4"},
         {"Player.Logout() return change({1}, {20})", ""}});
}

// Group and id share one number, with the group above the lower 16 bits. Id 65538 is 65536 + 2, so
// in group 0 it would land on task 2 of group 1, which must keep its 7.
TEST_F(PlayerTest, RefusesTaskIdsThatWouldHitOtherTasks) {
    ExpectError("set task error. 65535 0");
    ExpectError("set task error. 0 65538");
    Expect({{"Player.SetTask(0, 65534, 5) Player.SetTask(65535, 0, 6) return Player.GetTask(0, 65534), "
             "Player.GetTask(65535, 0)",
             "5 0"},
            {R"(local function var(group, id, value)
                    local task = Game.TaskVar() task.group, task.id, task.value = group, id, value return task
                end
                Player.SetTasks({var(1, 2, 7), var(0, 65538, 8)}) return me:GetTaskValue(1, 2), Player.GetTask(0, 65538))",
             "7 0"}});
}

TEST_F(PlayerTest, MasksChatOutsideItsLinkAndPassesServerCallsAsData) {
    RunLua(R"(function hear(line)
                  Player.OnReciveChatMessage(0, new.NoticeChattingMsg{sender_name = 'ren', message = line})
                  return table.concat(table.remove(Account.chat), ': ')
              end
              S2C.ProcCmd = noting('command'))");
    // A link starts with three digits for the length of what follows. CardInfo=turnip has 15
    // characters, so 015 fits and the text stays readable, while 030 doesn't fit and the word is
    // masked. Of the two links in the third row, the card is kept and the weapon masked.
    Expect({{"hear('turnip 015CardInfo=turnip turnip')", "ren: ****** 015CardInfo=turnip ******"},
            {"hear('hi 030CardInfo=turnip')", "ren: hi 030CardInfo=******"},
            {"hear('017WeaponInfo=turnip015CardInfo=turnip')", "ren: 017WeaponInfo=******015CardInfo=turnip"},
            {"Player.DoFilterMessage('99CardInfo=x'), Player.DoFilterMessage('014CardInfo=12345')", "false true"},
            {R"(Player.OnCallClient(0, new.NtfS2CCall{sFunction = ''})
                Player.OnCallClient(0, new.NtfS2CCall{sFunction = 'os.exit', sJsonParam = '{}'}) return notes())",
             "command os.exit {}"}});
}

TEST_F(PlayerTest, KeepsPets) {
    // Of two pets with the same petunique the first is kept. Skill 0 is dropped, and skill 5 is
    // listed once with its last level, 2.
    RunLua(R"(Pets = Game.PetMgr noteEvent('OnNotifyPetDataChange')
              local function skill(id, level) return new.MiniSkill{skillid = id, skilllevel = level} end
              Login.PlayerPhoneMsg(0, new.PhoneMsgNtf{petlist = {
                  new.PetInfo{petunique = 1, templateid = 10, skilllist = {skill(0, 1), skill(5, 1), skill(5, 2)}},
                  new.PetInfo{petunique = 1, templateid = 11}, new.PetInfo{petunique = 2, templateid = 12}}})
              pet = Pets.GetPet(1))");
    // GetCurPet(3, 1) finds its pet through the task value 0x30001, group 3 and id 1: the value 2
    // is a petunique and leads to template 12. An update without skills leaves the pet none.
    Expect({{"pet.TemplateId, join(pet.SkillId), pet:GetSkillLevel(5), pet:SetSkillLevel(6, 1)", "10 5 2 false"},
            {"Game.PetSkillInfo(5, 2, 1).skillLv", "2"},
            {"Pets.HasPetByConfigId(12), Pets.HasPetByConfigId(11), Pets.GetCurPet(3, 1)", "true false nil"},
            {R"(Player.OnTaskValueSyncRsp(0, new.TaskValueSyncRsp{arr = {new.TaskInt{id = 0x30001, value = 2}}})
                return Pets.GetCurPet(3, 1).TemplateId)",
             "12"},
            {"Pets.PetDataUpdateNtf(0, new.PetUpdateNtf{}) return notes()", ""},
            {R"(Pets.PetDataUpdateNtf(0, new.PetUpdateNtf{pets = {new.PetInfo{petunique = 1, level = 3}}})
                return notes(), pet.Level, #pet.SkillId)",
             "OnNotifyPetDataChange 3 0"}});
}

class NotificationTest : public AccountTest {
  protected:
    // GoogleTest runs the constructor before SetUp, so the file is there when the base fixture
    // sets up. The quiet hours cross midnight.
    NotificationTest() {
        AddFile("Setting/config.txt",
                "[Game]\nMaxLogLevel = 1\n[Notification]\nSilenceBegin_Hour = 22\nSilenceEnd_Hour = 7\n");
    }

    void SetUp() override {
        AccountTest::SetUp();
        AllowError("设定通知");
        ExpectError("InitNotification 路径不存在！");
        Settings::SetInt("Notification_Switch", 1);
        StepFrames();
        SetClock(3);
        RunLua(R"(Notices = Game.PhoneNotificaiton Notices.Init()
                  function plan(id, seconds) Notices.SetNotification(id, 'title', '', seconds, 0, 0, 0, '', '') end)");
    }

    static void SetClock(int localHour) {
        // The tests count in local hours, so the offset comes off: two hours east of UTC, 3
        // o'clock becomes 1.
        const Date utc = Date(2030, 1, 10, localHour) - Date::OffsetFromUtc();
        Time::SetDeviceClock(static_cast<long long>(utc.ToUnix()) * 1'000'000'000);
    }

    std::string Saved() {
        RunLua("Notices.SaveNotification()");
        return Text::Join(Text::SplitAtAny(File::ReadText(file), " \r\n"), "");
    }

    const std::string file = Path::DataFolder() + "/Notofications/notificationSetting.txt";
};

TEST_F(NotificationTest, MovesNoticesOutOfTheQuietHoursOfTheirOwnNight) {
    RunLua("function due(hours, minutes) local at = Notices.CheckSilence(0, minutes, hours, 0) return at:Day(), "
           "at:Hour() end");
    Expect({{"due(2, 0)", "10 5"}});

    Settings::SetInt("Notification_Silence", 1);
    // It is 3:00 on the 10th. Two hours later is 5:00, still quiet, so the notice moves to 7:00
    // that day. 19 hours later is 22:00 sharp, which stays. 44 hours later is 23:00 on the 11th,
    // which moves to the 12th.
    Expect({{"due(2, 0)", "10 7"},
            {"due(18, 59)", "10 21"},
            {"due(19, 0)", "10 22"},
            {"due(20, 30)", "11 7"},
            {"due(44, 0)", "12 7"}});
}

TEST_F(NotificationTest, KeepsEachNoticeUntilItIsDue) {
    // The second 'a' replaces the first and is due 100 seconds after 3:00. 'soon' doesn't get into
    // the file. 'a' is still there after 97 seconds and gone after 99, a little before its time.
    RunLua("plan('a', 10) plan('a', 100) plan('soon', 2)");
    EXPECT_THAT(
        Saved(),
        testing::MatchesRegex(
            R"(\{"Count":1,"Keys":\["a"\],"Values":\[\{"doTime":"2030-01-10T03:01:40.*","title":"title"\}\]\})"));
    StepSeconds(97, /*frameSeconds=*/1);
    EXPECT_THAT(Saved(), testing::HasSubstr(R"(["a"])")) << "the first timer leaves the second notice alone";
    StepSeconds(2, /*frameSeconds=*/1);
    EXPECT_THAT(Saved(), testing::HasSubstr(R"("Keys":[])"));
}

TEST_F(NotificationTest, ARestartDropsWhatIsPastAndSurvivesADamagedFile) {
    // 'late' is due at 5:00 and outlives the restart at 4:00. The others were due at 3:01, two of
    // them in a row.
    RunLua("plan('a', 60) plan('late', 7200) plan('b', 60) plan('c', 60)");
    SetClock(4);
    RunLua("Notices.Init()");
    EXPECT_THAT(Saved(), testing::HasSubstr(R"("Keys":["late"])"));

    ExpectError("can't be read");
    // The text breaks off inside a name. Init then starts with an empty list, without 'late'.
    File::Write(file, R"({"Keys": ["a"], "Val)");
    RunLua("Notices.Init()");
    EXPECT_THAT(Saved(), testing::HasSubstr(R"("Keys":[])"));
}
} // namespace
