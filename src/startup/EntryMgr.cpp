/*
 * Answers for the entry flow whether bundles may load during play, and shares one table of scenes.
 */
#include "startup/EntryMgr.h"
#include "engine/NotBuilt.h"
#include "startup/PackageInfo.h"
#include "startup/maps/ScenePath.h"

namespace Game::Update {
// False as long as no PackageInfo is loaded; after that both flags must be set.
bool EntryMgr::IsOpenUpdaterWhilePlaying() {
    return PackageInfo::Instance && PackageInfo::Instance->enableUpdate && PackageInfo::Instance->isNewPack;
}

Engine::Routine EntryMgr::VerifyDownloads() {
    NOT_BUILT("runs the download manager's OnVerify");
    co_return;
}

void EntryMgr::Goto(ENodeType) { NOT_BUILT("enters another step"); }

bool EntryMgr::CheckBundleCRC(std::string_view, Engine::BytesView) {
    const bool isWrong = NOT_BUILT("compares the CRC with the version's record");
    return !isWrong;
}

std::uint32_t EntryMgr::GetCRCValue() { return NOT_BUILT("sums up the recorded checksums"); }

const ScenePath& EntryMgr::sceneBundleDef() {
    // Loaded by the first call and kept until the program ends, so the returned reference stays
    // valid.
    static const ScenePath table = ScenePath::Load();
    return table;
}
} // namespace Game::Update
