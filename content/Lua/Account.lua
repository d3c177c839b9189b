-- Logging in, and what the game tells the scripts about the account. Only a run with a game server requires it.
--
--     Account.LogIn('mika', '127.0.0.1', port, function(isIn, message) … end)
--     … The function is told once: that she is in, or why not. Account.state is 'in' then, or 'out' …
--     Account.SetFormation(1, Account.Cards())
local Login, Player, EquipManager, EmailManager = Game.Login, Game.Player, Game.EquipManager, Game.EmailManager
local Localization, Timer = Game.Localization, Game.Timer
local Events, Names = Game.GlobalEvent, Game.eEventName

local WaitSeconds = 30 -- for each answer; touches are blocked no longer than that

local function Nothing() end

Account = {
    state = 'out', -- 'channel' (waiting for its SDK), 'server', 'in' or 'out'
    name = nil, -- of the account that was used last
    hasLeft = false, -- the player has logged out, and says who plays next
    chat = {}, -- each line is {sender, text}
    OnLoggedOut = Nothing, -- told when the server or the channel has ended the session of a player who was in
}

-- The latest attempt to log in, and what comes of it: account, address, port, onEnd, and limit, the timer of the answer
-- that it waits for.
local session = {}

local function StopWaiting()
    Timer.Delete(session.limit or 0)
    session.limit = nil
end

-- Returns a function that hands an answer on, unless the session that asked for it is over.
local function ForThisSession(answer)
    local own = session
    return function(...)
        if session == own and Account.state ~= 'out' then answer(...) end
    end
end

-- Every attempt ends here.
local function EndAttempt(message)
    StopWaiting()
    local told = session.onEnd or Nothing
    session.onEnd = nil
    told(Account.state == 'in', message)
end

-- Ends the session, or the attempt to log in, whose caller gets the message.
function Account.LogOut(message)
    if Account.state == 'in' then PvpClient.OnLogOut() end
    Account.state = 'out'
    Account.chat = {}
    Login.isNRVLogining = false
    Login.DeleteKeepAliveTimer()
    Login.OnReLoginClear()
    Game.Blocking.IsReconn = false
    Game.Blocking.Hide()
    EndAttempt(message or Localization.Get('ui.UI_Login.Cancelled'))
end

-- Something has failed. A player who was in stays so, and is asked whether to connect again.
local function GiveUp(key, text)
    local message = text or Localization.Get(key)
    if Account.state == 'in' then
        Login.DisConnect()
        Game.Blocking.Hide()
    else
        Account.LogOut(message)
    end
    Game.MessageBox.Simple(message)
end

-- Gives the attempt up if the next answer doesn't come in time. The game limits its reconnections by itself.
local function Await(key)
    if Account.state == 'in' then return end
    StopWaiting()
    Game.Blocking.Show(WaitSeconds)
    session.limit = Timer.Add(WaitSeconds, function() GiveUp(key) end, true, true)
end

-- The game itself shows why a login was refused.
local function OnLoggedIn(code)
    local wasIn = Account.state == 'in'
    if code ~= 0 then
        Account.LogOut(Game.Utils.ServerErrorText(code))
        if wasIn then Account.OnLoggedOut() end
    elseif not Player.me then -- her record comes before this answer, unless it is broken
        GiveUp('ui.UI_Login.BadAnswer')
    else
        Account.state = 'in'
        EndAttempt()
    end
end

-- Also runs for each reconnection.
local function OnVerified(code, answer)
    if code ~= 0 then return GiveUp(nil, Game.Utils.ServerErrorText(code)) end
    if not pcall(function() Game.ServerStatus.ClientKey = answer.client_key end) then
        return GiveUp('ui.UI_Login.BadAnswer')
    end
    Await('ui.UI_Login.ServerSilent')
    Login.Login2Game(answer.account, answer.roleid, answer.createrole, ForThisSession(OnLoggedIn))
end

-- Once the player is in, the game reconnects by itself.
UNet.Net.OnServerLost:Add(function()
    if Account.state == 'server' then GiveUp('ui.UI_Login.ConnectionLost') end
end)

function Account.LogIn(account, address, port, onEnd)
    Account.LogOut()
    Account.name = account
    session = {account = account, address = address, port = port, onEnd = onEnd}
    Account.state = 'channel'
    Await('ui.UI_Login.ChannelSilent')

    local started = Login.nrvSDKInitState ~= Game.TNRVSDKInitState.None
    if started then Login.NRVLoginImpl() else Login.NRVSdkInit() end
