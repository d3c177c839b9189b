#include "game/config/records/Items.h"
#include "engine/reflect/Register.h"
#include "game/combat/skills/SkillRecords.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/ContentNames.h"
#include "game/items/catalogue/ItemMgr.h"

REGISTER(Game::ItemBaseInfo, Game::EquipItemBaseInfo, Game::CharacterCardItemBaseInfo, Game::WeaponItemBaseInfo,
         Game::RuneTemplateInfo, Game::RuneSkillInfo, Game::RuneSuitInfo, Game::OriginalTemplateInfo,
         Game::WeaponPartsAffix, Game::CardRefit, Game::ItemExpInfo, Game::ItemRarityExpInfo, Game::CardBreakEffect,
         Game::OfflineEquip, Game::OfflineTeam, Game::PlayerCfg, Game::GDPLItem, Game::SkillDesc,
         Game::UIDetalAttribute, Game::EquipAttribute, Game::EquipAttributeName, emRoleType)

// What the tables name.
namespace {
using Engine::TypeOf;
using Game::ContentNames, Game::ContentTable, Game::Names;

// What a girl of the player's needs beside her card.
constexpr Names Animators = Names::File("Resources/Prefabs/Character/Player/AnimatorController/Player_Body/{0}");
constexpr Names Portraits = Names::File("Resources/Textures/Npc/{0}");
constexpr Names Girl[] = {
    Names::Girl,
    Names::Row("Feature/GirlDefaultFeature.txt"),
    Names::Row("Feature/ExpressionPathList.txt"),
    Names::Row("NCafe/NCafeRes.txt", "Name").As("CafeGirl{0}"),
    Names::Row("Live2D/2d_animation.txt", "").As("{0}_3009"),
    Animators.As("NCafeGirl{0:D2}_Animator"),
    Animators.As("Win_Girl{0:D2}"),
    Portraits.As("icon_girl_{0:D2}"),
    Portraits.As("icon_girl_{0:D2}_hurt"),
    Portraits.As("icon_n_girl{0}"),
    Names::Sprite.As("UI/UI_FightNpc/icon_girl_{0:D2}.png"),
    Names::Sprite.As("UI/UI_FightNpc/icon_girl_{0:D2}_hurt.png"),
};
constexpr Names ItemText = Names::Text("item.{0}");

const ContentNames squad("Setting/team.txt", "Detail", "", Girl);
const ContentNames drawnGirls("Setting/Gacha/CardPool.txt", "GDPLN", R"(^1-(\d+)-)", Girl);

const ContentNames items("Setting/Item/ItemList.txt", {{"IconId", Names::Sprite}, {"DescriptionIndex", ItemText}});
const ContentNames runes("Setting/Item/Rune.txt", {{"IconId", Names::Sprite},
                                                   {"DescriptionIndex", ItemText},
                                                   {"suit", Names::Row("Item/RuneSuit.txt", "suit")}});
const ContentNames runeSuits("Setting/Item/RuneSuit.txt", {{"main_skill1", Names::Skill}});
const ContentNames parts("Setting/Item/PartsAffix.txt", {{"Skills", Names::Skill}});
const ContentNames refits("Setting/Item/CardRefit.txt", {{"Genre-Detail-Particular-Level", Names::Item},
                                                         {"RefitSkill1", Names::Skill, R"(,(\d+)$)"}});
const ContentNames firstItems("Setting/start_items.txt",
                              {{"Genre-Detail-Particular-Level", Names::Item}, {"Count", Names::Between(1, 1e9)}});
const ContentNames firstMails("Setting/start_mails.txt", {{"Mail", Names::Text("{0}.sender"), "", /*isNeeded=*/true},
                                                          {"Mail", Names::Text("{0}.title")},
                                                          {"Mail", Names::Text("{0}.text")},
                                                          {"Genre-Detail-Particular-Level", Names::Item, "([1-9].*)"}});
const ContentNames weapons("Setting/Item/Weapon.txt", {{"SKills", Names::Skill},
                                                       {"PassiveSkill1", Names::Skill},
                                                       {"IconId", Names::Sprite},
                                                       {"SocketModel1", Names::Model},
                                                       {"DescriptionIndex", ItemText},
                                                       {"PreviewPrefab", Names::Prefab},
                                                       {"Genre-Detail-Particular-Level",
                                                        Names::File("Resources/Preload/WeaponResource/Weapon{0}")}});
const ContentNeeds shots("Setting/Item/Weapon.txt", "SKills");
const ContentNames cards("Setting/Item/CharacterCard.txt",
                         {{"TacticalSkill", Names::Skill},
                          {"PassiveSkill1", Names::Skill},
                          {"DescriptionIndex", ItemText},
                          {"Genre-Detail-Particular-Level", Names::File("Resources/Preload/GirlResource/Girl{0}")}});
const ContentTable firstSquad("team.txt", &TypeOf<Game::OfflineTeam>, "", /*headerRows=*/1);
const ContentTable levels("Player/PlayerExp.txt", &TypeOf<Game::PlayerCfg>, "Level");
const ContentNames team("Setting/team.txt", {{"Genre-Detail-Particular-Level", Names::Item},
                                             {"Weapon", Names::Item},
                                             {"TacticalSkill", Names::Skill},
                                             {"PassiveSkill1", Names::Skill}});
} // namespace

