/*
 * Swaps a copy of `Mat` onto the image when enabled and puts the earlier material back when
 * disabled; the copy is made once and reused.
 */
#include "game/ui/widgets/materials/UIScanlineImage.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/ui/Image.h"

REGISTER(Game::UIScanlineImage)

namespace Game {
UIScanlineImage::UIScanlineImage() = default;
UIScanlineImage::~UIScanlineImage() = default;

void UIScanlineImage::Enabled() {
    if (!SourceImage) return;
    if (!material) material.CopyOf(Mat);
    imageMat = SourceImage->Material();
    SourceImage->SetMaterial(material.Get());
}

void UIScanlineImage::Disabled() {
    if (SourceImage) SourceImage->SetMaterial(imageMat);
}
} // namespace Game
