#pragma once
#include "engine/scene/Component.h"

// Keeps a line effect stretched between two objects.
class SchoolEffLine : public Engine::Component {
  public:
    float BaseLenght = 0; // of the mesh along z; 0 switches the line off
    float CenterPos = 0;  // how far the mesh's pivot lies from its start
    bool m_Enable = false;
    Engine::Ref<Engine::SceneObject> m_StartObj;
    Engine::Ref<Engine::SceneObject> m_EndObj;
    float m_StartYOffset = 0;
    float m_EndYOffset = 0;

    void Frame() override;

    DESCRIBE(SchoolEffLine, (Engine::Component), BaseLenght, CenterPos, m_Enable, m_StartObj, m_EndObj, m_StartYOffset,
             m_EndYOffset)
};

namespace Game {
class DamageCompent;

// The lines that show links between units: at most one for each pair, whichever way round. Null units are ignored.
class LinkMgr {
  public:
    // Draws a line between two living units that have none yet.
    static void AddLine(DamageCompent* from, DamageCompent* to);
    static void RemoveLine(DamageCompent* from, DamageCompent* to);
    static bool IsHaveLine(DamageCompent* from, DamageCompent* to);
    // Removes all lines of a unit.
    static void DeadRemoveLine(DamageCompent* unit);
    // Forgets all lines at the end of a level, whose pool takes their effects with it.
    static void Clear();
    // Stretches the SchoolEffLine of an effect between the middles of two units.
    static void SetEffLineArg(const Engine::Ref<Engine::SceneObject>& effect, const DamageCompent& from,
                              const DamageCompent& to);
};
} // namespace Game
