/*
 * Defines the statistics on pictures and on what takes hits, each function as a NOT_BUILT note.
 * The two forms of CheckAllImages differ by argument: names of one picture, or a whole screen.
 */
#include "app/devtools/ImageStatistic.h"
#include "engine/NotBuilt.h"

namespace Game {
bool ImageStatistic::CheckAllImages(std::string_view, std::string_view) {
    return NOT_BUILT("records the use of pictures");
}

bool ImageStatistic::CheckAllImages(const Engine::Ref<Engine::SceneObject>&) {
    return NOT_BUILT("records the pictures of a screen");
}

void RaycastTargetStatistic::CheckRaycast(const Engine::Ref<Engine::SceneObject>&) {
    NOT_BUILT("lists what takes hits for nothing");
}
} // namespace Game
