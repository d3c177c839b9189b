/*
 * Draws the frame in two steps: what each camera sees, its hooks and its image effects are dealt
 * with at once, while the pixels are noted with PaintLater and painted when a picture is read.
 * Frame goes through the cameras and calls Draw for each, which calls See, TellObjects and
 * RunEffects; Paint does the later part. A call with now set paints immediately instead. Guests,
 * visible objects, debug lines and the running effect's notes are shared through State, and the
 * pass number in Renderer::lastPass tells this frame's sightings from older ones.
 */
#include "engine/render/Drawing.h"
#include "engine/io/Log.h"
#include "engine/paint/Painter.h"
#include "engine/reflect/Register.h"
#include "engine/render/ImageEffect.h"
#include "engine/scene/App.h"
#include "engine/scene/Layers.h"
#include "engine/time/Time.h"
#include <unordered_map>
#include <unordered_set>

namespace Engine {
REGISTER(ImageEffect, BlurEffect, BloomEffect, FastBloomEffect, FlareBloomEffect, StackBloomEffect, SunShaftsEffect)

namespace {
constexpr Color SkyColor{0.45f, 0.6f, 0.78f, 1};

// Objects whose components want to know that they are seen.
struct SeenObject {
    Ref<SceneObject> object;
    std::uint32_t pass;
};

// One copy of a picture, with what its material changes.
struct PictureCopy {
    Ref<Texture> from;
    float grey = 0;
    float brightness = 1;

