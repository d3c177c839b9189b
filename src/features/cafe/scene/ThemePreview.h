#pragma once
#include "features/cafe/items/NCafeItem.h"
#include "game/effects/props/NCafeAreaType.h"

namespace Game {
// Shows furniture that the player doesn't own: a theme in place of all that stands in the house, or single pieces.
class ThemePreview {
  public:
    using Items = std::vector<NCafeItemPtr>;

    void Show(NCafeAreaType area, const Items& items);
    void Reset(); // every piece of the house stands as before again

    bool IsShown() const { return isShown; }

    // Single pieces
    NCafeItemPtr NewItem(std::uint32_t templateId);
    void AddItem(const NCafeItemPtr& item);
    int RemoveItems(); // from the house, not from the scene; returns their number
    void RemoveFromScene(NCafeAreaType area);
    void SetSolid(bool value); // or else distorted

    int Layer() const;

    void LeaveScene();

  private:
    void Restore();

    bool isShown = false;
    bool isSolid = false;
    Items snapshot; // copies of the house's items
    std::vector<std::uint32_t> added;
    NCafeAreaType areaBefore = NCafeAreaType::Player;
    Items single;
};
} // namespace Game
