/*
 * Registers the café and pet records for reflection, and declares which columns of their tables,
 * and which fields of the NCafeFSMS_ types, name other content such as prefabs, sprites, texts or
 * rows. The ContentNames constants take effect by being constructed during static initialisation.
 * Where an entry has a pattern, its group marks the part of the value that is the name. Decode, at
 * the end, turns a list of numbers from NCafePointPos into a point and a rotation.
 */
#include "game/config/records/Cafe.h"
#include "engine/reflect/Register.h"
#include "game/config/tables/ContentNames.h"
#include "game/online/bots/PointGraph.h"

// The three REGISTER_AS records get dotted names, as if nested in NCafeSettingsController, though
// their C++ types stand directly in Game.
REGISTER(Game::NCafePointPos, Game::NCafeItemTemplate, Game::NCafeItemTypeInfo, Game::NCafeLevel, Game::NCafeItemSuit,
         Game::NCafeHUDAction, Game::NCoffeeItemTemplate, Game::NCafeGuestTemplate, Game::NCafeHUDTemplate,
         Game::NCafePetTemplate, Game::NCafeRenderSetting, Game::NCafeScenePoint, Game::NCafeVisitAward,
         Game::NCafeVisitMission, Game::GirlBirthday, Game::PetFoodPos, Game::NCafePetTmpInfo, Game::NCafeCameraSetting,
         Game::NCafeThemeItem, Game::NCafeThemeTemplate)
REGISTER_AS(Game::NCafeSettingsControllerNCafeResPath, "Game.NCafeSettingsController.NCafeResPath")
REGISTER_AS(Game::NCafeGirlEventProb, "Game.NCafeSettingsController.NCafeGirlEventProb")
REGISTER_AS(Game::NCafeTrainGirl, "Game.NCafeSettingsController.NCafeTrainGirl")

