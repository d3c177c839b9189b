#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/containers/OrderedSet.h"
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Game {
// The first row of "Cartoon/config.txt".
struct CartoonConfig {
    float TouchTime = 0.2f;  // real seconds between two taps that count
    float AutoTouchTime = 1; // seconds before a tap of its own, while CartoonMgr::AutoMode is set
    DESCRIBE(CartoonConfig, (), TouchTime, AutoTouchTime)
};

// Who unlocks the comics of a group.
DEFINE_ENUM(AutoPlayType, int, Chapter = 1, GirlPromise, GirlLove)

// A comic in "CartoonAutoPlay/CartoonAutoPlayList.txt". Those of a group follow each other.
struct ChangeCartoonConfig {
    int ID = 0;
    int Type = 0; // an AutoPlayType
    int Group = 0;
    std::string CartoonPath;
    std::string Unlock; // "[1-2-3]"

    AutoPlayType GetAutoPlayType() const { return static_cast<AutoPlayType>(Type); }

    // Returns nullopt if the condition is empty, or not made of whole numbers.
    std::optional<std::vector<int>> GetUnLockCondition() const;

    DESCRIBE(ChangeCartoonConfig, (), ID, Type, Group, CartoonPath, Unlock, GetAutoPlayType, GetUnLockCondition)
};

// "CartoonAutoPlay/CartoonAutoPlayConfig.json". The player's own choices replace some of it.
struct AutoPlayConfig {
    bool isAutoPlay = false;
    std::vector<float> playWaitTimes; // seconds before a tap, by speed
    int playSpeedIndex = 0;
    float playWaitTimeNow = 0;
    bool isAutoChange = false; // the next comic follows by itself
    float chapterIntervalTime = 0;
    bool isWaitVoice = false;
    bool skipIsFinish = false; // a skipped comic ends the automatic play
    DESCRIBE(AutoPlayConfig, (), isAutoPlay, playWaitTimes, playSpeedIndex, playWaitTimeNow, isAutoChange,
             chapterIntervalTime, isWaitVoice, skipIsFinish)
};

// Turns the pages of a comic by itself, and goes on to the next comic of the group.
class CartoonAutoPlay {
  public:
    using Row = std::shared_ptr<ChangeCartoonConfig>;

    AutoPlayConfig autoPlayConfig;
    std::vector<Row> cartoonsConfig;
    std::vector<Row> listAutoChangeCartoons; // still to come
    Row cartoonNow;                          // was handed to the scripts last
    // The extra wait of the present line, and how scripts measure it.
    float autoPlayWaitTime = 0;
    float AutoPlayWaitTimeSpeed = 0.05f; // seconds for a character
    float AutoPlayMaxWaitTime = 3;
    Engine::Callback<void()> eventAutoPlayFinishedAcll; // the automatic play has ended

    void OnInit();
    void ClickPlaySpeedType(int index);
    void ClickAutoChange(bool isAutoChangeChapter);
    void ClickAutoPlay(const Engine::Callback<void()>& autoPlayFinishedAcll);
    void SetSuspend();
    void SetContinue();
    void OnWaitInputExecute(); // a section waits for a tap
    void OnCartoonFinished(bool IsSkipMode);

    // Takes over the player's setting, or plays automatically in any case.
    void Begin(bool always);
    void DeleteTimer();

  private:
    void OpenQueue();
    std::string GetCurrCartoonName() const;
    std::vector<Row> GetCartoonGroup() const;
    bool IsOneCartoonUnlock(const ChangeCartoonConfig& row) const;
    void PlayNextCartoon();
    void OnExit();

    std::uint32_t waitTimerID = 0;

    DESCRIBE_CLASS(CartoonAutoPlay, ()) {
        MEMBERS(CartoonAutoPlay, autoPlayConfig, cartoonsConfig, listAutoChangeCartoons, cartoonNow, autoPlayWaitTime,
                AutoPlayWaitTimeSpeed, AutoPlayMaxWaitTime, eventAutoPlayFinishedAcll, OnInit, ClickPlaySpeedType,
                ClickAutoChange, SetSuspend, SetContinue, OnWaitInputExecute, OnCartoonFinished)
        d.Member("ClickAutoPlay", &CartoonAutoPlay::ClickAutoPlay, Engine::Defaults(Engine::Callback<void()>()));
    }
};

// Remembers which answers the player has given in a comic, as paths such as "1_0_".
class CartoonChoose {
  public:
    void Init(std::string_view path); // a play of this comic begins
    void AddChoise(int n);
    bool HasChoose(int n); // in any play, at this point of the comic

    // The hash that stored keys are made of, over 16-bit characters.
    static std::int32_t Hash(std::string_view text);

  private:
    void Load();

    std::string key;
    std::string szChoose; // the path of this play
    std::optional<Engine::OrderedSet<std::string>> set;

    DESCRIBE(CartoonChoose, (), Init, AddChoise, HasChoose)
};

// On a prefab below "Curve/": a curve that scripts use by the prefab's name.
class CartoonCurve : public Engine::Component {
  public:
    Engine::Curve curve = Engine::Curve::Straight();
    DESCRIBE(CartoonCurve, (Engine::Component), curve)
};
} // namespace Game
