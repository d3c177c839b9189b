/*
 * Timeline events that change the one fog shared by the whole scene. Remember copies that fog into
 * `raw` before an event touches it; OnProcess then writes new values, and Revert takes from `raw`
 * what it has to restore.
 */
#include "game/fight/cutscenes/FogEvents.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"

using namespace Engine;

REGISTER(ZvFogChange, ZvFogDensityEvent, ZvFogEvent, ZvFogDistances, ZvFogRangeEvent, ZvFogRangeExEvent)

void ZvFogChange::Remember() {
    raw = Fog();
    SetPending();
}

void ZvFogChange::Revert() {
    if (reset) Fog() = raw;
}

void ZvFogDensityEvent::OnFire() {
    if (fogMode == FogMode::Linear) {
        Game::Logger::Error("[FOG] Density can't in Linear fogmode.");
        // Leaves before Remember, so `raw` was not filled by this firing; OnProcess repeats the
        // test for that reason.
        return;
    }
    Remember();
    Fog().mode = fogMode;
}

void ZvFogDensityEvent::OnProcess(float sinceFire) {
    if (fogMode != FogMode::Linear) Fog().density = Lerp(raw.density, Density, Share(sinceFire));
}

void ZvFogEvent::OnFire() {
    Remember();
    Fog().isOn = isOpenFog;
    if (!isOpenFog) return;
    Fog().mode = fogMode;
    Fog().color = fogColor;
}

void ZvFogEvent::OnProcess(float sinceFire) {
    if (!isOpenFog) return;
    // Asks the live mode, not `fogMode`, so the curves used match the fog as it is now.
    if (Fog().mode == FogMode::Linear) {
        Fog().start = startCurve.At(sinceFire);
        Fog().end = endCurve.At(sinceFire);
    } else {
        Fog().density = densityCurve.At(sinceFire);
    }
}

void ZvFogEvent::Revert() {
    ZvFogChange::Revert();
    // Must follow the base call, which may write the old `isOn` back. It applies even when `reset`
    // is false.
    Fog().isOn = isOpenFogWhenEnd;
}

void ZvFogDistances::OnFire() {
    Remember();
    Fog().mode = FogMode::Linear;
}

// The mode stays linear, as the authored scenes expect.
void ZvFogDistances::Revert() {
    if (!reset) return;
    Fog().start = useNewReset ? newStart : raw.start;
    Fog().end = useNewReset ? newEnd : raw.end;
}

void ZvFogRangeEvent::OnProcess(float sinceFire) {
    // Starts from `raw`, not the live value, so the number of frames doesn't matter: from 10 to
    // 30, a share of 0.25 gives 15.
    Fog().start = Lerp(raw.start, start, Share(sinceFire));
    Fog().end = Lerp(raw.end, end, Share(sinceFire));
}

void ZvFogRangeExEvent::OnProcess(float sinceFire) {
    Fog().start = startCurve.At(sinceFire);
    Fog().end = endCurve.At(sinceFire);
}
