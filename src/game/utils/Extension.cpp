/*
 * Searches by recursion, finishing one child's whole branch before trying the next; `node` must
 * not be null.
 */
#include "game/utils/Extension.h"

namespace Game {
Engine::Ref<Engine::SceneObject> FindBone(const Engine::Ref<Engine::SceneObject>& node, std::string_view name) {
    if (node->Name() == name) return node;
    for (int i = 0; i < node->ChildCount(); ++i)
        if (auto found = FindBone(node->Child(i), name)) return found;
    return {};
}
} // namespace Game
