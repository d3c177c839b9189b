// A frame at 1280 by 720, of a battle or of a screen outside it, shall cost at most 40 times copying its pixels.
#include "engine/paint/Painter.h"
#include "engine/render/Camera.h"
#include "engine/render/Font.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ReadyMade.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include <benchmark/benchmark.h>
#include <cstring>

using namespace Engine;

namespace {
constexpr int Units = 70;
constexpr int Bullets = 300;
constexpr int Numbers = 30;

void CopyFrame(benchmark::State& state) {
    const std::vector<Color32> from(1280 * 720);
    std::vector<Color32> to(from.size());
    for (auto _ : state) {
        std::memcpy(to.data(), from.data(), from.size() * sizeof(Color32));
        benchmark::DoNotOptimize(to.data());
    }
}

BENCHMARK(CopyFrame);

void AddShape(const Ref<SceneObject>& root, ReadyMade kind, Vec3 position, Vec3 scale) {
    const Ref<SceneObject> shape = NewReadyMade(kind);
    shape->SetParent(root);
    shape->SetPosition(position);
    shape->SetLocalScale(scale);
}

// Spreads things evenly over the part of the floor that the camera sees.
Vec3 Spot(int index, float height) {
    return {Wrap(float(index) * 0.618f, 1) * 22 - 11, height, Wrap(float(index) * 0.755f, 1) * 14 - 6};
}

void PaintHud(Font& font) {
    Painter painter(RenderTexture::Screen());
    for (int i = 0; i < Units; ++i) {
        const Vec2 place{float(i % 10) * 120 + 40, float(i / 10) * 90 + 60};
        painter.Rectangle({place.x, place.y, 60, 8}, Color{0, 0, 0, 0.6f});
        painter.Rectangle({place.x + 1, place.y + 1, 40, 6}, Color{1, 0.2f, 0.2f, 1});
        if (i < Numbers) painter.Text(font, 22, "1234", place + Vec2{0, 14}, Color::White);
    }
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
    for (int i = 0; i < Bullets; ++i) AddShape(root, ReadyMade::Sphere, Spot(Units + i, 1), Vec3::One * 0.25f);

    const Ref<Font> font = Font::Default();
    for (auto _ : state) {
        App::Step(0);
        benchmark::DoNotOptimize(RenderTexture::Screen().Pixels());
        PaintHud(*font);
    }
    Scene::DestroyNow(root);
}

BENCHMARK(BattleFrame);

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
    const auto add = [&]<class Part>(std::type_identity<Part>, Vec2 place, Vec2 size) {
        const Ref<Part> part = Scene::New("Part", canvas->Object())->template Add<Part>();
        part->Rect().SetSize(size);
        part->Rect().SetAnchoredPosition(place);
        return part;
    };
    add(std::type_identity<RawImage>(), {}, {1280, 720})->SetTexture(backdrop);
    for (int i = 0; i < Columns * Rows; ++i) {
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
    Scene::DestroyNow(backdrop);
    Scene::DestroyNow(icon);
}

BENCHMARK(ScreenFrame);

void FullScreenPicture(benchmark::State& state) {
    const Ref<Texture> picture = new Texture(1000, 600);
    for (auto _ : state) Painter(RenderTexture::Screen()).Rectangle({0, 0, 1280, 720}, Color::White, picture);
    Scene::DestroyNow(picture);
}

BENCHMARK(FullScreenPicture);
} // namespace
