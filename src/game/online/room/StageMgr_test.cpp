/*
 * Notes the entering and leaving of stages to check the order in which StageMgr calls them, above
 * all when a stage passes on from its own OnEnter.
 */
#include "game/online/room/StageMgr.h"
#include <gmock/gmock.h>

using namespace Online;

namespace {
struct NotingStage : BaseStage {
    NotingStage(std::string& into, std::optional<EStageType> passesTo) : notes(into), next(passesTo) {}

    void OnEnter() override {
        notes += "+" + std::to_string(static_cast<int>(Id));
        if (next) Mgr().Goto(*next);
    }

    void OnQuit() override { notes += "-" + std::to_string(static_cast<int>(Id)); }

    std::string& notes;
    std::optional<EStageType> next;
};

TEST(StageMgr, AStageMayPassOnAsItIsEntered) {
    std::string notes;
    StageMgr stages;
    EXPECT_EQ(stages.curStage->Id, EStageType::Ready);
    stages.Register(EStageType::Square, std::make_shared<NotingStage>(notes, EStageType::Birth));
    stages.Register(EStageType::Birth, std::make_shared<NotingStage>(notes, std::nullopt));

    stages.Goto(EStageType::Square);
    stages.Goto(EStageType::Birth);
    // Square is 1 and Birth is 2; the second Goto names the stage that is already current, so it
    // adds nothing.
    EXPECT_EQ(notes, "+1-1+2");
}
} // namespace
