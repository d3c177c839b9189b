-- What the reconnect box tells the scripts. The sample game has no login screen to go back to.

RemindManager = {isReconnectShown = false}

function RemindManager.ShowOrHideReconnect(isShow) RemindManager.isReconnectShown = isShow end

function GameManager.ReLogin() Game.MessageBox.ShowOrHideReconnect(false) end
