// A frame at 1280 by 720, of a battle, of a screen outside it, of the decorated cafe or of the sample's first level,
// shall cost at most 40 times copying its pixels.
#include "engine/paint/Painter.h"
#include "app/sample/Play.h"
#include "engine/render/Camera.h"
#include "engine/render/Font.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ReadyMade.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/hud/screen/UI_Fight.h"
#include "testing/GameTest.h"
#include <benchmark/benchmark.h>
#include <cstring>

using namespace Engine;

namespace {
// Measures how long the software needs for several kinds of picture, with a plain copy of the
// pixels in CopyFrame as the yardstick. The scene benchmarks build their objects before the timed
// loop; inside it they step the app by zero seconds, so that no time passes in the scene, and ask
// for the screen's pixels. What they build they destroy afterwards, because the library may call a
// benchmark function several times. FightFrame differs: it keeps one running game for good and so
// has to be registered last.
constexpr int Units = 70;
constexpr int Bullets = 300;
constexpr int Numbers = 30;

void CopyFrame(benchmark::State& state) {
    const std::vector<Color32> from(1280 * 720);
    std::vector<Color32> to(from.size());
    for (auto _ : state) {
        std::memcpy(to.data(), from.data(), from.size() * sizeof(Color32));
        // Nothing reads the copy, so without this the compiler could leave it out.
        benchmark::DoNotOptimize(to.data());
    }
}

// Processor time of the whole process counts work on other threads too, so spreading the painting
// over threads doesn't make it look cheaper.
BENCHMARK(CopyFrame)->MeasureProcessCPUTime();

// The shape hangs below the root, since the benchmarks destroy only the root and not the single
// shapes.
void AddShape(const Ref<SceneObject>& root, ReadyMade kind, Vec3 position, Vec3 scale) {
    const Ref<SceneObject> shape = NewReadyMade(kind);
    shape->SetParent(root);
    shape->SetPosition(position);
    shape->SetLocalScale(scale);
}

// Spreads things evenly over the part of the floor that the camera sees.
Vec3 Spot(int index, float height) {
    // Steps of 0.618 and 0.755, wrapped at 1, scatter successive indices without a random
    // generator. x runs from -11 to 11 and z from -6 to 8; index 1 lands at x = 0.618 * 22 - 11 =
    // 2.6 and z = 0.755 * 14 - 6 = 4.57.
    return {Wrap(float(index) * 0.618f, 1) * 22 - 11, height, Wrap(float(index) * 0.755f, 1) * 14 - 6};
}

void PaintHud(Font& font) {
    Painter painter(RenderTexture::Screen());
    for (int i = 0; i < Units; ++i) {
        // Ten bars to a row: unit 23 is in column 3 of row 2, at x = 400 and y = 240. The 70 units
        // fill seven rows, and the last bar ends at x = 1180, still within the screen.
        const Vec2 place{float(i % 10) * 120 + 40, float(i / 10) * 90 + 60};
        painter.Rectangle({place.x, place.y, 60, 8}, Color{0, 0, 0, 0.6f});
        painter.Rectangle({place.x + 1, place.y + 1, 40, 6}, Color{1, 0.2f, 0.2f, 1});
        if (i < Numbers) painter.Text(font, 22, "1234", place + Vec2{0, 14}, Color::White);
    }
    // These squares are see-through, so what lies below them has to be blended in.
    for (int i = 0; i < 6; ++i) painter.Rectangle({float(i) * 200 + 40, 20, 130, 130}, Color{1, 1, 1, 0.3f});
}

void BattleFrame(benchmark::State& state) {
    const Ref<SceneObject> root = Scene::New("Battle");
    const Ref<SceneObject> eye = Scene::New("Eye", root);
    eye->Add<Camera>();
    eye->SetPosition({0, 13, -9});
    eye->LookAt({});
    AddShape(root, ReadyMade::Cube, {0, -0.5f, 0}, {80, 1, 80});
    for (int i = 0; i < Units; ++i) AddShape(root, ReadyMade::Capsule, Spot(i, 0.9f), Vec3::One * 0.9f);
    // Bullets go on with the indices after the units, so they don't repeat the units' spots.
    for (int i = 0; i < Bullets; ++i) AddShape(root, ReadyMade::Sphere, Spot(Units + i, 1), Vec3::One * 0.25f);

    const Ref<Font> font = Font::Default();
    for (auto _ : state) {
        App::Step(0);
        benchmark::DoNotOptimize(RenderTexture::Screen().Pixels());
        // The bars and numbers are painted after the step, to lie on top of the scene.
        PaintHud(*font);
    }
    Scene::DestroyNow(root);
}

BENCHMARK(BattleFrame)->MeasureProcessCPUTime();

// A screen like the inventory: a backdrop, and a grid of cells with frame, picture and two lines of text.
void ScreenFrame(benchmark::State& state) {
    constexpr int Columns = 8;
    constexpr int Rows = 4;
    const Ref<SceneObject> root = Scene::New("Screen");
    const Ref<Camera> eye = Scene::New("Eye", root)->Add<Camera>();
    eye->isParallel = true;
    const Ref<Canvas> canvas = Scene::New("Canvas", root)->Add<Canvas>();
    canvas->SetCamera(eye);
    canvas->SetMode(CanvasMode::Camera);

    const Ref<Texture> backdrop = new Texture(1000, 600), icon = new Texture(128, 128);
    backdrop->SetPixels(std::vector(1000 * 600, Color32(40, 60, 90)));
    icon->SetPixels(std::vector(128 * 128, Color32(200, 160, 90, 200)));
    // The type comes in as an empty argument, because a template lambda can't be called with plain
    // angle brackets. Sizes and places are set on the part's rectangle, relative to its anchor.
    const auto add = [&]<class Part>(std::type_identity<Part>, Vec2 place, Vec2 size) {
        const Ref<Part> part = Scene::New("Part", canvas->Object())->template Add<Part>();
        part->Rect().SetSize(size);
        part->Rect().SetAnchoredPosition(place);
        return part;
    };
    add(std::type_identity<RawImage>(), {}, {1280, 720})->SetTexture(backdrop);
    for (int i = 0; i < Columns * Rows; ++i) {
        // The offsets are half the grid's extent, 7 * 150 / 2 and 3 * 160 / 2, which centres it.
        // Cell 10, in column 2 of row 1, gets x = -225 and y = -80.
        const Vec2 place{float(i % Columns) * 150 - 525, float(i / Columns) * 160 - 240};
        add(std::type_identity<Image>(), place, {140, 150})->SetColor({1, 1, 1, 0.3f});
        add(std::type_identity<RawImage>(), place + Vec2{0, 15}, {100, 100})->SetTexture(icon);
        for (const float height : {-45.0f, -62.0f}) {
            const Ref<UiText> text = add(std::type_identity<UiText>(), place + Vec2{0, height}, {130, 20});
            text->SetText("Item with a name");
        }
    }
    for (auto _ : state) {
        App::Step(0);
        benchmark::DoNotOptimize(RenderTexture::Screen().Pixels());
    }
    Scene::DestroyNow(root);
    // The textures don't hang below the root, so they need to be destroyed on their own.
    Scene::DestroyNow(backdrop);
    Scene::DestroyNow(icon);
}

BENCHMARK(ScreenFrame)->MeasureProcessCPUTime();

// A cell of a grid is a square of its own, with the whole picture.
Ref<Mesh> GridMesh(int columns, int rows) {
    constexpr float Cell = 0.3f;
    std::vector<Vec3> vertices;
    std::vector<int> triangles;
    std::vector<Vec2> uv;
    for (int i = 0; i < columns * rows; ++i) {
        // Taken before the four corners are added, this is the index of the cell's first vertex:
        // cell 2 starts at 8. Cells share no vertices, because a corner common to two cells would
        // need a different texture coordinate for each.
        const int first = static_cast<int>(vertices.size());
        const Vec3 corner{(float(i % columns) - columns * 0.5f) * Cell, 0, (float(i / columns) - rows * 0.5f) * Cell};
        for (const Vec2 at : {Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 0}, Vec2{1, 1}}) {
            vertices.push_back(corner + Vec3{at.x * Cell, 0, at.y * Cell});
            uv.push_back(at);
        }
        // Both triangles run in the same direction, so they face the same side. Cell 2 gives 8, 9,
        // 10 and 9, 11, 10.
        triangles.insert(triangles.end(), {first, first + 1, first + 2, first + 1, first + 3, first + 2});
    }
    const Ref<Mesh> mesh = new Mesh;
    mesh->SetVertices(vertices);
    mesh->SetTriangles(triangles);
    mesh->data.uv = uv;
    // The bounds are computed from the vertices, so this has to follow SetVertices.
    mesh->ComputeBounds();
    return mesh;
}

