-- What a random player can do. Each step gets one text, and may last for some frames.
local Rules, Screen = require('Random/Rules.lua'), require('Random/Screen.lua')
local Belongings = require('Random/Belongings.lua')
local Feed, Guide, Time, Vec2 = Engine.InputFeed, Sample.Tour, Engine.Time, Engine.Vec2
local Loading, MessageBox = Game.Loading, Game.MessageBox

local Finger = 0
local TouchSeconds, LongTouchSeconds = 0.05, 1.2
local CheckSeconds = 1 -- between two looks at the rules
local MaxWaySeconds = 90
local AnswerSeconds = 1

local Steps = {}

local told = {} -- the problems, without their numbers
local nextCheck = 0

-- Logs a broken rule, once in a run.
local function Report(problem)
    local kind = problem:gsub('%d+', '#')
    if told[kind] then return end
    told[kind] = true
    Game.Logger.Error('{0} (map {1}, {2})', problem, Game.Map.id, UI.Front() or 'no window')
    Guide.SavePicture('')
end

-- Lets the game go on for some seconds, and looks at the rules.
function Steps.wait(seconds)
    local stop = Time.Real() + tonumber(seconds)
    while Time.Real() < stop do
        coroutine.yield()
        if Time.Real() >= nextCheck then
            nextCheck = Time.Real() + CheckSeconds
            Rules.Check(Report)
        end
    end
end

local function Touch(place, seconds)
    Feed.Press(Finger, place)
    Steps.wait(seconds or TouchSeconds)
    Feed.Lift(Finger, place)
    coroutine.yield()
end

local function TouchObject(path, seconds)
    local object = Screen.Find(path)
    if not Screen.CanBeTouched(object) then return end
    Touch(Guide.TouchPoint(object), seconds)
end

function Steps.press(path) TouchObject(path) end
function Steps.hold(path) TouchObject(path, LongTouchSeconds) end

function Steps.double(path)
    TouchObject(path)
    TouchObject(path)
end

local function Places(text)
    local places = {}
    for x, y in text:gmatch('(%d+),(%d+)') do places[#places + 1] = Vec2(tonumber(x), tonumber(y)) end
    return table.unpack(places)
end

function Steps.tap(place) Touch(Places(place)) end

local function Drag(from, to)
    Feed.Press(Finger, from)
    for part = 1, 10 do
        coroutine.yield()
        Feed.Move(Finger, Vec2(from.x + (to.x - from.x) * part / 10, from.y + (to.y - from.y) * part / 10))
    end
    coroutine.yield()
    Feed.Lift(Finger, to)
    coroutine.yield()
end

function Steps.drag(places) Drag(Places(places)) end

-- Draws something out of its list to a place: "640,360 UI_CafeEditor/List/Pieces/Piece1006".
function Steps.pull(text)
    local place, path = text:match('^(%S+) (.*)$')
    local object = Screen.Find(path)
    if Screen.CanBeTouched(object) then Drag(Guide.TouchPoint(object), Places(place)) end
end

function Steps.esc()
    Feed.SetKey(Engine.Key.Escape, true)
    coroutine.yield()
    Feed.SetKey(Engine.Key.Escape, false)
    coroutine.yield()
end

function Steps.type(text) Feed.Type(text) end

function Steps.minimise(seconds)
    Guide.SetMinimised(true)
    Steps.wait(seconds)
    Guide.SetMinimised(false)
end

function Steps.logout()
    Rules.OnLogOut()
    if Game.Player.me then Lobby.LogOut() end
end

function Steps.kicked()
    Rules.OnLogOut()
    GameManager.ReLogin()
end

-- Waits until the next map is there.
function Steps.arrive()
    local stop = Time.Real() + MaxWaySeconds
    while (Loading.IsOpen() or Game.Map.id <= 0) and Time.Real() < stop do Steps.wait(0.03) end
end

-- Lets the game fight for some seconds, or until the result.
function Steps.fight(seconds)
    local stop = Time.Real() + tonumber(seconds)
    if not Game.GameMode.IsAutoFight then TouchObject('UI_Fight/Top/Other/BtnAuto') end
    while Time.Real() < stop and Game.Map.isFight and not UI.IsOpen('UI_Result') do Steps.wait(0.1) end
end

local function IsHome()
    return Game.Map.isMain and Game.Player.me ~= nil and not Loading.IsOpen() and not UI.Front()
        and not MessageBox.IsDialogShow()
end

-- The ways to the screens are on the main one. She may have been led back into a match since she came there.
function Steps.open(name)
    if IsHome() then Screens.Open(name) end
end

-- Returns a button that leads on where Esc doesn't: in the pause, at the login, or an answer to a question.
local WaysOn = {'/GiveUp$', '^UI_Login/Choices/Account1$', '/BtnOpt%d$', '/BtnChoice%d$'}
local function WayOn()
    local ways = {}
    for _, path in ipairs(Screen.Controls()) do
        for _, way in ipairs(WaysOn) do
            if path:find(way) then ways[#ways + 1] = path end
        end
    end
    return ways[math.random(math.max(1, #ways))]
end

-- Leads back to the main screen as a person does who only knows Esc and the ways on that she is offered.
function Steps.home()
    local stop = Time.Real() + MaxWaySeconds
    while not IsHome() do
        if Time.Real() > stop then return Report('nothing leads home from here') end
        local way = WayOn()
        if way then TouchObject(way) elseif not Loading.IsOpen() then Steps.esc() end
        Steps.wait(1)
    end
end

-- Logs out and in again: the account holds what it did.
function Steps.relogin()
    Steps.wait(AnswerSeconds)
    if not Game.Player.me then return end
    local before = Belongings.Describe()
    Lobby.LogOut()
    Steps.wait(AnswerSeconds)
    Steps.home()
    for kind, text in pairs(Belongings.Describe()) do
        if text ~= before[kind] then
            Report(string.format('the %s of the account were "%s", and are "%s"', kind, before[kind], text))
        end
    end
end

return Steps
