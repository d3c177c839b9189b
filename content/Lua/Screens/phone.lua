-- The phone: the school's chat, the girls' letters, and what players say about a card.
--
--     UI.Open('UI_Phone', card)   opens the talk about a card
local Events, Localization, Names = Game.GlobalEvent, Game.Localization, Game.eEventName
local Comments, Letters = Game.CommentManager, Game.PhoneMsgMgr

local Window = 'UI_Phone'
local Everybody = 1 -- a kind of chat
local Read, Add = 0, 1 -- operations on comments
local Choices = 2 -- of answers to a letter
local MaxLineLetters = 80
local Girls = {'mira', 'tomo', 'suzu'}
local Blue, Plain = Engine.Color(0.2, 0.42, 0.85, 1), Engine.Color(0.15, 0.19, 0.29, 0.94)

local contacts -- each has a name, text, icon, isNew, Lines, and either Say or Replies
local open     -- the name of the one that is shown
local card     -- the talk about it is among the contacts

local function Text(key, ...) return Localization.Get('ui.UI_Phone.' .. key):format(...) end
local function Part(path) return UI.GetWindowGameObject(Window):Child(path) end
local function Write(part, text) part:Get('Engine.UiText').text = text end
local function Masked(text) return Game.TextFilter.Instance:Filter(text) end
local function Me() return Game.Player.me.name end

local function Chat()
    return {
        name = 'chat',
        text = Text('chat'),
        icon = 'Menu/online.png',
        Lines = function() return {table.unpack(Account.chat)} end,
        Say = function(text) Game.Player.me:SendChatMessage(text, Everybody, 0, '') end,
    }
end

