-- What lies on the boards is worth gold, once a day.
--
--     Finds.Take(Finds.Chest + 2, 'board.reward')   tells "board.reward" with the gold, or that it was empty
local Finds = {Chest = 0, Gem = 30} -- the first numbers, less one

local text -- for the answer

function Finds.Take(thing, key)
    text = key
    Game.Player.CallServer('Find', string.format('{"thing": %d}', thing))
end

function S2C.commands.Found(gold)
    local key = gold == '0' and text .. '.empty' or text
    if gold ~= '0' then Game.Audio.PlaySound('Play_Coin') end
    Game.MessageBox.Simple(Game.Localization.Get(key):format(gold))
end

return Finds
