#pragma once
#include "engine/Object.h"
#include "engine/reflect/Describe.h"
#include <array>
#include <memory>
#include <string>
#include <vector>

namespace Game {
// Gacha/GachaCatRate.txt by Rarity
struct GachaCatRate {
    int Rarity = 0, OneSeed = 0, TwoSeed = 0, ThreeSeed = 0, NoneSeed = 0;
    DESCRIBE(GachaCatRate, (), Rarity, OneSeed, TwoSeed, ThreeSeed, NoneSeed)
};

struct GachaDataDefCardStarSeed {
    int ID = 0;
    std::vector<std::vector<int>> _1StarCardSeed, _2StarCardSeed, _3StarCardSeed, _4StarCardSeed;
    DESCRIBE(GachaDataDefCardStarSeed, (), ID, _1StarCardSeed, _2StarCardSeed, _3StarCardSeed, _4StarCardSeed)
};

struct GachaDataDefHedgeCardSeed {
    int ID = 0;
    std::string _3StarCardSeed, _4StarCardSeed, HedgePool;
    DESCRIBE(GachaDataDefHedgeCardSeed, (), ID, _3StarCardSeed, _4StarCardSeed, HedgePool)
};

struct GachaDataDefCard {
    int ID = 0;
    std::string GDPLN, Nul;
    int Rate = 0, IsPreview = 0;
    std::string CardTexture, Story;
    int UpFlag = 0, Sort = 0, Rarity = 0;
    DESCRIBE(GachaDataDefCard, (), ID, GDPLN, Nul, Rate, IsPreview, CardTexture, Story, UpFlag, Sort, Rarity)
};

// A pool from which cards or weapons are drawn. Scripts load and read these tables.
struct GachaDataDefGacha {
    int ID = 0, Type = 0;
    std::string Comment, Name, AD, AD2, TimeDesc, Desc, InfoAD, InfoDesc;
    int CashType = 0;
    std::string CostOne = "[9-12-1-1-1]", CostTen = "[9-13-1-1-1]";
    int JudgeType = 0, HideTenBtn = 0, HCard = 0;
    std::string Time, Pool;
    int Sort = 0, SetUpNum = 0, ProtectNum = 50, ProtectUpNum = 100, UpBoxNum = 0;
    std::string UpBox;
    int HedgeCardStarSeed = 0, CardStarSeed = 0;
    std::string GetItem = "[7-1-4-2-1]";
    int CanUseFreeDiamond = 1, ExchangeRate = 150;
    std::string JumpAD, JumpCode;

    // Only scripts fill these.
    std::array<Engine::Ref<Engine::Object>, 5> imgs;
    std::vector<std::shared_ptr<GachaDataDefCard>> normalPool;
    std::vector<std::shared_ptr<GachaDataDefCard>> hedgePool;

    // Returns true between the two times of `Time`, "{100,200}". One that can't be read is logged.
    bool IsOpen(int time) const;

    DESCRIBE_CLASS(GachaDataDefGacha, ()) {
        MEMBERS(GachaDataDefGacha, ID, Type, Comment, Name, AD, AD2, TimeDesc, Desc, InfoAD, InfoDesc, CashType,
                CostOne, CostTen, JudgeType, HideTenBtn, HCard, Time, Pool, Sort, SetUpNum, ProtectNum, ProtectUpNum,
                UpBoxNum, UpBox, HedgeCardStarSeed, CardStarSeed, GetItem, CanUseFreeDiamond, ExchangeRate, JumpAD,
                JumpCode, IsOpen)
        d.Member("imgs", &GachaDataDefGacha::imgs, Engine::NotSaved);
        d.Member("normalPool", &GachaDataDefGacha::normalPool, Engine::NotSaved);
        d.Member("hedgePool", &GachaDataDefGacha::hedgePool, Engine::NotSaved);
    }
};
} // namespace Game
