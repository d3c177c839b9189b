/*
 * Receives the two signals of the login step, which carry no data.
 */
#include "startup/LoginNode.h"
#include "engine/NotBuilt.h"

namespace Game::Update {
void LoginNode::OnOpenUI_Login() { NOT_BUILT("starts the login step"); }

void LoginNode::OnOtherLoginEnd() { NOT_BUILT("lets the login go on"); }
} // namespace Game::Update
