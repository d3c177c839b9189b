#include "app/devtools/gm/CmdParams.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "game/package/Dir.h"
#include "game/utils/Utils.h"

REGISTER(Game::CmdParams, Game::CmdParams::Value, Game::CmdParams::SaveData)

namespace Game {
SCRIPT_LIMITS(CmdParams).NotNull({"Data"});

std::string CmdParams::FileName() { return Dir::Storage() + "GMCmdParams.json"; }

void CmdParams::FileInit() { Engine::Folder::Create(Dir::Storage()); }

void CmdParams::load() {
    std::shared_ptr<SaveData> read;
    Engine::Log::Guard(FileName(), [&] {
        if (Engine::File::Exists(FileName())) read = Utils::LoadObject<SaveData>(FileName());
    });
    Data = read ? read : std::make_shared<SaveData>();
}

void CmdParams::input(const std::string& name, const Values& values) {
    if (!name.empty() && !values.empty()) Data->Table[name] = values;
}

void CmdParams::Save() {
    if (Data)
        SaveObject(FileName(), Data);
    else
        Logger::Error("The Data is null");
}

void CmdParams::SaveObject(const std::string& path, const Engine::Value& obj) { Utils::SaveObject(path, obj); }
} // namespace Game
