#pragma once
#include "engine/scene/SceneObject.h"
#include "game/ui/dialogs/MessageBox.h"

namespace Engine {
class Image;
class Sprite;
} // namespace Engine

namespace Game {
// The modal dialog of the message layer. Open shows it bare, with nothing left of the dialog before; the other methods
// then add the blocks that a form needs. A block whose text is empty stays hidden.
class MessageBoxPanelBox : public Engine::Component {
  public:
    using Action = MessageBox::Action;
    using Text = MessageBox::Text;

    // A button. Without an action it is hidden.
    struct Option {
        std::string caption;
        Action onClick;
    };

    static inline Engine::Ref<MessageBoxPanelBox> ins;

    // Returns the panel, or null where there is no message layer.
    static Engine::Ref<MessageBoxPanelBox> Open(Text title, const Option& first, const Option& second);
    static void ClearDialog();
    // Turns the emoji tokens "[:mtype01]" to "[:mtype20]" into inline images, and colours the text if a colour is
    // given.
    static std::string FilterText(std::string text, std::string_view color);

    void ShowContent(Text content, Text content2);
    void ShowTip(Text tip);
    // The row is shown if there is an action.
    void ShowToggle(Text label, const Engine::Callback<void(bool)>& onClickToggle);
    void ShowItem(Text text, Text icon, Text frame, Text count);
    void ShowCash(Text amount);
    // Shows the third button, and lets a tap on the backdrop close the dialog.
    void ShowPriceButton(const Option& option, Text icon, Text price);
    void ShowFreeDiamond(int needFreeDiamond);
    void ShowTwoCosts(int cost1, int cost2, Text icon1, Text icon2, Text description);
    void ShowPayDiamond();
    void ShowGacha(Text notice);

    void Created() override;

  private:
    // An image of the cost block, with the sprite that the panel file gave it.
    struct CostIcon {
        Engine::Ref<Engine::Image> image;
        Engine::Ref<Engine::Sprite> authored;
    };

    void Reset();
    void Wire(std::string_view buttonPath, const Option& option);
    void ShowCosts(Text first, Text second);
    // Paths begin at the box's background. Setting a text leaves its object as it is.
    Engine::Ref<Engine::SceneObject> Block(std::string_view path) const;
    void SetText(std::string_view path, Text text) const;

    std::vector<CostIcon> costIcons; // first and second currency in turn
    std::string authoredCostDescription;
    std::string authoredCheckLabel;

    DESCRIBE(MessageBoxPanelBox, (Engine::Component), FilterText)
};
} // namespace Game
