#include "game/utils/Utils.h"

namespace Game {
float Utils::MaxRecoveryNormalStateTime = 15, Utils::ShowOrHideReconnectSafeTime = 8, Utils::ReportToNRVTime = 5500,
      Utils::ReconnectionForActiveGameInterval = 2;
bool Utils::mapdebug = false;
float Utils::sqrECIgnoreDistance = 28 * 28, Utils::cartoonAutoPlayTime = 0, Utils::sqrOtherPlayerDebugMoveDistance = 9,
      Utils::sqrLocalPlayerDebugMoveDistance = 16, Utils::DebugMoveTimeLimit = 4;
bool Utils::IsUpdated = false, Utils::OpenAssetPreloadWarning = true, Utils::IsApplyExitGame = false;
bool Utils::IsCheckMonsFail = false, Utils::ExitNeedCheckMon = true, Utils::IsMissionSuccess = false;
bool Utils::IsCheckNavMesh = true, Utils::BlinkDoTrigger = true;
std::vector<float> Utils::AutoReconnectTime{1.1f, 1.35f, 1.75f, 2, 2.5f};
std::vector<float> Utils::AutoReconnectTimeTCP{2.5f, 3, 3.5f, 4, 4};
float Utils::hotFixFloat1 = 0, Utils::hotFixFloat2 = 0, Utils::hotFixFloat3 = 0;
bool Utils::hotFixBool1 = false, Utils::hotFixBool2 = false, Utils::hotFixBool3 = false;
int Utils::hotFixInt1 = 0, Utils::hotFixInt2 = 0, Utils::hotFixInt3 = 0;

} // namespace Game
