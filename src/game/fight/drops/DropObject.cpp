/*
 * Runs a piece of loot from its binding to its return to the pool, and draws the line that links a
 * monster with the pieces it is after. Frame is the centre: a piece waits, looks for a collector
 * in range, and otherwise idles until it blinks, expires or is given away. Once picked, it only
 * flies to `near` and vanishes there. InsDic holds the pieces still lying, so each way out of that
 * state has to erase the entry. BindDropItem must run before a piece does anything, because
 * objects are reused.
 */
#include "game/fight/drops/DropObject.h"
#include "engine/reflect/Register.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/time/Time.h"
#include "game/assets/AssetCache.h"
#include "game/audio/Audio.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/effects/EffectPool.h"
#include "game/fight/drops/DropMgr.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
REGISTER(DropObject, DropLine)

OrderedMap<Ref<DropObject>, std::shared_ptr<DropItem>> DropObject::InsDic;

namespace {
// Both waits are longer than the 0.8 seconds of DropMgr's throw, so a thrown piece lands before
// anyone can collect it.
constexpr float WaitSeconds = 1;
constexpr float CoinWaitSeconds = 2.5f;
constexpr float BlinkSeconds = 0.35f;
constexpr float FlySpeed = 15;          // metres a second
constexpr float ArrivalDistance = 0.5f; // metres
constexpr float PickupEffectSeconds = 1;
constexpr float LineWidth = 2;

Ref<TeamMember> FirstLivingGirl() {
    if (const auto team = Fight::GetLocalTeam())
        for (const auto& girl : team->members)
            if (girl->IsAlive()) return girl;
    return nullptr;
}

// Fallen girls are ignored, so a squad with nobody alive passes.
bool CanAllAct(const TeamFighting& team) {
    return std::ranges::none_of(team.members, [](const auto& girl) {
        return girl->IsAlive() && girl->playerController->InitiativeImmutable();
    });
}
} // namespace

// Resets what the last use left behind. It also clears immediatelyPick, so a caller that wants the
// flag must set it afterwards.
void DropObject::BindDropItem(std::shared_ptr<DropItem> newItem, std::shared_ptr<DropEffect> newEffect, int num,
                              int OnlineEnId) {
    if (!newItem || !newEffect) throw Error("A drop needs its item and its look.");
    item = std::move(newItem);
    effect = std::move(newEffect);
    count = num;
    OnlineEnid = OnlineEnId;
    delayshow = item->type == DropType::Coin ? CoinWaitSeconds : WaitSeconds;
    life = 0;
    lastFlash = 0;
    near = nullptr;
    immediatelyPick = false;
    isFlashing = false;
    isPicked = false;

    // Blinking switches the renderers, not their objects: one of those may be the piece itself.
    flashRenderer = Object()->AllBelow<MeshRenderer>(Include::Inactive);
    // The last use may have ended in the dark half of a blink.
    for (const auto& renderer : flashRenderer) renderer->SetEnabled(true);
    InsDic[Ref(this)] = item;
    SetEnabled(true);
}

void DropObject::ThrowTo(Vec3 target, float seconds, const Callback<void()>& onLanded) {
    // The tween is kept so that a pickup or Vanish can stop it halfway.
    flight = Tween::Move(Object(), target, seconds).Ease(Ease::OutExpo).OnComplete(onLanded);
}

void DropObject::FreeAll() {
    // Vanish erases from InsDic, so the loop walks over a map that was moved out first. Picked
    // pieces in flight are not in it and finish on their own.
    for (const auto& [piece, lying] : std::exchange(InsDic, {}))
        if (piece) piece->Vanish();
}

void DropObject::Vanish() {
    InsDic.erase(Ref(this));
    // A tween left running would go on moving the object after the pool has handed it out again.
    flight.Kill();
    SetEnabled(false);
    AssetCache::Free(Object());
}

// Covers objects that are destroyed without passing through Vanish.
void DropObject::Destroyed() { InsDic.erase(Ref(this)); }

void DropObject::Frame() {
    if (!item) return;
    if (isPicked) {
        Fly();
        return;
    }

    life += Time::Delta();
    // Set anew each frame: a seeker that finds somebody in range fills it, which holds back Idle
    // even if the pickup itself has to wait.
    near = nullptr;
    // An immediate piece skips both the wait and the search, and Idle hands it over.
    if (!immediatelyPick) {
        if (life < delayshow) return;
        if (item->monsteritem != 0)
            SeekMonster();
        else
            SeekGirl();
    }
    if (!near) Idle();
}

bool DropObject::IsInRange(Vec3 collector) const {
    return Utils::SqrDistance(Object()->Position(), collector) <= effect->pickupDistance * effect->pickupDistance;
}

void DropObject::SeekGirl() {
    const auto team = Fight::GetLocalTeam();
    if (!team) return;

    Ref<TeamMember> picker;
    // There is no break, so of several girls in range the last one in squad order gets the piece,
    // not the nearest.
    for (const auto& girl : team->members)
        if (girl->IsAlive() && IsInRange(girl->Position())) picker = girl;
    if (!picker) return;

    near = picker->Object();
    // The piece waits while any living girl is unable to act. `near` is already set, so it does
    // not expire meanwhile.
    if (item->actwait == 1 && !CanAllAct(*team)) return;
    GiveTo(picker);
    Audio::PlaySound(effect->pickupSound, near);
}

