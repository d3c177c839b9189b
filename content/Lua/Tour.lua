-- Plays the tour of a screen: a script stands in for the person. It touches, drags and types as she would, and the
-- program fails when something that she needs doesn't come. See docs/scripts.md.
--
--     function Shop.Tour(tour)
--         tour.Tap('UI_Shop/List/Bread')
--         tour.Until(Game.MessageBox.IsDialogShow, 'the offer')
--         tour.Picture()
--         tour.Key('Escape')
--     end
local Feed, Guide, Scene, Time, Vec2 = Engine.InputFeed, Sample.Tour, Engine.Scene, Engine.Time, Engine.Vec2

local Finger = 0
local TapSeconds = 0.1
local PauseSeconds = 0.4 -- after a tap: the second one of a double click touches no other window
local WaitSeconds = 30  -- of game time, for whatever the tour needs
local ServerSeconds = 60 -- of the machine's clock: a busy one may answer late
local DesignHeight = 720
local MenuPages = 20
local FadeSeconds = 1.5 -- a new map fades in

Tour = {isDone = false}

local run -- the tour as a coroutine
local tour = {}

function tour.Say(text, ...) Guide.Say(string.format(text, ...)) end

function tour.Picture(name) Guide.TakePicture(name or '') end

function tour.Wait(seconds)
    local stop = Time.Real() + seconds
    repeat coroutine.yield() until Time.Real() >= stop
end

-- Waits until the condition holds, and returns its value. `what`, a text or a function that returns one, names it for
-- the error.
function tour.Until(condition, what, seconds)
    local stop, serverStop = Time.Real() + (seconds or WaitSeconds), os.time() + ServerSeconds
    while true do
        local value = condition()
        if value then return value end
        if Time.Real() > stop and os.time() > serverStop then
            error('The tour waits in vain for ' .. (type(what) == 'function' and what() or what) .. '.', 2)
        end
        coroutine.yield()
    end
end

function tour.Check(condition, message)
    if not condition then error(message, 2) end
    return condition
end

-- Returns where to touch an object, given by itself or by its path, once it is there and nothing lies in front of it.
local function Reach(target)
    local problem
    local function Look()
        local object = type(target) == 'string' and Scene.Find(target) or target
        if type(object) == 'string' then
            problem = target .. ', which is not there'
            return nil
        end
        problem = Guide.Obstacle(object)
        if problem ~= '' then return nil end
        return Guide.TouchPoint(object)
    end
    return tour.Until(Look, function() return problem end)
end

-- Touches a widget, or an object of the world, and lifts the finger after some seconds.
function tour.Tap(target, seconds)
    local point = Reach(target)
    Feed.Press(Finger, point)
    tour.Wait(seconds or TapSeconds)
    Feed.Lift(Finger, point)
    tour.Wait(PauseSeconds)
end

-- Puts a finger on an object and draws it to another one, or so far to the right and upwards on a screen 720 high.
function tour.Drag(target, destination, seconds)
    local from = Reach(target)
    local to = destination
    if type(destination) == 'table' then
        local scale = Guide.ScreenHeight() / DesignHeight
        to = Vec2(from.x + destination[1] * scale, from.y + destination[2] * scale)
    else
        to = Reach(destination)
    end

    Feed.Press(Finger, from)
    coroutine.yield()
    local start, length = Time.Real(), seconds or 0.5
    repeat
        local share = math.min(1, (Time.Real() - start) / length)
        Feed.Move(Finger, Vec2(from.x + (to.x - from.x) * share, from.y + (to.y - from.y) * share))
        coroutine.yield()
    until share == 1
    Feed.Lift(Finger, to)
    tour.Wait(TapSeconds)
end

