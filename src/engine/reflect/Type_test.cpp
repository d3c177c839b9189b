/*
 * Checks reflection and Value from the outside, on a few sample classes that are described and
 * registered here. The samples are shaped for the tests: a private field, a hidden property
 * without a setter, overloads, a default argument and an override all have an expectation below.
 * The tests look up a type and its members by name, then read, write or call through them, with
 * arguments and results carried as Values. A Ref doesn't keep its target alive, so a test that
 * makes a Girl with new also deletes it.
 */
#include "engine/Error.h"
#include "engine/reflect/Register.h"
#include "engine/time/Date.h"
#include <cmath>
#include <gtest/gtest.h>
#include <map>

using namespace Engine;

namespace Sample {
// The values are 1, 2 and 4. Green and Blue combine to 6, while 3 and 9 have no name; the
// enumeration tests rely on both.
DEFINE_ENUM(Colour, std::uint8_t, Red = 1, Green, Blue = 4)

struct Weapon {
    std::string name = "none";
    int damage = 1;
    // Makes the class polymorphic, so that the real class behind a std::shared_ptr<Weapon> can be
    // told at run time.
    virtual ~Weapon() = default;

    virtual int Hit(int times) { return damage * times; }

  private:
    int serial = 7;

    // Stands inside the class because `serial` is private and its address can't be taken from
    // outside.
    DESCRIBE_CLASS(Weapon, ()) {
        MEMBERS(Weapon, name, damage, Hit)
        d.Member("serial", &Weapon::serial, Private);
    }
};

struct Rifle : Weapon {
    struct Scope {
        float zoom = 2;
        DESCRIBE(Scope, (), zoom)
    };

    Scope scope;
    std::vector<Rifle> spare;

    // Not described again below, so a call by name finds Weapon's Hit and gets here through the
    // virtual call.
    int Hit(int times) override { return 10 * damage * times; }
    // `spare` is a list of the class itself. That works because a field holds a function that
    // gives its type, called when the type is needed.
    DESCRIBE(Rifle, (Weapon), scope, spare)
};

class Girl : public Object {
  public:
    Ref<Girl> friendOfHers;
    std::map<std::string, int> scores;
    std::shared_ptr<Weapon> weapon;
    Colour colour = Colour::Red;

    float Speed() const { return speed; }

    void SetSpeed(float s) { speed = s; }

    float Half() const { return speed / 2; }

    // The argument 1 fits both overloads, as an int can also be read as a float, so a call by name
    // can't choose.
    void Either(int) {}

    void Either(float) {}

    int Add(int a, int b) { return a + b; }

    static std::string Greet(const std::string& name, int& length) {
        length = int(name.size());
        return "hello " + name;
    }

    Girl* Self() { return this; }

  private:
    // Reached under two names that differ in case: directly as the field `speed`, and through the
    // methods as the property `Speed`.
    float speed = 3;

    DESCRIBE_CLASS(Girl, (Object)) {
        MEMBERS(Girl, friendOfHers, scores, weapon, colour, speed, Greet, Self)
        d.Member("Add", &Girl::Add, Defaults(7));
        d.Property("Speed", &Girl::Speed, &Girl::SetSpeed);
        d.Property("Half", &Girl::Half, Hidden);
        // Overload picks one by its signature; &Girl::Either alone would be ambiguous.
        d.Member("Either", Overload<void(int)>(&Girl::Either));
        d.Member("Either", Overload<void(float)>(&Girl::Either));
        d.Constant("Most", 5);
    }
};
// Colour is left out on purpose of the test below: it becomes known through Girl's described
// field.
REGISTER(Weapon, Rifle, Rifle::Scope, Girl)

static int Twice(int number) { return 2 * number; }

// Adds a free function to Girl from outside the class. It is called like a static method, without
// an object.
EXTEND_CLASS(Girl) { MEMBERS(Sample, Twice) }
} // namespace Sample

using namespace Sample;

TEST(Type, KnowsClassesByNameAndDerivation) {
    const Type& rifle = TypeOf<Rifle>();
    EXPECT_EQ(rifle.FullName(), "Sample.Rifle");
    EXPECT_EQ(TypeOf<Rifle::Scope>().FullName(), "Sample.Rifle+Scope");
    EXPECT_EQ(TypeOf<Rifle::Scope>().Namespace(), "Sample");
    EXPECT_EQ(Type::Find("Sample.Rifle+Scope"), &TypeOf<Rifle::Scope>());
    EXPECT_EQ(Type::Find("Rifle"), &rifle);
    EXPECT_EQ(Type::Find("Sample.Cannon"), nullptr);
    EXPECT_TRUE(rifle.Is(TypeOf<Weapon>()));
    EXPECT_FALSE(TypeOf<Weapon>().Is(rifle));
}

