-- The automatic tests: "./play --dev type=N" performs one, tells its results, and fails if an error was logged.
-- docs/devtools.md lists them. Each is a script like a screen's tour (Tour.lua).
require('Tour.lua')
local GameMode, GirlTest, LevelTest, Run = Game.GameMode, Game.AutoTestGirl, Game.AutoTestLevel, Game.AutoTest
local Scene = Engine.Scene

local Kind = Game.AutoTestType
local GirlTestMap = 2003
local MapBeforeFirstChapter = 100
local LevelSeconds = 400 -- of real time, for each level
local GirlTestSeconds = 2000

-- The game tells these functions of its dialogs and toasts.
AutoTest = {toast = ''}

function AutoTest.OnDisplaySimple(text) AutoTest.toast = text end
function AutoTest.OnDisplayFightMsg(text) AutoTest.toast = text end
function AutoTest.OnShowMessageBox(box) AutoTest.toast = box.name end

local function IsInMenu() return Game.Map.isMain and not Game.Loading.IsOpen() end

-- 1: the widgets of the log panel are touched until each has had its share.
local function TestScreen(tour)
    local screen = tour.Until(function() return Scene.Find('UI_GM') end, 'the overlay'):Child('Panels/Log')
    screen:SetActive(true)

    local test, done = Game.AutoTestUI.Ins, nil
    test:Init(Game.Map.id)
    test:SetCall(function(name) done = name end)
    test:OnEnterScene(LevelSeconds, function() done = 'nothing' end)
    test:Begin(screen)
    tour.Until(function() return done end, 'the end of the UI test', LevelSeconds)
    tour.Check(test:IsComplete(screen.name), 'The UI test has left out widgets.')
    tour.Say('UI test: every widget of the panel %s has been touched.', done)
    Scene.Destroy(test.object)
    screen:SetActive(false)
end

-- 2: the cases of Setting/AutoTest. Their commands:
local Commands = {
    open = function(_, screen) Screens.Open(screen) end,

    tap = function(tour, path)
        Run.CurrentUI = path
        tour.Tap(path)
    end,

    key = function(tour, name) tour.Key(name) end,
    wait = function(tour, seconds) tour.Wait(tonumber(seconds)) end,
    lua = function(_, ...) assert(load(table.concat({...}, ' '), '=lua'))() end,

    see = function(tour, path)
        tour.Until(function()
            local object = Scene.Find(path)
            return object and object:IsActive()
        end, path)
    end,

    gone = function(tour, path)
        tour.Until(function()
            local object = Scene.Find(path)
            return not object or not object:IsActive()
        end, 'the end of ' .. path)
    end,

    text = function(tour, path, ...)
        local wanted = table.concat({...}, ' ')
        local function Shown() return Scene.Find(path):Get('Engine.UiText').text end
        tour.Until(function() return Shown() == wanted end, function()
            return string.format('"%s" at %s, which shows "%s"', wanted, path, Shown())
        end)
    end,
}

