/*
 * Describes a handful of sample C++ types to the reflection system, then runs Lua text against
 * them and checks the result from both sides. The Scripts fixture gives a test its own Lua state
 * and a Girl under the global name girl; one helper turns an expression into text and another
 * turns a failing script into its error message. The limits registered after the types decide what
 * scripts may create, set to nil or leave out. The tests of a state's end and of endless scripts
 * make their own Lua instead, because they decide when it ends or need no Girl.
 */
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/Lua.h"
#include "engine/script/ScriptWatch.h"
#include "testing/Log.h"
#include <gtest/gtest.h>
#include <map>
#include <thread>

using namespace Engine;

// Running is 7 and not 1, so a test can tell the enumerator's value from its position. Scripts see
// the values as plain numbers: a fresh girl.state reads as 0.
DEFINE_ENUM(eSampleState, int, Idle, Running = 7)

struct SampleScreen { // of the global namespace

    static int Answer() { return 42; }
    DESCRIBE(SampleScreen, (), Answer)
};

namespace Sample {
// Scripts get a copy of it, unlike the lists and maps, which they reach in place. After
// girl.position = Sample.Point(7, 8), the line girl.position.x = 0 changes only a copy and she
// stays at (7, 8).
struct Point {
    float x = 0, y = 0;
    bool operator==(const Point&) const = default;

    DESCRIBE_CLASS(Point, ()) {
        // The constructor that takes two floats has to be described by hand; it is what makes
        // Sample.Point(3, 4) work in a script.
        MEMBERS(Point, x, y)
        d.Constructor(Takes<float, float>{});
    }
};

struct Weapon {
    // A nested type: scripts write Sample.Weapon.Scope, while its FullName is Sample.Weapon+Scope.
    struct Scope {
        std::string name = "short";
        DESCRIBE(Scope, (), name)
    };

    int damage = 1;
    Scope scope;
    virtual ~Weapon() = default;

    // Described here only, but called virtually. The factor 10 in Rifle shows which body ran:
    // girl.weapon:Hit(2) gives 10 * 1 * 2 = 20, a plain Weapon would give 2.
    virtual int Hit(int times) { return damage * times; }
    DESCRIBE(Weapon, (), damage, scope, Hit)
};

struct Rifle : Weapon {
    // Described on Rifle only. Scripts still read girl.weapon.shots, though the field is a pointer
    // to Weapon, so members are looked up by the object's real type.
    int shots = 30;

    int Hit(int times) override { return 10 * damage * times; }
    DESCRIBE(Rifle, (Weapon), shots)
};

// Has one field for each kind of value that crosses into scripts: shared and weak objects, lists,
// maps, a pair, a struct, an enum, callbacks and an event.
class Girl : public Object {
  public:
    std::shared_ptr<Weapon> weapon = std::make_shared<Rifle>();
    std::vector<Weapon::Scope> scopes;
    std::vector<int> scores{1, 2, 3};
    std::vector<bool> flags{false, true};
    std::map<std::string, Point> places;
    std::map<int, std::string> levels{{1, "easy"}, {7, "hard"}};
    std::vector<std::shared_ptr<Weapon>> weapons;
    std::pair<int, std::string> prize{3, "cake"};
    Ref<Girl> friendOfHers;
    Point position{1, 2};
    // All bits set, which doesn't fit a signed 64-bit integer of Lua. The bits are kept, so
    // scripts read -1, and writing -2 stores ~0ull - 1.
    std::uint64_t uid = ~0ull;
    eSampleState state = eSampleState::Idle;
    Callback<int(int)> onHit;
    Event<void(int)> died;
    std::string log;
    int secret = 1;
    static int count;

    float Speed() const { return speed; }

    void SetSpeed(float s) { speed = s; }

    // Each overload returns a word of its own, so the text tells which one the script's arguments
    // have chosen.
    std::string Take(int) { return "int"; }

    std::string Take(float) { return "float"; }

    std::string Take(const std::string&) { return "text"; }

    std::string Take(const Ref<Girl>& girl) { return girl ? "girl" : "none"; }

    std::string Take(bool, int) { return "two"; }

    // The value decides here, not just its kind: 100 fits eight signed bits, 1000 is above 127 and
    // goes to the double overload.
    std::string Small(std::int8_t) { return "small"; }

    std::string Small(double) { return "double"; }

    // A script gets the output as a further result: Find('Ann') returns true and 3. It may leave
    // the argument out or pass anything in its place, such as 0 or nil.
    static bool Find(const std::string& name, int& length) {
        length = int(name.size());
        return !name.empty();
    }

    // When a script leaves out the second argument it is 100, so Sum({1, 2.0}) is 103.
    int Sum(const std::vector<int>& numbers, int more) {
        for (int n : numbers) more += n;
        return more;
    }

    // Changes the caller's own list, be it a list of C++ or a table of the script.
    void Fill(std::vector<int>& list) { list.push_back(9); }

