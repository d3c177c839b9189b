#include "engine/render/Drawing.h"
#include "engine/io/Log.h"
#include "engine/paint/Painter.h"
#include "engine/reflect/Register.h"
#include "engine/render/ImageEffect.h"
#include "engine/scene/App.h"
#include "engine/scene/Layers.h"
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

struct PassState {
    std::vector<Drawing::Guest> guests;
    std::unordered_map<int, SeenObject> seen; // by the object's id
    bool running = false;
    RenderTexture* output = nullptr; // painted later anyway, so nothing is copied into it now
};

PassState& State() {
    static PassState& state = *new PassState;
    return state;
}

std::vector<Ref<Component>> Listeners(const SceneObject& object) {
    std::vector<Ref<Component>> all;
    object.ComponentsWith(Component::DrawHooks, all);
    return all;
}

void PaintGuests(Painter& painter, const Camera* camera) {
    for (const auto& guest : State().guests)
        if (guest.paint) Log::Guard("painting", [&] { guest.paint(painter, camera); });
}

const App::Stage stage(App::Phase::Draw, &Drawing::Frame);
} // namespace

void Drawing::Invite(const Guest& guest) { State().guests.push_back(guest); }

void Drawing::Frame() {
    PassState& state = State();
    std::uint32_t pass = ++Renderer::lastPass;
    for (std::size_t i = 0; i < state.guests.size(); ++i)
        if (auto prepare = state.guests[i].prepare) Log::Guard("before drawing", prepare);
    RenderTexture& screen = RenderTexture::Screen();
    screen.PaintLater(pass, [](RenderTexture& picture) { Painter(picture).Clear(Color::Black); });
    state.running = true;
    std::vector<Ref<Camera>> cameras;
    Camera::All(cameras);
    Ref<Camera> last; // that drew to the screen, for the immediate GUI
    for (auto& camera : cameras)
        if (camera && camera->IsActive()) {
            Log::Guard("drawing", [&] { Draw(*camera, {}, false); });
            if (camera && !camera->target) last = camera;
        }
    if (last) Camera::current = last;
    state.running = false;
    screen.PaintLater(pass, [](RenderTexture& picture) {
        Painter painter(picture);
        PaintGuests(painter, nullptr);
    });
    TellHidden();
}

// What the camera sees, in drawing order.
std::vector<Ref<Renderer>> Drawing::See(const Camera& camera, const Look& look) {
    struct Entry {
        Renderer* renderer;
        int order, queue;
        float distance; // of transparent ones, which are drawn from the farthest to the nearest
    };

    std::vector<Entry> entries;
    ViewVolume view = camera.View();
    Matrix toCamera = camera.WorldToCamera();
    auto layers = static_cast<std::uint32_t>(camera.layers);
    Renderer::ForEachActive([&](Renderer& renderer) {
        if (!(layers & Layers::MaskOf(renderer.Object()->Layer()))) return;
        Box bounds = renderer.Bounds();
        if (!bounds.IsIn(view)) return;
        Ref<Material> material = renderer.SharedMaterial();
        if (look.replacement && !look.tag.empty()) {
            auto wanted = look.replacement->tags.find(look.tag);
            if (!material || wanted == look.replacement->tags.end() || material->Tag(look.tag) != wanted->second)
                return;
        }
        int queue = material ? material->Queue() : renderer.DefaultQueue();
        float distance = queue > Material::CutOut ? -toCamera.Point(bounds.center).z : 0;
        entries.push_back({&renderer, renderer.sortingOrder, queue, distance});
    });
    std::ranges::stable_sort(entries, [](const Entry& a, const Entry& b) {
        return std::tuple(a.order, a.queue, -a.distance) < std::tuple(b.order, b.queue, -b.distance);
    });
    std::vector<Ref<Renderer>> seen;
    for (const Entry& entry : entries) seen.emplace_back(entry.renderer);
    return seen;
}

void Drawing::TellObjects(Camera& camera, const std::vector<Ref<Renderer>>& seen) {
    PassState& state = State();
    std::unordered_set<int> told;
    for (auto& renderer : seen) {
        if (!renderer) continue;
        if (state.running) renderer->seenIn = Renderer::lastPass;
        Ref<SceneObject> object = renderer->Object();
        auto listeners = Listeners(*object);
        if (listeners.empty() || !told.insert(object.Id()).second) continue;
        if (state.running) {
            auto [place, isNew] = state.seen.try_emplace(object.Id(), SeenObject{object, 0});
            place->second.pass = Renderer::lastPass;
            if (isNew)
                for (auto& listener : listeners)
                    if (listener) Log::Guard("BecameVisible", [&] { listener->BecameVisible(); });
        }
        for (auto& listener : listeners)
            if (listener && listener->IsActive()) Log::Guard("BeforeDraw", [&] { listener->BeforeDraw(camera); });
    }
}

