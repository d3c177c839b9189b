#pragma once
#include "core/SimpleDictionary.h"
#include "engine/containers/OrderedMap.h"
#include "game/package/PackageInfo.h"
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct MagicDescription;
struct SkillDesInfo;

namespace Game {
struct GirlMsgInfo;

// Every text that the player reads, by key, in the language of the package: "TABLE.KEY". A missing one is empty. The
// room server has no texts: there every key is its own text.
class Localization {
  public:
    // Returns the package's language.
    static LangType GetLang();

    static int GetIntLang() { return static_cast<int>(GetLang()); }

    // Stores the choice. It changes nothing before the package does.
    static void SetLang(LangType value);
    static std::string GetFilePath(LangType type);

    static void Intialize(bool forceSingle = true) { Reload(forceSingle); }

    static void Reload(bool forceSingle = true);

    static void RegisterFileModifyHandler(bool) {}

    // Instead of the package's one table, Reload then reads all those that "Localizations" in config.txt names.
    static bool ForceLoadFromAll;

    static std::string Get(std::string_view key);
    // Returns the text with "{0}" for each "%s".
    static std::string SharpGet(std::string_view key);

    static std::string GetGirlInfo(std::string_view key) { return GetFrom("_GirlInfo", key); }

    static std::string GetSecret(std::string_view key) { return GetFrom("_Secret", key); }

    static std::string GetSkillDesc(std::string_view key) { return GetFrom("_SkillDesInfo", key); }

    // Returns the keys of all texts that read so.
    static std::vector<std::string> GetKeyByStr(std::string_view text);

    static void LoadGirlMsg(const std::string& root);
    // Also tells the icon's path and how the message shakes. All are empty when there is no such message.
    static std::string GetGirlMsg(std::string_view key, std::string& iconPath, std::string& shake);

    // Return null when there is no such description.
    static std::shared_ptr<SkillDesInfo> GetSkillDesInfo(int SkillId, int skillLevel);
    static std::shared_ptr<MagicDescription> GetSkillDesInfo(const std::string& magicName);

    // Tables hold line breaks and tabs as "\n" and "\t", and quoted texts as spreadsheets write them.
    static std::string DoReplace(std::string_view text);
    static void QuoteRepair(std::string& text);

    static SimpleDictionary<std::string, std::string> content;
    static Engine::OrderedMap<std::string, std::shared_ptr<GirlMsgInfo>> girlMsgs;

    DESCRIBE_CLASS(Localization, ()) {
        MEMBERS(Localization, GetFilePath, RegisterFileModifyHandler, ForceLoadFromAll, Get, SharpGet, GetGirlInfo,
                GetSecret, GetSkillDesc, GetKeyByStr, GetGirlMsg, DoReplace, QuoteRepair, content, girlMsgs)
        d.Property("Lang", &Localization::GetLang, &Localization::SetLang);
        d.Property("IntLang", &Localization::GetIntLang);
        d.Member("Intialize", &Localization::Intialize, Engine::Defaults(true));
        d.Member("GetSkillDesInfo",
                 Engine::Overload<std::shared_ptr<SkillDesInfo>(int, int)>(&Localization::GetSkillDesInfo));
        d.Member("GetSkillDesInfo", Engine::Overload<std::shared_ptr<MagicDescription>(const std::string&)>(
                                        &Localization::GetSkillDesInfo));
    }

  private:
    static std::string GetFrom(std::string_view table, std::string_view key);
    static void LoadTable(const std::string& name, const std::string& language);
};

// The package's own table of one language.
class LangAsset {
  public:
    static std::string GetFilePath();
    static SimpleDictionary<std::string, std::string> LoadFile(const std::string& path);
};

// Texts for the time before any bundle is open: a table built into the app.
class TipLoad {
  public:
    static void Load();
    static std::string Get(std::string_view key);

    DESCRIBE(TipLoad, (), Load, Get)
};
} // namespace Game
