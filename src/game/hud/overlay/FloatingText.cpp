/*
 * Styles, fills and animates one floating text built from labels, and colours label meshes by
 * height. InitText binds the fixed labels once. For each use, AllocSingleNum comes first if the
 * style goes character by character, then SetStyle, then Animate in each frame after `time` has
 * been advanced, and at last Release, which makes the object ready for its next use. A delayTime
 * above 0 gives each character a label and an age of its own; otherwise the whole text shares one
 * age.
 */
#include "game/hud/overlay/FloatingText.h"
#include "engine/reflect/Register.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiText.h"
#include "game/assets/AssetCache.h"
#include "game/assets/Pool.h"
#include "game/hud/screen/HudTools.h"
#include "game/ui/widgets/layout/UIDepth.h"
#include "game/ui/widgets/text/TextOutline.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using SFloatInfo = HUD::SFloatInfo;
REGISTER(TextGradient)

constexpr float CurveUnit = 100;               // canvas units
constexpr float FirstCharacterSeconds = 0.01f; // until then a text that comes character by character is hidden
constexpr int FirstLayerEffectOrder = 8;
constexpr int EffectOrdersPerLayer = 2;

// Showing or parking also resets the scale to one, so a scale of its own has to be set after this
// call.
static void ShowOrPark(UiRect& rect, bool show) {
    rect.SetAnchoredPosition(show ? Vec2() : Hud::OutOfSight);
    rect.Object()->SetLocalScale(Vec3::One);
}

// Removes the first character from a text and returns it.
static std::string_view TakeFirst(std::string_view& text) {
    // The difference in size tells how many bytes were taken: if 5 bytes shrink to 2, the first 3
    // are returned. An empty text returns an empty piece, which ends the loop in AllocSingleNum.
    const std::string_view whole = text;
    if (!text.empty()) Text::TakeCharacter(text);
    return whole.substr(0, whole.size() - text.size());
}

void TextGradient::ModifyMesh(UiMesh& mesh) {
    // An empty mesh has to leave here, since minmax needs at least one element.
    if (!IsEnabled() || mesh.vertices.empty()) return;

    const auto heightOf = [](const UiVertex& vertex) { return vertex.position.y; };
    const auto [lowest, highest] = std::ranges::minmax(mesh.vertices, {}, heightOf);
    for (UiVertex& vertex : mesh.vertices) {
        // The range spans the whole mesh, so the gradient runs over the text and not over each
        // character. With heights from 10 to 30, a vertex at 15 has a share of 0.25 and lies a
        // quarter of the way from the bottom colour to the top one.
        const float share = Hud::Share(heightOf(vertex) - heightOf(lowest), heightOf(highest) - heightOf(lowest));
        vertex.color = Lerp(Color(bottomColor), Color(topColor), share);
    }
}

void SFloatInfo::TextInfo::Init(const Ref<UiText>& text, const Ref<Image>& image) {
    const ObjectPtr& label = text->Object();
    hint = text;
    skillImage = image;
    rectTrans = label->Get<UiRect>();
    gradient = label->Get<TextGradient>();
    // Added if missing, because fading uses the group without a null check.
    group = label->GetOrAdd<CanvasGroup>();
    shadow = label->Get<Shadow>();
    outline = label->Get<TextOutline>();
}

void SFloatInfo::TextInfo::SetStyle(const CurveStyle& style) const {
    hint->SetFont(style.font);
    // The colour stays opaque, as fading is left to the group.
    hint->SetColor(style.color.WithAlpha(1));
    hint->SetStyle(style.fontStyle);
    group->alpha = 1;

    if (skillImage) {
        skillImage->SetSprite(style.image);
        skillImage->SetEnabled(static_cast<bool>(style.image));
    }

    if (shadow) {
        shadow->SetEnabled(style.useShadow);
        shadow->SetColor(style.shadowEffectColor);
        shadow->SetOffset(style.shadowEffectDistance);
    }

    if (outline) {
        outline->SetEnabled(style.useOutline);
        outline->OutlineColor = style.outlineEffectColor;
        outline->OutlineDistance = style.outlineEffectDistance;
    }

    if (gradient) {
        gradient->SetEnabled(style.bSetTextColor);
        gradient->SetTopColor(style.topColor);
        gradient->SetBottomColor(style.bottomColor);
    }
}

