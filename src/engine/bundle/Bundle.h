#pragma once
#include "engine/Object.h"
#include "engine/bundle/Request.h"
#include "engine/io/Bytes.h"
#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {
class Type;
template <class T>
const Type& TypeOf();

template <class T>
std::vector<Ref<T>> AllAs(const std::vector<Ref<Object>>& list) {
    std::vector<Ref<T>> all;
    all.reserve(list.size());
    for (const Ref<Object>& one : list) all.push_back(one.As<T>());
    return all;
}

// An open bundle of assets. Assets go by their full path with ending, in any case; a second load gives the same
// object. An asset that is absent or of another kind gives null. Once unloaded, the bundle itself reads as null.
class Bundle final : public Object {
  public:
    // Returns null and logs the reason if the bundle is missing or broken; a caller that asks for the reason reports it
    // itself. A bundle that is open already is returned as it is. `crc` is checked unless it is 0; `start` is the byte
    // of the file at which the bundle begins.
    static Ref<Bundle> Open(const std::string& file, std::uint32_t crc = 0, std::uint64_t start = 0,
                            std::string* reason = nullptr);
    static Ref<Bundle> Open(Bytes bytes, std::uint32_t crc = 0, std::string* reason = nullptr);
    static std::shared_ptr<Request<Ref<Bundle>>> OpenLater(const std::string& file, std::uint32_t crc = 0,
                                                           std::uint64_t start = 0);
    static std::vector<Ref<Bundle>> AllOpen();
    // An asset of any open bundle, else a built-in one.
    static Ref<Object> Find(std::string_view path, const Type& wanted);

    const std::string& Name() const; // written inside, so the same whichever way it was opened
    std::string Describe() const override;
    std::vector<std::string> Paths() const; // in stored order and lower case
    bool Contains(std::string_view path) const;
    std::array<std::uint8_t, 32> Sha256() const; // of the whole bundle

    template <class T>
    Ref<T> Load(std::string_view path) {
        return Load(path, TypeOf<T>()).template As<T>();
    }

    // The sub-assets, such as the sprites of a sheet, in stored order.
    template <class T>
    std::vector<Ref<T>> LoadAll(std::string_view path) {
        return AllAs<T>(LoadAll(path, TypeOf<T>()));
    }

    template <class T>
    auto LoadLater(std::string_view path) {
        return Background::Load([bundle = Ref<Bundle>(this), path = std::string(path)] {
            return bundle ? bundle->Load<T>(path) : nullptr;
        });
    }

    template <class T>
    auto LoadAllLater(std::string_view path) {
        return Background::Load([bundle = Ref<Bundle>(this), path = std::string(path)] {
            return bundle ? bundle->LoadAll<T>(path) : std::vector<Ref<T>>();
        });
    }

    Ref<Object> Load(std::string_view path, const Type& wanted);
    std::vector<Ref<Object>> LoadAll(std::string_view path, const Type& wanted);

    // With its objects, all that was loaded from it is destroyed at once. Without them, they last as long as someone
    // holds them.
    void Unload(bool withObjects);

  private:
    class Content;
    explicit Bundle(std::unique_ptr<Content> opened);
    ~Bundle() override;
    static Ref<Bundle> Add(std::unique_ptr<Content> opened, std::uint32_t crc);

    std::unique_ptr<Content> content;
    DESCRIBE(Bundle, (Object), Name, Paths, Contains, Unload, AllOpen)
};
} // namespace Engine
