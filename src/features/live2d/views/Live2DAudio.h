#pragma once
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <memory>

enum class emPlayerAudioState : int;

namespace Game {
class CharacterCard;
struct CharacterCardItemBaseInfo;

// Lets girls speak on the screens where scripts say something about them.
class Live2DAudio {
  public:
    // Says a line by the shown model, or without one when she isn't shown.
    static void TryPlayAudioByLive2D(emPlayerAudioState state, int girl);
    static void PlayGirlLevelUpAudio(int girl, bool high);
    static void PlayGirlGiftAudio(int girl, bool liked);
    static void PlayChangeClothesAudio(const std::shared_ptr<CharacterCardItemBaseInfo>& card);
    static void PlayerGachaGetAudio(const std::shared_ptr<CharacterCard>& card);

    // A timer that scripts use.
    static inline bool openIdle = false;
    static inline float idleTime = 0;
    static inline std::uint64_t idleAudioId = 0;
    static void BeginIdleTimer(int girl);

    static void EndIdleTimer() { openIdle = false; }

    static void UpdateIdleTimer(float deltaTime);

    DESCRIBE(Live2DAudio, (), TryPlayAudioByLive2D, PlayGirlLevelUpAudio, PlayGirlGiftAudio, PlayChangeClothesAudio,
             PlayerGachaGetAudio, openIdle, idleTime, idleAudioId, BeginIdleTimer, EndIdleTimer, UpdateIdleTimer)
};
} // namespace Game
