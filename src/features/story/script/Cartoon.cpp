/*
 * Plays a parsed comic script section by section and keeps the objects, groups, sounds and
 * animations that its commands have named. Play forgets the last play and enters the first
 * section; Enter makes a section current and starts Run, whose loop follows jumps until a section
 * stays where it is. The entry number ties this together: it changes with each jump and each
 * Clear, so the loop can tell that the play has moved on. Touches, events and skipping are handed
 * to the current section.
 */
#include "features/story/script/Cartoon.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"

REGISTER(Game::Cartoon::Cartoon)

namespace Game::Cartoon {
namespace {
constexpr int MaxJumps = 10'000;       // without a wait
constexpr int MaxResolutionCalls = 50; // for one name
} // namespace

void Cartoon::Play(const Engine::Callback<void()>& endCall) {
    Clear();
    pTalkEnd = endCall;
    if (const SectionPtr* first = sections.Find(firstSectionName)) {
        Enter(*first);
        return;
    }
    Logger::Error("Can't find section 1 of cartoon");
    End();
}

void Cartoon::GotoSection(const std::string& sectionName) {
    // The section being left gets its OnEnd before the target is looked up, so it is over even if
    // the jump fails.
    if (currSec) currSec->OnEnd();
    if (const SectionPtr* target = sections.Find(sectionName)) {
        Enter(*target);
        return;
    }
    Logger::Error("Can't find section {0} of cartoon", sectionName);
    ++entry;
    End();
}

void Cartoon::Enter(const SectionPtr& section) {
    ++entry;
    currSec = section;
    // A section may be entered again in the same play, so what its last run left behind is dropped
    // first.
    section->Clear();
    Run();
}

// A jump, and a wait that ends within a command, only say where to go on. So neither nests calls.
void Cartoon::Run() {
    // A command that jumps gets here through Enter while the loop below is still running.
    // Returning at once lets that command finish; the loop then sees the new entry number and runs
    // the new section.
    if (isRunning) return;
    // A command or the end callback may drop the last outside reference to this comic, which must
    // last until the loop is done.
    const auto keep = shared_from_this();
    isRunning = true;
    unsigned running = 0;
    int jumps = 0;
    do {
        running = entry;
        if (const SectionPtr section = currSec) section->RunCommands(*this);
    } while (entry != running && currSec && ++jumps < MaxJumps);
    isRunning = false;

    if (jumps < MaxJumps) return;
    Logger::Error("{0}: {1} jumps without a wait; the comic ends", fileName, jumps);
    currSec->OnEnd();
    End();
}

void Cartoon::AddSection(const SectionPtr& section) { sections[section->Id] = section; }

void Cartoon::OnSectionEnd() { End(); }

void Cartoon::End() {
    if (pTalkEnd) pTalkEnd();
}

void Cartoon::Clear() {
    globalObjects.clear();
    groupObjects.clear();
    audioKeys.clear();
    finishedAnis.clear();
    ids.clear();
    eventId = 0;
    // With the new number and no current section, a Run loop that is still on the stack stops
    // after its present command returns.
    ++entry;
    currSec = nullptr;
    isMuteMotionVoice = false;
    for (const auto& [name, section] : sections) section->Clear();
}

void Cartoon::AddGlobalObject(const std::string& name, const ObjectPtr& object) {
    globalObjects[name] = object;
    groupObjects.erase(name);
}

// Refuses only a group that names itself directly. A longer ring, such as a in b and b in a, is
// stored and stopped by the limit in Resolve.
void Cartoon::AddGroupObject(const std::string& name, const Names& group) {
    if (std::ranges::find(group, name) != group.end())
        Logger::Error("group object can't contain self.");
    else
        groupObjects[name] = group;
}

Cartoon::Names Cartoon::GetObjectName(const std::string& name) {
    // Starting at 1 lets 49 lookups through; the 50th is refused.
    int calls = 1;
    return Resolve(name, calls);
}

// The limit counts all calls of one resolution, so a ring of groups ends. Members beyond it are taken as they stand.
Cartoon::Names Cartoon::Resolve(const std::string& name, int& calls) {
    if (calls >= MaxResolutionCalls) {
        Logger::Error("GetObjectName 死循环，应该是group链式引用了");
        return {};
    }
    ++calls;
    if (globalObjects.contains(name)) return {name};
    Names all;
    for (const std::string& member : groupObjects.Get(name)) {
        const Names found = Resolve(member, calls);
        // An empty result means that the member is neither an object nor a filled group, so its
        // bare name is kept. With g = {a, h}, h = {b, c} and only a and b registered, g gives a,
        // b, c; GetObject then leaves out c, which has no object.
        if (found.empty())
            all.push_back(member);
        else
            all.insert(all.end(), found.begin(), found.end());
    }
    return all;
}

Objects Cartoon::GetObject(const std::string& name) {
    Objects objects;
    for (const std::string& one : GetObjectName(name))
        if (const ObjectPtr object = globalObjects.Get(one)) objects.push_back(object);
    return objects;
}

int Cartoon::NewId(const std::string& name) {
    // Unnamed animations use up a number too, so ids don't repeat until Clear. The first one is 1.
    ++eventId;
    if (!name.empty()) ids[name] = eventId;
    return eventId;
}

void Cartoon::OnFinished(int id) {
    // Recorded even when no section is current, so that a later wait for this animation doesn't
    // wait for something already over.
    finishedAnis.insert(id);
    if (const SectionPtr section = currSec) section->Finished(id);
}

void Cartoon::WaitEvent(const Names& animations) {
    if (!currSec) return;
    std::vector<int> running;
    // Unknown names and finished animations are left out. The section gets the list even if it is
    // empty.
    for (const std::string& name : animations)
        if (const int* id = ids.Find(name); id && !CheckFinished(*id)) running.push_back(*id);
    currSec->WaitEvent(std::move(running));
}

void Cartoon::SetWaitEevent(const Names& events) {
    if (currSec) currSec->SetWaitEvent(events);
}

// Whatever goes on may leave the section, which must last until the call is over.
void Cartoon::SetWaitChoice(bool choice) {
    if (const SectionPtr section = currSec) section->SetWaitChoice(choice);
}

void Cartoon::OnTouch() {
    if (const SectionPtr section = currSec) section->Touch();
}

void Cartoon::OnEvent(const std::string& name) {
    if (const SectionPtr section = currSec) section->OnEvent(name);
}

void Cartoon::BeginSkip() {
    if (const SectionPtr section = currSec) section->BeginSkip();
}

void Cartoon::EndSkipMode() {
    if (currSec) currSec->EndSkipMode();
}

void Cartoon::SetSuspend() {
    if (currSec) currSec->SetSuspend();
}

void Cartoon::SetContinue() {
    if (const SectionPtr section = currSec) section->SetContinue();
}
} // namespace Game::Cartoon
