/*
 * Holds small components that do not depend on each other; most do their work in a hook that runs
 * every frame. The two sprite animations share the choice of the frame that is due. Missing
 * renderers, images or materials make a component skip its work.
 */
#include "game/effects/props/SmallBehaviours.h"
#include "engine/animation/SpringBones.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Sprite.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/Image.h"
#include "game/effects/GameQualityManager.h"
#include "game/utils/Utils.h"

REGISTER(MyBillBoard, ObjStartEff, DynamicBoneChecker, RollSpecularControl, RotateAroundUp, Spriteuvinatlas,
         TrailRenderClear, TranspanceLodControl, AnimationSprite, AnimationSpriteSheet, Game::MathUtils)

using namespace Engine;

// Returns which of `count` looping frames is due.
static int FrameNow(float fps, int count) {
    // The remainder is taken in 64 bits before narrowing. At 10 frames a second and 1.25 seconds,
    // 12 % 8 gives frame 4; a negative rate is made positive by abs. The count must not be 0,
    // which both callers check.
    return static_cast<int>(std::abs(Cut<std::int64_t>(Time::Now() * fps) % count));
}

void MyBillBoard::BeforeDraw(Camera& camera) {
    const Vec3 view = camera.Object()->Forward();
    Object()->SetForward(bTurnOver ? view : -view);
    if (zRevolve == 0) return;
    zAdd -= Time::Delta() * zRevolve;
    // SetForward has just replaced the rotation, so the whole angle gathered so far is added, not
    // only this frame's step.
    Object()->SetAngles(Object()->Angles() + Vec3{0, 0, zAdd});
}

void ObjStartEff::Enabled() { Start(Spawn()); }

Routine ObjStartEff::Spawn() {
    // Position, rotation and EffectObject are read after the wait, so changes made in the frame of
    // enabling still count.
    co_await NextFrame();
    if (!EffectObject) co_return;
    const Ref<SceneObject> effect =
        Scene::Copy(EffectObject, {.position = Object()->Position(), .rotation = Object()->Rotation()});
    Game::Utils::SetParticleScaler(effect, CustomScale, /*bUseScale=*/false);
    Scene::Destroy(effect, DeleteDelay);
}

void DynamicBoneChecker::Frame() {
    if (dynamicBone) dynamicBone->SetEnabled(Game::GameQualityManager::IsDynamicBoneEnable());
}

void RollSpecularControl::Frame() {
    const auto renderer = Object()->Get<MeshRenderer>();
    // This is the shared material, so other renderers that use it show the same sweep.
    const Ref<Material> material = renderer ? renderer->SharedMaterial() : nullptr;
    if (!material || mSwapTime <= 0) return;

    // The direction changes only at the ends and is kept in between. With a swap time of 2, the
    // clock climbs until it reaches 2, then falls until it reaches 0, and so on.
    if (mDelayTime >= mSwapTime || mDelayTime <= 0) runsBack = mDelayTime > 0;
    mDelayTime += runsBack ? -Time::Delta() : Time::Delta();
    const Vec3 view = Lerp(mBeginVector, mEndVector, mDelayTime / mSwapTime);
    if (material->Has("_View")) material->SetVector("_View", {view.x, view.y, view.z, 1});
}

void RotateAroundUp::Frame() {
    if (cube) Object()->TurnAround(cube->Position(), cube->Up(), H * Time::Delta());
}

Rect Spriteuvinatlas::getUVs(const Ref<Sprite>& sprite) { return UVs = sprite->Uv(); }

void Spriteuvinatlas::Frame() {
    const auto image = Object()->Get<Image>();
    if (!image || !image->Sprite() || !image->Sprite()->Texture()) return;
    getUVs(image->Sprite());
    // A global value: if several of these run, the last one in the frame sets it for all shaders.
    Shader::Globals().SetVector("_Rect", {UVs.xMin, UVs.yMin, UVs.width, UVs.height});
}

const std::vector<Ref<TrailRenderer>>& TrailRenderClear::GetTrailRenderers() {
    // An empty result counts as gathered too, so the search runs once, and trails added later are
    // not cleared.
    if (!trails) trails = Object()->AllBelow<TrailRenderer>();
    return *trails;
}

void TrailRenderClear::Enabled() {
    for (const auto& trail : GetTrailRenderers())
        if (trail) trail->Clear();
}

void TranspanceLodControl::Created() {
    const auto renderer = Object()->Get<SkinnedMeshRenderer>();
    if (!renderer || !renderer->SharedMaterial()) return;
    mShader = renderer->SharedMaterial()->Shader();
    if (mShader && mShader->Name() == "Morvane/Character/CharacterHighTransparency") mShader->highestDetail = mLod;
}

void TranspanceLodControl::Frame() {
    // The limit sits on the shader, so it affects all materials that use it.
    if (mShader) mShader->highestDetail = mLod;
}

void AnimationSprite::Frame() {
    if (sprites.empty()) {
        // This also ends the frame hook, so after sprites are filled in, something else must
        // activate the object again.
        Object()->SetActive(false);
        return;
    }
    const Ref<Sprite>& due = sprites[FrameNow(static_cast<float>(fps), static_cast<int>(sprites.size()))];
    if (const auto image = Object()->Get<Image>(); image && image->Sprite() != due) image->SetSprite(due);
}

void AnimationSpriteSheet::Frame() {
    const auto renderer = Object()->Get<Renderer>();
    const Ref<Material> material = renderer ? renderer->OwnMaterial() : nullptr;
    if (!material || uvX <= 0 || uvY <= 0) return;

    const Vec2 size{1.0f / static_cast<float>(uvX), 1.0f / static_cast<float>(uvY)};
    // Frames count along a row first. In a grid of 4 by 2, frame 5 is row 1, column 1, with offset
    // (0.25, 0); row 0 has the offset 0.5, as texture height counts from the bottom.
    const auto [row, column] = std::div(FrameNow(fps, uvX * uvY), uvX);
    material->SetOffset("_MainTex",
                        {static_cast<float>(column) * size.x, 1 - size.y - static_cast<float>(row) * size.y});
    material->SetScale("_MainTex", size);
}

Color Game::MathUtils::PowRGB(Color colour, float v) {
    // Alpha is passed through unchanged.
    return {std::pow(colour.r, v), std::pow(colour.g, v), std::pow(colour.b, v), colour.a};
}
