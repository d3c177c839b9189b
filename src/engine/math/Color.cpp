/*
 * Passes Color to REGISTER, using the description in its header.
 */
#include "engine/math/Color.h"
#include "engine/reflect/Register.h"

namespace Engine {
REGISTER(Color)
}
