-- What scripts call of the account: the channel's windows, reminders, posts, comics and boards.
Login, Reminders, Comics = Game.Login, Game.PhoneNotificaiton, Game.CartoonMgr

return {
    {'Login.NRVOpenUserCenter() Login.NRVOperateeAccount("1") Login.SetConfigProperties("{}") Login.SetAuthInfo("")'},
    {'Reminders.RemoveNotification("1") return math.abs(Reminders.LocalZoneGep) < 24', 'true'},
    {'#Game.PhoneMsgMgr.GetAllBBSInfo(nil)', '0'},
    {'Comics.HasSpeedMode, Comics.ShowMousePosition, Comics.ShowLog', 'false false false'},
    {'Game.BackgoundCamera.Blur(true) Game.BackgoundCamera.Blur(false)'},
    {'Game.GridMapMgr.CheckIsRoundGrid(0, 0)', 'false'},
    {'Game.Player.InitFrame()'},
    {'Game.MessageBox.ShowOrHideReconnect(true) tour.Key("Escape") return Game.MessageBox.IsDialogShow()', 'false', why = 'Esc asks nothing below the box of the lost connection'},
    {'Game.MessageBox.ShowOrHideReconnect(false)'},
    {'Game.Player.MainGirlId = 2 GirlCommon.KeepMainGirl() return GirlCommon.MainGirl()', '1', why = 'a new player has the first'},
    {'Game.Player.SetTask(951, 1001, 0) GirlCommon.KeepMainGirl() return GirlCommon.MainGirl()', '2', why = "an earlier version's player has the device's"},
    {'Game.Player.MainGirlId = 3 GirlCommon.KeepMainGirl() return GirlCommon.MainGirl()', '2', why = 'she keeps her'},
}