-- Plays as a small child does for some seconds: touches and drags anywhere but in the header, now and then with two
-- fingers. Nothing may fail, and afterwards the screen has to work as before.
function tour.Fiddle(seconds)
    math.randomseed(1)
    local height = Guide.ScreenHeight()
    local function Anywhere() return Vec2(math.random() * height * 16 / 9, math.random() * height * 0.88) end

    local stop = Time.Real() + seconds
    while Time.Real() < stop do
        local places = {Anywhere(), math.random(5) == 1 and Anywhere() or nil} -- by finger
        for finger, place in ipairs(places) do Feed.Press(finger, place) end
        tour.Wait(math.random() * 0.2)
        for _ = 1, math.random(0, 10) do
            for finger, place in ipairs(places) do
                places[finger] = Vec2(place.x + math.random(-50, 50), place.y + math.random(-50, 50))
                Feed.Move(finger, places[finger])
            end
            coroutine.yield()
        end
        for finger, place in ipairs(places) do Feed.Lift(finger, place) end
        tour.Wait(math.random() * (math.random(4) == 1 and 2 or 0.2))
    end
end

-- Presses a key by its name in Engine.Key ("Escape") or by its letter.
function tour.Key(name, seconds)
    local key = #name == 1 and name:byte() or Engine.Key[name]
    Feed.SetKey(key, true)
    tour.Wait(seconds or TapSeconds)
    Feed.SetKey(key, false)
    tour.Wait(TapSeconds)
end

function tour.Type(text)
    Feed.Type(text)
    tour.Wait(TapSeconds)
end

-- Waits for the fight, and switches to the automatic control.
function tour.StartAutomaticFight()
    local function IsAutomatic() return Game.GameMode.IsAutoFight end
    tour.Until(function() return Game.GameMode.IsBegin end, 'the fight')
    tour.Wait(3)
    if UI.IsOpen('UI_Cartoon') then tour.Tap('UI_Cartoon/UiRoot/PnlSkip/BtnSkip') end -- some levels begin with a comic
    if not IsAutomatic() then tour.Tap('UI_Fight/Top/Other/BtnAuto') end
    tour.Until(IsAutomatic, 'the automatic control')
end

function tour.UntilResult()
    tour.Until(function() return UI.IsOpen('UI_Result') end, 'the result', 300)
    tour.Wait(1) -- its board grows
end

-- Waits until the player is back on the main screen.
function tour.UntilMain()
    tour.Until(function()
        local main = UI.GetWindowGameObject('UI_Main')
        return main and main:IsActive() and not Game.Loading.IsOpen()
    end, 'the main screen')
end

-- Taps a screen's button in the list of all, which is scrolled as far as it takes.
local function OpenFromMenu(name)
    tour.UntilMain()
    tour.Tap('UI_Main/Ways/more')
    local button = tour.Until(function() return Scene.Find('UI_Menu/List/Choices/' .. name) end, 'the menu')
    for _ = 1, MenuPages do
        if Guide.Obstacle(button) == '' then break end
        tour.Drag('UI_Menu/List', {0, 150})
        tour.Wait(0.5)
    end
    tour.Tap(button)
end

-- What the program calls

-- Begins a script that gets the functions above.
function Tour.Run(script)
    Tour.isDone = false
    run = coroutine.create(function()
        tour.Wait(FadeSeconds)
        script(tour)
    end)
end

function Tour.Start(name)
    Tour.Run(function()
        local screen = Screens.Find(name)
        if screen.level then
            Screens.Open(name) -- it may be closed to a new player
        elseif screen.Open then
            OpenFromMenu(name)
        end
        if screen.map then
            tour.Until(function() return Game.Map.id == screen.map and not Game.Loading.IsOpen() end, 'the map')
            tour.Wait(FadeSeconds)
        end
        tour.Wait(TapSeconds)
        if screen.Tour then return screen.Tour(tour) end
        tour.Wait(1)
        tour.Picture() -- a screen without a tour is looked at
    end)
end

-- Goes on with the tour until it waits for a frame. Returns false when it is over.
function Tour.Step()
    local isFine, problem = coroutine.resume(run)
    if not isFine then
        Game.Logger.Error(debug.traceback(run, problem))
        return false
    end
    Tour.isDone = coroutine.status(run) == 'dead'
    return not Tour.isDone
end

return Tour
