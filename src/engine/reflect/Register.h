/*
 * Turns C++ functions and class descriptions into data that can be called and read without their
 * types. Register builds a Type and hands AddType a function that runs TypeReader over the
 * description; TypeReader adds fields, methods, properties and constructors through TypeBuilder.
 * Erase keeps a method's bytes together with an Invoke made for its exact signature. On a call,
 * Invoke restores the pointer, Arguments fetches the parameters from the Call through Passing, and
 * the result and then the output parameters go back to the Call. Callbacks and events take the
 * same path through RunWith.
 */
#pragma once
#include "engine/reflect/Alias.h"
#include "engine/reflect/Call.h"
#include "engine/routine/Event.h"
#include <cstring>

// REGISTER(Girl, Monster) in a source file makes described classes known at run time (see Describe.h). Enumerations
// that a described member uses are known by that; the others may stand here, too.
#define REGISTER(...) ENGINE_FOR_EACH(ENGINE_REGISTER_CLASS, , __VA_ARGS__)
// Two steps are needed because ## pastes its operands unexpanded: passing through
// ENGINE_REGISTER_AT first turns __COUNTER__ into a number, such as 7, which then gives
// registered7.
#define ENGINE_REGISTER_CLASS(c, Class) ENGINE_REGISTER_AT(Class, __COUNTER__)
#define ENGINE_REGISTER_AT(Class, number) ENGINE_REGISTER_NAMED(Class, number)
// Register is called to initialise this variable, so it runs while static variables are set up,
// not when some function asks for it.
#define ENGINE_REGISTER_NAMED(Class, number)                                                                           \
    [[maybe_unused]] static const bool registered##number = ::Engine::Register<Class>();

// Registers a class under another full name than its C++ one: REGISTER_AS(Game::MapInfo, "Game.Map.Info") lets a record
// be declared apart from the class in which scripts look for it.
#define REGISTER_AS(Class, name) ENGINE_REGISTER_AS_AT(Class, name, __COUNTER__)
#define ENGINE_REGISTER_AS_AT(Class, name, number) ENGINE_REGISTER_AS_NAMED(Class, name, number)
#define ENGINE_REGISTER_AS_NAMED(Class, name, number)                                                                  \
    [[maybe_unused]] static const bool registered##number = ::Engine::Register<Class>(name);

// Adds functions of a higher layer to a class that is described in a lower one. Data and scripts then find them there:
//
//     EXTEND_CLASS(Utils) {
//         MEMBERS(Game, CheckUpdate, TryOpenGM)    // functions of the namespace Game
//         MEMBERS(UpdaterDB, GetBuildVersion)      // a static method of another class
//     }
#define EXTEND_CLASS(Class) ENGINE_EXTEND_AT(Class, __COUNTER__)
#define ENGINE_EXTEND_AT(Class, number) ENGINE_EXTEND_NAMED(Class, number)
// The function is declared first so that it can be a template argument of Extend. The macro ends
// in its header, and the braces written after EXTEND_CLASS become its body, with `d` in reach.
#define ENGINE_EXTEND_NAMED(Class, number)                                                                             \
    static void DescribeExtension##number(::Engine::TypeReader<Class>& d);                                             \
    [[maybe_unused]] static const bool registered##number = ::Engine::Extend<Class, &DescribeExtension##number>();     \
    static void DescribeExtension##number(::Engine::TypeReader<Class>& d)

namespace Engine {
[[noreturn]] void ThrowMissingArgument(int index);

// Decides from a parameter's C++ type how its argument travels. An int is read in, and an int& is
// an output. A pointer or a std::vector<int>& stands for the thing itself, while a const
// std::vector<int>& is read into a copy.
template <class A>
struct Passing {
    using Plain = std::remove_cvref_t<A>;
    static constexpr bool byPointer = std::is_pointer_v<Plain>;
    using Thing = std::remove_cv_t<std::remove_pointer_t<Plain>>;
    static constexpr bool output = std::is_lvalue_reference_v<A> && !std::is_const_v<std::remove_reference_t<A>> &&
                                   !byPointer &&
                                   (std::is_trivially_copyable_v<Plain> || std::is_same_v<Plain, std::string>);
    // A const reference counts as the thing itself only if its class can't be copied, because then
    // no local copy could be made.
    static constexpr bool itself =
        byPointer || (std::is_lvalue_reference_v<A> && !output &&
                      (!std::is_const_v<std::remove_reference_t<A>> || !std::is_copy_constructible_v<Plain>));
    static constexpr Parameter parameter{
        &TypeOf<std::conditional_t<std::is_same_v<Thing, std::string_view>, std::string, Thing>>,
        itself   ? Parameter::Itself
        : output ? Parameter::Out
                 : Parameter::In};
    using Stored = std::conditional_t<itself, Thing*, Plain>;

