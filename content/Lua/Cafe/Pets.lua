-- The bowls outside, the pets that they attract, and those that the player has adopted.
local Localization, Manager, ServerStatus = Game.Localization, Game.NCafeManager, Game.ServerStatus

local Window = 'UI_PetHUD'
local NoFood, HasFood, Eaten = 1, 2, 3 -- states of a bowl
local OwnBowl = 1 -- the one that the window is about

CafePets = {}

-- Each of the player's bowls is a list: when a pet will have come, or 0; its kind and gender.
local function StateOf(bowl)
    local ready = bowl and bowl[1] or 0
    if ready == 0 then return NoFood end
    return ServerStatus.Timestamp() < ready and HasFood or Eaten
end

-- Returns how many wait to be adopted.
function CafePets.CountGuests()
    local count = 0
    for _, bowl in ipairs(CafeServer.state.bowls) do count = count + (StateOf(bowl) == Eaten and 1 or 0) end
    return count
end

-- Each bowl that has been emptied has a guest beside it.
function CafePets.ShowBowls(state)
    Manager.Pet:ShowAllPetFood()
    UI.Call(Window, 'Refresh')
    for place, bowl in ipairs(state.bowls) do
        if StateOf(bowl) == Eaten then
            local info = Manager.Pet.CreatePetInfo()
            info.tmpId, info.gender = bowl[2], bowl[3]
            Manager.Pet:InitBoxPet(info, -place, place)
        end
    end
end

function NCafePet.GetPetFoodData()
    local bowls = {}
    for place, bowl in ipairs(CafeServer.state.bowls) do bowls[place] = place * 10 + StateOf(bowl) end
    return bowls
end

local function ShowOwnPets()
    Manager.Pet:ForeachPetInfo(function(info) Manager.Pet:InitPet(info.Id, 0) end)
end

function NCafePetLogic.OnCafeItemLoaded()
    if not Manager.Data:IsInSelfCafe() then return end
    ShowOwnPets()
    CafePets.ShowBowls(CafeServer.state)
end

function NCafePetLogic.GetPetScale() return 1 end
function NCafePetLogic.GetPetNature(id) return id % 3 end
function NCafePetLogic.CheckHasCafePetFood() return StateOf(CafeServer.state.bowls[OwnBowl]) == HasFood end

function NCafePetLogic.GetPetHudText(_, _, _, _, show) show('PetHappy', 3, 0) end

-- A pet with a basket begins and lives where that stands. By itself, it only finds its way about the cafe.
function NCafeLogic.OnPetLoaded(pet)
    local agent = pet.object:Get('Engine.NavigationAgent')
    for _, room in ipairs {'Rest', 'NewDorm'} do Manager.Utils:AllowAreaMask(agent, room, true) end
    Game.Timer.Add(0.01, function() -- the basket gets its place after the pet
        local start = alive(pet) and pet:GetBirthTrans()
        if start then pet.object.position = start.position end
    end)
    pet.Speed = NCafeLogic.WalkSpeed
    pet:AiThink()
end

function NCafeLogic.OnPetThink(pet)
    pet:SetMovePos(pet:RandomWalkPoint())
    return math.random(4) == 1 and 'Corner' or 'Wander'
end

function NCafeLogic.OnNewPetThink() return 'Wander' end
function NCafeLogic.CheckPetTalk() return math.random(2) == 1 end
function NCafeLogic.NewPetTalk() return 2 end

local function Feed() CafeServer.Ask('CafeFood', '{"place": %d}', OwnBowl) end

local function Adopt()
    CafeServer.Ask('CafeAdopt', '{"place": %d, "name": "%s"}', OwnBowl, Localization.Get('cafe.petName'))
end

-- [place, id, template, gender]
S2C.commands.CafePet = function(json)
    local place, id, template, gender = table.unpack(Json.Read(json))
    local info = Manager.Pet.CreatePetInfo()
    info.Id, info.tmpId, info.gender, info.customName = id, template, gender, Localization.Get('cafe.petName')
    Manager.Data:OnUpdatePetInfo(info)
    Manager.Pet:GiveUpPet(-place)
    if Manager.InScene then Manager.Pet:InitPet(id, 0) end
end

-- By the state of the bowl: the text "cafe.bowl.NAME", and the button that shows.
local Steps = {[NoFood] = {'empty', 'feed'}, [HasFood] = {'full'}, [Eaten] = {'visitor', 'adopt'}}

UI.scripts[Window] = {
    OnOpen = function(window)
        for name, action in pairs {feed = Feed, adopt = Adopt} do
            local button = window:Child('Panel/' .. name)
            button:Child('Text'):Get('Engine.UiText').text = Localization.Get('cafe.' .. name)
            button:Get('Engine.Button').onClick:Add(action)
        end
        UI.Call(Window, 'Refresh')
        window:SetActive(not Decorate.isOpen and not CafeSteering.Girl())
    end,

    Refresh = function()
        local panel = UI.GetWindowGameObject(Window):Child('Panel')
        panel:SetActive(Manager.Data:IsInSelfCafe()) -- nobody feeds the neighbours' pets
        local text, button = table.unpack(Steps[StateOf(CafeServer.state.bowls[OwnBowl])])
        panel:Child('Text'):Get('Engine.UiText').text = Localization.Get('cafe.bowl.' .. text)
        for _, name in ipairs {'feed', 'adopt'} do panel:Child(name):SetActive(name == button) end
    end,
}

return CafePets
