#pragma once
#include <cstdint>
#include <functional>
#include <memory>

namespace gsproto {
struct UpdateHouseReq;
}

namespace Game {
// Saves of the own house on their way to the server, for the cafe and the girls' rooms. What nobody has answered goes
// out again after the next login. Only the answer to a save tells that its content is stored.
class HouseSaves {
  public:
    using Save = std::shared_ptr<const gsproto::UpdateHouseReq>;
    using Stored = std::function<void(const gsproto::UpdateHouseReq&)>;

    static void Send(const Save& save, const Stored& onStored);
    static void Repeat(std::uint64_t roleId);
};
} // namespace Game
