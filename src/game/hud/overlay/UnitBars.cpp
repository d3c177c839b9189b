/*
 * Turns rates and world positions into the look of the bars for girls, helpers, monsters and the
 * boss. The bars over units get a Projection with each update and place themselves by it, while
 * the boss bar stays in its panel. Monster and boss share LayeredBar, whose pictures come from a
 * table common to all bars; until LoadColors has filled it, ShowLayer does nothing. PlayerBar
 * copies its object and destroys the copy, whereas the other bars work on objects handed to them.
 */
#include "game/hud/overlay/UnitBars.h"
#include "engine/render/Material.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiTweens.h"
#include "game/combat/skills/SkillData.h"
#include "game/config/records/Screens.h"
#include "game/config/tables/CsvFile.h"
#include "game/effects/EffectPool.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/overlay/HUD_Hp.h"
#include "game/hud/screen/HudTools.h"
#include "game/ui/widgets/bars/UISlider.h"
#include "game/ui/widgets/layout/UIDepth.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Hud::Part;

constexpr std::string_view HeadBone = "hair_socket";
constexpr float FullHpRate = 0.99f;
constexpr float FadeSeconds = 0.5f;

// In canvas units.
constexpr float PlayerBarWidth = 85;
constexpr Vec2 PlayerBarOffset{0, 35};
constexpr Vec2 AssistTimerOffset{35, 35};
constexpr float AssistStepWidth = 8;

constexpr int IconEffectOrder = 9999;
constexpr float IconEffectSeconds = 1;
constexpr int EndlessFontSize = 50;
// Rates up to this count as empty. Together with layer 0 they mean a unit that has lost nothing
// yet.
constexpr float EmptyRate = 0.001f;

// Looked up by position: layer n is row n - 1, so the table must list its layers in order and
// without gaps.
static std::vector<std::shared_ptr<HUD_HpHpColor>> layerColors; // from layer 1 on

// An empty icon switches the image off. The effect is independent of that and plays whenever it
// has a path.
static void SetIcon(const Ref<Image>& image, const std::string& icon, const std::string& effectPath) {
    Hud::SetPicture(image, icon);
    image->SetEnabled(!icon.empty());
    if (effectPath.empty()) return;

    const auto& place = image->Object();
    const auto effect = EffectPool::Spawn(effectPath, place->Position(), place->Rotation());
    if (!effect) return;

    // As a child of the icon the effect moves with the bar. It goes back to the pool after
    // IconEffectSeconds.
    effect->SetParent(place);
    Utils::setLayer(effect, Layers::UI);
    effect->GetOrAdd<UIDepth>()->SetOrder(IconEffectOrder);
    EffectPool::Free(effect, IconEffectSeconds);
}

// The initializers build on one another, root first and Mask before hpImg, so they depend on the
// order in which the class declares its members. Without a unit or its bone, target is null and
// Update leaves the bar where it is.
PlayerBar::PlayerBar(const ObjectPtr& original, const ObjectPtr& unit)
    : root(Utils::Clone(original, original->Parent(), /*active=*/false)), anchor(root->Get<UiRect>()),
      Mask(Part<UiRect>(root, "Bg/SldHP/Mask/Mask2")), hpImg(Part<Image>(Mask->Object(), "ImgFill")),
      group(root->GetOrAdd<CanvasGroup>()), target(unit ? Utils::SearchHierarchyForBone(unit, HeadBone) : nullptr) {
    // Each bar tints a copy of the material, since values set on a shared one would show on all
    // girls' bars. Without the material, Tint falls back to the colour of the image.
    const auto gradient = Hud::OptionalMaterial("Assets/_Game/AssetBundle/Shaders/Shader_major/UI/UIColorGradual.mat");
    if (gradient) hpImg->SetMaterial(ownMaterial.CopyOf(gradient));
    Tint(1);
}

PlayerBar::~PlayerBar() {
    // The fade's completion calls Hide on this bar, so it has to end before the bar does.
    fade.Kill();
    if (root) Scene::Destroy(root);
}

void PlayerBar::Show() {
    // A fade left running would hide the bar again when it completes, and it may already have
    // lowered alpha.
    fade.Kill();
    group->alpha = 1;
    root->SetActive(true);
}

void PlayerBar::FadeOut() {
    // Can be called every frame: a fade in progress isn't restarted, and a hidden bar stays as it
    // is.
    if (!IsShown() || IsFading()) return;

    fade = UiTween::Fade(group, 0, FadeSeconds).Ease(Ease::OutQuart).OnComplete([this] { Hide(); });
}

void PlayerBar::Hide() {
    root->SetActive(false);
    // Undoes the fade while the bar can't be seen.
    group->alpha = 1;
}

