#pragma once
#include "protocol/ProtoMessage.h"

// Houses: furniture, themes, rooms; the cafe in them, its visitors and entrusted tasks.
namespace gsproto {
// Where an object stands in the grid of the one that carries it.
struct objPose : ProtoMessage {
    MESSAGE(objPose)
    OPTIONAL(1, uint32, templateId)       // in a theme; a saved object may have its own id here
    OPTIONAL(2, uint32, parentTemplateId) // the carrier's object id, in spite of the name
    OPTIONAL(3, uint32, place)            // placement type
    OPTIONAL(4, uint32, posX)             // first cell
    OPTIONAL(5, uint32, posY)
    OPTIONAL(6, uint32, rotate) // degrees
};

// An object placed in a house.
struct furniture : ProtoMessage {
    MESSAGE(furniture)
    OPTIONAL(1, uint32, templateId) // its row in the configuration
    OPTIONAL(2, uint32, objId)
    OPTIONAL(3, uint32, parentId) // objId of what it stands on or in
    OPTIONAL(4, uint32, roomId)
    OPTIONAL(5, objPose, pose)
    OPTIONAL(6, uint32, status)
    OPTIONAL(7, bool, isNew) // new to the player
    OPTIONAL(8, uint32, bizcount)
};

// A set of placements that can be applied to a room.
struct decorationTheme : ProtoMessage {
    MESSAGE(decorationTheme)
    OPTIONAL(1, uint32, themeId)         // given by the server; unset for a theme to create
    OPTIONAL(2, uint32, templateThemeId) // 0: composed by the player, from `poses`
    OPTIONAL(3, string, name)
    REPEATED(4, objPose, poses)
    OPTIONAL(5, bool, newGenerate) // the server is to create it
    OPTIONAL(6, uint32, roomtype)
    OPTIONAL(7, uint64, createtime)
};

// A room, or an area of the cafe.
struct roomData : ProtoMessage {
    MESSAGE(roomData)
    OPTIONAL(1, uint32, roomId)
    REPEATED(2, uint32, girlIds) // who lives there
    OPTIONAL(3, uint32, friendGirlId)
    OPTIONAL(4, uint32, themeId)      // 0: matches no theme
    REPEATED(5, uint32, furnitureIds) // objects in this room: all, or in a save those that changed
};

struct CafePet : ProtoMessage {
    MESSAGE(CafePet)
    OPTIONAL(1, uint32, uid)
    OPTIONAL(2, uint32, templateid)
    OPTIONAL(3, uint32, exp)
    OPTIONAL(4, uint32, hot)
    OPTIONAL(5, string, name)
    OPTIONAL(6, uint32, birthday)
    OPTIONAL(7, uint32, meetday)
    OPTIONAL(8, uint32, hobby)
    OPTIONAL(9, uint32, iq)
    OPTIONAL(10, uint32, nature)
    OPTIONAL(11, uint32, gender)
    OPTIONAL(12, uint32, lv)
    OPTIONAL(13, uint32, ext1)
    OPTIONAL(14, uint32, ext2)
    OPTIONAL(15, uint32, ext3)
    OPTIONAL(16, uint32, ext4)
    OPTIONAL(17, uint32, ext5)
};

// A whole house.
struct HouseCache : ProtoMessage {
    MESSAGE(HouseCache)
    OPTIONAL(1, uint64, roleid)
    REPEATED(2, furniture, furnitureList)
    REPEATED(3, decorationTheme, themeList)
    REPEATED(4, roomData, roomList)
    REPEATED(5, CafePet, petList)
};

// 1048: asks for a role's house.
struct GetHouseInfoReq : ProtoMessage {
    MESSAGE(GetHouseInfoReq)
    REQUIRED(1, uint64, roleid)
};

struct EntrustLog : ProtoMessage {
    MESSAGE(EntrustLog)
    OPTIONAL(1, string, rolename)
    OPTIONAL(2, uint64, endtime)
};

struct VisitedInfo : ProtoMessage {
    MESSAGE(VisitedInfo)
    OPTIONAL(1, uint64, roleid)
    OPTIONAL(2, string, name)
    OPTIONAL(3, uint64, time)
    OPTIONAL(4, uint32, girlid)
    OPTIONAL(5, uint32, modelid)
    OPTIONAL(6, uint32, comfortscore)
};

struct EntrustTask : ProtoMessage {
    MESSAGE(EntrustTask)
    OPTIONAL(1, uint64, roleid)
    OPTIONAL(2, uint32, starttime)
    OPTIONAL(3, uint32, missionid)
};

// Who visited the player's house, and the tasks entrusted there.
struct VisitedData : ProtoMessage {
    MESSAGE(VisitedData)
    REPEATED(1, EntrustLog, entrustlog)
    OPTIONAL(2, uint32, entrustnum)
    OPTIONAL(3, uint32, entrusttime)
    REPEATED(4, VisitedInfo, visitedlist)
    REPEATED(5, EntrustTask, tasklist)
};

// 1049
struct GetHouseInfoRsp : ProtoMessage {
    MESSAGE(GetHouseInfoRsp)
    REQUIRED(1, uint64, roleid)
    REQUIRED(2, HouseCache, houseInfo)
    OPTIONAL(3, VisitedData, visitinfo)
};

// 1050: buys furniture.
struct AddFornituresReq : ProtoMessage {
    MESSAGE(AddFornituresReq)
    REQUIRED(1, uint64, roleid)
    REPEATED(2, uint32, templateIds) // one entry a piece
};

// 1051
struct AddFornituresRsp : ProtoMessage {
    MESSAGE(AddFornituresRsp)
    REQUIRED(1, uint64, roleid)
    REPEATED(2, furniture, newFurnitures)
};

// 1052: buys or creates a theme, with furniture for it.
struct AddDecorationThemeReq : ProtoMessage {
    MESSAGE(AddDecorationThemeReq)
    REQUIRED(1, uint64, roleid)
    REQUIRED(2, decorationTheme, theme)
    REPEATED(3, uint32, templateIds)
};

// 1053
struct AddDecorationThemeRsp : ProtoMessage {
    MESSAGE(AddDecorationThemeRsp)
    REQUIRED(1, uint64, roleid)
    REQUIRED(2, decorationTheme, newTheme)
    REPEATED(3, furniture, newFurnitures)
};

// 1054
struct DelDecorationThemeReq : ProtoMessage {
    MESSAGE(DelDecorationThemeReq)
    REQUIRED(1, uint64, roleid)
    OPTIONAL(2, uint32, themeId)
};

// 1055
struct DelDecorationThemeRsp : ProtoMessage {
    MESSAGE(DelDecorationThemeRsp)
    REQUIRED(1, uint64, roleid)
    OPTIONAL(2, uint32, themeId)
};

// 1056: saves what changed in a house.
struct UpdateHouseReq : ProtoMessage {
    MESSAGE(UpdateHouseReq)
    REQUIRED(1, uint64, roleid)
    REPEATED(2, roomData, rooms)
    REPEATED(3, furniture, furnitures)
    REPEATED(4, decorationTheme, themes)
};

// 1057: what the server stored.
struct UpdateHouseRsp : ProtoMessage {
    MESSAGE(UpdateHouseRsp)
    REQUIRED(1, uint64, roleid)
    REPEATED(2, roomData, newRooms)
    REPEATED(3, furniture, newFurnitures)
    REPEATED(4, decorationTheme, newThemes)
};

// Another player's cafe.
struct CafePb : ProtoMessage {
    struct girlswrap : ProtoMessage {
        MESSAGE(girlswrap)
        REPEATED(1, uint32, girls)
        REPEATED(2, uint32, modelid) // of the girl at the same place
    };

