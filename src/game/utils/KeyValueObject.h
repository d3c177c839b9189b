/*
 * Lets a scene object carry named records of numbers, texts and object references. Records are
 * held by shared pointer, so what `Get` returns is the stored record itself, and changes to it are
 * seen by its other holders.
 */
#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/scene/SceneObject.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
struct KeyValueParam {
    std::vector<float> f;
    std::vector<int> i;
    std::vector<std::string> s;
    std::vector<Engine::Ref<Engine::SceneObject>> o;

    DESCRIBE(KeyValueParam, (), f, i, s, o)
};

using StringParamDictionary = Engine::OrderedMap<std::string, std::shared_ptr<KeyValueParam>>;

// Named parameters that are authored with a scene object, mostly for scripts.
class KeyValueObject : public Engine::Component {
  public:
    StringParamDictionary dicParam;

    std::shared_ptr<KeyValueParam> Get(const std::string& key) const { return dicParam.Get(key); }

    bool IsContains(const std::string& key) const { return dicParam.contains(key); }

    // An existing record under the key is replaced; whoever still holds the old one keeps it
    // alive.
    void Set(const std::string& key, std::shared_ptr<KeyValueParam> param) { dicParam[key] = std::move(param); }

    void Remove(const std::string& key) { dicParam.erase(key); }

    DESCRIBE(KeyValueObject, (Engine::Component), dicParam, Get, IsContains, Set, Remove)
};
} // namespace Game
