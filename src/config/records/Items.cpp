/*
 * Registers the item, rune, card and offline team records of Items.h for reflection. Base types
 * such as ItemBaseInfo are listed beside the types derived from them.
 */
#include "config/records/Items.h"
#include "engine/reflect/Register.h"

REGISTER(Game::ItemBaseInfo, Game::EquipItemBaseInfo, Game::CharacterCardItemBaseInfo, Game::WeaponItemBaseInfo,
         Game::RuneTemplateInfo, Game::RuneSkillInfo, Game::RuneSuitInfo, Game::OriginalTemplateInfo,
         Game::WeaponPartsAffix, Game::CardRefit, Game::ItemExpInfo, Game::ItemRarityExpInfo, Game::CardBreakEffect,
         Game::OfflineEquip, Game::OfflineTeam, Game::PlayerCfg, Game::GDPLItem, Game::SkillDesc,
         Game::UIDetalAttribute)
