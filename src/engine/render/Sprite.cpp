/*
 * Checks a sprite's scale when it is made, and turns its pixel area into texture coordinates.
 */
#include "engine/render/Sprite.h"
#include "engine/Error.h"
#include "engine/reflect/Register.h"

namespace Engine {
REGISTER(Sprite)

Sprite::Sprite(const Ref<Engine::Texture>& picture, const Rect& place, Vec2 hold, float texels, std::string name)
    : Asset(std::move(name)), texture(picture), area(place), pivot(hold), texelsToUnit(texels) {
    // Written as a negation so that NaN is refused as well; Size() divides by this number.
    if (!(texels > 0)) throw Error("A sprite needs more than 0 texels to a unit.");
}

Rect Sprite::Uv() const {
    // Without a texture that has pixels there is nothing to divide by, so the whole range stands
    // in.
    if (!texture || texture->Width() == 0 || texture->Height() == 0) return {0, 0, 1, 1};
    auto width = static_cast<float>(texture->Width()), height = static_cast<float>(texture->Height());
    // In a texture of 128 x 64, an area at (64, 0) of 32 x 32 gives (0.5, 0, 0.25, 0.5).
    return {area.xMin / width, area.yMin / height, area.width / width, area.height / height};
}

std::vector<Vec2> Sprite::Corners() const {
    Rect uv = Uv();
    return {uv.Min(), {uv.xMin, uv.YMax()}, uv.Max(), {uv.XMax(), uv.yMin}};
}
} // namespace Engine
