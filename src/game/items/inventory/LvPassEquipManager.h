#pragma once
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

namespace gsproto {
struct LvFirstSnapRsp;
struct SnapSolution;
} // namespace gsproto

namespace Game {
class EquipSolution;

// The squads that first cleared a level, as the game server reports them, and a store of formations that are not the
// player's.
class LvPassEquipManager {
  public:
    using Squads = std::vector<std::shared_ptr<gsproto::SnapSolution>>;

    // Asks for a level's squads. The scripts' LvBestTeam hears of the answer.
    static void LvFirstSnapReq(std::uint64_t lvid);
    static void UpdateLvFirstSnap(std::uint16_t code, const gsproto::LvFirstSnapRsp& message);
    // Returns the squads of the latest answer, if that is of this version.
    static std::optional<Squads> GetLevelBestTeam(std::uint64_t levelId, std::uint64_t version);

    // Returns the formation of this id, which is created empty on first use.
    static std::shared_ptr<EquipSolution> GetEquipSolution(int id);

    DESCRIBE(LvPassEquipManager, (), LvFirstSnapReq, UpdateLvFirstSnap, GetLevelBestTeam, GetEquipSolution)
};
} // namespace Game
