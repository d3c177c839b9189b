/*
 * Passes script calls straight to static fields of ReConnection, keeping no copy.
 */
#include "core/Utils.h"
#include "net/ReConnection.h"

namespace Game {
void Utils::SetReConnectionWaitTime(float time) { UNet::ReConnection::waitTime = time; }
float Utils::GetLastRevTimeOnline() { return UNet::ReConnection::LastRevTime; }
} // namespace Game
