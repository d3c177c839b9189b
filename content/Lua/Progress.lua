-- How far the player has come with the levels. Each opens once the one before it has been won.
local Levels = require('Levels.lua')

local Chapter, Difficulty = 1, 0

Progress = {maps = {}} -- of the levels, in their order

for map in pairs(Levels) do table.insert(Progress.maps, map) end
table.sort(Progress.maps)

-- Returns the most stars that she has won in a level, 0 to 3.
function Progress.Stars(level)
    return math.max(0, Game.MapList.GetLevel(Game.MapList.GetMapId(Chapter, level, Difficulty)))
end

function Progress.IsOpen(level) return level == 1 or Progress.Stars(level - 1) > 0 end

-- Returns the first level that she hasn't won, or nil.
function Progress.Next()
    for level in ipairs(Progress.maps) do
        if Progress.Stars(level) == 0 then return level end
    end
end

-- Returns the number of a level's map, or nil.
function Progress.LevelOf(map)
    for level, other in ipairs(Progress.maps) do
        if other == map then return level end
    end
end

return Progress
