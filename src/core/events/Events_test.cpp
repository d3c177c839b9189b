/*
 * Tests the two event buses: GameEvent with its immediate, queued and threaded deliveries, and the
 * static Events with its persistent listeners. Most GameEvent cases register small handlers that
 * each append a letter to a shared string, then raise an event and compare the string, which shows
 * who was called and in what order. Several handlers change the bus while it is delivering.
 */
#include "core/events/Events.h"
#include "core/events/GameEvent.h"
#include "engine/Error.h"
#include "engine/reflect/Type.h"
#include "testing/Log.h"
#include <atomic>
#include <chrono>
#include <gmock/gmock.h>
#include <thread>

using Game::eEventName;
using Game::EventArguments;
using Game::GameEventHandler;
using Game::GlobalEvent;

static std::string heard;

// Each letter makes a function of its own, so the handlers compare as different.
template <char name>
static void Note(const EventArguments&) {
    heard += name;
}

static const GameEventHandler A = &Note<'a'>, B = &Note<'b'>;

struct GameEventTest : testing::Test {
    Game::GameEvent bus;

    std::string Raise(Game::EventKey key = eEventName::OnNotifyKill) {
        // Emptied first, so the result holds the calls of this one dispatch.
        heard.clear();
        bus.DispatchEvent(key, {});
        return heard;
    }

    static constexpr auto Kill = eEventName::OnNotifyKill;
};

TEST_F(GameEventTest, HandlersOnceAndForGood) {
    bus.AddEvent(Kill, A, true);
    bus.AddEvent(Kill, B, true); // the event has a use-once handler already
    bus.AddEvent(Kill, B);
    // A is used up by this dispatch. B was already registered as use-once but lost that flag to A,
    // and its second registration was ignored, so it stays.
    EXPECT_EQ(Raise(), "ab");
    EXPECT_EQ(Raise(), "b");
    // The number is the same, but the type of the enumeration belongs to the key.
    EXPECT_EQ(Raise(static_cast<Game::Events::Type>(Kill)), ""); // another enumeration's value
    // A handler made anew from the same function equals the registered one.
    bus.RemoveEvent(Kill, &Note<'b'>);
    EXPECT_EQ(Raise(), "");
    // Taking out the last handler leaves an empty list behind, and that still counts as having the
    // event.
    EXPECT_TRUE(bus.HasEvent(Kill));
    bus.RemoveEvent(Kill);
    EXPECT_FALSE(bus.HasEvent(Kill));
}

TEST_F(GameEventTest, HandlersChangeTheBusMeanwhile) {
    bus.AddEvent(Kill, [&](const EventArguments&) {
        // This passes through Kill's own value too. A gets a number above the newest one at the
        // start of the walk, so it is heard only from the second dispatch on.
        for (int i = 0; i < 100; ++i) bus.AddEvent(static_cast<eEventName>(i), A);
    });
    EXPECT_EQ(Raise(), "") << "what is added meanwhile";
    EXPECT_EQ(Raise(), "a");
    bus.RemoveEvent();
    bus.AddEvent(
        Kill, [&](const EventArguments&) { bus.RemoveEvent(Kill); }, true);
    bus.AddEvent(Kill, B);
    EXPECT_EQ(Raise(), "b"); // the walk goes on over its own list
    EXPECT_EQ(Raise(), "");
}

TEST_F(GameEventTest, AHandlerThatSubscribesAnewHearsTheNextEvent) {
    for (const bool isUseOnce : {false, true}) {
        bus.RemoveEvent();
        GameEventHandler again;
        again = [&](const EventArguments&) {
            heard += '+';
            // The new registration gets a new number, so it moves behind B and is not called twice
            // in one dispatch. In the use-once round, only the old number is erased after the
            // call, which leaves the new registration in place.
            bus.RemoveEvent(Kill, again);
            bus.AddEvent(Kill, again, isUseOnce);
        };
        bus.AddEvent(Kill, A);
        bus.AddEvent(Kill, again, isUseOnce);
        bus.AddEvent(Kill, B);
        EXPECT_EQ(Raise(), "a+b");
        EXPECT_EQ(Raise(), "ab+");
    }
}

