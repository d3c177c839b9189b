-- A girl's room. The player furnishes it, and the girls use what stands there.
local Localization, Houses = Game.Localization, Game.HouseManager
local PieceList = require('PieceList.lua')

local Window = 'UI_RoomDiy'
local QuarterTurn = 90
local WaitSeconds = 15 -- for a house
local PointerDown = 2
local HouseLoaded = 1        -- a kind of change; a theme that has been applied is one, too
local FirstKind = 2001       -- kinds of furniture below it are the cafe's
local Sea, Forest = 2008, 2009
local Outside, ViewType = 3, 30 -- what carries a view
local OwnRooms = {3, 4}      -- so are the other rooms
local Status, View = Game.RoomDiyStatus, Game.RoomDiyCameraStatus

local Room = {order = 31, map = 7, hidesLoading = true}

local Rooms         -- the manager, which reads its tables when it is first used
local fetched = nil -- what is to be done when a house has come
local missed = nil  -- or when it doesn't
local isOutdated = false -- what stands in the own rooms isn't what the server has stored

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
    local Next = code == 0 and fetched or missed
    if Next then Next(code) end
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
    isOutdated = isOutdated or code ~= 0
    Room.DropRefused()
end

local hasListeners = false
local function Listen(onHouseChanged)
    if hasListeners then return end
    hasListeners = true
    Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnNotifyHouseDataChange, onHouseChanged)
    UNet.Net.Register(1049, gsproto.GetHouseInfoRsp, OnHouse)
    UNet.Net.Register(1051, gsproto.AddFornituresRsp, OnFurniture)
    UNet.Net.Register(1053, gsproto.AddDecorationThemeRsp, Houses.OnAddDecorationThemeRsp)
    UNet.Net.Register(1055, gsproto.DelDecorationThemeRsp, Houses.OnDelDecorationThemeRsp)
    UNet.Net.Register(1057, gsproto.UpdateHouseRsp, OnSaved)
end

-- The scripts answer when a view outside has been loaded.
DiyCommon = DiyCommon or {}
function DiyCommon.NotifySubSceneLoadSuccess(name) Rooms:NotifySubSceneLoadSuccess(name) end

-- The store

local function Panel() return Game.UI_RoomDiyObjsAnimation.Instance end

-- Lets a tap choose an entry, or no longer, however long the finger stays. By itself it only knows short ones.
local function AddTap(icon, id)
    local before
    Game.LuaUtils.AddEventTrigger(icon, PointerDown, function() before = Panel():GetCurrentSelectedObjId() end)
    icon:Add('Engine.Button').onClick:Add(function() Panel():SetSelectedObjId(before == id and 0 or id) end)
end

-- Marks the entry from which a piece is to be drawn, or bought.
local function ShowChosen()
    local window = UI.GetWindowGameObject(Window)
    if not window then return end -- it is being closed
    local chosen = Rooms:GetObjInfo(Panel():GetCurrentSelectedObjId())
    for _, entry in pairs(window:Child('Panel/Objs/Pieces'):Children()) do
        entry:Child('Chosen'):SetActive(chosen ~= nil and entry.name == 'Piece' .. chosen.ObjIndex)
    end
end

