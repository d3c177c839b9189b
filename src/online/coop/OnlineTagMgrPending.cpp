/*
 * Holds the not-built bodies for player figures and the tags drawn from them; they cache nothing,
 * so no call depends on an earlier one.
 */
#include "config/records/Online.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/coop/OnlineTagMgr.h"

REGISTER(Online::OnlineTagMgr)

auto Online::PlayerBaseData::CacheBaseData(const Game::DamageStatistic&) -> void { NOT_BUILT("CacheBaseData"); }

auto Online::PlayerBaseData::At(int) -> Online::PlayerBaseData {
    NOT_BUILT("At");
    return {};
}

auto Online::PlayerBaseData::GetDmgPre(int) -> float {
    NOT_BUILT("GetDmgPre");
    // Zero, as in the two methods below, whatever the argument.
    return {};
}

auto Online::PlayerBaseData::GetSufPre(int) -> float {
    NOT_BUILT("GetSufPre");
    return {};
}

auto Online::PlayerBaseData::GetKillPre(int) -> float {
    NOT_BUILT("GetKillPre");
    return {};
}

auto Online::OnlineTagMgr::Initialize() -> void { NOT_BUILT("Initialize"); }

auto Online::OnlineTagMgr::GetTagInfoById(int) -> std::shared_ptr<Online::TagInfo> {
    NOT_BUILT("GetTagInfoById");
    // A null shared pointer, so callers must test it before reading the tag.
    return {};
}

auto Online::OnlineTagMgr::StatisticsTag() -> void { NOT_BUILT("StatisticsTag"); }
