#pragma once
#include "engine/reflect/Describe.h"
#include "game/effects/props/NCafeAreaType.h"
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Game {
// What the cafe is used for: its usual business, or its decoration.
DEFINE_ENUM(NCafeState, int, Normal, Editor)

// Kinds of actors.
DEFINE_ENUM(NCafeAIType, int, None, CafeGirl, Boss, Guest, Pet, Item, SpecialObj, PetNew)

// A message between actors. One with neither destination is for nobody.
struct NCafeMsgData {
    std::uint32_t requestGuid = 0; // the sender
    std::optional<std::uint32_t> destinationGuid;
    std::optional<NCafeAIType> destinationType; // every actor of that kind
    std::string msgType;
    std::string jsonData;

    DESCRIBE(NCafeMsgData, (), requestGuid, destinationGuid, destinationType, msgType, jsonData)
};
} // namespace Game