TEST(Type, ReachesFieldsListsAndMapsByAddress) {
    Rifle rifle;
    WriteField(*TypeOf<Rifle>().FindField("damage"), &rifle, "12");
    EXPECT_EQ(rifle.damage, 12);
    EXPECT_THROW(WriteField(*TypeOf<Rifle>().FindField("damage"), &rifle, "twelve"), Error);

    const Type& list = TypeOf<Rifle>().FindField("spare")->type();
    ASSERT_EQ(list.kind, Kind::List);
    // The access functions take bare addresses, so nothing checks them: the first must be the
    // vector itself and the second a Rifle.
    list.list->add(&rifle.spare, &rifle);
    EXPECT_EQ(static_cast<Rifle*>(list.list->at(&rifle.spare, 0))->damage, 12);

    std::map<std::string, int> scores;
    const MapAccess& map = *TypeOf<std::map<std::string, int>>().map;
    std::string key = "a";
    *static_cast<int*>(map.insert(&scores, &key)) = 5;
    EXPECT_EQ(scores["a"], 5);
}

// `serial` is found when the search starts at Weapon, but not when it comes there from Rifle; the
// public `damage` is found both ways.
TEST(Type, KeepsPrivateMembersFromDerivedClasses) {
    ASSERT_TRUE(TypeOf<Weapon>().FindField("serial"));
    EXPECT_FALSE(TypeOf<Rifle>().FindField("serial"));
    EXPECT_TRUE(TypeOf<Rifle>().FindField("damage"));
}

TEST(Type, CallsMethods) {
    Ref<Girl> girl = new Girl;
    EXPECT_EQ(Invoke(*girl, "Add", std::vector<Value>{1, 2}).As<int>(), 3);
    EXPECT_EQ(Invoke(*girl, "Add", std::vector<Value>{1}).As<int>(), 8) << "the default of the last parameter";
    // Add has two parameters and one default, so MinArguments() is 1 and an empty list is too
    // short.
    EXPECT_THROW(Invoke(*girl, "Add"), Error);
    EXPECT_EQ(Invoke(*girl, "Self").As<Ref<Girl>>(), girl);

    std::vector<Value> outputs;
    // The 0 only fills the place of `length`, which Greet writes; the 3 comes back in `outputs`.
    std::vector<Value> name{"Ann", 0};
    EXPECT_EQ(Invoke(*TypeOf<Girl>().FindMethod("Greet"), nullptr, name, &outputs).Text(), "hello Ann");
    EXPECT_EQ(outputs.at(0), Value(3));

    Rifle rifle;
    EXPECT_EQ(Invoke(*TypeOf<Girl>().FindMethod("Twice"), nullptr, std::vector<Value>{4}).As<int>(), 8);
    // Rifle's Hit gives 10 * 1 * 2 = 20, where Weapon's would give 2.
    EXPECT_EQ(Invoke(*TypeOf<Rifle>().FindMethod("Hit"), &rifle, std::vector<Value>{2}).As<int>(), 20)
        << "the most derived one runs";
    const Property& speed = *TypeOf<Girl>().FindProperty("Speed");
    Invoke(*speed.set, girl.Get(), std::vector<Value>{4.5f});
    EXPECT_EQ(Invoke(*speed.get, girl.Get(), {}), Value(4.5f));
    delete girl.Get();
}

TEST(Type, Enumerations) {
    const Type& colour = TypeOf<Colour>();
    EXPECT_EQ(colour.EnumValue("Green"), 2);
    EXPECT_EQ(colour.EnumValue("green"), std::nullopt);
    EXPECT_EQ(colour.EnumValue("green, BLUE", true), 6);
    EXPECT_EQ(colour.EnumName(4), "Blue");
    EXPECT_EQ(colour.EnumName(9), "9");
}

TEST(Type, FindsEnumerationsThatMembersUse) {
    ASSERT_TRUE(Type::Find("Sample.Colour"));
    EXPECT_EQ(Type::Find("Sample.Colour"), &TypeOf<Colour>());
    EXPECT_TRUE(TypeOf<Colour>().HasEnumValue(4));
    // 3 would be Red and Green together, but only values with a name of their own count.
    EXPECT_FALSE(TypeOf<Colour>().HasEnumValue(3));
}

