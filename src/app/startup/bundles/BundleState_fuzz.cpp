// The readers of a new-style package's state file and tables, and of the signed list.
#include "app/startup/bundles/BundleState.h"
#include "app/startup/bundles/BundleTables.h"
#include "engine/io/File.h"
#include "game/assets/bundles/BundleTrust.h"
#include <cstdlib>

using namespace Engine;
using namespace Game::Update;

static void Demand(bool holds) {
    if (!holds) std::abort();
}

// What is read has only safe names, and reads the same once it has been written again.
static void ReadStates(BytesView file) {
    BundleStateListSeriallizer::CheckCRC(file);
    ByteReader reader(file);
    const auto states = BundleStateListSeriallizer::LoadFromStram(reader);
    for (const auto& state : states) Demand(Path::StaysBelow(state->bundleID));

    ByteStream again;
    BundleStateListSeriallizer::SaveToStream(states, again);
    again.Seek(0);
    Demand(BundleStateListSeriallizer::CheckCRC(again.Bytes()));
    Demand(BundleStateListSeriallizer::LoadFromStram(again).size() == states.size());
}

static void ReadTables(BytesView bytes) {
    const std::string file = Path::DataFolder() + "/table";
    File::Write(file, bytes);

    BundleDepend::Map depend;
    BundleDepend::LoadDepend(file, depend);
    SceneIds::Map scenes;
    SceneIds::LoadBinaryFile(scenes, file);
    BundleIds ids;
    ids.LoadBundles(file);
    for (const std::string& name : ids.bundles) Demand(Path::StaysBelow(name));
}

static bool IsAccepted(BytesView list) try {
    Game::BundleTrust::Offer(list, Path::DataFolder() + "/").Accept();
    return true;
} catch (const Error&) {

    return false;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const BytesView input(data, size);
    ReadStates(input);
    ReadTables(input);
    Demand(!IsAccepted(input));

    // Chance would hardly find a whole head, so the input is also tried as the records behind one.
    Bytes file{9, 0, 0, 0, 3, 0, 0, 0, '?', '?', '?', '?'};
    file.insert(file.end(), input.begin(), input.end());
    ReadStates(file);
    return 0;
}