    static Stored Take(Call& call, int index) {
        if constexpr (itself) {
            void* thing = call.Itself(index, TypeOf<Thing>());
            // A pointer parameter may be null, but a reference can't, so this stops the call
            // before Give would dereference it.
            if (!thing && !byPointer) ThrowMissingArgument(index);
            return static_cast<Thing*>(thing);
        } else if constexpr (std::is_same_v<Plain, bool>)
            return call.Bool(index);
        else if constexpr (std::is_integral_v<Plain> || std::is_enum_v<Plain>)
            return static_cast<Plain>(call.Integer(index));
        else if constexpr (std::is_floating_point_v<Plain>)
            return static_cast<Plain>(call.Number(index));
        else if constexpr (std::is_same_v<Plain, std::string_view> || std::is_same_v<Plain, std::string>)
            return Plain(call.Text(index));
        else {
            Plain value{};
            call.Read(index, TypeOf<Plain>(), &value);
            return value;
        }
    }

    // References lead into the slot, so what the function writes to an int& is still there for
    // GiveOutput. Arguments taken by value are moved out, so their slots must not be read again.
    static A Give(Stored& stored) {
        if constexpr (byPointer)
            return stored;
        else if constexpr (itself)
            return *stored;
        else if constexpr (std::is_lvalue_reference_v<A>)
            return stored;
        else
            return std::move(stored);
    }
};

// The order of the tests matters: bool comes before the integers, and text before the test for
// references, so a std::string& is returned as text and not as an object.
template <class R>
void GiveResult(Call& call, R&& result) {
    using Plain = std::remove_cvref_t<R>;
    if constexpr (std::is_pointer_v<Plain>)
        call.ReturnItself(TypeOf<std::remove_cv_t<std::remove_pointer_t<Plain>>>(),
                          const_cast<std::remove_cv_t<std::remove_pointer_t<Plain>>*>(result));
    else if constexpr (std::is_same_v<Plain, bool>)
        call.Return(static_cast<bool>(result));
    else if constexpr (std::is_integral_v<Plain> || std::is_enum_v<Plain>)
        call.Return(static_cast<std::int64_t>(result));
    else if constexpr (std::is_floating_point_v<Plain>)
        call.Return(static_cast<double>(result), sizeof(Plain) == 4);
    else if constexpr (std::is_same_v<Plain, std::string> || std::is_same_v<Plain, std::string_view>)
        call.Return(std::string_view(result));
    else if constexpr (std::is_lvalue_reference_v<R> && !std::is_trivially_copyable_v<Plain>)
        call.ReturnItself(TypeOf<Plain>(), const_cast<Plain*>(&result));
    else {
        // Reached by other results returned by value and by references to trivially copyable
        // types: a reference to a small plain struct gives a copy, whereas one to a std::vector
        // was returned as itself above.
        Plain copy(std::forward<R>(result));
        call.Return(TypeOf<Plain>(), &copy);
    }
}

// The arguments of one call. A std::tuple would do, but takes several times as long to compile.
template <std::size_t index, class A>
struct ArgumentSlot {
    typename Passing<A>::Stored stored;
};

template <class Indexes, class... A>
struct Arguments;

// Deriving from one slot per parameter, numbered by index, keeps two parameters of the same type
// apart. Base classes are initialised from left to right, so the arguments are taken from the call
// in the order 0, 1, 2.
template <std::size_t... i, class... A>
struct Arguments<std::index_sequence<i...>, A...> : ArgumentSlot<i, A>... {
    explicit Arguments(Call& call) : ArgumentSlot<i, A>{Passing<A>::Take(call, int(i))}... {}

