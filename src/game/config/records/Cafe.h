/*
 * Holds the rows of the café, visit and pet tables as plain structs, with numbers and flags
 * starting at 0 or false. Each DESCRIBE repeats its struct's members by name for reflection, so a
 * field that is added or renamed has to be changed there as well. Rows refer to one another by
 * value and not by pointer: an item's RenderType names a render setting, a suit's Items name
 * items. Cafe.cpp declares many of these links and registers the types. A theme, by contrast,
 * holds its pieces through shared pointers.
 */
#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/math/Vec.h"
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Game {
// Declared only, which is enough for Decode's signature; code that calls Decode needs the full
// type.
struct PointPosData;

// NCafe/NCafePos.txt by ID
struct NCafePointPos {
    std::uint32_t id = 0;
    // A list for Decode holds x, y, z and the turn, in this order.
    std::vector<float> CafeCenter, RestCenter, GuestBrith, WaijingCenter, DormCenter, Light, Scene, Train1, Train2;
    std::vector<float> Train3, Train4, Cafe, Rest, Dorm;
    std::string NavMeshPath;
    int bgmID = 0;
    std::string WallMaterialPath;
    std::vector<std::string> BindTranPath1, BindTranPath2, BindTranPath3, BindTranPath4;

    // Reads one of these places: a point and a turn in degrees. A shorter list gives all zeros.
    static PointPosData Decode(const std::vector<float>& data);

    DESCRIBE(NCafePointPos, (), Decode, id, CafeCenter, RestCenter, GuestBrith, WaijingCenter, DormCenter, Light, Scene,
             Train1, Train2, Train3, Train4, Cafe, Rest, Dorm, NavMeshPath, bgmID, WallMaterialPath, BindTranPath1,
             BindTranPath2, BindTranPath3, BindTranPath4)
};

// NCafe/NCafeItems.txt by Id
struct NCafeItemTemplate {
    // Unsigned, while lists such as AddObjs and NCafeItemSuit::Items refer to it as int. A direct
    // comparison turns a negative int into a large number: -1 becomes 4294967295.
    std::uint32_t Id = 0;
    // Res is either a prefab or an object in a scene; Cafe.cpp tells them apart by the dot.
    std::string Name, Desc, Icon, Res;
    int Type = 0;
    std::vector<int> DicPlace;
    int Parent = 0;
    // Holds values of the Type column, so one entry can stand for several pieces, whereas
    // DefaultShow and AddObjs refer to single Ids.
    std::vector<int> DicArea;
    Engine::Vec2 Size, InnerSize;
    Engine::Vec3 InnerOffset;
    std::uint32_t DefaultShow = 0;
    std::vector<std::string> GridObjs;
    std::uint32_t Level = 0;
    std::string ThemeType;
    std::vector<int> AddObjs;
    int IsAddObj = 0, AddScore = 0, SellPrice = 0;
    std::vector<int> AddCustomer;
    int AddCustomerType = 0, AddCustomerValue = 0, CoinGainRate = 0, OwnMax = 0, AddGold = 0;
    // Names of children of Res, so they have to be changed along with it.
    std::vector<std::string> Points;
    int BizCount = 0, SeatType = 0;
    std::string EventType;
    int EventGirlCount = 0, PetType = 0;
    // With EventType set to Tap, this may be Animation, Particle or PointLight.
    std::string ClickType;
    float ClickCD = 0;
    int RenderType = 0, PowerScale = 0, IsShowGroundGrid = 0, AutoAddBoxCollider = 0;
    std::string EventGirlId;
    DESCRIBE(NCafeItemTemplate, (), Id, Name, Desc, Icon, Res, Type, DicPlace, Parent, DicArea, Size, InnerSize,
             InnerOffset, DefaultShow, GridObjs, Level, ThemeType, AddObjs, IsAddObj, AddScore, SellPrice, AddCustomer,
             AddCustomerType, AddCustomerValue, CoinGainRate, OwnMax, AddGold, Points, BizCount, SeatType, EventType,
             EventGirlCount, PetType, ClickType, ClickCD, RenderType, PowerScale, IsShowGroundGrid, AutoAddBoxCollider,
             EventGirlId)
};

// A piece of a theme. IdInShop and HaveThis are the scripts'.
struct NCafeThemeItem {
    std::uint32_t Id = 0; // its template
    std::uint32_t ParentGuid = 0;
    std::uint32_t X = 0, Y = 0, Rotate = 0;
    std::uint32_t IdInShop = 0;
    bool HaveThis = false;
    DESCRIBE(NCafeThemeItem, (), Id, ParentGuid, X, Y, Rotate, IdInShop, HaveThis)
};

// NCafe/NCafeThemes.txt by Id
struct NCafeThemeTemplate {
    std::uint32_t Id = 0;
    std::string ThemeType, Name, Explain, Icon;
    int Area = 0, CanSell = 0, AddComfort = 0, CoinGainRate = 0;
    // Copying a theme copies the pointers only, so both copies share their pieces: setting
    // HaveThis through one shows in the other.
    std::vector<std::shared_ptr<NCafeThemeItem>> Items;
    DESCRIBE(NCafeThemeTemplate, (), Id, ThemeType, Name, Explain, Icon, Area, CanSell, AddComfort, CoinGainRate, Items)
};

// NCafe/NCafeItemTypes.txt by Id
struct NCafeItemTypeInfo {
    int Id = 0, Area = 0;
    std::string Name, Index;
    // Types holds values of the Type column of NCafeItems.txt, not Ids.
    std::vector<int> Types, Limit;
    DESCRIBE(NCafeItemTypeInfo, (), Id, Area, Name, Index, Types, Limit)
};

// NCafe/NCafeLevels.txt by Level
struct NCafeLevel {
    int Level = 0, MaxCafeItem = 0, MaxRestItem = 0, MaxDormItem = 0, MaxCoffee = 0, SlotEat = 0, SlotCoffee = 0;
    int Customer = 0, MaxQSize = 0, NeedLevel = 0, NeedMoney = 0, OpenRest = 0, OpenDorm = 0, OpenShop = 0;
    int OpenGirlMission = 0, OpenRandomMission = 0, DormUnlockNum = 0, CafeUnlockNum = 0, OpenTrain = 0;
    int MaxDianli = 0;
    DESCRIBE(NCafeLevel, (), Level, MaxCafeItem, MaxRestItem, MaxDormItem, MaxCoffee, SlotEat, SlotCoffee, Customer,
             MaxQSize, NeedLevel, NeedMoney, OpenRest, OpenDorm, OpenShop, OpenGirlMission, OpenRandomMission,
             DormUnlockNum, CafeUnlockNum, OpenTrain, MaxDianli)
};

// NCafe/NCafeSuits.txt by Id
struct NCafeItemSuit {
    std::uint32_t Id = 0;
    std::string Name, Explain;
    int AddGold = 0, AddCustomerType = 0, AddCustomer = 0, AddScore = 0;
    std::vector<int> Items;
    DESCRIBE(NCafeItemSuit, (), Id, Name, Explain, AddGold, AddCustomerType, AddCustomer, AddScore, Items)
};

// NCafe/NCafeActions.txt by Name
struct NCafeHUDAction {
    std::string Name;
    std::vector<std::string> HUDS;
    std::vector<int> Weights, Times;
    DESCRIBE(NCafeHUDAction, (), Name, HUDS, Weights, Times)
};

// NCafe/CoffeeList.txt by Id
struct NCoffeeItemTemplate {
    int Id = 0, Time = 0;
    DESCRIBE(NCoffeeItemTemplate, (), Id, Time)
};

// NCafe/NCafeGuests.txt by Id
struct NCafeGuestTemplate {
    std::uint32_t Id = 0;
    std::string Name, Info, Icon;
    int Type = 0, WaitTime1 = 0, WaitTime2 = 0;
    // Prefer is the Type of a bubble in NCafeHUDs.txt.
    std::string Res, Prefer, PreferDec;
    int Preferfactor = 0, Rate1 = 0, Rate2 = 0, Rate3 = 0, Weight = 0;
    std::string Award, AwardExplain, RateExplain;
    int NeedCoffee = 0;
    DESCRIBE(NCafeGuestTemplate, (), Id, Name, Info, Icon, Type, WaitTime1, WaitTime2, Res, Prefer, PreferDec,
             Preferfactor, Rate1, Rate2, Rate3, Weight, Award, AwardExplain, RateExplain, NeedCoffee)
};

// NCafe/NCafeHUDs.txt by Type
struct NCafeHUDTemplate {
    // The key that a guest's Prefer, an action's HUDS and the NCafeFSMS_AddHUD types refer to, so
    // renaming one here breaks those links.
    std::string Type;
    Engine::Vec3 Offset;
    // Content is taken as a sprite only if it ends in .png.
    std::string Content, ResType;
    DESCRIBE(NCafeHUDTemplate, (), Type, Offset, Content, ResType)
};

// NCafe/NCafePets.txt by Id
struct NCafePetTemplate {
    int Id = 0;
    std::string Name, Res;
    DESCRIBE(NCafePetTemplate, (), Id, Name, Res)
};

// NCafe/NCafeRenderSettings.txt by Id
struct NCafeRenderSetting {
    int Id = 0;
    Engine::Vec3 AmbientColor;
    DESCRIBE(NCafeRenderSetting, (), Id, AmbientColor)
};

// NCafe/NCafePoints.txt by Name
struct NCafeScenePoint {
    std::uint32_t Id = 0;
    // What NCafeFSMS_MovetoPoint and NCafeFSMS_MovetoNearestPoint give as PointName.
    std::string Name;
    int PointType = 0;
    // Names of scene objects with slashes between them.
    std::string Path;
    // A value of the Type column of NCafeItems.txt, so a point refers to a kind of piece and not
    // to a single one.
    int ItemType = 0;
    std::string ItemPointName;
    int Count = 0;
    DESCRIBE(NCafeScenePoint, (), Id, Name, PointType, Path, ItemType, ItemPointName, Count)
};

// NCafe/VisitAward.txt by Id
struct NCafeVisitAward {
    int Id = 0, Point = 0;
    std::string Item1, Item2, Item3, Item4, Item5;
    DESCRIBE(NCafeVisitAward, (), Id, Point, Item1, Item2, Item3, Item4, Item5)
};

// NCafe/VisitMission.txt by MissionId
struct NCafeVisitMission {
    int Id = 0;
    std::string Awards, Action;
    DESCRIBE(NCafeVisitMission, (), Id, Awards, Action)
};

// A month and day without a year, with a Plot and an Award. Until a row is read both numbers are
// 0, which is no valid date.
struct GirlBirthday {
    int Id = 0, Month = 0, Day = 0;
    std::string Plot, Award;
    DESCRIBE(GirlBirthday, (), Id, Month, Day, Plot, Award)
};

// NPet/PetBornPos.txt by Id
struct PetFoodPos {
    int Id = 0;
    // Nine separate fields and not a list, so a tenth place needs a new field and its name in
    // DESCRIBE.
    Engine::Vec3 FoodPos1, FoodPos2, FoodPos3, FoodPos4, FoodPos5, FoodPos6, FoodPos7, FoodPos8, FoodPos9;
    DESCRIBE(PetFoodPos, (), Id, FoodPos1, FoodPos2, FoodPos3, FoodPos4, FoodPos5, FoodPos6, FoodPos7, FoodPos8,
             FoodPos9)
};

// NPet/PetInfo.txt by Id
struct NCafePetTmpInfo {
    int Id = 0;
    std::string Mpath, Fpath, PicPath, Name;
    int Rare = 0, Paw = 0;
    DESCRIBE(NCafePetTmpInfo, (), Id, Mpath, Fpath, PicPath, Name, Rare, Paw)
};

// NCafe/NCafeCameraSettings.txt
struct NCafeCameraSetting {
    int Index = 0, OutDoorID = 0, AreaID = 0;
    float MaxDis = 0, MinDis = 0, DisSpeed = 0, MaxAngle = 0, MinAngle = 0, SpeedH = 0, SpeedV = 0;
    float TimeChangeCenter = 0, angleX = 0, angleY = 0, Distance = 0;
    DESCRIBE(NCafeCameraSetting, (), Index, OutDoorID, AreaID, MaxDis, MinDis, DisSpeed, MaxAngle, MinAngle, SpeedH,
             SpeedV, TimeChangeCenter, angleX, angleY, Distance)
};

// NCafe/NCafeRes.txt by Name
struct NCafeSettingsControllerNCafeResPath {
    // Name is what NCafeFSMS_Attach gives as ItemName; Res is marked as needed in Cafe.cpp.
    std::string Name, Res;
    Engine::Vec3 Rotate, Position, Scale;
    DESCRIBE(NCafeSettingsControllerNCafeResPath, (), Name, Res, Rotate, Position, Scale)
};

// NCafe/NCafeGirlEvent.txt by EventType: how likely girls are to do something.
struct NCafeGirlEventProb {
    std::string EventType;
    int Default = 0; // of a girl without a weight of her own
    // With Default 10 and an entry of 50 for girl 3, girl 3 has the weight 50 and the others have
    // 10.
    Engine::OrderedMap<int, int> GirlProb;
    DESCRIBE(NCafeGirlEventProb, (), EventType, Default, GirlProb)
};

// Girl/TrainingGirl.txt by OutdoorID: what girls train on in a view outside.
struct NCafeTrainGirl {
    int trainpos = 0;                          // the kind of training
    // An Id in NCafeItems.txt; the table calls this column TrainItemID.
    int trainitem = 0;                         // the template of its item
    int modelId = 0;                           // what a girl wears for it; below 1 her own model
    // Maps a girl to her model. With modelId 0 and an entry of 1200 for girl 5, girl 5 wears 1200
    // and the others keep their own model.
    Engine::OrderedMap<int, int> specialModel; // … certain girls
    DESCRIBE(NCafeTrainGirl, (), trainpos, trainitem, modelId, specialModel)
};
} // namespace Game
