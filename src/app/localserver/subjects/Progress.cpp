// What the fights bring: stars, gold and experience.
#include "app/localserver/LocalSubject.h"
#include "app/localserver/subjects/Mail.h"
#include "app/localserver/subjects/Phone.h"
#include "engine/Error.h"
#include "engine/text/Text.h"
#include "engine/time/Date.h"
#include "game/assets/Assets.h"
#include "game/config/records/Items.h"
#include "game/config/tables/CsvFile.h"
#include "game/maps/MapList.h"
#include "protocol/gsproto/Ids.h"
#include <array>
#include <climits>

namespace Game {
using namespace gsproto;

namespace {
constexpr int StartingGold = 300; // enough for a first draw of ten

constexpr int MaxLevel = 0xFF; // that fits into a level's id
constexpr int MaxStars = 3;
constexpr int MaxCoins = 500;

constexpr int ExperienceOfWin = 40;
constexpr int ExperienceOfStar = 20;

// What the levels' first wins bring, in turn.
constexpr std::array Prizes{LocalPlayer::Template{2, 1, 4, 1}, LocalPlayer::Template{2, 2, 2, 1},
                            LocalPlayer::Template{2, 3, 2, 1}};

// After these levels, a girl each writes a letter.
constexpr std::uint32_t Writers = 3;

// Things that lie on the boards, by number: on which day she found them last.
constexpr std::uint32_t FindsGroup = 63;
constexpr int MaxFind = 50;
constexpr int FindGold = 10;
constexpr std::int64_t DaySeconds = 24 * 60 * 60;

int NumberIn(const Engine::Json::Node& parameters, std::string_view name, int min, int max) {
    const int number = parameters[name].As<int>();
    if (number < min || number > max) throw Engine::Error(Engine::Text::Format("{0} can't be {1}.", name, number));
    return number;
}

// Returns the stars that she had before.
int KeepStars(LocalPlayer& player, std::uint32_t id, int stars) {
    if (!player.record.levellist()) player.record.set_levellist(std::make_shared<LevelList>());
    auto& levels = player.record.levellist()->levels();
    const auto found = std::ranges::find_if(levels, [&](const auto& level) { return level->id() == id; });
    const auto level = found == levels.end() ? std::make_shared<Level>() : *found;
    const int before = level->star();
    if (stars <= before) return before;

    if (found == levels.end()) levels.push_back(level);
    level->set_id(id);
    level->set_star(stars);
    ChapterUpdateNtf notice;
    notice.add_info(level);
    player.Send(CMD_CHAPTER_UPDATE_NTF, notice);
    return before;
}

void AddExperience(LocalPlayer& player, int gained) {
    if (!Assets::IsInit()) return;
    const auto table = CsvFile::Load<int, PlayerCfg>("Player/PlayerExp.txt", "Level", /*header=*/2);
    const auto needed = [&](int level) {
        const auto* row = table.Find(level);
        return row ? (*row)->Exp : 0;
    };

    int level = player.record.level();
    int exp = player.record.exp() + gained;
    while (needed(level + 1) > 0 && exp >= needed(level)) exp -= needed(level++);
    player.record.set_level(level);
    player.record.set_exp(std::min(exp, needed(level))); // the last level's bar stays full

    constexpr int LevelChange = 1, ExperienceChange = 2;
    PlayerDataNtf notice;
    notice.add_updatetype(LevelChange);
    notice.add_updatevalue(player.record.level());
    notice.add_updatetype(ExperienceChange);
    notice.add_updatevalue(player.record.exp());
    player.Send(CMD_PLAYER_UPDATE_NTF, notice);
}

// What the latest fights have brought by now. Each has three tasks: its number, its coins, and its stars if it was won.
constexpr std::uint32_t FightGroup = 65; // the scripts keep the club's route in 64
constexpr std::uint32_t KeptFights = 8;
constexpr std::uint32_t TasksOfFight = 3;

// Returns the first task of the fight with that number, or else of the oldest one, whose place it takes.
std::uint32_t PlaceOf(LocalPlayer& player, int fight) {
    std::uint32_t oldest = 1;
    for (std::uint32_t place = 1; place < KeptFights * TasksOfFight; place += TasksOfFight) {
        const int number = player.Task(FightGroup, place);
        if (number == fight) return place;
        if (number < player.Task(FightGroup, oldest)) oldest = place;
    }
    return oldest;
}

// {"fight": 1782500000, "level": 1, "stars": 3, "coins": 166}: a fight is over, or has brought its last coins. Its
// number tells a report that comes again, of which only what is new counts. Without a number it is another fight.
void EndLevel(LocalPlayer& player, const Engine::Json::Node& parameters) {
    const int fight = parameters["fight"].Or(0);
    const int level = NumberIn(parameters, "level", 1, MaxLevel);
    const int stars = NumberIn(parameters, "stars", 0, MaxStars);
    const int coins = std::min(NumberIn(parameters, "coins", 0, INT_MAX), MaxCoins);

    int paid = 0, counted = 0;
    if (fight != 0) {
        const std::uint32_t place = PlaceOf(player, fight);
        if (player.Task(FightGroup, place) == fight) {
            paid = player.Task(FightGroup, place + 1);
            counted = player.Task(FightGroup, place + 2);
        }
        player.SetTask(FightGroup, place, fight);
        player.SetTask(FightGroup, place + 1, std::max(coins, paid));
        player.SetTask(FightGroup, place + 2, std::max(stars, counted));
    }

    player.Earn(std::max(coins - paid, 0));
    if (stars == 0 || counted > 0) return;
    const int before = KeepStars(player, MapList::GetMapId(/*chapter=*/1, level, /*diff=*/0), stars);
    AddExperience(player, ExperienceOfWin + ExperienceOfStar * stars);
    if (before > 0) return;
    const auto& prize = Prizes[static_cast<std::size_t>(level - 1) % Prizes.size()];
    SendMail(player, "mail.firstWin", {{prize, 1}});
    if (const auto topic = static_cast<std::uint32_t>(level); topic <= Writers) SendLetter(player, topic, topic);
}

// {"thing": 5}: she has found something on a board, which brings gold once a day. The client's scripts are told how
// much by "Found".
void Find(LocalPlayer& player, const Engine::Json::Node& parameters) {
    const auto thing = static_cast<std::uint32_t>(NumberIn(parameters, "thing", 1, MaxFind));
    const int today = static_cast<int>(Engine::Date::UnixNow() / DaySeconds);
    const bool isNew = player.Task(FindsGroup, thing) != today;
    player.SetTask(FindsGroup, thing, today);
    if (isNew) player.Earn(FindGold);
    player.CallClient("Found", std::to_string(isNew ? FindGold : 0));
}

const bool isProgressAdded = LocalSubject::Add({.calls = {{"LevelEnd", &EndLevel}, {"Find", &Find}},
                                                .begin = [](LocalPlayer& player) { player.Earn(StartingGold); }});
} // namespace
} // namespace Game
