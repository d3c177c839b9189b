/*
 * Sends the map's life cycle, its queries and its loading steps to NOT_BUILT, each under its own
 * name. Methods with a result follow the call with a default value, and the sequences are
 * coroutines that end in co_return.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "startup/maps/Map.h"

auto Game::Map::Initialize() -> void { NOT_BUILT("Initialize"); }

auto Game::Map::InitLuaCB() -> void { NOT_BUILT("InitLuaCB"); }

auto Game::Map::ReleaseLuaCB() -> void { NOT_BUILT("ReleaseLuaCB"); }

auto Game::Map::InitSingle() -> void { NOT_BUILT("InitSingle"); }

// The empty braces make a null pointer here, not an empty MapInfo.
auto Game::Map::Find(int) -> std::shared_ptr<Game::MapInfo> {
    NOT_BUILT("Find");
    return {};
}

// Both overloads of Load pass the same label, so the label alone doesn't tell which of them was
// called.
auto Game::Map::Load(int) -> bool {
    NOT_BUILT("Load");
    return {};
}

auto Game::Map::Load(const std::string&, const Engine::Callback<void()>&) -> bool {
    NOT_BUILT("Load");
    return {};
}

// Both maps come as shared pointers by reference, so the call takes no share in either.
auto Game::Map::CheckNeedIgnoreMusic(const std::shared_ptr<Game::MapInfo>&, const std::shared_ptr<Game::MapInfo>&)
    -> bool {
    NOT_BUILT("CheckNeedIgnoreMusic");
    return {};
}

auto Game::Map::EnterGame() -> void { NOT_BUILT("EnterGame"); }

auto Game::Map::ReadyGame() -> void { NOT_BUILT("ReadyGame"); }

auto Game::Map::PassGame() -> void { NOT_BUILT("PassGame"); }

auto Game::Map::FailedGame() -> void { NOT_BUILT("FailedGame"); }

// The default of an int is 0, unlike the -1 that id gives when there is no map.
auto Game::Map::musicId() -> int {
    NOT_BUILT("musicId");
    return {};
}

// The text queries, here and below, default to an empty string.
auto Game::Map::scene() -> std::basic_string<char> {
    NOT_BUILT("scene");
    return {};
}

auto Game::Map::type() -> std::basic_string<char> {
    NOT_BUILT("type");
    return {};
}

auto Game::Map::mapName() -> std::basic_string<char> {
    NOT_BUILT("mapName");
    return {};
}

// The three yes-or-no queries from here on default to false.
auto Game::Map::isStoryChapter() -> bool {
    NOT_BUILT("isStoryChapter");
    return {};
}

auto Game::Map::isMain() -> bool {
    NOT_BUILT("isMain");
    return {};
}

auto Game::Map::isLogin() -> bool {
    NOT_BUILT("isLogin");
    return {};
}

auto Game::Map::SetDisableMusic(bool) -> void { NOT_BUILT("SetDisableMusic"); }

auto Game::Map::OnButtonClickPhoneBack() -> void { NOT_BUILT("OnButtonClickPhoneBack"); }

auto Game::Map::QuitGame() -> void { NOT_BUILT("QuitGame"); }

auto Game::Map::Created() -> void { NOT_BUILT("Created"); }

auto Game::Map::PhysicsStep() -> void { NOT_BUILT("PhysicsStep"); }

auto Game::Map::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::Map::LateFrame() -> void { NOT_BUILT("LateFrame"); }

auto Game::Map::Paused(bool) -> void { NOT_BUILT("Paused"); }

// The row is taken by value, so the coroutine's frame keeps it alive even if loadingInfo changes
// in the meantime.
auto Game::Map::LoadSequence(std::shared_ptr<Game::MapInfo>) -> Engine::Routine {
    NOT_BUILT("LoadSequence");
    co_return;
}

auto Game::Map::DecideMusic(const std::shared_ptr<Game::MapInfo>&) -> void { NOT_BUILT("DecideMusic"); }

// This sequence and the next take no arguments; as members, they hold only a plain pointer to the
// map, which has to outlive them.
auto Game::Map::EnterSequence() -> Engine::Routine {
    NOT_BUILT("EnterSequence");
    co_return;
}

auto Game::Map::PreloadSequence() -> Engine::Routine {
    NOT_BUILT("PreloadSequence");
    co_return;
}

auto Game::Map::CheckScreenSize() -> void { NOT_BUILT("CheckScreenSize"); }