    std::vector<int> NewList() { return {}; }

    // Returns a reference, so what a script adds to the result lands in her scores; NewList
    // returns a list that belongs to the script.
    std::vector<int>& Scores() { return scores; }

    // Each entry is converted on its own: {1, 2.6, '3'} sums to 1 + 3 + 3 = 7.
    int Loose(const std::vector<Value>& values) {
        int sum = 0;
        for (const Value& value : values) sum += value.As<int>();
        return sum;
    }

    std::string Greet(const std::string& name) { return "hello " + name; }

    std::string Title(bool hasOne) { return hasOne ? "Dr." : ""; }

    std::vector<int> Marks(int count) { return std::vector<int>(std::size_t(count), 5); }

    // Outputs of every kind, which scripts leave out.
    bool Search(int place, std::shared_ptr<Weapon>& found, int& shots, std::vector<int>& marks) {
        // For Search(7) the script receives true, her weapon, 7 and a list that holds 8, in the
        // order of the parameters.
        found = weapon;
        shots = place;
        marks.push_back(place + 1);
        return true;
    }

    int HitWith(const std::shared_ptr<Weapon>& other) { return other->Hit(3); }

    void Throw() { throw Error("she fell"); }

    // Ends the object in the middle of a script's call, so the bridge must not touch her after the
    // method returns.
    void Die() { delete this; }

    // An empty callback gives 0, which shows that a script has left it out or passed nil.
    int Run(const Callback<int(int)>& f) { return f ? f(5) : 0; }

    static std::string NameOf(const Type& type) { return type.FullName(); }

    void Listen(const Callback<void(int)>& f) { died.Add(f); }

    // Finds the listener by equality, so it relies on one Lua function giving equal callbacks each
    // time it is converted.
    void Leave(const Callback<void(int)>& f) { died.Remove(f); }

  private:
    float speed = 3;

    // Overloaded names, defaults, properties and hidden members need a line each, because MEMBERS
    // takes bare names and &Girl::Take alone would be ambiguous.
    DESCRIBE_CLASS(Girl, (Object)) {
        MEMBERS(Girl, weapon, scopes, scores, flags, places, levels, weapons, prize, friendOfHers, position, uid, state,
                onHit, died, count, log, Find, Fill, NewList, Scores, Loose, Greet, Title, Marks, Search, HitWith,
                Throw, Die, NameOf, Listen, Leave)
        d.Member("Run", &Girl::Run, Defaults(nullptr));
        d.Member("Take", Overload<std::string(int)>(&Girl::Take));
        d.Member("Take", Overload<std::string(float)>(&Girl::Take));
        d.Member("Take", Overload<std::string(const std::string&)>(&Girl::Take));
        d.Member("Take", Overload<std::string(const Ref<Girl>&)>(&Girl::Take));
        d.Member("Take", Overload<std::string(bool, int)>(&Girl::Take));
        d.Member("Small", Overload<std::string(std::int8_t)>(&Girl::Small));
        d.Member("Small", Overload<std::string(double)>(&Girl::Small));
        d.Member("Sum", &Girl::Sum, Defaults(100));
        // Known to reflection but not to scripts, where girl.secret reads as nil.
        d.Member("secret", &Girl::secret, Hidden);
        d.Property("speed", &Girl::Speed, &Girl::SetSpeed);
        // Without a setter, an assignment from a script raises an error.
        d.Property("fixed", &Girl::Speed);
        d.Constant("Most", 5);
    }
};

int Girl::count = 0;

// Rope hands out a callback bound to this component. Once the component is destroyed, calling it
// does nothing, while calling a method on the component itself is an error.
struct Bell : Component {
    int rings = 0;

    void Ring() { ++rings; }

    Callback<void()> Rope() { return {this, &Bell::Ring}; }
    DESCRIBE(Bell, (Component), rings, Ring, Rope)
};

struct Tower : Component {
    DESCRIBE(Tower, (Component))
};

// Scripts can't construct one, but they can pass on a door they were given. That is why House
// starts with one.
struct Door {
    DESCRIBE(Door, ())
};

struct House {
    std::vector<std::shared_ptr<Door>> doors{std::make_shared<Door>()};
    DESCRIBE(House, (), doors)
};
// A second name for the enum, so scripts reach the same values through eSampleState and through
// Sample.Girl.State.
REGISTER_AS(eSampleState, "Sample.Girl.State")
REGISTER(Bell, Point, Weapon, Weapon::Scope, Rifle, Girl, Tower, Door, House)
[[maybe_unused]] static const bool hasGun = AddAlias("Sample.Gun", TypeOf<Weapon>());
// With this, a script's castle:Add('Sample.Tower') fails, while Add<Tower>() from C++ still works.
SCRIPT_LIMITS(Tower).MadeByGame();
// It also keeps gaps out of lists of doors: a script may not store nil in one or add an empty
// entry.
SCRIPT_LIMITS(Door).MadeByGame();
// Positions count from 0 here but from 1 in error messages, so {0} of HitWith is reported as
// argument 1. Greet takes its name from position 1 and ignores what stands at 0 and 2. An empty
// result of Title or Marks arrives as nil.
SCRIPT_LIMITS(Girl).NotNull({"weapon"}).NotNull("HitWith", {0}).Unused("Greet", {0, 2}).NilIfEmpty({"Title", "Marks"});
} // namespace Sample
// Stands outside the namespace, since scripts find this class under its bare name.
REGISTER(SampleScreen)
using namespace Sample;

