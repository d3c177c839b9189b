/*
 * Plays one section's commands and keeps the place reached. RunCommands executes them in order
 * until one leaves a wait, the play is suspended or the document moves elsewhere. Touch, Finished,
 * OnEvent, SetWaitChoice and SetContinue lift what holds it and go on through Play, which sets the
 * place and asks the document to run. Skip mode and the time of the last tap live in CartoonMgr
 * and so are shared by all sections.
 */
#include "features/story/script/Section.h"
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "features/story/CartoonMgr.h"
#include "features/story/animation/CartoonAnimation.h"
#include "features/story/script/Cartoon.h"
#include <ranges>

REGISTER(Game::Cartoon::Section)

namespace Game::Cartoon {
// A single timer, so whoever starts a new one deletes the old one first; otherwise two automatic
// taps could be pending.
static std::uint32_t autoTouchTimer = 0; // of all sections

void Section::Clear() {
    next = 0;
    current = -1;
    currStep = 0;
    isSuspend = wasHeld = isOver = bEnd = bWaitTouch = bWaitChoice = false;
    bWaitEvent.clear();
    bWaitEventString.clear();
}

// From now on Play returns at once, so a late animation or event can't move a section that has
// been left. Clear makes it playable again.
void Section::OnEnd() {
    bEnd = true;
    bWaitChoice = false;
}

void Section::Play(int index) {
    if (bEnd) return;
    if (isOver) {
        Logger::Error("failed to play next: {0}", next);
        return;
    }
    next = static_cast<std::size_t>(index);
    if (const auto document = _carton.lock()) document->Run();
}

void Section::RunCommands(Cartoon& document) {
    const unsigned entry = document.Entry();
    while (next < commands.size()) {
        // Tested before the next command is taken, so none is lost: SetContinue resumes with
        // exactly this one.
        if (isSuspend) {
            wasHeld = true;
            return;
        }

        // Moved on before the command runs, so that a Play called from within the command can set
        // another place without it being overwritten here.
        current = static_cast<int>(next++);
        Command& command = commands[static_cast<std::size_t>(current)];
        Execute(document, command);
        if (document.Entry() != entry) return; // it has left this section, or begun it anew
        if (command.RealLine >= 1) currStep = command.RealLine;

        // Waits are not looked at while skipping; running animations are brought to their end
        // instead.
        if (CartoonMgr::IsSkipMode && command.kind->isSkippable) {
            CartoonAnimation::SetAllAnimationComplete();
            continue;
        }
        // A command that can't be skipped ends skip mode. Skipped commands may have left a wait
        // for a tap behind, which would stop the play here, so it is cleared.
        if (CartoonMgr::IsSkipMode) {
            CartoonMgr::IsSkipMode = false;
            bWaitTouch = false;
        } else if (isFastRun) {
            Logger::Warn("指令为：{0}", command.szCmd);
            cmdNow = command.szCmd;
            if (_isVaryFastRun) continue;
            Timer::Add(timeInterval, {document.Current(), [this] { Play(static_cast<int>(next)); }});
            return;
        }
        if (MustWait()) return;
    }
    // The document hears of the end once, even if it runs a finished section again. Clear resets
    // this.
    if (std::exchange(isOver, true)) return;
    document.OnSectionEnd();
}

// A command that fails is left behind: it would only fail again.
void Section::Execute(Cartoon& document, Command& command) const {
    try {
        Execution run(command, document);
        command.kind->run(run);
    } catch (const std::exception& error) {
        const std::string line(33, '=');
        Logger::Error("在第{0}行捕捉到一个错误！！！！" + line + "\n{1}", command.RealLine, error.what());
    }
}

// Taps closer together than TouchTime are dropped and don't renew the time. A tap either ends the
// wait for a tap or completes the awaited animations. Those are walked through in a copy, because
// Finished removes ids from the list meanwhile.
void Section::Touch() {
    if (CartoonMgr::IsSkipMode) return;
    const auto now = static_cast<float>(Engine::Time::Real());
    if (now - CartoonMgr::LastTouchTime < CartoonMgr::Config.TouchTime) return;
    CartoonMgr::LastTouchTime = now;

    if (std::exchange(bWaitTouch, false)) {
        Play(static_cast<int>(next));
        return;
    }
    // Only some may be completed by a tap. Each reports its end, and the last report goes on.
    for (const int id : std::vector(bWaitEvent) | std::views::reverse) CartoonAnimation::SetAnimationComplete(id);
}

void Section::TouchByItself() {
    const auto now = static_cast<float>(Engine::Time::Real());
    const float early = CartoonMgr::LastTouchTime + CartoonMgr::Config.TouchTime - now;
    if (early <= 0) {
        Touch();
        return;
    }
    const auto document = _carton.lock();
    if (!document) return;
    // Looks up the current section only when the timer fires, as the comic may have moved on or be
    // gone by then. With TouchTime 0.5 and a tap 0.2 seconds ago, that is 0.3 seconds from now.
    const auto again = [weak = std::weak_ptr(document)] {
        if (const auto cartoon = weak.lock(); cartoon && cartoon->Current()) cartoon->Current()->TouchByItself();
    };
    Timer::Delete(autoTouchTimer);
    autoTouchTimer = Timer::Add(early, again, /*bUseRealtime=*/true);
}

// With 4 and 7 awaited, 4 leaves the play waiting and 7 lets it go on. The test for an empty list
// comes first, since a report that nobody awaits would otherwise push the play forward.
void Section::Finished(int id) {
    if (bWaitEvent.empty()) return;
    std::erase(bWaitEvent, id);
    if (bWaitEvent.empty()) Play(static_cast<int>(next));
}

void Section::OnEvent(const std::string& name) {
    const auto found = std::ranges::find(bWaitEventString, name);
    if (found == bWaitEventString.end()) return;
    // Removes one entry only: a name listed twice has to come twice.
    bWaitEventString.erase(found);
    if (bWaitEventString.empty()) Play(static_cast<int>(next));
}

void Section::WaitTouch() {
    if (std::exchange(bWaitTouch, true)) return; // first, since a tap may come at once
    if (!CartoonMgr::AutoMode) {
        if (CartoonMgr::Ins) CartoonMgr::Ins->cartoonAutoPlay()->OnWaitInputExecute();
        return;
    }
    Timer::Delete(autoTouchTimer);
    autoTouchTimer = Timer::Add(CartoonMgr::Config.AutoTouchTime, {_carton, [this] { TouchByItself(); }});
}

// Starts a section that has run nothing yet. After a command that can't be skipped nothing happens
// here, and the play goes on when that command's wait ends.
void Section::BeginSkip() {
    if (current < 0)
        Play(0);
    else if (commands[static_cast<std::size_t>(current)].kind->isSkippable)
        Play(static_cast<int>(next));
}

void Section::SetWaitChoice(bool status) {
    bWaitChoice = status;
    if (!status) Play(static_cast<int>(next));
}

void Section::SetContinue() {
    isSuspend = false;
    // Goes on only if the suspension really stopped a run. Otherwise the section may still be
    // waiting for a tap or an animation, which Play would pass over.
    if (std::exchange(wasHeld, false)) Play(static_cast<int>(next));
}
} // namespace Game::Cartoon
