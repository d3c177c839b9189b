#include "app/startup/DataCenter.h"
#include "core/Logger.h"
#include "engine/animation/AnimatorController.h"
#include "engine/io/LogListener.h"
#include "engine/scene/App.h"
#include "game/combat/skills/MagicTables.h"
#include "game/config/FeatureManage.h"
#include "game/config/GameConfig.h"
#include "game/config/Girl.h"
#include "game/config/StrengthTables.h"
#include "game/config/records/Bullets.h"
#include "game/config/records/Features.h"
#include "game/config/records/Skills.h"
#include "game/config/records/Texts.h"
#include "game/config/records/Units.h"
#include "game/config/settings/Configure.h"
#include "game/config/settings/GSetting.h"
#include "game/config/settings/Localization.h"
#include "game/config/settings/TextFilterTb.h"
#include "game/package/Hardware.h"
#include "testing/GameTest.h"
#include <gmock/gmock.h>

using namespace Game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
struct SampleGameData : testing::Test {
    std::vector<std::string> log;
    Engine::Log::Listener listener{[this](std::string_view text, auto, auto) { log.emplace_back(text); }};

    SampleGameData() {
        Configure::Initialize();
        Logger::SetLevel(2);
        PackageInfo::Instance = std::make_shared<PackageInfo>();
        PackageInfo::Instance->langType = LangType::en_US;
    }

    ~SampleGameData() override { EXPECT_THAT(log, IsEmpty()); }

    static int FramesOf(Engine::Routine routine) {
        const Engine::RoutineHandle run = Engine::Start(std::move(routine));
        int frames = 0;
        for (; run.IsRunning() && frames < 100; ++frames) Engine::App::Step(0.02);
        EXPECT_EQ(run.State(), Engine::RoutineState::Finished);
        return frames;
    }
};

TEST_F(SampleGameData, CombatTables) {
    EXPECT_GE(FramesOf(GameConfig::Intialize()), 8);
    const auto monster = GameConfig::GetMonsterTemplateInfo(2);
    ASSERT_TRUE(monster);
    const auto skill = GameConfig::GetFightSkillBaseInfo(monster->PassiveSkill.at(0));
    ASSERT_TRUE(skill);
    const auto bullet = GameConfig::GetBulletBaseInfo(skill->ChildID);
    ASSERT_TRUE(bullet);
    EXPECT_TRUE(GameConfig::GetBulletEffectInfo(bullet->BulletEffIndex));
    const auto& track = GameConfig::GetCustomBulletMove("wave");
    ASSERT_EQ(track.size(), 4u);
    EXPECT_EQ(track[1]->nY, 0.5f);
    const auto ring = GameConfig::GetWithFileName<BombingCustomPosInfo>("ring");
    ASSERT_EQ(ring.size(), 3u);
    EXPECT_EQ(ring[1]->nX, -0.87f);

    EXPECT_TRUE(
        GameConfig::GetMonsterFieldGuideInfo(1) && GameConfig::GetVehicleTemplateInfo(1) &&
        GameConfig::GetVehicleStrengthInfo(1) && GameConfig::GetStateEffectInfo(1) &&
        GameConfig::GetBombingBaseInfo(1) && GameConfig::GetRangeDamageBaseInfo(1, true) &&
        GameConfig::GetPetBuffCfg(1) && GameConfig::GetAutoSkillBaseInfo(1) && GameConfig::GetNpcDeathFlyInfo(2) &&
        GameConfig::GetFloatingSizeInfo(2) && GameConfig::GetSceneTriggerInfo(1) &&
        GameConfig::GetDestructibleDamageo(2) && GameConfig::GetSkillEnchantConfigInfo(1) &&
        GameConfig::GetMoveBaseInfo(1) && GameConfig::GetNpcDeathEff(1) && GameConfig::GetFightSkillGroupInfo(1) &&
        GameConfig::GetBlinkBaseInfo(1) && GameConfig::GetSkillAimCfg(1002) && GameConfig::GetEliteSkillInfo(2001) &&
        GameConfig::GetEliteSkillTemplateInfo(1) && GameConfig::GetEliteSummonList().contains(1));

    // Every monster has its strength, every skill its magic.
    DoBaseStrengthTb::Strengths strengths;
    Engine::OrderedMap<int, std::string> names;
    DoBaseStrengthTb::ToObject(strengths, names);
    EXPECT_TRUE(strengths.contains(names.at(monster->StrengthID)));
    EXPECT_EQ(DoEliteStrengthConfigTb::ToObject().at(1).size(), 2u);
    EXPECT_TRUE(DoFixedStrengthTb::ToObject().contains(1));
    EXPECT_EQ(DoVariableStrengthConfigTb::ToObject().at(1).ATK.type, "HP");
    DomagicTb::Skills magics;
    FramesOf(DomagicTb::ToObject(magics));
    EXPECT_TRUE(magics.contains(skill->ClassName));
    EXPECT_THAT(magics.at("Sweep").at(0).Values, ElementsAre(ElementsAre(1, 2400, 10, 5000)));
}

