// What a girl picks up in a battle royale. The room server decides each change and sends it to all clients, which apply
// it to their copy of her.
#include "core/Logger.h"
#include "core/events/GameEvent.h"
#include "game/combat/girls/ChickenData.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/config/records/Skills.h"
#include "game/config/settings/Configure.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"
#include "game/online/link/Complaints.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/royale/ChickenCommandControl.h"
#include "game/online/royale/ChickenDropManager.h"
#include "game/online/royale/PlayerStatusLoadout.h"

using namespace Engine;
using namespace Game;
using namespace Online;
using Girl = SchoolPlayerController;
using Loadout = Girl::PlayerChickenItemData;
using SwapOffer = Girl::PlayerChickenReplaceWeaponData;
using enum ChickenCommandType;

namespace {
// Follows the array's length, but GetChickenSkill and ServerSendLoadout are written for two slots
// and would have to change with it.
constexpr int SkillSlots = std::tuple_size_v<decltype(Loadout::listSkillsPick)>;

ServerChickenCommandControl& Server() { return ServerChickenCommandControl::GetInstance(); }

ClientChickenCommandControl& Client() { return ClientChickenCommandControl::GetInstance(); }

// Returns an empty command about the girl's player.
template <class Data>
Data About(const Girl& girl) {
    // Throws instead of sending a command with no owner, since receivers find their girl by
    // playerIndex alone.
    Data data;
    const auto player = girl.RoomPlayer();
    if (!player) throw Engine::Error("This girl belongs to no player.");
    data.playerIndex = player->index;
    return data;
}

ChickenReplaceWeaponCommandData WeaponCommand(const Girl& girl, const SwapOffer& offer) {
    auto data = About<ChickenReplaceWeaponCommandData>(girl);
    data.weaponPos = offer.weaponPos;
    data.weaponGUID = offer.weaponGUID;
    data.weaponItemID = offer.weaponItemID;
    data.weaponMainItemID = offer.weaponMainItemID;
    return data;
}

ChickenCastSkillCommandData SkillCommand(const Girl& girl, int slot) {
    auto data = About<ChickenCastSkillCommandData>(girl);
    data.skillIndex = slot;
    return data;
}

// The last value is the weapon in her hand right now, so an offer goes stale when she switches.
// ServerReplaceWeapon therefore reads it again.
SwapOffer OfferOf(const Girl& girl, const DropItemData& drop) {
    return {drop.objDrop->Position(), drop.GUID, drop.itemID, girl.GetMainWeaponItemID()};
}

bool IsSkillSlot(int index) { return index >= 0 && index < SkillSlots; }
} // namespace

// ---- The set-up

void Girl::InitChickenData() {
    chickenItemData = std::make_shared<Loadout>();
    Loadout& loadout = *chickenItemData;
    loadout.weaponDefault = Configure::Get("Online", "ec_weapon_default", 0);
    loadout.bulletNumber = Configure::Get("Online", "ec_bullet_defaultcount", 0);
    loadout.dropItemBulletRecover = Configure::Get("Online", "ec_dropitem_bulletrecovery", 0);
    loadout.bulletNumberMax = Configure::Get("Online", "ec_bullet_maxcount", 0);

    // Place 0 of both lists belongs to the default weapon. If it cannot be created, the weapon she
    // already carries takes the place, so the item list is not left with a null weapon. The two
    // lists run in parallel: the same index must mean the same weapon in both.
    const auto weapon = CreateOneWeapon(loadout.weaponDefault);
    loadout.listWeaponsPick = {loadout.weaponDefault};
    loadout.listWeaponItems = {weapon ? weapon : fightingData->Weapon};

    chickenReplaceWeaponData = std::make_shared<SwapOffer>();
    chickenRecordData = std::make_shared<ChickenRecordData>();
    // Registered only now because the handlers use the loadout and the offer without checking that
    // they exist.
    ListenToChickenCommands(true);
    GlobalEvent::AddLuaEvent(eEventName::OnNotifyKill, {this, &Girl::OnPlayerDead});
    // Comes last, when her loadout, offer and handlers are all in place.
    if (const auto player = RoomPlayer()) player->playerStatus->PlayerLoadout().ApplyTo(*this);
}

// Undoes the registrations of InitChickenData. The handlers carry this girl's pointer, so one
// added there needs its removal here.
void Girl::ChickenOnDestroy() {
    ListenToChickenCommands(false);
    GlobalEvent::RemoveLuaEvent(eEventName::OnNotifyKill, {this, &Girl::OnPlayerDead});
}

