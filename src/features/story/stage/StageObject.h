#pragma once
#include "engine/ui/Graphic.h"
#include "features/story/script/Command.h"

namespace Game {
class Live2DInterface;
}

namespace Game::Cartoon {
// An object of a comic as its commands see it: a girl, or a UI element. The setters of what it lacks do nothing.
struct StageObject {
    explicit StageObject(const ObjectPtr& target);

    ObjectPtr object;
    std::shared_ptr<Live2DInterface> girl; // null for a UI element
    Engine::Ref<Engine::UiRect> rect;      // … and null for a girl
    Engine::Ref<Engine::Graphic> graphic;

    bool HasPlace() const { return girl || rect; }

    // A girl's place is an offset in rates, an element's is in canvas units.
    Engine::Vec3 Place() const;
    void SetPlace(Engine::Vec3 place) const;
    Engine::Vec3 Way(float x, float y) const; // of a rate

    // Returns the rate that `y` stands for: 0 is a girl's own height on a screen, from the table of places.
    float Height(float y, const std::string& screen) const;

    float Scale() const;
    void SetScale(float scale) const;
    Engine::Color Color() const;
    void SetColor(Engine::Color color) const;
    float Alpha() const;
    void SetAlpha(float alpha) const; // a girl disappears at 0, and comes back above it
};

inline constexpr char ComicScreen[] = "UI_Cartoon";
inline constexpr char MainScreen[] = "ui_main";
} // namespace Game::Cartoon
