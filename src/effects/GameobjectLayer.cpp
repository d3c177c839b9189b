/*
 * At its start the component hands its object, layerName and isContainChilds to ChangeLayer.
 */
#include "effects/GameobjectLayer.h"
#include "engine/reflect/Register.h"
#include "utils/Utils.h"

REGISTER(GameobjectLayer)

void GameobjectLayer::Started() { Game::Utils::ChangeLayer(Object(), layerName, isContainChilds); }
