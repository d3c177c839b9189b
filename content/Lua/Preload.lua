-- The first script that runs. Clients run it again after an update, so it puts away what an earlier run has set up.
local modules = {'Session.lua', 'Rules.lua', 'Connection.lua', 'UI.lua', 'Gm.lua', 'Map.lua', 'LevelManager.lua',
                 'Girls.lua', 'PvpClient.lua', 'Coop.lua', 'TeamFight.lua', 'Royale.lua', 'Comic.lua', 'Cinema.lua',
                 'Pause.lua', 'SoloFight.lua', 'Progress.lua', 'Screens.lua', 'Lobby.lua', 'Main.lua'}

for name, old in pairs(package.loaded) do
    if name:sub(-4) == '.lua' and name ~= 'Preload.lua' and name ~= 'Account.lua' then
        if type(old) == 'table' and old.Unload then old.Unload() end
        package.loaded[name] = nil
    end
end
for _, name in ipairs(modules) do require(name) end
