#include "game/config/records/Live2D.h"
#include "engine/reflect/Register.h"

REGISTER(Live2D::BaseEffect, Live2D::TextTexure, Live2D::Effets, Live2D::Replace, Live2D::CameraFake,
         Live2D::CameraBlur, Live2D::Harmonic, Live2D::ShaderEffect, Live2D::L2DGyroscope, Live2D::GameInfo,
         Live2D::PunishInfo, Live2D::Game15_20Info, Live2D::Paopao, Live2D::LookAtCfg, Live2D::L2dMaterialEffect,
         Live2D::L2dCartoon, Live2D::L2dMotionVoice, Live2D::L2dCardAdp, Live2D::L2DCloth)
REGISTER_AS(Game::Live2DPaopaoEffectPaopaoEffet, "Game.Live2DPaopaoEffect.PaopaoEffet")
REGISTER_AS(Game::UI_VoiceBubbleVoiceBuddleOffSetT, "Game.UI_VoiceBubble.VoiceBuddleOffSetT")
