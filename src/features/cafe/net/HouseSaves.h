#pragma once
#include <functional>
#include <memory>

namespace gsproto {
struct UpdateHouseReq;
}

namespace Game {
// Sends what is saved of the own house, for the cafe and the girls' rooms. Only the answer tells that it is stored.
class HouseSaves {
  public:
    using Save = std::shared_ptr<const gsproto::UpdateHouseReq>;
    using Stored = std::function<void(const gsproto::UpdateHouseReq&)>;

    static void Send(const Save& save, const Stored& onStored);
};
} // namespace Game
