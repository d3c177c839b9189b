// Actions with which a monster chooses what it attends to.
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/render/LineRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/assets/AssetCache.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/fight/ai/AI_Base.h"
#include "game/fight/drops/DropObject.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/online/FightConfig.h"

using namespace Engine;
using Game::GameMode;
using Online::FightConfig;

// Chooses a target when the old one is gone or stale: on entry, and a few more times in the second after it.
struct AI_FindTarget final : AI_Base {
    static constexpr float MaxLimitTime = 1;
    static constexpr int MaxCheckTimes = 5;
    static constexpr float MinSearchSeconds = 0.001f;

    float searchInternal = 0.1f; // seconds between searches; 0 searches on entry only
    ECharacterCamp champ = ECharacterCamp::ECP_Enemy;
    bool isForceChangeTarget = false;
    float NeedUpdateTargetTime = 2;                 // seconds after which a target is stale
    std::vector<ECharacterCamp> PriorityAttackCamp; // graphs hold it; it has no effect

    float entryTime = 0;
    float elapsedTime = 0;
    int curCheckTimes = 0;

    bool IsCanExecuteLogic() override { return AI_Base::IsCanExecuteLogic() && !character()->IsInHurt; }

    void Enter() override {
        if (FightConfig::IsOnlineClient()) {
            FinishAction();
            return;
        }
        if (!CheckLogic()) return;

        entryTime = Time::Now();
        elapsedTime = 0;
        curCheckTimes = 0;
        Search(isForceChangeTarget);
        if (searchInternal <= MinSearchSeconds) FinishAction();
    }

    void OnUpdate() override {
        if (Time::Now() - entryTime > MaxLimitTime || curCheckTimes >= MaxCheckTimes) {
            FinishAction();
            return;
        }

        elapsedTime += Time::Delta();
        if (elapsedTime < searchInternal) return;
        elapsedTime -= searchInternal;
        ++curCheckTimes;
        Search(/*isForced=*/false);
    }

    void Search(bool isForced) const {
        SchoolAIController& monster = *controller();
        if (isForced || !monster.IsTargetValid() || monster.GetLastFindTargetTime() > NeedUpdateTargetTime)
            monster.SelectBestTarget(champ);
    }

    DESCRIBE(AI_FindTarget, (AI_Base), searchInternal, champ, isForceChangeTarget, NeedUpdateTargetTime,
             PriorityAttackCamp)
};

// Takes the object with this tag as the target; among several, the one called `targetName`.
struct AI_FindTargetWithTag final : AI_Base {
    std::string tag;
    std::string targetName;
    MachineEvent sureEvent, falseEvent;

    bool IsCanExecuteLogic() override { return AI_Base::IsCanExecuteLogic() && !tag.empty(); }

    void Enter() override {
        if (!CheckLogic()) return;

        const Ref<SceneObject> found = Find();
        if (found) controller()->SetCurrentTargetTrans(found);
        Report(found ? sureEvent : falseEvent);
    }

    void FinishAction() override { Report(falseEvent); }

    Ref<SceneObject> Find() const {
        const auto tagged = Scene::AllTagged(tag);
        if (tagged.size() == 1) return tagged.front();

        for (const auto& object : tagged)
            if (!targetName.empty() && object->Name() == targetName) return object;
        return nullptr;
    }

    void Report(const MachineEvent& outcome) {
        if (!IsActive()) return;
        Finish();
        Send(outcome);
    }

    DESCRIBE(AI_FindTargetWithTag, (AI_Base), tag, targetName, sureEvent, falseEvent)
};

static Ref<SchoolAIController> FirstOfBatch(std::string_view batchId) {
    static std::vector<Ref<SchoolAIController>> batch; // keeps its memory
    Game::DamageCompentList::Instance().GetControllerByBatchID(batch, batchId);

    Ref<SchoolAIController> first = batch.empty() ? nullptr : batch.front();
    batch.clear();
    return first;
}

// Takes the first living monster of a batch as the target, if there is one.
struct AI_FindTargetByBatchId final : AI_Base {
    std::string BatchId;

    void Enter() override {
        if (const auto first = FirstOfBatch(BatchId)) controller()->SetCurrentTargetTrans(first->Object());
        FinishAction();
    }

    DESCRIBE(AI_FindTargetByBatchId, (AI_Base), BatchId)
};

// Turns the monster to face the same way as the first living monster of a batch.
struct AI_LookTargetByBatchID final : AI_Base {
    std::string BatchID;

