#pragma once
#include "engine/math/Vec.h"
#include "engine/reflect/Describe.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Game {
// Feature/ModelList.txt by Id
struct ItemModelInfo {
    int Id = 0;
    std::string ModelPath, ModelName;

    std::string GetPath() const { return ModelPath + ModelName; }
    DESCRIBE(ItemModelInfo, (), Id, ModelPath, ModelName, GetPath)
};

// Feature/GirlDefaultFeature.txt by Id
struct GirlDefaultFeature {
    int Id = 0, BodyModel = 0, HairModel = 0, HeadModel = 0, CloakModel = 0;
    DESCRIBE(GirlDefaultFeature, (), Id, BodyModel, HairModel, HeadModel, CloakModel)
};

// Feature/SocketInfo.txt by Id
struct ItemSocketInfo {
    int Id = 0;
    std::string SocketName1, SocketName2;
    DESCRIBE(ItemSocketInfo, (), Id, SocketName1, SocketName2)
};

// Feature/ExpressionPathList.txt by Id
struct ItemExpressionPathInfo {
    int Id = 0;
    std::string ExpressionPath1, ExpressionPath2, ExpressionPath3, ExpressionPath4, ExpressionPath5;
    std::string ExpressionPath6, ExpressionPath7, ExpressionPath8, ExpressionPath9, ExpressionPath10;
    std::string ExpressionPath11, ExpressionPath12, ExpressionPath13, ExpressionPath14, ExpressionPath15;
    std::string ExpressionPath16, ExpressionPath17, ExpressionPath18, ExpressionPath19, ExpressionPath20;
    std::string ExpressionPath201, ExpressionPath202, ExpressionPath203, ExpressionPath204;

    // Returns the picture for girl 1 to 20 or 201 to 204. Warns and returns an empty string if she has none.
    std::string GetExpressionPath(int girlIndex) const;

    DESCRIBE(ItemExpressionPathInfo, (), Id, ExpressionPath1, ExpressionPath2, ExpressionPath3, ExpressionPath4,
             ExpressionPath5, ExpressionPath6, ExpressionPath7, ExpressionPath8, ExpressionPath9, ExpressionPath10,
             ExpressionPath11, ExpressionPath12, ExpressionPath13, ExpressionPath14, ExpressionPath15, ExpressionPath16,
             ExpressionPath17, ExpressionPath18, ExpressionPath19, ExpressionPath20, ExpressionPath201,
             ExpressionPath202, ExpressionPath203, ExpressionPath204, GetExpressionPath)
};

// Feature/ExpressionList.txt by Id
struct ItemExpressionInfo {
    int Id = 0, Type = 0;
    std::vector<int> GirlIds;
    std::string ActionName;
    int ActionFrame = 0;
    bool IsNormalState = false, IsCover = false;
    std::vector<float> continueTime, faceTime1, faceTime2, faceTime3, mouthTime1, mouthTime2, mouthTime3;
    int FaceId1 = 0, FaceId2 = 0, FaceId3 = 0, MouthId1 = 0, MouthId2 = 0, MouthId3 = 0;
    std::string particle1, particle2, particle3;

    bool IsContainGirlId(int girlId) const;
    bool IsContainAnimation(std::string_view name) const;
    // Returns the picture of a face or mouth for this girl, or an empty string.
    std::string GetExpressionPath(int faceId, int girlIndex) const;

    // Each call draws new seconds from the range; -1 where there is none.
    float ContinueTime() const;
    float FaceTime1() const;
    float FaceTime2() const;
    float FaceTime3() const;
    float MouthTime1() const;
    float MouthTime2() const;
    float MouthTime3() const;

    DESCRIBE(ItemExpressionInfo, (), Id, Type, GirlIds, ActionName, ActionFrame, IsNormalState, IsCover, continueTime,
             faceTime1, faceTime2, faceTime3, mouthTime1, mouthTime2, mouthTime3, FaceId1, FaceId2, FaceId3, MouthId1,
             MouthId2, MouthId3, particle1, particle2, particle3, IsContainGirlId, IsContainAnimation,
             GetExpressionPath)
};

// Feature/GirlSkillExpression.txt by SkillID
struct GirlSkillExpression {
    int SkillID = 0;
    Engine::Vec3 GirlRotate;
    float CameraSmoothTime = 0;
    int CameraDarkenType = 0;
    float DelayShowCutInTime = 0, CameraFov = 0;
    std::string CamAnimPrefab;
    std::vector<std::string> SkillPropSocket, SkillProp;
    std::vector<float> SkillDestroyTime;
    bool PropTrack = false;
    std::string ImgPath;
    Engine::Vec3 ImgSize;
    Engine::Vec2 ImgPos;
    bool ImgOerturn = false;
    std::string FrameAnimName;
    Engine::Vec2 FramePos;
    Engine::Vec3 FrameSize;
    bool FrameOverturn = false;
    DESCRIBE(GirlSkillExpression, (), SkillID, GirlRotate, CameraSmoothTime, CameraDarkenType, DelayShowCutInTime,
             CameraFov, CamAnimPrefab, SkillPropSocket, SkillProp, SkillDestroyTime, PropTrack, ImgPath, ImgSize,
             ImgPos, ImgOerturn, FrameAnimName, FramePos, FrameSize, FrameOverturn)
};

// Feature/FightSkillExpression.txt by SkillID
struct FightSkillExpression {
    int SkillID = 0;
    std::vector<std::string> SkillPropSocket, SkillProp;
    std::vector<float> SkillSpawnTime, SkillDestroyTime;
    bool PropTrack = false;
    DESCRIBE(FightSkillExpression, (), SkillID, SkillPropSocket, SkillProp, SkillSpawnTime, SkillDestroyTime, PropTrack)
};

// Feature/AnimtorMixis.txt
struct AnimatorMixis {
    std::string StateName;
    int LayerIndex = 0, hashName = 0;
    DESCRIBE(AnimatorMixis, (), StateName, LayerIndex, hashName)
};

// Feature/AnimatorConfig.txt: the names of animator controllers, or patterns for them, by kind of pose.
struct AnimatorConfig {
    enum Kind { Weapon, WinLose, ExSkill, Skill, Cafe, Gacha };

    int AnimType = 0;
    std::string AnimPath;
    int WeaponType = 0;
    std::string WeaponName;
    DESCRIBE(AnimatorConfig, (), AnimType, AnimPath, WeaponType, WeaponName, IsCancelHairAnim, BodyAnim, CloakAnim)

    // The controllers of a pose. Hair and cloak have their own for each outfit, which scripts choose; perhaps none.
    static std::string BodyAnim(std::string_view name);
    static std::string HairAnim(std::string_view name, int girlId, std::optional<int> modelId);
    static std::string CloakAnim(std::string_view name, int girlId);
    static inline bool IsCancelHairAnim = false; // hair then never has one
};

// Feature/GirlTransformer.txt by Id
struct GirlTransformer {
    int Id = 0;
    std::string Face, Body, Hair;
    DESCRIBE(GirlTransformer, (), Id, Face, Body, Hair)
};

// Feature/ChangeMaterial.txt by Id
struct ChangeMaterial {
    int Id = 0;
    std::string Path;
    DESCRIBE(ChangeMaterial, (), Id, Path)
};

// Feature/SettlementModel.txt
struct SettlementModel {
    int GirlID = 0;
    std::string Model, Socket;
    float SpawnTime = 0, DestroyTime = 0;
    bool FollowMove = false;
    DESCRIBE(SettlementModel, (), GirlID, Model, Socket, SpawnTime, DestroyTime, FollowMove)
};
} // namespace Game
