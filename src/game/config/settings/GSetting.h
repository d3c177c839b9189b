#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/scene/SceneObject.h"
#include "game/config/records/Screens.h"
#include <memory>

namespace Game {
// Pictures, templates and texts that all screens share, by id: the tables below GSetting/.
class GSetting {
  public:
    template <class Record>
    using Table = Engine::OrderedMap<int, std::shared_ptr<Record>>;
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static void Initialize();

    // These return null, or an empty string, for a missing row, and log it.
    static std::shared_ptr<GSettingImageData> GetImageData(int id);
    static std::shared_ptr<GSettingPrefabData> GetPrefabData(int id);
    static std::shared_ptr<GSettingStringData> GetStringData(int id);
    static std::string GetImagePath(int id);
    static std::string GetPrefabPath(int id);
    static std::string GetStringValue(int id);

    // Loads all tables if this one is empty.
    static const Table<GSettingPrefabData>& GetPrefabs();

    // Shows the picture on an element of the user interface.
    static void SetImage(int id, const ObjectPtr& obj);
    // Returns a new instance of the prefab, or null.
    static ObjectPtr ShowEffect(int id, const ObjectPtr& parent = {});

    static Table<GSettingImageData> images;
    static Table<GSettingPrefabData> prefabs;
    static Table<GSettingStringData> strings;

    DESCRIBE(GSetting, (), Initialize, GetImageData, GetPrefabData, GetStringData, GetImagePath, GetPrefabPath,
             GetStringValue, GetPrefabs, SetImage, ShowEffect, images, prefabs, strings)
};

// The ids of the shared prefabs that the code names.
class Def {
  public:
    enum Id {
        DropDef1 = 1,
        DropDef2,
        DropDef3,
        DropDef4,
        DropDef5,
        GlbLevelArg1 = 10,
        NesAsset1 = 20,
        NesAsset2,
        NesAsset3,
        NesAsset4,
        NesAsset5,
        NesAsset6,
        NesAsset7,
        ShieldBreak1,
        ShieldBreak2,
        ShieldRestart,
        SkillConfig1,
        SkillConfig2,
        SkillConfig3,
        SkillConfig4,
        SkillConfig6,
        SkillConfig7,
        SkillConfig8,
        SkillConfig9,
        SkillConfig10,
        SkillConfig11,
        SkillConfig12,
        SkillConfig13,
        SkillConfig14,
        SkillConfig15,
        SkillConfig16,
        SkillConfig17,
        SkillConfig18,
        SkillConfig19,
        MonLinkEff1 = 50,
        online_death_getup = 60,
        online_single_circle,
        online_single_circle_rescuing,
        online_team_circle_rescuing,
        online_team_circle,
        online_revive,
        online_death_down,
        online_death_lying,
        online_revive_circle,
        zszb_107_blink_1 = 70,
        zszb_107_blink_2,
        mon_jy_attack_07,
        LastKill,
        Body_Die = 500
    };

    static std::string GetPath(int id) { return GSetting::GetPrefabPath(id); }
};

static_assert(Def::ShieldRestart == 29 && Def::SkillConfig19 == 47 && Def::online_revive_circle == 68);
} // namespace Game
