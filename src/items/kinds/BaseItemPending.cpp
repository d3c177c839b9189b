/*
 * Members of BaseItem and OriginalItem that only name themselves to NOT_BUILT. The setters store
 * nothing, so bNew and bStoryNew return false even after SetNew(true) or SetStoryNew(true).
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "items/kinds/BaseItem.h"

auto Game::BaseItem::Init(unsigned int, unsigned int, unsigned int, unsigned int) -> void { NOT_BUILT("Init"); }

auto Game::BaseItem::IsLimit() const -> bool {
    NOT_BUILT("IsLimit");
    return {};
}

auto Game::BaseItem::bNew() const -> bool {
    NOT_BUILT("bNew");
    return {};
}

auto Game::BaseItem::SetNew(bool) -> void { NOT_BUILT("SetNew"); }

auto Game::BaseItem::bStoryNew() const -> bool {
    NOT_BUILT("bStoryNew");
    return {};
}

auto Game::BaseItem::SetStoryNew(bool) -> void { NOT_BUILT("SetStoryNew"); }

// Null, so check it before reading a field.
auto Game::OriginalItem::TemplateInfo() const -> std::shared_ptr<Game::OriginalTemplateInfo> {
    NOT_BUILT("TemplateInfo");
    return {};
}
