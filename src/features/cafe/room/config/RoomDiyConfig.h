#pragma once
#include "core/SVector2.h"
#include "engine/containers/OrderedMap.h"
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Game {
// RoomDiy/DiyObjs by Index: a kind of piece that can stand in a girl's room.
struct DiyObjCfg {
    int Index = 0;    // also the id of the built-in piece of this kind
    std::string Name; // GetName is the text "item.NAME", GetDesc that of "item.NAME.desc"
    int Level = 1;
    std::string Icon;
    int Type = 0;
    int Score = 0, ActivityScore = 0;
    int MaxCount = 0;    // pieces of its type in one room; 0 or less for any number
    int DefaultShow = 0; // the built-in piece that it stands in for
    int ParentId = 0;    // what a built-in piece stands on
    std::string Flag;
    std::string Prefab;       // of a fixed part: its object in the scene; without ".prefab", another scene
    Engine::Vec2 Size;        // cells
    std::vector<int> DicArea; // the types on which it can stand
    Engine::Vec2 InnerSize;   // of the grid that it offers, in cells
    Engine::Vec3 InnerOffset; // … from the piece
    Engine::Vec3 GridOffset;  // the same for a fixed part

    std::string GetName() const;
    std::string GetDesc() const;

    DESCRIBE(DiyObjCfg, (), Index, Name, Level, Icon, Type, Score, ActivityScore, MaxCount, DefaultShow, ParentId, Flag,
             Prefab, Size, DicArea, InnerSize, InnerOffset, GridOffset, GetName, GetDesc)
};

// A theme that can be bought. The scripts make and read these.
struct DiyThemeCfg {
    int Index = 0;
    std::string Name, Icon;

    std::string GetName() const;
    std::string GetDesc() const;

    DESCRIBE(DiyThemeCfg, (), Index, Name, Icon, GetName, GetDesc)
};

struct DiyActionAnimator {
    std::string name;
    float loops = 1;
};

// RoomDiy/DiyActions by Id: something that a girl does in her room.
struct DiyGirlActionCfg {
    int Id = 0;
    std::string PreAnimation, Animator, PostAnimation;
    int ObjIndex = 0;                // the kind of piece that it needs; below 1 for none
    std::vector<int> Girls;          // -1 is any girl
    std::vector<std::string> Points; // of the piece; in a group action there is one for each girl
    int Weight = 0;                  // in the random choice
    int Rotate = 0;                  // degrees from the way the piece looks
    int CD = 0;                      // seconds until anybody can do it again
    int TriggerType = 0;             // 0 for one girl, else for a group

    bool HasGirl(int id) const;

    // Reads `Animator`: "[sit,2];[drink]" is to sit for two passes and to drink for one.
    std::vector<DiyActionAnimator> Animations() const;

    DESCRIBE(DiyGirlActionCfg, (), Id, PreAnimation, Animator, PostAnimation, ObjIndex, Girls, Points, Weight, Rotate,
             CD, TriggerType, HasGirl)
};

// RoomDiy/DiyActionParticles by Index: an effect that goes with some animations.
struct DiyGirlActionParticleCfg {
    int Index = 0;
    std::vector<std::string> Actions; // animations
    std::string Path;
    std::string Socket; // a bone
    Engine::Vec3 Scale, Rotate, Position;
    std::vector<float> ShowTime; // from and to, as shares of a pass; otherwise it always shows

    DESCRIBE(DiyGirlActionParticleCfg, (), Index, Actions, Path, Socket, Scale, Rotate, Position, ShowTime)
};

// The materials of a kind of grid, and of a piece that may or may not stand there.
struct RoomDiyGridMat {
    std::vector<std::string> WhitePath, GreenPath, RedPath;
    DESCRIBE(RoomDiyGridMat, (), WhitePath, GreenPath, RedPath)
};

// How high the camera stands and looks. The higher it looks, the lower it stands.
struct RoomDiyCameraPosCfg {
    float LookY = 0;                            // at first
    std::vector<float> StandRangeY, LookRangeY; // lowest and highest
    DESCRIBE(RoomDiyCameraPosCfg, (), LookY, StandRangeY, LookRangeY)
};

// The file RoomDiy/DiyConfig.json. Built-in pieces are told by their ids, others by their type.
struct RoomDiyConfig {
    template <class Value>
    using Map = Engine::OrderedMap<std::string, Value>;
    using CellRanges = std::vector<std::vector<int>>; // xMin, yMin, xMax, yMax

    std::vector<int> DiyTree;        // the house, which is 1, and its floor and walls
    std::vector<int> DefaultObjList; // stand in a room until the player replaces them
    std::uint32_t FloorId = 0;       // the floor's id and type
    int OutdoorType = 0;
    std::uint32_t MaxDefaultObjId = 0; // higher ids are those of the player's pieces
    std::uint32_t MaxDefaultType = 0;  // pieces of lower types can't be moved
    float ObjMoveSpeed = 0, MinMoveDistance = 0;
    std::vector<float> GridStep; // the size of a cell in metres
    float GridOffsetY = 0, GridOffsetFloorY = 0;
    float DefaultCameraAngle = 0;
    std::vector<float> CameraEllipseParams; // half axes of the camera's way
    std::vector<int> WallList;
    std::vector<float> WallStep;
    int CarpetType = 0;
    Map<CellRanges> DicBlocks;                              // where nothing can stand, by the id of the surface
    Map<std::shared_ptr<RoomDiyGridMat>> DicGridMat;        // "normal", "wall"
    Map<std::shared_ptr<RoomDiyCameraPosCfg>> DicCameraCfg; // "normal", "up"

    static constexpr SVector2 _up{0, 1}, _down{0, -1}, _left{-1, 0}, _right{1, 0};

    Engine::Vec2 GetGridStep() const;
    Engine::Vec2 GetWallStep() const;
    CellRanges GetBlockList(std::uint32_t id) const;
    // Returns the step towards "up", "down", "left" or "right"; any other text is an error.
    static SVector2 GetInteractiveSize(const std::string& type);
    // Returns no paths for an unknown style.
    RoomDiyGridMat GridMat(const std::string& style) const;

    DESCRIBE(RoomDiyConfig, (), DiyTree, DefaultObjList, FloorId, OutdoorType, MaxDefaultObjId, MaxDefaultType,
             ObjMoveSpeed, MinMoveDistance, GridStep, GridOffsetY, GridOffsetFloorY, DefaultCameraAngle,
             CameraEllipseParams, WallList, WallStep, CarpetType, DicBlocks, DicGridMat, DicCameraCfg, GetGridStep,
             GetWallStep, GetBlockList, GetInteractiveSize)
};

// All of it as it was read. What is missing is logged, and then empty.
class RoomDiyTables {
  public:
    template <class Row>
    using Table = Engine::OrderedMap<int, std::shared_ptr<Row>>;

    void Load();
    static std::shared_ptr<RoomDiyConfig> LoadConfig();

    Table<DiyObjCfg> objects;
    Table<DiyGirlActionCfg> actions;
    Table<DiyGirlActionParticleCfg> particles;
    std::shared_ptr<RoomDiyConfig> config;
};
} // namespace Game
