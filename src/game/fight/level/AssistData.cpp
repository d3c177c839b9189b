/*
 * Brings an assist girl into the running fight for a limited time and takes her out again. Her
 * card group and fighting data are stored first; Begin then enables her, plays her entrance and
 * starts a timer. Tick adds up the shared UseTime and calls End at MaxTime, and End plays her exit
 * and takes her buffs back from the squad. IsAssistBegin and IsAssistEnd in her fighting data
 * record how far she has come, so a late callback or second End does no harm. Debug girls take the
 * same path without the timer and stay until the End without arguments.
 */
#include "game/fight/level/AssistData.h"
#include "core/ObjectPool.h"
#include "core/events/Events.h"
#include "core/events/Timer.h"
#include "engine/animation/Animator.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/records/Items.h"
#include "game/config/settings/GSetting.h"
#include "game/config/tables/CsvFile.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/sound/LevelSound.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/screen/UI_Fight.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"

namespace Game {
using namespace Engine;
using GirlRef = Ref<SchoolPlayerController>;
// The limit below keeps scripts from storing a null girl, because GetNextDebugFightingData reads
// IsAssistBegin of the stored entries without checking them.
REGISTER(AssistData)
SCRIPT_LIMITS(AssistData).NotNull("SetDebugPlayerFightingData", {0});

namespace {
constexpr int EntranceControllerId = 500; // in the settings' paths
constexpr int EntranceSkillId = 71006;
// Both the timer's interval and the amount that Tick adds to UseTime; the two must stay equal for
// UseTime to count seconds.
constexpr float TickSeconds = 0.1f;
constexpr float MaxEntranceShare = 0.16f; // of her time; after it she fights, whatever her animation does
// The longest wait for her exit animation before she is removed anyway.
constexpr float MaxExitSeconds = 3;
constexpr std::size_t FirstDebugRow = 3;

// The group is kept for reuse, so whoever got it from AllocData should let go of it by FreeAll: a
// later AllocData may clear it and hand it out again.
struct PooledGroup : Online::PObject {
    std::shared_ptr<CardGroup> group = std::make_shared<CardGroup>();
};

// The buffs that a member had before the assist girl came.
struct MemberBuffs {
    GirlRef girl;
    OrderedMap<int, int> levels; // by skill
};

Online::ObjectPool<PooledGroup> dataList;
std::vector<MemberBuffs> buffsBefore;
// 0 means that no timer runs. The id is exchanged for 0 when the timer is deleted, so an old id is
// not deleted twice.
std::uint32_t timerId = 0;

// Has to run before the assist girl is enabled, or the buffs she brings would be taken for the
// members' own.
void RememberBuffs(const TeamFighting& team) {
    buffsBefore.clear();
    for (const auto& member : team.members) {
        MemberBuffs& before = buffsBefore.emplace_back(MemberBuffs{.girl = member->playerController});
        for (const KUIBuffNode& buff : before.girl->GetBuffLst()) before.levels[buff.SkillId] = buff.SkillLevel;
    }
}

// Takes the buffs that she carries from the squad, and gives back what the members had of them before.
void RemoveAssistSkill(SchoolPlayerController& assist) {
    // Taking the list out empties it, so these buffs are given back only once.
    const auto members = std::exchange(buffsBefore, {});
    for (const KUIBuffNode& buff : assist.GetBuffLst()) {
        for (const auto& [girl, levels] : members) {
            if (!girl || girl->IsDead()) continue;
            // Removed first, then restored at the old level. If she carries skill 5 and a member
            // had it at level 2 before, the member ends with level 2; a member who did not have it
            // ends without it.
            girl->RemoveStateSkillEffect(buff.SkillId);
            if (const int* level = levels.Find(buff.SkillId)) girl->AddSkillState(buff.SkillId, *level);
        }
    }
}

// The parameters are values because the routine outlives its caller's frame. It waits until
// `state` has played past its end, and also goes on to `then` when the animator is gone. If the
// state is never reached it keeps waiting, which is why entrance and exit each have a time limit
// elsewhere.
Routine AfterAnimation(Ref<Animator> animator, std::string state, Callback<void()> then) {
    while (animator && !(animator->Current().Is(state) && animator->Current().share > 1)) co_await EndOfFrame();
    then();
}

// Plays her entrance or exit, during which she is unarmed and cannot act.
void Perform(SchoolPlayerController& girl, const std::string& state, Callback<void()> then) {
    girl.character->ChangeHeadAnimatorController(Def::GetPath(EntranceControllerId));
    girl.character->PlayAnimation(state);
    girl.character->HidenWeapon(true);
    // Her revive state is borrowed to keep her from acting, so each way out of a performance has
    // to call ReviveEnd: JoinFight, Retreat, or Tick when the entrance takes too long.
    girl.InRevive();
    if (GameMode::instance)
        GameMode::instance->Start(AfterAnimation(girl.character->animator(), state, std::move(then)));
}

void JoinFight(SchoolPlayerController& girl) {
    // End may come while her entrance still plays. This callback then arrives late and must not
    // arm a girl who is leaving.
    if (girl.fightingData->IsAssistEnd) return;
    girl.character->ChangeHeadAnimatorController();
    girl.character->HidenWeapon(false);
    girl.fightingData->ForceAutoFight = true;
    girl.ReviveEnd();
}

// The last step of her exit, run once through End's callback. Listeners of OnAssistEnd are told
// last, when she is already disabled.
void Retreat(SchoolPlayerController& girl) {
    girl.ReviveEnd();
    girl.character->HidenWeapon(false);
    if (const auto team = girl.Team()) team->SetMemberEnabled(girl.member, /*enabled=*/false, /*die=*/false);
    girl.character->DieHideLight();
    Events::Dispatch(Events::Type::OnAssistEnd, girl.character);
}

void Tick(const AssistData::FightData& data) {
    AssistData::UseTime += TickSeconds;
    const GirlRef girl = data->controller;
    // Also ends her when the game mode or her controller is gone, and returns before anything
    // below would use them.
    if (!GameMode::instance || !girl || AssistData::UseTime >= AssistData::MaxTime) {
        AssistData::End(data, /*isGameEnd=*/false);
        AssistData::UseTime = 0;
        return;
    }

    // The share of her time used, below 1 here. A MaxTime of 0 cannot reach this division, since
    // the check above has already ended her.
    const float used = AssistData::UseTime / AssistData::MaxTime;
    // Her entrance has overrun its share. With a MaxTime of 30 s she is freed after 4.8 s if she
    // is still in the revive state.
    if (used > MaxEntranceShare && girl->IsRevive()) {
        girl->ReviveEnd();
        girl->OnlineRecoveryNormalState();
    }
    if (UI_Fight::Ins) UI_Fight::Ins->SetSupportMask(used);
    girl->member->LeftAssistTimeRate = used;
}

std::shared_ptr<CardGroup> DebugGroup(const OfflineTeam& row) {
    // Four numbers are needed to create the weapon. A shorter row, or a card or weapon that cannot
    // be created, gives null, which AddDebugAssistData leaves out.
    if (row.Weapon.size() < 4) return nullptr;
    const auto card = ItemMgr::CreateItemAs<CharacterCard>(row.Genre, row.Detail, row.Particular, row.Level);
    const auto weapon = ItemMgr::CreateItemAs<WeaponItem>(row.Weapon[0], row.Weapon[1], row.Weapon[2], row.Weapon[3]);
    if (!card || !weapon) return nullptr;

    card->SetLevel(row.CCLevel);
    weapon->SetLevel(row.WeaponLevel);
    return std::make_shared<CardGroup>(card, weapon);
}
} // namespace

// ---- The store

void AssistData::SetData(std::shared_ptr<CardGroup> card, std::uint64_t roleId, std::string name, int headid) {
    // A null card clears the stored one, and `headid` is then dropped, as it is kept in the card
    // group itself.
    data = std::move(card);
    RoleId = roleId;
    Name = std::move(name);
    if (data) data->headframeId = headid;
}

std::shared_ptr<CardGroup> AssistData::AllocData() {
    const auto group = dataList.Alloc()->group;
    // A reused group still holds its last contents, so it is emptied before it is handed out.
    group->Clear();
    return group;
}

void AssistData::FreeAll() { dataList.FreeAll(); }

// Joins six numbers with dashes: a card 1, 2, 3, 1 of level 40 with breakthrough 2 gives
// "1-2-3-1-40-2". Without a card the answer is the text "NULL".
std::string AssistData::GetCardData() {
    if (!data || !data->MainCharacterCard) return "NULL";
    const CharacterCard& card = *data->MainCharacterCard;
    return Text::Format("{0}-{1}-{2}-{3}-{4}-{5}", card.G(), card.D(), card.P(), card.L(), card.Level(),
                        card.BreakthroughLevel());
}

int AssistData::GetCardAtk() { return data ? data->GetTotalAttack() : 0; }

// "NULL" means that there is no assist girl at all; four zeros mean that there is one, but no
// controller, damage record or entry for her tactical skill.
std::string AssistData::GetAssistDamageData() {
    if (!data || !fightingData) return "NULL";

    const GirlRef girl = fightingData->controller;
    const auto record = girl ? DamageStatistic::GetGirlInfoById(girl->Index()) : nullptr;
    const auto skill = record ? record->GetSkillInfo(data->MainCharacterCard->TacticalSkill()) : std::nullopt;
    if (!skill) return "0-0-0-0";
    return Text::Format("{0}-{1}-{2}-{3}", skill->castCount, record->skillDamage, record->fireCount,
                        record->weaponDamage);
}

bool AssistData::IsAssisting() {
    if (!fightingData) return false;
    if (fightingData->IsAssistBegin && !fightingData->IsAssistEnd) return true;
    // After End has set IsAssistEnd she still counts as assisting while her object is active, as
    // during her exit.
    return fightingData->controller && fightingData->controller->Object()->IsActive();
}

void AssistData::SetPlayerFightingData(FightData girl) {
    fightingData = std::move(girl);
    // Lets Begin run again for the new girl.
    isAssist = false;
}

void AssistData::SetDebugPlayerFightingData(FightData girl) { DebugFighintDataList.push_back(std::move(girl)); }

void AssistData::OnDestroy() {
    data = nullptr;
    fightingData = nullptr;
    RoleId = 0;
    isAssist = false;
    DebugFighintDataList.clear();
    buffsBefore.clear();
    Timer::Delete(std::exchange(timerId, 0));
    FreeAll();
}

// ---- Her appearance

void AssistData::Begin() { Begin(fightingData, /*isDebug=*/false); }

// Does nothing without a squad or controller, for a girl who has already ended, or while isAssist
// is set.
void AssistData::Begin(const FightData& girl, bool isDebug) {
    const auto team = Fight::GetLocalTeam();
    if (!team || !girl || !girl->controller || girl->IsAssistEnd || isAssist) return;
    RememberBuffs(*team);
    isAssist = true;

    const GirlRef assist = girl->controller;
    team->SetMemberEnabled(assist->member, /*enabled=*/true, /*die=*/false);
    assist->Object()->SetParent(team->leader->Object()->Parent());
    assist->member->isAssisting = true;
    girl->IsAssistBegin = true;
    Perform(*assist, "online_revive", {assist, [assist] { JoinFight(*assist); }});

    // UseTime and timerId exist once and belong to the main girl, so a debug girl must not restart
    // them. The timer's callback holds its own copy of `girl`, which keeps her data alive while it
    // runs.
    if (!isDebug) {
        Timer::Delete(timerId);
        UseTime = 0;
        timerId = Timer::Add(TickSeconds, TickSeconds, [girl] { Tick(girl); });
    }

    assist->DamageCom()->InitGirlSkill(team.get(), girl.get());
    GameMode::ApplySpecialSkills(*assist->member);
    assist->AddSkillState(EntranceSkillId, 1);
    LevelSound::Ins().PlayAssistGirlVoice(assist);
}

void AssistData::End() {
    End(fightingData, /*isGameEnd=*/true);
    for (const FightData& girl : std::exchange(DebugFighintDataList, {})) End(girl, /*isGameEnd=*/true);
}

void AssistData::End(const FightData& girl, bool isGameEnd) {
    if (!girl || girl->IsAssistEnd) return;
    // Set before anything else, so that a further End returns at once and a late JoinFight does
    // nothing.
    girl->IsAssistEnd = true;
    // Ending a debug girl must not stop the main girl's timer.
    if (girl == fightingData) Timer::Delete(std::exchange(timerId, 0));
    if (UI_Fight::Ins) UI_Fight::Ins->SetSupportDisable();

    const GirlRef assist = girl->controller;
    if (!assist || !girl->IsAssistBegin) return; // she has never been shown
    assist->member->isAssisting = false;
    assist->RemoveFrozen();
    assist->RemoveParalysis();
    assist->RemoveStun();
    assist->RemoveChaos();
    assist->RemoveVoodoo();
    assist->AddSkillState(EntranceSkillId, 1);

    // Both the animation's end and the timer below may call this. The copies share one flag, so
    // whichever comes first makes her retreat and the other does nothing.
    const Callback<void()> retreatOnce(assist, [assist, isGone = std::make_shared<bool>(false)] {
        if (!std::exchange(*isGone, true)) Retreat(*assist);
    });
    Perform(*assist, "ty_exchange_out", retreatOnce);
    if (!isGameEnd) Timer::Add(MaxExitSeconds, retreatOnce);

    GameMode::RemoveGirlFromTrigger(girl->Index);
    RemoveAssistSkill(*assist);
}

// ---- Debug assists

void AssistData::AddDebugAssistData() {
    if (!OpenDebugAssist) return;
    DebugAssistList.clear();
    DebugFighintDataList.clear();

    const auto rows = CsvFile::Load<OfflineTeam>("team.txt", 1);
    for (std::size_t i = FirstDebugRow; i < rows.size(); ++i)
        if (const auto group = DebugGroup(*rows[i])) DebugAssistList.push_back(group);

    const int count = static_cast<int>(DebugAssistList.size());
    // Shuffles by swapping each entry with a random one. The upper bound has to be exclusive, as
    // `count` itself lies past the end.
    for (int i = 0; i < count; ++i) std::swap(DebugAssistList[i], DebugAssistList[Random::Int(0, count)]);
    for (const auto& group : DebugAssistList) SingleFighting::Ins->AddAssistData(group, /*isDebug=*/true);
}

// Finds the first girl who has not begun, or null when all have come. Begin marks her, so the next
// call moves on to the one after.
AssistData::FightData AssistData::GetNextDebugFightingData() {
    const auto next = std::ranges::find(DebugFighintDataList, false, &PlayerFightingData::IsAssistBegin);
    return next == DebugFighintDataList.end() ? nullptr : *next;
}

void AssistData::CallDebugAssist(Vec3 pos) {
    const FightData girl = GetNextDebugFightingData();
    if (!girl || !girl->controller) return;

    Begin(girl, /*isDebug=*/true);
    isAssist = false; // further girls may follow
    // Set after Begin, which gives her a new parent.
    girl->controller->Object()->SetPosition(pos);
}
} // namespace Game