namespace {
struct Scripts : testing::Test {
    // Declared before girl and so destroyed after her.
    Lua lua;
    Ref<Girl> girl = new Girl;

    Scripts() { lua.SetGlobal("girl", girl); }

    // Runs while the state is still open, so callbacks she holds to Lua functions end before it
    // does. A test may have deleted her already; then Get has to give null here.
    ~Scripts() override { delete girl.Get(); }

    // Since tostring runs inside Lua, the text keeps the difference between 3 and 3.0, and nil
    // becomes the word nil. A failing expression throws out of this helper.
    std::string Text(const std::string& expression) {
        return lua.RunFor<std::string>("return tostring(" + expression + ")", "test");
    }

    // Returns an empty text when the script succeeds. The text has to be a whole statement, so a
    // bare expression needs a return or must be a call.
    std::string Fails(const std::string& text) {
        try {
            lua.Run(text, "test");
            return "";
        } catch (const LuaError& error) {
            return error.what();
        }
    }
};

TEST_F(Scripts, AreCalledByPath) {
    // Must come before the TryCall below, which logs this error when it finds 3.0 where a girl is
    // wanted.
    Testing::ExpectError("Sample.Girl expected");
    // Open stores the number of its arguments in front of them, so argument n lies at index n + 1.
    // Deep has no x of its own; only a lookup that honours __index finds it.
    lua.Run(R"(UI = {Open = function(...) opened = {select('#', ...), ...} return 3.0, 4 end,
                     Fail = function() error('broken') end, Deep = setmetatable({}, {__index = {x = 5}})})",
            "ui");
    auto open = lua.Find<LuaFunction>("UI.Open");
    EXPECT_EQ(open.Call<int>("UI_Main", nullptr, 500), 3);
    LuaTable opened = lua.Find<LuaTable>("opened");
    EXPECT_EQ(opened.Get<int>(1), 3);
    EXPECT_EQ(opened.Get<std::string>(2), "UI_Main");
    EXPECT_FALSE(opened.Get<int>(3)) << "nil keeps its place";
    EXPECT_EQ(opened.Get<int>(4), 500);
    // One list of values is spread into separate arguments, so 2.5 is the third and lies at index
    // 4.
    open.Call(std::vector<Value>{1, Value(), 2.5f});
    EXPECT_EQ(lua.Find<LuaTable>("opened").Get<float>(4), 2.5f);

    EXPECT_FALSE(lua.Find<LuaFunction>("UI.Missing.Open"));
    EXPECT_FALSE(lua.Find<LuaFunction>("UI.Open()")) << "names, never code";
    EXPECT_EQ(lua.Find<int>("UI.Deep.x"), 5);
    EXPECT_THROW(open.Call<std::vector<int>>(), LuaError);
    EXPECT_FALSE(open.TryCall<Ref<Girl>>());
    // A function that returns nothing counts as returning nil, which gives the default.
    EXPECT_EQ(lua.RunFor<LuaFunction>("return function() end", "f").Call<bool>(), false);
    EXPECT_EQ(lua.RunFor<LuaFunction>("return function() return {4, 5.0} end", "f").Call<std::vector<int>>(),
              (std::vector<int>{4, 5}));
    try {
        lua.Find<LuaFunction>("UI.Fail").Call();
        FAIL();
    } catch (const LuaError& error) {
        // The raw text starts directly after its parenthesis, so Fail stands on the second line of
        // the chunk.
        EXPECT_TRUE(std::string(error.what()).starts_with("ui:2: broken\nstack traceback:")) << error.what();
    }
    EXPECT_THROW(lua.Run("x = = 1", "bad"), LuaError);
}

TEST_F(Scripts, LoadModulesFromTheLoaderOnly) {
    std::string asked;
    lua.SetLoader([&](const std::string& name) -> std::optional<std::string> {
        // Records each question to the loader. The second require of a/B.lua adds nothing, because
        // the module is already loaded.
        asked += name + ";";
        if (name == "a/B.lua") return "return {x = ...}";
        return std::nullopt;
    });
    EXPECT_EQ(Text("require('a/B.lua').x"), "a/B.lua");
    EXPECT_EQ(Text("require('a/B.lua').x"), "a/B.lua");
    EXPECT_NE(Fails("require 'c'").find("module 'c' not found"), std::string::npos);
    EXPECT_EQ(asked, "a/B.lua;c;");
    // PrintHeldFunctions writes through the global print, so replacing it collects the lines.
    lua.Run("lines = '' print = function(s) lines = lines .. s .. ';' end", "test");
    auto held = lua.RunFor<LuaFunction>("\nreturn function() end", "held");
    lua.Run("require('host').PrintHeldFunctions()", "test");
    EXPECT_EQ(lua.Find<std::string>("lines"), "held:2;");
}

