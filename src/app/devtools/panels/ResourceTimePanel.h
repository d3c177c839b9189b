#pragma once
#include "core/SimpleDictionary.h"
#include "engine/scene/Component.h"
#include <chrono>
#include <memory>
#include <string>
#include <vector>

namespace Engine {
class Button;
}

namespace Game {
// Lists how long resources took to load, to instantiate and, for windows, to open. Callers measure with Begin and End;
// without the developers' overlay these do nothing.
class ResourceTimePanel : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using ButtonPtr = Engine::Ref<Engine::Button>;

    struct Info {
        std::string Name;
        float LoadTime = 0; // milliseconds, as the others
        float InstantiationTime = 0;
        float OpenUiTime = 0;

        DESCRIBE(Info, (), Name, LoadTime, InstantiationTime, OpenUiTime)
    };

    static inline SimpleDictionary<std::string, std::shared_ptr<Info>> Lists;

    static void Begin();
    // Stores the time since Begin: of loading for `type` 0, of instantiation for 1, of opening for 2.
    static void End(int type, const std::string& name);

    // Set in the template.
    ObjectPtr Template;
    ButtonPtr ButtonRefresh;
    ButtonPtr ButtonClose;
    ButtonPtr LoadTimeButtonSort;
    ButtonPtr InstantiationTimeButtonSort;
    ButtonPtr OpenUiTimeButtonSort;

    void Refresh();
    void ClickRefresh();
    void ClickClose();

    // Each press turns the order of the column round; the first puts the longest time first.
    void LoadTimeClickSort() { ClickSort(Columns[0]); }

    void InstantiationTimeClickSort() { ClickSort(Columns[1]); }

    void OpenUiTimeClickSort() { ClickSort(Columns[2]); }

    // "Low" puts the longest time first, "Up" the shortest.
    void LoadTimeSelectSortLow() { Sort(Columns[0], /*longestFirst=*/true); }

    void LoadTimeSelectSortUp() { Sort(Columns[0], /*longestFirst=*/false); }

    void InstantiationTimeSelectSortLow() { Sort(Columns[1], /*longestFirst=*/true); }

    void InstantiationTimeSelectSortUp() { Sort(Columns[1], /*longestFirst=*/false); }

    void OpenUiTimeSelectSortLow() { Sort(Columns[2], /*longestFirst=*/true); }

    void OpenUiTimeSelectSortUp() { Sort(Columns[2], /*longestFirst=*/false); }

    void Created() override;
    void Enabled() override;

  private:
    struct Column {
        const char* name; // also of the setting that keeps the order
        float Info::*time;
        const char* title;
    };

    static constexpr Column Columns[] = {{"LoadTime", &Info::LoadTime, "加载时间(毫秒)"},
                                         {"InstantiationTime", &Info::InstantiationTime, "实例化时间(毫秒)"},
                                         {"OpenUiTime", &Info::OpenUiTime, "UI打开时间(毫秒)"}};

    void Sort(const Column& column, bool longestFirst);
    void ClickSort(const Column& column);
    static void FillRow(const ObjectPtr& row, const Info* info);

    using Clock = std::chrono::steady_clock; // the engine's may stand still within a frame

    static inline Clock::time_point beginTime = Clock::now(); // of the program, until something is measured
    std::vector<std::shared_ptr<Info>> list;
    std::vector<ObjectPtr> objs; // the rows; the first is the header

    DESCRIBE(ResourceTimePanel, (Engine::Component), Template, ButtonRefresh, ButtonClose, LoadTimeButtonSort,
             InstantiationTimeButtonSort, OpenUiTimeButtonSort, Lists, Begin, End, Refresh, ClickRefresh, ClickClose,
             LoadTimeClickSort, InstantiationTimeClickSort, OpenUiTimeClickSort, LoadTimeSelectSortLow,
             LoadTimeSelectSortUp, InstantiationTimeSelectSortLow, InstantiationTimeSelectSortUp,
             OpenUiTimeSelectSortLow, OpenUiTimeSelectSortUp)
};
} // namespace Game
