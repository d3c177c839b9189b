-- What the lists of the player's items have in common.
local Equip = Game.EquipManager

local ItemList = {}

-- Returns the items that these queries of the inventory find, in this order.
function ItemList.Collect(queries)
    local items = {}
    for _, query in ipairs(queries) do
        local found = Equip.NewItemList()
        query(found)
        for _, item in pairs(found) do items[#items + 1] = item end
    end
    return items
end

function ItemList.Picture(item)
    if item:GetItemType() == emItemType.CharacterCard then return string.format('Npc/icon_girl_%02d.png', item.D) end
    return item.Icon
end

-- Shows an item in a cell of the list, counted from 0.
function ItemList.Fill(cell, index, item, detail, onTap)
    cell.name = 'Item' .. index + 1
    cell:Child('Name'):Get('Engine.UiText').text = item.Name
    cell:Child('Detail'):Get('Engine.UiText').text = detail
    cell:Child('Frame/Icon'):Get('Engine.RawImage').texture = Game.LuaUtils.LoadTexture2D(ItemList.Picture(item))

    local clicks = cell:Get('Engine.Button').onClick
    clicks:Clear()
    clicks:Add(function() onTap(item) end)
end

return ItemList
