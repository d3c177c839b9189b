-- Leads an offline level from its loaded scene to its result.
local AssetPreload, DropMgr, DropOthers, GameMode = Game.AssetPreload, Game.DropMgr, Game.DropOthers, Game.GameMode
local Levels = require('Levels.lua')

LevelManager = {
    result = nil, -- of the last level that has ended: won, seconds, damage, hurt, stars, maxStars
}

local level -- the running one, from Levels.lua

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
    LevelManager.result = nil

    GameMode.MonLevel = level.monsterLevel
    GameMode.CanAutoFight = true
    GameMode.instance.fightCamera:InitCamera()
    Game.SingleFighting.Ins:InitFightingData()
    if AutoTest and AutoTest.BuildSquad then AutoTest.BuildSquad() end

    DropMgr.ClearMonsterDrop()
    DropOthers.ClearData()
    DropOthers.SetItemCount(0, 1)
    AssetPreload.SetChapterId()
    AssetPreload.DO(Begin)
end

-- The preload asks for the rewards. Online levels have none.
function LevelManager.LoadDropOthers()
    if Game.Map.isOnline then return end
    for _, reward in ipairs(level.rewards) do
        local genre, detail, particular, itemLevel, count = table.unpack(reward)
        DropOthers.AddItem(genre, detail, particular, itemLevel, count, 0)
    end
end

function LevelManager.IsFirstBlood() return true end

local function CountStars()
    local stars = 0
    for _, star in ipairs(level.stars) do
        if Game.LevelAchieve.IsReachStarGold(table.unpack(star)) then stars = stars + 1 end
    end
    return stars
end

-- Called at the moment the level ends.
function LevelManager.WriteLog()
    local log, won = Game.LevelLog.Ins, GameMode.instance.Successed
    LevelManager.result = {
        won = won,
        seconds = Game.LevelLog.LevelTime,
        damage = log.TotalDamage,
        hurt = log.TotalHurt,
        stars = won and CountStars() or 0,
        maxStars = #level.stars,
    }
end

function LevelManager.Summary()
    local result = LevelManager.result
    return string.format('%s after %d s with %d of %d stars: %d damage dealt, %d taken, %d coins picked.',
        result.won and 'Won' or 'Lost', result.seconds, result.stars, result.maxStars, result.damage, result.hurt,
        DropMgr.GetAllPickedCoin())
end

function LevelManager.ShowResult(won)
    UI.Close('UI_Fight')
    UI.Open('UI_Result')
    local panel, mapId = UI.GetWindowGameObject('UI_Result'):Get('LuaBind'), Game.Map.id
    panel:SetTextByKey('Title', won and 'level.won' or 'level.lost')
    panel:SetText('Summary', LevelManager.Summary())
    panel:OnClick('Again', function() Map.LoadById(mapId) end)
    panel:OnClick('Menu', Lobby.GoToMenu)
end

return LevelManager
