/*
 * Tests how café actors get their actions, take part in events, walk, use furniture, eat and pay.
 * The fixture enters the café and replaces the script that chooses a pet's action, so that routine
 * thinking has a known result. Actors are registered under a guid, and events refer to them by it.
 * Time passes only where a test steps frames or seconds, so the order of steps and expectations
 * matters: some effects must show at once, others only after a frame. Actions that need a state
 * machine run from small graphs written in the tests.
 */
#include "engine/machine/StateMachine.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/scene/Scene.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/ai/NCafeGuest.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/editor/NCafeEditorController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "game/config/records/Cafe.h"
#include "game/net/ServerStatus.h"
#include "testing/CafeTest.h"

namespace {
using namespace Game;
using M = NCafeManager;

// An actor whose actions end when the test says so.
class Performer : public NCafeAiChar {
  public:
    // In the order received. DoAction only records, so an action lasts until the test calls
    // AiThink.
    std::vector<std::string> actions;

    // This type leads the think loop to NCafeLogic.OnNewPetThink, which SetUp replaces.
    NCafeAIType Type() const override { return NCafeAIType::PetNew; }

    void DoAction(const std::string& action) override { actions.push_back(action); }

    DESCRIBE_CLASS(Performer, (NCafeAiChar)) {}
};

class CafeAiTest : public Testing::CafeTest {
  protected:
    void SetUp() override {
        CafeTest::SetUp();
        EnterCafe();
        RunLua("function NCafeLogic.OnNewPetThink() return 'Wander' end");
    }

    static Engine::Ref<Performer> Add(std::uint32_t guid) {
        const auto actor = Engine::Scene::New("actor")->Add<Performer>();
        // Set before the actor is registered, since LaunchEvent, GetObject and DestroyAiObject
        // find him by it.
        actor->Guid = guid;
        M::Ai->AddAiObjectNoCall(actor);
        return actor;
    }
};

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(CafeAiTest, AnEventTakesItsPerformersFromTheirRoutine) {
    const auto waiter = Add(1), guest = Add(2);
    waiter->AiThink();
    Testing::StepFrames();
    EXPECT_THAT(waiter->actions, ElementsAre("Wander"));

    int finished = 0;
    const auto event = M::Ai->LaunchEvent(1, 2, "Serve", NCafeEvent::ByLauncher);
    event->onFinish = [&] { ++finished; };
    // Checked before a frame is stepped: the guest must be taken as soon as the event is launched,
    // while the waiter's "Serve" comes with the next frame.
    EXPECT_EQ(guest->BusyValue(), 1) << "he is waited upon";
    Testing::StepFrames();
    EXPECT_THAT(waiter->actions, ElementsAre("Wander", "Serve"));
    EXPECT_EQ(finished, 0);

    // The launcher's next think is what ends a ByLauncher event. onFinish runs within this call,
    // and both are free again before the frame that brings "Wander".
    waiter->AiThink(); // she has served him
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(waiter->BusyValue() + guest->BusyValue(), 0);
    Testing::StepFrames();
    EXPECT_THAT(waiter->actions, ElementsAre("Wander", "Serve", "Wander"));
}

TEST_F(CafeAiTest, EventsEndWithoutTheirPerformers) {
    const auto guest = Add(2);
    int finished = 0, cancelled = 0;
    // The handler is attached after the launch, so even an event without a launcher may not finish
    // inside LaunchEvent; it ends with the next frame. It counts as finished, not cancelled.
    M::Ai->LaunchEvent(99, 2, "Serve", NCafeEvent::ByLauncher)->onFinish = [&] { ++finished; };
    Testing::StepFrames();
    EXPECT_EQ(finished, 1) << "nobody has the guid 99";
    EXPECT_EQ(guest->BusyValue(), 0);

    Add(1);
    M::Ai->LaunchEvent(1, 2, "Serve", NCafeEvent::ByLauncher)->onCancel = [&] { ++cancelled; };
    // No frame has passed since the launch, so the cancelling and the guest's release must happen
    // within this call.
    M::Ai->DestroyAiObject(1);
    EXPECT_EQ(cancelled, 1);
    EXPECT_EQ(guest->BusyValue(), 0);
    EXPECT_FALSE(M::Ai->GetObject(1));
}

// Each state holds an action that can't do its work, and each must still finish. The machine stays
// at the first one that hangs, so ActiveName tells which it was.
TEST_F(CafeAiTest, NoStateLastsForEver) {
    Testing::ExpectError("no function named : Nobody.Has");
    Testing::ExpectError("has no event to draw");
    const auto machine = Add(1)->Object()->Add<Engine::StateMachine>();
    machine->SetGraph(Engine::MachineGraph::Read(R"({"start": "Play", "states": [
        {"name": "Play",
         "actions": [{"type": "NCafeFSMS_PlayAnim", "AnimationName": "unknown", "isAnimCompleteFinish": true}],
         "on": {"finished": "Ask"}},
        {"name": "Ask", "actions": [{"type": "NCafeFSMS_CallLua", "LuaFunc": "Nobody.Has"}], "on": {"finished": "Draw"}},
        {"name": "Draw", "actions": [{"type": "NCafeFSMS_Random"}], "on": {"finished": "Eat"}},
        {"name": "Eat", "actions": [{"type": "NCafeFSMS_CheckPetFood"}], "on": {"finished": "Over"}},
        {"name": "Over"}]})",
                                                 "test.json"));
    // The unknown animation never completes, so only a time limit ends "Play". It must fall
    // between 9 and 11 seconds; the other three states have to pass within the same 2 seconds.
    Testing::StepSeconds(9);
    EXPECT_EQ(machine->ActiveName(), "Play");
    Testing::StepSeconds(2);
    EXPECT_EQ(machine->ActiveName(), "Over");
}

