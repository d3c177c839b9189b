#pragma once
#include "engine/math/Vec.h"
#include <array>
#include <cstdint>

namespace Online {
// The numbers that every peer of a fight draws from: a table filled from the fight's seed. Who draws owns a cursor;
// peers whose cursors agree draw the same numbers.
class RandomGlobal {
  public:
    static RandomGlobal Ins;

    void Init(std::uint32_t seed);
    float Rand(int& cursor) const;
    float Range(int& cursor, float min, float max) const; // both ends possible
    int Range(int& cursor, int min, int max) const;       // max excluded; draws nothing when both are equal
    Engine::Vec2 InsideUnitCircle(int& cursor) const;     // denser towards the centre; two draws

    DESCRIBE_CLASS(RandomGlobal, ()) {
        MEMBERS(RandomGlobal, Ins, Init, Rand, InsideUnitCircle)
        d.Member("Range", Engine::Overload<float(int&, float, float) const>(&RandomGlobal::Range));
        d.Member("Range", Engine::Overload<int(int&, int, int) const>(&RandomGlobal::Range));
    }

  private:
    std::array<float, 512> _m{};
};

// A cursor into the table.
struct Random {
    int offset = 0;

    void Init(int start) { offset = start; }

    float Rand() { return RandomGlobal::Ins.Rand(offset); }

    float Range(float min, float max) { return RandomGlobal::Ins.Range(offset, min, max); }

    int Range(int min, int max) { return RandomGlobal::Ins.Range(offset, min, max < min ? min : max); }

    Engine::Vec2 InsideUnitCircle() { return RandomGlobal::Ins.InsideUnitCircle(offset); }

    DESCRIBE_CLASS(Random, ()) {
        MEMBERS(Random, offset, Init, Rand, InsideUnitCircle)
        d.Member("Range", Engine::Overload<float(float, float)>(&Random::Range));
        d.Member("Range", Engine::Overload<int(int, int)>(&Random::Range));
        d.Property("value", &Random::Rand);
        d.Property("insideUnitCircle", &Random::InsideUnitCircle);
    }
};
} // namespace Online
