/*
 * Defines four ServerMap steps, one taking a number and three taking a shared MapInfo, that only
 * pass their name to NOT_BUILT. The MapInfo comes by const reference, so no ownership is taken.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/ServerMap.h"

auto Game::ServerMap::Loading(unsigned int) -> void { NOT_BUILT("Loading"); }

auto Game::ServerMap::OnLoading(const std::shared_ptr<Game::MapInfo>&) -> void { NOT_BUILT("OnLoading"); }

auto Game::ServerMap::OnEnter(const std::shared_ptr<Game::MapInfo>&) -> void { NOT_BUILT("OnEnter"); }

auto Game::ServerMap::OnReady(const std::shared_ptr<Game::MapInfo>&) -> void { NOT_BUILT("OnReady"); }
