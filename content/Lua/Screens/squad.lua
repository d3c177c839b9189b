-- The squad for the fights: who goes, and what each girl takes along. All changes are made to a copy until they are saved.
local ItemList = require('ItemList.lua')
local Equip, Localization, MessageBox, Player = Game.EquipManager, Game.Localization, Game.MessageBox, Game.Player

local Window = 'UI_Squad'
local Formation = 1 -- fights use this one
local Places, Helpers, Runes = 3, 3, 4
local WaitSeconds = 10 -- until the player is told that the server hasn't saved the squad yet

local squad     -- the copy
local saving    -- what the server hasn't answered yet: the player's id, and the squad
local choose    -- what is done with the item that is tapped in the list, while that is open
local offered   -- the items in the list

local function Text(key) return Localization.Get('ui.UI_Squad.' .. key) end
local function Part(path) return UI.GetWindowGameObject(Window):Child(path) end
local function Write(part, text) part:Get('Engine.UiText').text = text end

local function SetIcon(part, picture)
    part:SetActive(picture ~= nil)
    if picture then part:Get('Engine.RawImage').texture = Game.LuaUtils.LoadTexture2D(picture) end
end

local function Level(item) return Localization.Get('inventory.level'):format(item.Level) end

-- Calls a function with each group that has a girl, and returns its first result that isn't nil.
local function Find(matches)
    for place = 0, Places - 1 do
        local group = squad:GetGroup(place)
        if group.MainCharacterCard then
            local result = matches(group, place)
            if result ~= nil then return result end
        end
    end
end

local function IsSame(a, b) return a and b and a.Guid == b.Guid end

-- Returns the group that an item is in.
local function Owner(item) return Find(function(group) return group:Contain(item.Guid) and group or nil end) end

-- The list of what fits

-- Returns what a weapon or a rune adds to a girl's strength.
local function Bonus(item)
    local kind, bonus = item:GetItemType(), ''
    local function Add(key, value)
        if value > 0 then bonus = string.format('%s · %s %d', bonus, Text(key), value) end
    end
    if kind == emItemType.Weapon or kind == emItemType.Rune then Add('attack', item.AttackDamage) end
    if kind == emItemType.Rune then Add('hp', item.AddHp) end
    return bonus
end

local function FillCell(cell, index)
    local item = offered[index + 1]
    local owner, detail = Owner(item), Level(item) .. Bonus(item)
    if owner and IsSame(owner.MainCharacterCard, item) then
        detail = detail .. ' · ' .. Text('inSquad')
    elseif owner then
        detail = detail .. ' · ' .. Text('with'):format(owner.MainCharacterCard.Name)
    end
    ItemList.Fill(cell, index, item, detail, function(tapped) choose(tapped) end)
end

local function CloseList()
    choose = nil
    Part('Choose'):SetActive(false)
end

local ShowSquad

