#include "app/devtools/build/ContentCheck.h"
#include "app/devtools/build/Packer.h"
#include "core/Logger.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/text/Text.h"
#include "testing/Log.h"
#include <filesystem>
#include <gmock/gmock.h>

using namespace Engine;
using namespace Game;
using testing::HasSubstr;

namespace {
struct AuthorsMistake {
    std::string file;
    std::string piece; // of the sample's file; a "$" stands for its end
    std::string replacement;
    std::string told; // part of the message, in which "{line}" stands for that of the mistake
};

// Works on a copy of the sample.
struct ContentCheckTest : testing::Test {
    const std::string content = Path::DataFolder() + "/content";

    void SetUp() override {
        Logger::SetLevel(static_cast<int>(Logger::Level::Error)); // as the program does
        std::filesystem::copy("content", content, std::filesystem::copy_options::recursive);
    }

    // Returns the messages that are expected, with the line of each mistake in place of "{line}".
    std::vector<std::string> Make(std::span<const AuthorsMistake> mistakes) {
        std::vector<std::string> expected;
        for (const AuthorsMistake& mistake : mistakes) {
            std::string text = File::ReadText(content + "/" + mistake.file);
            const std::size_t at = mistake.piece == "$" ? text.size() : text.find(mistake.piece);
            if (at == text.npos) throw Engine::Error(mistake.file + " lacks " + mistake.piece);
            const auto line = std::count(text.begin(), text.begin() + static_cast<std::ptrdiff_t>(at), '\n') + 1;
            expected.push_back(Text::Replace(mistake.told, "{line}", std::to_string(line)));
            File::Write(content + "/" + mistake.file,
                        text.replace(at, mistake.piece == "$" ? 0 : mistake.piece.size(), mistake.replacement));
        }
        return expected;
    }

    // Packs, which must fail and leave the last package as it was, and looks for each mistake's message.
    void ExpectTold(std::span<const AuthorsMistake> mistakes) {
        MakeLastPackage();
        const std::vector<std::string> expected = Make(mistakes);
        EXPECT_THROW(Pack(), Engine::Error);
        EXPECT_EQ(File::ReadText(key), LastKey);
        const std::string told = Text::Join(Testing::TakeErrors(), "\n");
        for (const std::string& message : expected) EXPECT_THAT(told, HasSubstr(message));
    }

    // Packs, which must replace the last package without an error, and looks for each message among the hints.
    void ExpectHinted(std::span<const AuthorsMistake> mistakes) {
        MakeLastPackage();
        const std::vector<std::string> expected = Make(mistakes);
        EXPECT_NO_THROW(Pack());
        EXPECT_NE(File::ReadText(key), LastKey);
        const std::string hints = Hints();
        for (const std::string& message : expected) EXPECT_THAT(hints, HasSubstr(message));
    }

    std::string Hints() const {
        const std::string file = package + ".hints";
        return File::Exists(file) ? File::ReadText(file) : "";
    }

    bool Pack() const {
        return Packer::Run({.content = content,
                            .package = package,
                            .key = Path::DataFolder() + "/signing.key",
                            .check = &ContentCheck::Run});
    }

  private:
    static constexpr std::string_view LastKey = "the last package's";

    void MakeLastPackage() const {
        Folder::Create(package + "/app");
        File::Write(key, LastKey);
    }

