#pragma once
#include "engine/render/Renderer.h"

namespace Engine {
DEFINE_ENUM(ParticleScaling, int, Hierarchy, Local, Shape)

// Small pictures that fly out of an object. Each one's way follows from its number and the time, so a system costs next
// to nothing until it is painted.
class ParticleSystem final : public Component {
  public:
    float duration = 5; // of a cycle, in seconds
    bool loops = true;  // switched off, the running cycle plays to its end
    bool playsOnStart = true;
    float startDelay = 0; // the upper bound, where it varies
    float rate = 10, lifetime = 5;
    int most = 1000;
    Color startColor = Color::White;
    float startSize = 1, startSpeed = 5, gravity = 0; // multipliers
    float shapeLength = 5, shapeAngle = 25;           // they start within this length, and fly in a cone
    float shapeRadius = 0;                            // how far they have flown when they start: beyond a body, say
    ParticleScaling scaling = ParticleScaling::Local;
    bool hasTrails = false;

    void Play(bool withChildren = true);
    void Stop(bool withChildren = true, bool clears = false); // those in the air fly on unless it clears

    bool IsPlaying() const { return playing; }

    float Now() const; // within the cycle
    int Count() const; // in the air
    // Moves on by some seconds, or to them from the start, and stands still there.
    void Simulate(float seconds, bool withChildren = true, bool restarts = true);

    void Created() override;
    void Enabled() override;
    void Frame() override;

  private:
    friend class ParticleRenderer;
    template <class Work>
    void ForEach(bool withChildren, Work work);
    void Advance(double seconds);
    std::pair<std::int64_t, std::int64_t> Flying() const; // the first one's number, and one past the last one's

    double clock = 0; // since the first one started; negative during the delay
    double end = -1;  // when the last one started; below 0 while more come
    bool playing = false;

    DESCRIBE_CLASS(ParticleSystem, (Component)) {
        MEMBERS(ParticleSystem, duration, loops, playsOnStart, startDelay, rate, lifetime, most, startColor, startSize,
                startSpeed, gravity, shapeLength, shapeAngle, shapeRadius, scaling, hasTrails, IsPlaying)
        d.Member("Play", &ParticleSystem::Play, Defaults(true));
        d.Member("Stop", &ParticleSystem::Stop, Defaults(true, false));
        d.Member("Simulate", &ParticleSystem::Simulate, Defaults(true, true));
        d.Property("time", &ParticleSystem::Now);
        d.Property("count", &ParticleSystem::Count);
    }
};

// Comes by itself with a particle system.
class ParticleRenderer final : public Renderer {
  public:
    Box LocalBounds() const override;

    int DefaultQueue() const override { return Material::Transparent; }

    void Paint(Painter& painter) const override;

  private:
    DESCRIBE(ParticleRenderer, (Renderer))
};
} // namespace Engine
