/*
 * Turns the challenge rules of chapter levels into lists that callers can query and into skill
 * states on units. Initialize fills two maps that the whole file shares, and each query finds its
 * row by chapter, index and difficulty and parses the row's text anew. The functions that put
 * buffs on a unit read GameMode::challengeAttr and GameMode::challengeHideEff instead of the
 * tables, so those must be set before a unit is passed in. LevelAttr is independent of the tables:
 * it waits for the game-start event and then hands its aiming ranges to the team.
 */
#include "game/fight/level/LevelChallenge.h"
#include "core/Logger.h"
#include "core/events/GameEvent.h"
#include "engine/reflect/Register.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/records/Levels.h"
#include "game/config/tables/CsvFile.h"
#include "game/config/tables/TableChecks.h"
#include "game/fight/auto/AutoController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamMember.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
REGISTER(LevelChallenge, LevelAttr, HideMonsterEffect)

namespace {
OrderedMap<int, std::shared_ptr<ChapterChallengeLimitInfo>> ChallengeCfg;
OrderedMap<int, std::shared_ptr<ChallengeMonPoint>> challengeMonPointCfg;

// Packs the three numbers into separate bits, so index must stay below 4096 and diff below 1024,
// or they spill into the next field. Chapter 3, index 2, diff 1 gives 12582912 + 2048 + 1 =
// 12584961.
int KeyOf(int chapter, int index, int diff) { return chapter << 22 | index << 10 | diff; }

// The value of TypeCount serves as the number of enumerators before it. That holds only while
// those count up from 0 without gaps.
std::span<const Enumerator> Limits() {
    const auto all = DescribeEnumerators(static_cast<emChallengeLimit*>(nullptr));
    return all.first(static_cast<std::size_t>(emChallengeLimit::TypeCount));
}

// The result of the search is used without a test, so the name must be one of Limits(). GetLimit
// meets this because its names come from AddLimit, which takes them from there.
std::int64_t NumberOfLimit(std::string_view name) {
    return std::ranges::find(Limits(), name, &Enumerator::name)->value;
}

// The limit's name decides how its value is read: a name that starts with "Appoint" takes an item,
// one that ends with "Buff" a skill, and the rest a plain number. A new enumerator therefore gets
// its parsing from its spelling.
void AddLimit(ChallengeAttribute& rules, const Enumerator& limit, const std::string& value) {
    const std::string name(limit.name);
    if (name.starts_with("Appoint")) {
        auto item = Utils::String2Arr<int>(value, '-');
        if (item.size() < 4) throw Error(Text::Format("{0}: \"{1}\" is not an item template.", name, value));
        // Only the first four numbers are kept, so "1-2-3-4-5" becomes {1, 2, 3, 4}. The text
        // stored in Appoint below stays whole.
        item.resize(4);
        rules._Appoint[name].push_back(std::move(item));
        rules.Appoint[name].push_back(value);
    } else if (name.ends_with("Buff")) {
        // "2005L3" gives {2005, 3}. "2005" gives {2005}, for which LevelOf later supplies level 1.
        auto skill = Utils::String2Arr<int>(value, 'L');
        if (skill.empty()) throw Error(name + " names no skill.");
        rules.Buff[static_cast<emChallengeLimit>(limit.value)].push_back(std::move(skill));
    } else {
        rules.Attr[name].push_back(Text::To<int>(value));
    }
}

int LevelOf(const std::vector<int>& skill) { return skill.size() > 1 ? skill[1] : 1; }

void AddBuffs(DamageCompent& unit, const ChallengeAttribute& rules, emChallengeLimit kind) {
    if (const auto* skills = rules.Buff.Find(kind))
        for (const std::vector<int>& skill : *skills) unit.AddSkillState(skill[0], LevelOf(skill), &unit);
}
} // namespace

