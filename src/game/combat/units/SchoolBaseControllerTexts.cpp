// The texts that float up from a unit: what they say, how they look, who sees them and how often.
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/config/records/Skills.h"
#include "game/config/settings/Localization.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/overlay/HUD.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"

using namespace Engine;
using namespace Game;
using Online::emRoomType;
using Online::FightConfig;

namespace {
// How long one skill must wait before it can raise the same text over the same unit again.
constexpr float SkillTextPauseSeconds = 1;
constexpr int MapWithoutRestraint = 999; // the first tutorial level

// The kinds of damage over time, from 1 on, as the keys of their texts name them.
constexpr std::array<std::string_view, 5> DotNames{"Bleeding", "Burning", "Poisoning", "hpdmg", "shielddmg"};

// A damage number's style for each kind of hit, for weapons and for skills that want their own.
struct Styles {
    HUDFloatType plain;
    HUDFloatType ofSkill;
};

constexpr Styles Neutral{HUDFloatType::Damage, HUDFloatType::SkillDamage};
constexpr Styles Restraining{HUDFloatType::Restrain, HUDFloatType::SkillRestrain};
constexpr Styles Restrained{HUDFloatType::BeRestrained, HUDFloatType::SkillBeRestrain};
constexpr Styles Critical{HUDFloatType::Strike, HUDFloatType::SkillStrike};

// Coarser than emAtcResult, so that the style, the wording and the sign of a damage text all rest
// on one grouping.
enum class HitKind { Plain, Critical, PlainOnShield, CriticalOnShield, Deadly, Other };

// Damage over time counts as a plain or critical hit like direct damage. A result not listed here
// becomes Other, which takes the basic damage style over most units and loses its minus sign over
// a girl.
HitKind KindOf(emAtcResult result) {
    using enum emAtcResult;
    switch (result) {
    case Hit:
    case Dot:
    case DotPenetrate:
    case Dot_Bleeding:
    case Dot_Burning:
    case Dot_Poisoning:
    case Dot_Pollute:
    case Dot_Emp:
        return HitKind::Plain;
    case Crit:
    case DotCrit:
    case DotPenetrateCrit:
    case NewDotCrit:
        return HitKind::Critical;
    case Shield_Hit:
    case Shield_Dot:
        return HitKind::PlainOnShield;
    case Shield_Crit:
        return HitKind::CriticalOnShield;
    case Deadly:
        return HitKind::Deadly;
    default:
        return HitKind::Other;
    }
}

Styles RestraintStyles(const DamageCompent* launcher, const DamageCompent& victim) {
    if (!launcher || Map::id() == MapWithoutRestraint) return Neutral;

    // The sign of the rate decides: 0.25 gives Restraining, -0.25 gives Restrained and exactly 0
    // gives Neutral.
    const float rate = DamageConfig::Instance->GetDamageRate(launcher->myAttributeType, victim.myAttributeType);
    if (rate == 0) return Neutral;
    return rate > 0 ? Restraining : Restrained;
}

// Returns the style of a damage number over any unit but a girl.
HUDFloatType StyleOf(const OnTakeDamageInfo& info, const DamageCompent& victim, bool isSkillFloat) {
    // A skill's own style also needs a launcher; without one, even a skill flagged for it gets the
    // plain style.
    const auto choose = [&](Styles styles) { return isSkillFloat && info.Launcher ? styles.ofSkill : styles.plain; };
    switch (KindOf(info.Result)) {
    case HitKind::Plain:
        // Only plain hits show whether one attribute restrains the other. A critical hit looks the
        // same either way.
        return choose(RestraintStyles(SchoolBaseController::GetDamageCom(info.Launcher), victim));
    case HitKind::Critical:
        return choose(Critical);
    case HitKind::CriticalOnShield:
        return HUDFloatType::Strike;
    case HitKind::Deadly:
        return HUDFloatType::Seckill;
    default:
        // Plain hits on a shield end here together with Other.
        return HUDFloatType::Damage;
    }
}

// Damage to either health or shield is enough for a text. Self-harm is hidden over enemies, and an
// Unvalid result shows only over the player camp.
bool HasDamageText(const OnTakeDamageInfo& info, ECharacterCamp camp) {
    if (info.Damage <= 0 && info.ShieldDamage <= 0) return false;
    if (info.Result == emAtcResult::Selfharm) return camp != ECharacterCamp::ECP_Enemy;
    return info.Result != emAtcResult::Unvalid || camp == ECharacterCamp::ECP_Player;
}

// Returns true if this client shows what a girl does to the unit.
bool ShowsTextsOf(const SchoolPlayerController& launcher, const DamageCompent& unit) {
    if (!FightConfig::IsOnline()) return true;

    switch (FightConfig::RoomType) {
    case emRoomType::Type3P3C:
    case emRoomType::TypeSurvival:
        return true;
    case emRoomType::Type3P9C:
        return launcher.InLocalTeam();
    case emRoomType::TypeTeam:
    case emRoomType::TypeTeamOccupy: {
        const auto local = TeamFighting::GetLocalTeam();
        // In team rooms it is enough that either side belongs to the local team, so a player sees
        // both what her squad deals and what other girls do to it.
        return local && (launcher.Team() == local || unit.team.lock() == local);
    }
    default:
        // A room type without a case above is logged and shows no texts, so a new type needs its
        // own case.
        Logger::Error("尚未处理的房间跳字逻辑:{0}", FightConfig::RoomType);
        return false;
    }
}

// Good news over friends is bad news over enemies.
HUDFloatType NoticeStyle(const SchoolBaseController& unit) {
    // Besides players' units, hostages count as friends.
    const bool isFriend = unit.PlayerController || unit.CharacterCamp() == ECharacterCamp::ECP_Hostage;
    return isFriend ? HUDFloatType::Plus : HUDFloatType::Abnormal;
}

std::string LocalText(const std::string& key) { return Localization::Get("ui." + key); }

// Shows the text "ui.<key>", unless that skill has just caused it.
void ShowOncePerSkill(SchoolBaseController& unit, const std::string& key, int skillId,
                      HUDFloatType style = HUDFloatType::Plus, const Ref<SchoolBaseController>& launcher = {}) {
    // Passing the test already starts the pause, even if ShowFloatingMsg then decides to show
    // nothing.
    if (unit.CheckFloatingCDbySkill(skillId, key)) unit.ShowFloatingMsg(LocalText(key), style, launcher);
}

// Returns nothing for an unknown kind.
std::optional<std::string> DotKey(std::string_view prefix, int dotKind) {
    // Kinds count from 1 and the array from 0: kind 1 with the prefix "DOT_" gives "DOT_Bleeding",
    // kind 5 is the last, and 0 or 6 give nothing.
    if (dotKind < 1 || dotKind > std::ssize(DotNames)) return std::nullopt;
    return std::string(prefix).append(DotNames[static_cast<std::size_t>(dotKind - 1)]);
}
} // namespace