function Room.ShowStore()
    local window = UI.GetWindowGameObject(Window)
    if not window then return end
    local counts, first = {}, {}
    for _, piece in pairs(Rooms.diyTask:GetAllNonEquipObjs()) do
        counts[piece.ObjIndex] = (counts[piece.ObjIndex] or 0) + 1
        first[piece.ObjIndex] = first[piece.ObjIndex] or piece.ObjId
    end
    local pieces = {}
    for _, kind in pairs(Rooms:GetObjTemplates()) do
        local count = counts[kind.Index]
        if count and kind.Type ~= ViewType then -- "Other view" changes that
            local text = count > 1 and string.format('%s × %d', kind:GetName(), count) or kind:GetName()
            pieces[#pieces + 1] = {kind = kind.Index, id = first[kind.Index], text = text, icon = kind.Icon}
        end
    end
    local list = window:Child('Panel/Objs/Pieces')
    PieceList.Fill(list, pieces, function(entry, piece)
        local drag = entry:Child('Icon'):Get('Game.RoomDiyObjDrag')
        drag.scroll = list:Parent():Get('Engine.ScrollView')
        drag:SetObjId(piece.id, true)
        AddTap(entry:Child('Icon'), piece.id)
    end)
    ShowChosen()
    Room.ShowUsable()
end

-- The buttons. There is a page of them for each thing that a person does in the room.

local pages = {
    own = {'decorate', 'view', 'area', 'visit'},
    neighbours = {'view', 'home'},
    edit = {'turn', 'remove', 'undo', 'buy', 'outside', 'themes', 'save'},
    themes = {'store', 'apply', 'change', 'delete', 'furniture'},
    waiting = {},
}
local mainButtons = {decorate = true, save = true, home = true}

local actions = {} -- by the names of the buttons
local page
local selected = 0 -- the piece that can be moved now
local isUp = false -- the camera looks from above

-- Whether a button has anything to work on. Those that are left out always have.
local isUsable = {
    turn = function() return selected ~= 0 end,
    remove = function() return selected ~= 0 end,
    undo = function() return selected ~= 0 or Rooms.roomEditor:IsRoomDirty() end,
    store = function() return #Rooms:GetAllThemes() == 0 end,
    apply = function() return #Rooms:GetAllThemes() > 0 end,
    change = function() return Rooms.ThemeID > 0 end,
    delete = function() return #Rooms:GetAllThemes() > 0 end,
}

local function ShowHint()
    local hint = page == 'edit' and selected ~= 0 and 'piece' or page
    UI.GetWindowGameObject(Window):Child('Hint/Text'):Get('Engine.UiText').text = Localization.Get('room.hint.' .. hint)
end

function Room.ShowUsable()
    if not page then return end -- the room isn't there yet
    for _, button in pairs(UI.GetWindowGameObject(Window):Child('Buttons'):Children()) do
        local IsUsable = isUsable[button.name]
        UI.Enable(button, not IsUsable or IsUsable())
    end
    ShowHint()
end

local function ShowPage(name)
    local window = UI.GetWindowGameObject(Window)
    if not window then return end
    page = name
    local buttons = window:Child('Buttons')
    for _, button in pairs(buttons:Children()) do
        if actions[button.name] then Engine.Scene.DestroyNow(button) end
    end
    for _, action in ipairs(pages[name]) do
        local button = Game.Utils.Clone(buttons:Child(mainButtons[action] and 'MainButton' or 'Button'), buttons, true)
        button.name = action
        local text = action == 'view' and isUp and 'room.viewAside' or 'room.' .. action
        button:Child('Text'):Get('Engine.UiText').text = Localization.Get(text)
        button:Get('Engine.Button').onClick:Add(function() actions[action]() end)
    end
    Room.ShowUsable()
end

-- Editing

local function OnGridSelected(arguments)
    local grid, x, y, isAdd = arguments[0], arguments[1], arguments[2], arguments[3]
    local id = Panel():GetCurrentSelectedObjId()
    if not isAdd or id == 0 then return end
    Rooms:AddDiyObj(id, grid, x, y, function(isAdded)
        if not isAdded then return Game.MessageBox.Simple(Localization.Get('room.full')) end
        Panel():SetSelectedObjId(0)
        Rooms:OnDiyObjSelected(id)
        Rooms:SetIsDraging(true)
        Room.ShowStore()
    end)
end

local function OnSelected(arguments)
    selected = arguments[0]
    Rooms:SetHintGrid(selected)
    Rooms:ShowObjGridList(selected)
    Rooms.roomEditor:OnCloneObj(selected)
    Room.ShowUsable()
end

local function IsEditing() return Rooms.RoomStatus == Status.EditorMode end

function actions.decorate()
    if IsEditing() or not Rooms:IsMe() then return end
    selected = 0 -- the last time may have ended with a selected piece
    Rooms:SetRoomStatus(Status.EditorMode)
    Rooms.roomEditor:OnBeginEditorMode()
    Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnCafeDiyGridSelected, OnGridSelected)
    Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnCafeDiyObjSelected, OnSelected)
    Panel():PlayOpenAnimation(1600, 0, function() end)
    ShowPage('edit')
end

local function EndEdit()
    if not IsEditing() then return end
    Game.GlobalEvent.RemoveLuaEvent(Game.eEventName.OnCafeDiyGridSelected, OnGridSelected)
    Game.GlobalEvent.RemoveLuaEvent(Game.eEventName.OnCafeDiyObjSelected, OnSelected)
    Panel():SetSelectedObjId(0) -- the next drag shows the grid only for another piece
    Rooms.roomEditor:OnEndEditorMode()
    Rooms:SetRoomStatus(Status.NormalMode)
    Panel():PlayCloseAnimation(1600, 0, function() end)
    ShowPage('own')
end

function actions.turn() Rooms:RotateDiyObj(0, QuarterTurn) end

function actions.remove()
    Rooms:RemoveDiyObj(Rooms:GetSelectedObjId())
    Room.ShowStore()
end

local function ResetRoom(done)
    Rooms.roomEditor:OnResetRoomObjs(function()
        Room.ShowStore()
        done()
    end)
