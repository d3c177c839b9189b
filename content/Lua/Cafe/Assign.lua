-- The screen on which the player sends girls to the rooms, by taps and drags, and to their training.
local Girl, Localization = Game.Girl, Game.Localization

local Window = 'UI_Girlassign'
local Rooms = {caferoom = 1, rest = 2, dorm = 6}

local function Cells(window, room) return window:Child(room .. '/Scroll/grid'):Children() end

local function Name(cell) return cell:Child('name/Text'):Get('Engine.UiText') end

local function Put(cell, girlId)
    local picture = cell:Child('Image')
    picture:SetActive(girlId ~= nil)
    Name(cell).text = girlId and Girl.GetNickName(girlId) or ''
    cell:Child('Select/Text'):Get('Engine.UiText').text = Name(cell).text
    if girlId then picture:Get('Engine.Image').sprite = Game.LuaUtils.LoadSprite(Girl.IconPath(girlId)) end
end

local function Show(window)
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

local function Train()
    local girl = CafeServer.state.girls[1]
    if girl then CafeServer.Ask('CafeTrain', '{"girl": %d, "place": %d}', girl[2], CafeTraining.FreePlace()) end
end

local function EndTraining()
    for _, entry in ipairs(CafeServer.state.training) do CafeServer.Ask('CafeTrainEnd', '{"girl": %d}', entry[1]) end
end

UI.scripts[Window] = {
    OnBack = UI.Close,
    OnOpen = function(window)
        Show(window)
        for name, action in pairs {Back = UI.Back, Train = Train, EndTrain = EndTraining} do
            local button = window:Child(name)
            button:Child('Text'):Get('Engine.UiText').text = Localization.Get('cafe.' .. name)
            button:Get('Engine.Button').onClick:Add(action)
        end
    end,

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
