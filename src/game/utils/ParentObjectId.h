#pragma once
#include "core/SimpleDictionary.h"
#include "engine/scene/Component.h"

// Registers its object under a number, so that objects which are loaded later can be attached to it.
class ParentObjectId : public Engine::Component {
  public:
    int ID = 0;
    static SimpleDictionary<int, Engine::Ref<ParentObjectId>> table; // of a number, the newest

    void Created() override;
    void Destroyed() override;

    DESCRIBE(ParentObjectId, (Engine::Component), ID, table)
};
