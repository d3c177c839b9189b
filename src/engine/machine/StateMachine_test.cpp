/*
 * Runs state machines, read from JSON graphs, in a live scene and checks which hooks ran, in which
 * order, and what was logged. Probe actions append each hook to the shared list `calls`, then run
 * the reaction stored under that same text, which lets a test send, switch or destroy from inside
 * a hook. Taken hands the list over and empties it, so an expectation covers just what happened
 * since the last one. The fixture supplies a scene object, the machine that Make puts on it and a
 * listener that gathers the log. Events and switches act within the call, while waits, contacts
 * and "finished" need the app to be stepped.
 */
#include "engine/io/LogListener.h"
#include "engine/machine/StateMachine.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include <gmock/gmock.h>

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {
struct Probe;
std::vector<std::string> calls;
std::map<std::string, std::function<void(Probe&)>> reactions; // by call: "a enter"

// Notes its hooks and reacts as the test says. "once" finishes on entry.
struct Probe : Action {
    std::string id;
    // While `quiet` holds, as it does by default, OnUpdate leaves no note, so the expected lists
    // don't depend on how many frames a test steps.
    bool once = false, touches = false, quiet = true;
    Bindable<float> pace;
    Bindable<Ref<SceneObject>> target;
    std::vector<Ref<SceneObject>> points;
    // Stays 0 unless Reset runs, so a 7 proves that the hook was called on an action made from
    // JSON.
    int fromReset = 0;

    // The text is noted before its reaction runs, so whatever the reaction causes is listed after
    // it. The id "a1" and the hook "enter" give the key "a1 enter".
    void Note(const std::string& hook) {
        calls.push_back(id + " " + hook);
        if (auto found = reactions.find(calls.back()); found != reactions.end()) found->second(*this);
    }

    void Reset() override { fromReset = 7; }

    // `touches` must have been read from the JSON before this hook runs, since the wish for
    // contacts is taken from it here.
    void OnCreate() override { wantsContacts = touches; }

    void OnEnter() override {
        Note("enter");
        if (once) Finish();
    }

    void OnUpdate() override {
        if (!quiet) Note("frame");
    }

    void OnContact(Contact phase, Collider&) override { Note(phase == Contact::Began ? "touched" : "contact"); }

    void OnExit() override { Note("exit"); }
    DESCRIBE(Probe, (Action), id, once, touches, quiet, pace, target, points, fromReset)
};

struct Stepper : Action {
    int steps = 0, guis = 0;

    Stepper() { wantsSteps = true; }

    void OnFixedUpdate() override { ++steps; }

    void OnGui() override { ++guis; }
    DESCRIBE(Stepper, (Action), steps, guis)
};

struct Walker : Component {
    Ref<SceneObject> goal;

    // The fixed 5 lets a test see that a CallMethod action stored the result in a variable.
    int Follow(Ref<SceneObject> who) {
        goal = who;
        return 5;
    }
    DESCRIBE(Walker, (Component), Follow)
};
// The graphs name these classes by text, as in "type": "Probe", so they have to be registered
// before a graph is read.
REGISTER(Probe, Stepper, Walker)

std::vector<std::string> Taken() { return std::exchange(calls, {}); }

// "deaf" stands here twice: state A maps it to null, the whole machine maps it to C. "finished"
// leads on from B alone, and C has neither actions nor transitions of its own.
constexpr std::string_view graph = R"({
  "states": [
    {"name": "Start", "actions": [{"type": "Probe", "id": "s"}], "on": {"go": "A", "Birth": "A"}},
    {"name": "A", "actions": [{"type": "Probe", "id": "a1"}, {"type": "Probe", "id": "a2"}],
     "on": {"go": "B", "back": "Start", "deaf": null}},
    {"name": "B", "actions": [{"type": "Probe", "id": "b"}], "on": {"finished": "Start", "go": "A"}},
    {"name": "C"}
  ],
  "on": {"any": "C", "deaf": "C"}
})";

struct MachineTest : testing::Test {
    Ref<SceneObject> object = Scene::New("Monster");
    Ref<StateMachine> machine;
    std::vector<std::string> logged;
    // The kind is ignored, so an empty `logged` means that no message of any kind came in, not
    // just no error.
    Log::Listener listener{[this](std::string_view text, std::string_view, Log::Kind) { logged.emplace_back(text); }};