    // Calls a function, or a method of `self`, and gives its result and its output parameters to the call.
    template <class R, class F, class Self>
    void Run(Call& call, const F& function, Self* self) {
        // A void result can't be handed to GiveResult, and a void Self means there is no object to
        // call on; hence four cases.
        if constexpr (std::is_void_v<R> && std::is_void_v<Self>)
            function(Passing<A>::Give(this->ArgumentSlot<i, A>::stored)...);
        else if constexpr (std::is_void_v<R>)
            (self->*function)(Passing<A>::Give(this->ArgumentSlot<i, A>::stored)...);
        else if constexpr (std::is_void_v<Self>)
            GiveResult<R>(call, function(Passing<A>::Give(this->ArgumentSlot<i, A>::stored)...));
        else
            GiveResult<R>(call, (self->*function)(Passing<A>::Give(this->ArgumentSlot<i, A>::stored)...));

        // Outputs follow the result in the order of the parameters: `bool TryGet(int key, int&
        // value)` gives the bool first, then `value`. For a void function the outputs are all that
        // is given.
        if constexpr ((Passing<A>::output || ...)) (GiveOutput<A>(call, this->ArgumentSlot<i, A>::stored), ...);
    }

    template <class B>
    static void GiveOutput(Call& call, typename Passing<B>::Stored& stored) {
        if constexpr (Passing<B>::output) GiveResult(call, stored);
    }
};

// Calls `function` with the arguments of the call, and gives its result and its output parameters to the call.
template <class R, class... A>
void RunWith(Call& call, const auto& function) {
    Arguments<std::index_sequence_for<A...>, A...>(call).template Run<R>(call, function, static_cast<void*>(nullptr));
}

template <class F>
struct Signature;

// Holds what methods and free functions have in common. For free functions Class is void, so Run
// ignores `self`.
template <class Class, class R, class... A>
struct SignatureOf {
    using Result = R;
    // Static, so the span of it that a Method is given stays valid after the registration.
    static constexpr std::array<Parameter, sizeof...(A)> parameters{Passing<A>::parameter...};

    template <class F>
    static void Invoke(const Method& method, void* self, Call& call) {
        // F must be the very type whose bytes were stored; that holds because Erase takes
        // Invoke<F> and the bytes from the same F. `self` must point at a Class and not at another
        // part of the object, as a void* carries no adjustment.
        F f;
        std::memcpy(&f, method.function.data(), sizeof f);
        Arguments<std::index_sequence_for<A...>, A...>(call).template Run<R>(call, f, static_cast<Class*>(self));
    }
};

// const and noexcept are part of a method's type, so each combination needs its own
// specialisation; a type that matches none leaves Signature undefined.
template <class C, class R, class... A>
struct Signature<R (C::*)(A...)> : SignatureOf<C, R, A...> {};

template <class C, class R, class... A>
struct Signature<R (C::*)(A...) const> : SignatureOf<C, R, A...> {};

template <class C, class R, class... A>
struct Signature<R (C::*)(A...) noexcept> : SignatureOf<C, R, A...> {};

template <class C, class R, class... A>
struct Signature<R (C::*)(A...) const noexcept> : SignatureOf<C, R, A...> {};

template <class R, class... A>
struct Signature<R (*)(A...)> : SignatureOf<void, R, A...> {};

template <class R, class... A>
struct Signature<R (*)(A...) noexcept> : SignatureOf<void, R, A...> {};

// What a caller passes by reference to a script's function reaches the script itself, for the length of the call.
class Lender {
  public:
    // Non-const references to described classes, lists and maps are lent: std::vector<int>& is,
    // while const std::vector<int>& becomes a Value of its own. std::string& is named as an
    // exception because a string also passes as a list.
    template <class A>
    static constexpr bool Lends =
        std::is_lvalue_reference_v<A> && !std::is_const_v<std::remove_reference_t<A>> &&
        (Described<std::remove_cvref_t<A>> || ListLike<std::remove_cvref_t<A>> ||
         MapLike<std::remove_cvref_t<A>>)&&!std::is_base_of_v<Object, std::remove_cvref_t<A>> &&
        !std::is_same_v<A, std::string&>;

    // A script may have kept the value after the call. Clearing the shared cell makes its pointer
    // null instead of leaving it at an argument that may be gone.
    ~Lender() {
        for (auto& thing : lent) *thing = nullptr;
    }

    template <class A>
    Value Pass(std::remove_reference_t<A>& argument) {
        // The cell is owned jointly by the LentThing and by `lent`, so the destructor can still
        // reach it.
        if constexpr (Lends<A>)
            return LentThing{lent.emplace_back(std::make_shared<void*>(&argument)), &TypeOf<std::remove_cvref_t<A>>()};
        else
            return Value(argument);
    }

