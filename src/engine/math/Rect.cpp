/*
 * Passes Rect to REGISTER, using the description in its header.
 */
#include "engine/math/Rect.h"
#include "engine/reflect/Register.h"

namespace Engine {
REGISTER(Rect)
}
