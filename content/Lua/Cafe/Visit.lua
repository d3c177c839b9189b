-- Visits to other players' cafes, and the tasks that are entrusted there.
local Manager, Net = Game.NCafeManager, Game.NCafeNetController

CafeVisit = {}

local CleaningTask = 1

-- Shows the next of the neighbours' cafes.
function CafeVisit.Next()
    local neighbours, shown = Manager.Data:GetRandomList(), Manager.Data.CafeRoleId
    for i = 0, #neighbours - 1 do
        local next = neighbours[(i + 1) % #neighbours]
        if neighbours[i] == shown then return Net.ReqOtherHouseInfo(next) end
    end
    if #neighbours > 0 then Net.ReqOtherHouseInfo(neighbours[0]) end
end

function CafeVisit.GoHome() Net.ReqHouseInfo(Manager.Data.RoleId()) end

-- The own house has been loaded over a shown cafe.
function CafeLogic.BackToHome()
    if not Manager.Data:IsInSelfCafe() then return end
    if CafeVisit.isAway then Game.Map.Load(Manager.CafeMapId) end
end

-- Puts up the marker of a task, which the player's girl has to be steered to.
function CafeVisit.StartTask()
    Manager.Data:AddEntrustTask(CleaningTask, Game.ServerStatus.Timestamp())
    Manager.Character:ShowTaskGuider(Manager.Character:LoadTaskTarget(CleaningTask))
end

function CafeLogic.CompleteEntrustTask()
    Manager.Data:CompleteEntrustTask(CleaningTask)
    Manager.Character:HideTaskItem()
end

return CafeVisit
