#pragma once

namespace Online {
// What a room player gains during a team fight, and the ammunition that her squad shares there.
class GrowUpData {
  public:
    // Pays for one shot on the room server. Returns false, and starts the leader's reload, when nothing is left.
    bool ServerWeaponShot();
    // Refills the ammunition.
    void OnChangeBulletEnd();
    // Ends a reload that the leader's death has cut off.
    void OnReviveEndClient();
};
} // namespace Online
