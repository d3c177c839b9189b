#include "game/config/settings/GSetting.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "engine/ui/Image.h"
#include "game/assets/AssetCache.h"
#include "game/config/tables/CsvFile.h"
#include "game/scripting/LuaUtils.h"

REGISTER(Game::GSetting)
SCRIPT_LIMITS(Game::GSetting).NilIfEmpty({"GetImagePath", "GetPrefabPath", "GetStringValue"});

namespace Game {
GSetting::Table<GSettingImageData> GSetting::images;
GSetting::Table<GSettingPrefabData> GSetting::prefabs;
GSetting::Table<GSettingStringData> GSetting::strings;

void GSetting::Initialize() {
    images = CsvFile::Load<int, GSettingImageData>("GSetting/GImages.txt", "Id", 2);
    prefabs = CsvFile::Load<int, GSettingPrefabData>("GSetting/GPrefabs.txt", "Id", 2);
    strings = CsvFile::Load<int, GSettingStringData>("GSetting/GString.txt", "Id", 2);
}

template <class Record>
static std::shared_ptr<Record> Find(const GSetting::Table<Record>& table, int id, std::string_view name) {
    if (const auto* row = table.Find(id)) return *row;
    Logger::Error("can not find {0}, Id={1}", name, id);
    return nullptr;
}

std::shared_ptr<GSettingImageData> GSetting::GetImageData(int id) { return Find(images, id, "GImage"); }

std::shared_ptr<GSettingPrefabData> GSetting::GetPrefabData(int id) { return Find(prefabs, id, "GPrefab"); }

std::shared_ptr<GSettingStringData> GSetting::GetStringData(int id) { return Find(strings, id, "GString"); }

std::string GSetting::GetImagePath(int id) {
    const auto row = GetImageData(id);
    return row ? row->Path : "";
}

std::string GSetting::GetPrefabPath(int id) {
    const auto row = GetPrefabData(id);
    return row ? row->Path : "";
}

std::string GSetting::GetStringValue(int id) {
    const auto row = GetStringData(id);
    return row ? row->Value : "";
}

const GSetting::Table<GSettingPrefabData>& GSetting::GetPrefabs() {
    if (prefabs.empty()) Initialize();
    return prefabs;
}

void GSetting::SetImage(int id, const ObjectPtr& obj) {
    const auto row = obj ? GetImageData(id) : nullptr;
    if (!row) return;
    if (row->Type == 1) {
        const auto image = obj->Get<Engine::Image>();
        if (!image) return Logger::Error("can not find image : {0}", obj);
        image->SetOverrideSprite(LuaUtils::LoadSprite(row->Path));
    } else if (row->Type == 2) {
        const auto image = obj->Get<Engine::RawImage>();
        if (!image) return Logger::Error("can not find rawimage : {0}", obj);
        image->SetTexture(LuaUtils::LoadTexture2D(row->Path));
    } else
        Logger::Error("invalid image type: {0} {1}", row->Id, row->Type);
}

Engine::Ref<Engine::SceneObject> GSetting::ShowEffect(int id, const ObjectPtr& parent) {
    const auto row = GetPrefabData(id);
    if (!row || !AssetCache::IsInit()) return {};
    const ObjectPtr effect = AssetCache::Alloc(row->Path, AssetType::Effect);
    if (effect && parent) effect->SetParent(parent);
    return effect;
}
} // namespace Game
