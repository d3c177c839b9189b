#pragma once
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
class Button;
class Image;
class UiText;
} // namespace Engine

namespace Game {
// Lets the player choose between the options of a level's script, and closes after the choice.
class UI_FightChoices : public Engine::Component {
  public:
    static inline Engine::Ref<UI_FightChoices> ins;

    // `texts` and `title` are localisation keys; `pCalls` holds a callback for each text. The screen must be open.
    static void ShowChoices(const std::vector<std::string>& texts, const std::vector<Engine::Callback<void()>>& pCalls,
                            const std::string& title, const std::string& iconPath);

    // Hides the title and all options.
    void OnReset();

    void Created() override;

    DESCRIBE(UI_FightChoices, (Engine::Component), ins, ShowChoices, OnReset)

  private:
    void ShowTitle(const std::string& title, const std::string& iconPath);
    void ShowOption(std::size_t index, const std::string& text, const Engine::Callback<void()>& call);

    Engine::Ref<Engine::SceneObject> pnlTitle;
    Engine::Ref<Engine::UiText> txtTitle;
    Engine::Ref<Engine::SceneObject> iconObj;
    Engine::Ref<Engine::Image> icon;
    std::vector<Engine::Ref<Engine::Button>> btnChoice;
};
} // namespace Game
