-- What the game asks its scripts by name, with the sample's answers.
local function Nothing() end
local function Zero() return 0 end
local function Yes() return true end

GameManager = {
    DestroyCartoon = Nothing, -- comics close with their map, and a level may begin with one
    OnApplicationPause = function(isPaused)
        UI.Call('UI_GMiniMusic', 'OnAppPause', isPaused)
        SoloFight.OnAppPause(isPaused)
    end,
    OnPhoneBack = function() Screens.Back() end,
    IsGameStartSkillEnterCD = function() return false end,
}

GM = {RefreshScrennRate = Nothing}

-- 0 is the default look.
GirlCommon = {GirlBodyModelId = Zero, GirlHairModelId = Zero, GirlHeadModelId = Zero, GirlCloakModelId = Zero}

-- Nothing is locked: no level, no tip of the loading screen, no button of the fight.
SystemUnlock = {CheckLevelUnlock = Yes, GetIsUnlock = Yes}
GuideManager = {IsGuideCompleteForCS = Yes}

-- The battle skill of what a pet has learned.
PetLogic = {GetSkillID = function(learned) return learned end}

-- A link in a text that is no web address.
ChatCommon = {ClickHyperText = function(_, name) Game.MessageBox.Simple(name) end}

PlayerLogic = PlayerLogic or {ShowMoviePanel = Nothing} -- the rest comes with the account

-- The server can call these commands, and nothing else. They get its parameters as a text.
S2C = S2C or {commands = {}}

FormationCommon = {
    ComputePowerValue = function(group) return group:GetTotalAttack() + group:GetTotalHp() // 10 end,
}

NCafePetLogic = {GetPlayerFightBuffList = function() return {} end}
