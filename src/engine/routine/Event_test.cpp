/*
 * Checks when callbacks count as equal, and how events behave when their listeners change them,
 * throw or raise them again. Counter gives the tests a described object with an event and a
 * callback as fields, and Doubler a function that is reached through its base class.
 */
#include "engine/reflect/Register.h"
#include "engine/routine/Event.h"
#include "testing/Log.h"
#include <gtest/gtest.h>

using namespace Engine;

namespace {
int total = 0;

void AddTotal(int n) { total += n; }

struct Counter : Object {
    int count = 0;
    Event<void(int)> changed;
    Callback<int(int)> answer;

    void Count(int n) { count += n; }
    DESCRIBE(Counter, (Object), count, changed, answer)
};
REGISTER(Counter)

struct Doubler : AnyFunction {
    Value Run(std::span<const Value> arguments) override { return arguments[0].As<int>() * 2; }

    // Any two Doublers are equal, which the comparison of two separate ones below relies on.
    bool Same(const AnyFunction& other) const override { return dynamic_cast<const Doubler*>(&other); }
};

TEST(Callback, EqualWhenTheSameFunctionOnTheSameTarget) {
    Ref<Counter> a = new Counter, b = new Counter;
    using C = Callback<void(int)>;
    EXPECT_EQ(C(&AddTotal), C(AddTotal));
    EXPECT_EQ(C(a, &Counter::Count), C(*a, &Counter::Count));
    EXPECT_NE(C(a, &Counter::Count), C(b, &Counter::Count));
    C lambda = [a](int) {};
    EXPECT_EQ(lambda, C(lambda));
    EXPECT_NE(lambda, C([a](int) {}));
    EXPECT_EQ(C(std::make_shared<Doubler>()), C(std::make_shared<Doubler>()));

    C bound(a, &Counter::Count);
    bound(3);
    EXPECT_EQ(a->count, 3);
    delete a.Get();
    EXPECT_FALSE(bound.Alive());
    bound(3); // does nothing
    delete b.Get();
}

TEST(Event, BearsChangesAndErrorsWhileRaised) {
    Testing::ExpectError("logged");
    Event<void(int)> event;
    std::vector<std::string> heard;
    Callback<void(int)> second;
    // Takes `second` by reference, as it gets its value only after this listener is added.
    event.Add([&](int) {
        heard.push_back("first");
        event.Remove(second);
        event.Add([&](int) { heard.push_back("late"); });
        throw std::runtime_error("logged");
    });
    second = [&](int) { heard.push_back("second"); };
    event.Add(second);
    event.Add(second);
    event(1);
    // The raise goes through the old list, although its first listener has removed one "second"
    // and added "late".
    EXPECT_EQ(heard, (std::vector<std::string>{"first", "second", "second"}));
    heard.clear();
    event(1);
    // The list was first, second, late when this raise began. What the first listener removes and
    // adds this time counts from the next one.
    EXPECT_EQ(heard, (std::vector<std::string>{"first", "second", "late"}));

    Event<bool()> may;
    may.Add([] { return true; });
    may.Add([] { return false; });
    // Both listeners run, and the last result counts.
    EXPECT_FALSE(may());
}

TEST(Callback, IsMadeFromAnyFunctionByType) {
    Counter& counter = *new Counter;
    const Type& type = TypeOf<Counter>().FindField("answer")->type();
    // Fills the field through its run-time type, without naming the signature: 21 then gives 42.
    type.callback->make(&counter.answer, std::make_shared<Doubler>());
    EXPECT_EQ(counter.answer(21), 42);
    EXPECT_EQ(TypeOf<Counter>().FindField("changed")->type().kind, Kind::Event);
    delete &counter;
}

TEST(Event, EndlessRecursionIsOneErrorEachTime) {
    Event<void()> event;
    event.Add([&] { event(); });
    event.Add([&] { event(); });
    event();
    event();
    // Both listeners raise the event again at each level, yet an outermost raise leaves a single
    // error, so two raises leave two.
    EXPECT_EQ(Testing::TakeErrors().size(), 2u);
}
} // namespace
