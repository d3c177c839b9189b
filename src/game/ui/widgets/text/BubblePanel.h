#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"

namespace Engine {
class UiRect;
class UiText;
} // namespace Engine

namespace Game {
// Drives one speech bubble, which has three styles: "Style3" for a few words, "Style1" for a sentence, and "Style2",
// which shows a long text page by page.
class BubblePanel {
  public:
    explicit BubblePanel(const Engine::Ref<Engine::SceneObject>& bubble);

    void SetActive(bool bActive) const { root->SetActive(bActive); }

    // Shows a text in the style that fits its length, and returns that style's number.
    int UpdateShow(const std::string& value);
    // Turns to the next page of a long text. Returns true instead if nothing more is hidden.
    bool GotoNext();

    Engine::Ref<Engine::SceneObject> root;
    Engine::Ref<Engine::SceneObject> parent;

  private:
    Engine::Ref<Engine::UiRect> rectGrids; // what is scrolled
    Engine::Ref<Engine::UiText> txtValue;  // within it
    float height = 0;                      // of a page
    float initHeight = 0;                  // the anchored height of the first page
    Engine::Tween paging;
};
} // namespace Game
