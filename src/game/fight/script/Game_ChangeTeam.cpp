#include "engine/reflect/Register.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/script/Game_Base.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/formations/EquipSolution.h"
#include "game/items/inventory/LvPassEquipManager.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"
#include "game/utils/Utils.h"

using namespace Engine;
using namespace Game;

namespace {
using Groups = std::vector<std::shared_ptr<CardGroup>>;

constexpr int SquadSize = 3;
constexpr int FieldsOfGroup = 4;
constexpr int SolutionId = 10000;
constexpr std::string_view Empty = "NULL";

// Reads numbers separated by "-". Throws if one is not a number, or there are too few.
std::vector<int> Numbers(std::string_view text, std::size_t least) {
    std::vector<int> numbers = Utils::String2Arr<int>(text, '-');
    if (numbers.size() < least) throw Error("too few numbers");
    return numbers;
}

template <class Item>
std::shared_ptr<Item> Existing(std::shared_ptr<Item> item) {
    if (!item) throw Error("no such item");
    return item;
}

std::shared_ptr<CharacterCard> ReadMainCard(std::string_view text) {
    const auto n = Numbers(text, 6);
    const auto card = Existing(Utils::GetNewCard(n[0], n[1], n[2], n[3], n[4], n[5]));
    if (n.size() != 10) return card;

    card->TacticalSkillLevel = n[6];
    card->PassiveSkillLevel = n[7];
    card->PassiveSkillLevel2 = n[8];
    card->ResistanceSkillLevel = n[9];
    return card;
}

// Calls `read` with the place and the numbers of each entry of a list that is not empty.
void ReadList(std::string_view text, std::size_t least, auto read) {
    const std::vector<std::string> entries = Text::Split(text, ";");
    for (int place = 0; place < std::ssize(entries); ++place)
        if (entries[place] != Empty) read(place, Numbers(entries[place], least));
}

std::shared_ptr<CardGroup> ReadGroup(std::span<const std::string> fields) {
    const auto w = Numbers(fields[1], 6);
    const auto group = std::make_shared<CardGroup>(ReadMainCard(fields[0]),
                                                   Existing(Utils::GetNewWeapon(w[0], w[1], w[2], w[3], w[4], w[5])));
    ReadList(fields[2], 5, [&](int place, const std::vector<int>& n) {
        group->SetDeputyCharacterCard(place, Existing(Utils::GetNewCard(n[0], n[1], n[2], n[3], n[4], 0)));
    });
    ReadList(fields[3], 8, [&](int place, const std::vector<int>& n) {
        group->SetRuneItem(place, Existing(Utils::GetNewRune(n[0], n[1], n[2], n[3], {n[5], n[6], n[7]}, n[4], 0)));
    });
    return group;
}

// Returns no group at all if anything in the text is wrong.
Groups ReadSquad(std::string_view text) {
    const std::vector<std::string> fields = Text::Split(text, "|");
    if (fields.size() != SquadSize * FieldsOfGroup) return {};

    try {
        Groups groups;
        for (std::size_t first = 0; first < fields.size() && fields[first] != Empty; first += FieldsOfGroup)
            groups.push_back(ReadGroup(std::span(fields).subspan(first, FieldsOfGroup)));
        return groups;
    } catch (const std::exception&) {
        return {};
    }
}

void RewriteLog(const TeamFighting& team) {
    const auto record = LevelLog::players ? LevelLog::players->Item(0) : nullptr;
    if (!record) return;

    record->girls.clear();
    for (const auto& girl : team.members) {
        if (girl->data->IsPet || girl->data->IsAssist) break;
        record->girls.push_back(std::make_shared<LevelLog::GirlInfo>());
        LevelLog::InitFightingData(static_cast<int>(record->girls.size()) - 1, girl->data->card);
    }
}
} // namespace

// Replaces the local squad. `teamData` holds twelve fields separated by "|", four for each girl:
//
//     main card   G-D-P-L-level-break level, perhaps with four skill levels; "NULL" ends the squad
//     weapon      G-D-P-L-level-break level
//     deputies    G-D-P-L-level or "NULL", separated by ";"
//     runes       G-D-P-L-level-skill-skill-skill or "NULL", separated by ";"
class Game_ChangeTeam final : public Game_InstantAction {
  public:
    std::string teamData;

    DESCRIBE(Game_ChangeTeam, (Game_InstantAction), teamData)

  private:
    void Run() override {
        Groups groups = ReadSquad(teamData);
        if (groups.empty()) {
            Logger::Error("logSolutionData invaild change team failed");
            return;
        }

        const auto solution = LvPassEquipManager::GetEquipSolution(SolutionId);
        while (std::ssize(groups) < SquadSize) groups.push_back(std::make_shared<CardGroup>());
        for (int i = 0; i < SquadSize; ++i) groups[i]->Copy(solution->GetGroup(i));

        // From the last place down, since an empty group removes a member.
        for (int i = SquadSize - 1; i >= 0; --i)
            Utils::ChangeGirl(SingleFighting::BasicFightData(groups[i], i, nullptr), i, /*Recover=*/true,
                              /*skillEnterCD=*/false);

        gameMode->damageStatistic->ResetPlayerByIdx(0);
        if (!Online::FightConfig::IsOnline()) RewriteLog(*playerTeam());
    }
};

REGISTER(Game_ChangeTeam)