    bool ChangesColors() const { return grey > 0 || brightness < 1; }
};

// The copies that a running image effect makes into its camera's picture.
struct EffectNotes {
    // Null while painting at once: no target matches it then, so Blit copies pixels instead of
    // taking notes.
    const RenderTexture* picture;
    std::vector<PictureCopy> copies;
};

struct ShownLine {
    Vec3 from;
    Vec3 to;
    Color color;
    float end; // in game time
};

struct PassState {
    std::vector<Drawing::Guest> guests;
    std::unordered_map<int, SeenObject> seen; // by the object's id
    // True while Frame goes through the cameras. Renderings outside it don't count for
    // BecameVisible and BecameHidden.
    bool running = false;
    EffectNotes* notes = nullptr; // of the image effect that is running
    std::vector<ShownLine> lines;
};

PassState& State() {
    // Made at the first call and never deleted, so it can be used while other static objects are
    // being set up or torn down.
    static PassState& state = *new PassState;
    return state;
}

std::vector<Ref<Component>> Listeners(const SceneObject& object) {
    std::vector<Ref<Component>> all;
    object.ComponentsWith(Component::DrawHooks, all);
    return all;
}

void CopyPixels(const PictureCopy& copy, RenderTexture& target) {
    Painter painter(target);
    // Alpha is set after the scaling, so that brightness never makes the copy transparent.
    const Color tint = (Color::White * copy.brightness).WithAlpha(1);
    painter.Rectangle({0, 0, float(target.Width()), float(target.Height())},
                      {.texture = copy.from, .color = tint, .isCopied = true, .grey = copy.grey});
}

// Debug lines look equally thick at any distance.
void PaintDebugLines(Painter& painter) {
    constexpr float HalfWidth = 0.0015f; // at a distance of 1
    const Vec3 eye = painter.InCamera()->Object()->Position();
    painter.SetSpace(Matrix::Identity);
    for (const ShownLine& line : State().lines) {
        // Perpendicular to the line and to the line of sight, so the strip faces the eye. Its half
        // width grows with distance, 0.015 at 10, which cancels the shrinking by perspective.
        const Vec3 across = Cross(line.to - line.from, eye - line.from).Normalized() * HalfWidth;
        const Vec3 atStart = across * Distance(line.from, eye);
        const Vec3 atEnd = across * Distance(line.to, eye);
        painter.Quad({{{line.from - atStart}, {line.from + atStart}, {line.to + atEnd}, {line.to - atEnd}}},
                     {.color = line.color, .testsDepth = false});
    }
}

const App::Stage stage(App::Phase::Draw, &Drawing::Frame);
} // namespace

void Drawing::Invite(const Guest& guest) { State().guests.push_back(guest); }

void Drawing::Frame() {
    PassState& state = State();
    // Raised before anything is drawn: TellObjects stamps what it sees with this number, and
    // TellHidden takes older stamps as gone.
    std::uint32_t pass = ++Renderer::lastPass;
    // Goes by index because a prepare function may invite another guest, and a growing vector
    // would break iterators.
    for (std::size_t i = 0; i < state.guests.size(); ++i) Log::Guard("before drawing", state.guests[i].prepare);
    RenderTexture& screen = RenderTexture::Screen();
    // Noted ahead of the cameras' paintings, so it lies beneath them and shows where no camera
    // paints.
    screen.PaintLater(pass, [](RenderTexture& picture) { Painter(picture).Clear(Color::Black); });
    state.running = true;
    std::vector<Ref<Camera>> cameras;
    Camera::All(cameras);
    Ref<Camera> last; // that drew to the screen, for the immediate GUI
    // Hooks and effects of an earlier camera may have destroyed or disabled this one since the
    // list was made.
    for (auto& camera : cameras)
        if (camera && camera->IsActive()) {
            Log::Guard("drawing", [&] { Draw(*camera, {}, false); });
            if (camera && !camera->target) last = camera;
        }
    // Draw leaves current at the camera drawn last, which may be one that has a texture as its
    // target.
    if (last) Camera::current = last;
    state.running = false;
    screen.PaintLater(pass, [](RenderTexture& picture) {
        Painter painter(picture);
        for (const Guest& guest : State().guests) Log::Guard("painting", [&] { guest.paintOver(painter); });
    });
    TellHidden();
    // A line for 0 seconds added at time 7 ends at 7. As 7 < 7 is false, it outlives this frame's
    // pass, so that a later reading of the screen still paints it; it goes once the time has moved
    // on.
    std::erase_if(state.lines, [](const ShownLine& line) { return line.end < Time::Now(); });
}

// A renderer or a sheet in a camera's picture.
struct Drawing::Piece {
    Ref<Renderer> renderer;
    // Points into the vector given to PiecesOf, which must stay unchanged while the pieces are in
    // use. Null for a renderer, as renderer is for a sheet.
    const Sheet* sheet;
    int order;
    int layer; // between the sheets that fill the view: an even number for renderers, an odd one for a sheet
    int queue;
    float distance; // of what is drawn from the farthest to the nearest, else 0

