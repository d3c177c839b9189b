/*
 * Its one method only hands a description to NOT_BUILT.
 */
#include "online/commands/ShortCooldown.h"
#include "engine/NotBuilt.h"

void Online::MessageShortCD::SendToServer() { NOT_BUILT("sends the command ShortCD"); }
