/*
 * Creates the shared SingleFighting instance during static initialisation, with its default
 * constructor.
 */
#include "fight/level/SingleFighting.h"

namespace Game {
std::shared_ptr<SingleFighting> SingleFighting::Ins = std::make_shared<SingleFighting>();
} // namespace Game
