-- The cafe: its rooms, and the ways to what can be done in them.
local Localization, Manager = Game.Localization, Game.NCafeManager
local ActionColumn = require('ActionColumn.lua')
local Decorate = require('Cafe/Decorate.lua')
local Life = require('Cafe/Life.lua')

local Window = 'UI_Cafe'
local FlightSeconds = 1.2
local Areas = {{1, 'caferoom'}, {2, 'rest'}, {6, 'dorm'}, {5, 'garden'}} -- with the names of their texts
local AreaHints = {'open', 'rest', [5] = 'garden', [6] = 'rest'}

local Cafe = {order = 30, map = 6, hidesLoading = true}

-- The buttons, and what tells of girls, customers and pets.
local function ShowWindows(isShown)
    for _, name in ipairs {Window, 'UI_CafeHud', 'UI_PetHUD'} do
        local window = UI.GetWindowGameObject(name)
        if window then window:SetActive(isShown) end
    end
end

local function StartDecorating()
    ShowWindows(false)
    Decorate.Open(function()
        ShowWindows(true)
        UI.Call(Window, 'Refresh')
        CafeServer.DropRefused()
    end)
end

local function ShowActions(window)
    local actions = {}
    local function Add(name, Do, more)
        local action = more or {}
        action.name, action.Do, action.text = name, Do, action.text or Localization.Get('cafe.' .. name)
        actions[#actions + 1] = action
    end
    if Manager.Data:IsInSelfCafe() then
        Add('decorate', StartDecorating, {isMain = true})
        Add('girls', function() UI.Open('UI_Girlassign') end)
        Add('brew', CafeCustomers.Brew, {
            text = Localization.Get('cafe.brew'):format(Manager.Data:GetCoffeeCount()),
            isUseless = not CafeCustomers.CanBrew(),
        })
        Add('steer', CafeSteering.Start)
        Add('songs', function() Screens.Open('song') end)
        Add('visit', CafeVisit.Next)
    else
        Add('home', CafeVisit.GoHome, {isMain = true})
        Add('steer', CafeSteering.Start)
        Add('visit', CafeVisit.Next)
    end
    ActionColumn.Fill(window, actions)
end

-- Returns true if a girl of the cafe has time for customers.
local function IsServed()
    for _, entry in ipairs(CafeServer.state.girls) do
        if entry[1] == 1 and not GirlCommon.CsGetTraining(entry[2]) then return true end
    end
    return false
end

-- Returns what the player should know or do now.
local function Hint()
    local data = Manager.Data
    if not data:IsInSelfCafe() then return CafeVisit.HasTask() and 'guest' or 'visitor' end
    if data:GetSeatCount() == 0 then return 'noSeat' end
    if data:GetCoffeeCount() == 0 then return 'noCoffee' end
    if not IsServed() then return 'noGirl' end
    return AreaHints[Manager.Scene.IntArea]
end

local function ShowAreas(window)
    local tabs = window:Child('Header/Areas')
    for _, area in ipairs(Areas) do
        local id, name = table.unpack(area)
        local tab = tabs:Child(name)
        if not tab then
            tab = Game.Utils.Clone(tabs:Child('Area'), tabs, true)
            tab.name = name
            tab:Child('Text'):Get('Engine.UiText').text = Localization.Get('cafe.' .. name)
            tab:Get('Engine.Button').onClick:Add(function()
                Manager.Scene:ChangeArea(id, false, false)
                UI.Call(Window, 'Refresh')
            end)
        end
        tab:Child('Chosen'):SetActive(Manager.Scene.IntArea == id)
    end
end

UI.scripts[Window] = {
    OnBack = function() Lobby.GoToMenu() end,
    OnClose = function()
        if Decorate.isOpen then CafeServer.DropUnsaved() end
        Decorate.Forget()
        Life.OnLeave()
    end,

    -- Something has changed: the shown room, the customers, the gold.
    Refresh = function()
        local window = UI.GetWindowGameObject(Window)
        local isHome = Manager.Data:IsInSelfCafe()
        local title = isHome and Localization.Get('screen.cafe') or
            Localization.Get('cafe.of'):format(Manager.Data:GetCafeRoleName())
        window:Child('Header/Title'):Get('Engine.UiText').text = title
        window:Child('Hint/Text'):Get('Engine.UiText').text = Localization.Get('cafe.hint.' .. Hint())
        ShowAreas(window)
        ShowActions(window)
        CafePurse.Show()
    end,
}

-- Until the camera has flown in, there is nothing to tap.
local function FlyIn()
    Engine.Scene.Find('CafeCamera'):Get('Game.NCafeCameraInit').enabled = true
    Game.Timer.Add(0.1, Game.Loading.Hide) -- once it has left its place
    ShowWindows(false)
    Game.Timer.Add(FlightSeconds, function() ShowWindows(true) end)
end

local function OnEntered()
    UI.Open(Window)
    Life.OnEntered()
    UI.Call(Window, 'Refresh')
    FlyIn()
end

function Cafe.Open()
    CafeServer.WithHouse(function() Manager.Ins:OnEnter(Map.Later(OnEntered)) end)
end

function Cafe.Leave() Manager.Ins:OnLeave() end

function Cafe.CountNew() return CafePets.CountGuests() end

function Cafe.Tour(tour)
    tour.Until(function() return UI.IsOpen(Window) end, 'the cafe')
    tour.Wait(FlightSeconds + 0.5)
    tour.Picture()
    tour.Tap('UI_Cafe/Buttons/decorate')
    Decorate.Tour(tour)
    Life.Tour(tour)
    tour.Key('Escape')
end

return Cafe
