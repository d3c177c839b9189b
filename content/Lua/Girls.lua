-- What the Live2D girls ask the scripts for. Patting is a matter of each day, and of the girl's mood.
GirlCommon.tbConfig = {} -- beside the looks of Rules.lua
GirlCommon.Names = {'Mira', 'Tomo', 'Suzu'}    -- of those who can be met outside the fights, by their number
GirlCommon.companion = nil                      -- who stands on the screen as large as life
GirlLogic = {}

local MaxPats = 5
local Player, DaySeconds = Game.Player, 24 * 60 * 60

-- What the server keeps of it, in the player's task values: who keeps her company, how many pats there were, and, under
-- each girl's number, whether she is happy. The last two are counts of a day, kept as DAY * 10 + COUNT.
local Group, MainGirlTask, PatsTask = 951, 1001, 1002

local function CountOfToday(task)
    local value = Player.GetTask(Group, task)
    return value // 10 == os.time() // DaySeconds and value % 10 or 0
end

local function SetCountOfToday(task, count) Player.SetTask(Group, task, os.time() // DaySeconds * 10 + count) end

local function KnownGirl(girl) return GirlCommon.Names[girl] and girl or 1 end

-- Returns the girl who keeps the player company on the main screen.
function GirlCommon.MainGirl() return KnownGirl(Player.GetTask(Group, MainGirlTask)) end

function GirlCommon.SetMainGirl(girl)
    Player.SetTask(Group, MainGirlTask, girl)
    Player.MainGirlId = girl -- the device's, for the music of the login, and for earlier versions
end

-- Earlier versions kept her on the device only. Who played there has her from her first login on.
function GirlCommon.KeepMainGirl()
    if Player.GetTask(Group, MainGirlTask) ~= 0 then return end
    Player.SetTask(Group, MainGirlTask, KnownGirl(Player.MainGirlId))
end

-- 1 is unhappy, 2 normal, 3 happy.
function GirlCommon.CsGetHappyMode(girl) return CountOfToday(girl) > 0 and 3 or 2 end

function GirlCommon.CsTouchHeadCount() return CountOfToday(PatsTask) end

function GirlCommon.CsMaxTouchHeadCount() return MaxPats end

-- How often a head may still be patted today.
function GirlCommon.TouchHeadCount() return MaxPats - GirlCommon.CsTouchHeadCount() end

-- A full gauge makes her happier.
function GirlCommon.OnPatted(girl)
    SetCountOfToday(PatsTask, math.min(GirlCommon.CsTouchHeadCount() + 1, MaxPats))
    SetCountOfToday(girl.girl, 1)
    girl:UpdateMood()
end

-- The size of an effect at a model.
function GirlCommon.SetModelEffScale(model) return 1 end

-- Returns where the left edge of a part of a window is, in the interface's units.
local function LeftEdge(part, scale) return Sample.Tour.TouchPoint(part).x / scale - part:Get('Engine.UiRect').width / 2 end

-- What stands on the right of a girl, the front one first, and by how much a high bubble rises in narrow windows, where
-- she is smaller.
local Neighbours = {{'UI_Live2D1520', 'Panel', 90}, {'UI_Girl', 'Card', 90}, {'UI_Main', 'Next', 0}}
local BubbleX, HighBubbleY = 295, 250 -- from her; usually a bubble stands beside her head, and a high one above it
local BubbleWidth, Margin = 400, 10
local DesignHeight = 720 -- of the interface, however large the screen is

-- Where the bubble of one text stands, "x,y", if not where those of the girl do: above her, as far as what is beside her
-- needs the room.
function GirlCommon.GetMsgKeyOffset(key)
    local girl = GirlCommon.companion
    local head = girl and girl.activeSelf and girl:GetHeadScreenPoint()
    for _, neighbour in ipairs(Neighbours) do
        local window = UI.GetWindowGameObject(neighbour[1])
        if head and window and window:IsActive() then
            local scale = Sample.Tour.ScreenHeight() / DesignHeight
            local room = LeftEdge(window:Child(neighbour[2]), scale) - head.x / scale
            local x = room - BubbleWidth / 2 - Margin
            local rect = window:Get('Engine.UiRect')
            local y = HighBubbleY + neighbour[3] * math.max(0, 16 / 9 - rect.width / rect.height)
            return x < BubbleX and string.format('%d,%d', x // 1, y // 1) or ''
        end
    end
    return ''
end

-- Shows the words of a voice for which the game itself has none: it leaves them out in Japanese. The key ends with the
-- girl's suit and motion, as in "girl_voice.Vo_Girl01_Mail_1_wave".
function GirlCommon.ShowL2DMsg(model, key)
    Game.UI_VoiceBubble.ShowMsg(key:match('^(.-)_%d+_') or key, model, true)
end

-- Returns a folder, the usual texture of a flat figure, and the one in its place.
function GirlCommon.tbConfig.GetSpineReplaceTex(model) return {} end

function GirlLogic.DragCloth(girl, cloth)
    Game.Live2DMgr.Load(girl, cloth, function(model) model:Init() end)
end
