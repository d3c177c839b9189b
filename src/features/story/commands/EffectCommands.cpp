/*
 * Carries out the script's effect commands by reading their words and passing them on to
 * CartoonAnimation. The table at the end ties each command to its function, and template flags let
 * a forward effect and its way back share one body. Black and blur also leave their kind in the
 * cartoon's effectType, which effectend resets; masks, scan lines and shakes leave it alone.
 */
#include "engine/io/Log.h"
#include "features/story/animation/CartoonAnimation.h"
#include "features/story/script/Cartoon.h"
#include "game/utils/Utils.h"

// Effects on some objects or on the whole screen.
namespace Game::Cartoon {
namespace {
constexpr float DefaultBlurSize = 3;
constexpr int DefaultCameraDepth = 90; // of the camera that shows the blurred objects
// Stands in when a shake has no length. It is over two and a half hours, so in practice the shake
// lasts until effectstopshake.
constexpr float LongShake = 9999;

void EffectBlack(Execution& run) {
    CartoonAnimation::EffectBlack(run.Named(0), run.Float(1, 0));
    // Holds one kind only: a blur after a black leaves Blur here.
    run.cartoon.effectType = EffectType::Black;
}

// "effect blur NAME SECONDS SIZE DEPTH"
template <bool back>
void EffectBlur(Execution& run) {
    // Without a size, the pair passed on is 0 and 3 forwards, 3 and 0 back. A size replaces just
    // the second number, so the way back begins at 3 even if the blur before it had another size.
    const float size = run.Float(2, back ? 0 : DefaultBlurSize);
    CartoonAnimation::EffectBlur(run.Named(0), run.Float(1, 0), back ? DefaultBlurSize : 0, size,
                                 run.Int(3, DefaultCameraDepth));
    run.cartoon.effectType = EffectType::Blur;
}

// "effect whiteblur ORDER SECONDS"
template <CartoonAnimation::Mask mask, bool back>
void EffectMask(Execution& run) {
    const int order = run.Int(0);
    const float seconds = run.Float(1, 0);
    // The one effect here that takes an id. It has no object name; its first word is the order.
    CartoonAnimation::EffectMask(run.NewId(), mask, order, seconds, back);
}

void EffectEnd(Execution& run) {
    CartoonAnimation::EffectAllEnd();
    run.cartoon.effectType = EffectType::None;
}

// "effect shake NAME X Y VIBRATIONS SECONDS"
void EffectShake(Execution& run) {
    // The words are read inside the guarded function, so a bad number is caught just like a
    // failure of the shake itself, and the script goes on after the log line.
    const auto shake = [&] {
        // A missing or unreadable length means LongShake, but a written 0 stays 0.
        const float seconds = Engine::Text::Try<float>(run.Text(4, "")).value_or(LongShake);
        CartoonAnimation::Shake(run.Named(0), {run.Float(1), run.Float(2)}, run.Int(3), seconds);
    };
    if (!Engine::Log::Guard("effect shake", shake)) Engine::Log::Error("shake 可能 参数错误");
}

void EffectStopShake(Execution& run) {
    const auto stop = [&] {
        for (const ObjectPtr& object : run.Named(0)) CartoonAnimation::StopShake(object);
    };
    if (!Engine::Log::Guard("effect stopshake", stop)) Engine::Log::Error("stopshake 可能 参数错误");
}

using Mask = CartoonAnimation::Mask;

constexpr CommandKind effectCommands[] = {
    {"effectblack", "*", &EffectBlack},
    {"effectblur", "*", &EffectBlur</*back=*/false>},
    {"effectblurback", "*", &EffectBlur</*back=*/true>},
    {"effectwhiteblur", "*", &EffectMask<Mask::White, /*back=*/false>},
    {"effectwhiteblurback", "*", &EffectMask<Mask::White, /*back=*/true>},
    {"effectblackblur", "*", &EffectMask<Mask::Black, /*back=*/false>},
    {"effectblackblurback", "*", &EffectMask<Mask::Black, /*back=*/true>},
    {"effectscanline", "o", [](Execution& run) { CartoonAnimation::EffectScanline(run.Named(0)); }},
    {"effectendscanline", "o", [](Execution& run) { CartoonAnimation::EndScanline(run.Named(0)); }},
    {"effectend", "", &EffectEnd},
    {"effectshake", "*os", &EffectShake},
    {"effectstopshake", "o", &EffectStopShake},
    {"effectshakephone", "", [](Execution&) { Utils::DoVibrate(); }},
};
} // namespace

// The span only points at the table, which lives as long as the program, so it may be kept.
std::span<const CommandKind> EffectCommands() { return effectCommands; }
} // namespace Game::Cartoon
