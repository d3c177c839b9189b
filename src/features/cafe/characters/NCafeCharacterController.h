#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/routine/Routine.h"
#include "features/cafe/ai/NCafeBoss.h"
#include "features/cafe/ai/NCafeGuest.h"
#include "features/cafe/characters/NCafeGirl.h"
#include "features/cafe/frame/NCafeController.h"
#include "features/cafe/pets/NCafePet.h"

namespace Game {
struct NCafeGuestData;
struct NCafeGuestSeat;

// Makes, finds, shows and destroys the cafe's characters: girls, customers, the boss and the pets of furniture. Only
// the shown area's are visible; the others go on acting unseen. What can't be made is null, and the log tells why.
class NCafeCharacterController : public NCafeController {
  public:
    using Node = Engine::Ref<Engine::SceneObject>;
    using Girl = Engine::Ref<NCafeGirl>;
    using Guest = Engine::Ref<NCafeGuest>;
    using Char = Engine::Ref<NCafeAiChar>;

    void OnEnter() override;
    void OnLeave() override;

    // Makes everybody over several frames, when the scene is entered.
    Engine::Routine InitCharacters();
    void InitGirls();
    void InitVisitGirls(); // the girl who comes along to another player's cafe
    void InitGuests();     // those who sit
    void InitCustomerQueue();

    bool IsShow(const Char& c) const;
    bool IsShow(std::uint32_t guid) const;
    void ShowAreaCharacters(NCafeAreaType type, bool bShow); // brings all characters up to date
    void ToggleEffect(bool isEnable);                        // of their animation events

    // Everybody by guid.
    Char GetChar(std::uint32_t guid) const;
    bool AddChar(std::uint32_t guid, const Char& newC); // returns false if the guid is taken
    void DestoryChar(const Char& c);                    // call the think loop's DestroyAiObject instead

    // Girls, by their owner and id. Those of the shown cafe have its owner.
    void ForeachGirl(const Engine::Callback<void(Girl)>& callback) const;
    Girl GetGirl(std::uint64_t roleId, int id) const; // with a negative id, the first of that player's
    std::uint32_t GetGirlGuid(std::uint64_t roleId, int id) const;
    static Node CreateGirl(std::uint64_t roleId, int id, int modelId, Engine::Vec3 bornPos);
    void OnUpdateGirls(); // the house has moved them between its rooms
    void OnGirlChangeCloth(int id);
    void StartTrain(int id, int pos, std::uint64_t endtime, std::uint64_t total);
    void OnTrainEnd(int id);
    std::vector<Girl> GetVisitGirls() const;
    std::string GetVisitGirlName(std::uint64_t roleId) const;
    void ForceSetGirlToArea(const Girl& girl, NCafeAreaType area); // if she has strayed

    void ForeachGuest(const Engine::Callback<void(Guest)>& callback) const;
    Guest GetGuest(std::uint32_t guid) const;
    Node CreateGuest(const std::shared_ptr<NCafeGuestData>& data);
    Guest LoadGuest(const std::shared_ptr<NCafeGuestData>& data, const std::shared_ptr<NCafeGuestSeat>& seat);

    Engine::Ref<NCafeBoss> LoadBoss();
    bool IsCafeBossOpen() const;
    void UpdateBossTrans(const Node& trans);
    void UpdateBossShopHUD();

    Engine::Ref<NCafePet> LoadPet(std::uint32_t itemGuid);
    std::uint32_t FindItemPet(std::uint32_t guid) const; // 0 for none

    // Markers (NCafeCharacterControllerMarkers.cpp)
    void LoadBirthdayPresent(int id);
    void ShowTaskGuider(const Node& target);
    void HideTaskItem();
    Node LoadTaskTarget(int missionId);

    DESCRIBE_CLASS(NCafeCharacterController, (NCafeController)); // in the source

  private:
    Girl LoadGirl(std::uint64_t roleId, int id, NCafeAreaType area, int modelId);
    void UpdateVisibility(const Char& c) const;

    Engine::Ref<NCafeBoss> boss;
    Engine::OrderedMap<std::uint32_t, Guest> guests;
    Engine::OrderedMap<std::uint64_t, Engine::OrderedMap<int, Girl>> girls;
    Engine::OrderedMap<std::uint32_t, Engine::Ref<NCafePet>> pets;
    Engine::OrderedMap<std::uint32_t, Char> chars;
    Node taskTarget; // the entrusted task's marker
    Node guider;     // the arrow that leads the player's girl to it
};
} // namespace Game
