/*
 * Drives the floating combat texts through HUD's static queue functions, lets time pass, and reads
 * the resulting labels back from the UI_HUD window. The fixture starts a fight with one girl, adds
 * a bare unit to float texts over, and shares one style with a life of one second, no randomness
 * and scale 1, so that expected values can be worked out by hand. A request becomes a label only
 * when HUD runs a frame, which is why checks come after a frame step.
 */
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiText.h"
#include "game/combat/damage/DamageTypes.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/effects/GameQualityManager.h"
#include "game/hud/overlay/HUD.h"
#include "game/ui/widgets/Panels.h"
#include "testing/Memory.h"
#include "testing/fight/HudTest.h"
#include <cstdlib>

using namespace Engine;
using namespace Game;
using testing::ElementsAre;
using testing::IsEmpty;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
class FloatingTextTest : public Testing::HudTest {
  protected:
    void SetUp() override {
        StartFight({.girls = 1});
        unit = Scene::New("Unit");
        style->maxTime = 1;
        style->useRandom = false;
        style->alpha = Curve::Straight();
        style->scale = {{{0, 1}}};
    }

    void Queue(std::string_view message) const { HUD::AddFloatQueue(unit, style, message, /*size=*/1, /*isUI=*/false); }

    // Returns the labels that have a text and aren't parked.
    static std::vector<Ref<UiText>> Labels() {
        auto labels = Window("UI_HUD/PnlFloating5")->AllBelow<UiText>();
        std::erase_if(labels, [](auto& label) {
            return label->Text().empty() || Panels::ScreenPoint(label->Object()).y < -1000;
        });
        return labels;
    }

    static std::vector<std::string> Texts() {
        std::vector<std::string> texts;
        for (const auto& label : Labels()) texts.push_back(label->Text());
        return texts;
    }

    // Counts in the order of Labels(), so an index here means the same label as in Texts().
    static float AlphaOf(int label) { return Labels().at(label)->Object()->Get<CanvasGroup>()->alpha; }

    static int LiveCount() {
        int most = 0;
        return HUD::GetCurrFloatCount(most);
    }

    Ref<SceneObject> unit;
    // Only the pointer is const: tests change the style itself, and later requests see the change.
    const HUD::StylePtr style = std::make_shared<HUD::CurveStyle>();
};

TEST_F(FloatingTextTest, RunsAlongItsCurvesOverTheUnit) {
    style->y = Curve::Straight();
    style->followMove = true;
    Queue("fire/ice");
    StepFrames();
    unit->SetPosition({2, 0, 1});
    StepSeconds(0.5);

    ASSERT_THAT(Texts(), ElementsAre("fire/ice"));
    // The text belongs 1.4 above the unit's new place, since followMove is on. Halfway through its
    // second, the straight curves have raised it by 50 and brought alpha to 0.5.
    const Vec2 over = Camera::Main()->WorldToScreen({2, 1.4f, 1}).XY();
    EXPECT_LT(Distance(Panels::ScreenPoint(Labels()[0]->Object()), over + Vec2{0, 50}), 1);
    EXPECT_NEAR(AlphaOf(0), 0.5f, 0.01f);

    // With 0.5 seconds already run, another 0.6 passes the maxTime of 1, so the text has to end
    // without its unit.
    Scene::DestroyNow(unit);
    StepSeconds(0.6);
    EXPECT_THAT(Texts(), IsEmpty());
}

TEST_F(FloatingTextTest, AStyleDecidesHowTheMessageIsSplit) {
    // Here the first character gets a label of its own and the rest share one. The split must go
    // by character, as 伤 takes several bytes.
    style->firstScale = 1.5f;
    Queue("伤23");
    StepFrames(3);
    EXPECT_THAT(Texts(), ElementsAre("伤", "23"));
    StepSeconds(1);

    // With a delay every character is a label that starts 0.1 seconds after the one before. At
    // 0.18 the second has run for 0.08, while the third is due at 0.2.
    style->delayTime = 0.1f;
    style->disappearTime = 0.5f;
    Queue("456");
    StepSeconds(0.18);
    ASSERT_THAT(Texts(), ElementsAre("4", "5", "6"));
    EXPECT_GT(AlphaOf(1), 0);
    EXPECT_EQ(AlphaOf(2), 0) << "its turn hasn't come";

    StepSeconds(0.4);
    EXPECT_EQ(AlphaOf(2), AlphaOf(0));
}

TEST_F(FloatingTextTest, AMissShowsItsEffectAndNoPath) {
    Queue(HUD::missEffPath);
    StepFrames(2);
    EXPECT_THAT(Texts(), ElementsAre("Miss"));

    // Lets the miss run out, so that a leftover of it would show beside the plain number.
    StepSeconds(1);
    Queue("7");
    StepFrames(2);
    EXPECT_THAT(Texts(), ElementsAre("7"));
}

