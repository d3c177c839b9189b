/*
 * Builds a scene object for each parameter and drawable of a Live2D model and bends the meshes by
 * the parameters' values. Build fills lists in the model's own order, so an index means the same
 * in the model and in the body. Others set parameters or mix values in, and LateStep settles the
 * result for the frame; UpdateMeshes compares the values with those last shown and recomputes only
 * drawables that depend on a changed one. BeforeDestroy frees the meshes and bars a second Build.
 */
#include "engine/live2d/Live2DBody.h"
#include "engine/io/Log.h"
#include "engine/live2d/Live2DHooks.h"
#include "engine/live2d/Live2DRendering.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"

namespace Engine {
REGISTER(Live2DParameter, Live2DDrawable, Live2DBody, Live2DController)

void Live2DParameter::Set(const Live2DModelData::Parameter& data) {
    id = data.id;
    min = data.min;
    max = data.max;
    SetValue(normal = data.normal);
}

void Live2DParameter::SetValue(float number) {
    value = number;
    isMixed = false;
}

// Changes the value for one frame and keeps the one from before in animated. Calls within a frame
// build on each other. With an animated 10 in a range up to 30, adding 5 gives 15; the next
// frame's first call starts from 10 again, so it gives 15 and not 20.
void Live2DParameter::Mix(Live2DMix how, float number) {
    if (isMixed && isDone) value = animated; // the last frame's share goes
    if (!isMixed) animated = value;
    isMixed = true;
    isDone = false;
    if (how == Live2DMix::Add) number += value;
    if (how == Live2DMix::Multiply) number *= value;
    value = Clamp(number, min, max);
}

void Live2DParameter::LateStep() {
    // isDone is still set only if there was no Mix since the last LateStep, so the animated value
    // comes back.
    if (isMixed && isDone) SetValue(animated); // nobody has mixed anything in
    if (delayedValue) {
        Mix(Live2DMix::Override, *delayedValue);
    } else if (smoothedValue) {
        constexpr float seconds = 0.3f; // for the whole range
        // In a range of 0 to 1 and a frame of 0.03 seconds the step is 0.1. The smoothed value
        // follows by that much until it catches up. Mix leaves the target in animated, from where
        // the next LateStep restores it.
        const float step = (max - min) * Time::Delta() / seconds, way = value - *smoothedValue;
        *smoothedValue += Clamp(way, -step, step);
        if (*smoothedValue == value || __builtin_fabsf(way) <= step)
            smoothedValue.reset();
        else
            Mix(Live2DMix::Override, *smoothedValue);
    }
    value = Clamp(value, min, max);
    // Tells the next Mix or LateStep that this frame's share is used up.
    isDone = true;
}

Ref<Mesh> Live2DDrawable::ShownMesh() const {
    const auto holder = Object()->Get<MeshHolder>();
    return holder ? holder->SharedMesh() : nullptr;
}

// The child of that name, which a copied model already has.
static Ref<SceneObject> ChildOf(const Ref<SceneObject>& parent, const std::string& name) {
    Ref<SceneObject> child = parent->Child(name);
    if (child) return child;
    child = Scene::New(name, parent);
    child->SetLayer(parent->Layer());
    return child;
}

void Live2DBody::Build() {
    // Builds once. While the data is missing, the next EnableStep tries again; after BeforeDestroy
    // nothing is built any more.
    if (model || isOver) return;
    if (!data && !dataPath.empty()) data = Live2DHooks::asset("Live2DData", dataPath).As<Live2DData>();
    if (!data || !(model = data->Model())) return;
    const auto parameterRoot = ChildOf(Object(), "Parameters"), drawableRoot = ChildOf(Object(), "Drawables");
    for (const auto& parameter : model->parameters) {
        // The position in this list must match the model's, since moves refer to parameters by
        // index.
        parameters.push_back(ChildOf(parameterRoot, parameter.id)->GetOrAdd<Live2DParameter>());
        parameters.back()->Set(parameter);
    }
    for (const auto& drawable : model->drawables) BuildDrawable(drawable, drawableRoot);
    UpdateMeshes();
}

void Live2DBody::BuildDrawable(const Live2DModelData::Drawable& from, const Ref<SceneObject>& parent) {
    const auto object = ChildOf(parent, from.name.empty() ? from.id : from.name);
    // Later ones lie nearer to the camera.
    object->SetLocalPosition({0, 0, static_cast<float>(drawables.size()) * -0.001f});
    // A new mesh even if the object exists already, so a copied model doesn't bend the vertices of
    // the one it was copied from. The list keeps it for BeforeDestroy.
    const Ref<Mesh> mesh = new Mesh(from.id);
    std::vector<Vec3> vertices;
    for (const Vec2 vertex : from.vertices) vertices.push_back({vertex.x, vertex.y, 0});
    mesh->SetVertices(std::move(vertices));
    mesh->SetTriangles(from.triangles);
    mesh->data.uv = from.uv;
    meshes.push_back(mesh);
    object->GetOrAdd<MeshHolder>()->SetSharedMesh(mesh);
    object->GetOrAdd<MeshRenderer>();

    const auto drawable = object->GetOrAdd<Live2DDrawable>();
    drawable->id = from.id;
    drawable->texture = from.texture;
    drawable->currentTexture = -1;
    drawable->opacity = from.opacity;
    drawable->masks = from.masks;
    drawables.push_back(drawable);
    const auto renderer = object->GetOrAdd<Live2DRenderer>();
    renderer->blend = from.blend;
    renderer->ResetMaterial();
}

Ref<Live2DParameter> Live2DBody::Parameter(std::string_view id) const {
    return model ? Parameter(model->Find(id)) : nullptr;
}

Ref<Live2DParameter> Live2DBody::Parameter(int index) const {
    return index >= 0 && std::size_t(index) < parameters.size() ? parameters[std::size_t(index)] : nullptr;
}

Ref<Live2DDrawable> Live2DBody::Drawable(std::string_view id) const {
    // Entries can be null, so they are checked before the id.
    for (const auto& drawable : drawables)
        if (drawable && drawable->Id() == id) return drawable;
    return nullptr;
}

void Live2DBody::EnableStep() { Build(); }

void Live2DBody::Step() { UpdateMeshes(); }

// If no value has changed since Step, this ends after comparing them.
void Live2DBody::RenderStep() { UpdateMeshes(); }

void Live2DBody::UpdateMeshes() {
    if (!model) return;
    values.clear();
    // A parameter that is gone counts as resting at its normal value, which keeps the indices in
    // line.
    for (std::size_t i = 0; i < parameters.size(); ++i)
        values.push_back(parameters[i] ? parameters[i]->Value() : model->parameters[i].normal);
    if (values == shown) return;
    for (std::size_t i = 0; i < drawables.size(); ++i) UpdateMesh(i);
    // Only now, since UpdateMesh compares the old values with the new ones. Swapping keeps both
    // buffers for reuse.
    shown.swap(values);
}

void Live2DBody::UpdateMesh(std::size_t index) {
    const auto& from = model->drawables[index];
    const auto& drawable = drawables[index];
    const auto hasMoved = [&](const Live2DModelData::Move& move) {
        // Nothing shown yet means that each move counts as new. A drawable without moves stays as
        // it was built.
        return shown.empty() || shown[std::size_t(move.index)] != values[std::size_t(move.index)];
    };
    if (!drawable || std::ranges::none_of(from.moves, hasMoved)) return;
    const Ref<Mesh> mesh = drawable->ShownMesh();
    // A mesh with another number of vertices can't take the model's shifts and is left alone.
    if (!mesh || mesh->Vertices().size() != from.vertices.size()) return;
    const std::span<Vec3> vertices = mesh->EditVertices();
    // Starts from the rest shape each time, so that repeated shifts don't add up over the frames.
    for (std::size_t i = 0; i < vertices.size(); ++i) vertices[i] = {from.vertices[i].x, from.vertices[i].y, 0};
    drawable->opacity = from.opacity;
    for (const auto& move : from.moves) {
        const float normal = model->parameters[std::size_t(move.index)].normal;
        // How far the parameter has gone from normal to the move's end. With a normal of 0 and an
        // end at 30, a value of 15 gives 0.5 and half the shift; -15 gives 0, as it lies on the
        // other side.
        const float share = Clamp01((values[std::size_t(move.index)] - normal) / (move.at - normal));
        drawable->opacity += move.opacity * share;
        for (std::size_t i = 0; i < vertices.size() && !move.shifts.empty(); ++i) {
            // A single shift moves the whole drawable; otherwise each vertex has its own.
            const Vec2 shift = move.shifts[move.shifts.size() == 1 ? 0 : i] * share;
            vertices[i] += Vec3{shift.x, shift.y, 0};
        }
    }
    // Clamped after the sum, so the order of the moves doesn't matter.
    drawable->opacity = Clamp01(drawable->opacity);
}

void Live2DBody::BeforeDestroy() {
    isOver = true;
    model = nullptr;
    parameters.clear();
    drawables.clear();
    shown.clear();
    // The member is emptied first, so a second call, as after FreeAll, finds no mesh to destroy
    // again.
    for (const auto& mesh : std::exchange(meshes, {}))
        if (mesh) Scene::DestroyNow(mesh);
}

void Live2DBody::FreeAll() {
    ForEach([](Live2DBody& body) {
        if (body.data) body.data->Forget();
        // For a prefab only the data is forgotten; its body is left as it is.
        if (body.Object()->IsPrefab()) return;
        if (const auto masks = body.Object()->Get<Live2DMaskController>()) masks->Free();
        body.BeforeDestroy();
    });
    Live2DMaskTexture::FreeShared();
}

Ref<Live2DBody> Live2DController::Body() const {
    // Kept once found; until then each call looks again.
    if (!body) body = Object()->Get<Live2DBody>();
    return body;
}

const Live2DModelData* Live2DController::Model() const {
    const auto found = Body();
    // A bare pointer that doesn't keep the model alive, so it is for use at once and not for
    // storing.
    return found ? found->Model().get() : nullptr;
}

void Live2DController::Mix(int parameter, Live2DMix how, float number) const {
    if (const auto found = body->Parameter(parameter)) found->Mix(how, number);
}
} // namespace Engine
