-- Plays what happens in the cafe besides the decoration, as a person does.
local Manager = Game.NCafeManager

local function SwitchOffLamp(tour)
    local Kind, lamp = 1007, nil
    for _, piece in pairs(Manager.Data:GetAreaItems(Game.NCafeAreaType.Cafe)) do
        if piece.Id == Kind then lamp = piece end
    end
    tour.Tap(lamp.Pool.Obj)
    tour.Check(lamp.State ~= 0, 'The lamp is still on.')
end

local function SeatedGuest()
    local seated
    Manager.Character:ForeachGuest(function(guest) seated = seated or guest.Seat and guest end)
    return seated
end

-- A customer comes, is served, pays and goes.
local function ServeCustomer(tour)
    local before = Game.Player.me.gold
    tour.Until(SeatedGuest, 'a customer with a seat', 120)
    tour.Until(function() return CafeCustomers.IsDrinking() end, 'a served customer', 120)
    tour.Wait(1)
    tour.Picture('guest')
    tour.Until(function() return Game.Player.me.gold > before end, 'a payment', 120)
    tour.Wait(5.2)
    tour.Picture('coins')
    tour.Until(function() return CafePurse.Shown() == Game.Player.me.gold end, 'the coins to arrive')
end

local function Girls(area)
    local count = 0
    for _, entry in ipairs(CafeServer.state.girls) do count = count + (entry[1] == area and 1 or 0) end
    return count
end

-- The girl of the rest room moves to the cafe, there and back, and one of the cafe trains.
local function AssignGirls(tour)
    local function Tap(place) tour.Tap('UI_Girlassign/' .. place) end
    tour.Tap('UI_Cafe/Buttons/girls')
    Tap('caferoom/Scroll/grid/Item (22)')
    Tap('rest/Scroll/grid/Item (31)')
    tour.Until(function() return Girls(1) == 2 end, 'a second girl in the cafe')
    tour.Drag('UI_Girlassign/girl/Scroll/grid/Girl (2)', {320, 412}, 0.5)
    tour.Until(function() return Girls(1) == 1 and Girls(2) == 1 end, 'a girl who was dragged to the rest room')
    Tap('caferoom/Scroll/grid/Item (22)')
    Tap('girl/Scroll/grid/Girl (2)')
    tour.Until(function() return Girls(1) == 2 end, 'a girl who was chosen from the list')
    tour.Picture('girls')
    tour.Tap('UI_Girlassign/Training/Train1')
    tour.Until(function() return #CafeServer.state.training == 1 end, 'a training')
    tour.Tap('UI_Girlassign/Header/Back')
end

local function ShowOutside(tour)
    tour.Tap('UI_Cafe/Header/Areas/garden')
    tour.Wait(4)
    tour.Picture('outside')
end

-- Food attracts a pet, which comes to live in the cafe.
local function AdoptPet(tour)
    tour.Tap('UI_PetHUD/Panel/feed')
    tour.Until(function() return Manager.Pet:GetPetAreaId(-1) >= 0 end, 'a pet at the bowl', 60)
    tour.Wait(1)
    tour.Picture('pet')
    tour.Tap('UI_PetHUD/Panel/adopt')
    tour.Until(function() return Manager.Pet:GetPetInfo(1) end, 'the adoption')
    tour.Wait(1)
    tour.Picture('adopted')
end

-- The cafe moves to the beach.
local function ChangeView(tour)
    local Beach = 1000
    tour.Tap('UI_Cafe/Buttons/decorate')
    tour.Tap('UI_CafeEditor/List/Pieces/Piece' .. Beach)
    tour.Tap('UI_CafeEditor/Buttons/save')
    tour.Wait(1)
    tour.Check(Manager.Data:GetOutDoorItem().Id == Beach, 'The cafe is not at the beach.')
    tour.Picture('beach')
end

-- The player walks about with her girl. A wall or a sofa may be before her, but not behind her as well.
local function Steer(tour)
    tour.Tap('UI_Cafe/Buttons/steer')
    local girl = CafeSteering.Girl().object
    local function Walk(upwards)
        local startX, startZ = girl.position.x, girl.position.z
        tour.Drag('UI_NCafeGirlControl/Joystick/Move/Bg', {0, upwards}, 3)
        local wayX, wayZ = girl.position.x - startX, girl.position.z - startZ
        return math.sqrt(wayX ^ 2 + wayZ ^ 2) > 1
    end
    tour.Check(Walk(80) or Walk(-80), 'The girl has not walked.')
    tour.Picture('steered')
    tour.Tap('UI_NCafeGirlControl/Stop')
    tour.Wait(2)
end

-- To a neighbour, and home again.
local function Visit(tour)
    local function IsIn(own) return Manager.InScene and UI.IsOpen('UI_Cafe') and Manager.Data:IsInSelfCafe() == own end
    tour.Tap('UI_Cafe/Buttons/visit')
    tour.Until(function() return IsIn(false) end, "the neighbour's cafe")
    tour.Wait(2)
    tour.Picture('visit')
    tour.Tap('UI_Cafe/Buttons/home')
    tour.Until(function() return IsIn(true) end, 'the own cafe')
    tour.Wait(2)
    tour.Picture('home')
end

return function(tour)
    SwitchOffLamp(tour)
    ServeCustomer(tour)
    AssignGirls(tour)
    ShowOutside(tour)
    AdoptPet(tour)
    ChangeView(tour)
    Steer(tour)
    Visit(tour)
end
