#pragma once
#include "engine/scene/Component.h"
#include "features/cafe/frame/NCafeTypes.h"
#include <vector>

namespace Game {
// Messages between the cafe's actors, for one of them or for the first of a kind that asks. Who posts and takes them is
// up to the scripts.
class NCafeQueue : public Engine::Component {
  public:
    using Message = std::shared_ptr<NCafeMsgData>;

    static Engine::Ref<NCafeQueue> ins;

    void Send(const Message& message, bool notify);

    // Takes out the oldest message for an actor, by its guid or its kind. Returns null if there is none.
    Message GetDispatchMsg(std::uint32_t guid, NCafeAIType type);

    void Created() override { ins = this; }

    void Destroyed() override { queue.clear(); }

  private:
    std::vector<Message> queue; // oldest first

    DESCRIBE(NCafeQueue, (Engine::Component), ins, Send, GetDispatchMsg)
};
} // namespace Game
