/*
 * Registers the drop types and passes each call's name to NOT_BUILT.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/drops/DropItem.h"

REGISTER(Game::DropEffect)
REGISTER(Game::DropItem)
REGISTER(Game::DropItem::Attachment)

auto Game::DropEffect::LoadAll() -> void { NOT_BUILT("LoadAll"); }

// Null for every id, so callers have to check the result before using it.
auto Game::DropEffect::Find(int) -> std::shared_ptr<Game::DropEffect> {
    NOT_BUILT("Find");
    return {};
}

auto Game::DropItem::Attachment::IsCoin() const -> bool {
    NOT_BUILT("IsCoin");
    return {};
}

auto Game::DropItem::LoadAll() -> void { NOT_BUILT("LoadAll"); }

auto Game::DropItem::Find(int) -> std::shared_ptr<Game::DropItem> {
    NOT_BUILT("Find");
    return {};
}