  private:
    std::vector<std::shared_ptr<void*>> lent;
};

template <class R, class... A>
const CallbackAccess* Callback<R(A...)>::Access() {
    static const CallbackAccess access{
        .result = &TypeOf<std::remove_cv_t<std::remove_pointer_t<std::remove_cvref_t<R>>>>,
        .parameters = SignatureOf<void, R, A...>::parameters,
        .make =
            [](void* at, std::shared_ptr<AnyFunction> function) {
                auto& callback = *static_cast<Callback*>(at);
                if constexpr ((Lender::Lends<A> || ...)) {
                    struct Lending final : Loose {
                        using Loose::Loose;
                        R Run(A... arguments) override {
                            // Must outlive the script's run and the conversion of its result: the
                            // return value is made before local variables are destroyed, and only
                            // then are the loans ended.
                            Lender lender;
                            const Value values[] = {lender.Pass<A>(arguments)...};
                            Value result = this->function->Run(values);
                            // An empty result from the script becomes R{}, for example 0 for an
                            // int.
                            if constexpr (!std::is_void_v<R>)
                                return result ? result.template As<std::remove_cvref_t<R>>() : R{};
                        }
                    };
                    if (function) {
                        static_cast<CallbackBase&>(callback) = CallbackBase(new Lending(std::move(function)));
                        return;
                    }
                }
                callback = Callback(std::move(function));
            },
        .invoke = [](const void* at, Call& call) { RunWith<R, A...>(call, *static_cast<const Callback*>(at)); },
        .script = [](const void* at) { return static_cast<const Callback*>(at)->Script(); },
    };
    return &access;
}

template <class R, class... A>
const EventAccess* Event<R(A...)>::EventAccessOf() {
    // `callback` must point at exactly this event's Listener. `raise` reads the arguments from the
    // call by the event's signature, as a method call would.
    static const EventAccess access{
        .listener = &TypeOf<Listener>,
        .add = [](void* at,
                  const void* callback) { static_cast<Event*>(at)->Add(*static_cast<const Listener*>(callback)); },
        .remove =
            [](void* at, const void* callback) {
                static_cast<Event*>(at)->Remove(*static_cast<const Listener*>(callback));
            },
        .clear = [](void* at) { static_cast<Event*>(at)->Clear(); },
        .raise = [](const void* at, Call& call) { RunWith<R, A...>(call, *static_cast<const Event*>(at)); },
    };
    return &access;
}

// Fills a Type: the part of reading a description that is the same for all classes.
class TypeBuilder {
  public:
    // Keeps a reference, and the entries added store the address of this Type, so it must be the
    // stored one and not a temporary.
    explicit TypeBuilder(Type& t) : type(t) {}

    template <class V>
    void Constant(std::string_view name, const V& value) {
        AddConstant(name, Value(value));
    }

  protected:
    // A function or method without its C++ type.
    struct Function {
        // Borrowed: it leads to a variable that need only live until the Add function returns, by
        // which time MakeMethod has copied the bytes.
        const void* pointer; // to the function pointer or method pointer
        std::size_t pointerBytes;
        bool isStatic;
        TypeOfPart result;
        std::span<const Parameter> parameters;
        void (*invoke)(const Method&, void* self, Call&);
    };

    template <class F>
    static Function Erase(const F& f) {
        using S = Signature<F>;
        // The bytes go into an array of fixed size in Method. Method pointers are often larger
        // than function pointers, commonly 16 bytes against 8, so an array that is too small shows
        // up here.
        static_assert(sizeof f <= sizeof Method::function);
        return {&f,
                sizeof f,
                !std::is_member_function_pointer_v<F>,
                &TypeOf<std::remove_cv_t<std::remove_pointer_t<std::remove_cvref_t<typename S::Result>>>>,
                S::parameters,
                &S::template Invoke<F>};
    }

    Field& AddField(std::string_view name, TypeOfPart fieldType, bool isConst);
    Method& AddMethod(std::string_view name, const Function& function);
    ::Engine::Property& AddProperty(std::string_view name, TypeOfPart valueType, const Function& getter);
    void AddSetter(::Engine::Property& property, const Function& setter);
    void AddConstructor(const Function& function);
    void AddConstant(std::string_view name, Value value);
    static void AddDefault(Method& method, Value value);

