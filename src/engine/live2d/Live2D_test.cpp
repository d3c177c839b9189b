/*
 * Builds small Live2D models from JSON in memory and steps them by hand, then checks parameters,
 * meshes, masks and painted pixels. The fixture makes a default model before each test, and a test
 * adds the controllers it needs to that model's object. A simulated frame advances the engine's
 * time, steps the body, runs the controllers' steps in the order the test gives, and steps the
 * parameters last. Calling Make again replaces the fixture's body, so later helper calls act on
 * the newest model.
 */
#include "engine/io/File.h"
#include "engine/io/LogListener.h"
#include "engine/live2d/Live2DControllers.h"
#include "engine/live2d/Live2DHooks.h"
#include "engine/live2d/Live2DRendering.h"
#include "engine/reflect/Type.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/sound/Banks.h"
#include "testing/Log.h"
#include <gmock/gmock.h>

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {
// The expected numbers below rest on this model. FACE and BROWS name the same mask, so they form
// one group, and HEAD's single shift moves the whole triangle, whose bounds are centred on x = 0
// at rest.
constexpr std::string_view girl = R"({
    "textures": ["a.png"],
    "parameters": [{"id": "X", "min": -30, "max": 30, "default": 0}, {"id": "HAIR", "min": -1, "max": 1},
                   {"id": "EYE", "default": 1}, {"id": "MOUTH"}],
    "drawables": [
        {"id": "HEAD", "vertices": [[-1, 0], [0, 2], [1, 0]], "triangles": [0, 1, 2], "masks": [],
         "moves": [{"parameter": "X", "at": 30, "shifts": [[2, 0]], "opacity": -0.5}]},
        {"id": "FACE", "vertices": [[0, 0]], "masks": ["HEAD"], "blend": "NormalMasked"},
        {"id": "BROWS", "vertices": [[0, 0]], "masks": ["HEAD"], "blend": "NormalMasked"}],
    "look": [{"parameter": "X", "axis": "X", "factor": 10}],
    "eyes": [{"parameter": "EYE"}], "mouth": [{"parameter": "MOUTH"}],
    "physics": [{"parameter": "HAIR", "inputs": [{"parameter": "X"}], "wind": [1, 0, 0]}]})";

Bytes BytesOf(std::string_view text) { return {text.begin(), text.end()}; }

struct Live2DTest : testing::Test {
    Live2DTest() { Make(girl); }

    // Leaves an earlier model in the scene; a test that must not see it destroys it first.
    void Make(std::string_view text) {
        Ref<SceneObject> model = Scene::New("girl03_model(Clone)");
        // Inactive while it is put together, so that the body already has its data when the object
        // becomes active.
        model->SetActive(false);
        body = model->Add<Live2DBody>();
        body->data = new Live2DData("girl", BytesOf(text));
        model->SetActive(true);
    }

    // Adds to the object of the current body, so after another Make it is the new model that gets
    // the component.
    template <class T>
    Ref<T> Add() {
        return body->Object()->Add<T>();
    }

    // A frame in which no animation writes parameters.
    template <class... Step>
    void Frame(Step... late) {
        // A twentieth of a second: a loop of 100 frames covers five seconds, and a length of 0.2
        // covers four frames.
        App::Step(0.05);
        body->Step();
        (late(), ...);
        // Comes after the controllers, whose additions are part of this frame's values.
        for (const auto& parameter : body->Parameters()) parameter->LateStep();
    }

    float Value(std::string_view id) { return body->Parameter(id)->Value(); }

    Ref<Live2DBody> body;
};

TEST_F(Live2DTest, MeshesAndTheirBoundsFollowParameters) {
    const auto controller = Add<Live2DRenderController>();
    EXPECT_THAT(controller->TextureNames(), ElementsAre("a.png"));
    const auto head = body->Drawable("HEAD");
    EXPECT_EQ(head->Object()->Get<MeshRenderer>()->Bounds().center.x, 0);
    // Halfway to the move's 30, so half of its shift of 2 applies and the centre lies at 1.
    body->Parameter("X")->SetValue(15);
    controller->opacity = 0.5f;
    controller->LateStep();
    EXPECT_EQ(head->Object()->Get<MeshRenderer>()->Bounds().center.x, 1);
    ShaderValues values;
    controller->Renderers().at(0)->Shown()->ReadOverrides(values);
    // Half of the move's -0.5 leaves the drawable 0.75 of its opacity, which is multiplied by the
    // controller's 0.5.
    EXPECT_EQ(values.GetColor("_Color").a, 0.5f * 0.75f);
    body->Parameter("X")->SetValue(-30); // no move leads there
    body->Step();
    EXPECT_EQ(head->ShownMesh()->Bounds().center.x, 0);
    controller->DisableStep();
    EXPECT_FALSE(head->Object()->Get<MeshRenderer>()->IsEnabled());

    // A copy has meshes of its own.
    const auto copy = Scene::Copy(body);
    copy->Parameter("X")->SetValue(30);
    copy->Step();
    EXPECT_EQ(copy->Drawable("HEAD")->ShownMesh()->Bounds().center.x, 2);
    // Three and not six: the copy doesn't keep the original's drawables beside its own.
    EXPECT_EQ(copy->Object()->Child("Drawables")->ChildCount(), 3);
    EXPECT_EQ(head->ShownMesh()->Bounds().center.x, 0);
}

