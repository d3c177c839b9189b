/*
 * Reads files into assets on demand and keeps each with its sub-assets, so that later loads give
 * the same object. Find maps a path and a wanted type to an entry, and ReadNow fills it if its
 * asset is null, be it new, failed or destroyed. What was read by a store that goes away moves to
 * a shared list. EndUnused goes through the living stores and that list, compares reference
 * counts, and destroys the assets that nothing outside holds.
 */
#include "engine/bundle/AssetStore.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/reflect/PartOf.h"
#include "engine/reflect/References.h"
#include "engine/scene/Scene.h"
#include <algorithm>

namespace Engine {
std::vector<AssetStore*>& AssetStore::All() {
    static auto& all = *new std::vector<AssetStore*>;
    return all;
}

std::vector<AssetStore::Read>& AssetStore::Left() {
    static auto& left = *new std::vector<Read>;
    return left;
}

AssetStore::AssetStore() { All().push_back(this); }

// What was read moves to Left, where EndUnused still finds it after the store is gone.
AssetStore::~AssetStore() {
    std::erase(All(), this);
    for (auto& [path, kinds] : files)
        for (auto& read : kinds)
            if (read->asset) Left().push_back(std::move(*read));
}

void AssetStore::EndAll() {
    // Moved out first, so that files is already empty if destroying an asset leads back to this
    // store.
    const auto ending = std::move(files);
    files.clear();
    for (auto& [path, kinds] : ending)
        for (auto& read : kinds) {
            for (auto& part : read->parts) Scene::DestroyNow(part);
            Scene::DestroyNow(read->asset);
        }
}

AssetStore::Read* AssetStore::Find(std::string_view path, const Type& wanted) {
    const std::string stored = StoredPath(path, wanted);
    const AssetKind* kind = stored.empty() ? nullptr : AssetKind::For(stored, wanted);
    if (!kind) return nullptr;
    auto& kinds = files[stored];
    auto known = std::ranges::find(kinds, kind, &Read::kind);
    // On the heap, so that a Read stays in place while its reader loads others and the vector
    // grows; ReadNow keeps a reference to it.
    if (known == kinds.end()) known = kinds.insert(known, std::make_unique<Read>(Read{kind}));
    Read& read = **known;
    if (!read.asset) ReadNow(read, stored);
    // The kind may be known by a base class only, so the object itself has to be checked once it
    // has been read.
    return read.asset && wanted.fromObject(read.asset.Get()) ? &read : nullptr;
}

void AssetStore::ReadNow(Read& read, const std::string& path) {
    static std::vector<const Read*> running; // assets may use each other in a circle
    // If a uses b and b uses a, the inner request for a ends here instead of reading forever.
    if (std::ranges::find(running, &read) != running.end())
        return Log::Error("The asset " + path + " uses itself; that reference stays empty.");
    running.push_back(&read);
    Log::Guard("asset " + path, [&] {
        const std::optional<Bytes> bytes = BytesOf(path);
        if (!bytes) return;
        AssetFile file(*this);
        file.path = path;
        file.name = Path::StemOf(path);
        file.bytes = *bytes;
        read.asset = read.kind->read(file);
        // Kept in Left rather than overwritten, as someone may still hold them.
        if (!read.parts.empty()) Left().push_back({read.kind, nullptr, std::move(read.parts)}); // of one that was ended
        read.parts = std::move(file.parts);
    });
    std::erase(running, &read);
}

Ref<Object> AssetStore::Load(std::string_view path, const Type& wanted) {
    const Read* read = Find(path, wanted);
    return read ? read->asset : nullptr;
}

std::vector<Ref<Object>> AssetStore::LoadAll(std::string_view path, const Type& wanted) {
    const Read* read = Find(path, wanted);
    if (!read) return {};
    return read->parts.empty() ? std::vector{read->asset} : read->parts;
}

namespace {
// Reaches Object's count through a derived class: the pointer to member taken here has the type of
// Object's own member, so it works on any object.
struct ReferencesTo : Object {
    static int Count(const Object& object) { return (object.*&ReferencesTo::References)(); }
};

// Everything that ends together with one asset: a prefab has many objects and components.
struct Family {
    Ref<Object> asset;
    std::vector<Object*> members;
    bool held = false;
};

// Which assets does nobody hold but other unheld assets? References from described fields are looked through; every
// other one counts as a hold.
class Search {
  public:
    void Add(const Ref<Object>& asset) {
        if (!asset || owners.contains(asset.Get())) {
            if (asset) ++known[asset.Get()];
            return;
        }
        Family& family = families.emplace_back(Family{asset});
        if (auto root = asset.As<SceneObject>())
            AddTree(*root, family);
        else
            AddMember(*asset, family);
        // An asset that only its store keeps has a count of 2, equal to known; one variable
        // elsewhere makes it 3, and so held.
        known[asset.Get()] += 2; // the list's own and the family's
    }