void PlayerBar::Update(float rate, const Hud::Projection& projection) {
    // NaN, as 0 / 0 gives, keeps the last fill and colour, but the bar still follows the girl.
    if (!std::isnan(rate)) {
        // Slides the mask left by the missing share: a rate of 0.6 gives -0.4 * 85 = -34, and a
        // full bar rests at 0.
        Mask->SetAnchoredPosition({(rate - 1) * PlayerBarWidth, 0});
        Tint(rate);
    }
    if (target) anchor->SetAnchoredPosition(projection.OverWorld(target->Position()) + PlayerBarOffset);
}

void PlayerBar::Tint(float rate) {
    const Color color = Hud::HpColor(rate, FullHpRate);
    if (!ownMaterial) {
        hpImg->SetColor(color);
        return;
    }

    // Fetched once, after the constructor has set the copied material. _Start then takes the
    // missing share, 0.4 at a rate of 0.6, and both ends of the gradient get the same colour.
    if (!renderMat) renderMat = hpImg->DrawnMaterial();
    renderMat->SetFloat("_Start", 1 - rate);
    renderMat->SetColor("_StartColor", color);
    renderMat->SetColor("_EndColor", color);
}

AssistTimer::AssistTimer(const ObjectPtr& root, const ObjectPtr& unit, const Ref<TeamMember>& member)
    : anchor(root->Get<UiRect>()), Mask(Part<UiRect>(root, "Bg/SldHP/Mask/ImgFill")),
      target(unit ? Utils::SearchHierarchyForBone(unit, HeadBone) : nullptr), assistMember(member) {
    Hud::Attach(root, root->Parent());
}

void AssistTimer::Update(const Hud::Projection& projection) const {
    const bool isAssisting = assistMember && assistMember->isAssisting;
    // Comes before the return, so that the timer also disappears when the help ends or there is no
    // member.
    Hud::Show(anchor, isAssisting);
    if (!isAssisting) return;

    if (target) anchor->SetAnchoredPosition(projection.OverWorld(target->Position()) + AssistTimerOffset);
    // The mask moves 8 units for each step that Partition returns, so 3 steps make 24.
    Mask->SetAnchoredPosition({AssistStepWidth * HUD_Hp::Partition(assistMember->LeftAssistTimeRate), 0});
}

void LayeredBar::LoadColors() {
    // A table that came out empty is read again at the next call.
    if (!layerColors.empty()) return;

    layerColors = CsvFile::Load<HUD_HpHpColor>("Skill/BossHpColor.txt", /*header=*/2);
    std::erase_if(layerColors, [](const auto& row) { return row->layer == 0; });
}

void LayeredBar::ShowRate(float rate) const {
    slider->SetValue(rate);
    // Without this the edge would remain visible on an empty bar.
    border->SetEnabled(rate > 0);
}

void LayeredBar::ShowLayer(int layer, bool isLast) {
    const int rows = static_cast<int>(layerColors.size());
    if (layer < 1 || layer > rows) return;

    const bool hasNext = !isLast && layer < rows;
    // Set before the early return below, because isLast can change while the layer stays the same.
    next->SetEnabled(hasNext);
    Hud::Show(next, hasNext);
    if (layer == shownLayer) return;

    // Pictures are only set when the layer changes. shownLayer starts at 0, so the first valid
    // layer always sets them, even on a pooled object that still shows an earlier monster's.
    shownLayer = layer;
    Hud::SetPicture(fill, layerColors[layer - 1]->colorPath);
    Hud::SetPicture(border, layerColors[layer - 1]->borderPath);
    // Layer n + 1 is row n. The picture is set even if this is the unit's last layer, since a
    // later call with the same layer returns before this point.
    if (layer < rows) Hud::SetPicture(next, layerColors[layer]->colorPath);
}

MonsterBar::MonsterBar(const ObjectPtr& root, const ObjectPtr& monster, float offset)
    : anchor(root->Get<UiRect>()), transFrom(monster), heightOffset(offset),
      hp{.slider = Part<UISlider>(root, "SldHP/Mask"),
         .fill = Part<Image>(root, "SldHP/Mask/ImgFill"),
         .border = Part<Image>(root, "SldHP/Border"),
         .next = Part<Image>(root, "SldHP/Mask2/Bg")},
      mp(Part<UISlider>(root, "Magazine/Mask")), imgMpBorder(Part<Image>(root, "Magazine/Border")),
      typeIcon(Hud::OptionalPart<Image>(root, "ImgType/Icon")), objSkill(Part(root, "PnlSkillInfo")) {
    // The children are numbered from 1: Skill1 to Skill4.
    for (std::size_t i = 0; i < skills.size(); ++i)
        skills[i] = Part<Image>(objSkill, Text::Format("Skill{0}/Icon", i + 1));

    ShowSkills({});
    hp.ShowRate(1);
    mp->SetValue(1);
    imgMpBorder->SetEnabled(true);
}

const Ref<SceneObject>& MonsterBar::Root() const { return anchor->Object(); }

