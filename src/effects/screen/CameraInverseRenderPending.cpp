/*
 * Registers CameraInverseRender with the engine's reflection; no drawing code stands here.
 */
#include "effects/screen/CameraInverseRender.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(CameraInverseRender)
