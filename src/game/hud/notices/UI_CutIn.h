#pragma once
#include "engine/scene/SceneObject.h"
#include "game/effects/OwnedMaterial.h"

namespace Engine {
class Animator;
class RawImage;
class UiRect;
} // namespace Engine

namespace Game {
class CharacterCard;
struct GirlSkillExpression;

// The pictures that sweep across the screen when a girl casts a great skill, or makes way for another. Scripts open
// and close it by the name "UI_CutIn".
class UI_CutIn : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static inline Engine::Ref<UI_CutIn> ins;

    // These open the screen and fill it.
    static void InitCutIn(const GirlSkillExpression* skillExp);
    static void InitCutIn(const CharacterCard* from, const CharacterCard* to);

    void Init(const GirlSkillExpression& skillExp);
    void InitSwitchGirl(const CharacterCard* from, const CharacterCard* to);

    void Created() override;
    void Frame() override;
    void LateFrame() override;

    // The skill's cut-in, set on the prefab.
    Engine::Ref<Engine::UiRect> imgRectTrans;
    Engine::Ref<Engine::UiRect> frameRectTrans;
    Engine::Ref<Engine::Animator> animator;
    ObjectPtr imgParent; // a point of the animated frame
    ObjectPtr imgMove;   // rides on it

    DESCRIBE_CLASS(UI_CutIn, (Engine::Component)) {
        using Engine::Overload;
        MEMBERS(UI_CutIn, ins, Init, InitSwitchGirl, imgRectTrans, frameRectTrans, animator, imgParent, imgMove)
        d.Member("InitCutIn", Overload<void(const GirlSkillExpression*)>(&UI_CutIn::InitCutIn));
        d.Member("InitCutIn", Overload<void(const CharacterCard*, const CharacterCard*)>(&UI_CutIn::InitCutIn));
    }

  private:
    // The picture of one of the two girls of a switch, which a point of the animated mesh carries.
    struct SwitchPicture {
        void Bind(const ObjectPtr& pictureHolder, const ObjectPtr& meshPoint);

        // Returns the animation for this card, or an empty string if it has no cut-in.
        std::string Show(const CharacterCard* card) const;

        ObjectPtr holder;
        ObjectPtr point;
        Engine::Ref<Engine::RawImage> image;
        OwnedMaterial material;
    };

    void CopyMaterials();

    ObjectPtr cutInSkill;
    Engine::Ref<Engine::RawImage> img;
    OwnedMaterial skillMaterial;

    ObjectPtr cutInSwitchGirl;
    SwitchPicture leaving;
    SwitchPicture arriving;
    Engine::Ref<Engine::Animator> animatorSwitchGirl;
    ObjectPtr transAlpha; // its animated x is the pictures' alpha
};
} // namespace Game
