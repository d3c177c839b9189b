-- A girl's room. The player furnishes it, and the girls use what stands there.
local Localization, Houses = Game.Localization, Game.HouseManager

local Window = 'UI_RoomDiy'
local QuarterTurn = 90
local FirstKind = 2001       -- kinds of furniture below it are the cafe's
local Vase, Sea, Forest = 2003, 2008, 2009
local Outside = 3            -- what carries the view
local OwnRooms = {3, 4}      -- so are the other rooms
local Status, View = Game.RoomDiyStatus, Game.RoomDiyCameraStatus

local Room = {order = 31, map = 7, hidesLoading = true}

local Rooms         -- the manager, which reads its tables when it is first used
local fetched = nil -- what is to be done when a house has come

-- The house is the cafe's, too. Removes what belongs there from a list of a message.
local function Keep(message, field, isWanted)
    local all = {}
    for _, one in pairs(message[field](message)) do
        if isWanted(one) then all[#all + 1] = one end
    end
    message['clear_' .. field](message)
    for _, one in ipairs(all) do message['add_' .. field](message, one) end
end

local function IsFurniture(record) return record.templateId >= FirstKind end

local function IsRoom(record)
    for _, id in ipairs(OwnRooms) do
        if record.roomId == id then return true end
    end
    return false
end

local function OnHouse(code, message)
    if code == 0 then
        local house = message.houseInfo
        Keep(house, 'furnitureList', IsFurniture)
        Keep(house, 'roomList', IsRoom)
    end
    Houses.OnGetHouseInfoRsp(code, message)
    if fetched then fetched() end
end

local function OnFurniture(code, message)
    if code == 0 then Keep(message, 'newFurnitures', IsFurniture) end
    Houses.OnAddFornituresRsp(code, message)
    Room.ShowStore()
end

local function OnSaved(code, message)
    if code == 0 then
        Keep(message, 'newFurnitures', IsFurniture)
        Keep(message, 'newRooms', IsRoom)
    end
    Houses.OnUpdateHouseRsp(code, message)
end

local hasListeners = false
local function Listen()
    if hasListeners then return end
    hasListeners = true
    UNet.Net.Register(1049, gsproto.GetHouseInfoRsp, OnHouse)
    UNet.Net.Register(1051, gsproto.AddFornituresRsp, OnFurniture)
    UNet.Net.Register(1053, gsproto.AddDecorationThemeRsp, Houses.OnAddDecorationThemeRsp)
    UNet.Net.Register(1055, gsproto.DelDecorationThemeRsp, Houses.OnDelDecorationThemeRsp)
    UNet.Net.Register(1057, gsproto.UpdateHouseRsp, OnSaved)
end

-- The scripts answer when a view outside has been loaded.
DiyCommon = DiyCommon or {}
function DiyCommon.NotifySubSceneLoadSuccess(name) Rooms:NotifySubSceneLoadSuccess(name) end

-- Shows the first room of a house, which is fetched if need be.
local function Enter(roleId, isFirst)
    local function OnEntered()
        if isFirst then Game.Loading.Hide() end
        Room.ShowStore()
    end
    local function Show()
        Rooms:Init(roleId, false, true, function()
            fetched = nil
            Rooms:ChangeRoom(OwnRooms[1], OnEntered)
        end)
    end
    fetched = Show
    Show()
    if fetched then Houses.ClickGetHouseInfoReq(roleId) end
end

-- The store

local function AddEntry(list, kind, id, count)
    local entry = Game.Utils.Clone(list:Child('Piece'), list, true)
    entry.name = 'Piece' .. kind.Index
    entry:Child('Text'):Get('Engine.UiText').text = string.format('%s %d', kind:GetName(), count)
    local drag = entry:Get('Game.RoomDiyObjDrag')
    drag.scroll = list:Parent():Get('Engine.ScrollView')
    drag:SetObjId(id, true)
end

function Room.ShowStore()
    local window = UI.GetWindowGameObject(Window)
    if not window then return end
    local list = window:Child('Panel/Objs/Pieces')
    for _, entry in pairs(list:Children()) do
        if entry.name ~= 'Piece' then Engine.Scene.DestroyNow(entry) end
    end
    local counts, first = {}, {}
    for _, piece in pairs(Rooms.diyTask:GetAllNonEquipObjs()) do
        counts[piece.ObjIndex] = (counts[piece.ObjIndex] or 0) + 1
        first[piece.ObjIndex] = first[piece.ObjIndex] or piece.ObjId
    end
    for _, kind in pairs(Rooms:GetObjTemplates()) do
        if counts[kind.Index] then AddEntry(list, kind, first[kind.Index], counts[kind.Index]) end
    end
end

-- Editing

local function OnGridSelected(arguments)
    local grid, x, y, isAdd = arguments[0], arguments[1], arguments[2], arguments[3]
    local id = Game.UI_RoomDiyObjsAnimation.Instance:GetCurrentSelectedObjId()
    if not isAdd or id == 0 then return end
    Rooms:AddDiyObj(id, grid, x, y, function(isAdded)
        if not isAdded then return end
        Rooms:OnDiyObjSelected(id)
        Rooms:SetIsDraging(true)
        Room.ShowStore()
    end)
end

local function OnSelected(arguments)
    Rooms:SetHintGrid(arguments[0])
    Rooms:ShowObjGridList(arguments[0])
end

local function Edit()
    if Rooms.RoomStatus == Status.EditorMode or not Rooms:IsMe() then return end
    Rooms:SetRoomStatus(Status.EditorMode)
    Rooms.roomEditor:OnBeginEditorMode()
    Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnCafeDiyGridSelected, OnGridSelected)
    Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnCafeDiyObjSelected, OnSelected)
    Game.UI_RoomDiyObjsAnimation.Instance:PlayOpenAnimation(1600, 0, function() end)
