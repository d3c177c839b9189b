#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/math/Vec.h"
#include "engine/reflect/Describe.h"
#include "game/config/records/Types.h"
#include <memory>
#include <string>
#include <vector>

namespace Live2D {
// What the timed effects share.
struct BaseEffect {
    float BeginTime = 0, EndTime = 0;
    DESCRIBE(BaseEffect, (), BeginTime, EndTime)
};

// Live2D/texts.txt by Id
struct TextTexure : BaseEffect {
    int Id = 0;
    std::string Msg;
    int FontSize = 0;
    float LineSpacing = 0;
    Engine::Vec2 Offset, SizeDelta;
    int TextureIdx = 0;
    DESCRIBE(TextTexure, (BaseEffect), Id, Msg, FontSize, LineSpacing, Offset, SizeDelta, TextureIdx)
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

// Live2D/l2dGyroscope.txt
struct L2DGyroscope {
    std::string Name, Path;
    float Offset = 0;
    DESCRIBE(L2DGyroscope, (), Name, Path, Offset)
};

// Live2D/game/game.txt
struct GameInfo {
    int Type = 0, Win = 0, GirlRate = 0, PlayerRate = 0;
    DESCRIBE(GameInfo, (), Type, Win, GirlRate, PlayerRate)
};

// Live2D/game/punish.txt by Id
struct PunishInfo {
    int Id = 0;
    std::string Name, Motion;
    DESCRIBE(PunishInfo, (), Id, Name, Motion)
};

// Live2D/game/15_20.txt
struct Game15_20Info {
    int GirlId = 0, SuitId = 0;
    std::string Number0, Number5, Number10, GirlWinSequence, PlayerWinSequence, DrawSequence;
    std::vector<int> Punish1, Punish2, Punish3, Punish4, Punish5;
    DESCRIBE(Game15_20Info, (), GirlId, SuitId, Number0, Number5, Number10, GirlWinSequence, PlayerWinSequence,
             DrawSequence, Punish1, Punish2, Punish3, Punish4, Punish5)
};

struct Paopao {
    int GirlId = 0, Type = 0;
    float DeltaTime = 0;
    Engine::OrderedMap<std::string, float> Effect;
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

// Live2D/cartoon.txt
struct L2dCartoon {
    int GirlID = 0;
    std::string Motion;
    bool DisableAutoMouth = false;
    DESCRIBE(L2dCartoon, (), GirlID, Motion, DisableAutoMouth)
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
    DESCRIBE(L2dCardAdp, (), Id, Width, Height, BgScale, L2dScale)
};

// Live2D/Cloth.txt by ClothMat
struct L2DCloth {
    int girlId = 0, suitId = 0;
    std::string ClothMat, ClothMesh;
    DESCRIBE(L2DCloth, (), girlId, suitId, ClothMat, ClothMesh)
};
} // namespace Live2D

namespace Game {
struct Live2DPaopaoEffectPaopaoEffet : Live2D::Effets {
    std::shared_ptr<Live2D::Paopao> Cfg;
    int Index = 0;
    float HideTime = 0, NextShowTime = 0;
    DESCRIBE(Live2DPaopaoEffectPaopaoEffet, (Live2D::Effets), Cfg, Index, HideTime, NextShowTime)
};

// Live2D/l2dVoiceBubble.txt
struct UI_VoiceBubbleVoiceBuddleOffSetT {
    int GirlIndex = 0, DressIndex = 0;
    float OffsetX = 0, OffsetY = 0;
    std::vector<int> MapId;
    DESCRIBE(UI_VoiceBubbleVoiceBuddleOffSetT, (), GirlIndex, DressIndex, OffsetX, OffsetY, MapId)
};
} // namespace Game
