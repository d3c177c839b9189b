#include "engine/machine/StateMachine.h"
#include "engine/reflect/Type.h"
#include "engine/render/Camera.h"
#include "engine/render/SceneLight.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TreeFile.h"
#include "engine/text/Json.h"
#include "engine/time/Time.h"
#include "engine/timeline/CutScene.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/fight/cutscenes/ZvEvent.h"
#include "game/fight/level/GameMode.h"
#include "game/online/FightConfig.h"
#include "game/online/coop/SyncMatinee.h"
#include "game/online/link/MemStream.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/LocalStatus.h"
#include "testing/fight/PartyTest.h"

using namespace Engine;
using namespace Game;
using Testing::StepSeconds;

namespace {
// Six seconds, in which fog comes up, the lamp goes out, and the statue looks away.
constexpr std::string_view Scenery = R"(
  {"name": "Statue"}, {"name": "Lamp"},
  {"name": "CG", "children": [{"name": "Scene", "active": false, "components": [{"type": "CutScene", "length": 6}], "children": [
    {"name": "Row", "components": [{"type": "CutSceneTimeline", "affected": "/World/Statue"}], "children": [
      {"components": [{"type": "ZvFogEvent", "fireTime": 0.5, "length": 3, "isOpenFog": true}]},
      {"components": [{"type": "ZvActiveObjectByPath", "fireTime": 2, "length": 1, "objectPaths": ["Lamp"], "actives": [false]}]},
      {"components": [{"type": "ZvActiveObject", "fireTime": 3, "active": false}]},
      {"components": [{"type": "ZvChangeCameraFovEvent", "fireTime": 3, "length": 2, "fovCurve": {"keys": [{"time": 0, "value": 20}]}}]},
      {"components": [{"type": "ZvSetPlaybackRateEvent", "fireTime": 100}]}]}]}]})";

struct CutSceneInLevel : Testing::PartyTest {
    enum class Side { Offline, Server };

    void Load(Side side = Side::Offline) {
        const bool isOffline = side == Side::Offline;
        StartParty(
            {.girls = 1, .screen = isOffline, .starts = isOffline, .scenery = std::string(Scenery), .machine = R"({
            "on": {"WaitServer": "Led"}, "states": [
              {"name": "Waiting"},
              {"name": "Play", "on": {"finished": "Over"}, "actions": [
                {"type": "Game_PlayMatinee", "sequenceCG": "Scene", "isHideMainCamera": true, "needOpenBossDescripte": true, "BossIcon": "Npc/boss.png"}]},
              {"name": "Over"}, {"name": "Led"}]})"});
        if (isOffline) RunLua("opened = opened or UI.WhenOpened(function(name) table.insert(opened, name) end) or {}");
    }

    static StateMachine& Machine() { return *GameMode::instance->gameFsm[0]; }

    static void Begin() {
        Machine().Switch(Machine().State("Play"));
        Testing::StepFrames();
    }

    static bool HasScreen() { return bool(Scene::Find("UI_Fight")); }

    std::string Opened() { return Eval("table.concat(opened, ' ')"); }

    // Returns what the scene can have changed.
    static std::string World() {
        const auto camera = Scene::FindTagged("MainCamera")->Get<Camera>();
        return Json::Write(SceneLight::fog) + Text::Format(" {0} {1} {2} {3} {4}", Find("Statue")->IsActive(),
                                                           Find("Lamp")->IsActive(), camera->IsEnabled(),
                                                           camera->layers, camera->fieldOfView);
    }
};