end

local function EndEdit()
    if Rooms.RoomStatus ~= Status.EditorMode then return end
    Game.GlobalEvent.RemoveLuaEvent(Game.eEventName.OnCafeDiyGridSelected, OnGridSelected)
    Game.GlobalEvent.RemoveLuaEvent(Game.eEventName.OnCafeDiyObjSelected, OnSelected)
    Rooms.roomEditor:OnEndEditorMode()
    Rooms:SetRoomStatus(Status.NormalMode)
    Game.UI_RoomDiyObjsAnimation.Instance:PlayCloseAnimation(1600, 0, function() end)
end

local function Save()
    if Rooms.roomEditor:CheckRoomObjPosValid(true) > 0 then
        return Game.MessageBox.Simple(Localization.Get('cafe.invalid'))
    end
    Rooms:RequestSaveRoomChange()
    EndEdit()
end

local isUp = false
local function ChangeView()
    isUp = not isUp
    Rooms:ChangeCameraStatus(isUp and View.Up or View.Normal, function() end)
end

local function NextRoom()
    EndEdit()
    Rooms:ChangeRoom(Rooms.RoomId == OwnRooms[1] and OwnRooms[2] or OwnRooms[1], function() end)
end

local function Leave()
    EndEdit()
    Lobby.GoToMenu()
end

local function Buy() Houses.ClickAddFornituresReq(Game.Player.me.id, {Vase}) end

-- A view outside takes the place of the one before.
local isAtSea = false
local function ChangeOutside()
    isAtSea = not isAtSea
    for _, piece in pairs(Rooms.diyTask:GetAllNonEquipObjs()) do
        if piece.ObjIndex == (isAtSea and Sea or Forest) then
            return Rooms:AddDiyObj(piece.ObjId, Outside, 0, 0, function() end)
        end
    end
end

-- The first theme is what the room was when it was stored. The server's answer shows a new one at once.
local function UseTheme()
    local themes = Rooms:GetAllThemes()
    if #themes == 0 then return Rooms:RequestAddTheme(Localization.Get('cafe.theme')) end
    Rooms:ResetThemeId()
    Rooms:ApplyTheme(themes[0].themeId)
end

local function Visit()
    EndEdit()
    local me, neighbours = Game.Player.me.id, Game.NCafeManager.Data:GetRandomList()
    if Rooms:IsMe() and #neighbours > 0 then Enter(neighbours[0]) else Enter(me) end
end

local actions = {
    {'decorate', Edit},
    {'turn', function() Rooms:RotateDiyObj(0, QuarterTurn) end},
    {'remove', function() Rooms:RemoveDiyObj(Rooms:GetSelectedObjId()); Room.ShowStore() end},
    {'undo', function() Rooms.roomEditor:OnResetRoomObjs(Room.ShowStore) end},
    {'save', Save},
    {'buy', Buy},
    {'apply', UseTheme},
    {'outside', ChangeOutside},
    {'visit', Visit},
    {'view', ChangeView},
    {'area', NextRoom},
    {'back', Leave},
}

UI.scripts[Window] = {OnBack = Leave}

function Room.Open()
    Rooms = Game.RoomDiyManager.Instance
    Listen()
    local window = UI.Open(Window)
    local buttons = window:Child('Buttons')
    for _, action in ipairs(actions) do
        local button = Game.Utils.Clone(buttons:Child('Button'), buttons, true)
        button.name = action[1]
        button:Child('Text'):Get('Engine.UiText').text = Localization.Get('cafe.' .. action[1])
        button:Get('Engine.Button').onClick:Add(action[2])
    end
    Game.UI_RoomDiyObjsAnimation.Instance:Init(nil, function(id)
        Rooms:ShowObjGridList(id)
        Rooms.roomEditor:OnPointerUI()
    end)
    Enter(Game.Player.me.id, true)
end

function Room.Tour(tour)
    tour.Until(function() return Rooms and Rooms.RoomId == OwnRooms[1] end, 'the room')
    tour.Wait(2)
    tour.Picture()

    tour.Tap('UI_RoomDiy/Buttons/decorate')
    tour.Wait(1)
    tour.Drag('UI_RoomDiy/Panel/Objs/Pieces/Piece2001', {-420, -430}, 1)
    tour.Picture('drawn')
    tour.Tap('UI_RoomDiy/Buttons/turn')
    tour.Tap('UI_RoomDiy/Buttons/save')
    tour.Wait(3)
    tour.Picture('saved')
    tour.Tap('UI_RoomDiy/Buttons/view')
    tour.Wait(1)
    tour.Picture('above')

    tour.Tap('UI_RoomDiy/Buttons/decorate')
    tour.Tap('UI_RoomDiy/Buttons/buy')
    tour.Tap('UI_RoomDiy/Buttons/apply')
    tour.Until(function() return Rooms.ThemeID > 0 end, 'the stored theme')
    tour.Tap('UI_RoomDiy/Buttons/outside')
    tour.Until(function() return Engine.Scene.Loaded('RoomSea') end, 'the view of the sea')
    tour.Picture('outside')
    tour.Tap('UI_RoomDiy/Buttons/save')
    tour.Tap('UI_RoomDiy/Buttons/visit')
    tour.Until(function() return not Rooms:IsMe() and Rooms.RoomId == OwnRooms[1] end, "the neighbour's room")
    tour.Wait(1)
    tour.Check(not Engine.Scene.Loaded('RoomSea'), 'The view of the own room is still there.')
    tour.Picture('visit')
    tour.Tap('UI_RoomDiy/Buttons/visit')
    tour.Until(function() return Rooms:IsMe() end, 'the own room')
    tour.Key('Escape')
end

return Room
