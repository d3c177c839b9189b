-- What scripts call of the developers' tools, on level 1.
Debug = Game.DebugEditor

return {
    screen = 'level1',
    {'Debug.DebugCastSkill(1002, 1, Game.Fight.GetLocalTeam()) Debug.GM_AddSkillState(1012, 1) Debug.DebugRemoveSkill(1012)'},
    {'Debug.GetMyIPAddress() ~= ""', 'true'},
    {'Debug.SendCmdToGame("a") Debug.SendCmdToPvp("a") Debug.SendCmdToPvpMgr("a") Debug.SendCmdToRelay("a")', '', why = 'kept for the scripts'},
    {'Game.AutoTestGirl.ImmortalMonster()'},
    {'Game.DevelopPanel.ClearLog() Game.DevelopPanel.LogCallback("text", "", 0) return #Game.DevelopPanel.GetLogList()', '0'},
    {'CRIDataCompress.CompressCRIData()'},
    {'part("AutoGrid"):Writefile()', nil, logs = '请先生成地图配置'},

    -- which pictures the screens load
    {'Pictures, Folder = Game.ImageStatistic, Game.Dir.storage Pictures.SavePath, Pictures.ErrPath = Folder .. "/images.txt", Folder .. "/errors.txt" Pictures.IsOpen = true', nil, logs = '配置说明文件不存在'},
    {'Pictures.CheckAllImages("Common", "ok"), Pictures.GetLayer(UI.GetWindowGameObject("UI_Fight"))', 'false UI_Fight'},
    {'Pictures.SaveAll(), Pictures.SaveAll()', 'true false'},
    {'Pictures.IsOpen = false'},
    {'RemoteDebugger.CustomCmd.ClearBulletNumTest({})', 'true'},
}
