#pragma once
#include "engine/containers/OrderedMap.h"
#include "features/story/script/Section.h"
#include <unordered_set>

namespace Game {
struct Live2DInfo;
}

namespace Game::Cartoon {
// The screen effect that runs.
DEFINE_ENUM(EffectType, int, None, Black, Blur)

// One parsed comic script: its sections by name, and what the present play has made known by name. Everything that
// reaches the running section goes through here.
//
// The manager keeps it for the next play; Clear() forgets what belongs to a play.
class Cartoon : public std::enable_shared_from_this<Cartoon> {
  public:
    using Names = std::vector<std::string>;
    using SectionPtr = std::shared_ptr<Section>;

    // What the file defines.
    Engine::OrderedMap<std::string, SectionPtr> sections;
    std::string firstSectionName;
    std::vector<std::pair<int, int>> Live2Ds; // the girls and suits that it names
    bool isInitTalk = false;                  // the dialogue panels are loaded by an earlier line
    bool skippable = true;                    // every command is
    std::string fileName;
    std::string filePath;

    EffectType effectType = EffectType::None;
    bool isMuteMotionVoice = false;

    // Runs the first section. `endCall` comes when a section has run to its end, or when there is nothing to run.
    void Play(const Engine::Callback<void()>& endCall);
    // Leaves the running section for another one. Ends the document if there is no such section.
    void GotoSection(const std::string& sectionName);
    // Replaces a section of the same name.
    void AddSection(const SectionPtr& section);
    void Clear();

    // Objects and groups. Both replace what had the name before; an object goes before a group of its name.
    void AddGlobalObject(const std::string& name, const ObjectPtr& object);
    void AddGroupObject(const std::string& name, const Names& group);
    // Returns the living objects that a name stands for, in order.
    Objects GetObject(const std::string& name);
    Names GetObjectName(const std::string& name);

    void AddAudioKey(const std::string& name, std::uint32_t playingId) { audioKeys[name] = playingId; }

    // Returns 0 for an unknown name.
    std::uint32_t GetAudioKey(const std::string& name) const { return audioKeys.Get(name); }

    // Animations. A name stands for the latest id that was handed out under it.
    int NewId(const std::string& name);
    void OnFinished(int id);

    bool CheckFinished(int id) const { return finishedAnis.contains(id); }

    // What the running section waits for.
    void WaitEvent(const Names& animations);
    void SetWaitEevent(const Names& events);
    void SetWaitChoice(bool choice);

    bool IsWaiting() const { return currSec && currSec->IsWaiting(); }

    // These go to the running section, if there is one.
    void OnTouch();
    void OnEvent(const std::string& name);
    void BeginSkip();
    void EndSkipMode();
    void SetSuspend();
    void SetContinue();

    int CurrStep() const { return currSec ? currSec->CurrStep() : 0; }

    const SectionPtr& Current() const { return currSec; }

    // For sections.
    void Run();          // the running section, and those that it jumps to, until one waits
    void OnSectionEnd(); // the running section has no more commands

    unsigned Entry() const { return entry; } // another number after each jump

  private:
    void Enter(const SectionPtr& section);
    void End();
    Names Resolve(const std::string& name, int& calls);

    Engine::OrderedMap<std::string, ObjectPtr> globalObjects;
    Engine::OrderedMap<std::string, Names> groupObjects;
    Engine::OrderedMap<std::string, std::uint32_t> audioKeys;
    Engine::OrderedMap<std::string, int> ids; // of animations
    std::unordered_set<int> finishedAnis;
    int eventId = 0;

    SectionPtr currSec;
    Engine::Callback<void()> pTalkEnd;
    unsigned entry = 0;
    bool isRunning = false;

    DESCRIBE(Cartoon, (), fileName, filePath, firstSectionName, skippable, isMuteMotionVoice, effectType, GotoSection,
             AddGlobalObject, AddGroupObject, GetObject, GetObjectName, AddAudioKey, GetAudioKey, NewId, OnFinished,
             CheckFinished, WaitEvent, SetWaitEevent, SetWaitChoice, IsWaiting, OnTouch, OnEvent, SetSuspend,
             SetContinue, CurrStep)
};
} // namespace Game::Cartoon
