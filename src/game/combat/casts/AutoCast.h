#pragma once
#include <memory>
#include <vector>

namespace Game {
class DamageCompent;

// The automatic skills of one unit that answer one kind of trigger (emAutoSKillType).
class AutoCast {
  public:
    struct KAUTOCASTITEM : std::enable_shared_from_this<KAUTOCASTITEM> {
        int AutoSkillId = 0;
        int AutoSkillLevel = 0;
        int CastCount = 0;        // casts left; a negative count never runs out
        int BaseCastCount = 0;    // what a refresh puts back
        int RefreshTime = 0;      // ticks until then; 0 or less for never
        float NextCastTime = 0;   // battle time
        float PreCastTime = 0;    // of the server's last cast without a record
        bool refreshCount = true; // no refresh is pending
        bool isFiring = false;    // what it casts doesn't set it off again
        int triggerCount = 0;     // for kinds that fire on every n-th trigger

        // Starts this item's cool-down; with `isGlobal`, that of the same skill on every living girl of the squad.
        void EnterCD(DamageCompent& launcher, bool isGlobal);

        void ClearCDTime() { NextCastTime = 0; }
    };

    AutoCast(DamageCompent& owner, int kind) : idx(kind), mNpc(owner) {}

    // A known id only takes the new level and a fresh count.
    void AddAutoCastItem(int nAutoId, int nLevel);
    void DelAutoCastItem(int nAutoId);
    void Clear();
    void ClearCDTime();
    void ClearCastCount(int nAutoId);

    // Returns the item of that automatic skill, or null.
    std::shared_ptr<KAUTOCASTITEM> Find(int nAutoId) const;

    // The trigger has happened: casts every item whose conditions hold. Always returns true.
    bool DoCast(DamageCompent* pTarget, int nSourceSkillId, DamageCompent* pCheckTarget);
    // Casts one item without asking; clients replay the server's record with it.
    void Cast(KAUTOCASTITEM& item, DamageCompent* pTarget);
    // Spends one cast of the item and starts its refresh.
    static void AfterEnterGlobalCD(KAUTOCASTITEM& item);

    const int idx; // the kind
    std::vector<std::shared_ptr<KAUTOCASTITEM>> lstSkills;

  private:
    bool IsDue(KAUTOCASTITEM& item, DamageCompent* pTarget, int nSourceSkillId, DamageCompent* pCheckTarget);
    void Record(KAUTOCASTITEM& item, const DamageCompent* pTarget);

    DamageCompent& mNpc; // owns this object
};
} // namespace Game
