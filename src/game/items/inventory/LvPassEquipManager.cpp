/*
 * Fetches the squads that first cleared a level, keeps the latest answer for each level and hands
 * out formations by id. A request returns nothing itself: the answer comes through
 * UpdateLvFirstSnap, which stores it and then tells the scripts. Both stores are shared by the
 * whole program.
 */
#include "game/items/inventory/LvPassEquipManager.h"
#include "core/Lua.h"
#include "engine/reflect/Register.h"
#include "game/items/formations/EquipSolution.h"
#include "game/net/Net.h"
#include "protocol/gsproto/Ids.h"
#include "protocol/gsproto/Items.h"

namespace Game {
REGISTER(LvPassEquipManager)

namespace {
std::map<std::uint64_t, gsproto::LvFirstSnapRsp> bestTeam; // by level
std::map<int, std::shared_ptr<EquipSolution>> solutions;
} // namespace

void LvPassEquipManager::LvFirstSnapReq(std::uint64_t lvid) {
    if (lvid == 0) return;

    gsproto::LvFirstSnapReq request;
    request.set_lvid(lvid);
    UNet::Net::Send(gsproto::CMD_LV_FIRST_SNAP_REQ, request);
}

void LvPassEquipManager::UpdateLvFirstSnap(std::uint16_t code, const gsproto::LvFirstSnapRsp& message) {
    // A failed request leaves the stored answer as it was.
    if (code != 0) {
        Lua::Call("LvBestTeam.OnUpdateBestTeamError", code);
        return;
    }

    // Stored before the call, so that the script can already read it with GetLevelBestTeam.
    bestTeam[message.lvid()] = message;
    Lua::Call("LvBestTeam.OnUpdateBestTeam", message.lvid());
}

std::optional<LvPassEquipManager::Squads> LvPassEquipManager::GetLevelBestTeam(std::uint64_t levelId,
                                                                               std::uint64_t version) {
    const auto found = bestTeam.find(levelId);
    if (found == bestTeam.end() || found->second.version() != version) return std::nullopt;
    return found->second.snapinfo();
}

std::shared_ptr<EquipSolution> LvPassEquipManager::GetEquipSolution(int id) {
    // A new id first gets a null entry here, which the next line fills.
    auto& solution = solutions[id];
    if (!solution) solution = std::make_shared<EquipSolution>(id);
    return solution;
}
} // namespace Game
