-- Reads what the server sends. Objects and lists become tables, and null becomes nil.
--
--     Json.Read('{"girls": [1, 2]}').girls[2] -- 2
Json = {}

local escapes = {b = '\b', f = '\f', n = '\n', r = '\r', t = '\t'}
local words = {['true'] = true, ['false'] = false}
local Value

local function Fail(place) error('The text is no JSON at ' .. place .. '.', 0) end

local function SkipSpace(text, place) return text:match('^%s*()', place) end

local function String(text, place)
    local parts = {}
    while true do
        local plain, stop, next = text:match('^([^"\\]*)(["\\])()', place)
        if not plain then Fail(place) end
        parts[#parts + 1] = plain
        if stop == '"' then return table.concat(parts), next end

        local code = text:match('^u(%x%x%x%x)', next)
        local letter = text:sub(next, next)
        parts[#parts + 1] = code and utf8.char(tonumber(code, 16)) or escapes[letter] or letter
        place = next + (code and 5 or 1)
    end
end

-- Reads entries up to a closing bracket. Each is read by `Entry`, which returns the place behind it.
local function Entries(text, place, closing, Entry)
    place = SkipSpace(text, place)
    if text:sub(place, place) == closing then return place + 1 end
    while true do
        place = SkipSpace(text, Entry(place))
        local mark = text:sub(place, place)
        if mark == closing then return place + 1 end
        if mark ~= ',' then Fail(place) end
        place = place + 1
    end
end

function Value(text, place)
    place = SkipSpace(text, place)
    local mark = text:sub(place, place)
    if mark == '"' then return String(text, place + 1) end

    local result = {}
    if mark == '[' then
        local count = 0
        return result, Entries(text, place + 1, ']', function(at)
            count = count + 1
            result[count], at = Value(text, at)
            return at
        end)
    end
    if mark == '{' then
        return result, Entries(text, place + 1, '}', function(at)
            local name, next = String(text, text:match('^%s*"()', at) or Fail(at))
            result[name], next = Value(text, text:match('^%s*:()', next) or Fail(next))
            return next
        end)
    end

    local word, next = text:match('^([%w.+-]+)()', place)
    local value = words[word]
    if value == nil then value = tonumber(word) end
    if value == nil and word ~= 'null' then Fail(place) end
    return value, next
end

function Json.Read(text)
    local value = Value(text, 1)
    return value
end

return Json
