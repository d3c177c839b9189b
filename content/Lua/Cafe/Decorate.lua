-- How a person furnishes the cafe: she draws a piece out of the list into the room, moves, turns and stacks it, and
-- saves. The list has what the shown room can take.
local Localization, Manager = Game.Localization, Game.NCafeManager

local Window = 'UI_CafeEditor'
local QuarterTurn = 90
local ShopTheme = 1
local FirstOwnType = 40 -- the types below it belong to the scene

Decorate = {isOpen = false}

local whenClosed
local chosen = 0 -- the stored piece that is being drawn out of the list

local function Room() return Manager.Scene.Area end

local function OnPieceChosen(guid)
    chosen = guid
    Manager.Scene:ShowObjGridList(guid)
end

local function AddEntry(list, item)
    local entry = Game.Utils.Clone(list:Child('Piece'), list, true)
    local icon = UI.GetWindowGameObject(Window):Child('Dragged/Icon')
    entry.name = 'Piece' .. item.Id
    entry:Child('Text'):Get('Engine.UiText').text = Localization.Get(item.Template.Name)
    local drag = entry:Get('Game.NCafeItemDrag')
    drag.Scroll = list:Parent():Get('Engine.ScrollView')
    drag.IconImage = icon:Get('Engine.Image')
    drag:Init(item.Guid, true, OnPieceChosen, function() end)
end

-- Shows what is in the store.
function Decorate.ShowList()
    local window = UI.GetWindowGameObject(Window)
    if not window then return end
    local list = window:Child('List/Pieces')
    for _, entry in pairs(list:Children()) do
        if entry.name ~= 'Piece' then Engine.Scene.DestroyNow(entry) end
    end

    local types = {}
    Manager.Settings:ForeachNCafeItemTemplate(function(template)
        if template.Type >= FirstOwnType then types[#types + 1] = template.Type end
    end)
    local seen = {}
    for _, item in pairs(Manager.Data:GetItemsJustCustom(types, Room())) do
        local isOffered = item.Room == 0 and item.Template.IsAddObj == 0 and not seen[item.Guid]
        seen[item.Guid] = true
        if isOffered then AddEntry(list, item) end
    end
end

-- A piece was dropped from the list onto a grid, or the selected one was put elsewhere.
local function OnGridSelected(arguments)
    local grid, x, y, isAdd = arguments[0], arguments[1], arguments[2], arguments[3]
    if not isAdd or chosen == 0 then return end
    local guid = chosen
    chosen = 0
    if Manager.Scene:AddDiyObj(guid, grid, x, y, nil) then
        Manager.Scene:OnDiyObjSelected(guid)
        Decorate.ShowList()
    end
end

local function OnSelected(arguments) Manager.Scene:ShowObjGridList(arguments[0]) end

-- Shows the room with the shop's theme, or ends that. Nothing of it is the player's.
local function Preview()
    local scene = Manager.Scene
    if scene:IsYuanlan() then return scene:YuLanReset() end
    local pieces = {}
    for _, one in pairs(Manager.Settings:ThemeTemplate(ShopTheme).Items) do
        local piece = scene:GetYuLanItemByTmpId(one.Id)
        piece.Parent, piece.Room, piece.X, piece.Y, piece.Rotate = one.ParentGuid, Room(), one.X, one.Y, one.Rotate
        pieces[#pieces + 1] = piece
    end
    scene:OnYuLanTheme(Room(), pieces)
end

-- The server answers with the stored theme.
local function StoreTheme() Manager.Data:ReqAddTheme(0, Room(), Localization.Get('cafe.theme')) end

local function ApplyTheme()
    local theme = Manager.Data:GetThemes(Room())[0]
    if theme then Manager.Scene:OnApplyTheme(Room(), theme.Guid) end
    Decorate.ShowList()
end

local actions = {
    {'turn', function() Manager.Scene:RotateSelectedItem(QuarterTurn) end},
    {'remove', function()
        local guid = Manager.Scene.SelectItemGuid
        Manager.Scene:OnDiyObjSelected(0)
        Manager.Scene:OnRemoveObject(guid)
        Manager.Scene:HandelDefaultShow(Manager.Data:GetItem(guid))
        Decorate.ShowList()
    end},
    {'undo', function()
        Manager.Editor:OnReset()
        Decorate.ShowList()
    end},
    {'save', function() Decorate.Save() end},
    {'preview', Preview},
    {'store', StoreTheme},
    {'apply', ApplyTheme},
    {'done', function() Decorate.Close() end},
}

-- Returns true if everything stands where it may, and goes to the server. What doesn't shakes.
function Decorate.Save()
    if Manager.Editor:GetUnvalidItemCount(Room(), true) > 0 then
        Game.MessageBox.Simple(Localization.Get('cafe.invalid'))
        return false
    end
    Manager.Data:ReqSaveArea(Room())
    return true
end

function Decorate.Open(onClosed)
    if Decorate.isOpen then return end
    Decorate.isOpen, whenClosed = true, onClosed
    Manager.Editor:StartEditorMode()
    Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnCafeDiyGridSelected, OnGridSelected)
    Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnCafeDiyObjSelected, OnSelected)

    UI.Open(Window)
    local buttons = UI.GetWindowGameObject(Window):Child('Buttons')
    for _, action in ipairs(actions) do
        local button = Game.Utils.Clone(buttons:Child('Button'), buttons, true)
        button.name = action[1]
        button:Child('Text'):Get('Engine.UiText').text = Localization.Get('cafe.' .. action[1])
        button:Get('Engine.Button').onClick:Add(action[2])
    end
    Decorate.ShowList()
end

function Decorate.Close()
    if not Decorate.isOpen then return end
    Decorate.isOpen = false
    Game.GlobalEvent.RemoveLuaEvent(Game.eEventName.OnCafeDiyGridSelected, OnGridSelected)
    Game.GlobalEvent.RemoveLuaEvent(Game.eEventName.OnCafeDiyObjSelected, OnSelected)
    UI.Close(Window)
    Manager.Editor:EndEditorMode()
    Manager.Editor:UpdateSeat()
    if whenClosed then whenClosed() end
end

return Decorate