void SFloatInfo::TextInfo::SetActive(bool show) {
    isShown = show;
    ShowOrPark(*rectTrans, show);
}

void SFloatInfo::TextInfo::Write(std::string_view text) {
    hint->SetText(std::string(text));
    SetActive(!text.empty());
}

void SFloatInfo::TextInfo::UpdateTextEffectAlpha(float alpha) const {
    group->alpha = alpha; // a new colour would lay the text out anew in every frame
    if (outline && outline->IsEnabled()) outline->OutlineColor.a = alpha;
}

void SFloatInfo::InitText(const ObjectPtr& root) {
    // The three fixed labels share this one picture.
    const auto image = Hud::OptionalPart<Image>(root, "Image");
    anchor = root->Get<UiRect>();
    first.Init(Hud::Part<UiText>(root, "First"), image);
    other.Init(Hud::Part<UiText>(root, "Other"), image);
    middle.Init(Hud::Part<UiText>(root, "Middle"), image);
    singleList = root->Child("List");
    horizontalLayout = Hud::OptionalPart<HorizontalLayout>(root, "List");
}

// Expects `singles` to be empty, as Release leaves it. SetMsg later deals the characters out to
// these labels in order, so both need the same message.
void SFloatInfo::AllocSingleNum(std::string_view msg, Pool& pool) {
    if (!singleList) return;

    while (!TakeFirst(msg).empty()) {
        const ObjectPtr label = pool.Spawn();
        Hud::Attach(label, singleList);
        singles.emplace_back().Init(label->Get<UiText>(), nullptr);
    }
    // Only the front label carries the picture; the others got null and skip it in SetStyle.
    if (!singles.empty()) singles.front().skillImage = first.skillImage;
}

void SFloatInfo::SetStyle(const StylePtr& newStyle, std::string_view msg) {
    style = newStyle;
    updateCount = 0;
    for (const TextInfo* part : {&first, &other, &middle}) part->SetStyle(*style);
    for (const TextInfo& single : singles) single.SetStyle(*style);
    if (horizontalLayout) horizontalLayout->SetSpacing(style->numInterval);

    // The message is a path here, so it is kept out of the labels and replaces the style's own
    // effect.
    const bool isEffect = msg == missEffPath;
    SetMsg(isEffect ? "" : msg);
    ShowEffect(isEffect ? missEffPath : style->effectPath);
}

void SFloatInfo::SetMsg(std::string_view msg) {
    // Labels keep their text between uses, and AnimateWhole would bring back an old text left in
    // `other`.
    for (TextInfo* part : {&first, &other, &middle}) part->Write("");

    // The first setting that applies wins: delayTime, then useMiddle, then firstScale. With a
    // firstScale of 1.5, "128" puts "1" into `first` at that scale and "28" into `other`, which
    // stays parked for now.
    if (style->delayTime > 0) {
        for (TextInfo& single : singles) single.Write(TakeFirst(msg));
    } else if (style->useMiddle) {
        middle.Write(msg);
    } else if (style->firstScale > 0) {
        first.Write(TakeFirst(msg));
        // Has to follow Write, which sets the scale back to one.
        first.hint->Object()->SetLocalScale(Vec3::One * style->firstScale);
        other.hint->SetText(std::string(msg)); // it is placed once the first character has been laid out
    } else {
        first.Write(msg);
    }
}