end

-- First takes back what was done to the selected piece, then everything.
function actions.undo()
    if selected ~= 0 and Rooms.roomEditor:OnResetCloneObj(selected) then return end
    local undo = Localization.Get('room.undo')
    UI.Confirm(undo, Localization.Get('cafe.undoQuestion'), undo, function() ResetRoom(Room.ShowUsable) end)
end

function actions.save()
    if Rooms.roomEditor:CheckRoomObjPosValid(true) > 0 then
        return Game.MessageBox.Simple(Localization.Get('cafe.invalid'))
    end
    local isSent = Rooms:RequestSaveRoomChange()
    EndEdit()
    if not isSent then Room.DropRefused() end -- else once it is answered
end

-- Another one of what is chosen in the list, or stands selected in the room.
function actions.buy()
    local piece = Rooms:GetObjInfo(Panel():GetCurrentSelectedObjId()) or Rooms:GetSelectedObjInfo()
    if not piece then return Game.MessageBox.Simple(Localization.Get('room.choose')) end
    Houses.ClickAddFornituresReq(Game.Player.me.id, {piece.ObjIndex})
end

-- A view outside takes the place of the one before.
function actions.outside()
    local next = Sea
    for _, piece in pairs(Rooms.diyTask:GetRoomObjs()) do
        if piece.ObjIndex == Sea then next = Forest end
    end
    for _, piece in pairs(Rooms.diyTask:GetAllNonEquipObjs()) do
        if piece.ObjIndex == next then
            return Rooms:AddDiyObj(piece.ObjId, Outside, 0, 0, Room.ShowStore)
        end
    end
end

-- Themes. There is one, which keeps how the room was when it was stored.

function actions.themes() ShowPage('themes') end

function actions.furniture() ShowPage('edit') end

local function Theme() return Rooms:GetAllThemes()[0].themeId end

-- The server's answer shows it at once.
function actions.store() Rooms:RequestAddTheme(Localization.Get('cafe.theme')) end

function actions.apply()
    Rooms:ResetThemeId()
    Rooms:ApplyTheme(Theme())
end

function actions.change() Rooms:RequestChangeTheme() end

function actions.delete() Rooms:RequestDeleteTheme(Theme()) end

-- Looking around

function actions.view()
    isUp = not isUp
    Rooms:ChangeCameraStatus(isUp and View.Up or View.Normal, function() end)
    ShowPage(page)
end

function actions.area()
    Rooms:ChangeRoom(Rooms.RoomId == OwnRooms[1] and OwnRooms[2] or OwnRooms[1], function() end)
end

-- Shows the first room of a house, which is fetched if need be. If it doesn't come, she is back in her own, or leaves.
local function Enter(roleId, onEntered)
    local function OnEntered()
        if not UI.IsOpen(Window) then return end
        Room.ShowStore()
        onEntered()
    end
    local function Show()
        Rooms:Init(roleId, isOutdated, true, function()
            fetched, missed, isOutdated = nil, nil, false
            Rooms:ChangeRoom(OwnRooms[1], OnEntered)
        end)
    end
    local GiveUp = Map.Later(function(refusal)
        fetched, missed = nil, nil
        local reason = refusal and Game.Utils.ServerErrorText(refusal) or Localization.Get('gacha.noAnswer')
        if roleId == Game.Player.me.id then return Map.GoBack(reason) end
        Game.MessageBox.Simple(reason)
        Enter(Game.Player.me.id, onEntered)
    end)
    fetched, missed = Map.Later(Show), GiveUp -- the house may arrive when she has left again
    Show()
    if not fetched then return end
    ShowPage('waiting')
    Houses.ClickGetHouseInfoReq(roleId)
    Game.Timer.Add(WaitSeconds, function()
        if missed == GiveUp then GiveUp() end
    end)
end

local function ShowOwner()
    local isMe = Rooms:IsMe()
    local title = Localization.Get(isMe and 'screen.room' or 'room.neighbour')
    UI.GetWindowGameObject(Window):Child('Header/Title'):Get('Engine.UiText').text = title
    ShowPage(isMe and 'own' or 'neighbours')
end

function actions.visit()
    local neighbours = Game.NCafeManager.Data:GetRandomList()
    if #neighbours > 0 then Enter(neighbours[0], ShowOwner) end
end

function actions.home() Enter(Game.Player.me.id, ShowOwner) end

-- What the server has refused doesn't stay: the room is shown again as it is stored, as soon as nobody furnishes it.
function Room.DropRefused()
    if isOutdated and UI.IsOpen(Window) and Rooms:IsMe() and not IsEditing() then actions.home() end
