#pragma once
#include "engine/reflect/Call.h"
#include "engine/routine/Event.h"
#include <cstring>

// REGISTER(Girl, Monster) in a source file makes described classes known at run time (see Describe.h). Enumerations
// that a described member uses are known by that; the others may stand here, too.
#define REGISTER(...) ENGINE_FOR_EACH(ENGINE_REGISTER_CLASS, , __VA_ARGS__)
#define ENGINE_REGISTER_CLASS(c, Class) ENGINE_REGISTER_AT(Class, __COUNTER__)
#define ENGINE_REGISTER_AT(Class, number) ENGINE_REGISTER_NAMED(Class, number)
#define ENGINE_REGISTER_NAMED(Class, number)                                                                           \
    [[maybe_unused]] static const bool registered##number = ::Engine::Register<Class>();

namespace Engine {
[[noreturn]] void ThrowMissingArgument(int index);

template <class A>
struct Passing {
    using Plain = std::remove_cvref_t<A>;
    static constexpr bool byPointer = std::is_pointer_v<Plain>;
    using Thing = std::remove_cv_t<std::remove_pointer_t<Plain>>;
    static constexpr bool output = std::is_lvalue_reference_v<A> && !std::is_const_v<std::remove_reference_t<A>> &&
                                   !byPointer &&
                                   (std::is_trivially_copyable_v<Plain> || std::is_same_v<Plain, std::string>);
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
        Plain copy(std::forward<R>(result));
        call.Return(TypeOf<Plain>(), &copy);
    }
}

// Runs `function` with the arguments of the call, and gives its result and its output parameters to the call.
template <class R, class... A>
void RunWith(Call& call, auto&& function) {
    [&]<std::size_t... i>(std::index_sequence<i...>) {
        std::tuple<typename Passing<A>::Stored...> arguments{Passing<A>::Take(call, int(i))...};
        if constexpr (std::is_void_v<R>)
            function(Passing<A>::Give(std::get<i>(arguments))...);
        else
            GiveResult<R>(call, function(Passing<A>::Give(std::get<i>(arguments))...));
        (
            [&] {
                if constexpr (Passing<A>::output) GiveResult(call, std::get<i>(arguments));
            }(),
            ...);
    }(std::index_sequence_for<A...>());
}

template <class F>
struct Signature;

template <class Class, class R, class... A>
struct SignatureOf {
    using Result = R;
    static constexpr std::array<Parameter, sizeof...(A)> parameters{Passing<A>::parameter...};

    template <class F>
    static void Invoke(const Operation& operation, void* self, Call& call) {
        F f;
        std::memcpy(&f, operation.function.data(), sizeof f);
        RunWith<R, A...>(call, [&](auto&&... arguments) -> R {
            if constexpr (std::is_void_v<Class>)
                return f(static_cast<A>(arguments)...);
            else
                return (static_cast<Class*>(self)->*f)(static_cast<A>(arguments)...);
        });
    }
};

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
    template <class A>
    static constexpr bool Lends =
        std::is_lvalue_reference_v<A> && !std::is_const_v<std::remove_reference_t<A>> &&
        (Described<std::remove_cvref_t<A>> || ListLike<std::remove_cvref_t<A>> ||
         MapLike<std::remove_cvref_t<A>>)&&!std::is_base_of_v<Object, std::remove_cvref_t<A>> &&
        !std::is_same_v<A, std::string&>;

    ~Lender() {
        for (auto& thing : lent) *thing = nullptr;
    }

    template <class A>
    Value Pass(std::remove_reference_t<A>& argument) {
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
                            Lender lender;
                            const Value values[] = {lender.Pass<A>(arguments)...};
                            Value result = this->function->Run(values);
                            if constexpr (!std::is_void_v<R>)
                                return result ? result.template As<std::remove_cvref_t<R>>() : R{};
                        }
                    };
                    if (function) return void(callback.target = std::make_shared<Lending>(std::move(function)));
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

// Reads a class's description into its Type.
template <class T>
class TypeReader {
  public:
    explicit TypeReader(Type& t) : type(t) {}

    template <class M, class C, class... Marks>
    void Member(std::string_view name, M C::*member, const Marks&... marks) {
        if constexpr (std::is_function_v<M>) {
            // As a member of T itself: `self` is then a T.
            using F = decltype(InClass(member));
            type.operations.push_back(MakeOperation(name, static_cast<F>(member), marks...));
        } else {
            M T::*own = member;
            AddField<std::remove_cv_t<M>>(name, std::is_const_v<M>, marks...).offset =
                static_cast<std::uint32_t>(std::bit_cast<std::ptrdiff_t>(own));
        }
    }

