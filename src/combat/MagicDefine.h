#pragma once
#include <string_view>

namespace Game {
// The names of the magic attributes, which skills are made of.
class MagicDefine {
  public:
    static const MagicDefine& Instance();
    int GetIdFormString(std::string_view name) const; // -1 for an unknown name
    std::string_view GetStringFromId(int id) const;   // empty for an unknown id
};
} // namespace Game
