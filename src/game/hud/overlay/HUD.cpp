/*
 * Floats texts over units and hands calls about bars on to HUD_Hp. Float and UIFloat pick a style
 * and put a request into a ring; each Frame first ages, animates and frees the running texts, then
 * starts up to frameMaxFloat waiting ones. The text objects move between `floats`, which are on
 * the screen, and `queueFloat`, which are free, and keep their pooled objects all the while.
 * Created sets the static references but Started makes the pools, so Float and UIFloat drop what
 * comes in between.
 */
#include "game/hud/overlay/HUD.h"
#include "core/Logger.h"
#include "engine/physics/CharacterMover.h"
#include "engine/random/Random.h"
#include "engine/reflect/Alias.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/Font.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "game/assets/Pool.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/effects/GameQualityManager.h"
#include "game/hud/overlay/FloatingText.h"
#include "game/hud/overlay/HUD_Hp.h"
#include "game/hud/screen/HudTools.h"

namespace Game {
using namespace Engine;
REGISTER(HUD)
REGISTER(HUD::CurveStyle)
[[maybe_unused]] static const bool hasAlias = AddAlias("Game.HUD.FloatType", TypeOf<HUD::FloatType>());

// Holds even where the quality settings allow more.
constexpr int MaxLiveTexts = 100;
constexpr float TextHeight = 1.4f; // metres above its origin
constexpr float WeightOfAll = 100;

// By FloatType.
constexpr HUD::Styles HUD::*StylesOfType[] = {
    &HUD::HealStyle,        &HUD::DamageStyle,      &HUD::RestrainStyle,      &HUD::BeRestrainedStyle,
    &HUD::StrikeStyle,      &HUD::HurtStyle,        &HUD::AbnormalStyle,      &HUD::PlusStyle,
    &HUD::SkillDamageStyle, &HUD::SkillStrikeStyle, &HUD::SkillRestrainStyle, &HUD::SkillBeRestrainStyle,
    &HUD::SeckillStyle,     &HUD::BreakStyle,       &HUD::ShieldStyle,        &HUD::RepairStyle};

// Returns a pool that parks its objects instead of switching them off.
static Ref<Pool> CreateParkingPool(const std::string& name, const Ref<SceneObject>& original) {
    const auto pool = Hud::CreatePool(name, original);
    pool->IsOptimizing = true;
    original->SetActive(true); // copies are as active as their original
    return pool;
}

// Returns how far above a unit's feet its texts start, which for some large units is their middle.
static float StartHeight(const SceneObject& unit) {
    const auto capsule = unit.Get<CharacterMover>();
    const auto& config = DamageConfig::Instance;
    return capsule && config && config->IsUseCenterFloating(unit.Name()) ? capsule->Center().y : 0;
}

// Defined here, where SFloatInfo is complete: the header only declares it, and the unique_ptr
// members need the full type to delete one.
HUD::HUD() = default;
HUD::~HUD() = default;

void HUD::Created() {
    objContent = Hud::Part(Object(), "Content");
    for (std::size_t i = 0; i < layers.size(); ++i)
        layers[i] = Hud::Part(Object(), Text::Format("PnlFloating{0}", i + 1));

    ins = this;
    hp = Object()->GetOrAdd<HUD_Hp>();
}

void HUD::Started() {
    poolFloat = CreateParkingPool("HUD_Floating", floatingInfoTemplate);
    poolSingleNum = CreateParkingPool("HUD_SingleNum", singleNumInfoTemplate);
}

void HUD::Destroyed() {
    Hud::EndPool(poolFloat);
    Hud::EndPool(poolSingleNum);
}

void HUD::Show() {
    if (ins) ins->Object()->SetActive(true);
}

// While this object is inactive, Float and UIFloat drop their texts. HideContent leaves it active,
// so texts are still queued then.
void HUD::Hide() {
    if (ins) ins->Object()->SetActive(false);
}

void HUD::ShowContent() {
    if (ins) ins->objContent->SetActive(true);
}

void HUD::HideContent() {
    if (ins) ins->objContent->SetActive(false);
}

const Ref<Camera>& HUD::MainCamera() {
    if (!mainCamera) mainCamera = Camera::Main();
    return mainCamera;
}

void HUD::CloseRaycastTarget() {
    // Inactive graphics are included, so that parts shown later let pointers through as well.
    for (const auto& graphic : Object()->AllBelow<Graphic>(Include::Inactive)) graphic->takesHits = false;
}

void HUD::Frame() {
    // Forces one fresh lookup in this frame, which later calls to MainCamera share.
    mainCamera = nullptr;
    if (hp) hp->_Update();

    const Hud::Projection projection(anchorFloating, MainCamera());
    // Running texts go first: those that end free their objects for new ones, and a new text keeps
    // age 0 in its first frame.
    UpdateFloats(projection);
    StartPendingFloats(projection);
}

// Floating texts

HUD::StylePtr HUD::GetRandomStyle(const Styles& styles) {
    // With weights 30 and 50, a draw of 20 takes the first style, 60 the second, and 90 none, so
    // that no text appears. Null entries add no weight.
    const float draw = Random::Float(0, WeightOfAll);
    int sum = 0;
    for (const StylePtr& style : styles) {
        if (!style) continue;

        sum += style->weight;
        if (draw <= sum) return style;
    }
    return nullptr;
}

HUD::StylePtr HUD::GetFloatStyle(FloatType type) {
    if (!ins) return nullptr;

    const auto index = static_cast<std::size_t>(type);
    // A type outside the table falls back to the damage styles.
    return GetRandomStyle((*ins).*(index < std::size(StylesOfType) ? StylesOfType[index] : &HUD::DamageStyle));
}

int HUD::GetCurrFloatCount(int& max) {
    const int count = ins ? static_cast<int>(ins->floats.size()) : 0;
    max = std::max(max, count);
    return count;
}

void HUD::Float(const ObjectPtr& trans, FloatType type, std::string_view msg, float size) {
    Queue(trans, type, msg, size, /*isUI=*/false);
}

void HUD::UIFloat(const ObjectPtr& trans, FloatType type, std::string_view msg, float size) {
    Queue(trans, type, msg, size, /*isUI=*/true);
}

void HUD::Queue(const ObjectPtr& trans, FloatType type, std::string_view msg, float size, bool isUI) {
    if (!ins || !ins->Object()->IsActive() || !ins->poolFloat) return;
    if (msg.empty()) {
        Logger::Error("failed to show float, the msg is null.");
        return;
    }

    // Compares enum values, so it depends on the order in which HUDFloatType lists its types.
    // Types outside this range get a size of 1.
    const bool isSized = type >= FloatType::Damage && type <= FloatType::Strike;
    AddFloatQueue(trans, GetFloatStyle(type), msg, isSized ? size : 1, isUI);
}

void HUD::AddFloatQueue(const ObjectPtr& trans, const StylePtr& curve, std::string_view msg, float size, bool isUI) {
    if (!ins) return;
    // A full ring gives up its oldest request to make room. If that one was in slot 10, the first
    // becomes 11 with 49 pending, and the new request goes to (11 + 49) % 50, which is slot 10
    // again.
    if (ins->pendingCount == MaxPendingTexts) ins->TakePending();

    PendingText& text = ins->floatActions[(ins->firstPending + ins->pendingCount) % MaxPendingTexts];
    text.over = trans;
    text.style = curve;
    text.message = msg;
    text.sizeScale = size;
    text.isUI = isUI;
    ++ins->pendingCount;
}

// Needs at least one pending text, as the count is unsigned. The result refers to a slot of the
// ring, so use it before more texts are queued.
const HUD::PendingText& HUD::TakePending() {
    const PendingText& oldest = floatActions[firstPending];
    firstPending = (firstPending + 1) % MaxPendingTexts;
    --pendingCount;
    return oldest;
}

void HUD::UpdateFloats(const Hud::Projection& projection) {
    // Runs backwards because FreeFloat erases the entry: the ones that move down have already been
    // handled.
    for (std::size_t i = floats.size(); i-- > 0;) {
        SFloatInfo& text = *floats[i];
        text.time += Time::Delta();
        // Checked before animating, so the curves are read only at shares below 1.
        if (text.time >= text.style->maxTime)
            FreeFloat(i);
        else if (text.Animate())
            Place(text, projection);
    }
}

void HUD::StartPendingFloats(const Hud::Projection& projection) {
    // A request that DisplayFloat drops still counts towards the limit of the frame.
    for (int started = 0; started < frameMaxFloat && pendingCount > 0; ++started)
        DisplayFloat(TakePending(), projection);
}

void HUD::DisplayFloat(const PendingText& request, const Hud::Projection& projection) {
    // The style is null if the draw hit none.
    if (!request.over || !request.style) return;

    std::unique_ptr<SFloatInfo> text = AllocFloat();
    if (!text) return;

    const CurveStyle& style = *request.style;
    const bool isByCharacter = style.delayTime > 0;
    text->SetSingleListActive(isByCharacter);
    // The labels have to exist before SetStyle writes the characters into them. The miss effect
    // has no text and takes none.
    if (isByCharacter && request.message != missEffPath) text->AllocSingleNum(request.message, *poolSingleNum);
    text->SetStyle(request.style, request.message);

    text->target = request.over;
    text->hight = StartHeight(*request.over);
    text->from = request.over->Position() + Vec3::Up * text->hight;
    text->isUI = request.isUI;
    text->sizeScale = request.sizeScale;
    text->start = style.useRandom ? RandomStart() : Vec2();

    const ObjectPtr& root = text->anchor->Object();
    // An order past the last layer lands on the last one.
    root->SetParent(layers[std::min(static_cast<std::size_t>(style.Order), layers.size() - 1)], Keep::Local);
    // Animate first runs in the next frame, so the text needs its scale and place now.
    root->SetLocalScale(Vec3::One * request.sizeScale);
    Place(*text, projection);
    // Appending keeps the oldest text in front, where AllocFloat looks for the one to give up.
    floats.push_back(std::move(text));
}

Vec2 HUD::RandomStart() const {
    return {Random::Float(floatRect.xMin, floatRect.XMax()), Random::Float(floatRect.yMin, floatRect.YMax())};
}

void HUD::Place(SFloatInfo& text, const Hud::Projection& projection) {
    // `from` already contains the start height, while the branch that follows a target adds it
    // anew. With a start height of 1.2 both begin 2.6 metres above the target's position. A text
    // over the UI keeps to `from` even if its style follows.
    Vec2 origin;
    if (text.isUI)
        origin = projection.OverUi(text.from + Vec3::Up * TextHeight);
    else if (!text.style->followMove)
        origin = projection.OverWorld(text.from + Vec3::Up * TextHeight);
    else if (text.target)
        origin = projection.OverWorld(text.target->Position() + Vec3::Up * (text.hight + TextHeight));

    // The offset is added after projection, so a text drifts equally far on the canvas however
    // distant its unit is.
    text.anchor->SetAnchoredPosition(origin + text.Offset());
}

std::unique_ptr<HUD::SFloatInfo> HUD::AllocFloat() {
    // The limits matter only when no free object is left. With a limit of 20 and 20 live texts,
    // the oldest is cut short and its object reused; with 100 live texts or a limit below 1, the
    // new text is dropped instead.
    if (queueFloat.empty()) {
        const int live = static_cast<int>(floats.size());
        const int limit = GameQualityManager::ActiveFloatTextLimit();
        if (live >= MaxLiveTexts || limit < 1) return nullptr;

        if (live < limit) {
            queueFloat.push_back(std::make_unique<SFloatInfo>());
            queueFloat.back()->InitText(poolFloat->Spawn());
        } else {
            FreeFloat(0);
        }
    }

    std::unique_ptr<SFloatInfo> text = std::move(queueFloat.back());
    queueFloat.pop_back();
    return text;
}

void HUD::FreeFloat(std::size_t index) {
    // Gives back the effect and the character labels before the object waits in `queueFloat`, so a
    // free text holds neither.
    floats[index]->Release(*poolSingleNum);
    queueFloat.push_back(std::move(floats[index]));
    floats.erase(floats.begin() + index);
}

// Bars

void HUD::RegisterMonster(const ObjectPtr& trans, int id, int currLayer, int layerCount, const std::string& icon,
                          float offset, bool HasBreak) {
    // `hp` is static, so the calls for bars go straight to it without `ins`, and do nothing while
    // it is null.
    if (hp) hp->RegisterMonster(trans, id, currLayer, layerCount, icon, offset, HasBreak);
}

void HUD::ChangeIcon(int id, const std::string& icon, const std::string& effPath) {
    if (hp) hp->ChangeIcon(id, icon, effPath);
}

void HUD::UpdateMonsterHp(int id, float rate, int currLayer, int maxLayer, float mpRate) {
    if (hp) hp->UpdateMonsterHp(id, rate, currLayer, maxLayer, mpRate);
}

void HUD::UpdateMonsterSkills(int id, const std::vector<int>& skills) {
    if (hp) hp->UpdateMonsterSkills(id, skills);
}

void HUD::RemoveMonster(int id) {
    if (hp) hp->RemoveMonster(id);
}

void HUD::SetBossHpActive(bool active, int layer, const std::string& iconPath, int layerCount,
                          const std::string& iconHead, const std::string& bossName) {
    if (hp) hp->SetBossHpActive(active, layer, iconPath, layerCount, iconHead, bossName);
}

void HUD::ChangeBossIcon(const std::string& icon, const std::string& effPath) {
    if (hp) hp->ChangeBossIcon(icon, effPath);
}

void HUD::UpdateBossHp(float f, int currLayer, int maxLayer, float mp, bool infiniteHp) {
    if (hp) hp->UpdateBossHp(f, currLayer, maxLayer, mp, infiniteHp);
}
} // namespace Game
