-- What the reconnect box tells the scripts.

RemindManager = {isReconnectShown = false}

function RemindManager.ShowOrHideReconnect(isShow) RemindManager.isReconnectShown = isShow end

function GameManager.ReLogin() Game.MessageBox.ShowOrHideReconnect(false) end
