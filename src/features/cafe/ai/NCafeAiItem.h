#pragma once
#include "features/cafe/ai/NCafeAiChar.h"

namespace Game {
// A piece of furniture that actors can use. Each of its "event_" points holds one of them.
class NCafeAiItem : public NCafeAiChar {
  public:
    NCafeAIType Type() const override { return NCafeAIType::Item; }

    void Init(const std::shared_ptr<NCafeItem>& item);

    // Returns the names of the free points.
    std::vector<std::string> FreePoints() const;

    // The same for scripts, which get nil when none is free.
    std::optional<std::vector<std::string>> AvaiblePos() const;

    void MarkObjectUsePos(std::uint32_t obj, const std::string& pos); // an actor holds one point at most
    void UnmarkObject(std::uint32_t obj);
    void ResetItem(); // its animation

    DESCRIBE(NCafeAiItem, (NCafeAiChar), Init, AvaiblePos, MarkObjectUsePos, UnmarkObject, ResetItem)

  private:
    Engine::OrderedMap<std::uint32_t, std::string> posObjects; // the point that each actor holds
    std::vector<std::string> pos;
};
} // namespace Game