    const std::string package = Path::DataFolder() + "/package";
    const std::string key = package + "/app/bundles.key";
};

TEST_F(ContentCheckTest, FindsNothingInTheSample) {
    File::Write(content + "/Lua/Idioms.lua", R"(
local first, rest = ...
if DEBUG or MODULE_CLIENT then rest = first end
local limit <const>, file <close> = 3, nil
local function Sum(...)
    local sum = 0
    for _, number in ipairs {...} do
        if number > limit then goto next end
        sum = sum + number
        ::next::
    end
    return sum
end
--[==[ nothing here ]] is code: amuont ]==]
local text = [[neither: amuont]] .. 'nor \' amuont'
Idioms = {[1] = first, ['from a server'] = rest, Sum = Sum, nested = {text = text, file = file}}
function Idioms:Count(answer) return #self.nested.text + answer['amuont'] + answer.amuont + answer.qz + 0x1F + 1.5e3 end
Idioms.pictures = {'album/me.png', 'me.png', 'Npc/%d.png'} -- which the game makes
Idioms.times = {{name = 'day', hour = 3, lives = 2, hard = true, star = 1}} -- as others have Tour, lines, card and stars
local Map, Audio = Game.Map, Game.Audio
Idioms.info = Map.Info() -- a class in a class
function Idioms.Play(map, Audio) Audio.Trumpet('Game. Set. Match') end
Idioms.nested.text, Idioms.last = Idioms.Sum(1, 2), nil
local Voice = Game.Audio
Voice = setmetatable({PlayTwice = print}, {__index = Game.Audio})
Voice.PlayTwice(1)
local function Try(Game) Game.Audio.Pretend() end
if os.getenv('MOD_DEBUG') then require('mobdebug').start() end
local isCaught = not pcall(function() return undefined.member end)
_G['Wallet'] = {year = os.date('*t').year}
Idioms.year = Wallet.year
return Idioms
)");
    const AuthorsMistake noMistakes[] = {
        {"Setting/Language/generate/en_US.txt", "\nlevel.won", "\n\n# after a fight\nlevel.won", ""},
        {"Setting/Language/generate/en_US.txt", "$", "sale\t20%off\n", ""},
        {"Setting/Language/generate/ja_JP.txt", "$", "sale\t20%引き\n", ""},
        {"Setting/Language/generate/ja_JP.txt", "\tvalue", "\tvalue\tfor translators", ""},
        {"Setting/Language/generate/ja_JP.txt", "$", "sale.end\t終了\t\"ask \"\"Mira\"\", then\"\n", ""},
        {"Setting/Language/generate/en_US.txt", "$", "sale.end\tover\n", ""},
        {"Setting/start_items.txt", "Count", "Count\tRemarks", ""},
        {"Setting/start_items.txt", "\t1\n", "\t1\t\"her first one, of course\"\n", ""},
        {"Resources/Materials/Water.mat", R"("values": {)", R"("values": {"_RimColor": [1, 1, 1], "_Color2": 1, )", ""},
    };
    Make(noMistakes);
    File::Write(content + "/Setting/notes.txt", "Caf\xE9\n\n\"Sofa\"\n");
    File::Write(content + "/Setting/Language/generate/notes.txt", "Ask for a Korean translation.\n");
    File::Write(content + "/Setting/Cartoon/notes.txt", "INT. café, by night: wait for the new girl.\n");
    File::Write(content + "/Setting/Cartoon/suit.txt", "section start\n"
                                                       "    load live2d 1 1 as girl\n"
                                                       "    play live2dvoice 1_1 girl1_start as hello\n"
                                                       "    wait play hello as\n"
                                                       "    play live2dvoice 1 0\n");
    for (const std::string piece : {"Prefabs/Cafe/RoundTable", "Prefabs/Gacha/SenceA1"}) { // made from others
        const std::string file = content + "/Resources/" + piece;
        File::Move(file + ".prefab", file + "Like.prefab");
        File::Write(file + ".prefab", R"({"template": ")" + piece + R"(Like"})");
    }
    EXPECT_TRUE(Pack());
    EXPECT_EQ(Hints(), "");
}

