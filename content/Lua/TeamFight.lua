-- The screen of a team fight: the scores, the latest kills, and the offers of each new level.
local Fight, FightConfig, Timer = Game.Fight, Online.FightConfig, Game.Timer
local Pilot = require('TeamPilot.lua')

local Window = 'UI_KillInfo'
local Offers = 3
local FeedSeconds = 3
local Gap = 10 -- between a name and the numbers beside it
local TeamColors = {'#66c7ff', '#ff8d8d'} -- those of the rings under the girls

TeamFight = {}

local panel, kills, points
local openLevels -- at which the player has yet to choose, the oldest first
local feedTimer, reviveTimer = 0, 0

local function Text(key, ...)
    local values = {...}
    return (Game.Localization.Get(key):gsub('{(%d)}', function(place) return tostring(values[place + 1]) end))
end

local function OwnTeam() return Fight.GetLocalPlayer().teamId end

local function OtherTeam() return 3 - OwnTeam() end

local function Colored(text, teamId) return string.format('<color=%s>%s</color>', TeamColors[teamId], text) end

-- A name comes from another player, so its markup is only letters.
local function NameOf(index, shorten)
    local player = kills:GetPlayerData(index).player
    return Colored(Engine.UiText.Quoted(shorten and shorten(player.Name) or player.Name), player.teamId)
end

-- Cuts a name that would run into the numbers of its row.
local function ShortenBeside(numbers)
    local label = panel.dicRefItems.Names.target
    local text = label:Get('Engine.UiText')
    local room = label:Get('Engine.UiRect').width - text:AdvanceOf(numbers) - Gap
    return function(name)
        if text:AdvanceOf(name) <= room then return name end
        while name ~= '' and text:AdvanceOf(name .. '…') > room do
            name = name:sub(1, (utf8.offset(name, -1) or 1) - 1)
        end
        return name .. '…'
    end
end

local function Standing(teamId)
    return FightConfig.isOccupy and points:GetTeamPointCount(teamId) or kills:GetTeamKillCount(teamId)
end

local function Score()
    return Colored(Standing(OwnTeam()), OwnTeam()) .. ' : ' .. Colored(Standing(OtherTeam()), OtherTeam())
end

local function Goal()
    local point = FightConfig.isOccupy and points:GetCurOccupyPoint()
    if not point then return Text('team.kills', kills.MaxCount) end
    return Text('team.points', point.index + 1, point:GetOccupyPer(OwnTeam()), point:GetOccupyPer(OtherTeam()),
        math.floor(point.Life))
end

local function Refresh()
    if not UI.GetWindowGameObject(Window) then return end

    local names, numbers = {''}, {Text('team.header')}
    for index = 1, kills:GetPlayerCount() do
        local data = kills:GetPlayerData(index)
        if data then -- else the room has begun without this client, and the next update brings it
            local row = string.format('%d / %d / %d', data.killCount, data.deathCount, data.totalScore)
            table.insert(names, NameOf(index, ShortenBeside(row)))
            table.insert(numbers, row)
        end
    end
    panel:SetText('Names', table.concat(names, '\n'))
    panel:SetText('Numbers', table.concat(numbers, '\n'))
    panel:SetText('Score', Score())
    panel:SetText('Goal', Goal())
end

-- The offers

local function Show(name, isShown) panel.dicRefItems[name].target:SetActive(isShown) end

local function ShowOffers()
    local level, growth = openLevels[1], kills.localGrowUpData
    Show('Offers', level ~= nil)
    if not level then return end

    panel:SetText('Level', Text('team.choose', level))
    for slot = 1, Offers do
        local isOffered = slot <= #growth:GetData(level).lstRandom
        Show('Offer' .. slot, isOffered)
        if isOffered then panel:SetText('Name' .. slot, growth:GetSkillName(growth:GetSkillInfo(level, slot - 1))) end
    end
end

local function Choose(slot)
    local level = table.remove(openLevels, 1)
    if level then kills:OnSelect(level, kills.localGrowUpData:GetSkillInfo(level, slot - 1)) end
    ShowOffers()
end

-- The same offers may arrive twice.
local function OnOffers(level)
    for _, open in ipairs(openLevels) do
        if open == level then return end
    end
    table.insert(openLevels, level)
    ShowOffers()
end

-- What the game calls through UI.Call

local function OnKill(killer, _, victim)
    panel:SetText('FeedText', Text('team.feed', NameOf(killer), NameOf(victim)))
    Show('Feed', true)
    Timer.Delete(feedTimer)
    feedTimer = Timer.Add(FeedSeconds, function() Show('Feed', false) end)
end

local function EndRevive()
    Timer.Delete(reviveTimer)
    panel:SetText('Revive', '')
end

local function BeginRevive(seconds)
    Timer.Delete(reviveTimer)
    panel:SetText('Revive', Text('team.revive', math.ceil(seconds)))
    reviveTimer = Timer.Add(1, function()
        if seconds > 1 then BeginRevive(seconds - 1) end
    end)
end

UI.scripts[Window] = {OnKill = OnKill, BeginRevive = BeginRevive, EndRevive = EndRevive}

-- The room server keeps the automatic control off for everybody who is there.
function TeamFight.HideAutoButton() UI.GetWindowGameObject('UI_Fight'):Child('Top/Other/BtnAuto'):SetActive(false) end

-- The fight has started. With `isAutomatic` nobody is at the controls.
function TeamFight.Start(isAutomatic)
    UI.Open(Window)
    panel = UI.GetWindowGameObject(Window):Get('LuaBind')
    kills, points = Fight.Ins.room.killData, Fight.Ins.room.occupyData
    openLevels = {}

    kills.onUpdate, points.onUpdate, kills.onLevelUp = Refresh, Refresh, OnOffers
    for slot = 1, Offers do panel:OnClick('Offer' .. slot, function() Choose(slot) end) end
    Refresh()
    ShowOffers()

    if not isAutomatic then return end
    Pilot.Start()
    Timer.Add(1, 1, function() Choose(1) end)
end

-- Returns the key of what the fight was for the player. Without a kill or a point nobody has won.
local function Outcome()
    local own = kills:GetPlayerData(Fight.Ins.LocalPlayerIndex) -- nil if the fight was over at once
    if own and own.winScore > 0 then return 'level.won' end
    return Standing(1) == Standing(2) and 'level.draw' or 'level.lost'
end

-- Returns the key of the result's title, and the score. A team fight's level ends in success for everybody; whoever has
-- given it up has lost.
function TeamFight.Result(hasGivenUp)
    openLevels = {}
    ShowOffers()
    EndRevive()
    for _, part in ipairs {'Plate', 'Score', 'Goal'} do panel.object:Child(part):SetActive(false) end -- the result has them
    return hasGivenUp and 'level.lost' or Outcome(), Score()
end

return TeamFight
