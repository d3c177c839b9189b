-- An online match as a client plays it: from asking for it, through its level, to its result.
local AssetPreload, GameMode, OnlineProto = Game.AssetPreload, Game.GameMode, Game.OnlineProto
local MatchInfo = require('MatchInfo.lua')
local FightConfig, FightInterface = Online.FightConfig, Online.FightInterface

local Difficulty = 1 -- the sample's levels have no other
local BoardSize, SummaryPlace = Engine.Vec2(340, 390), Engine.Vec2(0, -184) -- of the result, which has no stars
local SpeechHeight = 232 -- above the lines of the others
local NoRoom = 11602     -- ERR_NOTEXIST of the manager's answers

local function Nothing() end

PvpClient = {
    isAutomatic = false, -- nobody is at the controls
    failure = nil,       -- why there will be no result, if so
}

local wantedMap             -- of the match that she has asked for, while the manager looks for a room
local isConfirmed = false   -- the manager has told that it does
local invitation            -- to a match, until she can go there
local pastMatch             -- the last one that is over for her
local isGone = false        -- the room of her fight
local isBackToModes = false -- she has left a result, and the menu opens the list of modes
local leaver                -- the player who wants no match any more, until the manager has confirmed that

local function Fail(key)
    wantedMap = nil
    PvpClient.failure = Game.Localization.Get(key)
    Game.MessageBox.Simple(PvpClient.failure)
    UI.Call('UI_Online', 'OnRefused')
end

-- Managers may use a room's number again, or even number and seed.
local function NameOf(room, seed) return room .. '/' .. seed end

local function PresentMatch() return NameOf(FightConfig.RoomId, FightConfig.roomSeed) end

local function LoadLevel()
    wantedMap, invitation = nil, nil
    if pastMatch == PresentMatch() then pastMatch = nil end
    Map.LoadById(FightConfig.GetCurrentInfo().MapId)
end

-- Whether she is in a match that goes on, or on her way there.
local function IsInMatch()
    if Game.Map.isOnline then return not GameMode.IsEnd end
    local next = Game.Map.Find(Game.Map.loadingId)
    return next ~= nil and next.isOnline
end

-- Whether a match is over for her. Its result is shown a moment after its end.
local function IsOver(match)
    return match == pastMatch or match == PresentMatch() and Game.Map.isOnline and GameMode.IsEnd
end

local function IsKnown(mapId)
    return FightConfig.GetPvpLevelInfoById(FightInterface.MapIdToLevelIdx(mapId, 0, 0)) ~= nil
end

local function PlayerId() return Game.Player.me and Game.Player.me.id end

-- Tells the manager that the player wants no match, or hers no more. The request may be lost, or a room may call just
-- then: until the manager has confirmed it, she declines each invitation.
local function Leave(Request)
    wantedMap, invitation = nil, nil
    leaver = PlayerId()
    Request()
end

local function IsLeaving() return leaver ~= nil and leaver == PlayerId() end

-- `isElsewhere` tells that the manager may still see her in another match.
local function Search(isElsewhere)
    isConfirmed = false
    if isElsewhere then OnlineProto.ApplyExitFightRoomReq() end
    OnlineProto.ApplyBeginMatchReq(wantedMap, false, 0)
end

-- Asks the manager for a match in a level of Pvp/Levels.txt. A player who left one by accident has been invited back
-- with her login.
function PvpClient.Join(level, isAutomatic)
    PvpClient.isAutomatic, PvpClient.failure = isAutomatic, nil
    if not FightConfig.GetPvpLevelInfoById(level, Difficulty) then return Fail('pvp.noLevel') end
    local mapId = FightInterface.LevelIdxToMapId(level, Difficulty)
    if invitation and invitation.mapid == mapId then return OnlineProto.AcceptInvitation(invitation) end

    local isElsewhere = invitation ~= nil or IsLeaving()
    wantedMap, invitation, leaver = mapId, nil, nil
    Search(isElsewhere)
end

-- The request may have been lost with the last connection.
function PvpClient.OnReconnected()
    if wantedMap and not isConfirmed then Search(false) end
end

function PvpClient.IsSearching() return wantedMap ~= nil end

-- Stops looking for a match.
function PvpClient.Cancel() Leave(OnlineProto.ApplyEndMatchReq) end

function PvpClient.ApplyEndMatchRsp(code)
    if code == 0 then leaver = nil end
end

function PvpClient.ApplyExitFightRoomRsp() leaver = nil end

-- The session ends.
function PvpClient.OnLogOut()
    if wantedMap then PvpClient.Cancel() end
    invitation, pastMatch = nil, nil
