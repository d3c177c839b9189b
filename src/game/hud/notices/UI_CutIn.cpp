/*
 * Fills one screen with either a skill's picture in an animated frame or the eye strips of two
 * girls who change places. The static InitCutIn functions open the screen through Lua and then
 * reach the component through `ins`, which Created sets. Init and InitSwitchGirl each switch on
 * their own half and switch off the other, and the two frame handlers look at those switches to
 * know what to move. While a cut-in runs, positions and alpha are copied from animated objects to
 * the pictures.
 */
#include "game/hud/notices/UI_CutIn.h"
#include "core/Lua.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "game/assets/AssetCache.h"
#include "game/config/records/Features.h"
#include "game/config/records/Skills.h"
#include "game/hud/screen/HudTools.h"
#include "game/items/kinds/CharacterCard.h"

namespace Game {
using namespace Engine;
using Hud::Part;
REGISTER(UI_CutIn)

constexpr int SkillSeconds = 3;
constexpr float SwitchSeconds = 1.5f;

// In texels: a card's picture, and the strip around the girl's eyes that a switch shows.
constexpr Vec2 CardSize{720, 1280};
constexpr Vec2 StripSize{400, 90};

static Ref<Texture> LoadPicture(const std::string& path) {
    return AssetCache::LoadObject<Texture>(path, AssetCache::ObjectRef::Always);
}

static void Place(UiRect& rect, Vec2 position, Vec3 scale, bool isMirrored) {
    rect.SetAnchoredPosition(position);
    rect.Object()->SetLocalScale(scale);
    // Half a turn about the vertical axis mirrors the picture and leaves its scale alone.
    rect.Object()->SetLocalRotation(Rotation::FromAngles({0, isMirrored ? 180.0f : 0, 0}));
}

static void SetMaterialFloat(const RawImage& image, ValueName name, float value) {
    if (const auto& material = image.Material()) material->SetFloat(name, value);
}

void UI_CutIn::Created() {
    cutInSkill = Part(Object(), "CutInSkill");
    img = Part<RawImage>(imgRectTrans->Object(), "RawImage");

    cutInSwitchGirl = Part(Object(), "CutInSwitchGirl");
    const ObjectPtr mesh = Part(cutInSwitchGirl, "cutni02_mesh");
    animatorSwitchGirl = mesh->Get<Animator>();
    transAlpha = Part(mesh, "FX_alpha");
    leaving.Bind(Part(cutInSwitchGirl, "imgMove/juese1"), Part(mesh, "Point001/Plane004"));
    arriving.Bind(Part(cutInSwitchGirl, "imgMove/juese2"), Part(mesh, "Point002/Plane005"));

    // This needs the images that Bind has just found.
    CopyMaterials();
    ins = this;
}

// The pictures get copies, so values set on them don't end up in the shared materials. A missing
// material is skipped, and its pictures keep what the prefab gave them.
void UI_CutIn::CopyMaterials() {
    const auto masked = Hud::OptionalMaterial("Assets/FastShadow/Materials/ImageMasked_Texture_out.mat");
    const auto second = Hud::OptionalMaterial("Assets/FastShadow/Materials/ImageMasked_Texture_out2.mat");

    if (masked) {
        const auto unmasked = skillMaterial.CopyOf(masked);
        unmasked->SetTexture("_MaskTex", nullptr);
        img->SetMaterial(unmasked);
        if (const auto backdrop = Hud::OptionalPart<RawImage>(imgRectTrans->Object(), "Image"))
            backdrop->SetMaterial(unmasked);
    }

    if (second) {
        // Both pictures need a copy of their own, even from the same source, because each holds
        // the start of its own strip.
        leaving.image->SetMaterial(leaving.material.CopyOf(masked ? masked : second));
        arriving.image->SetMaterial(arriving.material.CopyOf(second));
    }
}

void UI_CutIn::InitCutIn(const GirlSkillExpression* skillExp) {
    // Without a skill the screen isn't even opened.
    if (!skillExp) return;

    Lua::Call("UI.Open", "UI_CutIn", SkillSeconds);
    // `ins` is read only after the call, since opening may be what creates the component.
    if (ins) ins->Init(*skillExp);
}

void UI_CutIn::InitCutIn(const CharacterCard* from, const CharacterCard* to) {
    Lua::Call("UI.Open", "UI_CutIn", SwitchSeconds);
    if (ins) ins->InitSwitchGirl(from, to);
}

void UI_CutIn::Init(const GirlSkillExpression& skillExp) {
    cutInSkill->SetActive(true);
    cutInSwitchGirl->SetActive(false);

    img->SetTexture(LoadPicture(skillExp.ImgPath));
    SetMaterialFloat(*img, "_alpha", 1);
    Place(*imgRectTrans, skillExp.ImgPos, skillExp.ImgSize, skillExp.ImgOerturn);
    Place(*frameRectTrans, skillExp.FramePos, skillExp.FrameSize, skillExp.FrameOverturn);
    if (animator) animator->Play(skillExp.FrameAnimName);
}

void UI_CutIn::InitSwitchGirl(const CharacterCard* from, const CharacterCard* to) {
    cutInSkill->SetActive(false);
    cutInSwitchGirl->SetActive(true);

    leaving.Show(from);
    // The arriving girl's card chooses the animation for both pictures; the state of the leaving
    // one is ignored. If the arriving card has no row, no animation is started here.
    const std::string state = arriving.Show(to);
    if (animatorSwitchGirl && !state.empty()) animatorSwitchGirl->Play(state, /*layer=*/0, /*share=*/0);
}

void UI_CutIn::SwitchPicture::Bind(const ObjectPtr& pictureHolder, const ObjectPtr& meshPoint) {
    holder = pictureHolder;
    point = meshPoint;
    image = Part<RawImage>(holder, "RawImage");
}

std::string UI_CutIn::SwitchPicture::Show(const CharacterCard* card) const {
    const auto row = card ? CutInExpression::GetConfig(*card) : nullptr;
    // Nothing has been touched yet, so a card without a row leaves the earlier picture in place.
    if (!row) return {};

    // The strip is centred on the card, then shifted against the picture's offset. With ImgPos (0,
    // 200) the corner is (160, 595 - 200) = (160, 395). The material takes shares of the card:
    // starts of about 0.22 and 0.31, lengths of about 0.56 and 0.07.
    const Vec2 corner = (CardSize - StripSize) / 2 - row->ImgPos;
    image->SetTexture(LoadPicture(card->TemplateInfo()->PicCard));
    SetMaterialFloat(*image, "_startX", corner.x / CardSize.x);
    SetMaterialFloat(*image, "_startY", corner.y / CardSize.y);
    SetMaterialFloat(*image, "_lenX", StripSize.x / CardSize.x);
    SetMaterialFloat(*image, "_lenY", StripSize.y / CardSize.y);
    Place(image->Rect(), row->ImgPos, {row->ImgSize.x, row->ImgSize.y, 0}, row->ImgOerturn);
    return row->FrameAnimName;
}

void UI_CutIn::Frame() {
    // The frame's point is optional; without it the picture stays where Init put it.
    if (cutInSkill->IsSwitchedOn() && imgParent) imgMove->SetPosition(imgParent->Position());
}

void UI_CutIn::LateFrame() {
    if (!cutInSwitchGirl->IsSwitchedOn()) return;

    for (const SwitchPicture* picture : {&leaving, &arriving}) {
        picture->holder->SetPosition(picture->point->Position());
        // Both pictures read the same x, so they fade together.
        SetMaterialFloat(*picture->image, "_alpha", transAlpha->LocalPosition().x);
    }
}
} // namespace Game