void MonsterBar::ShowKind(int layer, const std::string& icon, bool hasBreak) {
    hp.ShowLayer(layer, /*isLast=*/false);
    Hud::Show(Root()->Child("Magazine"), hasBreak);

    const bool hasIcon = !icon.empty();
    ChangeIcon(icon, /*effectPath=*/"");
    // The background is an image on the root itself, and not every root needs to have one.
    if (const auto background = Root()->Get<Image>()) background->SetEnabled(hasIcon);
    Hud::Show(Root()->Child("ImgType"), hasIcon);
}

void MonsterBar::ShowHp(float rate, int layer, int lastLayer, float breakRate) {
    // Layer 0 at a rate of 0 is shown as full, while layer 2 at 0 is really empty. ShowLayer
    // ignores layer 0, so the pictures stay as ShowKind set them.
    const bool isUntouched = layer == 0 && rate <= EmptyRate;
    hp.ShowRate(isUntouched ? 1 : rate);
    hp.ShowLayer(layer, layer == lastLayer);
    mp->SetValue(breakRate);
    imgMpBorder->SetEnabled(breakRate > 0);
}

void MonsterBar::ShowSkills(const std::vector<int>& skillIds) const {
    std::size_t used = 0;
    for (const int id : skillIds) {
        const std::string icon = SkillData::GetSkillIcon(id);
        // A skill without an icon takes up no slot, so the icons close ranks from the left. Those
        // beyond the fourth are dropped.
        if (!icon.empty() && used < skills.size()) Hud::SetPicture(skills[used++], icon);
    }

    for (std::size_t i = 0; i < skills.size(); ++i) skills[i]->Object()->Parent()->SetActive(i < used);
    objSkill->SetActive(!skillIds.empty());
}

void MonsterBar::ChangeIcon(const std::string& icon, const std::string& effectPath) const {
    if (typeIcon) SetIcon(typeIcon, icon, effectPath);
}

void MonsterBar::Follow(const Hud::Projection& projection) const {
    // The height is added in the world, before the projection, so the gap on the screen varies
    // with the distance to the camera.
    anchor->SetAnchoredPosition(transFrom ? projection.OverWorld(transFrom->Position() + Vec3::Up * heightOffset)
                                          : Hud::OutOfSight);
}

BossBar::BossBar(const ObjectPtr& panel)
    : objBoss(panel), hp{.slider = Part<UISlider>(panel, "Blood/Mask"),
                         .fill = Part<Image>(panel, "Blood/Mask/Fill"),
                         .border = Part<Image>(panel, "Blood/Border"),
                         .next = Part<Image>(panel, "Blood/Bg")},
      mpSlider(Part<Slider>(panel, "Bar2/Item1/Mask")), imgBossHead(Part<Image>(panel, "HeadBg/Mask/Head")),
      bossNatureIcon(Part<Image>(panel, "ImgNature")), bossName(Part<UiText>(panel, "Text")),
      txtBossLayer(Part<UiText>(panel, "Blood/TxtNum")), txtBossHpSize(txtBossLayer->FontSize()) {
    // The font size was read above because the endless display changes it. The panel stays hidden
    // until SetActive, as Introduce only fills it in.
    SetActive(false);
}

void BossBar::Introduce(int layer, int layerCount, const std::string& natureIcon, const std::string& headIcon,
                        const std::string& name) {
    hp.ShowRate(1);
    hp.ShowLayer(layer, /*isLast=*/false);
    mpSlider->SetValue(1);
    ShowLayersLeft(layerCount);

    Hud::SetPicture(imgBossHead, headIcon);
    Hud::SetPicture(bossNatureIcon, natureIcon);
    imgBossHead->SetEnabled(!headIcon.empty());
    bossNatureIcon->SetEnabled(!natureIcon.empty());
    bossName->SetText(name);
}

void BossBar::ShowHp(float rate, int layer, int lastLayer, float breakRate, bool isEndless) {
    hp.ShowRate(rate);
    hp.ShowLayer(layer, layer == lastLayer);
    mpSlider->SetValue(breakRate);

    // An endless boss has no count of layers, only the sign in its own font size.
    if (isEndless) {
        txtBossLayer->SetText("∞");
        txtBossLayer->SetFontSize(EndlessFontSize);
        return;
    }

    // Layers count upwards as the boss loses them. With lastLayer 5, layer 2 leaves 4; layer 0
    // would give 6 and is cut to 5, and a layer past the last gives 0.
    ShowLayersLeft(std::max(0, std::min(lastLayer - layer + 1, lastLayer)));
    if (layer == 0 && rate <= EmptyRate) hp.slider->SetValue(1); // no layer has been touched yet
}

void BossBar::ShowLayersLeft(int count) const {
    txtBossLayer->SetText(Text::Format("x{0}", count));
    // Brings back the prefab's size after an endless boss.
    txtBossLayer->SetFontSize(txtBossHpSize);
}

void BossBar::ChangeIcon(const std::string& icon, const std::string& effectPath) const {
    // A hidden panel gets neither the icon nor an effect.
    if (objBoss->IsSwitchedOn()) SetIcon(bossNatureIcon, icon, effectPath);
}
} // namespace Game
