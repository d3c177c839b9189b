#include "ui/MouseInput.h"
#include "engine/reflect/Register.h"

REGISTER(Game::BlockMouseInput, Game::IgnoreMouseInput)
