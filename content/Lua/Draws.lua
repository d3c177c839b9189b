-- Asks the game server for draws. The items come with its answer.
--
--     Draws.Ask(Draws.Cards, 10, function(drawn) … drawn[1].guid, drawn[1].rarity … end)
Draws = {Cards = 1, Weapons = 2}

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

return Draws
