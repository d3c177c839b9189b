/*
 * Turns a share of the time into a share of the way. Each family has one function, for its way in;
 * Turned derives the other directions from it, and Eased picks family and direction by arithmetic
 * on the enum's numbers. The order of `ways` therefore has to match the order of the families in
 * Ease. An Ease is written to JSON as its number and read from a number or a name.
 */
#include "engine/tween/Ease.h"
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Type.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"

namespace Engine {
namespace {
// The way in of each family; the ways out and in-out are made of it.
float Sine(float t) { return 1 - Cos(t * Pi / 2); }

float Quad(float t) { return t * t; }

float Cubic(float t) { return t * t * t; }

float Quart(float t) { return t * t * t * t; }

float Quint(float t) { return t * t * t * t * t; }

float Expo(float t) { return Pow(2, 10 * (t - 1)); }

float Circ(float t) { return 1 - Sqrt(1 - t * t); }

float Elastic(float t) { return -Pow(2, 10 * (t - 1)) * Sin((t - 1.075f) * 2 * Pi / 0.3f); }

float Back(float t) { return t * t * (2.70158f * t - 1.70158f); } // a tenth of the way back first

float Bounce(float t) {
    struct Jump {
        float end, top, height;
    };

    static constexpr Jump jumps[] = {{1 / 2.75f, 0, 0},
                                     {2 / 2.75f, 1.5f / 2.75f, 0.75f},
                                     {2.5f / 2.75f, 2.25f / 2.75f, 0.9375f},
                                     {2, 2.625f / 2.75f, 0.984375f}};
    const float rest = 1 - t;
    // The last end, 2, lies beyond every `rest` for t from 0 to 1, so the search stops within the
    // table.
    const Jump* jump = jumps;
    while (rest >= jump->end) ++jump;
    // Each jump is a parabola around `top`, where it is lowest, at `height`. For t = 0.5, rest is
    // 0.5 and falls into the second jump, which gives about 0.7656, so the result is about 0.2344.
    return 1 - (7.5625f * (rest - jump->top) * (rest - jump->top) + jump->height);
}

// To the end, back, and to the end again.
float Blink(float t) { return PingPong(t * 3); }

using Way = float (*)(float);
constexpr Way ways[] = {Sine, Quad, Cubic, Quart, Quint, Expo, Circ, Elastic, Back, Bounce};

float Turned(Way way, int direction, float t) {
    if (direction == 0) return way(t);
    if (direction == 1) return 1 - way(1 - t);
    return t < 0.5f ? way(t * 2) / 2 : 1 - way(2 - t * 2) / 2;
}

const Json::Form anyCase{[](const Type&, const void* value, Json::LeaveOut) {
                             return Json::Node(static_cast<int>(*static_cast<const Ease*>(value)));
                         },
                         [](const Json::Node& node, const Type&, void* value) {
                             // A number is looked up as text, so that numbers and names take the
                             // same path and fail in the same way.
                             auto number = node.TryInteger();
                             *static_cast<Ease*>(value) =
                                 EaseNamed(number ? std::to_string(*number) : node.As<std::string>());
                         }};
[[maybe_unused]] const bool known = Json::SetForm(typeid(Ease), anyCase);
} // namespace

float Eased(Ease ease, float t) {
    // Written as a negation so that NaN gives 0, too. The ends are fixed here because a family may
    // miss them: Expo's way in would give about 0.001 at 0.
    if (!(t > 0)) return 0;
    if (t >= 1) return 1;
    const int number = static_cast<int>(ease);
    if (ease == Ease::Linear || ease == Ease::OwnCurve) return t;
    // InSine is 2 and each family takes three numbers. InOutCubic is 10: 8 / 3 picks entry 2,
    // Cubic, and 8 % 3 picks direction 2, in-out.
    if (ease >= Ease::InSine && ease <= Ease::InOutBounce) return Turned(ways[(number - 2) / 3], (number - 2) % 3, t);
    if (ease == Ease::Flash) return Blink(t);
    if (ease > Ease::Flash && ease <= Ease::InOutFlash) return Blink(Turned(Quad, number - 33, t));
    // Default and the numbers without a case of their own get the same curve as OutQuad.
    return t * (2 - t);
}

Ease EaseNamed(std::string_view text) {
    if (auto value = TypeOf<Ease>().EnumValue(text, true)) return static_cast<Ease>(*value);
    Text::RaiseUnreadable(text, typeid(Ease));
}
} // namespace Engine
