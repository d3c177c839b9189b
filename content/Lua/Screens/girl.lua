-- A girl in her room. She answers touches; the buttons show what else she can do.
local Girls, Localization = Game.Live2DMgr, Game.Localization

local Window, Room, FingerGame, Sign = 'UI_Girl', 'UI_GirlRoom', 'UI_Live2D1520', 'UI_RenderTexture'
local Count = 3
local Suit, FlatSuit = 1, 3009
local EffectOrder = 10 -- between the girl and the buttons

local girl -- who is there
local number, suit = 1, Suit
local showsRegions = false
local endings = {} -- of touches, for the tour

-- Copies the list's hidden button, and returns the copy.
local function AddChoice(list, name, text, onClick)
    local choice = Game.Utils.Clone(list:Child('Choice'), list, true)
    choice.name = name
    choice:Child('Text'):Get('Engine.UiText').text = text
    choice:Get('Engine.Button').onClick:Add(onClick)
    return choice
end

local function Welcome(loaded)
    girl = loaded
    girl:Init()
    girl:SetOffsetType('ui_main')
    girl.orderInLayer = 1
    girl:SetIdelType(true, '')
    girl.canTouchHead = true
    girl.eventActionEnd:Add(function(action) endings[#endings + 1] = action end)
    local pat = UI.GetWindowGameObject(Window):Child('Pat'):Get('Game.GirlTouchHead')
    pat:RegisterEvent(girl, GirlCommon.OnPatted, function() end, function() end, 1)
end

local function Show()
    if girl then girl.activeSelf = false end
    Girls.Load(number, suit, Welcome)
end

local choices = {
    {'next', function()
        number = number % Count + 1
        Show()
    end},
    {'game', function() UI.Open(FingerGame, girl) end},
    {'sign', function() girl:Play('sign', 0.3) end},
    {'regions', function()
        showsRegions = not showsRegions
        girl.enableDebug = showsRegions
        girl:SetHitRegionShow(showsRegions)
    end},
    {'badge', function() Game.Player.CallServer('SwitchBadge', string.format('{"girl": %d}', number)) end},
    {'flat', function()
        suit = suit == Suit and FlatSuit or Suit
        Show()
    end},
}

UI.scripts[Window] = {
    OnOpen = function(window)
        for _, choice in ipairs(choices) do
            local name, onClick = table.unpack(choice)
            AddChoice(window:Child('Choices'), name, Localization.Get('girl.' .. name), onClick)
        end
    end,

    OnBack = function()
        UI.Close(Window)
        UI.Close(Room)
        girl.activeSelf = false
        Lobby.OpenMenu()
    end,
}

-- The finger game: both show 0, 5 or 10 and call a sum. Whoever calls the right one wins the turn.
local hands, wins, opponent = 0, 0, nil

UI.scripts[FingerGame] = {
    OnBack = UI.Close,

    OnOpen = function(window, player)
        opponent, wins = player, 0
        UI.GetWindowGameObject(Window):Child('Choices'):SetActive(false)
        local panel = window:Child('Panel')
        panel:Child('Result'):Get('Engine.UiText').text = Localization.Get('girl.game.start')
        for shown = 0, 10, 5 do
            AddChoice(panel:Child('Hands'), 'Hand' .. shown, tostring(shown), function() hands = shown end)
        end
        for call = 0, 20, 5 do
            AddChoice(panel:Child('Calls'), 'Call' .. call, tostring(call),
                function() opponent:Play1520(wins, hands, call) end)
        end
    end,

    OnClose = function()
        local window = UI.GetWindowGameObject(Window)
        if window then window:Child('Choices'):SetActive(true) end
    end,

    OnPlayRet = function(call, result, motion, sequence)
        if result == 1 then wins = wins + 1 end
        opponent:SetSequence({motion})
        opponent:SetSequence(sequence)
        local text = Localization.Get('girl.game.' .. (result == 1 and 'won' or result == 0 and 'draw' or 'lost'))
        local panel = UI.GetWindowGameObject(FingerGame):Child('Panel')
        panel:Child('Result'):Get('Engine.UiText').text = text:format(call)
    end,
}

-- Lays out a text of which a picture is taken.
UI.scripts[Sign] = {
    OnOpen = function(window, style)
        local text = window:Child('Studio/Paper/Text')
        text:Get('Engine.UiRect').size = style.sizeDelta
        text:Get('Engine.UiRect').anchoredPosition = style.offset
        local letters = text:Get('Engine.UiText')
        -- The picture is cut out by the pixels of the screen.
        local scale = Sample.Tour.ScreenHeight() / window:Get('Game.UIRenderTexture').renderTexture.height
        text.localScale = Engine.Vec3(scale, scale, scale)
        letters.text, letters.fontSize, letters.lineSpacing = style.content, style.fontSize, style.lineSpacing
    end,
}

return {
    order = 20,

    Open = function()
        Game.UILive2DEffect.SetLayer(EffectOrder)
        UI.Close('UI_Menu')
        for _, name in ipairs {Room, Window} do Game.CanvasCamera.ShowPanel(UI.Open(name)) end
        Show()
    end,

    Tour = function(tour)
        local Feed, Vec2 = Engine.InputFeed, Engine.Vec2
        local function Button(name) tour.Tap(Window .. '/Choices/' .. name) end

        -- Puts a finger on her head, and moves it so often to and fro.
        local function Rub(times)
            local head = girl:GetHeadScreenPoint()
            local place = Vec2(head.x, head.y + Sample.Tour.ScreenHeight() * 0.08)
            Feed.Press(0, place)
            for i = 1, times do
                tour.Wait(0.07)
                Feed.Move(0, Vec2(place.x + (i % 2 * 2 - 1) * 30, place.y))
            end
            return function() Feed.Lift(0, place) end
        end

        tour.Until(function() return girl and girl.activeSelf end, 'the girl')
        tour.Wait(1)
        tour.Picture()

        local head = girl:GetHeadScreenPoint()
        Feed.Press(0, head)
        tour.Wait(0.1)
        Feed.Lift(0, head)
        tour.Until(function() return #endings == 1 end, 'her answer to a touch')
        tour.Wait(0.6)
        tour.Picture('touched')

        tour.Wait(3)
        local before = GirlCommon.TouchHeadCount()
        local Lift = Rub(40)
        tour.Picture('patted')
        Lift()
        tour.Until(function() return GirlCommon.TouchHeadCount() < before end, 'the full gauge')

        tour.Wait(3)
        Button('sign')
        tour.Wait(0.8)
        tour.Picture('sign')

        Button('game')
        tour.Tap(FingerGame .. '/Panel/Hands/Hand5')
        tour.Tap(FingerGame .. '/Panel/Calls/Call10')
        tour.Wait(1)
        tour.Picture('game')
        tour.Key('Escape')

        Button('regions')
        tour.Wait(0.5)
        tour.Picture('regions')
        Button('regions')
        Button('badge')
        Button('next')
        Button('flat')
        tour.Wait(1)
        tour.Picture('flat')
        tour.Key('Escape')
        tour.Until(function() return UI.IsOpen('UI_Menu') end, 'the menu')
    end,
}
