/*
 * Keeps one pooled icon for each skill that has a buff on the unit. Show takes an icon or updates
 * its count, UpdateSweeps moves the masks, and Remove gives the icon back; the pool lasts as long
 * as this object.
 */
#include "game/hud/screen/BuffIcons.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/assets/Pool.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/hud/screen/HudTools.h"

namespace Game {
using namespace Engine;

BuffIcons::BuffIcons(const std::string& poolName, const ObjectPtr& original, ObjectPtr iconRow, float unsweptSeconds)
    : pool(Hud::CreatePool(poolName, original)), row(std::move(iconRow)), maxUnsweptSeconds(unsweptSeconds) {}

BuffIcons::~BuffIcons() { Hud::EndPool(pool); }

void BuffIcons::Show(const std::string& iconPath, int skillId, int stacks, const DamageCompent* unit) {
    // The total time is read only when the icon is added. Without a unit it is 0.
    if (!icons.ContainsKey(skillId)) {
        const ObjectPtr root = pool->RebootSpawn(std::to_string(skillId));
        Hud::Attach(root, row);
        Hud::SetPicture(root->Get<Image>(), iconPath);
        icons.Add(skillId, {.Root = root,
                            .text = Hud::Part<UiText>(root, "Txt"),
                            .cdMask = Hud::Part<Image>(root, "CDmask"),
                            .totalTime = unit ? unit->GetStateTotalTime(skillId) : 0});
    }

    icons.Find(skillId)->text->SetText(stacks == 0 ? "" : std::to_string(stacks));
}

// A buff that is renewed within the frame gets the same icon back.
void BuffIcons::Remove(int skillId) {
    const BuffIcon* icon = icons.Find(skillId);
    if (!icon) return;

    // The pool reuses the object, so its mask is emptied first.
    icon->cdMask->SetFillShare(0);
    pool->WaitFree(std::to_string(skillId), icon->Root);
    icons.Remove(skillId);
}

void BuffIcons::Clear() {
    for (const int skillId : icons.Keys()) Remove(skillId);
}

void BuffIcons::UpdateSweeps(const DamageCompent& unit) {
    // With 4 of 10 seconds left the mask is 0.6 full.
    for (const auto& [skillId, icon] : icons)
        if (icon.totalTime > maxUnsweptSeconds)
            icon.cdMask->SetFillShare(1 - unit.GetStateTime(skillId) / icon.totalTime);
}
} // namespace Game
