/*
 * Plain records for the level auto-run, one type per kind of table row, plus a shared base for the
 * squad that a row asks for. The three group types inherit cards, weapons and levels from that
 * base and add what identifies their level, so code that builds a squad can take any of them as a
 * Group. Every type describes its fields for reflection, under the same names as the members.
 */
#pragma once
#include "engine/reflect/Describe.h"
#include <string>
#include <vector>

namespace Game {
// The tables of the level auto-run. An item is four numbers: genre, detail, particular and level.
struct AutoTestData {
    // The squad for a level.
    struct Group {
        int Difficult = 0;
        int Level = 0; // of each card and weapon
        // Holds one item as the four numbers named above, like the other card and weapon lists
        // here.
        std::vector<int> Card1;
        std::vector<int> Weapon1;
        std::vector<int> Card2;
        std::vector<int> Weapon2;
        std::vector<int> Card3;
        std::vector<int> Weapon3;

        // Makes the base polymorphic, so a derived row can be deleted through a Group pointer and
        // recognised with dynamic_cast.
        virtual ~Group() = default;

        // Return nothing for a slot that isn't 0, 1 or 2.
        std::vector<int> GetCardByindex(int idx) const;
        std::vector<int> GetWeaponByindex(int idx) const;

        DESCRIBE(Group, (), Difficult, Level, Card1, Weapon1, Card2, Weapon2, Card3, Weapon3, GetCardByindex,
                 GetWeaponByindex)
    };

    // AutoTest/TestGroup.txt
    struct CardGroup : Group {
        int Chapter = 0;
        int Index = 0;

        DESCRIBE(CardGroup, (Group), Chapter, Index)
    };

    // AutoTest/ActivitiesGroup.txt
    struct ActivityGroup : Group {
        int ActivityID = 0;
        std::string ActivityName;
        int ActivityType = 0;

        DESCRIBE(ActivityGroup, (Group), ActivityID, ActivityName, ActivityType)
    };

    // AutoTest/SmallTowerGroup.txt
    struct SmallTowerGroup : Group {
        int Id = 0;
        int LevelId = 0;
        int LevelType = 0;
        std::string ActivityName;

        DESCRIBE(SmallTowerGroup, (Group), Id, LevelId, LevelType, ActivityName)
    };

    struct ActivityCategory {
        int ActID = 0;
        std::string ActName;

        DESCRIBE(ActivityCategory, (), ActID, ActName)
    };

    // Activities/Events/Events.txt
    struct ActivityLevelInfo {
        int EventId = 0;
        int EventTypeId = 0;
        int Diff = 0;
        int MapID = 0;

        // Gives the map under the same name as STowerLevelInfo does, though the fields are spelled
        // MapID and MapId. Callers can read either kind of level alike.
        int nMapID() const { return MapID; }

        DESCRIBE_CLASS(ActivityLevelInfo, ()) {
            MEMBERS(ActivityLevelInfo, EventId, EventTypeId, Diff, MapID)
            d.Property("nMapID", &ActivityLevelInfo::nMapID);
        }
    };

    // Activities/SmallTower/SmallTower/SmallTowerLevel.txt
    struct STowerLevelInfo {
        int Id = 0;
        int LevelId = 0;
        int LevelType = 0;
        int Diff = 0;
        std::string PreName;
        int MapId = 0;

        // A second name for Id, read-only for reflection because the property has no setter.
        int TowerId() const { return Id; }

        int nMapID() const { return MapId; }

        DESCRIBE_CLASS(STowerLevelInfo, ()) {
            MEMBERS(STowerLevelInfo, Id, LevelId, LevelType, Diff, PreName, MapId)
            d.Property("TowerId", &STowerLevelInfo::TowerId);
            d.Property("nMapID", &STowerLevelInfo::nMapID);
        }
    };
};
} // namespace Game
