#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/math/Vec.h"
#include "engine/reflect/Value.h"
#include "engine/scene/Component.h"
#include "game/config/records/Types.h"
#include "game/fight/monsters/AIData.h"
#include <array>
#include <optional>
#include <string>
#include <vector>

namespace Engine {
class Animator;
class SkinnedMeshRenderer;
} // namespace Engine

namespace Game {
class SchoolLightning;
}

class SchoolBaseController;
struct OnTakeDamageInfo;
enum class emAtcResult : int;

// The names are those of the shader's colours.
DEFINE_ENUM(EShaderColorType, int, _Amient, _Emissive)

// The visible half of every battle unit: its animator, the colours of its materials, its lightning beams and its
// hit-point bar. The logic half is the SchoolBaseController on the same object.
class SchoolCharacterBase : public Engine::Component {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;
    using Arguments = std::vector<Engine::Value>;

    // ---- Life and death

    float delayDestroy = 3; // seconds between death and removal
    bool isOnConveyor = false;
    bool bDisableAllCollision = false;

    void Created() override;
    void Started() override;
    void Frame() override;
    void PhysicsStep() override;
    void Destroyed() override;

    const Engine::Ref<SchoolBaseController>& Controller() const;
    // Gives a spawned monster its hit-point bar and its shadow.
    virtual void Init();

    virtual void Clear() { bDisableAllCollision = false; }

    virtual void PrepareDied(emAtcResult result, emAttributeType type, const OnTakeDamageInfo& info,
                             bool isDestroyImmediately);

    virtual void Died(bool isDestroyImmediately) {}

    // Clears body and controller, and returns the object to its pool.
    virtual void DestroySelf();

    virtual void DisableCollision(bool disable) {}

    // The controller reports hits and control states.
    virtual void OnTakeDamage(const OnTakeDamageInfo& info);

    virtual void OnHit(const OnTakeDamageInfo& info) {}

    virtual void OnSkillHit(const OnTakeDamageInfo& info) {}

    virtual void OnCrit(const OnTakeDamageInfo& info) {}

    virtual void OnDeath(const OnTakeDamageInfo& info) {}

    virtual void Frozen() { SetMatFreezingOn(); }

    virtual void RemoveFrozen() { SetMatFreezingOff(); }

    virtual void Paralysis() {}

    virtual void RemoveParalysis() {}

    virtual void Stun() {}

    virtual void RemoveStun() {}

    virtual void Chaos() {}

    virtual void RemoveChaos() {}

    virtual void Stiff() {}

    virtual void RemoveStiff() {}

    void EnableShadowSimple(bool isEnable);
    // Puts the body below a gear that carries it; null puts it back.
    void SwitchParent(const ObjectRef& parent);
    // Returns true if the body stands in the area of flying monsters.
    bool IsFlyArea() const;
    bool IsBoss() const;

    // ---- Animation. The room server records a monster's calls, and its clients replay those instead of their own.

    const Engine::Ref<Engine::Animator>& animator() const;
    virtual void PlayAnimation(const std::string& state, int layer = 0, float normalizedTime = 0);
    void SetBool(std::string_view name, bool value);
    void SetInteger(std::string_view name, int value);
    void SetFloat(std::string_view name, float value);
    void SetTrigger(std::string_view name);
    void SetAnimtorSpeed(float speed);
    void DisableAnimatorEffects(bool disable);

    // ---- Colours. They override single material slots; only the rim light's keyword changes shared materials.

    // One material slot of one renderer.
    struct MatInfo {
        Engine::Ref<Engine::Renderer> render;
        Engine::Ref<Engine::Material> sharedMat;
        int matId = 0;

        // Appends every slot of the renderer to the list.
        static void AppendSlots(const Engine::Ref<Engine::Renderer>& render, std::vector<MatInfo>& slots);
    };

    // A buff's fade of one colour of the body.
    class MatColorChange {
      public:
        Engine::OrderedMap<Engine::Ref<Engine::Material>, std::array<Engine::Color, 2>> mc; // start and target
        EShaderColorType Type = EShaderColorType::_Amient;
        int skillid = 0;
        int count = 0;        // applications of the skill
        bool Restore = false; // fades from the target back to the start

        // Starts the fade anew.
        void SetDuration(float seconds);

