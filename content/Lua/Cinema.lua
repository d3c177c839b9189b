-- The windows over a level's cut-scenes.
local Localization, GameMode = Game.Localization, Game.GameMode

local BossSeconds = 3.5
local VoteSeconds = 1

local playing -- what can be skipped

local function Skip()
    if playing then playing:CallSkip() end
end

UI.scripts.UI_SkipMovie = {
    OnOpen = function(window, movie, hasNoBars)
        playing = movie
        for _, bar in ipairs {'Top', 'Low'} do window:Child(bar):SetActive(not hasNoBars) end
        window:Child('BtnSkip'):Get('Engine.Button').onClick:Add(Skip)
        if Game.Map.isOnline and PvpClient.isAutomatic then Game.Timer.Add(VoteSeconds, Skip) end -- nobody looks on
    end,
    OnClose = function() playing = nil end,
    OnBack = Skip,
}

local bossTimer, bossEvent = 0, ''

-- Introduces a boss, and then lets the level go on.
UI.scripts.UI_Boss = {
    OnOpen = function(window, icon, name, line1, line2, event)
        local function Write(part, key) window:Child('Band/' .. part):Get('Engine.UiText').text = Localization.Get(key) end
        Write('Name', name)
        Write('Text1', line1)
        Write('Text2', line2)
        window:Child('Band/Icon'):Get('Engine.Image').sprite = Game.LuaUtils.LoadSprite(icon)
        bossEvent = event
        bossTimer = Game.Timer.Add(BossSeconds, function() UI.Close('UI_Boss') end)
    end,
    OnClose = function()
        Game.Timer.Delete(bossTimer)
        GameMode.FsmSendEvent(bossEvent)
        GameMode.Pause = false
    end,
    OnBack = function(name)
        if not Game.Map.isOnline then UI.Close(name) end -- others are still looking
    end,
}
