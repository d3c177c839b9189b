/*
 * Draws the touch regions of a model as outlines and lets the pointer drag out a rectangle, which
 * is logged and copied as the text of a table cell. Reload takes the list of actions, Frame
 * follows the pointer and stores two corners in the model's own units, and DrawGui turns them back
 * into pixels. If both modes are on, the cell is written as a region.
 */
#include "features/live2d/touch/Live2DDebug.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/live2d/Live2DRendering.h"
#include "engine/reflect/Register.h"
#include "engine/render/Screen.h"
#include "engine/text/Text.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/live2d/touch/Live2DEvent.h"
#include "game/ui/CanvasCamera.h"

using namespace Engine;

REGISTER(Game::Live2DDebug)

namespace Game {
constexpr int LeftControl = 306;
constexpr Color CustomColor{1, 0, 0, 1};
constexpr Color DrawableColor{0, 1, 0, 1};

void Live2DDebug::Reload() {
    // The list is a copy, so it needs another Reload when the model's actions change. Without a
    // model it becomes empty.
    const auto model = Object()->Get<Live2DModel>();
    actionInfos = model ? L2DActionInfo::AllOf(*model) : std::vector<L2DActionInfo>();
}

void Live2DDebug::Frame() {
    const auto touch = Object()->Get<Live2DEvent>();
    const auto& camera = CanvasCamera::Camera();
    if (!touch || !camera) return;
    // Set anew each frame, so touches work again once the editor mode is off. The effect mode
    // leaves them on.
    touch->SetEnabled(!isEditorMode);
    if (!isEditorMode && !isEffectMode) return;

    const Vec2 pointer = Input::Pointer();
    const Vec3 world = camera->ScreenToWorld({pointer.x, pointer.y, 0}) - Object()->Position();
    // A world x of 300 on an object at 100 with scale 2 gives 100. The x scale serves both axes,
    // as in Draw.
    const Vec2 place = world.XY() / Object()->LocalScale().x;
    if (Input::PointerDown())
        _editorStart = _editorEnd = place;
    else if (Input::PointerHeld() || Input::PointerUp())
        _editorEnd = place;
}

void Live2DDebug::DrawGui() {
    if (showHitRegion) {
        for (const L2DActionInfo& info : actionInfos) {
            const auto& region = *info.cfg->region;
            const auto renderer = region.IsCustom() ? nullptr : info.GetActiveRenderer();
            if (region.IsCustom())
                Draw(region.Points()[0], region.Points()[1], region.Points()[2], region.Points()[3], CustomColor);
            if (!renderer) continue;
            // Bounds are in world space, so they are brought into model units, which Draw expects
            // and converts back.
            const Box bounds = renderer->Shown()->Bounds();
            const float scale = Object()->LocalScale().x;
            const Vec3 low = (bounds.Min() - Object()->Position()) / scale;
            const Vec3 high = (bounds.Max() - Object()->Position()) / scale;
            Draw(low.x, high.x, low.y, high.y, DrawableColor);
        }
    }
    // Two x values of exactly zero stand for no rectangle yet.
    const bool isDrawn = !(_editorStart.x == 0 && _editorEnd.x == 0);
    if ((!isEditorMode && !isEffectMode) || !isDrawn) return;
    OfferToCopy();
    // The drag may go in any direction, so the corners are sorted first.
    Draw(std::min(_editorStart.x, _editorEnd.x), std::max(_editorStart.x, _editorEnd.x),
         std::min(_editorStart.y, _editorEnd.y), std::max(_editorStart.y, _editorEnd.y), CustomColor);
}

std::string Live2DDebug::CellText() const {
    if (!isEditorMode) {
        // An effect needs a point, not an area: corners (10, 20) and (30, 60) give the middle, 20
        // and 40.
        const Vec2 center = (_editorStart + _editorEnd) * 0.5f;
        return Text::Format("[{0},{1},{2}]", center.x, center.y, 0);
    }
    // The same corners give 10, 30, 20, 60: both x values come first, then both y values.
    const auto [left, right] = std::minmax(_editorStart.x, _editorEnd.x);
    const auto [bottom, top] = std::minmax(_editorStart.y, _editorEnd.y);
    return Text::Format("[{0:f3},{1:f3},{2:f3},{3:f3}]", left, right, bottom, top);
}

void Live2DDebug::OfferToCopy() const {
    if (!Gui::IsPainting()) return; // once a frame
    const std::string cell = CellText();
    const char* kind = isEditorMode ? "触摸区域" : "特效位置";
    const bool copies = Input::KeyHeld(LeftControl) && Input::KeyHeld('c');
    if (copies) Device::SetClipboard(cell);
    Log::Info(Text::Format(copies ? "区域: {0} 已复制到剪贴板，直接Ctrl+V粘贴即可 【{1}】"
                                  : "区域: {0} 可按Ctrl+C复制到剪贴板 【{1}】",
                           cell, kind));
}

void Live2DDebug::Draw(float xMin, float xMax, float yMin, float yMax, Color color) const {
    const auto& camera = CanvasCamera::Camera();
    if (!camera) return;
    const auto toPixel = [&](float x, float y) {
        const Vec3 point = Object()->Position() + Vec3{x, y, 0} * Object()->LocalScale().x;
        const Vec2 pixel = camera->WorldToScreen(point).XY();
        return Vec2{pixel.x, Screen::Size().y - pixel.y}; // Gui counts from the top
    };
    const Vec2 low = toPixel(xMin, yMin);
    const Vec2 high = toPixel(xMax, yMax);
    Gui::Line(low, {high.x, low.y}, color);
    Gui::Line({low.x, high.y}, high, color);
    Gui::Line(low, {low.x, high.y}, color);
    Gui::Line({high.x, low.y}, high, color);
}
} // namespace Game