    // Marks that are meant for another reader of the description, such as field numbers of messages, are ignored.
    template <class Other>
    static void Mark(Field&, const Other&) {}

    static void Mark(Field& field, ReadOnlyMark) { field.flags.writable = false; }

    static void Mark(Field& field, WriteOnlyMark) { field.flags.readable = false; }

    static void Mark(Field& field, HiddenMark) { field.flags.hidden = true; }

    static void Mark(Field& field, NotSavedMark) { field.flags.saved = false; }

    static void Mark(Field& field, PrivateMark) { field.isPrivate = true; }

    template <class Other>
    static void Mark(Method&, const Other&) {}

    static void Mark(Method& method, HiddenMark) { method.hidden = true; }

    static void Mark(Method& method, PrivateMark) { method.isPrivate = true; }

    template <class... V>
    static void Mark(Method& method, const DefaultValues<V...>& defaults) {
        defaults.ForEach([&](Value value) { AddDefault(method, std::move(value)); });
    }

    template <class Set>
    void SetterOrMark(::Engine::Property& property, const Set& set) {
        // Signature is defined only for function types, so this tells a setter from a mark; the
        // two may come in any order.
        if constexpr (requires { typename Signature<Set>::Result; })
            AddSetter(property, Erase(set));
        else if constexpr (std::is_same_v<Set, HiddenMark>)
            property.hidden = true;
        else if constexpr (std::is_same_v<Set, PrivateMark>)
            property.isPrivate = true;
    }

  private:
    Method MakeMethod(std::string_view name, const Function& function) const;

    Type& type;
};

// Reads a class's description into its Type.
template <class T>
class TypeReader : public TypeBuilder {
  public:
    using TypeBuilder::TypeBuilder;

    template <class M, class C, class... Marks>
    void Member(std::string_view name, M C::*member, const Marks&... marks) {
        if constexpr (std::is_function_v<M>) {
            // Converting to a pointer into T lets the compiler build in the shift to a second
            // base. Without it, Invoke would cast `self` to the base C though it points at a T.
            // InClass is used for its type alone and never runs.
            const decltype(InClass(member)) own = member; // as a member of T itself: `self` is then a T
            [[maybe_unused]] Method& method = AddMethod(name, Erase(own));
            (Mark(method, marks), ...);
        } else {
            // The same conversion for data: a member at 4 in a base that lies at 16 in T gets the
            // offset 20.
            M T::*own = member;
            Field& field = AddField(name, &TypeOf<std::remove_cv_t<M>>, std::is_const_v<M>);
            field.offset = static_cast<std::uint32_t>(__builtin_bit_cast(std::ptrdiff_t, own));
            (Mark(field, marks), ...);
        }
    }

    template <class M, class... Marks>
    void Member(std::string_view name, M* member, const Marks&... marks) {
        if constexpr (std::is_function_v<M>) {
            [[maybe_unused]] Method& method = AddMethod(name, Erase(member));
            (Mark(method, marks), ...);
        } else {
            Field& field = AddField(name, &TypeOf<std::remove_cv_t<M>>, std::is_const_v<M>);
            // A static member has no place in an object, so its address is kept instead of an
            // offset. The const removed here is remembered by the `writable` flag.
            field.shared = const_cast<std::remove_cv_t<M>*>(member);
            (Mark(field, marks), ...);
        }
    }

    template <class Get, class... Marks>
    void Property(std::string_view name, Get get, const Marks&... marks) {
        using Result = std::remove_cvref_t<typename Signature<Get>::Result>;
        [[maybe_unused]] ::Engine::Property& property = AddProperty(name, &TypeOf<Result>, Erase(get));
        (SetterOrMark(property, marks), ...);
    }

    template <class... A>
    void Constructor(Takes<A...>) {
        // The plus sign turns the lambda into a plain function pointer, which Signature can take
        // apart. So a constructor is called like a static function that returns a
        // std::shared_ptr<T>.
        AddConstructor(Erase(+[](A... arguments) { return std::make_shared<T>(std::forward<A>(arguments)...); }));
    }

  private:
    template <class R, class C, class... A>
    static auto InClass(R (C::*)(A...)) -> R (T::*)(A...);
    template <class R, class C, class... A>
    static auto InClass(R (C::*)(A...) const) -> R (T::*)(A...) const;
    template <class R, class C, class... A>
    static auto InClass(R (C::*)(A...) noexcept) -> R (T::*)(A...) noexcept;
    template <class R, class C, class... A>
    static auto InClass(R (C::*)(A...) const noexcept) -> R (T::*)(A...) const noexcept;
};

// Room for a T that is never constructed, so that its layout can be examined at compile time.
template <class T>
union LayoutProbe {
    char nothing = 0;
    T object;

