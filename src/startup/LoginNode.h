#pragma once
#include "startup/EntryMgr.h"

namespace Game::Update {
// The step of the entry flow in which the player logs in.
class LoginNode : public BaseNode {
  public:
    void OnOpenUI_Login();  // the scripts show the login
    void OnOtherLoginEnd(); // the other login step is over
};
} // namespace Game::Update
