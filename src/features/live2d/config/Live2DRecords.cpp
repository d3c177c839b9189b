#include "features/live2d/config/Live2DRecords.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/render/Texture.h"
#include "engine/text/Text.h"
#include "features/live2d/config/Live2DMotionCfg.h"
#include "features/live2d/effects/UIRenderTextureStyle.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/ContentNames.h"

REGISTER(Live2D::BaseEffect, Live2D::TextTexure, Live2D::Effets, Live2D::Replace, Live2D::CameraFake,
         Live2D::CameraBlur, Live2D::Harmonic, Live2D::ShaderEffect, Live2D::UIPos, Live2D::UIPos::Info,
         Live2D::L2DGyroscope, Live2D::LoopInfo, Live2D::IdleInfo, Live2D::GameInfo, Live2D::PunishInfo,
         Live2D::Game15_20Info, Live2D::Paopao, Live2D::LookAtCfg, Live2D::L2dMaterialEffect, Live2D::L2dCartoon,
         Live2D::L2dController, Live2D::L2dMouth, Live2D::L2dAudioRandom, Live2D::L2dMotionVoice, Live2D::L2dCardAdp,
         Live2D::L2DCloth)
REGISTER_AS(Game::UI_VoiceBubbleVoiceBuddleOffSetT, "Game.UI_VoiceBubble.VoiceBuddleOffSetT")

// What the tables name.
namespace {
using Game::ContentNames, Game::ContentTable, Game::Names;

constexpr std::string_view EachNumber = R"((\d+))";
constexpr std::string_view EachMotion = R"(([a-zA-Z]\w*))";
constexpr Names Clip = Names::State("Resources/Live2D/*.controller");
constexpr Names Motions = Names::Row("Live2D/motions.txt", "Name");
constexpr Names Sequence = Names::Row("Live2D/sequence.txt", "key").As("{0}_normal");
constexpr Names Parameter = Names::Part("Resources/Live2D/*.live2d");

const ContentNames motions("Setting/Live2D/motions.txt",
                           {{"Motion", Clip},
                            {"GirlId", Names::Girl},
                            {"Sound", Names::SoundEvent, R"((Play_\w+))"},
                            {"EffectIds", Names::Row("Live2D/effects.txt"), EachNumber},
                            {"Texts", Names::Row("Live2D/texts.txt"), EachNumber},
                            {"ReplaceIds", Names::Row("Live2D/replace.txt"), EachNumber},
                            {"FakeIds", Names::Row("Live2D/fake.txt"), EachNumber},
                            {"BlurIds", Names::Row("Live2D/blur.txt"), EachNumber},
                            {"ShaderEffectIds", Names::Row("Live2D/shader_effect.txt"), EachNumber}});
const ContentNames effects("Setting/Live2D/effects.txt",
                           {{"Path", Names::Prefab}, {"Socket", Names::Part("Resources/Live2D/*.live2d")}});
const ContentTable bubbles("Live2D/l2dVoiceBubble.txt", &Engine::TypeOf<Game::UI_VoiceBubbleVoiceBuddleOffSetT>);
const ContentNames floating("Setting/Live2D/paopao_effect.txt",
                            {{"GirlId", Names::Girl},
                             {"Effects", Names::Prefab, R"(\[([^,\]]+),)", /*isNeeded=*/true}});
const ContentNames forfeits("Setting/Live2D/game/punish.txt", {{"Name", Names::Text()}, {"Motion", Motions}});
const ContentNames fingerGame("Setting/Live2D/game/15_20.txt",
                              {{"GirlId", Names::Girl, "", /*isNeeded=*/true},
                               {"Number0", Motions},
                               {"Number5", Motions},
                               {"Number10", Motions},
                               {"GirlWinSequence", Sequence},
                               {"PlayerWinSequence", Sequence},
                               {"DrawSequence", Sequence},
                               {"Punish1", Names::Row("Live2D/game/punish.txt"), EachNumber},
                               {"Punish2", Names::Row("Live2D/game/punish.txt"), EachNumber},
                               {"Punish3", Names::Row("Live2D/game/punish.txt"), EachNumber},
                               {"Punish4", Names::Row("Live2D/game/punish.txt"), EachNumber},
                               {"Punish5", Names::Row("Live2D/game/punish.txt"), EachNumber}});
const ContentNames bodyEffects("Setting/Live2D/bodyeffect.txt",
                               {{"GirlId", Names::Girl},
                                {"Material", Names::File("Resources/Materials/Live2D/{0}")},
                                {"MaterialMask", Names::File("Resources/Materials/Live2D/{0}")}});
const ContentNames cloth("Setting/Live2D/Cloth.txt",
                         {{"girlId", Names::Girl},
                          {"ClothMesh", Names::Part("Resources/Live2D/*.live2d"), "", /*isNeeded=*/true}});
const ContentNames texts("Setting/Live2D/texts.txt", {{"Msg", Names::Text()}});
const ContentNames shaderEffects("Setting/Live2D/shader_effect.txt", {{"ShaderPath", Names::File("{0}")}});
const ContentNames comics("Setting/Live2D/cartoon.txt", {{"GirlID", Names::Girl}, {"Motion", Clip}});
const ContentNames motionVoices("Setting/Audio/voice_live2d.txt", {{"Motion", Clip}});
const ContentNames sequences("Setting/Live2D/sequence.txt", {{"action1", Motions, EachMotion},
                                                             {"action2", Motions, EachMotion},
                                                             {"action3", Motions, EachMotion},
                                                             {"action4", Motions, EachMotion},
                                                             {"action5", Motions, EachMotion},
                                                             {"action6", Motions, EachMotion}});
const ContentNames touches("Setting/Live2D/action.txt",
                           {{"[1,3]", Sequence, EachMotion}, {"[4,99]", Sequence, EachMotion}});
const ContentNames bubblePlaces("Setting/Live2D/l2dVoiceBubble.txt", {{"GirlIndex", Names::Girl}});
const ContentNames places("Setting/Live2D/ui_pos.txt", {{"girlId", Names::Girl, "", /*isNeeded=*/true}});
const ContentNames mouths("Setting/Live2D/mouth.txt",
                          {{"GirlId", Names::Girl, "", /*isNeeded=*/true}, {"Param", Parameter}});
const ContentNames harmonics("Setting/Live2D/harmonic.txt", {{"GirlId", Names::Girl}, {"Param", Parameter}});
const ContentNames looks("Setting/Live2D/look_at.txt", {{"GirlId", Names::Girl}, {"Parameter", Parameter}});
const ContentNames tilting("Setting/Live2D/l2dGyroscope.txt",
                           {{"Name", Names::File("Resources/Prefabs/Live2DCard/{0}")},
                            {"Path", Names::Part("Resources/Prefabs/Live2DCard/*.prefab"), R"(([^/]+)$)"}});
} // namespace