    // Without empty bodies here and below, a T with a constructor or destructor of its own would
    // leave the union without one.
    constexpr LayoutProbe() {}

    constexpr ~LayoutProbe() {}
};

template <class T>
inline LayoutProbe<T> layoutProbe;

// Explains the usual mistakes in a description.
template <class T, class... B>
constexpr void CheckDescription(Takes<B...>) {
    static_assert((std::is_base_of_v<B, T> && ...), "DESCRIBE lists a base that the class doesn't derive from.");
    if constexpr (std::is_base_of_v<Object, T> && !std::is_same_v<Object, T>) {
        static_assert(
            ((std::is_base_of_v<Object, B> && Described<B>) || ...),
            "DESCRIBE must list the described base class, as in DESCRIBE(Lantern, (Engine::Component), ...).");
        if constexpr (!std::is_abstract_v<T>)
            static_assert(static_cast<const void*>(static_cast<const Object*>(&layoutProbe<T>.object)) ==
                              &layoutProbe<T>.object,
                          "The component or asset must be the first base class; list interfaces after it.");
    }
}

template <class T>
bool Register(std::string_view name = RawName<T>()) {
    if constexpr (std::is_enum_v<T>) {
        const Type& type = PlainType<T>();
        // PlainType has already added a described enumeration under its C++ name; a different
        // name, as from REGISTER_AS, becomes an alias.
        if (name != RawName<T>()) AddAlias(name, type);
    } else if constexpr (!Described<T>) {
        static_assert(Described<T>, "A registered class needs a DESCRIBE of its own that names this very class.");
    } else {
        CheckDescription<T>(DescriptionAccess::Bases<T>());
        Type type;
        if constexpr (std::is_base_of_v<Object, T>) {
            type.info = &typeid(T);
            type.size = sizeof(T);
            // Gives null if the object isn't a T, and otherwise shifts the pointer to its T part.
            type.fromObject = [](Object* object) -> void* { return dynamic_cast<T*>(object); };
            if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>)
                type.make = []() -> Object* { return new T(); };
            if constexpr (requires { T::template HooksOf<T>(); }) type.hooks = T::template HooksOf<T>();
        } else {
            type = LifeOf<T>();
            if constexpr (std::is_default_constructible_v<T>)
                type.makeShared = []() -> std::shared_ptr<void> { return std::make_shared<T>(); };
            if constexpr (requires(T& t) { t.weak_from_this(); })
                type.share = [](void* at) {
                    // Joins the existing owners but points at `at`, so no second, separate count
                    // arises for the same object.
                    return std::shared_ptr<void>(static_cast<T*>(at)->weak_from_this().lock(), at);
                };
            if constexpr (std::is_polymorphic_v<T>)
                type.dynamic = [](const void* at) -> const std::type_info& {
                    return typeid(*static_cast<const T*>(at));
                };
        }
        type.kind = Kind::Record;
        // Measures where each base lies without having an object. The address is 4096 and not 0
        // because casting a null pointer leaves it null and would hide the shift: a base at 16
        // gives 4112 - 4096 = 16.
        [&]<class... B>(Takes<B...>) {
            (type.bases.push_back({&TypeOf<B>, reinterpret_cast<char*>(static_cast<B*>(reinterpret_cast<T*>(4096))) -
                                                   reinterpret_cast<char*>(4096)}),
             ...);
        }(DescriptionAccess::Bases<T>());
        // The description is read into `stored`, not into the local `type`, because fields and
        // methods keep the address of the Type they belong to.
        Registration<T>::type = &AddType(std::move(type), name, [](Type& stored) {
            TypeReader<T> reader(stored);
            DescriptionAccess::Read<T>(reader);
        });
    }
    return true;
}

// Lets `describe` add to the class's description when that is first asked for.
template <class T, void (*describe)(TypeReader<T>&)>
bool Extend() {
    // `describe` is a template argument, so the lambda needs no capture to reach it.
    AddExtension(typeid(T), [](Type& stored) {
        TypeReader<T> reader(stored);
        describe(reader);
    });
    return true;
}
} // namespace Engine
