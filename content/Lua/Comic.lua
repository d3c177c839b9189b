-- Shows comics: the window UI_Cartoon, and what comics ask the scripts by name.
--
--     UI.Open('UI_Cartoon', 'school/morning', function() … end)
local CartoonMgr, Timer = Game.CartoonMgr, Game.Timer

local Layers = {'UI_CartoonEffect', 'UI_CartoonEffectBack'} -- which the comic's screen opens for itself

Comic = {}

local screen -- the component CartoonMgr of the open window
local onEnd  -- told when the last comic is over

local function Finish()
    local told = onEnd
    Comic.Close()
    if told then told() end
end

-- Automatic play starts the next comic right after this one, on the same screen. A comic that can't be read has never begun.
local function CloseIfDone()
    Timer.Add(0.01, function()
        if not (alive(screen) and screen:GetCartoonNow()) then Finish() end
    end)
end

local function Mark(button, isOn)
    button:Get('Engine.Image').color = isOn and Engine.Color(0.2, 0.45, 0.8, 0.9) or Engine.Color(0.07, 0.09, 0.15, 0.75)
end

local function MarkAuto()
    if screen then Mark(screen.object:Child('UiRoot/PnlMenu/BtnAuto'), screen.cartoonAutoPlay.autoPlayConfig.isAutoPlay) end
end

local function Play(names, turnsPages, onPreloaded)
    CartoonMgr.IsAutoNextMode = turnsPages
    screen:Play(type(names) == 'table' and names or {names}, CloseIfDone, onPreloaded)
    MarkAuto()
end

function Comic.PlayFromMenu(name) UI.Open('UI_Cartoon', name) end

function Comic.Close()
    onEnd = nil
    UI.Close('UI_Cartoon')
end

-- The buttons

-- A comic can be skipped up to its next question.
local function Skip()
    if screen.object:Child('UiRoot/PnlChoices'):IsActive() then
        Game.MessageBox.Simple(Game.Localization.Get('comic.choose'))
    else
        screen:BeginSkipMode()
    end
end

local function ShowHistory(window)
    local lines = {}
    for _, line in pairs(screen.lstHistory) do
        lines[#lines + 1] = line.name ~= '' and line.name .. ': ' .. line.msg or line.msg
        if line.choice ~= '' then lines[#lines + 1] = '    > ' .. line.choice end
    end
    local panel = window:Child('UiRoot/PnlHistory')
    panel:Child('List/Text'):Get('Engine.UiText').text = table.concat(lines, '\n')
    panel:SetActive(true)
    panel:Child('List'):Get('Engine.ScrollView').position = Engine.Vec2(0, 0) -- the last line
    screen.cartoonAutoPlay:SetSuspend()
end

local function HideHistory()
    screen.object:Child('UiRoot/PnlHistory'):SetActive(false)
    screen.cartoonAutoPlay:SetContinue()
end

local function Attach(window)
    local function WhenClicked(path, onClick)
        local button = window:Child('UiRoot/' .. path)
        button:Get('Engine.Button').onClick:Add(function() onClick(button) end)
        return button
    end

    WhenClicked('PnlSkip/BtnSkip', Skip)
    WhenClicked('PnlMenu/BtnAuto', function()
        screen.cartoonAutoPlay:ClickAutoPlay(MarkAuto)
        MarkAuto()
    end)
    WhenClicked('PnlMenu/BtnSpeed', function(button)
        CartoonMgr.SpeedMode = not CartoonMgr.SpeedMode
        Mark(button, CartoonMgr.SpeedMode)
    end)
    WhenClicked('PnlMenu/BtnHistory', function() ShowHistory(window) end)
    WhenClicked('PnlHistory', HideHistory)
    WhenClicked('PnlMenu/BtnHide', function() screen:ShowAllUI(false) end)
    for i = 0, 4 do
        WhenClicked('PnlChoices/BtnChoice' .. i, function() screen:Choice(i) end)
    end
end

UI.scripts.UI_Cartoon = {
    OnOpen = function(window, names, whenDone, onPreloaded)
        if not alive(screen) then -- an earlier one may have gone with its scene
            screen = window:Get('Game.CartoonMgr')
            Attach(window)
        end
        if not names then return end
        onEnd = whenDone
        Lobby.HideMain() -- the comic may begin with the girl who stands there
        if Game.Map.isFight and Game.GameMode.IsSkipStory() then
            Timer.Add(0.01, Finish) -- she knows the story
        else
            Play(names, Game.Map.isFight and Game.GameMode.IsAutoFight, onPreloaded) -- who lets it fight turns no pages
        end
    end,
    OnClose = function() screen = nil end,
    -- Esc first takes away what lies over the comic.
    OnBack = function()
        if screen.object:Child('UiRoot/PnlHistory'):IsActive() then
            HideHistory()
        elseif screen.bHideAllUI then
            screen:ShowAllUI(true)
        else
            Skip()
        end
    end,
}

UI.WhenClosed(function(name, result)
    CartoonMgr.OnUiClosed(name, result)
    if name ~= 'UI_Cartoon' then return end
    -- Only now: a window that closes can show the main screen, whose girl the comic may have had.
    for _, layer in ipairs(Layers) do UI.Close(layer) end
end)

-- What comics call by name

-- A comic has ended on automatic play, and this one follows.
CartoonAutoPlay = {OnAutoPlay = function(path) if screen then Play(path, true) end end}

function GirlCommon.GirlMoodBoom() end -- "set plotboom"

-- Whether automatic play may go on to the comic of a girl's love.
function GirlLogic.IsLoveLevelAchieve() return true end

function GirlLogic.HeadTouched() CartoonMgr.OnLive2DHeadTouched() end -- a girl has been patted

return Comic
