/*
 * Registers the described EditorUI from a single source file, so that including its header doesn't
 * repeat the registration.
 */
#include "app/devtools/EditorUI.h"
#include "engine/reflect/Register.h"

REGISTER(Game::EditorUI)
