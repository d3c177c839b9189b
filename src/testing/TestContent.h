#pragma once
#include "core/Logger.h"
#include "engine/bundle/BundleFile.h"
#include "engine/io/File.h"
#include "engine/text/Text.h"
#include "game/assets/Assets.h"
#include "game/assets/bundles/BundleEncrypt.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/package/PackageInfo.h"
#include "testing/Log.h"
#include <algorithm>
#include <map>

// Content for tests: bundles that are really packed and written, and a manifest of them.
class TestContent : public Game::IVersionControl {
  public:
    struct Packed {
        std::map<std::string, std::string> files; // by path
        std::vector<std::string> needs;
    };

    std::map<std::string, Packed, std::less<>> bundles;

    // Packs everything into the writable folder and starts the asset loader.
    static std::shared_ptr<TestContent> Begin(std::map<std::string, Packed, std::less<>> bundles,
                                              bool isNewPack = false) {
        for (const char* base : {"lua.u", "shaders.u", "first_shader.u", "setting.u"}) // which a test may do without
            if (!bundles.contains(base)) Testing::AllowError(std::string("bundle : ") + base);

        auto content = std::make_shared<TestContent>();
        content->bundles = std::move(bundles);
        Game::PackageInfo::Instance = std::make_shared<Game::PackageInfo>();
        Game::PackageInfo::Instance->isNewPack = isNewPack;
        for (auto& [name, bundle] : content->bundles) {
            Engine::BundleWriter writer(name);
            for (auto& [path, text] : bundle.files) writer.Add(path, Engine::Text::BytesOf(text));
            const std::string file = Game::Assets::Storage() + name;
            Engine::Folder::Create(Engine::Path::FolderOf(file));
            Engine::Bytes bytes = writer.Finish();
            if (!isNewPack && Game::BundleEncrypt::names.contains(name)) Game::BundleEncrypt::Decrypt(bytes);
            Engine::File::Write(file, bytes);
        }
        Game::Assets::Initialize(content);
        return content;
    }

    std::string GetBundleNameByFileName(std::string_view path) const override {
        for (auto& [name, bundle] : bundles)
            if (bundle.files.contains(std::string(path))) return name;
        return {};
    }

    std::vector<std::string> GetBundleDependList(std::string_view name, std::string_view path) const override {
        const auto found = bundles.find(name);
        if (!Game::PackageInfo::Instance->isNewPack)
            return found == bundles.end() ? std::vector<std::string>() : found->second.needs;
        auto all = path.empty() ? Names() : GetBundleDependAll(GetBundleNameByFileName(path), path);
        return {all.begin(), all.end()};
    }

    Names GetBundleDependAll(std::string_view name, std::string_view path) const override {
        Names all;
        auto add = [&](auto& self, const std::string& one) -> void {
            if (!all.Add(one)) return;
            if (auto found = bundles.find(one); found != bundles.end())
                for (auto& need : found->second.needs) self(self, need);
        };
        add(add, std::string(name));
        return all;
    }

    bool ExistsBundle(std::string_view name) const override { return bundles.contains(name); }

    int GetBundleCount() const override { return static_cast<int>(bundles.size()); }

    std::int64_t GetBundleSize(std::string_view) const override { return 10; }
};
