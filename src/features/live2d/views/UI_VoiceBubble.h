#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/scene/Component.h"
#include "game/ui/widgets/text/BubblePanel.h"
#include <memory>
#include <optional>

namespace Engine {
class Canvas;
}

namespace Game {
class Live2DModel;

// The words of the voice that a girl speaks, in a bubble that follows her. There is one for the whole game, on the
// script screen "UI_VoiceBubble".
class UI_VoiceBubble : public Engine::Component {
  public:
    using ModelPtr = Engine::Ref<Live2DModel>;

    // Where the bubble stands for one girl and suit.
    struct VoiceBuddleOffSet {
        float OffsetX = 0;
        float OffsetY = 0;
        std::vector<int> MapId; // empty for all maps
        DESCRIBE(VoiceBuddleOffSet, (), OffsetX, OffsetY, MapId)
    };

    static inline Engine::Ref<UI_VoiceBubble> Ins;

    // Shows the words of a voice for as long as it plays. `key` is the name of its sound event.
    static void Show(std::string key, const ModelPtr& model, std::uint64_t audioId, bool bRight);
    // Shows a text of the language table without a voice.
    static void ShowMsg(const std::string& key, const ModelPtr& model, bool bRight);
    static void Hide(const ModelPtr& model); // if it is hers
    static void ForceHide();

    float OffsetX = 0; // from the girl, in canvas units
    float OffsetY = 0;

    void Created() override;
    void Frame() override;
    void Destroyed() override;

  private:
    static bool Open();
    static Engine::Vec2 OffsetFor(const Live2DModel& model, const std::string& key);
    void UpdateShow(const std::string& text, const std::string& key, const ModelPtr& model, std::uint64_t voice,
                    bool bRight);
    void UpdatePosition();

    BubblePanel& Panel() const { return isRight ? *right : *left; }

    static inline Engine::OrderedMap<int, VoiceBuddleOffSet> VoiceBuddleOffSetTb; // by girl × 10000 + suit

    std::unique_ptr<BubblePanel> right, left;
    Engine::Ref<Engine::Canvas> canvas;
    ModelPtr target;
    std::uint64_t audioId = 0;
    float showTime = 0; // seconds of the present page
    bool isRight = true;
    bool hasPages = false;
    bool isEnd = false; // a short text has been shown long enough
    std::optional<Engine::Vec3> lastTargetPosition;

    DESCRIBE(UI_VoiceBubble, (Engine::Component), Ins, Show, ShowMsg, Hide, ForceHide, OffsetX, OffsetY)
};
} // namespace Game
