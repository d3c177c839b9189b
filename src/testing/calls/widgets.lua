-- What scripts call of widgets, tweens, picture quality and effects.
Scene, Vec2, Vec3, Color = Engine.Scene, Engine.Vec2, Engine.Vec3, Engine.Color
Quality, Tween = Game.GameQualityManager, Game.DoTweenHelpter

function child(parent, name, ...)
    local object = Scene.New(name)
    object:SetParent(parent)
    for _, class in ipairs {...} do object:Add(class) end
    return object
end

function pager()
    local book = Scene.New('Book')
    local view, pages = book:Add('Engine.ScrollView'), book:Add('RaidDragControl')
    local grid = child(book, 'Page', 'Engine.UiRect', 'Engine.GridLayout'):Get('Engine.GridLayout')
    grid.cellSize, view.content = Vec2(100, 50), grid.object:Get('Engine.UiRect')
    pages.list, pages.grid, pages.time = view, grid, 0.1
    pages:DataInit()
    return pages
end

function ring()
    local object = Scene.New('Ring')
    for i = 1, 3 do child(object, 'Card' .. i, 'Engine.UiRect') end
    return object:Add('CardRoundSelector')
end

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

    -- tweens of effects and materials
    {'blur = box:Add("Engine.Camera").object:Add("Engine.BlurEffect") Tween.DoBlur(blur, 1, 3, 0.2, Engine.Ease.Linear) return blur.size', '1'},
    {'blur.size', '3', within = 1},
    {'paint = Game.Live2DLoader.LoadBlendOff() Tween.DoMaterial2(paint, "_Share", 1, 3, 0.1, Engine.Ease.Linear, noting("stays")) return paint:GetFloat("_Share")', '1'},
    {'notes()', 'stays', within = 1},
    {'paint:GetFloat("_Share")', '3'},
    {'Tween.DoMaterial(paint, "_Share", 1, 3, 0.1, Engine.Ease.Linear, noting("returns"))'},
    {'notes()', 'returns', within = 1},
    {'paint:GetFloat("_Share")', '1'},
    {'_G.Late = noting("late") relay.DelayTime = 0.1 relay:DOTweenDelayEnd("Late") relay:DOTweenDelayEnd("Late") tour.Wait(0.3) return notes()', 'late'},
    {'mask = part("UISpriteMaskAlpha") mask:AddGray(box) mask:AddGray(box) mask:RemoveGray(nil) return #mask.GreyException', '1'},

    -- pages and cards
    {'pages = pager() pages:ChangeOneIndex(1)'},
    {'pages:GetCellIndex()', '1', within = 1},
    {'tour.Wait(0.2) pages:ChangeOneIndex(9)'},
    {'pages:GetCellIndex()', '6', within = 1, why = 'that is the last page'},
    {'cards = ring() cards:SetTargetCallback(function(card) note(card.name) end) cards:BringUp("Card2")'},
    {'notes():match("%w+$")', 'Card2', within = 1},
}
