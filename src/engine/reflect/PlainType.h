/*
 * Builds a Type for what the compiler can tell apart by itself: numbers, text, enumerations,
 * containers, optionals, pairs and pointers. PlainType picks the kind by compile-time tests, takes
 * the life functions from LifeOf, and links to tables that ListAccessOf and MapAccessOf make from
 * the traits. Those tables work on void pointers, so the caller must pass an object of exactly the
 * type that the table was made for. Parts are referred to through the function &TypeOf<...>, so
 * types that contain one another can be built. Value::Hold and Value::As use the same types.
 */
#pragma once

// Included by Type.h: the types that need no description.

namespace Engine {
// How lists and maps are reached. Specialise these for a container whose interface isn't the standard library's.
template <class T>
struct ListTraits {};

template <class T>
struct MapTraits {};

// Matches containers with push_back, erase by iterator and indexing, such as std::vector and
// std::deque. std::list can't be indexed and doesn't match; std::string does, which is why
// PlainType tests for text before lists.
template <class T>
    requires requires(T list, typename T::value_type value) {
        list.push_back(value), list.erase(list.begin()), list[0];
    }
struct ListTraits<T> {
    using Element = typename T::value_type;
    static constexpr bool fixed = false;

    static void Add(T& list, const Element& element) { list.push_back(element); }

    static void Clear(T& list) { list.clear(); }

    static void RemoveAt(T& list, std::size_t index) { list.erase(list.begin() + std::ptrdiff_t(index)); }
};

// An array's length is part of its type, so there is no Add, Clear or RemoveAt; ListAccessOf looks
// at `fixed` before it uses them.
template <class E, std::size_t n>
struct ListTraits<std::array<E, n>> {
    using Element = E;
    static constexpr bool fixed = true;
};

template <class T>
    requires requires { typename T::key_type; } && (!requires { typename T::mapped_type; })
struct ListTraits<T> { // sets
    using Element = typename T::key_type;
    static constexpr bool fixed = false;

    static void Add(T& list, const Element& element) { list.insert(element); }

    static void Clear(T& list) { list.clear(); }

    // Set iterators can't jump, so this steps from the start: removing index 3 takes three steps.
    // The index must be less than the size.
    static void RemoveAt(T& list, std::size_t index) { list.erase(std::next(list.begin(), std::ptrdiff_t(index))); }
};

// A map needs erase by key and operator[], so std::multimap, which lacks the latter, isn't
// matched.
template <class T>
    requires requires(T map, typename T::key_type key, typename T::mapped_type value) { map.erase(key), map[key]; }
struct MapTraits<T> {
    using Key = typename T::key_type;
    using Mapped = typename T::mapped_type;

    static std::size_t Size(const T& map) { return map.size(); }

    static Mapped* Find(T& map, const Key& key) {
        auto found = map.find(key);
        return found == map.end() ? nullptr : &found->second;
    }

    static Mapped& Insert(T& map, const Key& key) { return map[key]; }

    static void Remove(T& map, const Key& key) { map.erase(key); }

    static void Clear(T& map) { map.clear(); }

