/*
 * Makes the event template known to reflection for the argument lists in use: none, a number, a
 * flag, an object, a collider, and two pairs of these.
 */
#include "game/ui/widgets/AuthoredEvent.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"

using Engine::Ref, Engine::SceneObject, Game::AuthoredEvent;

// A macro would split these at their commas.
using PointEvent = AuthoredEvent<int, int>;
using ObjectFlagEvent = AuthoredEvent<Ref<SceneObject>, bool>;

REGISTER(AuthoredEvent<>, AuthoredEvent<int>, AuthoredEvent<bool>, AuthoredEvent<Ref<SceneObject>>,
         AuthoredEvent<Ref<Engine::Collider>>, PointEvent, ObjectFlagEvent)
