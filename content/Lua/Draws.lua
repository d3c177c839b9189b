-- Asks the game server for draws. The items come with its answer.
--
--     Draws.Ask(Draws.Cards, 10, function(drawn) … drawn[1].guid, drawn[1].rarity … end)
local ItemList = require('ItemList.lua')
local Color = Engine.Color

Draws = {Cards = 1, Weapons = 2}

local colors = {Color(0.75, 0.8, 0.85, 1), Color(0.45, 0.75, 1, 1), Color(0.8, 0.5, 1, 1), Color(1, 0.8, 0.25, 1)}

local listener -- for the answer under way

function Draws.Ask(kind, count, onDrawn)
    listener = onDrawn
    Game.Player.CallServer('Draw', string.format('{"type": %d, "count": %d}', kind, count))
end

function S2C.commands.Drawn(json)
    local drawn, told = {}, listener
    for guid, rarity in json:gmatch('"guid":%s*(%d+).-"rarity":%s*(%d+)') do
        drawn[#drawn + 1] = {guid = tonumber(guid), rarity = tonumber(rarity)}
    end
    listener = nil
    if told then told(drawn) end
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
