-- The pledges: a night sky in which the player chooses a girl, and the stages of her pledge. A pledge is a promise
-- between friends, and each of its tasks is something to do together.
local Localization, Player, Scene = Game.Localization, Game.Player, Engine.Scene

local Sky, Targets = 'UI_PromiseMain', 'UI_PromiseTarget'
local SkyMap = 10
local Names = GirlCommon.Names
local TasksOfStage, LastStage = 3, 6

-- The progress lies in the player's task values: a group for each girl.
local Group, StageTask, RewardTask = 900, 1, 100
local Open, Waiting, Over = 0, 1, 2

local function Get(girl, id) return Player.GetTask(Group + girl, id) end
local function Set(girl, id, value) Player.SetTask(Group + girl, id, value) end
local function IdOf(stage, task) return stage * 10 + task end

GirlPromise = {}

function GirlPromise.GetGirlPromiseStage(girl) return Get(girl, StageTask) end
function GirlPromise.IsGirlOpen() return true end -- each girl in the sky
function GirlPromise.IsGirlActivation(girl) return Get(girl, StageTask) > 0 end
function GirlPromise.IsCostItemSatisfyingConditions() return true end -- it costs nothing
function GirlPromise.IsStageRewardHasGet(girl, stage) return Get(girl, RewardTask + stage) == 1 end

function GirlPromise.IsStageAllTaskUnlock(girl, stage)
    for task = 1, TasksOfStage do
        if Get(girl, IdOf(stage, task)) ~= Over then return false end
    end
    return true
end

function GirlPromise.GetTaskContent(_, stage, task)
    return Localization.Get('pledge.task.' .. (stage + task - 2) % 6 + 1)
end

function GirlPromise.GetTaskStep(girl, stage, task)
    return Localization.Get('pledge.step'):format(Get(girl, IdOf(stage, task)) == Open and 0 or 1)
end

function GirlPromise.GetTaskGDPL() end -- friends need no reward

function GirlPromise.SetBack(isShown)
    local window = UI.GetWindowGameObject(Targets)
    if window then window:Child('Panel/Header/Back'):SetActive(isShown) end
end

function GirlPromise.PlayPlot(_, done) done() end

function GirlPromise.CallPromiseStepUpGirl(girl)
    local stage = Get(girl, StageTask)
    Set(girl, RewardTask + stage, 1)
    if stage < LastStage then Set(girl, StageTask, stage + 1) end
end

local function Write(window, part, text) window:Child(part):Get('Engine.UiText').text = text end

local function NameOf(girl) return Localization.Get('_GirlInfo.' .. Names[girl] .. '.Name') end

-- The sky

local pledges = {} -- the stories of those that have begun, for the tour
local girl = 0     -- whose pledge is shown

local eye          -- the camera of the sky

local function Camera() return eye:Get('Game.PromiseCamera') end

-- Tells what can be done: with the girl who is near, or with all of them.
local function Describe(near)
    local window = UI.GetWindowGameObject(Sky)
    if not window then return end
    local stage = near and Get(near, StageTask) or 0
    local hint = near and (stage > 0 and 'pledge.goon' or 'pledge.begin') or 'pledge.hint'
    local isKept = near and GirlPromise.IsStageRewardHasGet(near, LastStage)
    Write(window, 'Bar/Info', not near and Localization.Get('pledge.who')
        or stage == 0 and Localization.Get('pledge.new'):format(NameOf(near))
        or isKept and Localization.Get('pledge.kept'):format(NameOf(near))
        or Localization.Get('pledge.stage'):format(NameOf(near), stage, LastStage))
    Write(window, 'Bar/Hint', Localization.Get(hint))
end

local function ShowNames(isShown)
    for _, friend in pairs(Camera().listGirlInSky) do friend.girlObj:Child('Name'):SetActive(isShown) end
end

local function OpenTargets(id)
    girl = id
    UI.Close(Sky)
    ShowNames(false) -- the stars remain
    eye:SetActive(false)
    UI.Open(Targets)
end

