/*
 * Stamps changed records and decides whether a received body is applied. All records of an entity
 * draw on one counter, so a single acknowledged number tells which of them a receiver lacks.
 */
#include "game/online/status/Status.h"
#include "engine/reflect/Register.h"
#include "game/online/FightConfig.h"
#include "game/online/link/Complaints.h"

namespace Online {
REGISTER(StatusEntity)

void Status::UpdateVersion() {
    const bool isWriter = IsServerStatus() ? FightConfig::IsServer() : FightConfig::IsOnlineClient();
    if (isWriter) Version = ++owner->Version;
}

void Status::UpdateOrder(std::uint16_t order) {
    if (FightConfig::IsOnlineClient())
        Order = order;
    else
        ++Order;
}

void StatusEntity::Reset() {
    for (const auto& record : records) {
        if (!record) continue;
        record->Version = 0;
        record->Reset();
    }
    Version = 0;
    encodedBodies.clear();
}

bool StatusEntity::Dispatch(std::uint8_t type, std::uint32_t version, MemReader& reader) {
    if (type >= records.size()) {
        Complain("failed to dispatch type: {0}", type);
        return false;
    }
    Status* record = records[type].get();
    // An equal version is a repeat of the body already held, and is dropped like an older one.
    if (!record || record->Version >= version) return false;

    // Set before reading, so a body that throws isn't tried again under the same version.
    record->Version = version;
    return Read(*record, reader);
}

bool StatusEntity::Read(Status& record, MemReader& reader) {
    try {
        record.Read(reader);
        return true;
    } catch (...) {
        if (MayComplain()) Engine::Log::Exception("status record");
        return false;
    }
}
} // namespace Online
