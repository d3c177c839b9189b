-- Visits to other players' cafes, and the tasks that are entrusted there.
local Manager, Net = Game.NCafeManager, Game.NCafeNetController

CafeVisit = {}

local CleaningTask = 1

local shown -- the owner of the cafe whose scene stands
local hasTask = false

function CafeVisit.HasTask() return hasTask end

-- Shows the next of the neighbours' cafes.
function CafeVisit.Next()
    local neighbours = Manager.Data:GetRandomList()
    for i = 0, #neighbours - 1 do
        local next = neighbours[(i + 1) % #neighbours]
        if neighbours[i] == Manager.Data.CafeRoleId then return Net.ReqOtherHouseInfo(next) end
    end
    if #neighbours > 0 then Net.ReqOtherHouseInfo(neighbours[0]) end
end

function CafeVisit.GoHome() Net.ReqHouseInfo(Manager.Data.RoleId) end

-- Returns true if the scene is that of the own cafe. The data may have changed before.
function CafeVisit.IsHome() return shown == Manager.Data.RoleId end

-- The own house has been loaded while a cafe is shown.
function CafeLogic.BackToHome()
    if not CafeVisit.IsHome() then Game.Map.Load(Manager.CafeMapId) end
end

-- Puts up the marker of a task, to which the player steers her girl.
function CafeVisit.StartTask()
    Manager.Data:AddEntrustTask(CleaningTask, Game.ServerStatus.Timestamp())
    Manager.Character:ShowTaskGuider(Manager.Character:LoadTaskTarget(CleaningTask))
    hasTask = true
end

function CafeLogic.CompleteEntrustTask()
    Manager.Data:CompleteEntrustTask(CleaningTask)
    Manager.Character:HideTaskItem()
    hasTask = false
    Game.MessageBox.Simple(Game.Localization.Get('cafe.taskDone'))
end

function CafeVisit.OnEntered()
    shown = Manager.Data.CafeRoleId
    if not CafeVisit.IsHome() then CafeVisit.StartTask() end
end

return CafeVisit
