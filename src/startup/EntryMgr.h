#pragma once
#include "engine/io/Bytes.h"
#include <string_view>

namespace Game {
class ScenePath;
}
namespace Game::Update {
// The way from the first scene into the game: notice, login, version check and patch.
class EntryMgr {
  public:
    // Whether the stored bytes of a scrambled bundle are those of the current version; nothing known means yes.
    static bool CheckBundleCRC(std::string_view name, Engine::BytesView bytes);
    static const ScenePath& sceneBundleDef(); // loaded when first asked for
};
} // namespace Game::Update
