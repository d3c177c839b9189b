#pragma once
#include "engine/reflect/Describe.h"
#include <memory>
#include <string>
#include <vector>

namespace gsproto {
struct decorationTheme;
struct objPose;
} // namespace gsproto

namespace Game {
class DiyObjData;

// A theme as the scripts see it.
struct RoomThemeData {
    struct ObjPose {
        int templateId = 0, parentTemplateId = 0, place = 0, posX = 0, posY = 0, rotate = 0;
        DESCRIBE(ObjPose, (), templateId, parentTemplateId, place, posX, posY, rotate)
    };

    int themeId = 0, templateThemeId = 0;
    std::string name;
    std::string icon; // of its first piece
    std::vector<std::shared_ptr<ObjPose>> poses;
    bool newGenerate = false;

    RoomThemeData() = default;
    explicit RoomThemeData(const gsproto::decorationTheme& theme);

    // Returns how a piece stands, as themes say it: by its kind, not by its id.
    static std::shared_ptr<gsproto::objPose> PoseOf(const DiyObjData& piece);

    DESCRIBE(RoomThemeData, (), themeId, templateThemeId, name, icon, poses, newGenerate)
};
} // namespace Game
