-- What the player owns, as a scrolling list; a tap tells more.
local Equip, Localization = Game.EquipManager, Game.Localization

local Window = 'UI_Inventory'
local Types = Game.emItemType

local items -- what the list shows

-- Cards first, then weapons, then the rest.
local function Collect()
    items = {}
    for _, query in ipairs {Equip.GetAllCard, Equip.GetAllEquip, Equip.GetAllItems} do
        local found = Equip.NewItemList()
        query(found)
        for _, item in pairs(found) do items[#items + 1] = item end
    end
end

local function Picture(item)
    if item:GetItemType() == Types.CharacterCard then return string.format('Npc/icon_girl_%02d.png', item.D) end
    return item.Icon
end

local function Detail(item)
    if item.Level then return Localization.Get('inventory.level'):format(item.Level) end
    return Localization.Get('inventory.count'):format(item.Count)
end

local function ShowItem(cell, index)
    local item = items[index + 1]
    cell:Child('Name'):Get('Engine.UiText').text = item.Name
    cell:Child('Detail'):Get('Engine.UiText').text = Detail(item)
end

UI.scripts[Window] = {
    OnBack = UI.Close,
    OnOpen = function(window)
        Collect()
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
        tour.Wait(0.5)
        tour.Picture()
    end,
}
