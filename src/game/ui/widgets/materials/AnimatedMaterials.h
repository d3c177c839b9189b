#pragma once
#include "engine/math/Curve.h"
#include "engine/render/ImageEffect.h"
#include "engine/render/Material.h"
#include "engine/routine/Routine.h"
#include "engine/tween/Tween.h"
#include "game/ui/widgets/OwnedAsset.h"

namespace Engine {
class Graphic;
}

namespace Game {
// Disturbs a graphic with noise and shaking, along curves over the seconds since Shake.
class Noise_UI : public Engine::Component {
  public:
    Engine::Ref<Engine::Graphic> graphic;
    float shakeIntensity = 1;
    Engine::Curve shakeCurve = Bump();
    Engine::Curve noiseNumberCurve = Bump();
    Engine::Curve noiseDensityCurve = Bump();
    Engine::Curve AlphaCurve = Bump();

    void Shake();
    void StopShake();
    // Gives the graphic its default material; the curves run on.
    void End() const;

  private:
    static Engine::Curve Bump() { return {{{0, 0}, {0.5f, 1}, {1, 0}}}; }

    Engine::Routine FollowCurves();

    OwnedAsset<Engine::Material> material_Noice;

    DESCRIBE(Noise_UI, (Engine::Component), graphic, shakeIntensity, shakeCurve, noiseNumberCurve, noiseDensityCurve,
             AlphaCurve, Shake, StopShake, End)
};

// Runs the colour of the image or raw image on its object through a gradient, again and again.
class ColorGradient : public Engine::Component {
  public:
    Engine::Gradient gradient;
    // Only scripts use these two.
    std::vector<Engine::Gradient::Key> colorKey;
    std::vector<Engine::Gradient::Key> alphaKey;
    float LiftTime = 0; // seconds of a cycle; 0 stops it
    std::string MaterialPath;

    void Created() override;
    void Enabled() override;
    void Frame() override;
    void Disabled() override;

  private:
    std::vector<Engine::Ref<Engine::Graphic>> graphics; // the image first
    Engine::Ref<Engine::Material> mat;
    float key = 0; // seconds within the cycle

    DESCRIBE(ColorGradient, (Engine::Component), gradient, colorKey, alphaKey, LiftTime, MaterialPath)
};

// The scrolling lines of text and the pulsing background of the co-op event screen.
class CoopEventWhiteMat : public Engine::Component {
  public:
    struct Line {
        float intervalTime = 1; // seconds of rest after a cycle
        float from = -0.4f;
        float to = 0.5f;
        float duration = 0.5f;

        DESCRIBE(Line, (), intervalTime, from, to, duration)
    };

    std::vector<Line> Lines = std::vector<Line>(5); // one for each of `objLines`
    Line Bg;
    // The ids of the settings that hold the materials' paths.
    int lineMatPathSetting = 11;
    int bgMatPathSetting = 12;
    std::vector<Engine::Ref<Engine::SceneObject>> objLines;
    std::vector<Engine::Ref<Engine::SceneObject>> objBgs;

    std::string path1() const;
    std::string path2() const;
    // Each starts its loop anew.
    void ShowLine(int idx);
    void ShowBg();

    void Created() override;
    void Enabled() override;
    void Disabled() override;

  private:
    // A material, and the cycle or the rest that it is in.
    struct Loop {
        OwnedAsset<Engine::Material> material;
        Engine::Tween cycle;
        Engine::RoutineHandle rest;

        void Stop();
    };

    void RunCycle(Loop& loop, const Line& line, std::function<void(float)> show, std::function<void()> again);

    std::vector<Loop> lineLoops;
    Loop bgLoop;
    Engine::Color orgColor; // the background's tint as loaded
    bool isUp = false;      // the direction of the next pulse

    DESCRIBE_CLASS(CoopEventWhiteMat, (Engine::Component)) {
        MEMBERS(CoopEventWhiteMat, Lines, Bg, lineMatPathSetting, bgMatPathSetting, objLines, objBgs, ShowLine, ShowBg)
        d.Property("path1", &CoopEventWhiteMat::path1);
        d.Property("path2", &CoopEventWhiteMat::path2);
    }
};

// A glow over the whole picture of the camera on its object.
class NewWeaponGlowEffect : public Engine::ImageEffect {
  public:
    Engine::Ref<Engine::Material> Material;
    float BlurFactor = 1;
    Engine::Color GlowColor = Engine::Color::White;
    Engine::Color TintColor = Engine::Color::White;

    void Created() override { mat.CopyOf(Material); }

    void Apply(const Engine::Ref<Engine::RenderTexture>& picture,
               const Engine::Ref<Engine::RenderTexture>& target) override;

  private:
    OwnedAsset<Engine::Material> mat;

    DESCRIBE(NewWeaponGlowEffect, (Engine::ImageEffect), Material, BlurFactor, GlowColor, TintColor)
};
} // namespace Game
