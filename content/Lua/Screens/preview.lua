-- The player's girls and weapons as models. A drag turns them; "Next weapon" shows these one after the other.
local ItemList = require('ItemList.lua')
local Equip, Preview, Row, Vec3 = Game.EquipManager, Game.PreviewCamera, Game.PreviewItemCamera, Engine.Vec3

local Window = 'UI_Preview'
local GirlPlace, GirlScale = Vec3(3.75, -3.9, 25), 3.2 -- in a wide window; in others they are nearer or further aside
local WeaponPlace, MaxWeaponScale = Vec3(3, -0.4, 25), 9
local RowX, RowY = 1.2, -0.3
local RowDistance = 25 -- its weapons stand so far in front of it, times the scale
local WideWindow = 16 / 9
local GirlTurn = 205 -- degrees: she looks at the player, nearly
local Turn = 0.5 -- degrees a pixel
local Gold, Blue = Engine.Color(1, 0.84, 0.35, 1), Engine.Color(0.2, 0.42, 0.85, 1)

local items = {}
local shown    -- the item on the stage
local rowIndex -- the weapon that the row presents, or nil

-- Returns how wide the window is, compared with a wide one.
local function Width()
    local rect = UI.GetWindowGameObject(Window):Get('Engine.UiRect')
    return rect.width / rect.height / WideWindow
end

-- The longest weapon fits beside the list in a wide window.
local function WeaponScale() return MaxWeaponScale * math.min(1, Width()) end

local function Detail(item) return Game.Localization.Get('inventory.level'):format(item.Level) end

local function MarkShown(cell, item)
    cell:Child('Stripe'):Get('Engine.Image').color = item.Guid == shown.Guid and Gold or Blue
end

-- Names the item on the stage there, and marks it in the list.
local function ShowNames(item)
    shown = item
    local window = UI.GetWindowGameObject(Window)
    window:Child('Stage/Name'):Get('Engine.UiText').text = item.Name
    window:Child('Stage/Detail'):Get('Engine.UiText').text = Detail(item)
    for _, cell in pairs(window:Child('List/Content'):Children()) do
        MarkShown(cell, items[tonumber(cell.name:match('%d+'))])
    end
end

local function ShowItem(item)
    rowIndex = nil
    local isCard = item:GetItemType() == emItemType.CharacterCard
    Preview.SetScale(isCard and GirlScale or WeaponScale())
    local place = isCard and GirlPlace or WeaponPlace
    Preview.Show(item, Vec3(place.x * Width(), place.y, place.z), true, '')
    if isCard then Preview.SetRotation(0, GirlTurn, 0) end
    ShowNames(item)
end

-- Each call presents the next weapon.
local function ShowRow()
    local weapons = Equip.NewItemList()
    Equip.GetAllEquip(weapons)
    if not rowIndex then
        Preview.StopCoroutine()
        Row.Clear()
        local scale = WeaponScale()
        Row.SetScale(scale)
        local place = Vec3(RowX * Width(), RowY, RowDistance * (1 - scale))
        for _, weapon in pairs(weapons) do Row.AddShow(weapon, place, false, '') end
        rowIndex = -1
    end
    rowIndex = (rowIndex + 1) % #weapons
    Row.Show(rowIndex, 1)
    ShowNames(weapons[rowIndex])
end

local function FillCell(cell, index)
    local item = items[index + 1]
    ItemList.Fill(cell, index, item, Detail(item), ShowItem)
    MarkShown(cell, item)
end

UI.scripts[Window] = {
    OnBack = UI.Close,

    OnOpen = function(window)
        items = ItemList.Collect {Equip.GetAllCard, Equip.GetAllEquip}
        shown = items[1]
        local list = window:Child('List'):Get('Engine.RecyclingList')
        list:SetAfterItem(FillCell)
        list.count = #items
        list:Refill()
        window:Child('Row'):Get('Engine.Button').onClick:Add(ShowRow)
        Game.LuaUtils.AddEventTrigger(window:Child('Stage'), 5, function(drag)
            Preview.RotationAnchorWeapon(0, -drag.movement.x * Turn, 0)
        end)
        Preview.Show()
        ShowItem(items[1])
    end,

    OnClose = function()
        Preview.StopCoroutine()
        Row.Hide()
    end,
}

return {
    order = 20,

    Open = function() UI.Open(Window) end,

    Tour = function(tour)
        tour.Wait(0.5)
        tour.Picture()
        tour.Drag('UI_Preview/Stage', {-200, 0})
        tour.Wait(0.3)
        tour.Picture('turned')
        tour.Tap('UI_Preview/List/Content/Item5')
        tour.Wait(0.5)
        tour.Picture('weapon')

        local girl
        Preview.AddCacheCharactor(items[2], Vec3(0.5, -3.6, 30), Vec3(0, 160, 0), Vec3(2, 2, 2), 'wave',
            function(built) girl = built end)
        tour.Check(girl, 'No girl was built in the cache.')
        tour.Wait(0.3)
        tour.Picture('cache')
        Preview.RemoveAllCache()

        tour.Tap('UI_Preview/Row')
        tour.Tap('UI_Preview/Row')
        tour.Wait(0.3)
        tour.Picture('row')
        tour.Key('Escape')
        tour.Check(Engine.Scene.Find('CanvasCamera'):Child('Anchor'):ChildCount() == 0, 'A model stays behind.')
    end,
}
