/*
 * Translates between layer names and layer numbers through one constant table, searched from the
 * top in both directions. The order of the rows therefore decides which of several names a shared
 * number gives back. A mask is built name by name through the same lookup, by joining the single
 * bits.
 */
#include "engine/scene/Layers.h"
#include "engine/io/Log.h"
#include <string>

namespace Engine::Layers {
namespace {
struct Entry {
    std::string_view name;
    int number;
};

// The names that are only looked up and never used share number 4.
constexpr Entry table[] = {{"Default", 0},
                           {"Ignore Raycast", 2},
                           {"Water", 4},
                           {"Player", 4},
                           {"Character", 4},
                           {"Trigger Environment", 4},
                           {"HideObject", 4},
                           {"T4MObj", 4},
                           {"Dynamic Environment", 4},
                           {"Tiny Environment", 4},
                           {"Static Environment", 4},
                           {"HLODEffect", 4},
                           {"RenderTexture", 4},
                           {"UI", 5},
                           {"Outline", 6},
                           {"backRender", 7},
                           {"Pawn", 8},
                           {"back", 9},
                           {"playerCollider", 10},
                           {"Destructible", 11},
                           {"Monster", 12},
                           {"BossColliderLayer", 13},
                           {"Highlight", 14},
                           {"UIEffect", 15},
                           {"Effect", 16},
                           {"ProcesserBgModel", 17},
                           {"background", 18},
                           {"ShowModel", 19},
                           {"Moveable", 20},
                           {"road", 21},
                           {"Live2DLayer", 22},
                           {"CoffeePlayer", 23},
                           {"Distortion", 25},
                           {"DiyWall", 26},
                           {"DiyFloor", 27},
                           {"DropGold", 28},
                           {"MP4", 29},
                           {"Live2DLayer2", 30},
                           {"Live2DLayer3", 31}};
} // namespace

// Compares whole names with regard to case: "back" gives 9, while "Back" is unknown and gives -1.
int Number(std::string_view name) {
    for (const Entry& entry : table)
        if (entry.name == name) return entry.number;
    return -1;
}

// Name(4) gives "Water", whose row comes first among those with 4. The numbers 1, 3 and 24 have no
// row and give "".
std::string_view Name(int number) {
    for (const Entry& entry : table)
        if (entry.number == number) return entry.name;
    return "";
}

std::uint32_t Mask(std::initializer_list<std::string_view> names) {
    std::uint32_t mask = 0;
    for (std::string_view name : names) {
        const int number = Number(name);
        if (number < 0) Log::Error("There is no layer \"" + std::string(name) + "\".");
        // An unknown name comes as -1, for which MaskOf gives 0, so after the error the other
        // names still count. "UI" and "Pawn" give 1 << 5 | 1 << 8, which is 0x120.
        mask |= MaskOf(number);
    }
    return mask;
}
} // namespace Engine::Layers
