/*
 * Closes the fight and HUD windows, opens the comic's window with two callbacks, and finishes the
 * action once the comic reports its end. From BeforePlay to End the music flag of CartoonMgr is
 * held at true, while its former value waits in bOldFlags.
 */
#include "core/Lua.h"
#include "engine/reflect/Register.h"
#include "features/story/CartoonMgr.h"
#include "game/account/Player.h"
#include "game/fight/script/Game_Base.h"

using namespace Engine;
using namespace Game;

// Plays a comic in the middle of the level, with the fight screen closed. Does nothing without a logged-in player.
class Game_Story final : public Game_Base {
  public:
    std::string StoryId;

    void OnEnter() override {
        Game_Base::OnEnter();
        if (!Player::me || StoryId.empty()) {
            FinishAction();
            return;
        }

        Game::Lua::Call("UI.Close", "UI_Fight");
        Game::Lua::Call("UI.Close", "UI_HUD");
        Game::Lua::Call("UI.Open", "UI_Cartoon", StoryId, Callback<void()>(this, &Game_Story::End),
                        Callback<void()>(this, &Game_Story::BeforePlay));
    }

    DESCRIBE(Game_Story, (Game_Base), StoryId)

  private:
    void BeforePlay() { bOldFlags = std::exchange(CartoonMgr::IgnoreGlobalMusic, true); }

    void End() {
        // Taking the value out lets it be restored just once, and not at all if BeforePlay never
        // ran.
        if (bOldFlags) CartoonMgr::IgnoreGlobalMusic = *std::exchange(bOldFlags, std::nullopt);
        Game::Lua::Call("UI.Open", "UI_Fight");
        Game::Lua::Call("UI.Open", "UI_HUD");
        FinishAction();
    }

    std::optional<bool> bOldFlags;
};

REGISTER(Game_Story)