end

-- Leads from a match's result to the list of modes.
function PvpClient.GoToModes()
    isBackToModes = Screens.Get('online') ~= nil and not Lobby.NeedsLogin()
    Lobby.GoToMenu()
end

local function GoBack()
    if IsInMatch() or UI.IsOpen('UI_Cartoon') then return end
    if invitation then return OnlineProto.AcceptInvitation(invitation) end
    if isGone then Game.MessageBox.Simple(PvpClient.failure) end
    isGone = false
end

-- Who has lost her match and logged in again goes back to it, once the menu has been seen. A comic is read to its end.
local function GoBackSoon() Game.Timer.Add(0.5, GoBack) end

UI.WhenClosed(function(name)
    if name == 'UI_Cartoon' and Game.Map.isMain then GoBackSoon() end
end)

-- The menu has been entered.
function PvpClient.OnMenu()
    if isBackToModes then Screens.Open('online') end
    isBackToModes = false
    GoBackSoon()
end

-- Joins a room that has no manager: "squad --server" with no more keys than its address. It has one seat.
function PvpClient.JoinRoom(address, port)
    FightConfig.MapId = FightInterface.LevelIdxToMapId(FightConfig.DefaultLevel, FightConfig.DefaultDiff)
    Online.OnlineStart.StartClient(address, port, 1)
    LoadLevel()
end

-- A room that breaks off while it starts is told after the match was granted.
function PvpClient.ApplyBeginMatchRsp(code)
    isConfirmed = code == 0
    if code ~= 0 then Fail(code == NoRoom and 'online.noRoom' or 'pvp.refused') end
end

-- She has tried to get back into her fight, and its room is gone.
function PvpClient.RoomNoExistTipBackHome()
    PvpClient.failure = Game.Localization.Get('pvp.noRoom')
    isGone = true
    Lobby.GoToMenu()
end

-- She can't go into her match. The game has joined its room by now, and would take the next level for an online one.
function PvpClient.Decline()
    Game.Fight.End()
    Leave(OnlineProto.ApplyExitFightRoomReq)
end

-- Returns true if she goes there now. Only then does the game join the room, since that ends the fight that she is in.
-- Each login brings an invitation into the match that she has lost, and others come at odd moments.
function PvpClient.OnInvitation(new)
    local match = NameOf(new.roomId, new.seed)
    if IsLeaving() then
        Leave(OnlineProto.ApplyExitFightRoomReq) -- the request was lost
    elseif IsOver(match) and (new.reconnect or not wantedMap) then
        if wantedMap then Search(true) end -- and so was what she has asked for since
    elseif wantedMap then
        return new.mapid == wantedMap -- an earlier search may have led elsewhere
    elseif IsInMatch() and match == PresentMatch() then
        return new.reconnect -- the room has begun anew with her; else it has come twice
    elseif IsKnown(new.mapid) then
        invitation = new
        if Game.Map.isMain then GoBackSoon() end
    end
    return false
end

-- The game has joined the room. One without a manager also calls a player who is there.
function PvpClient.Loading()
    if FightConfig.IsWaitReconnect or not IsInMatch() then LoadLevel() end
end
PvpClient.OpenBattleMatch = PvpClient.Loading

local function Screen() return FightConfig.isEC and 'UI_BattleFight' or 'UI_FightPvp' end

local gold, earned = 0, 0 -- hers, and what the match has paid
local summary = ''        -- of the result

-- The manager pays for the score, a moment before or after the result is shown.
local function ShowSummary()
    local window = UI.GetWindowGameObject('UI_Result')
    if not window then return end
    local pay = earned > 0 and '\n<color=#ffd65a>' .. Game.Localization.Get('match.gold'):format(earned) .. '</color>' or ''
    window:Get('LuaBind'):SetText('Summary', summary .. pay)
end

local function Gold() return Game.Player.me and Game.Player.me.gold or 0 end -- a room of developers has no login

-- A revive costs gold in the middle of a match.
Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnNotifyMoneyChange, function()
    if not Game.Map.isOnline then return end
    earned = earned + math.max(0, Gold() - gold)
    gold = Gold()
    ShowSummary()
end)

local function StartFight(seconds)
    gold, earned = Gold(), 0
    Game.Loading.Hide()
    GameMode.instance:GameStart(seconds)
    MatchInfo.Start()
    if FightConfig.isTeamFight then return TeamFight.Start(PvpClient.isAutomatic) end
    if not PvpClient.isAutomatic then return end

    if FightConfig.isEC then Royale.PlayByItself() else Game.UI_Fight.AutoFight() end
