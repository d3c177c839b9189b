-- What the player owns, as a scrolling list. A tap on an item tells more about it.
local ItemList = require('ItemList.lua')
local Equip, Localization, MessageBox = Game.EquipManager, Game.Localization, Game.MessageBox

local Window = 'UI_Inventory'
local Card, Weapon, Rune = emItemType.CharacterCard, emItemType.Weapon, emItemType.Rune

local items -- what the list shows: cards, weapons, runes, then the rest

-- Cards, weapons and runes have a level; of other things the player has several.
local function Detail(item)
    local kind = item:GetItemType()
    if kind ~= Card and kind ~= Weapon and kind ~= Rune then return Localization.Get('inventory.count'):format(item.Count) end
    return Localization.Get('inventory.level'):format(item.Level)
end

local function ShowDialog(item)
    local story = Localization.Get('item.' .. item.TemplateInfo.DescriptionIndex .. '.desc')
    local text, ok = story .. '\n' .. Detail(item), Localization.Get('ui.UI_MessageBox.ok')
    if item:GetItemType() ~= Card then return MessageBox.Dialog(item.Name, text, ok, function() end) end
    MessageBox.Dialog(item.Name, text, Localization.Get('ui.UI_Phone.comments'), function() UI.Open('UI_Phone', item) end, ok,
        function() end)
end

local function ShowItem(cell, index)
    local item = items[index + 1]
    ItemList.Fill(cell, index, item, Detail(item), ShowDialog)
end

UI.scripts[Window] = {
    OnBack = UI.Close,

    OnOpen = function(window)
        items = ItemList.Collect {Equip.GetAllCard, Equip.GetAllEquip, function(list) Equip.GetAllRunes(list, 0) end, Equip.GetAllItems}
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
        tour.Tap('UI_Inventory/List/Content/Item12')
        tour.Until(function() return MessageBox.IsDialogShow() end, 'the dialog')
        tour.Wait(0.5)
        tour.Picture('dialog')
        tour.Key('Escape')
        tour.Check(not MessageBox.IsDialogShow(), 'Esc leaves the dialog open.')
        tour.Key('Escape')
        tour.Check(not UI.IsOpen(Window), 'Esc leaves the window open.')
    end,
}
