#include "app/devtools/build/OldStyle.h"
#include "app/devtools/build/Release.h"
#include "app/startup/bundles/BuildBundlePack.h"
#include "app/startup/entry/ResIntroduce.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/versions/VersionData.h"
#include "app/startup/versions/VersionRecords.h"
#include "app/startup/voice/BundleWwise.h"
#include "engine/containers/OrderedSet.h"
#include "engine/io/File.h"
#include "engine/io/Hash.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include "game/assets/bundles/BundleEncrypt.h"
#include "game/package/Dir.h"
#include <map>

namespace Game::OldStyle {
using namespace Engine;

namespace {
void WriteFile(const std::string& path, BytesView bytes) {
    Folder::Create(Path::FolderOf(path));
    File::Write(path, bytes);
}

void WriteJson(const std::string& path, const auto& record) {
    WriteFile(path, Text::BytesOf(Json::Write(record, {.indented = true})));
}

bool IsSound(std::string_view name) { return name.starts_with(BundleWwise::BankBundleFolder); }

// The manifest and the files of one release, which it writes for the server and for the package.
class Layout {
  public:
    Layout(const Release& from, const Options& how, std::string server)
        : release(from), options(how), serverRoot(std::move(server)),
          serverBundles(serverRoot + std::string(Release::BundleFolder)) {
        manifest.version = release.versionCode;
        manifest.buildVersion = release.version;
        for (auto& [name, bundle] : release.bundles) manifest.bundles.push_back(name);
        for (int index = 0; auto& [name, bundle] : release.bundles) AddBundle(name, bundle, index++);
        ChooseShipped();
    }

    void WriteServer() {
        for (auto& [name, bytes] : files) {
            WriteFile(serverBundles + name, bytes);
            // Optional bundles are asked for by their hash first.
            if (manifest.GetUpdateFlag(name) != 0) WriteFile(serverBundles + NameWithHash(name), bytes);
        }

        if (IsSmall()) WritePacks();
        WriteFile(serverBundles + VersionControl::FileName, manifest.ToBytes());
        Update::ResIntroduce::Save(serverBundles);

        VersionMinimal minimal{.BuildVersion = release.version};
        for (const std::string& name : BundleEncrypt::names)
            if (manifest.ExistsBundle(name)) minimal.CRC[name] = manifest.GetBundleHash(name);
        WriteJson(serverBundles + "versioncrc.json", VersionCRC{minimal.CRC});
        // A game of the new style that is led here learns from it that there is a new app.
        WriteJson(serverBundles + "version.json", Update::VersionData{.VersionCode = release.versionCode});
        WriteJson(serverRoot + "miniVersion.json", minimal);
        WriteJson(serverRoot + std::string(Release::PlatformFolder) + "miniVersion.json", minimal);
    }

    // Comes after WriteServer, which lists the packs in the manifest.
    void WriteShipped(const std::string& folder) const {
        std::string all;
        std::string sounds;
        for (auto& [name, bytes] : files) {
            if (!manifest.GetBundleNode(name)->instream) continue;

            WriteFile(folder + name, bytes);
            all += name + "\n";
            if (IsSound(name)) sounds += name + "\n";
        }

        WriteFile(folder + VersionControl::FileName, manifest.ToBytes());
        if (IsSmall())
            File::Write(folder + (options.packType == EPackType::Login ? "init_files.txt" : "first_files.txt"), all);
        else
            File::Write(folder + "allin_firstunpacksound.txt", sounds);
    }

  private:
    bool IsSmall() const { return options.packType == EPackType::Login || options.packType == EPackType::FirstLevel; }

    std::string NameWithHash(const std::string& name) const {
        return Path::WithEnding(name, "") + "_" + manifest.GetBundleHash(name) + ".u";
    }

    void AddBundle(const std::string& name, const Release::Bundle& bundle, int index) {
        Bytes& bytes = files[name] = bundle.bytes;
        if (BundleEncrypt::names.contains(name)) BundleEncrypt::Decrypt(bytes); // which also scrambles

        BundleNode node{.size = std::ssize(bytes), .hash = std::to_string(Crc32(bytes)), .flag = bundle.updateFlag};
        node.SetDeps(bundle.needs, manifest);
        manifest.abinfo.Add(name, std::move(node));

        for (const std::string& path : bundle.assets) {
            const std::uint32_t id = manifest.GetFileId(path, /*record=*/false);
            if (const int* other = manifest.a2b.Find(id); other && *other != index)
                throw Error("The asset " + path + " needs another name: its id is taken.");
            manifest.a2b.Add(id, index);

            const std::uint32_t listed = manifest.GetFileId(Release::ListedPath(path), /*record=*/false);
            if (!manifest.a2b.ContainsKey(listed)) manifest.a2b.Add(listed, index);
        }
    }

    // Sets `instream`: for all but the optional bundles, or in a small package for what the start needs.
    void ChooseShipped() {
        IVersionControl::Names first;
        for (const char* name : {"lua.u", "setting.u", "shaders.u", "first_shader.u"})
            first = manifest.GetBundleDependAll(name, "", std::move(first));

        for (auto& [name, node] : manifest.abinfo) {
            const bool isNeededFirst = first.contains(name) || IsSound(name); // music plays during the first download
            node.instream = node.flag == 0 && (isNeededFirst || !IsSmall());
        }
    }

    // Optional bundles go into packs of their own, which the player may decline.
    void WritePacks() {
        manifest.packInfo.emplace();
        for (const bool isVoice : {false, true}) {
            std::vector<Update::BuildBundlePack::Member> members;
            std::size_t packBytes = 0;
            for (auto& [name, bytes] : files) {
                const BundleNode& node = *manifest.GetBundleNode(name);
                if (node.instream || (node.flag != 0) != isVoice || bytes.size() > options.maxPackBytes) continue;

                if (packBytes + bytes.size() > options.maxPackBytes) {
                    WritePack(std::exchange(members, {}), isVoice);
                    packBytes = 0;
                }
                members.push_back({name, bytes, node.hash});
                packBytes += bytes.size();
            }
            if (!members.empty() || manifest.packInfo->files.empty()) WritePack(members, isVoice);
        }
    }

    void WritePack(const std::vector<Update::BuildBundlePack::Member>& members, bool isVoice) {
        PackInfo& packs = *manifest.packInfo;
        const Bytes pack = Update::BuildBundlePack::Join(members);
        packs.count = static_cast<int>(packs.files.size());
        packs.files[PackInfo::KeyOf(packs.count)] = {.size = static_cast<int>(pack.size()),
                                                     .count = static_cast<int>(members.size()),
                                                     .isVoice = isVoice,
                                                     .hash = std::to_string(Crc32(pack))};

        WriteFile(Text::Format("{0}{1}{2}/{3}", serverRoot, Release::PlatformFolder, Dir::pack,
                               PackInfo::NameOf(packs.count)),
                  pack);
    }

    const Release& release;
    const Options& options;
    const std::string serverRoot;
    const std::string serverBundles;
    std::map<std::string, Bytes> files; // as they are served, in the order that packs have
    VersionControl manifest;
};
} // namespace

void Write(const Release& release, const std::string& shippedFolder, const std::string& serverRoot,
           const Options& options) {
    Layout layout(release, options, serverRoot);
    layout.WriteServer();
    layout.WriteShipped(shippedFolder);
}
} // namespace Game::OldStyle