TEST_F(FloatingTextTest, TheLastFiftyRequestsStartFiveInAFrame) {
    // Of 60 requests the first ten are dropped, which leaves 11 to 60, and the first frame starts
    // five of them.
    for (int number = 1; number <= 60; ++number) Queue(std::to_string(number));
    StepFrames();
    EXPECT_THAT(Texts(), ElementsAre("11", "12", "13", "14", "15"));

    StepFrames(15);
    EXPECT_EQ(LiveCount(), 50);
}

TEST_F(FloatingTextTest, AtTheQualityLimitTheOldestGivesWay) {
    // All three start in the same frame, so "a" must already give way within it.
    GameQualityManager::_activeFloatTextLimit = 2;
    for (const char* message : {"a", "b", "c"}) Queue(message);
    StepFrames();
    EXPECT_THAT(Texts(), testing::UnorderedElementsAre("b", "c"));
}

TEST_F(FloatingTextTest, OnlyPlainDamageHeedsTheSize) {
    HUD::ins->DamageStyle = HUD::ins->HealStyle = {style};
    for (const auto& [type, scale] : {std::pair{1, 2}, {0, 1}, {99, 1}}) {
        HUD::Float(unit, static_cast<HUD::FloatType>(type), "1", /*size=*/2);
        StepFrames(2);
        // The scale read from the label includes that of the canvas, which is divided out here.
        const float canvasScale = Window("UI_HUD")->Scale().x;
        EXPECT_FLOAT_EQ(Labels().at(0)->Object()->Scale().x / canvasScale, scale) << type;
        // The text must be gone before the next round, which again looks at label 0.
        StepSeconds(1);
    }
}

// A missing line would be logged as an empty message.
TEST_F(FloatingTextTest, TheSampleHasALineForEveryStateAndAilment) {
    constexpr int SkillId = 1002;
    for (int state = 0; state < static_cast<int>(emSpecialState::StateAmont); ++state) {
        Girl()->ResistSpstFloatingInfo({}, emSpecialState(state), SkillId);
        Girl()->ImmuneSpstFloatingInfo({}, emSpecialState(state), SkillId);
    }
    for (int kind = 1; kind <= static_cast<int>(emDOTstate::DOT_Emp); ++kind) {
        Girl()->AddDotFloatingInfo({}, kind, SkillId);
        Girl()->ResistDotFloating({}, kind, SkillId);
        Girl()->ImmuneDotFloating({}, kind, SkillId);
    }

    // Ten frames at five starts each have room for 50 texts, enough for the 41 expected: two for
    // each of 13 states and three for each of 5 ailments.
    StepFrames(10);
    int count = 0;
    EXPECT_EQ(HUD::GetCurrFloatCount(count), 13 * 2 + 5 * 3);
}

TEST_F(FloatingTextTest, ScriptsQueueTexts) {
    RunLua(R"(local HUD, unit = Game.HUD, Engine.Scene.Find('Unit')
              HUD.Float(unit, HUD.FloatType.Heal, '+5')
              HUD.AddFloatQueue(unit, HUD.ins.dotBurningStyle, '3', 1, false)
              HUD.Hide()  HUD.Float(unit, HUD.FloatType.Heal, 'unseen')  HUD.Show())");
    StepFrames();
    EXPECT_THAT(Texts(), ElementsAre("+5", "3"));

    // What was floated while the HUD was hidden stays lost after Show. An empty message is refused
    // with an error, which is announced before the call that logs it.
    Testing::ExpectError("failed to show float, the msg is null.");
    HUD::Float(unit, HUD::FloatType::Heal, "");
}

TEST_F(FloatingTextTest, ASteadyFrameAllocatesNothing) {
    for (int id = 0; id < 60; ++id) HUD::RegisterMonster(unit, id, 1, 1, "", /*offset=*/2, /*HasBreak=*/true);
    style->maxTime = 20 * Time::Delta();
    const auto runFrame = [this] {
        for (int i = 0; i < HUD::frameMaxFloat; ++i) Queue("1234");
        for (int id = 0; id < 60; ++id) HUD::UpdateMonsterHp(id, 0.5f, 1, 1, 0.5f);
        unit->SetPosition(unit->Position() + Vec3{0.01f, 0, 0});
        HUD::ins->Frame();
    };

    // Five starts a frame and a life of 20 frames settle at 100 live texts. The 50 frames of
    // warm-up go well past that point, so the 25 counted ones both end and start texts.
    for (int frame = 0; frame < 50; ++frame) runFrame();
    ASSERT_EQ(LiveCount(), 100);

    const std::size_t before = Testing::Allocations();
    for (int frame = 0; frame < 25; ++frame) runFrame();
    EXPECT_EQ(Testing::Allocations(), before);
}
} // namespace