TEST_F(ContentCheckTest, TellsEachTypicalMistakeWithFileAndPlace) {
    const std::string slime = "Resources/Prefabs/Monster/Slime.prefab";
    const std::string result = "Resources/Prefabs/UI/UI_Result.prefab";
    const std::string waves = "Resources/Machines/Level/RooftopWaves.machine";
    const std::string minion = "Resources/Animators/Minion.controller";
    const std::string monsters = "Setting/Npc/MonsterTemplate.txt";
    const std::string skills = "Setting/Skill/FightSkill.txt";
    const AuthorsMistake mistakes[] = {
        // Tables
        {monsters, "\tMonster/Slime\t", "\tMonster/Ooze\t",
         R"(MonsterTemplate.txt:4, PrefabPath: there is no file "Resources/Prefabs/Monster/Ooze")"},
        {monsters, "\n102\t102\t1\t", "\n102\t102\tfoe\t", "MonsterTemplate.txt:9, CampType"},
        {"Setting/Skill/Bullet.txt", "$", "1\t3\n", "Skill/Bullet.txt:8: 1 stands in line 4 already"},
        {skills, "\tEnemy\t", "\tEnmy\t", R"(skill 1001 has the unknown Relation "Enmy")"},
        {skills, "1003\tBurst\t3\t1\t1\t", "1003\tBurst\t3\t1\t77\t",
         "ChildID 77 of skill 1003 is no row of Skill/Bullet.txt"},
        {skills, "1004\tScatter\t", "1004\tScater\t", R"(the ClassName "Scater" of skill 1004)"},
        {"Setting/Item/Weapon.txt", "\t1001\t", "\t1999\t",
         R"(Weapon.txt:4, SKills: "1999" is no row of Skill/FightSkill.txt)"},
        {"Setting/team.txt", "2,1,1,1", "2,9,1,1", R"(team.txt:3, Weapon: there is no item "2,9,1,1")"},
        {"Setting/Map/map.txt", "Rooftop.prefab", "Cellar.prefab", "map 101 names Prefabs/Map/Cellar.prefab"},
        {"Setting/Map/map.txt", "102\tGym\t", "102\tGim\t",
         R"(map.txt:16, scene: there is no file "Scenes/Gim"; did you mean "Gym"?)"},
        {"Setting/Map/map.txt", "$", "104\tGym\tgym\tChapter\tGym.prefab\t1\t0\n",
         R"(there is no file "Resources/Preload/LevelResource/Level104")"},
        {"Setting/Pvp/TeamFight/level_up.txt", "$", "ten\t1\n", R"(level_up.txt:)"},
        {"Setting/Pvp/LevelsTag.txt", "FightTimeLT", "FightTimeTL", R"(tag 3: "FightTimeTL" is no rule)"},
        {"Setting/Skill/SkillConfig.txt", "Particle/State/Stun", "Partcle/State/Stun",
         R"(SkillConfig.txt:{line}: there is no prefab "Partcle/State/Stun")"},
        {"Setting/Pvp/Levels.txt", "YardKills\t1\t5\t", "YardKills\t1\t9\t",
         "Levels.txt:6, Type: 9 is not from 1 to 6"},
        {"Setting/Gacha/CardPool.txt", "1-2-1-1-1", "1,2,1,1,1",
         R"(GDPLN: "1,2,1,1,1" is no row of Item/CharacterCard.txt; did you mean "1-2-1-1-1"?)"},
        {"Setting/Gacha/CardPool.txt", "1-3-1-1-1", "2-1-1-1-1",
         R"(GDPLN: "2-1-1-1-1" is no row of Item/CharacterCard.txt)"},
        {"Setting/Skill/Bullet.txt", "\n1\t0.8\t", "\n1\t0,8\t",
         "As Error: float - 0,8 (Skill/Bullet.txt:4, LifeTime)"},
        // Magic, strength and events
        {"Setting/Skill/Json/MagicTb.json", R"("Shot": {)", R"("Shot": {"Wepon": [1], )",
         "MagicTb.json:2:Shot:Wepon is not valid"},
        {"Setting/Skill/MonsterStrength/FixedStrength.json", R"("HP")", R"("HPP")", "FixedStrength.json:2: 1: no HP"},
        {"Setting/AnimatorEvent/Minion.json", "NotifyAttackEnemy", "NotifyAtackEnemy",
         R"(Minion.json:2: there is no message "NotifyAtackEnemy")"},
        // Texts
        {"Setting/Language/generate/en_US.txt", "level.won\t", "level.won ", "en_US.txt:"},
        {"Setting/Language/generate/en_US.txt", "\nonline.1.detail\t", "\nonline.1.detial\t",
         R"(Levels.txt:4, Id: there is no text "online.1.detail")"},
        {"Setting/Language/generate/ja_JP.txt", "{0}", "{1}",
         R"(ja_JP.txt:{line}: the text "_SkillDesInfo.1002.Desc" has places for "{1}", but that of en_US.txt for "{0}")"},
        // Prefabs
        {slime, R"("NavigationAgent")", R"("NavigatoinAgent")", R"(There is no Component class "NavigatoinAgent")"},
        {slime, R"("Machines/Slime")", R"("Machines/Slmie")", R"(there is no asset "Machines/Slmie")"},
        {result, R"("sortingOrder": 50)", R"("sortingOrder": "top")",
         "UI_Result.prefab: \"\": Engine.Canvas: sortingOrder"},
        {result, R"("CanvasScaler", "match")", R"("CanvasScaler", "mach")",
         R"(mach: there is no such field; did you mean "match"?)"},
        {result, "Prefabs/UI/Parts/Label", "Prefabs/UI/Parts/Lable",
         R"(there is no template "Prefabs/UI/Parts/Lable")"},
        {"Resources/Prefabs/UI/UI_Menu.prefab", R"("components": [)", R"("components" [)",
         "UI_Menu.prefab: JSON: line 3"},
        // State machines and animators
        {waves, "Game_IsAllEnemyDead", "Game_IsAllEnemyDaed", R"(There is no Action class "Game_IsAllEnemyDaed")"},
        {waves, R"("Cleared": ")", R"("Cleared": "X)", R"(there is no state "XWave 2")"},
        {"Resources/Machines/Vendor.machine", R"("checkWay": "Range")", R"("checkWay": "Rnage")",
         R"("Rnage" is no name of EHealthCheckWay: ReduceRatio, Range)"},
        {waves, R"("finished")", R"("Finished")", R"(the event is called "finished")"},
        {"Resources/Machines/Level/GymCourt.machine", R"("states": [)", R"("states" [)", "GymCourt.machine: line 2"},
        {"Resources/Materials/Water.mat", R"("values":)", R"("values")", "Water.mat: line 1, column 33: expected ':'"},
        {minion, R"("clip": "stand")", R"("clip": "stnad")", R"(there is no clip "stnad")"},
        {minion, R"("to": "stand")", R"("to": "stnad")", R"(there is no state "stnad")"},
        // Scripts
        {"Lua/Levels.lua", "return {", "return Lveels {", "Levels.lua:{line}: attempt to"},
        {"Lua/PreloadServer.lua", "$",
         "Mod = Game.ItemMgr.FindCharacterCardByGDPL(1, 1, 1, 1).name -- no table is read yet\n",
         "PreloadServer.lua:{line}: attempt to"},
    };
    ExpectTold(mistakes);
}

