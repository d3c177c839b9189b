#pragma once
#include "features/cafe/ai/NCafeAiChar.h"

namespace Game {
// The owner behind the counter. Besides acting like everybody, it remarks on the cafe every few seconds.
class NCafeBoss : public NCafeAiChar {
  public:
    NCafeAIType Type() const override { return NCafeAIType::Boss; }

    void Init();
    void StarThink(); // starts the timer of its remarks anew
    void Thinking();  // one remark
    void OnObjectDestroy() override;

    DESCRIBE(NCafeBoss, (NCafeAiChar), Init, StarThink, Thinking)

  private:
    static std::string SpecialRemark();

    std::uint32_t ThinkTimer = 0;
};
} // namespace Game
