-- Draws weapons, and presents the best one: the player charges the stand by holding a finger on it.
local Draws = require('Draws.lua')

local Window = 'UI_WeaponSystemNEW'
local DownEvent, UpEvent = 2, 3
local FlySeconds = 2.2 -- from the buttons to the stand

local drawn -- weapons
local best  -- of them
local isDrawing = false -- from the tap on a button until all buttons are back
local panelPlace -- of the buttons

local function Part(path) return UI.GetWindowGameObject(Window):Child(path) end

local function Room() return Game.WQGachaCamera.ins end

local function ShowWeapon()
    Part('Touch'):SetActive(false)
    Room():ShowWeapon(best.guid, function()
        if not UI.IsOpen(Window) then return end
        Draws.ShowName(Part('Caption'), best)
        Part('Done'):SetActive(true)
    end)
end

local function ShowHeader(isShown)
    Part('Header'):SetActive(isShown)
    Part('Gold'):SetActive(isShown)
end

local function ShowStand(weapons)
    if #weapons == 0 then
        isDrawing = false
        return ShowHeader(true)
    end
    drawn, best = weapons, weapons[1]
    for _, weapon in ipairs(weapons) do
        if weapon.rarity > best.rarity then best = weapon end
    end
    local room = Room()
    room.isTen = #weapons > 1
    room:SetIsInAnimation(true)
    room:CameraAnimation()
    Game.Timer.Add(FlySeconds, function()
        if not UI.IsOpen(Window) then return end
        room:SetWeaponRarity(best.rarity)
        room:SetClickEffectParent(Part('Touch/Finger'))
        Part('Touch'):SetActive(true)
    end)
end

local function Draw(count)
    if isDrawing or not Draws.CanPay(count) then return end
    isDrawing = true
    ShowHeader(false)
    Part('Drawn'):SetActive(false)
    Draws.Ask(Draws.Weapons, count, ShowStand, UI.GetWindowGameObject(Window))
end

-- Back to the buttons.
local function Finish()
    Room():SetIsInAnimation(false)
    Room():SetActive(false)
    Room():SetActive(true)
    Room():ResetState() -- the camera would fly to the stand again
    for _, name in ipairs {'Caption', 'Done', 'Touch'} do Part(name):SetActive(false) end
    Part('Panel'):Get('Engine.UiRect').anchoredPosition = panelPlace -- it has slid aside
    Part('Panel'):SetActive(true)
    ShowHeader(true)
    isDrawing = false
    if #drawn > 1 then Draws.ShowCards(Part('Drawn'), drawn) end
end

UI.scripts[Window] = {
    -- Esc first skips what is still to be done.
    OnBack = function()
        if not Room():GetIsInAnimation() then return Lobby.GoToMenu() end
        if Part('Touch'):IsActive() then
            ShowWeapon()
        elseif Part('Done'):IsActive() then
            Finish()
        end
    end,

    OnOpen = function(window)
        isDrawing = false
        panelPlace = window:Child('Panel'):Get('Engine.UiRect').anchoredPosition
        Draws.ShowPrices(window, window:Child('Panel'))
        Game.GachaLoader.ins:LoadWQK()
        window:Child('Panel/One'):Get('Engine.Button').onClick:Add(function() Draw(1) end)
        window:Child('Panel/Ten'):Get('Engine.Button').onClick:Add(function() Draw(10) end)
        window:Child('Done'):Get('Engine.Button').onClick:Add(Finish)
        local touch = window:Child('Touch')
        Game.LuaUtils.AddEventTrigger(touch, DownEvent, function() Room():StartPressEffect(ShowWeapon) end)
        Game.LuaUtils.AddEventTrigger(touch, UpEvent, function() Room():EndPressEffect() end)
    end,

    -- The room calls these: its screen slides aside, and is gone.
    Live2DMove = function() end,
    HideAll = function() Part('Panel'):SetActive(false) end,
}

return {
    order = 31,
    map = 21,

    Open = function() UI.Open(Window) end,

    Tour = function(tour)
        tour.Picture('room')
        tour.Tap('UI_WeaponSystemNEW/Panel/One')
        tour.Until(function() return Part('Touch'):IsActive() end, 'the stand')
        tour.Wait(0.5)
        tour.Tap('UI_WeaponSystemNEW/Touch', 0.3)
        tour.Wait(0.5)
        tour.Check(Part('Touch'):IsActive(), 'A short press shows the weapon.')
        tour.Tap('UI_WeaponSystemNEW/Touch', 1.2)
        tour.Picture('charge')
        tour.Until(function() return Part('Done'):IsActive() end, 'the weapon')
        tour.Wait(0.2)
        tour.Picture()
        tour.Tap('UI_WeaponSystemNEW/Done')
        tour.Until(function() return not Room():GetIsInAnimation() end, 'the end')
        tour.Key('Escape')
        tour.UntilMain()
    end,
}
