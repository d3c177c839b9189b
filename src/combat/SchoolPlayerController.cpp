/*
 * Registers the three combat components, base controller and player controller included.
 */
#include "combat/SchoolPlayerController.h"
#include "engine/reflect/Register.h"

REGISTER(SchoolBaseController, SchoolPlayerCharacter, SchoolPlayerController)
