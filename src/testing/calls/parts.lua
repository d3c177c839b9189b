-- Small components that the sample's own screens don't use.
Scene, Vec2, Vec3 = Engine.Scene, Engine.Vec2, Engine.Vec3

-- Makes a widget with these components on the main screen.
function widget(name, ...)
    local object = Scene.New(name)
    object:SetParent(UI.GetWindowGameObject('UI_Main'))
    object.localPosition, object.localScale = Vec3(0, 0, 0), Vec3(1, 1, 1)
    for _, class in ipairs {...} do object:Add(class) end
    return object
end

-- Makes an icon of a list, at this place from the middle.
function icon(name, place, x)
    local object = widget(name, 'UiRect', 'Image', 'GirlDragIcon')
    object:Get('Engine.UiRect').anchoredPosition = Vec2(x, 0)
    local icon = object:Get('GirlDragIcon')
    icon.DragIcon, icon.ListRt, icon.pos = floating, UI.GetWindowGameObject('UI_Main'):Get('Engine.UiRect'), place
    return icon
end

return {
    -- texts
    {'typed = widget("Typed", "UiRect", "UiText") typed:Get("Engine.UiText").text = "Hello, playername!" typed:Add("PlayText")'},
    {'typed:Get("Engine.UiText").text:sub(1, 5)', 'Hello', within = 2},
    {'typed:Get("Game.PlayText"):PlayAnimator() return #typed:Get("Engine.UiText").text < 5', 'true', within = 1},
    {'ruled = widget("Ruled", "UiRect", "TextLR"):Get("Game.TextLR") ruled.text = "One, two." return ruled.text', 'One, two.'},

    -- footprints
    {'walker = Scene.New("Walker") snow = walker:Add("SnowDecal") return snow.IsSnowMap()', 'false'},
    {'for x = 1, 3 do walker.position = Vec3(x, 0, 0) tour.Wait(0.1) end return Scene.Find("FastDecalManager") ~= nil', 'true', logs = 'Snow.mat'},

    -- icons that are dragged
    {'floating = widget("Floating", "UiRect", "Image"):Get("Engine.Image")'},
    {'first, second = icon("First", 1, -200), icon("Second", 2, 200) GirlLogic.CafeChangeSet = noting("swap")'},
    {'tour.Drag(first.object, second.object) return notes()', 'swap 1 2'},
    {'cloth = widget("Cloth", "UiRect", "Image", "GirlDragCloth") cloth:Get("GirlDragCloth"):SetData(nil, 1, 1) tour.Tap(cloth) return floating.object:IsActive()', 'false'},
}
