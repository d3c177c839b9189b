#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"
#include "engine/routine/Routine.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine::Json {
class Node;
}

namespace Game {
// A magic attribute of a skill. Each of its values is a row: one number, or pairs of a level and the number at it.
struct KMagicConfigInfo {
    int MagicType = 0; // see MagicDefine
    std::vector<std::vector<int>> Values;
};

// What skills are made of, by skill name: the JSON files in Skill/Json/, and the tables of numbers below
// Skill/MagicVal/ that they name.
class DomagicTb {
  public:
    using Skills = Engine::OrderedMap<std::string, std::vector<KMagicConfigInfo>>;

    // Spread over about four frames. The map must last as long as the routine.
    static Engine::Routine ToObject(Skills& SkillMagicInfo);
    static Skills ToObject();
    // Adds the skills of another file, named below the tables' folder without ending, or of a string.
    static void LoadJson(Skills& SkillMagicInfo, std::string_view FileNameOrContent, bool isContent);
    // Reads an attribute's rows from a JSON list; returns nothing for an empty one.
    static std::optional<KMagicConfigInfo> GetMagicConfigInfo(const Engine::Json::Node& data, int MagicType);
    // Reads them from a table below Skill/MagicVal/, whose first column holds the levels; each further column is a row.
    // Lines without a level don't count. Returns nothing for an empty table.
    static std::optional<KMagicConfigInfo> LoadMagicValInfo(std::string valPath, int MagicType);

  private:
    static void ReadSkill(Skills& skills, std::string_view file, const std::string& name,
                          const Engine::Json::Node& magics);
};

DEFINE_ENUM(emSkillEnchantType, int, Add, Mul, Set, Nul)

// A change of one value of a skill's magic attribute.
struct OneEnchantBaseInfo {
    int ValIndex = 0;
    emSkillEnchantType Type{};
    std::vector<int> Values;
};

struct SkillEnchantBaseInfo {
    int RelatedSkillId = 0;
    Engine::OrderedMap<int, std::vector<OneEnchantBaseInfo>> DicMagics; // by magic attribute
};

// The enchantments of skills, by name.
class DoSkillEnchantBaseInfoTb {
  public:
    using Enchants = Engine::OrderedMap<std::string, std::vector<SkillEnchantBaseInfo>>;

    static Enchants enchatInfo; // of all files read so far

    // Reads a file, named below the tables' folder without ending. A broken enchantment is logged and left out.
    static const Enchants& LoadEnchantJson(std::string_view FileName);
    // Throws when the enchantment is broken.
    static SkillEnchantBaseInfo LoadEnchantInfo(const Engine::Json::Node& data);
};
} // namespace Game
