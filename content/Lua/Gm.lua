-- The developers' commands. They come from the command panel (Setting/GM/GMTable.txt), from the console's port and from
-- the option --gm, always as a target and a text. "CL" is this client: the text is Lua, in which GM.Spawn and the like
-- can be called by themselves.
local Commands = {}

function Commands.KillAll() Game.Utils.GM_KillAllEnemy() end
function Commands.Pause() Game.Utils.PauseGame() end
function Commands.Win() Game.Map.current:PassGame() end
function Commands.Invincible() Game.Utils.Invincible() end
function Commands.TestActions() Game.TestAction.BeginTest() end
function Commands.Bubble() Game.DevelopPanel.Init('') end

-- The first call records the game's performance; the next one ends that and uploads it.
local isRecording = false
function Commands.Record()
    isRecording = not isRecording
    Game.Utils.Qtray(isRecording, false)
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

-- Each command line sees the commands above, and all else through them.
local Scope = setmetatable(Commands, {__index = _G, __newindex = _G})

local function RunLua(text)
    local line = load('return ' .. text, '=gm', 't', Scope) or assert(load(text, '=gm', 't', Scope))
    return line()
end

function GM.DoCommand(target, text)
    if target ~= 'CL' then
        Game.Logger.Warn('no server takes commands here: {0} {1}', target, text)
        return
    end
    local done, result = pcall(RunLua, text)
    if not done then Game.Logger.Error('GM: {0}', result) end
    if result ~= nil then Game.DebugEditor.SendResult(tostring(result)) end
end

GM.view = {showLogError = function(text) Game.MessageBox.Simple(text) end}

-- The errors that the log bubble has collected. A tap shows where one came from.
local function ShowErrors()
    local window = UI.GetWindowGameObject('UI_DevelopLog')
    if not window then return end
    local errors = Game.DevelopPanel.GetLogList()
    local list = window:Child('List'):Get('Engine.RecyclingList')
    list:SetAfterItem(function(row, index) Game.DevelopPanel.ins:listUpdateData(row, errors[index]) end)
    list.count = #errors
    list:Refill()
end

UI.scripts.UI_DevelopLog = {OnBack = UI.Close, OnOpen = ShowErrors, RefreshScroll = ShowErrors}

return GM
