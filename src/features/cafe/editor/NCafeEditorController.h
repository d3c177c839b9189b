#pragma once
#include "engine/routine/Callback.h"
#include "features/cafe/frame/NCafeController.h"
#include "features/cafe/frame/NCafeTypes.h"
#include <vector>

namespace Game {
class NCafeItem;

// Begins and ends the decoration of the cafe and the preview of themes. It remembers how the pieces stood, so that the
// player can take back his changes, and makes the customers' seats anew from the furniture.
class NCafeEditorController : public NCafeController {
  public:
    using Item = std::shared_ptr<NCafeItem>;

    void OnLeave() override;

    void StartEditorMode();
    void EndEditorMode();
    void StartThemeYulanMode(); // the preview of a theme
    void EndThemeYulanMode();

    // Snapshots: of all pieces that the player has acquired, and of the one that he edits.
    void OnCloneItems();
    void OnCloneItem(std::uint32_t guid);
    bool OnResetClone(std::uint32_t guid); // returns false if that isn't the one
    void OnReset();
    void OnResetRoomObjs(const Engine::Callback<void()>& onComplete); // takes back all changes of the shown area
    void OnClearRoomObjs();                                           // removes what stands there
    bool IsRoomDirty() const;
    Item GetClonedItem(std::uint32_t guid) const;

    const std::vector<Item>& GetClones() const { return clones; }

    void Clear();

    // Counts the pieces of an area that stand where they can't. With `isPunch`, each of them jumps.
    std::uint32_t GetUnvalidItemCount(NCafeAreaType type, bool isPunch) const;

    // Gives each reachable place at a table a seat, and takes the others away with their customers.
    void UpdateSeat();

    DESCRIBE(NCafeEditorController, (NCafeController), StartEditorMode, EndEditorMode, StartThemeYulanMode,
             EndThemeYulanMode, OnCloneItems, OnCloneItem, OnResetClone, OnReset, OnResetRoomObjs, OnClearRoomObjs,
             IsRoomDirty, GetClonedItem, GetClones, Clear, GetUnvalidItemCount, UpdateSeat)

  private:
    void RestoreTheme() const;

    std::vector<Item> clones;
    Item itemClone;
    std::uint32_t themeId = 0; // of the shown area when the decoration began
};
} // namespace Game
