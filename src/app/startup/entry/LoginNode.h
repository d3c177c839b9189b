#pragma once
#include "app/startup/EntryMgr.h"

namespace Game::Update {
// Loads the login map, whose scripts log the player in.
class LoginNode : public BaseNode {
  public:
    void OnEnter() override;

    // The login screen has opened: asks "GameManager.CheckOtherFirst" whether anything comes before the login.
    void OnOpenUI_Login();
    // The scripts' answer, after which the screen is told to go on.
    void OnOtherLoginEnd();
    void OnLoginEnd();

  private:
    Engine::Routine DoLogin();

    bool isUIOpened = false;
    bool isOtherFirstOk = false;
};

// After the login, decides between a new package, a patch and the end of the entry flow.
class CheckUpdate : public BaseNode {
  public:
    void OnEnter() override;

  private:
    static Engine::Routine DoCheck();
};
} // namespace Game::Update