-- Lets the player tap one of the items. `TakeOut` empties the slot, where that is possible.
local function Offer(title, items, Take, TakeOut)
    local function Then(change)
        return function(item)
            CloseList()
            change(item)
            ShowSquad()
        end
    end
    offered, choose = items, Then(Take)
    Part('Choose'):SetActive(true)
    local board = Part('Choose/Board')
    Write(board:Child('Title'), title)
    board:Child('Empty'):SetActive(#items == 0)
    board:Child('TakeOut'):SetActive(TakeOut ~= nil)
    local clicks = board:Child('TakeOut'):Get('Engine.Button').onClick
    clicks:Clear()
    if TakeOut then clicks:Add(Then(TakeOut)) end
    local list = board:Child('List'):Get('Engine.RecyclingList')
    list.count = #items
    list:Refill()
end

-- The first weapon that she can use and nobody has.
local function FreeWeapon(card)
    for _, weapon in ipairs(ItemList.Collect {function(list) Equip.GetAllEquipByType(list, card.WeaponType) end}) do
        if not Owner(weapon) then return weapon end
    end
end

local function SetGirl(group, place, card)
    local other = Owner(card)
    if other and IsSame(other.MainCharacterCard, card) then
        if other ~= group and not squad:ChangePosition(place, squad:GetCardGroupIndex(other)) then
            other:Copy(group)
            other:Clear()
        end
        return
    end
    if other then other:RemoveFromDeputyCard(card) end
    group.MainCharacterCard, group.UseSkillCard = card, card
    if not group.Weapon or group.Weapon.D ~= card.WeaponType then
        group.Weapon = nil
        group.Weapon = FreeWeapon(card)
    end
end

local function OfferGirls(group, place)
    -- A girl leads one place only, whichever of her cards is there.
    local function Fits(card)
        return not Find(function(other)
            local main = other.MainCharacterCard
            return other ~= group and main.D == card.D and not IsSame(main, card) or nil
        end)
    end
    local cards = {}
    for _, card in ipairs(ItemList.Collect {Equip.GetAllCard}) do
        if Fits(card) then cards[#cards + 1] = card end
    end
    local isLast = squad:GetMainCardCount() == 1
    Offer(Text('girls'), cards, function(card) SetGirl(group, place, card) end,
        group.MainCharacterCard and not isLast and function() group:Clear() end or nil)
end

local function OfferWeapons(group)
    local weapons = ItemList.Collect {function(list) Equip.GetAllEquipByType(list, group.MainCharacterCard.WeaponType) end}
    Offer(Text('weapons'):format(group.MainCharacterCard.Name), weapons, function(weapon)
        local other = Owner(weapon)
        if other then other.Weapon = group.Weapon end -- they swap
        group.Weapon = weapon
    end)
end

local function OfferHelpers(group, slot)
    local cards, old = {}, group:GetDeputyCharacterCard(slot)
    for _, card in ipairs(ItemList.Collect {Equip.GetAllCard}) do
        local other = Owner(card)
        if not (other and IsSame(other.MainCharacterCard, card)) then cards[#cards + 1] = card end
    end
    Offer(Text('helpersOf'):format(group.MainCharacterCard.Name), cards, function(card)
        local other = Owner(card)
        if other then other:RemoveFromDeputyCard(card) end
        group:SetDeputyCharacterCard(old and slot or group:GetDeputyCardNum(), card)
    end, old and function() group:RemoveFromDeputyCard(old) end)
end

local function OfferRunes(group, slot)
    local old = group:GetRuneItem(slot)
    Offer(Text('runesOf'):format(group.MainCharacterCard.Name), ItemList.Collect {function(list) Equip.GetAllRunes(list, 0) end},
        function(rune)
            local other = Owner(rune)
            if other then other:RemoveFromRune(rune) end
            group:SetRuneItem(slot, rune)
        end, old and function() group:SetRuneItem(slot, nil) end)
end

-- The places

local function ShowSlots(list, count, GetItem, isUsable)
    for slot = 0, count - 1 do
        local cell, item = list:Child('Slot' .. slot + 1), GetItem(slot)
        SetIcon(cell:Child('Icon'), item and ItemList.Picture(item))
        cell:Child('Text'):SetActive(not item)
        UI.Enable(cell, isUsable)
    end
end

local function ShowPlace(part, place)
    local group = squad:GetGroup(place)
    local card = group.MainCharacterCard
    SetIcon(part:Child('Girl/Icon'), card and ItemList.Picture(card) or 'Menu/newcomer.png')
    Write(part:Child('Girl/Text'), card and card.Name or Text('free'))
    Write(part:Child('Girl/Detail'), card and Level(card) or '')
    Write(part:Child('Girl/Rank'), card and place == 0 and Text('leader') or '')

    local weapon = group.Weapon or card and Equip.GetDefaultWeapon(card.WeaponType)
    SetIcon(part:Child('Weapon/Icon'), weapon and weapon.Icon)
    Write(part:Child('Weapon/Text'), weapon and weapon.Name or '')
    UI.Enable(part:Child('Weapon'), card ~= nil)
    ShowSlots(part:Child('Helpers'), Helpers, function(slot) return group:GetDeputyCharacterCard(slot) end, card ~= nil)
    ShowSlots(part:Child('Runes'), Runes, function(slot) return group:GetRuneItem(slot) end, card ~= nil)

    for name, sum in pairs {Attack = group:GetTotalAttack(), Hp = group:GetTotalHp(), Shield = group:GetTotalShield()} do
        Write(part:Child('Sums/' .. name .. '/Text'), card and Game.Utils.FormatString(tostring(sum)) or '–')
    end
    part:Child('Lead'):SetActive(card ~= nil and place > 0)
end

-- Returns the squad that the server keeps, or will keep as soon as it answers.
local function Kept()
    return saving and saving.player == Player.me.id and saving.squad or Equip.GetEquipSolution(Formation)
end

local function IsChanged() return not Equip.IsEquipSolutionEqual(squad, Kept()) end

function ShowSquad()
    squad:Fixed() -- the first place is never free
    for place = 1, Places do ShowPlace(Part('Board/Places/Place' .. place), place - 1) end
    UI.Enable(Part('Board/Save'), IsChanged())
end

local function Guids(count, GetItem)
    local guids = {}
    for slot = 0, count - 1 do
        local item = GetItem(slot)
        guids[#guids + 1] = item and item.Guid or 0
    end
    return table.concat(guids, ', ')
end

local function Save()
    local groups = {}
    for place = 0, Places - 1 do
        local group = squad:GetGroup(place)
        local card, weapon = group.MainCharacterCard, group.Weapon
        groups[#groups + 1] = string.format('{"card": %d, "weapon": %d, "deputies": [%s], "runes": [%s]}',
            card and card.Guid or 0, weapon and weapon.Guid or 0,
            Guids(Helpers, function(slot) return group:GetDeputyCharacterCard(slot) end),
            Guids(Runes, function(slot) return group:GetRuneItem(slot) end))
    end

    local own = {player = Player.me.id, squad = Game.EquipSolution.Copy(squad)}
    own.squad.Name = squad.Name
    saving = own
    Player.TellServer('UpdateFormation',
        string.format('{"id": %d, "groups": [%s]}', Formation, table.concat(groups, ', ')), function(code)
            if saving ~= own then return end -- she has changed it again
            saving = nil
            MessageBox.Simple(Text(code == 0 and 'saved' or 'refused'))
            if UI.IsOpen(Window) then ShowSquad() end
        end)
    Game.Timer.Add(WaitSeconds, function()
        if saving == own then MessageBox.Simple(Text('waiting')) end
    end, true, true)
    ShowSquad()
end

local function Look()
    UI.GetWindowGameObject(Window):SetActive(false)
    Screens.Open('preview')
end

UI.WhenClosed(function(name)
    if name == 'UI_Preview' and UI.IsOpen(Window) then UI.GetWindowGameObject(Window):SetActive(true) end
end)

local function AddCells(list, template, names, Prepare)
    for place, name in ipairs(names) do
        local cell = Game.Utils.Clone(list:Child(template), list, true)
        cell.name = name
        Prepare(cell, place - 1)
    end
end

local function OnClick(part, action) part:Get('Engine.Button').onClick:Add(action) end

-- Once she is there, the rest of her place can be filled.
local function Slots(list, count, place, Open)
    local names = {}
    for slot = 1, count do names[slot] = 'Slot' .. slot end
    AddCells(list, 'Slot', names, function(cell, slot) OnClick(cell, function() Open(squad:GetGroup(place), slot) end) end)
end

local function Back(name)
    if choose then return CloseList() end
    if not IsChanged() then return UI.Close(name) end
    MessageBox.Dialog(Localization.Get('screen.squad'), Text('unsaved'), Text('forget'), function() UI.Close(name) end,
        Text('keep'), function()
            Save()
            UI.Close(name)
        end)
end

UI.scripts[Window] = {
    OnBack = Back,

    OnOpen = function(window)
        squad, choose = Equip.CopyEquipSolution(Formation):Clone(Kept()), nil
        AddCells(window:Child('Board/Places'), 'Place', {'Place1', 'Place2', 'Place3'}, function(part, place)
            OnClick(part:Child('Girl'), function() OfferGirls(squad:GetGroup(place), place) end)
            OnClick(part:Child('Weapon'), function() OfferWeapons(squad:GetGroup(place)) end)
            OnClick(part:Child('Lead'), function()
                squad:SetCaptain(place)
                ShowSquad()
            end)
            Slots(part:Child('Helpers'), Helpers, place, OfferHelpers)
            Slots(part:Child('Runes'), Runes, place, OfferRunes)
            AddCells(part:Child('Sums'), 'Sum', {'Attack', 'Hp', 'Shield'}, function(sum)
                Write(sum:Child('Title'), Text(sum.name:lower()))
            end)
        end)
        OnClick(window:Child('Board/Look'), Look)
        OnClick(window:Child('Board/Save'), Save)
        OnClick(window:Child('Choose'), CloseList)
        window:Child('Choose/Board/List'):Get('Engine.RecyclingList'):SetAfterItem(FillCell)
        ShowSquad()
    end,
}

return {
    order = 8,

    Open = function() UI.Open(Window) end,

    Tour = function(tour)
        local function Slot(path) return Window .. '/Board/Places/' .. path end
        local function Take(place) tour.Tap(Window .. '/Choose/Board/List/Content/Item' .. place) end
        local function Leader() return Equip.GetCardGroup(Formation, 0).MainCharacterCard end

        tour.Picture()
        local second = squad:GetGroup(1).MainCharacterCard.D
        tour.Tap(Slot('Place2/Lead'))
        tour.Check(squad:GetGroup(0).MainCharacterCard.D == second, 'The second girl doesn\'t lead.')
        tour.Tap(Slot('Place1/Weapon'))
        tour.Wait(0.3)
        tour.Picture('weapons')
        Take(2)
        tour.Tap(Slot('Place1/Runes/Slot1'))
        Take(1)

        -- The third girl makes room, and helps the first.
        tour.Tap(Slot('Place3/Girl'))
        tour.Tap(Window .. '/Choose/Board/TakeOut')
        tour.Tap(Slot('Place1/Helpers/Slot2'))
        Take(1)
        tour.Check(squad:GetGroup(0):GetDeputyCardNum() == 1, 'Nobody helps.')
        tour.Tap(Window .. '/Board/Save')
        tour.Until(function() return Leader().D == second and not IsChanged() end, 'the new squad')
        tour.Wait(0.5)
        tour.Picture('saved')

        tour.Tap(Window .. '/Board/Look')
        tour.Until(function() return UI.IsOpen('UI_Preview') end, 'the preview')
        tour.Key('Escape')
        tour.Tap(Slot('Place2/Lead'))
        tour.Key('Escape')
        tour.Until(MessageBox.IsDialogShow, 'the question about the unsaved squad')
        tour.Wait(0.5)
        tour.Picture('unsaved')
        tour.Key('Escape')
        tour.Tap(Slot('Place2/Lead'))
        tour.Key('Escape')
        tour.Check(not UI.IsOpen(Window), 'Esc leaves the window open.')
    end,
}
