/*
 * Fills an item cell from a template and shows how many of the item there are. Created looks up
 * the parts that the other methods write to, so it has to run first.
 */
#include "game/ui/items/UI_Item.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/config/records/Items.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/scripting/LuaUtils.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"

namespace Game {
REGISTER(UI_Item)

static std::string CountText(std::int64_t count) { return Utils::FormatString(std::to_string(count)); }

void UI_Item::Created() {
    _icon = Panels::Part<Engine::Image>(Object(), "Icon");
    _num = Panels::Part<Engine::UiText>(Object(), "TxtNum");
    _new = Object()->Child("New");
    _mask = Object()->Child("Mask");
    ShowNew(false);
}

void UI_Item::SetGDPL(std::uint32_t g, std::uint32_t d, std::uint32_t p, std::uint32_t l, std::uint32_t count) {
    // Genre 0 skips the lookup. Without a template, both icon and count stay untouched.
    const auto info = g == 0 ? nullptr : ItemMgr::GetItemInfo(g, d, p, l);
    if (!info) return;

    _icon->SetSprite(LuaUtils::LoadSprite(info->IconId));
    _num->SetText(CountText(count));
}

void UI_Item::ShowNew(bool show) { Panels::Show(_new, show); }

void UI_Item::ShowCount(bool show) {
    Panels::Show(_num, show);
    // Hidden even when the count is shown, since this overload knows of no total to fall short of.
    Panels::Show(_mask, false);
}

void UI_Item::ShowCount(std::int64_t cur, std::int64_t total) {
    _num->SetText(CountText(cur) + "/" + CountText(total));
    // With 3 of 10 the mask appears; with 10 of 10 it doesn't.
    Panels::Show(_mask, cur < total);
}
} // namespace Game
