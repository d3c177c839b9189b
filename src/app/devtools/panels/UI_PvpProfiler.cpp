/*
 * Clones a template row for each profiler section and refreshes the times twice a second from the
 * engine's profiler. Created fills list and dic with the same Info objects, so a time that
 * UpdateInfo writes through dic is the one OnSort later reads through list. Frame keeps the
 * profiler on and feeds UpdateInfo, which scripts can also call.
 */
#include "app/devtools/panels/UI_PvpProfiler.h"
#include "app/devtools/Gate.h"
#include "app/devtools/recorder/qTray.h"
#include "engine/io/Profiler.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "engine/ui/UiText.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"
#include <algorithm>

REGISTER(Game::UI_PvpProfiler, Game::UI_PvpProfiler::Info)

namespace Game {
using namespace Engine;

// The sections that the engine's profiler measures, under its names.
static constexpr std::pair<std::string_view, ProfilerType> measured[] = {
    {"frame", ProfilerType::FrameTotal},   {"bodies", ProfilerType::SPhysics},     {"agents", ProfilerType::SAutoPath},
    {"state machines", ProfilerType::SAI}, {"animation", ProfilerType::SAnimator}, {"clean-up", ProfilerType::SGC}};

void UI_PvpProfiler::Frame() {
    constexpr float MicrosecondsPerMillisecond = 1000;
    constexpr float SecondsBetweenUpdates = 0.5f;
    if (!Engine::Profiler::Enabled()) Engine::Profiler::SetEnabled(true); // the end of a recording switches it off
    if (Time::Real() < nextUpdate) return;

    // Counted from now, so a long frame delays the next update instead of causing several in a
    // row.
    nextUpdate = Time::Real() + SecondsBetweenUpdates;
    // The division turns microseconds into milliseconds: a value of 2500 is shown as "2.500ms".
    // Figures with names outside the table are passed over.
    for (const auto& figure : Engine::Profiler::LastFrame())
        for (const auto& [name, type] : measured)
            if (figure.name == name) UpdateInfo(type, static_cast<float>(figure.value) / MicrosecondsPerMillisecond, 1);
}

void UI_PvpProfiler::Disabled() {
    // A running recording keeps the profiler on when the panel goes.
    const auto recorder = Scene::First<Morvane::test::autotest::qTray>();
    if (!recorder || !recorder->IsRecording()) Engine::Profiler::SetEnabled(false);
}

void UI_PvpProfiler::Created() {
    // Without admission list and dic stay empty, and UpdateInfo finds no row to change.
    if (!DevTools::Admit(*this)) return;
    const auto row = Panels::Part(Object(), "PnlProfiler/Grids/Template");
    // Begin and End are only bounds, so a section added between them gets its row here.
    for (int key = static_cast<int>(ProfilerType::Begin) + 1; key < static_cast<int>(ProfilerType::End); ++key) {
        const auto type = static_cast<ProfilerType>(key);
        const auto root = Utils::Clone(row, row->Parent(), /*active=*/true);
        const auto info =
            std::make_shared<Info>(Info{root, Panels::Part<UiText>(root, "TxtName"),
                                        Panels::Part<UiText>(root, "TxtCount"), Panels::Part<UiText>(root, "TxtTime")});
        info->txtName->SetText(Text::Format("{0}", type));
        info->txtCount->SetText("");
        info->txtTime->SetText("");
        list.push_back(info);
        dic.Add(type, info);
    }
    row->SetActive(false);
}

void UI_PvpProfiler::UpdateInfo(ProfilerType type, float time, int count) {
    const auto* found = dic.Find(type);
    if (!found) return;

    Info& info = **found;
    // The exchange stores the new value and yields the old one, so a text is built only on a
    // change. A first value of 0 leaves it empty.
    if (std::exchange(info.time, time) != time) info.txtTime->SetText(Text::Format("{0:N3}ms", time));
    if (std::exchange(info.count, count) != count) info.txtCount->SetText(std::to_string(count));
}

void UI_PvpProfiler::OnReset() {
    for (const auto& info : list) {
        info->time = 0;
        info->count = 0;
    }
}

void UI_PvpProfiler::OnSort() {
    // Stable, so that rows with equal times keep their places.
    std::ranges::stable_sort(list, std::greater(), &Info::time);
    for (const auto& info : list) info->root->SetIndex(info->root->Parent()->ChildCount());
}
} // namespace Game