TEST_F(SampleGameData, TextsAndGirls) {
    Localization::Intialize();
    GSetting::Initialize();
    Girl::LoadConfig();
    EXPECT_THAT(Girl::GirlIdList, ElementsAre(1, 2, 3, 4, 6, 7, 9, 11));
    EXPECT_EQ(Girl::GetName(Girl::NickName2Id("Tomo")), "Tomo Birch");
    EXPECT_EQ(Localization::GetSkillDesInfo(1002, 10)->Description,
              "Sweeps {0} damage over everything near, and stuns it for {1}.");
    EXPECT_THAT(Localization::GetSkillDesInfo(1002, 3)->ValueArr, ElementsAre("Weapon.1", "Stun.2"));
    EXPECT_EQ(Localization::GetSkillDesInfo("AddMoveSpeedRate")->TypeArr.at(0), emMagicDesType::Rate);
    std::string icon, shake;
    EXPECT_EQ(Localization::GetGirlMsg("low", icon, shake), "I need a break!");
    EXPECT_EQ(shake, "1");
    EXPECT_EQ(TipLoad::Get("download"), "Downloading …\nThis may take a while.");
    EXPECT_EQ(GSetting::GetStringValue(1), "Rooftop Club");
    EXPECT_EQ(Def::GetPath(Def::LastKill), "Effect/last_kill.prefab");
    FramesOf(DataCenter::Ins().Init());
    EXPECT_EQ(LocalUrl::Get("help"), "https://example.org/help");
    EXPECT_EQ(DataCenter::Ins().hardWare->datas.at("shadow")->Momory, 2048);
    DoTextFilterTb::Lengths lengths;
    DoTextFilterTb::Words words;
    DoTextFilterTb::ToObject(lengths, words);
    EXPECT_EQ(lengths[u'b'], 1u << 7);
}

TEST_F(SampleGameData, Features) {
    FramesOf(FeatureManage::CheckAndInit());
    using Sockets = FeatureManage::Sockets;
    const auto look = FeatureManage::GetDefaultFeature(1, 0);
    EXPECT_EQ(look.at(emEquipType::Head), (Sockets{{"HeadSocket", "Character/Girl01/head/head.prefab"}}));
    EXPECT_EQ(look.at(emEquipType::Body), (Sockets{{"Root", "Character/Girl01/body/body.prefab"}, {"Spine", ""}}));
    EXPECT_EQ(look.at(emEquipType::Cloak), (Sockets{{"CloakSocket", ""}}));
    EXPECT_TRUE(FeatureManage::GetExpressionPathById(1) && FeatureManage::GetExpressionById(1) &&
                FeatureManage::GetGirlSkillExpressionById(1002) &&
                FeatureManage::GetFightSkillExpressionById(1002, true) && FeatureManage::GetGirlTransformerById(1) &&
                FeatureManage::GetChangeMaterialById(1));
    const auto& features = FeatureManage::Instance();
    EXPECT_EQ(features.GetAnimMixisLayer(Engine::Animation::Hash("Wave")), 2);
    const std::string folder = "Character/Player/AnimatorController/";
    const AnimPath weapon = features.GetWeaponAnimator(emWeaponType::BQ, 1);
    EXPECT_EQ(weapon.bodyAnimator, folder + "Player_Body/Weapon_Rifle.controller");
    EXPECT_EQ(weapon.hairAnimator, folder + "Player_Hair/Girl01_Hair/Weapon_Rifle_H.controller");
    EXPECT_EQ(features.GetWinLoseAnimator(2).bodyAnimator, folder + "Player_Body/Win_Girl02.controller");
    EXPECT_TRUE(features.GetGachaAnimator(1, 1));
    // The lines take turns, and girl 2 has one of her own.
    bool canBeCutOff = false;
    const auto first = FeatureManage::GetPlayerAudio(11, 2, 3, canBeCutOff);
    const auto second = FeatureManage::GetPlayerAudio(11, 2, 3, canBeCutOff);
    EXPECT_THAT((std::vector{first, second}),
                testing::UnorderedElementsAre("Play_Vo_Girl02_Win1", "Play_Vo_Girl02_Win2_soft"));
    EXPECT_EQ(FeatureManage::GetPlayerAudio(12, 2, 3, canBeCutOff), "");
}

using ConfigScripts = Testing::GameTest;

TEST_F(ConfigScripts, ReachRecordsByTheirNestedNamesAndOutliveSingletons) {
    StartServices();
    EXPECT_TRUE(Eval<bool>("Game.Map.Info ~= nil and Game.GachaDataDef.Card ~= nil"));
    RunLua("kept = Game.FeatureManage.Instance; Game.FeatureManage.Destroy(); kept:GeExpressionInfos()");
}

TEST_F(ConfigScripts, SkillsComeFromEveryFileOfTheirFolder) {
    AddFile("Setting/Skill/Json/Extra.json", R"({"Extra": {"AddDamage_r": [5]}})");
    EXPECT_TRUE(DomagicTb::ToObject().contains("Extra"));
}
} // namespace
