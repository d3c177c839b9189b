#pragma once
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include <array>

class SchoolAIController;
struct MonsterFieldGuideInfo;

namespace Engine {
class Image;
class UiRect;
class UiText;
} // namespace Engine

namespace Game {
// Introduces a monster or one of its skills: darkens the screen around it, then types out its name, its traits and how
// to fight it. It closes at a tap after that, or by itself.
class UI_MonsterDetailNew : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    // Shows a row of the field guide, around the first monster of the batch `MonsterTag`. `complete` is called when the
    // window closes; without such a row, that is in the next frame.
    void SetMsg(int MonsterId, const std::string& MonsterTag, float hightOffset, Engine::Vec2 planeOffset,
                Engine::Callback<void()> complete);

    // Starts the typing. The opening animation calls it at its end.
    void AnimationComplate();

    // Fits the darkening around the ring.
    void AnimationUpdate();

    // Does nothing until all texts are typed.
    void OnClickClose();

    void Created() override;
    void Frame() override;
    void Disabled() override;

    std::vector<ObjectPtr> objs; // whose tweens are the opening animation
    int SoundId = 10;            // of the typing

    DESCRIBE(UI_MonsterDetailNew, (Engine::Component), SetMsg, AnimationComplate, AnimationUpdate, OnClickClose, objs,
             SoundId)

  private:
    using RectPtr = Engine::Ref<Engine::UiRect>;

    struct Section {
        ObjectPtr title;
        ObjectPtr value;
        Engine::Ref<Engine::UiText> text;
        Engine::Ref<Engine::Image> line1; // from the ring to the text
        Engine::Ref<Engine::Image> line2; // along the text
        RectPtr frame;                    // at the end of the text
    };

    enum SectionIndex { Name, Character, Strategy, SectionCount };

    Section FindSection(const std::string& name) const;
    void Reset();
    void ShowTexts(const MonsterFieldGuideInfo& guide);
    void FollowMonster();
    Engine::Routine RevealSections();
    Engine::Routine Reveal(int index);
    void FitLine(int index);
    void OnTextAnimCompleted();
    Engine::Routine PlayTypingSound();
    void StopTypingSound();
    Engine::Routine CloseNextFrame();
    void Close();

    std::array<Section, SectionCount> sections;
    RectPtr rectNameFrame1;
    Engine::Ref<Engine::Image> skillIcon;
    RectPtr Panel;
    RectPtr RingImg;
    RectPtr RingImgMask;
    ObjectPtr PanelMask;
    RectPtr RectLeft;
    RectPtr RectRight;
    RectPtr RectBottom;
    RectPtr RectTop;
    Engine::Vec2 screenSize; // in canvas units

    Engine::Ref<SchoolAIController> monsterGB;
    Engine::Vec3 offset; // from the middle of the monster
    Engine::Callback<void()> OnComplete;
    int textAnimCount = 0;
    std::uint64_t audioId = 0;
};
} // namespace Game
