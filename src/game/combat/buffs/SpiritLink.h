#pragma once
#include "game/combat/damage/DamageTypes.h"

namespace Game {
// Units that share their health: every step gives each the same share of its own maximum, and of its break gauge.
class SpiritLink {
  public:
    struct Options {
        bool showEff = true;       // draw lines between the members
        bool breakSync = false;    // a break of one member breaks the others
        bool breakValSync = false; // a late member starts with the lowest gauge
    };

    explicit SpiritLink(Options options) : options(options) {}

    void Join(DamageCompent& com);
    void Leave(DamageCompent& com);
    void AverageHpRate();
    void AverageBreakRate();

    int MembersCount() const { return static_cast<int>(Members.size()); }

  private:
    void LowerToWeakestGauge(DamageCompent& com);
    void DrawLine();

    Options options;
    bool breakRecover = true; // a break would spread
    DamageComs Members;       // in the order of joining
    DamageComs Breakers;      // the members with a gauge
};

// The spirit links of the running level, one for each skill.
class SpiritLinkMgr {
  public:
    // The options count only for the first member.
    static void Join(int skilId, DamageCompent& com, SpiritLink::Options options);
    static void Leave(int skilId, DamageCompent& com);
    static void FixedUpdate();
    // Drops all links and frees their lines.
    static void Clear();

    // Shows the line that starts at `from`, or points it anew.
    static void LineLink(const DamageCompent& from, const DamageCompent& to);
    static void ClearLineLink(const DamageCompent& com);
};
} // namespace Game
