LevelManager = {}
function LevelManager.WriteLog() end
function LevelManager.LoadDropOthers() end
function LevelManager.IsFirstBlood() return true end
function LevelManager.ShowResult() end
return LevelManager
