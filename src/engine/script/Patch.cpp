#include "engine/script/Patch.h"
#include "engine/io/Signature.h"
#include "engine/reflect/Register.h"
#include <algorithm>
#include <map>

namespace Engine {
namespace {
struct Image {
    std::string module;
    std::unique_ptr<Lua> lua;
    std::map<std::string, LuaFunction> functions;
};

struct Loaded {
    std::map<std::string, Replaceable*> methods;
    std::vector<Image> images;
    Bytes key;
    void (*sink)(std::string_view) = &Log::Info;
};

Loaded& All() {
    static Loaded& all = *new Loaded; // methods name themselves before the program starts
    return all;
}

constexpr std::size_t signatureSize = 64;
} // namespace

Replaceable::Replaceable(std::string_view name) : method(name) {
    if (!All().methods.emplace(method, this).second) throw Error(method + " is replaceable already.");
}

Replaceable::~Replaceable() { All().methods.erase(method); }

void Patches::SetKey(BytesView publicKey) { All().key.assign(publicKey.begin(), publicKey.end()); }

void Patches::SetSink(void (*sink)(std::string_view)) { All().sink = sink ? sink : &Log::Info; }

void Patches::Load(const std::string& module, BytesView image) {
    Loaded& all = All();
    if (image.size() < signatureSize || !IsSigned(image.subspan(signatureSize), image.first(signatureSize), all.key))
        throw Error("The patch of " + module + " isn't signed with the expected key.");
    BytesView code = image.subspan(signatureSize);

    Image loaded{module, std::make_unique<Lua>(), {}};
    loaded.lua->SetGlobal("print",
                          Callback<void(const std::string&)>([](const std::string& text) { All().sink(text); }));
    loaded.functions = loaded.lua->RunFor<std::map<std::string, LuaFunction>>(
        {reinterpret_cast<const char*>(code.data()), code.size()}, module);
    for (const auto& [name, function] : loaded.functions)
        if (!all.methods.contains(name))
            throw Error("The patch of " + module + " fills " + name + ", which isn't replaceable.");
    all.sink("The patch of " + module + " fills " + std::to_string(loaded.functions.size()) + " methods.");
    all.images.push_back(std::move(loaded));
    Apply();
}

void Patches::Unload(const std::string& module) {
    if (std::erase_if(All().images, [&](const Image& image) { return image.module == module; })) Apply();
}

void Patches::Apply() {
    for (auto& [name, method] : All().methods) {
        method->function = {};
        for (const Image& image : All().images)
            if (auto found = image.functions.find(name); found != image.functions.end())
                method->function = found->second;
    }
}
} // namespace Engine
