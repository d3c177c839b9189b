-- Writes down what an account holds, to compare it after another login.
local Items, Player = Game.EquipManager, Game.Player

local TaskGroups, LastTask = {64, 901, 902, 903}, 110 -- the club's route, and each girl's pledges

local function Sorted(list, Describe)
    local lines = {}
    for _, one in pairs(list) do lines[#lines + 1] = Describe(one) end
    table.sort(lines)
    return table.concat(lines, ' ')
end

local function ItemsOf(Fill)
    local items = Items.NewItemList()
    Fill(items)
    return Sorted(items, function(item) return string.format('%s*%d:%d', item.Guid, item.Count or 1, item.Level or 0) end)
end

local function Squad()
    local solution, parts = Items.GetEquipSolution(1), {}
    for place = 0, 2 do
        local group = solution:GetGroup(place)
        for _, item in ipairs {group.MainCharacterCard or false, group.Weapon or false} do
            parts[#parts + 1] = item and tostring(item.Guid) or '-'
        end
    end
    return table.concat(parts, ' ')
end

local function Stars()
    local stars = {}
    for level in ipairs(Progress.maps) do stars[level] = Progress.Stars(level) end
    return table.concat(stars)
end

local function Tasks()
    local tasks = {}
    for _, group in ipairs(TaskGroups) do
        for task = 1, LastTask do
            local value = Player.GetTask(group, task)
            if value ~= 0 then tasks[#tasks + 1] = string.format('%d.%d=%d', group, task, value) end
        end
    end
    return table.concat(tasks, ' ')
end

-- Returns a text for each kind of thing.
local function Describe()
    local me = Player.me
    return {
        player = string.format('%s, level %d with %d', me.name, me.level, me.exp),
        gold = tostring(me.gold),
        stars = Stars(),
        cards = ItemsOf(Items.GetAllCard),
        equipment = ItemsOf(Items.GetAllEquip),
        items = ItemsOf(Items.GetAllItems),
        squad = Squad(),
        tasks = Tasks(),
        mails = Sorted(Account.Mails(), function(mail) return mail.id .. ':' .. mail.readflag end),
    }
end

return {Describe = Describe}
