-- The screen on which the player sends girls to the rooms, by taps and drags, and to their training.
local Girl, Localization = Game.Girl, Game.Localization

local Window = 'UI_Girlassign'
local Rooms = {{'caferoom', 1}, {'rest', 2}, {'dorm', 6}}
local ShownGirls = 3 -- cells in the list of all girls

local places = {} -- the name of each girl's cell in a room, by her nickname

local function Cells(window, room) return window:Child(room .. '/Scroll/grid'):Children() end

local function Name(cell) return cell:Child('name/Text'):Get('Engine.UiText') end

local function Put(cell, girlId)
    local picture = cell:Child('Image')
    picture:SetActive(girlId ~= nil)
    Name(cell).text = girlId and Girl.GetNickName(girlId) or ''
    cell:Child('Select/Text'):Get('Engine.UiText').text = Name(cell).text
    if girlId then picture:Get('Engine.Image').sprite = Game.LuaUtils.LoadSprite(Girl.IconPath(girlId)) end
end

-- Tells a cell where the others are. The badges are this script's: who has one could neither be tapped nor dragged.
local function Connect(window, cell)
    local function Grid(room) return window:Child(room .. '/Scroll/grid') end
    local taps, drags = cell:Get('GirlassignClickcontrol'), cell:Get('GirlassignDragitem')
    taps.obj_girls_parent = Grid('girl')
    taps.obj_Cafes, taps.obj_Rests, taps.obj_Dorms = Grid('caferoom'), Grid('rest'), Grid('dorm')
    drags.img_dragicon = window:Child('Dragged')
    drags.obj_dorm, drags.obj_caferoom, drags.obj_rest = window:Child('dorm'), window:Child('caferoom'), window:Child('rest')
end

-- Says in the list where each girl lives.
local function ShowHomes(window)
    for _, cell in pairs(Cells(window, 'girl')) do
        local place = places[Name(cell).text]
        cell:Child('status'):SetActive(false)
        cell:Child('status/Text'):Get('Engine.UiText').text = ''
        cell:Child('Home'):SetActive(place ~= nil)
        if place then cell:Child('Home/Text'):Get('Engine.UiText').text = Localization.Get('cafe.' .. place.room) end
    end
end

-- Fills the cells as the server knows it.
local function ShowGirls(window)
    places = {}
    for _, room in ipairs(Rooms) do
        local here, name = {}, room[1]
        for _, entry in ipairs(CafeServer.state.girls) do
            if entry[1] == room[2] then here[#here + 1] = entry[2] end
        end
        for i, cell in pairs(Cells(window, name)) do
            local girl = here[i + 1]
            Put(cell, girl)
            if girl then places[Girl.GetNickName(girl)] = {room = name, cell = cell.name} end
        end
    end
    ShowHomes(window)
end

local function Show(window)
    for _, room in ipairs {'girl', 'caferoom', 'rest', 'dorm'} do
        for _, cell in pairs(Cells(window, room)) do Connect(window, cell) end
        window:Child(room .. '/Title'):Get('Engine.UiText').text = Localization.Get('cafe.' .. room)
    end
    local girls = {}
    Game.Player.ForeachGirl(function(girl) girls[#girls + 1] = girl.Id end)
    for i, cell in pairs(Cells(window, 'girl')) do Put(cell, girls[i + 1]) end
    ShowGirls(window)
end

-- Returns where the cells have the girls now. Who was put into a second place has moved there.
local function NewPlaces(window)
    local now = {}
    for _, room in ipairs(Rooms) do
        for _, cell in pairs(Cells(window, room[1])) do
            local girl = Name(cell).text
            local before = places[girl]
            local isOld = before and before.cell == cell.name
            if girl ~= '' and not (isOld and now[girl]) then
                if now[girl] then Put(now[girl].object, nil) end
                now[girl] = {room = room[1], cell = cell.name, object = cell}
            elseif girl ~= '' then
                Put(cell, nil)
            end
        end
    end
    return now
end

local function Train(girlId)
    if GirlCommon.CsGetTraining(girlId) then return CafeServer.Ask('CafeTrainEnd', '{"girl": %d}', girlId) end
    CafeServer.Ask('CafeTrain', '{"girl": %d, "place": %d}', girlId, CafeTraining.FreePlace())
end

-- For each girl there is a button that begins her training, or ends it.
local function ShowTraining(window)
    local row, place = window:Child('Training'), 0
    Game.Player.ForeachGirl(function(girl)
        place = place + 1
        if place > ShownGirls then return end
        local button = row:Child('Train' .. girl.Id)
        if not button then
            button = Game.Utils.Clone(row:Child('Train'), row, true)
            button.name = 'Train' .. girl.Id
            button:Get('Engine.Button').onClick:Add(function() Train(girl.Id) end)
        end
        local text = GirlCommon.CsGetTraining(girl.Id) and 'cafe.EndTrain' or 'cafe.Train'
        button:Child('Text'):Get('Engine.UiText').text = Girl.GetNickName(girl.Id) .. ': ' .. Localization.Get(text)
    end)
end

UI.scripts[Window] = {
    OnBack = UI.Close,
    OnOpen = function(window)
        Show(window)
        ShowTraining(window)
        window:Child('How'):Get('Engine.UiText').text = Localization.Get('cafe.hint.girls')
    end,
    Refresh = function() ShowTraining(UI.GetWindowGameObject(Window)) end,

    -- The cells have changed: the server is told who is where.
    UpdateGirls = function()
        local window = UI.GetWindowGameObject(Window)
        local now, girls = NewPlaces(window), {}
        for _, room in ipairs(Rooms) do
            local here = {}
            for _, cell in pairs(Cells(window, room[1])) do
                local girl = Name(cell).text
                if girl ~= '' then here[#here + 1] = Girl.NickName2Id(girl) end
            end
            girls[room[1]] = here
        end
        if #girls.caferoom == 0 then
            Game.MessageBox.Simple(Localization.Get('ui.UI_Girlassign.LeaveOne'))
            return ShowGirls(window)
        end
        places = now
        ShowHomes(window)
        for _, room in ipairs(Rooms) do
            CafeServer.Ask('CafeGirls', '{"area": %d, "girls": [%s]}', room[2], table.concat(girls[room[1]], ', '))
        end
    end,
}
