/*
 * Plays the sample's levels and checks what is told, shown and logged. A test may change content
 * files with Break, then calls Start, enters a level and steps it, while Thumbs feeds touches or
 * the automatic control fights. The lines that RunLevel tells are the record by which two fights
 * are compared. Such a comparison needs the same seed and, through ForgetLastFight, the same
 * starting time.
 */
#include "app/devtools/inspector/Records.h"
#include "app/sample/Play.h"
#include "engine/input/Input.h"
#include "engine/io/File.h"
#include "engine/machine/StateMachine.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/account/Player.h"
#include "game/audio/Audio.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/hud/screen/UI_Fight.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"
#include "testing/GameTest.h"
#include <set>

using namespace Engine;
using namespace Game;
using namespace Testing;
using testing::Contains, testing::HasSubstr, testing::StartsWith;

namespace {
// Plays with two thumbs: the left one walks towards the nearest monster until it is close, the right one fires.
class Thumbs {
  public:
    explicit Thumbs(bool fires) : fires(fires) {}

    // Called once a frame. The first call in a fight just puts the thumbs down; later ones drag
    // the left thumb, while the right one stays where it is. Since areDown isn't reset, each fight
    // needs a Thumbs of its own.
    void operator()() {
        const auto screen = Scene::Find("UI_Fight");
        if (!screen || GameMode::IsEnd()) {
            // Without the fight's screen, or after the end, no finger may stay down.
            InputFeed::Clear();
            return;
        }

        const Vec2 stick = Panels::ScreenPoint(Utils::SearchHierarchyForBone(screen, "Move"));
        const Vec2 trigger = Panels::ScreenPoint(Utils::SearchHierarchyForBone(screen, "Weapon"));
        if (!std::exchange(areDown, true)) {
            InputFeed::Press(LeftThumb, stick);
            if (fires) InputFeed::Press(RightThumb, trigger);
            return;
        }
        // The way has the length one or zero, so the thumb lies 80 pixels from the middle of the
        // stick or exactly on it.
        InputFeed::Move(LeftThumb, stick + WayToGo() * StickPixels);
    }

  private:
    enum Finger { LeftThumb, RightThumb };

    static constexpr float StickPixels = 80;
    static constexpr float CloseEnough = 4; // metres

    // Returns a direction on the screen, or zero to stand.
    static Vec2 WayToGo() {
        std::vector<Ref<SchoolAIController>> monsters;
        DamageCompentList::Instance().GetControllerByBatchID(monsters, "");
        const Vec3 here = Fight::GetLocalLeader()->Object()->Position();
        const auto distance = [&](const auto& monster) { return Distance(monster->Object()->Position(), here); };
        const auto nearest = std::ranges::min_element(monsters, {}, distance);
        // With no monsters, nearest is end(), which has to be ruled out before distance looks at
        // what it points to.
        if (nearest == monsters.end() || distance(*nearest) < CloseEnough) return {};
        // The stick is pushed as the camera sees the fight, so the way in the world becomes one on
        // the screen.
        return GameMode::instance->fightCamera->GetScreenDirection((*nearest)->Object()->Position() - here)
            .Normalized();
    }

    bool fires;
    bool areDown = false;
};

// Counts the pictures of elite skills on all health bars.
std::size_t ShownSkillIcons() {
    std::size_t count = 0;
    // An icon counts if its slot and the panel around it are both active, so the empty slots of a
    // shown panel are left out.
    for (const auto& object : Scene::Find("UI_HUD")->Descendants())
        if (object->Name() == "PnlSkillInfo" && object->IsActive())
            count += std::ranges::count_if(object->Children(), [](const auto& slot) { return slot->IsActive(); });
    return count;
}

struct FirstLevel : GameTest {
    using Lines = std::vector<std::string>;

    void Start() {
        // Nobody logs in, so the squad is weaker than a player's.
        Break("Lua/Levels.lua", "monsterLevel = 22", "monsterLevel = 1");
        // Comes last, so that the systems start with the changed files. For the same reason the
        // tests call Break before Start.
        StartAllSystems();
    }

    // Sets the clocks back to where the last fight found them. Times are rounded to floats, so a
    // fight that begins later could go differently even with the same seed.
    static void ForgetLastFight() {
        Scene::LoadNow("Empty");
        StepSeconds(1);
        Time::Rewind();
        GameMode::GameTime = 0;
    }

    // Returns the lines told about the fight, or none if the level couldn't be entered.
    static Lines Play(std::uint32_t seed, bool fires = true) {
        ForgetLastFight();
        Lines told;
        if (!Sample::EnterLevel(1, seed)) return told;
        Sample::RunLevel(Thumbs(fires), [&](const std::string& line) { told.push_back(line); });
        // Shows that the touches, and not the automatic control, did the fighting.
        EXPECT_FALSE(Fight::GetLocalTeam()->bAutoController);
        return told;
    }