void SFloatInfo::ShowEffect(const std::string& path) {
    if (path.empty()) return;

    effect = AssetCache::Alloc(path.ends_with(".prefab") ? path : path + ".prefab", AssetType::Effect);
    if (!effect) return;

    Hud::Attach(effect, anchor->Object());
    Utils::setLayer(effect, Layers::UI);
    effect->GetOrAdd<UiRect>();

    // The order falls as the layer rises: layer value 0 gives 8, and 4 gives 0.
    const int order = FirstLayerEffectOrder - EffectOrdersPerLayer * static_cast<int>(style->Order);
    effect->GetOrAdd<UIDepth>()->SetOrder(order, /*ui=*/false, /*overrides=*/false);
}

void SFloatInfo::SetAnchorActive(bool show) const { ShowOrPark(*anchor, show); }

void SFloatInfo::SetSingleListActive(bool show) const {
    if (singleList) singleList->SetLocalPosition({0, show ? 0 : Hud::OutOfSight.y, 0});
}

bool SFloatInfo::Animate() {
    if (style->delayTime <= 0) {
        AnimateWhole();
    } else {
        const bool hasBegun = time >= FirstCharacterSeconds;
        SetAnchorActive(hasBegun);
        // False also keeps the HUD from placing the text, which would move the parked anchor back
        // into sight.
        if (!hasBegun) return false;

        AnimateCharacters();
    }

    if (const auto& image = first.skillImage) image->SetColor(image->Color().WithAlpha(style->alpha.At(LifeShare())));
    ++updateCount;
    return true;
}

void SFloatInfo::AnimateWhole() {
    // Waits for the second update, when the width of `first` can be measured. A width of 40 and an
    // interval of 5 put the rest at 45. SetActive goes first because it moves the label to zero.
    if (updateCount > 0 && !other.isShown && !other.hint->Text().empty()) {
        other.SetActive(true);
        other.rectTrans->SetAnchoredPosition({first.rectTrans->Width() + style->firstInterval, 0});
    }

    const float alpha = style->alpha.At(LifeShare());
    for (const TextInfo* part : {&first, &other, &middle}) part->UpdateTextEffectAlpha(alpha);
    anchor->Object()->SetLocalScale(Vec3::One * (style->scale.At(LifeShare()) * sizeScale));
}

void SFloatInfo::AnimateCharacters() {
    // Each label is younger than the one before by this delay. With a delay of 0.1 at 0.25
    // seconds, the ages are 0.25, 0.15, 0.05 and -0.05, so the fourth character is still hidden.
    // From disappearTime on, the delay is 0 and all characters share the age of the first.
    const float delay = time < style->disappearTime ? style->delayTime : 0;
    float age = time;
    for (const TextInfo& single : singles) {
        const bool hasBegun = age >= 0;
        const float share = age / style->maxTime;
        if (single.gradient) single.gradient->SetEnabled(hasBegun && style->bSetTextColor);
        single.UpdateTextEffectAlpha(hasBegun ? style->alpha.At(share) : 0);
        if (hasBegun) single.hint->Object()->SetLocalScale(Vec3::One * style->scale.At(share));
        age -= delay;
    }

    // Picture and effect belong to the whole text and follow its age without a delay.
    const Vec3 scale = Vec3::One * style->scale.At(LifeShare());
    if (!singles.empty() && first.skillImage) first.skillImage->Object()->SetLocalScale(scale);
    if (effect) effect->SetLocalScale(scale);
}

Vec2 SFloatInfo::Offset() const { return start + Vec2{style->x.At(LifeShare()), style->y.At(LifeShare())} * CurveUnit; }

void SFloatInfo::Release(Pool& singlesPool) {
    if (effect) AssetCache::Free(effect);
    effect = nullptr;
    time = 0;
    SetAnchorActive(false);
    SetSingleListActive(false);
    // AnimateCharacters scales the picture but AnimateWhole does not, so a leftover scale would
    // show in the next text.
    if (first.skillImage) first.skillImage->Object()->SetLocalScale(Vec3::One);

    for (TextInfo& single : singles) {
        // Parked before it goes back, since this pool does not switch its objects off.
        single.SetActive(false);
        singlesPool.Free(single.hint->Object());
    }
    singles.clear();
}
} // namespace Game
