#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/scene/SceneObject.h"
#include <string>

namespace Game {
// What hangs on a character's bones, by the names of NCafe/NCafeRes.txt. A text of several parts has commas between
// them.
class NCafeAttachments {
  public:
    using Node = Engine::Ref<Engine::SceneObject>;

    // Returns false if it hangs there already, or if there is no such thing or bone.
    bool Attach(const Node& character, const std::string& socket, const std::string& name);
    bool AttachAll(const Node& character, const std::string& data); // a bone, then names
    // Moves a thing, with its size, to another bone.
    void Move(const Node& character, const std::string& socket, const std::string& name) const;

    Node Find(const std::string& name) const { return objects.Get(name); }

    Node Release(const std::string& name); // it stays where it is, but no longer belongs to the character
    void Adopt(const std::string& name, const Node& object);

    void Hide(const std::string& name) const;
    void HideAll(const std::string& data) const;
    void Remove(const std::string& name);
    void RemoveAll(const std::string& data);
    void Clear();

  private:
    Engine::OrderedMap<std::string, Node> objects;
};
} // namespace Game