    // Replaces a piece of one of the sample's files, as the test has left it.
    void Break(const std::string& path, std::string_view piece, std::string_view replacement) {
        const std::string text = File::ReadText(Path::AppFolder() + "/" + path);
        // If the piece were gone from the file, nothing would be replaced and the test would run
        // on unchanged content.
        ASSERT_THAT(text, HasSubstr(piece));
        AddFile(path, Text::Replace(text, piece, replacement));
    }
};

TEST_F(FirstLevel, IsWonByTouchesAloneAndPlaysTheSameAgain) {
    Start();
    const Lines first = Play(7);
    ASSERT_THAT(first, Contains(StartsWith("Won after")));
    EXPECT_TRUE(Scene::Find("UI_Result"));

    // Holds because Play rewinds the time before it enters the level again with the same seed.
    EXPECT_EQ(Play(7), first);
}

TEST_F(FirstLevel, IsLostByASquadThatNeverFires) {
    Break("Setting/Skill/MonsterStrength/FixedStrength.json", R"("ATK": [[1, 20])", R"("ATK": [[1, 400])"); // sooner
    Start();
    const Lines told = Play(7, /*fires=*/false);
    EXPECT_THAT(told, Contains(HasSubstr("Girl 3 is down.")));
    EXPECT_THAT(told, Contains(StartsWith("Lost after")));
    EXPECT_EQ(GameMode::instance->currEndReson(), emGameEndType::GET_PlayerDied);
}

TEST_F(FirstLevel, MayBeginWithAComic) {
    // The new state takes the place of "Wave 1" after "BeginPlay" and leads there once the story
    // has finished. The replacement ends in the same braces as the piece, so the file stays well
    // formed.
    Break("Resources/Machines/Level/RooftopWaves.machine", R"("BeginPlay": "Wave 1"}})",
          R"("BeginPlay": "Story"}},
    {"name": "Story", "actions": [{"type": "Game_Story", "StoryId": "level/vendor"}], "on": {"finished": "Wave 1"}})");
    Start();
    Player::me = std::make_shared<Player>();
    ASSERT_TRUE(Sample::EnterLevel(1, 7));
    StepSeconds(1);
    ASSERT_TRUE(Scene::Find("UI_Cartoon"));
    EXPECT_FALSE(Scene::Find("UI_Fight"));

    RunLua("Screens.Back()"); // skips it
    EXPECT_TRUE(StepUntil([] { return Scene::Find("UI_Fight") && !Scene::Find("UI_Cartoon"); }, 3));
}

using SecondLevel = FirstLevel;

TEST_F(SecondLevel, ShowsTheSkillsOfAnElite) {
    constexpr int PistolShot = 1001;
    constexpr int Guarded = 1102;
    constexpr int SlowOrb = 2020;
    constexpr int DeathBurst = 2021;

    Start();
    ASSERT_TRUE(Sample::EnterLevel(2, 1));
    for (const auto& machine : GameMode::instance->gameFsm) machine->Send("Checkpoint"); // skips the way to the boss

    // A reference, so that the condition below also sees units that join in later frames.
    const auto& units = DamageCompentList::Instance().ComList;
    const auto isElite = [](const auto& unit) { return !unit->Controller->GetEliteSkills().empty(); };
    ASSERT_TRUE(StepUntil([&] { return std::ranges::any_of(units, isElite); }, 6));
    // Copies the entry, since the list may change while frames pass.
    const auto elite = *std::ranges::find_if(units, isElite);
    EXPECT_EQ(ShownSkillIcons(), 3u);

    std::set<int> casts;
    elite->Controller->OnCastSkill.Add([&](int skillId) { casts.insert(skillId); });
    const auto girl = Fight::GetLocalLeader()->Object()->Get<SchoolPlayerController>();
    // Moves the elite near the girl, who doesn't attack it yet, so the orb can't be an answer to a
    // hit.
    elite->Controller->Object()->SetPosition(girl->Object()->Position() + Vec3{0, 0, 5});
    EXPECT_TRUE(StepUntil([&] { return casts.contains(SlowOrb); }, 6)) << "by itself";

    // Twenty hits are more than the ten that the guarded skill needs. No frame passes between
    // them, so both skills must be reported from within DoTakeDamage.
    for (int hit = 0; hit < 20 && elite->IsAlive(); ++hit)
        elite->DoTakeDamage(girl->DamageCom().get(), PistolShot, emAtcResult::Hit, 80);
    EXPECT_THAT(casts, testing::IsSupersetOf({Guarded, DeathBurst})) << "at the tenth hit, and as it dies";
}

TEST_F(SecondLevel, GivesItsBossMusicOfHisOwn) {
    Start();
    ASSERT_TRUE(Sample::EnterLevel(2, 1));
    EXPECT_EQ(Audio::GetIsPlayingMusic(), "Play_Music_Battle");
    // Sent to each of the level's machines, as in the test above, to reach the boss without
    // fighting the way there.
    for (const auto& machine : GameMode::instance->gameFsm) machine->Send("Checkpoint");
    EXPECT_TRUE(StepUntil([] { return Audio::GetIsPlayingMusic() == "Play_Bgm_Fight_012_Interactive"; }, 6));
}

TEST_F(SecondLevel, EndsTheSameWhileTheInspectorShowsEverything) {
    // Reads the components, inactive ones too, in every hundredth frame and drops the text, since
    // what matters is whether reading changes the fight. The lambda counts its own frames and is
    // therefore mutable.
    const auto showAll = [frame = 0]() mutable {
        constexpr int FramesBetweenLooks = 100;
        if (++frame % FramesBetweenLooks != 0) return;
        for (const auto& component : Scene::All<Component>(Include::Inactive)) {
            RemoteDebugger::Serialize(RemoteDebugger::CompObj(component));
            RemoteDebugger::Serialize(RemoteDebugger::ComponentExtension::GetPropertys(component));
        }
    };
    const auto play = [](const std::function<void()>& eachFrame) {
        Lines told;
        ForgetLastFight();
        EXPECT_TRUE(Sample::EnterLevel(2, 3));
        // No thumbs play here, so the automatic control is asked for in each of the two fights.
        UI_Fight::RequestAutoFight(true);
        EXPECT_TRUE(Sample::RunLevel(eachFrame, [&](const std::string& line) { told.push_back(line); }));
        return told;
    };
    Start();
    const Lines alone = play([] {});
    // If reading a component drew a random number or altered a unit, the lines could differ from
    // those of the fight alone.
    EXPECT_EQ(play(showAll), alone);
}

// One piece of one file to spoil. The piece must occur in the file, as Break insists on it.
struct Mistake {
    const char* name;
    const char* file;
    const char* piece;
    const char* replacement;
    const char* error; // must be part of a logged one
};

struct BrokenContent : FirstLevel, testing::WithParamInterface<Mistake> {};

TEST_P(BrokenContent, IsNamedInAnError) {
    const Mistake& mistake = GetParam();
    Break(mistake.file, mistake.piece, mistake.replacement);
    Start();
    // Some mistakes keep the level from starting and are logged by then. Others show up during the
    // fight, so the leader walks towards the monsters for 400 frames of 0.05, which makes 20
    // seconds.
    if (Sample::EnterLevel(1, 7)) {
        Thumbs thumbs(/*fires=*/false);
        for (int frame = 0; frame < 400; ++frame) {
            thumbs();
            StepFrames(1, 0.05);
        }
    }
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr(mistake.error)));
}

