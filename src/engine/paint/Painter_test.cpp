/*
 * Checks painted pixels: tests set up objects in a scene, or a Painter of their own, and compare
 * colours at chosen places with values worked out beforehand. Scene tests use the fixture's
 * parallel camera and read the screen through At(), which steps the app first, so that a change to
 * an object shows in the next reading. Tests with a RenderTexture of their own read that directly,
 * and some change or destroy a texture between painting and reading. The last two paint the same
 * shapes by two routes and compare the pictures pixel by pixel.
 */
#include "engine/paint/Painter.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Font.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/ReadyMade.h"
#include "engine/render/Screen.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/TextMesh.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "testing/Step.h"
#include <gtest/gtest.h>

using namespace Engine;

namespace {
constexpr Color Half{1, 1, 1, 0.5f};

// One unit of the world is 10 pixels; the middle is at (20, 20).
struct PainterTest : testing::Test {
    Ref<Camera> camera = Scene::New("eye")->Add<Camera>();

    // The camera sees 2 units up and down from its middle, so 4 units fill 40 pixels. Being
    // parallel, it shows a thing equally large at any depth, so tests can move things along z and
    // keep their pixel positions.
    PainterTest() {
        Screen::SetResolution(40, 40);
        camera->Object()->SetPosition({0, 0, -10});
        camera->clearing = Clearing::Color;
        camera->background = Color::Black;
        camera->isParallel = true;
        camera->halfHeight = 2;
    }

    // A step of 0 seconds paints the scene again without letting time pass. Each reading makes its
    // own step, so a test can change an object and call this at once.
    static Color At(int x, int y) {
        App::Step(0);
        return RenderTexture::Screen().Pixel(x, y);
    }

    static Ref<Renderer> Shape(ReadyMade kind, Vec3 position, Color color) {
        auto object = NewReadyMade(kind);
        object->SetPosition(position);
        object->Get<Renderer>()->OwnMaterial()->SetMainColor(color);
        return object->Get<Renderer>();
    }

