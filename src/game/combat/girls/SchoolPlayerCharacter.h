#pragma once
#include "game/combat/units/SchoolCharacterBase.h"
#include <memory>

namespace Engine {
class AnimatorController;
struct AnimationClip;
} // namespace Engine

namespace Game {
class PlayerExpression;
struct AnimPath;
} // namespace Game

class SchoolPlayerController;
class SchoolWeaponBase;

// The body of a girl. It holds one model for each squad slot, put together from head, body, hair, cloak, pendant and
// weapons, and shows one of them. The model's head animator plays the body's states; hair and cloak follow it.
class SchoolPlayerCharacter : public SchoolCharacterBase {
  public:
    static constexpr int HideSelfWeightCG = 2; // the weight with which cut-scenes hide a girl

    using ClipPtr = std::shared_ptr<const Engine::AnimationClip>;

    struct ModelInfo {
        int girlId = 0;
        ObjectRef model;
        ObjectRef skeleton;                                  // the head's bones, which carry hair, cloak and weapons
        Engine::Ref<Engine::SkinnedMeshRenderer> faceRender; // head and body in one
        std::vector<Engine::Ref<Engine::SkinnedMeshRenderer>> renderers;
        Engine::Ref<Engine::Animator> headAnimator;
        Engine::Ref<Engine::Animator> hairAnimator;
        Engine::Ref<Engine::Animator> cloakAnimator;
        std::shared_ptr<Game::AnimPath> animPath; // the controllers of the weapon in hand
        Engine::OrderedMap<std::string, Engine::Ref<Engine::AnimatorController>> dirBodyAnims; // by path
        ClipPtr standClip; // her own, which stand in for the placeholders of other controllers
        ClipPtr runClip;
        Engine::Ref<SchoolWeaponBase> weaponBase;
        std::vector<ObjectRef> weaponGameObjects;

        Engine::Ref<Engine::AnimatorController> BodyController(const std::string& path);
    };

    std::vector<ModelInfo> modelInfos; // by squad slot
    int currModelIndex = 0;            // the squad slot that is shown
    bool isKeepHidenWeapon = false;
    bool evadeRestoreWeapon = true; // the weapons come back after an evade
    std::string animatorName;       // of the head animator's controller

    SchoolPlayerCharacter();

    void Created() override;
    void Enabled() override;
    void Frame() override;
    void Disabled() override;

    const Engine::Ref<SchoolPlayerController>& PlayerController() const;

    // Of the slot that is shown; null until its model is built.
    const ObjectRef& Model() const { return Shown().model; }

    const Engine::Ref<Engine::Animator>& animator() const { return Shown().headAnimator; }

    const Engine::Ref<Engine::Animator>& HairAnimator() const { return Shown().hairAnimator; }

    const Engine::Ref<Engine::Animator>& CloakAnimator() const { return Shown().cloakAnimator; }

    const Engine::Ref<SchoolWeaponBase>& CurrentWeapon() const { return Shown().weaponBase; }

    // ---- Models and equipment

    // Reads the asset paths of a slot's look.
    void InitModelPath(int dataIndex);
    // Builds the model of currModelIndex, or gives it its own look again.
    void ChangePlayer(bool resetWeapon);
    // Build hidden models: of slot 0, or of every member of the local squad.
    void InitMemberMesh();
    void InitPlayerMesh();
    // Shows the model of a slot. The caller hides the one shown before.
    void CallFirnd(int index);
    // Gives the model another look until the next ChangePlayer.
    void GirlTransformer(const std::string& face, const std::string& body, const std::string& hair);
    // An empty path means the girl's own hair or cloak.
    ObjectRef ChangeHair(const std::string& path = {});
    void ChangeCloak(const std::string& path = {});
    void ChangePendant();
    // Replaces the weapon component, the weapon models and the animators with those of the girl's weapon item.
    void ChangeWeapon();

    void HideModel(bool hide);
    // `isKeepHide` also hides the weapons of the next girl who is called in.
    void HidenWeapon(bool hide, bool isKeepHide = false);
    // Hides or shows the body with its effects and, with `influencesShadow`, its shadow. A request to show it is
    // refused if it weighs less than the one that hid it. `isAllRender` includes renderers that are not skinned.
    void HidenSelf(bool hide, bool influencesShadow = true, bool isAllRender = false, int weight = 0);

    // ---- Animators. An empty path means the controller of the weapon in hand.

    // With `runTime`, the run goes on from that normalised time.
    void ChangeHeadAnimatorController(const std::string& path = {}, std::optional<float> runTime = {});
    void ChangeHairAnimatorController(const std::string& path = {});
    void ChangeCloakAnimatorController(const std::string& path = {});
    // Changes all three; an empty record brings back those of the weapon.
    void ChangeAnimators(const Game::AnimPath& paths);
    // Returns true if `path` names another controller than the head animator has.
    bool CanChangeAnimator(const std::string& path = {}) const;

    // Returns false while a vehicle's or the evade's controller plays, which have no parameters for walking.
    bool HasLocomotion() const { return hasLocomotion; }

    void OnEvadeComChangeWeaponHandler();
    void PlayAnimation(const std::string& state, int layer = 0, float normalizedTime = 0) override;

    // ---- Colours and events

    void OnTakeDamage(const OnTakeDamageInfo& info) override;
    void BuildCharacterMaterials() override;
    void SetEmissiveColor() override;
    void ResetColor() override;
    // Lights body and weapons from a point, as a muzzle flash does.
    void SetMatFlashLightEnable(Engine::Vec3 position, Engine::Color color);
    void SetMatFlashLightDisable();
    void ChangePlayerExpression(int expressionType);

    // Casts a skill at the level of the tactical skill `parentSkillId`, or else at level 1.
    void NotifyPlayerAttackEnemyAtSkill(int skillId, int parentSkillId);
    // Removes the buffs whose ids are listed, separated by commas.
    void NotifyRemoveStateSkillEffect(const std::string& args);

    DESCRIBE_CLASS(SchoolPlayerCharacter, (SchoolCharacterBase));

  protected:
    Engine::Ref<Engine::Animator> FindAnimator() const override;

  private:
    struct LookPaths {
        std::string head;
        std::string body;
        std::string hair;
        std::string cloak;
        std::string pendant;
        std::array<std::string, 2> weapons; // right and left
    };

    const ModelInfo& Shown() const { return modelInfos.at(static_cast<std::size_t>(currModelIndex)); }

    ModelInfo& Shown() { return modelInfos.at(static_cast<std::size_t>(currModelIndex)); }

    void BuildModel(const ObjectRef& headPrefab, const ObjectRef& bodyPrefab);
    void CreateModel(const ObjectRef& head);
    void FinishModel();
    ObjectRef DeattachEquip(std::string_view socketName);
    void AttachWeaponModels();
    void ChooseWeaponAnimators();
    void SyncAnim(const Engine::Ref<Engine::Animator>& follower) const;
    void SetLayerToHighlight(const Arguments&);
    void SetLayerBack(const Arguments&);

    LookPaths look; // of the slot that InitModelPath read last
    mutable Engine::Ref<SchoolPlayerController> playerController;
    Engine::Ref<Game::PlayerExpression> playerExpression;
    std::vector<MatInfo> weaponMats;
    std::vector<MatInfo> withoutWeaponMats;
    int hideSelfWeight = 0;
    bool hasLocomotion = true;
};
