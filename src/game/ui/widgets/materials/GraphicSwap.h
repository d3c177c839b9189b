#pragma once
#include "engine/ui/Graphic.h"

namespace Game {
// The graphics of the given classes on an object, or with `includeChildren` also all below it, inactive ones too.
template <class... Kinds>
std::vector<Engine::Ref<Engine::Graphic>> GraphicsOf(const Engine::SceneObject& root, bool includeChildren) {
    auto graphics =
        includeChildren ? root.AllBelow<Engine::Graphic>(Engine::Include::Inactive) : root.All<Engine::Graphic>();
    std::erase_if(graphics, [](const auto& graphic) { return !(graphic.template As<Kinds>() || ...); });
    return graphics;
}

// Changes a setting of graphics, and remembers what each had before.
template <class Value, auto read, auto write>
class GraphicSwap {
  public:
    void Set(const Engine::Ref<Engine::Graphic>& graphic, const Value& value) {
        before.emplace_back(graphic, std::invoke(read, *graphic));
        std::invoke(write, *graphic, value);
    }

    void Restore() {
        for (const auto& [graphic, value] : std::exchange(before, {}))
            if (graphic) std::invoke(write, *graphic, value);
    }

  private:
    std::vector<std::pair<Engine::Ref<Engine::Graphic>, Value>> before;
};

using MaterialSwap =
    GraphicSwap<Engine::Ref<Engine::Material>, &Engine::Graphic::Material, &Engine::Graphic::SetMaterial>;
using ColorSwap = GraphicSwap<Engine::Color, &Engine::Graphic::Color, &Engine::Graphic::SetColor>;
} // namespace Game