    template <class M, class... Marks>
    void Member(std::string_view name, M* member, const Marks&... marks) {
        if constexpr (std::is_function_v<M>)
            type.operations.push_back(MakeOperation(name, member, marks...));
        else
            AddField<std::remove_cv_t<M>>(name, std::is_const_v<M>, marks...).shared =
                const_cast<std::remove_cv_t<M>*>(member);
    }

    template <class Get, class... Marks>
    void Property(std::string_view name, Get get, const Marks&... marks) {
        using Result = std::remove_cvref_t<typename Signature<Get>::Result>;
        ::Engine::Property property{.name = name, .owner = &type, .type = &TypeOf<Result>};
        property.get = MakeOperation(name, get);
        (SetterOrMark(property, marks), ...);
        type.properties.push_back(std::move(property));
    }

    template <class V>
    void Constant(std::string_view name, const V& value) {
        type.constants.push_back({name, Value(value)});
    }

    template <class... A>
    void Constructor(Takes<A...>) {
        type.constructors.push_back(MakeOperation(
            "new", +[](A... arguments) { return std::make_shared<T>(std::forward<A>(arguments)...); }));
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

    template <class F, class... Marks>
    Operation MakeOperation(std::string_view name, F f, const Marks&... marks) {
        using S = Signature<F>;
        Operation operation{.name = name, .owner = &type, .parameters = S::parameters};
        operation.result = &TypeOf<std::remove_cv_t<std::remove_pointer_t<std::remove_cvref_t<typename S::Result>>>>;
        operation.isStatic = !std::is_member_function_pointer_v<F>;
        operation.invoke = &S::template Invoke<F>;
        static_assert(sizeof f <= sizeof operation.function);
        std::memcpy(operation.function.data(), &f, sizeof f);
        (Mark(operation, marks), ...);
        return operation;
    }

    template <class M, class... Marks>
    Field& AddField(std::string_view name, bool constant, const Marks&... marks) {
        Field& field = type.fields.emplace_back(Field{.name = name, .type = &TypeOf<M>, .owner = &type});
        field.flags.writable = !constant;
        (Mark(field, marks), ...);
        return field;
    }

    template <class Other>
    static void Mark(Field&, const Other&) {} // somebody else's

    static void Mark(Field& field, ReadOnlyMark) { field.flags.writable = false; }

    static void Mark(Field& field, WriteOnlyMark) { field.flags.readable = false; }

    static void Mark(Field& field, HiddenMark) { field.flags.hidden = true; }

    static void Mark(Field& field, NotSavedMark) { field.flags.saved = false; }

    static void Mark(Field& field, PrivateMark) { field.isPrivate = true; }

    template <class Other>
    static void Mark(Operation&, const Other&) {}

    static void Mark(Operation& operation, HiddenMark) { operation.hidden = true; }

    static void Mark(Operation& operation, PrivateMark) { operation.isPrivate = true; }

    template <class... V>
    static void Mark(Operation& operation, const DefaultValues<V...>& defaults) {
        std::apply([&](const V&... value) { (operation.defaults.emplace_back(value), ...); }, defaults.values);
    }

    template <class Set>
    void SetterOrMark(::Engine::Property& property, const Set& set) {
        if constexpr (requires { typename Signature<Set>::Result; })
            property.set = MakeOperation(property.name, set);
        else if constexpr (std::is_same_v<Set, HiddenMark>)
            property.hidden = true;
        else if constexpr (std::is_same_v<Set, PrivateMark>)
            property.isPrivate = true;
    }

    Type& type;
};

template <class T>
bool Register() {
    if constexpr (std::is_enum_v<T>) {
        PlainType<T>();
    } else {
        Type type;
        if constexpr (std::is_base_of_v<Object, T>) {
            type.info = &typeid(T);
            type.size = sizeof(T);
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
                    return std::shared_ptr<void>(static_cast<T*>(at)->weak_from_this().lock(), at);
                };
            if constexpr (std::is_polymorphic_v<T>)
                type.dynamic = [](const void* at) -> const std::type_info& {
                    return typeid(*static_cast<const T*>(at));
                };
        }
        type.kind = Kind::Record;
        [&]<class... B>(Takes<B...>) {
            (type.bases.push_back({&TypeOf<B>, reinterpret_cast<char*>(static_cast<B*>(reinterpret_cast<T*>(4096))) -
                                                   reinterpret_cast<char*>(4096)}),
             ...);
        }(DescriptionAccess::Bases<T>());
        Registration<T>::type = &AddType(std::move(type), RawName<T>(), [](Type& stored) {
            TypeReader<T> reader(stored);
            DescriptionAccess::Read<T>(reader);
        });
    }
    return true;
}
} // namespace Engine
