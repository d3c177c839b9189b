// Precompiled for the sources of the game: the headers that nearly all of them include, and that seldom change.
#include "std.h"

#include "core/Logger.h"
#include "core/SimpleDictionary.h"
#include "engine/reflect/Register.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/Lua.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"

// Never called. What it instantiates, nearly every registered class needs, and finds compiled already.
namespace Precompiled {
template <class... T>
struct Members {
    static void Use() {
        (Engine::TypeOf<T>(), ...);
        (Engine::TypeOf<std::vector<T>>(), ...);
        (Engine::Value(T()), ...);
        ((void)&Engine::Passing<T>::Take, ...);
        ((void)&Engine::Passing<const T&>::Take, ...);
        (std::vector<T>(1).push_back(T()), ...);
    }
};

template <class... S>
struct Signatures {
    static void Use() {
        (Engine::TypeOf<Engine::Callback<S>>(), ...);
        (Engine::TypeOf<Engine::Event<S>>(), ...);
    }
};

inline void Instantiate(Engine::Type& type) {
    Members<int, float, std::int64_t, std::uint8_t, std::string, Engine::Vec2, Engine::Vec3,
            Engine::Ref<Engine::SceneObject>>::Use();
    Engine::TypeOf<bool>();
    Engine::TypeOf<void>();
    Signatures<void(), void(int), void(bool), void(float)>::Use();

    Engine::Type other;
    other = std::move(type);
    Engine::Type moved(std::move(other));
    moved.bases.push_back({});
}
} // namespace Precompiled
