#pragma once
#include "engine/containers/OrderedMap.h"
#include <string>
#include <string_view>
#include <vector>

// Settings as "key = value" lines below "[Section]" lines. Names match exactly, and there are no comments: "config.txt"
// is of another kind (config/settings/Configure.h). What can't be read is left out.
class IniFile {
  public:
    // The text at this path among the tables, ".txt" added unless it names ".json" or ".bytes".
    static IniFile Load(std::string szPath);
    explicit IniFile(std::string_view text = {});

    std::string GetString(std::string_view szSec, std::string_view szKey, std::string_view szDefault = "") const;
    // In the order in which the keys first stood in the section.
    std::vector<std::string> GetKeys(std::string_view szSec) const;
    std::vector<std::string> GetValues(std::string_view szSec) const;

  private:
    using Section = Engine::OrderedMap<std::string, std::string>;
    Engine::OrderedMap<std::string, Section> m_DicData;
};