end

local function ToTable(list)
    local entries = {}
    list:ForEach(function(entry) entries[#entries + 1] = entry end)
    return entries
end

function Account.Cards()
    local cards = EquipManager.NewItemList()
    EquipManager.GetAllCard(cards)
    return ToTable(cards)
end

function Account.Mails()
    local mails = EmailManager.NewMailList()
    EmailManager.GetAllEmail(mails)
    return ToTable(mails)
end

-- Asks the server to make a formation of these cards, each with the first weapon that she can use.
function Account.SetFormation(id, cards)
    local groups, weapons = {}, EquipManager.NewItemList()
    for i, card in ipairs(cards) do
        EquipManager.GetAllEquipByType(weapons, card.WeaponType)
        groups[i] = string.format('{"card": %d, "weapon": %d}', card.Guid, #weapons > 0 and weapons[0].Guid or 0)
    end
    Player.CallServer('UpdateFormation', string.format('{"id": %d, "groups": [%s]}', id, table.concat(groups, ', ')))
end

-- The channel's answers.

local function OnChannelFailed(key)
    if Account.state ~= 'out' then GiveUp(key) end
end

NRVSDK = {
    OnInitFailed = function() OnChannelFailed('ui.UI_Login.ChannelFailed') end,
    OnLoginFailed = function() OnChannelFailed('ui.UI_Login.ChannelFailed') end,
    OnLoginCancel = function() OnChannelFailed('ui.UI_Login.Cancelled') end,
    OnPayResult = function(outcome) Game.MessageBox.Simple(Localization.Get('ui.Pay.' .. outcome)) end,
    OnExit = Nothing,
}

function NRVSDK.OnInitSuccess()
    if Account.state == 'channel' then Login.NRVLoginImpl() end
end

function NRVSDK.OnLogoutFinish()
    Account.LogOut()
    Account.OnLoggedOut()
end

function NRVSDK.OnLoginSuccess(_, proof)
    if Account.state == 'out' then return end
    Login.isNRVLogining = false
    if Account.state == 'channel' then Account.state = 'server' end

    Await('ui.UI_Login.ServerSilent')
    Login.SetServerParam(1, 1, 'local')
    Login.Connect(session.address, session.port, ForThisSession(function(connected)
        if not connected then return GiveUp('ui.UI_Login.NetWorkError') end
        Login.StartVerify(session.account, 'local', proof, ForThisSession(OnVerified))
    end))
end

-- What the game calls by name.

-- The player is in, also after a reconnection. What she has got or spent while the network was gone is in her record, but
-- nobody was told.
function __init(isRepeated)
    if not isRepeated then return end
    Events.DispatchLuaEvent(Names.OnNotifyMoneyChange, {})
    Events.DispatchLuaEvent(Names.OnNotifyPlayerDataChange, {})
    if CafeServer then CafeServer.OnReconnected() end
    PvpClient.OnReconnected()
end

function GameManager.ReLogin() Account.LogOut() end
NotificationSetting = {CheckEnergyRecover = Nothing}
ItemLogic = {DoUseLimitItem = Nothing}
ClubCommon = ClubCommon or {} -- the club's screen adds to it
ClubCommon.NotifyJoinClub, ClubCommon.NotifyByKick = Nothing, Nothing
LvBestTeam = {OnUpdateBestTeam = Nothing, OnUpdateBestTeamError = Nothing}
PlayerLogic = {SyncStatus = Nothing, ShowMoviePanel = Nothing}

function PlayerLogic.AddLevelUpMsg(_, level)
    Game.MessageBox.Achieve(Game.Localization.Get('player.levelUp'):format(level))
end

function PlayerLogic.AddNewChatMessage(_, _, sender, _, _, text) table.insert(Account.chat, {sender, text}) end

function S2C.commands.ReLogin() GameManager.ReLogin() end

function S2C.commands.Unsaved()
    local function Tell() Game.MessageBox.Simple(Game.Localization.Get('ui.unsaved')) end
    Game.Timer.Add(3, Tell, true, true) -- after a login, the menu is there by then
end

function S2C.ProcCmd(name, json)
    if S2C.commands[name] then S2C.commands[name](json) else Game.Logger.Warn('the server calls an unknown command') end
end

return Account