void Drawing::TellHidden() {
    std::vector<Ref<SceneObject>> hidden;
    std::erase_if(State().seen, [&](const auto& entry) {
        if (entry.second.pass == Renderer::lastPass) return false;
        if (entry.second.object) hidden.push_back(entry.second.object);
        return true;
    });
    std::ranges::sort(hidden, {}, [](const auto& object) { return object.Id(); });
    for (auto& object : hidden) {
        if (!object) continue;
        for (auto& listener : Listeners(*object))
            if (listener) Log::Guard("BecameHidden", [&] { listener->BecameHidden(); });
    }
}

void Drawing::Draw(Camera& camera, Look look, bool now) {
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
        Paint(camera, *picture, look, AllEffects);
        return;
    }
    picture->PaintLater(Renderer::lastPass, [self, look](RenderTexture& into) {
        if (self) Paint(*self, into, look, AllEffects);
    });
    RunEffects(camera, *picture, look, AllEffects, false);
}

void Drawing::Paint(Camera& camera, RenderTexture& picture, const Look& look, int effects) {
    // The lens depends on the target's size, and the camera may have got another one meanwhile.
    Ref<RenderTexture> target = std::exchange(camera.target, Ref<RenderTexture>(picture));
    bool inverts = std::exchange(Camera::invertsCulling, look.invertsCulling);
    Log::Guard("painting", [&] {
        Painter painter(picture, camera);
        if (camera.clearing == Clearing::Sky) painter.Clear(SkyColor);
        if (camera.clearing == Clearing::Color) painter.Clear(camera.background);
        if (camera.clearing != Clearing::Nothing) painter.ClearDepth();
        for (auto& renderer : See(camera, look))
            Log::Guard("painting", [&] {
                painter.SetSpace(Matrix::Identity);
                renderer->Paint(painter);
            });
        painter.SetSpace(Matrix::Identity);
        PaintGuests(painter, &camera);
    });
    Camera::invertsCulling = inverts;
    camera.target = target;
    if (effects > 0) RunEffects(camera, picture, look, effects, true);
}

void Drawing::RunEffects(Camera& camera, RenderTexture& picture, const Look& look, int most, bool paints) {
    int done = 0;
    Ref<Camera> self = camera;
    Ref<RenderTexture> target = picture;
    for (auto& effect : camera.Object()->All<ImageEffect>()) {
        if (!effect || !effect->IsActive()) continue;
        if (done == most || !target || !self) break;
        auto source = RenderTexture::Temporary(picture.Width(), picture.Height(), 24);
        if (paints)
            Blit(target, source);
        else // somebody may keep a copy of it
            source->PaintLater(Renderer::lastPass, [self, look, done](RenderTexture& into) {
                if (self) Paint(*self, into, look, done);
            });
        RenderTexture* outer = std::exchange(State().output, paints ? nullptr : &picture);
        if (!Log::Guard("image effect", [&] { effect->Apply(source, target); })) Blit(source, target);
        State().output = outer;
        RenderTexture::GiveBack(source);
        ++done;
    }
}

void Drawing::Blit(const Ref<Texture>& from, const Ref<RenderTexture>& to, const Ref<Material>& material, int) {
    if (!from) return;
    if (material) material->SetMainTexture(from);
    RenderTexture& target = to ? *to : RenderTexture::Screen();
    if (&target == State().output || from.Get() == &target || App::IsServer()) return;
    auto pixels = from->Pixels();
    target.Pixels(); // what was drawn before comes first
    auto canvas = target.ToPaint();
    for (int y = 0; y < canvas.height; ++y)
        for (int x = 0; x < canvas.width; ++x) {
            std::size_t column = std::size_t(x) * std::size_t(from->Width()) / std::size_t(canvas.width);
            std::size_t row = std::size_t(y) * std::size_t(from->Height()) / std::size_t(canvas.height);
            canvas.pixels[std::size_t(y) * std::size_t(canvas.width) + std::size_t(x)] =
                pixels.empty() ? Color32() : pixels[row * std::size_t(from->Width()) + column];
        }
}

void ImageEffect::Apply(const Ref<RenderTexture>& picture, const Ref<RenderTexture>& target) {
    Drawing::Blit(picture, target);
}
} // namespace Engine