using namespace Engine;

namespace Live2D {
void BaseEffect::SetTotalFrame(float value) {
    if (value == 0 || init) return;
    init = true;
    BeginTime = static_cast<float>(MotionCfg::FloatToFrame(BeginTime)) / value;
    EndTime = static_cast<float>(MotionCfg::FloatToFrame(EndTime)) / value;
}

std::shared_ptr<Game::UIRenderTextureStyle> TextTexure::GetStyle(Game::UIRenderTextureType type, int sizeX, int sizeY) {
    if (style) return style;
    style = std::make_shared<Game::UIRenderTextureStyle>();
    style->type = type;
    style->sizeX = sizeX;
    style->sizeY = sizeY;
    style->offset = Offset;
    style->fontSize = FontSize;
    style->lineSpacing = LineSpacing;
    style->sizeDelta = SizeDelta;
    style->content = Game::Localization::Get(Msg);
    return style;
}

void UIPos::AddInfo(const std::string& name, std::string_view text) {
    const auto parts = Text::Pieces(text, ";");
    if (parts.size() < 2) return;
    const auto place = Text::Pieces(parts[1], ",");
    if (place.size() < 2) throw Error("a place is written \"x,y\"");
    infos[name] = std::make_shared<Info>(
        Info{Text::To<float>(parts[0]), {Text::To<float>(place[0]), Text::To<float>(place[1]), 1}});
}

int GameInfo::DoRandom() const {
    const int drawn = Random::Int(0, 100);
    if (drawn < GirlRate) return -1;
    return drawn < GirlRate + PlayerRate ? 1 : 0;
}

std::string PunishInfo::GetName() const { return Game::Localization::Get(Name); }
} // namespace Live2D
