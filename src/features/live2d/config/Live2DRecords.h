#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/math/Vec.h"
#include "engine/reflect/Describe.h"
#include "game/config/records/Types.h"
#include <memory>
#include <string>
#include <vector>

namespace Engine {
class Texture;
}

namespace Game {
struct UIRenderTextureStyle;
enum class UIRenderTextureType : int;
} // namespace Game

// The rows of the tables below Setting/Live2D. Those of motions, actions and sequences have headers of their own.
namespace Live2D {
// The part of a motion in which an effect acts. The table's times are seconds and frames (MotionCfg::FloatToFrame); the
// first motion that uses the row turns them into shares of its length.
struct BaseEffect {
    float BeginTime = 0;
    float EndTime = 0;
    bool init = false; // the times are shares

    void SetTotalFrame(float value);

    bool Holds(float time) const { return BeginTime <= time && time <= EndTime; }

    DESCRIBE(BaseEffect, (), BeginTime, EndTime, SetTotalFrame)
};

// Returns the first row whose part of the motion holds the time, or null.
template <class Row>
std::shared_ptr<Row> FirstAt(const std::vector<std::shared_ptr<Row>>& rows, float time) {
    for (const std::shared_ptr<Row>& row : rows)
        if (row->Holds(time)) return row;
    return nullptr;
}

// Live2D/texts.txt by Id: a text that is written on the model during a motion.
struct TextTexure : BaseEffect {
    int Id = 0;
    std::string Msg;
    int FontSize = 0;
    float LineSpacing = 0;
    Engine::Vec2 Offset, SizeDelta;
    int TextureIdx = 0;
    std::shared_ptr<Game::UIRenderTextureStyle> style;
    Engine::Ref<Engine::Texture> texture; // the written text, once it has been made

    // Made by the first call; later ones return the same, whatever they ask for.
    std::shared_ptr<Game::UIRenderTextureStyle> GetStyle(Game::UIRenderTextureType type, int sizeX, int sizeY);

    DESCRIBE_CLASS(TextTexure, (BaseEffect)) {
        MEMBERS(TextTexure, Id, Msg, FontSize, LineSpacing, Offset, SizeDelta, TextureIdx, GetStyle)
        d.Member("texture", &TextTexure::texture, Engine::NotSaved);
    }
};

// Live2D/effects.txt by Id
struct Effets : BaseEffect {
    int Id = 0;
    Engine::Vec3 Position;
    std::string Socket, Path;
    int Layer = 0;
    float DisappearTime = 0;
    int ResetScale = 0;
    DESCRIBE(Effets, (BaseEffect), Id, Position, Socket, Path, Layer, DisappearTime, ResetScale)
};

// Live2D/replace.txt by Id
struct Replace : BaseEffect {
    int Id = 0, OriginalId = 0, DestId = 0, Reset = 0;
    DESCRIBE(Replace, (BaseEffect), Id, OriginalId, DestId, Reset)
};

// Live2D/fake.txt by Id
struct CameraFake : BaseEffect {
    int Id = 0, SampleNum = 0;
    float Offset = 0, DisScale = 0;
    DESCRIBE(CameraFake, (BaseEffect), Id, SampleNum, Offset, DisScale)
};

// Live2D/blur.txt by Id
struct CameraBlur : BaseEffect {
    int Id = 0;
    float BeginBlurSize = 0, EndBlurSize = 0, AllChangeTime = 0;
    DESCRIBE(CameraBlur, (BaseEffect), Id, BeginBlurSize, EndBlurSize, AllChangeTime)
};

// Live2D/harmonic.txt
struct Harmonic : BaseEffect {
    int GirlId = 0, SuitId = 0;
    std::string Param;
    CubismHarmonicMotionDirection Direction{};
    float NormalizedOrigin = 0, NormalizedRange = 0, Duration = 0;
    DESCRIBE(Harmonic, (BaseEffect), GirlId, SuitId, Param, Direction, NormalizedOrigin, NormalizedRange, Duration)
};

// Live2D/shader_effect.txt
struct ShaderEffect : BaseEffect {
    int Id = 0;
    std::string ShaderPath;
    int HideAfter = 0;
    std::vector<std::string> PSDs;
    DESCRIBE(ShaderEffect, (BaseEffect), Id, ShaderPath, HideAfter, PSDs)
};

// Live2D/ui_pos.txt: where a girl stands in each screen. Each column but the first two is a screen.
struct UIPos {
    struct Info {
        float scale = 9.5f;
        Engine::Vec3 offset = {0, 0, 1}; // from the centre, in a frame of 1280 by 720
        DESCRIBE(Info, (), scale, offset)
    };

    int girlId = 0, suitId = 0;
    Engine::OrderedMap<std::string, std::shared_ptr<Info>> infos;

    // Reads "9.5;-120,30": the scale, then x and y. A cell without ";" adds nothing.
    void AddInfo(const std::string& name, std::string_view text);

