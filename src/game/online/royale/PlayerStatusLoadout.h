#pragma once
#include "game/combat/girls/ChickenData.h"
#include "game/online/status/PlayerStatus.h"

namespace Online {
// What a girl carries in a battle royale, and how many others she has beaten. The commands that announce each change
// can get lost, come late or come twice; this record makes her right again on every client.
//
//     body: 3 × i32 weapon, 0 for none; u8 place of the one in hand; 2 × i32 skill; i32 ammunition; i32 kills;
//           the weapon on the ground at which she stands: vec3 place, i32 id, i32 weapon, i32 the one in hand
class PlayerStatusLoadout : public PlayerRecord {
  public:
    using Girl = SchoolPlayerController;
    using Carried = Girl::PlayerChickenItemData;

    static constexpr auto Slot = PlayerStatusType::Chicken;

    // Takes over what the girl has now.
    void Update(const Girl& girl);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { hasArrived = false; }

    // Makes a client's girl match the record, once that has arrived.
    void ApplyTo(Girl& girl) const;

    bool hasArrived = false; // on a client

  private:
    bool ApplyWeapons(Girl& girl) const;
    bool ApplySkills(Carried& carried) const;

    std::array<int, Carried::MaxWeapons> weapons{}; // rows of the loot pool
    int inHand = 0;
    std::array<int, 2> skills{};
    int ammunition = 0;
    int kills = 0;
    Girl::PlayerChickenReplaceWeaponData offer;
};
} // namespace Online
