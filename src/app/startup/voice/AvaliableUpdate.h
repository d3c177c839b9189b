#pragma once
#include "core/SimpleDictionary.h"
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"

namespace Game {
// The bundles that the player may do without, in groups by their update flag, and his choice for each group.
class AvaliableUpdate {
  public:
    DEFINE_NESTED_ENUM(ChooseState, int, Waiting, IngoreUpdate, ToUpdate, Completed)

    using Names = std::vector<std::string>;

    // One group.
    struct Info {
        Names paths;
        std::int64_t updateSize = 0; // bytes
        Names completedPaths;        // those that have been dealt with
        ChooseState eState = ChooseState::Waiting;

        // Returns the bundles that have not been dealt with.
        Names GetNoDownloadPaths() const;
        void AddCompletedPath(const std::string& name);

        void SetState(ChooseState state) { eState = state; }

        void UpdateCompletedPaths(Names names) { completedPaths = std::move(names); }
    };

    static constexpr int NoFlag = -1;
    static constexpr int VoiceFlag = 5;

    SimpleDictionary<int, Info> dicInfo; // by update flag
    int CurrentFlag = NoFlag;            // the group that Get and the five methods after it are about

    void Clear();
    // Adds a group for each flag, in place of one with that flag.
    void Init(const Engine::OrderedMap<int, Names>& paramDicUpdateFlag,
              const Engine::OrderedMap<int, std::int64_t>& paramDicUpdateSize);

    // Returns the current group. If there is none it warns, and returns an empty one that lasts until the next call.
    Info& Get();
    void SetSelectResult(bool isDownload);

    bool EndOfSelection() { return Get().eState != ChooseState::Waiting; }

    bool IsSelectToUpdate() { return Get().eState == ChooseState::ToUpdate; }

    std::int64_t UpdateSize() { return Get().updateSize; }

    std::int64_t GetCurrentFlagSize() { return UpdateSize(); }

    std::int64_t GetTotalSize() const;
    // Returns the bundles of all groups that have not been dealt with.
    Names GetNoUpdateBundleNames() const;

    // The choice for a flag in the player's settings: 1 to download, 0 to decline, -1 if he has made none.
    static int GetStoredChoice(int flag);
    static void StoreChoice(int flag, bool download);
    // Returns true for the voices, once the player has made either choice about them.
    static bool IsIngoreUpdate(int flag);

  private:
    Info detached;
};
} // namespace Game
