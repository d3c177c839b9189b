#pragma once
#include "engine/scene/SceneObject.h"
#include <memory>

namespace Online {
class BaseRoom;
class RoomPlayer;
class StageMgr;
} // namespace Online

namespace Game {
// The running battle.
class Fight {
  public:
    static inline std::shared_ptr<Fight> Ins;
    std::shared_ptr<Online::BaseRoom> room;
    std::shared_ptr<Online::StageMgr> stageMgr;

    void ReconnectRoom();                                        // a client's link to the room server
    static std::shared_ptr<Online::RoomPlayer> GetLocalPlayer(); // none without a fight

    // Hides or shows a unit without switching it off. False when the level doesn't handle this object.
    static bool SetObjState(const Engine::Ref<Engine::SceneObject>& object, bool show);
};
} // namespace Game
