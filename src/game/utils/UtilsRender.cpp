/*
 * Changes how scene objects are drawn: visibility, sorting order, shader values of single material
 * slots, cameras, blur and particle sizes. Most calls gather the renderers or particle systems
 * below an object and change each in turn. The slot setters share one block of values and one
 * material list, and the camera calls share one camera list. These are scratch space that the next
 * call overwrites, so nothing should rely on their content between calls.
 */
#include "engine/render/Camera.h"
#include "engine/render/Font.h"
#include "engine/render/ImageEffect.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Screen.h"
#include "game/assets/Assets.h"
#include "game/ui/widgets/followers/ParticleScaler.h"
#include "game/utils/Utils.h"

namespace Game {
using Engine::Ref, Engine::Renderer;

// Handed to Camera::All by FindTopCamera and AddOrClearBlur before they look through it.
// ClearTempData leaves it alone.
std::vector<Utils::CameraPtr> Utils::allCameras;
// Holds the materials of the renderer that a slot setter last touched, until the next such call or
// ClearTempData.
std::vector<Ref<Engine::Material>> Utils::sharedMaterials;

// One block serves every slot setter; it is built on first use, so it does not depend on the
// start-up order of statics.
Engine::ShaderValues& Utils::propertyBlock() {
    static Engine::ShaderValues block;
    return block;
}

void Utils::ClearTempData() {
    propertyBlock().Clear();
    sharedMaterials.clear();
}

template <class T>
static void Show(const Utils::ObjectPtr& go, bool visible) {
    // A null object is skipped. Otherwise the renderers are switched, not the objects, whose
    // active state stays as it was.
    if (!go) return;
    for (const Ref<T>& renderer : go->AllBelow<T>()) renderer->SetEnabled(visible);
}

void Utils::ChangeSkinedMeshVisibility(const ObjectPtr& go, bool visible) {
    Show<Engine::SkinnedMeshRenderer>(go, visible);
}

void Utils::ChangeMeshVisibility(const ObjectPtr& go, bool visible) { Show<Engine::MeshRenderer>(go, visible); }

void Utils::ChangeAllMeshVisibility(const ObjectPtr& go, bool visible) {
    ChangeMeshVisibility(go, visible);
    ChangeSkinedMeshVisibility(go, visible);
}

// Yields an empty list for a null object or one without a renderer of its own, so the callers can
// loop without checks.
static std::vector<Ref<Renderer>> RenderersOf(const Utils::ObjectPtr& obj, bool isContainChilds) {
    if (!obj) return {};
    if (isContainChilds) return obj->AllBelow<Renderer>();
    const Ref<Renderer> own = obj->Get<Renderer>();
    return own ? std::vector{own} : std::vector<Ref<Renderer>>();
}

void Utils::SetRenderOrderInLayer(const ObjectPtr& obj, int orderLayer, bool isContainChilds) {
    for (const RendererPtr& renderer : RenderersOf(obj, isContainChilds)) renderer->sortingOrder = orderLayer;
}

// Adds to the present order, so calls pile up: order 3 with 10 added is 13, and 23 after a second
// call. SetRenderOrderInLayer gives the same result however often it runs.
void Utils::SetSpriteRenderAddOrderInLayer(const ObjectPtr& obj, int orderAddLayer, bool isContainChilds) {
    for (const RendererPtr& renderer : RenderersOf(obj, isContainChilds)) renderer->sortingOrder += orderAddLayer;
}

// Lays a value over those of one material slot, and keeps the slot's other ones.
template <class Set>
static void Override(const Ref<Renderer>& render, int index, const Set& set) {
    if (index < 0 || !render) return;
    Utils::sharedMaterials = render->SharedMaterials();
    // The material count sets the range: with two materials, index 2 is ignored just like a
    // negative one.
    if (static_cast<std::size_t>(index) >= Utils::sharedMaterials.size()) return;
    Engine::ShaderValues& block = Utils::propertyBlock();
    // The block is shared, so it is emptied first to keep values of the previous renderer out of
    // this slot.
    block.Clear();
    // The present values are read in before the new one is set, because the whole block is then
    // written back to the slot. Without this step, setting a colour could drop a float set
    // earlier.
    render->ReadOverrides(block, index);
    set(block);
    render->SetOverrides(block, index);
}

void Utils::SetBlockFloat(const RendererPtr& render, std::string_view FloatName, float value, int index) {
    Override(render, index, [&](auto& block) { block.SetFloat(FloatName, value); });
}

void Utils::SetBlockColor(const RendererPtr& render, std::string_view ColorName, Engine::Color value, int index) {
    Override(render, index, [&](auto& block) { block.SetColor(ColorName, value); });
}

void Utils::SetBlockVector(const RendererPtr& render, std::string_view VectorName, Engine::Vec4 value, int index) {
    Override(render, index, [&](auto& block) { block.SetVector(VectorName, value); });
}

// Fills the texture it is given, which must not be null, instead of making a new one. Apply comes
// once, after the last pixel.
void Utils::GetNoiseTex(const Ref<Engine::Texture>& texture2D) {
    for (int y = 0; y < texture2D->Height(); ++y)
        for (int x = 0; x < texture2D->Width(); ++x) {
            // One draw serves red, green and blue, which makes the pixel grey; alpha stays 1.
            const float grey = Engine::Random::Float(0, 1);
            texture2D->SetPixel(x, y, {grey, grey, grey, 1});
        }
    texture2D->Apply();
}

Ref<Engine::Shader> Utils::LoadShader(const std::string& path) {
    return Assets::Load<Engine::Shader>(path, Cache::Unload::Temp10);
}

Ref<Engine::Shader> Utils::FindShader(std::string_view name) { return Engine::Shader::Find(name); }

// The returned shaders are dropped; the calls matter for the loading they do under the Temp10
// cache setting.
void Utils::LoadBloomShader() {
    for (auto name : {"BlendForBloom", "LensFlareCreate", "BlurAndFlares", "BrightPassFilter2"})
        LoadShader(std::string("Assets/Standard Assets/Image Effects (Pro Only)/_Sources/Shaders/_BloomAndFlares/") +
                   name + ".shader");
}

Ref<Engine::Font> Utils::LoadFont(const std::string& path) {
    return Assets::Load<Engine::Font>(path, Cache::Unload::Temp10);
}

Utils::CameraPtr Utils::GetMainCamera() { return Engine::Camera::Main(); }

// Starts from the main camera, which takes part whatever its clearing mode is; the flag filters
// just the others. Clearing::Nothing as the flag lets every camera through. The result is null if
// there is no main camera and no other one fits.
Utils::CameraPtr Utils::FindTopCamera(int flag) {
    CameraPtr top = GetMainCamera();
    Engine::Camera::All(allCameras);
    for (const CameraPtr& camera : allCameras) {
        if (flag != static_cast<int>(Engine::Clearing::Nothing) && flag != static_cast<int>(camera->clearing)) continue;
        // The comparison is strict, so of two cameras at depth 5 the one listed first wins.
        if (!top || camera->depth > top->depth) top = camera;
    }
    return top;
}

void Utils::AddOrClearBlur(bool flag, const CameraPtr& camera) {
    Engine::Camera::All(allCameras);
    // A camera that is not in the engine's list is left untouched, whether blur is being added or
    // cleared.
    if (!IsContains(allCameras, camera)) return;
    const auto blur = CheckandBindComponent<Engine::BlurEffect>(camera->Object(), flag);
    // The settings below apply only when blur is wanted; on clearing, the returned component is
    // not used.
    if (!flag) return;
    blur->shader = FindShader("Hidden/FastBlur");
    blur->downsampling = 2;
    blur->size = 0;
}

// Either scales the object itself or leaves the work to a ParticleScaler on it. A factor of zero
// or less means normal size in the first case, but is passed on unchanged in the second.
void Utils::SetParticleScaler(const ObjectPtr& targetObj, float psScaler, bool bUseScale) {
    if (!targetObj) return;
    if (bUseScale)
        targetObj->SetLocalScale(psScaler > 0 ? Vec3::One * psScaler : Vec3::One);
    else
        CheckandBindComponent<ParticleScaler>(targetObj, true)->SetScaleMultiplier(psScaler);
}

void Utils::SetPartileLength(const ObjectPtr& trans, float length) {
    if (!trans) return;
    for (const auto& particles : trans->AllBelow<Engine::ParticleSystem>()) particles->shapeLength = length;
}

void Utils::ModifyParticleObj(const ObjectPtr& go) {
    const Engine::Vec2 screen = Engine::Screen::Size();
    // Compares the screen with 16:9: 1024x768 gives 1.333 / 1.778 = 0.75. Screens wider than 16:9
    // come out above 1 and change nothing.
    const float share = screen.x / screen.y / (16.0f / 9);
    if (!go || share > 1) return;
    // Multiplies the present size, so a second call at 0.75 takes a size of 1 down to 0.5625. Call
    // it once per object.
    for (const auto& particles : go->AllBelow<Engine::ParticleSystem>()) particles->startSize *= share;
}
} // namespace Game
