/*
 * Creates the shared Fight instance during static initialisation by running its constructor.
 */
#include "fight/level/Fight.h"

namespace Game {
std::shared_ptr<Fight> Fight::Ins = std::make_shared<Fight>();
} // namespace Game
