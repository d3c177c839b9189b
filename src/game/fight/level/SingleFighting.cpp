// Building the squad's fight data.
#include "game/fight/level/SingleFighting.h"
#include "core/Lua.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/account/PetMgr.h"
#include "game/account/Player.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/NpcDataMgr.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/config/records/Items.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/CsvFile.h"
#include "game/fight/level/AssistData.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/formations/EquipManagerFixedFormation.h"
#include "game/items/formations/EquipSolution.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"

namespace Game {
using namespace Engine;
using Online::FightConfig;
using FightData = std::shared_ptr<PlayerFightingData>;

// Pet/PetConfig.txt by Id
struct PetData {
    int Id = 0;
    std::string PetName; // a text key
    std::string FightIcon;
    std::string Model;
    std::vector<int> WeaponList; // five numbers for each weapon status; the first four are its template
    // Not battle skill ids yet: PetSkills turns each entry into one through the script function
    // `PetLogic.GetSkillID`, while the pet's level is looked up by the entry itself.
    std::vector<int> SkillList;
    std::vector<int> GDPL; // its card; empty when it fights as a monster
    int PetNpcId = 0;
    int PetMonStrength = 0;

    DESCRIBE(PetData, (), Id, PetName, FightIcon, Model, WeaponList, SkillList, GDPL, PetNpcId, PetMonStrength)
};

REGISTER(SingleFighting, PetNpcData, PetData)

std::shared_ptr<SingleFighting> SingleFighting::Ins = std::make_shared<SingleFighting>();

namespace {
constexpr int GirlsInSquad = 3;
constexpr int MaxSquadSize = 6;
constexpr int GirlsInFirstLevel = 2;
// Lies past the indices 0 to 2 of a normal squad. AddAssistData steps over it when it is taken.
constexpr int PetIndex = 4;

// Gives a reference to the player's own list, so assigning to the result replaces the whole squad.
// It throws without a local player, which is why the entry points set up an offline fight before
// they build.
std::vector<FightData>& LocalList() {
    const auto player = Fight::GetLocalPlayer();
    if (!player) throw Error("There is no local player whose squad could be built.");
    return player->fightData;
}

// Creates the item whose template is the four numbers from `first` on; null if there is none of that class.
template <class Item>
std::shared_ptr<Item> CreateItem(const std::vector<int>& numbers, int first = 0) {
    // A short list or a negative start gives null instead of a read outside the list. With ten
    // numbers, `first` = 5 passes because 9 is within 10, while `first` = 10 fails because 14 is
    // not.
    if (first < 0 || first + 4 > std::ssize(numbers)) return nullptr;
    return ItemMgr::CreateItemAs<Item>(numbers[first], numbers[first + 1], numbers[first + 2], numbers[first + 3]);
}

// Fills in what follows from the card and the weapon alone.
FightData NewFightData(int index, const std::shared_ptr<CharacterCard>& card, std::shared_ptr<WeaponItem> weapon) {
    const auto girl = std::make_shared<PlayerFightingData>();
    girl->Index = index;
    girl->GirlID = static_cast<int>(card->D());
    girl->mainCard = card;
    // Until a caller puts another card here, a girl counts as her own captain.
    girl->captainCard = card;
    girl->attributeType = card->AttributeType();
    // Must stay above the move below, which leaves `weapon` null. For the same reason the seal is
    // cleared through `girl->Weapon`.
    girl->PassiveSkills = weapon->GetRunePassiveSkills();
    girl->Weapon = std::move(weapon);
    girl->Weapon->ClearSeal();
    return girl;
}

// Only the first skill depends on the girl; the second is the shared dash, fixed at level 1.
void SetSkills(PlayerFightingData& girl, int skillId, int level, int girlIndex) {
    girl.tacticalSkill1 = std::make_shared<GirlSkill>(skillId, level, girlIndex);
    girl.tacticalSkill2 = std::make_shared<GirlSkill>(SingleFighting::MoveSkillId, 1, girlIndex);
}

// Takes the values from the row's own columns, or from the card's value arrays when the row has a
// `CCLevel` and a card was found for it. The first way leaves `baseDefenceVal` untouched. The
// weapon's share is not included; TestGirl adds it afterwards.
void SetBaseValues(PlayerFightingData& girl, const OfflineTeam& row) {
    girl.baseMoveSpeed = row.MoveSpeed;
    if (row.CCLevel <= 0 || !row.Card) {
        girl.baseHitPoint = row.Hp;
        girl.baseWeaponDamage = row.Attack;
        girl.baseShield = row.Shield;
        return;
    }

    girl.baseDefenceVal = SchoolTools::ArrValue2SIntbyLevel(row.Card->Defense, row.CCLevel);
    girl.baseHitPoint = SchoolTools::ArrValue2SIntbyLevel(row.Card->AddHp, row.CCLevel);
    girl.baseWeaponDamage = SchoolTools::ArrValue2SIntbyLevel(row.Card->AttackDamage, row.CCLevel);
    girl.baseShield = SchoolTools::ArrValue2SIntbyLevel(row.Card->Shield, row.CCLevel);
}

// Returns null, and says so, when the row's card or weapon does not exist.
FightData TestGirl(const OfflineTeam& row, int index) {
    const auto card = CreateItem<CharacterCard>({row.Genre, row.Detail, row.Particular, row.Level});
    const auto weapon = CreateItem<WeaponItem>(row.Weapon);
    if (!card || !weapon) {
        // When both items are missing, the message names the card, since the weapon is only blamed
        // once the card exists.
        Logger::Error("The test squad's girl {0}-{1}-{2}-{3} is left out: the item tables lack her {4}.", row.Genre,
                      row.Detail, row.Particular, row.Level, card ? "weapon" : "card");
        return nullptr;
    }
    // The levels go in before the group below is asked for the weapon's values and before the
    // girl's data is made from both items.
    weapon->SetLevel(row.WeaponLevel);
    card->PassiveSkillLevel = row.SkillLevel;

    const FightData girl = NewFightData(index, card, weapon);
    SetBaseValues(*girl, row);
    SetSkills(*girl, row.TacticalSkill, row.SkillLevel, index);
    girl->isHide = row.Hide == 1;
    girl->OtherSkills = {{row.PassiveSkill1, row.SkillLevel}, {row.PassiveSkill2, row.SkillLevel}};

    // Serves for the weapon's share and the log alone; the girl's `card` is not set from it. The
    // shares are added to what SetBaseValues wrote, so a row with 1000 hit points and a weapon
    // worth 200 gives 1200.
    const auto group = std::make_shared<CardGroup>(card, weapon);
    girl->baseDefenceVal += group->GetWeaponDefence();
    girl->baseHitPoint += group->GetWeaponHp();
    girl->baseWeaponDamage += group->GetWeaponAttack();
    girl->baseShield += group->GetWeaponShield();
    LevelLog::InitFightingData(index, group);
    return girl;
}

// Returns the battle skills that the pet has learned.
std::vector<SkillInfo> PetSkills(const PetData& row, const PetInfo& pet) {
    std::vector<SkillInfo> skills;
    for (const int entry : row.SkillList) {
        const SkillInfo skill{Lua::Call<int>("PetLogic.GetSkillID", entry), pet.GetSkillLevel(entry)};
        // Drops an entry for which the script finds no battle skill (-1) and one that the pet has
        // at level 0.
        if (skill.Id != -1 && skill.Level != 0) skills.push_back(skill);
    }
    return skills;
}

// Returns null when the row names no monster template. TestPetData stores that null in
// `petNpcData`, and the level then has no monster pet.
std::shared_ptr<PetNpcData> PetAsMonster(const PetData& row, const PetInfo& pet) {
    if (row.PetNpcId < 1) return nullptr;

    const auto monster = std::make_shared<PetNpcData>();
    monster->PetNpcId = row.PetNpcId;
    monster->PetStrengthType = static_cast<MonsterStrengthType>(row.PetMonStrength);
    monster->PetLevel = static_cast<int>(pet.Level);
    for (const SkillInfo& skill : PetSkills(row, pet)) monster->skillDic.try_emplace(skill.Id, skill.Level);
    return monster;
}

// Returns null when the pet's card or weapon does not exist.
FightData PetAsGirl(const PetData& row, const PetInfo& pet, bool isAutoPet) {
    constexpr int NumbersForEachWeapon = 5;
    const auto card = CreateItem<CharacterCard>(row.GDPL);
    // Statuses count from 1. Status 2 starts at (2 - 1) * 5 = 5 and uses numbers 5 to 8, passing
    // over the fifth of its group. Status 0 starts at -5, which CreateItem answers with null, so
    // no pet joins.
    const auto weapon = CreateItem<WeaponItem>(row.WeaponList, (pet.WeaponStatus - 1) * NumbersForEachWeapon);
    if (!card || !weapon) return nullptr;
    // Set before the card's values are read below.
    card->SetLevel(pet.Level);

    const FightData girl = NewFightData(PetIndex, card, weapon);
    girl->Name = Localization::Get(row.PetName);
    girl->FightIcon = row.FightIcon;
    girl->IsPet = true;
    girl->IsTeamMember = false;
    girl->ForceAutoFight = isAutoPet;

    // The group has no weapon, so the pet's base values come from her card alone, although she
    // carries the weapon created above.
    const CardGroup cardAlone(card, nullptr);
    girl->baseDefenceVal = cardAlone.GetMainDefence();
    girl->baseHitPoint = cardAlone.GetMainHp();
    girl->baseWeaponDamage = cardAlone.GetMainAttack();
    girl->baseMoveSpeed = cardAlone.GetMoveSpeed();
    girl->baseShield = cardAlone.GetMainShield();
    SetSkills(*girl, card->TacticalSkill(), card->TacticalSkillLevel, /*girlIndex=*/0);
    // The learned skills take the place of the card's two passive skills, which BasicFightData
    // would have used.
    girl->OtherSkills = PetSkills(row, pet);
    return girl;
}

// When this is false, the list is left as it is. A squad that a test driver has already placed
// there survives, and CompleteSquad reads the team file only if the list is empty.
bool CanUseFormations() { return Player::me && !GameMode::IsTestFightCountOpen && !SingleFighting::ignoresFormations; }
} // namespace

// The order matters: the fight must be set up before anything touches the local player's list, and
// the formation replaces that list, so the pet and the assist girls can only join afterwards.
void SingleFighting::InitFightingData(std::uint32_t petGuid, bool isAutoPet) {
    if (!FightConfig::IsOnline()) Fight::Ins->InitLocal();
    if (CanUseFormations()) BuildFromFormation(Player::me->CurrentEquipSolution());
    CompleteSquad(petGuid, isAutoPet);
}

// Works like InitFightingData with a stored formation; the pet id of 0 makes CompleteSquad skip
// the pet.
void SingleFighting::InitFightingDataFixedFormation(int nFixedFormationId) {
    if (!FightConfig::IsOnline()) Fight::Ins->InitLocal();
    if (CanUseFormations()) BuildFromFormation(EquipManagerFixedFormation::Ins().GetSolution(nFixedFormationId));
    CompleteSquad(/*petGuid=*/0, /*isAutoPet=*/false);
}

// Replaces the local list with one girl for each usable slot. A null formation, or one without
// usable slots, leaves the list empty, which makes CompleteSquad fall back on the test squad
// except on a server.
void SingleFighting::BuildFromFormation(const std::shared_ptr<EquipSolution>& formation) {
    totalZDL = 0;
    std::vector<FightData> girls;
    for (int slot = 0; formation && slot < FightingDataCount(); ++slot) {
        const auto group = formation->GetGroup(slot);
        // The index counts the girls built so far, not the slots. If only slots 0 and 2 are
        // filled, the girls get indices 0 and 1, while the log below is still told slots 0 and 2.
        const FightData girl = InitPlayerFightData(group, static_cast<int>(girls.size()), nullptr);
        if (!girl) continue;

        girls.push_back(girl);
        skillPointDown = false;
        LevelLog::InitFightingData(slot, group);
    }

    // Needs a loop of its own because the sum is complete only now. Girls with powers 100, 200 and
    // 300 all receive 600.
    for (const FightData& girl : girls) girl->ZDL = totalZDL;
    LocalList() = std::move(girls);
}

// Adds to the list in a fixed order: test girls if it is empty, then the pet, then assist girls.
// The test squad must come first because it replaces the list and would wipe out the others.
void SingleFighting::CompleteSquad(std::uint32_t petGuid, bool isAutoPet) {
    if (!FightConfig::IsServer() && LocalList().empty()) TestFightingData(/*isFirstLevel=*/false);

    // The field is static and would otherwise carry the pet of the previous level into this one.
    petNpcData = nullptr;
    if (petGuid != 0) TestPetData(petGuid, isAutoPet);
    AddAssistData(AssistData::GetData(), /*isDebug=*/false);
    AssistData::AddDebugAssistData();
}

// Works on the cards from GetInitCard and takes the values from the whole group, weapon included.
// The result is null if the group or those cards lack a main card or a weapon. Without a
// `captainCard` the girl stays her own captain.
FightData SingleFighting::BasicFightData(const std::shared_ptr<CardGroup>& group, int index,
                                         std::shared_ptr<CharacterCard> captainCard) {
    // A group without a weapon takes the default one before it is copied, or all such girls would share one magazine.
    if (!group || !group->MainCharacterCard || !group->GetWeapon(/*bNew=*/false)) return nullptr;

    const auto cards = group->GetInitCard();
    const auto card = cards->MainCharacterCard;
    const auto weapon = cards->GetWeapon(/*bNew=*/false);
    if (!card || !weapon) return nullptr;

    const FightData girl = NewFightData(index, card, weapon);
    girl->card = cards;
    if (captainCard) girl->captainCard = std::move(captainCard);
    girl->baseDefenceVal = cards->GetTotalDefence();
    girl->baseHitPoint = cards->GetTotalHp();
    girl->baseWeaponDamage = cards->GetTotalAttack();
    girl->baseMoveSpeed = cards->GetMoveSpeed();
    girl->baseShield = cards->GetTotalShield();

    SetSkills(*girl, card->TacticalSkill(), card->TacticalSkillLevel, index);
    girl->OtherSkills = {{card->PassiveSkill1(), card->PassiveSkillLevel},
                         {card->PassiveSkill2(), card->PassiveSkillLevel2}};
    return girl;
}

// Has a side effect: the girl's power is added to `totalZDL`, so building the same girl twice
// counts her twice. An assist girl raises the sum too, but after BuildFromFormation has given it
// to the squad, whose `ZDL` stays as it was.
FightData SingleFighting::InitPlayerFightData(const std::shared_ptr<CardGroup>& group, int index,
                                              std::shared_ptr<CharacterCard> captainCard) {
    const FightData girl = BasicFightData(group, index, std::move(captainCard));
    if (!girl) return nullptr;

    totalZDL += Lua::Call<int>("FormationCommon.ComputePowerValue", girl->card);
    for (const int buff : girl->mainCard->GetRefitBuff()) girl->OtherSkills.push_back({buff, 1});
    for (const auto& [skill, level] : girl->card->GetSubsidiarySkills()) girl->OtherSkills.push_back({skill, level});
    return girl;
}

void SingleFighting::AddAssistData(const std::shared_ptr<CardGroup>& card, bool isDebug) {
    if (!card) return;

    // Triggers know the girls by index, so hers must differ from the pet's.
    std::vector<FightData>& girls = LocalList();
    // Starts at the list's length and moves up past taken indices. Three girls and a pet make a
    // length of 4, which is the pet's index, so the assist girl gets 5; without the pet she gets
    // 3.
    int index = static_cast<int>(girls.size());
    while (std::ranges::count(girls, index, &PlayerFightingData::Index) > 0) ++index;

    // She shares the first girl's captain. In an empty list she is her own.
    const FightData girl = InitPlayerFightData(card, index, girls.empty() ? nullptr : girls[0]->captainCard);
    if (!girl) return;
    girl->IsTeamMember = false;
    girl->IsAssist = true;
    girl->isHide = true;
    girl->ForceAutoFight = true;
    girls.push_back(girl);

    if (isDebug)
        AssistData::SetDebugPlayerFightingData(girl);
    else
        AssistData::SetPlayerFightingData(girl);
}

// Sets up the fight only for the first level, and only if that has not been done; other callers
// must have a local player already.
void SingleFighting::TestFightingData(bool isFirstLevel) {
    if (isFirstLevel && !Fight::Ins->IsInit()) Fight::Ins->InitLocal();
    TestTeamMemberData(isFirstLevel ? "offline.txt" : "team.txt");
}

// The map decides over the argument: on `Level1_0` "offline.txt" is read whatever `path` says. The
// new squad replaces the local list, but stays empty if no row can be built.
void SingleFighting::TestTeamMemberData(const std::string& path) {
    const bool isFirstLevel = Map::id() == Level1_0;
    // A test count below two also limits the first level.
    int count = isFirstLevel ? std::min(GirlsInFirstLevel, FightingDataCount()) : FightingDataCount();
    if (Scene::Active()->Name().starts_with("Level102")) {
        FightConfig::RoomType = Online::emRoomType::TypeSurvival;
        count = 1;
    }

    std::vector<FightData> girls;
    for (const auto& row : CsvFile::Load<OfflineTeam>(isFirstLevel ? "offline.txt" : path, 1)) {
        // Rows are counted before they are built, so a row whose items are missing uses up a
        // place. With a count of 3 and a broken second row the squad has two girls, and the fourth
        // row is not tried.
        if (count-- <= 0) break;
        // Without a card here, SetBaseValues uses the row's own numbers, as it does for rows with
        // no `CCLevel`.
        if (!isFirstLevel && row->CCLevel > 0)
            row->Card = ItemMgr::FindCharacterCardByGDPL(row->Genre, row->Detail, row->Particular, row->Level);

        const FightData girl = TestGirl(*row, static_cast<int>(girls.size()));
        if (!girl) continue;
        // She must be in the list before the next line, so that the first girl finds herself at
        // `girls[0]` and becomes her own captain. Later girls share her card as captain, unlike
        // girls from a formation.
        girls.push_back(girl);
        girl->captainCard = girls[0]->mainCard;
    }
    LocalList() = std::move(girls);
}

// Without a logged-in player `petGuid` is ignored and a level 1 pet of template 1 stands in. An
// unknown pet, a template of 0 or a missing row adds nothing.
void SingleFighting::TestPetData(std::uint32_t petGuid, bool isAutoPet) {
    const auto pet = Player::me ? PetMgr::GetPet(petGuid)
                                : std::make_shared<PetInfo>(PetInfo{.TemplateId = 1, .Level = 1, .WeaponStatus = 1});
    if (!pet || pet->TemplateId == 0) return;
    const auto row = CsvFile::Load<int, PetData>("Pet/PetConfig.txt", "Id", 2).Get(pet->TemplateId);
    if (!row) return;

    if (row->GDPL.empty())
        petNpcData = PetAsMonster(*row, *pet);
    else if (const FightData girl = PetAsGirl(*row, *pet, isAutoPet))
        LocalList().push_back(girl);
}

// Asks for the player directly because LocalList would throw when there is none. `petNpcData` is
// kept until CompleteSquad resets it.
void SingleFighting::OnDestroy() {
    if (const auto player = Fight::GetLocalPlayer()) player->fightData.clear();
}

int SingleFighting::FightingDataCount() {
    return GameMode::IsTestFightCountOpen ? GameMode::TestFightingDataCount : GirlsInSquad;
}

int SingleFighting::MaxFightingDataCount() {
    return GameMode::IsTestFightCountOpen ? GameMode::TestFightingDataCount : MaxSquadSize;
}

// Casts without checking against the enum, so any number from 1 on is accepted.
void SingleFighting::SetMonsterStrengthType(int type) {
    strengthType = type < 1 ? std::nullopt : std::optional(static_cast<MonsterStrengthType>(type));
}

// On false both outputs keep the caller's values, whereas GetPetSkillLevel writes 0 on failure.
bool SingleFighting::IsPetNpc(int monTempId, int& petLevel, int& petStrength) {
    if (!petNpcData || petNpcData->PetNpcId != monTempId) return false;
    petLevel = petNpcData->PetLevel;
    petStrength = static_cast<int>(petNpcData->PetStrengthType);
    return true;
}

bool SingleFighting::GetPetSkillLevel(int monTempId, int skillId, int& skillLevel) {
    // Null stands for three cases: no monster pet, another template, or a skill it has not
    // learned.
    const int* level = petNpcData && petNpcData->PetNpcId == monTempId ? petNpcData->skillDic.Find(skillId) : nullptr;
    skillLevel = level ? *level : 0;
    return level != nullptr;
}

std::uint64_t SingleFighting::MixRoleID_EX() {
    constexpr std::uint64_t LowerHalf = 0x2F6B'91C3;
    if (!Player::me) return 0;
    // The shift binds before the `|`, so the id fills the upper half above the constant, and the
    // experience is added last. Id 1 with experience 5 gives 2^32 + `LowerHalf` + 5. A sum too
    // large for the lower half carries into the id's bits, and negative experience wraps around
    // and so subtracts.
    return (Player::me->id << 32 | LowerHalf) + static_cast<std::uint64_t>(std::int64_t{Player::me->exp});
}
} // namespace Game