UI.scripts[Sky] = {
    OnBack = function() Lobby.GoToMenu() end,

    OnOpen = function(window)
        window:Child('Header/Title'):Get('Engine.UiText').text = Localization.Get('screen.pledge')
        -- The line's bright part stays behind its end.
        for _, friend in pairs(Camera().listGirlInSky) do
            friend.line.material1:GetTexture('_MainTex').wrap = Engine.TextureWrap.Clamp
            Write(friend.girlObj, 'Name/Text', NameOf(friend.girlID))
        end
        ShowNames(true)
        Describe(Camera().viewState == Game.ViewState.Near and girl or nil)
    end,

    ClickIcon = function(id) girl = id end,
    ShowTip = function() Describe(girl ~= 0 and girl or nil) end,
    HideTips = function() Describe(nil) end,

    SetGirlNow = function(id) girl = id end,

    PromiseNewGirl = function(story)
        pledges[#pledges + 1] = story
        Set(girl, StageTask, 1)
        UI.Close(Sky)
        UI.Open('UI_Cartoon', story, function() OpenTargets(girl) end)
    end,

    ClickBigImage = function(id)
        if GirlPromise.IsGirlActivation(id) then OpenTargets(id) end
    end,
}

-- The tasks

local function Control() return UI.GetWindowGameObject(Targets):Get('Game.PromiseTargetControl') end

-- Returns what stands for a task.
local function TaskObject(task)
    local control = Control()
    local card = ({control.promiseCard1, nil, nil, control.promiseCard2})[control.stageIndexNow]
    if card then return card.cardPart[task - 1].starObj end
    return control.promiseDot.stageNow.dots[task - 1].dotObj
end

-- Tells what to do next.
local function ShowHint()
    local stage, hint = GirlPromise.GetGirlPromiseStage(girl), 'pledge.tasks'
    for task = 1, TasksOfStage do
        if Get(girl, IdOf(stage, task)) == Waiting then hint = 'pledge.light' end
    end
    if GirlPromise.IsStageRewardHasGet(girl, LastStage) then hint = 'pledge.kept' end
    Write(UI.GetWindowGameObject(Targets), 'Panel/Hint/Text', Localization.Get(hint):format(NameOf(girl)))
end

local function ShowStage()
    local stage = GirlPromise.GetGirlPromiseStage(girl)
    local control = Control()
    control:SetStageIndex(girl, stage)
    local panel = UI.GetWindowGameObject(Targets):Child('Panel')
    Write(panel, 'Header/Title', Localization.Get('pledge.stage'):format(NameOf(girl), stage, LastStage))
    ShowHint()
    for task = 1, TasksOfStage do
        Write(TaskObject(task), 'Name/Text', GirlPromise.GetTaskContent(girl, stage, task))
    end
end

local function SetState(task, state)
    local control = Control()
    control:SetTipActive(false)
    Set(girl, IdOf(control.stageIndexNow, task), state)
    ShowHint()
end

UI.scripts[Targets] = {
    OnBack = function()
        UI.Close(Targets)
        eye:SetActive(true)
        UI.Open(Sky)
    end,

    OnOpen = function(window)
        local header = window:Child('Panel/Header')
        header:Child('Back'):Get('Engine.Button').onClick:Add(Screens.Back)
        for _, name in ipairs {'Go', 'OK', 'Close'} do
            local button = Control().Tips:Child('Board/' .. name .. '/Text')
            button:Get('Engine.UiText').text = Localization.Get('pledge.' .. name:lower())
        end
        ShowStage()
    end,

    OneTaskState = function(stage, task) return Get(girl, IdOf(stage, task)) end,
    OneFragmentState = function(stage, task) return Get(girl, IdOf(stage, task)) == Over and 1 or 0 end,

    ClickTipGo = function(task)
        SetState(task, Waiting)
        Control():RefreashUI()
    end,

    ClickTipOK = function(task)
        local control = Control()
        SetState(task, Over)
        control:CompleteOneTask(girl, control.stageIndexNow, task)
        Game.Timer.Add(1.1, function()
            if UI.IsOpen(Targets) then control:RefreashUI() end
        end)
    end,

    Go2NextStage = function()
        GirlPromise.CallPromiseStepUpGirl(girl)
        ShowStage()
        if not GirlPromise.IsStageRewardHasGet(girl, LastStage) then return end
        Game.MessageBox.Dialog(Localization.Get('screen.pledge'), Localization.Get('pledge.kept'):format(NameOf(girl)),
            Localization.Get('ui.UI_MessageBox.ok'), function() end)
    end,
}

return {
    order = 22,
    map = SkyMap,

    Open = function()
        eye = Scene.Find('Eye')
        UI.Open(Sky)
        local girls = {}
        for _, friend in pairs(Camera().listGirlInSky) do girls[#girls + 1] = friend.girlID end
        Game.GlobalEvent.DispatchLuaEvent(Game.eEventName.OnRecivePromiseOpenList, {girls})
    end,

    Tour = function(tour)
        local Last = 3 -- the girl whose pledge begins
        tour.Until(function() return eye and not Camera().bInit end, 'the sky')
        local sky = Camera()
        local function Girl() return sky:GetGirlByID(Last) end
        local function IsNear() return sky.viewState == Game.ViewState.Near end

        tour.Wait(0.5)
        tour.Picture()
        tour.Drag(sky:GetGirlByID(2).girlObj, {-100, 0})
        tour.Wait(1)
        tour.Tap(Girl().girlObj)
        tour.Until(IsNear, 'the flight to the girl')
        tour.Wait(1.5)
        tour.Picture('near')

        local isNew = not GirlPromise.IsGirlActivation(Last)
        tour.Tap(Girl().girlObj, isNew and 1.5 or 0.1)
        if isNew then
            tour.Wait(2)
            tour.Picture('story')
            tour.Tap('UI_Cartoon/UiRoot/PnlSkip/BtnSkip')
        end
        tour.Until(function() return UI.IsOpen(Targets) end, 'the tasks')
        if isNew then tour.Check(pledges[1]:find('03'), 'The story of the pledge is that of another girl.') end

        local control = Control()
        local first = control.stageIndexNow
        if first == LastStage then return end -- an earlier tour has come that far
        tour.Until(function() return not control.promiseTranslateControl.isPlaying end, 'the first stage')
        for task = 1, TasksOfStage do
            for _, name in ipairs {'Go', 'OK'} do
                tour.Tap(TaskObject(task))
                if task == 1 then tour.Picture(name:lower()) end
                tour.Tap(control.Tips:Child('Board/' .. name))
            end
            tour.Wait(1.2)
        end
        tour.Until(function() return control.stageIndexNow == first + 1 end, 'the second stage')
        tour.Wait(1)
        tour.Picture('dots')

        tour.Key('Escape')
        tour.Until(function() return UI.IsOpen(Sky) end, 'the sky again')
        tour.Key('Escape')
        tour.UntilMain()
    end,
}
