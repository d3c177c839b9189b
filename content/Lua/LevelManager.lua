-- Leads an offline level from its loaded scene to its result.
local AssetPreload, DropMgr, DropOthers, GameMode = Game.AssetPreload, Game.DropMgr, Game.DropOthers, Game.GameMode
local Audio, Localization, ReConnection = Game.Audio, Game.Localization, UNet.ReConnection
local Levels = require('Levels.lua')
require('Progress.lua')

local Gold = Engine.Color(1, 0.84, 0.35, 1)
local CoinItem = '15,1,1,1'
local BossMusic = 'Play_Bgm_Fight_012_Interactive'

LevelManager = {
    -- Of the last level that has ended: won, seconds, damage, hurt, and stars, a list with true for each star
    -- that was reached.
    result = nil,
}

-- What Levels.lua says of each level.
local Keys = {seconds = 'number', monsterLevel = 'number', rewards = 'table', stars = 'table'}

for map, described in pairs(Levels) do
    local where = ('Lua/Levels.lua: level %s '):format(map)
    for key in pairs(described) do
        if not Keys[key] then Game.Logger.Error(where .. 'has the unknown key "' .. key .. '"') end
    end
    for key, kind in pairs(Keys) do
        if type(described[key]) ~= kind then Game.Logger.Error(where .. 'lacks "' .. key .. '"') end
    end
end

local level -- the running one, from Levels.lua
local fight = 0 -- the number of its latest one, by which the server knows a report that comes again
local reportedCoins = 0

local function Begin()
    UI.Open('UI_HUD')
    GameMode.instance:SpawnPlayer()
    UI.Open('UI_Fight')
    AssetPreload.BeginAsyncLoad()
    Game.Loading.Hide()
    GameMode.instance:GameStart(level.seconds)
end

function LevelManager.Start(mapId)
    level = Levels[mapId] or error('Levels.lua has no level ' .. mapId)
    fight = math.max(fight + 1, os.time())
    LevelManager.result = nil

    GameMode.isFirst = LevelManager.IsFirstBlood()
    GameMode.MonLevel = level.monsterLevel
    GameMode.CanAutoFight = true
    GameMode.instance.fightCamera:InitCamera()
    if Online.FightConfig.IsOnline then Game.Fight.End() end -- the room of a match that she never got to
    Game.SingleFighting.Ins:InitFightingData()
    if AutoTest and AutoTest.BuildSquad then AutoTest.BuildSquad() end

    DropMgr.ClearMonsterDrop()
    reportedCoins = 0
    DropOthers.ClearData()
    DropOthers.SetItemCount(0, 1)
    AssetPreload.SetChapterId()
    AssetPreload.DO(Map.Later(Begin))
end

-- The preload asks for the rewards. Online levels have none.
function LevelManager.LoadDropOthers()
    if Game.Map.isOnline then return end
    for _, reward in ipairs(level.rewards) do
        local genre, detail, particular, itemLevel, count = table.unpack(reward)
        local isCoin = table.concat(reward, ',', 1, 4) == CoinItem
        if not isCoin and not Game.ItemMgr.IsItemExist(genre, detail, particular, itemLevel) then
            Game.Logger.Error(('Lua/Levels.lua: level %d: a reward names no item: {%s}'):format(
                Game.Map.id, table.concat(reward, ', ')))
        end
        DropOthers.AddItem(genre, detail, particular, itemLevel, count, 0)
    end
end

-- Returns true if the player has never won this map.
function LevelManager.IsFirstBlood()
    local number = Progress.LevelOf(Game.Map.id)
    return not number or Progress.Stars(number) == 0
end

local function ReachedStars(won)
    local stars = {}
    for place, star in ipairs(level.stars) do
        stars[place] = won and Game.LevelAchieve.IsReachStarGold(table.unpack(star))
    end
    return stars
end

local function CountStars(stars)
    local count = 0
    for _, isReached in ipairs(stars) do count = count + (isReached and 1 or 0) end
    return count
