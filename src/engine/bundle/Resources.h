#pragma once
#include "engine/bundle/Bundle.h"

// Assets that are built into the app, by their path below its resources folder, without ending: "UI/Logo". And how
// single assets end, wherever they were loaded.
namespace Engine::Resources {
Ref<Object> Load(std::string_view path, const Type& wanted);
std::vector<Ref<Object>> LoadAll(std::string_view path, const Type& wanted);

template <class T>
Ref<T> Load(std::string_view path) {
    return Load(path, TypeOf<T>()).template As<T>();
}

template <class T>
std::vector<Ref<T>> LoadAll(std::string_view path) {
    return AllAs<T>(LoadAll(path, TypeOf<T>()));
}

template <class T>
auto LoadLater(std::string_view path) {
    return Background::Load([path = std::string(path)] { return Load<T>(path); });
}

void Unload(const Ref<Object>& asset); // null at once, though still referenced; a later load reads it again
// Lets UnloadUnused destroy an asset that was made at run time, once nothing holds it.
void Adopt(const Ref<Object>& asset);

std::shared_ptr<Request<int>> UnloadUnused(); // destroys every asset that nothing holds, and returns how many
} // namespace Engine::Resources
