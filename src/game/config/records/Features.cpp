/*
 * Registers the feature records, declares what their tables name, and implements the lookups for
 * facial expressions. A caller can test an ItemExpressionInfo with IsContainGirlId and
 * IsContainAnimation, then pass one of its face or mouth ids to GetExpressionPath, which finds the
 * row through FeatureManage and lets ItemExpressionPathInfo pick the girl's picture. The time
 * methods draw a length in seconds from the ranges of the same row.
 */
#include "game/config/records/Features.h"
#include "core/Logger.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "game/config/FeatureManage.h"
#include "game/config/tables/ContentNames.h"

REGISTER(Game::ItemModelInfo, Game::GirlDefaultFeature, Game::ItemSocketInfo, Game::ItemExpressionPathInfo,
         Game::ItemExpressionInfo, Game::GirlSkillExpression, Game::FightSkillExpression, Game::AnimatorMixis,
         Game::AnimatorConfig, Game::GirlTransformer, Game::ChangeMaterial, Game::SettlementModel)
SCRIPT_LIMITS(Game::ItemExpressionPathInfo).NilIfEmpty({"GetExpressionPath"});
SCRIPT_LIMITS(Game::ItemExpressionInfo).NilIfEmpty({"GetExpressionPath"});
SCRIPT_LIMITS(Game::AnimatorConfig).NilIfEmpty({"BodyAnim", "CloakAnim"});

// What the tables name.
namespace {
using Game::ContentNames, Game::ContentNeeds, Game::Names;

const ContentNames models("Setting/Feature/ModelList.txt", {{"ModelPath+ModelName", Names::Prefab}});
// The quotes belong to both patterns, so a longer name such as "bulletSocket2" does not match.
const ContentNeeds muzzles("Resources/Prefabs/Weapon/*.prefab", R"("bulletSocket")", R"("FX_muzzle")");
const ContentNames transformers("Setting/Feature/GirlTransformer.txt",
                                {{"Face", Names::Prefab}, {"Body", Names::Prefab}, {"Hair", Names::Prefab}});
const ContentNames skillProps("Setting/Feature/FightSkillExpression.txt", {{"SkillProp", Names::Prefab},
                                                                           {"SkillPropSocket", Names::Bone},
                                                                           {"SkillID", Names::Skill}});
const ContentNames girlSkills("Setting/Feature/GirlSkillExpression.txt", {{"SkillID", Names::Skill}});
const ContentNames materials("Setting/Feature/ChangeMaterial.txt", {{"Path", Names::File("Resources/Assets/{0}")}});
const ContentNames settlement("Setting/Feature/SettlementModel.txt",
                              {{"Model", Names::Prefab}, {"GirlID", Names::Girl}, {"Socket", Names::Bone}});
// Only names with an underscore inside are taken as bones: Hand_R is, Root is not.
const ContentNames sockets("Setting/Feature/SocketInfo.txt", {{"SocketName1", Names::Bone, R"(^(\w+_\w+)$)"}});
const ContentNames girls("Setting/Feature/GirlDefaultFeature.txt", {{"BodyModel", Names::Model},
                                                                    {"HairModel", Names::Model},
                                                                    {"HeadModel", Names::Model},
                                                                    {"CloakModel", Names::Model}});
const ContentNames movedBones("Resources/Animators/*.controller", {{"clips.bones.name", Names::Bone}});
const ContentNames movedGirlsBones("Resources/Prefabs/*.controller", {{"clips.bones.name", Names::Bone}});
const ContentNames faces("Setting/Feature/ExpressionPathList.txt",
                         {{"ExpressionPath1", Names::File("Resources/Textures/Biaoqing/{0}")},
                          {"ExpressionPath2", Names::File("Resources/Textures/Biaoqing/{0}")}});
} // namespace

namespace Game {
using namespace Engine;

namespace {
// A single number is both ends of the range and so gives a fixed length; with 0.5 and 2 the result
// lies between them. An empty list or a negative start gives -1. The test for empty has to come
// first, since front() needs an element.
float DrawSeconds(const std::vector<float>& range) {
    if (range.empty() || range.front() < 0) return -1;
    return Random::Float(range.front(), range.back());
}
} // namespace

// Finds the column by its name through reflection: girl 3 reads ExpressionPath3, while 21 has no
// such field and ends at the warning. A further girl therefore needs a field of that form and its
// name in DESCRIBE.
std::string ItemExpressionPathInfo::GetExpressionPath(int girlIndex) const {
    // Each girl has a column that is named after her.
    const Field* column = TypeOf<ItemExpressionPathInfo>().FindField(Text::Format("ExpressionPath{0}", girlIndex));
    // The cast is unchecked, so each ExpressionPath field has to stay a std::string.
    const std::string picture = column ? *static_cast<const std::string*>(column->At(this)) : "";
    if (!picture.empty()) return Text::Format("Biaoqing/{0}.png", picture);

    Logger::Warn("Try get girlidx = {0} expression path is null, expression path item ID = {1}", girlIndex, Id);
    return {};
}

bool ItemExpressionInfo::IsContainGirlId(int girlId) const {
    // An empty list or a lone 0 means all girls. In a list of 0 and 5 the 0 loses that meaning,
    // and just the ids 0 and 5 match.
    const bool isForAll = GirlIds.empty() || (GirlIds.size() == 1 && GirlIds[0] == 0);
    return isForAll || std::ranges::count(GirlIds, girlId) > 0;
}

bool ItemExpressionInfo::IsContainAnimation(std::string_view name) const {
    // The plain search is a quick first test that can spare the split: for walk it also accepts
    // walkfast, which the comparison of whole names below then rejects.
    if (ActionName.empty() || ActionName.find(name) == std::string::npos) return false;
    return std::ranges::count(Text::Split(ActionName, ","), name) > 0;
}

std::string ItemExpressionInfo::GetExpressionPath(int faceId, int girlIndex) const {
    const auto row = FeatureManage::GetExpressionPathById(faceId);
    // An unknown faceId gives an empty string without reaching the warning about a missing
    // picture.
    return row ? row->GetExpressionPath(girlIndex) : "";
}

// This and the methods below each draw from their own field, spelled alike but for a small first
// letter, so their results are independent.
float ItemExpressionInfo::ContinueTime() const { return DrawSeconds(continueTime); }

float ItemExpressionInfo::FaceTime1() const { return DrawSeconds(faceTime1); }

float ItemExpressionInfo::FaceTime2() const { return DrawSeconds(faceTime2); }

float ItemExpressionInfo::FaceTime3() const { return DrawSeconds(faceTime3); }

float ItemExpressionInfo::MouthTime1() const { return DrawSeconds(mouthTime1); }

float ItemExpressionInfo::MouthTime2() const { return DrawSeconds(mouthTime2); }

float ItemExpressionInfo::MouthTime3() const { return DrawSeconds(mouthTime3); }
} // namespace Game
