#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Game {
struct SkillEffectFilterConfig;

// Limits on skill effects by graphics quality (Skill/SkillEffectFilter.txt). The effect pool asks ShowEffHandle, which
// lets every effect through; SkillHandle is what the table's columns mean, and is not applied.
class SkillEffectFilter {
  public:
    static inline bool showLog = false; // log why an effect is let through or refused

    // Loads the table on first use.
    static SkillEffectFilter& ins();

    static bool ShowEffHandle(std::string_view effName) { return true; }

    static void FreeEffHandle() {}

    // Reads the table and the quality setting again, and forgets the counts.
    void Reset();
    // Returns true if the effect may be shown, and counts it unless it is exempt.
    bool SkillHandle(std::string_view effName);

    // The counts of the current kind of fight, online or not.
    int GetEffectCountNow() const;
    int GetEffectCountMax() const;
    void AddEffectCount();
    void DelEffectCount();

    bool IsNotOptimizeContainsThis(std::string_view effName) const;
    bool IsFilterContainsThis(std::string_view effName) const;

  private:
    SkillEffectFilter() { Reset(); }

    static void Show(std::string_view msg);
    int& Count();

    std::shared_ptr<SkillEffectFilterConfig> configNow; // null if the quality has no row
    std::vector<std::string> listNotOptimizeEffName;
    std::vector<std::string> listOnlineFilterEffNames;
    int singleEffCountNow = 0;
    int onlineEffCountNow = 0;
};
} // namespace Game
