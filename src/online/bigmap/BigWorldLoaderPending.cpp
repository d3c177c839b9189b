/*
 * Registers BigWorldLoader with its nested types and defines its members as bodies that pass their
 * own name to NOT_BUILT. Arguments go unread and no member is changed, so the calls have no effect
 * on one another here. Those with a result then return a value-initialised one, reached only if
 * NOT_BUILT returns: false, 0, an empty string or a null pointer, depending on the type.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/bigmap/BigWorldLoader.h"

// Full names are needed because these lines stand outside namespace Game.
REGISTER(Game::BigWorldLoader)
REGISTER(Game::BigWorldLoader::vector3)
REGISTER(Game::BigWorldLoader::quaternion)
REGISTER(Game::BigWorldLoader::PrefabsInfo)
REGISTER(Game::BigWorldLoader::OriginPrefabs)
REGISTER(Game::BigWorldLoader::SaveInfo)

auto Game::BigWorldLoader::SaveInfo::Load() -> Game::BigWorldLoader::SaveInfo {
    NOT_BUILT("Load");
    // Hands back a value-initialised SaveInfo by value; nothing is read from disk here.
    return {};
}

auto Game::BigWorldLoader::GetSavePath(const std::string&) -> std::basic_string<char> {
    NOT_BUILT("GetSavePath");
    return {};
}

auto Game::BigWorldLoader::inMesh(Engine::Vec3, const Game::BigWorldLoader::OriginPrefabs&) -> bool {
    NOT_BUILT("inMesh");
    return {};
}

auto Game::BigWorldLoader::getMoveMeshId(unsigned int, int, int) -> unsigned int {
    NOT_BUILT("getMoveMeshId");
    return {};
}

auto Game::BigWorldLoader::BlockAround(unsigned int) -> std::array<unsigned int, 9> {
    NOT_BUILT("BlockAround");
    // Value-initialising the array sets all nine entries to 0, so they do not stand for nine
    // different blocks.
    return {};
}

auto Game::BigWorldLoader::CellAt(Engine::Vec3, const Game::BigWorldLoader::OriginPrefabs&) -> unsigned int {
    NOT_BUILT("CellAt");
    // The same 0 comes back for every position, so it cannot tell one cell from another.
    return {};
}

auto Game::BigWorldLoader::posGetMeshId(Engine::Vec3) const -> unsigned int {
    NOT_BUILT("posGetMeshId");
    return {};
}

// Answers 0 like the Vec3 overload, so the two agree for any place.
auto Game::BigWorldLoader::posGetMeshId(float, float) const -> unsigned int {
    NOT_BUILT("posGetMeshId");
    return {};
}

auto Game::BigWorldLoader::GetScenceInfo(const std::string&) -> void { NOT_BUILT("GetScenceInfo"); }

auto Game::BigWorldLoader::MoveTo(Engine::Vec3) -> void { NOT_BUILT("MoveTo"); }

auto Game::BigWorldLoader::Created() -> void { NOT_BUILT("Created"); }

auto Game::BigWorldLoader::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::BigWorldLoader::CurrentCell() const -> const Game::BigWorldLoader::OriginPrefabs* {
    NOT_BUILT("CurrentCell");
    // This is a null pointer, so callers must test it before reading the cell.
    return {};
}

// The position is not stored, so a later CurrentCell or CheckAndLoad does not depend on it.
auto Game::BigWorldLoader::setPos(Engine::Vec3) -> void { NOT_BUILT("setPos"); }

auto Game::BigWorldLoader::CheckAndLoad() -> bool {
    NOT_BUILT("CheckAndLoad");
    // Yields false whatever was set before.
    return {};
}

auto Game::BigWorldLoader::MoveMesh(int, int) -> void { NOT_BUILT("MoveMesh"); }

auto Game::BigWorldLoader::LoadMesh() -> void { NOT_BUILT("LoadMesh"); }

auto Game::BigWorldLoader::LoadCell(unsigned int) -> void { NOT_BUILT("LoadCell"); }

auto Game::BigWorldLoader::Acquire(int) -> bool {
    NOT_BUILT("Acquire");
    // Yields false for each index, and no use is counted that Release would have to undo.
    return {};
}

auto Game::BigWorldLoader::Release(int) -> void { NOT_BUILT("Release"); }

auto Game::BigWorldLoader::CheckAndUnload() -> void { NOT_BUILT("CheckAndUnload"); }
