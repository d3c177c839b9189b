-- The cafe's girls, its boss and pets, what they carry, and the camera that looks at them.
Cafe, Vec3 = Game.NCafeManager, Engine.Vec3
Ai, People, Pets, Hud, Camera = Cafe.Ai, Cafe.Character, Cafe.Pet, Cafe.Hud, Cafe.Camera
Area = Game.NCafeAreaType

function me() return Cafe.Data.CafeRoleId end
function at(place) return words(place.x, place.y, place.z) end

function spend(gold)
    Game.Utils.CreateCoin('NCafe/AttachItems/BuyCoin.prefab', girl.object, gold, UI.GetWindowGameObject('UI_Cafe'), -1)
end

function speaks()
    for remark = 1, 3 do
        if Hud:HasHudType(girl.Guid, 'GirlTalk' .. remark) then return true end
    end
    return false
end

function coins()
    local count = 0
    for _, coin in ipairs(Engine.Scene.Find('CoinParent'):Children()) do count = count + (coin:IsActive() and 1 or 0) end
    return count
end

return {
    screen = 'cafe',

    -- girls
    {'girl = People:GetGirl(me(), 1) return girl.Guid == People:GetGirlGuid(me(), 1)', 'true', within = 5},
    {'Hud:OnCharacterRemoved(girl.Guid) NCafeLogic.StartTalk(girl.Guid) return speaks()', 'true'},
    {'speaks()', 'false', within = 4, why = 'a remark stays for a moment'},
    {'join(Ai:GetCafeGirl()), Ai:GetGirlBusyValue(1), Ai:GetAllAvgEatTime(), Ai.IsNull(nil), Ai.IsNull(girl)', '1 0 0 true false'},
    {'#People:GetVisitGirls(), People:GetVisitGirlName(77)', '0 '},
    {'place = girl.object.position People:ForceSetGirlToArea(girl, Area.Rest) return girl.object.position == place', 'false'},
    {'girl:ChangeAnimatorCondition("Walk", true) girl:ChangeAnimatorCondition("Speed", 0.5) return girl:GetGirlMove()', '0.5'},
    {'girl:BackToIdle() return girl:IsBreakable()', 'false'},
    {'girl:SetBeelinePos(Vec3(1, 2, 3)) return at(girl.BeelinePos)', '1 2 3'},
    {'girl:SetCleanWallIndex(2) return girl:GetCleanWallIndex()', '2'},
    {'People:OnTrainEnd(1)'},

    -- what she carries
    {'girl:AttachItem("HandR", "GirlIAGreen") return girl:GetAttch("GirlIAGreen"):Parent().name', 'HandR'},
    {'girl:ChangeAttachSocket("HandL,GirlIAGreen") return girl:GetAttch("GirlIAGreen"):Parent().name', 'HandL'},
    {'girl:ChangeAttachSocket1("HandR", "GirlIAGreen") return girl:GetAttch("GirlIAGreen"):Parent().name', 'HandR'},
    {'girl:HideAttachs("GirlIAGreen") return girl:GetAttch("GirlIAGreen"):IsActive()', 'false'},
    {'girl:RemoveAttachs("GirlIAGreen") return girl:GetAttch("GirlIAGreen")', 'nil', logs = '获得附加物出错GirlIAGreen'},

    -- the boss and marks
    {'People:IsCafeBossOpen(), People:LoadBoss(), People:UpdateBossShopHUD()', 'false nil', why = 'he comes with the first star'},
    {'People:LoadBirthdayPresent(1) People:HideTaskItem()'},
    {'Hud:AttachVigor(girl.Guid, "Tired").object.name', 'Tired'},
    {'Hud:Deattach(girl.Guid, "Tired") return Hud:AttachEventIcon(girl.Guid, "Music")', 'nil', logs = 'must have NCafeHUDEventIcon'},

    -- pets
    {'info = Pets.CreatePetInfo() info.Id, info.tmpId = 5, 1 Cafe.Data:OnUpdatePetInfo(info) return #Pets:GetAllPetInfo(), Pets:GetPetNature(5)', '1 2'},
    {'Pets:InitBoxPet(info, -3, 3) Pets:AdoptPet(-3, 5) return Pets:GetPetAreaId(5), Pets:GetPetAreaId(-3)', '1 -1'},
    {'pet = Pets.PetList[5] pet:SetPetAIState("S_Idle") pet:PetThink() return pet.State', 'S_Idle'},
    {'Pets:HidePet(5, 1) Pets:GiveUpPetOwned(5) return Pets:GetPetAreaId(5), #Pets:GetAllPetInfo()', '-1 0'},
    {'Pets:ShowAllPetFood() food = Pets:GetFoodByPos(1) return food.foodState', '1'},
    {'food:AddHUDFollow(UI.GetWindowGameObject("UI_Cafe"):Child(0):Get(Engine.UiRect)) food:HideHUDFollow() return food.HideStateRect', 'true'},
    {'food:RemoveHUDFollow() return food.StateRect', 'nil'},

    -- the camera
    {'Camera:EnableMainCamera(false) Camera:EnableMainCamera(true)'},
    {'Camera:EnterLookAtMode(girl.object, 10, 0.2, 4, noting("there"))'},
    {'notes()', 'there', within = 2},
    {'Camera:ExitLookAtMode(noting("back"))'},
    {'notes()', 'back', within = 3},

    -- the boss, who comes with the first star
    {'Game.Player.CallServer("LevelEnd", [[{"level": 1, "stars": 3, "coins": 0}]])'},
    {'People:IsCafeBossOpen()', 'true', within = 5},
    {'boss = People:LoadBoss() boss:StarThink() boss:Thinking() People:UpdateBossShopHUD() return boss.object:IsActive()', 'true'},

    -- coins
    {'girl = People:GetGirl(me(), 1) spend(1499) return coins()', '0', why = 'that is too little to be seen'},
    {'spend(45000) return coins()', '20'},
    {'coins()', '0', within = 10},
    {'paid = CoffeeCommon.MinusCacheGold CoffeeCommon.MinusCacheGold = noting("paid")'},
    {'place = girl.object.position Game.NCafeGuest.GenerateCoins(false, 90, 3, Vec3(place.x, place.y + 0.5, place.z), 60, false)'},
    {'coin = Engine.Scene.Find("CoinParent/CoffeeCoin") return notes()', ''},
    {'tour.Tap(coin) tour.Wait(1.5) CoffeeCommon.MinusCacheGold = paid return notes()', 'paid 30, paid 30, paid 30', why = 'a touch collects them all'},
}