TEST_F(Live2DTest, ParametersReturnToTheAnimation) {
    const auto x = body->Parameter("X");
    const auto add = [&] { x->Mix(Live2DMix::Add, 10); };
    x->SetValue(5);
    // Two additions of 10 on the animation's 5 give 25. Each frame has to start from 5 again, or
    // the third would end at the limit of 30.
    for (int i = 0; i < 3; ++i) Frame(add, add);
    EXPECT_EQ(x->Value(), 25); // doesn't pile up
    // Far beyond the range, so the result below is the parameter's max.
    x->SetDelayed(99);
    Frame(add);
    EXPECT_EQ(x->Value(), 30);
    x->delayedValue.reset();
    x->smoothedValue = 30;
    Frame();
    // Smoothing covers 10 of the 25 units between 30 and 5 in the first frame. Three more frames
    // suffice to arrive at exactly 5, and the smoothed value is then cleared.
    EXPECT_FLOAT_EQ(x->Value(), 20);
    for (int i = 0; i < 3; ++i) Frame();
    EXPECT_EQ(x->Value(), 5);
    EXPECT_FALSE(x->smoothedValue);
    x->SetValue(-50);
    Frame();
    EXPECT_EQ(x->Value(), -30);
}

TEST_F(Live2DTest, LooksAndSwings) {
    const auto look = Add<Live2DLookController>();
    const auto physics = Add<Live2DPhysicsController>();
    const auto steps = [&] { look->LateStep(), physics->LateStep(); };
    // Away from the origin, so a target that was not taken relative to the model would give a
    // wrong X.
    body->Object()->SetPosition({100, 0, 0});
    look->SetTarget(Vec3{101, 0, 0}, 2);
    for (int i = 0; i < 100; ++i) Frame(steps);
    // The target is one unit to the side: 1 / 2 times the factor 10 gives 5. HAIR follows with the
    // same share of its own range, 5 of 30.
    EXPECT_NEAR(Value("X"), 5, 0.01f);
    EXPECT_NEAR(Value("HAIR"), 5 / 30.0f, 0.01f);
    // Without a target X returns to 0, which leaves the wind as the only thing that moves HAIR.
    look->SetTarget({});
    Live2DPhysicsController::wind = {30, 0, 0};
    for (int i = 0; i < 100; ++i) Frame(steps);
    EXPECT_NEAR(Value("X"), 0, 0.01f);
    EXPECT_NEAR(Value("HAIR"), 0.5f, 0.01f);
    // Switching off and on starts the swing afresh, so one frame later HAIR is still far from the
    // 0.5 it had settled at.
    physics->SetEnabled(false);
    physics->SetEnabled(true);
    Frame(steps);
    EXPECT_LT(Value("HAIR"), 0.2f);
    Live2DHooks::ignoresPhysics = [](const Ref<SceneObject>&) { return true; };
    Frame(steps);
    EXPECT_EQ(Value("HAIR"), 0);
}

TEST_F(Live2DTest, BlinksAndSwingsForEver) {
    const auto blink = Add<Live2DBlinkController>();
    const auto harmonic = Add<Live2DHarmonicController>();
    const auto swing = body->Parameter("X")->Object()->Add<Live2DHarmonicParameter>();
    swing->direction = Live2DDirection::Right;
    swing->duration = 0.2f;
    // Each starts at the opposite end of its range, so that the first frames already replace it.
    float leastOpen = 1, least = 30, most = -30;
    for (int i = 0; i < 100; ++i) {
        Frame([&] { blink->LateStep(), harmonic->LateStep(); });
        leastOpen = std::min(leastOpen, Value("EYE"));
        least = std::min(least, Value("X"));
        most = std::max(most, Value("X"));
    }
    // A loose bound, because frames 0.05 seconds apart may miss the moment at which the eye is
    // fully closed.
    EXPECT_LT(leastOpen, 0.6f);
    EXPECT_EQ(Value("EYE"), 1);
    // To the right means between the default 0 and the max 30; the negative half of the range is
    // never entered.
    EXPECT_NEAR(least, 0, 0.01f);
    EXPECT_NEAR(most, 30, 0.01f);
}