    static Ref<Texture> Checks() { // red and green below, blue and white above
        Ref<Texture> texture = new Texture(2, 2);
        // Without smoothing each quarter has one plain colour up to its edge, which the exact
        // comparisons need.
        texture->filter = TextureFilter::Point;
        texture->SetPixels(std::vector<Color32>{{255, 0, 0}, {0, 255, 0}, {0, 0, 255}, {255, 255, 255}});
        return texture;
    }
};

// The near cube covers columns 15 to 24 and the far one 20 to 29. Column 20 lies in both, so depth
// has to decide it; column 28 has only the far one, and 14 and 32 have neither.
TEST_F(PainterTest, NearThingsHideFarOnes) {
    auto near = Shape(ReadyMade::Cube, {0, 0, 0}, Color::Red);
    Shape(ReadyMade::Cube, {0.5f, 0, 2}, Color::Green);
    EXPECT_GT(At(20, 20).r, 0.4f);
    EXPECT_EQ(At(20, 20).g, 0);
    EXPECT_GT(At(28, 20).g, 0.4f);
    EXPECT_EQ(At(28, 20).r, 0);
    EXPECT_EQ(At(32, 20), Color::Black);
    EXPECT_EQ(At(14, 20), Color::Black);
    near->Object()->SetLocalScale({-1, 1, 1}); // mirrored, its front still faces the camera
    EXPECT_GT(At(20, 20).r, 0.4f);
    camera->Object()->SetPosition({0, 0, 0}); // within the near one, whose back sides aren't painted
    EXPECT_EQ(At(20, 20).r, 0);
    EXPECT_GT(At(20, 20).g, 0.4f);
}

TEST_F(PainterTest, SpritesLieOverEachOtherInOrder) {
    auto sprite = Scene::New("sprite")->Add<SpriteRenderer>();
    // One texel is one unit, so the 2 by 2 texels fill columns and rows 20 to 39, with 10 pixels
    // to a texel.
    sprite->sprite = new Sprite(Checks(), {0, 0, 2, 2}, {0, 0}, 1); // its lower left corner is in the middle
    EXPECT_EQ(At(21, 21), Color::Red);
    EXPECT_EQ(At(39, 21), Color::Green);
    EXPECT_EQ(At(21, 39), Color::Blue);
    EXPECT_EQ(At(39, 39), Color::White);
    EXPECT_EQ(At(19, 21), Color::Black);
    EXPECT_EQ(sprite->Bounds(), (Box{{1, 1, 0}, {2, 2, 0}}));

    auto veil = Scene::Copy(sprite);
    veil->color = Half;
    veil->flipsX = true;
    veil->Object()->SetPosition({0, 0, 3}); // farther, so painted first
    EXPECT_EQ(At(21, 21), Color::Red);
    // The sorting order goes before the distance, so now the veil is painted last. It is flipped
    // in its place, not about its corner, so its green lies over the red here, and half of each
    // gives 0.5 in both channels.
    veil->sortingOrder = 1;
    EXPECT_NEAR(At(21, 21).r, 0.5f, 0.01f);
    EXPECT_NEAR(At(21, 21).g, 0.5f, 0.01f);
}

TEST_F(PainterTest, RectanglesAndTextsStayWithinTheClip) {
    At(0, 0);
    Ref<RenderTexture> panel = new RenderTexture(40, 20, 0);
    Painter painter(*panel);
    painter.Clear(Color::Black);
    painter.SetClip({10, 0, 20, 20});
    // Shows the lower half of the texture: red over columns 0 to 19 and green over 20 to 39, each
    // mixed half and half with black. It ends at row 9, so row 10 stays black though the clip
    // would allow it.
    painter.Rectangle({0, 0, 40, 10}, Half, Checks(), {0, 0, 1, 0.5f});
    EXPECT_EQ(panel->Pixel(9, 5), Color::Black);
    EXPECT_NEAR(panel->Pixel(10, 5).r, 0.5f, 0.01f);
    EXPECT_NEAR(panel->Pixel(29, 5).g, 0.5f, 0.01f);
    EXPECT_EQ(panel->Pixel(30, 5), Color::Black);
    EXPECT_EQ(panel->Pixel(10, 10), Color::Black);

    painter.Clear(Color::Black);
    Font& font = *Font::Default();
    Vec2 end = painter.Text(font, 16, "HHHH", {0, 4}, Color::White);
    // Clipping takes pixels away but doesn't shorten the way the text goes.
    EXPECT_EQ(end.x, float(font.Width("HHHH", 16)));
    int left = 0, lit = 0;
    for (int y = 0; y < 20; ++y)
        for (int x = 0; x < 40; ++x) (x < 10 || x >= 30 ? left : lit) += panel->Pixel(x, y).r > 0.5f;
    EXPECT_EQ(left, 0);
    // The clip leaves 400 pixels. Too few bright ones would mean missing letters, and nearly all
    // of them would mean filled boxes in place of strokes.
    EXPECT_GT(lit, 30);
    EXPECT_LT(lit, 300);
}

TEST_F(PainterTest, BlendsAndCutsAsTheMaterialSays) {
    At(0, 0);
    Ref<RenderTexture> panel = new RenderTexture(40, 20, 0), mask = new RenderTexture(8, 8, 0);
    Painter painter(*panel);
    const Color grey{0.5f, 0.5f, 0.5f, 1}, half{0.5f, 0, 0, 0.5f};

    // Each channel is the upper colour times the source factor plus the lower one times the target
    // factor. In the second row red is 0.5 times 0.5 plus 0.5 times 1, which is 0.75; in the third
    // it is 0.25 plus 0.25. Alpha stays 1 because the picture is opaque.
    struct {
        float source, target;
        Color result;
    } const blends[] = {{BlendFactor::SourceAlpha, BlendFactor::OneMinusSourceAlpha, {0.5f, 0.25f, 0.25f, 1}},
                        {BlendFactor::SourceAlpha, BlendFactor::One, {0.75f, 0.5f, 0.5f, 1}},
                        {BlendFactor::TargetColor, BlendFactor::OneMinusSourceAlpha, {0.5f, 0.25f, 0.25f, 1}},
                        {BlendFactor::One, BlendFactor::Zero, {0.5f, 0, 0, 1}}};

    for (const auto& [source, target, result] : blends) {
        painter.Clear(grey);
        painter.Rectangle({0, 0, 40, 20}, {.color = half, .source = source, .target = target});
        for (auto part : {&Color::r, &Color::g, &Color::a})
            EXPECT_NEAR(panel->Pixel(5, 5).*part, result.*part, 0.01f) << source << " " << target;
    }

    // The left half of the mask's lower right quarter, in its green channel.
    Painter cutter(*mask);
    cutter.Clear({0, 0, 0, 0});
    cutter.Rectangle({4, 0, 2, 4}, {.onlyChannel = 1});
    // Fills blue everywhere. If the stencil read this channel in place of green, its whole place
    // would be painted, and the check at column 21 would fail.
    cutter.Rectangle({0, 0, 8, 8}, {.onlyChannel = 2});
    mask->filter = TextureFilter::Point;
    painter.Clear(Color::Black);
    // Columns 10 to 29 stretch over texels 4 to 7, with 5 pixels to a texel. Column 19 falls at
    // 5.9, within the painted texels, and column 21 at 6.3, beyond them. Row 10 lies above the
    // stencil's place.
    painter.Rectangle({0, 0, 40, 20}, {.stencil = Painter::Stencil{mask, 1, {0.5f, 0, 0.5f, 0.5f}, {10, 0, 20, 10}}});
    const std::pair<Int2, Color> spots[] = {{{9, 5}, Color::Black},
                                            {{11, 5}, Color::White},
                                            {{19, 9}, Color::White},
                                            {{21, 5}, Color::Black},
                                            {{15, 10}, Color::Black}};
    for (auto& [at, color] : spots) EXPECT_EQ(panel->Pixel(at.x, at.y), color) << at.x << " " << at.y;
}

TEST_F(PainterTest, APictureThatNobodyHasDrawnIsBlack) {
    At(0, 0);
    const Ref<RenderTexture> panel = new RenderTexture(8, 8, 0), empty = new RenderTexture(8, 8, 0);
    Painter painter(*panel);
    painter.Clear(Color::Green);
    painter.Rectangle({0, 0, 8, 8}, Color::White, empty);
    EXPECT_EQ(panel->Pixel(4, 4), Color::Black);
}

// What is painted into a transparent picture shall show wherever that is shown.
TEST_F(PainterTest, AdditivePartsShowInTransparentPictures) {
    At(0, 0);
    const Ref<RenderTexture> slot = new RenderTexture(8, 8, 0), panel = new RenderTexture(8, 8, 0);
    Painter painter(*slot);
    painter.Clear({0, 0, 0, 0});
    painter.Rectangle({0, 0, 4, 8}, Color::Blue);
    // Over the opaque blue this only adds to the colour. Beside it the ground is transparent: it
    // gets alpha 0.5 from the brightness of 0.5, and its red is raised to 1, so that showing the
    // picture gives 1 times 0.5 again.
    painter.Rectangle({0, 0, 8, 4}, {.color = {0.5f, 0, 0, 1}, .target = BlendFactor::One});
    EXPECT_NEAR(slot->Pixel(2, 2).a, 1, 0.01f);
    EXPECT_NEAR(slot->Pixel(6, 6).a, 0, 0.01f);

    Painter wall(*panel);
    wall.Clear(Color::Green);
    wall.Rectangle({0, 0, 8, 8}, Color::White, slot);
    EXPECT_NEAR(panel->Pixel(1, 1).r, 0.5f, 0.02f); // over the figure
    EXPECT_NEAR(panel->Pixel(1, 1).b, 1, 0.02f);
    EXPECT_NEAR(panel->Pixel(6, 1).r, 0.5f, 0.02f); // beside it
    EXPECT_EQ(panel->Pixel(6, 6), Color::Green);
}

TEST_F(PainterTest, LinesAndParticlesFaceTheCamera) {
    auto line = Scene::New("line")->Add<LineRenderer>();
    line->SetPointCount(2);
    line->SetPoint(0, {-1, 0, 0});
    line->SetPoint(1, {1, 0, 1});
    // 0.4 units are 4 pixels, so the line covers rows 18 to 21 around the middle. Its second point
    // lies deeper, which a parallel camera doesn't show.
    line->startWidth = line->endWidth = 0.4f;
    EXPECT_EQ(At(20, 21), Color::White);
    EXPECT_EQ(At(20, 23), Color::Black);
    EXPECT_EQ(At(31, 20), Color::Black);
    EXPECT_THROW(line->SetPoint(2, {}), std::exception);
    // Its white would otherwise cover the pixel in the middle by which the trail is checked.
    line->SetEnabled(false);

    const auto comet = Scene::New("comet")->Add<TrailRenderer>();
    comet->time = 1;
    for (const float x : {-1.0f, 0.0f, 1.0f}) {
        comet->Object()->SetPosition({x, 0, 0});
        Testing::StepSeconds(0.1f);
    }
    EXPECT_EQ(comet->PointCount(), 3);
    EXPECT_EQ(At(20, 20), Color::White);
    Testing::StepSeconds(2);
    EXPECT_EQ(At(20, 20), Color::Black) << "the way has faded";

    auto sparks = Scene::New("sparks")->Add<ParticleSystem>();
    sparks->shapeLength = sparks->startSpeed = 0;
    sparks->Simulate(0.01f);
    EXPECT_GT(At(22, 22).r, 0.9f);
    EXPECT_EQ(At(26, 20), Color::Black);
}

TEST_F(PainterTest, StatesOfAMaterialShow) {
    const auto cube = Shape(ReadyMade::Cube, {}, Color::Red);
    const Color usual = At(20, 20);

    const struct {
        const char* name;
        float value;
        std::function<bool(Color)> isRight;
    } cases[] = {{"_FreezeMix", 0.5f, [&](Color c) { return c.b > usual.b + 0.2f && c.r < usual.r; }},
                 {"_GrayFactor", 1, [](Color c) { return c.r == c.b && c.r > 0.1f; }},
                 {"_echoMix", -0.3f, [&](Color c) { return c == usual; }},
                 {"_echoMix", 0.6f, [&](Color c) { return std::abs(c.r - usual.r / 2) < 0.02f; }},
                 {"_echoMix", 1.2f, [](Color c) { return c == Color::Black; }}};

    for (const auto& [name, value, isRight] : cases) {
        // A new block with one value has to replace the former overrides. If they added up, the
        // third case would still be grey from the second and differ from the usual colour.
        ShaderValues block;
        block.SetFloat(name, value);
        cube->SetOverrides(block);
        const Color seen = At(20, 20);
        EXPECT_TRUE(isRight(seen)) << name << " " << value << ": " << seen.r << " " << seen.g << " " << seen.b;
    }

    // A solid thing that fades keeps its light.
    cube->SetOverrides({});
    cube->OwnMaterial()->SetQueue(Material::Transparent);
    EXPECT_EQ(At(20, 20), usual);
}

TEST_F(PainterTest, LampsLightWhatIsNear) {
    const auto floor = Shape(ReadyMade::Cube, {0, 0, 1}, Color::White);
    // The front lies at z 0.5 and is larger than the view, so every pixel shows this one flat
    // face. One light for the whole face couldn't meet the checks below: the lamp must brighten
    // the middle and leave the corner alone.
    floor->Object()->SetLocalScale({9, 9, 1});
    const auto lamp = Scene::New("lamp")->Add<Light>();
    lamp->kind = LightKind::Point;
    // In the middle the face is 0.5 away from the lamp at the origin. Pixel (38, 38) lies 1.85
    // units to the right and up, about 2.7 away and so out of reach.
    lamp->range = 1.5f;
    lamp->color = Color::Blue;
    lamp->SetEnabled(false);
    const Color usual = At(20, 20);
    lamp->SetEnabled(true);
    EXPECT_GT(At(20, 20).b, usual.b + 0.1f);
    EXPECT_EQ(At(20, 20).r, usual.r);
    EXPECT_EQ(At(38, 38), usual);
}

TEST_F(PainterTest, SecondTextureCoordinatesFade) {
    const auto print = Shape(ReadyMade::Cube, {}, Color::White);
    const Ref<Mesh> mesh = print->Object()->Get<MeshHolder>()->OwnMesh();
    mesh->data.uv2.assign(mesh->Vertices().size(), {0.25f, 0});
    const Ref<Material> material = new Material(Shader::Find("Transparent"));
    print->SetSharedMaterial(material);
    EXPECT_EQ(At(20, 20), Color::White);
    material->SetFloat("_FadeByUv2", 1);
    // One white layer of opacity 0.25 over black gives 0.25. Even if the back side showed too, the
    // result would be 1 minus 0.75 times 0.75, about 0.44, still below the limit.
    EXPECT_LT(At(20, 20).r, 0.5f);
}

// A girl bends over, and is still seen where she now is.
TEST_F(PainterTest, BoundsFollowThePose) {
    const auto girl = Scene::New("girl"), bone = Scene::New("bone", girl);
    const auto skin = girl->Add<SkinnedMeshRenderer>();
    skin->mesh = MeshOf(ReadyMade::Cube)->Copy();
    skin->mesh->data.bindPoses = {Matrix::Identity};
    // Each vertex follows the one bone with its full weight, and the bind pose is the identity, so
    // the mesh goes just where the bone goes.
    skin->mesh->data.boneWeights.assign(skin->mesh->Vertices().size(), {{}, {1}});
    skin->bones = {bone};
    skin->SetLocalBounds({{}, {0.1f, 0.1f, 0.1f}});
    bone->SetLocalPosition({3, 0, 0});
    EXPECT_EQ(skin->Bounds(), (Box{{}, {0.1f, 0.1f, 0.1f}}));
    skin->updatesWhileUnseen = true;
    EXPECT_EQ(skin->Bounds(), (Box{{3, 0, 0}, {1, 1, 1}}));
}

TEST_F(PainterTest, MeshCollidersReadMeshes) {
    auto object = Scene::New("wall");
    auto collider = object->Add<MeshCollider>();
    collider->SetMesh(MeshOf(ReadyMade::Sphere));
    // At x 0.1 a ball of radius 0.5 begins at z -0.49, which is 4.51 from the start of the ray.
    // The tolerance allows for the flat faces of the mesh.
    EXPECT_NEAR(collider->Ray({0.1f, 0, -5}, Vec3::Forward, 10).distance, 4.5f, 0.03f);
    for (ReadyMade kind : {ReadyMade::Cube, ReadyMade::Capsule, ReadyMade::Sphere}) {
        auto shape = NewReadyMade(kind);
        Vec3 drawn = shape->Get<Renderer>()->Bounds().size, solid = shape->Get<Collider>()->Bounds().size;
        EXPECT_NEAR(Distance(drawn, solid), 0, 0.05f) << shape->Name();
    }
}

// Shapes are filled late, and shall show their textures as they were.
TEST_F(PainterTest, LaterChangesOfATextureDontShow) {
    const Ref<Texture> photo = new Texture(2, 2);
    const Ref<RenderTexture> slot = new RenderTexture(8, 8, 0), panel = new RenderTexture(8, 8, 0);
    // The painter lives for this call alone, and the panel is read later, so a texture can change
    // or vanish between the two.
    const auto fill = [](const Ref<RenderTexture>& picture, Color color, const Ref<Texture>& texture = {}) {
        Painter(*picture).Rectangle({0, 0, 8, 8}, color, texture);
    };
    const std::vector red(4, Color32(255, 0, 0)), blue(4, Color32(0, 0, 255));

    photo->SetPixels(red);
    fill(panel, Color::White, photo);
    photo->SetPixels(blue);
    EXPECT_EQ(panel->Pixel(4, 4), Color::Red);
    fill(panel, Color::White, photo);
    Scene::DestroyNow(photo);
    EXPECT_EQ(panel->Pixel(4, 4), Color::Blue);

    fill(slot, Color::Green);
    // Here the texture is itself a picture that gets painted on. Its green has to reach the panel,
    // not the red that replaces it before the panel is read.
    fill(panel, Color::White, slot);
    fill(slot, Color::Red);
    EXPECT_EQ(panel->Pixel(4, 4), Color::Green);
    fill(panel, Color::White, slot);
    slot->SetPixel(4, 4, Color::Blue);
    EXPECT_EQ(panel->Pixel(4, 4), Color::Red);
    EXPECT_EQ(slot->Pixel(4, 4), Color::Blue);
    fill(panel, Color::White, slot);
    slot->Release();
    EXPECT_EQ(panel->Pixel(4, 4), Color::Blue);
}

TEST_F(PainterTest, DestroyedTexturesShowAsTheyWere) {
    const Ref<RenderTexture> slot = new RenderTexture(8, 8, 0), panel = new RenderTexture(40, 40);
    const Ref<Texture> photo = new Texture(2, 2);
    photo->SetPixels(std::vector(4, Color32(0, 0, 255)));
    Painter(*slot).Rectangle({0, 0, 8, 8}, Color::Red);

    Painter painter(*panel, *camera);
    painter.Clear(Color::Black);
    painter.ClearDepth();
    painter.Rectangle({-2, -2, 2, 4}, {.texture = slot, .isTransparent = false});
    painter.Rectangle({0, -2, 2, 4}, {.texture = photo, .isTransparent = false});
    Scene::DestroyNow(slot);
    Scene::DestroyNow(photo);
    App::Step(0);
    EXPECT_EQ(panel->Pixel(10, 20), Color::Red);
    EXPECT_EQ(panel->Pixel(30, 20), Color::Blue);
}

// A texture's edge goes on outside it, even where most of the texture is known to be transparent.
TEST_F(PainterTest, EdgesOfClearedPicturesGoOn) {
    const Ref<RenderTexture> slot = new RenderTexture(40, 40, 0), panel = new RenderTexture(40, 40, 0);
    const auto row = [&](const Rect& uv) {
        Painter painter(*panel);
        painter.Clear(Color::Black);
        painter.Rectangle({0, 0, 40, 40}, Color::White, slot, uv);
        std::string seen;
        for (const int at : {2, 12, 22, 37}) seen += panel->Pixel(at, 20) == Color::Red ? 'x' : '.';
        return seen;
    };
    Painter painter(*slot);
    painter.Clear({0, 0, 0, 0});
    EXPECT_EQ(row({-1, 0, 2, 1}), "....");
    painter.Rectangle({0, 0, 10, 40}, Color::Red);
    // Red reaches to u 0.25. The four columns have u -0.875, -0.375, 0.125 and 0.875; the first
    // two lie left of the texture and take on its red edge.
    EXPECT_EQ(row({-1, 0, 2, 1}), "xxx.");
    EXPECT_EQ(row({1, 0, -2, 1}), "..xx");
    // A uv rectangle without width gives each pixel the same u, so either all columns are kept or
    // none: 0.1 lies in the red, and 0.5 in the transparent part.
    EXPECT_EQ(row({0.1f, 0, 0, 1}), "xxxx");
    EXPECT_EQ(row({0.5f, 0, 0, 1}), "....");
}

// What is known to be transparent is neither cleared again nor shown.
TEST_F(PainterTest, PicturesAreClearedWholly) {
    const Ref<RenderTexture> slot = new RenderTexture(40, 40, 0), panel = new RenderTexture(40, 40, 0);
    const auto shown = [&] {
        Painter painter(*panel);
        painter.Clear(Color::Black);
        painter.Rectangle({0, 0, 40, 40}, Color::White, slot);
        std::string seen;
        for (const int at : {5, 15, 25, 35}) seen += panel->Pixel(at, at) == Color::Red ? 'x' : '.';
        return seen;
    };
    const auto clear = [&](Color color) { Painter(*slot).Clear(color); };
    const auto mark = [&](float at) { Painter(*slot).Rectangle({at, at, 10, 10}, Color::Red); };

    clear({0, 0, 0, 0});
    EXPECT_EQ(shown(), "....");
    mark(10);
    EXPECT_EQ(shown(), ".x..");
    clear({0, 0, 0, 0});
    // This mark is elsewhere than the first, so a clear that missed the old place would leave two
    // marks to be seen.
    mark(20);
    EXPECT_EQ(shown(), "..x.");
    // Sets a pixel outside what was painted since the last clear. It has to count as visible too,
    // or the next clear would pass it over.
    slot->SetPixel(5, 5, Color::Red);
    EXPECT_EQ(slot->Pixel(5, 5), Color::Red);
    mark(30);
    clear({0, 0, 0, 0});
    EXPECT_EQ(shown(), "....");
    clear(Color::Red);
    EXPECT_EQ(shown(), "xxxx");
}

// A turned clip area, even one that cuts nothing off, sends everything the long way.
TEST_F(PainterTest, PicturesGetThePixelsOfTheRasterizer) {
    constexpr int Side = 203;
    constexpr int Cells = 12;
    std::vector<Painter::Corner> cloth; // it waves, and reaches over the edges
    std::vector<int> triangles;
    for (int y = 0; y <= Cells; ++y)
        for (int x = 0; x <= Cells; ++x) {
            const int corner = static_cast<int>(cloth.size());
            const Vec2 uv{float(x) / Cells, float(y) / Cells};
            cloth.push_back({{uv.x * 230 + 9 * std::sin(float(y)) - 12, uv.y * 210 + 9 * std::sin(float(x)), 0}, uv});
            if (x < Cells && y < Cells)
                for (const int step : {0, 1, Cells + 1, 1, Cells + 2, Cells + 1}) triangles.push_back(corner + step);
        }
    Ref<Texture> photo = new Texture(37, 23);
    // The channels repeat after 7, 5, 11 and 3 texels, so neighbours differ and a sample taken one
    // texel off shows. Alpha takes the values 0, 0.5 and 1.
    for (int i = 0; i < 37 * 23; ++i)
        photo->SetPixel(i % 37, i / 37,
                        Color{float(i % 7) / 6, float(i % 5) / 4, float(i % 11) / 10, float(i % 3) / 2});
    const auto paint = [&](bool isTurned, TextureWrap wrap, TextureFilter filter) {
        photo->wrap = wrap;
        photo->filter = filter;
        const Ref<RenderTexture> picture = RenderTexture::Temporary(Side, Side);
        Painter painter(*picture);
        painter.Clear({0.2f, 0.3f, 0.4f, 1});
        ClipArea clip({3, 5, 180, 190});
        // A diamond around (100, 100) that reaches 1000 pixels each way. The clip rectangle is
        // well within it, so no pixel is lost, but the area now has slanted edges.
        if (isTurned) clip.Narrow({Vec2{-900, 100}, Vec2{100, 1100}, Vec2{1100, 100}, Vec2{100, -900}});
        painter.SetClip(clip);

        painter.Rectangle({-20.3f, 10.7f, 180, 150.2f}, Color::White, photo);
        painter.Rectangle({60, 40, 37, 23}, Color::White, photo, {1, 1, -1, -1}); // mirrored, texel on pixel
        // The coordinates run to 2.2 and 3.3, past the texture's edge, so the wrap matters here.
        // The red tint of 1.5 needs channels to stop at their maximum.
        painter.Rectangle({90.5f, 90.5f, 70, 20}, {1.5f, 0.5f, 1, 0.7f}, photo, {0.2f, 0.3f, 2, 3});
        painter.Rectangle({5, 150, 60.5f, 30.5f}, Color{1, 0, 0, 0.5f});
        painter.Rectangle({100, 150, 50, 30}, {.texture = photo, .target = BlendFactor::One});
        painter.Triangles(cloth, triangles, {.texture = photo});
        painter.Triangles(cloth, std::span(triangles).first(60), {.texture = photo, .color = {1.5f, 0.5f, 1, 0.7f}});
        return std::vector(picture->Pixels().begin(), picture->Pixels().end());
    };
    for (const TextureWrap wrap : {TextureWrap::Clamp, TextureWrap::Repeat})
        for (const TextureFilter filter : {TextureFilter::Bilinear, TextureFilter::Point}) {
            const auto shortWay = paint(false, wrap, filter);
            const auto longWay = paint(true, wrap, filter);
            for (std::size_t i = 0; i < shortWay.size(); ++i)
                for (const auto channel : {&Color32::r, &Color32::g, &Color32::b, &Color32::a})
                    ASSERT_NEAR(shortWay[i].*channel, longWay[i].*channel, 5)
                        << "at " << i % Side << ", " << i / Side << " " << int(wrap) << int(filter);
        }
}

// A clip area, even one that cuts nothing off, sends every triangle the long way.
TEST_F(PainterTest, SmallTrianglesGetThePixelsOfTheRasterizer) {
    constexpr int Side = 203; // no multiple of the pixels that are written at once
    const Mesh& ball = *MeshOf(ReadyMade::Capsule);
    const auto corners = Painter::CornersOf(ball, ball.Vertices());
    const auto paint = [&](bool isClipped) {
        const Ref<RenderTexture> picture = RenderTexture::Temporary(Side, Side, 24);
        Painter painter(*picture, *camera);
        painter.Clear(Color::Black);
        painter.ClearDepth();
        if (isClipped) painter.SetClip(Rect{0, 0, Side, Side});

        // From specks to shapes that reach over the edge; every other one is mirrored.
        for (int i = 0; i < 40; ++i) {
            // Sizes grow from 0.02 to about 1.9 while the shapes move away from the camera, so the
            // small early ones have to stay in front of the large later ones.
            const float n = static_cast<float>(i);
            const Vec3 place{Wrap(n * 0.618f, 1) * 4 - 2, Wrap(n * 0.755f, 1) * 4 - 2, n * 5};
            // A negative x turns the order of the corners round. As back sides aren't painted, a
            // route that overlooked this would leave out the fronts.
            const Vec3 scale = Vec3{i % 2 ? -1.0f : 1, 1, 1} * (0.02f + n * n / 800);
            painter.SetSpace(Matrix::Pose(place, Rotation::FromAngles({n * 17, n * 29, 0}), scale));
            painter.Triangles(corners, ball.Triangles(0),
                              {.isTransparent = false, .isLit = true, .hasBackSide = false});
        }
        return std::vector(picture->Pixels().begin(), picture->Pixels().end());
    };

    const auto shortWay = paint(false);
    const auto longWay = paint(true);
    int painted = 0;
    for (std::size_t i = 0; i < shortWay.size(); ++i) {
        ASSERT_NEAR(shortWay[i].r, longWay[i].r, 1) << "at " << i % Side << ", " << i / Side;
        painted += shortWay[i].r > 0;
    }
    // Two empty pictures would be equal as well, so more than half of the pixels must have been
    // painted.
    EXPECT_GT(painted, Side * Side / 2);
}
} // namespace
