/*
 * Keeps text bubbles above objects of the scene. ShowPopInfo takes a bubble from the pool and
 * records it under the object's instance id. LateFrame moves and ages the recorded bubbles, and
 * closes those whose time is up or whose object is gone. RemovePop forgets the record at once but
 * returns the bubble to the pool only after its closing animation has had time to run.
 */
#include "game/hud/notices/FightPop.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/UiText.h"
#include "game/assets/Pool.h"
#include "game/hud/screen/HudTools.h"
#include "game/online/FightConfig.h"
#include "game/ui/animation/UIMultipleAnimation.h"

namespace Game {
using namespace Engine;
REGISTER(FightPop)

constexpr int ClosingAnimationGroup = 1;
constexpr float ClosingSeconds = 0.5f;

void FightPop::Created() {
    poolPop = Hud::CreatePool("Fight_Pop", popInfoTemplate);
    ins = this;
}

void FightPop::Destroyed() { Hud::EndPool(poolPop); }

Vec2 FightPop::GetAnchor(const Ref<UiRect>& anchor, Vec3 world, Vec3 up) {
    return Hud::Projection(anchor).OverWorld(world + up);
}

void FightPop::ShowPopInfo(const ObjectPtr& obj, const std::string& msg, float offset, float time) {
    // A server does not open the panel, so `ins` can still be null here and is checked again.
    if (!ins && !Online::FightConfig::IsServer()) Lua::Call("UI.Open", "UI_FightPop");
    if (!ins || !obj || ins->pops.ContainsKey(obj.Id())) return;

    const ObjectPtr bubble = ins->poolPop->Spawn();
    Hud::Part<UiText>(bubble, "Content/Text")->SetText(msg);
    ins->pops.Add(obj.Id(),
                  {.anchor = bubble->Get<UiRect>(), .transFrom = obj, .heightOffset = offset, .showTime = time});
}

void FightPop::RemovePop(const ObjectPtr& obj) {
    if (obj) RemovePop(obj.Id());
}

void FightPop::RemovePop(int id) {
    const PopInfo* pop = ins ? ins->pops.Find(id) : nullptr;
    if (!pop) return;

    // Read before the removal, because `pop` points into the record that is about to go.
    const ObjectPtr bubble = pop->anchor->Object();
    ins->pops.Remove(id);
    if (const auto animation = bubble->Get<UIMultipleAnimation>()) animation->RestartGroup(ClosingAnimationGroup);

    // The callback captures the pool itself, so it does not depend on `ins` half a second later.
    const Ref<Pool> pool = ins->poolPop;
    Timer::Add(ClosingSeconds, {pool, [pool, bubble] { pool->Free(bubble); }});
}

void FightPop::LateFrame() {
    const Hud::Projection projection(anchorPop);
    removeIds.clear();
    for (auto& [id, pop] : pops) {
        pop.elapesTime += Time::Delta();
        if (pop.transFrom)
            pop.anchor->SetAnchoredPosition(
                projection.OverWorld(pop.transFrom->Position() + Vec3::Up * pop.heightOffset));
        if (!pop.transFrom || pop.elapesTime >= pop.showTime) removeIds.push_back(id);
    }

    // Removed after the loop, since RemovePop changes the dictionary that the loop walks through.
    for (const int id : removeIds) RemovePop(id);
}
} // namespace Game
