// The level actions that change how the level looks.
#include "core/events/Timer.h"
#include "engine/math/Curve.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SceneLight.h"
#include "engine/time/Time.h"
#include "game/assets/AssetCache.h"
#include "game/fight/script/Game_Base.h"
#include "game/utils/Utils.h"

using namespace Engine;
using namespace Game;

// Switches the fog off, or switches it on and drives it along curves. Leaving the state early leaves it as it is.
class Game_Fog final : public Game_Base {
  public:
    bool isOpenFog = false;
    FogMode fogMode = FogMode::Linear;
    Color fogColor{0, 0, 0, 0};
    Curve startCurve{{{0, 10}, {1, 10}}}; // these two in linear mode
    Curve endCurve{{{0, 20}, {1, 20}}};
    Curve densityCurve{{{0, 0}, {1, 0}}}; // in the other modes
    float durTime = 0.1f;
    bool reset = true; // puts the earlier settings back at the end
    bool isOpenFogWhenEnd = true;

    void OnEnter() override {
        Game_Base::OnEnter();
        beginTime = Time::Now();
        before = SceneLight::fog;

        SceneLight::fog.isOn = isOpenFog;
        if (isOpenFog) {
            SceneLight::fog.mode = fogMode;
            SceneLight::fog.color = fogColor;
        }
        if (durTime <= 0) FinishAction();
    }

    void OnUpdate() override {
        const float time = Time::Now() - beginTime;
        if (isOpenFog) Drive(SceneLight::fog, time);
        if (time >= durTime) FinishAction();
    }

    void FinishAction() override {
        Game_Base::FinishAction();
        if (!before) return;

        if (reset && isOpenFog) SceneLight::fog = *before;
        SceneLight::fog.isOn = isOpenFogWhenEnd;
        before.reset();
    }

    DESCRIBE(Game_Fog, (Game_Base), isOpenFog, fogMode, fogColor, startCurve, endCurve, densityCurve, durTime, reset,
             isOpenFogWhenEnd)

  private:
    void Drive(SceneLight::Fog& fog, float time) const {
        const auto follow = [time](float& value, const Curve& curve) {
            if (!curve.keys.empty()) value = curve.At(time);
        };
        if (fog.mode == FogMode::Linear) {
            follow(fog.start, startCurve);
            follow(fog.end, endCurve);
        } else {
            follow(fog.density, densityCurve);
        }
    }

    float beginTime = 0;
    std::optional<SceneLight::Fog> before; // empty once finished
};

// Shows an effect at an object, or at each of its children, and removes it later. It goes on when the state is left.
class Game_SetEffect final : public Game_InstantAction {
  public:
    Bindable<std::string> EffectPath;
    ObjectParameter EffectPosRoot;
    Bindable<float> DelayShowUpTime;
    Bindable<float> DestoryTime; // 0 or less: it stays

    DESCRIBE(Game_SetEffect, (Game_InstantAction), EffectPath, EffectPosRoot, DelayShowUpTime, DestoryTime)

  private:
    void Run() override {
        if (EffectPath.Get().empty())
            Logger::Error("the effect {0} not exist.Please check.", EffectPath.Get());
        else
            Timer::Add(DelayShowUpTime.Get(), {this, &Game_SetEffect::Show});
    }

    void Show() {
        for (const auto& anchor : PointsOf(EffectPosRoot)) {
            const auto effect =
                AssetCache::Alloc(EffectPath.Get(), AssetType::Effect, anchor->Position(), anchor->Rotation());
            if (!effect) continue;

            Utils::SetParent(anchor, effect, /*bReset=*/true, /*bNotScale=*/false);
            if (DestoryTime.Get() > 0) Timer::Add(DestoryTime.Get(), [effect] { AssetCache::Free(effect); });
        }
    }
};

// Moves one number of some renderers' own materials to a value.
class Game_SetShaderParameter final : public Game_Base {
  public:
    std::string sharderParameter = "speed"; // without its leading underscore
    std::vector<Ref<MeshRenderer>> meshRenderer;
    std::vector<ObjectParameter> meshRendererObjects; // with all renderers below them
    Bindable<float> parameterValue;
    float changeTime = 0;

    void OnEnter() override {
        Game_Base::OnEnter();
        if (sharderParameter.empty()) {
            FinishAction();
            return;
        }

        property = "_" + sharderParameter;
        InitMeshMaterals();
        if (!meshMaterals.empty()) startValue = meshMaterals[0]->GetFloat(property);
        elapsTime = 0;
    }

    void OnUpdate() override {
        elapsTime += Time::Delta();
        const bool isDone = elapsTime >= changeTime;
        const float value =
            isDone ? parameterValue.Get() : Lerp(startValue, parameterValue.Get(), elapsTime / changeTime);

        for (const auto& material : meshMaterals)
            if (material) material->SetFloat(property, value);
        if (isDone) FinishAction();
    }

    DESCRIBE(Game_SetShaderParameter, (Game_Base), sharderParameter, meshRenderer, meshRendererObjects, parameterValue,
             changeTime)

  private:
    // Collects the materials that have the property.
    void InitMeshMaterals() {
        std::vector<Ref<MeshRenderer>> renderers = meshRenderer;
        for (const ObjectParameter& root : meshRendererObjects)
            if (root.Get()) std::ranges::copy(root.Get()->AllBelow<MeshRenderer>(), back_inserter(renderers));

        meshMaterals.clear();
        for (const auto& renderer : renderers) {
            if (!renderer) continue;
            for (const auto& material : renderer->OwnMaterials())
                if (material && material->Has(property)) meshMaterals.push_back(material);
        }
    }

    std::string property;
    std::vector<Ref<Material>> meshMaterals;
    float startValue = 0;
    float elapsTime = 0;
};

REGISTER(Game_Fog, Game_SetEffect, Game_SetShaderParameter)