// She registers with both dispatchers, of which a process uses only one.
void Girl::ListenToChickenCommands(bool listens) {
    using Handler = std::pair<ChickenCommandType, void (Girl::*)(const ChickenCommand&)>;
    // These handlers change the loadout on the server and on clients alike, so both sides run the
    // same code.
    static constexpr Handler Shared[] = {{ChangeWeapon, &Girl::ChangeNextWeapon},
                                         {CastChickenSkill, &Girl::OnChickenCastSkill},
                                         {ReplaceWeapon, &Girl::OnReplaceWeapon}};
    // The server has already changed its own loadout or offer when it sends PickItem, EnterWeapon,
    // ExitWeapon or WeaponShot, so it must not handle them itself. A pick, for example, would
    // count twice.
    static constexpr Handler OnlyOnClients[] = {
        {PickItem, &Girl::ClientOnPickItem},       {EnterWeapon, &Girl::ClientOnEnterWeapon},
        {ExitWeapon, &Girl::ClientOnExitWeapon},   {WeaponShot, &Girl::ClientOnWeaponShot},
        {KilledCount, &Girl::ClientOnKilledOther}, {PlayerDie, &Girl::ClientOnPlayerDie}};

    // One function walks the same tables for adding and removing, which keeps the two in step.
    const auto change = [&](ChickenCommandControl& control, std::span<const Handler> handlers) {
        for (const auto& [type, method] : handlers) {
            if (listens)
                control.RegiesterChickenCommandHandle(type, {this, method});
            else
                control.RemoveChickenCommandHandle(type, {this, method});
        }
    };
    change(Server(), Shared);
    change(Client(), Shared);
    change(Client(), OnlyOnClients);
}

bool Girl::CheckIsSelf(int roomPlayerIndex) const {
    const auto player = RoomPlayer();
    return player && player->index == roomPlayerIndex;
}

// A command reaches the handlers of every registered girl, so each handler asks this first. The
// command must carry ChickenPlayerCommandData. A girl without a player is never meant, which lets
// handlers use RoomPlayer() freely afterwards.
bool Girl::IsAboutMe(const ChickenCommand& command) const {
    return CheckIsSelf(command.As<ChickenPlayerCommandData>().playerIndex);
}

// Takes the ID of a drop pool row, not of an item; the row's first four GDPL numbers name the
// item. Returns null for an unknown row, and null with a logged error if there are fewer than four
// numbers or no such item. Callers take null as a refusal and leave the loadout unchanged.
std::shared_ptr<WeaponItem> Girl::CreateOneWeapon(int itemID) {
    const auto row = ChickenDropManager::ins().GetDropPoolConfigByID(itemID);
    if (!row) return nullptr;

    const std::vector<int>& id = row->GDPL;
    const bool exists = id.size() >= 4 && ItemMgr::IsItemExist(id[0], id[1], id[2], id[3]);
    const auto weapon = exists ? ItemMgr::CreateItemAs<WeaponItem>(id[0], id[1], id[2], id[3]) : nullptr;
    if (!weapon) Logger::Error("切换武器失败：武器配置为空，请检查配置表！");
    return weapon;
}

// ---- What she has

std::vector<std::shared_ptr<WeaponItem>> Girl::GetWeapons() const {
    if (!chickenItemData) return {};
    return chickenItemData->listWeaponItems;
}

std::shared_ptr<WeaponItem> Girl::GetMainWeapon() const { return fightingData->Weapon; }

int Girl::GetMainWeaponItemID() const {
    return chickenItemData ? chickenItemData->listWeaponsPick[GetWeaponIndexNow()] : 0;
}

int Girl::GetWeaponIndexNow() const { return chickenItemData ? chickenItemData->weaponIndexNow : 0; }

// Also true before there is a loadout, because the index then reads as 0.
bool Girl::GetIsUseDefaultWeapon() const { return GetWeaponIndexNow() == 0; }

std::array<std::shared_ptr<GirlSkill>, 2> Girl::GetChickenSkill() const {
    if (!chickenItemData) return {};
    return chickenItemData->listGirlSkills;
}

int Girl::GetBulletNumber() const { return chickenItemData ? chickenItemData->bulletNumber : 0; }

int Girl::GetBulletMaxNumber() const { return chickenItemData ? chickenItemData->bulletNumberMax : 0; }

// An item ID of 0 means that no weapon is on offer.
bool Girl::IsPlayerEnterWeaponRange() const {
    return chickenReplaceWeaponData && chickenReplaceWeaponData->weaponItemID != 0;
}

// ---- Picking up

