/*
 * Draws aim lines that fade through a gradient and a width curve while their time runs out. The
 * single line restarts at each BeginPlay and is redrawn from the weapon's current position and
 * direction in each frame. The multi version instead fixes start and end when the shot is fired
 * and keeps a list of copies, reusing those that have run out. Both turn the seconds left into a
 * share from 0 to 1 and draw through the same DrawLine.
 */
#include "game/combat/weapons/SQAimLine.h"
#include "engine/reflect/Register.h"
#include "engine/render/LineRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/assets/AssetCache.h"
#include "game/combat/bullets/BulletMath.h"

using BulletMath::AtHeight;
using Engine::Time;
using Engine::Vec3;

REGISTER(Game::SQAimLine, Game::SQAimLineMulti)

namespace Game {
void SQAimLine::BeginPlay(std::optional<Vec3> _target, float _maxDis) {
    const Vec3 origin = (transWeapon ? transWeapon : Object())->Position();
    // Only the distance to the target is used; the line itself still points along the object's
    // forward direction.
    maxDistance = _target ? Distance(origin, *_target) : _maxDis;
    curShowTime = maxShowTime;
    isPlaying = true;
    if (!line) return;

    // Both ends are held at this height for the whole show, even if the model moves up or down.
    positionY = line->Object()->Position().y;
    line->Object()->SetActive(true);
    // Draws at once, so that the line doesn't appear with the points of its last show; this also
    // takes one frame off the time.
    Frame();
}

void SQAimLine::EndPlay() {
    if (!isPlaying) return;
    isPlaying = false;
    if (line) line->Object()->SetActive(false);
}

void SQAimLine::Created() {
    if (line) line->Object()->SetActive(false);
}

void SQAimLine::Frame() {
    if (!isPlaying) return;

    curShowTime -= Time::Delta();
    if (curShowTime < 0) {
        EndPlay();
    } else if (line) {
        const Vec3 from = line->Object()->Position();
        const Vec3 to = from + Object()->Forward() * maxDistance;
        DrawLine(*line, AtHeight(from, positionY), AtHeight(to, positionY), ShareShown(curShowTime));
    }
}

// With 2 seconds in all and 0.5 left the share is 0.75. A show time of 0 counts as over, which
// avoids the division.
float SQAimLine::ShareShown(float secondsLeft) const { return maxShowTime > 0 ? 1 - secondsLeft / maxShowTime : 1; }

void SQAimLine::DrawLine(Engine::LineRenderer& renderer, Vec3 from, Vec3 to, float shareShown) const {
    renderer.points = {from, to};
    renderer.startWidth = widthCurve.At(shareShown);
    renderer.endWidth = renderer.startWidth;

    static const Engine::ValueName color("_Color");
    static Engine::ShaderValues block; // keeps its memory
    // Reads the renderer's present values first, so that setting the colour keeps its other
    // overrides.
    renderer.ReadOverrides(block);
    block.SetColor(color, gradient.At(shareShown));
    renderer.SetOverrides(block);
}

void SQAimLineMulti::BeginPlay(std::optional<Vec3> _target, float _maxDis) {
    if (!line) return;

    Info& tracer = IdleTracer();
    tracer.curShowTime = maxShowTime;
    tracer.hit = _target.has_value();
    tracer.startPos = line->Object()->Position();
    // The end is brought to the muzzle's height, so a tracer stays level whatever the target's
    // height.
    tracer.endPos = AtHeight(_target.value_or(tracer.startPos + Object()->Forward() * _maxDis), tracer.startPos.y);
    tracer.SetPlaying(true);
    Draw(tracer, 0);
}

void SQAimLineMulti::Clear() {
    for (Info& tracer : lines) tracer.SetPlaying(false);
}

void SQAimLineMulti::Frame() {
    for (Info& tracer : lines) {
        if (!tracer.isPlaying) continue;

        tracer.curShowTime -= Time::Delta();
        if (tracer.curShowTime < 0)
            tracer.SetPlaying(false);
        else
            Draw(tracer, ShareShown(tracer.curShowTime));
    }
}

// The copies are not children of the weapon, so they have to be destroyed with it here.
void SQAimLineMulti::Destroyed() {
    for (const Info& tracer : lines) {
        if (tracer.line) Engine::Scene::Destroy(tracer.line->Object());
    }
}

void SQAimLineMulti::Info::SetPlaying(bool playing) {
    isPlaying = playing;
    if (line) line->Object()->SetActive(playing);
}

// Returns a tracer whose line exists, copying the prefab only when none is idle. The reference
// holds until the list next changes.
SQAimLineMulti::Info& SQAimLineMulti::IdleTracer() {
    std::erase_if(lines, [](const Info& tracer) { return !tracer.line; }); // they end with the pool's root
    const auto idle = std::ranges::find(lines, false, &Info::isPlaying);
    if (idle != lines.end()) return *idle;

    const auto root = AssetCache::IsInit() ? AssetCache::GetRoot() : nullptr;
    const auto copy = Engine::Scene::Copy(line, {.parent = root, .rotation = line->Object()->Rotation()});
    copy->Object()->SetLocalPosition({});
    return lines.emplace_back(Info{.line = copy});
}

void SQAimLineMulti::Draw(const Info& tracer, float shareShown) const {
    if (!tracer.line) return;

    const Vec3 way = tracer.endPos - tracer.startPos;
    const Vec3 from = tracer.startPos + way * startCurve.At(shareShown);
    // A miss over 20 metres with the end curve at 0.5 is pulled back by 10.
    const Vec3 to = tracer.hit ? tracer.endPos : tracer.endPos - way * endCurve.At(shareShown);
    DrawLine(*tracer.line, from, to, shareShown);
}
} // namespace Game