TEST_F(GameEventTest, AnErrorReachesTheCaller) {
    bus.AddEvent(Kill, [](const EventArguments&) { throw Engine::Error("broken"); });
    bus.AddEvent(Kill, B);
    EXPECT_THROW(Raise(), Engine::Error);
    // The error ends the walk, so B behind it is not reached.
    EXPECT_EQ(heard, "");
}

TEST_F(GameEventTest, QueuedDeliveriesWaitForTheirTurn) {
    std::vector<int> seen;
    bus.AddEvent(Kill, [&](const EventArguments& arguments) {
        seen.push_back(arguments[0].As<int>());
        // Queued while the queue is being worked off, 4 has to wait for the next update.
        if (seen.size() == 1) bus.DispatchAsyncEvent(Kill, {4});
    });
    for (int i : {1, 2, 3}) bus.DispatchAsyncEvent(Kill, {i});
    EXPECT_THAT(seen, testing::ElementsAre());
    bus.RemoveEvent(eEventName::OnEnterCafe);
    bus.UpdateEvent();
    EXPECT_THAT(seen, testing::ElementsAre(1, 2, 3));
    bus.UpdateEvent();
    EXPECT_THAT(seen, testing::ElementsAre(1, 2, 3, 4));
    bus.DispatchAsyncEvent(Kill, {5});
    // The queue holds the handler itself, so the delivery of 5 still arrives after its
    // registration is gone.
    bus.RemoveEvent();
    bus.UpdateEvent();
    EXPECT_EQ(seen.back(), 5);
}

TEST_F(GameEventTest, HandlersOnThreadsOfTheirOwn) {
    static std::atomic<int> sum = 0;
    bus.AddEvent(Kill, [](const EventArguments& arguments) { sum += arguments[0].As<int>(); });
    bus.AddEvent(Kill, [](const EventArguments& arguments) { sum += 10 * arguments[0].As<int>(); });
    // The threads may finish in either order; 3 + 30 gives 33 once both have run.
    bus.DispatchThreadEvent(Kill, 3);
    while (sum != 33) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

TEST(GlobalEvent, RefusesAnAbsentHandler) {
    Testing::ExpectError("Invalid Handler");
    GlobalEvent::AddLuaEvent(eEventName::OnGetAchieveAward, nullptr);
    EXPECT_FALSE(GlobalEvent::hasEvent(eEventName::OnGetAchieveAward));
    EXPECT_EQ(Engine::TypeOf<eEventName>().EnumValue("NULL"), 0);
}

TEST(Events, OnlyPersistentListenersOutliveTheMap) {
    using Engine::Value;
    using Game::Events;
    static int sum = 0;
    auto listener = [](int factor) {
        return Events::Listener(
            [factor](const Value& a, const Value&, const Value&, const Value&) { sum += factor * a.As<int>(); });
    };
    const auto persistent = listener(10);
    // Nobody listens yet, so this adds nothing. The next dispatch adds 1 + 10, and the one after
    // OnDestroy only the persistent 10, which makes 21.
    Events::Dispatch(Events::Type::OnAssistEnd, 1);
    Events::Register(Events::Type::OnAssistEnd, listener(1));
    Events::Register(Events::Type::OnAssistEnd, persistent, true);
    Events::Dispatch(Events::Type::OnAssistEnd, 1);
    EXPECT_EQ(sum, 11);
    Events::OnDestroy();
    Events::Dispatch(Events::Type::OnAssistEnd, 1);
    EXPECT_EQ(sum, 21);
    Events::Remove(Events::Type::OnAssistEnd, persistent);
    Events::OnDestroy();
    Events::Dispatch(Events::Type::OnAssistEnd, 1);
    // Max has no channel, and dispatching it is silently ignored.
    Events::Dispatch(Events::Type::Max, 1);
    EXPECT_EQ(sum, 21);
}
