-- What the cafe's scripts ask of its rules, tables and records.
Cafe = Game.NCafeManager
Rules, Settings, Data, Scene, Path = Cafe.Utils, Cafe.Settings, Cafe.Data, Cafe.Scene, Cafe.Path
Area = Game.NCafeAreaType
Vec3 = Engine.Vec3

function at(cell) return words(cell.x) .. ',' .. words(cell.y) end
function first(type) return Data:GetItemsByType(type)[0] end
function names(list) return join(list, 'Id') end
function new(class, fields)
    local message = gsproto[class]()
    for name, value in pairs(fields or {}) do message[name] = value end
    return message
end

return {
    screen = 'cafe',

    -- rules
    {'at(Rules:BataiGridPos()), at(Rules:EnterDoorGridPos()), at(Rules:MakeCoffeeGridPos())', '37,12 13,1 43,16'},
    {'Rules:GetLanguageByArea(Area.Cafe), Rules:GetLanguageByArea(Area.Rest)', 'Cafe Rest room'},
    {'Rules:MaxAreaItemCount(1, Area.Cafe), Rules:MaxAreaItemCount(2, Area.Cafe)', '20 30'},
    {'Rules:IsOpenRest(1), Rules:IsOpenDrom(1), Rules:IsOpenShop(1), Rules:OpenTrainCount(1)', 'true true true 3'},
    {'Rules:IsOpenGirlMission(1), Rules:IsOpenRandomMission(1)', 'false false'},
    {'Data:IsShopOpen(), Data:IsGirlMissionOpen(), Data:IsRandomMissionOpen()', 'true false false'},
    {'Rules:RandomPick({}), Rules:RandomPick({4, 4}), Rules:StringReverse("cafe")', '0 4 efac'},
    {'Rules:IsOperatingCamera(), Rules:GetAreaTypeEditor(Area.Cafe) == Area.CafeEditor', 'false true'},
    {'local base, added = Rules:CalcGuestProb(1) return base, added > 0', '10 true', why = 'furniture attracts him'},
    {'Rules:CheckEventCD(first(101).Guid)', 'true'},
    {'select(4, Rules:GirlControlItemInteraction(first(101)))', '1', why = 'nothing happens there'},
    {'local point, position = Rules:GetItemPointNearestGrid(first(101).Guid, "girl_1") return at(position)', '-4.35,0.01'},

    -- settings
    {'Settings:GuestTypeCount(), Settings.MaxCafeLevel, #Settings:GetItemTypeInfo(101)', '2 3 1'},
    {'Settings:GetItemTypeInfo(Area.Cafe, 101).Name, Settings:GetItemTypeInfo(Area.Cafe, 1)', 'cafe.furniture nil'},
    {'Settings:GetSuitByItemId(1002).Id, Settings:GetSuitByItemId(1001), Settings:SuitTemplate(1).AddScore', '1 nil 10'},
    {'Settings:GetVisitAward(1).Point, Settings:GetVisitAward(77)', '10 nil'},
    {'Settings:ForeachHUDTemplate(function(hud) note(hud.Type) end) return notes():match("%w+, %w+")', 'Tasty, GirlTalk1'},
    {'Settings:ScenePointConfig("Batai").ItemType', '58'},
    {'Settings:GirlEventCd(Data.CafeRoleId, 1), Settings:GirlEventCd(0, 1)', '60 0'},

    -- furniture
    {'placed = #Data:GetAllItemsWithRestCheck() return placed < Data:GetCustomItemCount(), placed > Data:AreaItemCount(Area.Cafe)', 'true true'},
    {'Data:GetScore() == Data:GetAreaScore(Area.Cafe) + Data:GetAreaScore(Area.Rest)', 'true'},
    {'names(Data:GetTopxItemsByType(101, 2)), #Data:GetTopxItemsByTypes({101, 102, 103}, 3)', '1001 1001 3'},
    {'Data:GetPlacedItemsJustCustom({101}, Area.Cafe)[0].Room == Area.Cafe, #Data:GetPlacedItemsJustCustom({101}, Area.Rest)', 'true 0'},
    {'Data:IsHaveNewItem({101}, Area.Cafe), Data:IsHaveNewItem({2}, Area.Cafe)', 'true false'},

    -- themes
    {'Data:OnUpdateTheme(new("decorationTheme", {themeId = 5, name = "mine"})) return Data:TotalThemeCount()', '1'},
    {'Rules:IsCustomTheme(Data:GetTheme(5)), Rules:GetThemeScore(5), Rules:GetThemeScore(99)', 'true 0 0'},
    {'Data:RemoveTheme(5) return Data:TotalThemeCount(), Data:GetTheme(5)', '0 nil'},

    -- customers, seats, coffee
    {'Data:AddGuestWight(1, 0.5) return Data:GetGuestWeight(1), Data:GetGuestWeight(2)', '0.5 -1'},
    {'Data:ForeachGuestWeight(noting("weight")) Data:ClearGuestWight() return notes(), Data:GetGuestWeight(1)', 'weight 1 0.5 -1'},
    {'Data:ClearGuestQueue() Data:AddGuest2Queue(1, 70, 5) Data:ForeachGuestQueue(function(guest) note(guest.Guid, guest.Id) end) return Data:GuestQueueCount(), notes()', '1 70 1'},
    {'seats = Data:GetSeatCount() return seats > 0, Data:CalcAreaSeatCount() == seats', 'true true'},
    {'local seat Data:ForeachSeat(function(each) seat = each end) Data:DeleteSeat(seat.Guid) return seats - Data:GetSeatCount(), Data:GetGuestSeat(seat.Guid)', '1 nil'},
    {'Data:AddCoffeeItems(2, 3, 20) Data:ForeachCoffeeItem(function(coffee) note(coffee.coffeetype, coffee.count) end) return notes()', '1 10, 2 10, 2 3'},
    {'Data:GetCoffee(2).time, Data:GetCoffee(9), #Data:GetAllCoffeeItems()', '20 nil 3'},

    -- visits and tasks
    {'Data:AreaGirlCount(Area.Cafe), Data:ForeachAreaGirl(Area.Cafe, noting("girl")), notes()', '1 nil girl 1'},
    {'Data:AddEntrustTask(3, 100) return Data:GetEntrustTask(Data.CafeRoleId).missionId', '3'},
    {'Data:CompleteEntrustTask(3) return Data:GetEntrustTask(Data.CafeRoleId).missionId, Data:GetEntrustTask(1)', '0 nil'},
    {'#Data:GetVisitedInfoList(), Data:GetVisitedInfo(3), Data:GetEntrustNum()', '0 nil 0'},

    -- paths
    {'at(Path:WorldPos2GridPos(Area.Cafe, Rules:BataiPos()))', '37,12'},
    {'local bent = Path.SimplePath({Vec3(0, 0, 0), Vec3(1, 0, 0), Vec3(2, 0, 0), Vec3(2, 0, 1)}) return #bent, at(bent[1])', '3 2,0'},

    -- the scene
    {'Parts = Engine.Scene.New("Parts") env = Parts:Add("CafeHouseSunShafesManager") env.dirLight = Parts env:SetOutdoorEnv() return Parts.position.x', '13.5'},
    {'env:CafeRoomChange({true}) return Parts.position.x', '0.3'},
    {'special = Parts:Add("NCafeSpecialObj") special:CustomInit(Area.Rest) return special.Area', '2'},
    {'line = Parts:Add("FixedScale") line.Thickness = 9 return line.Thickness', '0.3'},
    {'Scene:OnOpenFullscreenUi() Scene:OnCloseFullscreenUi() return Scene:IsAddObj()', 'false'},
    {'Scene:MarkPoint("Batai")'},

    {'house = Game.NCafePlayerHouseInfo() house:UpdateVisitedInfo(5, 1, 2, "Mia", 10, 3) house:UpdateVisitedInfo(5, 1, 2, "Lea", 11, 3) return #house.VisitedList', '1'},
}
