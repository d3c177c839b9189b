#include "game/config/records/Levels.h"
#include "engine/reflect/Register.h"
#include "game/assets/PreloadAsset.h"
#include "game/config/settings/Localization.h"

REGISTER(Game::ChapterChallengeLimitInfo, Game::ChallengeAttribute, Game::ChallengeMonPoint,
         Game::ChapterDropItemMonster, Game::FixedFormation, Game::GirlTestTeam, Game::ClubBossMap, Game::ClubBossGrid,
         Game::ClubBossLine, MapCube)
REGISTER_AS(Game::MapInfo, "Game.Map.Info")
REGISTER_AS(Game::GridMapMgrItemPrefabInfo, "Game.GridMapMgr.ItemPrefabInfo")

REGISTER_AS(Game::GridSceneMgrItemPrefabInfo, "Game.GridSceneMgr.ItemPrefabInfo")

namespace Game {
MapInfo::MapInfo() : preload(std::make_shared<PreloadAsset>()) {}

std::string MapInfo::name() const { return Localization::Get("map." + i18n + ".name"); }

bool MapInfo::isFight() const {
    return type == "Chapter" || type == "Activity" || type == "Online" || type == "Club" || type == "SkillAutoTest";
}

const TextMap& ChapterChallengeLimitInfo::LimitParam() {
    if (merged) return *merged;
    merged.emplace();
    for (const TextMap* limits : {&LimitParam1, &LimitParam2, &LimitParam3}) {
        for (const auto& [kind, items] : *limits) {
            std::vector<std::string>& all = (*merged)[kind];
            all.insert(all.end(), items.begin(), items.end());
        }
    }
    return *merged;
}
} // namespace Game
