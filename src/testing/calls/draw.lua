-- What scripts call on the stage of the draws and of its girls.
Scene = Engine.Scene

return {
    screen = 'draw',
    {'stage = Game.GachaCamera.ins return stage ~= nil', 'true', within = 5},
    {'stage:SetCameraEnabled(false) stage:SetCameraEnabled(true)'},
    {'stage:CreateMask(Scene.New("Mask")) stage:StartMount() stage:RemoveMount() stage:HideAllBathGirls()'},
    {'stage:SetNpcGirl(1, 1) stage:EnableNpc() stage:SetBlur(true) stage:SetBlurParams(1, 1, 1) stage:StopCardAnimation()'},
    {'stage:StartCharactorAnimation() stage:StartSoapAnimation() stage:PlaySoapHitEffect()', '', why = 'kept for the scripts'},
    {'girl = part("GachaCharactor") girl:PlayBodyAnimation("idle") girl:ThrowSoap(Scene.New("Target"))'},
    {'mount = part("GachaMount") mount:Mount() mount:DeMount()'},
    {'opener = part("GachaOpener") return opener:GetDelta(), opener:GetNeedDrag()', '0 500'},
    {'#Game.GachaInfoMgr.GetGachaWeaponList(nil)', '0'},
    {'Game.CanvasCamera.ScreenAspectRatio, #Game.CanvasCamera.GetPointedObject()', '1.778 0'},
}
