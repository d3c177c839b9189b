/*
 * Tracks a level objective by listening, timing or polling. OnEnter hands over to Begin, which
 * picks the way by CountConditonType and, for most kinds, shows a first text. Kills, passers,
 * gold, drops, buffs and variable changes arrive through one GlobalEvent listener, while damage
 * and survival values are polled in OnUpdate. Kill and passer counts live in countNum and end in
 * Meet. OnExit removes the listener and the guard timers, so nothing of theirs outlasts the state.
 */
#include "core/events/GameEvent.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/settings/Localization.h"
#include "game/fight/drops/DropItem.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/Destructibles.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/script/Game_Base.h"
#include "game/utils/Utils.h"
#include <cmath>

using namespace Engine;
using namespace Game;

// EnemyBatchCount, MissDestructibleCount and Charging do nothing. From DamageTotalValue on, they only show a text.
DEFINE_ENUM(ConditonType, int, KillEnemyCount, EnemyBatchCount, PassEnemyCount, CopyLeftTime, GardTime, NpcDeadCount,
            PassNpcCount, DestoryDestructibleCount, MissDestructibleCount, PowerActiveCount, DamageTotalValue, Charging,
            GoldNumber, PlayerSurvivalState, PlayerSurvivalPoint, PlayerHurt, DropItemNumber, BuffLevel, GlobalVariable)

// Watches one objective of the level while its state is active. It keeps the objective's text up to date through the
// event OnLevelShowMissEnemyCount, and sends `FinishConditionEvent` when the target is reached. A second entry counts
// on from where the first one stopped.
class Game_ConditionEventHandle final : public Game_Base {
  public:
    ConditonType CountConditonType = ConditonType::KillEnemyCount;
    int ConditionCount = 0; // the target: a count, or seconds
    std::string MonsterTag; // the batches that count, separated by ";"
    bool NeedShowMessage = true;
    std::string MessageTag; // the text is that of "level.TAG", with {0} for the value and {1} for the target
    MachineEvent FinishConditionEvent;
    int DropItemId = 0;
    int PlayerBuffId = 0;
    bool isScore = false;      // each item or buff also scores a point
    bool isPlayerKill = false; // only kills by girls count
    Bindable<int> PowerCount;
    Bindable<bool> IsDestoryPassEnemy = false;
    Bindable<std::string> PassEnemyEffect;
    Bindable<int> globaleInt;

    // Authored, but not read by any objective.
    Bindable<bool> IsDestoryPassDestructible = false;
    std::string ChargeEndTag;
    bool isCountMutiMonster = false;
    int damageTotalValue = 0;
    Bindable<std::string> MutiMonsterIds;

    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;

    DESCRIBE(Game_ConditionEventHandle, (Game_Base), CountConditonType, ConditionCount, MonsterTag, NeedShowMessage,
             MessageTag, FinishConditionEvent, DropItemId, PlayerBuffId, isScore, isPlayerKill, PowerCount,
             IsDestoryPassEnemy, PassEnemyEffect, globaleInt, IsDestoryPassDestructible, ChargeEndTag,
             isCountMutiMonster, damageTotalValue, MutiMonsterIds)

  private:
    using Self = Game_ConditionEventHandle;
    using enum ConditonType;
    // Grouped numbers go through Utils::FormatString, plain ones are written as they are.
    enum class Digits : bool { Plain, Grouped };

    static constexpr float UpdateSeconds = 0.1f;

    void Begin();
    void BeginGuardTime();
    void Listen(eEventName event, void (Self::*handler)(const EventArguments&));
    void StopListening();
    void Meet();

    void OnKill(const EventArguments& arguments);
    void OnPass(const EventArguments& arguments);
    void OnDestructibleKill(const EventArguments& arguments);
    void OnGold(const EventArguments& arguments);
    void OnDrop(const EventArguments& arguments);
    void OnBuff(const EventArguments& arguments);
    void OnVariable(const EventArguments& arguments);
    void CountAndScore();

    std::optional<int> LiveValue() const;
    int DamageDealt() const;

    void SendText(int value, Digits digits = Digits::Plain) const;
    void ShowText(int value, Digits digits = Digits::Plain) const;

    // The event carries a text to show it, and no argument at all to hide it.
    static void HideText() { GlobalEvent::dispatch(eEventName::OnLevelShowMissEnemyCount); }

