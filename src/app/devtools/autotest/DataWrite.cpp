/*
 * Turns the results of test runs into a text report with one table for each requested mode.
 * Generate sets up the row writers and saves what write returns; write takes titles and row writer
 * by the number of the mode, and ForeachData calls that writer for the runs of the mode. Header
 * and WriteFn must therefore keep the order of testType. The titles and the row functions share no
 * definition of the columns, so a column has to be added, moved or removed in both.
 */
#include "app/devtools/autotest/DataWrite.h"
#include "app/devtools/autotest/AutoTest.h"
#include "app/devtools/autotest/AutoTestGirl.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "game/config/records/Items.h"
#include "game/config/settings/Localization.h"

REGISTER(Game::DataWrite, Game::DataWrite::testType)
REGISTER_AS(Game::GirlTestData, "Game.AutoTestGirl.GirlTestData")

namespace Game {
using Engine::Text::Format;
using Titles = std::vector<std::string>;

// Empty until Initialize has run; before that the checked access in write throws.
std::vector<DataWrite::DelegateFunc> DataWrite::WriteFn;

namespace {
// The order is that of the fields in SimpleAttack: 22 titles and the free column make 23 fields.
const Titles AttackTitles{"GDPL",         "角色名",           "秒伤",         "秒Break",   "秒威力%",
                          "造成异常种类", "平均每次异常时长", "异常覆盖率",   "队伍秒伤",  "队伍秒break",
                          "\t个人总伤害", "个人武器伤害",     "个人技能伤害", "Break伤害", "队伍总伤害",
                          "Break总伤害",  "伤害构成",         "战斗时长",     "击杀数",    "定位",
                          "星级",         "武器类型"};
// The order is that of the fields in SimpleSurvival: 16 titles and the free column make 17 fields.
// The fight time appears twice, once in each half.
const Titles SurvivalTitles{"GDPL",     "角色名",       "全队秒受伤", "秒治疗",     "秒溢出治疗",   "秒真实治疗",
                            "战斗时长", "\t队伍总承伤", "个人总治疗", "护盾回复量", "个人溢出治疗", "治疗构成",
                            "战斗时长", "定位",         "星级",       "武器类型"};

// What both kinds of rows say of the girl's card.
struct CardTexts {
    std::string gdpl;
    std::string role;
    std::string weapon;
    int rarity = 0;
};

// The run's own card counts only if its name is that of the girl; otherwise the card in
// AutoTestGirl::Member describes her. With neither, the texts stay empty and the rarity 0, and the
// row is still written.
CardTexts DescribeCard(const GirlTestData& run, const PlayerStatisticInfo& girl) {
    const bool isTested = run.cardData && run.cardData->Name() == girl.girlName;
    const auto& card = isTested ? run.cardData : AutoTestGirl::Member;
    if (!card) return {};
    const std::string weapon = Format("{0}", static_cast<emWeaponType>(card->WeaponType));
    return {.gdpl = card->StrID(),
            .role = Localization::Get(Format("ui.Card.Pro{0}", card->Pro)),
            .weapon = Localization::Get("ui.itemsort.weapon_" + Engine::Text::Lower(weapon)),
            .rarity = card->Rarity};
}

// The counter is a pointer to a member, so one loop serves each kind of sum. Empty places in the
// squad are skipped.
int SquadSum(const GirlTestData& run, int PlayerStatisticInfo::*counter) {
    int sum = 0;
    for (const auto& girl : run.baseInfos)
        if (girl) sum += (*girl).*counter;
    return sum;
}

// Adds in float because damage can outgrow an int: three girls with 1,000,000,000 each pass the
// limit of 2,147,483,647. The price is that sums above 16,777,216 may be rounded.
float SquadTotal(const GirlTestData& run, int PlayerStatisticInfo::*counter) {
    float sum = 0;
    for (const auto& girl : run.baseInfos)
        if (girl) sum += static_cast<float>((*girl).*counter);
    return sum;
}

// Skills "A:5" with weapon damage 100 and passive damage 20 give "A:5|武器普攻:100/武器被动:20". Without
// skill damage the bar is left out too.
std::string WeaponShare(const PlayerStatisticInfo& girl) {
    const std::string skills = girl.GetSkillDamageDataStr();
    return Format("{0}{1}武器普攻:{2}/武器被动:{3}", skills, skills.empty() ? "" : "|", girl.weaponDamage,
                  girl.weaponPassiveDamage);
}
} // namespace

const std::vector<Titles>& DataWrite::Header() {
    static const std::vector<Titles> header{
        {"GDPL", "角色名", "伤害构成", "总伤害", "秒伤"}, AttackTitles, AttackTitles, SurvivalTitles, SurvivalTitles};
    return header;
}

// The plain mode, number 0, has titles but no row writer. The invented modes share the writers of
// the simple ones.
void DataWrite::Initialize() { WriteFn = {nullptr, SimpleAttack, SimpleAttack, SimpleSurvival, SimpleSurvival}; }

void DataWrite::Generate(const std::string& customPath, const Results& data, const std::vector<testType>& types) {
    Initialize();
    Engine::File::Write(AutoTest::ReportPath(customPath), write(data, types));
}

std::string DataWrite::write(const Results& data, const std::vector<testType>& types) {
    std::string report;
    for (const testType type : types) {
        // Modes listed after `end` are ignored: {simple_attack, end, simple} gives one table.
        if (type == testType::end) break;

        const auto mode = static_cast<std::size_t>(type);
        // The table before ends its last line itself, so this leaves four empty lines between two
        // tables.
        if (!report.empty()) report += "\n\n\n\n";
        report += Format("{0}\n{1}\n", type, Engine::Text::Join(Header().at(mode), "\t"));
        if (const DelegateFunc row = WriteFn.at(mode)) report += ForeachData(data, type, row);
    }
    return report;
}

std::string DataWrite::ForeachData(const Results& data, testType type, DelegateFunc row) {
    std::string rows;
    // The row writers get the first girl by reference, so a run without her has to be dropped
    // here.
    for (const GirlTestData& run : data)
        if (run.type == type && !run.baseInfos.empty() && run.baseInfos[0]) rows += row(run, *run.baseInfos[0]);
    return rows;
}

// Damage rates are taken over the fixed testTime, while the row also shows the run's own fightTime
// in a column of its own.
std::string DataWrite::SimpleAttack(const GirlTestData& testData, const PlayerStatisticInfo& info) {
    using Girl = PlayerStatisticInfo;
    constexpr float Seconds = AutoTestGirl::testTime;

    const CardTexts card = DescribeCard(testData, info);
    std::vector<std::string> states, times, rates;
    // The three lists grow together, so the same position in each column speaks of the same state.
    for (const auto& state : MonsterStatisticInfo::GetPersonal(card.gdpl, testData.monInfos)) {
        states.push_back(Format("{0}", state.stateType));
        times.push_back(Format("{0:F4}", state.avgTime));
        // A share of 0.256 becomes "25.60"; from 1 upwards it is cut to "100".
        rates.push_back(state.rate < 1 ? Format("{0:F2}", state.rate * 100) : "100");
    }
    const float squadDamage = SquadTotal(testData, &Girl::totalDamage);
    const float squadBreak = SquadTotal(testData, &Girl::breakDamage);

    std::string row =
        Format("{0}\t{1}\t{2}\t{3}\t{4}\t", card.gdpl, info.girlName, static_cast<float>(info.totalDamage) / Seconds,
               static_cast<float>(info.breakDamage) / Seconds, info.GetSPower(Seconds));
    // The second tab at the end fills the free column that the titles leave here.
    row += Format("{0}\t{1}\t{2}\t{3}\t{4}\t\t", StrArrToStr(states), StrArrToStr(times), StrArrToStr(rates),
                  squadDamage / Seconds, squadBreak / Seconds);
    // The number in brackets is whatever was not weapon damage: with 1000 in total, 300 by weapon
    // and 600 by skills the field reads "600(700)".
    row += Format("{0}\t{1}\t{2}({3})\t{4}\t", info.totalDamage, info.weaponDamage, info.skillDamage,
                  info.totalDamage - info.weaponDamage, info.breakDamage);
    row += Format("{0}\t{1}\t{2}\t{3}\t{4}\t", squadDamage, squadBreak, WeaponShare(info), testData.fightTime,
                  SquadSum(testData, &Girl::killMonsters));
    return row + Format("{0}\t{1}\t{2}\n", card.role, card.rarity, card.weapon);
}

// Rates are over the run's own fightTime, which must be above 0 to give usable numbers. The first
// half of the row speaks of the squad: 900 healed in 60 seconds, 300 of it overflow, gives 15, 5
// and 10. The second half mixes the squad's injuries with the girl's own healing.
std::string DataWrite::SimpleSurvival(const GirlTestData& testData, const PlayerStatisticInfo& info) {
    using Girl = PlayerStatisticInfo;

    const CardTexts card = DescribeCard(testData, info);
    const float seconds = testData.fightTime;
    const int injured = SquadSum(testData, &Girl::totalInjured);
    const float healing = static_cast<float>(SquadSum(testData, &Girl::totalHeal)) / seconds;
    const float overflow = static_cast<float>(SquadSum(testData, &Girl::totalOverflowHeal)) / seconds;

    std::string row = Format("{0}\t{1}\t{2}\t{3}\t{4}\t{5}\t{6}\t\t", card.gdpl, info.girlName,
                             static_cast<float>(injured) / seconds, healing, overflow, healing - overflow, seconds);
    row += Format("{0}\t{1}\t{2}\t{3}\t{4}\t", injured, info.totalHeal, info.totalShieldEcAutoRecover,
                  info.totalOverflowHeal, Girl::GetSkillHealDataStr(testData.baseInfos));
    return row + Format("{0}\t{1}\t{2}\t{3}\n", seconds, card.role, card.rarity, card.weapon);
}

std::string DataWrite::StrArrToStr(const std::vector<std::string>& arr) {
    return arr.empty() ? "" : "[" + Engine::Text::Join(arr, ",") + "]";
}
} // namespace Game
