/*
 * Places, sizes, colours and fades the objects on a comic's stage, and adjusts their texts and the
 * canvas camera's bloom. Scripts give places as rates, with 0 in the middle and 1 or -1 at the
 * edges, which the conversions at the top turn into canvas units or pixels. Girls need other
 * handling than pictures, so several setters go through a StageObject, whose `girl` tells the two
 * apart. Many setters accept a null object and then do nothing.
 */
#include "features/story/stage/CartoonObjects.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/render/ImageEffect.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "features/live2d/Live2DInterface.h"
#include "features/live2d/model/Live2DAnimation.h"
#include "features/story/CartoonMgr.h"
#include "features/story/stage/FadedMaterials.h"
#include "features/story/stage/StageObject.h"
#include "game/assets/Assets.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/widgets/layout/UIDepth.h"
#include "game/ui/widgets/text/TextOutline.h"
#include "game/utils/Utils.h"

using namespace Engine;

namespace Game::Cartoon {
namespace {
// In the order of the Alignment enum: SetTxtAlign casts the index found here, so the two must
// change together.
constexpr std::string_view Alignments[] = {"upperleft",   "uppercenter", "upperright",  "middleleft", "middlecenter",
                                           "middleright", "lowerleft",   "lowercenter", "lowerright"};

bool IsNarrow() { return Utils::GetScreenRateType() == EScreenType::Type4_3; }

void SetImageMaterial(const ObjectPtr& object, const Ref<Material>& material) {
    if (const auto image = object->Get<Image>()) image->SetMaterial(material);
    if (const auto image = object->Get<RawImage>()) image->SetMaterial(material);
}
} // namespace

// Measured from the middle in the standard screen's units: if that is 1000 by 600, the rate (0.5,
// -1) gives (250, -300).
Vec2 CartoonObjects::RateToScreenPos(float x, float y) { return Utils::CartoonStandardScreen() * Vec2{x, y} * 0.5f; }

// Measured in pixels of the real screen from its corner: at 1000 by 600, the rate (0.5, -1) gives
// (750, 0).
Vec2 CartoonObjects::RateToScreenPos2(float x, float y) { return (Vec2{x, y} + Vec2{1, 1}) * 0.5f * Screen::Size(); }

// The way back from RateToScreenPos2: at 1000 by 600, the pixel (750, 0) gives (0.5, -1).
Vec2 CartoonObjects::ScreenPosToRate(Vec2 pixel) {
    const Vec2 half{static_cast<float>(Screen::Width() / 2), static_cast<float>(Screen::Height() / 2)};
    return {(pixel.x - half.x) / half.x, (pixel.y - half.y) / half.y};
}

// Tall cards stand nearer to the middle there.
Vec2 CartoonObjects::ConvertPosition(const ObjectPtr& object, float x, float y) {
    constexpr float cardShift = 1.2f;
    // A height of 0 has no side from which to move towards the middle. Otherwise only a RawImage
    // counts whose texture has "_card" in its name and which isn't wider than high: there 1.5
    // becomes 0.3 and -1.5 becomes -0.3.
    if (y == 0 || !IsNarrow()) return {x, y};
    const auto image = object->Get<RawImage>();
    if (!image || !image->Texture() || image->Texture()->Name().find("_card") == std::string::npos) return {x, y};
    if (image->Rect().Width() > image->Rect().Height()) return {x, y};
    return {x, y > 0 ? y - cardShift : y + cardShift};
}

// Only 4:3 screens change anything. Pictures, particles (told by the object's name) and Live2D
// models keep their scale; the rest is divided by the screen's rate, so at a rate of 0.8 a scale
// of 1 becomes 1.25. An image component without a texture or sprite doesn't count as a picture.
float CartoonObjects::ConvertScale(const ObjectPtr& object, float scale) {
    if (!IsNarrow()) return scale;
    const auto raw = object->Get<RawImage>();
    const auto image = object->Get<Image>();
    const bool isPicture = (raw && raw->Texture()) || (image && image->Sprite());
    if (isPicture || object->Name().find("Particle") != std::string::npos || object->Get<Live2DAnimation>())
        return scale;
    return scale / Utils::GetScreenRate();
}

float CartoonObjects::CartoonPaticalScale() {
    if (CartoonMgr::GetCartoonTempConfig("ignoreParticleScaleFix") == 1 || Utils::IsWidthMatchMode()) return 1;
    return Screen::Width() / Screen::Height() > 1 ? 0.89f : 1;
}

EXTEND_CLASS(Utils) { MEMBERS(CartoonObjects, CartoonPaticalScale) }

void CartoonObjects::SetPosition(const ObjectPtr& object, float x, float y, float z) {
    if (!object) return;
    const StageObject view(object);
    // Must come before Way, which works with the converted height, as does the explicit position
    // at the end.
    y = view.Height(y, ComicScreen);
    Vec3 place = view.Way(x, y);
    if (view.girl) place.z = 1;
    view.SetPlace(place);
    // A z of 0 stands for "not given". Any other replaces the place just set, and x and y are then
    // used as they are, without Way.
    if (z != 0) object->SetPosition({x, y, z});
}

void CartoonObjects::SetLocalPosition(const ObjectPtr& object, float x, float y) {
    if (!object || !CartoonMgr::Ins) return;
    const Vec2 place = RateToScreenPos(x, y);
    object->SetLocalPosition({place.x, place.y, 0});
}

void CartoonObjects::SetScale(const ObjectPtr& object, float scale) { StageObject(object).SetScale(scale); }

// Multiplies the present scale, on all axes, where SetScale sets it: two calls with 2 make the
// object four times as large.
void CartoonObjects::SetScaleX(const ObjectPtr& object, float factor) {
    const StageObject view(object);
    if (view.girl)
        view.SetScale(view.Scale() * factor);
    else if (object)
        object->SetLocalScale(object->LocalScale() * factor);
}

void CartoonObjects::SetRotation(const ObjectPtr& object, float degrees) {
    if (object) object->SetLocalAngles({0, 0, degrees});
}

void CartoonObjects::SetSize(const ObjectPtr& object, Vec2 size) {
    if (const auto rect = object ? object->Get<UiRect>() : nullptr) rect->SetSize(size);
}

void CartoonObjects::SetFullscreenWithFixedScale(const ObjectPtr& object) {
    SetSize(object, Utils::GetScreenSizeWithFixedScale(CartoonMgr::GetMatchWidthOrHeight()));
}

// The same, turned on its side.
void CartoonObjects::SetFullscreenWithFixedScaleH(const ObjectPtr& object) {
    // Only the proportions of this size are used, with the sides swapped. For 1600 by 800 and a
    // standard width of 1000, the object becomes 1000 wide and 2000 high.
    const Vec2 size = Utils::GetScreenSizeWithFixedScale(CartoonMgr::GetMatchWidthOrHeight());
    const float width = Utils::CartoonStandardScreen().x;
    SetSize(object, {width, width * size.x / size.y});
}

void CartoonObjects::SetRect(const ObjectPtr& object, float L, float R, float T, float B) {
    if (!object) return;
    const auto material = CroppedMaterial::Of(object);
    // Without a cropped material the object stays as it was.
    if (!material) return;
    material->SetFloat("_L", L);
    material->SetFloat("_R", R);
    material->SetFloat("_T", T);
    material->SetFloat("_B", B);
    SetImageMaterial(object, material);
}

// Takes away whatever material the image has, not only one that SetRect gave it.
void CartoonObjects::SetRectEnd(const ObjectPtr& object) {
    if (object) SetImageMaterial(object, nullptr);
}

void CartoonObjects::SetLayer(const ObjectPtr& object, const std::string& name) {
    Utils::setLayer(object, Engine::Layers::Number(name));
}

void CartoonObjects::SetOrder(const ObjectPtr& object, int order) {
    if (!object) return;
    // A UIDepth takes precedence, even on a girl. An object that is neither keeps its order.
    if (const auto depth = object->Get<UIDepth>())
        depth->SetOrder(order);
    else if (const StageObject view(object); view.girl)
        view.girl->SetOrderInLayer(order);
}

void CartoonObjects::SetColor(const ObjectPtr& object, Engine::Color color) { StageObject(object).SetColor(color); }

void CartoonObjects::SetFade(const ObjectPtr& object, float alpha) {
    if (!object) return;
    const StageObject view(object);
    view.SetAlpha(alpha);
    // For a girl the view's alpha is all. Other objects may have renderers below them, such as
    // effects, whose materials have to be faded one by one.
    if (view.girl) return;
    for (const auto& renderer : object->AllBelow<Renderer>())
        for (const auto& faded : FadedMaterials::Of(renderer)) faded.SetShare(alpha);
}

void CartoonObjects::SetText(const ObjectPtr& object, const std::string& text) {
    if (const auto label = object ? object->Get<UiText>() : nullptr) label->SetText(text);
}

void CartoonObjects::SetTxtAlign(const ObjectPtr& object, const std::string& alignment) {
    const auto label = object ? object->Get<UiText>() : nullptr;
    // Case doesn't matter. A word that isn't in the list leaves the label's alignment alone.
    const auto found = std::ranges::find(Alignments, Text::Lower(alignment));
    if (label && found != std::end(Alignments))
        label->SetAlignment(static_cast<Alignment>(found - std::begin(Alignments)));
}

void CartoonObjects::SetTxtOutline(const ObjectPtr& object, bool isOn, Engine::Color color) {
    if (!object || !object->Get<UiText>()) return;
    // Only an outline that the object already has is changed; none is added. TextOutline goes
    // first, and since its colour is a plain field, Changed has to follow the writes.
    if (const auto outline = object->Get<TextOutline>()) {
        outline->OutlineColor = color;
        outline->SetEnabled(isOn);
        outline->Changed();
    } else if (const auto plain = object->Get<Outline>()) {
        plain->SetColor(color);
        plain->SetEnabled(isOn);
    }
}

void CartoonObjects::SetUICameraBloom(bool show) {
    const auto& camera = CanvasCamera::Camera();
    const auto& bloom = CanvasCamera::Bloom;
    // Showing needs both the camera and the effect. Hiding needs only the camera, so HDR is
    // switched off even when there is no bloom to disable.
    if (!camera || (show && !bloom)) return;
    camera->hasHdr = show;
    if (!bloom) return;
    if (show) {
        bloom->threshold = 0.5f;
        bloom->intensity = 0.25f;
        bloom->iterations = 2;
    }
    bloom->SetEnabled(show);
}
} // namespace Game::Cartoon
