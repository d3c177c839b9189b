#pragma once
#include "engine/scene/SceneObject.h"
#include <vector>

namespace Engine {
class Image;
class UiRect;
} // namespace Engine

namespace Game {
// Bubbles with the emotions that players send each other in online fights.
class UI_FightEmotion : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static inline Engine::Ref<UI_FightEmotion> Ins;

    // Opens the screen and asks its script to show an emotion, which picks the picture and calls Set.
    static void Show(const ObjectPtr& trans, int emotionIdx);

    // Shows a picture over a unit for some seconds, in place of the one that it has.
    void Set(const ObjectPtr& trans, const std::string& path);

    // Sends the local player's emotion to the room.
    void SendToServer(int index);

    void Created() override;
    void LateFrame() override;

    ObjectPtr bubbleTemplate; // has an image "Emoji"

    DESCRIBE_CLASS(UI_FightEmotion, (Engine::Component)) {
        MEMBERS(UI_FightEmotion, Ins, Show, Set, SendToServer)
        d.Member("template", &UI_FightEmotion::bubbleTemplate);
    }

  private:
    struct UINpcData {
        void Update() const;

        ObjectPtr owner;
        Engine::Ref<Engine::UiRect> rect;
        Engine::Ref<Engine::Image> icon;
        float showTime = 0; // game time
    };

    UINpcData& BubbleOf(const ObjectPtr& unit);

    std::vector<UINpcData> allNpcs;
};
} // namespace Game
