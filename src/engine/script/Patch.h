#pragma once
#include "engine/io/Bytes.h"
#include "engine/script/Lua.h"

namespace Engine {
// A method that patches may fill. Its source file names it once, and its body asks here first:
//
//     static Engine::Replaceable fixFunction("Game.Utils.FixFunction");
//     bool Utils::FixFunction(int id) { return fixFunction.Call<bool>(id); } // false without a patch
class Replaceable {
  public:
    explicit Replaceable(std::string_view method);
    ~Replaceable();
    Replaceable(const Replaceable&) = delete;

    explicit operator bool() const { return static_cast<bool>(function); } // a patch for it is loaded

    template <class T = void, class... A>
    T Call(const A&... arguments) const {
        if (function) return function.Call<T>(arguments...);
        return T();
    }

  private:
    friend struct Patches;
    std::string method;
    LuaFunction function;
};

// A patch image is a 64-byte Ed25519 signature and the Lua text that it signs. The text returns its functions by the
// names of the methods: return {["Game.Utils.FixFunction"] = function(id) return id == 3 end}
struct Patches {
    static void SetKey(BytesView publicKey); // without it, no image is loaded
    // Told what happens, texts that patches print included. The engine's log unless set.
    static void SetSink(void (*sink)(std::string_view message));
    // Throws on a bad image, which then changes nothing. Where several fill one method, the last holds.
    static void Load(const std::string& module, BytesView image);
    static void Unload(const std::string& module); // everything loaded for it

  private:
    static void Apply();
};
} // namespace Engine
