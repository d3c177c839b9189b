#pragma once
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <string>

namespace gsproto {
struct CafePet;
}

namespace Game {
// One of the player's pets. Scripts know it as Game.NCafePetController.NPetInfo.
struct NCafePetInfo {
    std::uint32_t Id = 0;
    std::uint32_t tmpId = 0; // its model
    std::uint32_t loveExp = 0;
    std::uint32_t hot = 0;
    std::string customName;
    std::uint32_t meetDay = 0;
    std::uint32_t birthDay = 0;
    std::uint32_t hobby = 0;
    std::uint32_t iq = 0;
    std::uint32_t nature = 0;
    std::uint32_t gender = 0; // 2 for female
    std::uint32_t lv = 0;

    void CopyFromProto(const gsproto::CafePet& pet);

    DESCRIBE(NCafePetInfo, (), Id, tmpId, loveExp, hot, customName, meetDay, birthDay, hobby, iq, nature, gender, lv,
             CopyFromProto)
};
} // namespace Game