TEST_F(Scripts, SeeClassesAndMembers) {
    const std::pair<const char*, const char*> cases[] = {
        {"SampleScreen.Answer()", "42"},
        {"eSampleState.Running", "7"},
        {"Sample.Girl.Most", "5"},
        {"girl.Most", "5"},
        {"Sample.Weapon.Scope().name", "short"},
        {"Sample.Girl.State.Running", "7"},
        {"Sample.Gun == Sample.Weapon", "true"},
        {"girl:HitWith(girl.weapon)", "30"},
        {"Sample.Nothing", "nil"},
        {"girl.nothing", "nil"},
        {"girl.secret", "nil"},
        {"girl.uid", "-1"},
        {"girl.speed", "3.0"},
        {"girl.state", "0"},
        {"girl.position.y", "2.0"},
        {"girl.prize.second", "cake"},
        {"girl.weapon:Hit(2)", "20"},
        {"girl.weapon.shots", "30"},
        {"girl.weapon.scope.name", "short"},
        {"girl.weapon == girl.weapon", "true"},
        {"girl:InstanceId() == Sample.Girl.InstanceId(girl)", "true"},
        {"Sample.Girl.NameOf(Sample.Weapon.Scope)", "Sample.Weapon+Scope"},
        {"Sample.Point(3, 4).y", "4.0"},
        {"Sample.Point(3, 4) == Sample.Point(3, 4)", "true"},
        {"select('#', Sample.Girl.Find('Ann'))", "2"},
        {"select(2, Sample.Girl.Find('Ann', 0))", "3"},
        {"select(2, Sample.Girl.Find('Ann', nil))", "3"},
        {"girl.friendOfHers", "nil"},
        {"girl.onHit", "nil"},
    };
    for (auto [expression, expected] : cases) EXPECT_EQ(Text(expression), expected) << expression;

    // The number 12 is stored in a text member as "12". Writing through weapon.scope reaches the
    // real weapon, unlike writing through position.
    lua.Run(R"(girl.speed = 4; girl.uid = -2; girl.state = eSampleState.Running; girl.friendOfHers = girl
               girl.position = Sample.Point(7, 8); girl.position.x = 0
               girl.weapon.scope.name = 'long'; Sample.Girl.count = 3; girl.log = 12)",
            "test");
    EXPECT_EQ(girl->Speed(), 4);
    EXPECT_EQ(girl->uid, ~0ull - 1);
    EXPECT_EQ(girl->state, eSampleState::Running);
    EXPECT_EQ(girl->friendOfHers, girl);
    EXPECT_EQ(girl->position, (Point{7, 8})) << "vectors are copies";
    EXPECT_EQ(girl->weapon->scope.name, "long");
    EXPECT_EQ(Girl::count, 3);
    EXPECT_EQ(girl->log, "12");
    EXPECT_NE(Fails("girl.fixed = 1"), "");
    EXPECT_NE(Fails("girl.sped = 1"), "");
    EXPECT_NE(Fails("Sample.Girl.speed = 1"), "");
    EXPECT_NE(Fails("Sample.Girl()"), "") << "scene objects are made by the engine";
}

