-- The player's mails, and what is attached to them.
local ItemList = require('ItemList.lua')
local Events, Localization, Mails, MessageBox = Game.GlobalEvent, Game.Localization, Game.EmailManager, Game.MessageBox
local MailsChanged = Game.eEventName.OnNotifyMailDataChange

local Window = 'UI_Mail'
local Taken = 3 -- a kind of change
local ShownGifts = 3
local Gold, Blue, Plain = Engine.Color(1, 0.84, 0.35, 1), Engine.Color(0.2, 0.42, 0.85, 1), Engine.Color(0.21, 0.27, 0.38, 1)

local mails = {} -- in the order of the list, which stays while the window is open
local shown      -- the id of the mail beside the list

-- The server's own texts are keys of the language table.
local function Text(text) return text:find('^mail%.') and Localization.Get(text) or text end

local function Write(path, text) UI.GetWindowGameObject(Window):Child(path):Get('Engine.UiText').text = text end

local function Place(id)
    for place, mail in ipairs(mails) do
        if mail.id == id then return place end
    end
end

local function HasGifts(mail) return mail:itemlist_size() > 0 end

local function ItemOf(gift) return Game.ItemMgr.CreateItem(gift.g, gift.d, gift.p, gift.l) end

local function Describe(gift, item) return gift.count > 1 and string.format('%s × %d', item.Name, gift.count) or item.Name end

local function ShowGifts(list, mail)
    for _, cell in pairs(list:Children()) do
        if cell.name ~= 'Gift' then Engine.Scene.DestroyNow(cell) end
    end
    for place = 1, math.min(mail:itemlist_size(), ShownGifts) do
        local gift = mail:itemlist(place - 1)
        local cell, item = Game.Utils.Clone(list:Child('Gift'), list, true), ItemOf(gift)
        cell.name = 'Gift' .. place
        cell:Child('Icon'):Get('Engine.RawImage').texture = Game.LuaUtils.LoadTexture2D(ItemList.Picture(item))
        cell:Child('Text'):Get('Engine.UiText').text = Describe(gift, item)
    end
end

local function ShowLetter(mail)
    local letter = UI.GetWindowGameObject(Window):Child('Board/Letter')
    letter:SetActive(mail ~= nil)
    if not mail then return end
    Write('Board/Letter/Title', Text(mail.title))
    Write('Board/Letter/Sender', string.format('%s · %s', Text(mail.sender), os.date('%Y-%m-%d %H:%M', mail.recvtime)))
    Write('Board/Letter/Text', Text(mail.content))
    ShowGifts(letter:Child('Gifts'), mail)
    letter:Child('Take'):SetActive(HasGifts(mail))
end

local function List() return UI.GetWindowGameObject(Window):Child('Board/List'):Get('Engine.RecyclingList') end

local function Read(mail)
    shown = mail and mail.id
    ShowLetter(mail)
    List():Refresh()
    if mail and mail.readflag == 0 then Mails.ClickSetMailRead(mail.id, false) end
end

local function FillCell(cell, index)
    local mail = mails[index + 1]
    local isUnread = mail.readflag == 0
    cell.name = 'Mail' .. mail.id
    cell:Child('Name'):Get('Engine.UiText').text = Text(mail.title)
    cell:Child('Name'):Get('Engine.UiText').color = isUnread and Gold or Engine.Color(1, 1, 1, 1)
    cell:Child('Detail'):Get('Engine.UiText').text = Text(mail.sender)
    cell:Child('Stripe'):Get('Engine.Image').color = mail.id == shown and Gold or isUnread and Blue or Plain
    cell:Child('Frame/Icon'):Get('Engine.RawImage').texture = Game.LuaUtils.LoadTexture2D(
        HasGifts(mail) and ItemList.Picture(ItemOf(mail:itemlist(0))) or 'Menu/mail.png')
    local clicks = cell:Get('Engine.Button').onClick
    clicks:Clear()
    clicks:Add(function() Read(mail) end)
end