TEST_F(CafeAiTest, ASlowWalkerArrivesAndOneWhoIsHeldUpGivesUp) {
    // The way is 5 × 0.3 = 1.5 m. A Speed of 5 / 66 cells per second covers it in 66 seconds,
    // about 2.3 cm in each.
    constexpr float WaySeconds = 66; // 5 cells of 0.3 m
    const auto send = [](std::uint32_t guid, const char* from, Engine::Vec3 way) {
        const auto actor = Add(guid);
        actor->Object()->SetPosition(M::Settings->ScenePoint(from, /*flag=*/0)->Position());
        // Relative to the scene point, so the position has to be set first. The place, speed and
        // agent are all there before the graph is set, so that "Go" finds them when it begins.
        actor->MovePos = actor->Object()->Position() + way;
        actor->Speed = 5 / WaySeconds;
        actor->Object()->Add<Engine::NavigationAgent>();
        const auto machine = actor->Object()->Add<Engine::StateMachine>();
        machine->SetGraph(Engine::MachineGraph::Read(R"({"start": "Go", "states": [
            {"name": "Go", "actions": [{"type": "NCafeFSMS_MovetoTargetPos"}], "on": {"finished": "Over"}},
            {"name": "Over"}]})",
                                                     "test.json"));
        return machine;
    };
    const auto slow = send(1, "Queue_1", {0, 0, -1.5f});
    const auto heldUp = send(2, "Queue_3", {0, 0, -1.5f});
    Testing::StepSeconds(1);
    // Done after a second, when the walk is under way, so that its start doesn't set the speed
    // anew.
    heldUp->Object()->Get<Engine::NavigationAgent>()->SetSpeed(0);
    // At 61 seconds the slow one has about 1.4 m behind him and must not be taken for stuck, while
    // the other must have given up. Ten more seconds make 71, past the 66 needed.
    Testing::StepSeconds(WaySeconds - 6);
    EXPECT_EQ(slow->ActiveName(), "Go");
    EXPECT_EQ(heldUp->ActiveName(), "Over");
    Testing::StepSeconds(10);
    EXPECT_EQ(slow->ActiveName(), "Over");
    EXPECT_NEAR(Distance(slow->Object()->Position(), slow->Object()->Get<Performer>()->MovePos), 0, 0.2f);
}

TEST_F(CafeAiTest, WhoeverIsCalledAwayLeavesTheFurniture) {
    const auto guest = Engine::Scene::New("guest", Engine::Scene::New("room"))->Add<NCafeGuest>();
    const auto room = guest->Object()->Parent();
    // Set by hand to what NCafeFSMS_AttachToInteractiveObj records before it changes the parent.
    guest->currParent = room;
    guest->Object()->SetParent(Engine::Scene::New("seat"));
    guest->DoAction("Leave");
    EXPECT_EQ(guest->Object()->Parent(), room);
    // Leaving again, with no furniture in use, must not move him from the room.
    guest->DoAction("Leave");
    EXPECT_EQ(guest->Object()->Parent(), room);
}

TEST_F(CafeAiTest, AMealLastsLongerWhileThePlayerDecorates) {
    const auto guest = Engine::Scene::New("guest")->Add<NCafeGuest>();
    // Taken once, so that the expected times don't depend on the clock moving on during the test.
    const std::uint64_t now = ServerStatus::Timestamp();
    guest->Seat = std::make_shared<NCafeGuestSeat>();
    guest->Seat->guest = std::make_shared<NCafeGuestData>();
    guest->Seat->guest->StartTime = now;
    guest->Seat->guest->Coffee = 1;
    // Works from the start time and coffee set above, so it has to come after them.
    guest->CalcEatCoffeeTime();
    const auto seconds = static_cast<std::uint64_t>(M::Settings->CoffeeItem(1)->Time);
    EXPECT_EQ(guest->EatEndTime(), now + seconds);

    M::Editor->StartEditorMode();
    // Only whole seconds are added: 12.7 lengthen the meal by 12, where rounding would give 13.
    Testing::StepSeconds(12.7);
    M::Editor->EndEditorMode();
    EXPECT_EQ(guest->EatEndTime(), now + seconds + 12);
}

TEST_F(CafeAiTest, APaymentIsSplitAmongItsCoinsAndNeverLost) {
    // Stands in for the script that receives the gold and notes each amount with the seconds since
    // the start.
    RunLua("arrived = {} start = Engine.Time.Real() "
           "function CoffeeCommon.MinusCacheGold(gold) "
           "  arrived[#arrived + 1] = string.format('%d after %.1f', gold, Engine.Time.Real() - start) end");
    // 10 gold in 3 coins gives 3, 3 and 4, the last taking the remainder. They arrive 0.3 seconds
    // apart from 4.7 on, so at 5.2 the third, due at about 5.3, is still lying there.
    NCafeGuest::GenerateCoins(/*isEx=*/false, /*GoldSum=*/10, /*max=*/3, {}, /*baseTime=*/4.7f,
                              /*isFromExchange=*/false);
    Testing::StepSeconds(5.2);
    EXPECT_EQ(Eval("table.concat(arrived, ', ')"), "3 after 4.7, 3 after 5.0");
    LeaveCafe(); // while the last one lies there
    EXPECT_EQ(Eval("#arrived"), "3");
    // Leaving pays the last coin at once. Only the amount is checked, as the time depends on when
    // he left.
    EXPECT_THAT(Eval("arrived[3]"), testing::StartsWith("4 "));
}
} // namespace