TEST_F(Scripts, ReachListsAndMapsThemselves) {
    girl->scopes.resize(2);
    // Indices start at 0. The scores go from {1, 2, 3} to {1, 2, 3, 4}, {10, 2, 3, 4} and {10, 3,
    // 4}, whose sum is 17; the last Fill then appends 9. Assigning nil to a map's key removes the
    // entry.
    lua.Run(R"(girl.scores:Add(4); girl.scores[0] = 10; girl.scores:RemoveAt(1); girl.flags[0] = true
               local sum = 0; girl.scores:ForEach(function(n) sum = sum + n end); girl.log = sum
               scope = girl.scopes[1]; scope.name = 'wide'
               girl.places.home = Sample.Point(1, 1); girl.places.away = Sample.Point(2, 2); girl.places.home = nil
               made = girl:NewList(); girl:Fill(made); girl:Fill(girl:Scores()))",
            "test");
    EXPECT_EQ(girl->scores, (std::vector<int>{10, 3, 4, 9}));
    EXPECT_EQ(girl->log, "17");
    EXPECT_TRUE(girl->flags[0]);
    EXPECT_EQ(girl->scopes[1].name, "wide");
    EXPECT_EQ(girl->places.size(), 1u);
    EXPECT_EQ(Text("made[0]"), "9");
    EXPECT_EQ(Text("girl.places.away.x"), "2.0");
    EXPECT_EQ(Text("girl.places.home"), "nil");
    // The text '8' becomes the whole number 8, as the map's keys are of type int. The map then
    // holds 7 and 8, and ForEach goes in key order, so last ends as x.
    lua.Run("girl.levels:Remove(1); girl.levels['8'] = 'x'; girl.levels:ForEach(function(n, name) last = name end)",
            "test");
    EXPECT_EQ(Text("last .. tostring(girl.levels:Contains(1)) .. girl.levels[7] .. #girl.levels"), "xfalsehard2");
    EXPECT_EQ(Text("girl.levels.Missing"), "nil");
    lua.Run("girl.levels:Clear()", "test");
    EXPECT_EQ(girl->levels.size(), 0u);
    // The first sum is 1 + 2 + 100 = 103, the second 10 + 3 + 4 + 9 + 0 = 26.
    EXPECT_EQ(Text("girl:Sum({1, 2.0}) + girl:Sum(girl.scores, 0)"), "129");
    EXPECT_EQ(Text("girl:Loose({1, 2.6, '3'})"), "7");

    // The script still holds scope from before. It must find the entry again through its list,
    // because the old address is gone; after clear there is no entry and the use is an error.
    girl->scopes.reserve(1000); // moves the entries
    EXPECT_EQ(Text("scope.name"), "wide");
    girl->scopes.clear();
    EXPECT_NE(Fails("return scope.name").find("removed"), std::string::npos);
    EXPECT_NE(Fails("return girl.scores[4]"), "");
    EXPECT_NE(Fails("return girl.scores[-1]"), "");

    lua.Run("girl.scores = {7, 8}; girl.weapons = {Sample.Rifle(), nil}", "test");
    EXPECT_EQ(girl->scores, (std::vector<int>{7, 8}));
    EXPECT_EQ(girl->weapons.at(0)->Hit(1), 10);
    // The whole table is converted before the list is replaced, so the bad second entry leaves {7,
    // 8} in place.
    EXPECT_NE(Fails("girl.scores = {1, 'x'}"), "");
    EXPECT_EQ(girl->scores.size(), 2u) << "what doesn't fit changes nothing";
}

TEST_F(Scripts, ChooseAmongMethodsOfOneName) {
    // Lua tells 1 from 1.0, and that alone picks int or float. With nil both the text and the girl
    // overload are possible, and the text one is taken.
    const std::pair<const char*, const char*> cases[] = {
        {"girl:Take(1)", "int"},      {"girl:Take(1.0)", "float"},    {"girl:Take('1')", "text"},
        {"girl:Take(girl)", "girl"},  {"girl:Take(nil)", "text"},     {"girl:Take(true, 1)", "two"},
        {"girl:Small(100)", "small"}, {"girl:Small(1000)", "double"},
    };
    for (auto [expression, expected] : cases) EXPECT_EQ(Text(expression), expected) << expression;
    // A dot in place of the colon passes 1 as the object. 5000000000 is refused because it doesn't
    // fit an int, rather than being cut off.
    for (const char* wrong : {"girl:Take(true)", "girl:Take({})", "girl:Take()", "girl:Take(1, 2)", "girl.Take(1)",
                              "girl:Take(girl.weapon)", "girl:Loose({{}})", "girl:Sum('x')", "girl:Sum({}, true)",
                              "girl:Sum({}, 5000000000)", "girl:Sum()", "girl:Run(5)", "girl.Throw()", "girl.Throw(5)"})
        EXPECT_NE(Fails(wrong), "") << wrong;
}

TEST_F(Scripts, TurnFunctionsIntoCallbacks) {
    // hear is added twice, once through Listen and once on the event itself, and Leave removes one
    // of the two, so died(5) adds 5 just once.
    lua.Run(R"(heard = 0; function hear(n) heard = heard + n end
               girl:Listen(hear); girl.died:Add(hear); girl:Leave(hear)
               girl.onHit = function(n) return n + 1 end)",
            "test");
    girl->died(5);
    EXPECT_EQ(lua.Find<int>("heard"), 5) << "the same function is removed once";
    EXPECT_EQ(girl->onHit(1), 2);
    EXPECT_EQ(Text("girl:Run(girl.onHit)"), "6");
    // The first died(2) brings heard to 7; after the removal the second one reaches nobody.
    lua.Run("girl.died(2) girl.died:Remove(hear) girl.died(2) girl.onHit = nil", "test");
    EXPECT_EQ(lua.Find<int>("heard"), 7);
    EXPECT_FALSE(girl->onHit);
    EXPECT_EQ(Text("girl:Run() + girl:Run(nil)"), "0") << "a callback that was left out";

    // A C++ callback that passes through a script must come back as itself, not wrapped in a Lua
    // function, or it would no longer equal ofGirl.
    Callback<int(int)> ofGirl(girl, [](int n) { return n * 2; });
    girl->onHit = ofGirl;
    lua.Run("f = girl.onHit; girl.onHit = nil; girl.onHit = f", "test");
    EXPECT_EQ(girl->onHit, ofGirl);
    EXPECT_EQ(Text("type(f) .. f(4)"), "function8");
    delete girl.Get();
    EXPECT_EQ(Text("f(4)"), "0") << "what it belonged to has ended";
}