// The cafe while it is decorated: many pieces, and the see-through grids on which they stand.
void EditorFrame(benchmark::State& state) {
    constexpr int Pieces = 200, Grids = 1;
    const Ref<SceneObject> root = Scene::New("Cafe");
    const Ref<SceneObject> eye = Scene::New("Eye", root);
    eye->Add<Camera>();
    eye->SetPosition({0, 9, -7});
    eye->LookAt({});
    AddShape(root, ReadyMade::Cube, {0, -0.5f, 0}, {80, 1, 80});
    for (int i = 0; i < Pieces; ++i) AddShape(root, ReadyMade::Cube, Spot(i, 0.2f), Vec3::One * 0.4f);

    const Ref<Texture> picture = new Texture(32, 32);
    picture->SetPixels(std::vector(32 * 32, Color32(255, 255, 255, 90)));
    // With clamping, the edge of a cell doesn't mix in colour from the opposite edge of the
    // picture.
    picture->wrap = TextureWrap::Clamp;
    const Ref<Material> material = new Material(Shader::Find("Transparent"));
    material->SetMainTexture(picture);
    // 45 by 24 cells of 0.3 metres cover 13.5 by 7.2 metres, with 1080 squares and 4320 vertices.
    const Ref<Mesh> mesh = GridMesh(45, 24);
    for (int i = 0; i < Grids; ++i) { // those of floors lie over each other
        const Ref<SceneObject> grid = Scene::New("Grid", root);
        // The floor's top is at height 0, so the first grid lies 0.02 above it. At equal height
        // the two would compete for the same depth.
        grid->SetPosition({0, 0.02f * float(i + 1), 0});
        grid->Add<MeshHolder>()->SetSharedMesh(mesh);
        grid->Add<MeshRenderer>()->SetSharedMaterial(material);
    }
    for (auto _ : state) {
        App::Step(0);
        benchmark::DoNotOptimize(RenderTexture::Screen().Pixels());
    }
    // The root goes first, so that no renderer is left that uses the picture, the material or the
    // mesh.
    Scene::DestroyNow(root);
    for (const Ref<Object>& asset : {Ref<Object>(picture), Ref<Object>(material), Ref<Object>(mesh)})
        Scene::DestroyNow(asset);
}

