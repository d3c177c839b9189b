-- The girls' rooms: what is in them, how it is moved, themes, and requests about the house.
House, Rooms = Game.HouseManager, Game.RoomDiyManager.Instance
Tasks = Rooms.diyTask

function me() return Game.Player.me.id end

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
}
