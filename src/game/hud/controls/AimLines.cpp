/*
 * Draws two lines from a weapon that start 60 degrees to either side of its forward direction,
 * close in on it and then rest there for a while. BeginPlay sets the weapon and the clock, Frame
 * advances the clock and redraws, and LateFrame fixes the angles of the line objects.
 */
#include "game/hud/controls/AimLines.h"
#include "engine/reflect/Register.h"
#include "engine/render/LineRenderer.h"
#include "engine/time/Time.h"
#include "game/hud/screen/HudTools.h"

namespace Game {
using namespace Engine;
REGISTER(AimLines)

constexpr float OpenDegrees = 60;

void AimLines::Created() { SetPlaying(false); }

void AimLines::BeginPlay(const Ref<SceneObject>& weapon, float time) {
    transWeapon = weapon;
    // The offset makes the lines close early; an offset longer than the time gives 0, not a
    // negative duration.
    maxPlayTime = std::max(time - offsetTime, 0.0f);
    curPlayTime = 0;
    SetPlaying(true);
}

void AimLines::EndPlay() {
    if (isPlaying) SetPlaying(false);
}

void AimLines::SetPlaying(bool playing) {
    isPlaying = playing;
    Hud::Show(leftLineMain, playing);
    Hud::Show(rightLineMain, playing);
}

void AimLines::Frame() {
    if (!isPlaying) return;

    curPlayTime += Time::Delta();
    const float totalTime = maxPlayTime + stayTime;
    // A weapon that has disappeared ends the play too, since Draw reads its direction.
    if (curPlayTime > totalTime || !transWeapon) {
        EndPlay();
        return;
    }

    // With 2 seconds to close and 0.5 gone, the angle is 60 * 1.5 / 2 = 45 degrees. Once the 2
    // seconds are over it stays at 0.
    const float degrees = OpenDegrees * Hud::Share(std::max(maxPlayTime - curPlayTime, 0.0f), maxPlayTime);
    const float playShare = Hud::Share(curPlayTime, totalTime);
    Draw(leftLineMain, degrees, playShare);
    Draw(rightLineMain, -degrees, playShare);
}

void AimLines::Draw(const Ref<LineRenderer>& line, float degrees, float playShare) {
    if (!line) return;

    const Vec3 start = line->Object()->Position();
    const Vec3 direction = Rotation::About(Vec3::Up, degrees) * transWeapon->Forward();
    line->points.assign({start, start + direction.Normalized() * maxDistance});
    line->startWidth = widthCurve.At(playShare);
    line->endWidth = line->startWidth;

    static const ValueName color("_Color");
    // The line's present overrides are read first, so that writing them back changes only the
    // colour.
    line->ReadOverrides(overrides);
    overrides.SetColor(color, gradient.At(playShare));
    line->SetOverrides(overrides);
}

// The lines lie flat, whatever the weapon does.
void AimLines::LateFrame() {
    if (!isPlaying) return;

    if (leftLineMain) leftLineMain->Object()->SetAngles({-90, 0, 0});
    if (rightLineMain) rightLineMain->Object()->SetAngles({90, 0, 0});
}
} // namespace Game
