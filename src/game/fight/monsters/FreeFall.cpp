/*
 * Lowers a body frame by frame until it meets the ground or its time runs out, then tells the
 * caller.
 */
#include "game/fight/monsters/FreeFall.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/utils/Layers.h"

namespace Game {
using namespace Engine;
REGISTER(FreeFall)

void FreeFall::Init(const Ref<SchoolAICharacter>& character, const Callback<void()>& pComplete) {
    // Navigation has to let go of the body, since Fall sets its position directly.
    character->DisableAllNav();
    character->Start(Fall(pComplete));
}

Routine FreeFall::Fall(Callback<void()> pComplete) {
    const auto groundMask = static_cast<std::uint32_t>(LayerMasks::Road | LayerMasks::Default);

    for (float elapsed = 0; elapsed < flyTime;) {
        co_await NextFrame();
        elapsed += Time::Delta();

        const Vec3 from = Object()->Position();
        // After 0.5 s at gravity 10 the speed is 5 m/s, so a frame of 0.02 s drops it 0.1 m.
        const Vec3 to = from - Vec3::Up * (gravity * elapsed * Time::Delta());
        const Hit ground = Physics::Line(from, to, groundMask, Triggers::Skip);
        Object()->SetPosition(ground ? ground.point : to);
        if (ground) break;
    }
    pComplete();
}
} // namespace Game
