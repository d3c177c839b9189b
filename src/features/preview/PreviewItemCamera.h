#pragma once
#include "features/preview/PreviewStage.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
class BaseItem;

// A weapon in the row of PreviewItemCamera.
struct ItemPos {
    Engine::Vec3 ip_PosVec; // the offset that it was added with
    std::shared_ptr<BaseItem> ip_Item;
    Engine::Ref<Engine::SceneObject> model; // null if it couldn't be loaded

    DESCRIBE(ItemPos, (), ip_PosVec, ip_Item, model)
};

// Shows one weapon of a row at a time, at the anchor that it shares with PreviewCamera.
//
//     for _, weapon in pairs(weapons) do Game.PreviewItemCamera.AddShow(weapon, Engine.Vec3(0, 0, 0), true, '') end
//     Game.PreviewItemCamera.Show(3, 0)
class PreviewItemCamera : public PreviewOperations<PreviewItemCamera> {
  public:
    std::vector<ItemPos> listItem;

    // Adds a weapon to the row. `_anim` has no effect.
    static void AddShow(const std::shared_ptr<BaseItem>& item, Engine::Vec3 offset, bool rotating,
                        const std::string& _anim);
    // Presents the weapon at a place of the row, or the first one, a little higher and larger with `nOffSet`.
    static void Show(int nIndex, float nOffSet);
    // The same by the place among the anchor's children; without such a child, nothing shows.
    static void ShowModel(int index, float nOffSet);

    static void StopCoroutine();
    static void Clear(); // empties the row, and the cache
    static void Hide();

    DESCRIBE_CLASS(PreviewItemCamera, (PreviewStage));
};
} // namespace Game
