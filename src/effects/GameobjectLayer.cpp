#include "effects/GameobjectLayer.h"
#include "engine/reflect/Register.h"

REGISTER(GameobjectLayer)
