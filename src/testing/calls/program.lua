-- What scripts ask of the program itself: helpers, assets, sound, downloads and notices.
Scene, Utils, Audio = Engine.Scene, Game.Utils, Game.Audio

return {
    -- helpers
    {'box = Scene.New("Box") Utils.SetRenderOrderInLayer(box, 3, true) Utils.SetPartileLength(box, 1)'},
    {'camera = Scene.New("Eye"):Add("Engine.Camera") Utils.AddOrClearBlur(true, camera) return camera.object:Get("Engine.BlurEffect") ~= nil', 'true'},
    {'Utils.AddOrClearBlur(false, camera)'},
    {'Utils.FixImageMissing(UI.GetWindowGameObject("UI_Main"))'},
    {'Utils.LoadShader("none"), Utils.LoadFont("none")', 'nil nil', logs = 'failed to load asset: none'},
    {'Utils.ExecutePointerUpEvents(box) Utils.RemoveCollidersInUI(box)'},
    {'Utils.CompareArray({1, 2}, {1, 2}), Utils.CompareArray({1}, {2}), Utils.IsNullObject(nil), Utils.IsNullObject(box)', 'true false true false'},
    {'Utils.CheckFileExists("none"), Utils.CheckTweenType(nil), #Utils.GetMacAddress()', 'false false 17'},
    {'Utils.GetFightTotalDamageByIdx(1), Utils.GetFightSkillDamageByIdx(1), Utils.GetLastRevTimeOnline()', '0 0 0'},
    {'ConverUtils.SubString("abc"), ConverUtils.ArrToStr({1, 2}), ConverUtils.SynHiVal2Float(2000000)', 'ab 1,2 2'},
    {'Game.Timer.GetTimeScale(), Game.Timer.IsInitializeed()', '1 true'},
    {'Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnNotifyMoneyChange, noting("gold")) Game.GlobalEvent.RemoveAllEvent(Game.eEventName.OnEnterGacha)'},

    -- assets
    {'Game.Assets.Byte2Hex({1, 255}), join(Game.Assets.StringToByteArray("01ff"))', '01ff 1 255'},
    {'Game.AssetsUnload.DebugPrintAllBundles() Game.AssetsUnload.UnloadUI("none")'},
    {'Game.RecordAsset.ClearLoadTimeLength() Game.AssetCollector.RemoveAsset("none")', logs = '要移除的资源未添加'},

    -- sound
    {'Audio.CheckVoice("girl1_start"), Audio.CheckVoice("none"), Audio.GetAudioNameFromAudioConfig(8204)', 'true false Play_UI_Warning'},
    {'before = Audio.GetGirlLanguage(1) Audio.SetGirlLanguage(1, 1) return Audio.GetGirlLanguage(1)', '1'},
    {'Audio.SeekMusicPosition(0, 1) Audio.SetUpdaterLoadingBGMState()'},
    {'Game.AudioMgr.SetIsFirstLogin(true) return Game.AudioMgr.IsFirstLogin()', 'true'},
    {'Game.AudioMgr.GetTimeType("08:00", 1)'},

    -- addresses and notices
    {'List = Game.ServerList return List.GetHelpUrl() .. List.GetWordUrl() .. List.GetUrlErrorGate() .. List.GetUrlErrorServer() .. List.GetUrlErrorServerlist()', ''},
    {'Game.App.IsInited, Game.App.GetNRVAppsFlyName()', 'true addTrackEvent'},
    {'Game.App.AppFlysEvent("start", {}) Game.App.AppFlysEventUS("start", "a")'},

    {'border = Scene.New("Border") Utils.BorderEffInit(border, "Particle/Hit.prefab", 2) return border:ChildCount(), border:Child(0).localScale.x', '1 2'},
    {'Utils.BorderEffInit(border, "", 1) return border:ChildCount()', '0'},
    {'click = part("Game.PlayAudioComponent") click.eventName = "play sound" return click:CorrectEventName(), click.eventName, click:CorrectEventName()', 'true Play sound false'},
}
