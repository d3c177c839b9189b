-- Counts the fights since the start and how long they took. The game asks for Session.Summary by name.
local GlobalEvent, Timer, eEventName = Game.GlobalEvent, Game.Timer, Game.eEventName

Session = {fights = 0, seconds = 0}

local timer = 0

local function OnSecond() Session.seconds = Session.seconds + 1 end

local function OnGameStart()
    Session.fights = Session.fights + 1
    Timer.Delete(timer)
    timer = Timer.Add(1, 1, OnSecond)
end

local function OnGameEnd()
    Timer.Delete(timer)
    Game.Logger.Info('fight {0} is over: {1}', Session.fights, Session.Summary())
end

function Session.Summary()
    return string.format('%d, %s', Session.fights, Game.Utils.Timespan(Session.seconds, 'm:s'))
end

function Session.Unload()
    Timer.Delete(timer)
    GlobalEvent.RemoveLuaEvent(eEventName.OnNotifyGameStart, OnGameStart)
    GlobalEvent.RemoveLuaEvent(eEventName.OnNotifyGameEnd, OnGameEnd)
end

GlobalEvent.AddLuaEvent(eEventName.OnNotifyGameStart, OnGameStart)
GlobalEvent.AddLuaEvent(eEventName.OnNotifyGameEnd, OnGameEnd)
return Session
