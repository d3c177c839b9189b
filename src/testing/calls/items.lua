-- What scripts ask of weapons, cards, runes and their catalogue, and of the settings of girls and texts.
Equip, Catalogue, Settings = Game.EquipManager, Game.ItemMgr, Game.GameSetting.Instance

return {
    -- weapons
    {'weapon = Equip.GetAllEquip(nil)[0] return weapon.WeaponTypeName, weapon.AttributeTypeName, weapon.AttributeTypeIcon', 'Pistol Body Skill/icon_wp1_sd.png'},
    {'weapon.FightingIcon, weapon.ItemBlueprint, weapon.ScatterBulletNum, weapon.AddDef, #weapon.WeaponGirlSkills, #weapon.Skills', ' SchoolWeaponBase 1 0 0 1'},
    {'weapon:GetWeaponPowerStr(0), weapon:GetWeaponPowerStr(5)', '106.1% 109.4%'},
    {'#weapon:GetPreviewAffix(nil), #weapon:GetPreviewSpSkill(nil), #weapon:GetSkillDescriptionCreateWeapon(1002, 1)', '0 0 1'},
    {'weapon:SetEquipRune(0, 0) weapon:TestEquipRune({}) return weapon.UI_ZDL', '235'},
    {'weapon:EnterMax() top = weapon.Level weapon:QuitMax() return top > weapon.Level', 'false'},
    {'#weapon:CountSKills(), weapon:GetSkillDes(1002, 1), weapon:IsNotSealEnchant(1)', '2 Sweeps <color=#0096ff>240%</color> damage over everything near. true'},
    {'#weapon:GetItemMaxUIDetalAttribute(), weapon.IconAttributeType_HUD, weapon:GetLevelAfterAddExp(5)', '7 Assets/_Game/AssetBundle/Textures/UI/UI_Fight/fight_icon_bio.png 0'},

    -- cards
    {'card = Equip.GetAllCard(nil)[0] return card.Skill_ZDL, card.SubsidiarySkillLevel, card:GetMaxLevelInfo() ~= nil', '40 1 true'},
    {'card.TemplateInfo:GetClothName(), card.TemplateInfo.Intro', ' She founded the rooftop club, and keeps its key.'},
    {'group = Equip.GetEquipSolution(1):GetGroup(0) return group:GetTotalRecoverRate(), group:GirlIsInDeputyCards(1), group:WeaponTypeIsInDeputyCards(1)', '0 false false'},
    {'group:AttributeTypeIsInDeputyCards(1), group:ProTypeIsInDeputyCards(1), Equip.GetEquipSolution(1):GetDeputyCardGroup(card)', 'false false nil'},
    {'Equip.ForeachEquip(function(each) note(each.Guid) end) return #notes() > 0', 'true'},
    {'#Equip.GetItemListByGenreDetail(nil, 2, 1)', '0'},

    -- runes
    {'rune = Equip.GetAllRunes(nil, 0)[0] return rune.Suit, rune.GetNextHp, rune.GetNextDefense, rune.GetNextShield', '1 0 0 0'},

    -- the catalogue
    {'#Catalogue.GetItemTmpListByGenre(nil, 2), Catalogue.GetItemRarityExp(1, 1), Catalogue.GetItemRarityExpInfo(1)', '12 -1 nil'},
    {'Catalogue.RemoveTemplate(2, 1, 1, 1) return #Catalogue.GetItemTmpListByGenre(nil, 2)', '11'},

    -- girls, texts, settings
    {'Game.Girl.Id2Name(1), Game.Girl.GetBornMsg(1)', 'mira The rooftop club is open. Come in!'},
    {'Game.Girl.RemoveGirlId(9)'},
    {'Game.Localization.GetSecret("x")', ''},
    {'Game.GSetting.GetImagePath(1), #Game.GSetting.GetPrefabs() > 0', 'Item/coin.png true'},
    {'join(Game.FeatureManage.GetAudioList(1, 1))', 'Play_Vo_Girl01_Start'},
    {'for _, name in ipairs {"AutoAimMelee", "LeftHandMode", "LockMoveJoy", "UseBroadcast", "UseCamera", "UseMicrophone", "VoiceChatSetting", "MoiveSetting"} do Settings[name] = true note(Settings[name]) end return notes()', 'true, true, true, true, true, true, true, true'},

    {'suit, found = Game.RuneSuitInfo(), {} suit.memberCount, suit.main_skill1, suit.main_skill3 = 4, 101, 103 suit:AddSkillInfo(found, 3) local early = #found suit:AddSkillInfo(found, 4) return early, #found, found[2].Id', '0 2 103'},
}
