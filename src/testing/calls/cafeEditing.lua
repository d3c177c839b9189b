-- How scripts decorate the cafe: copies to go back to, previews of themes, walls, and what is asked of the server.
Cafe, Scene = Game.NCafeManager, Engine.Scene
Data, Editor, Stage, Walls, Net = Cafe.Data, Cafe.Editor, Cafe.Scene, Cafe.Settings.WallTypeIds, Cafe.Net
Area = Game.NCafeAreaType

-- Returns the plants that stand somewhere.
function plants()
    local placed = {}
    for _, item in pairs(Data.Items) do
        if item.Id == 1005 and item.Room ~= 0 then placed[#placed + 1] = item end
    end
    return placed
end

return {
    screen = 'cafe',

    -- pieces
    {'desk = Data:GetPlacedItemsJustCustom({101}, Area.Cafe)[0] Editor:OnCloneItem(desk.Guid) return Editor:OnResetClone(99), Editor:OnResetClone(desk.Guid)', 'false true'},
    {'#Editor:GetClones()', '0', why = 'nobody decorates'},
    {'Stage:TouchMoveItem(0, 0) return Stage:OnObjDeltaMove(desk.Guid, 1, 0)', 'true'},
    {'#Cafe.Utils:GetSeatGirlPoints(Data:GetGuestSeat(desk.Guid * 10 + 1))', '1'},
    {'Stage:CheckGarbagePosCanSet(desk.Object, Scene.New("Garbage"))', 'true'},

    -- the preview of a theme
    {'Stage:AddYuLanItems({desk}) Stage:AddYuLanItem(desk) Stage:ChangeObjLayer(true) return Stage:RemoveYuLanItems()', '2'},
    {'Stage:RemoveAreaDiffItems(Area.Rest, {}) Stage:RemoveAreaYuLanItems(Area.Rest)'},

    -- walls
    {'curtain = Scene.New("Curtain") Stage:RegisterWallItem(Walls[0], curtain) Stage:RegisterwallsTypes(curtain, {Walls[0], Walls[1]})'},
    {'Stage:UpdateWallVisualInOutDoor(30) Stage:UnRegisterWallItem(Walls[0], curtain) Stage:UnRegisterwallsTypes(curtain, {Walls[0]})'},
    {'part = Scene.New("Picture"):Add("NCafeWallItem") part.WallType = Walls[0]'},

    -- requests
    {'Data:ReqSaveItems({desk.Guid})'},
    {'Data:ReqAddTheme(0, Area.Cafe, "mine")'},
    {'Data:TotalThemeCount()', '1', within = 5},
    {'theme = Data:GetThemes(Area.Cafe)[0] Data:ReqDelTheme(theme.Guid)'},
    {'Data:TotalThemeCount()', '0', within = 5},
    {'Net.LastReqRandomListTime > 0', 'true'},
    {'Data.EmptyTheme().Guid, #Data:GetEntrustLogs(), Data.EntrustTime', '0 0 0'},

    -- coins that fly, and what the boss says
    {'_G.CoinsCome = noting("paid") girl = Cafe.Character:GetGirl(Data.CafeRoleId, 1)'},
    {'Game.NCafeGuest.BuyCoins(false, 100, 3, girl.object, UI.GetWindowGameObject("UI_Cafe"), 0, true, "", "CoinsCome", "", -1)'},
    {'notes():match("paid")', 'paid', within = 10},
    {'Cafe.Character:StartTrain(1, 11, os.time() + 60, 60) return girl.TrainInfo.Pos', '11'},
    {'Cafe.Character:OnTrainEnd(1) return Cafe.Character:GetGirl(Data.CafeRoleId, 1).TrainInfo', 'nil'},

    {'Net.ReqBuyTheme(Data.RoleId, 1, "", {}, {}) Net.ReqBuyTheme(Data.RoleId, 1, "bought", {}, {})'},
    {'Data:TotalThemeCount()', '1', within = 5},
    {'bought = Data:GetThemes(Area.Cafe)[0] return bought.Guid > 0', 'true'},
    {'Data:ReqDelTheme(bought.Guid)'},
    {'Data:TotalThemeCount()', '0', within = 5},

    -- the player is led away while she decorates
    {'count = #plants() tour.Wait(2) tour.Tap("UI_Cafe/Buttons/decorate") Stage:OnRemoveObject(plants()[1].Guid) return count - #plants()', '1'},
    {'Lobby.GoToMenu() tour.Until(function() return Game.Map.isMain end, "the menu") Screens.Open("cafe")'},
    {'Cafe.InScene, #plants() == count', 'true true', within = 10, why = "what she hasn't saved doesn't stay"},
}
