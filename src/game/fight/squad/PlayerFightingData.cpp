/*
 * Keeps one girl's record for a fight and turns it into damage rates, a bound unit and a set of
 * model paths. BindController stores the controller, computes the rates and hands the record over,
 * and from then on hit points, healing and the character are reached through that controller. The
 * look is kept in featureInfo: RefreshFeature builds it from the default models, the card's outfit
 * and the weapon, and ChangeWeapon has it rebuilt after a swap. The room server takes outfit
 * models from card templates, while other machines ask the scripts or use the suit an online
 * player chose.
 */
#include "game/fight/squad/PlayerFightingData.h"
#include "core/Lua.h"
#include "engine/reflect/Properties.h"
#include "engine/reflect/Register.h"
#include "game/account/Player.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/config/FeatureManage.h"
#include "game/config/records/Features.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"

namespace Game {
using namespace Engine;
using Online::FightConfig;

namespace {
// Nobody looks at the room server's girls, so all of them get one look.
constexpr int ServerGirl = 2;
constexpr int ServerSuit = 1;

// Returns the factor on the damage of a girl who is weaker than the level. It falls faster in stronger levels.
float SuppressionFactor(float power, float levelPower) {
    // The level's power divided by this is the exponent. A girl of 5000 in a level of 10000 has
    // the strength 5000 / (8500 + 750) = 0.54, and 0.54 to the power of 10000 / 4500 = 2.22 gives
    // about 0.255.
    constexpr float LevelPowerPerExponent = 4500;
    constexpr float MinFactor = 0.05f;
    // If either power is below 1 there is no suppression. Past this line the divisor is at least
    // 1.
    if (power < 1 || levelPower < 1) return 1;

    // A girl at or above the level's power would reach 1 or more here, and the cap keeps her from
    // getting a bonus.
    const float strength = std::min(power / (0.85f * levelPower + 0.15f * power), 1.0f);
    return std::max(Pow(strength, levelPower / LevelPowerPerExponent), MinFactor);
}

std::string ModelPathOrEmpty(int modelId) { return modelId < 1 ? "" : FeatureManage::GetGetModelInfoPathById(modelId); }

std::shared_ptr<ItemSocketInfo> SocketsOf(emEquipType slot) {
    return FeatureManage::GetGirlSocketInfoById(static_cast<int>(slot));
}
} // namespace

template <class Reader>
void PlayerFightingData::DescribeMembers(Reader& d) {
    using Data = PlayerFightingData;
    // Lists what reflection offers under these names. The entries under PROPERTIES are read
    // through their getters, so scripts see them as plain fields.
    MEMBERS(Data, Index, GirlID, GirlLevel, Name, FightIcon, IsPet, IsAssist, IsAssistBegin, IsAssistEnd, IsTeamMember,
            ForceAutoFight, isHide, baseHitPoint, baseDefenceVal, baseWeaponDamage, baseShield, baseMoveSpeed, ZDL,
            attributeType, monsterDamageAddRate, breakDamageAddRate, playerDamageAddRate, AutoAttackRadius,
            AutoAttackRadiusDist)
    MEMBERS(Data, card, mainCard, captainCard, Weapon, tacticalSkill1, tacticalSkill2, PassiveSkills, OtherSkills,
            PassiveSkillId, PassiveSkillType, girlInfo, controller)
    MEMBERS(Data, UpdateDamageRate, ChangeWeapon, AddOrRemoveOtherSkill, AddHPByPer, AddHP, Resurrection,
            RefreshFeature, RefreshBody, GetSuitInfo, GetCardItemInfo)
    PROPERTIES(Data, DisableTeamAttr, RoleLevel, weaponChargeRatio, cardChargeRatio, weaponSkills, bWeaponUseAmmo,
               StrName, character, MaxHp, CurrHp, FeatureInfo)
}

REGISTER(PlayerFightingData)

// In a squad each girl has a controller of her own, and is its first.
int PlayerFightingData::ControllerSlot() const { return TeamFighting::IsOpen ? 0 : Index; }

// The record must already be owned by a shared_ptr, or shared_from_this throws. The rates are set
// before InitGirl, so the unit is set up from a record that already has them.
void PlayerFightingData::BindController(const Ref<SchoolPlayerController>& con) {
    controller = con;
    UpdateDamageRate();
    con->InitGirl(ControllerSlot(), GirlID, RoleLevel(), shared_from_this(), con->Team());
}

void PlayerFightingData::UpdateDamageRate() {
    const float factor = SuppressionFactor(static_cast<float>(ZDL), static_cast<float>(GameMode::BaseZDL));
    playerDamageAddRate = factor;
    breakDamageAddRate = factor;
    // The factor is between 0.05 and 1, so monsters deal her between 1 and 20 times their damage.
    // At 0.255 it is about 3.9 times.
    monsterDamageAddRate = 1 / factor;
}

void PlayerFightingData::SetSkillTeamInfo(const std::shared_ptr<TeamFighting>& fighting) {
    if (tacticalSkill1) tacticalSkill1->team = fighting;
    if (tacticalSkill2) tacticalSkill2->team = fighting;
}

// Needs a bound controller, as does LeavePlaying. Neither tests for one.
void PlayerFightingData::EnterPlaying() {
    controller->CallFriend(ControllerSlot(), shared_from_this());
    controller->RefreshAuraTime(ControllerSlot());
}

void PlayerFightingData::LeavePlaying() {
    controller->RemoveAllEffect();
    if (Weapon) Weapon->LeavePlaying();
}

void PlayerFightingData::ChangeWeapon(const std::shared_ptr<WeaponItem>& item) {
    const auto unit = controller ? controller->DamageCom() : nullptr;
    // Without an item or a bound unit nothing changes, not even the Weapon field.
    if (!item || !unit) return;
    const int cardPassive = mainCard ? mainCard->PassiveSkill1() : 0;
    // The main card's own passive skill stays through a swap. Without a main card the id is 0, so
    // every skill with another id counts as the weapon's.
    const auto comesWithWeapon = [cardPassive](const SkillInfo& skill) { return skill.Id != cardPassive; };

    if (Weapon) Weapon->OnTakeOff(controller);
    // The copy is needed because the list is cut down before the effects are removed. They go in
    // reverse, the last one added first.
    const std::vector<SkillInfo> oldSkills = PassiveSkills;
    std::erase_if(PassiveSkills, comesWithWeapon);
    for (auto skill = oldSkills.rbegin(); skill != oldSkills.rend(); ++skill)
        if (comesWithWeapon(*skill)) unit->RemoveStateSkillEffect(skill->Id, /*isFloating=*/true);

    Weapon = item;
    // RefreshFeature reads Weapon, so it has to follow the assignment. The character's model paths
    // are renewed after that, when the look is up to date.
    RefreshFeature();
    character()->InitModelPath(character()->currModelIndex);
    for (const SkillInfo& skill : Weapon->GetRunePassiveSkills()) {
        PassiveSkills.push_back(skill);
        // A rune skill with the card's id is listed but not started, since the loop above left
        // that skill's effect in place.
        if (comesWithWeapon(skill)) unit->AddSkillState(skill.Id, skill.Level, unit.get());
    }
    Weapon->OnPutOn(controller, /*bReflash=*/true);

    // Only the visible swap is put off for a dead girl. Her skills, her look and the Weapon field
    // have changed by now.
    if (controller->IsDead())
        needChangeWeapon = true;
    else
        character()->ChangeWeapon();
}

// Changes the list alone. No effect is started or stopped on the unit here.
void PlayerFightingData::AddOrRemoveOtherSkill(int id, int level, bool add) {
    const auto isThatSkill = [id](const SkillInfo& skill) { return skill.Id == id; };
    if (!add)
        std::erase_if(OtherSkills, isThatSkill);
    else if (std::ranges::none_of(OtherSkills, isThatSkill))
        OtherSkills.emplace_back(id, level);
}

int PlayerFightingData::RoleLevel() const { return mainCard ? mainCard->Level() : GirlLevel; }

float PlayerFightingData::weaponChargeRatio() const {
    return Weapon ? SchoolTools::Int2Rate(Weapon->TemplateInfo()->SkillChargeRatio) : 0;
}

float PlayerFightingData::cardChargeRatio() const {
    return mainCard ? SchoolTools::Int2Rate(mainCard->TemplateInfo()->SkillChargeRatio) : 0;
}

std::array<int, 2> PlayerFightingData::weaponSkills() const {
    // Without a weapon both ids are 0.
    if (!Weapon) return {};
    return {Weapon->MainSkill(), Weapon->DeputySkill()};
}

std::string PlayerFightingData::StrName() const {
    // A missing card or weapon leaves its half blank, so a girl with neither is called "_".
    return Text::Format("{0}_{1}", mainCard ? mainCard->TemplateInfo()->StrID() : "",
                        Weapon ? Weapon->TemplateInfo()->StrID() : "");
}

Ref<SchoolPlayerCharacter> PlayerFightingData::character() const {
    return controller ? controller->character : nullptr;
}

int PlayerFightingData::MaxHp() const { return controller ? controller->MaxHitPoint() : 0; }

int PlayerFightingData::CurrHp() const { return controller ? controller->CurrHitPoint() : 0; }

void PlayerFightingData::AddHPByPer(int nAddPer) {
    if (controller) controller->AddHPByPer(nAddPer);
}

void PlayerFightingData::AddHP(int nAdd) {
    if (controller) controller->AddHp(nAdd);
}

void PlayerFightingData::Resurrection(int nHpPer) {
    if (controller) controller->Resurrection(nHpPer);
}

// The reference points at the member itself, so a later refresh or weapon swap changes what it
// shows.
const PlayerFightingData::Feature& PlayerFightingData::FeatureInfo() {
    if (!featureInfo) RefreshFeature();
    return *featureInfo;
}

void PlayerFightingData::RefreshFeature() {
    const int girl = FightConfig::IsServer() ? ServerGirl : GirlID;
    const int cardSuit = mainCard ? mainCard->TemplateInfo()->ModelId : 0;
    // The order decides the look: the defaults come first, the outfit writes over them, and the
    // weapon replaces its whole slot at the end. Only an assist girl passes her card's outfit for
    // the defaults.
    featureInfo = FeatureManage::GetDefaultFeature(girl, IsAssist ? cardSuit : 0);

    if (mainCard) {
        mainCardModelId = FightConfig::IsServer() ? ServerSuit : cardSuit;
        // The girl's usual hair is the fallback for an outfit that brings none.
        const auto usual = FeatureManage::GetGirlDefaultFeatureById(girl);
        WearSuit(girl, *mainCardModelId, usual ? usual->HairModel : 0);
    }
    AddItemFeatureInfo(Weapon);
    RefreshBody();
}

void PlayerFightingData::RefreshBody() {
    if (Player::me || FightConfig::IsServer() || !mainCard || !featureInfo) return;
    WearSuit(GirlID, mainCard->TemplateInfo()->ModelId, /*usualHair=*/0);
}

// Needs featureInfo to be filled, since SetFirstSocket writes straight into it.
void PlayerFightingData::WearSuit(int girlId, int suitId, int usualHair) {
    int body = 0;
    int hair = 0;
    int cloak = 0;
    GetSuitInfo(girlId, suitId, body, hair, cloak);
    if (hair <= 0) hair = usualHair;

    // An id of 0 or less keeps the body or hair that is there. The cloak is written in any case,
    // so an outfit without one clears the cloak of the last outfit.
    if (body > 0) SetFirstSocket(emEquipType::Body, ModelPathOrEmpty(body));
    if (hair > 0) SetFirstSocket(emEquipType::Hair, ModelPathOrEmpty(hair));
    SetFirstSocket(emEquipType::Cloak, ModelPathOrEmpty(cloak));
}

void PlayerFightingData::SetFirstSocket(emEquipType slot, const std::string& path) {
    if (const auto sockets = SocketsOf(slot)) (*featureInfo)[slot][sockets->SocketName1] = path;
}

void PlayerFightingData::AddItemFeatureInfo(const std::shared_ptr<EquipItem>& item) {
    if (!item) return;
    // RefreshFeature assigns featureInfo before it calls this method, so this line serves callers
    // who come before the first refresh.
    if (!featureInfo) RefreshFeature();

    // The slot is emptied first, or the old item's models would stay when the new one has no
    // sockets.
    featureInfo->erase(item->GetEquipType());
    const auto sockets = GetItemInfo(*item);
    if (sockets && !sockets->empty()) (*featureInfo)[item->GetEquipType()] = *sockets;
}

std::optional<PlayerFightingData::Sockets> PlayerFightingData::GetItemInfo(const EquipItem& item) const {
    const auto names = SocketsOf(item.GetEquipType());
    if (!names) return std::nullopt;

    Sockets sockets;
    // A socket with a name but no model is kept with an empty path.
    if (!names->SocketName1.empty()) sockets[names->SocketName1] = ModelPathOrEmpty(item.SocketModel1());
    if (!names->SocketName2.empty()) sockets[names->SocketName2] = ModelPathOrEmpty(item.SocketModel2());
    return sockets;
}

void PlayerFightingData::GetSuitInfo(int girlId, int suitId, int& body, int& hair, int& cloak) const {
    if (FightConfig::IsOnlineClient() && pvpSuit) {
        // tuple_cat turns the array into a tuple that tie can take apart. The ids passed in play
        // no part here.
        std::tie(body, hair, cloak) = std::tuple_cat(*pvpSuit);
        return;
    }
    body = GirlBodyModelId(girlId, suitId);
    hair = GirlHairModelId(girlId, suitId);
    cloak = GirlCloakModelId(girlId, suitId);
}

// The scripts know what the player has chosen; the room server takes what the card says.
int PlayerFightingData::SuitModelId(int CharacterCardItemBaseInfo::*model, std::string_view script, int girlId,
                                    int suitId) const {
    // The scripts get the outfit a second time for an assist girl, and 0 for the others.
    if (!FightConfig::IsServer()) return Lua::Call<int>(script, girlId, suitId, IsAssist ? suitId : 0);

    const auto info = GetCardItemInfo(girlId, suitId);
    // An outfit without a card template gives 0, which WearSuit treats as no model.
    return info ? (*info).*model : 0;
}

int PlayerFightingData::GirlBodyModelId(int girlId, int suitId) const {
    return SuitModelId(&CharacterCardItemBaseInfo::BodyModel, "GirlCommon.GirlBodyModelId", girlId, suitId);
}

int PlayerFightingData::GirlHairModelId(int girlId, int suitId) const {
    return SuitModelId(&CharacterCardItemBaseInfo::HairModel, "GirlCommon.GirlHairModelId", girlId, suitId);
}

int PlayerFightingData::GirlCloakModelId(int girlId, int suitId) const {
    return SuitModelId(&CharacterCardItemBaseInfo::CloakModel, "GirlCommon.GirlCloakModelId", girlId, suitId);
}

std::shared_ptr<CharacterCardItemBaseInfo> PlayerFightingData::GetCardItemInfo(int girlId, int suitId) const {
    std::shared_ptr<CharacterCardItemBaseInfo> last;
    // The walk isn't stopped at a match, so each later match replaces the one before.
    ItemMgr::ForeachGrilCardBaseInfo(girlId, [&](std::shared_ptr<CharacterCardItemBaseInfo> info) {
        if (info->ModelId == suitId) last = std::move(info);
    });
    return last;
}
} // namespace Game
