#pragma once
#include <cstdint>
#include <string>

enum class emPlayerAudioState : int;

namespace gsproto {
struct NoticeLive2dEnableLevel;
struct NoticeLive2dHX;
struct NoticeGirlEnableLevel;
struct NoticeGirlHX;
} // namespace gsproto

namespace Game {
class Live2DMgr {
  public:
    static inline bool IsEncrypt = false; // the package has the enciphered set of models and pictures

    static void Initialize();
    // Unloads all models and their loaders.
    static void UnloadAll();
    static std::string GetName(int girlId, int suitId);
    static std::string GetPath(int girlId, int suitId, const std::string& name); // of the model's template
    static void PreloadHidden(int girlId, int suitId);
    // Lets a girl's character say her line for a situation: at once with `moment`, else after those that wait.
    static void PlayAudio(emPlayerAudioState state, int girlId, bool moment);
    // The steps of all models; the current map calls them.
    static void CustomUpdate();
    static void CustomLateUpdate();

    // Handlers of messages.
    static void NoticeLive2dEnableLevel(std::uint16_t code, const gsproto::NoticeLive2dEnableLevel& message);
    static void NoticeLive2dHX(std::uint16_t code, const gsproto::NoticeLive2dHX& message);
    static void NoticeLive2dEnableLevelGirls(std::uint16_t code, const gsproto::NoticeGirlEnableLevel& message);
    static void NoticeLive2dHXGirls(std::uint16_t code, const gsproto::NoticeGirlHX& message);
};
} // namespace Game