namespace Game {
using namespace Engine;

namespace {
std::string CommonIcon(std::string_view name) {
    return Text::Format("UI/Dynamic/UI_CommonD/commonD_icon_{0}.png", name);
}

std::vector<int> ParseBracketedList(std::string text) {
    std::erase_if(text, [](char c) { return c == '[' || c == ']'; });
    std::vector<int> numbers;
    for (const std::string& piece : Text::Split(text, ",")) numbers.push_back(Text::Try<int>(piece).value_or(0));
    return numbers;
}

// Returns the value of a type that is counted from 1, or -1.
int OfType(int type, std::initializer_list<int> values) {
    return type >= 1 && type <= std::ssize(values) ? values.begin()[type - 1] : -1;
}
} // namespace

std::uint64_t ItemBaseInfo::TemplateId() const { return ItemMgr::GetTemplateId(Genre, Detail, Particular, Level); }

std::string ItemBaseInfo::StrID() const { return Text::Format("{0}-{1}-{2}-{3}", Genre, Detail, Particular, Level); }

std::string ItemBaseInfo::Name() const { return Localization::Get(Text::Format("item.{0}", DescriptionIndex)); }

std::string ItemBaseInfo::Intro() const { return Localization::Get(Text::Format("item.{0}.desc", DescriptionIndex)); }

std::string EquipItemBaseInfo::IconAttributeType() const {
    switch (AttributeType) {
    case emAttributeType::Machine:
        return CommonIcon("mech");
    case emAttributeType::Ghost:
        return CommonIcon("psi");
    case emAttributeType::WhitePlayer:
    case emAttributeType::WhiteNpc:
        return CommonIcon("white");
    case emAttributeType::BlackPlayer:
    case emAttributeType::BlackNpc:
        return CommonIcon("black");
    default:
        return CommonIcon("bio");
    }
}

std::string EquipItemBaseInfo::GetWeaponTypeIcon(int weaponType) const {
    switch (static_cast<emWeaponType>(weaponType)) {
    case emWeaponType::BQ:
        return CommonIcon("AR");
    case emWeaponType::SDQ:
        return CommonIcon("SG");
    case emWeaponType::JJQ:
        return CommonIcon("SR");
    case emWeaponType::TSL:
        return CommonIcon("FT");
    default:
        return CommonIcon("HG");
    }
}

std::string CharacterCardItemBaseInfo::Desc() const { return Localization::Get(Text::Format("item.{0}", CardDesc)); }

std::string CharacterCardItemBaseInfo::GetClothName() const { return Localization::Get(ClothName); }

std::vector<int> OriginalTemplateInfo::baseAttribute1() const { return ParseBracketedList(BaseAttribute1); }

std::vector<int> OriginalTemplateInfo::baseAttribute2() const { return ParseBracketedList(BaseAttribute2); }

std::vector<int> OriginalTemplateInfo::baseAttribute3() const { return ParseBracketedList(BaseAttribute3); }

void RuneSuitInfo::AddSkillInfo(std::vector<SkillInfo>& list, int count) const {
    if (count < memberCount) return;
    for (const int skill : {main_skill1, main_skill2, main_skill3})
        if (skill > 0) list.emplace_back(skill, 1);
}

int WeaponPartsAffix::GetSkillLevel(int point) const {
    int level = 1;
    for (const auto* range : {&LevelPoint1, &LevelPoint2, &LevelPoint3, &LevelPoint4}) {
        if (range->size() == 2 && range->front() <= point && point <= range->back()) return level;
        ++level;
    }
    return 0;
}

int WeaponPartsAffix::GetMaxLevel() const {
    int level = 0;
    for (const auto* range : {&LevelPoint1, &LevelPoint2, &LevelPoint3, &LevelPoint4}) {
        if (range->size() < 2) break;
        ++level;
    }
    return level;
}

std::vector<std::vector<int>> CardRefit::RefitSkills() const {
    return {RefitSkill1, RefitSkill2, RefitSkill3, RefitSkill4, RefitSkill5};
}

int ItemExpInfo::GetNeedExp(int type) const { return OfType(type, {NeedExp1, NeedExp2, NeedExp3, NeedExp4, NeedExp5}); }

int ItemExpInfo::GetSumExp(int type) const { return OfType(type, {SumExp1, SumExp2, SumExp3, SumExp4, SumExp5}); }

int ItemRarityExpInfo::GetNeedExp(int type) const {
    return OfType(type, {NeedExp1, NeedExp2, NeedExp3, NeedExp4, NeedExp5, NeedExp6});
}

int CardBreakEffect::GetEffect(int time, int type) const {
    const std::array effects{&Effect1, &Effect2, &Effect3, &Effect4, &Effect5};
    if (time < 1 || time > std::ssize(effects)) return 0;

    const std::vector<int>& effect = *effects[time - 1];
    return type >= 0 && type < std::ssize(effect) ? effect[type] : 0;
}
} // namespace Game
