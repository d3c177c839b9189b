/*
 * Answers the fight screen's questions about the local squad, mostly by looking up the live team
 * or its leader at each call, so a missing girl or leader gives null, false or 0. Beside that it
 * keeps a stored record for each girl who is not an assist girl. Create builds the records in
 * member order, and ReflashGirlInfo and ClearGirlInfo later change one slot without moving the
 * others. A girl's fighting data points to the same record object as the screen's list, and
 * CloseGaps compares the two pointers to find places whose girl has changed.
 */
#include "game/fight/level/SingleUIInterface.h"
#include "engine/reflect/Register.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SkillData.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/overlay/HUD_Hp.h"
#include "game/hud/screen/UI_Fight.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
REGISTER(SingleUIInterface)

namespace {
// Returns -1 unless her passive skill summons.
float SummonCooldown(const PlayerFightingData& girl) {
    if (girl.PassiveSkillType != EPassiveSkillType::Summon) return -1;

    const int level = girl.mainCard->PassiveSkillLevel;
    const auto magic = DamageConfig::Instance->GetSkillMagic(girl.PassiveSkillId, level);
    // A cooldown above 0 on the skill's magic wins; if there is no magic or it says 0, the skill
    // table's value is used.
    return magic && magic->CDTime() > 0 ? magic->CDTime() : SkillData::GetSkillCD(girl.PassiveSkillId, level);
}

// Gives the girl a new record and returns it.
GirlInfoPtr NewRecord(PlayerFightingData& girl) {
    const auto record = std::make_shared<GirlInfo>();
    record->girlId = girl.GirlID;
    record->level = girl.GirlLevel;
    record->startHp = girl.baseHitPoint;
    record->maxCdTime = DamageConfig::Instance->SwitchGirlCD;
    record->mainCard = girl.mainCard;
    record->weapon = girl.Weapon;
    record->skills = {girl.tacticalSkill1, girl.tacticalSkill2};
    record->isPet = girl.IsPet;
    record->isAssist = girl.IsAssist;
    record->attributeType = girl.attributeType;
    record->maxSkillTime = SummonCooldown(girl);
    // The girl and the screen share this one object. Replacing it on one side only would make
    // CloseGaps take the place for a changed one.
    girl.girlInfo = record;
    return record;
}

// Returns null for an index outside the squad, which is what ends the loops that count up from 0.
// An empty member or controller ends them too.
Ref<SchoolPlayerController> GirlAt(int index) {
    const auto team = Fight::GetLocalTeam();
    const auto member = team && index >= 0 && index < team->memberCount() ? team->members[index] : nullptr;
    return member ? member->playerController : nullptr;
}

std::shared_ptr<WeaponItem> LeaderWeapon() {
    const auto leader = Fight::GetLocalLeader();
    return leader ? leader->CurrWeapon() : nullptr;
}
} // namespace

std::shared_ptr<SingleUIInterface> SingleUIInterface::Create() {
    const auto created = std::make_shared<SingleUIInterface>();
    Current = created;

    // An assist girl gets a hit point bar instead of a record. As such girls stand last, skipping
    // them leaves record i matching member i.
    for (int i = 0; const auto girl = GirlAt(i); ++i) {
        if (!girl->fightingData->IsAssist)
            created->AddGirlInfo(NewRecord(*girl->fightingData));
        else if (HUD_Hp::ins)
            HUD_Hp::ins->InitAssistHp(i);
    }
    // Comes after the loop, so that record 0 exists by the time it is made current.
    created->SetCurFightGirlIdx(0);
    return created;
}

void SingleUIInterface::ReflashGirlInfo(int index, const std::shared_ptr<PlayerFightingData>& data) {
    if (!data || index < 0) return;

    // An index past the end appends at the end, whatever its size: with two records, both 2 and 5
    // create record 2.
    if (index < GetGirlsCount())
        girls[index] = NewRecord(*data);
    else
        AddGirlInfo(NewRecord(*data));
}

void SingleUIInterface::ClearGirlInfo(int index) {
    // The slot is emptied, not erased, so the records behind it keep their indices. Whoever reads
    // the list must therefore expect null entries.
    if (index >= 0 && index < GetGirlsCount()) girls[index] = nullptr;
}

// Reads girl.girlInfo, so the record has to be renewed before this is called.
static void ShowAt(int place, const PlayerFightingData& girl) {
    if (!UI_Fight::Ins) return;

    UI_Fight::Ins->SetSkill(girl.girlInfo, place);
    UI_Fight::Ins->ChangeGirl(girl.GirlID, static_cast<int>(girl.attributeType), place);
}

// Walks over the records, not the members, so that places left over at the end are emptied too. If
// A leaves A, B, C, place 0 gets a new record for B, place 1 one for C, and place 2 is cleared and
// hidden.
void SingleUIInterface::CloseGaps() {
    // The cast gives null when the current interface is of another kind, and then there are no
    // records to move.
    const auto records = std::dynamic_pointer_cast<SingleUIInterface>(Current);
    const auto team = Fight::GetLocalTeam();
    if (!records || !team) return;

    for (int place = 0; place < records->GetGirlsCount(); ++place) {
        const auto member = team->GetMember(place);
        // An assist girl who has moved up to this place counts as nobody, since she must not get a
        // record.
        const auto data = member && !member->data->IsAssist ? member->data : nullptr;
        // A girl who kept her place also keeps her record; a new one would lose whatever the old
        // one had gathered during the fight.
        if (data && data->girlInfo == records->girls[place]) continue;

        if (data) {
            records->ReflashGirlInfo(place, data);
            ShowAt(place, *data);
            // A dead girl can still be a member. Her first tactical skill is banned after ShowAt
            // has put it at its new place.
            if (member->IsDead() && data->tacticalSkill1) UI_FightProxy::BanSkillByID(data->tacticalSkill1->skillId);
        } else {
            records->ClearGirlInfo(place);
            if (!UI_Fight::Ins) continue;
            UI_Fight::Ins->RemoveSkill(place);
            UI_Fight::Ins->HideGirl(place);
        }
    }
}

