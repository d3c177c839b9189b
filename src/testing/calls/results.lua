-- What a level's fight has counted: for stars, for the log and for the table of damage.
Achieve, Log, Damage = Game.LevelAchieve, Game.LevelLog, Game.DamageStatistic

return {
    screen = 'level1',

    -- stars
    {'Achieve.KillMonsterBySkill() Achieve.KillMonsterBySkill() return Achieve.GetKillMonsterBySkill(1), Achieve.GetKillMonsterBySkill(9)', '1 2'},
    {'Achieve.KillElite() Achieve.KillBoss() return Achieve.GetKillEliteCount(), Achieve.GetKillBossCount()', '1 1'},
    {'Achieve.SetAttributeKillCount(1) return Achieve.GetAttributeKillCount(1), Achieve.GetAttributeKillCount(2)', '1 0'},
    {'Achieve.OnUpdateMaxKill(4) Achieve.OnUpdateMaxKill(3) return Achieve.GetMaxKill()', '4'},
    {'Achieve.AddMonsterTotalHP(100) Achieve.AddBossTotalHP(50) return Achieve.GetMonsterTotalHP() >= 100, Achieve.GetBossTotalHP()', 'true 50'},
    {'Achieve.SetBossLeftHp() Achieve.SetMonsterLeftHp() return Achieve.GetBossLeftHp(), Achieve.GetMonsertLeftHp() > 0', '0 true'},
    {'Achieve.SetPassWave(2) Achieve.CauseDamage(7) Achieve.OnPickHp(0.5) return Achieve.GetPassWave(), Achieve.GetCauseDmg(), Achieve.GetPickHp()', '2 7 0.5'},
    {'Achieve.GetBossBreakDown(), Achieve.GetLevelLeftTime() > 100', '0 true'},
    {'Achieve.CheckDes(1), Achieve.CheckDes(99)', 'Pistol '},
    {'Achieve.CheckAttributeType(1), Achieve.CheckSpecialState(2)', 'Machine Stun'},
    {'Achieve.IsReachStarGold(1, 1), Achieve.IsReachStarGold(2, 1)', 'false false'},

    -- the log
    {'Log.SetLevelType(3) return Log.LevelType', '3'},
    {'Log.BeginLoading() Log.OnSceneLoadingEnd() Log.OnPreloadEnd()'},
    {'log = Log.Ins Log.OnHeal(1, 30, 0) Log.OnShieldRecover(1, 5, 0, true) Log.OnShieldRecover(1, 7, 0, false) return log.TotalHeal, log.TotalAuShield, log.TotalSkShield', '30 5 7'},
    {'log.SemiDuration, log.AutoDuration, log.UltimateSkillCast, log.MyPower', '0 0 0 890'},
    {'Log.OnUpdateFps(30) return log.MeanFPS', '0-30-0-0-0-1-0'},
    {'card = Game.EquipManager.GetEquipSolution(1):GetGroup(0) Log.InitOnlineFightingData(1, 0, card) return Log.GetGirl(0) ~= nil', 'true'},

    -- damage
    {'squad = Damage.Ins.players[0] return Damage.GetWeaponDamage(squad), Damage.GetSkillDamage(squad), Damage.GetTotalHeal(squad)', '0 0 0'},
    {'Damage.GetWeaponPassiveDamage(squad), Damage.GetJyInjured(squad)', '0 0'},
    {'all = Damage.Ins.players return Damage.GetAllWeaponDamage(all), Damage.GetAllSkillDamage(all), Damage.GetAllTotalHeal(all)', '0 0 0'},
    {'Damage.GetAllWeaponPassiveDamage(all), Damage.GetAllTotalJyInjured(all)', '0 0'},
}