    template <class Visit>
    static void Walk(T& map, Visit visit) {
        // The visitor returns false to stop early. It mustn't erase the current entry, since the
        // loop still needs that iterator.
        for (auto& [key, value] : map)
            if (!visit(key, value)) return;
    }
};

// "Game::Timer" of a template's own name
template <class T>
constexpr std::string_view RawName() {
    std::string_view text = __PRETTY_FUNCTION__;
    auto start = text.find("T = ") + 4;
    // For a text that ends in "[T = Game::Timer]", the 4 skips "T = " and the 1 drops the closing
    // bracket.
    return text.substr(start, text.size() - start - 1);
}

template <class T>
concept ListLike = requires { typename ListTraits<T>::Element; };
template <class T>
concept MapLike = requires { typename MapTraits<T>::Key; };

template <class T>
inline constexpr bool IsRef = false;
template <class T>
inline constexpr bool IsRef<Ref<T>> = true;
template <class T>
inline constexpr bool IsShared = false;
template <class T>
inline constexpr bool IsShared<std::shared_ptr<T>> = true;
template <class T>
inline constexpr bool IsWeak = false;
template <class T>
inline constexpr bool IsWeak<std::weak_ptr<T>> = true;
template <class T>
inline constexpr bool IsPair = false;
template <class A, class B>
inline constexpr bool IsPair<std::pair<A, B>> = true;
template <class T>
inline constexpr bool IsOptional = false;
template <class T>
inline constexpr bool IsOptional<std::optional<T>> = true;

// Size and life of a value of type T.
template <class T>
Type LifeOf() {
    Type type;
    type.info = &typeid(T);
    type.size = sizeof(T);
    type.alignment = alignof(T);
    type.trivial = std::is_trivially_copyable_v<T>;
    if constexpr (std::is_default_constructible_v<T>) type.construct = [](void* at) { ::new (at) T(); };
    if constexpr (std::is_copy_constructible_v<T>)
        type.copy = [](void* at, const void* from) { ::new (at) T(*static_cast<const T*>(from)); };
    if constexpr (std::is_move_constructible_v<T>)
        type.move = [](void* at, void* from) noexcept { ::new (at) T(std::move(*static_cast<T*>(from))); };
    if constexpr (std::is_copy_assignable_v<T>)
        type.assign = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    if constexpr (std::is_destructible_v<T>) type.destroy = [](void* at) noexcept { static_cast<T*>(at)->~T(); };
    // A std::vector can offer == even when its elements have none, and using it would then fail to
    // compile. So lists and maps get no `equal`, while std::string, which also looks like a list,
    // is let in by name.
    if constexpr (requires(const T& a) {
                      { a == a } -> std::convertible_to<bool>;
                  } && (std::is_same_v<T, std::string> || (!ListLike<T> && !MapLike<T>)))
        type.equal = [](const void* a, const void* b) -> bool {
            return *static_cast<const T*>(a) == *static_cast<const T*>(b);
        };
    if constexpr (requires(const T& a) { std::hash<T>()(a); })
        type.hash = [](const void* at) -> std::size_t { return std::hash<T>()(*static_cast<const T*>(at)); };
    return type;
}

template <class T>
const ListAccess* ListAccessOf() {
    using Traits = ListTraits<T>;
    using Element = typename Traits::Element;
    static const ListAccess access = [] {
        ListAccess a{};
        a.element = &TypeOf<Element>;
        a.fixed = Traits::fixed;
        a.size = [](const void* list) -> std::size_t { return static_cast<const T*>(list)->size(); };
        // The index must be below the size. For a vector or array the result is the element's own
        // address, which lasts until the list moves its elements. For a set it is the key, whose
        // order or hash must not be changed through it.
        a.at = [](void* list, std::size_t index) -> void* {
            T& items = *static_cast<T*>(list);
            // The elements of std::vector<bool> are bits without an address, so a copy is
            // returned. Each thread has four slots used in turn: the fifth call reuses the first
            // (4 % 4 = 0). Writing to the copy doesn't change the list; `store` does that.
            if constexpr (std::is_same_v<T, std::vector<bool>>) {
                thread_local std::array<bool, 4> copies;
                thread_local std::size_t next = 0;
                bool& copy = copies[next++ % copies.size()];
                copy = items[index];
                return &copy;
            } else if constexpr (requires { items[index]; })
                return const_cast<std::remove_cv_t<Element>*>(&items[index]);
            else
                return const_cast<Element*>(&*std::next(items.begin(), std::ptrdiff_t(index)));
        };
        if constexpr (requires(T items, Element element) { items[0] = element; })
            a.store = [](void* list, std::size_t index, const void* element) {
                (*static_cast<T*>(list))[index] = *static_cast<const Element*>(element);
            };
        // Clearing an array puts default values in its elements: three ints become 0, 0, 0, and
        // the size stays 3.
        if constexpr (Traits::fixed)
            a.clear = [](void* list) { *static_cast<T*>(list) = T{}; };
        else {
            a.add = [](void* list, const void* element) {
                Traits::Add(*static_cast<T*>(list), *static_cast<const Element*>(element));
            };
            a.clear = [](void* list) { Traits::Clear(*static_cast<T*>(list)); };
            a.removeAt = [](void* list, std::size_t index) { Traits::RemoveAt(*static_cast<T*>(list), index); };
        }
        return a;
    }();
    return &access;
}

template <class T>
const MapAccess* MapAccessOf() {
    using Traits = MapTraits<T>;
    using Key = typename Traits::Key;
    // Keys and values travel as untyped pointers, so `key` must point at exactly a Key. `find`
    // gives null for a missing key, whereas `insert` adds it with a default value.
    static const MapAccess access{
        .key = &TypeOf<Key>,
        .value = &TypeOf<typename Traits::Mapped>,
        .size = [](const void* map) -> std::size_t { return Traits::Size(*static_cast<const T*>(map)); },
        .find = [](void* map, const void* key) -> void* {
            return Traits::Find(*static_cast<T*>(map), *static_cast<const Key*>(key));
        },
        .insert = [](void* map, const void* key) -> void* {
            return &Traits::Insert(*static_cast<T*>(map), *static_cast<const Key*>(key));
        },
        .remove = [](void* map,
                     const void* key) { Traits::Remove(*static_cast<T*>(map), *static_cast<const Key*>(key)); },
        .clear = [](void* map) { Traits::Clear(*static_cast<T*>(map)); },
        .walk =
            [](void* map, bool (*visit)(void*, const void*, void*), void* context) {
                Traits::Walk(*static_cast<T*>(map),
                             [&](const Key& key, auto& value) { return visit(context, &key, &value); });
            },
    };
    return &access;
}

template <class M, class Pair>
void AddPairField(Type& type, std::string_view name, M Pair::*member) {
    // A pointer to a data member is held as a byte offset, which the bit cast reads out: for
    // `second` of a std::pair<int, double> that is usually 8. `type` must already be at its final
    // address, because the field keeps it as owner.
    type.fields.push_back({.name = name,
                           .type = &TypeOf<std::remove_cv_t<M>>,
                           .owner = &type,
                           .offset = static_cast<std::uint32_t>(std::bit_cast<std::ptrdiff_t>(member))});
    type.fields.back().flags.writable = !std::is_const_v<M>;
}

// The type that a Ref or smart pointer points at.
template <class T>
TypeOfPart TargetTypeOf() {
    // sizeof fails for a class that is only declared, while void is let through, as PlainType has
    // a kind for it. The branch below keeps TypeOf from being used with an incomplete class.
    constexpr bool isComplete = std::is_void_v<T> || requires { sizeof(T); };
    static_assert(isComplete, "A described member points at a class that is only declared: include that class's header "
                              "in the source file with the REGISTER.");
    if constexpr (isComplete)
        return &TypeOf<T>;
    else
        return nullptr;
}

template <class T>
const Type& PlainType() {
    static const Type& type = []() -> const Type& { // never freed: needed until the very end
        if constexpr (std::is_void_v<T>) {
            Type none;
            none.kind = Kind::None;
            none.info = &typeid(void);
            return *new Type(std::move(none));
        } else {
            // The order of the tests matters: bool is also an integral type, and std::string would
            // also pass as a list, so both are caught earlier.
            Type t = LifeOf<T>();
            if constexpr (std::is_same_v<T, bool>)
                t.kind = Kind::Bool;
            else if constexpr (std::is_enum_v<T>) {
                t.kind = Kind::Enum;
                t.isSigned = std::is_signed_v<std::underlying_type_t<T>>;
                if constexpr (DescribedEnum<T>) t.enumerators = DescribeEnumerators(static_cast<T*>(nullptr));
            } else if constexpr (std::is_integral_v<T>) {
                t.kind = Kind::Integer;
                t.isSigned = std::is_signed_v<T>;
            } else if constexpr (std::is_floating_point_v<T>)
                t.kind = Kind::Float;
            else if constexpr (std::is_same_v<T, std::string>)
                t.kind = Kind::Text;
            else if constexpr (std::is_same_v<T, Value>)
                t.kind = Kind::Any;
            else if constexpr (IsRef<T>) {
                t.kind = Kind::Reference;
                // The null pointer is never read; it lets the compiler deduce U from Ref<U>.
                t.part = []<class U>(Ref<U>*) { return TargetTypeOf<U>(); }(static_cast<T*>(nullptr));
            } else if constexpr (IsShared<T> || IsWeak<T>) {
                t.kind = IsShared<T> ? Kind::Shared : Kind::Weak;
                t.part = TargetTypeOf<std::remove_cv_t<typename T::element_type>>();
            } else if constexpr (IsOptional<T>) {
                using Part = typename T::value_type;
                t.kind = Kind::Optional;
                t.part = &TypeOf<Part>;
                // An optional acts as a list of zero or one element: has_value() becomes a size of
                // 0 or 1. `at` ignores the index and needs a value to be there; `add` replaces a
                // present value instead of making a second.
                static const ListAccess access{
                    .element = &TypeOf<Part>,
                    .size = [](const void* at) -> std::size_t { return static_cast<const T*>(at)->has_value(); },
                    .at = [](void* at, std::size_t) -> void* { return &**static_cast<T*>(at); },
                    .store = [](void* at, std::size_t,
                                const void* value) { *static_cast<T*>(at) = *static_cast<const Part*>(value); },
                    .add = [](void* at, const void* value) { *static_cast<T*>(at) = *static_cast<const Part*>(value); },
                    .clear = [](void* at) { static_cast<T*>(at)->reset(); },
                    .removeAt = [](void* at, std::size_t) { static_cast<T*>(at)->reset(); },
                };
                t.list = &access;
            } else if constexpr (MapLike<T>) {
                t.kind = Kind::Map;
                t.map = MapAccessOf<T>();
            } else if constexpr (ListLike<T>) {
                t.kind = Kind::List;
                t.list = ListAccessOf<T>();
            } else if constexpr (requires { T::Access(); }) { // defined in Register.h
                t.kind = Kind::Callback;
                t.callback = T::Access();
            } else if constexpr (requires { T::EventAccessOf(); }) {
                t.kind = Kind::Event;
                t.event = T::EventAccessOf();
            }
            // Described enumerations are stored under their C++ name here, so Register needs no
            // more than a call of PlainType to make them known.
            if constexpr (DescribedEnum<T>)
                return AddType(std::move(t), RawName<T>(), nullptr);
            else {
                // Goes to the heap before the pair's fields are added, since each field records
                // this address as its owner.
                Type& stored = *new Type(std::move(t));
                if constexpr (IsPair<T>) {
                    stored.kind = Kind::Record;
                    AddPairField(stored, "first", &T::first);
                    AddPairField(stored, "second", &T::second);
                }
                return stored;
            }
        }
    }();
    return type;
}

// Spares including files the work of instantiating these. One source file must define them, so a
// line added here needs a matching definition there.
extern template const Type& PlainType<bool>();
extern template const Type& PlainType<int>();
extern template const Type& PlainType<unsigned>();
extern template const Type& PlainType<std::int64_t>();
extern template const Type& PlainType<std::uint64_t>();
extern template const Type& PlainType<float>();
extern template const Type& PlainType<double>();
extern template const Type& PlainType<std::string>();
extern template const Type& PlainType<Value>();

template <class T>
void Value::Hold(T&& value) {
    using U = std::decay_t<T>;
    // Each Ref is stored as a Ref<Object>, whatever its class, so readers have one type to look
    // for; ForEachLink relies on this.
    if constexpr (IsRef<U>) {
        ::new (Room(TypeOf<Ref<Object>>())) Ref<Object>(value.template As<Object>());
    } else if constexpr (std::is_same_v<U, const Type*>) {
        ::new (Room(TypeOf<const Type*>())) const Type*(value);
    } else if constexpr (std::is_pointer_v<U>) {
        static_assert(std::is_base_of_v<Object, std::remove_pointer_t<U>>, "A value holds no raw pointers.");
        ::new (Room(TypeOf<Ref<Object>>())) Ref<Object>(value);
    } else if constexpr (IsShared<U>) {
        using Part = std::remove_cv_t<typename U::element_type>;
        if (!value) return;
        const Type* part = &TypeOf<Part>();
        void* object = const_cast<Part*>(value.get());
        if constexpr (std::is_polymorphic_v<Part>) {
            // A std::shared_ptr<Shape> that holds a registered Circle is stored as a Circle:
            // dynamic_cast<void*> gives the start of the whole object, to fit the derived type. If
            // the real class isn't registered, the declared one stays.
            if (const Type* derived = Type::Find(typeid(*value)))
                part = derived, object = dynamic_cast<void*>(value.get());
        }
        ::new (Room(TypeOf<SharedObject>())) SharedObject{std::shared_ptr<void>(value, object), part};
    } else if constexpr (sizeof(U) <= sizeof inline_ && alignof(U) <= alignof(std::max_align_t) &&
                         std::is_move_constructible_v<U>) { // as Room decides
        const Type& held = TypeOf<U>();
        ::new (inline_) U(std::forward<T>(value));
        // Set after the constructor has run, so that if it throws, the value isn't marked as
        // holding a U.
        type = &held;
    } else
        ::new (Room(TypeOf<U>())) U(std::forward<T>(value));
}

template <class T>
T Value::As() const {
    if (const T* same = Get<T>()) return *same;
    if constexpr (std::is_same_v<T, Value>)
        return *this;
    else {
        // `converted` is a local of this call, so its content can be moved out. The cast relies on
        // To giving a value that holds a T.
        Value converted = To(TypeOf<T>());
        return std::move(*static_cast<T*>(converted.Address()));
    }
}
} // namespace Engine