BENCHMARK(EditorFrame)->MeasureProcessCPUTime();

void FullScreenPicture(benchmark::State& state) {
    const Ref<Texture> picture = new Texture(1000, 600);
    for (auto _ : state) {
        // The painter is a temporary that ends with this statement, before the pixels are read.
        // The picture is stretched by 1.28 across and 1.2 down, so this is scaled sampling and not
        // a copy.
        Painter(RenderTexture::Screen()).Rectangle({0, 0, 1280, 720}, Color::White, picture);
        benchmark::DoNotOptimize(RenderTexture::Screen().Pixels());
    }
    Scene::DestroyNow(picture);
}

BENCHMARK(FullScreenPicture)->MeasureProcessCPUTime();

// The first level in the middle of its fight, with all that its screen shows.
class FirstLevel : public Testing::GameTest {
  public:
    // The order counts: the systems must run before the level is entered, and the squad must fight
    // by itself before the 14 seconds pass. The fixed seed keeps the fight comparable between
    // runs.
    FirstLevel() {
        StartAllSystems();
        Sample::EnterLevel(1, /*seed=*/7);
        Game::UI_Fight::RequestAutoFight(true);
        Testing::StepSeconds(14);
    }

  private:
    // Empty, as the constructor does the work and the object is made by hand, not by a test
    // runner.
    void TestBody() override {}
};

// The last benchmark, since the game stays.
void FightFrame(benchmark::State& state) {
    // Built on the first call and kept for later ones, so the 14 seconds are played once. It is
    // held by reference to a heap object, so no destructor runs at exit.
    static FirstLevel& level = *new FirstLevel;
    benchmark::DoNotOptimize(&level);
    for (auto _ : state) {
        App::Step(0);
        benchmark::DoNotOptimize(RenderTexture::Screen().Pixels());
    }
}

BENCHMARK(FightFrame)->MeasureProcessCPUTime();
} // namespace
