/*
 * Reveals a message piece by piece, one step for each 0.05 seconds of real time. A begin call
 * stores the message as UTF-16 units, notes where its tags lie and sets the count below zero for
 * the opening delay. Each frame then turns elapsed time into at most one step, until the count
 * reaches the end and the callback runs.
 */
#include "game/ui/widgets/text/TextAppearAnimation.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "engine/ui/UiText.h"

REGISTER(Game::TextAppearAnimation)

using namespace Engine;

namespace Game {
constexpr float StepSeconds = 0.05f;
constexpr int DelaySteps = 10;

void TextAppearAnimation::Created() { fLastTime = Time::Real(); }

void TextAppearAnimation::BeginAnimation(const std::string& szMsg, const Callback<void()>& endCall) {
    fLastTime = Time::Real();
    // Replaced before the empty case, so an empty message that ends a running one runs the new
    // callback, not the old.
    pEndCall = endCall;
    DestStr = Engine::Text::Units(szMsg);
    if (DestStr.empty()) {
        Show(u"");
        if (bInTalkAnimation) EndAnimation();
        return;
    }

    FindTags();
    nTalkLength = -DelaySteps;
    bInTalkAnimation = true;
}

void TextAppearAnimation::EndAnimation() {
    Show(DestStr);
    // Falls before the callback runs, so a callback that begins another message does not have the
    // flag cleared after it.
    bInTalkAnimation = false;
    pEndCall();
}

void TextAppearAnimation::FindTags() {
    LabelList.clear();
    for (std::size_t first = DestStr.find(u'<'); first != std::u16string::npos;) {
        const std::size_t last = DestStr.find(u'>', first);
        if (last == std::u16string::npos) return;
        LabelList.push_back({static_cast<int>(first), static_cast<int>(last)});
        first = DestStr.find(u'<', last);
    }
}

void TextAppearAnimation::Frame() {
    fTime += Time::Real() - std::exchange(fLastTime, Time::Real());
    if (fTime < StepSeconds) return;
    // The remainder stays, so after a long frame the next frames catch up by a step each.
    fTime -= StepSeconds;
    if (bInTalkAnimation) Step();
}

void TextAppearAnimation::Step() {
    if (++nTalkLength < 0) {
        Show(u"");
        return;
    }
    // Tags lie in ascending order, so neighbours are jumped in one pass: with tags at 0 to 2 and 3
    // to 5, the count goes from 0 to 3 to 6.
    for (const Tag& tag : LabelList)
        if (nTalkLength == tag.first) nTalkLength = tag.last + 1;

    if (nTalkLength >= std::ssize(DestStr))
        EndAnimation();
    else
        Show(Written());
}

// With tags, the writing is a character ahead, and all later tags follow it.
std::u16string TextAppearAnimation::Written() const {
    // With tags at 1 to 3 and 6 to 9, a count of 4 gives the units 0 to 4 and then the second tag.
    std::u16string written = DestStr.substr(0, LabelList.empty() ? nTalkLength : nTalkLength + 1);
    for (const Tag& tag : LabelList)
        if (tag.first > nTalkLength) written.append(DestStr, tag.first, tag.last - tag.first + 1);
    return written;
}

void TextAppearAnimation::Show(std::u16string_view units) const {
    if (Text) Text->SetText(Engine::Text::FromUnits(units));
}
} // namespace Game
