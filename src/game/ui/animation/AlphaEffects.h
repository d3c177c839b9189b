#pragma once
#include "engine/math/Curve.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"
#include <optional>

namespace Engine {
class Image;
class RawImage;
} // namespace Engine

namespace Game {
// Fades an image in and out once whenever its object is shown, then hides the object.
class FadeImage : public Engine::Component {
  public:
    Engine::Ref<Engine::Image> img;
    float duration = 0; // seconds, in and out together

    void Enabled() override;
    void Frame() override;

  private:
    float leftTime = 0;

    DESCRIBE(FadeImage, (Engine::Component), img, duration)
};

// Flashes images one after another. When it stops, they are all hidden and opaque again.
class Alternate : public Engine::Component {
  public:
    bool isFlash = false; // clearing it stops the flashing at its next step
    float DAOT = 1;       // seconds for one image to fade in and out
    std::vector<Engine::Ref<Engine::Image>> Images;
    int frameNum = 12; // steps of a fade

    // Flashes all images, or those of some indexes in their order. Chosen ones stay shown between their turns.
    void StartFlash(const std::optional<std::vector<int>>& pArr = {});

    void StopFlash() { isFlash = false; }

  private:
    Engine::Routine Flash(bool hidesEach);
    Engine::Routine FadeInAndOut(Engine::Ref<Engine::Image> image);
    void HideFlashing();

    Engine::RoutineHandle routine;
    std::vector<Engine::Ref<Engine::Image>> flashing;

    DESCRIBE_CLASS(Alternate, (Engine::Component)) {
        MEMBERS(Alternate, isFlash, DAOT, Images, frameNum, StopFlash)
        d.Member("StartFlash", &Alternate::StartFlash, Engine::Defaults(nullptr));
    }
};
} // namespace Game

// Drives the alpha of a raw image along a curve, over and over.
class ImgAlphaChange : public Engine::Component {
  public:
    Engine::Curve AlphaChange; // over the share of a cycle
    float AllTime = 1;         // seconds of a cycle
    Engine::Ref<Engine::RawImage> Img;

    void Frame() override;

  private:
    float NowTime = 0;

    DESCRIBE(ImgAlphaChange, (Engine::Component), AlphaChange, AllTime, Img)
};
