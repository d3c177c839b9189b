/*
 * While switched on, bakes the current pose of a skinned mesh into a new object at intervals. A
 * fader on that object lowers its alpha frame by frame and destroys it at the end, which frees the
 * mesh and material through the Destroyed hook.
 */
#include "game/effects/props/RoleCanYing.h"
#include "engine/reflect/Register.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"

REGISTER(RoleCanYing, CanYingFadeOut)

using namespace Engine;

void RoleCanYing::Frame() {
    if (!enable || !material || Time::Now() - lastCombinedTime <= interval) return;
    const auto figure = Object()->Get<SkinnedMeshRenderer>();
    if (!figure) return;
    lastCombinedTime = Time::Now();

    const Ref<SceneObject> image = Scene::New("Afterimage");
    image->SetMark(ToolMark::HiddenInLists);
    image->SetPosition(Object()->Position());
    image->SetRotation(Object()->Rotation());

    const auto fade = image->Add<CanYingFadeOut>();
    fade->lifeCycle = lifeCycle;
    fade->startTime = Time::Now();
    // Each image needs its own copy, since the fader writes its alpha into it.
    fade->mat = material->Copy();
    fade->mesh = new Mesh;
    figure->Bake(fade->mesh);
    image->Add<MeshHolder>()->SetSharedMesh(fade->mesh);
    image->Add<MeshRenderer>()->SetSharedMaterial(fade->mat);
}

void CanYingFadeOut::Frame() {
    const float elapsed = Time::Now() - startTime;
    // The test for 0 also guards the division below. After 0.5 of 2 seconds the scale is 0.75.
    if (elapsed > lifeCycle || lifeCycle <= 0)
        Scene::Destroy(Object());
    else if (mat)
        mat->SetFloat("_alpha_scale", (lifeCycle - elapsed) / lifeCycle);
}

void CanYingFadeOut::DestroyImmediate() {
    Scene::DestroyNow(mesh);
    Scene::DestroyNow(mat);
}
