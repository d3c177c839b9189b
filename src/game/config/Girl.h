#pragma once
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Game {
// One girl that the player owns; and the roster of all girls, Girl/GirlInfo.txt, by id.
class Girl {
  public:
    int Id = 0;
    std::uint32_t Level = 0, Exp = 0, ModelId = 0, Mood = 0, Vigor = 0, Flag = 0;

    std::string Name() const { return GetName(Id); }

    std::string Icon() const { return IconPath(Id); }

    // Names are in the language that counts at that moment.
    static void LoadConfig();
    static std::vector<int> GirlIdList; // of the table, in its order; others than girls left out
    static void RemoveGirlId(int id);   // hides a girl from those who walk the list
    static std::string GetName(int id); // this and the following are empty for an unknown id
    static std::string GetNickName(int id);
    static std::string GetBornMsg(int id);     // what she says when the player gets her
    static std::string Id2Name(int id);        // the code name, the same in all languages
    static int Name2Id(std::string_view name); // an unknown name gives the first girl, 1
    static int NickName2Id(std::string_view Nickname);
    static std::string IconPath(int id);
    static std::string IconPathWithMood(int id, int mood);

    static bool IsGirl(int id) { return id < 100 || (id >= 201 && id <= 250); }

    DESCRIBE_CLASS(Girl, ()) {
        MEMBERS(Girl, Id, Level, Exp, ModelId, Mood, Vigor, Flag, LoadConfig, GirlIdList, RemoveGirlId, GetName,
                GetNickName, GetBornMsg, Id2Name, Name2Id, NickName2Id, IconPath, IconPathWithMood, IsGirl)
        d.Property("Name", &Girl::Name);
        d.Property("Icon", &Girl::Icon);
    }
};
} // namespace Game
