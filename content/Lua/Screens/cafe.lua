-- The cafe: its rooms, and the ways to what can be done in them.
local Localization, Manager = Game.Localization, Game.NCafeManager
local Decorate = require('Cafe/Decorate.lua')
local Life = require('Cafe/Life.lua')

local Window = 'UI_Cafe'
local Areas = {1, 2, 6, 5} -- cafe, rest room, dormitory, outside

local Cafe = {order = 30, map = 6, hidesLoading = true}

-- Adds a button with the text "cafe.NAME".
function Cafe.AddButton(name, action)
    local buttons = UI.GetWindowGameObject(Window):Child('Buttons')
    local button = Game.Utils.Clone(buttons:Child('Button'), buttons, true)
    button.name = name
    button:Child('Text'):Get('Engine.UiText').text = Localization.Get('cafe.' .. name)
    button:Get('Engine.Button').onClick:Add(action)
end

local function ShowWindow(isShown)
    local window = UI.GetWindowGameObject(Window)
    if window then window:SetActive(isShown) end
end

local function ShowNextArea()
    local place = 1
    for i, area in ipairs(Areas) do
        if area == Manager.Scene.Area then place = i % #Areas + 1 end
    end
    Manager.Scene:ChangeArea(Areas[place], false, false)
end

-- The windows are closed before every change of the map, which ends the cafe.
UI.scripts[Window] = {
    OnBack = function() Lobby.GoToMenu() end,
    OnClose = function()
        Decorate.Close()
        Life.OnLeave()
        Manager.Ins:OnLeave()
    end,
}

local function OnEntered()
    UI.Open(Window)
    Cafe.AddButton('decorate', function()
        ShowWindow(false)
        Decorate.Open(function() ShowWindow(true) end)
    end)
    Cafe.AddButton('area', ShowNextArea)
    for _, button in ipairs(Life.buttons) do Cafe.AddButton(table.unpack(button)) end
    Cafe.AddButton('back', UI.Back)
    Life.OnEntered()
    Game.Loading.Hide()
end

function Cafe.Open() Manager.Ins:OnEnter(OnEntered) end

function Cafe.Tour(tour)
    tour.Until(function() return UI.IsOpen(Window) end, 'the cafe')
    tour.Wait(1)
    tour.Picture()

    tour.Tap('UI_Cafe/Buttons/decorate')
    tour.Drag('UI_CafeEditor/List/Pieces/Piece1001', {505, 320}, 1)
    tour.Picture('drawn')
    tour.Tap('UI_CafeEditor/Buttons/turn')
    tour.Tap('UI_CafeEditor/Buttons/save')
    tour.Picture('turned')

    tour.Tap('UI_CafeEditor/Buttons/store')
    tour.Until(function() return #Manager.Data:GetThemes(1) > 0 end, 'the stored theme')
    tour.Tap('UI_CafeEditor/Buttons/preview')
    tour.Picture('preview')
    tour.Tap('UI_CafeEditor/Buttons/preview')
    tour.Tap('UI_CafeEditor/Buttons/remove')
    tour.Tap('UI_CafeEditor/Buttons/apply')
    tour.Picture('applied')
    tour.Tap('UI_CafeEditor/Buttons/save')
    tour.Tap('UI_CafeEditor/Buttons/done')
    tour.Wait(1)
    tour.Picture('decorated')
    Life.Tour(tour)
    tour.Key('Escape')
end

return Cafe
