/*
 * Fits canvases to the screen or to a camera's view, lists their graphics from back to front and
 * paints them. Drawing calls in three steps: Prepare fits the outermost canvases, updates rects
 * and layouts and builds meshes; AddSheets offers a camera its canvases; PaintOver paints the
 * overlay ones. ShownBy picks and orders whole canvases, while Graphics walks the tree below one
 * and works out the fading and clipping for each graphic. A server draws nothing, so there a stage
 * after the late phase does the fitting.
 */
#include "engine/ui/Canvas.h"
#include "engine/paint/Painter.h"
#include "engine/reflect/Register.h"
#include "engine/render/Drawing.h"
#include "engine/render/Screen.h"
#include "engine/scene/App.h"
#include "engine/scene/Layers.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Gui.h"
#include "engine/ui/Layout.h"

namespace Engine {
REGISTER(Canvas, CanvasScaler, CanvasGroup)

Ref<Canvas> Canvas::Outermost() const {
    // Goes all the way up instead of stopping at the first canvas, so the highest one wins.
    Ref<Canvas> outermost = const_cast<Canvas*>(this);
    for (Ref<SceneObject> above = Object()->Parent(); above; above = above->Parent())
        if (const auto canvas = above->Get<Canvas>()) outermost = canvas;
    return outermost;
}

Ref<Camera> Canvas::EventCamera() const {
    auto outermost = Outermost();
    if (outermost->IsOverlay()) return {};
    // Only a world canvas can lack a camera here, since camera mode without one counts as overlay.
    return outermost->camera ? outermost->camera : Engine::Camera::Main();
}

void Canvas::Created() {
    UiPart::Created();
    Fit();
}

void Canvas::Changed() {
    UiPart::Changed();
    Fit();
}

void CanvasScaler::Changed() {
    UiPart::Changed();
    if (auto canvas = Object()->Get<Canvas>()) canvas->Fit();
}

// Nothing is rounded, and at either end no detour over logarithms: the game computes the same sizes by hand.
static Vec2 SizeFor(Vec2 screen, const CanvasScaler* scaler) {
    if (!scaler) return screen;
    Vec2 reference = scaler->Reference();
    float match = Clamp01(scaler->Match());
    // The width is the reference's and the height follows the screen's shape: with 1280 x 720 on a
    // screen of 1920 x 1200, the result is 1280 x 800. At match 1 it is 1152 x 720.
    if (match == 0) return {reference.x, reference.x * screen.y / screen.x};
    if (match == 1) return {reference.y * screen.x / screen.y, reference.y};
    // Between the ends, the two ratios are blended by their powers: at match 0.5, the same screen
    // is divided by the root of 1.5 * 1.667, about 1.58, giving roughly 1214 x 759.
    return screen / (Pow(screen.x / reference.x, 1 - match) * Pow(screen.y / reference.y, match));
}

// Returns how much of the world a camera sees from bottom to top, at a distance.
static float ViewHeight(const Camera& camera, float distance) {
    // A parallel camera sees the same height at any distance. Otherwise it grows with the
    // distance: an angle of 90 degrees at 100 units gives 200.
    return 2 * (camera.isParallel ? camera.halfHeight : distance * Tan(camera.ViewAngle() / 2 * Degree));
}

void Canvas::Fit() {
    // A canvas inside another or in the world keeps the size and place it was given. Past this
    // line, a canvas that isn't an overlay has a camera, so the code below may use it unchecked.
    if (Object()->IsPrefab() || Outermost().Get() != this || mode == CanvasMode::World) return;

    const bool isOverlay = IsOverlay();
    const auto scaler = Object()->Get<CanvasScaler>();
    const Vec2 screen = isOverlay ? Screen::Size() : Vec2{float(camera->Width()), float(camera->Height())};
    const Vec2 size = SizeFor(screen, scaler && scaler->IsActive() ? scaler.Get() : nullptr);
    // SizeFor keeps the screen's shape, so the height alone gives the factor: 1080 pixels over 720
    // units is 1.5.
    scaleFactor = screen.y / size.y;

    float scale = scaleFactor;
    SceneObject& object = *Object();
    if (isOverlay) {
        // The object stands at its pivot, so the pivot's share of the screen puts the rect's lower
        // left corner at 0, 0.
        object.SetPosition({screen.x * Rect().Pivot().x, screen.y * Rect().Pivot().y, 0});
        object.SetRotation(Rotation::Identity);
    } else {
        const bool carriesCamera = object.IsOrIsAbove(camera->Object()); // which would run ahead of it
        const SceneObject& eye = *camera->Object();
        // Makes the canvas just fill the view at its plane: 200 world units over a height of 720
        // is a scale of about 0.28.
        scale = ViewHeight(*camera, planeDistance) / size.y;
        if (!carriesCamera) {
            object.SetPosition(eye.Position() + eye.Forward() * planeDistance);
            object.SetRotation(eye.Rotation());
        }
    }

    // Dividing by the parent's scale cancels it out. If any axis of that is 0, the local scale
    // stays as it was rather than being divided by zero.
    const Vec3 outer = object.Parent() ? object.Parent()->Scale() : Vec3::One;
    if (outer.x != 0 && outer.y != 0 && outer.z != 0)
        object.SetLocalScale({scale / outer.x, scale / outer.y, scale / outer.z});
    Rect().SetSize(size);
}

static void Collect(SceneObject& object, const UiScope& outer, bool isSeen, std::vector<Canvas::Shown>& all) {
    if (!object.IsActive()) return;
    UiScope own = outer;
    auto parts = object.All<UiPart>();
    // All parts change the scope before any graphic copies it, so their order on the object
    // doesn't matter to the graphics. ApplyBelow comes after that and reaches only the children,
    // each of which starts from its own copy.
    for (auto& part : parts)
        if (part->IsActive()) part->Apply(own);
    for (auto& part : parts)
        if (auto* graphic = dynamic_cast<Graphic*>(part.Get()); graphic && isSeen && graphic->IsActive())
            all.push_back({graphic, own});
    for (auto& part : parts)
        if (part->IsActive()) part->ApplyBelow(own);
    for (int i = 0; i < object.ChildCount(); ++i) {
        auto child = object.Child(i);
        // A canvas in here that sorts for itself is left out, as ShownBy lists it separately.
        // Another active one decides by its own layer whether it is seen, which is why the walk
        // goes on below an unseen canvas.
        const auto inner = child->Get<Canvas>();
        if (!inner || !inner->IsActive())
            Collect(*child, own, isSeen, all);
        else if (!inner->overridesSorting)
            Collect(*child, own, inner->IsSeenBy(own.camera.Get()), all);
    }
}

// The places among the siblings of an object and all above it, from the top: what is later in the tree is greater.
static std::vector<int> PlaceInTree(const SceneObject& object) {
    std::vector<int> place{object.Index()};
    for (auto above = object.Parent(); above; above = above->Parent()) place.push_back(above->Index());
    // From the top down, comparing two lists finds the first level where the branches part. A
    // parent comes before its children, as {1} is less than {1, 0}.
    std::ranges::reverse(place);
    return place;
}

std::vector<Ref<Canvas>> Canvas::ShownBy(const Engine::Camera* camera) {
    std::vector<Ref<Canvas>> canvases;
    ForEachActive([&](Canvas& canvas) {
        const auto outermost = canvas.Outermost();
        if (outermost.Get() != &canvas && !canvas.overridesSorting) return; // drawn with the one above it
        // Overlays show only when no camera is given, world canvases for every camera, and the
        // rest for their own camera alone.
        const bool isShown = outermost->IsOverlay()                 ? !camera
                             : outermost->mode == CanvasMode::World ? camera != nullptr
                                                                    : outermost->camera.Get() == camera;
        if (isShown) canvases.push_back(canvas);
    });
    if (canvases.size() > 1)
        std::ranges::stable_sort(canvases, {},
                                 [](const Ref<Canvas>& canvas) { return PlaceInTree(*canvas->Object()); });
    // Being stable, this sort keeps the tree order among equals. The distance is negated so that
    // farther canvases come first and nearer ones cover them.
    std::ranges::stable_sort(canvases, {}, [&](const Ref<Canvas>& canvas) {
        return std::pair(canvas->sortingOrder, camera ? -canvas->DistanceFrom(*camera) : 0);
    });
    return canvases;
}

bool Canvas::IsSeenBy(const Engine::Camera* eye) const {
    return !eye || static_cast<std::uint32_t>(eye->layers) & Layers::MaskOf(Object()->Layer());
}

float Canvas::DistanceFrom(const Engine::Camera& eye) const {
    const auto outermost = Outermost();
    // In camera mode, all canvases inside one another count as being on the plane of the
    // outermost, so their distances tie and the tree decides.
    const SceneObject& object = outermost->mode == CanvasMode::World ? *Object() : *outermost->Object();
    return -eye.WorldToCamera().Point(object.Position()).z;
}

std::vector<Canvas::Shown> Canvas::Graphics(const Engine::Camera* eye) const {
    // One that sorts for itself still fades with what is above it.
    UiScope scope{.camera = const_cast<Engine::Camera*>(eye)};
    // Collect starts at this canvas, so the parts above it have to be applied beforehand.
    for (auto object = Object()->Parent(); object; object = object->Parent())
        for (auto& part : object->All<UiPart>())
            if (part->IsActive()) part->Apply(scope);
    std::vector<Shown> all;
    Collect(*Object(), scope, IsSeenBy(eye), all);
    return all;
}

namespace {
void FollowBelow(SceneObject& object) {
    if (!object.IsActive()) return;
    // Comes before the children, so each rect follows one above it that is already up to date.
    if (auto rect = object.Get<UiRect>()) rect->Follow();
    for (int i = 0; i < object.ChildCount(); ++i) FollowBelow(*object.Child(i));
}

void UpdateCanvases() {
    Canvas::ForEachActive([](Canvas& canvas) {
        if (canvas.Outermost().Get() != &canvas) return;
        canvas.Fit();
        FollowBelow(*canvas.Object());
    });
    Layout::UpdateAll();
}

void Prepare() {
    UpdateCanvases();
    std::vector<Ref<Graphic>> graphics; // callbacks may destroy some
    Canvas::ForEachActive([&](Canvas& canvas) {
        // The outermost canvas already yields the graphics of those inside it; without this they
        // would be gathered twice.
        if (canvas.Outermost().Get() != &canvas) return;
        for (auto& graphic : canvas.Object()->AllBelow<Graphic>()) graphics.push_back(graphic);
    });
    for (auto& graphic : graphics)
        if (graphic && graphic->IsActive()) Log::Guard("UI mesh", [&] { graphic->Mesh(); });
}

void PaintCanvas(Painter& painter, const Canvas& canvas) {
    for (auto& [graphic, scope] : canvas.Graphics(painter.InCamera())) {
        if (scope.alpha <= 0) continue;
        if (scope.clip) painter.SetClip(*scope.clip);
        Log::Guard("painting UI", [&, &shown = *graphic, alpha = scope.alpha] {
            painter.SetSpace(shown.Object()->LocalToWorld());
            shown.Paint(painter, Color::White.WithAlpha(alpha));
        });
        // Lifted after each graphic, as the next one may have no clip of its own.
        if (scope.clip) painter.ResetClip();
    }
}

void AddSheets(const Camera& camera, std::vector<Drawing::Sheet>& sheets) {
    for (const Ref<Canvas>& canvas : Canvas::ShownBy(&camera))
        sheets.push_back({.order = canvas->sortingOrder,
                          .distance = canvas->DistanceFrom(camera),
                          .isInWorld = canvas->Outermost()->Mode() == CanvasMode::World,
                          .paint = [canvas](Painter& painter) { PaintCanvas(painter, *canvas); }});
}

void PaintOver(Painter& painter) {
    for (const Ref<Canvas>& canvas : Canvas::ShownBy(nullptr)) PaintCanvas(painter, *canvas);
    // Painting leaves the space of the last graphic set, which would otherwise shift the Gui.
    painter.SetSpace(Matrix::Identity);
    Gui::Paint(painter);
}

const App::Stage canvasStage(App::Phase::AfterLate, [] {
    if (App::IsServer()) UpdateCanvases(); // else it is done right before drawing
});
// The variable exists only so that Invite runs at start-up; the comma gives it a value.
const bool isInvited = (Drawing::Invite({&Prepare, &AddSheets, &PaintOver}), true);
} // namespace
} // namespace Engine
