/*
 * Draws the border of the safe circle as a round wall and tells the local player when she is
 * outside. The room's reports arrive in CircleMeshMgr::UpdateInfo, which stores the circle and
 * derives the speeds of its shrinking. Between reports, Frame moves the circle on by these speeds,
 * rebuilds the wall at intervals and checks the leader's place. The sign of NowRemainTime carries
 * the phase: above 0 the circle shrinks, below 0 it waits.
 */
#include "game/online/royale/CircleMesh.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/assets/AssetCache.h"
#include "game/audio/Audio.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/hud/modes/UI_BattleFight.h"
#include "game/online/royale/BattleRoyale.h"

namespace Game {
using namespace Engine;
REGISTER(CircleMeshRender)

namespace {
constexpr const char* WallMaterial = "Particle/Environment/pvp/E_pvp_duquan.mat";
constexpr int Segments = CircleMeshRender::VertCount;
constexpr int RingSize = Segments + 1; // the last vertex repeats the first, with other texture coordinates
constexpr float MinRangeMetres = 0.5f;
// The texture runs on by 1 per segment, and segments widen with the radius. At a radius of 50,
// _MainTex gets 50 / 10 * 0.25 = 1.25 per segment, so its pattern keeps its size on the ground.
constexpr float TilingRange = 10; // metres of radius at which the tilings hold
constexpr int ShrinkSoundId = 9;

constexpr std::pair<const char*, Vec2> Tilings[] = {{"_MainTex", {0.25f, 1}},
                                                    {"_Distort_Tex", {0.2f, 1}},
                                                    {"_Add_tex", {0.3f, 1}},
                                                    {"_AddtexDistorTex", {0.15f, 1}},
                                                    {"_MarskTex", {0.15f, 1}}};

// Returns a bottom and a top ring, joined by triangles that face both ways. Its vertices are not placed yet.
Ref<Mesh> NewWall() {
    const Ref<Mesh> wall = new Mesh;
    wall->SetVertices(std::vector<Vec3>(2 * RingSize));
    // The bottom ring comes first and then the top one, the order in which UpdateMesh places the
    // vertices.
    for (const float height : {0.0f, 1.0f})
        for (int i = 0; i < RingSize; ++i) wall->data.uv.push_back({static_cast<float>(i), height});

    std::vector<int> triangles;
    for (int s = 0; s < Segments; ++s)
        triangles.insert(triangles.end(), {s, s + 1, s + RingSize, s + RingSize + 1, s + RingSize, s + 1});
    // These are the same triangles with their corners reversed, so the wall shows from inside and
    // outside.
    for (int s = 0; s < Segments; ++s)
        triangles.insert(triangles.end(), {s + RingSize, s + 1, s, s + 1, s + RingSize, s + RingSize + 1});
    wall->SetTriangles(std::move(triangles));
    return wall;
}

Vec3 DirectionOf(int vertex) {
    // The remainder gives the last vertex exactly the direction of the first, so the ring closes
    // without a gap.
    const float degrees = 360.0f / Segments * static_cast<float>(vertex % Segments);
    return Rotation::FromAngles(0, degrees, 0) * Vec3::Forward;
}
} // namespace

// ---- The wall

void CircleMeshRender::Created() {
    CircleMesh = NewWall();
    Object()->GetOrAdd<MeshHolder>()->SetSharedMesh(CircleMesh);

    circleMat = AssetCache::LoadObject<Material>(WallMaterial, AssetCache::ObjectRef::None);
    if (circleMat) circleMat->SetQueue(Material::Overlay);
    Object()->GetOrAdd<MeshRenderer>()->SetSharedMaterial(circleMat);
}

// The mesh was made by this component, so it has to be destroyed with it.
void CircleMeshRender::Destroyed() { Scene::Destroy(CircleMesh); }

void CircleMeshRender::PhysicsStep() {
    secondsToTip -= Time::StepLength();
    if (secondsToTip >= 0) return;

    secondsToTip = TipPeriodSeconds;
    // One of the two numbers is above 0 and shows the phase: a wait of 30 seconds passes 30 and
    // -30, a shrink with 12 left passes -12 and 12.
    if (UI_BattleFight::Ins) UI_BattleFight::Ins->SetCircleTip(Round(-NowRemainTime), Round(NowRemainTime));
}

void CircleMeshRender::Frame() {
    const auto leader = Fight::GetLocalLeader();
    if (!leader) return;

    const float seconds = Time::Delta();
    secondsToRebuild -= seconds;
    // Without news from the room, both countdowns end at 0.
    NowRemainTime =
        NowRemainTime > 0 ? std::max(NowRemainTime - seconds, 0.0f) : std::min(NowRemainTime + seconds, 0.0f);
    if (NowRemainTime > 0) {
        NowCenter += CenterChangeDir * CenterChangeSpeed * seconds;
        NowRange -= RangeChangeSpeed * seconds;
    }
    // A circle this small counts as closed.
    if (NowRange < MinRangeMetres) NowRange = 0;

    // The circle moves every frame but its vertices only once per period, so the wall can trail
    // the circle against which the leader is checked.
    if (secondsToRebuild < 0 && NowRemainTime > RebuildPeriodSeconds) {
        secondsToRebuild = RebuildPeriodSeconds;
        UpdateMesh(NowCenter, NowRange);
    }
    CheckPlayerIsInDuQuan(leader->Object()->Position());
}

void CircleMeshRender::UpdateMesh(Vec3 center, float range) {
    NowCenter = center;
    NowRange = range;

    if (circleMat)
        for (const auto& [texture, tiling] : Tilings)
            circleMat->SetScale(texture, {range / TilingRange * tiling.x, tiling.y});

    const auto leader = Fight::GetLocalLeader();
    const float middle = leader ? leader->Object()->Position().y : center.y;
    // The wall's middle is at the leader's height: for a leader at 12 and a Height of 40, its foot
    // is at -8.
    Object()->SetPosition({center.x, middle - Height / 2, center.z});

    const std::span<Vec3> vertices = CircleMesh->EditVertices();
    for (int i = 0; i < RingSize; ++i) {
        // Vertices are relative to the object, which already stands at the center.
        vertices[i] = DirectionOf(i) * range;
        vertices[RingSize + i] = vertices[i] + Vec3::Up * Height;
    }
}

void CircleMeshRender::CheckPlayerIsInDuQuan(Vec3 leaderPosition) const {
    const auto leader = Fight::GetLocalLeader();
    const bool isOut = leader && !leader->IsDead() && Distance(leaderPosition, NowCenter) > NowRange;
    // The tip is touched only when the answer changes, though this runs every frame.
    if (isOut != UI_BattleFight::nowIsOut) UI_BattleFight::OutSafeTip(isOut);
}

// ---- The records

void CircleMeshMgr::Init() { render = Scene::New("BattleGroundCircleMesh")->Add<CircleMeshRender>(); }

void CircleMeshMgr::UpdateInfo(Vec3 center, float Range, Vec3 TargetCenter, float TargetRange, float RemainTime) {
    if (!render) Init();

    const bool isShrinking = RemainTime > 0;
    // A report of waiting sets the flag and the first report of shrinking takes it back, so
    // remaining times of -10, 60 and 50 start the sound once, at 60.
    if (isShrinking && std::exchange(IsCircleChange, false)) OnShrinkBegan();
    if (RemainTime < 0) IsCircleChange = true;

    render->NowCenter = center;
    render->NowRange = Range;
    render->NextCenter = TargetCenter;
    render->NextRange = TargetRange;
    render->CenterChangeDir = (TargetCenter - center).Normalized();
    // For a center 30 metres off and 60 seconds left, this is 0.5 metres a second. Testing for
    // shrinking first also avoids a division by 0.
    render->CenterChangeSpeed = isShrinking ? Distance(center, TargetCenter) / RemainTime : 0;
    render->RangeChangeSpeed = isShrinking ? std::abs(Range - TargetRange) / RemainTime : 0;
    render->NowRemainTime = RemainTime;
}

void CircleMeshMgr::OnShrinkBegan() {
    Audio::PlaySound(ShrinkSoundId);

    const auto moveMusicTo = [](std::string_view stage) {
        Audio::SetSwitch(Online::BattleRoyale::MusicGroup, stage, Audio::GetPlayingIdFromCurrentMusic());
    };
    ++NowCircleChangeCount;
    // The second shrink leaves the music as it is, and so do those after the third.
    if (NowCircleChangeCount == 1) moveMusicTo("Stage_02");
    if (NowCircleChangeCount == 3) moveMusicTo("Stage_03");
}
} // namespace Game
