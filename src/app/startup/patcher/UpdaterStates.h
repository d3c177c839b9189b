#pragma once
#include "core/events/FsmMgr.h"

// The states of the threaded updater. Each does all its work on entry, on the worker, and then enters the next:
//
//     remote version -> intro -> packs -> bundles -> CRC check -> end
//           ^                                           |
//           +-------- something is damaged -------------+
namespace Game::Update {
class UpdaterThread;

class StateBase : public GameState {
  public:
    enum Id { DownloadRemoteVersion, DownloadIntro, DownloadPack, DownloadBundle, CheckCRC, UnpackWwiseByBundle };

    explicit StateBase(UpdaterThread& updater) : owner(updater) {}

  protected:
    void Goto(Id next) const;
    // Leaves the machine without a state, which ends the worker.
    void Finish() const;

    UpdaterThread& owner; // owns the machine, and so this state
};

void AddUpdaterStates(FsmMgr& fsm, UpdaterThread& owner);
} // namespace Game::Update
