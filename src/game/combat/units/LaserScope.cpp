/*
 * Draws a weapon's laser line and its dot afresh in each frame while the sight is on. Started
 * prepares the renderers but leaves them hidden, and StartLaser sets the flag that Frame checks.
 * Frame then animates the width and texture, casts a ray through FindSpot and fits the line and
 * the dot to the result. Without a LineRenderer nothing is drawn, whereas the dot is optional.
 */
#include "game/combat/units/LaserScope.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/random/Random.h"
#include "engine/render/LineRenderer.h"
#include "game/assets/Assets.h"
#include "game/combat/skills/Tags.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

using namespace Engine;

REGISTER(Game::LaserScope)

namespace Game {
namespace {
// Longer than the free length, so the line grows to 12 metres for a wall at that distance but
// shows 10 when nothing is hit.
constexpr float MaxReachMetres = 15;
constexpr float FreeLengthMetres = 10; // of a line that hits nothing
constexpr float MinLineWidth = 0.4f;
constexpr float TextureRepeatsPerMetre = 0.1f;
constexpr float DotLift = 0.01f; // share of the way back to the sight
// Objects that the sight passes through take up places in this buffer too.
constexpr std::size_t MaxHits = 15;

void Dress(Renderer& renderer, const std::string& materialPath) {
    renderer.SetEnabled(false);
    renderer.SetSharedMaterial(Assets::Load<Material>(materialPath, Assets::Way::Temp10));
}

void Tile(Material& material, float repeats, float noiseSize) {
    material.SetScale("_MainTex", {repeats, material.GetScale("_MainTex").y});
    material.SetScale("_NoiseTex", {repeats * noiseSize, noiseSize});
}
} // namespace

void LaserScope::Started() {
    lRenderer = Object()->Get<LineRenderer>();
    if (lRenderer) Dress(*lRenderer, LaserLinePath);
    if (pointer) rendererPoint = pointer->Get<Renderer>();
    if (rendererPoint) Dress(*rendererPoint, PointPath);
    Utils::setLayer(Object(), Layers::Default);
}

// Switching on shows nothing yet; the next Frame does. The item is held until the next call
// because FindSpot asks for its type.
void LaserScope::StartLaser(bool isStart, const std::shared_ptr<WeaponItem>& item) {
    weaponItem = item;
    bStart = isStart;
    if (!isStart) Hide();
}

void LaserScope::Hide() {
    if (lRenderer) lRenderer->SetEnabled(false);
    if (rendererPoint) rendererPoint->SetEnabled(false);
}

void LaserScope::Frame() {
    if (!bStart || !lRenderer) return;
    if (Time::Now() >= nextDriftTime) Drift();
    Animate();

    const Vec3 start = Object()->Position();
    const Hit spot = FindSpot();
    lRenderer->SetEnabled(true);
    lRenderer->points = {start, spot ? spot.point : start + Object()->Forward() * FreeLengthMetres};
    if (const auto material = lRenderer->OwnMaterial())
        Tile(*material, (spot ? spot.distance : FreeLengthMetres) * TextureRepeatsPerMetre, noiseSize);
    if (rendererPoint) PlaceDot(spot);
}

// Lets the scrolling and the pulse wander, up to every two seconds.
void LaserScope::Drift() {
    // A weighted mean keeps the factor between 0.5 and 1.5 and moves it gently: from 1, a draw of
    // 1.5 leads to 1.05.
    aniDir = aniDir * 0.9f + Random::Float(0.5f, 1.5f) * 0.1f;
    minWidth = minWidth * 0.8f + Random::Float(0.1f, 1) * 0.2f;
    nextDriftTime = Time::Now() + Random::Float(0, 2);
}

void LaserScope::Animate() {
    const float pulse = std::max(minWidth, PingPong(Time::Now() * pulseSpeed));
    // The lower limit applies after scaling: with maxWidth 0.5, a pulse of 0.6 gives 0.3 and is
    // raised to 0.4, so only a pulse above 0.8 is visible.
    lRenderer->startWidth = lRenderer->endWidth = std::max(pulse * maxWidth, MinLineWidth);

    const auto material = lRenderer->OwnMaterial();
    if (!material) return;
    const float speed = aniDir * scrollSpeed;
    // Adding up the offset per frame lets aniDir change the speed without a jump in the texture.
    // The noise scrolls the opposite way.
    material->SetOffset("_MainTex", material->GetOffset("_MainTex") + Vec2{Time::Delta() * speed, 0});
    material->SetOffset("_NoiseTex", {-Time::Now() * speed, 0});
}

Hit LaserScope::FindSpot() const {
    const bool stopsAtEnemies = weaponItem && weaponItem->WeaponType() == emWeaponType::HJT;
    std::array<Hit, MaxHits> buffer;
    const int count = Physics::RayAll(Object()->Position(), Object()->Forward(), MaxReachMetres, buffer, Physics::Usual,
                                      Triggers::Skip);

    // Returns the first hit that counts, so this relies on the hits being ordered from near to
    // far.
    for (const Hit& hit : std::span(buffer).first(static_cast<std::size_t>(count))) {
        const std::string& tag = hit.collider->Object()->Tag();
        if (tag == Tags::TAG_TRIGGER || tag == Tags::TAG_BULLETTHROUGH) continue;
        if (tag != Tags::TAG_AI || stopsAtEnemies) return hit;
    }
    // An empty Hit tests as false, which Frame and PlaceDot take as nothing found.
    return {};
}

// Expects rendererPoint to be set; Frame checks that before the call.
void LaserScope::PlaceDot(const Hit& spot) {
    rendererPoint->SetEnabled(static_cast<bool>(spot));
    if (!spot) return;

    const Vec3 facing = Rotation::Along(spot.normal, Object()->Up()).Angles();
    // Keeps the dot slightly in front of the surface so that the two don't overlap: 5 centimetres
    // at a distance of 5 metres.
    pointer->SetPosition(Lerp(spot.point, Object()->Position(), DotLift));
    pointer->SetAngles({90, facing.y, facing.z});
}
} // namespace Game
