// Actions that change one thing about a monster or the level. They also do so for a dead monster.
#include "engine/machine/StateMachine.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/physics/CharacterMover.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/assets/AssetCache.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/fight/ai/AI_Base.h"
#include "game/fight/drops/DropMgr.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/hud/overlay/HUD.h"
#include "game/online/FightConfig.h"
#include "game/utils/Utils.h"

using namespace Engine;

// Does its work on entry, and finishes.
class AI_Setter : public AI_Base {
  protected:
    virtual void Apply() = 0;

    void Enter() final {
        Apply();
        FinishAction();
    }

    DESCRIBE(AI_Setter, (AI_Base))
};

// ---- Buffs and attributes

// Gives the monster a buff for `time` seconds, in place of one that this action has given before; or takes it away.
struct AI_AddOrRemoveInvincible final : AI_Setter {
    int InvincibleSkill = 90018;
    bool isAdd = false;
    float time = 0;

    void Apply() override {
        SchoolAIController& monster = *controller();
        if (!isAdd || time <= 0) {
            monster.InvincibleTime = 0;
            monster.RemoveStateSkillEffect(InvincibleSkill);
            return;
        }

        if (monster.InvincibleTime > 0) monster.RemoveStateSkillEffect(monster.InvincibleSkillId);
        monster.AddSkillState(InvincibleSkill, 1);
        monster.InvincibleTime = time;
        monster.InvincibleSkillId = InvincibleSkill;
    }

    DESCRIBE(AI_AddOrRemoveInvincible, (AI_Setter), InvincibleSkill, isAdd, time)
};

struct AI_AddOrRemoveSkill final : AI_Setter {
    int SkillID = 0;
    bool isAddSkill = false;

    void Apply() override {
        if (SkillID < 1) return;
        if (isAddSkill)
            controller()->AddSkillState(SkillID, 1);
        else
            controller()->RemoveStateSkillEffect(SkillID);
    }

    DESCRIBE(AI_AddOrRemoveSkill, (AI_Setter), SkillID, isAddSkill)
};

// Changes the attribute that damage is weighed against, and its icon on the health bars. Only the first three have one.
struct AI_SetAttributeType final : AI_Setter {
    static constexpr const char* iconPath[] = {"UI/UI_Fight/fight_icon_bio.png", "UI/UI_Fight/fight_icon_mech.png",
                                               "UI/UI_Fight/fight_icon_psi.png"};

    emAttributeType attributeType = emAttributeType::Body;
    std::string effPath; // played on the icon

    void Apply() override {
        if (controller()->HasDamageCom()) controller()->DamageCom()->myAttributeType = attributeType;

        const auto index = static_cast<std::size_t>(attributeType);
        if (Online::FightConfig::IsServer() || index >= std::size(iconPath)) return;
        Game::HUD::ChangeIcon(Object().Id(), iconPath[index], effPath);
        Game::HUD::ChangeBossIcon(iconPath[index], effPath);
    }

    DESCRIBE(AI_SetAttributeType, (AI_Setter), attributeType, effPath)
};

// ---- What other actions read

struct AI_SaveHealth final : AI_Setter {
    void Apply() override { controller()->LastHealthRatio = controller()->GetHealthPercent(); }

    DESCRIBE(AI_SaveHealth, (AI_Setter))
};

struct AI_SaveState final : AI_Setter {
    eFsmState saveState = eFsmState::FSM_State_1;

    void Apply() override { controller()->fsmState = saveState; }

    DESCRIBE(AI_SaveState, (AI_Setter), saveState)
};

struct AI_SetBirthPosition final : AI_Setter {
    void Apply() override { character()->BirthPosition = Position(); }

    DESCRIBE(AI_SetBirthPosition, (AI_Setter))
};

struct AI_RevertBornTime final : AI_Setter {
    void Apply() override { character()->BornTime = Time::Now(); }

    DESCRIBE(AI_RevertBornTime, (AI_Setter))
};

struct AI_SetMoveSpeed final : AI_Setter {
    float moveSpeedRate = 1;

    void Apply() override { controller()->MoveSpeedRate = moveSpeedRate; }

    DESCRIBE(AI_SetMoveSpeed, (AI_Setter), moveSpeedRate)
};

// Sets the stance. It does not finish.
struct AI_SetStateIndex final : AI_Base {
    int stateIndex = 0;

    void Enter() override {
        CheckLogic();
        character()->StateIndex = stateIndex;
    }

    DESCRIBE(AI_SetStateIndex, (AI_Base), stateIndex)
};

// Stops the body from turning towards points for the rest of its life. It does not finish.
struct AI_KeepStatic final : AI_Base {
    void Enter() override {
        CheckLogic();
        character()->stillStatic = true;
    }

    DESCRIBE(AI_KeepStatic, (AI_Base))
};

// Switches one of the monster's machines, by its place among the object's components.
struct AI_SetGraphworkEnabled final : AI_Setter {
    int GraphworkIndex = 0;
    bool needEnable = false;

    void Apply() override {
        const auto& machines = character()->Machines();
        if (GraphworkIndex >= 0 && GraphworkIndex < std::ssize(machines))
            machines[GraphworkIndex]->SetEnabled(needEnable);
    }