        float Duration() const { return duration; }

        float OverTime() const { return overTime; }

        // Returns the name of the shader's colour.
        std::string_view sType() const;
        // Writes the colour of this moment. After the fade it writes the end colour once.
        void Excute(const std::vector<MatInfo>& mats);

      private:
        float duration = 0;
        float overTime = 0;
        std::optional<bool> settledRestore; // Restore as it was when the end colour was written
    };

    AIData::FEmissiveData EmissiveParam;
    std::vector<MatInfo> matInfos;
    std::vector<MatColorChange> mcc;
    std::vector<Engine::Ref<Engine::SkinnedMeshRenderer>> renderers;

    // Subclasses fill matInfos first; this notes the colours that a flash returns to.
    virtual void BuildCharacterMaterials();
    // Flashes in the colour of the unit's health band, unless a flash is running.
    virtual void SetEmissiveColor();
    // Returns the band of EmissiveParam that the unit's health lies in, or -1.
    virtual int GetEmissiveIndex() const;
    // Ends the flash.
    virtual void ResetColor();

    virtual void SetMatDissloveOn() {}

    virtual void SetMatDissloveOff() {}

    virtual void SetMatFreezingOn();
    virtual void SetMatFreezingOff();
    virtual void SetMatRimEnhanceOn();
    virtual void SetMatRimEnhanceOff();
    virtual void SetMatRimEnhanceScale(float scale);

    // ---- Lightning beams, one for each skill

    // Shows the skill's beam, which reaches its end in `flyTime` seconds; -1 is at once.
    void ShowLighting(int skillId, float flyTime);
    // Binds the beams below the body to their own skills, and a spare one to `skillId`; -1 starts over.
    void RefreshLightingDic(int skillId);

    void ClearLighting() { RefreshLightingDic(-1); }

    void DieHideLight();
    bool bShowLighting() const;
    // Ties the end of a beam that seeks the nearest unit to the one that was hit.
    void TryBindLightningEnd(int skillId, const Engine::Ref<SchoolBaseController>& lastHit);
    // Returns where the beam ends now. A bound beam turns the unit towards its target.
    std::optional<Engine::Vec3> GetLightningEnd(int skillId);

    // Animation events. The text is "skill" or "skill,flyTime".
    void NotifyShowLighting(const std::string& text);
    void NotifyHideLighting();
    void NotifyHideLightingBySkillID(int skillId, bool force);
    // Narrows the beam to `last` over `rate` times the length of the playing state.
    void NotifyChangeLightingWidthBySkillID(int skillId, float rate, float last);

    // ---- The hit-point bar of a monster

    bool isInfiniteHpLayer = false; // the bar refills without end
    int infiniteHpStrengthId = -1;

    void CreateHeadIcon();
    void SetBloodLayer(int layerCount, int startLayer, int currentLayer);
    // Updates the bar, or removes it. `damage` drains an endless bar.
    void RegisterBloodIcon(bool bRegister, int damage = 0);
    void InitInfiniteHpInfo(int level);
    virtual void UpdateHPShow();

    DESCRIBE_CLASS(SchoolCharacterBase, (Engine::Component));

  protected:
    // Flashes these slots, and has ResetColor called after the flash time.
    void Flash(const std::vector<MatInfo>& slots);
    // Searches the body for its animator.
    virtual Engine::Ref<Engine::Animator> FindAnimator() const;

    mutable Engine::Ref<SchoolBaseController> _controller;
    mutable Engine::Ref<Engine::Animator> _animator;

  private:
    struct BloodBar {
        int layerCount = 0;
        int startLayer = 0;
        int layerShare = 0; // ten-thousandths of the hit points
        int endlessMax = 1; // hit points of a full endless bar
        float endlessLeft = 0;

        int LastLayer() const { return startLayer + layerCount - 1; }
    };

    void EnableShadowSimpleEvent(const Arguments&);
    void UpdateColorChanges();
    void UpdateLighting();
    void CheckLighting();
    void ShowBar(float layerFill) const;
    void RemoveBar() const;

    ObjectRef oriParent;
    Engine::OrderedMap<int, Engine::Ref<Game::SchoolLightning>> Lightings;
    BloodBar bar;
    int currentBloodLayer = 0;
};
