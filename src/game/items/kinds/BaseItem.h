#pragma once
#include "game/config/records/Items.h"
#include <memory>

namespace Game {
// One item that the player owns, or that was made for a fight or a preview. ItemMgr::CreateItem makes them.
class BaseItem : public std::enable_shared_from_this<BaseItem> {
  public:
    using Part = std::uint32_t;

    // The item is usable once Init has run.
    explicit BaseItem(std::shared_ptr<ItemBaseInfo> info) : itemTemplate(std::move(info)) {}

    virtual ~BaseItem() = default;

    // Takes the template from the catalogue. An unknown one, or one of another item type, is refused.
    virtual void Init(Part g, Part d, Part p, Part l);

    std::shared_ptr<ItemBaseInfo> TemplateInfo() const { return itemTemplate; }

    Part G() const { return itemTemplate->Genre; }

    Part D() const { return itemTemplate->Detail; }

    Part P() const { return itemTemplate->Particular; }

    Part L() const { return itemTemplate->Level; }

    emItemType GetItemType() const { return itemTemplate->GetItemType(); }

    emEquipType GetEquipType() const { return itemTemplate->GetEquipType(); }

    std::string Name() const { return itemTemplate->Name(); }

    int ColorFlag() const { return itemTemplate->ColorFlag(); }

    bool ExpiredDelete() const { return itemTemplate->ExpiredDelete; }

    // Returns true if the item's time limit has passed by the server's clock.
    bool IsLimit() const;

    // An expired item counts as absent.
    std::uint32_t Count() const { return IsLimit() ? 0 : count; }

    std::uint32_t RealCount() const { return count; }

    void SetCount(std::uint32_t value) { count = value; }

    // Two bits of Flag: the item is new; its story has not been seen.
    bool bNew() const;
    void SetNew(bool value);
    bool bStoryNew() const;
    void SetStoryNew(bool value);

    // Returns the guid under which the inventory may know the item; 0 if the guid only came with a snapshot.
    std::uint32_t OwnedGuid() const { return isFromSnapshot ? 0 : Guid; }

    std::uint32_t Guid = 0;       // given by the game server; 0 for local items
    std::uint32_t CreateTime = 0; // server seconds
    std::uint32_t EnhanceLevel = 0;
    bool CloseLimit = false; // switches the time limit off
    int LockOn = 0;
    bool bSolution = false; // a saved formation uses it
    bool bGet = false;      // for the screens
    bool bSame = false;     // for the screens
    int Flag = 0;
    bool isFromSnapshot = false; // rebuilt from a text, which anyone may have written

    DESCRIBE_CLASS(BaseItem, ());

  protected:
    // Returns a field of the template. Descriptions use it for the properties that only pass one on.
    template <auto field>
    auto FromTemplate() const {
        return [this]<class Value, class Info>(Value Info::*member) {
            return static_cast<const Info&>(*itemTemplate).*member;
        }(field);
    }

    std::shared_ptr<ItemBaseInfo> itemTemplate;

  private:
    std::uint32_t count = 0;
};

// A weapon part: barrel, ammunition, sight or grip.
class OriginalItem : public BaseItem {
  public:
    using BaseItem::BaseItem;

    std::shared_ptr<OriginalTemplateInfo> TemplateInfo() const;

    int Rarity() const { return TemplateInfo()->Rarity; }

    // Returns true if the player's part of this guid is fitted to a weapon that he has.
    static bool GetUsingState(std::uint32_t guid);

    // In ten-thousandths.
    int Attack = 0;
    int CritRate = 0;
    int AttSpeed = 0;
    int Break = 0;

    std::vector<int> OrgAffixType;
    std::vector<int> OrgAffixLevel; // two counts of points: in bits 0 to 15, and 16 to 30
    std::vector<int> NewAffixType;
    std::vector<int> NewAffixLevel;
    int SpAffixType = 0;
    int SpAffixLevel = 0;
    std::uint32_t OwnGuid = 0; // of the weapon it is fitted to

    DESCRIBE_CLASS(OriginalItem, (BaseItem));
};
} // namespace Game
