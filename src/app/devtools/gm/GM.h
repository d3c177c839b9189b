#pragma once
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"
#include <string>

namespace Engine {
class UiText;
}

namespace Game {
// The developers' overlay, made of the template "UI/UI_GM.prefab": the frame rate, a status line, and the panels that
// the template carries. It hangs below the scene's "UI", and ends with the map.
class GM : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static inline bool Open = true;         // Utils::TryOpenGM may create the overlay
    static inline bool ShowError = false;   // errors are also shown by the scripts' GM view
    static inline std::string szIp;         // for scripts
    static inline std::string startCommand; // is run once, when a fight has begun: "CL KillAll()"
    static inline int mainThreadId = 0;     // 0 before Initialize
    static inline int ServerLangType = 0;   // the server's region, set by scripts
    static inline Engine::Ref<GM> Ins;

    // Notes the main thread, and lets the log panel hear the log as soon as the package's settings allow it.
    static void Initialize();
    // Any thread may ask.
    static bool IsMainThread();

    // Creates the overlay, unless it exists.
    static void Create();
    static void SetActive(bool active);
    // Returns the overlay, or null.
    static ObjectPtr Get();
    static void DoDestroy();

    static Engine::Tween DoTweenScale(const ObjectPtr& panel, float x, float y, float z, float time);
    static void SetQtrayUploadIp(const std::string& ip, int port);
    // Reads whether recordings are allowed, and does no more.
    static void CreateUWA();

    void Created() override;
    void Frame() override;
    void Destroyed() override;

  private:
    static void RunStartCommand();
    void OnButton(const std::string& name);

    Engine::Ref<Engine::UiText> TxtFps;
    Engine::Ref<Engine::UiText> TxtRes;
    ObjectPtr objHint;
    int frames = 0;     // since the strip was last refreshed
    float nextTime = 0; // real time of the next refresh

    DESCRIBE(GM, (Engine::Component), Open, ShowError, szIp, mainThreadId, ServerLangType, Initialize, IsMainThread,
             Create, SetActive, Get, DoDestroy, DoTweenScale, SetQtrayUploadIp, CreateUWA)
};
} // namespace Game
