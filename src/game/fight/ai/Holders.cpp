// Actions that give a monster's state machine its structure: they mark a state as synchronised, or keep it open.
#include "engine/animation/Animator.h"
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/combat/bullets/SchoolLightning.h"
#include "game/combat/skills/Tags.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/moves/Walks.h"
#include "game/online/FightConfig.h"
#include "game/utils/Utils.h"

using namespace Engine;

// Makes the server publish the entry into a state whose other actions don't.
struct AI_Sync : AI_Base {
    bool IsSync() const override { return true; }

    void Enter() override {
        if (DefersToServer()) return;
        OnLaterEnter();
        FinishAction();
    }

    DESCRIBE(AI_Sync, (AI_Base))
};

struct AI_OnlineSync final : AI_Sync {
    DESCRIBE(AI_OnlineSync, (AI_Sync))
};

// Keeps its state open until an event leaves it, or finishes at once for a dead monster.
struct AI_Think final : AI_Base {
    DESCRIBE(AI_Think, (AI_Base))
};

struct AI_WaitBreak final : AI_Base {
    void Enter() override {}

    void OnUpdate() override {
        if (!controller()->isBreak()) FinishAction();
    }

    DESCRIBE(AI_WaitBreak, (AI_Base))
};

// Waits until a skill is ready and reaches the target, then ends the whole state, a chase included.
struct AI_ExecutableSkill final : AI_Base {
    std::string yesEvent = "Think";
    float checkInternal = 0.1f; // seconds between checks
    int ckeckSkillId = 0;       // 0 passes the first check

    float elapsedTime = 0;

    void Enter() override {
        elapsedTime = 0;
        CheckLogic();
    }

    void OnUpdate() override {
        elapsedTime += Time::Delta();
        if (elapsedTime < checkInternal) return;
        elapsedTime -= checkInternal;

        if (ckeckSkillId <= 0 || IsUsable()) FinishAction();
    }

    bool IsUsable() const {
        return controller()->CheckSkillCD(ckeckSkillId) &&
               controller()->IsInRange(ckeckSkillId, AIData::EAISkillAtkObjType::EASA_Player);
    }

    void FinishAction() override {
        for (const auto& action : State()->Actions()) {
            if (const auto chase = action.As<AI_Move>(); chase && chase->IsActive()) chase->FinishMove();
            action->Finish();
        }
        Send(yesEvent);
    }

    DESCRIBE(AI_ExecutableSkill, (AI_Base), yesEvent, checkInternal, ckeckSkillId)
};

// Plays an animation state and finishes when it is through, or holds it on one frame.
struct AI_PlayAnimation final : AI_Base {
    std::string animState;
    float lastLoopTime = 0;              // the share at which it is through; 0 never finishes
    float advancedPer = 0.06f;           // finishes this much earlier
    float StayInFrameNormalizedTime = 0; // where it starts, and the frame to hold
    bool bPlayToSomeFrame = false;       // starts at the beginning instead
    bool bStayInFrame = false;
    bool bLookTarget = false;
    bool bMomentLook = false;

    AnimationWatch watch;

    bool IsSync() const override { return true; }

    bool IsCanExecuteLogic() override {
        return AI_Base::IsCanExecuteLogic() && !animState.empty() && character()->CanPlayAnimation();
    }

    void Enter() override {
        if (DefersToServer() || !CheckLogic()) return;

        SchoolAICharacter& body = *character();
        body.SetBool("bMove", false);
        body.CheckAnimationState(animState);
        body.PlayAnimation(animState, 0, bPlayToSomeFrame ? 0 : StayInFrameNormalizedTime);
        watch.Start();
        if (bStayInFrame && !bPlayToSomeFrame) body.SetAnimtorSpeed(0);
        OnLaterEnter();
    }

    void OnUpdate() override {
        if (bLookTarget) character()->LookAtPawn(Target(), bMomentLook);

        const StateInfo playing = CurrentAnimation();
        if (lastLoopTime <= 0 || !watch.HasBegun(playing, animState)) return;
        if (bLookTarget && character()->bRotating) return;

        if (bStayInFrame) {
            if (playing.share >= StayInFrameNormalizedTime) character()->SetAnimtorSpeed(0);
        } else if (!playing.Is(animState) || playing.share >= lastLoopTime - advancedPer) {
            FinishAction();
        }
    }

    void FinishAction() override {
        if (Online::FightConfig::IsOnlineClient())
            Send(Game::Tags::FSM_AI_THINK);
        else
            Finish();
    }

    void Exit() override {
        if (bStayInFrame) character()->SetAnimtorSpeed(1);
    }

    DESCRIBE(AI_PlayAnimation, (AI_Base), animState, lastLoopTime, advancedPer, StayInFrameNormalizedTime,
             bPlayToSomeFrame, bStayInFrame, bLookTarget, bMomentLook)
};

// Shows an aiming beam from a bone to the target for as long as its state lasts.
struct AI_InFraredRay final : AI_Base {
    std::string startPointName;

    Ref<SceneObject> startPoint;
    Ref<Game::SchoolLightning> light;

    void Enter() override {
        if (!CheckLogic()) return;

        if (!startPointName.empty()) {
            startPoint = Game::Utils::SearchHierarchyForBone(Object(), startPointName);
            light = Object()->Below<Game::SchoolLightning>();
        }
        if (!startPoint || !light) FinishAction();
    }

    void OnUpdate() override {
        if (!startPoint || !light) return;

        light->tStart = startPoint;
        light->pEnd.reset();
        if (!Target()) return;

        const Vec3 aim = Target()->Position();
        light->Show();
        light->pEnd = Vec3{aim.x, startPoint->Position().y, aim.z};
    }

    void Exit() override {
        if (!light) return;
        light->tStart = nullptr;
        light->pEnd.reset();
        light->Hide();
    }

    DESCRIBE(AI_InFraredRay, (AI_Base), startPointName)
};

// Kills the monster and removes it at once.
struct AI_Suicide final : AI_Base {
    MachineEvent onFinish;

    void Enter() override {
        character()->NotifySuicide(/*inSuicide=*/true, /*isDestoryImmediately=*/true, /*forceDestroy=*/false);
        FinishAction();
    }

    void FinishAction() override {
        Finish();
        Send(onFinish);
    }

    DESCRIBE(AI_Suicide, (AI_Base), onFinish)
};

REGISTER(AI_Sync, AI_OnlineSync, AI_Think, AI_WaitBreak, AI_ExecutableSkill, AI_PlayAnimation, AI_InFraredRay,
         AI_Suicide)
