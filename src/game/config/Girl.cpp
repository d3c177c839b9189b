#include "game/config/Girl.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/CsvFile.h"
#include <algorithm>

REGISTER(Game::Girl)

namespace Game {
namespace {
struct Known {
    std::string name, code, nick, bornMsg;
};

Engine::OrderedMap<int, Known> roster;

std::string TextOf(int id, std::string Known::*text) {
    const Known* girl = roster.Find(id);
    return girl ? girl->*text : "";
}

int IdOf(std::string_view text, std::string Known::*of) {
    for (auto& [id, girl] : roster)
        if (girl.*of == text) return id;
    Logger::Warn("no girl is called {0}", text);
    return 1;
}
} // namespace

std::vector<int> Girl::GirlIdList;

void Girl::LoadConfig() {
    GirlIdList.clear();
    roster.clear();
    const CsvFile table = CsvFile::Load("Girl/GirlInfo.txt", 2);
    for (int i = 0; i < table.Count(); ++i) {
        const auto text = [&](std::string_view column) { return table.Get<std::string>(i, column); };
        const int id = table.Get<int>(i, "GirlId");
        roster[id] = {Localization::GetGirlInfo(text("GirlName")), text("GirlCode"),
                      Localization::GetGirlInfo(text("NickName")), Localization::GetGirlInfo(text("GetMsg"))};
        if (IsGirl(id)) GirlIdList.push_back(id);
    }
}

void Girl::RemoveGirlId(int id) {
    if (const auto at = std::ranges::find(GirlIdList, id); at != GirlIdList.end()) GirlIdList.erase(at);
}

std::string Girl::GetName(int id) { return TextOf(id, &Known::name); }

std::string Girl::GetNickName(int id) { return TextOf(id, &Known::nick); }

std::string Girl::GetBornMsg(int id) { return TextOf(id, &Known::bornMsg); }

std::string Girl::Id2Name(int id) { return TextOf(id, &Known::code); }

int Girl::Name2Id(std::string_view name) { return IdOf(name, &Known::code); }

int Girl::NickName2Id(std::string_view Nickname) { return IdOf(Nickname, &Known::nick); }

std::string Girl::IconPath(int id) { return Engine::Text::Format("Npc/icon_n_girl{0}.png", id); }

std::string Girl::IconPathWithMood(int id, int mood) {
    return mood == 2 ? IconPath(id) : Engine::Text::Format("Npc/icon_n_girl{0}_{1}.png", id, mood);
}
} // namespace Game