    DESCRIBE(UIPos, (), girlId, suitId, infos, AddInfo)
};

// Live2D/l2dGyroscope.txt
struct L2DGyroscope {
    std::string Name, Path;
    float Offset = 0;
    DESCRIBE(L2DGyroscope, (), Name, Path, Offset)
};

// "Live2D" of config.txt: the idle loop of some hours.
struct LoopInfo {
    int beginHour = 0, endHour = 0;
    std::string loopName;
    DESCRIBE(LoopInfo, (), beginHour, endHour, loopName)
};

struct IdleInfo {
    float time = 0;
    int weight = 0;
    int audio = 0; // an emPlayerAudioState
    DESCRIBE(IdleInfo, (), time, weight, audio)
};

// Live2D/game/game.txt: how often the finger game ends in which way, in percent.
struct GameInfo {
    int Type = 0, Win = 0, GirlRate = 0, PlayerRate = 0;

    int DoRandom() const; // -1: the girl wins, 1: the player does, 0: nobody

    DESCRIBE(GameInfo, (), Type, Win, GirlRate, PlayerRate, DoRandom)
};

// Live2D/game/punish.txt by Id
struct PunishInfo {
    int Id = 0;
    std::string Name, Motion;

    std::string GetName() const; // in the player's language

    DESCRIBE(PunishInfo, (), Id, Name, Motion, GetName)
};

// Live2D/game/15_20.txt
struct Game15_20Info {
    int GirlId = 0, SuitId = 0;
    std::string Number0, Number5, Number10, GirlWinSequence, PlayerWinSequence, DrawSequence;
    std::vector<int> Punish1, Punish2, Punish3, Punish4, Punish5;
    DESCRIBE(Game15_20Info, (), GirlId, SuitId, Number0, Number5, Number10, GirlWinSequence, PlayerWinSequence,
             DrawSequence, Punish1, Punish2, Punish3, Punish4, Punish5)
};

// Live2D/paopao_effect.txt: bubbles that a girl shows in turn.
struct Paopao {
    int GirlId = 0, Type = 0;
    float DeltaTime = 0;                           // seconds between two of them
    Engine::OrderedMap<std::string, float> Effect; // seconds by the effect's path
    Engine::Vec3 Position;
    int Layer = 0;
    DESCRIBE(Paopao, (), GirlId, Type, DeltaTime, Effect, Position, Layer)
};

// Live2D/look_at.txt
struct LookAtCfg {
    int GirlId = 0, SuitId = 0;
    std::string Parameter;
    std::vector<float> DragLimit;
    int Dir = 1;
    std::vector<float> Range;
    std::string Motion;
    DESCRIBE(LookAtCfg, (), GirlId, SuitId, Parameter, DragLimit, Dir, Range, Motion)
};

// Live2D/bodyeffect.txt
struct L2dMaterialEffect {
    int Id = 0, GirlId = 0, SuitId = 0;
    std::string Material, MaterialMask;
    std::vector<std::string> PSDs;
    DESCRIBE(L2dMaterialEffect, (), Id, GirlId, SuitId, Material, MaterialMask, PSDs)
};

// Live2D/cartoon.txt: motions of comics during which the mouth doesn't move by itself.
struct L2dCartoon {
    int GirlID = 0;
    std::string Motion;
    bool DisableAutoMouth = false;
    DESCRIBE(L2dCartoon, (), GirlID, Motion, DisableAutoMouth)
};

// Live2D/controller.json: which comics have an animator of their own for a girl and suit.
struct L2dController {
    std::vector<std::string> controList;
    DESCRIBE(L2dController, (), controList)
};

// Live2D/mouth.txt: what opens a girl's mouth.
struct L2dMouth {
    float SuitId = 0; // 0 for every suit
    std::string Param;
    float Default = 0;
    bool isMouthOpen = false;
    std::vector<float> Range; // closed and open
    DESCRIBE(L2dMouth, (), SuitId, Param, Default, isMouthOpen, Range)
};

struct L2dAudioRandom {
    int weight = 0;
    int audio = 0; // an emPlayerAudioState
    DESCRIBE(L2dAudioRandom, (), weight, audio)
};

// Audio/voice_live2d.txt by Motion
struct L2dMotionVoice {
    std::string Motion, VoiceId;
    bool isPlayed = false;
    DESCRIBE(L2dMotionVoice, (), Motion, VoiceId, isPlayed)
};

// Live2D/ui_l2dcard_adapter.txt by Id
struct L2dCardAdp {
    int Id = 0, Width = 0, Height = 0;
    float BgScale = 0, L2dScale = 0;

    float GetWHScale() const { return static_cast<float>(Width) / static_cast<float>(Height); }

    DESCRIBE(L2dCardAdp, (), Id, Width, Height, BgScale, L2dScale, GetWHScale)
};

// Live2D/Cloth.txt by ClothMat
struct L2DCloth {
    int girlId = 0, suitId = 0;
    std::string ClothMat, ClothMesh;
    DESCRIBE(L2DCloth, (), girlId, suitId, ClothMat, ClothMesh)
};
} // namespace Live2D

namespace Game {
// Live2D/l2dVoiceBubble.txt
struct UI_VoiceBubbleVoiceBuddleOffSetT {
    int GirlIndex = 0, DressIndex = 0;
    float OffsetX = 0, OffsetY = 0;
    std::vector<int> MapId;
    DESCRIBE(UI_VoiceBubbleVoiceBuddleOffSetT, (), GirlIndex, DressIndex, OffsetX, OffsetY, MapId)
};
} // namespace Game
