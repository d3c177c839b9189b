-- What the player owns, as a scrolling list. A tap on an item tells more about it.
local Equip, Localization, MessageBox = Game.EquipManager, Game.Localization, Game.MessageBox

local Window = 'UI_Inventory'
local Card, Weapon = emItemType.CharacterCard, emItemType.Weapon

local items -- what the list shows: cards, weapons, then the rest

local function CollectItems()
    items = {}
    for _, query in ipairs {Equip.GetAllCard, Equip.GetAllEquip, Equip.GetAllItems} do
        local found = Equip.NewItemList()
        query(found)
        for _, item in pairs(found) do items[#items + 1] = item end
    end
end

local function Picture(item)
    if item:GetItemType() == Card then return string.format('Npc/icon_girl_%02d.png', item.D) end
    return item.Icon
end

-- Cards and weapons have a level; of other things the player has several.
local function Detail(item)
    local kind = item:GetItemType()
    if kind ~= Card and kind ~= Weapon then return Localization.Get('inventory.count'):format(item.Count) end
    return Localization.Get('inventory.level'):format(item.Level)
end

local function ShowDialog(item)
    local story = Localization.Get('item.' .. item.TemplateInfo.DescriptionIndex .. '.desc')
    MessageBox.Dialog(item.Name, story .. '\n' .. Detail(item), Localization.Get('ui.UI_MessageBox.ok'), function() end)
end

local function ShowItem(cell, index)
    local item = items[index + 1]
    cell.name = 'Item' .. index + 1
    cell:Child('Name'):Get('Engine.UiText').text = item.Name
    cell:Child('Detail'):Get('Engine.UiText').text = Detail(item)
    cell:Child('Frame/Icon'):Get('Engine.RawImage').texture = Game.LuaUtils.LoadTexture2D(Picture(item))

    local clicks = cell:Get('Engine.Button').onClick
    clicks:Clear()
    clicks:Add(function() ShowDialog(item) end)
end

UI.scripts[Window] = {
    OnBack = UI.Close,

    OnOpen = function(window)
        CollectItems()
        local list = window:Child('List'):Get('Engine.RecyclingList')
        list:SetAfterItem(ShowItem)
        list.count = #items
        list:Refill()
    end,
}

return {
    order = 10,

    Open = function() UI.Open(Window) end,

    Tour = function(tour)
        tour.Picture()
        tour.Drag('UI_Inventory/List/Content/Item9', {0, 400})
        tour.Wait(1)
        tour.Tap('UI_Inventory/List/Content/Item13')
        tour.Until(function() return MessageBox.IsDialogShow() end, 'the dialog')
        tour.Wait(0.5)
        tour.Picture('dialog')
        tour.Key('Escape')
        tour.Check(not MessageBox.IsDialogShow(), 'Esc leaves the dialog open.')
        tour.Key('Escape')
        tour.Check(not UI.IsOpen(Window), 'Esc leaves the window open.')
    end,
}
