-- A girl in her room. She answers touches; the buttons show what else she can do.
local Girls, Localization = Game.Live2DMgr, Game.Localization

local Window, Room, FingerGame, Sign = 'UI_Girl', 'UI_GirlRoom', 'UI_Live2D1520', 'UI_RenderTexture'
local Names = GirlCommon.Names
local Suit, FlatSuit = 1, 3009
local OnlyAlive = {'game', 'sign', 'regions', 'badge'} -- what a paper figure can't do
local EffectOrder = 10 -- between the girl and the buttons

local girl -- who is there
local number, suit = 1, Suit
local showsRegions = false
local endings = {} -- of touches, for the tour

local function Write(window, part, text) window:Child(part):Get('Engine.UiText').text = text end

-- Lets a switch say what it does now.
local function Name(switch, isOn)
    local window = UI.GetWindowGameObject(Window)
    if window then Write(window, 'Choices/' .. switch .. '/Text', Localization.Get('girl.' .. switch .. (isOn and '.off' or ''))) end
end

-- Tells who is there, and how she is.
local function Describe()
    local window = UI.GetWindowGameObject(Window)
    if not window then return end
    Write(window, 'Card/Name', Localization.Get('_GirlInfo.' .. Names[number] .. '.Name'))
    Write(window, 'Card/Mood', Localization.Get('girl.mood.' .. GirlCommon.CsGetHappyMode(number)))
    Write(window, 'Card/Pats', Localization.Get('girl.pats'):format(GirlCommon.TouchHeadCount()))
    local isAlive = suit ~= FlatSuit
    Name('badge', not Girls.GetGirlHX(number)) -- which takes it off
    Name('flat', not isAlive)
    for _, name in ipairs(OnlyAlive) do UI.Enable(window:Child('Choices/' .. name), isAlive) end
    Write(window, 'Hint/Text', Localization.Get(isAlive and 'girl.hint' or 'girl.hint.flat'))
end

local function ShowRegions(areShown)
    showsRegions = areShown
    girl.enableDebug = areShown
    girl:SetHitRegionShow(areShown)
    Name('regions', areShown)
end

local function Patted(loaded)
    GirlCommon.OnPatted(loaded)
    Describe()
end

local function Welcome(loaded)
    girl, GirlCommon.companion = loaded, loaded
    girl:Init()
    girl:SetOffsetType('ui_main')
    girl.orderInLayer = 1
    girl:SetIdelType(true, '')
    girl.canTouchHead = true
    girl.eventActionEnd:Add(function(action) endings[#endings + 1] = action end)
    local pat = UI.GetWindowGameObject(Window):Child('Pat'):Get('Game.GirlTouchHead')
    pat:RegisterEvent(girl, Patted, function() end, function() end, 1)
    Describe()
end

local function Leave()
    if not girl then return end
    ShowRegions(false)
    girl.activeSelf = false
end

local function Show()
    Leave()
    Girls.Load(number, suit, Welcome)
end

local choices = {
    {'next', function()
        number = next(Names, number) or next(Names) -- numbers may be missing
        Show()
    end},
    {'stay', function()
        GirlCommon.SetMainGirl(number)
        Game.MessageBox.Simple(Localization.Get('girl.stays'):format(Localization.Get('item.' .. Names[number]:lower())))
    end},
    {'game', function() UI.Open(FingerGame, girl) end},
    {'sign', function() girl:Play('sign', 0.3) end},
    {'regions', function() ShowRegions(not showsRegions) end},
    {'badge', function()
        Game.Player.CallServer('SwitchBadge', string.format('{"girl": %d}', number))
        Name('badge', Girls.GetGirlHX(number)) -- the answer will turn that round
    end},
    {'flat', function()
        suit = suit == Suit and FlatSuit or Suit
        Show()
    end},
}

UI.scripts[Window] = {
    OnOpen = function(window)
        for _, choice in ipairs(choices) do
            local name, onClick = table.unpack(choice)
            UI.AddChoice(window:Child('Choices'), name, Localization.Get('girl.' .. name), onClick)
        end
    end,

    OnBack = function()
        Leave()
        UI.Close(Room)
        UI.Close(Window)
    end,
}

-- The finger game: both show 0, 5 or 10 and call a sum. Whoever calls the right one wins the turn.
local hands, wins, losses, opponent = 0, 0, 0, nil

local function ShowScore()
    local panel = UI.GetWindowGameObject(FingerGame):Child('Panel')
    Write(panel, 'Score', ('%d : %d'):format(wins, losses))
    for shown = 0, 10, 5 do
        panel:Child('Hands/Hand' .. shown):Get('Engine.Image').color =
            shown == hands and Engine.Color(0.72, 0.52, 0.12, 1) or Engine.Color(0.21, 0.27, 0.38, 1)
    end
end

local function SetAside(isAside)
    local window = UI.GetWindowGameObject(Window)
    if not window then return end
    for _, part in ipairs {'Card', 'Choices', 'Hint'} do window:Child(part):SetActive(not isAside) end
end

UI.scripts[FingerGame] = {
    OnBack = UI.Close,

    OnOpen = function(window, player)
        opponent, hands, wins, losses = player, 0, 0, 0
        SetAside(true)
        local panel = window:Child('Panel')
        Write(panel, 'Title', Localization.Get('girl.game'))
        for part, text in pairs {Rules = 'rules', Show = 'show', Call = 'call'} do
            Write(panel, part, Localization.Get('girl.game.' .. text))
        end
        Write(panel, 'Close/Text', Localization.Get('girl.game.close'))
        panel:Child('Close'):Get('Engine.Button').onClick:Add(Screens.Back)
        for shown = 0, 10, 5 do
            UI.AddChoice(panel:Child('Hands'), 'Hand' .. shown, tostring(shown), function()
                hands = shown
                ShowScore()
            end)
        end
        for call = 0, 20, 5 do
            UI.AddChoice(panel:Child('Calls'), 'Call' .. call, tostring(call),
                function() opponent:Play1520(wins, hands, call) end)
        end
        ShowScore()
    end,

    OnClose = function()
        opponent:SetIdelType(true, '') -- in place of her last reaction
        SetAside(false)
    end,

    OnPlayRet = function(call, result, motion, sequence)
        if result == 1 then wins = wins + 1 elseif result ~= 0 then losses = losses + 1 end
        opponent:SetSequence({motion})
        opponent:SetSequence(sequence)
        local text = Localization.Get('girl.game.' .. (result == 1 and 'won' or result == 0 and 'draw' or 'lost'))
        Write(UI.GetWindowGameObject(FingerGame), 'Panel/Result', text:format(call))
        ShowScore()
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

        endings = {}
        if suit == FlatSuit then Button('flat') end -- an earlier tour has left the paper figure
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
        tour.UntilMain()
    end,
}