// What stays silent in the game until somebody looks at that very thing.
TEST_F(ContentCheckTest, TellsEachNameThatMeansNothing) {
    const std::string comic = "Setting/Cartoon/trial.txt";
    const std::string words = "Setting/Cartoon/words.txt";
    File::Write(content + "/" + comic, "section start\n"
                                       "    load rawimage Cartoon/schoolyard as yard\n"
                                       "    load particle Particle/Hit as sparks\n"
                                       "    play voice girl1_start\n"
                                       "    play fade yard 0 0.6 as out\n"
                                       "    wait play out\n"
                                       "    load live2d 1 1 as girl\n"
                                       "    play motion girl Mgirl01_wave\n"
                                       "    goto section finish\n"
                                       "section finish\n");
    File::Write(content + "/" + words, "section start\n"
                                       "    effect end\n"
                                       "    call backdrop (Cartoon/evening)\n");
    const std::string silence = "Setting/Cartoon/silence.txt";
    File::Write(content + "/" + silence, "section start\n");
    const std::string pictures = content + "/Resources/Textures/";
    File::Copy(pictures + "Cartoon/evening.png", pictures + "Cartoon/harbour.jpg");
    File::Copy(pictures + "Menu/mail.png", pictures + "UI/UI_FightSkill/skill_ice.png");
    const std::string pieces = "Setting/RoomDiy/DiyObjs.txt";
    const std::string timeline = "Resources/Timeline/Meeting.timeline";
    const std::string music = "AutoAudio/Windows/Music.json";
    const AuthorsMistake mistakes[] = {
        // Comics
        {comic, "Cartoon/schoolyard", "Cartoon/schoolyrad",
         R"(trial.txt:2: there is no picture "Cartoon/schoolyrad.png")"},
        {comic, "Particle/Hit", "Particle/Hat", R"(trial.txt:3: there is no file "Resources/Prefabs/Particle/Hat")"},
        {comic, "girl1_start", "girl1_strat",
         R"("girl1_strat" is no row of Audio/voice.txt; did you mean "girl1_start"?)"},
        {comic, "wait play out", "wait play oot", R"(trial.txt:6: nothing is named "oot"; did you mean "out"?)"},
        {comic, "goto section finish", "goto section finsh",
         R"(trial.txt:9: nothing is section "finsh"; did you mean "finish"?)"},
        {comic, "live2d 1 1", "live2d 1 7", R"(trial.txt:7: there is no file "Resources/Live2D/girl01/l2d07/)"},
        {comic, "Mgirl01_wave", "Mgirl01_wvae", R"(trial.txt:8: "Mgirl01_wvae" is no row of Live2D/motions.txt)"},
        {comic, "$", "    load rawimage Cartoon/harbour\n",
         R"(trial.txt:{line}: there is no picture "Cartoon/harbour.png"; did you mean "Cartoon/harbour.jpg"?)"},
        {words, "effect end", "efect end", R"(words.txt:2: there is no command "efect")"},
        {words, "call backdrop", "call backdorp",
         R"(words.txt:3: there is no function "backdorp"; did you mean "backdrop"?)"},
        {silence, "section", "secton", R"(silence.txt:1: there is no command "secton"; did you mean "section"?)"},
        // Cafe and rooms
        {"Setting/NCafe/NCafeItems.txt", "\t2,10,30\t1,1", "\t2,77,30\t1,1",
         R"(DicArea: "77" is no row of NCafe/NCafeItems.txt)"},
        {"Resources/Prefabs/Cafe/RoundTable.prefab", R"("biz_2")", R"("bzi_2")",
         R"(Points: there is no object "biz_2")"},
        {"Setting/NCafe/NCafeThemes.txt", "1010,9,", "1910,9,", R"(Item18: "1910" is no row of NCafe/NCafeItems.txt)"},
        {"Setting/NCafe/StartHouse.txt", "\n0\t1001\t", "\n0\t1999\t", R"(StartHouse.txt:4, Id: "1999" is no row of)"},
        {pieces, "Room/Chair.prefab", "Room/Chiar.prefab",
         R"(Prefab: there is no file "Resources/Prefabs/Room/Chiar.prefab"; did you mean "Room/Chair.prefab"?)"},
        {"Setting/RoomDiy/DiyActions.txt", "[diy_sit,2]", "[diy_sti,2]",
         R"(DiyActions.txt:4, Animator: there is no animation "diy_sti"; did you mean "diy_sit"?)"},
        {"Setting/RoomDiy/DiyActions.txt", "\t2002\t", "\t2992\t",
         R"(DiyActions.txt:5, ObjIndex: "2992" is no row of RoomDiy/DiyObjs.txt)"},
        {"Setting/NCafe/NCafeItems.txt", "\tTap\t\t\tParticle\t", "\t\t\t\tParticle\t",
         R"(EventType: there is no value "Particle-"; did you mean "Particle-Tap"?)"},
        {"Setting/RoomDiy/DiyConfig.json", R"("GridStep")", R"("GridSetp")",
         R"(DiyConfig.json:2: GridSetp: there is no such setting)"},
        // Songs, boards, draws
        {"Setting/MiniGame/Music/all.txt", "\t301\t", "\t399\t",
         R"(all.txt:4, ZareID: "399" is no row of Audio/audio.txt)"},
        {"Setting/MiniGame/Music/lanterns.txt", "\n4.1\t1\t0", "\n4.1\t7\t0",
         "lanterns.txt:4, Type: 7 is not from 0 to 2"},
        {"Setting/MiniGame/Music/raindrops.txt", "$", "99\t1\t0\n", "this note ends at 99 s, but the music at"},
        {"Resources/Animators/Board/Box.controller", R"("open": false)", R"("opne": false)",
         R"(Board/Box.controller lacks "open":)"},
        {"Setting/Club/ClubBossMap_1.txt", "\t2,11\t", "\t2,911\t",
         R"(ClubBossMap_1.txt:4, AroundIds: "911" is no row)"},
        {"Setting/Club/ClubBossLine_1.txt", "\n1\t25", "\n1\t925", R"(ClubBossLine_1.txt:4, GridId: "925" is no row)"},
        {"Resources/Prefabs/Gacha/SenceA1.prefab", R"("Camera")", R"("Camrea")",
         R"(SenceA1.prefab lacks "name": "Camera")"},
        // Live2D and timelines
        {"Setting/Live2D/motions.txt", "Mgirl01_nod", "Mgirl01_nodd",
         R"(motions.txt:7, Motion: there is no animation "Mgirl01_nodd")"},
        {timeline, R"("Set/Slime")", R"("Set/Slmie")", R"(Meeting.timeline:4: there is no object "Set/Slmie")"},
        {timeline, R"("8200")", R"("8299")", R"(audioId: "8299" is no row of Audio/audio.txt)"},
        // Levels, skills, pictures, texts
        {"Resources/Machines/Level/RooftopWaves.machine", R"("enemyID": 102)", R"("enemyID": 192)",
         R"(enemyID: "192" is no row of Npc/MonsterTemplate.txt)"},
        {"Resources/Prefabs/Machinery/Mech.prefab", R"("vehiclePath")", R"("TemplateId": 7, "vehiclePath")",
         R"(Mech.prefab:{line}, TemplateId: "7" is no row of Npc/VehicleTemplate.txt)"},
        {"Scenes/Stars.scene", "pledge/girl?", "pledge/gril?",
         "Stars.scene: the pledge of girl 1 lacks its comic Setting/Cartoon/pledge/gril01.txt"},
        {"Resources/Machines/Slime.machine", R"("skillID": 2010)", R"("skillID": 2910)",
         R"(skillID: "2910" is no row of Skill/FightSkill.txt)"},
        {"Setting/Skill/BulletStorm.txt", "\t3001\t0.3\t", "\t3001\t0\t",
         "BulletStorm.txt:4, GroupDelay: 0 is not from"},
        {"Resources/Textures/UI/Common/Common.spriteatlas", "ranks.png", "rnaks.png",
         R"(there is no file "Resources/Textures/UI/Common/rnaks.png")"},
        {"Setting/Item/ItemList.txt", "Item/milk.png", "Item/mlik.png",
         R"(IconId: there is no picture "Item/mlik.png"; did you mean "Item/milk.png"?)"},
        {"Setting/Skill/FightSkill.txt", "UI/UI_FightSkill/skill_line.png", "UI/UI_FightSkill/skill_lnie.png",
         R"(Icon: there is no picture "UI/UI_FightSkill/skill_lnie.png")"},
        {"Setting/Skill/FightSkill.txt", "skill_fan.png", "skill_ice.png",
         R"(Icon: the atlas "UI_FightSkill" doesn't list "UI/UI_FightSkill/skill_ice.png")"},
        {"Setting/Language/generate/ja_JP.txt", "\ncafe.furniture\t", "\ncafe.furnitrue\t",
         R"(ja_JP.txt lacks the text "cafe.furniture")"},
        // Parts of other files
        {"Setting/NCafe/NCafePoints.txt", "Cafe/EnterDoor", "Cafe/EntreDoor",
         R"(Path: there is no object "EntreDoor"; did you mean "EnterDoor"?)"},
        {"Setting/Live2D/sequence.txt", "hop,30", "hpo,30", R"(action6: "hpo" is no row of Live2D/motions.txt)"},
        {"Setting/Live2D/mouth.txt", "PARAM_MOUTH_OPEN_Y", "PARAM_MOUHT_OPEN_Y",
         R"(Param: there is no object "PARAM_MOUHT_OPEN_Y"; did you mean "PARAM_MOUTH_OPEN_Y"?)"},
        {"Setting/Audio/SoundBatchUpdate.json", "Japanses/Voice", "Japanese/Voice",
         R"(paths: there is no file "AutoAudio/Windows/Japanese/Voice"; did you mean "Japanses/Voice"?)"},
        // Sounds
        {music, R"("length": 26.88)", R"("length": 31)",
         "Play_Music_Battle: its length of 31 s is no multiple of its recording's 26.88 s"},
        {music, R"("length": 30,)", R"("length": 20,)",
         "Play_Song_Lanterns: its length of 20 s cuts off its recording of 30 s"},
        {music, "fanfare.ogg", "fanfair.ogg", R"(Play_Cut_Scene: there is no recording "fanfair.ogg")"},
        {"AutoAudio/Windows/Battle.json", R"("Play_Pickup")", R"("Play_Pikcup")",
         "Battle.json: Play_Pikcup isn't in Audio/SoundbanksInfo.txt"},
        // A girl who has a card alone
        {"Setting/team.txt", "Suzu\t1\t3\t1\t1", "Nao\t1\t4\t4\t4",
         R"(team.txt:5, Detail: "CafeGirl4" is no row of NCafe/NCafeRes.txt)"},
    };
    ExpectTold(mistakes);
}

