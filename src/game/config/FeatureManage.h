#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/routine/Routine.h"
#include "game/config/records/Types.h"
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Game {
struct AnimatorConfig;
struct AnimatorMixis;
struct ChangeMaterial;
struct FightSkillExpression;
struct GirlDefaultFeature;
struct GirlSkillExpression;
struct GirlTransformer;
struct ItemExpressionInfo;
struct ItemExpressionPathInfo;
struct ItemModelInfo;
struct ItemSocketInfo;
struct SettlementModel;
class PlayerFightingData;

// The animator controllers of a pose; hair and cloak may have none.
struct AnimPath {
    std::string bodyAnimator, hairAnimator, cloakAnimator;
    DESCRIBE(AnimPath, (), bodyAnimator, hairAnimator, cloakAnimator)
};

// How the girls look and sound.
class FeatureManage : public std::enable_shared_from_this<FeatureManage> {
  public:
    template <class Record>
    using Ptr = std::shared_ptr<Record>;

    static FeatureManage& Instance();      // loads all tables at once when that wasn't done before
    static Engine::Routine CheckAndInit(); // loads them over two frames
    static void Destroy();

    // The row of an id. A missing one is logged and gives null; models and expression paths of ids up to 0 aren't
    // logged.
    static Ptr<GirlDefaultFeature> GetGirlDefaultFeatureById(int id);
    static Ptr<ItemModelInfo> GetModelInfoById(int id);
    static Ptr<ItemSocketInfo> GetGirlSocketInfoById(int id);
    static Ptr<ItemExpressionPathInfo> GetExpressionPathById(int id);
    static Ptr<ItemExpressionInfo> GetExpressionById(int id);
    static Ptr<GirlSkillExpression> GetGirlSkillExpressionById(int id);
    static Ptr<FightSkillExpression> GetFightSkillExpressionById(int id, bool hint); // logged when `hint`
    static Ptr<GirlTransformer> GetGirlTransformerById(int id);
    static Ptr<ChangeMaterial> GetChangeMaterialById(int id);
    static std::string GetGetModelInfoPathById(int id); // the model's template

    std::vector<Ptr<ItemExpressionInfo>>& GeExpressionInfos();
    Ptr<ItemExpressionInfo> GetExpressionInfo(int type); // the first of the type, or null

    // The animator layer on which a state plays, by the hash of its name.
    int GetAnimMixisLayer(int hashName) const;
    AnimPath GetNormalAnimator(std::string_view anim, int girlId, std::optional<int> modelId = {}) const;
    AnimPath GetWeaponAnimator(emWeaponType wType, int girlId, std::optional<int> modelId = {}) const;
    AnimPath GetExSkillAnimator(std::string_view animName, int girlId, std::optional<int> modelId = {}) const;
    AnimPath GetSkillAnimator(std::string_view animName, int girlId, std::optional<int> modelId = {}) const;
    AnimPath GetWinLoseAnimator(int girlId, std::optional<int> modelId = {}) const; // one of several, by chance
    AnimPath GetCafeAnimator(int girlId, std::optional<int> modelId = {}) const;
    std::optional<AnimPath> GetGachaAnimator(int girlId, int suit) const;

    // The templates that make up a girl, by the socket they hang on. The outfits that the player chose go before the
    // usual ones, unless `fixedSuit` is negative. Empty for an unknown girl.
    using Sockets = Engine::OrderedMap<std::string, std::string>;
    using Feature = Engine::OrderedMap<emEquipType, Sockets>;
    static Feature GetDefaultFeature(int girlIndex, int fixedSuit);

    // Draws what a girl says in a situation: a sound event, or an empty string.
    static std::string GetPlayerAudio(int state, int playerIdx, int playerNum, bool& canInterrupted);
    static std::vector<std::string> GetAudioList(int state, int girlId);

    // Brings in what the girl holds on the result screen, each thing at its time.
    void Settlement(const std::shared_ptr<PlayerFightingData>& data) const;

  private:
    template <class Record>
    using Table = Engine::OrderedMap<int, Ptr<Record>>;

    void LoadFirst();
    void LoadSecond();
    static std::string ChosenModel(const char* function, int girl, int suit, int least, std::string usual);
    const AnimatorConfig* FirstOf(int kind) const;
    std::string Pose(int kind, std::string_view name) const;

    static std::shared_ptr<FeatureManage> instance; // shared with the scripts that keep it beyond Destroy
    Table<GirlDefaultFeature> defaults;
    Table<ItemModelInfo> models;
    Table<ItemSocketInfo> sockets;
    Table<ItemExpressionPathInfo> expressionPaths;
    Table<ItemExpressionInfo> expressions;
    Table<GirlSkillExpression> girlSkills;
    Table<FightSkillExpression> fightSkills;
    Table<GirlTransformer> transformers;
    Table<ChangeMaterial> materials;
    std::vector<Ptr<AnimatorMixis>> layers;
    std::vector<Ptr<AnimatorConfig>> animators;
    std::vector<Ptr<SettlementModel>> settlementModels;
    std::vector<Ptr<ItemExpressionInfo>> expressionList;

    DESCRIBE_CLASS(FeatureManage, ()) {
        MEMBERS(FeatureManage, Destroy, GetGirlDefaultFeatureById, GetModelInfoById, GetGirlSocketInfoById,
                GetExpressionPathById, GetExpressionById, GetGirlSkillExpressionById, GetFightSkillExpressionById,
                GetGirlTransformerById, GetChangeMaterialById, GetGetModelInfoPathById, GeExpressionInfos,
                GetExpressionInfo, GetAnimMixisLayer, GetDefaultFeature, GetPlayerAudio, GetAudioList, Settlement)
        d.Property("Instance", &FeatureManage::Instance);
        const auto noModel = Engine::Defaults(std::optional<int>());
        d.Member("GetNormalAnimator", &FeatureManage::GetNormalAnimator, noModel);
        d.Member("GetWeaponAnimator", &FeatureManage::GetWeaponAnimator, noModel);
        d.Member("GetExSkillAnimator", &FeatureManage::GetExSkillAnimator, noModel);
        d.Member("GetSkillAnimator", &FeatureManage::GetSkillAnimator, noModel);
        d.Member("GetWinLoseAnimator", &FeatureManage::GetWinLoseAnimator, noModel);
        d.Member("GetCafeAnimator", &FeatureManage::GetCafeAnimator, noModel);
        d.Member("GetGachaAnimator", &FeatureManage::GetGachaAnimator);
    }
};
} // namespace Game