    // Each call adds another machine to the current `object` and makes `machine` refer to it. The
    // path is what the tests look for in the messages.
    Ref<StateMachine> Make(std::string_view json = graph) {
        machine = object->Add<StateMachine>();
        machine->SetGraph(MachineGraph::Read(json, "Monsters/test.json"));
        return machine;
    }
};

TEST_F(MachineTest, ActsWithinTheCallFromOutside) {
    Make();
    EXPECT_EQ(machine->ActiveName(), "Start");
    EXPECT_THAT(Taken(), ElementsAre()) << "nothing is entered before the first frame or event";
    machine->Send("Birth");
    EXPECT_THAT(Taken(), ElementsAre("s enter", "s exit", "a1 enter", "a2 enter"));
    // None of these three may run a hook: the list taken below holds nothing but the exit and
    // entry caused by Switch.
    machine->Send("unknown");
    machine->Send("");
    machine->Send("deaf"); // the state's own entry comes first
    EXPECT_EQ(machine->ActiveName(), "A");
    // Switching to the state that is already active is a full exit and entry, not a no-op.
    machine->Switch(machine->ActiveState());
    EXPECT_THAT(Taken(), ElementsAre("a1 exit", "a2 exit", "a1 enter", "a2 enter"));
    machine->Send("any");
    EXPECT_EQ(machine->ActiveName(), "C");

    auto other = Scene::New("Other")->Add<StateMachine>();
    // The graph is shared, but each machine builds its own states from it, so the other machine's
    // "A" is foreign here although the names match.
    other->SetGraph(machine->Graph());
    EXPECT_THROW(machine->Switch(other->State("A")), Error);
    EXPECT_THROW(machine->Switch({}), Error);
    EXPECT_EQ(machine->ActiveName(), "C");
}

TEST_F(MachineTest, WaitsForTheHookThatSends) {
    Testing::ExpectError("goes round in circles");
    Make();
    // The second event acts in the state that the first one led to, after that has been entered.
    reactions["a1 enter"] = [](Probe& a) {
        reactions.clear();
        a.Send("go");
        a.Send("go");
        a.Note("goes on");
    };
    machine->Send("go");
    EXPECT_THAT(Taken(), ElementsAre("s enter", "s exit", "a1 enter", "a1 goes on", "a1 exit", "b enter", "b exit",
                                     "a1 enter", "a2 enter"))
        << "a2 wasn't entered the first time, so it wasn't left";

    // A and B now send each other on from their entry hooks, which would never settle. The machine
    // has to give up with one message, and the second Send into the same loop must not add
    // another.
    reactions["a1 enter"] = reactions["b enter"] = [](Probe& probe) { probe.Send("go"); };
    machine->Send("go");
    machine->Send("go");
    EXPECT_THAT(logged, ElementsAre(HasSubstr("Monsters/test.json: the state"))) << "told once, and the game goes on";
}

TEST_F(MachineTest, ExitHooksCannotUndoASwitch) {
    Make();
    machine->Switch(machine->State("A"));
    Taken();
    // The old state still counts as active while its exit hooks run, so "back" would lead to Start
    // if it were acted on. "any" leads to C from every state, so if the delayed event survived,
    // the step below would end in C instead of B.
    reactions["a1 exit"] = [&](Probe& a) {
        EXPECT_EQ(machine->ActiveName(), "A");
        a.Send("back");
        a.SendLater("any", 0);
    };
    machine->Switch(machine->State("B"));
    App::Step(0.05);
    EXPECT_EQ(machine->ActiveName(), "B");
}

TEST_F(MachineTest, FinishesInTheNextUpdate) {
    Make();
    machine->Switch(machine->State("B"));
    App::Step(0.05);
    Ref<Action> b = machine->ActiveState()->ActiveAction();
    // Finish only marks the action. B would go to Start on "finished", but that event waits for
    // the next update, so the "go" sent before it leads to A.
    b->Finish();
    EXPECT_TRUE(b->IsFinished() && !b->IsActive());
    EXPECT_EQ(machine->ActiveName(), "B");
    machine->Send("go"); // wins
    App::Step(0.05);
    EXPECT_EQ(machine->ActiveName(), "A");
    // b belongs to B, which has been left by now. Then A's own actions finish too, and A stays
    // active because neither it nor the whole machine names "finished".
    b->Finish(); // a late timer
    for (auto& action : machine->ActiveState()->ActiveActions()) action->Finish();
    App::Step(0.05);
    EXPECT_EQ(machine->ActiveName(), "A") << "there is no transition for it";

    machine->Switch(machine->State("B"));
    // A disabled action doesn't count as unfinished, so with b switched off nothing keeps B from
    // finishing, and the step leads to Start.
    b->SetEnabled(false); // holds nothing up
    App::Step(0.05);
    EXPECT_EQ(machine->ActiveName(), "Start");
    machine->Switch(machine->State("B"));
    EXPECT_EQ(machine->ActiveState()->ActiveActions().size(), 0u);
}