local function Refresh()
    local old = mails
    mails = {}
    local all, known = Account.Mails(), {}
    for _, mail in ipairs(all) do known[mail.id] = mail end
    for _, mail in ipairs(old) do
        if known[mail.id] then mails[#mails + 1] = known[mail.id] end
        known[mail.id] = nil
    end
    local latest = 0
    for _, mail in ipairs(all) do
        if known[mail.id] then
            latest = latest + 1
            table.insert(mails, latest, mail)
        end
    end

    local board, hasGifts = UI.GetWindowGameObject(Window):Child('Board'), false
    for _, mail in ipairs(mails) do hasGifts = hasGifts or HasGifts(mail) end
    board:Child('Empty'):SetActive(#mails == 0)
    board:Child('TakeAll'):SetActive(#mails > 0)
    UI.Enable(board:Child('TakeAll'), hasGifts)
    local list = List()
    list.count = #mails
    list:Refill(math.max(0, (Place(shown) or 1) - 1))
    ShowLetter(mails[Place(shown)])
end

-- Tells what the player has got.
local function Praise(gifts)
    local names = {}
    for _, gift in pairs(gifts) do names[#names + 1] = Describe(gift, ItemOf(gift)) end
    if #names > 0 then MessageBox.Simple(Localization.Get('ui.UI_Mail.taken'):format(table.concat(names, ', '))) end
end

local function OnChange(arguments)
    if arguments[0] == Taken then Praise(arguments[1]) end
    Refresh()
end

local function Delete()
    local mail = mails[Place(shown)]
    local function Do()
        local neighbour = mails[Place(mail.id) + 1] or mails[Place(mail.id) - 1]
        Mails.ClickDeleteMail({mail.id})
        Read(neighbour)
    end
    if not HasGifts(mail) then return Do() end
    local delete = Localization.Get('ui.UI_Mail.delete')
    UI.Confirm(delete, Localization.Get('ui.UI_Mail.loseGifts'), delete, Do)
end

local function TakeAll()
    local ids = {}
    for _, mail in ipairs(mails) do
        if HasGifts(mail) then ids[#ids + 1] = mail.id end
    end
    Mails.ClickGetMailItem(ids, false)
end

UI.scripts[Window] = {
    OnBack = UI.Close,

    OnOpen = function(window)
        mails, shown = {}, nil
        local board = window:Child('Board')
        local function Button(path, onClick) board:Child(path):Get('Engine.Button').onClick:Add(onClick) end
        Button('TakeAll', TakeAll)
        Button('Letter/Take', function() Mails.ClickGetMailItem({shown}, false) end)
        Button('Letter/Delete', Delete)
        List():SetAfterItem(FillCell)
        Events.RemoveLuaEvent(MailsChanged, OnChange) -- it may be open already
        Events.AddLuaEvent(MailsChanged, OnChange)
        Refresh()
        Read(mails[1])
    end,

    OnClose = function() Events.RemoveLuaEvent(MailsChanged, OnChange) end,
}

return {
    order = 6,

    CountNew = Mails.GetUnReadMailNum,
    Open = function() UI.Open(Window) end,

    Tour = function(tour)
        local function Item(id) return Window .. '/Board/List/Content/Mail' .. id end

        local first = #mails
        tour.Until(function() return Mails.GetUnReadMailNum() < first end, 'the mail to be read')
        tour.Picture()
        tour.Tap('UI_Mail/Board/Letter/Take')
        tour.Until(function() return not HasGifts(mails[1]) end, 'the gifts')
        tour.Wait(0.5)
        tour.Picture('taken')

        -- A win brings the next one while the window is open.
        Game.Player.CallServer('LevelEnd', '{"level": 1, "stars": 3, "coins": 0}')
        tour.Until(function() return #mails == first + 1 end, 'a mail')
        tour.Tap(Item(#mails))
        tour.Wait(0.5)
        tour.Picture('new')
        tour.Tap('UI_Mail/Board/Letter/Delete')
        tour.Until(MessageBox.IsDialogShow, 'the question')
        tour.Key('Escape')
        tour.Tap('UI_Mail/Board/TakeAll')
        tour.Until(function() return not HasGifts(mails[1]) end, 'all gifts')
        for count = first, 0, -1 do
            tour.Tap('UI_Mail/Board/Letter/Delete')
            tour.Until(function() return #mails == count end, 'the end of a mail')
        end
        tour.Wait(0.5)
        tour.Picture('empty')
        tour.Key('Escape')
        tour.Check(not UI.IsOpen(Window), 'Esc leaves the window open.')
    end,
}
