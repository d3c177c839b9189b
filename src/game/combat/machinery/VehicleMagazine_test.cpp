/*
 * Builds magazines of 10 bullets, fires some, lets time pass in small frames and then reads the
 * count and the refill flag.
 */
#include "game/combat/machinery/VehicleMagazine.h"
#include "game/config/records/Units.h"
#include <gtest/gtest.h>

namespace {
constexpr int WeaponTicksPerSecond = 200;

// 10 bullets, which begin to come back after a rest of 1 s.
VehicleMagazine NewMagazine(int refillSeconds, int millisecondsPerBullet, int shotsFired) {
    // The two times go in as ticks, 200 to the second, but the bullet rate as milliseconds. A
    // refillSeconds of -1 stays negative through the product and so means never.
    VehicleMagazine magazine({.MaxAmmo = {10},
                              .StopFireTime = {WeaponTicksPerSecond},
                              .ChangeBulletTime = {refillSeconds * WeaponTicksPerSecond},
                              .RecoverBulletRate = {millisecondsPerBullet}},
                             /*level=*/1);
    for (int i = 0; i < shotsFired; ++i) magazine.Take();
    return magazine;
}

void Wait(VehicleMagazine& magazine, float seconds) {
    // A 64th of a second is exact in binary, so the sum doesn't drift; a wait is rounded up to
    // whole frames.
    constexpr float frame = 1.0f / 64;
    for (float passed = 0; passed < seconds; passed += frame) magazine.Recover(frame);
}
} // namespace

TEST(VehicleMagazine, RecoversByItsRow) {
    // In the second case 1 s of the 1.6 s goes on the rest, and the other 0.6 s brings 2 bullets
    // to the 4 left. Half refilled means 1.05 s of 2 s, or 5.25 bullets, cut to 5.
    const struct {
        const char* what;
        int refillSeconds, millisecondsPerBullet, shotsFired;
        float secondsOfRest;
        int bullets;
        bool isRefilling;
    } cases[] = {
        {"still resting", 2, 250, 6, 0.9f, 4, false},
        {"a bullet each quarter second", 2, 250, 6, 1.6f, 6, false},
        {"never beyond full", 2, 250, 6, 9, 10, false},
        {"no time for a bullet", 2, 0, 6, 1.1f, 10, false},
        {"half refilled", 2, 250, 10, 1.05f, 5, true},
        {"refilled", 2, 250, 10, 2.05f, 10, false},
        {"no time for a refill", 0, 250, 10, 0.01f, 10, false},
        {"never refills", -1, 250, 10, 9, 0, true},
    };

    for (const auto& one : cases) {
        VehicleMagazine magazine = NewMagazine(one.refillSeconds, one.millisecondsPerBullet, one.shotsFired);
        magazine.SetResting(true);
        Wait(magazine, one.secondsOfRest);
        EXPECT_EQ(magazine.Count(), one.bullets) << one.what;
        EXPECT_EQ(magazine.IsRefilling(), one.isRefilling) << one.what;
    }
}

TEST(VehicleMagazine, FiringInterruptsTheRestWithoutRestartingIt) {
    VehicleMagazine magazine = NewMagazine(2, 250, 6);
    magazine.SetResting(true);
    Wait(magazine, 0.8f);
    magazine.SetResting(false);
    Wait(magazine, 5);
    EXPECT_EQ(magazine.Count(), 4);

    // The 0.8 s from before still count, so about 0.3 s of this half second remain for recovery,
    // enough for one bullet. A rest begun anew would bring none.
    magazine.SetResting(true);
    Wait(magazine, 0.5f);
    EXPECT_EQ(magazine.Count(), 5);
}