local function CardTalk()
    local thread = card.TemplateInfo.TemplateId
    if not Comments.CheckCommentTime(thread) then Comments.SendGetCommentDB(thread, Read) end
    return {
        name = 'card',
        text = Text('about', card.Name),
        icon = string.format('Npc/icon_girl_%02d.png', card.D),
        Lines = function()
            local lines, list = {}, Comments.GetCommentList(thread)
            for i = 0, list and list:itemlist_size() - 1 or -1 do
                local comment = list:itemlist(i)
                lines[#lines + 1] = {comment.rolename, Masked(comment.comment)}
            end
            return lines
        end,
        Say = function(text)
            Comments.SendGetCommentDB(thread, Add, text)
            Comments.SendGetCommentDB(thread, Read)
        end,
    }
end

-- A letter has a topic for each level after which she wrote. An answer is the number 11 or 12.
local function Letter(letter)
    local girl = letter.Initiator
    local function Of(topic, part) return Localization.Get(string.format('letter.%d.%s', topic, part)) end
    local function Topics()
        local topics = {}
        while letter.TopicId[#topics] ~= 0 do topics[#topics + 1] = {letter.TopicId[#topics], letter.MsgId[#topics][0]} end
        return topics
    end
    local function Unanswered()
        for _, topic in ipairs(Topics()) do
            if topic[2] == 0 then return topic[1] end
        end
    end
    local name = Localization.Get('item.' .. Girls[girl])
    return {
        name = Girls[girl],
        text = name,
        icon = string.format('Npc/icon_girl_%02d.png', girl),
        isNew = Unanswered() ~= nil,
        Lines = function()
            local lines = {}
            for _, topic in ipairs(Topics()) do
                local id, answer = table.unpack(topic)
                lines[#lines + 1] = {name, Of(id, 'text')}
                if answer ~= 0 then
                    lines[#lines + 1] = {Me(), Of(id, answer)}
                    lines[#lines + 1] = {name, Of(id, answer .. '.then')}
                end
            end
            return lines
        end,
        Replies = function()
            local topic, replies = Unanswered(), {}
            for choice = 11, topic and 10 + Choices or 10 do
                replies[#replies + 1] = {Of(topic, choice), function()
                    Letters.AddLetterReplyInfo(girl, topic, choice)
                    Game.Player.TellServer('AnswerLetter',
                        string.format('{"girl": %d, "topic": %d, "answer": %d}', girl, topic, choice))
                end}
            end
            return replies
        end,
    }
end

-- Copies a list's hidden template.
local function AddCopy(list, template, name)
    local copy = Game.Utils.Clone(list:Child(template), list, true)
    copy.name = name
    return copy
end

local function Clear(list, templates)
    for _, copy in pairs(list:Children()) do
        if not templates[copy.name] then Engine.Scene.DestroyNow(copy) end
    end
end

local Refresh

local function ShowTalk(contact)
    local lines, content = contact.Lines(), Part('Board/Talk/Lines/Content')
    if #lines == 0 then lines[1] = {contact.text, Text('empty')} end
    Clear(content, {Mine = true, Theirs = true})
    for place, line in ipairs(lines) do
        local copy = AddCopy(content, line[1] == Me() and 'Mine' or 'Theirs', 'Line' .. place)
        Write(copy:Child('Plate/Name'), line[1])
        Write(copy:Child('Plate/Text'), line[2])
        copy:Child('Plate/Text'):Get('Engine.UiText').takesMarks = not contact.Say -- what players write shows as typed
    end
    Part('Board/Talk/Lines'):Get('Engine.ScrollView'):SetVerticalPosition(0)

    Part('Board/Talk/Say'):SetActive(contact.Say ~= nil)
    local list = Part('Board/Talk/Replies')
    list:SetActive(contact.Replies ~= nil)
    Clear(list, {Reply = true})
    for place, reply in ipairs(contact.Replies and contact.Replies() or {}) do
        local button = AddCopy(list, 'Reply', 'Reply' .. place)
        Write(button:Child('Text'), reply[1])
        button:Get('Engine.Button').onClick:Add(function()
            reply[2]()
            Refresh()
        end)
    end
end

function Refresh()
    if not UI.IsOpen(Window) then return end
    local letters = Letters.NewLetterList()
    Letters.GetAllLetterInfo(letters)
    contacts = {Chat()}
    if card then table.insert(contacts, 1, CardTalk()) end
    for _, letter in pairs(letters) do
        if Girls[letter.Initiator] then contacts[#contacts + 1] = Letter(letter) end
    end

    for _, contact in ipairs(contacts) do open = open or contact.isNew and contact.name end
    open = open or 'chat'

    local list = Part('Board/Contacts')
    Clear(list, {Contact = true})
    for _, contact in ipairs(contacts) do
        local button, name = AddCopy(list, 'Contact', contact.name), contact.name
        Write(button:Child('Text'), contact.text)
        button:Child('Icon'):Get('Engine.RawImage').texture = Game.LuaUtils.LoadTexture2D(contact.icon)
        button:Child('New'):SetActive(contact.isNew == true)
        button:Get('Engine.Image').color = name == open and Blue or Plain
        button:Get('Engine.Button').onClick:Add(function()
            open = name
            Refresh()
        end)
        if name == open then ShowTalk(contact) end
    end
end

local function Send()
    local field = Part('Board/Talk/Say/Input'):Get('Engine.InputField')
    local text = field.text:match('^%s*(.-)%s*$')
    if (utf8.len(text) or math.huge) > MaxLineLetters then
        return Game.MessageBox.Simple(Text('tooLong', MaxLineLetters))
    end
    field.text = ''
    for _, contact in ipairs(contacts) do
        if contact.name == open and text ~= '' then contact.Say(text) end
    end
end

local Changes = {Names.OnNotifyChatChange, Names.OnNotifyCommentDataChange}

UI.scripts[Window] = {
    OnBack = UI.Close,

    OnOpen = function(window, about)
        card = about
        open = card and 'card' -- else who waits for an answer
        local clicks = window:Child('Board/Talk/Say/Send'):Get('Engine.Button').onClick
        clicks:Clear() -- it may be open already
        clicks:Add(Send)
        local input = window:Child('Board/Talk/Say/Input')
        local ending = input:Get('Engine.InputField').onEndEdit
        ending:Clear()
        ending:Add(function()
            if not Engine.Input.Typed():find('\n') then return end -- she merely taps something else
            Send()
            Engine.EventSystem.Current().selected = input -- for her next line
        end)
        for _, event in ipairs(Changes) do
            Events.RemoveLuaEvent(event, Refresh)
            Events.AddLuaEvent(event, Refresh)
        end
        Refresh()
    end,

    OnClose = function()
        for _, event in ipairs(Changes) do Events.RemoveLuaEvent(event, Refresh) end
    end,
}

return {
    order = 9,

    -- Letters that wait for an answer.
    CountNew = function()
        local letters, count = Letters.NewLetterList(), 0
        Letters.GetAllLetterInfo(letters)
        for _, letter in pairs(letters) do
            if Girls[letter.Initiator] and Letter(letter).isNew then count = count + 1 end
        end
        return count
    end,

    Open = function() UI.Open(Window) end,

    Tour = function(tour)
        local function Write(text)
            tour.Tap(Window .. '/Board/Talk/Say/Input')
            tour.Type(text)
        end

        Write('Is anybody on the roof?\n')
        tour.Until(function() return #Account.chat == 1 end, 'the line in the chat')
        tour.Type('Hello?\n')
        tour.Until(function() return #Account.chat == 2 end, 'the next line')
        tour.Picture()

        -- Mira writes after the first level.
        Game.Player.CallServer('LevelEnd', '{"level": 1, "stars": 3, "coins": 0}')
        tour.Until(Letters.CheckLetterUnRead, 'a letter')
        tour.Key('Escape')
        UI.Open(Window)
        tour.Tap(Window .. '/Board/Contacts/mira')
        tour.Wait(0.5)
        tour.Picture('letter')
        tour.Tap(Window .. '/Board/Talk/Replies/Reply2')
        tour.Check(not Letters.CheckLetterUnRead(), 'The letter isn\'t answered.')
        tour.Wait(0.5)
        tour.Picture('answered')

        UI.Open(Window, Account.Cards()[2])
        Write('She repairs everything!')
        tour.Tap(Window .. '/Board/Talk/Say/Send')
        tour.Until(function() return #contacts[1].Lines() == 1 end, 'the comment')
        tour.Wait(0.5)
        tour.Picture('comment')
        tour.Key('Escape')
        tour.Check(not UI.IsOpen(Window), 'Esc leaves the window open.')
    end,
}
