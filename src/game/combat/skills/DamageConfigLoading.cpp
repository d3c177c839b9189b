// How DamageConfig is filled at start-up.
#include "core/text/IniFile.h"
#include "core/text/TableText.h"
#include "game/combat/damage/MagicDefine.h"
#include "game/combat/patterns/BulletStormMgr.h"
#include "game/combat/skills/DamageConfigTables.h"
#include "game/combat/skills/NpcDataMgr.h"
#include "game/config/GameConfig.h"
#include "game/config/records/Skills.h"
#include "game/config/records/Units.h"
#include "game/config/tables/CsvFile.h"
#include "game/config/tables/JsonTable.h"
#include "game/fight/drops/DropOthers.h"

namespace Game {
namespace {
// Tells each skill row which groups list it.
void LoadSkillGroup() {
    // Turns the table round: groups list their skills, while GetSkillGroup needs the groups of one
    // skill. If groups 3 and 5 both list skill 101, its row gains 3 and 5. Listed skills without a
    // row are passed over.
    for (const auto& [groupId, group] : GameConfig::GetFightSkillGroupInfoList()) {
        for (const int skillId : group->Skills) {
            const auto skill = GameConfig::GetFightSkillBaseInfo(skillId);
            // The rows outlive the configuration, so a second start-up finds its groups there already.
            if (skill && std::ranges::count(skill->EnhanceGroup, groupId) == 0) skill->EnhanceGroup.push_back(groupId);
        }
    }
}
} // namespace

// The constructor and destructor are defined outside the header because Tables is only declared
// there, and unique_ptr needs the complete type to destroy it.
DamageConfig::DamageConfig() : tables(std::make_unique<Tables>()) {}

DamageConfig::~DamageConfig() = default;

Engine::Routine DamageConfig::CheckAndInit() {
    if (Instance) co_return;

    const auto config = std::make_shared<DamageConfig>(); // kept alive here, should Destroy come in between
    // Published before the loading starts, so a second call in the meantime returns at once
    // instead of loading again. An instance that isn't null may therefore still have half-filled
    // tables.
    Instance = config;
    co_await config->Init();
}

// Drops only this reference; a loading under way runs on to its end with the object it holds.
void DamageConfig::Destroy() { Instance = nullptr; }

Engine::Routine DamageConfig::Init() {
    LoadSkillGroup();
    // Each NextFrame hands control back, so that start-up is spread over frames. Other code can
    // run at these points and see what is loaded so far.
    co_await Engine::NextFrame();

    co_await LoadSkillMagic();
    tables->LoadSuperIgnore();
    co_await Engine::NextFrame();

    tables->LoadDeathEff();
    tables->LoadEliteSummon();
    tables->LoadDamageRate();
    co_await Engine::NextFrame();

    BulletStormMgr::Init();
    co_await Engine::NextFrame();

    co_await NpcDataMgr::CheckAndInit();
    DropOthers::InitDrop();
    // The leading :: names the row type, since the bare name means the member vector inside this
    // class.
    CutInExpression = CsvFile::Load<::CutInExpression>("Feature/CutInExpression.txt", 2);
}

Engine::Routine DamageConfig::LoadSkillMagic() {
    const IniFile file = IniFile::Load("Skill/SkillConfig");
    co_await DomagicTb::ToObject(tables->DicSkillMagicInfo);
    co_await Engine::NextFrame();

    // The same file serves twice: Read takes the constants from it, and the loop below takes the
    // names of the enchantment files.
    Read(file);
    for (const std::string& name : file.GetValues("Enchant")) {
        // The name becomes part of a path, so anything but a plain file name is logged and
        // skipped, and the remaining names still load.
        if (TableText::IsPlainName(name))
            LoadEnchantJson("Skill/Enchant/" + name);
        else
            Logger::Error("Skill/SkillConfig.txt: [Enchant] \"{0}\" is not a plain file name", name);
        co_await Engine::NextFrame();
    }
}

void DamageConfig::LoadJson(std::string_view FileNameOrContent, bool isContent) {
    DomagicTb::LoadJson(tables->DicSkillMagicInfo, FileNameOrContent, isContent);
}

void DamageConfig::LoadEnchantJson(std::string_view FileName) {
    const Engine::Json::Node file = JsonTable::Load(std::string(FileName) + ".json");
    for (const auto& [className, entries] : file.Fields()) {
        // The first definition of a class stays; a later one, from this or another file, is logged
        // and ignored as a whole.
        if (tables->DicSkillEnchantBaseInfo.contains(className)) {
            Logger::Error("EnchantName {0}:{1} is already define !!", FileName, className);
            continue;
        }

        // The list is created before its entries are read, so a class whose entries all fail
        // remains known, with an empty list.
        auto& list = tables->DicSkillEnchantBaseInfo[className];
        for (const auto& [entryName, entry] : entries.Fields()) {
            // Caught for each entry, so one malformed entry doesn't cost the class its others.
            try {
                list.push_back(DoSkillEnchantBaseInfoTb::LoadEnchantInfo(entry));
            } catch (const Engine::Error&) {
                Logger::Error("{0}:{1}:{2} is Error !!", FileName, className, entryName);
            }
        }
    }
}

void DamageConfig::Tables::LoadSuperIgnore() {
    const CsvFile table = CsvFile::Load("Skill/SuperIgnore.txt", 0);
    for (int row = 0; row < table.Count(); ++row) {
        const int magicId = MagicDefine::Instance().GetIdFormString(table.Get<std::string>(row, "magicName"));
        // Names that yield a negative id are left out, and of several rows for one magic the first
        // counts.
        if (magicId >= 0) DicSuperIgnore.try_emplace(magicId, table.Get<std::vector<int>>(row, "IgnoreValues"));
    }
}

// Spreads each row over the templates it lists, under the pair of template and damage type that
// GetNpcDeathEffKey searches for. If two rows claim the same pair, the earlier one stays and the
// later one is logged.
void DamageConfig::Tables::LoadDeathEff() {
    for (const auto& [key, row] : GameConfig::GetNpcDeathEffList())
        for (const int templateId : row->NpcTemplateIds)
            if (!DicNpcDeathEFF.try_emplace({templateId, row->DamageType}, key).second)
                Logger::Error("npc death eff 重复 id: {0} (Skill/NpcDeathEff.txt, {1})", templateId, key);
}

// Indexes the summons by the templates that call them. A template listed by several summons keeps
// the first; negative templates are skipped, but the summon's effect is stored regardless.
void DamageConfig::Tables::LoadEliteSummon() {
    for (const auto& [summonId, row] : GameConfig::GetEliteSummonList()) {
        DicSummonEff[summonId] = row->SummonEff;
        for (const int templateId : row->NpcTemplateIds)
            if (templateId >= 0) DicEliteSummon.try_emplace(templateId, summonId);
    }
}

void DamageConfig::Tables::LoadDamageRate() {
    const CsvFile table = CsvFile::Load("Skill/DamageRate.txt", 1);
    // Rows are attackers and columns are defenders, both from 0, while the column names count from
    // 1: defender 2 reads "damage3". The minimum keeps a table with fewer rows from being read
    // past its end.
    for (int attacker = 0; attacker < std::min(AttributeCount, table.Count()); ++attacker)
        for (int defender = 0; defender < AttributeCount; ++defender)
            DicDamageRate[attacker][defender] =
                table.Get<float>(attacker, Engine::Text::Format("damage{0}", defender + 1));
}
} // namespace Game