// All texts of a unit end up here. The server and destructible units show none, and templates on
// the ignore list are silent only if AI controls them. After that, a girl as launcher leaves the
// choice to ShowsTextsOf; in other cases the squad rule further down decides.
void SchoolBaseController::ShowFloatingMsg(const std::string& text, HUDFloatType type, const UnitRef& launcher) {
    if (FightConfig::IsServer() || IsDestructible()) return;
    if (DamageConfig::Instance->IsIgnoreFloatingID(TemplateId) && dynamic_cast<SchoolAIController*>(this)) return;

    if (launcher && launcher->PlayerController) {
        // Only this branch uses floatingSize, and it takes whatever AddDamageFloatingInfo last
        // stored there.
        if (ShowsTextsOf(*launcher->PlayerController, *damageCom)) HUD::Float(Object(), type, text, floatingSize);
        return;
    }

    // With three full squads on the field, each player sees only what monsters do to her own.
    const bool isStranger = PlayerController && !PlayerController->InLocalTeam();
    if (isStranger && FightConfig::RoomType == emRoomType::Type3P9C && launcher.As<SchoolAIController>()) return;
    HUD::Float(Object(), type, text);
}

void SchoolBaseController::AddDamageFloatingInfo(const OnTakeDamageInfo& info) {
    if (!damageCom || !HasDamageText(info, CharacterCamp())) return;

    const DamageConfig& config = *DamageConfig::Instance;
    const auto skill = config.GetSkillBaseInfo(info.SkillId);
    const bool isWeapon = skill && skill->SourceType == emSkillSourceType::emKSKILL_SOURCE_WEAPONMAIN;
    // Must be set before the ShowFloatingMsg calls below, which read it. Only hits of a main
    // weapon have a size by weapon type; everything else uses 1.
    floatingSize = isWeapon ? config.GetFloatingSize(static_cast<int>(info.weaponType)) : 1;

    const HitKind kind = KindOf(info.Result);
    const std::string damage = kind == HitKind::Deadly ? LocalText("Deadly") : std::to_string(info.Damage);
    if (!PlayerController) {
        // Any unit but a girl gets a single text, whose style carries the kind of hit.
        ShowFloatingMsg(damage, StyleOf(info, *damageCom, skill && skill->IsSkillFloat == 1), info.Launcher);
        return;
    }

    // The deadly text is a word, so it takes no minus sign.
    const std::string sign = kind == HitKind::Deadly || kind == HitKind::Other ? "" : "-";
    // A girl can get two texts from one hit: 30 shield damage and 20 damage show as "-30" in the
    // shield style and "-20" in the hurt style.
    if (info.ShieldDamage > 0)
        ShowFloatingMsg(sign + std::to_string(info.ShieldDamage), HUDFloatType::ShieldHurt, info.Launcher);
    if (info.Damage > 0) ShowFloatingMsg(sign + damage, HUDFloatType::Hurt, info.Launcher);
}

