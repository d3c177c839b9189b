// The level actions that act on the players' squads.
#include "core/events/Timer.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/LevelChallenge.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/script/Game_Base.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/overlay/HPComponent.h"
#include "game/hud/overlay/HUD_Hp.h"
#include "game/hud/screen/UI_FightProxy.h"

using namespace Engine;
using namespace Game;

// Returns the local squad's member at this place, or null.
static Ref<TeamMember> MemberAt(int index) {
    const auto team = Game_Base::playerTeam();
    return team && index >= 0 && index < team->memberCount() ? team->members[index] : nullptr;
}

// Puts the squads at markers, or with `setGirlPos` the girls of the local squad.
class Game_SetPlayerPostion final : public Game_InstantAction {
  public:
    ObjectParameter PlayerPosition;
    ObjectParameter PlayerPosition1; // for the second squad or girl
    ObjectParameter PlayerPosition2; // for the third
    bool setGirlPos = false;
    bool ignoreRotation = true;
    bool resetCamera = false;

    DESCRIBE(Game_SetPlayerPostion, (Game_InstantAction), PlayerPosition, PlayerPosition1, PlayerPosition2, setGirlPos,
             ignoreRotation, resetCamera)

  private:
    using Markers = std::array<Ref<SceneObject>, 3>;

    void Run() override {
        const Markers markers{PlayerPosition.Get(), PlayerPosition1.Get(), PlayerPosition2.Get()};
        if (!markers[0]) return;

        if (setGirlPos)
            PlaceGirls(markers);
        else
            PlaceSquads(markers);

        const auto team = playerTeam();
        if (!team) return;
        team->center->Object()->SetPosition(markers[0]->Position());
        if (!ignoreRotation) team->center->Object()->SetRotation(markers[0]->Rotation());
        if (resetCamera) gameMode->fightCamera->cameraParentTrans->SetPosition(markers[0]->Position());
    }

    static void PlaceGirls(const Markers& markers) {
        for (int i = 0; i < std::ssize(markers); ++i)
            if (const auto girl = MemberAt(i); girl && markers[i]) girl->Object()->SetPosition(markers[i]->Position());
    }

    // Squads for which no further marker is set share the last one.
    static void PlaceSquads(const Markers& markers) {
        std::size_t next = 0;
        Fight::Ins->ForeachTeam([&](TeamFighting& team) {
            team.TelePortation(markers[next]->Position());
            if (next + 1 < markers.size() && markers[next + 1]) ++next;
        });
    }
};

// Sets the ranges of automatic aiming, in metres. For all but the last, 0 leaves the range as it is.
class Game_SetPlayerAutoAimRange final : public Game_InstantAction {
  public:
    float autoAttackRadius = 0;
    float AutoAttackRadiusDist = 0;
    float SafeDistence = 0;
    float BossPriorityDistence = 0;

    DESCRIBE(Game_SetPlayerAutoAimRange, (Game_InstantAction), autoAttackRadius, AutoAttackRadiusDist, SafeDistence,
             BossPriorityDistence)

  private:
    void Run() override {
        GameMode::BossPriorityDistence = BossPriorityDistence;
        LevelAttr::SetAimRanges(autoAttackRadius, AutoAttackRadiusDist, SafeDistence);
    }
};

// Takes a girl out of the fight, or brings her back. The only living girl stays.
class Game_SwitchGirl final : public Game_InstantAction {
  public:
    bool isHide = false;
    int index = 1; // her place in the squad, from 0

    Game_SwitchGirl() { isLedByServer = true; }

    DESCRIBE(Game_SwitchGirl, (Game_InstantAction), isHide, index)

  private:
    void Run() override {
        const auto girl = MemberAt(index);
        if (!girl || (isHide && girl->IsDead())) return;

        const auto team = playerTeam();
        const bool givesUpLead = isHide && girl == team->leader;
        if (givesUpLead && !HandOverLead(*team)) return;

        team->SetMemberEnabled(girl, !isHide, /*die=*/false);
        if (HUD_Hp::ins) HUD_Hp::ins->ImmediatelyHideHp(index);
        if (const auto buttons = UI_FightProxy::GetSkills(); !givesUpLead && index < std::ssize(buttons))
            buttons[index]->Object()->SetActive(!isHide);
    }

    static bool HandOverLead(TeamFighting& team) {
        const auto next = std::ranges::find_if(team.members, [&](const Ref<TeamMember>& girl) {
            return girl != team.leader && girl->IsAlive() && girl->Object()->IsActive();
        });
        if (next == team.members.end()) return false;
        team.leader = *next;
        return true;
    }
};

DEFINE_ENUM(emAddType, int, player, enemyOrDes)

// Puts a buff on the girls or on a batch of monsters, or takes it off. The local girls keep it when they are set up
// anew.
class Game_AddOrRemoveSkill final : public Game_InstantAction {
  public:
    int SkillID = 0;
    emAddType addType = emAddType::enemyOrDes;
    std::string BatchId;
    bool isAddSkill = false;
    bool addOnePlayer = false; // only the local leader

    DESCRIBE(Game_AddOrRemoveSkill, (Game_InstantAction), SkillID, addType, BatchId, isAddSkill, addOnePlayer)

  private:
    void Run() override {
        if (SkillID <= 0) return;

        if (addType == emAddType::enemyOrDes) {
            for (const auto& monster : LivingMonsters(BatchId)) Apply(*monster);
        } else if (addType == emAddType::player) {
            Fight::Ins->ForeachTeamMember([this](TeamMember& girl) { ApplyToGirl(girl); });
        }
    }

