/*
 * Turns drop ids into pieces of loot, applies the gift of a piece when it is picked, and counts
 * what was picked. Drop finds the row, cuts coins into pieces and passes each one to
 * SpwanDropObject, which binds and throws it; the piece comes back later through Pickup or
 * PickupByMonster. The counts and the monsters' pools are file-level state that outlives a level,
 * so ClearMonsterDrop has to run before the next level's pools are filled. Initialize has to load
 * the tables before the first drop.
 */
#include "game/fight/drops/DropMgr.h"
#include "core/Capped.h"
#include "core/events/GameEvent.h"
#include "engine/navigation/Navigation.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/render/LineRenderer.h"
#include "engine/time/Time.h"
#include "engine/tween/Tween.h"
#include "game/assets/AssetCache.h"
#include "game/audio/Audio.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/NpcDataMgr.h"
#include "game/config/records/Units.h"
#include "game/fight/drops/DropObject.h"
#include "game/fight/drops/DropOthers.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/sound/LevelSound.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/fight/triggers/GoldBoxCollider.h"
#include "game/online/FightConfig.h"
#include "game/online/commands/DropCommands.h"
#include "game/online/room/RoomPlayer.h"
#include <numbers>

namespace Game {
using namespace Engine;
using Online::FightConfig;
using enum emAutoSKillType;
REGISTER(DropMgr)

namespace {
constexpr int DropSoundId = 8;
constexpr float MinSecondsBetweenSounds = 0.5f;
constexpr float SpreadRadius = 2.5f; // metres
constexpr float ThrowSeconds = 0.8f;
constexpr int MaxPieces = 500; // of one pile of coins; the last piece takes the rest
constexpr int SkillReadyDropId = 10;
// SplitCoins takes the first row whose `from` fits, so the rows run from large to small and the
// last one starts at 1. Amounts between two rows use the smaller one: 150 coins start with a piece
// from the second row.
constexpr DropMgr::CoinSize CoinSizes[] = {{200, 300, 3}, {30, 60, 2}, {1, 10, 1}};

// What the deaths of one monster type drop.
struct DropOnMonster {
    struct Dropped {
        int dropId;
        int count;
    };

