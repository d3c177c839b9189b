-- A co-operative match on the client: the offer of a paid revive while the own squad is down, and the result.
local Localization, Utils = Game.Localization, Game.Utils

local Window = 'UI_PvpRevive'

Coop = {}

local function Text(key, value) return (Localization.Get(key):gsub('{0}', tostring(value))) end

local function Offer(key)
    UI.Open(Window)
    local panel = UI.GetWindowGameObject(Window):Get('LuaBind')
    panel:SetTextByKey('State', key)
    local button, price, me = panel.object:Child('Panel/Revive'), Utils.GetReviveMoney(), Game.Player.me
    panel:SetText('Price', Text('coop.revive', price))
    button:SetActive(Utils.CanRevive())
    UI.Enable(button, not me or me.gold >= price)
    panel:OnClearAndClick('Revive', Utils.ReviveTeam)
end

-- Another squad can still come to the rescue.
function Coop.OnSquadDown() Offer('coop.down') end

-- Nobody came in time. The game calls this once for each girl.
function Coop.OnSquadLost()
    Offer('coop.lost')
    Game.GameMode.SetOnlineLook(true)
    if PvpClient.isAutomatic and Utils.CanRevive() then Utils.ReviveTeam() end
end

function Coop.OnSquadUp() UI.Close(Window) end

-- Returns how the player did.
function Coop.Result()
    UI.Close(Window)
    local player = Game.Fight.GetLocalPlayer()
    local lines = {Text('coop.score', player.Score)}
    for place = 0, #player.showTags - 1 do
        local tag = Online.OnlineTagMgr.GetTagInfoById(player.showTags[place])
        if tag then lines[#lines + 1] = Localization.Get(tag.Name) end
    end
    return table.concat(lines, '\n')
end

return Coop
