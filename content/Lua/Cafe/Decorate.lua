-- How a person furnishes the cafe: she draws a piece out of the list into the room, moves, turns and stacks it, and
-- saves. The list has what the shown room can take, the shop, or nothing while she looks at themes.
local Localization, Manager = Game.Localization, Game.NCafeManager
local ActionColumn, PieceList = require('ActionColumn.lua'), require('PieceList.lua')

local Window = 'UI_CafeEditor'
local QuarterTurn = 90
local PointerUp = 3

Decorate = {isOpen = false}

local whenClosed
local page = 'furniture'
local chosen = 0   -- the stored piece that is being drawn out of the list
local selected = 0 -- the piece that can be moved now
local previewed = 0 -- the place in its table of the theme that was looked at last

local function Room() return Manager.Scene.Area end

-- Such a piece has one place in its room, where it replaces another one: a counter, tiles, wallpaper, a view outside.
local function IsReplacement(template) return template.DefaultShow ~= 0 end

local function Remove(item)
    Manager.Scene:OnDiyObjSelected(0)
    Manager.Scene:OnRemoveObject(item.Guid)
    Manager.Scene:HandelDefaultShow(item)
end

local function ThemeInPreview()
    local themes = {}
    for _, theme in pairs(Manager.Settings:GetThemeSettingData()) do themes[#themes + 1] = theme end
    return themes[(previewed - 1) % #themes + 1]
end

local function Theme()
    local themes = Manager.Data:GetThemes(Room())
    return #themes > 0 and themes[0] or nil
end

-- Returns true if something stands otherwise than when the decoration began. The editor knows nothing of new pieces.
local function IsChanged()
    if Manager.Editor:IsRoomDirty() then return true end
    for _, item in pairs(Manager.Data:GetAreaItems(Room())) do
        if Manager.Utils:IsCustomItem(item) and not Manager.Editor:GetClonedItem(item.Guid) then return true end
    end
    return false
end

-- The list

local function Replace(piece)
    Manager.Scene:AddDiyObj(piece.item.Guid, piece.template.Parent, 0, 0, nil)
    Decorate.Refresh()
end

local function OnTapped(piece)
    if not IsReplacement(piece.template) then return Game.MessageBox.Simple(Localization.Get('cafe.drag')) end
    if not piece.isPlaced then return Replace(piece) end
    Remove(piece.item)
    Decorate.Refresh()
end

-- What replaces another piece goes to that one's place, wherever it is dropped. Others have met no grid.
local function OnDropped(list, piece)
    if chosen ~= piece.item.Guid then return end
    chosen = 0
    Manager.Scene:ShowObjGridList(0)
    if list:Parent():Get('Engine.UiRect'):Contains(Engine.Input.Pointer(), Game.CanvasCamera.Camera) then return end
    if not IsReplacement(piece.template) then return Game.MessageBox.Simple(Localization.Get('cafe.noPlace')) end
    Game.Timer.Add(0.01, function() Replace(piece) end) -- the list hears of the drop first
end

-- Returns what the player has, each kind once. What stands in the room is listed only if a tap can take it away.
local function OwnPieces()
    local types, pieces, byKind = {}, {}, {}
    Manager.Settings:ForeachNCafeItemTemplate(function(template) types[#types + 1] = template.Type end)
    for _, item in pairs(Manager.Data:GetItemsJustCustom(types, Room())) do
        local template = item.Template
        local isPlaced = item.Room ~= 0
        local isOffered = template.IsAddObj == 0 and (not isPlaced or IsReplacement(template) and item.Room == Room())
        local known = byKind[item.Id]
        if isOffered and known then
            known.count = known.count + 1
        elseif isOffered then
            byKind[item.Id] = {kind = item.Id, item = item, template = template, isPlaced = isPlaced, count = 1}
            pieces[#pieces + 1] = byKind[item.Id]
        end
    end
    for _, piece in ipairs(pieces) do
        local name = Localization.Get(piece.template.Name)
        piece.text = piece.count > 1 and string.format('%s × %d', name, piece.count) or name
        piece.icon = piece.template.Icon
    end
    return pieces
end

local function Buy(template)
    if Game.Player.me.gold < template.SellPrice then return Game.MessageBox.Simple(Localization.Get('cafe.poor')) end
    local question = Localization.Get('cafe.buyQuestion'):format(template.SellPrice)
    UI.Confirm(Localization.Get(template.Name), question, Localization.Get('cafe.buy'), function()
        Game.NCafeNetController.ReqAddFornitures(Manager.Data.RoleId, {template.Id})
    end)
end

local function PiecesForSale()
    local pieces = {}
    Manager.Settings:ForeachNCafeItemTemplate(function(template)
        local suits = false
        for _, place in pairs(template.DicPlace) do suits = suits or place == Manager.Scene.IntArea end
        if template.SellPrice == 0 or not suits then return end
        local text = string.format('%s: %d', Localization.Get(template.Name), template.SellPrice)
        pieces[#pieces + 1] = {kind = template.Id, template = template, text = text, icon = template.Icon}
    end)
    return pieces
end

local function ShowList(window)
    local list = window:Child('List/Pieces')
    local isShop = page == 'shop'
    local pieces = isShop and PiecesForSale() or page == 'furniture' and OwnPieces() or {}
    for _, part in ipairs {'Back', 'List'} do window:Child(part):SetActive(#pieces > 0) end
    PieceList.Fill(list, pieces, function(entry, piece)
        local drag = entry:Get('Game.NCafeItemDrag')
        drag.Scroll = list:Parent():Get('Engine.ScrollView')
        entry:Add('Engine.Button').onClick:Add(function() -- however long the finger stays
            if isShop then Buy(piece.template) else OnTapped(piece) end
        end)
        if isShop then return end

        entry:Child('Chosen'):SetActive(piece.isPlaced)
        drag.IconImage = window:Child('Dragged/Icon'):Get('Engine.Image')
        drag:Init(piece.item.Guid, not piece.isPlaced, function(guid)
            chosen = guid
            Manager.Scene:ShowObjGridList(IsReplacement(piece.template) and 0 or guid)
        end, function() end)
        Game.LuaUtils.AddEventTrigger(entry, PointerUp, function() OnDropped(list, piece) end)
    end)
end

-- The buttons, by page

local actions = {}

local pages = {
    furniture = {'turn', 'remove', 'undo', 'shop', 'themes', 'save'},
    shop = {'furniture'},
    themes = {'preview', 'store', 'apply', 'delete', 'furniture'},
    preview = {'endPreview'},
}
local mainActions = {save = true, furniture = true, endPreview = true}

-- Whether an action has anything to work on. Those that are left out always have.
local isUsable = {
    turn = function() return selected ~= 0 end,
    remove = function() return selected ~= 0 end,
    undo = function() return selected ~= 0 or IsChanged() end,
    shop = function() return #PiecesForSale() > 0 end,
    store = function() return not Theme() end,
    apply = Theme,
    delete = Theme,
}

local function ShowActions(window)
    local shown = {}
    for i, name in ipairs(pages[page]) do
        shown[i] = {name = name, text = Localization.Get('cafe.' .. name), Do = actions[name], isMain = mainActions[name],
            isUseless = isUsable[name] and not isUsable[name]()}
    end
    ActionColumn.Fill(window, shown)
    local isOutside = Room() == Game.NCafeAreaType.Outdoor
    local hint = page ~= 'furniture' and page or selected ~= 0 and 'piece' or isOutside and 'view' or page
    local text = Localization.Get('cafe.hint.' .. hint)
    if page == 'preview' then text = text:format(Localization.Get(ThemeInPreview().Name)) end
    window:Child('Hint/Text'):Get('Engine.UiText').text = text
end

function Decorate.Refresh()
    local window = UI.GetWindowGameObject(Window)
    if not window then return end
    ShowList(window)
    ShowActions(window)
end

local function GoTo(name)
    return function()
        page = name
        Manager.Scene:OnDiyObjSelected(0)
        Decorate.Refresh()
    end
end

actions.furniture, actions.shop, actions.themes = GoTo('furniture'), GoTo('shop'), GoTo('themes')

function actions.turn() Manager.Scene:RotateSelectedItem(QuarterTurn) end

function actions.remove()
    Remove(Manager.Data:GetItem(selected))
    Decorate.Refresh()
end

function actions.undo()
    local undo = Localization.Get('cafe.undo')
    UI.Confirm(undo, Localization.Get('cafe.undoQuestion'), undo, function()
        Manager.Scene:OnDiyObjSelected(0)
        Manager.Editor:OnReset()
        Decorate.Refresh()
    end)
end

-- Saves if everything stands where it may. What doesn't shakes.
function actions.save()
    if Manager.Editor:GetUnvalidItemCount(Room(), true) > 0 then
        return Game.MessageBox.Simple(Localization.Get('cafe.invalid'))
    end
    CafeServer.Save(Room())
    Decorate.Close()
end

local function StartEditing()
    Manager.Editor:StartEditorMode()
    CafeTraining.Pause()
end

-- Shows the game's next theme in the room that it is for. Nothing of it is the player's.
function actions.preview()
    if IsChanged() then return Game.MessageBox.Simple(Localization.Get('cafe.saveFirst')) end
    previewed = previewed + 1
    local scene, theme, pieces = Manager.Scene, ThemeInPreview(), {}
    for _, one in pairs(theme.Items) do
        local piece = scene:GetYuLanItemByTmpId(one.Id)
        piece.Parent, piece.Room, piece.X, piece.Y, piece.Rotate = one.ParentGuid, theme.Area, one.X, one.Y, one.Rotate
        pieces[#pieces + 1] = piece
    end
    scene:OnYuLanTheme(theme.Area, pieces)
    GoTo('preview')()
end

function actions.endPreview()
    Manager.Scene:YuLanReset()
    StartEditing() -- which the preview has ended
    GoTo('themes')()
end

-- The server's answer shows the stored theme.
function actions.store() Manager.Data:ReqAddTheme(0, Room(), Localization.Get('cafe.theme')) end

function actions.apply()
    Manager.Data:GetArea(Room()).ThemeGuid = 0 -- else it does nothing while a single piece stands as the theme has it
    Manager.Scene:OnApplyTheme(Room(), Theme().Guid)
    GoTo('furniture')()
end

function actions.delete() Manager.Data:ReqDelTheme(Theme().Guid) end

-- What the game tells

-- A piece was dropped from the list onto a grid, or the selected one was put elsewhere.
local function OnGridSelected(arguments)
    local grid, x, y, isAdd = arguments[0], arguments[1], arguments[2], arguments[3]
    if not isAdd or chosen == 0 then return end
    local guid = chosen
    chosen = 0
    if Manager.Scene:AddDiyObj(guid, grid, x, y, nil) then
        Manager.Scene:OnDiyObjSelected(guid)
        Decorate.Refresh()
    end
end

local function OnSelected(arguments)
    selected = arguments[0]
    Manager.Scene:ShowObjGridList(selected)
    local window = UI.GetWindowGameObject(Window)
    if window then ShowActions(window) end
end

local listeners = {
    [Game.eEventName.OnCafeDiyGridSelected] = OnGridSelected,
    [Game.eEventName.OnCafeDiyObjSelected] = OnSelected,
    [Game.eEventName.OnNotifyHouseDataChange] = function() Decorate.Refresh() end,
}

function Decorate.Open(onClosed)
    if Decorate.isOpen then return end
    Decorate.isOpen, whenClosed = true, onClosed
    page, chosen, selected = 'furniture', 0, 0
    StartEditing()
    for event, listener in pairs(listeners) do Game.GlobalEvent.AddLuaEvent(event, listener) end
    UI.Open(Window):Child('Header/Title'):Get('Engine.UiText').text = Localization.Get('cafe.decorate')
    Decorate.Refresh()
end

-- The cafe is left, and the decoration ends with its scene.
function Decorate.Forget()
    Decorate.isOpen = false
    for event, listener in pairs(listeners) do Game.GlobalEvent.RemoveLuaEvent(event, listener) end
end

function Decorate.Close()
    if not Decorate.isOpen then return end
    Decorate.Forget()
    UI.Close(Window)
    if Manager.Scene:IsYuanlan() then Manager.Scene:YuLanReset() end
    Manager.Editor:EndEditorMode()
    CafeCustomers.UpdateSeats()
    if whenClosed then whenClosed() end
end

local function GiveUp()
    Manager.Editor:OnReset()
    Decorate.Close()
end

UI.scripts[Window] = {
    OnBack = function()
        if page == 'preview' then return actions.endPreview() end
        if page ~= 'furniture' then return actions.furniture() end
        if not IsChanged() then return Decorate.Close() end
        Game.MessageBox.Dialog(Localization.Get('cafe.decorate'), Localization.Get('cafe.keepQuestion'),
            Localization.Get('cafe.giveUp'), GiveUp, Localization.Get('cafe.save'), actions.save)
    end,
}

function Decorate.Tour(tour)
    local function Press(name) tour.Tap('UI_CafeEditor/Buttons/' .. name) end
    tour.Drag('UI_CafeEditor/List/Pieces/Piece1001', 'SceneRoot/CafeCenter', 1)
    tour.Picture('drawn')
    Press('turn')
    tour.Picture('turned')
    Press('shop')
    tour.Tap('UI_CafeEditor/List/Pieces/Piece1004')
    tour.Tap('UI_MessageBox/PanelBox/ImgBG/PnlOptions/BtnOpt2')
    tour.Picture('shop')
    Press('furniture')
    Press('save')
    tour.Wait(1)
    tour.Picture('decorated')

    tour.Tap('UI_Cafe/Buttons/decorate')
    Press('themes')
    Press('store')
    tour.Until(Theme, 'the stored theme')
    Press('preview')
    tour.Picture('preview')
    Press('endPreview')
    Press('furniture')
    tour.Tap('UI_CafeEditor/List/Pieces/Piece1009')
    tour.Picture('tiles')
    Press('themes')
    Press('apply')
    tour.Picture('applied')
    Press('save')
end

return Decorate
