#pragma once
#include "game/ui/widgets/OwnedAsset.h"

namespace Engine {
class Image;
class Material;
} // namespace Engine

namespace Game {
// Gives an image a copy of the scan-line material for as long as the component is enabled.
class UIScanlineImage : public Engine::Component {
  public:
    Engine::Ref<Engine::Image> SourceImage;
    Engine::Ref<Engine::Material> Mat;

    UIScanlineImage();
    ~UIScanlineImage() override;

    void Enabled() override;
    void Disabled() override;

  private:
    OwnedAsset<Engine::Material> material;
    Engine::Ref<Engine::Material> imageMat; // what the image had before

    DESCRIBE(UIScanlineImage, (Engine::Component), SourceImage, Mat)
};
} // namespace Game
