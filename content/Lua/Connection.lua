-- What the game tells the scripts about the connection.

RemindManager = {isReconnectShown = false}

function RemindManager.ShowOrHideReconnect(isShow) RemindManager.isReconnectShown = isShow end

-- While the result of a fight isn't settled, the game calls this every two seconds.
GameManager.SendInfoToServer = UNet.KeptRequests.Repeat

function GameManager.ReLogin() Game.MessageBox.ShowOrHideReconnect(false) end