    // OnEnter does not reset this, which is what lets a second entry count on.
    int countNum = 0;
    std::vector<std::string> MonsterTags;
    Monsters monControls; // whose lost hit points are shown
    // The handler is kept with its event because GlobalEvent::remove needs both again.
    std::optional<std::pair<eEventName, GameEventHandler>> listener;
    // Only the two timers of GardTime are kept here, for OnExit to delete.
    std::vector<std::uint32_t> timerIDs;
    int cacheData = 0;    // the live value that was shown last
    float elapesTime = 0; // since it was looked at
    bool isEnd = false;   // the level is over, and the last value has been shown
};

REGISTER(Game_ConditionEventHandle)

void Game_ConditionEventHandle::OnEnter() {
    // Must come before Begin: OnPass and OnUpdate read gameMode without a check.
    Game_Base::OnEnter();
    isEnd = false;
    // An empty tag gives a list of one empty name, not an empty list. The loop for
    // DamageTotalValue then runs once, and LivingMonsters takes the empty name as all batches.
    MonsterTags = MonsterTag.empty() ? std::vector<std::string>(1) : Text::Split(MonsterTag, ";");
    Begin();
}

void Game_ConditionEventHandle::Begin() {
    switch (CountConditonType) {
    case KillEnemyCount:
        ShowText(countNum, Digits::Grouped);
        Listen(eEventName::OnNotifyKill, &Self::OnKill);
        break;
    case NpcDeadCount:
        // Shows how many may still die: with a target of 3 and one death so far, the text says 2.
        ShowText(ConditionCount - countNum);
        Listen(eEventName::OnNotifyKill, &Self::OnKill);
        break;
    case PassEnemyCount:
        // This kind counts down, so unlike the others it starts from the full target at each
        // entry.
        countNum = ConditionCount;
        [[fallthrough]];
    case PassNpcCount:
        ShowText(countNum);
        Listen(eEventName::OnLevelMissEnemy, &Self::OnPass);
        break;
    case CopyLeftTime: // runs on when the state is left
        Timer::Add(static_cast<float>(ConditionCount), {this, [this] { Send(FinishConditionEvent); }});
        break;
    case GardTime:
        BeginGuardTime();
        break;
    case DestoryDestructibleCount:
        Listen(eEventName::OnNotifyKill, &Self::OnDestructibleKill);
        break;
    case PowerActiveCount:
        ShowText(PowerCount.Get());
        // Sends the hiding event even though this action showed nothing, which clears a text left
        // by another objective.
        if (!NeedShowMessage) HideText();
        FinishAction();
        break;
    case DamageTotalValue:
        // The monsters are gathered once, at entry, so those that appear later add nothing. If
        // none is found, DamageDealt falls back to the level's total.
        for (const std::string& tag : MonsterTags) std::ranges::copy(LivingMonsters(tag), back_inserter(monControls));
        [[fallthrough]];
    case PlayerSurvivalState:
    case PlayerSurvivalPoint:
    case PlayerHurt:
        // Matches the 0 shown next, so OnUpdate stays silent until the live value differs from it.
        cacheData = 0;
        ShowText(0);
        break;
    case GoldNumber:
        ShowText(countNum, Digits::Grouped);
        Listen(eEventName::OnLevelGoldCount, &Self::OnGold);
        break;
    case DropItemNumber:
        ShowText(countNum, Digits::Grouped);
        Listen(eEventName::OnLevelDropItemNumber, &Self::OnDrop);
        break;
    case BuffLevel:
        ShowText(countNum);
        Listen(eEventName::OnBuffLevel, &Self::OnBuff);
        break;
    case GlobalVariable:
        // Without a bound variable there is nothing to name or read, so no text is shown and no
        // listener added.
        if (!globaleInt.IsSet()) break;
        ShowText(globaleInt.Get());
        Listen(eEventName::OnGlobalVariable, &Self::OnVariable);
        break;
    case EnemyBatchCount:
    case MissDestructibleCount:
    case Charging:
        break;
    }
}

void Game_ConditionEventHandle::BeginGuardTime() {
    ShowText(ConditionCount);
    // The number left is shared, so copies of the callback go on from the same value. A target of
    // 30 shows 30 at entry, and 29 at the first tick.
    const auto countDown = [this, left = std::make_shared<int>(ConditionCount)] { ShowText(--*left); };
    const std::uint32_t countdown = Timer::Add(1.0f, 1.0f, {this, countDown});

    const auto end = [this, countdown] {
        // Stops the ticks first, or a later one would bring the hidden text back with a number
        // below zero.
        Timer::Delete(countdown);
        if (NeedShowMessage) HideText();
        Send(FinishConditionEvent);
        FinishAction();
    };
    // Both ids are kept so that leaving the state early cancels the end as well as the ticks. The
    // countdown has to be created first, since `end` captures its id.
    timerIDs = {countdown, Timer::Add(static_cast<float>(ConditionCount), {this, end})};
}

