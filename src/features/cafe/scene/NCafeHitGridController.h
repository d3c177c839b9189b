#pragma once
#include "engine/scene/SceneObject.h"
#include "features/cafe/frame/NCafeController.h"
#include "features/cafe/items/NCafeItem.h"
#include "game/assets/Pool.h"
#include <map>

namespace Game {
// Shows whether the piece that the player moves may stand where it is: its cells and guide lines are green or red, and
// so are markers on the points where girls, customers and events take place.
class NCafeHitGridController : public NCafeController {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    // What there are pools of. The first four share their names with rows of the resource table.
    DEFINE_NESTED_ENUM(AILineType, int, GuestIAGreen = 1, GirlIAGreen, GuestIARed, GirlIARed, GreenLine, RedLine)

    void OnEnter() override;
    void OnLeave() override;

    void SetHitObject(std::uint32_t guid); // 0 for none
    void SetHitShow(bool bShow);
    // At once, or 0.06 s after the last request.
    void UpdateHitGrid(bool immediate);
    // Returns true if an item may stand where it is; 0 is the present one. Measures colliders, which stay off.
    bool CheckItemPosValid(std::uint32_t checkGuid);
    // Draws the cells and lines of the present item. Returns false if that has no scene object.
    bool CreateHitGrid();
    void UpdateIAObject(); // replaces all markers
    void Hide_AllHitGrid();
    void TakeAllBack(); // cells, lines and markers, so that what they hang on can be destroyed

    ObjectPtr HitRed;    // the cells
    ObjectPtr HitRedAll; // what holds the lines
    ObjectPtr HitGreen;
    ObjectPtr HitGreenAll;

  private:
    void CreateIAPools();
    void CreateLinePools();
    void CreatePool(AILineType type, const ObjectPtr& model);
    void FreeAll(AILineType type);
    ObjectPtr Spawn(AILineType type, const ObjectPtr& parent);
    void HideAllIAObject();
    void ResetParent();
    void updateHitGird();
    ObjectPtr _CreateHitGrid(AILineType type, const NCafeItem& item);
    void AddMarkers(const NCafeItem& item, bool isDoorReachable);
    void AddMarker(AILineType type, const NCafeItem& item, const ObjectPtr& point);
    static bool SharesCells(const NCafeItem& item, const NCafeItem& surface);
    static bool CollidesInScene(const NCafeItem& item);

    std::uint32_t updateGridTimerId = 0;
    std::uint32_t currGuid = 0;
    bool bCreateGridObj = false; // for the present item
    bool bHitShow = true;
    ObjectPtr transParent; // of the cells while they aren't in use
    std::map<AILineType, Engine::Ref<Pool>> pools;

    DESCRIBE(NCafeHitGridController, (NCafeController), SetHitObject, SetHitShow, UpdateHitGrid, UpdateIAObject,
             CheckItemPosValid, Hide_AllHitGrid, CreateHitGrid, HitRed, HitRedAll, HitGreen, HitGreenAll)
};
} // namespace Game
