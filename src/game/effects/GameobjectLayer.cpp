/*
 * Applies the configured layer through Utils::ChangeLayer when the component starts.
 */
#include "game/effects/GameobjectLayer.h"
#include "engine/reflect/Register.h"
#include "game/utils/Utils.h"

REGISTER(GameobjectLayer)

void GameobjectLayer::Started() { Game::Utils::ChangeLayer(Object(), layerName, isContainChilds); }
