#pragma once
#include "engine/routine/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "game/ui/dialogs/MessageBox.h"
#include <deque>
#include <map>

// The small panels of the message layer. Others reach them through MessageBox.
namespace Game {
class Pool;

// Returns a panel's component. At the first use it creates the box, shows the box's child of this name and adds the
// component. Returns null on the room server, and when the box can't be loaded.
template <class T>
Engine::Ref<T> MessagePanel(std::string_view name) {
    if (T::ins) return T::ins;
    MessageBox::Initialize();
    const auto panel = MessageBox::ins ? MessageBox::ins->Object()->Child(name) : nullptr;
    if (!panel) return nullptr;
    panel->SetActive(true);
    T::ins = panel->template Add<T>();
    return T::ins;
}

// Sets a layer's canvas up to be drawn by the interface camera, and moves it to another camera or to the overlay.
namespace LayerCanvas {
void SetUp(Engine::SceneObject& layer, int sortingOrder);
void ChangeCamera(Engine::SceneObject& layer, const Engine::Ref<Engine::Camera>& camera, int sceneLayer);
void ResetCamera(Engine::SceneObject& layer);
void SetIsOverlay(Engine::SceneObject& layer, bool isOverlay);
} // namespace LayerCanvas

// Shows queued texts one at a time, on pooled copies of its child "Template". Each stands for as long as it takes to
// read, and then fades out, in real time.
class ToastPanel : public Engine::Component {
  public:
    // Shows the oldest waiting text, if there is room for it.
    void UpdateMsg();

  protected:
    // The last text that a kind of toast has accepted. It outlives the panel.
    struct LastMessage {
        std::string text;
        float time = 0; // game time
    };

    // In seconds
    struct Times {
        float stands;
        float fades;
    };

    void CreatePool(const std::string& name);
    // Queues a text unless it repeats the last one within a second.
    void Queue(const std::string& message, LastMessage& last, std::string_view autoTestFunction);
    // A longer text stands longer.
    virtual Times ShortTextTimes() const = 0;

    virtual void Move(const Engine::Ref<Engine::SceneObject>& toast) const {}

  private:
    struct Shown {
        Engine::Ref<Engine::SceneObject> toast;
        float bottom; // above the place of the first one, in canvas units
        float height;
    };

    std::optional<float> FindRoom(float height) const;

    Engine::Ref<Pool> pool;
    std::deque<std::string> waiting;
    std::vector<Shown> shown; // the lowest first

    DESCRIBE(ToastPanel, (Engine::Component))
};

// The general toast, which rises as it appears.
class MessageBoxSimple : public ToastPanel {
  public:
    static inline Engine::Ref<MessageBoxSimple> ins;

    static void Simple(const std::string& message);

    void Created() override { CreatePool("msgbox_simple"); }

  private:
    Times ShortTextTimes() const override { return {.stands = 1.5f, .fades = 1}; }

    void Move(const Engine::Ref<Engine::SceneObject>& toast) const override;

    DESCRIBE(MessageBoxSimple, (ToastPanel))
};

// The toast of skill buttons, which fades quickly where it stands.
class MessageBoxFight : public ToastPanel {
  public:
    static inline Engine::Ref<MessageBoxFight> ins;

    static void FightMsg(const std::string& message);

    void Created() override { CreatePool("msgbox_fight"); }

  private:
    Times ShortTextTimes() const override { return {.stands = 1, .fades = 0.5f}; }

    DESCRIBE(MessageBoxFight, (ToastPanel))
};

// Asks the player for a line of text.
class MessageBoxInput : public Engine::Component {
  public:
    static inline Engine::Ref<MessageBoxInput> ins;

    static void Input(const std::string& title, const std::string& hint,
                      const Engine::Callback<void(std::string)>& onSure);

    void Created() override;

  private:
    void Confirm();
    void OnEndEdit(std::string text);

    Engine::Callback<void(std::string)> onSure;

    DESCRIBE(MessageBoxInput, (Engine::Component))
};

// Pop-ups of achievements. They aren't queued: each shows at once.
class MessageBoxAchieve : public Engine::Component {
  public:
    static inline Engine::Ref<MessageBoxAchieve> ins;

    static void Achieve(const std::string& message);

    void Created() override;

  private:
    Engine::Routine DisplayAchieve(std::string message);

    Engine::Ref<Pool> achievePool;

    DESCRIBE(MessageBoxAchieve, (Engine::Component))
};

// The banner, across which one text scrolls at a time. It drains a whole batch of due texts, highest weight first,
// before it looks at the schedule again.
class MessageBoxBroadcast : public Engine::Component {
  public:
    struct BroadcastInfo {
        std::string message;
        int weight = 1;
        int times = 1;   // showings still to schedule
        float delay = 0; // seconds of real time between them
        float next = 0;  // real time at which it is due
    };

    static inline Engine::Ref<MessageBoxBroadcast> ins;

    static void Broadcast(const std::string& message, int weight, int times, float delay);
    // Runs in every frame, also while the banner is hidden.
    void UpdateDisplay();

    void Created() override { Object()->SetActive(false); }

    void Disabled() override { scroll.Kill(); }

  private:
    void QueueDueTexts();
    Engine::Routine DisplayBroadcast(std::string message);

    std::vector<BroadcastInfo> broadcasts;                          // the schedule, in the order of the requests
    std::multimap<int, std::string, std::greater<>> broadcastsList; // the batch, by weight
    Engine::RoutineHandle showing;
    Engine::Tween scroll;

    DESCRIBE(MessageBoxBroadcast, (Engine::Component))
};
} // namespace Game
