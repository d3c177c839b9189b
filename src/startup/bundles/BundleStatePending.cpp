/*
 * Passes UpdateDir to NOT_BUILT, with an empty string as the result.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "startup/bundles/BundleState.h"

auto Game::Update::BuildBundleDef::UpdateDir() -> std::basic_string<char> {
    NOT_BUILT("UpdateDir");
    return {};
}
