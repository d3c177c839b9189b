#pragma once
#include "engine/ui/Gui.h"
#include "features/live2d/touch/L2DTouchInfo.h"

namespace Game {
// For people who write action.txt and effects.txt: draws a model's touch regions, and turns a rectangle that is dragged
// over her into the cell of a table. Ctrl+C copies it.
class Live2DDebug : public Engine::GuiDrawer {
  public:
    bool isEditorMode = false; // the rectangle is a region; touches don't reach the model meanwhile
    bool isEffectMode = false; // … or an effect's position
    bool showHitRegion = false;

    void Reload();

    void Frame() override;
    void DrawGui() override;

  private:
    std::string CellText() const;
    void OfferToCopy() const;
    void Draw(float xMin, float xMax, float yMin, float yMax, Engine::Color color) const; // in the model's own units

    std::vector<L2DActionInfo> actionInfos;
    Engine::Vec2 _editorStart, _editorEnd;

    DESCRIBE(Live2DDebug, (Engine::GuiDrawer), isEditorMode, isEffectMode, showHitRegion, Reload, Draw)
};
} // namespace Game
