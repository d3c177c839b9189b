-- What scripts call in a fight: of its girls and monsters, its skills, its clock and its screen.
Fight, Mode, Single = Game.Fight, Game.GameMode, Game.SingleFighting
Screen, Proxy = Game.UI_Fight, Game.UI_FightProxy
Sweep = 1002
Tell, Event = Game.GlobalEvent.DispatchLuaEvent, Game.eEventName

function textOf(name)
    local object = Engine.Scene.Find(name)
    return object and object:Get('Engine.UiText').text
end

return {
    screen = 'level1',

    -- a girl
    {'member = Fight.GetLocalTeam():GetMember(0) girl = member.playerController return member:GetSpeed()', '5'},
    {'girl:AliveGirl(0), girl:AliveGirl(9), girl:GetMaxHp(0) == girl:GetCurrHp(0), girl.EvadeRecoverRate', 'true false true 0'},
    {'girl:GetSpstUiInfo(0), girl:GetSpstUiInfo(1)', '0   0 0   0'},
    {'girl:TestSkill(Sweep, 1, nil)'},
    {'girl:SetConveyorSpeed(1, 0) girl:SetConveyorSpeed(0, 0)'},
    {'girl:NotifyPlayRelevantAnimator("ChangeBullet") girl:OpenTransparency()'},
    {'member.data.StrName', '1-1-1-1_2-1-1-1'},

    -- skills
    {'SkillData.GetSkillClassName(Sweep), SkillData.GetSkillSP(Sweep), SkillData.GetSkillBuffIcon(Sweep), SkillData.GetSkillValidType(Sweep)', 'Sweep 10  0'},
    {'SkillData.GetSkillDescriptionBySkill(Sweep, 1)', 'Sweeps <color=#0096ff>240%</color> damage over everything near.'},
    {'SkillData.GetMaskAttribute(1), SkillData.CastMyWpSpSkErrMsg()', 'nil '},
    {'SkillDescription.GetDescriptionByLevel(Sweep, 1), SkillDescription.GetSkillDescByLevel(Sweep, 1)', 'Sweeps <color=#0096ff>240%</color> damage over everything near. '},
    {'SkillDescription.GetRestraintInfoDefence(1)[2]', 'Damage from ghosts: 0.3'},
    {'Game.SkillCDDebuger.SetShortCD(true) Game.SkillCDDebuger.SetShortCD(false)'},

    -- the level
    {'Mode.instance.IsGameBegin', 'true', within = 10},
    {'Mode.AddStaticMosCount(3) Mode.PrintAllEnemyFSMStatus() Mode.CloseSuppress()'},
    {'Mode.AddSpecialSkill(Sweep, 1, 1, 0) Mode.SkillEnergyFull() return Fight.GetLocalTeam().CurEnergy', '100'},
    {'Mode.AddSomeReplaceEnemyData({}) Mode.RemoveSomeReplaceEnemyData({})'},
    {'Mode.AddCameraInverseRender("") Mode.DeleteBlurOptimized() Mode.OnlineLookOther(1)'},
    {'Mode.GMCloseTimeLimit()'},
    {'fight = Single.Ins return fight:HavePlayerDead(), fight:CanSwitchGirl(), Single.MixRoleID_EX() ~= 0', 'false true true'},
    {'fight:AddPassiveSkills(Sweep, 1) fight:AddPassiveSkillsToGirl(Sweep, 1, 1)'},
    {'Game.AssistData.IsFriend(), Game.AssistData.GetAssistId(), Game.AssistData.GetRoleId(), Game.AssistData.GetCardAtk(), Game.AssistData.GetAssistDamageData(), Game.AssistData.AllocData()', 'true 0 0 0 NULL Game.CardGroup'},
    {'Game.DropMgr.GetAllPickedOtherCoin(), Game.DropOthers.GetLeaderPosForDrop().y', '0 0.0022'},

    -- the screen
    {'Screen.ReflashUI() Screen.SetProcess(0.5) Screen.OnFightSkillUpdate(0, 0.1) Screen.OnUseSkillByIdx(0)'},
    {'Proxy.GetStateMachineTeam() ~= nil, Proxy.GetFightKillAniInstance().object.name', 'true Combo'},
    {'Proxy.SetObjDieActive(false) Screen.OnlineStopFight()'},

    -- what levels tell
    {'textOf("TxtTask")', 'nil'},
    {'Tell(Event.OnLevelShowMissEnemyCount, {"3 left"}) Tell(Event.ShowActivityInfo, {"Run!"}) return textOf("TxtTask"), textOf("TxtActivity")', '3 left Run!'},
    {'Tell(Event.OnLevelShowMissEnemyCount, {}) return textOf("TxtTask"), textOf("TxtActivity")', 'nil Run!'},
    {'button = Engine.Scene.Find("UI_Fight/Content/Shooter/Btns/Skills/Weapon"):Get("Game.FightSkillAim")'},
    {'button:SetForbiddenEffectShow(true) seal = button.object:Child("UI_Fighting_fengyin(Clone)") return seal:IsActive()', 'true'},
    {'button:SetForbiddenEffectShow(false) return seal:IsActive()', 'false'},
    {'team = Fight.GetLocalTeam() last = team:GetMember(team.memberCount - 1).playerController last:Start(last:ShowTombstone())'},
    {'last.object:IsActive()', 'false', within = 10},
    {'last.object:SetActive(true)'},

    -- shortcuts
    {'Game.Utils.PlayKillMonsterAnimation(0.1, 1) Game.Utils.RevivePlayer(0) Game.Utils.OnlineReviveDebug(1, 1)'},
    {'Game.Utils.PauseGame() Game.Utils.SetForbidEnemy() Game.Utils.KillBattleBot(1)'},
    {'Tell(Event.OnSetGameEndDebuger, {}) return UI.IsOpen("UI_Result")', 'false'},
    {'Tell(Event.OnSetGameEndDebuger, {0})'},
    {'UI.IsOpen("UI_Result")', 'true', within = 10},
}
