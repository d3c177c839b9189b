/*
 * Lets the user choose a unit and writes its figures as lines of text. In each frame FollowSquad
 * finds the squad or keeps up with it, HandleTap looks for a tapped monster, and the lines are
 * then written through AttributeLines. showsMonster decides the kind of text and con is the shown
 * unit; CreateText must rebuild listtext when the kind changes, since the two need different
 * numbers of lines. Until a first girl has been shown, team and data are empty, and monsters
 * cannot be chosen either.
 */
#include "app/devtools/panels/UI_Attribute.h"
#include "app/devtools/Gate.h"
#include "app/devtools/panels/AttributeLines.h"
#include "engine/input/Input.h"
#include "engine/io/Log.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Controls.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"

REGISTER(Game::UI_Attribute)

namespace Game {
using namespace Engine;
using Panels::Part;

namespace {
constexpr int MonsterButton = 3;
// Both limits are the index of the last line, which is included: 77 makes 78 lines and 38 makes
// 39.
constexpr int LastGirlLine = 77;
constexpr int LastMonsterLine = 38;

std::vector<Ref<SchoolAIController>> LivingMonsters() {
    std::vector<Ref<SchoolAIController>> monsters;
    for (const auto& unit : DamageCompentList::Instance().ComList)
        if (const auto monster = unit->Controller.As<SchoolAIController>(); monster && !unit->IsDead())
            monsters.push_back(monster);
    return monsters;
}

Ref<SchoolAIController> FirstEnemy() {
    // The first in the order of ComList, not the nearest; the result is null when no enemy lives.
    for (const auto& monster : LivingMonsters())
        if (monster->CharacterCamp() != ECharacterCamp::ECP_Player) return monster;
    return {};
}

void DestroyChildren(const Ref<SceneObject>& parent) {
    for (const auto& child : parent->Children()) Scene::DestroyNow(child);
}
} // namespace

void UI_Attribute::Started() {
    if (!DevTools::Admit(*this)) return;
    title = Part<UiText>(Object(), "Panel/title");
    monPanel = Part(Object(), "Panel/monsterPanel");
    monPanel->SetActive(false);

    for (int i = 0; i < std::ssize(buttons); ++i) {
        buttons[i] = Part(Object(), "Panel/Button" + std::to_string(i + 1));
        // i is captured by value, since the click comes after the loop has ended. Index 3, the
        // object Button4, is that of the monsters.
        const auto choose = [this, i] { i == MonsterButton ? ChooseMonster(/*isTapped=*/false) : ChooseGirl(i); };
        buttons[i]->Get<Button>()->OnClick().Add({this, choose});
    }
}

// The squad may spawn after the panel was opened, and another girl may take the shown one's place.
void UI_Attribute::FollowSquad() {
    if (!team) ShowFirstGirl();
    const auto member = team && !showsMonster ? team->GetMember(girlidx) : nullptr;
    if (member && member->playerController != con) ChooseGirl(girlidx);
}

void UI_Attribute::ShowFirstGirl() {
    team = Fight::GetLocalTeam();
    if (!team || team->members.empty() || !team->members[0]) {
        // Emptied again so that FollowSquad tries anew in the next frame.
        team = nullptr;
        return;
    }
    ChooseGirl(0);
    title->SetText("member1");
    // ChooseGirl makes lines only on the way back from a monster, so the first ones are made here.
    CreateText(LastGirlLine);
}

void UI_Attribute::CreateText(int lastLine) {
    const ObjectPtr content = Part(Object(), "Panel/ScrollView/Viewport/Content");
    DestroyChildren(content);
    // The texts went with their objects, so the old references must not stay.
    listtext.clear();
    for (int i = 0; i <= lastLine; ++i) {
        const ObjectPtr line = Scene::New(std::to_string(i), content);
        const auto place = line->GetOrAdd<UiRect>();
        place->SetAnchorMin({0, 1});
        place->SetAnchorMax({0, 1});
        place->SetPivot({0, 1});
        place->SetSize({520, 30});
        place->SetAnchoredPosition({});

        const auto text = line->Add<UiText>();
        text->SetFont(targetFont);
        text->SetFontSize(20);
        text->SetColor(Color::Black);
        text->takesHits = false;
        listtext.push_back(text);
    }
}

void UI_Attribute::MarkButton(int pressed) {
    constexpr Color Yellow{1, 0.92f, 0.016f, 1};
    for (int i = 0; i < std::ssize(buttons); ++i)
        buttons[i]->Get<Image>()->SetColor(i == pressed ? Yellow : Color::White);
}

void UI_Attribute::Show(const UnitPtr& unit) {
    con = unit;
    title->SetText(unit->Object()->Name());
}

void UI_Attribute::ChooseGirl(int index) {
    const bool isMissing = !team || index >= std::ssize(team->members) || !team->members[index];
    // A refused choice returns before anything is changed, so the marked button and the shown unit
    // stay. Callers must not pass a negative index.
    if (isMissing || (Online::FightConfig::isEC() && index > 0)) return;

    MarkButton(index);
    girlidx = index;
    monPanel->SetActive(false);
    data = team->members[index]->data;
    Show(team->members[index]->playerController);
    if (std::exchange(showsMonster, false)) CreateText(LastGirlLine);
}

void UI_Attribute::ChooseMonster(bool isTapped) {
    if (!team) return;
    MarkButton(MonsterButton);
    // The first press, coming from a girl, makes the monster lines and shows the first enemy with
    // the list closed. A second press finds wasMonster true and opens the list as well. After a
    // tap the list stays closed and the unit is left alone, because HandleTap has already set it.
    const bool wasMonster = std::exchange(showsMonster, true);
    if (!wasMonster) CreateText(LastMonsterLine);
    monPanel->SetActive(!isTapped && wasMonster);
    if (isTapped) return;

    if (wasMonster) ShowMonsterList();
    if (const auto monster = FirstEnemy()) Show(monster);
}

void UI_Attribute::ShowMonsterList() {
    const ObjectPtr content = Part(monPanel, "Viewport/Content");
    const ObjectPtr entry = Part(monPanel, "Viewport/Button");
    DestroyChildren(content);
    for (const auto& monster : LivingMonsters()) {
        const ObjectPtr button = Utils::Clone(entry, content, /*active=*/true);
        Part<UiText>(button, "Text")->SetText(Text::Format("{0}-{1}", monster->TemplateId, monster->Object()->Name()));
        const auto choose = [this, monster] {
            // The list is not renewed while it is open, so the monster may be gone by the time of
            // the click. The panel closes all the same.
            if (monster) Show(monster);
            monPanel->SetActive(false);
        };
        button->Get<Button>()->OnClick().Add({this, choose});
    }
}

void UI_Attribute::HandleTap() {
    if (!team || !Input::PointerUp() || EventSystem::IsPointerOverUi()) return;
    // A tap in the world closes the list even if it hits nothing.
    monPanel->SetActive(false);
    const auto camera = Camera::Main();
    if (!camera) return;

    const Ray ray = camera->ScreenToRay(Input::Pointer());
    const Hit hit = Physics::Ray(ray.origin, ray.direction);
    if (!hit) return;
    if (const auto monster = hit.collider->Object()->Get<SchoolAIController>()) {
        Show(monster);
        ChooseMonster(/*isTapped=*/true);
    } else {
        Log::Info("选择怪物失败，请移动位置后重试..." + hit.collider->Object()->Name());
    }
}

void UI_Attribute::Frame() {
    FollowSquad();
    HandleTap();
    if (!data || !con || listtext.empty()) return;

    const bool isGirl = static_cast<bool>(con->PlayerController);
    // The monsters' button may have been pressed while no enemy lived, which leaves con on the
    // girl. The first enemy to appear then takes her place.
    if (const auto monster = showsMonster && isGirl ? FirstEnemy() : nullptr) {
        Show(monster);
        CreateText(LastMonsterLine);
    }

    // Made only now, as CreateText may just have replaced the texts.
    AttributeLines lines(listtext);
    if (showsMonster)
        WriteMonster(lines);
    else
        WriteGirl(lines);
    lines.Finish();
}
} // namespace Game