    DESCRIBE(AI_SetGraphworkEnabled, (AI_Setter), GraphworkIndex, needEnable)
};

// ---- Collision

// Makes other agents walk round the monster.
struct AI_Hinder final : AI_Setter {
    void Apply() override {
        if (character()->navObstacle) character()->navObstacle->SetEnabled(true);
    }

    DESCRIBE(AI_Hinder, (AI_Setter))
};

// Lets the monster pass through other units, without its agent; or undoes that.
struct AI_IgnoreCollision final : AI_Setter {
    bool isIgnore = false;

    void Apply() override {
        controller()->isIgnoreCol = isIgnore;
        SetAgentEnabled(!isIgnore);
        controller()->IgnoreOtherUnits(isIgnore);
    }

    DESCRIBE(AI_IgnoreCollision, (AI_Setter), isIgnore)
};

struct AI_SetCollider final : AI_Setter {
    bool canColliderEnable = true;

    void Apply() override { character()->DisableCollision(!canColliderEnable); }

    DESCRIBE(AI_SetCollider, (AI_Setter), canColliderEnable)
};

// ---- Looks

// Hides the marker that shows whom the girls aim at, or allows it again.
struct AI_HideShowAim final : AI_Setter {
    bool isHide = false;

    void Apply() override {
        if (isHide) controller()->SetTargetEffectShow(false);
        controller()->isHideAim = isHide;
    }

    void OnNewLife() override {
        if (isHide && controller()) controller()->isHideAim = false;
    }

    DESCRIBE(AI_HideShowAim, (AI_Setter), isHide)
};

// Replaces the children whose names contain `oldMeshName` by another model, and may resize the collider.
struct AI_ChangeSkeletalMesh final : AI_Setter {
    std::string newMeshPath;
    std::string oldMeshName;
    Bindable<bool> isResetColSize = false;
    Bindable<Vec3> Center;
    Bindable<float> Radius;
    Bindable<float> Height;

    void Apply() override {
        if (newMeshPath.empty()) return;

        character()->FreeChildren(oldMeshName);
        const auto model =
            Game::AssetCache::Alloc(newMeshPath, Game::AssetType::AISkeletalMesh, Position(), Object()->Rotation());
        if (!model) return;
        character()->ReplaceSkeletalModel(model);

        const Ref<CharacterMover> mover = characterController();
        if (!isResetColSize.Get() || !mover) return;
        mover->SetCenter(Center.Get());
        mover->SetRadius(Radius.Get());
        mover->SetHeight(Height.Get());
        controller()->SetCollideRadius();
    }

    DESCRIBE(AI_ChangeSkeletalMesh, (AI_Setter), newMeshPath, oldMeshName, isResetColSize, Center, Radius, Height)
};

// Shows or hides named parts of the body, after `delayTime` seconds.
struct AI_SetGameObjectActive final : AI_Base {
    bool bActive = true;
    std::vector<std::string> names;
    float delayTime = 0;

    float elapsed = 0;
    std::optional<std::vector<Ref<SceneObject>>> parts; // searched once in a life

    void Enter() override {
        CheckLogic();
        elapsed = 0;
        if (delayTime <= 0) SetActice();
    }

    void OnUpdate() override {
        elapsed += Time::Delta();
        if (elapsed >= delayTime) SetActice();
    }

    void OnNewLife() override { parts.reset(); }

    void SetActice() {
        if (!parts) {
            parts.emplace();
            for (const std::string& name : names) parts->push_back(Game::Utils::SearchHierarchyForBone(Object(), name));
        }

        for (const auto& part : *parts) character()->ShowPart(part, bActive);
        FinishAction();
    }

    DESCRIBE(AI_SetGameObjectActive, (AI_Base), bActive, names, delayTime)
};

// ---- The level

struct AI_DropItem final : AI_Setter {
    int itemId = 0;
    int count = 0;
    bool useOffset = false;

    void Apply() override { Game::DropMgr::Drop(Position(), itemId, count, useOffset); }

    DESCRIBE(AI_DropItem, (AI_Setter), itemId, count, useOffset)
};

// Ends one live bullet for each of the comma-separated skills.
struct AI_EndBullet final : AI_Setter {
    std::string endSkills;

    void Apply() override {
        for (const std::string_view piece : Text::Pieces(endSkills, ","))
            if (const std::optional<int> skillId = Text::Try<int>(piece))
                if (const auto bullet = Game::SchoolBulletBase::FindBullet(controller(), *skillId)) bullet->EndBullet();
    }

    DESCRIBE(AI_EndBullet, (AI_Setter), endSkills)
};

REGISTER(AI_Setter, AI_AddOrRemoveInvincible, AI_AddOrRemoveSkill, AI_SetAttributeType, AI_SaveHealth, AI_SaveState,
         AI_SetBirthPosition, AI_RevertBornTime, AI_SetMoveSpeed, AI_SetStateIndex, AI_KeepStatic,
         AI_SetGraphworkEnabled, AI_Hinder, AI_IgnoreCollision, AI_SetCollider, AI_HideShowAim, AI_ChangeSkeletalMesh,
         AI_SetGameObjectActive, AI_DropItem, AI_EndBullet)