Ref<SchoolPlayerController> SingleUIInterface::GetController() const { return Fight::GetLocalLeader(); }

Ref<SchoolPlayerController> SingleUIInterface::GetSkillOwner(int skillid) const {
    // An id of 0 or below stands for no skill and must not match a girl.
    if (skillid <= 0) return nullptr;

    for (int i = 0; const auto girl = GirlAt(i); ++i)
        if (const auto& skill = girl->fightingData->tacticalSkill1; skill && skill->skillId == skillid) return girl;
    return nullptr;
}

Ref<SceneObject> SingleUIInterface::GetNearestEnemyInRange(float dis) {
    if (!me) return nullptr;
    ScratchComs found;
    DamageCompentList::Instance().OverlapSphere(*found, me->Position(), dis);

    Ref<SceneObject> nearest;
    float least = std::numeric_limits<float>::max();
    // The sphere query has applied the range already, so the loop just keeps the smallest
    // distance. With enemies at 8 and then 6, the second replaces the first; at equal distances
    // the one found first stays.
    for (const auto& unit : *found) {
        // Units of other camps, such as hostages, are passed over, as are those without a
        // controller, whose position could not be read.
        if (unit->CharacterCamp != ECharacterCamp::ECP_Enemy || !unit->Controller) continue;
        const float distance = Utils::SqrDistance(me->Position(), unit->Controller->Object()->Position());
        if (distance >= least) continue;
        least = distance;
        nearest = unit->Controller->Object();
    }
    return nearest;
}

Ref<SceneObject> SingleUIInterface::GetEnemyInRange(float dis) { return GetNearestEnemyInRange(dis); }

bool SingleUIInterface::HasEnemyInRange(float dis) { return static_cast<bool>(GetNearestEnemyInRange(dis)); }

// The monster id is ignored: an enemy of any kind in range counts.
bool SingleUIInterface::HasEnemyInRange(std::uint32_t, float dis) { return HasEnemyInRange(dis); }

float SingleUIInterface::GetWeaponAmmoRate() {
    const float capacity = GetWeaponMaxAmmo();
    // The getters return floats, so 12 rounds of 30 give 0.4, not 0. The check avoids a division
    // by zero without a weapon.
    return capacity > 0 ? GetWeaponCurrAmmo() / capacity : 0;
}

float SingleUIInterface::GetWeaponMaxAmmo() {
    const auto weapon = LeaderWeapon();
    return weapon ? static_cast<float>(weapon->MaxAmmo) : 0;
}

float SingleUIInterface::GetWeaponCurrAmmo() {
    const auto weapon = LeaderWeapon();
    return weapon ? static_cast<float>(weapon->CurrentAmmo) : 0;
}

float SingleUIInterface::GetSkillEnergyRate() { return SingleFighting::GetSkillEnergyRate(); }

void SingleUIInterface::UseSkillEnergy(int spendEnergy) { SingleFighting::UseSkillEnergy(spendEnergy); }

bool SingleUIInterface::IsForbiddenSkill(int skillid) {
    // The move skill is exempt, so it is never forbidden here. For other skills the state of the
    // girl who owns the skill decides, not that of the leader, and a skill without an owner is
    // allowed.
    const auto owner = skillid == SingleFighting::MoveSkillId ? nullptr : GetSkillOwner(skillid);
    return owner && owner->HasSpecialState(emSpecialState::ForbiddenSkill);
}

bool SingleUIInterface::IsFighting() { return GameMode::IsBegin() && !GameMode::IsEnd(); }

Ref<SceneObject> SingleUIInterface::GetGirlTransform(int girlIdx) {
    const auto girl = GirlAt(girlIdx);
    return girl ? girl->Object() : nullptr;
}

bool SingleUIInterface::IsGirlHide(int girlIdx) {
    const auto girl = GirlAt(girlIdx);
    return girl && (girl->IsHide || girl->isHideRender);
}

bool SingleUIInterface::IsGirlAlive(int girlIdx) {
    const auto girl = GirlAt(girlIdx);
    return girl && girl->IsAlive();
}

float SingleUIInterface::GetHpRate(int girlIdx) {
    const auto girl = GirlAt(girlIdx);
    // A maximum below 1 would make the division meaningless, so such a girl counts as empty.
    if (!girl || girl->MaxHitPoint() < 1) return 0;
    return static_cast<float>(girl->CurrHitPoint()) / static_cast<float>(girl->MaxHitPoint());
}

// Asks the leader about the girl at `index`, so without a leader this is 0 even where GetHpRate
// would find her.
float SingleUIInterface::GetHpPer(int index) {
    const auto leader = GetController();
    return leader ? leader->GetGirlHpPer(index) : 0;
}

float SingleUIInterface::GetMpPer(int index) {
    const auto leader = GetController();
    return leader ? leader->GetGirlSkillEnergyPer(index) : 0;
}
} // namespace Game
