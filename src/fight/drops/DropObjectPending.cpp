/*
 * Registers DropObject and DropLine and gives their methods bodies that pass the method's own name
 * to NOT_BUILT. No body reads its arguments or touches a member, so these calls leave nothing
 * behind in the object and need no particular order among themselves.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/drops/DropObject.h"

REGISTER(Game::DropObject)
REGISTER(Game::DropLine)

auto Game::DropObject::BindDropItem(std::shared_ptr<Game::DropItem>, std::shared_ptr<Game::DropEffect>, int, int)
    -> void {
    NOT_BUILT("BindDropItem");
}

auto Game::DropObject::FreeAll() -> void { NOT_BUILT("FreeAll"); }

auto Game::DropObject::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::DropObject::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::DropObject::SeekGirl() -> void { NOT_BUILT("SeekGirl"); }

auto Game::DropObject::SeekMonster() -> void { NOT_BUILT("SeekMonster"); }

auto Game::DropObject::IsInRange(Engine::Vec3) const -> bool {
    NOT_BUILT("IsInRange");
    // The value-initialised bool is false, which a caller reads as out of range for any position
    // it passes.
    return {};
}

auto Game::DropObject::GiveTo(const Engine::Ref<Game::TeamMember>&) -> void { NOT_BUILT("GiveTo"); }

auto Game::DropObject::Idle() -> void { NOT_BUILT("Idle"); }

auto Game::DropObject::Blink() -> void { NOT_BUILT("Blink"); }

auto Game::DropObject::Fly() -> void { NOT_BUILT("Fly"); }

// The map arrives as shared ownership of const data: a holder of this pointer keeps the map alive
// but cannot add or remove entries through it.
auto Game::DropLine::Init(Engine::Ref<Engine::SceneObject>, Engine::Ref<Engine::LineRenderer>, float,
                          Engine::Ref<SchoolAIController>,
                          std::shared_ptr<const Engine::OrderedMap<Engine::Ref<Game::DropObject>, float>>) -> void {
    NOT_BUILT("Init");
}

auto Game::DropLine::SetStartItemAndItemDic(Engine::Ref<Game::DropObject>) -> void {
    NOT_BUILT("SetStartItemAndItemDic");
}

auto Game::DropLine::Stop() -> void { NOT_BUILT("Stop"); }

auto Game::DropLine::LateFrame() -> void { NOT_BUILT("LateFrame"); }

auto Game::DropLine::SortChain() -> void { NOT_BUILT("SortChain"); }
