#pragma once

struct VehicleTemplateInfo;

// A vehicle's ammunition. An emptied magazine cannot fire until it has refilled; a part-used one recovers bullet by
// bullet once the fire button has been released for a while.
class VehicleMagazine {
  public:
    VehicleMagazine() = default;
    // Starts full.
    VehicleMagazine(const VehicleTemplateInfo& row, int level);

    int Count() const { return currAmmo; }

    float Share() const { return maxAmmo > 0 ? static_cast<float>(currAmmo) / static_cast<float>(maxAmmo) : 0; }

    bool IsRefilling() const { return bOverAmmo; }

    // Takes one bullet. Returns true if that emptied the magazine.
    bool Take();
    void Fill();
    void SetResting(bool resting);
    void Recover(float seconds);

  private:
    void Refill(float seconds);
    void RecoverBullets(float seconds);

    int maxAmmo = 0;
    float StopFireTime = 0;      // seconds of rest before bullets recover
    float RecoverBulletRate = 0; // seconds for one bullet; negative for never
    float ChangeBulletTime = 0;  // seconds to refill; negative for never

    int currAmmo = 0;
    bool bOverAmmo = false;  // emptied and refilling
    float overElapsTime = 0; // seconds since then
    bool isResting = false;  // the fire button is released
    bool isRecovering = false;
    float restClock = 0; // seconds of rest, then seconds towards the next bullet
};
