-- A tour of somebody who can't make up her mind: she opens screens at random, goes back, and logs in anew in between.
local Steps = 80

local function Choose(screens)
    local choice = math.random(100)
    if choice <= 55 then return Screens.Open(screens[math.random(#screens)].name) end
    if choice <= 85 then return Screens.Back() end
    if choice <= 93 then return Lobby.GoToMenu() end
    if choice <= 96 then return Lobby.LogOut() end
    GameManager.ReLogin()
end

local function LogIn()
    local account = Engine.Scene.Find('UI_Login/Choices/Account1')
    if account then account:Get('Engine.Button'):Click() end
end

return {
    Tour = function(tour)
        math.randomseed(1)
        local screens = {}
        for _, screen in ipairs(Screens.all) do
            if screen.Open then screens[#screens + 1] = screen end
        end
        for _ = 1, Steps do
            tour.Until(function() return Game.Map.id > 0 and not Game.Loading.IsOpen() end, 'a map')
            Choose(screens)
            tour.Wait(math.random(4) == 1 and 4 or math.random())
            LogIn()
        end

        tour.Wait(5)
        LogIn()
        tour.Until(function() return not Lobby.NeedsLogin() end, 'the login')
        Lobby.GoToMenu()
        tour.UntilMain()
        tour.Picture()
    end,
}
