// The form of "version.data". Numbers are little-endian and 4 bytes long unless noted; a string has its length in
// front, in groups of 7 bits; every list begins with its count.
//     version, buildVersion
//     the last pack's number, or -1 for no packs; else a list of: key, size, count, isVoice (1), hash
//     a list of bundle names
//     a list of: file id, bundle index
//     a list of: name, size (8), hash, a list of dependencies, flag, updated (1), instream (1)
#include "app/startup/versions/VersionControl.h"
#include "engine/io/ByteStream.h"
#include "engine/io/Compress.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/text/Json.h"
#include "game/package/Dir.h"

namespace Game {
using namespace Engine;

namespace {
// Stands where the last pack's number would be. No list follows it, so a manifest without packs
// spends just the 4 bytes FF FF FF FF on this part.
constexpr int NoPacks = -1;
// The limit itself is refused, so 9,999 is the highest pack number that a file may give.
constexpr int MaxPacks = 10'000;

// The least bytes that an entry of each list takes.
constexpr std::size_t MinPackBytes = 11;
constexpr std::size_t MinNameBytes = 1;
constexpr std::size_t MinAssetBytes = 8;
// Name length 1, size 8, hash length 1, dependency count 4, flag 4 and two bools of 1 make 20,
// with both texts empty and no dependencies.
constexpr std::size_t MinRecordBytes = 20;

// Checks a count before the caller allocates for it, so that a damaged one can't demand gigabytes.
// With 40 bytes left and at least 20 for a record, a count of 2 passes and 3 throws. The caller
// still has to read each entry, which may be longer than the least.
int ReadCount(ByteSource& from, std::size_t minEntryBytes) {
    const int count = from.Read<std::int32_t>();
    // Dividing the rest avoids a product that could overflow. A rest too short for one entry gives
    // 0, which just an empty list passes.
    if (count < 0 || std::size_t(count) > from.Left() / minEntryBytes)
        throw Error(Text::Format("the version file has no room for its {0} entries", count));
    return count;
}

// A table that doesn't have to grow keeps the order of the file.
int CapacityFor(std::size_t count) { return static_cast<int>(count + count / 8 + 1); }

std::string ReadString(ByteSource& from) {
    const Bytes bytes = from.ReadBytes(from.ReadGroups());
    std::string text = Text::FromBytes(bytes);
    // Encoding the text again must give the same bytes. Otherwise decoding has altered it, and
    // ToBytes would write something else than was read.
    if (!std::ranges::equal(Text::BytesOf(text), bytes)) throw Error("a text in the version file isn't UTF-8");
    return text;
}

// Applied to the names of records, both from the binary file and from the older manifest. Throwing
// here is harmless to the manifest, since both callers are still filling local tables.
std::string CheckedName(std::string name) {
    if (!Path::StaysBelow(name)) throw Error("the version file names a bundle outside the data folder: " + name);
    return name;
}

std::optional<PackInfo> ReadPacks(ByteSource& from) {
    PackInfo packs{.count = from.Read<std::int32_t>()};
    // Has to precede the range check, which would refuse -1 as a negative number.
    if (packs.count == NoPacks) return std::nullopt;
    if (packs.count < 0 || packs.count >= MaxPacks)
        throw Error(Text::Format("the version file can't have packs up to number {0}", packs.count));

    // The list has a count of its own: the number read above is that of the last pack and says
    // nothing about how many entries follow.
    for (int left = ReadCount(from, MinPackBytes); left > 0; --left) {
        PackFileInfo& pack = packs.files[ReadString(from)];
        pack.size = from.Read<std::int32_t>();
        pack.count = from.Read<std::int32_t>();
        pack.isVoice = from.Read<bool>();
        pack.hash = ReadString(from);
    }
    return packs;
}

// A name's place in this list is its index, by which assets and dependencies refer to it, so the
// order must be kept.
std::vector<std::string> ReadNames(ByteSource& from) {
    std::vector<std::string> names(ReadCount(from, MinNameBytes));
    for (std::string& name : names) name = ReadString(from);
    return names;
}

SimpleDictionary<std::uint32_t, int> ReadAssets(ByteSource& from) {
    const int count = ReadCount(from, MinAssetBytes);
    SimpleDictionary<std::uint32_t, int> assets(CapacityFor(count));
    for (int i = 0; i < count; ++i) {
        // The id is read in a statement of its own because C++ doesn't fix the order in which a
        // call's arguments are evaluated; two reads inside Add could swap id and index.
        const auto id = from.Read<std::uint32_t>();
        assets.Add(id, from.Read<std::int32_t>());
    }
    return assets;
}

// Reads the fields in the order in which WriteRecord puts them. A change to one needs the same
// change in the other, or the fields after it are read from the wrong bytes.
BundleNode ReadRecord(ByteSource& from) {
    BundleNode node;
    node.size = from.Read<std::int64_t>();
    node.hash = ReadString(from);
    node.deps.resize(ReadCount(from, sizeof(std::int32_t)));
    for (int& index : node.deps) index = from.Read<std::int32_t>();
    node.flag = from.Read<std::int32_t>();
    node.updated = from.Read<bool>();
    node.instream = from.Read<bool>();
    return node;
}

SimpleDictionary<std::string, BundleNode> ReadRecords(ByteSource& from) {
    const int count = ReadCount(from, MinRecordBytes);
    SimpleDictionary<std::string, BundleNode> records(CapacityFor(count));
    for (int i = 0; i < count; ++i) {
        // Read ahead of the call to Add, for the same reason as the id in ReadAssets.
        const std::string name = CheckedName(ReadString(from));
        records.Add(name, ReadRecord(from));
    }
    return records;
}

void WritePacks(ByteStream& to, const std::optional<PackInfo>& packs) {
    to.Write<std::int32_t>(packs ? packs->count : NoPacks);
    if (!packs) return;

    to.Write<std::int32_t>(packs->files.size());
    for (auto& [key, pack] : packs->files) {
        to.WriteText(key);
        to.Write<std::int32_t>(pack.size);
        to.Write<std::int32_t>(pack.count);
        to.Write<bool>(pack.isVoice);
        to.WriteText(pack.hash);
    }
}

void WriteRecord(ByteStream& to, const BundleNode& node) {
    to.Write<std::int64_t>(node.size);
    to.WriteText(node.hash);
    to.Write<std::int32_t>(node.deps.size());
    for (const int index : node.deps) to.Write<std::int32_t>(index);
    to.Write<std::int32_t>(node.flag);
    to.Write<bool>(node.updated);
    to.Write<bool>(node.instream);
}

// Runs a step that may throw. Returns false after logging why it did.
bool Succeeds(auto&& step) {
    // Catches what derives from std::exception; anything else passes through to the caller.
    try {
        step();
        return true;
    } catch (const std::exception& error) {
        Log::Exception(error);
        return false;
    }
}
} // namespace

void VersionControl::InitFrom(ByteSource& stream) {
    // Held while reading too, so other threads wait for the whole load. The mutex is recursive, so
    // a caller that has locked the manifest already may call this.
    const std::lock_guard guard(mutex);
    // An empty stream is accepted as a manifest without assets and records, not refused as
    // damaged. The version numbers, packs and names keep their values.
    if (stream.Length() == 0) {
        a2b.Clear();
        abinfo.Clear();
        return;
    }

    // Everything is read into locals first. If a read throws, even at the last record, no field
    // has been touched yet and the old manifest remains.
    const int newVersion = stream.Read<std::int32_t>();
    const int newBuild = stream.Read<std::int32_t>();
    auto packs = ReadPacks(stream);
    auto names = ReadNames(stream);
    auto assets = ReadAssets(stream);
    auto records = ReadRecords(stream);

    version = newVersion;
    buildVersion = newBuild;
    // A file without packs leaves the present packInfo in place, whereas the conversion from
    // VersionControlOld overwrites it even with nothing.
    if (packs) packInfo = std::move(packs);
    bundles = std::move(names);
    a2b = std::move(assets);
    abinfo = std::move(records);
    ToSimple();
}

bool VersionControl::InitFrom(BytesView bytes) {
    ByteReader reader(bytes);
    return Succeeds([&] { InitFrom(reader); });
}

bool VersionControl::InitFrom(const std::string& path) {
    Bytes bytes;
    // The order matters: a missing file ends it unlogged, a failed read is logged by Succeeds, and
    // damaged contents are logged by the last call. So one failure gives one log entry.
    return File::Exists(path) && Succeeds([&] { bytes = File::ReadBytes(path); }) && InitFrom(bytes);
}

void VersionControl::InitFrom(const VersionControlOld& old) {
    // Both tables are built before the lock is taken, so a bad name throws while the manifest is
    // unchanged, and other threads wait just for the assignments. Unlike the forms that return a
    // bool, this one leaves the exception to its caller.
    SimpleDictionary<std::uint32_t, int> assets(CapacityFor(old.a2b.size()));
    for (auto& [id, index] : old.a2b) assets.Add(id, index);
    SimpleDictionary<std::string, BundleNode> records(CapacityFor(old.abinfo.size()));
    for (auto& [name, node] : old.abinfo) records.Add(CheckedName(name), node);

    const std::lock_guard guard(mutex);
    version = old.version;
    buildVersion = old.buildVersion;
    packInfo = old.packInfo;
    bundles = old.bundles;
    a2b = std::move(assets);
    abinfo = std::move(records);
    ToSimple();
}

std::shared_ptr<VersionControl> VersionControl::FromBytes(BytesView bytes) {
    auto manifest = std::make_shared<VersionControl>();
    // Empty input gives an empty manifest, not null, because InitFrom accepts it.
    return manifest->InitFrom(bytes) ? manifest : nullptr;
}

std::shared_ptr<VersionControl> VersionControl::LoadFromDir(const std::string& dir) {
    auto manifest = std::make_shared<VersionControl>();
    // The result can be ignored: a failed load leaves the new manifest as constructed, which is
    // the empty one promised.
    manifest->InitFrom(dir + "/" + FileName);
    return manifest;
}

void VersionControl::CheckOldVersion() {
    const std::string path = Dir::storage() + "version.zip";
    if (!File::Exists(path)) return;

    Succeeds([&] {
        const auto old = Json::Read<VersionControlOld>(Text::FromBytes(Inflate(File::ReadBytes(path))));
        // Throwing takes this case the same way as a failed read or inflation: it is logged and
        // the archive stays.
        if (!old) throw Error("\"" + path + "\" is empty");

        VersionControl manifest;
        manifest.InitFrom(*old);
        // The archive goes only after the new file has been saved. If saving fails, it is still
        // there for the next call to convert.
        if (manifest.SaveToStorage()) File::Delete(path);
    });
}

Bytes VersionControl::ToBytes() const {
    // One lock over all parts keeps the indexes in step with the names they point to while a
    // worker edits the manifest.
    const std::lock_guard guard(mutex);
    ByteStream to;
    to.Write<std::int32_t>(version);
    to.Write<std::int32_t>(buildVersion);
    WritePacks(to, packInfo);

    to.Write<std::int32_t>(bundles.size());
    for (const std::string& name : bundles) to.WriteText(name);

    to.Write<std::int32_t>(a2b.Count());
    // Entries are written in the table's own order. That the tables keep the file's order on
    // loading is what lets a loaded manifest give back identical bytes.
    for (auto& [id, index] : a2b) {
        to.Write<std::uint32_t>(id);
        to.Write<std::int32_t>(index);
    }

    to.Write<std::int32_t>(abinfo.Count());
    for (auto& [name, node] : abinfo) {
        to.WriteText(name);
        WriteRecord(to, node);
    }
    return to.Take();
}

bool VersionControl::SaveTo(const std::string& path) const {
    // ToBytes runs inside the step, so its exceptions are logged as well, and it finishes before
    // the file is opened for writing.
    return Succeeds([&] { File::Write(path, ToBytes()); });
}

bool VersionControl::SaveToDir(const std::string& dir) const {
    return Succeeds([&] { File::WriteLast(dir + "/" + FileName, ToBytes()); });
}

bool VersionControl::SaveToStorage() const { return SaveToDir(Path::DataFolder()); }
} // namespace Game
