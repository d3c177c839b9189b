#include "game/config/records/Bullets.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/config/GameConfig.h"
#include "game/config/tables/ContentNames.h"
#include "game/config/tables/Parser.h"
#include <algorithm>

REGISTER(Game::BombingBaseInfo, Game::BombingCustomPosInfo, Game::CustomBulletMove, Game::BulletEffectInfo,
         Game::BulletBaseInfo)
SCRIPT_LIMITS(Game::BulletBaseInfo).NilIfEmpty({"GEtHitEffectName", "GEtHitAudioName"});
SCRIPT_LIMITS(Game::BombingBaseInfo).NilIfEmpty({"GetCustomCoordinate"});

// What the tables name.
namespace {
using Game::ContentNames, Game::ContentNeeds, Game::ContentTable, Game::Names;

const ContentNames bullets("Setting/Skill/Bullet.txt", {{"BulletEffIndex", Names::Row("Skill/BulletEff.txt")},
                                                        {"DestroySkill", Names::Skill},
                                                        {"CustomTrack", Names::File("Setting/Skill/BulletTrack/{0}")}});
const ContentTable tracks("Skill/BulletTrack/*.txt", &Engine::TypeOf<Game::CustomBulletMove>);
const ContentNames bulletEffects("Setting/Skill/BulletEff.txt",
                                 {{"BulletPath", Names::File("Resources/Prefabs/Bullet/{0}")},
                                  {"Effect0", Names::Prefab},
                                  {"Effect1", Names::Prefab},
                                  {"Audio0", Names::SoundEvent},
                                  {"Audio1", Names::SoundEvent}});
const ContentNeeds bulletPrefabs("Setting/Skill/BulletEff.txt", "BulletPath");
const ContentNames bombings("Setting/Skill/Bombing.txt",
                            {{"BombSkill", Names::Skill}, {"CustomPos", Names::File("Setting/Skill/Bombing/{0}")}});
} // namespace

namespace Game {
namespace {
std::string TemplatePath(std::string path) {
    constexpr std::string_view ending = ".prefab";
    return path.empty() || path.ends_with(ending) ? path : path.append(ending);
}

// Life and unknown surfaces share the first entry.
int EntryOf(EPawnMeshMaterialType type) {
    return type > EPawnMeshMaterialType::EPMMT_LIFE && type < EPawnMeshMaterialType::EPMMT_INVALID
               ? static_cast<int>(type)
               : 0;
}
} // namespace

bool BombingBaseInfo::CanBombing(const DamageCompent& com) const {
    const auto has = [&](int buff) { return com.HasBuff(buff); };
    switch (CheckSpecialState) {
    case 1:
        return com.HasSpecialState(SpecialStateID);
    case 2:
        return !com.HasSpecialState(SpecialStateID);
    case 3:
        return std::any_of(BuffID.begin(), BuffID.end(), has);
    case 4:
        return !std::all_of(BuffID.begin(), BuffID.end(), has);
    default:
        return true;
    }
}

const std::vector<std::vector<float>>& BombingBaseInfo::GetCustomCoordinate() {
    if (coordinates.empty()) coordinates = Parser::As<std::vector<std::vector<float>>>(CustomCoordinate);
    return coordinates;
}

const std::string& BulletEffectInfo::GetEffect(EPawnMeshMaterialType type) const {
    const std::string* const effects[] = {&Effect0, &Effect1, &Effect2, &Effect3, &Effect4};
    return *effects[EntryOf(type)];
}

const std::string& BulletEffectInfo::GetAudio(EPawnMeshMaterialType type) const {
    const std::string* const sounds[] = {&Audio0, &Audio1, &Audio2, &Audio3, &Audio4};
    return *sounds[EntryOf(type)];
}

std::shared_ptr<BulletEffectInfo> BulletBaseInfo::effInfo() {
    if (!effect) effect = GameConfig::GetBulletEffectInfo(BulletEffIndex);
    return effect;
}

const BulletEffectInfo& BulletBaseInfo::Resolved() {
    static const BulletEffectInfo none;
    if (resolved) return *resolved;
    if (!effInfo()) return none;

    BulletEffectInfo& row = resolved.emplace(*effect);
    if (!row.BulletPath.empty()) row.BulletPath = "Bullet/" + row.BulletPath + ".prefab";
    for (std::string* path : {&row.BulletStaticMeshPath, &row.BulletSmokePath, &row.Effect0, &row.Effect1, &row.Effect2,
                              &row.Effect3, &row.Effect4})
        *path = TemplatePath(*path);
    return row;
}

const std::string& BulletBaseInfo::BulletPath() { return Resolved().BulletPath; }

const std::string& BulletBaseInfo::BulletStaticMeshPath() { return Resolved().BulletStaticMeshPath; }

const std::string& BulletBaseInfo::BulletSmokePath() { return Resolved().BulletSmokePath; }

const std::string& BulletBaseInfo::GEtHitEffectName(EPawnMeshMaterialType type) { return Resolved().GetEffect(type); }

const std::string& BulletBaseInfo::GEtHitAudioName(EPawnMeshMaterialType type) { return Resolved().GetAudio(type); }

bool BulletBaseInfo::IsEffectTrack() {
    const auto info = effInfo();
    return info && info->EffTrack;
}

float BulletBaseInfo::DelayDestroyTime() {
    const auto info = effInfo();
    return info ? info->DelayDestroyTime : 0;
}
} // namespace Game
