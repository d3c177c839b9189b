// The cells of the Live2D tables, and the data of moving mouths. A bad one may only throw.
#include "engine/Error.h"
#include "features/live2d/config/Live2DAction.h"
#include "features/live2d/config/Live2DMotionCfg.h"
#include "features/live2d/config/Live2DRecords.h"
#include "features/live2d/lipsync/CRIDataConfig.h"

using namespace Engine;

// Only Error passes as a refusal; any other exception leaves Try and ends the fuzzer's run.
static void Try(const auto& read) try { read(); } catch (const Error&) { // names the cell in the log
}

static void Drag(const Live2D::Action& action) {
    for (const auto& drag : action.dragEvent) {
        drag->id();
        drag->BlendValue(nullptr, {0, 0, 1, 1}, {0.1f, 0.2f, 0}, {}, {1, 1});
        drag->BlendRegionValue(nullptr, nullptr, {}, {0.1f, 0.2f, 0});
        drag->BlendCenterValue(nullptr, nullptr, {}, {0.1f, 0.2f, 0});
        drag->BlendDragHand(nullptr, nullptr, {}, {0.1f, 0.2f, 0});
    }
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const std::string text(data, data + size);
    Live2D::Action action;
    Try([&] { Live2D::Region(text).Contain({0.1f, 0.2f}); });
    Try([&] { action.SetSuit(text); });
    Try([&] { action.SetDragEvent(text); });
    // Stands outside Try, so no blend may throw, even with null parameters and an empty rect.
    // Groups read before a bad one are already in dragEvent and are tried too.
    Drag(action);
    Try([&] { Live2D::UIPos().AddInfo("ui_main", text); });
    Try([&] {
        Live2D::SequenceInfo sequence;
        sequence.Add(text);
        sequence.GetMotion();
    });
    // The text follows four fixed lines. Parse and GetData have no Try around them, so whatever
    // the input, and also for a time below 0, they must get by without an exception.
    const auto rows = Game::CRIDataConfig().Parse("\n1\n2\n3\n" + text);
    for (const float time : {0.0f, 0.01f, 1.0f, -1.0f}) Game::CRIDataConfig::GetData(rows, time);
    return 0;
}
