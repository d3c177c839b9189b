#pragma once
#include <string>
#include <vector>

namespace Sample {
// Returns what a player would call badly laid out in the present frame, each as a line that names the objects:
//
//     UI_Shop/Hint/Text is too large for UI_Shop/Hint by 12
//
// These are texts that touch the edge of their plate, and texts and controls that something covers in part or that
// leave the window. What floats in the world doesn't count. Lengths are those of a screen 720 high.
std::vector<std::string> FindLayoutFaults();
} // namespace Sample
