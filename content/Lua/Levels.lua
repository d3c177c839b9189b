-- The sample's levels, by map id.
--   seconds       the time limit
--   monsterLevel  chooses the monsters' strength
--   rewards       {genre, detail, particular, level, count} of what is spread over the monsters' deaths
--   stars         one test of Game.LevelAchieve.IsReachStarGold for each star, with its argument
local Won, WithinSeconds, FewerFallenThan = 1, 2, 3
local Coins = {15, 1, 1, 1, 100}

return {
    [101] = {seconds = 120, monsterLevel = 22, rewards = {Coins}, stars = {{Won}, {WithinSeconds, 40}, {FewerFallenThan, 1}}},
    [102] = {seconds = 240, monsterLevel = 6, rewards = {Coins}, stars = {{Won}, {WithinSeconds, 45}, {FewerFallenThan, 1}}},
    [103] = {seconds = 180, monsterLevel = 6, rewards = {Coins}, stars = {{Won}, {WithinSeconds, 45}, {FewerFallenThan, 1}}},
}
