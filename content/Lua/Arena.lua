-- The chase in the sample scene: gives the monster its pace and its name, and counts how often the girl gets away.
local GameConfig, Localization, Timer = Game.GameConfig, Game.Localization, Game.Timer
local Scene, Vec3 = Engine.Scene, Engine.Vec3

Arena = {}

local girl, monster, panel
local reach -- of the monster, in metres

-- Texts of the language table hold "%s" where a value belongs.
local function SetText(widget, key, value)
    panel:SetText(widget, (Localization.Get(key):gsub('%%s', {['%s'] = value})))
end

local function CountEscape()
    if Vec3.Distance(girl.position, monster.position) <= reach then return end
    Arena.escapes = Arena.escapes + 1
    SetText('Escapes', 'arena.escapes', Arena.escapes)
end

-- She has got away when she is still out of reach a second after her jump.
local function OnLanded() Timer.Add(1, CountEscape) end

function Arena.Start()
    girl, monster, panel = Scene.Find('Girl'), Scene.Find('Monster'), Scene.Find('Panel'):Get('LuaBind')
    girl:Get('Dodger').landed:Add(OnLanded)

    local id = monster:Get('Hunter').id
    local row = GameConfig.GetMonsterTemplateInfo(id)
    monster:Get('NavigationAgent').speed = row.MoveSpeed / 100
    reach = row.atkRange

    Arena.escapes = 0
    panel:SetTextByKey('Title', 'arena.title')
    panel:SetTextByKey('Dodge', 'arena.dodge')
    SetText('Monster', 'arena.monster', Localization.Get(GameConfig.GetMonsterFieldGuideInfo(id).Name))
    SetText('Escapes', 'arena.escapes', Arena.escapes)
end

return Arena
