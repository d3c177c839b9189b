#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include <vector>

namespace Engine {
class Material;
}

namespace Game {
class DamageCompent;
}

class SchoolAICharacter;

// The look of a monster's weapon shield: intact, broken below half its health, and gone at none. It sits anywhere below
// the monster's object. The shield's health belongs to the combat component.
class SchoolAICharacter_Shield : public Engine::Component {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    ObjectRef OriginalShield;
    ObjectRef BrokenShield; // without one, nothing is presented and no buff changes
    ObjectRef OriginalShieldHitEffect;
    ObjectRef BrokenShieldHitEffect;

    std::string BrokenShieldEffectPath; // at the shield
    std::string DeathShieldEffectPath;
    std::string head_BrokenShieldEffectPath; // at the monster
    std::string head_DeathShieldEffectPath;

    std::vector<int> Broken_AddBuff; // when the shield is destroyed
    std::vector<int> Broken_DelBuff;

    // The slow motion, camera shake and inverted colours of the break
    float TimeScale1 = 0.1f;
    float TimeScaleTime1 = 0.4f; // seconds of slow motion
    float TimeScaleChangeRatio1 = 0.5f;
    bool bLerp1 = true;
    float ShakeTime1 = 0.4f; // seconds
    float ShakeRange1 = 2;
    float EffentTime1 = 0; // seconds of inverted colours

    // The same for the destruction
    float TimeScale2 = 0.1f;
    float TimeScaleTime2 = 0.4f;
    float TimeScaleChangeRatio2 = 0.5f;
    bool bLerp2 = true;
    float ShakeTime2 = 0.4f;
    float ShakeRange2 = 2;
    float EffentTime2 = 0;

    std::vector<Engine::Ref<Engine::Material>> mats; // the shield's own, which don't flash with the body

    void Started() override;
    // Makes the shield intact, and adds its renderers to the body's. `Scale` is ignored.
    void Init(SchoolAICharacter& aicharacter, Engine::Vec3 Scale);
    // Shows a hit that has left this fraction of the shield's health.
    void ShowHit(SchoolAICharacter& body, float hpRate);

    void ShowOriginalShieldHitEffect(bool bActive);
    void ShowBrokenShieldHitEffect(bool bActive);
    void PlayBrokenShieldEffect();
    void PlayDeathShieldEffect();
    void PlayHeadBrokenShieldEffect(const ObjectRef& t);
    void PlayHeadDeathShieldEffect(const ObjectRef& t);
    void PlayBrokenEff();
    void PlayDestroyEff();
    void BrokenAddAndRemoveBuff(Game::DamageCompent& self);

  private:
    void Break(SchoolAICharacter& body);
    void Shatter(SchoolAICharacter& body);

    bool isBroken = false;

    DESCRIBE_CLASS(SchoolAICharacter_Shield, (Engine::Component)) {
        MEMBERS(SchoolAICharacter_Shield, OriginalShield, BrokenShield, OriginalShieldHitEffect, BrokenShieldHitEffect,
                BrokenShieldEffectPath, DeathShieldEffectPath, head_BrokenShieldEffectPath, head_DeathShieldEffectPath,
                Broken_AddBuff, Broken_DelBuff)
        MEMBERS(SchoolAICharacter_Shield, TimeScale1, TimeScaleTime1, TimeScaleChangeRatio1, bLerp1, ShakeTime1,
                ShakeRange1, EffentTime1, TimeScale2, TimeScaleTime2, TimeScaleChangeRatio2, bLerp2, ShakeTime2,
                ShakeRange2, EffentTime2)
    }
};