TEST_F(Scripts, ChangeWhatACallerLendsThem) {
    // Keeps the list and a part of the weapon in globals after the call has ended.
    lua.Run("function Change(list, weapon) list:Add(5) list[0] = 4 weapon.scope.name = 'long' "
            "kept, scope = list, weapon.scope return #list end",
            "test");
    using Change = Callback<int(std::vector<int>&, Weapon&)>;
    const auto change = lua.Find<Change>("Change");
    std::vector<int> list{1, 2};
    Weapon weapon;
    // Add makes {1, 2, 5}, then index 0 becomes 4; the length 3 is returned. Both arguments are
    // locals of this test, so their handles are valid during the call only and raise an error
    // later.
    EXPECT_EQ(change(list, weapon), 3);
    EXPECT_EQ(list, (std::vector<int>{4, 2, 5}));
    EXPECT_EQ(weapon.scope.name, "long");
    EXPECT_NE(Fails("return kept[0]").find("only lent"), std::string::npos);
    EXPECT_NE(Fails("return scope.name").find("only lent"), std::string::npos);
    EXPECT_EQ(change, Change(lua.Find<LuaFunction>("Change")));
}

TEST_F(Scripts, SurviveTheEndOfObjects) {
    EXPECT_EQ(Text("alive(girl)"), "true");
    // The scores are part of her and end with her; the weapon is shared, so the script's handle
    // keeps it alive.
    lua.Run("scores = girl.scores; weapon = girl.weapon; girl:Die()", "test");
    EXPECT_NE(Fails("return scores[0]"), "");
    lua.Run("scores = nil; collectgarbage()", "test");
    girl = nullptr;
    // The first pass checks her before her memory is freed, the second after it, and the script
    // must see the same in both.
    for (int tick = 0; tick < 2; ++tick) { // the first one frees her memory
        EXPECT_EQ(Text("alive(girl)"), "false");
        EXPECT_NE(Fails("girl.speed = 1").find("was used after it was destroyed"), std::string::npos);
        EXPECT_NE(Fails("girl:Die()"), "");
        lua.Tick();
    }
    EXPECT_EQ(Text("weapon:Hit(1)"), "10") << "shared objects live on";
    // The old handle must not come alive again when a new object gets the same address.
    girl = new Girl; // may stand where the old one stood
    lua.SetGlobal("other", girl);
    EXPECT_EQ(Text("alive(other) and other ~= girl"), "true");
}

TEST_F(Scripts, CanReachCollectedObjectsWhileTheyAreCollected) {
    girl->onHit = Callback<int(int)>(girl, [](int n) { return n; });
    // Lua runs finalizers in the reverse order in which they were set. The holder gets its own
    // first, so the weapon and the callback are already finalized when its function reaches for
    // them. Each attempt has to end as an ordinary error that pcall can catch.
    lua.Run(R"(errors = {}
               local holder = setmetatable({}, {__gc = function(held) -- collected last, being the oldest
                   local weapon, hit = held[1], held[2]
                   local function try(f) errors[#errors + 1] = tostring(select(2, pcall(f))) end
                   try(function() return weapon.damage end)
                   try(function() weapon.damage = 2 end)
                   try(function() weapon:Hit(1) end)
                   try(function() hit(1) end)
                   try(function() girl.onHit = hit end)
               end})
               holder[1], holder[2] = Sample.Weapon(), girl.onHit)",
            "test");
    lua.Run("collectgarbage() collectgarbage()", "test");
    EXPECT_EQ(Text("#errors"), "5");
    for (const char* error : {"errors[1]", "errors[2]", "errors[3]", "errors[4]", "errors[5]"})
        EXPECT_TRUE(Text(error).find("destroyed") != std::string::npos ||
                    Text(error).find("needs an object") != std::string::npos)
            << error << Text(error);
}

