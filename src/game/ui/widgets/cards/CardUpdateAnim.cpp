/*
 * Fills a big card and a row of icon slots with pictures, then starts the animation and effect
 * that belong to the given type. Created finds the parts by name and loads two materials, which
 * PlayAnim needs. For each renderer PutCopy makes a copy of one of them, and the pictures go into
 * that copy. Effects come from the asset cache through AddEffect, which lists them in effs, and
 * Disabled gives them back.
 */
#include "game/ui/widgets/cards/CardUpdateAnim.h"
#include "engine/animation/Animator.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/text/Text.h"
#include "game/assets/AssetCache.h"
#include "game/config/records/Items.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/scripting/LuaUtils.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"

using namespace Engine;

namespace Game {
namespace {
constexpr int MaxIcons = 4;
constexpr float MaxBallScale = 1.4f;
constexpr int WidePictureShowType = 2;
// In pixels.
constexpr Vec2 WidePictureSize{1200, 720};
constexpr Vec2 WindowSize{520, 620};

// By rarity, from 1.
constexpr const char* Borders[] = {"Card/Border_baise.png", "Card/Border_lanse.png", "Card/Border_zise.png",
                                   "Card/Border_jinse.png"};

// Ties one value of PlayAnim's type to the two animator states and the effect that go with it.
struct Presentation {
    int type;
    std::string_view cardState, iconState, effect;
};

constexpr Presentation Presentations[] = {
    {CardUpdateAnim::Enhancement, "ui_cc_awaken_card_qianghua", "ui_cc_qianghua_icon", "E_card_qianghua"},
    {CardUpdateAnim::Breakthrough, "ui_cc_awaken_card_tupo", "ui_cc_tupo_icon", "E_card_tupo"}};

Ref<Material> LoadMaterial(const std::string& name) {
    return AssetCache::LoadObject<Material>("Assets/_Game/AssetBundle/Shaders/Shader_major/" + name,
                                            AssetCache::ObjectRef::Always);
}

// The renderer owns the copy that this returns.
Ref<Material> PutCopy(const Ref<Material>& material, const Ref<Renderer>& renderer) {
    if (!renderer) return nullptr;
    // Putting the loaded material back first makes the copy start from its values, not from those
    // of the previous card. Changes to the copy do not reach the other slots.
    renderer->SetSharedMaterial(material);
    return renderer->OwnMaterial();
}

// Lets the card show a window of its picture.
void ShowWindow(Material& material, const Ref<Texture>& picture, const CharacterCardItemBaseInfo& info) {
    const Vec2 ownSize = Vec2{static_cast<float>(picture->Width()), static_cast<float>(picture->Height())};
    const Vec2 size = (info.CardShowType == WidePictureShowType ? WidePictureSize : ownSize) * info.ScaleNum;
    // A picture or ScaleNum of size 0 would lead to a division by zero below.
    if (size.x == 0 || size.y == 0) return;

    // Centres the window, then shifts it by ShowX and ShowY in pixels of the scaled picture. For
    // 1200 x 720 without a shift the corner is (340, 50), which gives a scale of about (0.43,
    // 0.86) and an offset of about (0.28, 0.07). A larger ScaleNum shows a smaller part of the
    // picture.
    const Vec2 corner = (size - WindowSize) / 2 + Vec2{info.ShowX, info.ShowY};
    material.SetScale("_Card_Texture", {WindowSize.x / size.x, WindowSize.y / size.y});
    material.SetOffset("_Card_Texture", {corner.x / size.x, corner.y / size.y});
}
} // namespace

template <class Reader>
void CardUpdateAnim::DescribeMembers(Reader& d) {
    MEMBERS(CardUpdateAnim, PlayAnim)
}

void CardUpdateAnim::Created() {
    bigCard = Panels::Part(Object(), "ui_cc_qianghuatupo_card_prefab");
    iconRow = Panels::Part(Object(), "ui_cc_qianghuatupo_icon_prefab");
    // This one is looked up from the parent, so it may stand beside the object.
    effParent = Panels::Part(Object()->Parent(), "ShowEftParent");
    cardMaterial = LoadMaterial("qianghuatupo_big_icon.mat");
    iconMaterial = LoadMaterial("qianghuatupo_small_icon.mat");

    // The slots are collected once; PlayAnim shows no more icons than there are slots here.
    Items = iconRow->Children();
    for (const ObjectPtr& slot : Items) slot->SetActive(false);
}

void CardUpdateAnim::PlayAnim(const std::shared_ptr<CharacterCard>& card, int type, int count,
                              const std::vector<Value>& lst) {
    if (!card) return;
    Object()->SetActive(true);
    ShowCard(*card);

    // The smallest number wins: a count of 5 with three paths shows three icons, and a count of 0
    // or less shows none.
    const int icons = std::min({count, MaxIcons, static_cast<int>(lst.size())});
    for (int i = 0; i < std::ssize(Items); ++i) {
        // Hides what an earlier call left in the slot, also where no new icon follows.
        Items[i]->SetActive(false);
        if (i < icons) ShowIcon(Items[i], Text::Of(lst[i]));
    }

    const auto presentation = std::ranges::find(Presentations, type, &Presentation::type);
    // The card and its icons are already filled in at this point, so an unknown type still shows
    // them, at rest.
    if (presentation == std::end(Presentations)) return;
    bigCard->Get<Animator>()->Play(presentation->cardState, 0);
    iconRow->Get<Animator>()->Play(presentation->iconState, 0);
    AddEffect(presentation->effect, effParent);
}

void CardUpdateAnim::ShowCard(const CharacterCard& card) const {
    const Ref<Material> material = PutCopy(cardMaterial, Panels::Part<Renderer>(bigCard, "Plane001"));
    if (!material) return;

    const Ref<Texture> picture = LuaUtils::LoadTexture2D(card.TemplateInfo()->PicCard);
    material->SetTexture("_Card_Texture", picture);
    // Without a picture the texture is cleared, and there is no size to work out a window from.
    if (picture) ShowWindow(*material, picture, *card.TemplateInfo());

    // Rarity 1 takes the first border and 4 the last; 0 or 5 clears the border instead of reading
    // past the table.
    const bool hasBorder = card.Rarity() >= 1 && card.Rarity() <= std::ssize(Borders);
    material->SetTexture("_Border_Texture", hasBorder ? LuaUtils::LoadTexture2D(Borders[card.Rarity() - 1]) : nullptr);
}

void CardUpdateAnim::ShowIcon(const ObjectPtr& slot, const std::string& path) {
    slot->SetActive(true);
    // The renderer sits on the slot's first child. If it is missing, the slot still gets its ball
    // effect.
    if (const Ref<Material> material = PutCopy(iconMaterial, slot->Child(0)->Get<Renderer>())) {
        material->SetMainTexture(LuaUtils::LoadTexture2D(path));
        material->SetFloat("_Border_Switch", 0);
    }
    if (const ObjectPtr ball = AddEffect("E_card_ball", slot))
        ball->SetLocalScale(Vec3::One * Random::Float(1, MaxBallScale));
}

Ref<SceneObject> CardUpdateAnim::AddEffect(std::string_view name, const ObjectPtr& parent) {
    const ObjectPtr effect = AssetCache::Alloc(Text::Format("Particle/other/G4_UI/other/{0}.prefab", name),
                                               AssetType::Effect, Vec3{}, Rotation::Identity);
    // A failed load is not listed, so Disabled has nothing to free for it.
    if (!effect) return nullptr;
    Utils::SetParent(parent, effect, /*bReset=*/true, /*bNotScale=*/false);
    return effs.emplace_back(effect);
}

void CardUpdateAnim::Disabled() {
    // The list is emptied before the effects are freed, so each is given back once. Several
    // PlayAnim calls in a row add to the same list. An effect that has become null is skipped.
    for (const ObjectPtr& effect : std::exchange(effs, {}))
        if (effect) AssetCache::Free(effect);
}
} // namespace Game

REGISTER(Game::CardUpdateAnim)