// Works from the end of the text, since each cut reads everything after its mark as one number.
// For "3001L2M101" the first cut takes 101 and leaves "3001L2", the second takes 2 and leaves
// "3001". Cutting at L first would try to read "2M101" as a number. A missing mark leaves the
// field's default.
HideMonsterEffect HideMonsterEffect::Parse(std::string_view text) {
    HideMonsterEffect effect;
    const auto cutOff = [&](char mark, int& value) {
        const std::size_t at = text.find(mark);
        if (at == text.npos) return;
        value = Text::To<int>(text.substr(at + 1));
        text = text.substr(0, at);
    };
    cutOff('M', effect.monId);
    cutOff('L', effect.level);
    effect.SkillId = Text::To<int>(text);
    return effect;
}

// Only reports. The row stays loaded, and GetChallengeAttribute passes over an unknown name
// because it looks up the known ones.
static void CheckLimits(ChapterChallengeLimitInfo& row) {
    for (const auto& [name, values] : row.LimitParam())
        if (std::ranges::find(Limits(), name, &Enumerator::name) == Limits().end())
            Logger::Error("Map/Chapter.txt: there is no limit \"{0}\"", name);
}

void LevelChallenge::Initialize() {
    ChallengeCfg.clear();
    for (const auto& row : CsvFile::Load<ChapterChallengeLimitInfo>("Map/Chapter.txt", 2)) {
        // If two rows share chapter, index and difficulty, the later one replaces the earlier.
        ChallengeCfg[KeyOf(row->Chapter, row->Index, row->Difficult)] = row;
        if (TableChecks::areOn) CheckLimits(*row);
    }
    challengeMonPointCfg =
        CsvFile::Load<int, ChallengeMonPoint>("Activities/ChallengeTower/ChallengeTowerMonPoint.txt", "ID", 2);
}

std::shared_ptr<ChapterChallengeLimitInfo> LevelChallenge::GetInfoByCID(int chapter, int index, int diff) {
    return ChallengeCfg.Get(KeyOf(chapter, index, diff));
}

// Builds a new object on each call, so changing the result does not touch the table's row. A value
// that AddLimit rejects throws out of here and out of GetLimit.
std::shared_ptr<ChallengeAttribute> LevelChallenge::GetChallengeAttribute(int chapter, int index, int diff) {
    const auto row = GetInfoByCID(chapter, index, diff);
    if (!row) return nullptr;

    const auto rules = std::make_shared<ChallengeAttribute>();
    for (const Enumerator& limit : Limits())
        if (const auto* values = row->LimitParam().Find(limit.name))
            for (const std::string& value : *values) AddLimit(*rules, limit, value);
    return rules;
}

// Returns null both for a level without a row and for a row without a usable effect; texts whose
// skill is 0 are dropped.
std::optional<HideMonsterEffects> LevelChallenge::GetHideEffects(int chapter, int index, int diff) {
    const auto row = GetInfoByCID(chapter, index, diff);
    if (!row) return std::nullopt;

    HideMonsterEffects effects;
    for (const std::string& text : row->HideParam.Get("MonsterBuff"))
        if (const auto effect = HideMonsterEffect::Parse(text); effect.SkillId != 0)
            effects.push_back(std::make_shared<HideMonsterEffect>(effect));
    return effects.empty() ? std::nullopt : std::optional(std::move(effects));
}

// Lists buffs first, then plain numbers, then items. A row without limits gives an empty list, not
// null. A number 30 under a limit whose value is 4 becomes "4_30".
std::optional<std::vector<std::string>> LevelChallenge::GetLimit(int chapter, int index, int diff) {
    const auto rules = GetChallengeAttribute(chapter, index, diff);
    if (!rules) return std::nullopt;

    std::vector<std::string> limits;
    for (const auto& [kind, skills] : rules->Buff)
        for (const auto& skill : skills)
            limits.push_back(Text::Format("{0}_{1}L{2}", static_cast<int>(kind), skill[0], LevelOf(skill)));
    for (const auto& [name, values] : rules->Attr)
        for (const int value : values) limits.push_back(Text::Format("{0}_{1}", NumberOfLimit(name), value));
    for (const auto& [name, items] : rules->Appoint)
        for (const std::string& item : items) limits.push_back(Text::Format("{0}_{1}", NumberOfLimit(name), item));
    return limits;
}