TEST_F(MachineTest, DisabledMachinesKeepTheirState) {
    Make();
    App::Step(0.05);
    machine->SetEnabled(false);
    machine->Send("go");
    EXPECT_EQ(machine->ActiveName(), "Start");
    machine->SetEnabled(true);
    machine->Send("go");
    machine->SetEnabled(false);
    EXPECT_EQ(machine->ActiveName(), "A");
    Taken();
    // Restart leaves A at once even though the machine is disabled, but Start can't be entered
    // until the machine runs again. That is why "s enter" shows up only with the Birth below.
    machine->Restart();
    EXPECT_THAT(Taken(), ElementsAre("a1 exit", "a2 exit"));
    machine->SetEnabled(true);
    machine->Send("Birth");
    EXPECT_THAT(Taken(), ElementsAre("s enter", "s exit", "a1 enter", "a2 enter"));
}

TEST_F(MachineTest, CopiesStartAnew) {
    Make();
    machine->Send("go");
    // The original is in A by now, yet the copy begins at Start with none of its hooks run. It
    // also builds states of its own, so it refuses those of the original.
    auto copy = Scene::Copy(object)->Get<StateMachine>();
    Taken();
    copy->Send("Birth"); // in the call that makes the monster
    EXPECT_THAT(Taken(), ElementsAre("s enter", "s exit", "a1 enter", "a2 enter"));
    EXPECT_NE(copy->State("A"), machine->State("A"));
    EXPECT_THROW(copy->Switch(machine->State("A")), Error);
}

TEST_F(MachineTest, EndsQuietlyWithItsObject) {
    for (bool now : {true, false}) {
        object = Scene::New("Monster");
        Make();
        // The object is destroyed in the middle of an entry, once with DestroyNow and once with
        // Destroy. The hook itself goes on to its end, but its Send and Finish must have no
        // effect: a2 isn't entered, no exit hook runs and nothing is logged.
        reactions["a1 enter"] = [&](Probe& a) {
            now ? Scene::DestroyNow(object) : Scene::Destroy(object);
            a.Send("go");
            a.Finish();
        };
        machine->Send("go");
        App::Step(0.05);
        EXPECT_THAT(Taken(), ElementsAre("s enter", "s exit", "a1 enter"));
        EXPECT_FALSE(machine);
    }
    EXPECT_THAT(logged, ElementsAre());
    EXPECT_TRUE(StateMachine::All().empty());
}

TEST_F(MachineTest, DeliversLateEventsAndReachesTargets) {
    Make();
    auto below = Scene::New("Part", object)->Add<StateMachine>();
    below->SetGraph(machine->Graph());
    // The event is due after 0.1 s: the first step brings the clock to 0.05, the second to 0.11.
    // In between the sender moves on to C, which must not cancel it.
    auto sent = machine->SendLater("go", 0.1f, {.kind = TargetKind::SubMachines});
    App::Step(0.05);
    EXPECT_TRUE(sent->pending);
    machine->Send("any"); // whatever its state does meanwhile
    App::Step(0.06);
    EXPECT_FALSE(sent->pending);
    EXPECT_EQ(below->ActiveName(), "A");
    below->Send({.kind = TargetKind::Host}, "nothing");
    // With no object given, the target is the sender's own object, so `below` hears itself and
    // goes from A back to Start. The call after it names the object and so reaches the same
    // machine from above.
    below->Send({.kind = TargetKind::Object}, "back");
    EXPECT_EQ(below->ActiveName(), "Start");
    machine->Send({.kind = TargetKind::Object, .object = below->Object()}, "go");
    EXPECT_EQ(below->ActiveName(), "A");
    StateMachine::SendAll("any");
    EXPECT_EQ(below->ActiveName(), "C");
}

