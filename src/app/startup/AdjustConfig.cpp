/*
 * Looks up event tokens in a table that is read on first use. LoadConfig and GetEventToken both
 * build keys with GetKey, so a row and a query match only if name and field agree exactly.
 */
#include "app/startup/AdjustConfig.h"
#include "core/Logger.h"
#include "engine/bundle/Resources.h"
#include "engine/bundle/TextAsset.h"
#include "engine/reflect/Register.h"
#include "game/assets/Assets.h"
#include "game/config/records/System.h"
#include "game/config/tables/CsvFile.h"

REGISTER(Game::AdjustConfig)

namespace Game {
using namespace Engine;

void AdjustConfig::LoadConfig() {
    // Filled in before the table is loaded: if the table is missing, the dictionary stays empty
    // and GetEventToken doesn't try to load it again on each call.
    dicConfig.emplace();
    const auto table = isResource ? Resources::Load<TextAsset>(configPath)
                                  : Assets::Load<TextAsset>(configPath, Assets::Way::Temp10, /*showError=*/false);
    if (!table) return;

    for (const auto& row : CsvFile::Load<AdjustConfigInfo>(table->Text(), /*header=*/2, /*isContent=*/true)) {
        const std::string key = GetKey(row->EventName, row->Param);
        // Happens when both the name and the field are blank.
        if (key.empty()) continue;

        if (dicConfig->ContainsKey(key))
            Logger::Error("Load File Error:{0}", configPath);
        else
            dicConfig->Add(key, row->EventTokenGoogle);
    }
}

std::string AdjustConfig::GetKey(const std::string& eventName, const std::string& field) {
    // The trimmed text only decides whether the field is blank; the key keeps its spaces. "login"
    // with "  " gives "login", with "a" it gives "login+a".
    return Text::TrimmedPart(field).empty() ? eventName : eventName + "+" + field;
}

std::optional<std::string> AdjustConfig::GetEventToken(const std::string& eventName, const std::string& field) {
    if (!dicConfig) LoadConfig();
    const std::string* token = dicConfig->Find(GetKey(eventName, field));
    return token ? std::optional(*token) : std::nullopt;
}
} // namespace Game
