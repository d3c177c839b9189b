-- Logging in, and what the game tells the scripts about the account. Only a run with a game server requires it.
--
--     Account.LogIn('mika', '127.0.0.1', port, function(isIn, message) … end)
--     … Account.state becomes 'in', or 'out' again with a message, and the function is told …
--     Account.SetFormation(1, Account.Cards())
local Login, Player, EquipManager, EmailManager = Game.Login, Game.Player, Game.EquipManager, Game.EmailManager

local WaitSeconds = 30 -- for the channel's answer; touches are blocked no longer than that

Account = {state = 'out', chat = {}} -- 'out', 'channel' (waiting for its SDK), 'server' or 'in'

local wanted = {} -- account, address, port and onEnd
local channelTimer = 0

local function Nothing() end

local function EndAttempt(message)
    local onEnd = wanted.onEnd or Nothing
    wanted.onEnd = nil
    onEnd(Account.state == 'in', message)
end

local function GiveUp(key)
    Game.Timer.Delete(channelTimer)
    Login.isNRVLogining = false
    Login.DisConnect()
    Game.Blocking.Hide()
    if Account.state ~= 'in' then Account.state = 'out' end

    local message = Game.Localization.Get(key)
    Game.MessageBox.Simple(message)
    EndAttempt(message)
end

-- The game itself shows why a login was refused.
local function OnLoggedIn(code)
    if code == 0 then Account.state = 'in' else Account.LogOut() end
    EndAttempt(code ~= 0 and Game.Localization.Get('ui.Error.' .. code) or nil)
end

-- Also runs for each reconnection.
local function OnVerified(code, answer)
    if code ~= 0 then return GiveUp('ui.Error.' .. code) end
    Game.ServerStatus.ClientKey = answer.client_key
    Login.Login2Game(answer.account, answer.roleid, answer.createrole, OnLoggedIn)
end

-- Once the player is in, the game reconnects by itself.
UNet.Net.OnServerLost:Add(function()
    if Account.state ~= 'server' then return end
    Account.LogOut()
    GiveUp('ui.UI_Login.ConnectionLost')
end)

function Account.LogIn(account, address, port, onEnd)
    Account.LogOut()
    wanted = {account = account, address = address, port = port, onEnd = onEnd}
    Account.state = 'channel'
    Game.Blocking.Show(WaitSeconds)
    channelTimer = Game.Timer.Add(WaitSeconds, function() GiveUp('ui.UI_Login.ChannelSilent') end, true)

    local started = Login.nrvSDKInitState ~= Game.TNRVSDKInitState.None
    if started then Login.NRVLoginImpl() else Login.NRVSdkInit() end
end

function Account.LogOut()
    Account.state = 'out'
    Account.chat = {}
    Login.DeleteKeepAliveTimer()
    Login.OnReLoginClear()
    Game.Blocking.IsReconn = false
    Game.Blocking.Hide()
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
NRVSDK = {
    OnInitFailed = function() GiveUp('ui.UI_Login.ChannelFailed') end,
    OnLoginFailed = function() GiveUp('ui.UI_Login.ChannelFailed') end,
    OnLoginCancel = function() GiveUp('ui.UI_Login.Cancelled') end,
    OnLogoutFinish = Account.LogOut,
    OnPayResult = function(outcome) Game.MessageBox.Simple(Game.Localization.Get('ui.Pay.' .. outcome)) end,
    OnExit = Nothing,
}

function NRVSDK.OnInitSuccess()
    if Account.state == 'channel' then Login.NRVLoginImpl() end
end

function NRVSDK.OnLoginSuccess(_, proof)
    if Account.state == 'out' then return end
    Game.Timer.Delete(channelTimer)
    Login.isNRVLogining = false
    if Account.state == 'channel' then Account.state = 'server' end

    Login.SetServerParam(1, 1, 'local')
    Login.Connect(wanted.address, wanted.port, function(connected)
        if not connected then return GiveUp('ui.UI_Login.NetWorkError') end
        Login.StartVerify(wanted.account, 'local', proof, OnVerified)
    end)
end

-- What the game calls by name.
__init = Nothing
GameManager.ReLogin = Account.LogOut
NotificationSetting = {CheckEnergyRecover = Nothing}
ItemLogic = {DoUseLimitItem = Nothing}
ClubCommon = ClubCommon or {} -- the club's screen adds to it
ClubCommon.NotifyJoinClub, ClubCommon.NotifyByKick = Nothing, Nothing
LvBestTeam = {OnUpdateBestTeam = Nothing, OnUpdateBestTeamError = Nothing}
PlayerLogic = {SyncStatus = Nothing, ShowMoviePanel = Nothing}

function PlayerLogic.AddLevelUpMsg(_, level)
    Game.MessageBox.Achieve(Game.Localization.Get('player.levelUp'):format(level))
end

function PlayerLogic.AddNewChatMessage(_, _, sender, _, _, text) table.insert(Account.chat, sender .. ': ' .. text) end

S2C.commands.ReLogin = Account.LogOut

function S2C.ProcCmd(name, json)
    if S2C.commands[name] then S2C.commands[name](json) else Game.Logger.Warn('the server calls an unknown command') end
end

return Account
