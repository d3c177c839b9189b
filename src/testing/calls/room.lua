-- The girls' rooms: what is in them, how it is moved, themes, and requests about the house.
House, Rooms = Game.HouseManager, Game.RoomDiyManager.Instance
Tasks = Rooms.diyTask

function me() return Game.Player.me.id end

function slip()
    local object = Engine.Scene.New('Slip')
    object:SetParent(UI.GetWindowGameObject('UI_RoomDiy'))
    return object:Add('Engine.UiRect'), object:Add('Game.UI_RoomDiyAnimation')
end

return {
    screen = 'room',
    {'Rooms.RoomId, Rooms.IsValid, Rooms.RoleId == me()', '3 true true', within = 5},
    {'Rooms:GetRoomIdByGirlId(7), Rooms:GetRoomIdByGirlId(3)', '7 3'},
    {'Rooms:IsCompetitionRoom(7), Rooms:IsCompetitionRoom(1), Rooms.bCompetitionRoom', 'true false false'},

    -- pieces
    {'join(Rooms:GetObjIdsByType(101)), Rooms:HasGotObj(2001), Rooms:HasGotObj(9999)', '2001 true false'},
    {'bed = Tasks:GetObjInfoByTemplateID(2001) return Tasks:HaveGot(2001), Tasks:GetObjCount(2001), Tasks:GetRoomObjCount(3, 2001), Tasks:SearchObjInRoom(2001)', 'true 3 1 true'},
    {'Rooms:GetObjSize(bed.ObjId), Rooms:GetObjUsedSize(bed.ObjId), Tasks:HasNewObj()', '0 0 false'},

    -- decorating
    {'Rooms:SetRoomStatus(Game.RoomDiyStatus.EditorMode) return Rooms:OnDiyObjSelected(bed.ObjId), Rooms:IsSelectedObjPosValid()', 'true true'},
    {'Rooms:DOPunchObj(bed.ObjId) Rooms:SetPathGridShow() return Rooms:GetIsDraging()', 'false'},
    {'Rooms.roomEditor:OnResetCloneObj(99), Rooms.roomEditor:GetRoomObjCount()', 'false 6'},
    {'Rooms:SetRoomStatus(Game.RoomDiyStatus.NormalMode)', 'true'},

    -- themes
    {'Rooms:RequestAddTheme("mine")', 'true'},
    {'Rooms.ThemeID > 0', 'true', within = 5},
    {'theme = Rooms.ThemeID return Rooms:IsThemeUsed(theme), Rooms:GetThemeData(theme).name, Rooms:GetThemeTemplateID(theme), Rooms:HasTheme(0)', 'true mine 0 true'},
    {'Rooms:RequestChangeTheme(), Rooms:RequestDeleteTheme(theme)', 'true true'},
    {'#House.GetAllThemeInfo(me())', '0', within = 5},
    {'Rooms:ResetThemeId() return Rooms.ThemeID', '0'},

    -- requests
    {'#House.GetAllFurnitureInfo(me()) > 0, #House.GetAllroomInfo(me()), #House.GetAllroomInfo(1)', 'true 2 0'},
    {'House.GetProto_AddFornituresReq(), House.GetProto_AddThemeReq(), House.GetProto_UpdateHouseReq()', 'gsproto.AddFornituresReq gsproto.AddDecorationThemeReq gsproto.UpdateHouseReq'},

    -- the own house after another one
    {'Tasks:RecordMyData() Tasks:ResetMyData() return #Tasks:GetRoomObjs()', '6'},
    {'Rooms:ReloadDiyCfg() return Rooms:EnterMyFirstRoom(noting("there")), notes()', 'false there', why = 'it is shown already'},
    {'Rooms:ChangeRoom(House.GetAllroomInfo(me())[1].roomId, noting("entered"))', 'true'},
    {'notes()', 'entered', within = 3},
{'Rooms:EnterMyFirstRoom(noting("entered"))', 'true'},
    {'Rooms.RoomId', '3', within = 3},

    -- themes that are bought
    {'before = #House.GetAllFurnitureInfo(me()) House.ClickBuyThemeReq(me(), 1, "", {}, {}) House.ClickBuyThemeReq(me(), 1, "bought", {"2001|1|3|2|4|90", "5|1|3"}, {2001})'},
    {'#House.GetAllThemeInfo(me()), #House.GetAllFurnitureInfo(me()) - before', '1 1', within = 5},
    {'bought = House.GetAllThemeInfo(me())[0] return bought.name, bought.newGenerate, bought:poses(0).rotate', 'bought false 90'},
    {'House.ClickDelThemeReq(me(), bought.themeId)'},
    {'#House.GetAllThemeInfo(me())', '0', within = 5},

    -- what slides and moves
    {'strip, slide = slip() strip.anchoredPosition = Engine.Vec2(0, 0) slide:DoAnimation(strip, 0, -100, 0.2, noting("down"))'},
    {'notes()', 'down', within = 1},
    {'strip.anchoredPosition.y, strip.object:Get("Engine.CanvasGroup").alpha', '-100 0.25'},
    {'slide:DoAnimation(strip, 0, -50, 0.2, noting("again")) tour.Wait(0.15) return notes()', '', why = 'it goes to the start first'},
    {'notes()', 'again', within = 1},
    {'ball, Move, start, goal, top = Engine.Scene.New("Ball"), Game.RoomDiyAnimation, Engine.Vec3(0, 0, 0), Engine.Vec3(2, 0, 0), Engine.Vec3(2, 5, 0)'},
    {'Move.DoMoveBySpeed(ball, start, goal, 10, noting("there"), nil)'},
    {'notes()', 'there', within = 1},
    {'Move.DoUniqueMoveBySpeed(ball, goal, start, 10, noting("first"), nil) Move.DoUniqueMoveBySpeed(ball, goal, top, 50, noting("second"), nil)'},
    {'tour.Wait(0.5) return ball.position.y, notes()', '5 second'},

    -- she is led away while she decorates
    {'tour.Wait(1) tour.Tap("UI_RoomDiy/Buttons/decorate") Rooms:RemoveDiyObj(bed.ObjId) return Tasks:GetRoomObjCount(3, 2001)', '0'},
    {'Lobby.GoToMenu() tour.Until(function() return Game.Map.isMain end, "the menu") Screens.Open("room")'},
    {'Rooms.RoomId, Tasks:GetRoomObjCount(3, 2001)', '3 1', within = 10, why = "what she hasn't saved doesn't stay"},
}