TEST_F(MachineTest, ContactsReachDisabledActionsToo) {
    Make(R"({"states": [{"name": "Gear", "actions": [
        {"type": "Probe", "id": "gear", "touches": true, "enabled": false}, {"type": "Probe", "id": "deaf"},
        {"type": "Stepper"}]}]})");
    object->Add<SphereCollider>()->SetTrigger(true);
    auto girl = Scene::New("Girl");
    girl->Add<SphereCollider>();
    girl->Add<Body>();
    App::Step(0.05);
    App::Step(0.05);
    // The gear action is disabled from the start, yet it must note the touch. Only a superset is
    // asked for, because a contact that lasts adds notes of its own.
    EXPECT_THAT(Taken(), testing::IsSupersetOf({"deaf enter", "gear touched"}));
    const auto stepper = machine->ActiveState()->Actions()[2].As<Stepper>();
    EXPECT_GT(stepper->steps, 0);
    EXPECT_GT(stepper->guis, 0);
}

TEST_F(MachineTest, ParametersFollowTheirVariables) {
    // The graph refers to "/Girl" and "Hand", so both objects are made before it is read.
    auto girl = Scene::New("Girl");
    auto hand = Scene::New("Hand", object);
    Make(R"({"variables": {"speed": 2.5, "count": 1, "girl": {"type": "SceneObject", "value": "/Girl"}},
             "states": [{"name": "One", "actions": [
                 {"type": "Probe", "pace": {"variable": "speed"}, "target": {"variable": "girl"},
                  "points": ["Hand", "/Girl"]},
                 {"type": "Probe", "pace": 0, "target": "Hand"}, {"type": "Probe"}]}]})");
    EXPECT_THAT(logged, ElementsAre());
    auto probe = [&](int i) { return machine->State(0)->Actions().at(std::size_t(i)).As<Probe>(); };
    EXPECT_THAT(probe(0)->points, ElementsAre(hand, girl));
    EXPECT_EQ(probe(0)->fromReset, 7);
    // Three kinds of target: bound to a variable, written as a path from the machine's object, and
    // left out, in which case the owner steps in.
    EXPECT_EQ(probe(0)->ObjectOr(probe(0)->target), girl);
    EXPECT_EQ(probe(1)->ObjectOr(probe(1)->target), hand);
    EXPECT_EQ(probe(2)->ObjectOr(probe(2)->target), object);
    // A literal 0 counts as set. Only a parameter that the JSON leaves out doesn't.
    EXPECT_TRUE(probe(1)->pace.IsSet() && !probe(2)->pace.IsSet());

    machine->Set("speed", 4);
    EXPECT_EQ(probe(0)->pace.Get(), 4);
    probe(0)->pace.Set(1.5f);
    EXPECT_EQ(machine->Get("speed"), Value(1.5f));
    // Assigning 9 replaces the binding and doesn't write through it, so the variable keeps 1.5.
    // The old value in `first` still knows its variable, and putting it back makes the parameter
    // follow "speed" again.
    auto first = std::exchange(probe(0)->pace, 9.0f);
    EXPECT_EQ(first.Name(), "speed");
    probe(0)->pace = first;
    EXPECT_EQ(probe(0)->pace.Get(), 1.5f);
    EXPECT_THROW(machine->Set("none", 1), Error);

    Scene::DestroyNow(girl);
    // An object variable reads as null once its object is destroyed, without anybody setting it.
    EXPECT_FALSE(machine->Get("girl"));
    EXPECT_FALSE(probe(0)->ObjectOr(probe(0)->target)) << "a dead target isn't replaced by the owner";
}