std::optional<std::vector<int>> LevelChallenge::GetAttrData(const std::string& key,
                                                            const std::shared_ptr<ChallengeAttribute>& attribute) {
    const auto* values = attribute ? attribute->Attr.Find(key) : nullptr;
    return values ? std::optional(*values) : std::nullopt;
}

std::optional<std::vector<std::string>>
LevelChallenge::GetAppointData(const std::string& key, const std::shared_ptr<ChallengeAttribute>& attribute) {
    const auto* items = attribute ? attribute->Appoint.Find(key) : nullptr;
    return items ? std::optional(*items) : std::nullopt;
}

int LevelChallenge::GetMonPoint(int monId) {
    const auto row = challengeMonPointCfg.Get(monId);
    return row ? row->Point : 0;
}

// The controller decides between the team's and the monsters' buffs, while the general kind goes
// on every unit passed in. Nothing records that a unit was served, so a second call adds the
// states again.
void LevelChallenge::ChallengeModeBuffTakeEffect(DamageCompent& unit) {
    const auto rules = GameMode::challengeAttr;
    if (!rules) return;

    if (unit.Controller.As<SchoolPlayerController>()) AddBuffs(unit, *rules, emChallengeLimit::TeamBuff);
    if (unit.Controller.As<SchoolAIController>()) AddBuffs(unit, *rules, emChallengeLimit::MonsterBuff);
    AddBuffs(unit, *rules, emChallengeLimit::Buff);
}

// The unit's kind is not checked, so an effect with monId 0 goes on whatever unit the caller
// passes.
void LevelChallenge::ChallengeHideEffective(DamageCompent& unit) {
    for (const auto& effect : GameMode::challengeHideEff.value_or(HideMonsterEffects()))
        if (effect && effect->SkillId != 0 && (effect->monId == 0 || effect->monId == unit.MonsterTemplateId()))
            unit.AddSkillState(effect->SkillId, effect->level, &unit);
}

void LevelAttr::SetAimRanges(float radius, float radiusDist, float safeDistance) {
    // The square is stored: a distance of 5 gives 25.
    if (safeDistance > 0) AutoController::SafeDis = safeDistance * safeDistance;

    // The fight data keeps the values for the next time that the girl works out her ranges.
    Fight::Ins->ForeachTeamMember([&](TeamMember& girl) {
        // A girl without a controller is skipped entirely, so her fight data keeps its old ranges
        // too.
        if (!girl.playerController) return;
        if (radius > 0) {
            girl.playerController->SetAutoAttackRadius(radius);
            girl.data->AutoAttackRadius = radius;
        }
        if (radiusDist > 0) {
            girl.playerController->AutoAttackRadiusDist = radiusDist;
            girl.data->AutoAttackRadiusDist = radiusDist;
        }
    });
}

// The switch and the ranges are read when the event arrives, so they can still be changed between
// creation and the start of the game.
void LevelAttr::Intialize(const EventArguments&) {
    if (setPlayerAutoAimRange) SetAimRanges(autoAttackRadius, AutoAttackRadiusDist, SafeDistence);
}

void LevelAttr::Created() { GlobalEvent::add(eEventName::OnNotifyGameStart, {this, &LevelAttr::Intialize}); }

// Must name the same object and method as Created, or the event would keep a handler to a
// destroyed component.
void LevelAttr::Destroyed() { GlobalEvent::remove(eEventName::OnNotifyGameStart, {this, &LevelAttr::Intialize}); }
} // namespace Game
