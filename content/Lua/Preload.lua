-- The first script that runs. Clients run it again after an update, so it puts away what an earlier run has set up.
local modules = {'Session.lua', 'Rules.lua', 'Connection.lua', 'UI.lua', 'Map.lua', 'LevelManager.lua',
                 'Girls.lua', 'PvpClient.lua', 'Coop.lua', 'TeamFight.lua', 'Royale.lua', 'Lobby.lua'}

for _, name in ipairs(modules) do
    local old = package.loaded[name]
    if type(old) == 'table' and old.Close then old.Close() end
    package.loaded[name] = nil
end
for _, name in ipairs(modules) do require(name) end