end

-- Tells the server what the fight has brought so far, again and again until it answers.
local function Report()
    if not Game.Player.me then return end
    reportedCoins = DropMgr.GetAllPickedCoin()
    local own = reportedCoins
    ReConnection.IsSendCalled, ReConnection.IsSettled = true, false
    Game.Player.TellServer('LevelEnd', string.format('{"fight": %d, "level": %d, "stars": %d, "coins": %d}',
        fight, Progress.LevelOf(Game.Map.id), CountStars(LevelManager.result.stars), own), function(code)
            if own == reportedCoins then ReConnection.IsSettled = true end
            if code ~= 0 then Game.MessageBox.Simple(Game.Utils.ServerErrorText(code)) end
        end)
end

-- Called at the moment the level ends.
function LevelManager.WriteLog()
    local log, won = Game.LevelLog.Ins, GameMode.instance.Successed
    LevelManager.result = {
        won = won,
        seconds = Game.LevelLog.LevelTime,
        damage = log.TotalDamage,
        hurt = log.TotalHurt,
        stars = ReachedStars(won),
    }
    Report()
end

function LevelManager.Summary()
    local result = LevelManager.result
    return string.format('%s after %d s with %d of %d stars: %d damage dealt, %d taken, %d gold picked up.',
        result.won and 'Won' or 'Lost', result.seconds, CountStars(result.stars), #result.stars, result.damage, result.hurt,
        DropMgr.GetAllPickedCoin())
end

local function DescribeStar(kind, argument)
    if kind == 3 and argument == 1 then return Localization.Get('level.noneFalls') end
    return Localization.Get('level.star' .. kind):format(argument)
end

local function ShowStars(board)
    for place, star in ipairs(level.stars) do
        local line = board:Child('Star' .. place):Get('Engine.UiText')
        line.text = '★ ' .. DescribeStar(table.unpack(star))
        if LevelManager.result.stars[place] then line.color = Gold end
    end
end

-- As the fight shows them.
local function Grouped(number) return Game.Utils.FormatString(string.format('%d', number)) end

function LevelManager.ShowResult(won)
    -- The last coins fly to the girls after the level's end.
    if DropMgr.GetAllPickedCoin() > reportedCoins then Report() end

    UI.CloseScreens() -- such as the pause, and the settings over it
    UI.Close('UI_Fight')
    local window = UI.Open('UI_Result')
    local panel, mapId, result = window:Get('LuaBind'), Game.Map.id, LevelManager.result
    panel:SetTextByKey('Title', won and 'level.won' or 'level.lost')
    panel:SetText('Summary', Localization.Get('level.stats'):format(
        result.seconds, Grouped(result.damage), Grouped(result.hurt), Grouped(DropMgr.GetAllPickedCoin())))
    ShowStars(window:Child('Board'))
    panel:OnClick('Again', function() Map.LoadById(mapId) end)
    panel:OnClick('Menu', Screens.Back)

    local nextMap = won and Progress.maps[(Progress.LevelOf(mapId) or #Progress.maps) + 1]
    window:Child('Board/Next'):SetActive(nextMap and true or false)
    panel:OnClick('Next', function() Map.LoadById(nextMap) end)
end

-- A level's guide points at its boss as soon as he is there. He has music of his own.
Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnShowFbGuideIcon, function(arguments)
    local monster = arguments[0] and arguments[0]:Get('SchoolAIController')
    local isBoss = monster and monster.charType == AIData.EAICharType.EACT_Boss
    if isBoss and Audio.GetIsPlayingMusic() ~= BossMusic then Audio.PlayMusic(BossMusic) end
end)

-- The level map leads to the levels, so their result leads back there.
UI.scripts.UI_Result = {
    -- She may still tap the fire button, which lay where the result's buttons are.
    OnOpen = function() Game.Blocking.Show(1, true) end,

    OnBack = function()
        if Game.Map.isOnline then PvpClient.GoToModes() else Screens.Open('map') end
    end,
}

return LevelManager
