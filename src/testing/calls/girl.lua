-- The girls on the screens: their models, motions, slots, voices, and the small components around them.
Girls, Loader, Slots, Voice, Mouth = Game.Live2DMgr, Game.Live2DLoader, Game.Live2DRTRenderer, Game.Live2DAudio, Game.CRIMouthManager
Vec2, Vec3 = Engine.Vec2, Engine.Vec3
Suit = 1

return {
    screen = 'girl',
    {'girl = Girls.GetActiveGirl(1, Suit) model = girl.Model return model.Name, Girls.IsLoaded(1, Suit), Girls.IsLoaded(2, Suit)', 'girl01_l2d01 true false', within = 5},
    {'Loader.CanLoad(1, Suit), Loader.GetSubPath("Assets/_Game/Resources/A/b.prefab"), Loader.LoadMask() ~= nil, Loader.LoadBlendOff() ~= nil', 'true A/b true true'},

    -- state
    {'Girls.SetHX(true) Girls.SetGirlMood(1, Suit, 3) return girl.Mood', '3'},
    {'Girls.SetHX(false) Girls.SetWind(Vec2(1, 0)) return Girls.IsMain', 'false'},
    {'Girls.GetPunishInfo(1).Id', '1'},
    {'Girls.SetIsUseSharedMesh(1, Suit, true) return Girls.IsUseSharedMesh(Girls.GetName(1, Suit))', 'false'},
    {'Girls.AddGyroscopeGroup("all", "Body", 0.5) Girls.ClearGyroscopeGroup("all")'},

    -- motions
    {'model:HasCartoonConf(), model:IsCustomMouthMovement(), model:IsIgnorePhysic()', 'false false false'},
    {'model:PlayWithStop("wave", 0.2, 0.5)'},
    {'model:IsPlay("Mgirl01_wave")', 'true', within = 1},
    {'model:PlayWithStopWithFade("nod", 0.2, 0.5, 0.1)'},
    {'model:IsPlay("Mgirl01_nod")', 'true', within = 1},
    {'model:SetSecondSequence("idle")'},
    {'girl:ResetParameters() return model:FirstAnimator() ~= nil, model:GetPhysicsController() ~= nil, model:GetMouthController() ~= nil', 'true true true'},
    {'model:ForeachModels(noting("body")) model:ForeachMouth(noting("mouth")) model:ForeachRendererController(noting("renderer")) return select(2, notes():gsub("girl01_l2d01", ""))', '3'},
    {'girl:IsTouchGift(), model:GetOffsetTypePos("ui_main", nil).x', 'false 0'},
    {'Girls.ReloadAllModelUIPos() girl:ReloadTexturesAsync(noting("textures"))'},
    {'notes()', 'textures', within = 5},
    {'Girls.UnLoadAllTextures(true) girl:ReloadTextures()'},

    -- slots
    {'Girls.OpenRenderTexture = true Slots.Initialize() Slots.Render(girl) girl:UpdateRenderTarget()'},
    {'girl:GetRenderTexture() ~= nil, Slots.GetRenderCamera(girl) ~= nil', 'true true', within = 1},
    {'girl:VerticalRender() girl:HideL2dTexture() Slots.ClearAlpha()'},
    {'Slots.SetL2dAlphaTween(girl, 0.2, 0, 1, 1, noting("shown"), nil)'},
    {'notes()', 'shown', within = 2},
    {'Slots.SetTransImgAlphaTween(UI.GetWindowGameObject("UI_Girl"), 0.2, 0, 1, 1, noting("faded"), nil)'},
    {'notes()', 'faded', within = 2},
    {'Girls.OpenRenderTexture = false'},

    {'Fade, Linear = Game.DoTweenHelpter, Engine.Ease.Linear Fade.Live2DFadeIn(girl, 0, 1, 0.2, Linear) return girl.opacity', '0'},
    {'girl.opacity', '1', within = 1},
    {'place = girl.offsetCamera Fade.Live2DMoveTo(girl, 0, 2, 0.2, Linear)'},
    {'girl.offsetCamera.x, girl.offsetCamera.y == place.y', '2 true', within = 1},
    {'girl.offsetCamera = place'},
    {'girl.showPaopao, girl.Mood = true, 1 return Engine.Scene.Find("UI_Live2DEffect/Root/Item(Clone)/Cloud(Clone)")', 'nil'},
    {'Engine.Scene.Find("UI_Live2DEffect/Root/Item(Clone)/Cloud(Clone)") ~= nil', 'true', within = 15, why = 'she is unhappy'},
    {'girl.showPaopao = false'},

    -- voices
    {'Voice.PlayGirlLevelUpAudio(1, true) Voice.PlayGirlGiftAudio(1, true) Voice.PlayGirlGiftAudio(2, false)'},
    {'Voice.TryPlayAudioByLive2D(Game.emPlayerAudioState and 1 or 1, 1)'},
    {'Voice.BeginIdleTimer(1) Voice.UpdateIdleTimer(0.5) return Voice.openIdle, Voice.idleTime', 'true 0.5'},
    {'Voice.EndIdleTimer() return Voice.openIdle', 'false'},
    {'Mouth.GetCRIData("no.csv"), #Mouth.UpdateMouth("no.csv", 0)', 'nil 5', logs = 'no.csv'},

    -- components
    {'flash = part("L2DChangeCloth") flash.DurationBefore, flash.DurationAfter = 0.1, 0.1 flash:StartStep1(noting("bright"))'},
    {'notes()', 'bright', within = 1},
    {'flash:StartStep2(noting("dark"))'},
    {'notes()', 'dark', within = 1},
    {'flash:StartStep1() flash:KillAllTween()'},
    {'stage = part("ShowConcertModel") stage.GirlId, stage.SuitId, stage.ModelRoot = 2, Suit, stage.object stage:Load()'},
    {'stage.live2d ~= nil', 'true', within = 5},
    {'stage:SetScale(2) stage:SetOrder(5) stage:ResetLocalPosition() stage:ResetLocalScale() stage:Play("wave") stage:SetShow(false) return stage.live2d.activeSelf', 'false'},
    {'tilt = part("GyroscopeControl") tilt.haveLive2D = true tilt:FindLive2D() tilt:DoLayerMove(Vec3(1, 0, 0)) return tilt.CanUse', 'false'},
    {'tilt:FindLive2DInvoke() tilt:FindLive2DCancel() tilt:OnLeave()'},
    {'move = model.object:Add("Live2DTransform") move:UpdateLimit() move:OnScale(100) move:OnScale(150) move:OnMove(Vec2(5, 5)) return girl.scale > 1', 'true'},

    -- texts and touches
    {'Game.UILive2DEffect.ShowTextEffect(girl, 1, "Hello", true)'},
    {'Girls.DeleteAllTextTexture() return #Game.UIRenderTexture.GetNowPath() > 0', 'true'},
    {'touch = part("GirlTouchHead") touch:RegisterHandEvent(girl, noting("finish"), noting("cancel"), noting("update"), 3) touch:SetShowHeadUIFloorValue(5)'},
    {'Game.Live2DConfig.GetPaopaoEffect(1, 1, 1) ~= nil, Game.Live2DConfig.GetL2dCardAdp():GetWHScale()', 'true 1.778'},

    -- several at once
    {'Girls.Load(2, Suit, function(loaded) second = loaded end) return second.girl, Girls.IsShow(2, Suit)', '2 true'},
    {'Girls.GetActiveGirlByNum(1) ~= nil, Girls.GetActiveGirlByNum(2) ~= nil, Girls.GetActiveGirlByNum(3)', 'true true nil'},
    {'copy = Girls.LoadMultGirl(2, Suit) return copy.girl, copy ~= second', '2 true'},
    {'Girls.UnloadOtherLive2ds(1, Suit) return Girls.IsShow(1, Suit), Girls.IsShow(2, Suit), Girls.IsLoaded(2, Suit)', 'true false true'},
    {'Girls.HideHLive2d(1) return girl.activeSelf', 'false'},
    {'girl.activeSelf = true Girls.ResetAllL2dRoot() Girls.HideOther(1, Suit) return girl.activeSelf', 'true'},
    {'Girls.DestroyLive2d(2, Suit) return Girls.IsLoaded(2, Suit)', 'false'},
    {'Girls.TryLoad(2, Suit) Girls.DestroyOtherLive2ds(1, Suit) return Girls.IsLoaded(1, Suit), Girls.IsLoaded(2, Suit)', 'true false'},
    {'Girls.TryLoad(2, Suit) Girls.HideOther(1, Suit) Girls.DestroyAllHides() return Girls.IsLoaded(1, Suit), Girls.IsLoaded(2, Suit)', 'true false'},
    {'Girls.DestroyLive2dByActiveTime(1) return Girls.IsLoaded(1, Suit)', 'true'},
    {'Girls.DestroyLive2dByActiveTime(0) return Girls.IsLoaded(1, Suit)', 'false'},
}
