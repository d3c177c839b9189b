#pragma once
#include "engine/scene/Component.h"
#include <array>
#include <memory>
#include <vector>

class SchoolAIController;
class SchoolBaseController;

namespace Engine {
class Font;
class UiText;
} // namespace Engine

namespace Game {
class AttributeLines;
class PlayerFightingData;
class TeamFighting;
class TeamMember;

// Lists the combat figures of one unit, anew in each frame: of a girl of the local squad, or of a monster. Buttons
// choose the girl; a monster is chosen from a list, or by a tap on it in the world.
class UI_Attribute : public Engine::Component {
  public:
    Engine::Ref<Engine::Font> targetFont; // set in the template

    void Started() override;
    void Frame() override;

    DESCRIBE(UI_Attribute, (Engine::Component), targetFont)

  private:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using UnitPtr = Engine::Ref<SchoolBaseController>;
    using Lines = AttributeLines;

    static constexpr int SquadGirls = 3;

    void FollowSquad();
    void ShowFirstGirl();
    void CreateText(int lastLine);
    void MarkButton(int pressed);
    void ChooseGirl(int index);
    void ChooseMonster(bool isTapped);
    void ShowMonsterList();
    void Show(const UnitPtr& unit);
    void HandleTap();

    // AttributeLines.cpp
    void WriteGirl(Lines& lines);
    void WriteOverview(Lines& lines) const;
    void WriteRates(Lines& lines) const;
    void WriteSquad(Lines& lines) const;
    void WriteWeapon(Lines& lines) const;
    void WriteSkills(Lines& lines) const;
    void WriteNeighbours(Lines& lines);
    void WriteMonster(Lines& lines) const;
    void FindNeighbours();

    Engine::Ref<Engine::UiText> title;
    std::array<ObjectPtr, SquadGirls + 1> buttons; // the last is that of the monsters
    ObjectPtr monPanel;

    std::vector<Engine::Ref<Engine::UiText>> listtext;
    bool showsMonster = false;
    int girlidx = 0;
    std::shared_ptr<TeamFighting> team;
    std::shared_ptr<PlayerFightingData> data; // of the girl who was chosen last
    UnitPtr con;                              // the shown unit

    // In a battle royale, the nearest girls of other players.
    std::array<Engine::Ref<TeamMember>, 3> neighbours;
    int framesToSearch = 0;
};
} // namespace Game