end

local function BindQuickMessages()
    local panel = UI.GetWindowGameObject('UI_FightPvp'):Child('Panel')
    local list = panel:Child('ChatList')
    panel:Child('BtnSay'):Get('Button').onClick:Add(function() list:SetActive(not list:IsSwitchedOn()) end)
end

-- The girls of her squad speak where else the buttons for talking to the others are.
local function RaiseSpeech()
    for _, speech in pairs(UI.GetWindowGameObject('UI_Fight'):Child('Bottom'):Children()) do
        local place = speech:Get('Engine.UiRect')
        place.anchoredPosition = Engine.Vec2(place.anchoredPosition.x, SpeechHeight)
    end
end

local function OnPreloaded()
    UI.Open('UI_HUD')
    GameMode.instance:SpawnPlayer()
    if not FightConfig.isEC then UI.Open('UI_Fight') end
    if FightConfig.isTeamFight then TeamFight.HideAutoButton() end
    UI.Open(Screen())
    if not FightConfig.isEC then
        BindQuickMessages()
        RaiseSpeech()
    end
    AssetPreload.BeginAsyncLoad()
    FightInterface.SetFightStartCall(StartFight)
    FightInterface.SetLoadingEnd()
end

-- The level's map has been entered. The room server prepares its own in the same way.
function PvpClient.Start()
    local level = FightConfig.GetCurrentInfo()
    GameMode.levelType = FightConfig.LevelType
    GameMode.CanAutoFight = true
    GameMode.instance.fightCamera:InitCamera()
    AssetPreload.SetChapterId()

    GameMode.MonLevel = level.EnemyLevel
    Game.SingleFighting.SetMonsterStrengthType(level.MonsterStrength)
    GameMode.BaseZDL = level.CloseLevelSuppress ~= 0 and -1 or level.BaseZDL
    local room = Game.Fight.Ins.room -- an invitation back into the match brings another, and then the level anew
    AssetPreload.DO(Map.Later(function()
        if Game.Fight.Ins.room == room then OnPreloaded() end
    end))
end

function PvpClient.ShowResult(won)
    pastMatch = PresentMatch()
    local hasGivenUp = GameMode.instance.currEndReson == Game.emGameEndType.GET_EXIT
    if hasGivenUp or FightConfig.isEC then Leave(OnlineProto.ApplyExitFightRoomReq) end -- the others play on
    MatchInfo.Stop()

    UI.CloseScreens() -- such as the pause, and the settings over it
    UI.Close(Screen())
    UI.Close('UI_Fight')
    local window = UI.Open('UI_Result')
    local panel, title = window:Get('LuaBind'), won and 'level.won' or 'level.lost'
    if FightConfig.isTeamFight then
        title, summary = TeamFight.Result(hasGivenUp)
    elseif FightConfig.isEC then
        title, summary = Royale.Result()
        Game.Audio.PlayMusic(title == 'level.won' and 'Play_Mission_Success' or 'Play_Mission_Failure')
    else
        summary = Coop.Result()
    end
    panel:SetTextByKey('Title', title)
    panel.dicRefItems['Again'].target:SetActive(false)
    panel:OnClick('Menu', PvpClient.GoToModes)
    window:Child('Board'):Get('Engine.UiRect').size = BoardSize
    window:Child('Board/Summary'):Get('Engine.UiRect').anchoredPosition = SummaryPlace
    ShowSummary()
end

function PvpClient.TeamFallDown() Coop.OnSquadDown() end

function PvpClient.TeamAlreadyDead() Coop.OnSquadLost() end

function PvpClient.TeamStandUp() Coop.OnSquadUp() end

-- The sample has no teams of friends, and shows none of this.
for _, name in ipairs {
    'ApplyCreateTeamRsp', 'ApplyExitTeamRsp', 'ApplyJoinTeamRsp', 'ApplyTeamDataRsp',
    'NotifyTeamData', 'NotifyTeamReadyData', 'NotifyRoomPublicAttr', 'NotifyTeamMsg',
    'ApplySendEmojiRsp', 'NotifyOnlineState', 'ApplyZanRsp', 'NotifyZan', 'ApplyKickingRsp', 'NotifyKicking',
    'FixUIStatus', 'ChangeWatching',
} do
    PvpClient[name] = Nothing
end

-- The stand-in for the manager hands out the loadouts, so no formation is stored.
PvpCommon = {UpdatePvpSolution = function(id) return id end}

return PvpClient
