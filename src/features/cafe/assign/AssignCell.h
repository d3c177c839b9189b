#pragma once
#include "engine/scene/SceneObject.h"
#include <string>

namespace Engine {
class Sprite;
}

// A cell of the assignment screen, with the children that the screen's prefab has. In the rooms "caferoom", "rest" and
// "dorm" it is a place for a girl, in the list "girl" a girl with a badge that tells where she works. Missing children
// are skipped.
class AssignCell {
  public:
    using Node = Engine::Ref<Engine::SceneObject>;

    explicit AssignCell(Node object) : cell(std::move(object)) {}

    static AssignCell Selected(); // the place that the next tapped girl gets; empty for none
    static void ForgetSelected();

    static void ForEach(const Node& grid, auto&& function) {
        if (!grid) return;
        for (const Node& child : grid->Children()) function(AssignCell(child));
    }

    explicit operator bool() const { return static_cast<bool>(cell); }

    bool operator==(const AssignCell&) const = default;

    const Node& Object() const { return cell; }

    std::string Area() const; // the name of the room, or "girl"
    std::string Girl() const; // her nickname; empty for none
    bool IsLocked() const;
    bool IsLastOfCafe() const; // the only girl's place in the cafe, which must not lose her

    void PutGirl(const std::string& name, const Engine::Ref<Engine::Sprite>& icon) const;
    void Select() const; // also remembers it
    void ShowSelection(bool isSelected) const;
    std::string Empty() const; // returns who was there

    // Of a girl of the list.
    std::string Badge() const;
    void SetBadge(const std::string& text, const Engine::Ref<Engine::Sprite>& sprite) const; // no text hides it

    Engine::Ref<Engine::Sprite> Icon() const;

  private:
    std::string TextAt(const char* path) const;
    void SetTextAt(const char* path, const std::string& text) const;
    void ShowAt(const char* path, bool isShown) const;

    Node cell;
};
