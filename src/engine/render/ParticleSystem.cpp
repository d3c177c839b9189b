/*
 * Stores no particles, only a clock and an end time per system; which particles exist, and where,
 * is worked out from these when asked. Number i starts at i / rate seconds. Flying turns the clock
 * into a range of living numbers, which Count measures and ParticleRenderer::Paint draws. Frame
 * moves the clock on through Advance while the system plays, and Play, Stop and Simulate change
 * the same clock, end and playing.
 */
#include "engine/render/ParticleSystem.h"
#include "engine/paint/Painter.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"

namespace Engine {
REGISTER(ParticleSystem, ParticleRenderer)

template <class Work>
void ParticleSystem::ForEach(bool withChildren, Work work) {
    work(*this);
    if (!withChildren) return;
    // Systems on inactive objects are reached too. This one has had its turn already, so it is
    // left out.
    for (auto& below : Object()->AllBelow<ParticleSystem>(Include::Inactive))
        if (below.Get() != this) work(*below);
}

void ParticleSystem::Play(bool withChildren) {
    ForEach(withChildren, [](ParticleSystem& one) {
        // Already playing with no end in sight: starting again would throw away those in the air.
        if (one.playing && one.end < 0) return;
        if (one.playing || one.Count() == 0) one.clock = -one.startDelay; // else it was simulated so far
        one.end = -1;
        one.playing = true;
    });
}

void ParticleSystem::Stop(bool withChildren, bool clears) {
    ForEach(withChildren, [=](ParticleSystem& one) {
        // A stop during the delay finds a negative clock and sets the end to 0, which Flying takes
        // as no particles at all.
        if (one.end < 0) one.end = std::max(one.clock, 0.0);
        // Those in the air keep playing true, so that Frame goes on moving the clock until the
        // last one is gone.
        if (!clears && one.Count() > 0) return;
        one.clock = one.end = 0;
        one.playing = false;
    });
}

void ParticleSystem::Simulate(float seconds, bool withChildren, bool restarts) {
    ForEach(withChildren, [=](ParticleSystem& one) {
        if (restarts) {
            // The delay counts as part of the seconds: 2 seconds with a delay of 0.5 leave the
            // clock at 1.5.
            one.clock = -one.startDelay;
            one.end = -1;
        }
        one.Advance(seconds);
        one.playing = false;
    });
}

void ParticleSystem::Advance(double seconds) {
    // The lower bound keeps a duration of 0 from dividing by zero.
    double cycle = std::max(double(duration), 0.05), before = clock;
    clock += seconds;
    if (loops || end >= 0) return;
    // The end of the cycle that was running before this step: with a duration of 5 and a clock of
    // 7 it is (1 + 1) * 5 = 10.
    double cycleEnd = (double(Floor<std::int64_t>(std::max(before, 0.0) / cycle)) + 1) * cycle;
    if (clock >= cycleEnd) end = cycleEnd;
}

float ParticleSystem::Now() const {
    double cycle = std::max(double(duration), 0.05), now = std::max(end >= 0 ? std::min(clock, end) : clock, 0.0);
    double begun = double(Floor<std::int64_t>(now / cycle)) * cycle;
    // A system that ended on the border of a cycle reads as the full duration, not 0: with a
    // duration of 5 and an end of 10, the time is 5.
    return end > 0 && now == begun ? duration : static_cast<float>(now - begun);
}

std::pair<std::int64_t, std::int64_t> ParticleSystem::Flying() const {
    // An end of 0 needs its own check, because at clock 0 the sums below would still yield number
    // 0.
    if (!(rate > 0) || clock < 0 || end == 0) return {0, 0};
    // Skips the numbers whose lifetime is over. With rate 10, lifetime 0.5 and clock 1.45, first
    // is 9 + 1 = 10 and last is 14 + 1 = 15, so five are flying.
    auto first = Floor<std::int64_t>((clock - double(lifetime)) * double(rate)) + 1;
    auto last = Floor<std::int64_t>((end >= 0 ? std::min(clock, end) : clock) * double(rate)) + 1;
    // Beyond the limit the oldest ones go first.
    first = std::max({first, std::int64_t{0}, last - most});
    // After the end, last stands still while first moves on, so the range must be kept from
    // turning negative.
    return {first, std::max(first, last)};
}

int ParticleSystem::Count() const {
    auto [first, last] = Flying();
    return static_cast<int>(last - first);
}

void ParticleSystem::Created() { Object()->GetOrAdd<ParticleRenderer>(); }

void ParticleSystem::Enabled() {
    clock = end = 0;
    playing = false;
    // Plays itself alone, so that a child system follows its own playsOnStart.
    if (playsOnStart) Play(false);
}

void ParticleSystem::Frame() {
    if (!playing) return;
    Advance(double(Time::Delta()));
    if (end >= 0 && Count() == 0) playing = false;
}

Box ParticleRenderer::LocalBounds() const {
    auto system = Object()->Get<ParticleSystem>();
    if (!system || system->Count() == 0) return {};
    float fall = system->gravity * 9.81f * system->lifetime * system->lifetime / 2;
    // The farthest any particle can get, taken in every direction because the cone may be turned
    // and the fall may point anywhere. The default values give 5 * 5 + 5 + 0 + 1 + 0 = 31, so a
    // box 62 wide.
    float reach = system->startSpeed * system->lifetime + system->shapeLength + system->shapeRadius +
                  system->startSize + __builtin_fabsf(fall);
    return {{}, Vec3::One * (reach * 2)};
}

void ParticleRenderer::Paint(Painter& painter) const {
    auto system = Object()->Get<ParticleSystem>();
    if (!system) return;
    Vec3 scale = system->scaling == ParticleScaling::Hierarchy ? Object()->Scale()
                 : system->scaling == ParticleScaling::Local   ? Object()->LocalScale()
                                                               : Vec3::One;
    Matrix toWorld = Matrix::Pose(Object()->Position(), Object()->Rotation(), scale);
    const SceneObject& camera = *painter.InCamera()->Object();
    // Half a particle's width and height along the camera's axes, which turns each quad towards
    // the camera.
    Vec3 right = camera.Right() * (system->startSize * scale.x / 2),
         up = camera.Up() * (system->startSize * scale.y / 2);
    Painter::Surface surface = painter.SurfaceOf(*this, 0);
    surface.isTransparent = surface.hasBackSide = true;
    surface.isLit = false;
    surface.color = surface.color * system->startColor;
    auto [first, last] = system->Flying();
    for (std::int64_t i = first; i < last; ++i) {
        // Seeded by the particle's number, so each frame finds the same path again without storing
        // it. The order of the three calls below is part of that: swapping them changes every
        // path.
        auto chance = [seed = static_cast<std::uint32_t>(i)]() mutable { // 0 to 1, the same ones for each number
            seed = (seed ^ 0x9e3779b9u) * 0x85ebca6bu;
            seed ^= seed >> 15;
            return static_cast<float>(seed & 0xffff) / 65536;
        };
        // Subtracted as doubles, since a float would lose the fine steps once the clock has run
        // for long.
        auto age = static_cast<float>(system->clock - double(i) / double(system->rate));
        float turn = chance() * 2 * Pi, lean = chance() * system->shapeAngle * Degree;
        Vec3 way{Sin(lean) * Cos(turn), Sin(lean) * Sin(turn), Cos(lean)};
        Vec3 place = toWorld.Point(way * (system->shapeRadius + system->startSpeed * age) +
                                   Vec3::Forward * (chance() * system->shapeLength));
        // Applied after toWorld, so particles fall along the world's y axis however the object is
        // turned or scaled.
        place.y -= system->gravity * 9.81f * age * age / 2;
        // Fades evenly from the start colour's alpha towards 0 at the end of the lifetime.
        surface.color.a = system->startColor.a * (1 - age / system->lifetime);
        painter.Quad({{{place - right - up, {0, 0}},
                       {place - right + up, {0, 1}},
                       {place + right + up, {1, 1}},
                       {place + right - up, {1, 0}}}},
                     surface);
    }
}
} // namespace Engine
