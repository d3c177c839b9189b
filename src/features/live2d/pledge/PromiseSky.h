#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"

namespace Engine {
class LineRenderer;
class Material;
} // namespace Engine

// A star of a girl's constellation.
struct Star {
    int rendererIndex = 0;
    Engine::Ref<Engine::Material> materialDark, materialLight;
    Engine::Ref<Engine::SceneObject> particleSystem;     // its glow
    Engine::Ref<Engine::SceneObject> e_promise_staronly; // a prefab that is shown there as well; may be missing

    DESCRIBE(Star, (), rendererIndex, materialDark, materialLight, particleSystem, e_promise_staronly)
};

// Lights the stars of a constellation one after the other.
class PromiseStar : public Engine::Component {
  public:
    std::vector<Star> starsMaterital;

    void SetGirlStep(int step, bool playSound);

    void Started() override;

    DESCRIBE(PromiseStar, (Engine::Component), starsMaterital, SetGirlStep)
};

// The line through a girl's stars. It fills while the player holds her, and drains when he lets go.
class PromiseLine : public Engine::Component {
  public:
    std::vector<Engine::Ref<Engine::SceneObject>> stars;
    Engine::Ref<Engine::LineRenderer> line;
    Engine::Ref<Engine::Material> material1, material2; // before the pledge has begun, and after
    Engine::Ref<PromiseStar> promiseStar;
    bool isPlay = true; // it drains

    float lineProgress() const { return progress; }

    void SetProgress(float value); // 0 to 1

    int Step() const; // the stars that the progress reaches
    void SetStep(int value);

    void SetLineProgress(); // shows the progress
    void SetMaterials(int type);
    void SetLineStage(int girlID, int stageIndex); // how many stars it joins

    void SetLinePuse() { isPlay = false; }

    void SetLinePlay() { isPlay = true; }

    void SetLineReset();
    void SetStarsPosition(); // one point for each star
    void UpdateLinePosition();

    void Created() override;
    void Frame() override;

  private:
    void Join(std::size_t count);

    float progress = 0;

    DESCRIBE_CLASS(PromiseLine, (Engine::Component)) {
        MEMBERS(PromiseLine, stars, line, material1, material2, promiseStar, isPlay, SetLineProgress, SetMaterials,
                SetLineStage, SetLinePuse, SetLinePlay, SetLineReset, SetStarsPosition, UpdateLinePosition)
        d.Property("lineProgress", &PromiseLine::lineProgress, &PromiseLine::SetProgress);
        d.Property("Step", &PromiseLine::Step, &PromiseLine::SetStep);
    }
};

// A girl's picture, which grows and shrinks along a curve.
class PromiseIcon : public Engine::Component {
  public:
    DEFINE_NESTED_ENUM(State, int, Big, Small, Translateing)

    Engine::Curve curve = Engine::Curve::Straight();
    float playTime = 1; // seconds

    void StartTranslateBig();
    void StartTranslateSmall();

    void Started() override;

  private:
    void Translate(float from, float to, State end);

    State state = State::Small;
    Engine::Vec3 oldScale = Engine::Vec3::One;

    DESCRIBE(PromiseIcon, (Engine::Component), curve, playTime, state, StartTranslateBig, StartTranslateSmall)
};

// Enlarges pictures on screens that are narrower than 16:9.
class ResolutionSelfAdaption : public Engine::Component {
  public:
    Engine::Ref<Engine::SceneObject> Images;

    void Started() override;

    DESCRIBE(ResolutionSelfAdaption, (Engine::Component), Images)
};
