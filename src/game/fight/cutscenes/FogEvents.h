#pragma once
#include "engine/math/Curve.h"
#include "engine/render/SceneLight.h"
#include "game/fight/cutscenes/ZvEvent.h"

// Changes the scene's fog, which is as before afterwards, unless `reset` says otherwise.
class ZvFogChange : public ZvEvent {
  public:
    bool reset = true;

  protected:
    ZvFogChange() : ZvEvent(Reverts::AtBoth) {}

    static Engine::SceneLight::Fog& Fog() { return Engine::SceneLight::fog; }

    void Remember(); // how it is now
    void Revert() override;

    Engine::SceneLight::Fog raw;

    DESCRIBE(ZvFogChange, (ZvEvent), reset)
};

// The density of fog that has one: its mode may not be linear.
class ZvFogDensityEvent : public ZvFogChange {
  public:
    Engine::FogMode fogMode = Engine::FogMode::Exponential;
    float Density = 0;

    void OnFire() override;
    void OnProcess(float sinceFire) override;

    DESCRIBE(ZvFogDensityEvent, (ZvFogChange), fogMode, Density)
};

// Everything about the fog, over the seconds since the event fired.
class ZvFogEvent : public ZvFogChange {
  public:
    Engine::FogMode fogMode = Engine::FogMode::Linear;
    Engine::Curve startCurve{{{0, 10}}};
    Engine::Curve endCurve{{{0, 20}}};
    Engine::Curve densityCurve{{{0, 0}, {1, 0}}};
    Engine::Color fogColor{0, 0, 0, 0};
    bool isOpenFog = false; // else there is none
    bool isOpenFogWhenEnd = true;

    void OnFire() override;
    void OnProcess(float sinceFire) override;

  private:
    void Revert() override;

    DESCRIBE(ZvFogEvent, (ZvFogChange), fogMode, startCurve, endCurve, densityCurve, fogColor, isOpenFog,
             isOpenFogWhenEnd)
};

// The distances of linear fog.
class ZvFogDistances : public ZvFogChange {
  public:
    bool useNewReset = false; // leaves these distances
    float newStart = 0;
    float newEnd = 0;

    void OnFire() override;

  private:
    void Revert() override;

    DESCRIBE(ZvFogDistances, (ZvFogChange), useNewReset, newStart, newEnd)
};

// … glide to new values
class ZvFogRangeEvent : public ZvFogDistances {
  public:
    float start = 0;
    float end = 0;

    void OnProcess(float sinceFire) override;

    DESCRIBE(ZvFogRangeEvent, (ZvFogDistances), start, end)
};

// … follow curves
class ZvFogRangeExEvent : public ZvFogDistances {
  public:
    Engine::Curve startCurve{{{0, 10}}};
    Engine::Curve endCurve{{{0, 20}}};

    void OnProcess(float sinceFire) override;

    DESCRIBE(ZvFogRangeExEvent, (ZvFogDistances), startCurve, endCurve)
};
