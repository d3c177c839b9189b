-- Draws cards from the game server, and shows the girls on the school's stage: the curtain is drawn by hand, then the
-- best girl stands alone, and at last all together.
local Draws = require('Draws.lua')
local Equip, History, Localization = Game.EquipManager, Game.GachaInfoMgr, Game.Localization

local Window = 'UI_Gacha'
local UsualSuit = 1
local MiddlePlace = 3 -- in the front row of the scene with all girls

local CurtainWay = 0.7 -- of the screen's height, for the whole curtain

local drawn -- guid and rarity of each card
local isPlaying = false

local function Part(path) return UI.GetWindowGameObject(Window):Child(path) end

local function ShowBoard(isShown)
    isPlaying = not isShown
    Part('Board'):SetActive(isShown)
    Part('Header'):SetActive(isShown)
    Part('Gold'):SetActive(isShown)
    Part('Skip'):SetActive(not isShown)
end

-- The latest draws, the newest first.
local function ShowHistory()
    local list = Part('List')
    list:SetActive(not list:IsSwitchedOn())
    Part('Drawn'):SetActive(false)
    local draws, lines = Game.LuaUtils.CreateListObject(), {}
    History.GetGachaCardList(draws)
    for _, draw in pairs(draws) do
        local names = {}
        for _, item in pairs(draw.GachaItem) do
            if item then names[#names + 1] = Game.ItemMgr.CreateItem(item.Genre, item.Detail, item.Particular, item.Level).Name end
        end
        lines[#lines + 1] = os.date('%H:%M', draw.GachaTime) .. '  ' .. table.concat(names, ', ')
    end
    list:Child('Text'):Get('Engine.UiText').text = #lines > 0 and table.concat(lines, '\n') or Localization.Get('gacha.empty')
end

local function CloseCurtain() Game.GachaCamera.ins:ShowStartSence('SenceStart', 1) end

local function Finish()
    Game.GachaCamera.ins:DestroyAll()
    if not UI.IsOpen(Window) then return end
    ShowBoard(true)
    for _, name in ipairs {'Door', 'Caption', 'RT'} do Part(name):SetActive(false) end
    CloseCurtain()
    Draws.ShowCards(Part('Drawn'), drawn)
end

-- The show has ended by itself.
local function FinishShow()
    Finish()
    if UI.IsOpen(Window) then Game.Blocking.Show(1, true) end -- she may still tap to hurry the show
end

local function ShowStage()
    local stage, best = Game.GachaCamera.ins, drawn[1]
    local first = #drawn == 1 and MiddlePlace or 1
    for place, one in ipairs(drawn) do
        if one.rarity > best.rarity then best = one end
        local girl = Equip.GetCharacterCard(one.guid).D
        stage:SetBathGirl(girl, first + place - 1, one.rarity, 'SenceTotal', UsualSuit, false)
    end
    local solo = 'SenceA' .. best.rarity
    stage:SetBathGirl(Equip.GetCharacterCard(best.guid).D, 1, best.rarity, solo, UsualSuit, false)

    stage:ShowStartSence('SenceStart', best.rarity, function()
        Draws.ShowName(Part('Caption'), best)
        stage:ShowSence(solo, function()
            Part('Caption'):SetActive(false)
            local function End() stage:ShowSence('SenceEnd', FinishShow) end
            if #drawn > 1 then stage:ShowSence('SenceTotal', End) else End() end
        end)
    end)
    Part('Door'):Get('Game.GachaOpener').needDrag = math.floor(Sample.Tour.ScreenHeight() * CurtainWay)
    Part('Door'):SetActive(true)
end

local function Draw(count)
    if isPlaying or not Draws.CanPay(count) then return end
    ShowBoard(false)
    for _, name in ipairs {'List', 'Drawn', 'Skip'} do Part(name):SetActive(false) end
    Draws.Ask(Draws.Cards, count, function(cards)
        drawn = cards
        if #drawn == 0 then return ShowBoard(true) end
        Part('Skip'):SetActive(true)
        ShowStage()
    end, UI.GetWindowGameObject(Window))
end

UI.scripts[Window] = {
    OnBack = function()
        if not isPlaying then return Lobby.GoToMenu() end
        if Part('Skip'):IsActive() then Finish() end
    end,

    OnOpen = function(window)
        Draws.ShowPrices(window, window:Child('Board'))
        Game.GachaLoader.ins:LoadJSK()
        CloseCurtain()
        Part('Skip'):Get('Engine.Button').onClick:Add(Finish)
        Part('Board/One'):Get('Engine.Button').onClick:Add(function() Draw(1) end)
        Part('Board/Ten'):Get('Engine.Button').onClick:Add(function() Draw(10) end)
        Part('Board/History'):Get('Engine.Button').onClick:Add(ShowHistory)
        ShowBoard(true)
    end,

    OnClose = function() Game.GachaLoader.Clear() end,
}

return {
    order = 30,
    map = 21,

    Open = function() UI.Open(Window) end,

    Tour = function(tour)
        local function IsShown(scene)
            return function()
                local point = Game.GachaCamera.ins.LastPoint
                return point and point.name == scene
            end
        end

        tour.Tap('UI_Gacha/Board/Ten')
        tour.Until(function() return Part('Door'):IsActive() end, 'the curtain')
        tour.Wait(0.5)
        tour.Picture('curtain')
        tour.Drag('UI_Gacha/Door', {300, 0})
        tour.Check(not Game.GachaCamera.ins.isCardAnimating, 'A short drag opens the curtain.')
        tour.Wait(0.4)
        tour.Drag('UI_Gacha/Door', {420, 0})
        tour.Check(Game.GachaCamera.ins.isCardAnimating, 'A long drag leaves the curtain closed.')
        tour.Until(function() return not IsShown('SenceStart')() end, 'the first girl')
        tour.Wait(0.4)
        tour.Picture('wipe')
        tour.Wait(1)
        tour.Picture('girl')
        tour.Until(IsShown('SenceTotal'), 'all girls')
        tour.Wait(1.5)
        tour.Picture()
        tour.Until(function() return not isPlaying end, 'the end of the draw')
        tour.Wait(0.3)
        tour.Picture('drawn')
        tour.Tap('UI_Gacha/Board/History')
        tour.Picture('history')
        tour.Tap('UI_Gacha/Board/One')
        tour.Tap('UI_Gacha/Skip')
        tour.Check(not isPlaying, 'The stage goes on.')
        tour.Key('Escape')
        tour.UntilMain()
    end,
}
