/*
 * Keeps one picture bubble for each unit and holds it over that unit on the screen. The static
 * Show goes through the Lua screen, while Set creates or reuses a bubble and restarts its time.
 * LateFrame then moves each bubble, hides it when its time is up, and removes it once its unit is
 * gone.
 */
#include "game/hud/notices/UI_FightEmotion.h"
#include "core/Lua.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/Image.h"
#include "game/assets/SpriteAtlasMgr.h"
#include "game/camera/FightingCamera.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/hud/screen/HudTools.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/LocalStatus.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
REGISTER(UI_FightEmotion)

constexpr float BubbleSeconds = 3.5f;
constexpr Vec3 BubbleOffset{1.5f, 3, 0}; // metres from the unit

static Ref<Camera> FightCamera() {
    const auto& level = GameMode::instance;
    return level && level->fightCamera ? level->fightCamera->GetCamera() : nullptr;
}

void UI_FightEmotion::Created() {
    // The template serves only as the source of clones and is never shown itself.
    bubbleTemplate->SetActive(false);
    Ins = this;
}

void UI_FightEmotion::Show(const ObjectPtr& trans, int emotionIdx) {
    if (!trans) return;

    Lua::Call("UI.Open", "UI_FightEmotion");
    Lua::Call("UI.Call", "UI_FightEmotion", "Show", trans, emotionIdx);
}

void UI_FightEmotion::Set(const ObjectPtr& trans, const std::string& path) {
    if (!trans) return;

    UINpcData& bubble = BubbleOf(trans);
    Hud::Show(bubble.rect, true);
    // The time must be set before Update, which would hide a reused bubble at once if its old time
    // had run out.
    bubble.showTime = Time::Now();
    bubble.icon->SetSprite(SpriteAtlasMgr::Ins->LoadSprite(path));
    bubble.Update();
}

// The reference points into the vector, so it holds only until a bubble is added or erased.
UI_FightEmotion::UINpcData& UI_FightEmotion::BubbleOf(const ObjectPtr& unit) {
    const auto known = std::ranges::find(allNpcs, unit, &UINpcData::owner);
    if (known != allNpcs.end()) return *known;

    const ObjectPtr copy = Utils::Clone(bubbleTemplate, bubbleTemplate->Parent(), /*active=*/true);
    allNpcs.push_back({.owner = unit, .rect = copy->Get<UiRect>(), .icon = Hud::Part<Image>(copy, "Emoji")});
    return allNpcs.back();
}

void UI_FightEmotion::LateFrame() {
    for (const UINpcData& bubble : allNpcs) {
        if (bubble.owner)
            bubble.Update();
        else
            Scene::Destroy(bubble.rect->Object());
    }
    // Entries go in a second pass, as erasing inside the loop above would upset its iteration.
    std::erase_if(allNpcs, [](const UINpcData& bubble) { return !bubble.owner; });
}

void UI_FightEmotion::UINpcData::Update() const {
    // A bubble shown at 10 seconds hides from 13.5 on. Its entry stays, ready for the unit's next
    // emotion.
    if (Time::Now() - showTime >= BubbleSeconds) {
        Hud::Show(rect, false);
        return;
    }

    // The anchored position is relative to the parent, so the projection is made for the parent's
    // rectangle.
    const Hud::Projection projection(rect->Object()->Parent()->Get<UiRect>(), FightCamera());
    rect->SetAnchoredPosition(projection.OverWorld(owner->Position() + BubbleOffset));
}

void UI_FightEmotion::SendToServer(int index) {
    const auto player = Fight::GetLocalPlayer();
    if (player && player->localStatus) player->localStatus->localStatusSendEmotion().Update(index);
}
} // namespace Game
