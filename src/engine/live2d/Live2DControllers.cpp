/*
 * Writes the late motion of a model into its parameters: the look towards a place, swinging
 * weights, blinks, the mouth and endless harmonic swings. The steps that move parameters give up
 * early when the model is empty, and put their results over the animation through Mix, which lasts
 * for one frame. Order therefore matters: physics reads values into which blink and look may
 * already have mixed. The voice input touches no parameter; it sets the opening and a flag on the
 * mouth controller beside it, whose Step then does the writing.
 */
#include "engine/live2d/Live2DControllers.h"
#include "engine/live2d/Live2DHooks.h"
#include "engine/reflect/Register.h"
#include "engine/sound/Sound.h"
#include "engine/time/Time.h"
#include <cmath>

namespace Engine {
REGISTER(Live2DLookController, Live2DPhysicsController, Live2DBlinkController, Live2DMouthController, Live2DVoiceInput,
         Live2DHarmonicParameter, Live2DHarmonicController)

void Live2DLookController::SetTarget(std::optional<Vec3> place, float scale) {
    target = place;
    targetScale = scale;
}

void Live2DLookController::LateStep() {
    const auto* model = Model();
    if (!model) return;
    Vec3 wanted;
    // Without a target, or with a size of zero, the wanted turn stays zero and nothing is divided
    // by it. With reach 1 and scale 2, a target one unit to the side gives 0.5.
    if (const float size = reach * targetScale; target && size > 0) {
        const SceneObject& face = center ? *center : *Object();
        wanted = face.DirectionToLocal(*target - face.Position()) / size;
        wanted = {Clamp(wanted.x, -1, 1), Clamp(wanted.y, -1, 1), Clamp(wanted.z, -1, 1)};
    }
    turned = seconds > 0 ? Approach(turned, wanted, seconds, Time::Delta()) : wanted;
    for (const auto& look : model->look) {
        const float share = look.axis == Live2DAxis::X ? turned.x : look.axis == Live2DAxis::Y ? turned.y : turned.z;
        Mix(look.index, Live2DMix::Add, share * look.factor);
    }
}

float Live2DPhysicsController::Pull(const Live2DModelData::Swing& swing) const {
    float pull = 0;
    for (const auto& input : swing.inputs) {
        const auto parameter = Body()->Parameter(input.index);
        if (!parameter) continue;
        const float way = parameter->Value() - parameter->Default();
        // The way is measured against the side of the default on which the value lies. For -30 to
        // 30 with default 0, a value of 15 at weight 1 pulls by 0.5. A side without length is
        // skipped, as it would divide by zero.
        const float whole = way < 0 ? parameter->Default() - parameter->Min() : parameter->Max() - parameter->Default();
        if (whole > 0) pull += input.weight * way / whole;
    }
    return Clamp(pull, -1, 1);
}

void Live2DPhysicsController::LateStep() {
    const auto* model = Model();
    if (!model || Live2DHooks::ignoresPhysics(Object())) return;
    constexpr float step = 1 / 60.0f;
    // Time is simulated in equal steps, so the swing doesn't depend on the frame rate. After 0.04
    // seconds two steps run and about 0.007 seconds wait for the next frame.
    rest = std::min(rest + Time::Delta(), 0.25f); // after a long frame it only goes on
    const int steps = Cut(rest / step);
    rest -= static_cast<float>(steps) * step;
    weights.resize(model->physics.size());
    for (std::size_t i = 0; i < weights.size(); ++i) {
        const auto& swing = model->physics[i];
        Weight& weight = weights[i];
        const float pull = Pull(swing), push = Dot(wind, swing.wind);
        for (int n = 0; n < steps; ++n) {
            // A spring with drag: the weight settles where place is pull + push / stiffness, so
            // pull 0.5 and push 6 at stiffness 60 end at 0.6. Speed changes before place, which
            // keeps the swing from gaining energy.
            const float force = (pull - weight.place) * swing.stiffness - weight.speed * swing.drag + push;
            weight.speed += force * step;
            weight.place += weight.speed * step;
        }
        const auto parameter = Body()->Parameter(swing.index);
        // Checked after the simulation, so the weight keeps moving meanwhile and the parameter
        // doesn't rejoin with an outdated swing.
        if (!parameter || parameter->ignoresPhysics) continue;
        const float end = weight.place < 0 ? parameter->Min() : parameter->Max();
        parameter->Mix(Live2DMix::Override,
                       parameter->Default() + (end - parameter->Default()) * __builtin_fabsf(weight.place));
    }
}

void Live2DBlinkController::LateStep() {
    const auto* model = Model();
    if (!model) return;
    constexpr float length = 0.2f; // of a blink, in seconds
    untilBlink -= Time::Delta();
    if (untilBlink < -length) {
        // Between half and one and a half intervals, without a pattern that one could see.
        untilBlink = std::max(interval, 0.0f) * (0.5f + Wrap(static_cast<float>(++blinks) * 0.618034f, 1));
        // A small count leaves the float product enough digits for its fraction.
        blinks %= 1000;
    }
    // Below zero the blink runs: at -0.05 the eye is half closed, at -0.1 shut, at -0.2 open
    // again.
    const float closed = untilBlink < 0 ? PingPong(-untilBlink / length * 2) : 0;
    for (const auto& eye : model->eyes) Mix(eye.index, Live2DMix::Multiply, Clamp01(opening) * (1 - closed));
}

void Live2DMouthController::Step() {
    const auto* model = Model();
    if (!model || leavesItToAnimation) return;
    const auto* own = Live2DHooks::mouth ? Live2DHooks::mouth(*Object()) : nullptr;
    // Entries from the hook may have no index, and are then looked up by name.
    for (const auto& mouth : own ? *own : model->mouth)
        if (const auto parameter =
                mouth.index < 0 ? Body()->Parameter(mouth.parameter) : Body()->Parameter(mouth.index))
            parameter->Mix(Live2DMix::Override, Lerp(mouth.closed, mouth.open, opening));
}

void Live2DVoiceInput::LateStep() {
    const auto mouth = Object()->Get<Live2DMouthController>();
    if (!mouth) return;
    if (!Sound::IsHeard(voice)) {
        voice = 0;
        SetEnabled(false);
        return;
    }
    if (Live2DHooks::motionMovesMouth(Object())) return Rest(true);
    // Nothing is heard, so there is no loudness to go by: about five syllables a second, not all alike.
    spoken += Time::Delta();
    mouth->leavesItToAnimation = false;
    // The parts add up to 1, so the opening stays between 0.2 and 1.
    mouth->opening = 0.2f + 0.5f * PingPong(spoken * 10) + 0.3f * PingPong(spoken * 2.7f);
}

void Live2DVoiceInput::Disabled() { Rest(false); }

void Live2DVoiceInput::Rest(bool leavesItToAnimation) {
    spoken = 0;
    const auto mouth = Object()->Get<Live2DMouthController>();
    if (!mouth) return;
    mouth->opening = 0;
    mouth->leavesItToAnimation = leavesItToAnimation;
}

// Moves on, and returns the way from the origin.
float Live2DHarmonicParameter::Step(float timeScale) {
    if (duration > 0) passed += static_cast<double>(Time::Delta() * timeScale / duration);
    // Keeps the fraction of a period, also when time runs backwards: -0.25 becomes 0.75.
    passed -= std::floor(passed);
    const float angle = static_cast<float>(passed) * 2 * Pi;
    const float there = (1 - Cos(angle)) / 2;
    return range * (direction == Live2DDirection::Left    ? -there
                    : direction == Live2DDirection::Right ? there
                                                          : Sin(angle));
}

void Live2DHarmonicController::LateStep() {
    if (!Model()) return;
    for (const auto& parameter : Body()->Parameters()) {
        if (!parameter) continue;
        std::optional<float> share;
        Live2DHarmonicParameter::ForEach([&](Live2DHarmonicParameter& swing) {
            if (swing.Object() != parameter->Object()) return;
            const auto channel = static_cast<std::size_t>(swing.channel);
            // The first swing brings its origin and later ones add just their offsets. A negative
            // channel turns into a huge index and so runs at 1.
            share = share.value_or(swing.origin) + swing.Step(channel < timeScales.size() ? timeScales[channel] : 1);
        });
        if (share) parameter->Mix(blend, Lerp(parameter->Min(), parameter->Max(), *share));
    }
}
} // namespace Engine