TEST_F(CutSceneInLevel, GivesTheCameraAndTheScreenBackInTime) {
    Load();
    Begin();
    EXPECT_FALSE(Camera::Main() || HasScreen());
    StepSeconds(2.5);
    EXPECT_TRUE(SceneLight::fog.isOn);
    EXPECT_FALSE(Find("Lamp")->IsActive());
    StepSeconds(2.3);
    EXPECT_FALSE(Camera::Main());
    StepSeconds(0.3); // at 5.1 s
    EXPECT_TRUE(Camera::Main());
    EXPECT_EQ(Opened(), "UI_SkipMovie");
    StepSeconds(0.85);
    EXPECT_EQ(Opened(), "UI_SkipMovie UI_Boss");
    StepSeconds(1.8); // at 7.8 s
    EXPECT_FALSE(HasScreen());
    EXPECT_EQ(Machine().ActiveName(), "Over");
    StepSeconds(0.5);
    EXPECT_TRUE(HasScreen());
    EXPECT_EQ(Opened(), "UI_SkipMovie UI_Boss");
    const std::string watched = World();

    Load();
    RunLua("opened = {}");
    Begin();
    StepSeconds(1);
    RunLua("Engine.Scene.Find('UI_SkipMovie/BtnSkip'):Get('Engine.Button'):Click()");
    StepSeconds(2.2);
    EXPECT_EQ(Opened(), "UI_SkipMovie UI_Boss");
    EXPECT_TRUE(HasScreen());
    EXPECT_EQ(Machine().ActiveName(), "Over");
    EXPECT_EQ(World(), watched) << "as if it had been watched";
}

TEST_F(CutSceneInLevel, EndsWithTheLevel) {
    Load();
    Begin();
    StepSeconds(1);
    GameMode::instance->GameEnd(emGameEndType::GET_EXIT);
    EXPECT_TRUE(Camera::Main());
    StepSeconds(6);
    EXPECT_TRUE(Camera::Main());
    EXPECT_EQ(Machine().ActiveName(), "Play");
    EXPECT_EQ(Eval("tostring(UI.IsOpen('UI_SkipMovie'))"), "false");
}

TEST_F(CutSceneInLevel, IsSkippedWhenAllPlayersHaveVoted) {
    Load(Side::Server);
    AddPlayer("Ann", {5, 0, 0});
    PlayServer();
    GameMode::instance->GameStart(GameMode::NoTimeLimit);
    Begin();
    StepSeconds(0.5);
    const int state = Machine().State("Play")->Index();
    const auto vote = [&](int player) {
        auto& record = Player(player).localStatus->localStatusSkipCG();
        const Bytes body = Text::FromHex(Hex(state) + "01");
        Online::MemReader reader(body);
        record.Owner().Dispatch(record.Type, record.Version + 1, reader);
    };
    vote(1);
    vote(1);
    StepSeconds(0.5);
    EXPECT_EQ(Machine().ActiveName(), "Play");
    vote(2);
    StepSeconds(0.5);
    EXPECT_EQ(Machine().ActiveName(), "Over");
}

// An authored scene may lack the objects that its events need.
TEST_F(CutSceneInLevel, PlaysEveryEventWithoutItsObjects) {
    Load();
    std::string rows;
    int events = 0;
    for (const Type* type : Type::All()) {
        const auto isBaseOf = [type](const Type* other) { return other != type && other->Is(*type); };
        if (!type->Is(TypeOf<ZvEvent>()) || std::ranges::any_of(Type::All(), isBaseOf)) continue;
        ++events;
        rows += Text::Format(R"(, {"components": [{"type": "{0}", "fireTime": {1}, "length": 0.2}]})", type->Name(),
                             events * 0.05);
    }
    EXPECT_EQ(events, 42);
    TreeFile::ReadScene(R"({"name": "All", "components": [{"type": "CutScene", "length": 3}], "children": [
        {"name": "Row", "components": [{"type": "CutSceneTimeline"}], "children": [)" +
                            rows.substr(2) + "]}]}",
                        "all.scene", {});
    Testing::AllowError(""); // most tell what they lack
    const auto scene = Find("All")->Get<CutScene>();
    int ends = 0;
    scene->whenFinished.Add([&](Ref<CutScene>) { ++ends; });
    scene->Play();
    StepSeconds(4);
    EXPECT_EQ(ends, 1);
}
} // namespace
