-- Runs a table of calls in the sample game. Such a file returns its rows in their order. It may set short names for
-- them; they are its own.
--
--     Cafe = Game.NCafeManager
--     return {
--         screen = 'cafe', -- where they run; the main screen if there is none
--         {'Cafe.Rules.RandomPick({})', 'nil'},            -- an expression and its values, with a blank between them
--         {'Cafe.Data:Score() return notes()', 'changed'}, -- or statements that end with a return
--         {'girl:IsSeated()', 'true', within = 5},         -- it becomes that within so many seconds
--         {'boss:Shop()', 'nil', why = 'he is away'},      -- the reason, shown when it fails
--         {'Cafe.Open()'},                                 -- whatever it gives, if it only runs
--         {'Cafe.Load(99)', 'nil', logs = 'no table 99'},  -- it logs an error with these words
--     }
--
-- The rows also have the functions of a tour (see Tour.lua), as `tour`, and
--     note(…), noting('word')  notes something; a function that notes its arguments after that word
--     notes()                  what has been noted since the last call, with commas between
--     words(…)                 the values as texts, with blanks between
--     part(class)              a new component on an object of its own
--     join(list, 'field')      a C++ list's entries, or one field of each, with blanks between
require 'Tour.lua'

Calls = {problems = '', logs = {}}

local function Words(...)
    local all = table.pack(...)
    for i = 1, all.n do
        local isFraction = math.type(all[i]) == 'float'
        all[i] = isFraction and string.format('%.4g', all[i]) or tostring(all[i])
    end
    return table.concat(all, ' ')
end

local function Report(row, problem)
    local why = row.why and ' (' .. row.why .. ')' or ''
    Calls.problems = Calls.problems .. row[1] .. why .. '\n    ' .. problem .. '\n'
end

local function Compile(row, names)
    local text = row[1]
    local run = load('return ' .. text, '=row', 't', names)
    if run then return run end
    return assert(load(text, '=row', 't', names))
end

local function Check(row, names)
    table.insert(Calls.logs, row.logs)
    local run = Compile(row, names)
    local isFine, value
    local function IsRight()
        local all = table.pack(pcall(run))
        isFine, value = all[1], Words(table.unpack(all, 2, all.n))
        return isFine and (not row[2] or value == row[2])
    end

    local stop = Engine.Time.Real() + (row.within or 0)
    while not IsRight() do
        if Engine.Time.Real() >= stop then
            return Report(row, isFine and 'gives "' .. value .. '" in place of "' .. row[2] .. '"' or value)
        end
        coroutine.yield()
    end
end

local function NamesFor(tour)
    local noted = {}
    local names = setmetatable({tour = tour, words = Words}, {__index = _G})
    function names.note(...) noted[#noted + 1] = Words(...) end
    function names.noting(word) return function(...) names.note(word, ...) end end
    function names.notes()
        local all = table.concat(noted, ', ')
        noted = {}
        return all
    end
    function names.part(class) return Engine.Scene.New(class):Add(class) end
    function names.join(list, field)
        local all = {}
        for i = 0, #list - 1 do all[i + 1] = Words(field and list[i][field] or list[i]) end
        return table.concat(all, ' ')
    end
    return names
end

function Calls.Start(file)
    Tour.Run(function(tour)
        local names = NamesFor(tour)
        local rows = assert(loadfile(file, 't', names))()
        if rows.screen then
            local screen = Screens.Find(rows.screen)
            Screens.Open(rows.screen)
            tour.Until(function() return (not screen.map or Game.Map.id == screen.map) and not Game.Loading.IsOpen() end,
                       'the screen')
            if screen.level then tour.Until(function() return Game.GameMode.IsBegin end, 'the fight') end
        end
        for _, row in ipairs(rows) do Check(row, names) end
    end)
end