// What the game reads only when somebody needs it, and what it would read past.
TEST_F(ContentCheckTest, TellsWhatNobodyReads) {
    const std::string waves = "Resources/Machines/Level/RooftopWaves.machine";
    const std::string water = "Resources/Materials/Water.mat";
    const AuthorsMistake mistakes[] = {
        // Tables
        {"Setting/Club/ClubBossGrid.txt", "GridTypeId", "GridTypId",
         R"(ClubBossGrid.txt lacks the column "GridTypeId")"},
        {"Setting/Npc/MonsterTemplate.txt", "\tPrefabPath\t", "\tnotes\t", R"(lacks the column "PrefabPath")"},
        {"Setting/Map/map.txt", "\nid\tscene\t", "\nid\t\t", R"(Map/map.txt lacks the column "scene")"},
        {"Setting/start_items.txt", "\n2\t1\t2\t2\t", "\n2\t1\t7\t2\t",
         R"(start_items.txt:4, Level: there is no item "2-1-7-2")"},
        {"Setting/Map/Chapter.txt", "ForbiddenWeapon", "ForbidenWeapon", R"(there is no limit "ForbidenWeapon")"},
        {"Setting/Language/generate/ja_JP.txt", "\ncoop.lost\t", "\ncoop.lost\t\n",
         R"(the key "coop.lost" has no text behind a tab)"},
        // Members of members, and objects that only a running machine would look for
        {waves, R"("dropCount")", R"("dropCuont")", R"(enemyParams: there is no field "dropCuont")"},
        {waves, R"("../North")", R"("../Norht")", R"(there is no object or asset "../Norht")"},
        {"Resources/Animators/Board/Gate.controller", R"("Bars")", R"("Bras")", R"(there is no object "Bras")"},
        {"Raw/story/lanterns.mp4", "ftyp", "fytp", "Raw/story/lanterns.mp4: this is no MP4 film"},
        // Materials, and what is built into the app
        {water, R"("Standard")", R"("Standrad")", R"(Water.mat: shader: there is no shader "Standrad")"},
        {"Resources/Prefabs/Entry/IntroButton.prefab", R"("anchoredPosition")", R"("anchordPosition")",
         "anchordPosition: there is no such field"},
        {"Resources/Live2D/girl02/l2d01/girl02_l2d01.live2d", R"("min":-30)", R"("min":30)",
         R"(girl02_l2d01: parameters[0]: "min" lies below "max")"},
        // Scripts
        {"Lua/Levels.lua", "Coins = {15, 1, 1, 1,", "Coins = {15, 1, 9, 1,",
         R"(Levels.lua:7: there is no item "15,1,9,1")"},
        {"Lua/Levels.lua", "[103] =", "[193] =", R"(Lua/Levels.lua: "193" is no row of Map/map.txt)"},
    };
    ExpectTold(mistakes);
}

