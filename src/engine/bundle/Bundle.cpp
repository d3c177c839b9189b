/*
 * Opens bundles from a file or from memory and loads assets out of them by path. Content joins the
 * bytes, the parsed file and an index in lower case to the store that does the reading. Both forms
 * of Open build a Content, which Add checks and enters in the list of open bundles; TryOpen turns
 * an exception on the way into null and a reason.
 */
#include "engine/bundle/Bundle.h"
#include "engine/Error.h"
#include "engine/bundle/AssetStore.h"
#include "engine/bundle/BundleFile.h"
#include "engine/bundle/Resources.h"
#include "engine/io/Hash.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include <algorithm>

namespace Engine {
REGISTER(Bundle)

class Bundle::Content final : public AssetStore {
  public:
    // A start past the end gives an empty span, as subspan must not begin beyond its bytes: for
    // 100 bytes, 500 becomes 100.
    Content(std::unique_ptr<FileView> view, std::uint64_t start)
        : source(std::move(view)), file(source->Bytes().subspan(std::min<std::size_t>(start, source->Bytes().size()))) {
        Index();
    }

    explicit Content(Bytes bytes) : memory(std::move(bytes)), file(memory) { Index(); }

    std::optional<Bytes> BytesOf(std::string_view path) override {
        const auto* entry = Find(path);
        return entry ? std::optional(file.Read(*entry)) : std::nullopt;
    }

    std::string StoredPath(std::string_view path, const Type&) const override {
        const auto* entry = Find(path);
        return entry ? entry->path : "";
    }

    const BundleFile::Entry* Find(std::string_view path) const {
        const auto at = index.find(Text::Lower(path));
        return at == index.end() ? nullptr : at->second;
    }

    const BundleFile& File() const { return file; }

  private:
    // Lookups ignore case, so paths that differ only in case would hide each other; the throw
    // makes the whole opening fail.
    void Index() {
        for (auto& entry : file.Entries())
            if (!index.emplace(Text::Lower(entry.path), &entry).second)
                throw Error("it has two assets at " + entry.path);
    }

    // source and memory stand before file, which is built from one of them: members are
    // initialised in this order.
    std::unique_ptr<FileView> source;
    Bytes memory;
    BundleFile file;
    std::unordered_map<std::string, const BundleFile::Entry*> index;
};

static std::vector<Ref<Bundle>>& Opened() {
    static auto& opened = *new std::vector<Ref<Bundle>>;
    // An unloaded bundle reads as null and leaves the list at the next call.
    std::erase_if(opened, [](auto& bundle) { return !bundle; });
    return opened;
}

Bundle::Bundle(std::unique_ptr<Content> opened) : content(std::move(opened)) {}

// Defined here, where Content is complete, as unique_ptr needs that to delete it.
Bundle::~Bundle() = default;

Ref<Bundle> Bundle::Add(std::unique_ptr<Content> opened, std::uint32_t crc) {
    // Comes before the search by name, so a wrong CRC fails even if that bundle is open already.
    if (crc != 0 && opened->File().Crc() != crc) throw Error("it is damaged: its CRC is wrong");
    for (auto& bundle : Opened())
        if (bundle->Name() == opened->File().Name()) return bundle;
    return Opened().emplace_back(new Bundle(std::move(opened)));
}

template <class Work>
static Ref<Bundle> TryOpen(const std::string& what, std::string* reason, Work&& open) {
    try {
        return open();
    } catch (const std::exception& error) {
        if (reason)
            *reason = error.what();
        else
            Log::Error(what + " can't be opened: " + error.what());
        return {};
    }
}

Ref<Bundle> Bundle::Open(const std::string& file, std::uint32_t crc, std::uint64_t start, std::string* reason) {
    return TryOpen("The bundle " + file, reason,
                   [&] { return Add(std::make_unique<Content>(std::make_unique<FileView>(file), start), crc); });
}

Ref<Bundle> Bundle::Open(Bytes bytes, std::uint32_t crc, std::string* reason) {
    return TryOpen("A bundle in memory", reason, [&] { return Add(std::make_unique<Content>(std::move(bytes)), crc); });
}

std::shared_ptr<Request<Ref<Bundle>>> Bundle::OpenLater(const std::string& file, std::uint32_t crc,
                                                        std::uint64_t start) {
    // Captured by copy, as the caller's string may be gone when the work runs.
    return Background::Load([=] { return Open(file, crc, start); });
}

std::vector<Ref<Bundle>> Bundle::AllOpen() { return Opened(); }

const std::string& Bundle::Name() const { return content->File().Name(); }

std::string Bundle::Describe() const { return "bundle " + Name(); }

bool Bundle::Contains(std::string_view path) const { return content->Find(path); }

std::array<std::uint8_t, 32> Bundle::Sha256() const { return Engine::Sha256(content->File().All()); }

std::vector<std::string> Bundle::Paths() const {
    std::vector<std::string> paths;
    for (auto& entry : content->File().Entries()) paths.push_back(Text::Lower(entry.path));
    return paths;
}

Ref<Object> Bundle::Load(std::string_view path, const Type& wanted) { return content->Load(path, wanted); }

std::vector<Ref<Object>> Bundle::LoadAll(std::string_view path, const Type& wanted) {
    return content->LoadAll(path, wanted);
}

Ref<Object> Bundle::Find(std::string_view path, const Type& wanted) {
    // AllOpen gives a copy, so a reader that opens or unloads bundles meanwhile doesn't disturb
    // the loop; the null check skips those unloaded.
    for (auto& bundle : AllOpen())
        if (bundle)
            if (auto found = bundle->Load(path, wanted)) return found;
    return Resources::Load(path, wanted);
}

Ref<Object> AssetFile::Find(std::string_view other, const Type& wanted) const {
    // The file's own store comes first, so its neighbours win over equal paths in other bundles.
    if (auto found = store.Load(other, wanted)) return found;
    return Bundle::Find(other, wanted);
}

std::vector<Ref<Object>> AssetFile::FindAll(std::string_view other, const Type& wanted) const {
    auto found = store.LoadAll(other, wanted);
    for (auto& bundle : Bundle::AllOpen())
        if (found.empty()) found = bundle->LoadAll(other, wanted);
    return found.empty() ? Resources::LoadAll(other, wanted) : found;
}

void Bundle::Unload(bool withObjects) {
    // EndAll needs the content, so it comes first. Without it, reset passes what was read to the
    // shared list, where it stays until EndUnused finds it unheld.
    if (withObjects) content->EndAll();
    content.reset();
    Scene::DestroyNow(this);
}
} // namespace Engine