    struct CoffeePb : ProtoMessage {
        MESSAGE(CoffeePb)
        OPTIONAL(1, uint32, coffeetype)
        OPTIONAL(2, uint32, count)
    };

    struct GuestPb : ProtoMessage {
        MESSAGE(GuestPb)
        OPTIONAL(1, uint32, position) // the seat's guid
        OPTIONAL(2, uint32, coffeetype)
        OPTIONAL(3, uint32, customeridx) // 0: the seat is empty
        OPTIONAL(4, uint32, customertype)
        OPTIONAL(5, uint32, starttime) // server time in seconds
    };
    MESSAGE(CafePb)
    OPTIONAL(1, uint32, level)
    OPTIONAL(2, uint32, comfort)
    OPTIONAL(3, uint32, hot)
    OPTIONAL(4, uint32, nextidx)
    OPTIONAL(5, uint64, basetime) // server time in seconds, from which the queue's requests count
    OPTIONAL(6, uint64, touchtime)
    REPEATED(7, girlswrap, roomgirlslist) // cafe, rest room, dormitory
    REPEATED(8, CoffeePb, coffeelist)
    REPEATED(9, GuestPb, seatlist)
    REPEATED(10, GuestPb, customerqueue)
    OPTIONAL(11, uint32, fixedtime)
};

// A piece of music and the item that it belongs to.
struct ThemeMusic : ProtoMessage {
    MESSAGE(ThemeMusic)
    OPTIONAL(1, uint32, id)
    OPTIONAL(2, uint32, nG)
    OPTIONAL(3, uint32, nD)
    OPTIONAL(4, uint32, nP)
    OPTIONAL(5, uint32, nL)
};

// 1107: asks for another player's house and cafe.
struct OtherHouseInfoReq : ProtoMessage {
    MESSAGE(OtherHouseInfoReq)
    REQUIRED(1, uint64, roleid)
};

// 1108
struct OtherHouseInfoRsp : ProtoMessage {
    MESSAGE(OtherHouseInfoRsp)
    REQUIRED(1, uint64, roleid)
    OPTIONAL(2, string, rolename)
    OPTIONAL(3, HouseCache, houseinfo)
    OPTIONAL(4, CafePb, cafeinfo)
    OPTIONAL(5, uint32, entrusttime)
    OPTIONAL(6, ThemeMusic, musicinfo)
};

// 1109: asks for houses to visit.
struct HouseRandomListReq : ProtoMessage {
    MESSAGE(HouseRandomListReq)
};

// 1110
struct HouseRandomListRsp : ProtoMessage {
    MESSAGE(HouseRandomListRsp)
    REPEATED(1, uint64, rolelist) // whose houses they are
};
} // namespace gsproto