// What may be meant doesn't keep anybody from playing.
TEST_F(ContentCheckTest, HintsAtWhatLooksLikeASlip) {
    const AuthorsMistake slips[] = {
        // Tables
        {"Setting/Npc/MonsterTemplate.txt", "MoveSpeed", "MoveSped", R"(MonsterTemplate.txt: the column "MoveSped")"},
        {"Setting/Gacha/GachaCatRate.txt", "TwoSeed", "TowSeed", R"(the column "TowSeed" has no meaning here)"},
        {"Setting/Live2D/paopao_effect.txt", "\tType\t", "\tTyep\t",
         R"(the column "Tyep" has no meaning here; did you mean "Type"?)"},
        {"Setting/Load/TipsTypeWeight.txt", "INT\tINT", "INT\tNIT", R"(there is no type "NIT"; did you mean "INT"?)"},
        {"Setting/NCafe/NCafeItems.txt", "\tRest\t", "\tRset\t",
         R"(EventType: there is no event "Rset"; did you mean "Rest"?)"},
        {"Setting/Map/map.txt", "\tgacha\tGacha\t", "\tgacha\tGahca\t",
         R"(has the unknown type "Gahca"; did you mean "Gacha"?)"},
        {"Setting/Language/generate/ja_JP.txt", "{0}が{1}", "{1}",
         R"(ja_JP.txt:{line}: the text "team.feed" has places for "{1}", but that of en_US.txt for "{0} {1}")"},
        // Machines and materials
        {"Resources/Machines/Level/GymHall.machine", R"("Cleared":)", R"("Claered":)",
         R"(GymHall.machine: nothing sends the event "Claered"; did you mean "Cleared"?)"},
        {"Resources/Machines/Level/GymCourt.machine", R"("Cleared"})", R"("Clearde"})",
         R"(no transition names the event "Clearde" of Game_IsAllEnemyDead.sureEvent)"},
        {"Resources/Machines/Level/RooftopVendor.machine", R"("eventName": "Introduced")",
         R"("eventName": "Introducde")", R"(eventName: there is no event "Introducde"; did you mean "Introduced"?)"},
        {"Resources/Materials/Water.mat", R"("_Color")", R"("_Colour")",
         R"(Water.mat: there is no value "_Colour"; did you mean "_Color"?)"},
        // Scripts
        {"Lua/Pause.lua", "board:Child('Title')", "board:Chlid('Titel')",
         R"(Pause.lua:{line}: nothing is called "Chlid"; did you mean "Child"?)"},
        {"Lua/Screens/mail.lua",
         "OnOpen = ", "OnOepn = ", R"(mail.lua:{line}: nothing reads "OnOepn"; did you mean "OnOpen"?)"},
        {"Lua/PvpClient.lua", ":Child('Panel')", ":Child('Pnael')",
         R"(: there is no object "Pnael"; did you mean "Panel"?)"},
        {"Lua/LevelManager.lua", "SetText('Summary'", "SetText('Sumamry'",
         R"(LevelManager.lua:{line}: there is no object "Sumamry"; did you mean "Summary"?)"},
    };
    ExpectHinted(slips);
}

