/*
 * Decides which objects each kind of resource covers and which columns describe them. A kind's
 * function walks over the live objects and hands each to the KResource, which keeps the tables.
 * Most kinds go through AddResource() with a describing function, while some write their columns
 * directly with AddRealData(). The columns have no names here, so their order is the format of the
 * tables.
 */
#include "app/devtools/recorder/KResource.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/render/Font.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Scene.h"
#include "engine/sound/AudioSource.h"

// The kinds of resources that recordings look at, and what is noted of each.
namespace Morvane::test::autotest::Plugins {
using namespace Engine;

namespace {
std::string NameOf(const Asset& asset) { return asset.Name(); }

// A component has no name of its own and goes by that of its object, or by an empty one if it has
// none.
std::string NameOf(const Component& component) { return component.Object() ? component.Object()->Name() : ""; }

void Add(KResource& samples, const std::string& name, const Ref<Object>& object,
         const std::function<std::string()>& describe = {}) {
    samples.AddResource(name, GetResourceRuntimeMemorySizeKB(object), object.Id(), describe);
}

// Adds a line for each object of a class.
template <class T, std::string (*describe)(const T&)>
void Extract(KResource& samples) {
    // The description is a lambda that refers to the loop's variable, so it may be called only
    // while AddResource() runs, and must not be kept. Passing it as a function also spares the
    // work for objects that are already known.
    for (const Ref<T>& one : Scene::AllLive<T>()) Add(samples, NameOf(*one), one, [&] { return describe(*one); });
}

std::string DescribeTexture(const Texture& texture) {
    return KResource::Join(texture.Height(), texture.Width(), texture.format, texture.mipmaps, texture.anisotropy,
                           texture.filter);
}

void ExtractTextures(KResource& samples) {
    // Render textures are textures too, but have a table of their own, so they are left out here.
    // That is why this kind doesn't use Extract().
    for (const Ref<Texture>& one : Scene::AllLive<Texture>())
        if (!one.As<RenderTexture>()) Add(samples, one->Name(), one, [&] { return DescribeTexture(*one); });
}

std::string DescribeRenderTexture(const RenderTexture& texture) {
    return KResource::Join(texture.Height(), texture.Width(), texture.DepthBits(), texture.anisotropy, texture.filter,
                           texture.Samples(), texture.format);
}

std::string DescribeSound(const SoundClip& clip) {
    return KResource::Join(clip.length, clip.channels, clip.frequency, clip.Samples());
}

std::string DescribeMaterial(const Material& material) {
    // The texture is asked for only if the material has that property. A missing texture gives an
    // empty column, a missing shader the word "null".
    const auto texture = material.Has("_MainTex") ? material.MainTexture() : nullptr;
    return KResource::Join(material.Passes(), texture ? texture->Name() : "",
                           material.Shader() ? material.Shader()->Name() : "null");
}

// Vertices, blend shapes and parts are always counted, the other columns only for a readable mesh.
// The tangents appear twice, as first and seventh column. With 4 vertices, normals and tangents, 6
// entries in Triangles(), one part and nothing else, the result is "4@@4@@0@@1@@6@@4@@4@@0", or
// "0@@4@@0@@1@@0@@0@@0@@0" if the mesh isn't readable.
std::string DescribeMesh(const Mesh& mesh) {
    const auto readable = [&](std::size_t count) { return mesh.isReadable ? count : 0; };
    const std::size_t tangents = readable(mesh.data.tangents.size());
    return KResource::Join(tangents, mesh.Vertices().size(), mesh.data.blendShapes.size(), mesh.PartCount(),
                           readable(mesh.Triangles().size()), readable(mesh.data.normals.size()), tangents,
                           readable(mesh.data.colors.size()));
}

std::string DescribeShader(const Shader& shader) {
    // The first column is fixed, as no support is looked up.
    return KResource::Join(/*isSupported=*/true, shader.highestDetail, shader.queue);
}

std::string DescribeAnimator(const Animator& animator) {
    const auto& controller = animator.Controller();
    return KResource::Join(animator.optimizable, controller ? controller->Name() : "", animator.rootMotion,
                           animator.cullingMode);
}

std::string DescribeParticles(const ParticleSystem& particles) {
    // A system that has stopped still counts as alive while particles are left.
    const bool isAlive = particles.IsPlaying() || particles.Count() > 0;
    return KResource::Join(particles.Count(), isAlive);
}

// Fonts have no description, so they only get their lines in the table.
void ExtractFonts(KResource& samples) {
    for (const Ref<Font>& font : Scene::AllLive<Font>()) Add(samples, font->Name(), font);
}

// An estimate from the clip itself, its curves and their keys. If a key took 16 bytes, a curve
// with 10 keys would add its own size and 160. The division is done in float, so 1536 bytes give
// 1.5 and not 1.
float KilobytesOf(const AnimationClip& clip) {
    std::size_t bytes = sizeof clip;
    const auto add = [&](const Curve& curve) { bytes += sizeof curve + curve.keys.size() * sizeof(Curve::Key); };
    for (const AnimationClip::Bone& bone : clip.bones)
        for (const auto* curves : {&bone.position, &bone.angles, &bone.scale}) std::ranges::for_each(*curves, add);
    for (const AnimationClip::Member& member : clip.members) add(member.curve);
    return static_cast<float>(bytes) / 1024;
}

// Clips are parts of their controllers, which several may share. They have no id of their own.
void ExtractAnimationClips(KResource& samples) {
    // Compares addresses, not names: a shared clip is added once in each sample, under the id of
    // the first controller that has it, while two clips of the same name both get a line.
    std::set<const AnimationClip*> seen;
    for (const Ref<AnimatorController>& controller : Scene::AllLive<AnimatorController>())
        for (const auto& linked : controller->Clips())
            if (const AnimationClip& clip = *linked.clip; seen.insert(&clip).second)
                samples.AddResource(clip.name, KilobytesOf(clip), controller->InstanceId(),
                                    [&] { return KResource::Join(clip.frameRate, clip.length); });
}

void ExtractSceneObjects(KResource& samples) {
    for (const Ref<SceneObject>& object : Scene::AllObjects())
        samples.AddRealData(object->Name(), GetResourceRuntimeMemorySizeKB(object), object->Tag(),
                            object->InstanceId());
}

// The size is that of the mesh, not of the renderer. Without a mesh the name is empty and the size
// 0, and the line is written all the same.
void ExtractSkinnedMeshes(KResource& samples) {
    for (const Ref<SkinnedMeshRenderer>& one : Scene::AllLive<SkinnedMeshRenderer>())
        samples.AddRealData(NameOf(*one), one->mesh ? one->mesh->Name() : "", GetResourceRuntimeMemorySizeKB(one->mesh),
                            one->InstanceId());
}

// One line for each sample, with the number of colliders instead of the colliders themselves.
// Three of them at frame 40 give "40@@3".
void ExtractMeshColliders(KResource& samples) { samples.AddRealData(Scene::AllLive<MeshCollider>().size()); }

// The names become parts of file names, such as "MeshCollider_1". Each KResource keeps a reference
// to its entry, so the array has to outlive them.
constexpr KResource::Kind AllKinds[] = {
    {"Texture2D", &ExtractTextures},
    {"AnimationClip", &ExtractAnimationClips},
    {"AudioClip", &Extract<SoundClip, &DescribeSound>},
    {"GameObject", &ExtractSceneObjects},
    {"Material", &Extract<Material, &DescribeMaterial>},
    {"Mesh", &Extract<Mesh, &DescribeMesh>},
    {"SkinnedMeshes", &ExtractSkinnedMeshes},
    {"RenderTexture", &Extract<RenderTexture, &DescribeRenderTexture>},
    {"Shader", &Extract<Shader, &DescribeShader>},
    {"Font", &ExtractFonts},
    {"Animator", &Extract<Animator, &DescribeAnimator>},
    {"MeshCollider", &ExtractMeshColliders},
    {"ParticleSystem", &Extract<ParticleSystem, &DescribeParticles>},
};
} // namespace

std::span<const KResource::Kind> KResource::Kinds() { return AllKinds; }
} // namespace Morvane::test::autotest::Plugins
