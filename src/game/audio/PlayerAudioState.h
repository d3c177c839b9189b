#pragma once
#include "engine/reflect/Describe.h"

// The situations in which a girl may say a line of Feature/PlayerAudioInfoList.txt.
DEFINE_ENUM(emPlayerAudioState, int,
            // In a fight
            ChuJi = 1, ShiFangGongJi, ShiFangFuZhu, ShuaGuaiPuTong, ShuaGuaiTeShu, JiShaGuaiWu, ShiQuZhiLiaoBao,
            ShiQuChongNengBao, ShiQuXiangZi, ShouShang, ZhongShang, CheTui, TongGuanPuTong, TongGuanTeShu,
            ZhanDouShiBai,
            // Shop, gifts, cards and touches
            YiTaiBiBuZu, ChongZhiJinRu, ChongZhiTuiChuWeiFuKuan, FuKuanChengGong, SongPuTongLiWu, SongXiHaoLiWu,
            HaoGanDuDiDengJi, HaoGanDuGaoDengJi, XinKaZhanDou, XinKaChangGui, XinKaSheBao, XinKaQianWei,
            GengYiShiZhanDou, GengYiShiChangGui, GengYiShiSheBao, GengYiShiQianWei, ChuPengChangGui, ChuPengBianYuan,
            // Greetings
            DengRuQingRenJie, DengRuShengRi, DengRuQiTaJieRi, DengRuZaoChen, DengRuZhongXiaWu, DengRuWanShang,
            DengRuLingChen, DengRuXianShiHuoDong,
            // Other screens and notices
            PuTongXunHuan, FaDai, ShiJieGuanZhiYin, KaPaiTuPo, KaPaiQiangHua, KaPaiJueXing, DengLuZaiRu,
            TeXunKaiShiDuan, TeXunKaiShiChang, TeXunShouHuoDuan, TeXunShouHuoChang, SiXinTiXing, XinYouJian,
            KaFeiGuanShiJian, PoDun, DaoJiShiTiXing, ZhanDouTongYong, ZhuZhanChuChang,
            // Said by a girl's controller itself
            GameOver = 1014, Hurt = 1016, LevelPassSuccess = 1017, GetOnVehicle = 1019, Die = 1024, Crit = 1029)

static_assert(static_cast<int>(emPlayerAudioState::DengRuQingRenJie) == 34);
static_assert(static_cast<int>(emPlayerAudioState::ZhuZhanChuChang) == 59);
