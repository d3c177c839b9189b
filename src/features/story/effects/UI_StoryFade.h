#pragma once
#include "engine/routine/Callback.h"
#include "engine/scene/Component.h"

namespace Engine {
class Image;
}

namespace Game {
// The black curtain between scenes of a story. Without the panel, nothing happens.
class UI_StoryFade : public Engine::Component {
  public:
    using Done = Engine::Callback<void()>;

    static inline Engine::Ref<UI_StoryFade> ins;

    static void FadeIn(float t, const Done& onComplete); // to black; 0 does it at once
    static void FadeOut(float t, const Done& onComplete);

    void Created() override;

  private:
    Engine::Ref<Engine::Image> img;

    DESCRIBE_CLASS(UI_StoryFade, (Engine::Component)) {
        MEMBERS(UI_StoryFade, ins)
        d.Member("FadeIn", &UI_StoryFade::FadeIn, Engine::Defaults(Engine::Callback<void()>()));
        d.Member("FadeOut", &UI_StoryFade::FadeOut, Engine::Defaults(Engine::Callback<void()>()));
    }
};
} // namespace Game
