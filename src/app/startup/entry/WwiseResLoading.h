#pragma once
#include "engine/containers/OrderedSet.h"
#include "engine/scene/Component.h"
#include <optional>
#include <string>

namespace Engine {
class Canvas;
class RawImage;
class Slider;
class Texture;
class UiText;
} // namespace Engine

namespace Game {
// The screen that the updater shows while it copies sound data out of bundles. It is made from
// "UI/UI_WwiseResLoading.prefab" and survives scene changes.
class WwiseResLoading : public Engine::Component {
  public:
    static inline Engine::Ref<WwiseResLoading> ins;

    std::string bgImgPath = "EntryBg.png"; // in the bundles, unless the app has a picture of this name

    // Does nothing before assets can be loaded.
    static void Show();
    // From 0 to 1. Without a value the bar stays where it is.
    static void SetProgress(std::optional<float> value);
    static void Hide();
    static bool IsOpen();
    static void Destroy();

    void Created() override;
    void Frame() override;
    void Disabled() override;

    DESCRIBE(WwiseResLoading, (Engine::Component), bgImgPath, Show, SetProgress, Hide, IsOpen, Destroy)

  private:
    void Display();
    Engine::Ref<Engine::Texture> ChoosePicture();
    void UpdateCamera();

    Engine::Ref<Engine::UiText> txtTip;
    Engine::Ref<Engine::Slider> sldProgress;
    Engine::Ref<Engine::RawImage> imgComic;
    Engine::Ref<Engine::Canvas> uiCanvas;
    Engine::Ref<Engine::Camera> orignalCamera;
    Engine::Ref<Engine::Camera> entryCamera; // takes the place of the own one while the entry screen exists
    Engine::OrderedSet<std::string> loadedTexs;
    std::optional<float> progress;
};
} // namespace Game