void Game_ConditionEventHandle::OnExit() {
    StopListening();
    monControls.clear();
    // The exchange empties the list before the timers are deleted, so a second exit finds no stale
    // ids.
    for (const std::uint32_t id : std::exchange(timerIDs, {})) Timer::Delete(id);
    // The guard text goes even if the time was cut short. Other kinds leave their last text
    // standing on exit.
    if (CountConditonType == GardTime) HideText();
}

// Holds one listener at a time. Emplace overwrites the old pair without removing it from
// GlobalEvent, so StopListening must have run before the next entry; OnExit sees to that.
void Game_ConditionEventHandle::Listen(eEventName event, void (Self::*handler)(const EventArguments&)) {
    listener.emplace(event, GameEventHandler(this, handler));
    GlobalEvent::add(event, listener->second);
}

// Does nothing when no listener is held, as when OnExit follows Meet.
void Game_ConditionEventHandle::StopListening() {
    if (const auto old = std::exchange(listener, std::nullopt)) GlobalEvent::remove(old->first, old->second);
}

// Ends an objective whose target is reached. The listener goes first, so that no further event can
// meet the target again. With no event to send, the action stays unfinished and does not end its
// state.
void Game_ConditionEventHandle::Meet() {
    StopListening();
    HideText();
    if (!FinishConditionEvent) return;
    FinishAction();
    Send(FinishConditionEvent);
}

// ---- Counted objectives

void Game_ConditionEventHandle::OnKill(const EventArguments& arguments) {
    if (arguments.size() < 2) return;
    const auto dead = arguments[0].As<Ref<Component>>();
    const auto killer = arguments[1].As<Ref<Component>>();
    const auto monster = dead.As<SchoolAIController>();
    // A monster that is its own killer does not count, which leaves out suicides reported that
    // way.
    if (!monster || dead == killer || !Utils::IsContains(MonsterTags, monster->BatchId)) return;
    // The cast gives null for a killer of another kind, and for no killer.
    if (isPlayerKill && !killer.As<SchoolPlayerController>()) return;

    ++countNum;
    ShowText(CountConditonType == NpcDeadCount ? ConditionCount - countNum : countNum);
    // At least, not exactly, because countNum carries over between entries and may already stand
    // at the target. With a target of 3, NpcDeadCount shows 2, 1, 0 and then meets it.
    if (countNum >= ConditionCount) Meet();
}

void Game_ConditionEventHandle::OnPass(const EventArguments& arguments) {
    const bool countsDown = CountConditonType == PassEnemyCount;
    // The level's own tally rises with each enemy that passes, while countNum falls.
    if (countsDown) ++gameMode->PassEnemyCount;
    countNum += countsDown ? -1 : 1;
    ShowText(countNum);

    const auto passer = arguments.empty() ? nullptr : arguments[0].As<Ref<Engine::Object>>().As<SceneObject>();
    // The passer has been counted by now, whatever it is. The flag decides only whether its body
    // is destroyed, and a passer without a SchoolAICharacter is left alone.
    if (const auto body = passer && IsDestoryPassEnemy.Get() ? passer->Get<SchoolAICharacter>() : nullptr) {
        body->monsterSuicidePrefabPath = PassEnemyEffect.Get();
        body->NotifySuicide(/*inSuicide=*/true, /*isDestoryImmediately=*/true, /*forceDestroy=*/false);
    }
    // With a target of 5, enemies take countNum from 5 to 0, and NPCs take it from 0 to 5; both
    // end at the fifth passer.
    if (countsDown ? countNum <= 0 : countNum >= ConditionCount) Meet();
}

void Game_ConditionEventHandle::OnDestructibleKill(const EventArguments& arguments) {
    if (arguments.size() < 2) return;
    const auto dead = arguments[0].As<Ref<Component>>();
    const auto destructible = dead ? dead->Object()->Get<SchoolDestructibleController>() : nullptr;
    // An empty MonsterTag lets destructibles of any batch count.
    if (!destructible || (!MonsterTag.empty() && destructible->BatchId != MonsterTag)) return;

    if (++countNum < ConditionCount) return;
    // This kind showed no text, so there is none to hide. The action itself is not finished here,
    // only the event is sent.
    StopListening();
    Send(FinishConditionEvent);
}

// ---- Objectives that only show a text

void Game_ConditionEventHandle::OnGold(const EventArguments& arguments) {
    // The number comes with the event and is shown as it is; countNum is not raised.
    if (!arguments.empty()) SendText(arguments[0].As<int>(), Digits::Grouped);
}

