-- What scripts call of widgets, tweens, picture quality and effects.
Scene, Vec2, Vec3, Color = Engine.Scene, Engine.Vec2, Engine.Vec3, Engine.Color
Quality, Tween = Game.GameQualityManager, Game.DoTweenHelpter

return {
    -- tweens
    {'box = Scene.New("Box") Tween.DoPosition(box, Vec3(0, 0, 0), Vec3(2, 0, 0), 0.2, Engine.Ease.Linear, true, 1)'},
    {'box.position.x', '2', within = 1},
    {'Tween.DoUIShake(box, 0.1, 5, 10)'},
    {'relay = part("Game.DoTweenUIToLua") relay:StartDOTween(noting("began")) return notes()', 'began'},
    {'steps = part("UIMultipleAnimation") steps:ToBegin(0, false) steps:ToBeginGroup(1, false) steps:RewindGroup(1) steps:KillGroup(1, true)'},

    -- lists, cards and pictures
    {'part("CardRoundSelector"):GetCardByName("none")', 'nil'},
    {'part("DelayShowNew"):ClearShowInfos()'},
    {'part("SlideSelector"):DoHide(0.1)'},
    {'Game.MessageBox.IsReconnBox', 'false'},
    {'Game.Loading.RemoveImageLoading("none")'},

    -- quality
    {'Quality.SetReflectionEveryTick() Quality.SetReflectionFullSize() return Quality.IsReflectionEnable(), Quality.IsReflectionEveryTick()', 'true true'},
    {'Quality.SetReflectionSkipTick() Quality.SetReflectionHalfSize() return Quality.IsReflectionEveryTick()', 'false'},
    {'quality = Scene.Find("GameQualityManager"):Get("Game.GameQualityManager") quality:SetMiddleQuality() return Quality.IsHighQuality(), Quality.IsEffectMiddle()', 'false true'},
    {'quality:SetHighQuality() return Quality.IsHighQuality(), Quality.ActiveEffectNumLimit > 0', 'false true'},
    {'quality:SetCinemaQuality() return Quality.CanSpawnEffect("any")', 'true'},
    {'Quality.EnableFlashLight(Vec3(0, 1, 0), Color(1, 1, 1, 1), 3, nil) Quality.DisableFlashLight(nil, nil, nil, nil)'},

    -- drags, slides and followers
    {'drag = part("Dragger") drag:RegisterPointerEvent(noting("down"), noting("up")) drag:RegisterAllDragEvent(noting("begin"), noting("end")) drag:SetDragPositionOffset(Vec2(1, 1)) drag:ClearDragTarget()'},
    {'follow = part("BindTransform") follow:SetBindPath("Box") return follow.TargetPath', 'Box'},
}
