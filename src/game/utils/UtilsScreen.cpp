/*
 * Fits the game's 1280x720 design to the real screen. Helpers give the aspect and the screen size
 * in design units, and the public functions derive screen types, cover and fit sizes, scale
 * factors and offsets from them. A match value below 0.01 means that the design's width is kept,
 * otherwise its height. The screen is read anew on each call, so results follow a change of
 * resolution.
 */
#include "core/Logger.h"
#include "engine/device/Device.h"
#include "engine/math/Arithmetic.h"
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "game/ui/widgets/layout/UIBgAdaptation.h"
#include "game/utils/Utils.h"

namespace Game {
using Engine::Vec2;

namespace {
constexpr float standard = 16.0f / 9;

float Width() { return static_cast<float>(Engine::Screen::Width()); }

float Height() { return static_cast<float>(Engine::Screen::Height()); }

float Aspect() { return Width() / Height(); }

// The screen in the units of the design, whole ones only: as wide as it, or as high.
Vec2 WholeSize(bool matchesWidth) {
    // On 2340x1080, matching height gives 1560x720 and matching width gives 1280x590, cut down
    // from 590.77.
    return matchesWidth ? Vec2(1280, std::trunc(Height() / Width() * 1280))
                        : Vec2(std::trunc(Width() / Height() * 720), 720);
}
} // namespace

EScreenType Utils::GetScreenRateType() {
    // The first limit reached wins, so the rows must run from wide to narrow. 1920x1080 is 1.78
    // and stops at 1.67, 1280x800 is 1.6 and stops at 1.5, and 1024x768 passes them all and counts
    // as 4:3.
    static constexpr std::pair<float, EScreenType> least[] = {{2.15f, EScreenType::Type2340_1080},
                                                              {2.07f, EScreenType::Type2248_1080},
                                                              {1.9f, EScreenType::Type2_1},
                                                              {1.67f, EScreenType::Type16_9},
                                                              {1.5f, EScreenType::Type8_5}};
    for (auto [aspect, type] : least)
        if (Aspect() >= aspect) return type;
    return EScreenType::Type4_3;
}

bool Utils::IsWidthMatchMode() { return Aspect() <= standard; }

// Keeps fractions, unlike WholeSize, and picks the side to match by itself: 1024x768 becomes
// 1280x960, and 2340x1080 becomes 1560x720.
Vec2 Utils::GetScreenSize() {
    return IsWidthMatchMode() ? Vec2(1280, Height() * 1280 / Width()) : Vec2(Width() / Height() * 720, 720);
}

// Gives a 16:9 area that covers the screen: 1560x720 on a wide screen needs 1560x877.5. On a
// narrow one the height leads, and the width goes past the edges.
Vec2 Utils::GetScreenSizeWithFixedScale(float fMod) {
    const Vec2 size = WholeSize(fMod < 0.01f);
    return Aspect() > standard ? Vec2(size.x, size.x / standard) : Vec2(size.y * standard, size.y);
}

// The counterpart of the size above: the 16:9 area fits inside the screen, so 1560x720 gives
// 1280x720, and so does 1280x960.
Vec2 Utils::GetVedioRectSize(float fMod1) {
    const Vec2 size = WholeSize(fMod1 < 0.01f);
    return Aspect() > standard ? Vec2(size.y * standard, size.y) : Vec2(size.x, size.x * 0.5625f);
}

// Tells how much a narrow screen falls short of 16:9: 4:3 gives 1.333. The test for a positive
// aspect avoids dividing by zero.
float Utils::GetScreenRate() { return Aspect() > 0 && Aspect() < standard ? standard / Aspect() : 1; }

Vec2 Utils::CommonStandardScreenHight() {
    return {1920, static_cast<float>(Engine::Round<int>(Height() / Width() * 1920))};
}

// Turns design units into pixels: (640, 360) on 1920x1080 is (960, 540).
Vec2 Utils::GetLocalScreenPosition(Vec2 screenPos) {
    return {screenPos.x * Width() / 1280, screenPos.y * Height() / 720};
}

float Utils::CartoonScaleInHeightMatchMode() {
    return (0.5625f - static_cast<float>(Engine::Screen::Height() / Engine::Screen::Width())) * 2;
}

Utils::Vec3 Utils::AutoAdaptation() {
    // The limit lies just above 16:9 (1.7778), so such a screen gets no shift.
    if (Aspect() <= 1.778f) return {};
    // The shift grows evenly with the aspect, by 520 for each 0.3035 above the limit; 2340x1080
    // comes to about 666.
    const float depth = (Aspect() - 1.778f) / 0.30348146f * 520;
    Engine::Log::Info(Engine::Text::Format("AutoAdaptation: {0}", depth));
    return {0, 0, depth};
}

// With bgScale the result is a fixed factor for the three widest types and 1 for the rest, and
// width is ignored. Otherwise it is the width divided by the aspect, or a multiple of the aspect
// if no width is given.
float Utils::L2DCardAdapter(std::optional<int> width, bool bgScale) {
    const EScreenType type = GetScreenRateType();
    if (bgScale) {
        if (type == EScreenType::Type2_1) return 0.89f;
        if (type == EScreenType::Type2248_1080) return 0.855f;
        return type == EScreenType::Type2340_1080 ? 0.82f : 1;
    }
    const bool isNarrow = type == EScreenType::Type4_3 || type == EScreenType::Type8_5;
    // Narrow screens are treated as 16:9, so a width of 1920 gives 1080 on a 4:3 screen too.
    const float aspect = isNarrow ? standard : Aspect();
    return width ? static_cast<float>(*width) / aspect : aspect * 1.06875f;
}

void Utils::InitScreenOrientation() {
    using enum Engine::ScreenOrientation;
    Engine::DeviceFacts& device = Engine::Device::Facts();
    Logger::Info("InitScreenOrientation:{0}", device.orientation);
    // The allowed directions are set before the orientation becomes Automatic, which leaves it
    // just the two landscape ones to choose from.
    device.allowsLandscapeLeft = device.allowsLandscapeRight = true;
    device.allowsPortrait = device.allowsUpsideDown = false;
    if (device.orientation == Portrait || device.orientation == PortraitUpsideDown) device.orientation = LandscapeRight;
    device.orientation = Automatic;
}

// The rectangle of this aspect that covers the canvas.
static Vec2 Covering(const Utils::ObjectPtr& go, float aspect) {
    // Needs a CanvasScaler on the object. With 1560x720 and 16:9, a height of 720 would give a
    // width of just 1280, so the width is kept and the height becomes 877.5.
    const Vec2 size = WholeSize(go->Get<Engine::CanvasScaler>()->Match() < 0.01f);
    return size.x < aspect * size.y ? Vec2(aspect * size.y, size.y) : Vec2(size.x, size.x / aspect);
}

// Does nothing if the child or its rectangle is missing. A negative fSourceRate stands for 16:9,
// and BgPath serves only to look up the offset.
void Utils::SetAndModifyBackground(const ObjectPtr& go, const std::string& BgTrans, const std::string& BgPath,
                                   float fSourceRate, bool bOffset) {
    const ObjectPtr background = go->Child(BgTrans);
    const auto rect = background ? background->Get<Engine::UiRect>() : nullptr;
    if (!rect) return;
    rect->SetAnchorMin({0.5f, 0.5f});
    rect->SetAnchorMax({0.5f, 0.5f});
    rect->SetSize(Covering(go, fSourceRate < 0 ? standard : fSourceRate));
    if (bOffset) background->SetLocalPosition(UIBgAdaptation::GetBgOffset(BgPath));
}

// Changes only the size of the fixed child "PnlBG/BG"; anchors and position stay as they are.
void Utils::ModifyBackground(const ObjectPtr& go) {
    const ObjectPtr background = go->Child("PnlBG/BG");
    if (const auto rect = background ? background->Get<Engine::UiRect>() : nullptr)
        rect->SetSize(Covering(go, standard));
}
} // namespace Game
