#include "app/startup/bundles/BundleState.h"
#include "app/startup/bundles/BuildBundleMgr.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/io/Hash.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "game/package/Dir.h"

namespace Game::Update {
using namespace Engine;
REGISTER(BundleState, BundleStateAll)

std::string BuildBundleDef::Storage() { return Dir::storage().append(Bundles); }

std::string BuildBundleDef::UpdateDir() { return Dir::update(); }

std::string BuildBundleDef::PathOf(std::string_view name) { return Path::Below(Storage(), name); }

// The set

void BundleStateAll::Init(States list) {
    lstBundleState = std::move(list);
    allBundles.clear();
    for (auto& state : lstBundleState) allBundles.insert_or_assign(state->bundleID, state);
}

void BundleStateAll::AddBundle(std::shared_ptr<BundleState> state) {
    if (state && allBundles.try_emplace(state->bundleID, state).second) lstBundleState.push_back(std::move(state));
}

void BundleStateAll::UpdateBundle(const std::shared_ptr<BundleState>& state) {
    if (!state) return;
    if (auto known = GetBundleStateByName(state->bundleID))
        *known = *state;
    else
        AddBundle(state);
}

std::string BundleStateAll::GetBundleNameByFileName(std::string_view path) const {
    const auto manager = mgr.lock();
    return path.empty() || !manager ? "" : manager->GetBundleNameByPath(path);
}

bool BundleStateAll::Lists(std::string_view path) const {
    const auto manager = mgr.lock();
    return manager && manager->Lists(path);
}

std::vector<std::string> BundleStateAll::GetBundleDependList(std::string_view, std::string_view path) const {
    if (path.empty()) Logger::Error("GetBundleDependList path is null, return empty.");
    return GetAllDependBundleFromPath(path);
}

std::vector<std::string> BundleStateAll::GetAllDependBundleFromPath(std::string_view filePath) const {
    const auto manager = mgr.lock();
    return filePath.empty() || !manager ? std::vector<std::string>() : manager->GetAllNeedBundleByPath(filePath);
}

std::int64_t BundleStateAll::GetBundleSize(std::string_view name) const {
    const auto state = GetBundleStateByName(name);
    return state ? state->size : 0;
}

BundleStateAll::Names BundleStateAll::GetBundleDependAll(std::string_view, std::string_view path) const {
    if (path.empty()) Logger::Error("GetBundleDependAll path is null, return empty. 场景路径现在还是空");
    const auto needs = GetAllDependBundleFromPath(path);
    return {needs.begin(), needs.end()};
}

// The file

static constexpr int VERSION = 4;
static constexpr std::uint32_t MAGIC_NUMBER = 0x3F3F3F3F;
static constexpr std::size_t HeadBytes = 16;
static constexpr std::size_t OldHeadBytes = 12;                       // without the CRC
static constexpr std::int64_t MaxBundleBytes = std::int64_t{1} << 40; // so that no sum of sizes overflows

static std::uint32_t CrcBehindHead(BytesView file) { return Crc32(file.subspan(HeadBytes)); }

static void WriteHead(std::size_t count, ByteStream& writer) {
    writer.Write<std::int32_t>(count);
    writer.Write<std::int32_t>(VERSION);
    writer.Write<std::uint32_t>(MAGIC_NUMBER);
    writer.Write<std::uint32_t>(0); // room for the CRC
}

static void WriteBundleState(ByteStream& writer, const BundleState& state) {
    writer.WriteUnitsText(state.bundleID);
    writer.Write<std::uint32_t>(state.crc);
    writer.Write<std::uint32_t>(state.compressCrc);
    writer.Write<std::int64_t>(state.size);
    for (int value : {static_cast<int>(state.fileType), static_cast<int>(state.fileState),
                      static_cast<int>(state.storePos), static_cast<int>(state.loadState), state.version, state.option})
        writer.Write<std::int32_t>(value);
    writer.Write<bool>(state.splitFromApk);
}

void BundleStateListSeriallizer::SaveToStream(const BundleStateAll::States& list, ByteStream& stream) {
    stream.Clear();
    WriteHead(list.size(), stream);
    for (const auto& state : list) WriteBundleState(stream, *state);

    const std::uint32_t crc = CrcBehindHead(stream.Bytes());
    stream.Seek(HeadBytes - sizeof crc);
    stream.Write<std::uint32_t>(crc);
    stream.Seek(stream.Length());
}

bool BundleStateListSeriallizer::SaveToBinaryFile(const BundleStateAll::States& list, const std::string& filename) {
    return Log::Guard(filename, [&] {
        ByteStream stream;
        SaveToStream(list, stream);
        Folder::Create(Path::FolderOf(filename));
        File::WriteLast(filename, stream.Bytes());
    });
}

static std::shared_ptr<BundleState> ReadOneBundleState(ByteSource& from, int version) {
    auto state = std::make_shared<BundleState>();
    state->bundleID = from.ReadUnitsText();
    if (!Path::StaysBelow(state->bundleID)) throw Error("a bundle's name leads outside: " + state->bundleID);
    state->crc = from.Read<std::uint32_t>();
    state->compressCrc = from.Read<std::uint32_t>();
    state->size = from.Read<std::int64_t>();
    if (state->size < -1 || state->size > MaxBundleBytes) throw Error("no bundle has the size of " + state->bundleID);
    state->fileType = static_cast<FileType>(from.Read<std::int32_t>());
    state->fileState = static_cast<FileState>(from.Read<std::int32_t>());
    state->storePos = static_cast<BundleStorePos>(from.Read<std::int32_t>());
    state->loadState = static_cast<BundleLoadState>(from.Read<std::int32_t>());
    state->version = from.Read<std::int32_t>();
    if (version > 2) state->option = from.Read<std::int32_t>();
    state->splitFromApk = from.Read<bool>();
    return state;
}

BundleStateAll::States BundleStateListSeriallizer::LoadFromStram(ByteSource& stream) {
    BundleStateAll all;
    Log::Guard("the bundle states", [&] {
        const auto count = stream.Read<std::int32_t>();
        const auto version = stream.Read<std::int32_t>();
        if (stream.Read<std::uint32_t>() != MAGIC_NUMBER) return;
        if (version >= VERSION) stream.Read<std::uint32_t>();
        for (int i = 0; i < count; ++i) all.UpdateBundle(ReadOneBundleState(stream, version));
    });
    return std::move(all.lstBundleState);
}

bool BundleStateListSeriallizer::SaveAppendToFile(const BundleStateAll::States& list, const std::string& path) {
    BundleStateAll::States all;
    const bool isRead = Log::Guard(path, [&] {
        if (!File::Exists(path) || File::Length(path) == 0) return;
        ByteStream old(File::ReadBytes(path));
        all = LoadFromStram(old);
    });
    all.insert(all.end(), list.begin(), list.end());
    return isRead && SaveToBinaryFile(all, path);
}

bool BundleStateListSeriallizer::CheckCRC(BytesView file) {
    if (file.size() < OldHeadBytes) return false;

    ByteReader head(file, sizeof(std::int32_t)); // behind the count
    const auto version = head.Read<std::int32_t>();
    if (head.Read<std::uint32_t>() != MAGIC_NUMBER) return false;
    return version < VERSION || (file.size() >= HeadBytes && head.Read<std::uint32_t>() == CrcBehindHead(file));
}
} // namespace Game::Update