TEST_F(Scripts, CannotMakeOrTakeAwayWhatTheGameNeeds) {
    const Ref<SceneObject> object = Scene::New("Castle");
    lua.SetGlobal("castle", object);
    EXPECT_NE(Fails("return Sample.Door()").find("Only the game makes"), std::string::npos);
    EXPECT_NE(Fails("castle:Add('Sample.Tower')"), "");
    EXPECT_TRUE(object->Add<Tower>());
    EXPECT_NE(Fails("girl.weapon = nil").find("can't be nil"), std::string::npos);
    EXPECT_NE(Fails("return girl:HitWith(nil)").find("argument 1 can't be nil"), std::string::npos);
    // The same door may stand in the list twice, so the script gets two entries without making a
    // door.
    lua.Run("house = Sample.House() house.doors = {house.doors[0], house.doors[0]}", "test");
    for (const char* gap : {"house.doors = {nil, house.doors[0]}", "house.doors[1] = nil", "house.doors:Add()"})
        EXPECT_NE(Fails(gap).find("no empty entries"), std::string::npos) << gap;
    EXPECT_EQ(Text("#house.doors"), "2");
    lua.Run("girl.weapon = Sample.Weapon()", "test");
    EXPECT_EQ(girl->weapon->Hit(1), 1);
    Scene::DestroyNow(object);
}

TEST_F(Scripts, MayPassArgumentsWithoutEffectAndTablesToFill) {
    EXPECT_EQ(Text("girl:Title(false)"), "nil");
    EXPECT_EQ(Text("girl:Title(true)"), "Dr.");
    EXPECT_EQ(Text("girl:Marks(0)"), "nil");
    EXPECT_EQ(Text("girl:Marks(2)[1]"), "5");
    lua.Run("done, weapon, shots, marks = girl:Search(7)", "test");
    EXPECT_EQ(Text("string.format('%s %s %d %d', done, weapon == girl.weapon, shots, marks[0])"), "true true 7 8");
    // The two nils hold the places of found and shots, so mine lines up with marks. It receives 3
    // + 1 = 4 at index 1, as tables of Lua count from 1, and 3 + 4 is 7.
    lua.Run("mine = {} done, weapon, shots = girl:Search(3, nil, nil, mine)", "test");
    EXPECT_EQ(Text("shots + mine[1]"), "7") << "a table of the script's is filled instead";

    EXPECT_EQ(Text("girl:Greet(7, 'Ann', {})"), "hello Ann");
    EXPECT_EQ(Text("girl:Greet(7, 'Ann')"), "hello Ann");
    EXPECT_NE(Fails("girl:Greet(7)"), "");
    // The table is read into a list, Fill appends 9, and the result is written back at index 3:
    // length 3 and value 9 read as 39.
    lua.Run("list = {1, 2} girl:Fill(list)", "test");
    EXPECT_EQ(Text("#list .. list[3]"), "39");
}

TEST_F(Scripts, RunNoCompiledScripts) {
    const std::string path = testing::TempDir() + "/compiled.lua";
    lua.SetGlobal("path", path);
    lua.Run(R"(compiled = string.dump(function() return 1 end)
               local file = io.open(path, 'wb') file:write(compiled) file:close())",
            "test");
    // Refused even where the mode asks for binary. The loaders return nil and a message, and pcall
    // returns false and a message, so the second result is the message in each case.
    for (const char* expression :
         {"load(compiled)", "load(compiled, 'x', 'b')", "loadfile(path)", "loadfile(path, 'b')", "pcall(dofile, path)"})
        EXPECT_NE(Text("select(2, " + std::string(expression) + ")").find("binary chunk"), std::string::npos)
            << expression;

    lua.Run("local file = io.open(path, 'w') file:write('return x, 5') file:close()", "test");
    // The fourth argument replaces the globals of the chunk, so x is 3 there.
    EXPECT_EQ(Text("load('return x', 'x', 't', {x = 3})()"), "3");
    EXPECT_EQ(Text("load('return x', 'x', 't', nil) ~= nil"), "true");
    EXPECT_EQ(Text("loadfile(path, 't', {x = 4})()"), "4");
    EXPECT_EQ(Text("select(2, dofile(path))"), "5");
}

TEST_F(Scripts, HoldComponents) {
    Ref<SceneObject> tower = Scene::New("Tower");
    lua.SetGlobal("tower", tower);
    lua.Run("bell = tower:Add('Bell'); rope = bell:Rope(); rope(); bell.enabled = false; tower.name = 'Old'", "test");
    EXPECT_EQ(tower->Get<Bell>()->rings, 1);
    EXPECT_FALSE(tower->Get<Bell>()->IsEnabled());
    EXPECT_EQ(tower->Name(), "Old");
    EXPECT_EQ(Text("tower:Get('Bell') == bell"), "true");
    Scene::DestroyNow(tower);
    EXPECT_EQ(Fails("rope()"), "") << "harmless";
    EXPECT_NE(Fails("bell:Ring()"), "");
    EXPECT_EQ(Text("alive(bell) or alive(tower)"), "false");
}