    void Enter() override {
        if (const auto first = FirstOfBatch(BatchID))
            character()->LookAtRotation(Rotation::Along(first->Object()->Forward()), /*bMoment=*/false);
        FinishAction();
    }

    DESCRIBE(AI_LookTargetByBatchID, (AI_Base), BatchID)
};

struct AI_ClearTarget final : AI_Base {
    void Enter() override {
        if (!FightConfig::IsOnlineClient()) {
            controller()->AimSkillAt(nullptr);
            controller()->SetFaceTarget(false);
            controller()->SetCurrentTarget(nullptr);
        }
        FinishAction();
    }

    DESCRIBE(AI_ClearTarget, (AI_Base))
};

// Sends the monster after drops: it may pick them up, is faster, targets the nearest and draws a line through them all.
// The seek ends when none is left. It outlasts the state, so that a move can follow.
class AI_FindMonsterItem final : public AI_Base {
  public:
    int searchItemID = 0; // a drop row; 0 for all that are meant for monsters
    bool isForceChangeTarget = false;
    float findRadius = 50;
    float speedRate = 1;
    std::string lineEff;
    float EffHeight = 0; // of the line, as a share of the monster's height

    bool IsCanExecuteLogic() override { return AI_Base::IsCanExecuteLogic() && !character()->IsInHurt; }

    void OnUpdate() override {
        if (GameMode::GameTime < nextUpdateTime) return;
        nextUpdateTime += SearchSeconds;

        Search();
        if (itemDic->empty() || controller()->IsDead()) {
            FinishAction();
            return;
        }

        const Ref<Game::DropObject> nearest = GetNearestItem();
        controller()->SetCurrentTargetTrans(nearest->Object());
        dl->SetStartItemAndItemDic(nearest);
    }

    void FinishAction() override {
        Finish();
        ActionReset();
    }

    void OnNewLife() override {
        ActionReset();
        itemDic->clear();
    }

  protected:
    void Enter() override {
        if (isSeeking) {
            if (itemDic->empty())
                FinishAction();
            else
                OnUpdate();
            return;
        }

        if (FightConfig::IsOnlineClient() || !IsCanExecuteLogic()) {
            FinishAction();
            return;
        }
        if (isForceChangeTarget || !controller()->IsTargetValid()) Search();
        if (itemDic->empty())
            FinishAction();
        else
            BeginSeek();
    }

  private:
    static constexpr float SearchSeconds = 0.2f;

    void Search() const { controller()->FindDropItem(*itemDic, findRadius, searchItemID); }

    Ref<Game::DropObject> GetNearestItem() const {
        Ref<Game::DropObject> nearest;
        float least = 0;
        for (const auto& [drop, distance] : *itemDic) {
            if (nearest && distance >= least) continue;
            nearest = drop;
            least = distance;
        }
        return nearest;
    }

    void BeginSeek() {
        isSeeking = true;
        nextUpdateTime = GameMode::GameTime + SearchSeconds;
        controller()->DamageCom()->canPick = true;
        rateBefore = controller()->MoveSpeedRate;
        controller()->MoveSpeedRate *= speedRate;

        effect = lineEff.empty() ? nullptr : Game::AssetCache::Alloc(lineEff, Game::AssetType::Effect);
        const Ref<LineRenderer> line = effect ? effect->Below<LineRenderer>() : nullptr;
        if (effect && !line) Game::Logger::Error("effect not find LineRenderer");

        if (!dl) dl = Object()->Add<Game::DropLine>();
        dl->Init(effect, line, EffHeight, controller(), itemDic);
    }

    void ActionReset() {
        if (!std::exchange(isSeeking, false)) return;

        dl->Stop();
        Game::AssetCache::Free(std::exchange(effect, nullptr));
        float& rate = controller()->MoveSpeedRate;
        rate = speedRate != 0 ? rate / speedRate : rateBefore;
        if (controller()->HasDamageCom()) controller()->DamageCom()->canPick = false;
    }

    const std::shared_ptr<SchoolAIController::FoundDrops> itemDic = std::make_shared<SchoolAIController::FoundDrops>();
    bool isSeeking = false;
    float rateBefore = 1;
    float nextUpdateTime = 0; // on the level's clock
    Ref<SceneObject> effect;
    Ref<Game::DropLine> dl;

    DESCRIBE(AI_FindMonsterItem, (AI_Base), searchItemID, isForceChangeTarget, findRadius, speedRate, lineEff,
             EffHeight)
};

REGISTER(AI_FindTarget, AI_FindTargetWithTag, AI_FindTargetByBatchId, AI_LookTargetByBatchID, AI_ClearTarget,
         AI_FindMonsterItem)
