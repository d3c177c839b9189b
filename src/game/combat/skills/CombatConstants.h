#pragma once
#include <array>
#include <string>
#include <vector>

class IniFile;

namespace Game {
// The constants of Skill/SkillConfig.txt. Each field has the default that a missing key leaves it.
struct CombatConstants {
    using Texts = std::vector<std::string>;

    // A value that doesn't fit its field is logged and leaves the default.
    void Read(const IniFile& file);

    // The formula. Int rates are thousandths; the file holds them as fractions.
    float critDamageRate = 1;
    int BaseDodgeRate = 0;
    int MaxDodgeRate = 1000;
    int BlindMissRate = 0;
    float WeakAtkRate = 1;
    float FragileGethitRate = 1;
    float SlowMoveRate = 1;
    std::vector<int> GirlSkillBaseDamage{0}; // by weapon level
    std::vector<int> ReboundDamageRate{0};
    std::vector<int> WhiteShieldArg1{0};
    std::vector<int> WhiteShieldArg2{0};
    float HjtHitWhiteShieldRate = 1;
    float JjqHitWhiteShieldRate = 1;

    // Rules. Times are in seconds unless said.
    float SwitchGirlCD = 5;
    std::array<float, 3> EvadeCD{1, 1, 1};
    std::vector<int> AntiSafeTime{0}; // ticks of immunity after each special state
    float AroundDistance = 5;
    float SqrAroundDistance = 25;
    int RanddropHp = 1;
    int RanddropEn = 1;
    std::vector<int> IgnoreMonsterID;  // templates that area queries skip
    std::vector<int> IgnoreLevelBuffs; // buffs that a lower level may replace
    bool ClearMulSKillOnChangeWp = true;
    int ClientEliteSummonMaxNum = 0;
    int SchoolBattleSweepSkill = 0;
    float SchoolBattleTombstoneDelay = 2;
    bool IsShowLog = false;

    // Floating texts
    std::vector<int> IgnoreFloatingID; // templates without any
    Texts UseCenterFloating;           // name prefixes of units that show them at their centre
    float IgnoreSpstFloatingCD = 1;
    float OtherFloatingCD = 0.5f;
    float MissFloatingCD = 0;

    // Effects and sounds
    int NorMonDeaShakeId = 1;
    std::vector<float> CameraShakeScale{0}; // (distance, scale) pairs
    std::vector<int> IgnoreDeathAnimType;
    std::vector<int> EliteDeadEffectType;
    Texts EliteDeadEffect;
    std::vector<int> EliteBirthEffectType;
    std::vector<int> EliteBirthEffectAttribute;
    Texts EliteBirthEffect;
    std::vector<int> EliteAllBirthEffectType;
    std::string EliteAllBirthEffect;
    std::string FrozenDeathEffect;
    std::string FrozenDeathSound;
    std::string SoundMissionSuccess;
    std::string SoundMissionFail;
    std::string EraseLineBulletEff;
    std::string SpiritLinkEffPath;
    std::string FocusEffPath;
    std::string TargetAimEffect;
    float TargetAimEffectHeight = 0;
    std::array<std::string, 5> DotEffect; // by emDOTstate - 1
    std::array<float, 5> DotPosition{};
    std::array<std::string, 12> SpecialStateEffect; // by emSpecialState
    std::array<float, 12> SpecialStatePosition{};
    std::vector<int> Girl5BuffId; // buffs whose own effect stands for that of Chaos
    Texts DicIgnoreScalerEffect;  // effects that keep their scale on any unit

    // Read from the file, but no rule uses them.
    float AutoBuffByEvEnCD = 1;
    int RoleLevelSKill = 0;
    float DevilTurnDelayCheckTime = 0;
    std::vector<int> DevilTurnMainSkillId{0};
    float SpstFloatingCD = 0.5f;
    bool SchoolBattleSweepMove = false;
    std::string SchoolBattleSweepWeapon;
    std::string SchoolBattleTombstone;
    float NonFightGirlHpBagPercent = 1;
    std::string AddDamageByQuietTimeEffPath;
    std::string AddDamageByQuietTimeEffSocket;
    std::string AddVampireRateByBufferEffPath;
    std::string FocusEffSocket;
    std::vector<int> IgnoreWeaponSkillID;
    float ls_MonsterDamageArg1 = 0;
    std::vector<float> ls_MonsterDamageArg2;
    float ls_PlayerBreakArg1 = 0;
    std::vector<float> ls_PlayerBreakArg2;
};
} // namespace Game