TEST_F(Scripts, PassErrorsThroughBothLanguages) {
    // The error starts in Lua, passes through the C++ method Run and goes on into Lua again, and
    // must keep the place where it began.
    lua.Run(R"(function inner(n) local nothing = nil; return nothing.x end
               function outer() return girl:Run(inner) end)",
            "test");
    std::string text = Fails("outer()");
    EXPECT_TRUE(text.starts_with("test:1: attempt to index a nil value (local 'nothing')")) << text;
    // Called directly by pcall, the method has no line of a script to name; called from a Lua
    // function, the error gets that line in front.
    EXPECT_EQ(Text("select(2, pcall(girl.Throw, girl))"), "she fell");
    EXPECT_EQ(Text("select(2, pcall(function() girl:Throw() end))"), "test:1: she fell");
    EXPECT_EQ(Text("pcall(outer)"), "false");

    // deep recurses through both languages, endless through Lua alone; the addition after its call
    // keeps that from being a tail call. Both must end in an error that leaves the state usable.
    lua.Run("function deep(n) return girl:Run(deep) end function endless() return 1 + endless() end", "test");
    EXPECT_NE(Fails("deep(1)").find("stack overflow"), std::string::npos);
    EXPECT_NE(Fails("endless()").find("stack overflow"), std::string::npos);
    EXPECT_EQ(Text("coroutine.wrap(function() return girl:Run(function(n) return n end) end)()"), "5");
    EXPECT_EQ(Text("1"), "1");
}

// A global, because the hook is a plain function pointer and its lambda can't capture.
std::string reported;

TEST_F(Scripts, ReportTheirCalls) {
    lua.SetCallHook([](const Type& type, std::string_view method, std::span<const Value> arguments) {
        reported += type.FullName() + "." + std::string(method) + std::to_string(arguments.size()) + ";";
    });
    lua.Run("girl:Sum({}); SampleScreen.Answer()", "test");
    // The object before the colon is not counted, nor is the default that fills in for a missing
    // argument.
    EXPECT_EQ(reported, "Sample.Girl.Sum1;SampleScreen.Answer0;");
}

TEST(Lua, FunctionsMayOutliveTheirState) {
    Callback<int(int)> callback;
    LuaFunction function;
    {
        Lua lua;
        function = lua.RunFor<LuaFunction>("return function(n) return n + 1 end", "test");
        callback = function;
        EXPECT_EQ(callback(1), 2);
        // The last reference to this function may be dropped on another thread, as its slot is
        // only let go in the next Tick on this one.
        std::thread([f = std::move(function)]() mutable { f = LuaFunction(); }).join();
        lua.Tick();
        // Taken again, so that a held function and a callback are both still there when the state
        // closes.
        function = lua.RunFor<LuaFunction>("return function(n) return n + 1 end", "test");
    }
    EXPECT_EQ(callback(1), 0);
    EXPECT_EQ(function.Call<int>(1), 0);
}

TEST_F(Scripts, IterateOverListsAndMapsThatChangeMeanwhile) {
    // A walk covers the entries that were there at its start: each step adds a 9, yet only 7 and 8
    // are seen, and two removals restore the list. In the map, b is erased while a is visited, so
    // only the 1 of a is counted.
    lua.Run(R"(girl.scores:Clear(); girl.scores:Add(7); girl.scores:Add(8)
               for _, walk in ipairs({ipairs, pairs}) do
                   local seen = ''
                   for i, n in walk(girl.scores) do seen = seen .. i .. '=' .. n .. ' '; girl.scores:Add(9) end
                   assert(seen == '0=7 1=8 ', seen)
                   girl.scores:RemoveAt(2); girl.scores:RemoveAt(2)
               end
               girl.scores:ForEach(function(n) girl.scores:Add(n) end)
               assert(#girl.scores == 4)

               girl.places:Clear(); girl.places.a = Sample.Point(1, 1); girl.places.b = Sample.Point(2, 2)
               local count = 0
               for key, point in pairs(girl.places) do count = count + point.x; girl.places.b = nil end
               assert(count == 1))",
            "test");
}

TEST(LuaTest, EndlessScriptsAreStoppedAtTheirLine) {
    // Has to be set before the scripts run, as none of them ends by itself.
    ScriptWatch::maxSeconds = 1;
    Lua lua;
    const std::string_view scripts[] = {
        "local n = 0\nwhile true do n = n + 1 end",
        "local run = coroutine.wrap(function()\n while true do end end)\nrun()",
        "local run = coroutine.create(function()\n while true do end end)\nassert(coroutine.resume(run))",
    };
    for (const std::string_view script : scripts) {
        try {
            lua.Run(script, "test");
            FAIL() << "it ended: " << script;
        } catch (const LuaError& error) {
            EXPECT_NE(std::string_view(error.what()).find("test:2: the script was stopped"), std::string::npos)
                << error.what();
        }
    }
    // Coroutines still work in the same state after the stops: 1 + 1 is yielded as 2, then the
    // resume with 4 returns 8.
    lua.Run("local each = coroutine.wrap(function(a) a = coroutine.yield(a + 1); return a * 2 end)"
            "assert(each(1) == 2 and each(4) == 8)",
            "test");
}
} // namespace
