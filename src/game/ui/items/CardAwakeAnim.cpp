/*
 * Puts a card's picture and border on the materials of the awakening models. The caller sets the
 * card and isCard first and then calls Show, which dresses the first model and either dresses the
 * second or switches to the third object. Created must have found the models before that.
 */
#include "game/ui/items/CardAwakeAnim.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "game/assets/AssetCache.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/ui/widgets/Panels.h"

namespace Game {
using namespace Engine;

REGISTER(CardAwakeAnim)

namespace {
// By rarity, from 1.
constexpr const char* Borders[] = {"Card/Border_baise.png", "Card/Border_lanse.png", "Card/Border_zise.png",
                                   "Card/Border_jinse.png"};

constexpr Vec2 WindowPixels{520, 620}; // the part of the picture that a model shows
constexpr int WideShowType = 2;
constexpr Vec2 WidePixels{1200, 720}; // pictures of that type count as this large

Ref<Texture> LoadTexture(const std::string& path) {
    return AssetCache::LoadObject<Texture>(path, AssetCache::ObjectRef::Always);
}

// Rarities outside 1 to 4 give no texture, which takes away the border of a card shown earlier.
Ref<Texture> LoadBorder(int rarity) {
    return rarity >= 1 && rarity <= std::ssize(Borders) ? LoadTexture(Borders[rarity - 1]) : nullptr;
}

void Dress(const Ref<SceneObject>& model, const CharacterCardItemBaseInfo& info) {
    const Ref<Texture> picture = LoadTexture(info.PicCard);
    const Ref<Material> material = model->Get<SkinnedMeshRenderer>()->OwnMaterial();
    // Returns before the first change, so picture and border stay a matching pair.
    if (!picture || !material) return;

    const Vec2 pixels{static_cast<float>(picture->Width()), static_cast<float>(picture->Height())};
    const Vec2 size = info.CardShowType == WideShowType ? WidePixels : pixels;
    const float zoom = info.ScaleNum;
    const Vec2 zoomed{zoom * size.x, zoom * size.y};

    material->SetTexture("_Card_Texture", picture);
    // The scale is the share of the zoomed picture that the window covers, and the offset centres
    // the window before ShowX and ShowY shift it. At 1200 pixels and zoom 1, the width gives 520 /
    // 1200 and (600 - 260) / 1200. A zoom of 2 halves the scale. The zoom is a divisor and must
    // not be 0.
    material->SetScale("_Card_Texture", {WindowPixels.x / size.x / zoom, WindowPixels.y / size.y / zoom});
    material->SetOffset("_Card_Texture", {(zoomed.x * 0.5f - WindowPixels.x / 2 + info.ShowX) / zoomed.x,
                                          (zoomed.y * 0.5f - WindowPixels.y / 2 + info.ShowY) / zoomed.y});
    material->SetTexture("_Border_Texture", LoadBorder(info.Rarity));
}
} // namespace

void CardAwakeAnim::Created() {
    Ins = this;
    Plane1 = Panels::Part(Object(), "Camera/cc_awken_card/Card1/Plane001");
    Plane2 = Panels::Part(Object(), "Camera/cc_awken_card/Card2/Plane001");
    Plane3 = Panels::Part(Object(), "Camera/cc_awken_card/Card3");
}

void CardAwakeAnim::Destroyed() {
    // A newer instance may have taken over Ins already, and the end of an older one must not clear
    // it.
    if (Ins == this) Ins = nullptr;
}

void CardAwakeAnim::Show() {
    if (!card) return;

    Dress(Plane1, *card->TemplateInfo());
    // Switches the whole second card, the parent of its mesh, against the third object.
    Plane2->Parent()->SetActive(isCard);
    Plane3->SetActive(!isCard);
    if (isCard) Dress(Plane2, *card->TemplateInfo());
}
} // namespace Game