    // Distance is negated so that the farther piece comes first, and counts only when order, layer
    // and queue are equal.
    bool operator<(const Piece& other) const {
        return std::tuple(order, layer, queue, -distance) <
               std::tuple(other.order, other.layer, other.queue, -other.distance);
    }
};

// Returns what the camera sees, in drawing order.
std::vector<Drawing::Piece> Drawing::PiecesOf(const Camera& camera, const Look& look, std::vector<Sheet>& sheets) {
    // An object that lies on a canvas shows in front of it.
    constexpr float OnSheet = 0.01f;
    // Within an order the farthest sheet comes first; the numbering of filling sheets below relies
    // on this.
    std::ranges::stable_sort(sheets, {}, [](const Sheet& sheet) { return std::pair(sheet.order, -sheet.distance); });
    // Twice the number of filling sheets of this order that lie behind the given distance. With
    // sheets at 100 and 50, which get layers 1 and 3, a renderer at 70 gets 2 and is drawn between
    // them. One at 50.005 gets 4, since 50 > 49.995, and so shows in front of the sheet that it
    // lies on.
    const auto layerOf = [&](int order, float distance) {
        return 2 * static_cast<int>(std::ranges::count_if(sheets, [&](const Sheet& sheet) {
                   return !sheet.isInWorld && sheet.order == order && sheet.distance > distance - OnSheet;
               }));
    };

    std::vector<Piece> pieces;
    const ViewVolume view = camera.View();
    const Matrix toCamera = camera.WorldToCamera();
    // Unsigned, so that the bit of layer 31 is a plain bit and not a sign.
    const auto layers = static_cast<std::uint32_t>(camera.layers);
    Renderer::ForEachActive([&](Renderer& renderer) {
        if (!(layers & Layers::MaskOf(renderer.Object()->Layer()))) return;
        const Box bounds = renderer.Bounds();
        if (!bounds.IsIn(view)) return;
        const Ref<Material> material = renderer.SharedMaterial();
        // With a tag, only materials whose value for it equals the replacement's are drawn. If the
        // replacement lacks the tag itself, no renderer passes.
        if (look.replacement && !look.tag.empty()) {
            const auto wanted = look.replacement->tags.find(look.tag);
            if (!material || wanted == look.replacement->tags.end() || material->Tag(look.tag) != wanted->second)
                return;
        }
        const int order = renderer.sortingOrder;
        const int queue = material ? material->Queue() : renderer.DefaultQueue();
        const float distance = -toCamera.Point(bounds.center).z;
        const int layer = sheets.empty() ? 0 : layerOf(order, distance);
        // Up to CutOut the distance is 0, so the stable sort leaves renderers of equal order,
        // layer and queue as ForEachActive gave them.
        pieces.push_back({renderer, nullptr, order, layer, queue, queue > Material::CutOut ? distance : 0});
    });

    int filling = 0; // sheets of the present order that fill the view
    for (std::size_t i = 0; i < sheets.size(); ++i) {
        const Sheet& sheet = sheets[i];
        if (i > 0 && sheets[i - 1].order != sheet.order) filling = 0;
        // The first filling sheet of an order gets 1, the next 3, which leaves the even numbers to
        // what lies between.
        const int layer = sheet.isInWorld ? layerOf(sheet.order, sheet.distance) : 2 * filling++ + 1;
        pieces.push_back({nullptr, &sheet, sheet.order, layer, Material::Transparent, sheet.distance});
    }
    std::ranges::stable_sort(pieces, std::less());
    return pieces;
}

std::vector<Ref<Renderer>> Drawing::See(const Camera& camera, const Look& look) {
    // Without sheets each piece is a renderer in layer 0, so none of the references added below
    // starts out null.
    std::vector<Sheet> none;
    std::vector<Ref<Renderer>> seen;
    for (const Piece& piece : PiecesOf(camera, look, none)) seen.push_back(piece.renderer);
    return seen;
}

void Drawing::TellObjects(Camera& camera, const std::vector<Ref<Renderer>>& seen) {
    PassState& state = State();
    // An object with several renderers in view is told once for each camera.
    std::unordered_set<int> told;
    for (auto& renderer : seen) {
        if (!renderer) continue;
        if (state.running) renderer->seenIn = Renderer::lastPass;
        Ref<SceneObject> object = renderer->Object();
        auto listeners = Listeners(*object);
        if (listeners.empty() || !told.insert(object.Id()).second) continue;
        if (state.running) {
            // The entry stays until TellHidden removes it, so BecameVisible comes once, however
            // many cameras or frames see the object. The pass is written before any hook runs,
            // because a hook that renders may add entries and make the iterator invalid.
            auto [place, isNew] = state.seen.try_emplace(object.Id(), SeenObject{object, 0});
            place->second.pass = Renderer::lastPass;
            if (isNew)
                for (auto& listener : listeners)
                    if (listener) Log::Guard("BecameVisible", [&] { listener->BecameVisible(); });
        }
        // Unlike BecameVisible, this is for active components only. Each is tested again, since
        // the hook before it may have destroyed or disabled it.
        for (auto& listener : listeners)
            if (listener && listener->IsActive()) Log::Guard("BeforeDraw", [&] { listener->BeforeDraw(camera); });
    }
}

void Drawing::TellHidden() {
    std::vector<Ref<SceneObject>> hidden;
    // The hooks wait until the map has been cleaned up, because they may change it themselves.
    std::erase_if(State().seen, [&](const auto& entry) {
        if (entry.second.pass == Renderer::lastPass) return false;
        if (entry.second.object) hidden.push_back(entry.second.object);
        return true;
    });
    // The map has no dependable order; sorting by id makes the order of the calls repeatable.
    std::ranges::sort(hidden, {}, [](const auto& object) { return object.Id(); });
    for (auto& object : hidden) {
        if (!object) continue;
        for (auto& listener : Listeners(*object))
            if (listener) Log::Guard("BecameHidden", [&] { listener->BecameHidden(); });
    }
}

void Drawing::Draw(Camera& camera, Look look, bool now) {
    // Becomes null if a hook destroys the camera, after which the reference must not be touched.
    Ref<Camera> self = camera;
    Camera::current = self;
    auto seen = See(camera, look);
    TellObjects(camera, seen);
    if (!self) return;
    std::erase_if(seen, [](const auto& renderer) { return !renderer; });
    camera.drawn = std::move(seen);
    Ref<RenderTexture> picture = camera.target ? camera.target : Ref<RenderTexture>(RenderTexture::Screen());
    if (now) {
        picture->Pixels(); // what was drawn before comes first
        Paint(camera, *picture, look);
    } else {
        // The callback outlives this call, so it holds its own reference and look. Paint searches
        // for the pieces anew: the picture shows the scene as it is when painted, which may differ
        // from the list in drawn.
        picture->PaintLater(Renderer::lastPass, [self, look](RenderTexture& into) {
            if (self) Paint(*self, into, look);
        });
    }
    RunEffects(camera, *picture, look, now);
}

void Drawing::Paint(Camera& camera, RenderTexture& picture, const Look& look) {
    // The lens depends on the target's size, and the camera may have got another one meanwhile.
    Ref<RenderTexture> target = std::exchange(camera.target, Ref<RenderTexture>(picture));
    bool inverts = std::exchange(Camera::invertsCulling, look.invertsCulling);
    // Guard keeps a failure from skipping the two lines at the end that put the target and the
    // culling back. The inner one confines it to a single piece, and the others are still painted.
    Log::Guard("painting", [&] {
        Painter painter(picture, camera);
        if (camera.clearing == Clearing::Sky) painter.Clear(SkyColor);
        if (camera.clearing == Clearing::Color) painter.Clear(camera.background);
        if (camera.clearing != Clearing::Nothing) painter.ClearDepth();
        std::vector<Sheet> sheets;
        for (const Guest& guest : State().guests) guest.addSheets(camera, sheets);
        for (const Piece& piece : PiecesOf(camera, look, sheets))
            Log::Guard("painting", [&] {
                // Each piece starts in world space, whatever space the one before it has set.
                painter.SetSpace(Matrix::Identity);
                if (piece.sheet)
                    piece.sheet->paint(painter);
                else
                    piece.renderer->Paint(painter);
            });
        if (showsDebugLines && &camera == Camera::Main().Get()) PaintDebugLines(painter);
    });
    Camera::invertsCulling = inverts;
    camera.target = target;
}

// What an image effect has copied into the camera's picture, for the time when that is painted.
struct Drawing::Effect {
    Ref<RenderTexture> source; // as the effect got it
    std::vector<PictureCopy> copies;