// A script as people write it who come from other games. It plays without an error.
TEST_F(ContentCheckTest, PacksWhatPlays) {
    File::Write(content + "/Lua/Mod.lua", R"(
-- TODO: Game.Localization.Get('mod.title')
local Mod, Audio = {hour = os.date('*t').hour, unpack = table.unpack or unpack}, Game.Audio
for _, d in ipairs({{x = 1, y = 2}}) do Mod.sum = d.x end
local state = {debug = false}
if state.enter then state.enter() end
function Mod:Ring() if self.sound then self.sound:play() end end
if rawget(_G, 'OtherMod') then OtherMod.Register(Mod) end
if Audio.PlayLoud then Audio.PlayLoud(1) end
if state.debug then Console.Open('UI_Console') end
if DEBUG then require('mobdebug').start() end
local isCaught = not pcall(function() return undefined.member end)

local Events = {Get = function(self, name) return self[name] end}
function Events:Add(name, Hear) self[name] = Hear end
Events:Add('UI_CLICK', print)
Events:Add('Game.Over', print)
Events:Get('Game.Over')('over')
Game.Logger.Warn('The mod has no sounds.')
local function Key(text) return text end
Mod.places = {[Key('3,4')] = 'Orc.prefab'}
local Label = {SetText = function(self, text) self.text = text end}
Label:SetText('Summary:')

UI.scripts.UI_Base = {OnBack = UI.Close}
UI.scripts.UI_Derived = setmetatable({}, {__index = UI.scripts.UI_Base})
function class(name) _G[name] = {name = name} end
class 'Monster'
Mod.name = Monster.name
return Mod
)");
    const AuthorsMistake mistakes[] = {
        {"Lua/Preload.lua", "$", "require('Mod.lua')",
         R"(Mod.lua:21: there is no file "Resources/Prefabs/Orc.prefab")"},
        {"Lua/Levels.lua", "return {", "local Waves = {1, 2, 3, 4, 5}\nreturn {", ""},
        {"Setting/config.txt", "MaxLogLevel = 1", "MaxLogLevel = 4", ""},
    };
    ExpectHinted(mistakes);
}