    void ApplyToGirl(TeamMember& girl) const {
        const bool isLocal = girl.teamFighting == playerTeam();
        if (addOnePlayer && !(isLocal && girl.IsLeader())) return;

        Apply(*girl.playerController);
        if (isLocal) girl.data->AddOrRemoveOtherSkill(SkillID, 1, isAddSkill);
    }

    void Apply(SchoolBaseController& unit) const {
        if (isAddSkill)
            unit.AddSkillState(SkillID, 1);
        else
            unit.RemoveStateSkillEffect(SkillID);
    }
};

// Halts the squad and hides the fight screen for `DelayTimeResume` seconds. If that isn't above 0, they stay so until
// another of these actions ends its own pause, or until a script clears TeamFighting.isPause.
class Game_PauseGame final : public Game_Base {
  public:
    Bindable<float> DelayTimeResume;
    Bindable<bool> Pauseinvincible = false;

    void OnEnter() override {
        if (CheckOnlineLevel()) return;
        Game_Base::OnEnter();

        TeamFighting::isPause = true;
        DamageCompent::PauseInvincible = Pauseinvincible.Get();
        UI_FightProxy::HideAll();
        FightJoystick::StopMove();
        UI_FightProxy::StopFight();
        for (int i = 0; const auto girl = MemberAt(i); ++i) Halt(*girl);

        Timer::Delete(resumeTimer); // of an earlier pause, if the state is entered again
        resumeTimer = 0;
        if (DelayTimeResume.Get() > 0)
            resumeTimer = Timer::Add(DelayTimeResume.Get(), {this, &Game_PauseGame::Resume});
        else
            FinishAction();
    }

    DESCRIBE(Game_PauseGame, (Game_Base), DelayTimeResume, Pauseinvincible)

  private:
    static void Halt(TeamMember& girl) {
        girl.SetAttackEnd({});
        girl.playerController->EndMoveController();
        girl.playerController->character->HidenSelf(false);
        girl.SetMoveDirection({});
    }

    void Resume() {
        TeamFighting::isPause = false;
        DamageCompent::PauseInvincible = false;
        UI_FightProxy::ShowAll();
        FinishAction();
    }

    std::uint32_t resumeTimer = 0;
};

// Plays an animation on a girl, perhaps with other animators, and may keep her still until the state is left.
class Game_PlayerAnimationControl final : public Game_Base {
  public:
    Bindable<int> PlayerIndex = 0;
    Bindable<std::string> AnimationName;
    Bindable<std::string> AnimatorName;
    Bindable<std::string> HairAnimatorName;
    Bindable<bool> canMove = false;
    Bindable<bool> canRotate = false;
    Bindable<bool> waitComplete = true;

    void OnEnter() override {
        Game_Base::OnEnter();
        const auto girl = AnimationName.Get().empty() ? nullptr : MemberAt(PlayerIndex.Get());
        control = girl ? girl->playerController : nullptr;
        if (control) Play();
        if (!control || !waitComplete.Get()) FinishAction();
    }

    void OnUpdate() override {
        const StateInfo playing = control ? control->character->animator()->Current() : StateInfo();
        const bool isPlaying = playing.Is(AnimationName.Get());
        hasBegun |= isPlaying;
        if (control && (!hasBegun || (isPlaying && playing.share <= EndShare))) return;

        RestoreAnimators();
        FinishAction();
    }

    void OnExit() override {
        if (!control) return;
        RestoreAnimators();
        control->callCanMoves.Remove(this, &Game_PlayerAnimationControl::CanMove);
        control->callCanRotate.Remove(this, &Game_PlayerAnimationControl::CanRotate);
        control = nullptr;
    }

    DESCRIBE(Game_PlayerAnimationControl, (Game_Base), PlayerIndex, AnimationName, AnimatorName, HairAnimatorName,
             canMove, canRotate, waitComplete)

  private:
    static constexpr float EndShare = 0.95f;

    bool CanMove() { return canMove.Get(); }

    bool CanRotate() { return canRotate.Get(); }

    void Play() {
        control->callCanMoves.Add(this, &Game_PlayerAnimationControl::CanMove);
        control->callCanRotate.Add(this, &Game_PlayerAnimationControl::CanRotate);

        SchoolPlayerCharacter& body = *control->character;
        if (!AnimatorName.Get().empty()) body.ChangeHeadAnimatorController(AnimatorName.Get());
        if (!HairAnimatorName.Get().empty()) body.ChangeHairAnimatorController(HairAnimatorName.Get());
        body.PlayAnimation(AnimationName.Get());
        hasBegun = false;
        mustRestore = waitComplete.Get(); // otherwise the animation is meant to outlast the state
    }

    void RestoreAnimators() {
        if (!std::exchange(mustRestore, false) || !control) return;
        if (!AnimatorName.Get().empty()) control->character->ChangeHeadAnimatorController();
        if (!HairAnimatorName.Get().empty()) control->character->ChangeHairAnimatorController();
    }

    Ref<SchoolPlayerController> control;
    bool hasBegun = false;
    bool mustRestore = false;
};

REGISTER(Game_SetPlayerPostion, Game_SetPlayerAutoAimRange, Game_SwitchGirl, Game_AddOrRemoveSkill, Game_PauseGame,
         Game_PlayerAnimationControl)
