/*
 * Turns the manager's message into the shared list of players. The public Init overloads store the
 * seed and pass the player list on; EntryOf then makes an entry of each player, Member::Init makes
 * a girl of each card group that counts, and ECAddBot at the end adds robots and sides as the mode
 * wants. The overload without a message builds its entries from a fixed roster instead. Robots get
 * their index, girl and side from their place in the list alone, so equal messages give equal
 * rooms. ResetTeamFightData and GetPlayersByTeam work on the finished list.
 */
#include "game/online/room/RoomData.h"
#include "core/Logger.h"
#include "game/config/settings/Configure.h"
#include "game/config/settings/Localization.h"
#include "game/online/FightConfig.h"
#include "protocol/pvpproto/Loadout.h"
#include "protocol/pvpproto/Room.h"

namespace Online {
using Gdpl = RoomData::Gdpl;
using PlayerData = RoomData::PlayerData;
using Member = RoomData::TeamMember;

namespace {
// AddFillingRobot picks by the robot's place in the room, modulo 4, so the order matters: all
// peers need the same one.
constexpr Gdpl ECgirls[] = {{1, 3, 8, 4}, {1, 4, 4, 4}, {1, 7, 7, 4}, {1, 9, 9, 4}}; // the robots' cards
constexpr Gdpl RobotWeapon{2, 2, 2, 2};
constexpr std::size_t FilledTeamSize = 4; // when robots fill a team fight

constexpr Gdpl TestCardA{1, 2, 1, 1};
constexpr Gdpl TestCardB{1, 2, 7, 3};
constexpr Gdpl TestRifle{2, 2, 2, 1};
constexpr Gdpl TestPistol{2, 1, 4, 1};
constexpr std::uint32_t TestLevel = 100;

struct TestPlayer {
    const char* name;
    int teamId;
    Gdpl card;
    Gdpl weapon;
};

constexpr TestPlayer TestRoster[] = {{"LGD", 1, TestCardA, TestRifle},   {"CDEC", 2, TestCardA, TestPistol},
                                     {"YYDS", 2, TestCardB, TestRifle},  {"GOD", 1, TestCardA, TestPistol},
                                     {"JOKER", 1, TestCardB, TestRifle}, {"Master", 1, TestCardB, TestRifle}};

// By attribute type, from 1.
constexpr int RoomData::WeaponPart::*PartAttributes[] = {&RoomData::WeaponPart::Attack, &RoomData::WeaponPart::CritRate,
                                                         &RoomData::WeaponPart::AttSpeed, &RoomData::WeaponPart::Break};

// The order is that of ItemMgr's arguments. GetGirl relies on d being at place 1.
Gdpl GdplOf(const auto& item) { return {item.g(), item.d(), item.p(), item.l()}; }

RoomData::SkillWords SkillsOf(const pvpproto::CardInfo& card) {
    return {card.lv1(), card.lv2(), card.lv3(), card.lv4()};
}

std::vector<int> Signed(const auto& values) { return {values.begin(), values.end()}; }

RoomData::RuneData RuneInit(const pvpproto::RuneInfo& rune) {
    RoomData::RuneData data{.rune = GdplOf(rune), .level = rune.level(), .breakLevel = rune.breaklevel()};
    // Lists of unequal length are all dropped, while the rune and its levels stay. Readers can
    // thus use one index for the three.
    if (rune.skills_size() != rune.skilllevels_size() || rune.skills_size() != rune.skillTypes_size()) return data;

    data.skills = Signed(rune.skills());
    data.skilllevels = Signed(rune.skilllevels());
    data.skillTypes = Signed(rune.skillTypes());
    return data;
}

// Values that the message lacks are 0.
RoomData::WeaponPart PartInit(const pvpproto::WeaponPartInfo& info) {
    RoomData::WeaponPart part{.AffixType = Signed(info.affixType()), .AffixLevel = Signed(info.affixPoint())};
    // Gives each affix a level: a missing one becomes 0, a surplus one is cut off.
    part.AffixLevel.resize(part.AffixType.size());

    // Values pair with types by place. Types {2, 1} with the single value 500 become CritRate 500
    // and Attack 0. A type outside 1 to 4 is skipped, and of a repeated type the last value stays.
    std::vector<int> values = Signed(info.attributeVal());
    values.resize(info.attributeType().size());
    for (std::size_t i = 0; i < values.size(); ++i)
        if (const std::uint32_t type = info.attributeType(i); type >= 1 && type <= std::size(PartAttributes))
            part.*PartAttributes[type - 1] = values[i];
    return part;
}

void WeaponInit(Member& member, const pvpproto::WeaponInfo& weapon) {
    member.weapon = GdplOf(weapon);
    member.weaponLevel = weapon.level();
    member.weaponbreakLevel = weapon.breaklevel();

    // A part without attributes is left out even if it has affixes, and later parts move up, so a
    // place in partLst isn't the slot on the weapon.
    for (const auto& part : {weapon.part1(), weapon.part2(), weapon.part3(), weapon.part4()})
        if (part && part->attributeType_size() > 0) member.partLst.push_back(PartInit(*part));
}

std::shared_ptr<PlayerData> EntryOf(const std::shared_ptr<pvpproto::PlayerInfo>& info) {
    const auto entry = std::make_shared<PlayerData>();
    entry->index = static_cast<std::uint8_t>(info->index());
    // Server id 0 marks a robot that the manager has put into the list.
    entry->isRobot = info->serverid() == 0;
    entry->info = info;
    // Without a solution the entry has no girls, and CreateFightingData returns an empty list for
    // it.
    if (!info->solution()) return entry;

    for (const auto& group : info->solution()->groups()) {
        // Member::Init dereferences the main card, so this check must come first. A card whose d
        // is 0 stands for an empty group.
        if (!group->maincard() || group->maincard()->d() == 0) continue;

        entry->members.push_back(Member::Init(*group));
        // Stops at the first girl and not at the first group: groups with girls 0, 2 and 1 leave
        // girl 2.
        if (FightConfig::RoomType == emRoomType::Type3P3C) break;
    }
    return entry;
}

// Appends a robot with the next index.
PlayerData& AddRobot(const std::string& name, const Member& girl) {
    RoomData::Players& players = RoomData::players;
    const auto entry = std::make_shared<PlayerData>();
    entry->members = {girl};
    // Continues from the last entry's index, so robots must come after the players from the
    // message.
    entry->index = static_cast<std::uint8_t>(players.empty() ? 1 : players.back()->index + 1);
    entry->isRobot = true;
    // Keeps info non-null. It has no solution, so GetHeadFrame returns 1 and GetGirl takes the
    // girl from the card.
    entry->info = std::make_shared<pvpproto::PlayerInfo>();
    entry->info->set_name(name);
    // The entry lives behind a shared_ptr, so the reference stays valid when the list grows.
    return *players.emplace_back(entry);
}

// The number of players before the robot is added chooses its girl and goes into its name: after
// 17 players it is 17, and 17 % 4 = 1 gives the second card. A name that can't be formatted is
// used as it is.
PlayerData& AddFillingRobot() {
    const std::size_t number = RoomData::players.size();
    const std::string name = Game::Localization::Get("ui.ECRobot.name");
    return AddRobot(Engine::Text::TryFormat(name, number).value_or(name),
                    {.mainCard = ECgirls[number % std::size(ECgirls)], .weapon = RobotWeapon});
}

// The first half, rounded down, is side 1: five players become 1 1 2 2 2. For a lone player that
// half is empty, and seven robots follow, four for side 1 and three for side 2. Needs at least one
// player, which ECAddBot checks.
void AssignSides() {
    const RoomData::Players& players = RoomData::players;
    for (std::size_t i = 0; i < players.size(); ++i) players[i]->teamId = i < players.size() / 2 ? 1 : 2;
    // The reference is to the list that AddFillingRobot extends, so its size grows in the loop
    // below.
    if (players.size() > 1) return;

    // The lone player is on side 2.
    for (std::size_t robots = 0; players.size() < 2 * FilledTeamSize; ++robots)
        AddFillingRobot().teamId = robots < FilledTeamSize ? 1 : 2;
}
} // namespace

Member Member::Init(const pvpproto::CardGroup& group) {
    const pvpproto::CardInfo& card = *group.maincard();
    Member member{.mainCard = GdplOf(card),
                  .mainCardLevel = card.level(),
                  .mainbreakLevel = card.breaklevel(),
                  .mainCardSyncRate = card.syncrate(),
                  .mainCardRefitNum = card.refitnum(),
                  .skillInfo = SkillsOf(card)};
    if (group.weapon()) WeaponInit(member, *group.weapon());
    if (const auto& suit = group.suit()) member.suit = {suit->bodyId(), suit->hairId(), suit->cloakId()};

    // Missing deputies leave no gap: a group that has just the third one puts it at place 0.
    for (const auto& deputy : {group.deputy1(), group.deputy2(), group.deputy3()})
        if (deputy)
            member.deputylst.push_back({GdplOf(*deputy), deputy->level(), deputy->breaklevel(), SkillsOf(*deputy)});

    // Unlike deputies, runes keep their slot, and an absent one leaves its slot all zero.
    const std::array runes{group.rune1(), group.rune2(), group.rune3(), group.rune4()};
    for (std::size_t slot = 0; slot < runes.size(); ++slot)
        if (runes[slot]) member.runelst[slot] = RuneInit(*runes[slot]);
    return member;
}

int PlayerData::GetHeadFrame() const { return info->solution() ? info->solution()->headframe() : 1; }

// The girl chosen in the solution comes first, then the first member's card; 0 means that there is
// neither.
int PlayerData::GetGirl() const {
    if (info->solution()) return info->solution()->girl();
    return members.empty() ? 0 : static_cast<int>(members[0].mainCard[1]);
}

void RoomData::Init(const pvpproto::NotifyConnectToPvp& message) {
    FightConfig::roomSeed = message.seed();
    FightConfig::CODE = message.code();
    Init(message.players().get());
}

// This message leaves FightConfig::CODE as it is.
void RoomData::Init(const pvpproto::VantroApplyConnectToPvp& message) {
    FightConfig::roomSeed = message.seed();
    Init(message.players().get());
}

void RoomData::Init(const pvpproto::PlayerList* list) {
    // Clearing comes before the null check, so a message without a list empties the room, and no
    // robots are added.
    players.clear();
    if (!list) return;

    for (const auto& info : list->list()) players.push_back(EntryOf(info));
    ECAddBot();
}

void RoomData::Init() {
    players.clear();
    for (const TestPlayer& player : TestRoster) {
        const Member girl{
            .mainCard = player.card, .weapon = player.weapon, .mainCardLevel = TestLevel, .weaponLevel = TestLevel};
        AddRobot(player.name, girl).teamId = player.teamId;
    }

    // AddRobot has marked the whole roster as robots; the first becomes the human.
    players.front()->isRobot = false;
    ECAddBot();
}

void RoomData::ECAddBot() {
    // An empty room stays empty; otherwise the code below would fill it with robots alone.
    if (players.empty()) return;

    if (FightConfig::isTeamFight()) AssignSides();
    while (FightConfig::isEC() && players.size() < FightConfig::MaxECPlayerCount) AddFillingRobot();
}

void RoomData::ResetTeamFightData() {
    const auto numbers = Game::Configure::Get("Pvp2", "weapon0", std::vector<int>());
    Gdpl weapon;
    // With fewer than four numbers the loadouts stay as they were.
    if (numbers.size() < weapon.size()) {
        Game::Logger::Error("Pvp2 weapon0 is null");
        return;
    }
    std::copy_n(numbers.begin(), weapon.size(), weapon.begin());

    for (const auto& entry : players) {
        // Keeps just the template of the first girl's card. Her levels, deputies, runes, parts and
        // suit fall back to the defaults of TeamMember. A player without girls gets a card too.
        const Gdpl card = entry->members.empty() ? TestCardA : entry->members[0].mainCard;
        entry->members = {{.mainCard = card, .weapon = weapon}};
    }
}

void RoomData::GetPlayersByTeam(Players& list, int teamId) {
    // Copies pointers, not entries: a change made through the list shows in RoomData::players too.
    list = players;
    std::erase_if(list, [&](const auto& entry) { return entry->teamId != teamId; });
}
} // namespace Online