TEST_F(Live2DTest, MouthMovesWithAVoice) {
    Folder::Create(Sound::BankFolder());
    // The bank has to be on disk before it is loaded. Its event lasts one second, which the step
    // of 2 below outruns.
    File::Write(Sound::BankFolder() + "Greeting.json", R"({"events": {"Play_Hello": {"length": 1}}})");
    Sound::Initialize();
    Sound::LoadBank("Greeting");
    const auto mouth = Add<Live2DMouthController>();
    const auto input = Add<Live2DVoiceInput>();
    // The input goes first, since the mouth shows in the same frame what the input took from the
    // voice.
    const auto steps = [&] { input->LateStep(), mouth->Step(); };
    input->voice = Sound::Post("Play_Hello", body->Object());
    Frame(steps);
    EXPECT_GT(Value("MOUTH"), 0.2f);
    // Static, so the hook's lambda can read it without a capture and sees the later change.
    static bool moves = true;
    Live2DHooks::motionMovesMouth = [](const Ref<SceneObject>&) { return moves; };
    body->Parameter("MOUTH")->SetValue(0.1f);
    Frame(steps);
    EXPECT_EQ(Value("MOUTH"), 0.1f);
    moves = false;
    Frame(steps);
    EXPECT_GT(Value("MOUTH"), 0.2f);
    App::Step(2); // the voice has ended
    Frame(steps);
    EXPECT_EQ(Value("MOUTH"), 0);
    EXPECT_EQ(input->voice, 0u);
    EXPECT_FALSE(input->IsEnabled());
    // With the input left out, an opening set by hand reaches the parameter directly.
    mouth->opening = 1;
    Frame([&] { mouth->Step(); });
    EXPECT_EQ(Value("MOUTH"), 1);
}

TEST_F(Live2DTest, MasksShareATextureUnlessTheGameSaysOtherwise) {
    EXPECT_EQ(Live2DMaskBuffer::Instance(), nullptr);
    const auto masks = Add<Live2DMaskController>();
    masks->LateStep();
    EXPECT_EQ(masks->Texture(), Live2DMaskTexture::Shared());
    Live2DMaskBuffer::Instance()->LateStep();
    ASSERT_EQ(Live2DMaskBuffer::Instance()->Drawn().size(), 1u); // one tile for both masked drawables
    EXPECT_EQ(Live2DMaskBuffer::Instance()->Drawn()[0].mask, body->Drawable("HEAD"));
    const auto first = masks->Texture()->TileAt(0);
    // The model holds tile 0, so the next free one is 1. Once the model gives its tile back, 0 is
    // handed out again although 1 is still taken.
    EXPECT_EQ(masks->Texture()->Claim(), 1);
    masks->DisableStep();
    EXPECT_EQ(masks->Texture()->Claim(), 0);
    // Four subdivisions make a tile a quarter of the texture's width.
    EXPECT_EQ(first.size, 0.25f);

    std::string asked;
    Live2DHooks::maskSize = [&](const std::string& name) {
        asked = name;
        return std::optional(Live2DMaskSize{512, 2});
    };
    Make(girl);
    const auto own = Add<Live2DMaskController>();
    own->EnableStep();
    EXPECT_EQ(asked, "girl03_model(Clone)");
    EXPECT_EQ(own->Texture()->Picture()->Width(), 512);
}

TEST_F(Live2DTest, MasksCutWhatIsPainted) {
    // The default model would otherwise be painted into the same picture.
    Scene::DestroyNow(body->Object());
    Make(R"({"parameters": [{"id": "X", "min": 0, "max": 1}], "drawables": [
        {"id": "EYE", "vertices": [[-1, -1], [-1, 1], [1, 1], [1, -1]], "triangles": [0, 1, 2, 0, 2, 3],
         "moves": [{"parameter": "X", "at": 1, "shifts": [[2, 0]]}], "opacity": 0},
        {"id": "PUPIL", "vertices": [[-4, -0.5], [-4, 0.5], [4, 0.5], [4, -0.5]], "triangles": [0, 1, 2, 0, 2, 3],
         "masks": ["EYE"], "blend": "NormalMasked"}]})");
    Screen::SetResolution(80, 40); // ten pixels to a unit
    const auto camera = Scene::New("eye")->Add<Camera>();
    camera->Object()->SetPosition({0, 0, -5});
    camera->clearing = Clearing::Color;
    camera->background = Color::Black;
    camera->isParallel = true;
    camera->halfHeight = 2;
    const auto masks = Add<Live2DMaskController>();
    const auto render = Add<Live2DRenderController>();
    const auto seen = [&](float x) {
        body->Parameter("X")->SetValue(x);
        // The mask controller has to ask before the buffer paints, and the buffer has to paint
        // before the engine's step draws the picture that is read below.
        masks->LateStep(), render->LateStep(), Live2DMaskBuffer::Instance()->LateStep();
        App::Step(0);
        std::string line;
        // Samples the middle row once per unit, at x = -3.5, -2.5 and so on up to 3.5.
        for (int at = 5; at < 80; at += 10) line += RenderTexture::Screen().Pixel(at, 20).r > 0.5f ? '#' : '.';
        return line;
    };
    // EYE covers x from -1 to 1, which holds the samples at -0.5 and 0.5. It has no opacity itself
    // and yet cuts the wide PUPIL. Shifted by 2 it covers 1 to 3, so the samples at 1.5 and 2.5
    // are lit instead.
    EXPECT_EQ(seen(0), "...##...");
    EXPECT_EQ(seen(1), ".....##.");
    masks->DisableStep();
    App::Step(0);
    // Without its mask PUPIL is painted whole, so even the leftmost sample is lit.
    EXPECT_GT(RenderTexture::Screen().Pixel(5, 20).r, 0.5f);
}