void Game_ConditionEventHandle::OnDrop(const EventArguments& arguments) {
    // The second argument must be true for the item to count, and its id must be DropItemId.
    if (arguments.size() < 2 || !arguments[1].As<bool>()) return;
    if (const auto item = arguments[0].As<std::shared_ptr<DropItem>>(); item && item->id == DropItemId) CountAndScore();
}

void Game_ConditionEventHandle::OnBuff(const EventArguments& arguments) {
    if (arguments.size() >= 2 && arguments[1].As<bool>() && arguments[0].As<int>() == PlayerBuffId) CountAndScore();
}

// Shared by drops and buffs. There is no target check, so the count simply goes on rising.
void Game_ConditionEventHandle::CountAndScore() {
    SendText(++countNum);
    if (isScore) ++GameMode::Score;
}

void Game_ConditionEventHandle::OnVariable(const EventArguments& arguments) {
    // The event reports variables by name, so changes to others are passed over.
    if (arguments.size() >= 2 && arguments[0].Text() == globaleInt.Name()) SendText(arguments[1].As<int>());
}

void Game_ConditionEventHandle::OnUpdate() {
    if (isEnd) return;
    // Read before the time check, so the frame that sees the level end skips the wait and looks at
    // the value once more. Later frames stop at the first line.
    isEnd = gameMode->isEnd;
    elapesTime += Time::Delta();
    if (!isEnd && elapesTime < UpdateSeconds) return;
    elapesTime = 0;

    const std::optional<int> value = NeedShowMessage ? LiveValue() : std::nullopt;
    // An unchanged value is not sent again, which spares the listeners a text every tenth of a
    // second.
    if (!value || *value == cacheData) return;
    cacheData = *value;
    SendText(cacheData, Digits::Grouped);
}

// Returns nothing for the kinds that are not polled, so OnUpdate leaves their text alone.
std::optional<int> Game_ConditionEventHandle::LiveValue() const {
    switch (CountConditonType) {
    case DamageTotalValue:
        return DamageDealt();
    case PlayerSurvivalState: {
        const auto left = static_cast<float>(LevelAchieve::CurrHp() + LevelAchieve::GetTeamCurrShield());
        const auto whole = static_cast<float>(LevelAchieve::MaxHp() + LevelAchieve::GetTeamMaxShield());
        // Rounds the percentage up, so a squad that barely lives does not show 0: 1 point left of
        // 1000 gives 0.1, shown as 1. A whole of 0 would divide by zero and gives 0 instead.
        return whole > 0 ? static_cast<int>(std::ceil(left * 100 / whole)) : 0;
    }
    case PlayerSurvivalPoint:
        return LevelAchieve::GetChallengeMonPoint();
    case PlayerHurt:
        return LevelAchieve::AllDamage() + LevelAchieve::AllShieldDamage();
    case GlobalVariable:
        return globaleInt.IsSet() ? std::optional(globaleInt.Get()) : std::nullopt;
    default:
        return std::nullopt;
    }
}

int Game_ConditionEventHandle::DamageDealt() const {
    // No monsters were gathered at entry, so the damage of the whole level stands in, or 0 without
    // a log.
    if (monControls.empty()) return LevelLog::Ins ? LevelLog::Ins->TotalDamage() : 0;

    int damage = 0;
    for (const auto& monster : monControls)
        if (monster && monster->IsAlive()) damage += monster->MaxHitPoint() - monster->CurrHitPoint();
    return damage;
}

// ---- The text

// The pattern comes from a table, so whatever else it holds stays as it is.
void Game_ConditionEventHandle::SendText(int value, Digits digits) const {
    const auto written = [digits](int number) {
        return digits == Digits::Grouped ? Utils::FormatString(std::to_string(number)) : std::to_string(number);
    };
    const std::string pattern = Localization::Get("level." + MessageTag);
    auto text = Text::TryFormat(pattern, written(value), written(ConditionCount));
    // Reached when the pattern is not a valid format, for instance with a stray brace. Plain
    // replacement still fills in both numbers: "{0}/{1}" with 3 and 10 becomes "3/10".
    if (!text) text = Text::Replace(Text::Replace(pattern, "{0}", written(value)), "{1}", written(ConditionCount));
    GlobalEvent::dispatch(eEventName::OnLevelShowMissEnemyCount, {*text});
}

// The variant that respects NeedShowMessage; SendText itself does not look at it.
void Game_ConditionEventHandle::ShowText(int value, Digits digits) const {
    if (NeedShowMessage) SendText(value, digits);
}
