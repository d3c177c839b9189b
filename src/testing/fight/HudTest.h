#pragma once
#include "testing/fight/BattleTest.h"

namespace Testing {
// A battle with the sample's fight screens on 1280 by 720 pixels, and a finger. Paths start at a window, as in
// "UI_Fight/Top/Time"; scripts have `find(path, type)`.
class HudTest : public BattleTest {
  protected:
    void StartFight(Options options);

    void StartFight() { StartFight(Options()); }

    // Opens a further window, and runs a frame.
    void Open(const std::string& window);

    template <class T>
    static Engine::Ref<T> Part(std::string_view path) {
        return Window(path)->Get<T>();
    }

    // Returns the object at a path, active or not. Throws if there is none.
    static ObjectRef Window(std::string_view path);

    static bool IsShown(std::string_view path) { return Window(path)->IsActive(); }

    static std::string TextOf(std::string_view path);
    static std::string PictureOf(std::string_view path); // the name of its sprite
    static float FillOf(std::string_view path);

    // Each step takes a frame. Ways are in pixels, which are canvas units here.
    void Press(std::string_view path);
    void Drag(Engine::Vec2 way);
    void DragTo(std::string_view path);
    void Lift();
    void Tap(std::string_view path);

  private:
    Engine::Vec2 finger;
};
} // namespace Testing