TEST_F(Live2DTest, FreedModelsDoNothing) {
    const auto render = Add<Live2DRenderController>();
    const auto masks = Add<Live2DMaskController>();
    const auto look = Add<Live2DLookController>();
    const auto mouth = Add<Live2DMouthController>();
    // Both controllers run once before the model is freed, so they have something to let go of.
    render->LateStep();
    masks->LateStep();
    Scene::Destroy(body->Object());
    Live2DBody::FreeAll();
    EXPECT_TRUE(body->Parameters().empty());
    // The references held here outlive the model, so these steps can still be called and must cope
    // with a body that has no parameters or drawables.
    body->EnableStep();
    body->Step();
    body->RenderStep();
    mouth->Step();
    look->LateStep();
    masks->LateStep();
    render->LateStep();
    render->DisableStep();
    EXPECT_FALSE(body->Parameter("X"));
    EXPECT_FALSE(masks->Texture());
    App::Step(0.1);
    Make(girl);
    EXPECT_EQ(body->Parameters().size(), 4u);
}

TEST_F(Live2DTest, ReadsScrambledAndFaultyData) {
    Testing::ExpectError("girl:");
    Live2DHooks::scramble = [](Bytes& bytes) {
        // Flipping one bit is its own inverse, so the same hook scrambles the file here and
        // restores it when the model is read.
        for (auto& byte : bytes) byte ^= 1;
    };
    Bytes file = BytesOf(girl);
    Live2DHooks::scramble(file);
    const Bytes mark = BytesOf("scrambled\n");
    // The mark goes in front after the scrambling and stays readable. Data without it is read as
    // it is, even while the hook is set, as the next models show.
    file.insert(file.begin(), mark.begin(), mark.end());
    const Ref<Live2DData> data = new Live2DData("girl", file);
    for (int i = 0; i < 2; ++i) { // the kept bytes are scrambled again
        ASSERT_TRUE(data->Model());
        EXPECT_EQ(data->Model()->parameters.size(), 4u);
        data->Forget();
    }

    std::vector<std::string> lines;
    Log::Listener listener([&](std::string_view text, std::string_view, Log::Kind) { lines.emplace_back(text); });
    // A second A, a B whose min is 2 with no max given, a triangle that points to vertex 1 of a
    // single vertex, and an eye for a parameter that doesn't exist. Each costs one logged line and
    // only the faulty entry; E is kept without any vertices.
    Make(R"({"parameters": [{"id": "A"}, {"id": "A"}, {"id": "B", "min": 2}], "eyes": [{"parameter": "C"}],
             "drawables": [{"id": "D", "vertices": [[0, 0]], "triangles": [0, 0, 1]}, {"id": "E"}]})");
    EXPECT_EQ(body->Parameters().size(), 1u);
    EXPECT_EQ(body->Drawables().size(), 1u);
    EXPECT_THAT(lines, ElementsAre(HasSubstr("girl: parameters[1]"), HasSubstr("girl: parameters[2]"),
                                   HasSubstr("girl: drawables[0]"), HasSubstr("girl: eyes[0]")));
    Live2DHooks::asset = [](const std::string& kind, const std::string& path) -> Ref<Object> {
        return kind + path == "Live2DDatagirl.json" ? new Live2DData("girl", BytesOf(girl)) : nullptr;
    };
    const auto late = Scene::New("late")->Add<Live2DBody>();
    late->dataPath = "girl.json";
    // Called by hand, because the body was added to an active object before it had a path.
    late->EnableStep();
    EXPECT_EQ(late->Parameters().size(), 4u);
    Make("no JSON");
    EXPECT_TRUE(body->Parameters().empty());
}
} // namespace