// What the tables name.
namespace {
using Game::ContentNames, Game::Names;

// Res has two patterns that exclude each other. A value with a dot, such as Cafe/Sofa.prefab, is a
// prefab; one without, such as House/Door, gives its last part, Door, to look for in the scenes.
// The pattern of Points matches a stretch between bars, so a|b gives a and b as children of Res.
// ClickType and EventType are checked as one joined value: Animation-Tap matches the pattern,
// Animation-Sit does not. A Name counts as a text only if it starts with "cafe.".
const ContentNames
    items("Setting/NCafe/NCafeItems.txt",
          {{"Res", Names::Prefab, R"(^(.+\..+)$)"},
           {"Res", Names::Part("Scenes/*.scene"), "^[^.]*?([^/.]+)$"},
           {"DicArea", Names::Row("NCafe/NCafeItems.txt", "Type")},
           {"DefaultShow", Names::Row("NCafe/NCafeItems.txt")},
           {"Icon", Names::Sprite},
           {"Points", Names::Child("Res"), R"(([^|]+))"},
           {"AddObjs", Names::Row("NCafe/NCafeItems.txt")},
           {"EventType", Names::Event("Resources/Machines/Cafe/Girl.machine", "Tap")},
           // A piece without an EventType takes no taps.
           {"ClickType-EventType", Names::Word("Animation-Tap|Particle-Tap|PointLight-Tap"), R"(^(\w+-(?:Tap)?)$)"},
           {"RenderType", Names::Row("NCafe/NCafeRenderSettings.txt")},
           {"Name", Names::Text(), R"(^(cafe\..+)$)"}});
const ContentNames gridLooks("Setting/NCafe/Configure.json", {{"GridMaterial.*.*", Names::File("Resources/{0}")}});
const ContentNames itemTypes("Setting/NCafe/NCafeItemTypes.txt",
                             {{"Name", Names::Text()}, {"Types", Names::Row("NCafe/NCafeItems.txt", "Type")}});
const ContentNames suits("Setting/NCafe/NCafeSuits.txt", {{"Name", Names::Text()},
                                                          {"Explain", Names::Text()},
                                                          {"Items", Names::Row("NCafe/NCafeItems.txt")}});
const ContentNames girlEvents("Setting/NCafe/NCafeGirlEvent.txt",
                              {{"EventType", Names::Event("Resources/Machines/Cafe/Girl.machine")}});
const ContentNames itemAnimations("NCafeFSMS_PlayItemAnim", {{"name", Names::Animation}});
const ContentNames objectAnimations("NCafeFSMS_InteractiveObjPlayAnim", {{"animName", Names::Animation}});
const ContentNames animations("NCafeFSMS_PlayAnim", {{"AnimationName", Names::Animation}});
const ContentNames timedAnimations("NCafeFSMS_PlayAnimByTime", {{"AnimationName", Names::Animation}});
const ContentNames changingAnimations("NCafeFSMS_PlayAnimByRandomTime", {{"AnimationName", Names::Animation}});
const ContentNames arrivals("NCafeFSMS_MovetoTargetPos", {{"AnimationName", Names::Animation}});
const ContentNames awaitedAnimations("NCafeFSMS_WaitAnim", {{"Anim", Names::Animation}});
const ContentNames training("NCafeFSMS_PlayAnimTrain",
                            {{"AnimationName", Names::Animation}, {"Animations.AnimationName", Names::Animation}});
const ContentNames attached("NCafeFSMS_Attach",
                            {{"ItemName", Names::Row("NCafe/NCafeRes.txt", "Name")}, {"Socket", Names::Bone}});
// NCafeHUDs.txt is keyed by Type, so the column is given. Being constexpr, Bubble and Point have
// their values before the constants that use them are constructed.
constexpr Names Bubble = Names::Row("NCafe/NCafeHUDs.txt", "Type");
const ContentNames textBubbles("NCafeFSMS_AddHUDText", {{"Type", Bubble}});
const ContentNames iconBubbles("NCafeFSMS_AddHUDIcon", {{"Type", Bubble}});
const ContentNames vigourBubbles("NCafeFSMS_AddHUDVigor", {{"Type", Bubble}});
constexpr Names Point = Names::Row("NCafe/NCafePoints.txt", "Name");
const ContentNames ways("NCafeFSMS_MovetoPoint", {{"PointName", Point}});
const ContentNames nearestWays("NCafeFSMS_MovetoNearestPoint", {{"PointName", Point}});
const ContentNames guests("Setting/NCafe/NCafeGuests.txt", {{"Name", Names::Text()},
                                                            {"Res", Names::Prefab},
                                                            {"Prefer", Names::Row("NCafe/NCafeHUDs.txt", "Type")},
                                                            {"NeedCoffee", Names::Row("NCafe/CoffeeList.txt")}});
const ContentNames pets("Setting/NCafe/NCafePets.txt",
                        {{"Name", Names::Text()}, {"Res", Names::Prefab, "", /*isNeeded=*/true}});
const ContentNames actions("Setting/NCafe/NCafeActions.txt", {{"HUDS", Names::Row("NCafe/NCafeHUDs.txt", "Type")}});
const ContentNames bubbles("Setting/NCafe/NCafeHUDs.txt", {{"Content", Names::Sprite, R"(^(.+\.png)$)"}});
const ContentNames resources("Setting/NCafe/NCafeRes.txt", {{"Res", Names::Prefab, "", /*isNeeded=*/true}});
// The pattern of Path matches one stretch between slashes, so Root/Door gives Root and Door, each
// a name within a scene.
const ContentNames points("Setting/NCafe/NCafePoints.txt", {{"ItemType", Names::Row("NCafe/NCafeItems.txt", "Type")},
                                                            {"Path", Names::Part("Scenes/*.scene"), R"(([^/]+))"}});
// The wall material's cell is the whole path, unlike the grid materials above, which are put below
// Resources/.
const ContentNames places("Setting/NCafe/NCafePos.txt",
                          {{"NavMeshPath", Names::Prefab}, {"WallMaterialPath", Names::File("{0}")}});
// One cell is matched twice: in 101,7,90 the first pattern captures 101 and the second 7, and both
// are taken as Ids of pieces.
const ContentNames themes("Setting/NCafe/NCafeThemes.txt",
                          {{"Name", Names::Text()},
                           {"Explain", Names::Text()},
                           {"Item*", Names::Row("NCafe/NCafeItems.txt"), R"(^(\d+),)"},
                           {"Item*", Names::Row("NCafe/NCafeItems.txt"), R"(^\d+,(\d+))"}});
// An Id or Parent may come from either table. The key columns stand in the order of the tables: Id
// for NCafeItems.txt and Index for DiyObjs.txt.
const ContentNames startHouse("Setting/NCafe/StartHouse.txt",
                              {{"Id", Names::Row("NCafe/NCafeItems.txt|RoomDiy/DiyObjs.txt", "Id|Index")},
                               {"Parent", Names::Row("NCafe/NCafeItems.txt|RoomDiy/DiyObjs.txt", "Id|Index")}});
const ContentNames trainings("Setting/Girl/TrainingGirl.txt", {{"TrainItemID", Names::Row("NCafe/NCafeItems.txt")}});
const ContentNames awards("Setting/NCafe/VisitAward.txt", {{"Item1", Names::Item}});
const ContentNames missions("Setting/NCafe/VisitMission.txt", {{"Awards", Names::Item}});
const ContentNames petKinds("Setting/NPet/PetInfo.txt",
                            {{"Mpath", Names::Prefab}, {"Fpath", Names::Prefab}, {"Name", Names::Text()}});
} // namespace

namespace Game {
PointPosData NCafePointPos::Decode(const std::vector<float>& data) {
    // Four numbers are read below, so the length is checked first; numbers after the fourth are
    // ignored. The list 1, 0, 2, 90 gives the point (1, 0, 2) and a rotation with 90 as its second
    // angle, the other two staying 0.
    if (data.size() < 4) return {};
    return {{data[0], data[1], data[2]}, Engine::Rotation::FromAngles(0, data[3], 0)};
}
} // namespace Game