void DropObject::SeekMonster() {
    std::shared_ptr<DamageCompent> picker;
    for (const auto& unit : DamageCompentList::Instance().ComList)
        if (unit->canPick && unit->IsAlive() && IsInRange(unit->CurrPostion())) picker = unit;
    if (!picker) return;

    near = picker->Controller->Object();
    // `near` must be set by now, since Fly returns a picked piece without a goal to the pool.
    MarkPicked();
    DropMgr::PickupByMonster(*item, *picker);
    Audio::PlaySound(effect->pickupSound, near);
}

void DropObject::MarkPicked() {
    isPicked = true;
    InsDic.erase(Ref(this));
    // From here on Fly moves the piece, and the throw would pull against it.
    flight.Kill();
}

// The gift counts at once; the flight that follows is only for show. Marking comes first, so that
// whatever Pickup sets off no longer finds the piece among the lying ones.
void DropObject::GiveTo(const Ref<TeamMember>& girl) {
    MarkPicked();
    DropMgr::Pickup(item, effect, count, girl, OnlineEnid);
}

// With a warningTime of 8 and a lifeTime of 10, a piece blinks from second 8 and is lost at 10.
// With a warningTime of 0 it never expires: at second 10 it goes to the first living girl, or
// earlier once the level is won.
void DropObject::Idle() {
    const bool expires = effect->warningTime > 0;
    const bool isOver = life >= effect->lifeTime;
    if (expires && isOver) {
        Vanish();
        return;
    }
    if (expires && life >= effect->warningTime) {
        Blink();
        return;
    }

    // Pieces meant for monsters get no girl here and stay where they are.
    const auto girl = item->monsteritem == 0 ? FirstLivingGirl() : nullptr;
    if (!girl) return;
    if (isOver || immediatelyPick) {
        // When only the time is over, `near` stays null, and Fly removes the piece without a
        // flight.
        if (immediatelyPick) near = girl->Object();
        GiveTo(girl);
        Audio::PlaySound(effect->pickupSound, girl->Object());
    } else if (!expires && GameMode::instance && GameMode::instance->Successed()) {
        near = girl->Object();
        GiveTo(girl);
    }
}

// Binding leaves isFlashing false, so the first switch turns on renderers that are already on, and
// the first dark phase follows one interval later.
void DropObject::Blink() {
    if (Time::Now() - lastFlash <= BlinkSeconds) return;
    lastFlash = Time::Now();
    isFlashing = !isFlashing;
    for (const auto& renderer : flashRenderer) renderer->SetEnabled(isFlashing);
}

void DropObject::Fly() {
    if (!near) {
        Vanish();
        return;
    }

    const Vec3 goal = near->Position();
    if (Utils::SqrDistance(Object()->Position(), goal) > ArrivalDistance * ArrivalDistance) {
        Object()->LookAt(goal);
        // The step is capped at the remaining distance, so a long frame cannot overshoot. At 0.02
        // seconds a frame a step is 0.3 metres.
        Object()->Move(Vec3::Forward * std::min(FlySpeed * Time::Delta(), Distance(Object()->Position(), goal)));
        return;
    }

    if (!effect->pickupEffect.empty()) {
        if (const auto sparkle = EffectPool::Spawn(effect->pickupEffect, goal, near->Rotation())) {
            // As a child of the collector, the effect moves along with her or it.
            sparkle->SetParent(near);
            EffectPool::Free(sparkle, PickupEffectSeconds);
        }
    }
    Vanish();
}

void DropLine::Init(Ref<SceneObject> lineEffect, Ref<LineRenderer> renderer, float height,
                    Ref<SchoolAIController> monster, std::shared_ptr<const Items> items) {
    effect = std::move(lineEffect);
    line = std::move(renderer);
    EffHeight = std::clamp(height, 0.0f, 1.0f);
    controller = std::move(monster);
    itemDic = std::move(items);
}

void DropLine::SetStartItemAndItemDic(Ref<DropObject> start) { st = std::move(start); }

void DropLine::Stop() {
    st = nullptr;
    sort.clear();
}

// Builds the chain greedily and ignores the distances stored in the map. From a start at 0 with
// pieces at 5, 2 and 9 on a line, the order becomes 0, 2, 5, 9.
void DropLine::SortChain() {
    sort.assign(1, st);
    if (itemDic)
        for (const auto& [piece, distance] : *itemDic)
            if (piece && piece != st) sort.push_back(piece);

    for (auto next = sort.begin() + 1; next < sort.end(); ++next) {
        const Vec3 from = next[-1]->Object()->Position();
        const auto nearest = std::ranges::min_element(next, sort.end(), {}, [&](const auto& piece) {
            return (piece->Object()->Position() - from).SquaredLength();
        });
        // Brings the nearest piece to the front of the unsorted rest and keeps the others in their
        // order.
        std::rotate(next, nearest, nearest + 1);
    }
}

// The chain is rebuilt each frame, because pieces can move or disappear between two frames.
void DropLine::LateFrame() {
    if (!effect || !line || !st || !controller || !controller->HasDamageCom()) return;
    SortChain();

    // All points share one height, so the line stays level: a share of 0.5 and a collider height
    // of 2 give y = 1.
    const auto atLineHeight = [height = EffHeight * controller->CollideHeigh](Vec3 point) {
        return Vec3{point.x, height, point.z};
    };
    line->startWidth = LineWidth;
    line->endWidth = LineWidth;
    // One point more than the chain has pieces, as point 0 is the monster.
    line->SetPointCount(static_cast<int>(sort.size()) + 1);
    line->SetPoint(0, atLineHeight(controller->DamageCom()->CurrPostion()));
    for (int i = 0; i < std::ssize(sort); ++i) line->SetPoint(i + 1, atLineHeight(sort[i]->Object()->Position()));
}
} // namespace Game
