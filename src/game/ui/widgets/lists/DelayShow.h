#pragma once
#include "engine/scene/Component.h"
#include <vector>

namespace Engine {
class RecyclingList;
class ScrollView;
class TweenAnimation;
} // namespace Engine

namespace Game {
// Hides objects and shows each when its delay has passed, in game time. Authored entries come back at every activation;
// added ones are dropped once shown. Disabling the component shows them all.
class DelayShow : public Engine::Component {
  public:
    struct Data {
        Engine::Ref<Engine::SceneObject> trans;
        float delayTime = 0;    // seconds after the activation
        float time = 0;         // game time at which it is due
        bool canDelete = false; // it was added at run time
        bool expired = false;   // it has been shown

        DESCRIBE(Data, (), trans, delayTime)
    };

    std::vector<Data> datas; // by due time
    bool hideAllOnDisable = true;
    bool showAllOnDisable = false;

    void Add(const Engine::Ref<Engine::SceneObject>& trans, float delayTime);
    // Removes an added entry. Returns false if the object has none.
    bool Remove(const Engine::Ref<Engine::SceneObject>& trans);
    // Shows every object and drops the added entries.
    void Clear();
    void SetDataTransformsActive(bool isActive);

    void Enabled() override;

    void Frame() override { ShowDue(); }

    void Disabled() override;

  private:
    void SortAndRun();
    void ShowDue();

    bool isRuning = false;

    DESCRIBE(DelayShow, (Engine::Component), datas, hideAllOnDisable, showAllOnDisable, Add, Remove, Clear,
             SetDataTransformsActive)
};

// Lets the items of a list appear one after another, in real time. It hides an item's children and not the item, so
// the list's layout stays as it is. Cells of a recycling list are also staggered as they scroll into view.
class DelayShowNew : public Engine::Component {
  public:
    float Delay = 0;       // seconds before the first item
    float Interval = 0.5f; // seconds between two items
    Engine::Ref<Engine::ScrollView> Rect1;
    Engine::Ref<Engine::RecyclingList> Rect2; // its cells are named "Item" and their index

    void StartDelayShow();
    // Shows all items at once and stops staggering.
    void Clear();

    // Forgets the waiting items without showing them.
    void ClearShowInfos() { showInfos.clear(); }

    // Every map load calls this. Each component owns its records, so nothing is left to free.
    static void Destroy() {}

    void Frame() override;

  private:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    // An item that waits.
    struct ShowInfo {
        ObjectPtr item;
        float ShowTime = 0;            // real time
        std::vector<ObjectPtr> hidden; // those of its children that were shown
    };

    void Hide(const ObjectPtr& item, float seconds);
    void Restore(std::size_t index);
    void RestoreAll();
    void OnBeforeUpdateItemIndex(ObjectPtr cell, int index);
    void OnAfterUpdateItemIndex(ObjectPtr cell, int index);

    std::vector<ShowInfo> showInfos;
    // The items of the recycling list that have been staggered last.
    int fstLoopScrollIndex = 0;
    int lstLoopScrollIndex = 0;

    DESCRIBE_CLASS(DelayShowNew, (Engine::Component)) {
        MEMBERS(DelayShowNew, Delay, Interval, Rect1, Rect2, StartDelayShow, Clear, ClearShowInfos, Destroy)
        d.Member("OnDestroy", &DelayShowNew::ClearShowInfos);
    }
};

// The authored tweens of one list item, for scripts to play when it shows up.
class DelayShowItem : public Engine::Component {
  public:
    std::vector<Engine::Ref<Engine::TweenAnimation>> Animations;

    DESCRIBE(DelayShowItem, (Engine::Component), Animations)
};
} // namespace Game