// The error names what was looked for in vain. Where a reference is changed, that is the new name,
// such as Monster/Ooze; where the thing itself is renamed, it is the old one, such as North. Level
// 1 is the map 100 + 1, hence 101 in the last row.
const Mistake Mistakes[] = {
    {"MonsterRow", "Resources/Machines/Level/RooftopWaves.machine", R"("enemyID": 101)", R"("enemyID": 777)", "777"},
    {"MonsterPrefab", "Setting/Npc/MonsterTemplate.txt", "\tMonster/Slime\t", "\tMonster/Ooze\t", "Monster/Ooze"},
    {"MapPrefab", "Setting/Map/map.txt", "Rooftop.prefab", "Cellar.prefab", "Map/Cellar"},
    {"BirthPoints", "Resources/Prefabs/Map/Rooftop.prefab", R"("North")", R"("South")", "North"},
    {"AnimatorState", "Resources/Animators/Minion.controller", R"("attack")", R"("bite")", "attack"},
    {"MapFunction", "Lua/Map.lua", "Map.OnEnter", "Map.OnEntry", "Map.OnEnter"},
    {"RulesFunction", "Lua/Rules.lua", "DestroyCartoon", "DropCartoon", "GameManager.DestroyCartoon"},
    {"LevelEntry", "Lua/Levels.lua", "[101]", "[111]", "no level 101"},
};
// The row's name becomes part of the test's name, so it must be unique and made of letters, digits
// or underscores.
INSTANTIATE_TEST_SUITE_P(, BrokenContent, testing::ValuesIn(Mistakes), [](const auto& one) { return one.param.name; });
} // namespace