// Nobody knows whether a script ever gets there.
TEST_F(ContentCheckTest, HintsAtWhatWasOnlyReadInAScript) {
    File::Write(content + "/Lua/Mod.lua", "");
    const AuthorsMistake mistakes[] = {
        {"Lua/Screens.lua", "'lobby.quitQuestion'", "'lobby.quitQuestoin'",
         R"(: there is no text "lobby.quitQuestoin")"},
        {"Lua/Screens/board.lua", "'Board/Guard.prefab'", "'Board/Gaurd.prefab'",
         R"(board.lua:{line}: there is no file "Resources/Prefabs/Board/Gaurd.prefab"; did you mean "Board/Guard.prefab"?)"},
        {"Lua/Screens/mail.lua", "'Menu/mail.png'", "'Menu/mial.png'",
         R"(mail.lua:{line}: there is no picture "Menu/mial.png"; did you mean "Menu/mail.png"?)"},
        {"Lua/Main.lua", "Localization.Get(", "Localization.Gte(",
         R"(Main.lua:{line}: Game.Localization has no "Gte"; did you mean "Get"?)"},
        {"Lua/Cafe/Purse.lua", "flying + amount", "flying + amuont",
         R"(Purse.lua:{line}: nothing is called "amuont"; did you mean "amount"?)"},
        {"Lua/Screens/comic.lua", "'school/morning'", "'school/mornign'",
         R"(comic.lua:{line}: there is no file "Setting/Cartoon/school/mornign"; did you mean "school/morning"?)"},
        {"Lua/LevelManager.lua", "UI.scripts.UI_Result", "UI.scripts.UI_Resutl",
         R"(LevelManager.lua:{line}: there is no file "Resources/Prefabs/UI/UI_Resutl"; did you mean "UI_Result"?)"},
        {"Lua/Mod.lua", "$", "local function Show() Toools.Show() end\n",
         R"(Mod.lua:{line}: nothing is called "Toools")"},
        {"Lua/Mod.lua", "$", "local function Play() Game.Audio.PlaySuond(1) end\n",
         R"(Mod.lua:{line}: Game.Audio has no "PlaySuond"; did you mean "PlaySound"?)"},
        {"Lua/Mod.lua", "$", "local function Read() require('Finds') end\n",
         R"(Mod.lua:{line}: there is no script "Finds"; did you mean "Finds.lua"?)"},
        {"Lua/Mod.lua", "$", "local List, Window = 'UI_Songs', 'UI_Cards'\n",
         R"(Mod.lua:{line}: there is no file "Resources/Prefabs/UI/UI_Cards"; did you mean "UI_Card"?)"},
        {"Lua/Mod.lua", "$", "local function Open() UI.Open(Window):Get('Engine.UiTxet') end\n",
         R"(Mod.lua:{line}: there is no class "Engine.UiTxet")"},
        {"Lua/Mod.lua", "$", "local function Tour(tour) tour.Key('Escpae') end\n",
         R"(Mod.lua:{line}: there is no key "Escpae"; did you mean "Escape"?)"},
        {"Lua/Mod.lua", "$", "local function Run()\nOtherMod.A()\nOtherMod.B()\nOtherMod.C()\nOtherMod.D()\nend\n", ""},
    };
    ExpectHinted(mistakes);
    EXPECT_EQ(Text::Pieces(Hints(), R"("OtherMod")").size(), 1 + 3) << "told for the first three lines";
}

TEST_F(ContentCheckTest, TellsWhatCantBeRead) {
    const AuthorsMistake mistakes[] = {
        {"Lua/Levels.lua", "return {", "return {{", "Lua/Levels.lua:14: '}' expected"},
        {"Setting/Skill/Json/MagicTb.json", R"("Shot": {)", R"("Shot" {)",
         "Setting/Skill/Json/MagicTb.json: line 2, column 10: expected ':'"},
        // What a spreadsheet saves in its own way
        {"Setting/Audio/audio.txt", "\tPlay_Jump", "\t\"Play_Jump\"",
         R"(Audio/audio.txt:{line}: "Play_Jump" has quotation marks around it)"},
        {"Setting/DropItem/DropItem.txt", "what it gives", "what it gives\xE9", "DropItem.txt:2: this isn't UTF-8"},
        {"Setting/Pvp/TeamFight/2-2-1-1.txt", "INT\t", "\"INT\"\t",
         R"(TeamFight/2-2-1-1.txt:1: "INT" has quotation marks around it)"},
        {"Setting/Language/generate/ja_JP.txt", "\t", ",", "ja_JP.txt:1: there are no tabs between the columns"},
    };
    ExpectTold(mistakes);
}
} // namespace
