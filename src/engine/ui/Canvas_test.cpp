#include "engine/reflect/Register.h"
#include "engine/render/ReadyMade.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TreeFile.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiText.h"
#include <gtest/gtest.h>

using namespace Engine;

namespace {
struct CanvasTest : testing::Test {
    Ref<Canvas> canvas;

    CanvasTest() {
        Screen::SetResolution(200, 100);
        canvas = Scene::New("canvas")->Add<Canvas>();
    }

    Ref<SceneObject> Top() { return canvas->Object(); }

    template <class T>
    Ref<T> New(const Ref<SceneObject>& parent, Vec2 place = {}, Vec2 size = {100, 100}) {
        auto part = Scene::New("part", parent)->Add<T>();
        part->Object()->template GetOrAdd<UiRect>()->SetAnchoredPosition(place);
        part->Object()->template Get<UiRect>()->SetSize(size);
        return part;
    }

    static Color Pixel(int x, int y) { return RenderTexture::Screen().Pixel(x, y); }
};

#define EXPECT_SPOT(a, b) EXPECT_PRED2((Near<std::remove_cvref_t<decltype(a)>>), a, b)

TEST_F(CanvasTest, RectanglesHangOnTheirAnchors) {
    auto panel = New<UiRect>(Top(), {10, 0}, {100, 40}), inner = New<UiRect>(panel->Object());
    EXPECT_SPOT(panel->Object()->Position(), (Vec3{110, 50, 0}));
    inner->SetAnchorMin({0, 0});
    inner->SetAnchorMax({1, 1});
    inner->SetSize({-20, -10});
    EXPECT_EQ(inner->LaidOutSize(), (Vec2{80, 30}));
    panel->SetSize({200, 40});
    EXPECT_EQ(inner->Width(), 180);
    inner->SetPivot({0, 0});
    EXPECT_EQ(inner->AnchoredPosition(), Vec2()); // the numbers stay, the rectangle moves
    EXPECT_SPOT(inner->Object()->LocalPosition(), (Vec3{-100, -20, 0}));
    inner->SetOffsetMin({5, 6});
    inner->SetOffsetMax({-7, -8});
    EXPECT_EQ(inner->Size(), (Vec2{-12, -14}));
    EXPECT_SPOT(inner->WorldCorners()[2], (Vec3{110 + 100 - 7, 50 + 20 - 8, 0}));

    // Who moves the object moves the rectangle.
    panel->Object()->SetLocalPosition({30, 5, 2});
    EXPECT_EQ(panel->AnchoredPosition3D(), (Vec3{30, 5, 2}));
    auto corner = New<UiRect>(Top());
    corner->SetAnchorMin({1, 1});
    corner->SetAnchorMax({1, 1});
    EXPECT_SPOT(corner->Object()->Position(), (Vec3{200, 100, 0}));
    corner->Object()->SetParent(panel->Object(), Keep::World);
    EXPECT_SPOT(corner->AnchoredPosition(), (Vec2{200 - 130 - 100, 100 - 55 - 20}));
    auto copy = Scene::Copy(corner, {.parent = Top()}); // keeps its own numbers below another parent
    EXPECT_SPOT(copy->AnchoredPosition(), corner->AnchoredPosition());
    EXPECT_SPOT(copy->Object()->LocalPosition().XY(), (Vec2{100 - 30, 50 + 25}));
}

TEST_F(CanvasTest, ScalesToTheScreen) {
    auto scaler = Top()->Add<CanvasScaler>();
    auto& rect = *Top()->Get<UiRect>();
    Screen::SetResolution(1000, 700);
    App::Step(0.02);
    EXPECT_EQ(rect.LaidOutSize(), (Vec2{1280, 1280.0f * 700 / 1000}));
    scaler->SetMatch(1);
    EXPECT_EQ(rect.LaidOutSize(), (Vec2{720.0f * 1000 / 700, 720}));
    EXPECT_SPOT(rect.WorldCorners()[2], (Vec3{1000, 700, 0}));

    // In front of a camera it fills the view, and screen points find their way to it.
    auto camera = Scene::New("eye")->Add<Camera>();
    camera->Object()->SetPosition({5, 6, 7});
    camera->Object()->SetAngles({10, 20, 0});
    canvas->SetCamera(camera);
    canvas->SetMode(CanvasMode::Camera);
    Vec3 corner = camera->WorldToScreen(rect.WorldCorners()[2]);
    EXPECT_NEAR(corner.x, 1000, 0.5f);
    EXPECT_NEAR(corner.y, 700, 0.5f);
    EXPECT_NEAR(corner.z, 100, 0.1f);
    auto button = New<Image>(Top(), {100, 50}, {20, 20});
    Vec3 middle = camera->WorldToScreen(button->Object()->Position());
    EXPECT_TRUE(button->Rect().Contains(middle.XY(), camera));
    EXPECT_FALSE(button->Rect().Contains(middle.XY() + Vec2{15, 0}, camera));
    camera->Object()->SetAngles({10, 200, 0});
    Vec2 out;
    EXPECT_FALSE(button->Rect().ScreenToLocal(middle.XY(), camera, out)); // behind it now
}

// A camera shows its canvases and renderers in one order.
TEST_F(CanvasTest, SortsWithTheRenderers) {
    const auto camera = Scene::New("eye")->Add<Camera>();
    camera->isParallel = true;
    const auto model = NewReadyMade(ReadyMade::Cube);
    model->SetLocalScale({4, 4, 4});
    model->SetPosition({0, 0, 50});
    model->Get<Renderer>()->OwnMaterial()->SetMainColor(Color::Red);
    canvas->SetCamera(camera);
    canvas->SetMode(CanvasMode::Camera);
    New<Image>(Top(), {}, {400, 400})->SetColor(Color::Blue);

    const struct {
        int canvasOrder;
        float modelDistance;
        bool isModelSeen;
    } cases[] = {{-10, 50, true}, {-10, 150, true}, {0, 50, true}, {0, 100, true}, {0, 150, false}, {10, 50, false}};

    for (const auto& [canvasOrder, modelDistance, isModelSeen] : cases) {
        canvas->sortingOrder = canvasOrder;
        model->SetPosition({0, 0, modelDistance});
        App::Step(0.02);
        EXPECT_EQ(Pixel(100, 50).r > 0.4f, isModelSeen) << canvasOrder << " " << modelDistance;
        EXPECT_EQ(Pixel(5, 5), Color::Blue);
    }
}

TEST_F(CanvasTest, StaysWhereItIsWithACameraOfItsOwn) {
    const auto camera = Scene::New("eye", Top())->Add<Camera>();
    camera->isParallel = true;
    camera->Object()->SetLocalPosition({0, 0, -50});
    canvas->SetCamera(camera);
    canvas->SetMode(CanvasMode::Camera);
    New<Image>(Top(), {}, {400, 400})->SetColor(Color::Blue);
    const Vec3 before = Top()->Position();
    for (int i = 0; i < 3; ++i) App::Step(0.02);
    EXPECT_EQ(Top()->Position(), before);
    EXPECT_EQ(Pixel(3, 3), Color::Blue);
}

TEST_F(CanvasTest, StandsInTheWorld) {
    auto camera = Scene::New("eye")->Add<Camera>();
    camera->clearing = Clearing::Color;
    camera->background = Color::Blue;
    canvas->SetMode(CanvasMode::World);
    Top()->SetPosition({0, 0, 10});
    New<Image>(Top(), {}, {4, 4});
    App::Step(0.02);
    EXPECT_EQ(Top()->Position(), (Vec3{0, 0, 10}));
    EXPECT_EQ(Pixel(100, 50), Color::White);
    EXPECT_EQ(Pixel(130, 50), Color::Blue);
    Scene::Destroy(canvas);
    App::Step(0.02);
    App::Step(0.02);
    EXPECT_EQ(Pixel(100, 50), Color::Blue);
}

TEST_F(CanvasTest, PaintsInOrder) {
    auto back = New<Image>(Top()), front = New<Image>(Top(), {50, 0});
    back->SetColor(Color::Red);
    front->SetColor(Color::Green);
    App::Step(0.02);
    EXPECT_EQ(Pixel(60, 50), Color::Red);
    EXPECT_EQ(Pixel(120, 50), Color::Green);
    EXPECT_EQ(Pixel(20, 50), Color::Black);
    back->Object()->SetIndex(5);
    front->Object()->Add<CanvasGroup>()->alpha = 0.5f;
    App::Step(0.02);
    EXPECT_EQ(Pixel(120, 50), Color::Red);
    EXPECT_NEAR(Pixel(180, 50).g, 0.5f, 0.01f);
    auto own = front->Object()->Add<Canvas>();
    own->sortingOrder = 1;
    App::Step(0.02);
    EXPECT_EQ(Pixel(120, 50), Color::Red);
    own->overridesSorting = true;
    App::Step(0.02);
    EXPECT_NEAR(Pixel(120, 50).g, 0.5f, 0.01f);

    // A mask cuts off what is below it, and the material that is drawn with is a copy.
    auto inner = New<Image>(back->Object(), {0, 0}, {400, 10});
    inner->SetColor(Color::Blue);
    auto shared = inner->DrawnMaterial();
    back->Object()->Add<Mask>();
    App::Step(0.02);
    EXPECT_EQ(Pixel(60, 50), Color::Blue);
    EXPECT_EQ(Pixel(45, 50), Color::Black);
    EXPECT_NE(inner->DrawnMaterial(), shared);
    EXPECT_EQ(inner->DrawnMaterial(), inner->DrawnMaterial());

    // A turned one cuts along its edges.
    inner->Rect().SetSize({400, 400});
    back->Object()->SetRotation(Rotation::About(Vec3::Forward, 45));
    App::Step(0.02);
    EXPECT_EQ(Pixel(40, 50), Color::Blue);
    EXPECT_EQ(Pixel(40, 90), Color::Black);
}

TEST_F(CanvasTest, MaterialsShowOnGraphics) {
    const Ref<Texture> green = new Texture(1, 1);
    green->SetPixel(0, 0, Color::Green);
    const Ref<Material> look = new Material(Shader::Find("UI/Default"));
    const auto image = New<RawImage>(Top(), {}, {100, 100});
    image->SetMaterial(look);
    const auto shown = [&](int x = 100, int y = 50) {
        App::Step(0.02);
        return Pixel(x, y);
    };
    EXPECT_EQ(shown(), Color::White);
    look->SetMainTexture(green); // stands in for the graphic's own
    EXPECT_EQ(shown(), Color::Green);
    look->SetFloat("_CutOut", 0.5f);
    EXPECT_NEAR(shown().g, 0.5f, 0.01f);
    look->SetFloat("_CutOut", 0);
    look->SetFloat("_GrayFactor", 1);
    EXPECT_EQ(shown().r, shown().g);
    look->SetFloat("_UseGray", 0);

    look->SetFloat("_L", 0.25f);
    look->SetFloat("_T", 0.5f);
    EXPECT_EQ(shown(70, 30), Color::Black);
    EXPECT_EQ(shown(80, 30), Color::Green);
    EXPECT_EQ(shown(80, 60), Color::Black);
}

struct Shift final : MeshModifier {
    int calls = 0;

