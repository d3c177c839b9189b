/*
 * Decides by graphics quality whether a skill effect may be shown. Reset loads the row for the
 * current quality and splits its name lists; SkillHandle then checks an effect against the lists
 * and the limit. Online and offline fights have separate counters and limits, chosen anew at each
 * call.
 */
#include "game/combat/skills/SkillEffectFilter.h"
#include "game/config/records/Skills.h"
#include "game/config/settings/GameSetting.h"
#include "game/config/tables/CsvFile.h"
#include "game/online/FightConfig.h"

namespace Game {
namespace {
using Online::FightConfig;

std::vector<std::string> Fragments(std::string_view list) {
    // Empty pieces must go: an empty fragment is found in every name, so "a,,b" would match all
    // effects.
    return Engine::Text::Split(list, ",", Engine::Text::Empty::Drop);
}

bool ContainsAny(std::string_view name, const std::vector<std::string>& fragments) {
    return std::ranges::any_of(fragments, [&](const std::string& part) { return name.find(part) != name.npos; });
}
} // namespace

SkillEffectFilter& SkillEffectFilter::ins() {
    static SkillEffectFilter filter;
    return filter;
}

void SkillEffectFilter::Reset() {
    // Without a row for the quality, both lists are empty and the maximum is 0, so SkillHandle
    // refuses everything.
    const auto configs = CsvFile::Load<int, SkillEffectFilterConfig>("Skill/SkillEffectFilter.txt", "GameQuality", 2);
    configNow = configs.Get(GameSetting::Instance().GameQualitySetting());

    listNotOptimizeEffName = Fragments(configNow ? configNow->NoOptimizeEffName : "");
    listOnlineFilterEffNames = Fragments(configNow ? configNow->OnlineFilterEffName : "");
    singleEffCountNow = 0;
    onlineEffCountNow = 0;
}

bool SkillEffectFilter::SkillHandle(std::string_view effName) {
    // Comes first, so an exempt effect passes despite the online list and a full count, and isn't
    // counted.
    if (IsNotOptimizeContainsThis(effName)) {
        Show("--------------------------无条件释放：" + std::string(effName));
        return true;
    }

    if (FightConfig::IsOnline() && IsFilterContainsThis(effName)) {
        Show("特效名在屏蔽库内，不允许释放：" + std::string(effName));
        return false;
    }

    if (GetEffectCountNow() >= GetEffectCountMax()) {
        Show("特效超出上限，不显示该特效");
        return false;
    }

    AddEffectCount();
    return true;
}

int& SkillEffectFilter::Count() { return FightConfig::IsOnline() ? onlineEffCountNow : singleEffCountNow; }

int SkillEffectFilter::GetEffectCountNow() const {
    return FightConfig::IsOnline() ? onlineEffCountNow : singleEffCountNow;
}

int SkillEffectFilter::GetEffectCountMax() const {
    if (!configNow) return 0;
    return FightConfig::IsOnline() ? configNow->OnlineEffMaxCount : configNow->SingleEffMaxCount;
}

// Stays within 0 and the current maximum, so surplus calls don't accumulate.
void SkillEffectFilter::AddEffectCount() { Count() = std::min(Count() + 1, GetEffectCountMax()); }

void SkillEffectFilter::DelEffectCount() { Count() = std::max(Count() - 1, 0); }

bool SkillEffectFilter::IsNotOptimizeContainsThis(std::string_view effName) const {
    return ContainsAny(effName, listNotOptimizeEffName);
}

bool SkillEffectFilter::IsFilterContainsThis(std::string_view effName) const {
    return ContainsAny(effName, listOnlineFilterEffNames);
}

void SkillEffectFilter::Show(std::string_view msg) {
    if (showLog) Logger::Warn("{0}", msg);
}
} // namespace Game