void SchoolBaseController::AddMissFloatingInfo(const UnitRef& launcher) {
    // The same string serves as cooldown key and as text, and does not go through LocalText.
    if (CheckFloatingMsgCD(HUD::missEffPath, DamageConfig::Instance->MissFloatingCD))
        ShowFloatingMsg(HUD::missEffPath, NoticeStyle(*this), launcher);
}

// Has no cooldown, so every call asks for a text, unlike the variant for a special state below.
void SchoolBaseController::AddIgnoreFloatingInfo(const UnitRef& launcher) {
    ShowFloatingMsg(LocalText("IgnoreSpst"), HUDFloatType::Abnormal, launcher);
}

void SchoolBaseController::AddIgnoreSpstFloatingInfo(const UnitRef&, emSpecialState state) {
    // The state is part of the cooldown key but not of the text, so ignoring two different states
    // in a row shows the same words twice.
    if (CheckFloatingMsgCD("IgnoreSpst" + Text::Of(state), DamageConfig::Instance->IgnoreSpstFloatingCD))
        ShowFloatingMsg(LocalText("IgnoreSpst"), HUDFloatType::Plus);
}

void SchoolBaseController::AddSpstFloatingInfo(const UnitRef& launcher, emSpecialState state, int skillId) {
    // The pause is kept for each skill, so two skills that cause the same state can both show it.
    ShowOncePerSkill(*this, "Spst" + Text::Of(state), skillId, HUDFloatType::Abnormal, launcher);
}

void SchoolBaseController::ResistSpstFloatingInfo(const UnitRef&, emSpecialState state, int skillId) {
    // The launcher is not passed on, here and in the immune variant, so the room rules for
    // launchers do not filter these texts.
    ShowOncePerSkill(*this, "ResistSpst" + Text::Of(state), skillId);
}

void SchoolBaseController::ImmuneSpstFloatingInfo(const UnitRef&, emSpecialState state, int skillId) {
    ShowOncePerSkill(*this, "ImmuneSpst" + Text::Of(state), skillId);
}

void SchoolBaseController::AddDotFloatingInfo(const UnitRef& launcher, int dotKind, int skillId) {
    // An unknown kind shows nothing and starts no pause.
    if (const auto key = DotKey("DOT_", dotKind))
        ShowOncePerSkill(*this, *key, skillId, HUDFloatType::Abnormal, launcher);
}

void SchoolBaseController::ResistDotFloating(const UnitRef&, int dotKind, int skillId) {
    if (const auto key = DotKey("Resist", dotKind)) ShowOncePerSkill(*this, *key, skillId);
}

void SchoolBaseController::ImmuneDotFloating(const UnitRef&, int dotKind, int skillId) {
    if (const auto key = DotKey("Immune", dotKind)) ShowOncePerSkill(*this, *key, skillId);
}

void SchoolBaseController::AddFloatingWithCD(const UnitRef&, const std::string& key) {
    if (CheckFloatingMsgCD(key, DamageConfig::Instance->OtherFloatingCD))
        ShowFloatingMsg(LocalText(key), NoticeStyle(*this));
}

void SchoolBaseController::AddCastSkillFloating(const std::string& key) {
    if (const std::string text = LocalText(key); !text.empty()) ShowFloatingMsg(text, HUDFloatType::Plus);
}

void SchoolBaseController::ShowBufFloat(int buffId, bool isAdd) {
    const auto skill = DamageConfig::Instance->GetSkillBaseInfo(buffId);
    if (!skill) return;
    const std::string& key = isAdd ? skill->HitFloatingMsg : skill->RemoveFloating;
    // Tested before the lookup, because LocalText would otherwise ask for the bare key "ui.".
    if (key.empty()) return;

    if (const std::string text = LocalText(key); !text.empty()) ShowFloatingMsg(text, skill->FloatType);
}

void SchoolBaseController::SkillReadyFloating() { ShowFloatingMsg(LocalText("SkillReady"), HUDFloatType::Plus); }

// A pass also starts the next pause, so ask only when the text is about to be shown. A pass at 10
// with 2 seconds stores 12; calls are refused up to and including 12.
bool SchoolBaseController::CheckFloatingMsgCD(const std::string& key, float seconds) {
    float& until = DicFloatingCD[key];
    if (Time::Now() <= until) return false;
    until = Time::Now() + seconds;
    return true;
}

// The pause belongs to the text and the skill together: "DOT_Burning" from skill 101 is kept under
// "DOT_Burning101". Here a call at the exact end of the pause passes, unlike in
// CheckFloatingMsgCD.
bool SchoolBaseController::CheckFloatingCDbySkill(int skillId, const std::string& key) {
    float& until = DicFloatingCDbySkill[key + std::to_string(skillId)];
    if (Time::Now() < until) return false;
    until = Time::Now() + SkillTextPauseSeconds;
    return true;
}

void SchoolBaseController::RemoveFromDicFloating(int skillId) {
    const std::string digits = std::to_string(skillId);
    DicFloatingCDbySkill.EraseIf([&](const auto& entry) { return entry.first.ends_with(digits); });
}