    void ModifyMesh(UiMesh& mesh) override {
        ++calls;
        for (UiVertex& vertex : mesh.vertices) vertex.position.y += 30;
    }
    DESCRIBE(Shift, (MeshModifier))
};

TEST_F(CanvasTest, ModifiersChangeTheMesh) {
    auto image = New<Image>(Top(), {}, {20, 20});
    auto shift = image->Object()->Add<Shift>();
    App::Step(0.02);
    EXPECT_EQ(Pixel(100, 80), Color::White);
    EXPECT_EQ(Pixel(100, 45), Color::Black);
    App::Step(0.02);
    EXPECT_EQ(shift->calls, 1);
    shift->SetEnabled(false); // it decides by itself
    App::Step(0.02);
    EXPECT_EQ(shift->calls, 2);
    EXPECT_EQ(Pixel(100, 80), Color::White);
    image->Object()->Add<Outline>()->SetOffset({5, 5});
    EXPECT_EQ(image->Mesh().triangles.size(), 30u);

    image->SetKind(ImageKind::Filled);
    image->SetFillShare(7);
    EXPECT_EQ(image->FillShare(), 1);
    image->SetFillWay(FillWay::Radial);
    image->SetFillShare(0.25f);
    shift->SetEnabled(false);
    App::Step(0.02);
    EXPECT_EQ(Pixel(105, 85), Color::White);
    EXPECT_EQ(Pixel(95, 70), Color::Black);
}

TEST_F(CanvasTest, TextsAreMeasured) {
    auto text = New<UiText>(Top(), {}, {100, 40});
    text->SetFontSize(16);
    text->SetText("<color=#ff0000>Hello</color>");
    Font& font = *text->Font();
    EXPECT_EQ(text->WantedWidth(), font.Width("Hello", 16));
    EXPECT_EQ(text->AdvanceOf("Hello"), font.Width("Hello", 16));
    EXPECT_EQ(text->WantedHeight("a\nb\n"), 3 * font.LineHeight(16));
    EXPECT_EQ(text->WantedWidth("1 < 2 <b>3"), font.Width("1 < 2 3", 16));
    EXPECT_EQ(text->WantedWidth("<quad class=smile>"), 16) << "an inline image";
    EXPECT_EQ(text->WantedWidth("<b>" + UiText::Quoted("<size=99>a</b>")), font.Width("<size=99>a</b>", 16));
    EXPECT_EQ(font.Width("a\U0001F600", 16), font.Width("a", 16)) << "the font has no such letter";
    EXPECT_EQ(text->WantedWidth("a\tb"), font.Width("a    b", 16)) << "a tab is as wide as four blanks";

    // How many characters show: whole lines, marks included.
    float width = static_cast<float>(font.Width("one two", 16)) + 1, line = static_cast<float>(font.LineHeight(16));
    EXPECT_EQ(text->ShownCharacters("one two three", {width, line}), 8);
    EXPECT_EQ(text->ShownCharacters("one <b>two</b> three", {width, line}), 15);
    EXPECT_EQ(text->ShownCharacters("one two three", {width, 2 * line}), 13);
    EXPECT_EQ(text->ShownCharacters("one", {width, 3}), 0);
    text->SetCutsAtBottom(false);
    EXPECT_EQ(text->ShownCharacters("one two three", {width, line}), 13);

    int changes = 0;
    text->onVerticesDirty.Add([&] {
        ++changes;
        text->SetText("again");
    });
    text->SetText("once");
    EXPECT_EQ(text->Text(), "again");
    EXPECT_EQ(changes, 2);

    text->SetText("<a href=shop class=URL>xxxxx</a>");
    text->onVerticesDirty.Clear();
    text->SetText("<a href=shop class=URL>xxxxx</a>yyyyyyyy");
    auto link = text->LinkAt({55, 62}, nullptr);
    ASSERT_TRUE(link);
    EXPECT_EQ(link->name + link->className, "shopURL");
    EXPECT_FALSE(text->LinkAt({140, 62}, nullptr));
}

TEST_F(CanvasTest, LayoutsAreUpToDateWhenRead) {
    auto list = New<VerticalLayout>(Top(), {}, {100, 10});
    list->SetSpacing(5);
    list->SetPadding({1, 2, 3, 4});
    list->Object()->Add<ContentFitter>();
    auto first = New<UiRect>(list->Object(), {}, {50, 20}), second = New<UiRect>(list->Object(), {}, {70, 30});
    EXPECT_EQ(list->Rect().LaidOutSize(), (Vec2{73, 62}));
    EXPECT_EQ(second->AnchoredPosition(), (Vec2{1 + 35, -(3 + 20 + 5 + 15)}));
    first->Object()->SetActive(false);
    EXPECT_EQ(list->Rect().Height(), 37);
    second->Object()->Add<LayoutElement>()->SetWanted({10, 11});
    list->SetSetsHeight(true);
    EXPECT_EQ(second->Height(), 11);
    second->Object()->Get<LayoutElement>()->SetMost({-1, 7});
    EXPECT_EQ(second->Height(), 7);
    second->Object()->Get<LayoutElement>()->SetMost({-1, -1});

    // Moved by code, a member stays there until the layout has a reason to put it back.
    first->Object()->SetActive(true);
    App::Step(0.02);
    Vec2 place = second->AnchoredPosition();
    second->SetAnchoredPosition({0, 0});
    App::Step(0.02);
    EXPECT_EQ(second->AnchoredPosition(), Vec2());
    first->Object()->SetIndex(1);
    App::Step(0.02);
    EXPECT_GT(second->AnchoredPosition().y, place.y);
    first->Object()->SetParent(Top());
    EXPECT_EQ(list->Rect().Height(), 11 + 7);

    auto label = New<UiText>(Top());
    label->Object()->Add<ContentFitter>();
    label->SetText("Hello");
    float width = label->Rect().Width();
    EXPECT_EQ(width, label->WantedWidth());
    label->SetText("Hello Hello");
    EXPECT_GT(label->Rect().Width(), width);

    auto grid = New<GridLayout>(Top(), {}, {100, 100});
    grid->SetCellSize({30, 20});
    grid->SetSpacing({5, 5});
    Ref<UiRect> cell;
    for (int i = 0; i < 4; ++i) cell = New<UiRect>(grid->Object());
    EXPECT_EQ(cell->Width(), 30);
    EXPECT_EQ(cell->AnchoredPosition(), (Vec2{15, -(25 + 10)}));

    auto row = New<HorizontalLayout>(Top(), {}, {100, 10});
    row->SetSetsWidth(true);
    for (float share : {1.0f, 3.0f}) {
        cell = New<UiRect>(row->Object());
        auto element = cell->Object()->Add<LayoutElement>();
        element->SetWanted({10, 10});
        element->SetFlexible({share, 0});
    }
    EXPECT_EQ(cell->Width(), 10 + 80 * 0.75f);
}

TEST_F(CanvasTest, PanelsAreAuthored) {
    auto panel = TreeFile::ReadPrefab(R"({"name": "Shop", "components": [{"type": "UiRect", "size": [100, 50]}],
        "children": [{"name": "Text", "components": [
            {"type": "UiRect", "anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0, 1], "size": [-10, 20]},
            {"type": "UiText", "text": "Buy", "alignment": "Center", "color": [1, 0, 0, 1]}]}]})",
                                      "shop.json", {});
    auto copy = Scene::Copy(panel, {.parent = Top()});
    auto text = copy->Child("Text")->Get<UiText>();
    EXPECT_EQ(text->Alignment(), Alignment::Center);
    EXPECT_EQ(text->Rect().LaidOutSize(), (Vec2{90, 20}));
    EXPECT_SPOT(text->Object()->Position(), (Vec3{100 - 50, 50 + 25, 0}));
}
REGISTER(Shift)
} // namespace
