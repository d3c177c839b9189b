/*
 * Loads the rows of the team table and throws when there are none, so callers may rely on a first
 * girl.
 */
#include "app/localserver/StartingTeam.h"
#include "engine/Error.h"
#include "game/config/records/Items.h"
#include "game/config/tables/CsvFile.h"

namespace Game {
std::vector<std::shared_ptr<OfflineTeam>> StartingTeam() {
    auto team = CsvFile::Load<OfflineTeam>("team.txt", 1);
    if (team.empty()) throw Engine::Error("team.txt names no girl to begin with.");
    return team;
}
} // namespace Game