local function PerformCommand(tour, command)
    local words = {}
    for _, word in ipairs(command.arr) do words[#words + 1] = word end
    local action = Commands[words[1]] or error(string.format('There is no command "%s".', words[1]), 0)
    action(tour, table.unpack(words, 2))
end

-- Performs a case up to the first command that fails, and returns whether all went well. A failure leads back to the
-- menu, so that the next case finds its way.
local function PassesCase(tour, case)
    for i = 0, case:GetCount() - 1 do
        local command = case:GetCmd(i)
        local isDone, problem = pcall(PerformCommand, tour, command)
        if not isDone then
            local reason = tostring(problem):gsub('^[%w/]+%.lua:%d+: ', '')
            Game.Logger.Error('{0}, line {1}, "{2}": {3}', case.path, command.line, command:GetString(), reason)
            Lobby.GoToMenu()
            tour.Until(IsInMenu, 'the menu')
            return false
        end
    end
    return #Run.Ins.infos == 0
end

local function TestCases(tour)
    local cases = Game.TestCaseData.Ins
    tour.Check(cases:GetCount() > 0, 'AutoTest/_register.txt names no cases.')
    for i = 0, cases:GetCount() - 1 do
        local case, report = cases:GetCase(i), string.format('Case%d', i + 1)
        Run.SetPath(report, 'Errors')
        if PassesCase(tour, case) then
            tour.Say('Case passed: %s.', case.name)
        else
            Run.SaveLog()
            tour.Say('Case failed: %s. Its errors are in %s.', case.name, Run.ReportPath(report .. 'Errors.json'))
        end
        cases:EndTest(case)
    end
    Scene.Destroy(cases.object)
end

-- 3: each chapter's level is played with the squad of AutoTest/TestGroup.txt.
local function TestLevels(tour)
    LevelTest.isAutoTest = true
    LevelTest.CheckCollectError(true)
    LevelTest.testlst = LevelTest.Ins:GetChapterInfo()
    LevelTest.Difficult = 1
    AutoTest.BuildSquad = function() LevelTest.Ins:InitFightData4AutoTest(0, false) end

    local chapter = LevelTest.GetFirst()
    while chapter > 0 do
        LevelTest.Chapter = chapter
        local map = MapBeforeFirstChapter + chapter
        tour.Check(Game.Map.Load(map), string.format('Chapter %d of TestGroup.txt has no map %d.', chapter, map))
        tour.Until(function() return Game.Map.id == map and GameMode.IsBegin end, 'the fight')
        Game.Utils.B_AutoController(true)
        tour.Until(function() return UI.IsOpen('UI_Result') end, 'the result', LevelSeconds)
        tour.Say('Chapter %d: %s', chapter, LevelManager.Summary())
        chapter = LevelTest.GetNext(chapter)
    end
    LevelTest.CheckCollectError(false)
    LevelTest.isAutoTest = false
end

-- 4: five girls are measured on an empty map, which is loaded anew after the fourth.
local Modes = Game.DataWrite.testType

local function Weapon(detail)
    local weapon = Game.WeaponInfo()
    weapon.Genre, weapon.Detail, weapon.Particular, weapon.Level = 2, detail, 1, 1
    return weapon
end

local function HasLivingGirl()
    local team = Game.Fight.GetLocalTeam()
    return team and #team:GetAliveMemberList() > 0
end

local function DamageTaken(run)
    local sum = 0
    for _, girl in ipairs(run.baseInfos) do sum = sum + girl.totalInjured end
    return sum
end

local function TestGirls(tour)
    local Card = Game.ItemMgr.FindCharacterCardByGDPL
    local girls = {Card(1, 2, 1, 1), Card(1, 3, 1, 1), Card(1, 4, 4, 4), Card(1, 7, 7, 4)}
    local Monster, Speed, Count = 101, 4, 1
    GirlTest.TestBegin(girls, 1, Monster, 1, Count, Speed, Card(1, 1, 1, 1),
        {Modes.simple_attack, Modes.simple_survival}, {Weapon(1), Weapon(1), Weapon(2), Weapon(3)})
    AutoTest.BuildSquad = GirlTest.InitFightData
    require('Levels.lua')[GirlTestMap] = {seconds = 220, monsterLevel = 1, rewards = {}, stars = {}}

    -- The level's clock ends with the level; each load begins one.
    local function OnStart() Game.LevelTimer.Add(0.01, 0.01, GirlTest.FixedUpdate) end
    local function OnDeath() if not HasLivingGirl() then GirlTest.DealDie() end end
    local Events, Names = Game.GlobalEvent, Game.eEventName
    Events.AddLuaEvent(Names.OnNotifyGameStart, OnStart)
    Events.AddLuaEvent(Names.OnNotifyGirlDeath, OnDeath)

    GirlTest.isAutoGirlTest = true
    tour.Check(Game.Map.Load(GirlTestMap), 'The girl test needs map ' .. GirlTestMap .. '.')
    tour.Until(function() return not GirlTest.isAutoGirlTest end, 'the end of the girl test', GirlTestSeconds)
    Events.RemoveLuaEvent(Names.OnNotifyGameStart, OnStart)
    Events.RemoveLuaEvent(Names.OnNotifyGirlDeath, OnDeath)

    for _, run in ipairs(GirlTest.result) do
        local name, seconds = run.cardData.Name, run.fightTime
        if run.type == Modes.simple_survival then
            tour.Say('Survival: the squad of %s takes %d damage in %.0f s.', name, DamageTaken(run), seconds)
        else
            tour.Say('Attack: %s deals %d damage in %.0f s.', name, run.baseInfos[0].totalDamage, seconds)
        end
    end
    tour.Say('The report is in %s.', Run.ReportPath('girl_test.txt'))
    tour.Until(IsInMenu, 'the menu')
end

local Tests = {
    [Kind.TestUI] = TestScreen,
    [Kind.TestCase] = TestCases,
    [Kind.AutoFight] = TestLevels,
    [Kind.GirlAsset] = TestGirls,
}

-- Starts the test that the command line asks for. Tour.Step goes on with it.
function AutoTest.Start(kind)
    local Perform = Tests[kind] or error('There is no automatic test of type ' .. tostring(kind) .. ', only 1 to 4.', 0)
    Run.Open = true
    if not Run.Open then error('Players\' packages have no automatic tests.', 0) end
    Run.Begin()
    Tour.Run(function(tour)
        Run.SetTestType(kind)
        Perform(tour)
        Run.SaveLog()
        Run.OnEnd(1)
        Run.Open = false
    end)
end

return AutoTest
