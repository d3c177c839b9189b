/*
 * Keeps the place in a two-level playlist of idle motions. Due names the entry to play and Advance
 * moves on; an inner list, while it has entries, takes precedence over the outer one.
 */
#include "features/live2d/model/Live2DIdle.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"

REGISTER(Game::Live2DIdle)

namespace Game {
// Scripts can set the places, so they are checked.
static std::string DueOf(const Live2D::RandomMotions& list, int place) {
    return place >= 0 && place < std::ssize(list) ? list[std::size_t(place)]->GetName() : "";
}

void Live2DIdle::Start(Live2D::RandomMotions motions) {
    idelMotions = std::move(motions);
    idelIdx = 0;
    StartSecond({});
}

void Live2DIdle::StartSecond(Live2D::RandomMotions motions) {
    secondMotions = std::move(motions);
    secondIdx = 0;
}

std::string Live2DIdle::Due() const {
    return IsInSecond() ? DueOf(secondMotions, secondIdx) : DueOf(idelMotions, idelIdx);
}

void Live2DIdle::Advance() {
    // With an inner list of two, the first call moves to its second entry; the next one drops the
    // list and moves the outer place on.
    if (IsInSecond() && ++secondIdx < std::ssize(secondMotions)) return;
    Skip();
}

void Live2DIdle::Skip() {
    StartSecond({});
    // An empty list stays at place 0, for which Due returns an empty string.
    if (++idelIdx >= std::ssize(idelMotions)) idelIdx = 0;
}

void Live2DIdle::ReportTooDeep(const std::string& name) {
    if (reported.insert(name).second) Logger::Error("Sequence嵌套超过两层：{0}！！", name);
}
} // namespace Game