bool Girl::OnPickItem(int itemID) {
    const auto row = ChickenDropManager::ins().GetDropPoolConfigByID(itemID);
    if (!row || !chickenItemData) return false;

    switch (static_cast<Online::DropType>(row->Type)) {
    case Online::DropType::Weapon:
        return OnPickWeapon(*row);
    case Online::DropType::Skill:
        return OnPickSkill(*row);
    case Online::DropType::Bullet:
        return OnPickBullets();
    default:
        return false;
    }
}

bool Girl::OnPickWeapon(const DropItemPoolConfig& row) {
    Loadout& loadout = *chickenItemData;
    // The default weapon takes up one of the MaxWeapons places. The new weapon goes to the end of
    // both lists and is not drawn, as weaponIndexNow stays the same.
    const auto weapon = loadout.listWeaponsPick.size() < Loadout::MaxWeapons ? CreateOneWeapon(row.ID) : nullptr;
    if (!weapon) return false;

    loadout.listWeaponsPick.push_back(row.ID);
    loadout.listWeaponItems.push_back(weapon);
    return true;
}

bool Girl::OnPickSkill(const DropItemPoolConfig& row) {
    auto& slots = chickenItemData->listSkillsPick;
    // The first free slot is taken, and with none free the pick is refused. ServerSendLoadout
    // relies on this order.
    const auto slot = std::ranges::find(slots, Loadout::NoSkill);
    if (slot == slots.end() || row.GDPL.empty()) return false;

    *slot = row.GDPL[0];
    // The ID and the skill object sit at the same index in their two arrays; OnChickenCastSkill
    // clears them together.
    chickenItemData->listGirlSkills[slot - slots.begin()] =
        std::make_shared<GirlSkill>(*slot, /*_level=*/1, /*_girlidx=*/0);
    return true;
}

bool Girl::OnPickBullets() {
    Loadout& loadout = *chickenItemData;
    // With 50 bullets, a gain of 30 and a maximum of 60, she ends up with 60. A pick at the
    // maximum adds nothing but is accepted all the same.
    loadout.bulletNumber = Clamp(loadout.bulletNumber + loadout.dropItemBulletRecover, 0, loadout.bulletNumberMax);
    return true;
}

bool Girl::ServerEnterDropItem(const DropItemData& dropItemData) {
    // A drop is picked up at once if there is room. Only a refused weapon goes on to become an
    // offer, which she may accept through ServerReplaceWeapon; other refused drops have no effect.
    if (OnPickItem(dropItemData.itemID)) {
        auto picked = About<ChickenItemCommandData>(*this);
        picked.itemID = dropItemData.itemID;
        Server().SendCommand2AllClient(PickItem, picked);
        return true;
    }

    if (dropItemData.Type() == Online::DropType::Weapon) {
        *chickenReplaceWeaponData = OfferOf(*this, dropItemData);
        Server().SendCommand2AllClient(EnterWeapon, WeaponCommand(*this, *chickenReplaceWeaponData));
    }
    return false;
}

void Girl::ServerExitDropItem(const DropItemData& dropItemData) {
    // Only weapons make offers, so leaving another kind of drop has nothing to withdraw.
    if (dropItemData.Type() != Online::DropType::Weapon) return;

    chickenReplaceWeaponData->Clear();
    Server().SendCommand2AllClient(ExitWeapon, WeaponCommand(*this, OfferOf(*this, dropItemData)));
}

void Girl::ClientOnPickItem(const ChickenCommand& command) {
    if (!IsAboutMe(command)) return;

    const int itemID = command.As<ChickenItemCommandData>().itemID;
    const bool comesByRecord = RoomPlayer()->playerStatus->PlayerLoadout().hasArrived;
    // If her loadout comes by record, the pick is not applied here as well, since that would add
    // it twice. The event still fires so that the new item is announced.
    if (comesByRecord || OnPickItem(itemID)) eventNewItemData(itemID);
}

void Girl::ClientOnEnterWeapon(const ChickenCommand& command) {
    if (!IsAboutMe(command)) return;

    const auto& offer = command.As<ChickenReplaceWeaponCommandData>();
    // Saved before the event fires, so that its listeners already find the new offer.
    chickenReplaceWeaponData->SaveData(offer.weaponPos, offer.weaponGUID, offer.weaponItemID, offer.weaponMainItemID);
    eventEnterWeapon();
}

void Girl::ClientOnExitWeapon(const ChickenCommand& command) {
    if (!IsAboutMe(command)) return;

    chickenReplaceWeaponData->Clear();
    eventExitWeapon();
}

// ---- Switching and swapping weapons

