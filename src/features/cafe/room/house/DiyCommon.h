/*
 * Plain records of rooms, furniture and materials, each with a DESCRIBE line that names its fields
 * for reflection; a new field has to be named there too. Lists hold shared pointers, so a copied
 * list still shares its records with the source.
 */
#pragma once
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <memory>
#include <vector>

namespace Game {
// Records that only the scripts use.
struct DiyCommon {
    struct DiyData {
        std::uint32_t objId = 0, parentId = 0, posX = 0, posY = 0, rotate = 0, roomId = 0;
        int templateId = 0;
        bool isNew = false;

        // The fields are plain values, so the clone shares nothing with its source.
        DiyData Clone() const { return *this; }

        DESCRIBE(DiyData, (), objId, parentId, posX, posY, rotate, roomId, templateId, isNew, Clone)
    };

    struct DiyRoom {
        std::uint32_t girlId = 0, roomId = 0, visite_type = 0, thumbsup_times = 0, visit_times = 0, votes_count = 0;
        std::uint32_t head_id = 0;
        DESCRIBE(DiyRoom, (), girlId, roomId, visite_type, thumbsup_times, visit_times, votes_count, head_id)
    };

    struct DiyMaterial {
        std::uint32_t id = 0, num = 0;
        DESCRIBE(DiyMaterial, (), id, num)
    };

    struct DiyObjComposite {
        std::uint32_t id = 0;
        std::vector<std::shared_ptr<DiyMaterial>> materials;
        std::uint32_t time = 0;
        DESCRIBE(DiyObjComposite, (), id, materials, time)
    };

    struct DiyList {
        std::vector<std::shared_ptr<DiyData>> objs;
        std::vector<std::shared_ptr<DiyRoom>> rooms;
        DESCRIBE(DiyList, (), objs, rooms)
    };

    struct NoticeDiyList {
        std::uint64_t roleId = 0;
        // Starts as an empty list, not null. A copied notice points to the same list until one of
        // them is given another.
        std::shared_ptr<DiyList> list = std::make_shared<DiyList>();
        DESCRIBE(NoticeDiyList, (), roleId, list)
    };

    struct PlayerDiyData {
        std::vector<std::shared_ptr<DiyObjComposite>> composites;
        DESCRIBE(PlayerDiyData, (), composites)
    };

    DESCRIBE(DiyCommon, ())
};
} // namespace Game
