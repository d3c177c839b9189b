/*
 * Draws birth points and stamps the start time for a battle royale, and clears its loot, regions
 * and status region when it ends.
 */
#include "game/online/royale/BattleRoyale.h"
#include "engine/text/Text.h"
#include "engine/time/Date.h"
#include "game/combat/girls/ChickenData.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/bigmap/PlayerStatusRegion.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/royale/ChickenDropManager.h"

namespace Online {
using Game::BigWorldPoints, Game::Fight;

constexpr int MaxBirthDraws = 512; // the shared random numbers repeat after so many

BigWorldPoints::Points BattleRoyale::DrawBirthPoints(std::size_t count) {
    BigWorldPoints::Points points;
    for (int draws = 0; draws < MaxBirthDraws && points.size() < count; ++draws) {
        const auto point = BigWorldPoints::GetPointTrans(BigWorldPoints::PointType::birthPoint);
        if (!point) break;
        // A duplicate uses up a draw, so the loop ends even on a map with too few points: asked
        // for 5 where 3 exist, it returns at most 3 after 512 draws.
        if (std::ranges::find(points, point) == points.end()) points.push_back(point);
    }
    return points;
}

void BattleRoyale::RecordStartTime() {
    // Read once, so that all leaders get the same text; 7 March, 09:05:02 gives 3_7_09_05_02, with
    // month and day unpadded.
    const auto now = Engine::Date::Local();
    const std::string text = Engine::Text::Format("{0}_{1}_{2:D2}_{3:D2}_{4:D2}", now.Month(), now.Day(), now.Hour(),
                                                  now.Minute(), now.Second());

    for (const auto& player : Fight::Players())
        if (const auto leader = player->team->leader) leader->playerController->chickenRecordData->startTime = text;
}

void BattleRoyale::End() {
    ChickenDropManager::Reset();
    Fight::Ins->regionManager->Clear();
    PlayerStatusRegion::Destroy();
}
} // namespace Online
