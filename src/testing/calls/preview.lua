-- The stage that shows weapons and girls.
Stage, Scene, Vec3 = Game.PreviewCamera, Engine.Scene, Engine.Vec3

return {
    screen = 'preview',
    {'Stage.Show(Game.EquipManager.GetAllEquip(nil)[0], Vec3(0, 0, 5), true, "") anchor = Scene.Find("CanvasCamera/Anchor") function turned() local before = anchor.angles.y tour.Wait(0.3) return anchor.angles.y ~= before end Stage.ToggleRotate(false) return turned()', 'false'},
    {'Stage.EndRotationAnchorWeapon() return turned()', 'true'},
    {'Stage.RotationAnchorWeapon(0, 10, 0) return turned()', 'false'},
    {'ball = Scene.New("Ball") ball:SetParent(Scene.Find("CanvasCamera/Cache", 1)) Stage.RotationCacheItem(0, 30, 0) return ball.angles.y', '30'},
}
