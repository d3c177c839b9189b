-- The developers' commands. They come from the command panel (Setting/GM/GMTable.txt), from the console's port and from
-- the option --gm, always as a target and a text. "CL" is this client: the text is Lua, in which GM.Spawn and the like
-- can be called by themselves.
local Commands = {}

function Commands.KillAll() Game.Utils.GM_KillAllEnemy() end
function Commands.Pause() Game.Utils.PauseGame() end
function Commands.Win() Game.GlobalEvent.DispatchLuaEvent(Game.eEventName.OnSetGameEndDebuger, {0}) end
function Commands.Invincible() Game.Utils.Invincible() end
function Commands.TestActions() Game.TestAction.BeginTest() end
function Commands.Bubble() Game.DevelopPanel.Init('') end
function Commands.ShortCoolDowns() Game.SkillCDDebuger.SetShortCD(not Game.SkillCDDebuger.IsShortCD()) end

-- Of an online match whose room was opened with gm=1. Each press turns the first two on, or off again.
local function Send(message, ...)
    if not Game.Map.isOnline then error('Only an online match has a server.', 0) end
    message.SendToServer(...)
end

function Commands.ServerPlaces() Send(Online.MessageGetOnlinePos) end
function Commands.ServerErrors() Send(Online.MessageOpenServerErr) end
function Commands.TimeLeft(seconds) Send(Online.MessageSetGameTime, seconds) end
function Commands.KillsToWin(count) Send(Online.MessageSetTeamBattleKillCount, count) end

-- The first call records the game's performance; the next one ends that and uploads it.
local isRecording = false
function Commands.Record()
    isRecording = not isRecording
    Game.Utils.Qtray(isRecording, false)
end

-- Presses a button of the overlay: Show('Log').
function Commands.Show(name)
    local overlay = Game.GM.Get() -- none while a map loads
    local button = overlay and overlay:Child('Buttons'):Child(name)
    if not button then return 'no such button now: ' .. name end
    button:Get('Engine.Button'):Click()
end

-- A monster appears three metres ahead of the leader.
function Commands.Spawn(id)
    local leader = Game.Utils.GetLevelPlayer()
    if not leader then return end
    local monster = AIData.FSpawnEnemyParam()
    monster.enemyID = id
    local ahead = leader:ToWorld(Engine.Vec3(0, 0, 3))
    return Game.GameMode.instance:SpawnEnemy(monster, ahead, leader.rotation, 'gm', function() end)
end

-- Outlines every collider in the scene, or stops doing so. The lines last for one physics step.
local function Outline(object)
    if not object:IsActive() then return end
    for _, child in ipairs(object:Children()) do Outline(child) end
    local collider = object:Get('Engine.Collider')
    if not collider then return end

    local Draw, Vec3 = Game.DrawColldier, Engine.Vec3
    local center = collider.center
    local middle = object:ToWorld(center)
    local function Length(x, y, z)
        return Vec3.Distance(object:ToWorld(Vec3(center.x + x, center.y + y, center.z + z)), middle)
    end
    local Kind = Engine.ColliderKind
    local kind = collider:Kind()
    if kind == Kind.Box then
        local size = collider.size
        local half = Vec3(Length(size.x / 2, 0, 0), Length(0, size.y / 2, 0), Length(0, 0, size.z / 2))
        Draw.DrawBox(middle, half, object.rotation)
    elseif kind == Kind.Sphere then
        Draw.DrawSphere(middle, Length(collider.radius, 0, 0))
    elseif kind == Kind.Capsule or kind == Kind.Mover then
        Draw.DrawCylinder(middle, Length(0, collider.height, 0), Length(collider.radius, 0, 0), object.rotation)
    end
end

local outlines = 0 -- the timer
function Commands.Outlines()
    if outlines ~= 0 then
        Game.Timer.Delete(outlines)
        outlines = 0
        return
    end
    outlines = Game.Timer.Add(0, 0.05, function()
        for _, root in ipairs(Engine.Scene.Active():Roots()) do Outline(root) end
    end)
end

-- Notes which pictures the screens load, and refuses those that a table blocks; off again, it writes what it has noted.
function Commands.Pictures(blocked)
    local Pictures = Game.ImageStatistic
    if not Pictures.IsOpen then
        Pictures.ConfPath = blocked
        Pictures.SavePath = Game.Dir.storage .. 'images.txt'
        Pictures.ErrPath = Game.Dir.storage .. 'errors.txt'
    end
    Pictures.IsOpen = not Pictures.IsOpen
end

-- Logs an error for each screen with more parts that take hits than a table allows it.
function Commands.HitParts(limits)
    local Hits = Game.RaycastTargetStatistic
    if not Hits.IsOpen then Hits.UIConfigPath = limits end
    Hits.IsOpen = not Hits.IsOpen
end

function Commands.ManyBullets() BulletNumTest.Instance:DoTest() end
function Commands.FewBullets() BulletNumTest.Instance:Clear() end

-- Each command line sees the commands above, and all else through them.
local Scope = setmetatable(Commands, {__index = _G, __newindex = _G})

local MaxLogged = 1000 -- bytes of a result

local function RunLua(text)
    local line = load('return ' .. text, '=gm', 't', Scope) or assert(load(text, '=gm', 't', Scope))
    return line()
end

-- Returns the reason if the command fails.
function GM.DoCommand(target, text)
    local done, result = pcall(function()
        if target == 'CL' then return RunLua(text) end
        error('No server takes commands here. Those for the game begin with "CL", unlike "' .. target .. '".', 0)
    end)
    if done and result == nil then return end
    local Log, answer = done and Game.Logger.Info or Game.Logger.Error, tostring(result)
    Log('GM: {0}', answer:sub(1, MaxLogged))
    Game.DebugEditor.SendResult(answer)
    if not done then return answer end
end

GM.view = {showLogError = function(text) Game.MessageBox.Simple(text) end}

-- The errors that the log bubble has collected. A tap shows where one came from.
local function ShowErrors()
    local window = UI.GetWindowGameObject('UI_DevelopLog')
    if not window then return end
    local errors = Game.DevelopPanel.GetLogList()
    window:Child('Empty'):SetActive(#errors == 0)
    local list = window:Child('List'):Get('Engine.RecyclingList')
    list:SetAfterItem(function(row, index) Game.DevelopPanel.ins:listUpdateData(row, errors[index]) end)
    list.count = #errors
    list:Refill()
end

-- The button "复制" copies the shown text.
local function OpenErrors()
    ShowErrors()
    local bubble = Game.DevelopPanel.ins
    local clicks = bubble.BtnCopyTxt.onClick
    clicks:Clear()
    clicks:Add(function() Game.Utils.CopyTxt(bubble.PnlInfo:Child('Content/Scroll/Text'):Get('Engine.UiText').text) end)
end

UI.scripts.UI_DevelopLog = {OnBack = UI.Close, OnOpen = OpenErrors, RefreshScroll = ShowErrors}

return GM
