#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Value.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
// Remembers what developers have typed as parameters of GM commands, in the file "GMCmdParams.json". Commands with one
// description share their values.
class CmdParams {
  public:
    struct Value {
        std::string value;

        DESCRIBE(Value, (), value)
    };

    using Values = std::vector<Value>;

    struct SaveData {
        Engine::OrderedMap<std::string, Values> Table; // by the command's description

        DESCRIBE(SaveData, (), Table)
    };

    static inline std::shared_ptr<SaveData> Data = std::make_shared<SaveData>();

    static std::string FileName();
    static void FileInit();
    // Reads the file anew. A missing or broken one gives an empty memory.
    static void load();
    static void input(const std::string& name, const Values& values);
    static void Save();
    static void SaveObject(const std::string& path, const Engine::Value& obj);

    DESCRIBE_CLASS(CmdParams, ()) {
        MEMBERS(CmdParams, Data, FileInit, load, input, Save)
        d.Property("FileName", &CmdParams::FileName);
    }
};
} // namespace Game