    // True for a single plain copy of the source: the camera's picture holds that already, so
    // nothing needs painting.
    bool ChangesNothing() const { return copies.size() == 1 && copies[0].from == source && !copies[0].ChangesColors(); }

    void Run(RenderTexture& picture) const {
        // The picture can't be read while it is written, and source is only a marker by now, as
        // RunEffects has given it back. Its content at that point is what the picture holds, so a
        // copy of that replaces it.
        const Ref<RenderTexture> before = RenderTexture::Temporary(picture.Width(), picture.Height());
        CopyPixels({.from = picture}, *before);
        for (PictureCopy copy : copies) {
            if (copy.from == source) copy.from = before;
            if (copy.from) CopyPixels(copy, picture);
        }
        RenderTexture::GiveBack(before);
    }
};

// Each effect is applied once. Until somebody looks at the camera's picture, its copies are only noted down.
void Drawing::RunEffects(Camera& camera, RenderTexture& picture, const Look& look, bool now) {
    const Ref<Camera> self = camera;
    const Ref<RenderTexture> target = picture;
    // The effects so far that change the picture. A later effect's source, if somebody reads it,
    // is made by painting the camera and running these again; its callback holds a copy of the
    // list as it was then.
    std::vector<Effect> done;
    for (auto& component : camera.Object()->All<ImageEffect>()) {
        if (!component || !component->IsActive()) continue;
        if (!target || !self) break;

        Effect effect{RenderTexture::Temporary(picture.Width(), picture.Height(), 24), {}};
        if (now)
            CopyPixels({.from = target}, *effect.source);
        else // somebody may keep a copy of it
            effect.source->PaintLater(Renderer::lastPass, [self, look, done](RenderTexture& into) {
                if (self) Paint(*self, into, look);
                for (const Effect& earlier : done) earlier.Run(into);
            });

        EffectNotes notes{now ? nullptr : &picture, {}};
        // An effect may render another camera that has effects of its own, so the outer notes are
        // kept and put back afterwards.
        EffectNotes* const outer = std::exchange(State().notes, &notes);
        // A failed effect loses its half-finished copies, and the picture passes through
        // unchanged.
        if (!Log::Guard("image effect", [&] { component->Apply(effect.source, target); })) {
            notes.copies.clear();
            Blit(effect.source, target);
        }
        State().notes = outer;

        effect.copies = std::move(notes.copies);
        if (!now && !effect.copies.empty() && !effect.ChangesNothing()) {
            target->PaintLater(Renderer::lastPass, [effect](RenderTexture& into) { effect.Run(into); });
            done.push_back(effect);
        }
        RenderTexture::GiveBack(effect.source);
    }
}

void Drawing::Blit(const Ref<Texture>& from, const Ref<RenderTexture>& to, const Ref<Material>& material, int) {
    if (!from) return;
    PictureCopy copy{.from = from};
    if (material) {
        material->SetMainTexture(from);
        copy.grey = Clamp01(material->GetFloat("_GrayFactor"));
        // A material that doesn't set this keeps the brightness of 1 instead of turning black.
        if (material->IsSet("_DakenFactor")) copy.brightness = Clamp01(material->GetFloat("_DakenFactor"));
    }
    RenderTexture& target = to ? *to : RenderTexture::Screen();
    // A running effect's copies into its camera's picture are only noted, in order, for
    // Effect::Run. Copies to other targets go on below and are painted at once.
    if (EffectNotes* notes = State().notes; notes && notes->picture == &target) {
        notes->copies.push_back(copy);
        return;
    }
    if (from.Get() == &target || App::IsServer()) return;
    target.Pixels(); // what was drawn before comes first
    CopyPixels(copy, target);
}

void Drawing::DebugLine(Vec3 from, Vec3 to, Color color, float seconds) {
    // The end is fixed here, in game time. While debug lines are off nothing is stored, so
    // switching them on later doesn't show old ones.
    if (showsDebugLines && !App::IsServer()) State().lines.push_back({from, to, color, Time::Now() + seconds});
}

void ImageEffect::Apply(const Ref<RenderTexture>& picture, const Ref<RenderTexture>& target) {
    // During a frame this leaves the one plain copy that Effect::ChangesNothing recognises, so it
    // adds no painting.
    Drawing::Blit(picture, target);
}
} // namespace Engine
