/*
 * Registers the skill records for reflection, declares what the columns of the skill tables refer
 * to, and works out values that depend on a level or an aim. The table declarations are constants
 * in an unnamed namespace, so they act by being constructed, not by being called. A skill gets its
 * state effect through GameConfig on first use and keeps it; the effect splits its level list on
 * first use and keeps the result. Neither cache is refreshed when the column behind it changes.
 */
#include "game/config/records/Skills.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "game/config/GameConfig.h"
#include "game/config/tables/ContentNames.h"

REGISTER(Game::FightSkillBaseInfo, Game::FightSkillGroupInfo, Game::AutoSkillBaseInfo, Game::BlinkBaseInfo,
         Game::MoveBaseInfo, Game::RangeDamageBaseInfo, Game::StateEffect, Game::FloatingSize,
         Game::SkillEnchantConfigInfo, SkillAimCfg, BulletStormCfg, CutInExpression, Game::ResistanceInfo,
         Game::ChangeDamageBySelfBuffInfo)
REGISTER_AS(Game::SkillEffectFilterConfig, "Game.SkillEffectFilter.SkillEffectFilterConfig")
REGISTER_AS(Game::SkillEffPreloadLevelEffs, "Game.SkillEffPreload.LevelEffs")

// What the tables name.
namespace {
using Engine::TypeOf;
using Game::ContentNames, Game::ContentTable, Game::Names;

const ContentNames skills("Setting/Skill/FightSkill.txt",
                          {{"StateEffID", Names::Row("Skill/StateEff.txt", "StateEffID")},
                           {"CameraShakeId", Names::Row("Feature/CameraShake.txt")},
                           {"CastSound", Names::SoundEvent},
                           {"Icon", Names::Sprite},
                           {"BuffIcon", Names::Sprite}});
const ContentNames aims("Setting/Skill/FightSkillAim.txt", {{"SkillId", Names::Skill}});
const ContentNames automatic("Setting/Skill/AutoSkill.txt", {{"CastSkillId", Names::Skill}});
const ContentNames enchantments("Setting/Skill/SkillEnchant.txt",
                                {{"ClassName", Names::Row("Skill/Enchant/Weapons.json", "")}});
const ContentNames groups("Setting/Skill/Group.txt", {{"Skills", Names::Skill}});
// The pattern captures what stands before the first comma, so "a/b,3" yields "a/b" as the prefab.
const ContentNames loadedEarly("Setting/Skill/SkillEffPreload.txt",
                               {{"MapId", Names::Map}, {"EffPath", Names::Prefab, R"(^([^,]+))"}});
// Ties the file to its record type; unlike the ContentNames paths, this one is written without
// "Setting/".
const ContentTable filters("Skill/SkillEffectFilter.txt", &TypeOf<Game::SkillEffectFilterConfig>, "GameQuality");
const ContentNames ranges("Setting/Skill/RangeDamage.txt",
                          {{"HitEff", Names::Prefab}, {"PositionEff", Names::Prefab}, {"HitAudio", Names::SoundEvent}});
const ContentNames stateEffects("Setting/Skill/StateEff.txt",
                                {{"StateEff", Names::Prefab}, {"EffSocket", Names::Bone}});
const ContentNames patterns("Setting/Skill/BulletStorm.txt",
                            {{"BulletSkillId", Names::Skill},
                             {"GroupDelay", Names::Between(0.01, 1000), "", /*isNeeded=*/true}});
} // namespace

namespace Game {
// Fills the member that StateEff and GetStateEffLevel read, so both call this first and go on only
// if it is not null.
std::shared_ptr<StateEffect> FightSkillBaseInfo::stateEffectInf() {
    // Only a found row is kept: after a null result the next call asks again. An id of 0 or below
    // is not looked up.
    if (!stateEffect && StateEffID > 0) stateEffect = GameConfig::GetStateEffectInfo(StateEffID);
    return stateEffect;
}

std::string FightSkillBaseInfo::StateEff() { return stateEffectInf() ? stateEffect->StateEff : ""; }

std::string FightSkillBaseInfo::GetStateEffLevel(int level) {
    if (!stateEffectInf()) return "";

    const std::string path = stateEffect->GetEffectByLevel(level);
    // Falls back to the plain effect if no level is reached, and also if the reached entry has an
    // empty path.
    return path.empty() ? stateEffect->StateEff : path;
}

const std::string& StateEffect::GetAudio(EPawnMeshMaterialType type) const {
    const std::string* const sounds[] = {&Audio0, &Audio1, &Audio2, &Audio3, &Audio4};
    const auto index = static_cast<std::size_t>(type);
    // The material's number is the index, so EPMMT_LIFE to EPMMT_CLEAN take Audio0 to Audio4.
    // EPMMT_INVALID is 5 and falls back to Audio0; a negative number turns into a huge unsigned
    // one and does the same.
    return *sounds[index < std::size(sounds) ? index : 0];
}

const std::vector<StateEffect::Effect>& StateEffect::GetEffectList() {
    using namespace Engine::Text;
    // An empty list counts as not yet split, so a StateEffList without usable entries is split
    // again at each call.
    if (!effects.empty()) return effects;

    for (const std::string_view group : Pieces(StateEffList, ";")) {
        const auto levelAndPath = Pieces(group, ",");
        // Entries without a comma-separated path are skipped, and a level that cannot be read
        // counts as 0.
        if (levelAndPath.size() >= 2)
            effects.push_back({Try<int>(levelAndPath[0]).value_or(0), std::string(levelAndPath[1])});
    }
    return effects;
}

std::string StateEffect::GetEffectByLevel(int level) {
    const std::vector<Effect>& list = GetEffectList();
    // Searches from the back, so the list must be in ascending order of level for the highest
    // reached one to win. With "1,a;3,b;5,c", level 4 gives b and level 0 gives nothing.
    const auto found = std::find_if(list.rbegin(), list.rend(), [&](const Effect& one) { return one.Level <= level; });
    return found == list.rend() ? "" : found->Path;
}
} // namespace Game

bool SkillAimCfg::CanDrag() const {
    return AimType != ESkillAimType::Buff && AimType != ESkillAimType::Directional && AimType != ESkillAimType::Place;
}

float SkillAimCfg::Radius() const {
    if (AimArgs.empty()) return 0;
    // Only a line with both arguments needs the corner computed below; otherwise the first
    // argument is the radius.
    if (AimType != ESkillAimType::Line || AimArgs.size() < 2) return AimArgs[0];

    const float length = AimArgs[0];
    const float width = AimArgs[1];
    // The farthest point is a far corner, half the width off the axis; 0.25 is that half squared.
    // Length 3 and width 8 give the root of 9 + 16, which is 5.
    return Engine::Sqrt(length * length + 0.25f * (width * width));
}

float SkillAimCfg::AutoRadius() const {
    constexpr float MarginMetres = 0.5f;
    if (AimArgs.empty()) return 0;
    // Stays half a metre inside the reach: 6 becomes 5.5. A reach of 0.5 or less is kept whole,
    // since the margin would leave nothing of it.
    return AimArgs[0] > MarginMetres ? AimArgs[0] - MarginMetres : AimArgs[0];
}

int SkillAimCfg::GetReplaceTime(int level) const {
    if (ReplaceTime.empty()) return 0;
    // Levels count from 1. With {10, 20, 30}, level 2 gives 20, while level 5 and also level 0
    // give the last entry, 30.
    return level >= 1 && level <= std::ssize(ReplaceTime) ? ReplaceTime[level - 1] : ReplaceTime.back();
}
