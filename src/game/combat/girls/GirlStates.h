#pragma once
#include "engine/animation/Animator.h"

// The states of a girl's animator that her controller looks for, as hashes to compare with StateInfo::nameHash.
namespace GirlStates {
inline const int Stand = Engine::Animation::Hash("stand");
inline const int Run = Engine::Animation::Hash("noamal_run");
inline const int Empty = Engine::Animation::Hash("New State");
inline const int Prepare = Engine::Animation::Hash("prepare");
inline const int Focus = Engine::Animation::Hash("focus");
inline const int Attack = Engine::Animation::Hash("attack");
inline const int Reload = Engine::Animation::Hash("ChangeBullet");
inline const int Die = Engine::Animation::Hash("die");
inline const int Leave = Engine::Animation::Hash("ty_exchange_out");
inline const int FallOnline = Engine::Animation::Hash("online_die_a");
} // namespace GirlStates
