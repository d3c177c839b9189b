/*
 * Lets a script reach the widgets of a screen by name. Created copies the item list into a
 * dictionary; the methods then go through GetItemComponent, which uses Target to find the object
 * and picks the component by class. A failed step is logged and yields null, on which the methods
 * do nothing. Calls made before Created therefore find no listed widget.
 */
#include "game/scripting/LuaBind.h"
#include "core/Lua.h"
#include "engine/reflect/Register.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/config/settings/Localization.h"
#include "game/scripting/LuaUtils.h"

REGISTER(Game::LuaBind, Game::LuaBind::RefItem, Game::LuaItemBind, Game::LuaColliderTrigger)

namespace Game {
using Engine::Ref, Engine::Button, Engine::Image, Engine::RawImage, Engine::UiText;

void LuaBind::Created() {
    // Entries are copied, so later changes to items don't reach the dictionary.
    for (const RefItem& item : items) dicRefItems.insert_or_assign(item.name, item);
}

// Logs an unknown name and an entry without an object differently. GetItemComponent adds its own
// message only if there is a target, so a failure is reported once.
Ref<Engine::SceneObject> LuaBind::Target(const std::string& name) const {
    const RefItem* item = dicRefItems.Find(name);
    if (!item)
        Logger::Error("can not find lua bind, name:{0}, in {1}", name, Object());
    else if (!item->target)
        Logger::Error("lua bind target is null, name:{0}", name);
    return item && item->target ? item->target : nullptr;
}

void LuaBind::OnClick(const std::string& name, const Engine::Callback<void()>& action) {
    // Adds to the existing actions: binding twice makes one click run both. OnClearAndClick avoids
    // that.
    if (const auto button = GetItemComponent<Button>(name)) button->OnClick().Add(action);
}

void LuaBind::OnClearAndClick(const std::string& name, const Engine::Callback<void()>& action) {
    if (const auto button = GetItemComponent<Button>(name)) {
        button->OnClick().Clear();
        button->OnClick().Add(action);
    }
}

void LuaBind::SetSprite(const std::string& name, const std::string& path) {
    // The sprite is loaded only after the image has been found, so a wrong name costs no loading.
    if (const auto image = GetItemComponent<Image>(name)) image->SetOverrideSprite(LuaUtils::LoadSprite(path));
}

void LuaBind::SetSprite(const std::string& name, const Ref<Engine::Sprite>& sprite) {
    if (const auto image = GetItemComponent<Image>(name)) image->SetOverrideSprite(sprite);
}

void LuaBind::SetRawImage(const std::string& name, const std::string& path) {
    if (const auto image = GetItemComponent<RawImage>(name)) image->SetTexture(LuaUtils::LoadTexture2D(path));
}

void LuaBind::SetRawImage(const std::string& name, const Ref<Engine::Texture>& texture) {
    if (const auto image = GetItemComponent<RawImage>(name)) image->SetTexture(texture);
}

void LuaBind::SetText(const std::string& name, const std::string& text) {
    if (const auto label = GetItemComponent<UiText>(name)) label->SetText(text);
}

void LuaBind::SetTextByKey(const std::string& name, const std::string& key) {
    // The key is looked up at the time of the call; for another language the method has to be
    // called again.
    if (const auto label = GetItemComponent<UiText>(name)) label->SetText(Localization::Get(key));
}

void LuaColliderTrigger::OnMouseUpAsButton() {
    // Without an event name a click stays silent. Otherwise the script gets the name and the
    // clicked object, so several objects can share one event.
    if (!EventName.empty()) Lua::Call("Trigger.OnClick", EventName, Object());
}
} // namespace Game
