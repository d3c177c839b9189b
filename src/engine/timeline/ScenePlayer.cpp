/*
 * Keeps one list of the players that are busy and advances them once a frame in the Timelines
 * stage. Enlist puts a player on the list, and the flag `enlisted` keeps it from standing there
 * twice. After the round, Advance drops the players that are no longer busy and clears their
 * flags, so that they can enlist again.
 */
#include "engine/timeline/ScenePlayer.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/tween/FrameLength.h"

namespace Engine {
REGISTER(ScenePlayer)

struct ScenePlayers {
    static std::vector<Ref<ScenePlayer>>& All() {
        static auto& all = *new std::vector<Ref<ScenePlayer>>;
        return all;
    }

    static void Advance() {
        static FrameLength frame;
        frame.Next();
        auto& all = All();
        for (std::size_t i = 0, known = all.size(); i < known; ++i) { // those that start now join in the next frame
            // A copy of the reference, since a callback may enlist another player and make the
            // vector move its elements.
            const Ref<ScenePlayer> player = all[i];
            if (player && player->IsActive() && !player->IsPendingDestroy() && player->IsBusy())
                Log::Guard(player->Describe(), [&] { player->Advance(frame.scaled, frame.real); });
        }
        // A disabled player that is still busy stays listed, and so goes on when it is enabled
        // again.
        std::erase_if(all, [](const Ref<ScenePlayer>& player) {
            if (player && player->IsBusy()) return false;
            if (player) player->enlisted = false;
            return true;
        });
    }
};

static App::Stage players(App::Phase::Timelines, &ScenePlayers::Advance);

void ScenePlayer::Enlist() {
    if (!std::exchange(enlisted, true)) ScenePlayers::All().push_back(this);
}
} // namespace Engine
