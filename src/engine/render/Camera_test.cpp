/*
 * Checks the arithmetic and the lookup of cameras on scene objects made by code. The expected
 * centre (640, 360) holds for a screen of 1280 by 720, which a camera without a target measures
 * itself by. The lookup test also needs a scene that starts without a tagged camera.
 */
#include "engine/io/File.h"
#include "engine/paint/Painter.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawing.h"
#include "engine/render/Font.h"
#include "engine/render/ImageEffect.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ReadyMade.h"
#include "engine/render/Screen.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/TextMesh.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include <gtest/gtest.h>

using namespace Engine;

namespace {
Ref<Camera> NewCamera(Vec3 position, std::string_view name = "Camera") {
    auto object = Scene::New(name);
    object->SetPosition(position);
    return object->Add<Camera>();
}

void Expect(Vec3 seen, Vec3 wanted, float tolerance = 1e-3f) {
    EXPECT_NEAR(seen.x, wanted.x, tolerance);
    EXPECT_NEAR(seen.y, wanted.y, tolerance);
    EXPECT_NEAR(seen.z, wanted.z, tolerance);
}

TEST(Camera, TurnsScreenPositionsIntoWorldPositionsAndBack) {
    auto camera = NewCamera({1, 2, -10});
    camera->Object()->SetLocalScale({}); // a view ignores scale
    Expect(camera->WorldToScreen({1, 2, 0}), {640, 360, 10});
    // Two units behind the camera but on its axis: x and y stay at the centre, and only the sign
    // of z tells.
    Expect(camera->WorldToScreen({1, 2, -12}), {640, 360, -2});
    EXPECT_GT(camera->WorldToScreen({2, 3, 0}).x, 640);
    EXPECT_GT(camera->WorldToScreen({2, 3, 0}).y, 360);
    // The ray starts at the near plane: -10 + 0.3 = -9.7.
    Expect(camera->ScreenToRay({640, 360}).origin, {1, 2, -9.7f});
    Expect(camera->ScreenToRay({640, 360}).direction, Vec3::Forward);
    camera->SetEnabled(false);
    camera->Object()->SetAngles({20, 130, 5});
    for (bool parallel : {false, true}) {
        camera->isParallel = parallel;
        // The scale is still zero, so ToWorld serves only for the origin; the offset goes through
        // the rotation alone.
        Vec3 point = camera->Object()->ToWorld({}) + camera->Object()->Rotation() * Vec3{2, -1, 30};
        Expect(camera->ScreenToWorld(camera->WorldToScreen(point)), point);
    }
    camera->worldToCamera = Matrix::Identity; // by hand; it looks along -z
    Expect(camera->WorldToScreen({0, 0, -5}), {640, 360, 5});
}

TEST(Camera, ANarrowTargetMayShowAllThatAWideOneDoes) {
    auto camera = NewCamera({0, 0, -10});
    camera->SetEnabled(false);
    camera->fullAspect = 2;
    const auto seen = [&](int width, int height) {
        camera->target = new RenderTexture(width, height, 0);
        Vec3 at = camera->WorldToScreen({4, 0, 0});
        return at.x / float(width);
    };
    // At distance 10 an aspect of 2 shows 11.55 to each side, so x = 4 lands at 0.673 of the
    // width. The square target must give the same, while an aspect of 3 shows 17.32 and gives
    // 0.615.
    float wide = seen(200, 100);
    EXPECT_NEAR(seen(100, 100), wide, 1e-5f);
    EXPECT_LT(seen(300, 100), wide);
}

TEST(Camera, IsFoundByTagAndInDrawingOrder) {
    EXPECT_FALSE(Camera::Main());
    auto late = NewCamera({}, "late"), a = NewCamera({}, "a"), b = NewCamera({}, "b"), off = NewCamera({}, "off");
    late->depth = 5;
    off->Object()->SetTag("MainCamera");
    b->Object()->SetTag("MainCamera");
    EXPECT_EQ(Camera::Main(), b); // the order is that of creation
    // Left enabled, it would be a fourth camera in All, and Main would find it once b is
    // destroyed.
    off->SetEnabled(false);
    // The null entry shows that All empties the list first.
    std::vector<Ref<Camera>> all{nullptr};
    EXPECT_EQ(Camera::All(all), 3);
    EXPECT_EQ(all, (std::vector{a, b, late}));
    Scene::DestroyNow(b->Object());
    EXPECT_FALSE(Camera::Main());
}
} // namespace