TEST(Type, ReadsAndSetsMembersByName) {
    Ref<Girl> girl = new Girl;
    std::string names;
    for (const MemberInfo& member : TypeOf<Girl>().AllMembers()) names += std::string(member.Name()) + " ";
    // `Half` is missing because it is hidden.
    EXPECT_EQ(names, "Speed friendOfHers scores weapon colour speed ");
    SetMember(*girl, "Speed", "2.5");
    // Set through the property and read through the field. The expected value must be a float,
    // since a double 2.5 would be of another type and so unequal.
    EXPECT_EQ(GetMember(*girl, "speed"), Value(2.5f));
    SetMember(*girl, "colour", "Blue");
    EXPECT_EQ(girl->colour, Colour::Blue);
    EXPECT_THROW(SetMember(*girl, "Speed", "fast"), Error);
    EXPECT_THROW(GetMember(*girl, "Sped"), Error);
    EXPECT_THROW(SetMember(*girl, "Half", 1), Error) << "no setter";
    EXPECT_THROW(Invoke(*girl, "Either", std::vector<Value>{1}), Error) << "several match";
    delete girl.Get();
}

TEST(Value, EqualityAndConversion) {
    EXPECT_NE(Value(5), Value("5"));
    EXPECT_EQ(Value("5"), Value("5"));
    EXPECT_NE(Value(5), Value(std::int64_t(5)));
    EXPECT_EQ(Value(0.0), Value(-0.0));
    EXPECT_EQ(Value(0.0).Hash(), Value(-0.0).Hash());
    EXPECT_EQ(Value(NAN), Value(NAN));
    // Halves go to the even neighbour: 2.5 becomes 2, and 3.5 becomes 4.
    EXPECT_EQ(Value(2.5).As<int>(), 2);
    EXPECT_EQ(Value(3.5f).As<int>(), 4);
    EXPECT_EQ(Value("Green").As<Colour>(), Colour::Green);
    // Read as signed, these 64 bits would be -1.
    EXPECT_EQ(Value(~0ull).As<double>(), 18446744073709551615.0);
    EXPECT_THROW(Value(300).As<std::uint8_t>(), Error);
    EXPECT_THROW(Value(300).As<Colour>(), Error);
    EXPECT_EQ(Value(200).As<Colour>(), Colour(200)) << "a number without a name";
    EXPECT_THROW(Value(-1).As<std::uint64_t>(), Error);
    EXPECT_THROW(Value().As<int>(), Error);
    EXPECT_EQ(Value(0.1f).Text(), "0.1");
    EXPECT_EQ(Value("2024-05-06 07:08:09").As<Date>(), Date(2024, 5, 6, 7, 8, 9));
    EXPECT_EQ(Value(Date(2024, 5, 6)).As<std::string>(), "2024-05-06 00:00:00");
    EXPECT_THROW(Value("soon").As<Date>(), Error);
    EXPECT_THROW(Value(5).As<Date>(), Error);
    // Text becomes the character '5', whose number is 53, and not the number 5.
    EXPECT_EQ(Value("5").As<char16_t>(), u'5');
    EXPECT_EQ(Value(u'少').As<std::string>(), "少");
    EXPECT_EQ(Value(u'A').As<int>(), 65);
    EXPECT_THROW(Value("ab").As<char16_t>(), Error);

    // The pointer's static type is Weapon, yet the Value remembers Rifle and can be read as that
    // again.
    Value weapon = std::shared_ptr<Weapon>(std::make_shared<Rifle>());
    EXPECT_TRUE(weapon.As<std::shared_ptr<Rifle>>());
    EXPECT_THROW(weapon.As<std::shared_ptr<Girl>>(), Error);
    Value copy = weapon;
    EXPECT_EQ(copy, weapon);
}

TEST(Ref, TestsAsNoneAfterItsTargetsEnd) {
    Ref<Girl> girl = new Girl;
    Value value = girl;
    int id = girl.Id();
    Ref<Object> other = girl;
    delete girl.Get();
    EXPECT_FALSE(girl);
    EXPECT_TRUE(value.IsNone());
    EXPECT_EQ(girl, other.As<Girl>() ? Ref<Girl>() : girl) << "identity outlives the target";
    EXPECT_EQ(girl.Id(), id);
    try {
        girl->SetSpeed(1);
        FAIL();
    } catch (const MissingReference& error) {
        // The message has the C++ name with "::", unlike FullName(), which puts dots.
        EXPECT_EQ(std::string(error.what()),
                  "Sample::Girl " + std::to_string(id) + " was used after it was destroyed.");
    }
}
