/*
 * Loads the tables that describe how girls look, move and speak, and answers questions about them.
 * The tables live in one shared instance, which is made at the first lookup or ahead of time by a
 * routine that spreads the loading over two frames. Lookups by id return the row or null. On top
 * of them, the animator methods turn a pose into paths for body, hair and cloak, and
 * GetDefaultFeature gathers the models that a girl wears, letting scripts replace the usual ones.
 */
#include "game/config/FeatureManage.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/animation/AnimatorController.h"
#include "engine/io/Log.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/account/Player.h"
#include "game/assets/Assets.h"
#include "game/audio/PlayerAudioInfo.h"
#include "game/config/GameConfig.h"
#include "game/config/records/Features.h"
#include "game/config/tables/TableReaders.h"
#include "game/fight/level/SingleFighting.h"
#include "game/maps/Map.h"
#include "game/utils/Extension.h"
#include <algorithm>

REGISTER(Game::AnimPath)

namespace Game {
using Engine::Text::Format;

std::shared_ptr<FeatureManage> FeatureManage::instance;

// Loads both halves at once if nothing has been loaded yet, so the first caller waits for all the
// tables.
FeatureManage& FeatureManage::Instance() {
    if (!instance) {
        instance = std::make_shared<FeatureManage>();
        instance->LoadFirst();
        instance->LoadSecond();
    }
    return *instance;
}

// Does nothing if the tables are there. Otherwise the instance is set before the wait, so lookups
// by id already work in that frame, while layers, animators and audio follow in the next.
Engine::Routine FeatureManage::CheckAndInit() {
    if (instance) co_return;
    instance = std::make_shared<FeatureManage>();
    instance->LoadFirst();
    co_await Engine::NextFrame();
    // Destroy() may have run during the wait, and then there is nothing left to fill.
    if (instance) instance->LoadSecond();
}

void FeatureManage::Destroy() { instance.reset(); }

void FeatureManage::LoadFirst() {
    defaults = CsvFile::Load<int, GirlDefaultFeature>("Feature/GirlDefaultFeature.txt", "Id", 2);
    models = FileItemModelInfoReader::LoadFile();
    sockets = CsvFile::Load<int, ItemSocketInfo>("Feature/SocketInfo.txt", "Id", 2);
    expressionPaths = CsvFile::Load<int, ItemExpressionPathInfo>("Feature/ExpressionPathList.txt", "Id", 2);
    expressions = FileItemExpressionInfoReader::LoadFile();
    girlSkills = FileGirlSkillExpressionInfoReader::LoadFile();
    fightSkills = CsvFile::Load<int, FightSkillExpression>("Feature/FightSkillExpression.txt", "SkillID", 2);
    transformers = CsvFile::Load<int, GirlTransformer>("Feature/GirlTransformer.txt", "Id", 2);
    materials = CsvFile::Load<int, ChangeMaterial>("Feature/ChangeMaterial.txt", "Id", 2);
}

void FeatureManage::LoadSecond() {
    layers = CsvFile::Load<AnimatorMixis>("Feature/AnimtorMixis.txt", 1);
    // Hashed once here, because GetAnimMixisLayer is given a hash and not a name.
    for (auto& layer : layers) layer->hashName = Engine::Animation::Hash(layer->StateName);
    animators = CsvFile::Load<AnimatorConfig>("Feature/AnimatorConfig.txt", 1);
    settlementModels = CsvFile::Load<SettlementModel>("Feature/SettlementModel.txt", 2);
    GameConfig::ReadConfigWithFileName<PlayerAudioInfo>("Feature/", "PlayerAudioInfoList");
    // Must follow the read above, which provides the list under this name.
    PlayerAudioInfo::Init(GameConfig::GetWithFileName<PlayerAudioInfo>("PlayerAudioInfoList"));
}

// Rows by id

template <class Record>
static std::shared_ptr<Record> FindRow(const Engine::OrderedMap<int, std::shared_ptr<Record>>& table, int id,
                                       std::string_view name, bool report = true) {
    // The caller gets a share in the row, so the row outlives Destroy() for as long as it is held.
    if (const auto* row = table.Find(id)) return *row;
    if (report) Logger::Error("can not get {0}: {1}", name, id);
    return nullptr;
}

std::shared_ptr<GirlDefaultFeature> FeatureManage::GetGirlDefaultFeatureById(int id) {
    return FindRow(Instance().defaults, id, "GirlDefaultFeature");
}

std::shared_ptr<ItemModelInfo> FeatureManage::GetModelInfoById(int id) {
    // An id of 0 or less gives null without an error in the log, while a positive id that has no
    // row is reported.
    return FindRow(Instance().models, id, "ItemModelInfo", id > 0);
}

std::shared_ptr<ItemSocketInfo> FeatureManage::GetGirlSocketInfoById(int id) {
    return FindRow(Instance().sockets, id, "ItemSocketInfo");
}

std::shared_ptr<ItemExpressionPathInfo> FeatureManage::GetExpressionPathById(int id) {
    return FindRow(Instance().expressionPaths, id, "ItemExpressionPathInfo", id > 0);
}

std::shared_ptr<ItemExpressionInfo> FeatureManage::GetExpressionById(int id) {
    return FindRow(Instance().expressions, id, "ItemExpressionInfo");
}

std::shared_ptr<GirlSkillExpression> FeatureManage::GetGirlSkillExpressionById(int id) {
    return FindRow(Instance().girlSkills, id, "GirlSkillExpression");
}

std::shared_ptr<FightSkillExpression> FeatureManage::GetFightSkillExpressionById(int id, bool hint) {
    return FindRow(Instance().fightSkills, id, "FightSkillExpression", hint);
}

std::shared_ptr<GirlTransformer> FeatureManage::GetGirlTransformerById(int id) {
    return FindRow(Instance().transformers, id, "GirlTransformer");
}

std::shared_ptr<ChangeMaterial> FeatureManage::GetChangeMaterialById(int id) {
    return FindRow(Instance().materials, id, "ChangeMaterial");
}

std::string FeatureManage::GetGetModelInfoPathById(int id) {
    const auto model = GetModelInfoById(id);
    return model ? model->GetPath() : "";
}

std::vector<std::shared_ptr<ItemExpressionInfo>>& FeatureManage::GeExpressionInfos() {
    // Filled at the first call and then kept. Callers get the list itself, so a change they make
    // stays for everybody.
    if (expressionList.empty())
        for (auto& [id, expression] : expressions) expressionList.push_back(expression);
    return expressionList;
}

std::shared_ptr<ItemExpressionInfo> FeatureManage::GetExpressionInfo(int type) {
    // If several expressions have this type, the first in the list wins.
    for (auto& expression : GeExpressionInfos())
        if (expression->Type == type) return expression;
    return nullptr;
}

// Animators

int FeatureManage::GetAnimMixisLayer(int hashName) const {
    for (auto& layer : layers)
        if (layer->hashName == hashName) return layer->LayerIndex;
    // A state without a row counts as layer 0, so the result doesn't show whether the state was
    // listed.
    return 0;
}

// The row still belongs to the table, so the pointer must not be kept beyond the instance.
const AnimatorConfig* FeatureManage::FirstOf(int kind) const {
    for (auto& row : animators)
        if (row->AnimType == kind) return row.get();
    return nullptr;
}

std::string FeatureManage::Pose(int kind, std::string_view name) const {
    const AnimatorConfig* row = FirstOf(kind);
    // The row's AnimPath is a pattern into which the name is put; without a row of this kind the
    // pose is empty.
    return row ? Format(row->AnimPath, name) : "";
}

AnimPath FeatureManage::GetNormalAnimator(std::string_view anim, int girlId, std::optional<int> modelId) const {
    // All three parts share one animation name. The model id reaches only the hair; the cloak's
    // model is looked up by girl alone.
    return {AnimatorConfig::BodyAnim(anim), AnimatorConfig::HairAnim(anim, girlId, modelId),
            AnimatorConfig::CloakAnim(anim, girlId)};
}

AnimPath FeatureManage::GetWeaponAnimator(emWeaponType wType, int girlId, std::optional<int> modelId) const {
    // Finds the weapon's name by its type among all rows, whatever their kind. The pattern for
    // that name then comes from the first row of the Weapon kind, which may be another row.
    const auto row = std::ranges::find(animators, static_cast<int>(wType), [](auto& r) { return r->WeaponType; });
    const std::string name = row == animators.end() ? "" : (*row)->WeaponName;
    return GetNormalAnimator(Pose(AnimatorConfig::Weapon, name), girlId, modelId);
}

AnimPath FeatureManage::GetExSkillAnimator(std::string_view animName, int girlId, std::optional<int> modelId) const {
    return GetNormalAnimator(Pose(AnimatorConfig::ExSkill, animName), girlId, modelId);
}

AnimPath FeatureManage::GetSkillAnimator(std::string_view animName, int girlId, std::optional<int> modelId) const {
    return GetNormalAnimator(Pose(AnimatorConfig::Skill, animName), girlId, modelId);
}

AnimPath FeatureManage::GetWinLoseAnimator(int girlId, std::optional<int> modelId) const {
    std::vector<std::string> poses;
    // Here the pattern takes the girl's number instead of an animation name, and every matching
    // row is a candidate.
    for (auto& row : animators)
        if (row->AnimType == AnimatorConfig::WinLose) poses.push_back(Format(row->AnimPath, girlId));
    const int chosen = Engine::Random::Int(0, static_cast<int>(poses.size()));
    // With no candidates the drawn index is not used and the name stays empty.
    return GetNormalAnimator(poses.empty() ? "" : poses[chosen], girlId, modelId);
}

AnimPath FeatureManage::GetCafeAnimator(int girlId, std::optional<int> modelId) const {
    const AnimatorConfig* row = FirstOf(AnimatorConfig::Cafe);
    // The path is used as it stands, with nothing put into it.
    return GetNormalAnimator(row ? row->AnimPath : "", girlId, modelId);
}

// A missing row and an empty path are both logged and give nullopt, unlike the other poses, which
// go on with an empty name.
std::optional<AnimPath> FeatureManage::GetGachaAnimator(int girlId, int suit) const {
    const AnimatorConfig* row = FirstOf(AnimatorConfig::Gacha);
    if (row && !row->AnimPath.empty()) return GetNormalAnimator(row->AnimPath, girlId, suit);
    Logger::Error("错误：FeatureManager中GetGachaAnimator的animPath为空！");
    return std::nullopt;
}

// The look of a girl

// The model that a script chooses, or the usual one. Ids below `least` stand for no choice.
std::string FeatureManage::ChosenModel(const char* function, int girl, int suit, int least, std::string usual) {
    // A negative suit means that the usual model is wanted, and without a player the script isn't
    // asked.
    if (suit < 0 || !Player::me) return usual;
    const int id = Lua::Call<int>(function, girl, nullptr, suit);
    // With `least` at 1, an answer of 0 keeps the usual model without a lookup. An id that has no
    // row ends there too.
    const auto model = id >= least ? GetModelInfoById(id) : nullptr;
    return model ? model->GetPath() : usual;
}

// Returns, for each part of the girl, the socket names with the path of the model to hang there.
// An unknown girl gives an empty result.
FeatureManage::Feature FeatureManage::GetDefaultFeature(int girlIndex, int fixedSuit) {
    const auto girl = GetGirlDefaultFeatureById(girlIndex);
    if (!girl) return {};
    const auto socket = [](int id) {
        const auto row = GetGirlSocketInfoById(id);
        // A missing row yields a default one, so the model is filed under that row's name and the
        // rest is still built.
        return row ? *row : ItemSocketInfo();
    };
    Feature feature;
    // All four parts are present in the result, even those that get no model below.
    Sockets &head = feature[emEquipType::Head], &hair = feature[emEquipType::Hair];
    Sockets &body = feature[emEquipType::Body], &cloak = feature[emEquipType::Cloak];
    if (girl->HeadModel > 0)
        head[socket(4).SocketName1] = ChosenModel("GirlCommon.GirlHeadModelId", girlIndex, fixedSuit, 1,
                                                  GetGetModelInfoPathById(girl->HeadModel));
    if (girl->HairModel > 0)
        hair[socket(3).SocketName1] = ChosenModel("GirlCommon.GirlHairModelId", girlIndex, fixedSuit, 1,
                                                  GetGetModelInfoPathById(girl->HairModel));
    if (girl->BodyModel > 0) {
        // The levels that teach the game show everybody in her usual clothes.
        const bool usual = (Player::me && Player::me->isOffline) || SingleFighting::IsNewHandLevel(Map::id()) ||
                           SingleFighting::IsNewHandLevel(Map::loadingId());
        const ItemSocketInfo names = socket(2);
        // The lowest integer as the limit means that every answer of the script is looked up, even
        // 0 or less; one without a row still ends at the usual body.
        body[names.SocketName1] =
            ChosenModel("GirlCommon.GirlBodyModelId", girlIndex, usual ? -1 : fixedSuit,
                        std::numeric_limits<int>::min(), GetGetModelInfoPathById(girl->BodyModel));
        // The second body socket is listed too, but with no model for it.
        body[names.SocketName2] = "";
    }
    // Not tied to CloakModel as the other parts are to theirs, because a suit may bring a cloak to
    // a girl who usually has none. If neither gives one, the socket is listed with an empty path.
    cloak[socket(7).SocketName1] = ChosenModel("GirlCommon.GirlCloakModelId", girlIndex, fixedSuit, 1,
                                               girl->CloakModel > 0 ? GetGetModelInfoPathById(girl->CloakModel) : "");
    return feature;
}

// What she says

std::string FeatureManage::GetPlayerAudio(int state, int playerIdx, int playerNum, bool& canInterrupted) {
    const auto lines = PlayerAudioInfo::GetPlayerAudioInfos(state);
    if (!lines) return "";
    // Both numbers are drawn before the chance is tested, so a call uses up two draws even if she
    // then stays silent.
    const float chance = PlayerAudioInfo::Draw() * 100, share = PlayerAudioInfo::Draw();
    if (!lines->CanTriggerRandom(chance, playerNum)) return "";
    std::vector<PlayerAudioInfo::Row> free;
    int total = 0;
    // Lines that were already triggered drop out, and the total covers only the rest, so their
    // share passes to the lines still free.
    for (auto& line : lines->Info())
        if (!line->Triggered()) free.push_back(line), total += line->CallProbability;
    int sum = 0;
    for (auto& line : free) {
        sum += line->CallProbability;
        // Picks a line in proportion to its weight. With weights 20, 30 and 50 and a share of 0.45
        // the mark is 45: the first sum, 20, falls short, and the second, 50, reaches it, so the
        // second line is spoken.
        if (static_cast<float>(sum) < share * static_cast<float>(total)) continue;
        lines->TriggerAudio(*line);
        // Written only when a line is chosen; on every other way out the caller's value stays as
        // it was.
        canInterrupted = line->CanInterrupted != 0;
        return line->GetAudioPath(playerIdx, true);
    }
    // Reached when every line has been triggered already, since the loop then has nothing to
    // choose from.
    Engine::Log::Error("find null");
    return "";
}

std::vector<std::string> FeatureManage::GetAudioList(int state, int girlId) {
    return PlayerAudioInfo::GetAudioList(state, girlId);
}

} // namespace Game
