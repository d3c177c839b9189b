#include "app/startup/bundles/BundleTables.h"
#include "app/startup/bundles/StoredJson.h"
#include "core/Logger.h"
#include "engine/Error.h"
#include "engine/io/ByteStream.h"
#include "engine/io/File.h"
#include "engine/io/Hash.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include <unistd.h>

namespace Game::Update {
using namespace Engine;
REGISTER(BundleIds, BundleDepend, SceneIds, SceneIdsReadable, BuildDepend, BuildDepend::Data)
SCRIPT_LIMITS(SceneIds).NilIfEmpty({"GetBundlesByName"});

std::string FixedBundleOf(std::string_view path) {
    const auto has = [&](std::string_view part) { return path.find(part) != path.npos; };
    if (has("/LuaGen/")) return "lua.u";
    if (!has("/SettingGen/")) {
        Logger::Error("找不到文件对应的Bundle: {0}，请注意动态加载的文件必须位于AssetBundle目录下，或者是固定目录",
                      path);
        return {};
    }

    if (has("Language/generate/")) return "lang.u";
    return has("SettingGen/Cartoon/") || has("SettingGen/AnimatorEvent/") ? "com.u" : "setting.u";
}

void BundleIds::LoadBundles(const std::string& path) {
    Log::Guard(path, [&] {
        auto names = Json::Read<BundleIds>(File::ReadText(path)).value_or(BundleIds()).bundles;
        for (auto& name : names)
            if (!Path::StaysBelow(name)) throw Error("a bundle's name leads outside: " + name);
        Init(std::move(names));
    });
}

void BundleIds::Init(std::vector<std::string> names) {
    bundles = std::move(names);
    name2Idx.clear();
    for (std::size_t i = 0; i < bundles.size(); ++i) name2Idx.insert_or_assign(bundles[i], static_cast<int>(i));
}

std::string BundleIds::GetBundleNameByIdx(int idx) const {
    return idx >= 0 && idx < std::ssize(bundles) ? bundles[idx] : "";
}

std::vector<std::string> BundleIds::GetBundleNamesByIds(const std::vector<int>& ids) const {
    std::vector<std::string> names;
    for (int id : ids)
        if (std::string name = GetBundleNameByIdx(id); !name.empty()) names.push_back(std::move(name));
    return names;
}

// Numbers have 16 bits in both tables.
static void WriteIds(ByteStream& stream, const std::vector<int>& ids) {
    for (int id : ids) {
        if (static_cast<std::int16_t>(id) != id) throw Error(Text::Format("the number {0} doesn't fit", id));
        stream.Write<std::int16_t>(id);
    }
}

static std::vector<int> ReadIds(ByteSource& from, int count) {
    if (count < 0 || static_cast<std::size_t>(count) > from.Left() / 2) throw Error("it is cut off");
    std::vector<int> ids(count);
    for (int& id : ids) id = from.Read<std::int16_t>();
    return ids;
}

template <class Fill>
static bool SaveFile(const std::string& name, Fill&& fill) {
    return Log::Guard(name, [&] {
        ByteStream stream;
        fill(stream);
        Folder::Create(Path::FolderOf(name));
        File::Write(name, stream.Bytes());
    });
}

std::uint32_t BundleDepend::KeyOf(std::string_view path) {
    std::string low; // the low byte of each 16-bit character
    for (char16_t unit : Text::Units(path)) low += static_cast<char>(unit);
    return Crc32(Text::BytesOf(low));
}

void BundleDepend::LoadDepend(const std::string& fileName, Map& lst) {
    if (!File::Exists(fileName)) {
        Logger::Error("file does't exist: {0}", fileName);
        return;
    }

    Log::Guard(fileName, [&] {
        const Bytes bytes = File::ReadBytes(fileName);
        ByteReader from(bytes);
        for (auto count = from.Read<std::int32_t>(); count > 0; --count) {
            const auto key = from.Read<std::uint32_t>();
            Data data{from.Read<std::int16_t>()};
            data.bundleDepends = ReadIds(from, from.Read<std::int16_t>());
            lst.insert_or_assign(key, std::move(data));
        }
    });
}

bool BundleDepend::SaveDepend(const std::string& fileName, const Map& lst) {
    return SaveFile(fileName, [&](ByteStream& stream) {
        stream.Write<std::int32_t>(lst.size());
        for (auto& [key, data] : lst) {
            stream.Write<std::uint32_t>(key);
            WriteIds(stream, {data.bundle, static_cast<int>(data.bundleDepends.size())});
            WriteIds(stream, data.bundleDepends);
        }
    });
}

std::vector<int> BundleDepend::getDependIDsFromPath(std::string_view path) const {
    if (const Data* data = bundledepend.Find(KeyOf(path))) return data->bundleDepends;
    Logger::Error("Can't find depend filename;{0}", path);
    return {};
}

int BundleDepend::getBundleIDFromPath(std::string_view path) const {
    const Data* data = bundledepend.Find(KeyOf(path));
    return data ? data->bundle : -1;
}

void SceneIds::LoadBinaryFile(Map& lst, const std::string& path) {
    if (!File::Exists(path)) return;
    Log::Guard(path, [&] {
        const Bytes bytes = File::ReadBytes(path);
        ByteReader from(bytes);
        for (auto count = from.Read<std::int32_t>(); count > 0; --count) {
            std::string name = from.ReadUnitsText();
            lst.insert_or_assign(std::move(name), ReadIds(from, from.Read<std::int32_t>()));
        }
    });
}

void SceneIds::SaveToStream(const Map& lst, ByteStream& stream) {
    stream.Write<std::int32_t>(lst.size());
    for (auto& [name, ids] : lst) {
        stream.WriteUnitsText(name);
        stream.Write<std::int32_t>(ids.size());
        WriteIds(stream, ids);
    }
}

bool SceneIds::Save(const Map& lst, const std::string& filename) {
    rmdir(filename.c_str()); // an empty folder in the file's place
    return SaveFile(filename, [&](ByteStream& stream) { SaveToStream(lst, stream); });
}

void SceneIds::LoadFromStream(const std::string& path) { *this = ReadStoredJson<SceneIds>(path).value_or(SceneIds()); }

void SceneIdsReadable::LoadFromStream(const std::string& path) {
    *this = ReadStoredJson<SceneIdsReadable>(path).value_or(SceneIdsReadable());
}

void BuildDepend::LoadFromStream(const std::string& path) {
    *this = ReadStoredJson<BuildDepend>(path).value_or(BuildDepend());
}

std::string BuildDepend::GetBundleNameByFileName(std::string_view filePath) const {
    if (filePath.empty()) return {};
    const Data* data = depList.Find(filePath);
    return data ? data->name : FixedBundleOf(filePath);
}

std::vector<std::string> BuildDepend::GetBundleDependList(std::string_view, std::string_view path) const {
    if (path.empty()) Logger::Error("GetBundleDependList path is null, return empty.");
    return GetAllDependBundleFromPath(path);
}

BuildDepend::Names BuildDepend::GetBundleDependAll(std::string_view, std::string_view filePath) const {
    if (filePath.empty()) Logger::Error("GetBundleDependAll path is null, return empty. 场景路径现在还是空");
    const auto needs = GetAllDependBundleFromPath(filePath);
    return {needs.begin(), needs.end()};
}
} // namespace Game::Update