TEST_F(MachineTest, TellsMistakesAndLoadsTheRest) {
    Testing::ExpectError("Monsters/test.json");
    Testing::ExpectError("broken.json");
    // Each of the eight mistakes gives one message with its place in the JSON, and the rest still
    // loads. As there is no state "Z", the first state is the start, and its event "on" still
    // leads to B.
    Make(R"({"states": [{"name": "A", "actions": [{"type": "Prob"}, {"type": "Probe", "speed": 1, "id": "x"},
                                                  {"type": "Probe", "pace": {"variable": "gone"}}],
                         "on": {"go": "Nowhere", "on": "B", "Finished": "B"}},
                        5, {"name": "B"}], "start": "Z", "extra": 1})");
    EXPECT_THAT(logged,
                testing::UnorderedElementsAre(
                    HasSubstr("test.json: states[0].actions[0]: There is no Action class \"Prob\""),
                    HasSubstr("states[0].actions[1].speed: there is no such field"),
                    HasSubstr("states[0].actions[2].pace: there is no variable \"gone\""),
                    HasSubstr("states[0].on.go: there is no state \"Nowhere\""),
                    HasSubstr("states[0].on.Finished: the event is called \"finished\""), HasSubstr("states[1]: "),
                    HasSubstr("start: there is no state \"Z\""), HasSubstr("extra: unknown name")));
    EXPECT_EQ(machine->State("B")->Index(), 2) << "places are ids, so a broken state keeps its own";
    machine->Send("on");
    EXPECT_EQ(machine->ActiveName(), "B");
    // Text that can't be parsed gives a null graph, not an empty one.
    EXPECT_FALSE(MachineGraph::Read("{", "broken.json"));
}

TEST_F(MachineTest, CommonActionsLetAMonsterHunt) {
    auto girl = Scene::New("Girl");
    girl->SetPosition({10, 5, 0});
    auto walker = object->Add<Walker>();
    Make(R"({"variables": {"girl": {"type": "SceneObject", "value": "/Girl"}, "count": 0},
             "states": [
               {"name": "Sleep", "actions": [{"type": "WaitSeconds", "seconds": 0.2}], "on": {"finished": "Hunt"}},
               {"name": "Hunt", "actions": [
                  {"type": "CallMethod", "component": "Walker", "method": "Follow",
                   "argument": {"variable": "girl"}, "result": "count"},
                  {"type": "CheckDistance", "target": {"variable": "girl"}, "distance": 2, "nearEvent": "Near"}],
                "on": {"Near": "Bite"}},
               {"name": "Bite", "actions": [{"type": "SetVariable", "variable": "count", "value": 9},
                                            {"type": "RaiseEvent", "event": "Rest", "delay": 0.1}],
                "on": {"Rest": "Sleep"}}]})");
    // Three frames make 0.15 s, short of the 0.2 s wait. Seven make 0.35 s, which leaves room for
    // the frame in which "finished" is raised.
    Testing::StepFrames(3, 0.05);
    EXPECT_EQ(machine->ActiveName(), "Sleep");
    Testing::StepFrames(4, 0.05);
    EXPECT_EQ(machine->ActiveName(), "Hunt");
    EXPECT_EQ(walker->goal, girl);
    EXPECT_EQ(machine->Get("count"), Value(5));
    // The girl is now 1 away along the ground but 5 higher, about 5.1 in space. "Near" is still
    // raised for a distance of 2, so height doesn't count.
    girl->SetPosition({1, 5, 0});
    App::Step(0.05);
    EXPECT_EQ(machine->ActiveName(), "Bite");
    EXPECT_EQ(machine->Get("count"), Value(9));
    // "Rest" is due 0.1 s after Bite was entered, and four frames make 0.2 s. Sleep then waits 0.2
    // s of its own, so it is still active here.
    Testing::StepFrames(4, 0.05);
    EXPECT_EQ(machine->ActiveName(), "Sleep");
}

TEST(Action, WorksWithoutAMachine) {
    // No state owns this action, so Object is null, and Send and Finish have nothing to act on.
    // They must return quietly, and IsFinished stays false.
    Ref<Probe> alone = new Probe;
    alone->id = "hud";
    alone->OnEnter();
    alone->Finish();
    alone->Send("go");
    EXPECT_FALSE(alone->Object());
    EXPECT_FALSE(alone->IsFinished());
    Scene::DestroyNow(alone);
}

TEST_F(MachineTest, HintsAtAnEventThatNoTransitionNames) {
    Make(R"({"states": [{"name": "A", "on": {"Wake": "A"}, "actions": [
        {"type": "WaitSeconds", "event": "Wake"}, {"type": "WaitSeconds", "event": "Waek"}]}]})");
    // The hint comes from Make alone, before any event is raised. "Wake" is named by a transition,
    // so only the misspelt event is reported.
    EXPECT_THAT(logged, ElementsAre(HasSubstr("no transition names the event \"Waek\"")));
}
} // namespace
