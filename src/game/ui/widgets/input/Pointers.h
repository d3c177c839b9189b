#pragma once
#include "engine/ui/UiEvents.h"
#include <vector>

namespace Engine {
class ScrollView;
}

namespace Game {
using PointerPtr = std::shared_ptr<Engine::PointerData>;

// A press, from which a widget can read in every frame where its own finger is.
class HeldPointer {
  public:
    // Scripts also call handlers without a record; the first finger then stands in.
    void Press(const PointerPtr& data);

    void Release() { isHeld = false; }

    bool IsHeld() const { return isHeld; }

    // In pixels. Both stay readable in the release's handler.
    Engine::Vec2 Position() const;

    Engine::Vec2 WayFromPress() const { return Position() - pressPosition; }

  private:
    PointerPtr record;
    Engine::Vec2 pressPosition;
    bool isHeld = false;
};

// Hands a drag that a cell has received on to the lists around it, so that they still scroll. Call End when the cell is
// disabled, too: a hidden object gets no end of its drag.
class ScrollRelay {
  public:
    // Null entries are skipped.
    void Begin(std::initializer_list<Engine::Ref<Engine::ScrollView>> lists, const PointerPtr& data);
    void Drag(const PointerPtr& data) const;
    void End(const PointerPtr& data = {});

  private:
    std::vector<Engine::Ref<Engine::ScrollView>> dragged;
};
} // namespace Game
