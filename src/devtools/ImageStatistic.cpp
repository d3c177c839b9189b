/*
 * The answer is whatever NOT_BUILT gives; neither name is looked at.
 */
#include "devtools/ImageStatistic.h"
#include "engine/NotBuilt.h"

namespace Game {
bool ImageStatistic::CheckAllImages(std::string_view, std::string_view) {
    return NOT_BUILT("records the use of pictures");
}
} // namespace Game