void Girl::ClickChangeWeapon() const {
    if (GetWeapons().size() > 1)
        Client().SendCommand2Server(ChangeWeapon, About<ChickenChangeWeaponCommandData>(*this));
}

void Girl::ECChangeWeapon() {
    // Hands the command to the server's own dispatcher, which brings it to ChangeNextWeapon.
    if (GetWeapons().size() > 1) Server().ReceiveCommand(ChangeWeapon, About<ChickenChangeWeaponCommandData>(*this));
}

void Girl::ServerChangeWeapon() {
    // Allows one switch per battle time. The exchange stores the present time and returns the
    // former one, so of calls at 12.50, 12.50 and 12.55 the second is dropped. A dead girl returns
    // before the time is touched.
    if (IsDead() || std::exchange(chickenItemData->lastChangeTime, GameMode::GameTime) == GameMode::GameTime) return;

    ECChangeWeapon();
}

// Rebuilds the loadout on one client by replaying ordinary commands, on the assumption that its
// copy is as InitChickenData left it: the default weapon in hand and both skill slots empty.
void Girl::ServerSendLoadout() const {
    Online::RoomPlayer& owner = *RoomPlayer();
    const Loadout& loadout = *chickenItemData;
    const auto send = [&](ChickenCommandType type, const ChickenCommandData& command) {
        Online::MessageChickenServer::SendToClient(owner, type, command);
    };
    const auto sendPick = [&](int itemID) {
        auto picked = About<ChickenItemCommandData>(*this);
        picked.itemID = itemID;
        send(PickItem, picked);
    };

    // Starts at 1, as the client makes the default weapon itself. The weapons must precede the
    // switches, which wrap around at the number she has. For a third weapon in hand, two picks and
    // two switches take the index from 0 to 2.
    for (std::size_t weapon = 1; weapon < loadout.listWeaponsPick.size(); ++weapon)
        sendPick(loadout.listWeaponsPick[weapon]);
    for (int changes = 0; changes < loadout.weaponIndexNow; ++changes)
        send(ChangeWeapon, About<ChickenChangeWeaponCommandData>(*this));

    // A pick fills the first free slot, so an empty slot before a skill is filled, too, and then used up.
    const auto& skills = loadout.listSkillsPick;
    // The filler for empty slots. With {NoSkill, 7} it is 7, so 7 is picked twice and slot 0 is
    // then used up; with {7, NoSkill} slot 1 is. With both slots empty there is no filler, and
    // nothing is used up.
    const int last = skills[1] != Loadout::NoSkill ? skills[1] : skills[0];
    for (const int skill : skills) {
        const auto row = ChickenDropManager::ins().GetSkillConfig(skill == Loadout::NoSkill ? last : skill);
        if (row) sendPick(row->ID);
    }
    for (int slot = 0; slot < SkillSlots; ++slot)
        if (skills[slot] == Loadout::NoSkill && last != Loadout::NoSkill)
            send(CastChickenSkill, SkillCommand(*this, slot));

    // WeaponShot carries the total and not a difference, so earlier shots and bullet picks need no
    // replay.
    auto ammunition = About<ChickenWeaponShotCommandData>(*this);
    ammunition.bulletNumber = loadout.bulletNumber;
    send(WeaponShot, ammunition);
}

void Girl::ChangeNextWeapon(const ChickenCommand& command) {
    if (!IsAboutMe(command)) return;
    if (IsDead()) {
        if (MayComplain()) Logger::Warn("{0}Index 玩家已经死亡，不切枪", RoomPlayer()->index);
        return;
    }

    Loadout& loadout = *chickenItemData;
    // Wraps around to the default weapon: with three weapons, index 2 is followed by 0. The list
    // has at least that one entry, so the division is never by zero.
    loadout.weaponIndexNow = (loadout.weaponIndexNow + 1) % static_cast<int>(loadout.listWeaponItems.size());
    fightingData->ChangeWeapon(loadout.listWeaponItems[loadout.weaponIndexNow]);
    eventChangeWeapon();
}

void Girl::ClickReplaceWeapon() const {
    // The whole offer is sent, but ServerReplaceWeapon takes only the GUID and reads the rest from
    // the server's own copy.
    if (IsPlayerEnterWeaponRange())
        Client().SendCommand2Server(ReplaceWeapon, WeaponCommand(*this, *chickenReplaceWeaponData));
}

