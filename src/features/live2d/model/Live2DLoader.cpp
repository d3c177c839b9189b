/*
 * Builds a girl's model from a prefab and supplies the materials that models draw with.
 * InitSingleModel comes first and makes the object with its model; InitLive2DModel then adds the
 * effects, sets the model up and leaves it inactive. Materials come as the loaded asset itself, as
 * one lasting copy, or as a copy for each path and blend type. While the program loads, this code
 * also fills in the hooks through which the engine asks the game about a model's masks, materials,
 * mouths and data.
 */
#include "features/live2d/model/Live2DLoader.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/live2d/Live2DControllers.h"
#include "engine/live2d/Live2DHooks.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "features/live2d/config/Live2DConfig.h"
#include "features/live2d/effects/Live2DAudioPlay.h"
#include "features/live2d/effects/Live2DCameraEffects.h"
#include "features/live2d/effects/Live2DEffect.h"
#include "features/live2d/effects/Live2DMouth.h"
#include "features/live2d/effects/Live2DPaopaoEffect.h"
#include "features/live2d/effects/Live2DShaderEffect.h"
#include "features/live2d/effects/Live2DTextures.h"
#include "features/live2d/model/Live2DBreath.h"
#include "features/live2d/model/Live2DLookAt.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/live2d/touch/Live2DEvent.h"
#include "features/live2d/touch/Live2DTransform.h"
#include "features/live2d/views/Live2D1520.h"
#include "game/package/Dir.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

using namespace Engine;

REGISTER(Game::Live2DLoader)

