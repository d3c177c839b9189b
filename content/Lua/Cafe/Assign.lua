-- The screen on which the player sends girls to the rooms, by taps and drags, and to their training.
local Girl, Localization = Game.Girl, Game.Localization

local Window = 'UI_Girlassign'
local Rooms = {caferoom = 1, rest = 2, dorm = 6}
local ShownGirls = 3 -- cells in the list of all girls

local function Cells(window, room) return window:Child(room .. '/Scroll/grid'):Children() end

local function Name(cell) return cell:Child('name/Text'):Get('Engine.UiText') end

local function Put(cell, girlId)
    local picture = cell:Child('Image')
    picture:SetActive(girlId ~= nil)
    Name(cell).text = girlId and Girl.GetNickName(girlId) or ''
    cell:Child('Select/Text'):Get('Engine.UiText').text = Name(cell).text
    if girlId then picture:Get('Engine.Image').sprite = Game.LuaUtils.LoadSprite(Girl.IconPath(girlId)) end
end

-- Tells a cell where the others are.
local function Connect(window, cell)
    local function Grid(room) return window:Child(room .. '/Scroll/grid') end
    local taps, drags = cell:Get('GirlassignClickcontrol'), cell:Get('GirlassignDragitem')
    taps.obj_girls_parent, taps.obj_All = Grid('girl'), Grid('girl')
    taps.obj_Cafes, taps.obj_Rests, taps.obj_Dorms = Grid('caferoom'), Grid('rest'), Grid('dorm')
    drags.img_dragicon = window:Child('Dragged')
    drags.obj_dorm, drags.obj_caferoom = window:Child('dorm'), window:Child('caferoom')
end

local function Show(window)
    for _, room in ipairs {'girl', 'caferoom', 'rest', 'dorm'} do
        for _, cell in pairs(Cells(window, room)) do Connect(window, cell) end
    end
    local girls = {}
    Game.Player.ForeachGirl(function(girl) girls[#girls + 1] = girl.Id end)
    for i, cell in pairs(Cells(window, 'girl')) do Put(cell, girls[i + 1]) end

    for room, area in pairs(Rooms) do
        local here = {}
        for _, entry in ipairs(CafeServer.state.girls) do
            if entry[1] == area then here[#here + 1] = entry[2] end
        end
        for i, cell in pairs(Cells(window, room)) do Put(cell, here[i + 1]) end
        window:Child(room .. '/Title'):Get('Engine.UiText').text = Localization.Get('cafe.' .. room)
    end
end

local function Train(girlId)
    if GirlCommon.CsGetTraining(girlId) then return CafeServer.Ask('CafeTrainEnd', '{"girl": %d}', girlId) end
    CafeServer.Ask('CafeTrain', '{"girl": %d, "place": %d}', girlId, CafeTraining.FreePlace())
end

-- Below each girl is a button that begins her training, or ends it.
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
        button:Child('Text'):Get('Engine.UiText').text = Localization.Get(text)
    end)
end

UI.scripts[Window] = {
    OnBack = UI.Close,
    OnOpen = function(window)
        Show(window)
        ShowTraining(window)
        window:Child('girl/Title'):Get('Engine.UiText').text = Localization.Get('cafe.girl')
        window:Child('How'):Get('Engine.UiText').text = Localization.Get('cafe.hint.girls')
    end,
    Refresh = function() ShowTraining(UI.GetWindowGameObject(Window)) end,

    -- The cells have changed: the server is told who is where.
    UpdateGirls = function()
        for room, area in pairs(Rooms) do
            local girls = {}
            for _, cell in pairs(Cells(UI.GetWindowGameObject(Window), room)) do
                local nickname = Name(cell).text
                if nickname ~= '' then girls[#girls + 1] = Girl.NickName2Id(nickname) end
            end
            CafeServer.Ask('CafeGirls', '{"area": %d, "girls": [%s]}', area, table.concat(girls, ', '))
        end
    end,
}
