#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"
#include "features/cafe/frame/NCafeTypes.h"
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace gsproto {
struct EntrustLog;
struct EntrustTask;
struct VisitedInfo;
} // namespace gsproto

namespace Game {
class NCafeItem;
struct NCafeTheme;
struct NCafeGuestTemplate;

// A room of a house, or its outdoors.
struct NCafeArea {
    std::uint32_t Id = 0;                         // its NCafeAreaType
    std::uint32_t ThemeGuid = 0;                  // 0 for none
    std::vector<std::uint32_t> Items;             // guids, in the order in which they were placed
    Engine::OrderedMap<int, std::uint32_t> Girls; // the model that each girl wears here

    DESCRIBE(NCafeArea, (), Id, ThemeGuid, Items, Girls)
};

struct NCoffeeItem {
    std::uint32_t coffeetype = 0;
    std::uint32_t count = 0; // cups
    int time = 0;            // seconds that a customer takes over it

    DESCRIBE(NCoffeeItem, (), coffeetype, count, time)
};

// A customer, as the server knows him.
struct NCafeGuestData {
    std::uint32_t Guid = 0;
    std::shared_ptr<NCafeGuestTemplate> Template; // null if the table lacks him
    std::uint64_t StartTime = 0;                  // server time at which he came, or sat down
    std::uint32_t Coffee = 0;                     // 0 for none
    std::uint64_t coffeeTime = 0;                 // seconds; 0 leaves it to the coffee

    std::uint32_t Id() const;

    DESCRIBE_CLASS(NCafeGuestData, ()) {
        MEMBERS(NCafeGuestData, Guid, Template, StartTime, Coffee, coffeeTime)
        d.Property("Id", &NCafeGuestData::Id);
    }
};

struct NCafeGuestSeat {
    std::uint32_t Guid = 0;                // of its furniture, times 10, plus its number there
    std::shared_ptr<NCafeGuestData> guest; // null while it is free

    DESCRIBE(NCafeGuestSeat, (), Guid, guest)
};

// A girl's training. The tens of `Pos` are its kind, the units her place.
struct NCafeTrainInfo {
    int GirlId = 0;
    int Pos = 0;
    std::uint64_t EndTime = 0;   // server time
    std::uint64_t TotalTime = 0; // seconds

    DESCRIBE(NCafeTrainInfo, (), GirlId, Pos, EndTime, TotalTime)
};

// All that is known of one player's house.
class NCafeHouseInfo {
  public:
    virtual ~NCafeHouseInfo() = default;

    Engine::OrderedMap<std::uint32_t, std::shared_ptr<NCafeItem>> dicItems; // placed and stored ones
    Engine::OrderedMap<std::uint32_t, std::shared_ptr<NCafeTheme>> dicThemes;
    Engine::OrderedMap<std::uint32_t, std::shared_ptr<NCafeArea>> dicAreas;
    std::vector<std::shared_ptr<NCoffeeItem>> coffeeItems;
    std::vector<std::shared_ptr<NCafeGuestData>> guestQueue;
    std::vector<std::shared_ptr<NCafeGuestSeat>> seats;
    Engine::OrderedMap<int, float> guestWeight;
    std::uint32_t EntrustTime = 0; // server time

    // Empties the collections. The time stays, and so does all that derived records add.
    virtual void Clear();

    DESCRIBE(NCafeHouseInfo, (), dicItems, dicThemes, dicAreas, coffeeItems, guestQueue, seats, guestWeight,
             EntrustTime, Clear)
};

// The player's own house, with its visitors and the tasks that he has in other cafes.
class NCafePlayerHouseInfo : public NCafeHouseInfo {
  public:
    struct NCafeVisitedInfo {
        std::uint64_t roleId = 0;
        std::string name;
        std::uint64_t time = 0; // server time
        std::uint32_t girlId = 0;
        std::uint32_t modelId = 0;
        std::uint32_t comfortValue = 0;

        DESCRIBE(NCafeVisitedInfo, (), roleId, name, time, girlId, modelId, comfortValue)
    };

    struct NCafeEntrustTask {
        std::uint64_t roleId = 0; // the owner of the cafe in which it is done
        std::uint32_t startTime = 0;
        std::uint32_t missionId = 0; // 0 once it is completed

        DESCRIBE(NCafeEntrustTask, (), roleId, startTime, missionId)
    };

    struct NCafeEntrustLog {
        std::string roleName;
        std::uint64_t endTime = 0;
        int girlId = 0; // the server doesn't tell it

        DESCRIBE(NCafeEntrustLog, (), roleName, endTime, girlId)
    };

    Engine::OrderedMap<std::uint64_t, std::shared_ptr<NCafeVisitedInfo>> VisitedList;
    Engine::OrderedMap<std::uint64_t, std::shared_ptr<NCafeEntrustTask>> EntrustTaskList;
    std::vector<std::shared_ptr<NCafeEntrustLog>> EntrustLogList;
    std::vector<std::uint64_t> RandomVisitList;
    std::uint32_t EntrustNum = 0;

    // These replace what was there, except that tasks are only added.
    void AddVisitedInfos(const std::vector<std::shared_ptr<gsproto::VisitedInfo>>& infos);
    void AddEntrustTasks(const std::vector<std::shared_ptr<gsproto::EntrustTask>>& tasks);
    void AddEntrustLogs(const std::vector<std::shared_ptr<gsproto::EntrustLog>>& logs);
    void AddRandomVisitList(const std::vector<std::uint64_t>& roleIds);

    void UpdateVisitedInfo(std::uint64_t roleId, std::uint32_t girlId, std::uint32_t modelId, const std::string& name,
                           std::uint64_t time, std::uint32_t comfortScore);
    void AddEntrustTask(std::uint64_t roleId, std::uint32_t startTime, std::uint32_t missionId);
    void CompleteEntrustTask(std::uint64_t roleId, std::uint32_t missionId);

    // Forgets the visitors, tasks and lists, for the next account.
    void ClearSocial();

    DESCRIBE(NCafePlayerHouseInfo, (NCafeHouseInfo), VisitedList, EntrustTaskList, EntrustLogList, RandomVisitList,
             EntrustNum, AddVisitedInfos, AddEntrustTasks, AddEntrustLogs, AddRandomVisitList, UpdateVisitedInfo,
             AddEntrustTask, CompleteEntrustTask)
};

// The house that the player visits.
class NCafeOtherHouseInfo : public NCafeHouseInfo {
  public:
    std::string CafeRoleName;

    DESCRIBE(NCafeOtherHouseInfo, (NCafeHouseInfo), CafeRoleName)
};
} // namespace Game