namespace Game {
namespace {
constexpr Vec3 bornAt{0, 0, 1};
constexpr Vec3 hiddenAt{-4, 0, 1};
constexpr float FirstScale = 8.5f;

// What the models ask the game.
const bool areHooksSet = [] {
    Live2DHooks::scramble = &Live2DMgr::HaHa;
    // An empty answer means that this name has no mask settings of its own.
    Live2DHooks::maskSize = [](const std::string& name) -> std::optional<Live2DMaskSize> {
        const auto own = Live2DConfig::GetMaskConfigByName(name);
        return own ? std::optional(Live2DMaskSize{own->textureSize, own->subdivisions}) : std::nullopt;
    };
    Live2DHooks::usesSharedMesh = &Live2DMgr::IsUseSharedMesh;
    Live2DHooks::material = [](const std::string& name) -> Ref<Material> {
        // The engine may ask before the assets are ready; it gets null then instead of a failed
        // load.
        if (!Assets::IsInit()) return nullptr;
        return name == "Mask" ? Live2DLoader::LoadMask() : Live2DLoader::LoadUnlitMaterial(name);
    };
    Live2DHooks::motionMovesMouth = [](const Ref<SceneObject>& object) {
        const auto model = object->Get<Live2DModel>();
        return model && model->isCustomMouth;
    };
    Live2DHooks::ignoresPhysics = [](const Ref<SceneObject>& object) {
        const auto model = object->Get<Live2DModel>();
        return model && model->ignorePhysic;
    };
    // Points into the model's own list, so the pointer must not outlive the model. An empty list
    // is reported as null, like a missing model.
    Live2DHooks::mouth = [](const SceneObject& object) {
        const auto model = object.Get<Live2DModel>();
        return model && !model->mouths.empty() ? &std::as_const(model->mouths) : nullptr;
    };
    Live2DHooks::asset = [](const std::string&, const std::string& path) -> Ref<Object> {
        return Live2DLoader::Load<Live2DData>(path);
    };
    return true;
}();
} // namespace

std::string Live2DLoader::GetSubPath(const std::string& path) {
    return Path::WithEnding(Dir::GetPathByType(path, TypeOf<SceneObject>()), "");
}

Ref<Object> Live2DLoader::LoadBuiltIn(std::string_view path, const Type& type) {
    const std::string builtIn = Path::WithEnding(Dir::GetPathByType(path, type), "");
    const Ref<Object> asset = Resources::Load(builtIn, type);
    // A failed load is logged, but null still goes back to the caller.
    if (!asset) Logger::Error("failed to load asset: {0}", builtIn);
    return asset;
}

Routine Live2DLoader::Wait(int frame) {
    // A count of 0 or less ends without waiting a frame.
    for (int i = 0; i < frame; ++i) co_await NextFrame();
}

Live2DLoader::ModelPtr Live2DLoader::InitSingleModel(const ObjectPtr& prefab, int girlId, int suitId,
                                                     const std::string& name) {
    if (!prefab) return nullptr;

    // Nothing of it wakes before it knows whose model it is.
    Assembly assembly;
    ObjectPtr object = Scene::Copy(prefab, {.position = bornAt, .rotation = Rotation::Identity});
    if (Live2DConfig::IsMadeWith2DAnimation(girlId, suitId)) {
        // The copied figure becomes the child of a new object of the same name, which takes its
        // place from here on. The model, the layer and the later components therefore go onto the
        // parent, and the figure sits at its origin.
        const ObjectPtr figure = std::exchange(object, Scene::New(object->Name()));
        figure->SetParent(object);
        figure->SetLocalPosition({});
    }
    Utils::setLayer(object, Layers::UI);
    const ModelPtr model = object->Add<Live2DModel>();
    model->girl = girlId;
    model->suit = suitId;
    // The girl and suit must be set before this point, as the new parts wake here.
    assembly.Finish();

    object->SetName(name);
    if (model->body) {
        object->Add<Live2DBreath>();
        object->Add<Live2DLookAt>();
    }
    // The first model makes the common root, and later ones share it.
    if (!Live2DMgr::root) Live2DMgr::root = Scene::New("Live2D");
    object->SetParent(Live2DMgr::root);
    return model;
}

void Live2DLoader::InitLive2DModel(const ModelPtr& model, int girlId, int suitId) {
    // Uses the model at once, so the null that InitSingleModel returns without a prefab must not
    // be passed on.
    const ObjectPtr& object = model->Object();
    object->Add<Live2DTextures>();
    object->Add<Live2DEvent>();
    // Each motion reaches its effects in this order.
    object->Add<Live2DTextTexture>();
    object->Add<Live2DEffect>();
    object->Add<Live2DTextureReplace>();
    object->Add<Live2DCameraFake>();
    object->Add<Live2DCameraBlur>();
    object->Add<Live2DHarmonic>();
    object->Add<Live2DShaderEffect>();
    object->Add<Live2DPaopaoEffect>();
    object->Add<Live2DMouth>();
    object->Add<Live2DIgnorePhysic>();
    object->Add<Live2DAudioPlay>();
    object->Add<Live2DTransform>();
    if (const auto input = object->Get<Live2DVoiceInput>()) Scene::DestroyNow(input); // the facade adds its own
    if (Live2DMgr::HasGame1520(girlId, suitId)) object->Add<Live2D1520>();

    object->SetPosition(hiddenAt);
    object->SetLocalScale(Vec3::One * FirstScale);
    // The level and isHX are set before the three setup calls below, so those already find this
    // girl's values.
    model->enableLevel = Live2DMgr::GetGirlEnableLevel(girlId);
    model->isHX = Live2DMgr::GetGirlHX(girlId);
    model->InitComponents();
    model->ReloadSetting();
    model->OnReady();
    // Comes last, so the whole setup runs on an active object; the model then stays hidden until
    // something activates it.
    model->SetActive(false);
}

// Returns the loaded asset, not a copy, so a change to it reaches everyone who uses it.
Live2DLoader::MaterialPtr Live2DLoader::LoadUnlitMaterial(const std::string& name) {
    return Assets::Load<Material>(std::string(Live2DConfig::ResRoot) + name + ".mat", Assets::Way::Temp10);
}

// Keeps a copy of a material as soon as there is one.
static Live2DLoader::MaterialPtr CopyOnce(Live2DLoader::MaterialPtr& copy, std::string_view path) {
    // `copy` is the caller's lasting variable. A failed load leaves it empty, so the next call
    // tries again.
    if (copy) return copy;
    if (const auto asset = Assets::Load<Material>(path, Assets::Way::Temp10)) copy = asset->Copy();
    return copy;
}

Live2DLoader::MaterialPtr Live2DLoader::LoadMask() {
    return CopyOnce(mask, std::string(Live2DConfig::ResRoot) + "Mask.mat");
}

Live2DLoader::MaterialPtr Live2DLoader::LoadBlendOff() {
    return CopyOnce(blendOff, "Assets/_Game/AssetBundle/Shaders/Shader_major/UI/UIDefault_BlendOff.mat");
}

Live2DLoader::MaterialPtr Live2DLoader::LoadMaterial(const std::string& path, const std::string& mat_type) {
    if (path.empty()) return nullptr;
    const std::string key = path + mat_type;
    // An entry whose material is gone counts as unknown and is made anew.
    if (const auto* known = materials.Find(key); known && *known) return *known;
    const auto asset = Assets::Load<Material>(std::string(Live2DConfig::ResRoot) + path, Assets::Way::Temp10);
    if (!asset) return nullptr;

    // The blend settings go onto a copy, so one asset can serve several blend types at once.
    const MaterialPtr copy = asset->Copy();
    const auto blend = [&](float source, float target) {
        copy->SetFloat("_SrcColor", source);
        copy->SetFloat("_DstColor", target);
        // Zero and One leave the target's alpha as it was.
        copy->SetFloat("_SrcAlpha", BlendFactor::Zero);
        copy->SetFloat("_DstAlpha", BlendFactor::One);
    };
    // With source colour 0.8, alpha 0.5 and target 0.3, additive gives 0.8 * 0.5 + 0.3 = 0.7, and
    // multiply gives 0.8 * 0.3 + 0.3 * 0.5 = 0.39. A type with neither word keeps the asset's own
    // factors; with both, multiply wins because it is set last.
    if (mat_type.find("additive") != std::string::npos) blend(BlendFactor::SourceAlpha, BlendFactor::One);
    if (mat_type.find("multiply") != std::string::npos)
        blend(BlendFactor::TargetColor, BlendFactor::OneMinusSourceAlpha);
    return materials[key] = copy;
}

// Destroys the copies themselves, so whatever still draws with one loses it. The mask and blendOff
// copies aren't in this map and stay.
void Live2DLoader::DestroyMaterials() {
    for (const auto& [key, material] : materials)
        if (material) Scene::DestroyNow(material);
    materials.clear();
}

// Only lets go of the two lasting copies; the next request makes new ones. The materials kept by
// path are left to DestroyMaterials.
void Live2DLoader::UnloadAll() { mask = blendOff = nullptr; }
} // namespace Game