    // A type that gets entries but no limit drops at one death only.
    int maxDropTimes = 1;
    int hasDropTimes = 0;
    std::vector<Dropped> fixedDrops;
    OrderedMap<int, std::vector<Dropped>> randomDrops; // by the number of the death, from 1
};

OrderedMap<int, DropOnMonster> monsterDropPool;
OrderedMap<int, int> picked; // counts by drop id
int pickOtherCoin = 0;
std::vector<DropMgr::ItemPtr> pickOtherItem;
// Starting one interval in the past lets a drop at time 0 be heard.
float lastDropSound = -MinSecondsBetweenSounds; // real time

// Returns a random point around the position, on walkable ground if a circle around that point touches any.
Vec3 SpreadTarget(Vec3 position, float extraDistance) {
    Vec2 offset = Random::InDisc() * SpreadRadius;
    // Lengthens the offset without turning it: 1.5 metres with 1 extra become 2.5 in the same
    // direction.
    if (extraDistance != 0) offset = offset.Normalized() * (offset.Length() + extraDistance);
    const Vec3 wanted = position + Vec3{offset.x, 0, offset.y};

    constexpr int Directions = 12;
    // The wanted point lies one offset away from the position, so this circle reaches 0.2 metres
    // past the position itself.
    const float radius = offset.Length() + 0.2f;
    Vec3 target = wanted;
    // Pass 0 tests the wanted point and passes 1 to 12 test points 30 degrees apart, which is why
    // the loop includes Directions. If all thirteen fail, the result is the point at 360 degrees,
    // the first direction again.
    for (int i = 0; i <= Directions && !DropMgr::IsWalkArea(target); ++i) {
        const float angle = static_cast<float>(i) * (2 * std::numbers::pi_v<float> / Directions);
        target = wanted + Vec3{radius * Sin(angle), 0, radius * Cos(angle)};
    }
    return target;
}

void ShowTrails(const Ref<SceneObject>& piece, bool isShown) {
    for (const auto& trail : piece->AllBelow<TrailRenderer>()) trail->SetEnabled(isShown);
}

// Takes a piece from the pool, a metre above the position and with its trails off. Returns null without its prefab.
Ref<DropObject> NewPiece(const DropEffect& look, Vec3 position) {
    const auto object = AssetCache::Alloc(look.prefab, AssetType::Effect, position + Vec3::Up, Rotation::Identity);
    if (!object) return nullptr;

    // A reused piece can still have the trails that its last landing switched on.
    ShowTrails(object, false);
    // A reused object already has the component, with the state of its last use, so BindDropItem
    // must follow before the piece is shown to anyone.
    return object->GetOrAdd<DropObject>();
}

void PlayDropSound() {
    // A pile of coins spawns many pieces at once; only the first of them is heard. Real time keeps
    // the interval the same when the game is slowed or paused.
    if (Time::Real() - lastDropSound < MinSecondsBetweenSounds) return;
    lastDropSound = Time::Real();
    Audio::PlaySound(DropSoundId);
}

std::vector<Ref<TeamMember>> LivingGirls() {
    const auto team = Fight::GetLocalTeam();
    // Without a squad the list is empty, so the callers' loops simply do nothing.
    return team ? team->GetAliveMemberList() : std::vector<Ref<TeamMember>>();
}

void TellCoins() { GlobalEvent::dispatch(eEventName::OnLevelGoldCount, {DropMgr::GetAllPickedCoin()}); }

void Heal(const TeamMember& picker, float share) {
    // The share becomes a whole percentage: 0.25 is passed as 25, and a fraction of a percent is
    // cut off.
    picker.teamFighting->TakeHealthPack(static_cast<int>(share * 100));
    LevelAchieve::OnPickHp(share);
    if (const auto player = picker.playerController->RoomPlayer()) LevelLog::OnPickHp(player->index, share);
}

void ShortenCooldowns(const DropItem& item) {
    for (const auto& girl : LivingGirls()) {
        // The time is an amount and not a rate, and it is taken off for every living girl, not
        // just for the picker.
        girl->playerController->DamageCom()->ReduceSkillCD(item.attachment.cdTime, /*isRate=*/false,
                                                           /*ignoreMoveSkill=*/true);
        if (item.id == SkillReadyDropId) girl->playerController->SkillReadyFloating();
    }
}

void AddShield(const TeamMember& picker, float share) {
    if (FightConfig::IsServer()) picker.teamFighting->AddShield(share * 100);

    const auto team = Fight::GetLocalTeam();
    if (!team) return;
    // The bonuses of the living girls add up before they multiply the share: 0.1 and 0.2 with a
    // share of 0.5 give 1.3 * 0.5 * 100 = 65.
    float bonus = 0;
    for (const auto& girl : LivingGirls()) bonus += girl->AddShieldPick;
    team->AddShield((1 + bonus) * share * 100);
}

// Keeps one record for each `way` next to the grand total. Pieces of 40 and 25 coins with way 3
// and one of 10 with way 5 leave records of 65 and 10, and a total of 75.
void CountOtherCoins(const DropItem& item, int count) {
    const auto total = std::ranges::find(pickOtherItem, item.attachment.way,
                                         [](const auto& record) { return record->attachment.way; });
    if (total != pickOtherItem.end()) {
        AddCapped((*total)->attachment.count, count);
    } else {
        // The record is a copy, so that later additions do not change the item of the piece that
        // opened it.
        pickOtherItem.push_back(std::make_shared<DropItem>(item));
        pickOtherItem.back()->attachment.count = count;
    }
    AddCapped(pickOtherCoin, count);
    TellCoins();
}

// Changes the item itself: `pick` is set on the object that the piece shares with its list in
// DropOthers, and the reports there read it. Coins of the last two types are pieces cut from an
// entry, so their sums are kept separately.
void Apply(DropItem& item, int count, TeamMember& picker) {
    const auto self = picker.playerController->DamageCom();
    DropItem::Attachment& gift = item.attachment;
    // Only the last two cases need this choice, because their rows can hold either coins or items.
    const auto pickedKind = gift.IsCoin() ? emKAUTOSKILL_TYPE_PICK_UP_COIN_SELF : emKAUTOSKILL_TYPE_PICK_UP_ITEM_SELF;

    switch (item.type) {
    case DropType::Item:
        gift.pick = true;
        AddCapped(picked[item.id], count);
        self->DoAutoCast(emKAUTOSKILL_TYPE_PICK_UP_ITEM_SELF, self.get());
        break;
    case DropType::Coin:
        AddCapped(picked[item.id], count);
        TellCoins();
        self->DoAutoCast(emKAUTOSKILL_TYPE_PICK_UP_COIN_SELF, self.get());
        break;
    case DropType::Energy:
        // The picker's rate raises the gift: 0.2 with a rate of 0.5 gives 0.3.
        SingleFighting::AddSkillEnergy(0, gift.percent * (1 + self->AmmoPackageRate));
        break;
    case DropType::HP:
        Heal(picker, gift.percent);
        break;
    case DropType::Buff:
        for (const auto& girl : LivingGirls()) girl->playerController->CastSkill(gift.buffer, 1);
        break;
    case DropType::CD:
        ShortenCooldowns(item);
        break;
    case DropType::Shield:
        AddShield(picker, gift.percent);
        self->DoAutoCast(emKAUTOSKILL_TYPE_PickShield, self.get(), /*nSourceSkillId=*/-1, self.get());
        break;
    case DropType::OtherItem:
        gift.pick = true;
        if (gift.IsCoin()) CountOtherCoins(item, count);
        self->DoAutoCast(pickedKind, self.get());
        break;
    case DropType::specialThiefItem:
        gift.pick = true;
        if (gift.IsCoin()) DropOthers::PickSpecialThiefCoin(item);
        self->DoAutoCast(pickedKind, self.get());
        break;
    }
}
} // namespace

Routine DropMgr::Initialize() {
    DropEffect::LoadAll();
    DropItem::LoadAll();
    co_await DropOthers::Initialize();
}

// ---- Dropping

void DropMgr::Drop(Vec3 position, int dropId, int count, bool useOffset, float pickRange, bool maybeChangePos,
                   Vec3 killerPos) {
    const ItemPtr item = DropItem::Find(dropId);
    if (!item) {
        Logger::Error("DropMgr.Drop failed. Missing drop id : {0}", dropId);
        return;
    }

    // The effect may be null here. Such a drop still goes on to SpwanDropObject, which logs the
    // missing row.
    EffectPtr effect = item->effect();
    if (effect && pickRange > 0) {
        // The range is written to a copy, since a write through the shared pointer would reach
        // everyone else who holds this effect.
        effect = std::make_shared<DropEffect>(*effect);
        effect->pickupDistance = pickRange;
    }

    // Anything but coins falls as one piece that carries the whole count.
    if (item->type != DropType::Coin || !effect) {
        SpwanDropObject(position, item, effect, count, useOffset, /*bMiniGold=*/false, pickRange, 0, maybeChangePos);
        return;
    }
    SplitCoins(count, *effect, CoinSizes, [&](int coins, const EffectPtr& look, bool isMini) {
        SpwanDropObject(position, item, look, coins, useOffset, isMini, pickRange, 0, maybeChangePos, killerPos);
    });
}

// Draws pieces until nothing is left. Of 250 coins the first piece may take 220 from the row {200,
// 300}; the other 30 then fit {30, 60}, where both bounds of the draw are 30, and the pile is used
// up. A count of 0 or less spawns nothing.
void DropMgr::SplitCoins(int count, const DropEffect& effect, std::span<const CoinSize> sizes,
                         const std::function<void(int, const EffectPtr&, bool)>& spawn) {
    for (int pieces = 1; count > 0; ++pieces) {
        // The result is dereferenced unchecked, so some row must accept a count of 1.
        const CoinSize& size = *std::ranges::find_if(sizes, [&](const CoinSize& one) { return count >= one.from; });
        // Capping the upper bound at the remaining count keeps `count` from going below 0.
        const int coins = pieces < MaxPieces ? Random::Int(size.from, std::min(count, size.below)) : count;
        count -= coins;

        // Each piece needs its own copy, because the prefab differs by size and the pieces keep
        // the pointer.
        const auto look = std::make_shared<DropEffect>(effect);
        look->prefab = Text::Format("Particle/Environment/m_crystal_{0}.prefab", size.crystal);
        spawn(coins, look, size.crystal == 1);
    }
}

// Creates one piece, binds it and sends it on its way. A missing item or squad ends the call
// silently, while a missing effect is logged.
void DropMgr::SpwanDropObject(Vec3 position, const ItemPtr& item, const EffectPtr& effect, int count, bool useOffset,
                              bool bMiniGold, float, float offsetValue, bool maybeChangePos, Vec3 killerPos,
                              int OnlineEnId) {
    const auto leader = Fight::GetLocalLeader();
    if (!item || !leader) return;
    if (!effect) {
        Logger::Error("Drop {0} cannot be shown: DropItem/DropEffect.txt has no row {1}.", item->id, item->effId);
        return;
    }

    // A piece that fails must cost neither the other pieces nor the rest of the monster's death.
    Log::Guard("DropMgr.SpwanDropObject", [&] {
        const Vec3 target = useOffset ? SpreadTarget(position, offsetValue) : position;
        const auto piece = NewPiece(*effect, position);
        if (!piece) return;

        // Outside an online client the id is 0, which tells Pickup that there is nothing to report
        // to the server.
        piece->BindDropItem(item, effect, count, FightConfig::IsOnlineClient() ? OnlineEnId : 0);
        // This has to follow BindDropItem, which resets the flag. It tests the place of the drop,
        // not the target of the throw.
        piece->immediatelyPick = maybeChangePos && !IsWalkArea(position) && leader->IsAlive();
        PlayDropSound();

        const auto object = piece->Object();
        // A zero killerPos stands for no known killer, so there is no direction to push the box
        // in.
        if (const auto box = object->Get<GoldBoxCollider>(); box && killerPos != Vec3())
            box->DoOffsetPosition(position - killerPos);
        // The trails come on at the landing. A mini coin stays where NewPiece put it, with its
        // trails off.
        if (!bMiniGold) piece->ThrowTo(target, ThrowSeconds, {object, [object] { ShowTrails(object, true); }});
    });
}

bool DropMgr::IsWalkArea(Vec3 position) {
    // The area is a set of bits and AreaOf gives a bit's index, so index 3 would be tested with
    // the mask 8. The shift binds tighter than the `&`.
    return (Navigation::Nearest(position, 0.1f).area & 1u << Navigation::AreaOf("Walkable")) != 0;
}

// ---- Picking

void DropMgr::Pickup(const ItemPtr& item, const EffectPtr&, int count, const Ref<TeamMember>& picker, int OnlineEnid,
                     const Callback<void()>& callback) {
    if (!item) return;
    GlobalEvent::DispatchLuaEvent(eEventName::OnLevelDropItemNumber, {item, static_cast<bool>(picker)});
    if (!picker) return;

    LevelSound::Ins().PickItem(*item, *picker);
    if (FightConfig::IsOnlineClient() && OnlineEnid != 0) Online::MessageNotifyPickHE::SendToServer(OnlineEnid);
    Apply(*item, count, *picker);
    callback();
}

// Only a buff affects the monster. Other types are used up without entering the picked counts, but
// each pickup counts for the achievement.
void DropMgr::PickupByMonster(const DropItem& item, DamageCompent& picker) {
    if (item.type == DropType::Buff) picker.Controller->CastSkill(item.attachment.buffer, 1);
    LevelAchieve::AddBossPickDrop();
}

// The sum is formed in 64 bits, because two capped counts together can exceed an int.
int DropMgr::GetAllPickedCoin() { return Capped(std::int64_t{picked.Get(CoinId)} + pickOtherCoin); }

int DropMgr::GetAllPickedOtherCoin() { return pickOtherCoin; }

std::vector<DropMgr::ItemPtr> DropMgr::GetAllPickedOtherCoinItem() { return pickOtherItem; }

std::string DropMgr::SerializePicked() {
    std::vector<std::string> entries;
    // Doubled braces print as single ones. With nothing picked the result is [].
    for (const auto& [dropId, count] : picked)
        entries.push_back(Text::Format(R"({{"dropId":{0},"count":{1}}})", dropId, count));
    return "[" + Text::Join(entries, ",") + "]";
}

// ---- The monsters' pools

void DropMgr::ClearMonsterDrop() {
    monsterDropPool.clear();
    picked.clear();
    pickOtherCoin = 0;
    pickOtherItem.clear();
}

void DropMgr::SetMonsterDropLimit(int monsterType, int maxDropTimes) {
    // Creates the pool if the type has none yet, so limits and entries can be set in either order.
    monsterDropPool[monsterType].maxDropTimes = maxDropTimes;
}

void DropMgr::AddMonsterDrop(int monsterType, int dropId, int count, bool isFixDrop, int randomIndex) {
    DropOnMonster& pool = monsterDropPool[monsterType];
    auto& list = isFixDrop ? pool.fixedDrops : pool.randomDrops[randomIndex];
    // An id or count of 0 or less adds no entry, though the type's pool exists from then on.
    if (dropId > 0 && count > 0) list.push_back({dropId, count});
}

// Pools are found by the type in the monster's template, so different templates of one type share
// a limit. With a limit of 3, the fixed entries fall at the first three deaths and an entry with
// index 2 only at the second.
void DropMgr::OnMonsterDeath(SchoolAICharacter& monster, Vec3 killerPos) {
    const auto row = NpcDataMgr::Loaded().GetMonsterTemplateInfo(monster.Controller()->TemplateId);
    DropOnMonster* pool = row ? monsterDropPool.Find(static_cast<int>(row->Type)) : nullptr;
    if (!pool || pool->hasDropTimes >= pool->maxDropTimes) return;

    // Counting comes first, because the random lists are numbered from 1.
    ++pool->hasDropTimes;
    // The braces copy both lists, so the loop does not depend on the pool while Drop runs.
    for (const auto& list : {pool->fixedDrops, pool->randomDrops.Get(pool->hasDropTimes)})
        for (const auto& [dropId, count] : list)
            Drop(monster.Object()->Position(), dropId, count, /*useOffset=*/true, row->PropsPickupRange,
                 /*maybeChangePos=*/true, killerPos);
}
} // namespace Game
