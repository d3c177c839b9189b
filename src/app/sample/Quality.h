#pragma once
#include "engine/reflect/Describe.h"

namespace Sample {
// The picture's quality that suits the software painter, which runs no shaders: simple shadows, no post-processing, 60
// frames a second.
class Quality {
  public:
    // Sets it for the player who is logged in, or for all who aren't.
    static void Choose();
    // The same when she plays on this device for the first time, unless she has chosen something herself. She then also
    // aims by dragging the fire button, which the game leaves off.
    static void ChooseForNewPlayer();

    DESCRIBE(Quality, (), ChooseForNewPlayer)
};
} // namespace Sample
