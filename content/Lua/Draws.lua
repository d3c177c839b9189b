-- Asks the game server for draws, which cost gold. The items come with its answer.
--
--     if Draws.CanPay(10) then
--         Draws.Ask(Draws.Cards, 10, function(drawn) … drawn[1].guid, drawn[1].rarity … end)
--     end
local Gold = require('Gold.lua')
local ItemList = require('ItemList.lua')
local Color, Localization = Engine.Color, Game.Localization

Draws = {Cards = 1, Weapons = 2}

local Price = 20 -- for each; the server takes it
local WaitSeconds = 15 -- for an answer

local colors = {Color(0.75, 0.8, 0.85, 1), Color(0.45, 0.75, 1, 1), Color(0.8, 0.5, 1, 1), Color(1, 0.8, 0.25, 1)}

local arrived = {} -- what the answer under way has brought

-- Shows the player's gold on a window, and what its buttons "One" and "Ten" cost.
function Draws.ShowPrices(window, buttons)
    Gold.Show(window)
    for name, count in pairs {One = 1, Ten = 10} do
        buttons:Child(name .. '/Price'):Get('Engine.UiText').text = tostring(Price * count)
    end
end

-- Returns false, and tells the player, if she has too little gold for so many draws.
function Draws.CanPay(count) return Gold.Suffices(Price * count) end

-- The function gets an empty list if the server refuses the draw, or doesn't answer. It isn't called once the window is
-- gone, if one is given. What is drawn all the same is the player's. She is told each of that.
function Draws.Ask(kind, count, onDrawn, window)
    local isWaiting = true
    local function IsSeen() return not window or alive(window) end
    local function End(drawn, problem)
        isWaiting = false
        if problem then Game.MessageBox.Simple(problem) end
        if IsSeen() then onDrawn(drawn) end
    end

    local player = Game.Player.me
    local timer = Game.Timer.Add(WaitSeconds, function()
        if Game.Player.me == player then End({}, Localization.Get('gacha.noAnswer')) end -- else she has logged out
    end, true, true)
    Game.Player.AskServer('Draw', string.format('{"type": %d, "count": %d}', kind, count), function(code)
        Game.Timer.Delete(timer)
        local drawn = arrived
        arrived = {}
        if code ~= 0 then
            if isWaiting then End({}, Game.Utils.ServerErrorText(code)) end
        elseif isWaiting and IsSeen() then
            End(drawn)
        else
            Game.MessageBox.Simple(Localization.Get('gacha.late'))
        end
    end)
end

-- The server's answer to a draw follows at once.
function S2C.commands.Drawn(json)
    for guid, rarity in json:gmatch('"guid":%s*(%d+).-"rarity":%s*(%d+)') do
        arrived[#arrived + 1] = {guid = tonumber(guid), rarity = tonumber(rarity)}
    end
end

function Draws.Item(one) return Game.EquipManager.GetCharacterCard(one.guid) or Game.EquipManager.GetWeapon(one.guid) end

-- Writes a rarity as so many stars of its colour.
function Draws.ShowStars(label, rarity)
    label:Get('Engine.UiText').text = string.rep('★', rarity)
    label:Get('Engine.UiText').color = colors[rarity]
end

-- Tells on the part "Caption" of a window what is presented.
function Draws.ShowName(caption, one)
    caption:Child('Name'):Get('Engine.UiText').text = Draws.Item(one).Name
    Draws.ShowStars(caption:Child('Stars'), one.rarity)
    caption:SetActive(true)
end

-- Shows all that was drawn on the part "Drawn" of a window, the best first.
function Draws.ShowCards(board, drawn)
    local cards, sorted = board:Child('Cards'), {table.unpack(drawn)}
    for _, card in pairs(cards:Children()) do
        if card.name ~= 'Card' then Engine.Scene.DestroyNow(card) end
    end
    table.sort(sorted, function(a, b) return a.rarity > b.rarity end)
    for place, one in ipairs(sorted) do
        local card, item = Game.Utils.Clone(cards:Child('Card'), cards, true), Draws.Item(one)
        card.name = 'Card' .. place
        card:Child('Name'):Get('Engine.UiText').text = item.Name
        card:Child('Icon'):Get('Engine.RawImage').texture = Game.LuaUtils.LoadTexture2D(ItemList.Picture(item))
        card:Child('Rarity'):Get('Engine.Image').color = colors[one.rarity]
        Draws.ShowStars(card:Child('Stars'), one.rarity)
    end
    board:SetActive(true)
end

return Draws
