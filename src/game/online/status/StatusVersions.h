#pragma once
#include "game/online/status/Status.h"
#include <array>
#include <vector>

namespace Online {
// The version of each entity that one client has acknowledged. The server asks for all of them in every step, so they
// lie in flat arrays, by kind and owner index.
class StatusVersions {
  public:
    // Returns 0 for an entity that was never acknowledged.
    std::uint32_t Get(StatusType type, int ownerIndex) const {
        const auto& versions = byKind[static_cast<std::size_t>(type)];
        const auto slot = static_cast<std::size_t>(ownerIndex);
        return slot < versions.size() ? versions[slot] : 0;
    }

    // Does nothing if that version, or a newer one, is acknowledged already.
    void Raise(StatusType type, std::uint16_t ownerIndex, std::uint32_t version) {
        auto& versions = byKind[static_cast<std::size_t>(type)];
        if (ownerIndex >= versions.size()) versions.resize(ownerIndex + 1);
        if (versions[ownerIndex] < version) versions[ownerIndex] = version;
    }

    void Clear() { byKind = {}; }

  private:
    std::array<std::vector<std::uint32_t>, static_cast<std::size_t>(StatusType::Global) + 1> byKind;
};
} // namespace Online