void Girl::ServerReplaceWeapon(int weaponGUID) {
    if (!IsPlayerEnterWeaponRange() || GetIsUseDefaultWeapon() || IsDead()) return;

    // A copy, because OnReplaceWeapon clears the shared offer while the command is being handled.
    SwapOffer offer = *chickenReplaceWeaponData;
    // The GUID must match the present offer, since she may have moved on to another drop after the
    // request. The weapon is created here only as a test: the drop is exchanged before
    // OnReplaceWeapon makes the real one, and a failure there would come too late.
    if (offer.weaponGUID != weaponGUID || !CreateOneWeapon(offer.weaponItemID)) return;

    offer.weaponMainItemID = GetMainWeaponItemID(); // she may have switched since she came near
    // Needs the ID of the weapon she gives up, so it runs before the next line overwrites that
    // place in her list.
    ChickenDropManager::ins().ThrowAndPickOneWeapon(offer.weaponPos, offer.weaponMainItemID, offer.weaponGUID);
    Server().ReceiveCommand(ReplaceWeapon, WeaponCommand(*this, offer));
}

void Girl::OnReplaceWeapon(const ChickenCommand& command) {
    // Keeps the default weapon in place 0 for good, on both sides.
    if (!IsAboutMe(command) || GetIsUseDefaultWeapon()) return;

    const int itemID = command.As<ChickenReplaceWeaponCommandData>().weaponItemID;
    const auto weapon = CreateOneWeapon(itemID);
    if (!weapon) return;

    Loadout& loadout = *chickenItemData;
    // Both lists change at the same index, and weaponIndexNow stays, so the new weapon is in her
    // hand at once.
    loadout.listWeaponsPick[loadout.weaponIndexNow] = itemID;
    loadout.listWeaponItems[loadout.weaponIndexNow] = weapon;
    fightingData->ChangeWeapon(weapon);
    chickenReplaceWeaponData->Clear();
    eventChangeWeapon();
}

// ---- Ammunition

bool Girl::ServerWeaponShot(int skillId) {
    // Returns whether the shot is paid for. The default weapon costs nothing, and neither does a
    // skill that does not come from the main weapon.
    if (GetIsUseDefaultWeapon()) return true;

    const auto skill = DamageConfig::Instance->GetSkillBaseInfo(skillId);
    if (!skill || skill->SourceType != emSkillSourceType::emKSKILL_SOURCE_WEAPONMAIN) return true;

    // The row exists: a weapon other than the default gets into the list only after
    // CreateOneWeapon has found its row.
    const int cost = ChickenDropManager::ins().GetDropPoolConfigByID(GetMainWeaponItemID())->BulletNum;
    const int left = chickenItemData->bulletNumber - cost;
    // With 3 bullets and a cost of 5, left is -2: she keeps 0 and the result is false. With
    // exactly 5 she also ends at 0, but the result is true.
    chickenItemData->bulletNumber = std::max(left, 0);

    auto shot = About<ChickenWeaponShotCommandData>(*this);
    shot.bulletNumber = chickenItemData->bulletNumber;
    Server().SendCommand2AllClient(WeaponShot, shot);
    return left >= 0;
}

void Girl::ClientOnWeaponShot(const ChickenCommand& command) {
    if (!IsAboutMe(command)) return;

    // Takes over the server's total instead of subtracting, so the client's count cannot drift
    // from it.
    chickenItemData->bulletNumber = command.As<ChickenWeaponShotCommandData>().bulletNumber;
    eventWeaponShot();
}

// ---- Picked skills

void Girl::ClickCastSkill(int skillIndex) const {
    if (IsSkillSlot(skillIndex)) Client().SendCommand2Server(CastChickenSkill, SkillCommand(*this, skillIndex));
}

void Girl::ServerUseUpSkill(int skillId) {
    if (!chickenItemData) return;

    const auto& slots = chickenItemData->listSkillsPick;
    // Sends the slot and not the skill, because both slots may hold the same one; then only the
    // first is used up.
    if (const auto slot = std::ranges::find(slots, skillId); slot != slots.end())
        Server().ReceiveCommand(CastChickenSkill, SkillCommand(*this, static_cast<int>(slot - slots.begin())));
}

void Girl::OnChickenCastSkill(const ChickenCommand& command) {
    if (!IsAboutMe(command)) return;

    const int slot = command.As<ChickenCastSkillCommandData>().skillIndex;
    // The index comes out of a command, so it is checked before it reaches the arrays.
    if (!IsSkillSlot(slot)) {
        Logger::Error("释放技能失败：未找到该技能下标 {0}", slot);
        return;
    }

    // Casts nothing itself: it frees the slot, which OnPickSkill can then fill again.
    chickenItemData->listSkillsPick[slot] = Loadout::NoSkill;
    chickenItemData->listGirlSkills[slot] = nullptr;
    eventCastSkill();
}