end

local function GiveUpEdit()
    EndEdit()
    Room.DropRefused()
end

-- "«" ends the decoration, and else leads to the menu.
local function Leave()
    if not IsEditing() then return Lobby.GoToMenu() end
    if page == 'themes' then return actions.furniture() end
    if not Rooms.roomEditor:IsRoomDirty() then return GiveUpEdit() end
    Game.MessageBox.Dialog(Localization.Get('room.decorate'), Localization.Get('cafe.keepQuestion'),
        Localization.Get('cafe.giveUp'), function() ResetRoom(GiveUpEdit) end, Localization.Get('room.save'), actions.save)
end

-- She may be led away while she furnishes it, as by an invitation. What she hasn't saved doesn't stay.
local function OnClose()
    isOutdated = isOutdated or IsEditing() and Rooms.roomEditor:IsRoomDirty()
    EndEdit()
end

UI.scripts[Window] = {OnBack = Leave, OnClose = OnClose}

local function OnHouseChanged(arguments)
    if not UI.IsOpen(Window) then return end
    if arguments[0] == HouseLoaded then
        Room.ShowStore()
    elseif page == 'themes' then
        Room.ShowUsable()
    end
end

function Room.Open()
    Rooms, isUp = Game.RoomDiyManager.Instance, false
    Listen(OnHouseChanged)
    UI.Open(Window)
    Panel():Init(nil, function(id)
        ShowChosen()
        Rooms:ShowObjGridList(id)
        if id ~= 0 then Rooms.roomEditor:OnPointerUI() end
    end)
    Enter(Game.Player.me.id, function()
        Game.Loading.Hide()
        ShowOwner()
    end)
end

function Room.Tour(tour)
    tour.Until(function() return Rooms and Rooms.RoomId == OwnRooms[1] end, 'the room')
    tour.Wait(2)
    tour.Picture()

    tour.Tap('UI_RoomDiy/Buttons/decorate')
    tour.Wait(1)
    local corner = Engine.Scene.New('Corner')
    corner.position = Engine.Vec3(-1.4, 0, 1.3)
    tour.Drag('UI_RoomDiy/Panel/Objs/Pieces/Piece2001/Icon', corner, 1)
    tour.Picture('drawn')
    tour.Tap('UI_RoomDiy/Buttons/turn')
    tour.Tap('UI_RoomDiy/Buttons/save')
    tour.Wait(3)
    tour.Picture('saved')
    tour.Tap('UI_RoomDiy/Buttons/view')
    tour.Wait(1)
    tour.Picture('above')

    tour.Tap('UI_RoomDiy/Buttons/decorate')
    tour.Tap('UI_RoomDiy/Panel/Objs/Pieces/Piece2003/Icon')
    tour.Tap('UI_RoomDiy/Buttons/buy')
    tour.Tap('UI_RoomDiy/Buttons/themes')
    tour.Tap('UI_RoomDiy/Buttons/store')
    tour.Until(function() return Rooms.ThemeID > 0 end, 'the stored theme')
    tour.Picture('themes')
    local function Carpets() return UI.GetWindowGameObject(Window):Child('Panel/Objs/Pieces/Piece2004/Text'):Get('Engine.UiText').text end
    local stored = Carpets()
    tour.Tap('UI_RoomDiy/Buttons/furniture')
    tour.Drag('UI_RoomDiy/Panel/Objs/Pieces/Piece2004/Icon', corner, 1)
    tour.Check(Carpets() ~= stored, 'The carpet is still in the list.')
    tour.Tap('UI_RoomDiy/Buttons/themes')
    tour.Tap('UI_RoomDiy/Buttons/apply')
    tour.Check(Carpets() == stored, 'The theme has put the carpet away, but the list lacks it.')
    tour.Tap('UI_RoomDiy/Buttons/furniture')
    tour.Tap('UI_RoomDiy/Buttons/outside')
    tour.Until(function() return Engine.Scene.Loaded('RoomSea') end, 'the view of the sea')
    tour.Picture('outside')
    tour.Tap('UI_RoomDiy/Buttons/save')
    tour.Tap('UI_RoomDiy/Buttons/visit')
    tour.Until(function() return not Rooms:IsMe() and Rooms.RoomId == OwnRooms[1] end, "the neighbour's room")
    tour.Wait(1)
    tour.Check(not Engine.Scene.Loaded('RoomSea'), 'The view of the own room is still there.')
    tour.Picture('visit')
    tour.Tap('UI_RoomDiy/Buttons/home')
    tour.Until(function() return Rooms:IsMe() end, 'the own room')
    tour.Fiddle(20)
    tour.Key('Escape')
end

return Room
