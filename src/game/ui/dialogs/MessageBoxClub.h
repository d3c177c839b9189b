#pragma once
#include "engine/scene/SceneObject.h"
#include "game/ui/dialogs/MessageBox.h"

namespace Game {
// The three small dialogs of the club. They have an object of their own, made from "UI/UI_ClubBox.prefab" and drawn
// just below the message box, through which others reach them.
class MessageBoxClub : public Engine::Component {
  public:
    using Action = MessageBox::Action;
    using Text = MessageBox::Text;

    static void Initialize();

    // The options keep the ticks of the last choice.
    static void ClubChange(Text TglLabel1, Text TglLabel2, Text option1, const Action& onClick1, Text option2,
                           const Engine::Callback<void(int)>& onClick2);
    // Option 1 is ticked when `InitTgleIndex` is 1, else option 2.
    static void ClubPosChange(int InitTgleIndex, Text TglLabel1, Text TglLabel2, Text option1, const Action& onClick1,
                              Text option2, const Engine::Callback<void(int)>& onClick2);
    static void ClubJoin(Text inputStr1, Text inputStr2, Text option1, const Action& onClick1, Text option2,
                         const Engine::Callback<void(std::string)>& onClick2);

    // Without a box these do nothing.
    static void ChangeCamera(const Engine::Ref<Engine::Camera>& camera, int layer);
    static void ResetCamera();
    static void SetIsOverlay(bool value);

    void Created() override;

  private:
    // Returns one of the three dialogs, or null where there is no box.
    static Engine::Ref<Engine::SceneObject> Panel(std::string_view name);

    static inline Engine::Ref<MessageBoxClub> ins;

    DESCRIBE(MessageBoxClub, (Engine::Component), Initialize, ClubChange, ClubPosChange, ClubJoin, ChangeCamera,
             ResetCamera, SetIsOverlay)
};
} // namespace Game
