#include "combat/SchoolPlayerController.h"
#include "engine/reflect/Register.h"

REGISTER(SchoolPlayerCharacter, SchoolPlayerController)
