#include "core/Logger.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/time/Date.h"
#include "features/live2d/Live2DInterface.h"
#include "features/live2d/config/Live2DConfig.h"
#include "features/live2d/model/Live2DModel.h"
#include "game/assets/Assets.h"
#include <algorithm>

using namespace Engine;

namespace Game {
// Returns the row of an id. Without one it logs `message` and returns null.
template <class Rows>
static Rows::mapped_type RowOf(const Rows& rows, int id, std::string_view message) {
    const auto* row = rows.Find(id);
    if (!row) Logger::Error(message, id);
    return row ? *row : nullptr;
}

using Config = Live2DConfig;

Config::Ptr<Live2D::TextTexure> Config::GetTextTexture(int id) {
    return RowOf(texts, id, "can not find live2d text texture: {0}");
}

Config::Ptr<Live2D::Effets> Config::GetEffets(int id) { return RowOf(effects, id, "can not find live2d effets: {0}"); }

Config::Ptr<Live2D::Replace> Config::GetReplace(int id) {
    return RowOf(replaces, id, "can not find live2d texture replace: {0}");
}

Config::Ptr<Live2D::CameraFake> Config::GetFake(int id) { return RowOf(fakes, id, "can not find live2d fake : {0}"); }

Config::Ptr<Live2D::CameraBlur> Config::GetBlur(int id) { return RowOf(blurs, id, "can not find live2d blur : {0}"); }

Config::Ptr<Live2D::ShaderEffect> Config::GetShaderEffect(int id) {
    return RowOf(shaderEffects, id, "can not find live2d shader effect : {0}");
}

Config::Ptr<Live2D::PunishInfo> Config::GetPunishInfo(int id) {
    return RowOf(punishs, id, "can not find live2d punish: {0}");
}

// Returns the first entry that fits, or null.
template <class T>
static std::shared_ptr<T> FirstOf(const std::vector<std::shared_ptr<T>>& list, const auto& fits) {
    const auto found = std::ranges::find_if(list, [&](const auto& entry) { return fits(*entry); });
    return found == list.end() ? nullptr : *found;
}

Config::Ptr<Live2D::L2dMotionVoice> Config::GetMotionVoice(const std::string& motion) {
    return l2dMotionVoices.Get(motion);
}

Config::Ptr<Live2D::Game15_20Info> Config::GetGame1520Info(int girlId, int suitId) {
    return FirstOf(game1520, [&](const auto& row) { return row.GirlId == girlId && row.SuitId == suitId; });
}

Config::Ptr<Live2D::GameInfo> Config::GetGameConfig(int gameType, int win) {
    return FirstOf(games, [&](const auto& row) { return row.Type == gameType && row.Win == win; });
}

bool Config::IsMadeWith2DAnimation(int girlid, int suitId) {
    const auto* suits = MadeWith2DAnimation.Find(girlid);
    return suits && suits->contains(suitId);
}

// Of the rows that share a motion's name: the first one made for the suit, else the first one for all suits, or null.
static std::shared_ptr<Live2D::MotionCfg> BestFor(int suitId, const Config::List<Live2D::MotionCfg>& rows) {
    if (const auto own = FirstOf(rows, [&](const auto& row) { return row.HasSuit(suitId); })) return own;
    return FirstOf(rows, [](const auto& row) { return row.arrSuitIds.empty(); });
}

Config::Ptr<Live2D::MotionCfg> Config::GetMotionCfg(int girlId, int suitId, const std::string& name) {
    const auto* girl = motions.Find(girlId);
    const auto* rows = girl ? girl->Find(name) : nullptr;
    if (!rows) return nullptr;
    const auto best = BestFor(suitId, *rows);
    return best ? best : rows->front();
}

Config::List<Live2D::MotionCfg> Config::GetMotionCfgs(int girlId, int suitId) {
    List<Live2D::MotionCfg> found;
    if (const auto* girl = motions.Find(girlId))
        for (const auto& [name, rows] : *girl)
            if (const auto best = BestFor(suitId, rows)) found.push_back(best);
    return found;
}

Config::List<Live2D::Action> Config::GetActions(int girlId, int suitId) {
    List<Live2D::Action> found;
    for (const auto& action : actions.Get(girlId)) {
        if (!action->ContainSuit(suitId)) continue;
        if (!action->suits.empty()) { // it replaces a general one
            const auto same = std::ranges::find(found, action->action, [](const auto& other) { return other->action; });
            if (same != found.end()) found.erase(same);
        }
        found.push_back(action);
    }
    return found;
}

static int MoodOf(const Ref<Live2DModel>& model) {
    const auto facade = model ? model->Interface.lock() : nullptr;
    return facade ? facade->Mood : 0;
}

Live2D::RandomMotions Config::GetSequence(const Ref<Live2DModel>& model, int, const std::string& type) {
    const int mood = MoodOf(model);
    const char* suffix = mood == 1 ? "_unhappy" : mood == 3 ? "_happy" : "_normal";
    const auto sequence = sequences.Get(type + suffix);
    return sequence ? sequence->motions : Live2D::RandomMotions();
}

std::string Config::GetMotion(const Ref<Live2DModel>& model, int, const std::string& type) {
    if (type.empty()) return "";
    static constexpr const char* suffixes[] = {"_normal", "_unhappy", "_normal", "_happy"};
    const int mood = MoodOf(model);
    const std::string key = mood >= 0 && mood < std::ssize(suffixes) ? type + suffixes[mood] : type;
    const auto sequence = sequences.Get(key);
    if (!sequence) Logger::Error("can not find sequence: {0}", key);
    return sequence ? sequence->GetMotion() : "";
}

std::string Config::GetLoopType() {
    const int hour = Date::Local().Hour();
    const auto now = FirstOf(loops, [&](const auto& loop) { return loop.beginHour <= hour && hour <= loop.endHour; });
    if (now) return now->loopName;
    return loops.empty() ? "" : loops.front()->loopName;
}

Config::Ptr<Live2D::UIPos::Info> Config::GetUIPos(int girlId, int suitId, const std::string& ui_name) {
    for (const auto& place : uipos.Get(girlId))
        if (const auto info = place->suitId == suitId ? place->infos.Get(ui_name) : nullptr) return info;
    return suitId == 1 ? std::make_shared<Live2D::UIPos::Info>() : GetUIPos(girlId, 1, ui_name);
}

Config::List<Live2D::L2dMouth> Config::GetLive2DMouths(int girlId, int suitId) {
    const auto* rows = l2dMouths.Find(girlId);
    const auto of = [&](int suit) {
        List<Live2D::L2dMouth> found;
        std::ranges::copy_if(*rows, std::back_inserter(found),
                             [&](const auto& row) { return row->SuitId == static_cast<float>(suit); });
        return found;
    };
    if (!rows) return {};
    auto own = of(suitId);
    return own.empty() ? of(0) : own;
}

Config::Ptr<Live2D::L2dMaterialEffect> Config::GetL2dMaterialEffect(int id, int nGirl, int nSuit) {
    for (const auto& [girl, suit] : {std::pair(nGirl, nSuit), {nGirl, 0}, {0, 0}}) {
        const auto fits = [&](const auto& row) { return row.Id == id && row.GirlId == girl && row.SuitId == suit; };
        if (const auto found = FirstOf(bodyEffect, fits)) return found;
    }
    return nullptr;
}

Config::Ptr<Live2D::L2dCardAdp> Config::GetL2dCardAdp() {
    constexpr float tolerance = 0.0001f;
    const float aspect = Screen::Size().x / Screen::Size().y;
    for (const auto& [id, row] : L2dCardAdps)
        if (aspect - row->GetWHScale() < tolerance) return row;
    Logger::Info("not find you screenType {0}x{1}", Screen::Width(), Screen::Height());
    const auto* fallback = L2dCardAdps.Find(0);
    return fallback ? *fallback : std::make_shared<Live2D::L2dCardAdp>(Live2D::L2dCardAdp{.BgScale = 1, .L2dScale = 1});
}

void Config::Clear() {
    for (const auto& [id, text] : texts)
        if (text->texture) Scene::DestroyNow(std::exchange(text->texture, nullptr));
}

Value Config::BuiltinLoadAssetAtPath(const std::string& assetType, const std::string& assetPath) {
    const std::string text = Assets::LoadText(assetPath);
    return assetType == "Bytes" ? Value(Bytes(text.begin(), text.end())) : Value(text);
}
} // namespace Game
