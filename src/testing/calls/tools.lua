-- What scripts call of the developers' tools, on level 1.
Debug, Gm, Tests = Game.DebugEditor, Game.GM, Game.AutoTest
Scene = Engine.Scene

function part(class) return Scene.New(class):Add(class) end

return {
    screen = 'level1',
    {'Debug.DebugCastSkill(1002, 1, Game.Fight.GetLocalTeam()) Debug.GM_AddSkillState(1012, 1) Debug.DebugRemoveSkill(1012)'},
    {'Debug.GetMyIPAddress() ~= ""', 'true'},
    {'Debug.SendCmdToGame("a") Debug.SendCmdToPvp("a") Debug.SendCmdToPvpMgr("a") Debug.SendCmdToRelay("a")', '', why = 'kept for the scripts'},
    {'Game.AutoTestGirl.ImmortalMonster()'},
    {'Game.DevelopPanel.ClearLog() Game.DevelopPanel.LogCallback("text", "", 0) return #Game.DevelopPanel.GetLogList()', '0'},
    {'LogCollectionCartoon.Save2File() CRIDataCompress.CompressCRIData()'},
    {'part("AutoGrid"):Writefile()', nil, logs = '请先生成地图配置'},
}
