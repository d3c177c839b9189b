/*
 * Shows a chapter's unlocked points and the lines between them, moves the camera towards a chapter
 * or level and reports taps on level buttons. `Created` must run first: it sets `_ins`, through
 * which the static calls reach the map, and fills `points`, from which `Show` draws. Effects and
 * lines are pooled, so `Show` switches everything off and then takes back what it needs. `Frame`
 * advances a camera move before it looks for a tap, so the ray starts from the camera's new place.
 */
#include "game/ui/widgets/views/UI_LevelMapBg.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Alias.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Material.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "engine/ui/EventSystem.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

REGISTER(Game::UI_LevelMapBg)

using namespace Engine;

namespace Game {
namespace {
constexpr int ChapterCount = 7;
constexpr int PointEffect = 0;
constexpr int UnlockedLine = 0;
constexpr Vec3 LyingFlat{90, 0, 0};
constexpr float TapReach = 1000;

// The initialiser is there for its side effect of adding the alias; the flag itself is not read.
[[maybe_unused]] const bool hasAlias =
    AddAlias("Game.UI_LevelMapBg.ClickMapEvent", TypeOf<UI_LevelMapBg::ClickMapEvent>());

template <class List>
bool HasIndex(const List& list, int index) {
    // `std::ssize` is signed, so a negative index is compared as it is; `Show` counts on -1 being
    // turned down.
    return index >= 0 && index < std::ssize(list);
}
} // namespace

void UI_LevelMapBg::Created() {
    _ins = this;
    // A chapter without its row gets no entry in `points`, and `Show` then leaves the map blank
    // for it.
    for (int chapter = 1; chapter <= ChapterCount; ++chapter)
        if (const ObjectPtr row = Object()->Child("Level_" + std::to_string(chapter)))
            points[chapter] = row->Children();
}

void UI_LevelMapBg::ShowLevel(int chapter, int diff, int LevelCount) {
    if (_ins) _ins->Show(chapter, diff, LevelCount);
}

void UI_LevelMapBg::ShowOrHide(bool bActive) { Panels::Show(_ins, bActive); }

void UI_LevelMapBg::AddListener(const Callback<void(int)>& call) {
    if (!_ins) return;
    // Clearing comes before the test of `call`, so an empty callback removes the old listener and
    // adds none.
    _ins->callBack.Clear();
    if (call) _ins->callBack.Add(call);
}

void UI_LevelMapBg::MoveCamera(int chapter, int index) {
    if (_ins) _ins->SetCurrCameraPos(chapter, index);
}

void UI_LevelMapBg::Frame() {
    if (!selfCamera) return;
    if (isMoving && currCameraPos) AdvanceCamera();
    CheckTap();
}

// Points and lines

Ref<SceneObject> UI_LevelMapBg::GetEff(int type) {
    // The type must fit both the fixed pools and the authored templates, which may be fewer.
    if (!HasIndex(effPoints, type) || !HasIndex(objEffs, type) || !objEffs[type]) return nullptr;
    for (const ObjectPtr& effect : effPoints[type])
        if (effect && !effect->IsSwitchedOn()) return effect;

    const ObjectPtr effect = Scene::Copy(objEffs[type]);
    Utils::SetParent(Object(), effect, /*bReset=*/true, /*bNotScale=*/false);
    // The new effect stays off and so counts as free: a caller must switch it on before asking
    // again, or it gets the same one.
    effect->SetActive(false);
    return effPoints[type].emplace_back(effect);
}

void UI_LevelMapBg::HideAll() {
    for (const auto& effects : effPoints)
        for (const ObjectPtr& effect : effects) Panels::Show(effect, false);
    for (const LineRender& record : lineRenders) record.line->SetEnabled(false);
}

void UI_LevelMapBg::Show(int chapter, int /*diff*/, int levelCount) {
    // Runs before the chapter is checked, so an unknown chapter also clears the old picture.
    HideAll();
    if (!points.contains(chapter)) return;
    currPoints = points[chapter];

    // Ends at the smaller of `levelCount` and the number of points. With 3 levels on 5 points,
    // lines join 0-1 and 1-2.
    for (int i = 0; i < levelCount && HasIndex(currPoints, i); ++i) {
        // For the first point the start is -1, which `ShowLine` rejects, so no line leads into it.
        ShowLine(i - 1, i, UnlockedLine);
        const ObjectPtr effect = GetEff(PointEffect);
        if (!effect) continue;
        Utils::SetParent(currPoints[i], effect, /*bReset=*/true, /*bNotScale=*/false);
        effect->SetAngles(LyingFlat);
        effect->SetActive(true);
    }
}

// The line that joins these points already, or a free one, or a new one.
UI_LevelMapBg::LineRender& UI_LevelMapBg::LineFor(int start, int end) {
    // Looks for the same pair first, so that joining two points twice updates one line instead of
    // laying a second over it. The order of the ends counts: 1-2 doesn't match 2-1.
    for (LineRender& record : lineRenders)
        if (record.line->IsEnabled() && record.start == start && record.end == end) return record;
    for (LineRender& record : lineRenders)
        if (!record.line->IsEnabled()) return record;

    const ObjectPtr object = Scene::New("line", Object());
    object->SetLayer(Layers::ProcesserBgModel);
    // The reference is good only until `lineRenders` grows again; `ShowLine` is done with it
    // before that can happen.
    return lineRenders.emplace_back(LineRender{.line = object->Add<LineRenderer>()});
}

void UI_LevelMapBg::ShowLine(int start, int end, int lineType) {
    if (!HasIndex(currPoints, start) || !HasIndex(currPoints, end)) return;
    if (!HasIndex(materialLight, lineType) || !HasIndex(lineWidth, lineType)) return;

    LineRender& record = LineFor(start, end);
    record.start = start;
    record.end = end;

    LineRenderer& line = *record.line;
    line.SetEnabled(true);
    line.points = {currPoints[start]->Position(), currPoints[end]->Position()};
    line.startWidth = line.endWidth = lineWidth[lineType];
    line.SetSharedMaterial(materialLight[lineType]);
    // The scale depends on this line's length, so it goes on the line's own material, not the
    // shared one. A length of 10 with `tiline` 0.5 gives 5 repeats; the y scale is kept.
    if (const Ref<Material> material = line.OwnMaterial())
        material->SetScale("_MainTex",
                           {Distance(line.points[0], line.points[1]) * tiline, material->GetScale("_MainTex").y});
}

// The camera

void UI_LevelMapBg::SetCurrCameraPos(int chapter, int index) {
    // Chapters count from 1 and the list from 0: chapter 2 takes entry 1. A chapter past the end
    // falls back on the first entry.
    if (chapter > 0)
        currCameraPos = cameraPos.empty() ? nullptr : cameraPos[HasIndex(cameraPos, chapter - 1) ? chapter - 1 : 0];
    if (index > 0 && currCameraPos) currCameraPos = currCameraPos->Child(std::to_string(index));

    // Without a target or a camera, a move still under way also stops where it is.
    isMoving = currCameraPos && selfCamera;
    if (!isMoving) return;
    elapesTime = 0;
    // The move starts from the camera's present place, so a call during an earlier move carries on
    // without a jump.
    camPos = selfCamera->Object()->Position();
    camRot = selfCamera->Object()->Rotation();
}

void UI_LevelMapBg::AdvanceCamera() {
    elapesTime += Time::Delta();
    const float progress = curve.At(elapesTime);
    selfCamera->Object()->SetPosition(Lerp(camPos, currCameraPos->Position(), progress));
    selfCamera->Object()->SetRotation(Lerp(camRot, currCameraPos->Rotation(), progress));
    // The curve has to reach 1 for the move to end; its value, not the elapsed time, decides.
    isMoving = progress < 1;
}

void UI_LevelMapBg::CheckTap() const {
    const std::vector<Touch>& touches = Input::Touches();
    if (touches.size() != 1 || touches[0].phase != TouchPhase::Began || EventSystem::IsPointerOverUi()) return;

    const Ray ray = selfCamera->ScreenToRay(touches[0].position);
    std::vector<Hit> hits;
    // Collects every hit, since the tagged button needn't be the first thing the ray meets.
    Physics::RayAll(ray.origin, ray.direction, TapReach, hits);
    const auto button =
        std::ranges::find_if(hits, [](const Hit& hit) { return hit.collider->Object()->Tag() == "ProcesserBtn"; });
    const ObjectPtr level = button != hits.end() ? button->collider->Object()->Parent() : nullptr;
    if (!level) return;

    // The tagged collider sits below its level's object, whose name is the number: a parent called
    // "7" reports 7.
    if (const auto number = Text::Try<int>(level->Name())) callBack(*number);
}
} // namespace Game
