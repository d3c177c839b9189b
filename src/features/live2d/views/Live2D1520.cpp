/*
 * Plays a turn backwards: the result is drawn first, then hands and a call are chosen that lead to
 * it. Play1520 loads the suit's info, which the methods for motion, sequence and punishment read,
 * so it must come before them. Without that info or the odds, the turn ends and the script screen
 * hears nothing.
 */
#include "features/live2d/views/Live2D1520.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "features/live2d/config/Live2DConfig.h"
#include "features/live2d/model/Live2DModel.h"
#include <algorithm>

using Engine::Random;

REGISTER(Game::Live2D1520, Game::UI_Live2D1520, Game::LoadLive2DBySelf)

namespace Game {
namespace {
const std::vector<int> numbers{0, 5, 10, 15, 20}; // the sums; the first three can be shown
constexpr int HandValues = 3;
// Results; the girl's victory is -1.
constexpr int Draw = 0;
constexpr int PlayerWins = 1;

// Returns what she shows so that the player's call is wrong: `expected` is what would make it right.
int HandsOtherThan(int expected) {
    std::vector<int> hands(numbers.begin(), numbers.begin() + HandValues);
    // At most one of the three values goes, so at least two remain to choose from.
    std::erase(hands, expected);
    return hands[std::size_t(Random::Int(0, static_cast<int>(hands.size())))];
}

// Returns a call that her hands allow and that isn't `excluded`.
int CallWith(int hands, int excluded) {
    std::vector<int> calls;
    // The player can add 0 to 10 to her hands. With hands of 5 she may call 5, 10 or 15; excluding
    // 10 leaves 5 and 15.
    std::ranges::copy_if(numbers, std::back_inserter(calls),
                         [&](int call) { return hands <= call && call <= hands + 10 && call != excluded; });
    return calls[std::size_t(Random::Int(0, static_cast<int>(calls.size())))];
}
} // namespace

void Live2D1520::Play1520(int win, int playerNumber, int playerGuess) {
    constexpr int gameType = 1;
    constexpr int MaxWinsInTable = 4;
    const auto model = Object()->Get<Live2DModel>();
    if (!info) info = Live2DConfig::GetGame1520Info(model->girl, model->suit);
    // From the fourth win on, the same odds apply.
    const auto odds = Live2DConfig::GetGameConfig(gameType, std::min(win, MaxWinsInTable));
    if (!info || !odds) return;

    int result = odds->DoRandom();
    // What she would have to show for the player's call to be right. A player who shows 5 and
    // calls 20 would need 15 from her, which she can't show, so a drawn win becomes a draw.
    const int expected = playerGuess - playerNumber;
    const bool canBeRight = expected >= 0 && expected <= 10;
    if (result == PlayerWins && !canBeRight) result = Draw;

    // Say the player shows 10 and calls 15. For a player's win she shows 5 and calls 5 or 10. For
    // her own win she shows 0 or 10 and calls the true sum, 10 or 20. For a draw she shows one of
    // these too, but her call avoids the true sum, so both are wrong.
    const int hands = result == PlayerWins ? expected : HandsOtherThan(expected);
    int call = playerNumber + hands; // the right one
    if (result == Draw) call = CallWith(hands, call);
    if (result == PlayerWins) call = CallWith(hands, playerGuess);
    Lua::Call("UI.Call", "UI_Live2D1520", "OnPlayRet", call, result, MotionFor(hands), SequenceFor(result),
              result == PlayerWins ? PunishFor(win + 1) : numbers);
}

std::string Live2D1520::MotionFor(int hands) const {
    if (hands == 0) return info->Number0;
    if (hands == 5) return info->Number5;
    if (hands == 10) return info->Number10;
    Logger::Error("live2d invalid number: {0}", hands);
    return "";
}

std::string Live2D1520::SequenceFor(int result) const {
    if (result == Draw) return info->DrawSequence;
    return result == PlayerWins ? info->PlayerWinSequence : info->GirlWinSequence;
}

const std::vector<int>& Live2D1520::PunishFor(int wins) const {
    const std::vector<int>* lists[] = {&info->Punish1, &info->Punish2, &info->Punish3, &info->Punish4, &info->Punish5};
    // The fifth list also serves every later win.
    return *lists[std::clamp(wins, 1, 5) - 1];
}
} // namespace Game
