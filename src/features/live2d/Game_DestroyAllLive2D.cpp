#include "engine/reflect/Register.h"
#include "features/live2d/Live2DMgr.h"
#include "game/fight/script/Game_Base.h"

// The action of a level's script that sends all girls away.
class Game_DestroyAllLive2D final : public Game_Base {
  public:
    void OnEnter() override {
        Game_Base::OnEnter();
        Game::Live2DMgr::Clear();
        FinishAction();
    }

    DESCRIBE(Game_DestroyAllLive2D, (Game_Base))
};

REGISTER(Game_DestroyAllLive2D)
