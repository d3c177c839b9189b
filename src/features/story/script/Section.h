#pragma once
#include "features/story/script/Command.h"

namespace Game::Cartoon {
// A section of a comic: its commands, and the place that a play has reached in them. Commands run one after the other
// until one leaves a wait behind: for a tap, animations, named events or a choice.
class Section {
  public:
    Section(std::string name, const std::shared_ptr<Cartoon>& document) : Id(std::move(name)), _carton(document) {}

    const std::string Id;
    std::vector<Command> commands;

    // Runs commands from `index` on. A run in progress goes on by itself.
    void Play(int index);
    void Clear(); // back to the start
    void OnEnd(); // the document has left it

    // Waits. Each of the first three replaces the list before.
    void WaitEvent(std::vector<int> animations) { bWaitEvent = std::move(animations); }

    void SetWaitEvent(Words names) { bWaitEventString = std::move(names); }

    void WaitTouch();
    void SetWaitChoice(bool status); // false goes on

    // A wait for a tap or for animations doesn't count.
    bool IsWaiting() const { return bWaitChoice || bEnd || !bWaitEventString.empty(); }

    void Touch();
    // A tap that the comic gives itself. One that comes too early after another is given later.
    void TouchByItself();
    void Finished(int id);
    void OnEvent(const std::string& name);

    void SetSuspend() { isSuspend = true; }

    void SetContinue();
    void BeginSkip();

    void EndSkipMode() { bWaitTouch = false; }

    int CurrStep() const { return currStep; } // the script's line

    // For Cartoon::Run: runs until the section waits, ends or is left.
    void RunCommands(Cartoon& document);

    // Running step by step, to look at a comic: with a pause after each command, or without any waiting.
    static inline bool isFastRun = false;
    static inline float timeInterval = 0.1f; // seconds
    static inline std::string cmdNow;        // the last line

    static bool isVaryFastRun() { return _isVaryFastRun; }

    static void SetVaryFastRun(bool value) {
        _isVaryFastRun = value;
        if (value) isFastRun = true;
    }

  private:
    void Execute(Cartoon& document, Command& command) const;

    bool MustWait() const {
        return bWaitTouch || !bWaitEvent.empty() || bWaitChoice || bEnd || !bWaitEventString.empty();
    }

    std::weak_ptr<Cartoon> _carton;
    std::size_t next = 0;
    int current = -1; // the command that ran last
    int currStep = 0;
    bool isSuspend = false;
    bool wasHeld = false; // a run has stopped because of that
    bool isOver = false;  // the last command has run
    bool bEnd = false;
    bool bWaitTouch = false;
    bool bWaitChoice = false;
    std::vector<int> bWaitEvent;
    Words bWaitEventString;

    static inline bool _isVaryFastRun = false;

    DESCRIBE_CLASS(Section, ()) {
        MEMBERS(Section, Id, isFastRun, timeInterval, cmdNow, CurrStep, IsWaiting)
        d.Property("isVaryFastRun", &Section::isVaryFastRun, &Section::SetVaryFastRun);
    }
};
} // namespace Game::Cartoon