    // A count above the known references marks a family as held from outside, and whatever its
    // fields refer to is then held as well. Two assets that only refer to each other match their
    // counts and come out unheld.
    std::vector<Ref<Object>> Unheld() {
        for (auto& [member, family] : owners)
            VisitReferences(*member, [&](Object* target) {
                if (owners.contains(target)) ++known[target];
            });
        std::vector<std::size_t> reached;
        for (std::size_t i = 0; i < families.size(); ++i)
            for (Object* member : families[i].members)
                if (!families[i].held && ReferencesTo::Count(*member) > known[member]) Reach(i, reached);
        while (!reached.empty()) {
            const std::size_t at = reached.back();
            reached.pop_back();
            for (Object* member : families[at].members)
                VisitReferences(*member, [&](Object* target) {
                    if (auto owner = owners.find(target); owner != owners.end()) Reach(owner->second, reached);
                });
        }
        std::vector<Ref<Object>> unheld;
        for (Family& family : families)
            if (!family.held) unheld.push_back(family.asset);
        return unheld;
    }

  private:
    void Reach(std::size_t family, std::vector<std::size_t>& reached) {
        // Queued on the first visit only, so that circles come to an end.
        if (!std::exchange(families[family].held, true)) reached.push_back(family);
    }

    void AddMember(Object& member, Family& family) {
        family.members.push_back(&member);
        // An index, since families may move when the vector grows.
        owners[&member] = families.size() - 1;
    }

    void AddTree(SceneObject& object, Family& family) {
        AddMember(object, family);
        for (auto& component : object.Components()) {
            AddMember(*component, family);
            ++known[&object]; // each component refers to its object
        }
        for (auto& child : object.Children()) AddTree(*child, family);
    }

    static void VisitReferences(Object& object, const std::function<void(Object*)>& visit) {
        const Type* type = Type::Find(typeid(object));
        // References that can't be seen here stay out of known, so their targets count as held and
        // are kept.
        if (!type) return;
        for (const Field* field : type->AllFields())
            if (!field->shared)
                ForEachReference(field->type(), field->At(PartOf(object, *field->owner)), [&](Ref<Object>& ref) {
                    if (ref) visit(ref.Get());
                });
    }

    std::vector<Family> families;
    std::unordered_map<Object*, std::size_t> owners;
    std::unordered_map<Object*, int> known; // references that don't count as a hold
};
} // namespace

void AssetStore::Adopt(const Ref<Object>& asset) { Left().push_back({.asset = asset}); }

std::size_t AssetStore::EndUnused() {
    std::vector<Ref<Object>> unheld;
    {
        // In a block of its own, so that the search's references and bare pointers are gone before
        // assets are destroyed.
        Search search;
        auto add = [&](const Read& read) {
            search.Add(read.asset);
            for (auto& part : read.parts) search.Add(part);
        };
        for (AssetStore* store : All())
            for (auto& [path, kinds] : store->files)
                for (auto& read : kinds) add(*read);
        for (const Read& read : Left()) add(read);
        unheld = search.Unheld();
    }
    for (auto& asset : unheld) Scene::DestroyNow(asset);
    // A destroyed asset reads as null in its Ref, so an entry with nothing left can go.
    std::erase_if(Left(), [](const Read& read) {
        return !read.asset && std::ranges::none_of(read.parts, [](auto& part) { return bool(part); });
    });
    return unheld.size();
}
} // namespace Engine
