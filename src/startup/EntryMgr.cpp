#include "startup/EntryMgr.h"
#include "engine/NotBuilt.h"
#include "startup/maps/ScenePath.h"

namespace Game::Update {
void EntryMgr::Goto(ENodeType) { NOT_BUILT("enters another step"); }

bool EntryMgr::CheckBundleCRC(std::string_view, Engine::BytesView) {
    const bool isWrong = NOT_BUILT("compares the CRC with the version's record");
    return !isWrong;
}

const ScenePath& EntryMgr::sceneBundleDef() {
    static const ScenePath table = ScenePath::Load();
    return table;
}
} // namespace Game::Update
