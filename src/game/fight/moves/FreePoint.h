#pragma once
#include "game/fight/monsters/SchoolAICharacter.h"

// Returns `pointAt(degrees)` if the monster can walk there. Otherwise it widens `degrees` to at least 40 and tries its
// multiples up to the eighth; if all are blocked, the first point stays. Flying monsters always take the first.
Engine::Vec3 FindFreePoint(const SchoolAICharacter& body, float& degrees, auto pointAt) {
    constexpr float MinDegrees = 40;
    constexpr float MaxMultiple = 8;

    const Engine::Vec3 first = pointAt(degrees);
    if (body.IsFlyArea() || !body.RaycastWithAround(first)) return first;

    if (std::abs(degrees) < MinDegrees) degrees = degrees < 0 ? -MinDegrees : MinDegrees;
    for (float multiple = 2; multiple <= MaxMultiple; ++multiple)
        if (const Engine::Vec3 point = pointAt(degrees * multiple); !body.RaycastWithAround(point)) return point;
    return first;
}
