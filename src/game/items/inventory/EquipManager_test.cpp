/*
 * Drives the inventory from Lua and compares the values that scripts return with expected text.
 * The fixture adds a few templates and loads an account of three cards, two weapons, a rune and a
 * stack of four items, with one formation; each test goes on from there with updates of its own.
 * Lua globals and the inventory keep their state from one row of an Expect to the next, so rows
 * can't be reordered freely. Besides the main inventory, the tests cover snapshots as text, the
 * best teams of a level and formations kept in the local settings.
 */
#include "engine/io/Settings.h"
#include "testing/AccountTest.h"

using namespace Testing;

namespace {
class InventoryTest : public AccountTest {
  protected:
    // GoogleTest runs the constructor before SetUp, so the rows are there before the account is
    // loaded. The weapon is the template of the snapshot sample; of the two items of genre 6, only
    // the first has a time limit.
    InventoryTest() {
        AddRow("Item/Weapon.txt",
               {{"Genre", "2"}, {"Detail", "1"}, {"Particular", "3"}, {"Level", "1"}, {"SKills", "1001"}});
        AddRow("Item/ItemList.txt",
               {{"Genre", "6"}, {"Detail", "1"}, {"Particular", "1"}, {"Level", "1"}, {"LimitTime", "60"}});
        AddRow("Item/ItemList.txt",
               {{"Genre", "6"}, {"Detail", "2"}, {"Particular", "1"}, {"Level", "1"}, {"ShowType", "4"}});
    }

    void SetUp() override {
        AccountTest::SetUp();
        // The values in `fields` replace the defaults of an item, so {count = 0} makes a removal.
        // The seven items come in pages of four and three, and builtEarly is read between them to
        // show that the formations don't exist yet. Formation 1 is sent twice with different main
        // cards.
        RunLua(R"(
            function item(guid, g, d, fields)
                local all = {guid = guid, genre = g, detail = d, particular = 1, level = 1, count = 1, enhancelevel = 1}
                for name, value in pairs(fields or {}) do all[name] = value end
                return new.ItemInfo(all)
            end
            function skill(id, level, kind) return new.MiniSkill{skillid = id, skilllevel = level, skilltype = kind} end
            function attribute(kind, value) return new.BaseAttribute{atype = kind, avalue = value} end
            function group(card, weapon, deputies, runes)
                return new.FightCard{maincardguid = card, weaponguid = weapon, secondarycardguid = deputies, runeitem = runes}
            end
            function formation(id, ...) return new.FormationInfo{id = id, fightcard = {...}} end
            function update(...) Equip.OnUpdateItem(0, new.ItemUpdateNtf{items = {...}}) end
            function arrange(...) Equip.UpdateFormationNtf(0, new.FormationInfoUpdateNtf{info = formation(...)}) end
            function guids(query, ...) local list = Equip.NewItemList() Equip[query](list, ...) return join(list, 'Guid') end

            Equip.Instance:Init(new.PlayerNtf{formationlist = {formation(1, group(1, 11, {2}, {21})), formation(1, group(2, 0))}})
            Login.ItemNtfMsg(0, new.ItemNtf{itemnum = 7, items = {item(1, 1, 1), item(2, 1, 2), item(3, 1, 3), item(11, 2, 1)}})
            builtEarly = Equip.CheckEquipSolutionExist(1)
            Login.ItemNtfMsg(0, new.ItemNtf{itemnum = 7, items = {item(12, 2, 2), item(21, 3, 1), item(41, 5, 1, {count = 4})}}))");
    }
};

TEST_F(InventoryTest, BuildsTheFormationsOnceAllItemsHaveCome) {
    // The first of the two records for formation 1 counts, as its main card is 1. Card 2 is marked
    // as its deputy and rune 21 as its rune, while card 3 is in no group. After the second Init,
    // the level of a missing card reads as 1.
    Expect(
        {{"builtEarly, Equip.GetCardGroup(1, 0).MainCharacterCard.Guid, Equip.GetCardGroup(1, 0):GetRuneItem(0).Guid",
          "false 1 21", "formations wait for the last of the items"},
         {"Equip.GetCharacterCard(2).bSolution, Equip.GetCharacterCard(3).bSolution, "
          "Equip.Instance:GetRune(21).bSolution",
          "true false true"},
         {"Equip.GetCardCount(), Equip.GetWeaponCount(), Equip.GetRuneCount(), Equip.GetAllUniqueCardCount()",
          "3 2 1 3"},
         {"Equip.Instance:Init(new.PlayerNtf{}) return Equip.GetCardCount(), Equip.GetAllUniqueCardCount(), "
          "Equip.GetLevel(1)",
          "0 0 1", "another player begins without them"}});
}

TEST_F(InventoryTest, AppliesEachKindOfRecordAndIgnoresWhatHasNoRoom) {
    // The weapon's record names part 31 before that part has come, and still has to end up with
    // its attack of 300. The weapon is sent seven passive skills with levels 1 to 7, of which the
    // first five are kept. The card's skills carry no type, so the type can't tell them apart.
    RunLua(R"(for _, name in ipairs{'Item', 'Equip', 'Original'} do noteEvent('OnNotify' .. name .. 'DataChange') end
              noteEvent('OnNotifyCharacterCardChange')
              local passives = {skill(1001, 3, 1)}
              for i = 1, 7 do passives[i + 1] = skill(1014, i, 2) end
              update(item(1, 1, 1, {enhancelevel = 60, refitnum = 1, syncrate = 2, skillinfo = {skill(1005, 4), skill(1010, 2)}}),
                     item(11, 2, 1, {skillinfo = passives, weaponinlay = new.WeaponRune{barrel = 31}}),
                     item(31, 4, 1, {count = 7, ownguid = 11, skillinfo = {skill(1, 5, 7), skill(1, 6, 8), skill(9, 1, 9)},
                                     attrlist = {attribute(1, 300), attribute(9, 1), attribute(4, 50), attribute(5, 1), attribute(2, 80)}}),
                     item(21, 3, 1, {enhancelevel = 10, skillinfo = {skill(1, 1, 2), skill(2, 1, 6), skill(2, 1, 3)}}))
              card, weapon, part, rune = Equip.GetCharacterCard(1), Equip.GetWeapon(11), Equip.GetOriginal(31), Equip.Instance:GetRune(21))");
    // The part is sent with a count of 7 but counts as 1. Attributes 1 and 4 become the first and
    // fourth of its four numbers, 300 and 50, while the 80 of attribute 2 ends up among the new
    // affix values. The later record names only attribute 2, so the 300 and 50 go back to 0 and
    // the special affix is gone too.
    Expect(
        {{"notes()",
          "OnNotifyCharacterCardChange, OnNotifyEquipDataChange, OnNotifyOriginalDataChange, OnNotifyItemDataChange"},
         {"card.TacticalSkill, card.TacticalSkillLevel, card.PassiveSkillLevel, Equip.GetLevel(1), Equip.GetRefit(1)",
          "1007 4 2 60 1"},
         {"weapon.MainSkillLevel, join(weapon.PassiveSkillLevel), weapon.parts[0].Attack", "3 1 2 3 4 5 300",
          "a weapon has five places for passive skills"},
         {"part.Count, part.bSolution, part.SpAffixType, join(Equip.GetPartData(31)), '|', join(part.NewAffixLevel)",
          "1 true 9 300 0 0 50 | 6 0 80 0 0"},
         {"rune.AttackDamage, join(rune.SubSkillID), rune.runeMagic.fCritRate, rune.runeMagic.fDodgeRate",
          "19 1 2 100.0 0.0"},
         {"update(item(31, 4, 1, {ownguid = 11, attrlist = {attribute(2, 7)}})) return join(Equip.GetPartData(31)), "
          "part.SpAffixType",
          "0 7 0 0 0", "a record replaces all attributes"},
         {"update(item(1, 1, 1, {count = 0})) return Equip.GetCharacterCard(1), Equip.GetLevel(1), "
          "Equip.GetSyncRate(1)",
          "nil 1 1", "a count of 0 takes the card away"}});

    // The first notes() empties the list of earlier notices. Card 5 has no template and is left
    // out with one error, but card 6 in the same update is still added; the formation notice
    // without a formation changes nothing and logs nothing.
    RunLua("notes() update(item(5, 1, 99), item(6, 1, 1)) Equip.UpdateFormationNtf(0, new.FormationInfoUpdateNtf{})");
    EXPECT_THAT(TakeErrors(), testing::SizeIs(1)) << "the unknown template";
    Expect({{"notes(), guids('GetAllCard')", "OnNotifyCharacterCardChange 2 3 6"}});
}

TEST_F(InventoryTest, ListsAndCountsWithoutWhatHasExpired) {
    // Item 42 is the one with a time limit and counts as expired from here on. Rune 22 is tied to
    // weapon 11 by hand, and DoUseLimitItem is replaced by a function that only notes what it is
    // given.
    RunLua(
        R"(update(item(42, 6, 1, {count = 2}), item(43, 6, 2), item(22, 3, 2), item(31, 4, 1), item(32, 4, 1), item(13, 2, 2))
              Equip.Instance:GetRune(22).weaponGuid = 11
              ItemLogic.DoUseLimitItem = function(list) note(join(list)) end)");
    // GetAllRunes with 1 leaves out rune 22 because of its weapon, yet lists rune 21, although
    // that is in a formation. Counts add up stacks, so 41 gives 4 and the two weapons of detail 2
    // give 2; the expired 42 gives 0 despite its count of 2, and so do the parts. The walk that
    // removes each card has to stay behind the rows that still need cards.
    Expect({{"guids('GetAllItems'), '|', guids('GetItemListByGenre', 6), '|', guids('GetAllItemHasPrice')",
             "41 43 | 43 | 41"},
            {"guids('GetItemListByGenreAndDetails', 6, {1, 2}), guids('GetAllITemByShowTypes', {3, 4}), "
             "guids('GetAllItemByShowType', 4)",
             "43 43 43"},
            {"guids('GetAllRunes', 1), '|', guids('GetAllRunes', 2), '|', guids('GetRuneListByDetail', 2, 0)",
             "21 | 21 22 | 22"},
            {"guids('GetSomeTypeAllEquip', 2), '|', guids('GetOtherOriginal', 31), '|', guids('GetOriginalByType', 1)",
             "12 13 | 32 | 31 32"},
            {"Equip.GetItemCount(2, 2, 1, 1), Equip.GetItemCount(5, 1, 1, 1), Equip.GetItemCount(6, 1, 1, 1), "
             "Equip.GetItemCount(4, 1, 1, 1)",
             "2 4 0 0"},
            {"Equip.GetItemByGDPL(5, 1, 1, 1).Guid, Equip.GetItemByGDPL(6, 1, 1, 1)", "41 nil"},
            {"Equip.Instance:DealLimitedItem() return notes()", "42"},
            {"Equip.ForeachCard(function(card) note(card.Guid) update(item(card.Guid, 1, 1, {count = 0})) end) return "
             "notes()",
             "1, 2, 3", "cards may go while they are walked"},
            {"Equip.GetDefaultWeapon(2).Level = 9 return Equip.GetDefaultWeapon(2).Level, Equip.GetDefaultWeapon(6)",
             "1 nil", "a default weapon stays as it is"},
            {"Equip.IsDefaultWeapon(Equip.GetDefaultWeapon(1)), Equip.IsDefaultWeapon(Equip.GetWeapon(11)), "
             "Equip.IsDefaultWeapon(nil)",
             "true false false"}});
}

TEST_F(InventoryTest, FormationsMarkLoseAndLendTheirItems) {
    // Card 3 is in no formation of the fixture, so its mark can only come from the one under test.
    // The formation is emptied again afterwards, so that one id doesn't affect the next.
    RunLua("function isMarkedIn(id) arrange(id, group(3, 0)) local used = Equip.GetCharacterCard(3).bSolution "
           "arrange(id, group(0, 0)) return used end");
    // CopyEquipSolution hands out one shared object, so the copy of formation 1 turns into that of
    // 8 with the second call. The mercenary copy keeps its changes when asked for with false,
    // which is why one of three main cards stays away, and is taken afresh with true. In the last
    // row formation 8 loses its removed main card, while formation 1 keeps card 1 and loses only
    // its weapon and rune.
    Expect({{"isMarkedIn(0), isMarkedIn(7), isMarkedIn(2006), isMarkedIn(2007), isMarkedIn(3301), isMarkedIn(4202)",
             "true false true false true true", "only some formations mark their cards as worn"},
            {"arrange(8, group(1, 0), group(2, 0), group(3, 0), group(3, 0)) return "
             "Equip.GetEquipSolution(8):GetMainCardCount()",
             "3"},
            {"Equip.CopyEquipSolution(1) == Equip.CopyEquipSolution(8), Game.EquipSolution._default.Id", "true 8"},
            {"Equip.CopyEquipSolutionMercenary(8, false):RemoveMainCard(1) return Equip.CopyEquipSolutionMercenary(8, "
             "false):GetMainCardCount()",
             "2"},
            {"Equip.IsEquipSolutionEqual(Equip.CopyEquipSolutionMercenary(8, true), Equip.GetEquipSolution(8)), "
             "Equip.IsEquipSolutionEqual(nil, nil)",
             "true true"},
            {"local lent = Equip.GetSingleSolution(30, 2, true):GetGroup(0) return lent.Weapon.Guid, "
             "lent:GetRuneItemNum(), Equip.GetSingleSolution(30, 2, true)",
             "11 0 nil"},
            {"Game.EquipSolution._mercenaryDefault = nil return Equip.CopyEquipSolutionMercenary(8, false).Id", "8"},
            {"Equip.GetChickenSolution(Equip.GetCharacterCard(1), 7).Id, Equip.CheckEquipSolutionExist(4007)",
             "4007 false"},
            {R"(update(item(1, 1, 1, {count = 0}), item(11, 2, 1, {count = 0}), item(21, 3, 1, {count = 0}))
                local main = Equip.GetCardGroup(1, 0)
                return Equip.GetCardGroup(8, 0).MainCharacterCard, main.MainCharacterCard.Guid, main.Weapon, main:GetRuneItemNum())",
             "nil 1 nil 0"}});
}

TEST_F(InventoryTest, SnapshotsHaveTheirFixedFormAndRefuseOtherTexts) {
    // What one unused passive slot adds to the text. The sample weapon has one passive skill, so
    // four of these follow it in `head`.
    const std::string emptySlot = "5A06080010001802";
    const std::string head = "08AC0210021801200328013800400548005001"
                             "5A06086510021802" +
                             emptySlot + emptySlot + emptySlot + emptySlot;
    AllowError("101"); // the sample has no such skill
    RunLua(
        "update(item(300, 2, 1, {particular = 3, enhancelevel = 5, breaklevel = 1, skillinfo = {skill(101, 2, 2)}}))");
    // Reading works without the closing 68007000. One more empty slot makes six passive skills,
    // one too many, and the text is refused. Lower-case digits fail as well, and so does a
    // weapon's text given to the card reader. Item 41 and the rune have no snapshot, so that row's
    // result begins with the space after an empty string.
    Expect(
        {{"Equip.GetByteArrayByGuid(300)", head + "68007000"},
         {"local weapon = Equip.GetWeaponByByteArray('" + head +
              "') return weapon.Guid, weapon.Level, weapon.PassiveSkill[0]",
          "300 5 101"},
         {"Equip.GetWeaponByByteArray('" + head + emptySlot + "')", "nil"},
         {"Equip.GetWeaponByByteArray(('" + head + "'):lower()), Equip.GetCharacterCardByByteArray('" + head + "')",
          "nil nil"},
         {"Equip.GetWeaponByByteArray('5A7F08'), Equip.GetCharacterCardByByteArray(''), "
          "Equip.GetCharacterCardByByteArray(nil)",
          "nil nil nil"},
         {"Equip.GetByteArrayByGuid(41) .. Equip.GetByteArrayByGDPL(3, 1, 1, 1), join(Equip.GetBytes('0A1'))", " 10"},
         {"Equip.GetCharacterCardByByteArray(Equip.GetByteArrayByGDPL(1, 2, 1, 1)).D", "2"}});

    // The copy is taken at level 30, before the card itself rises to 60.
    RunLua(R"(update(item(1, 1, 1, {enhancelevel = 30, refitnum = 1, skillinfo = {skill(1005, 4)}}))
              copy = Equip.GetCharacterCardByByteArray(Equip.GetByteArrayByGuid(1))
              update(item(1, 1, 1, {enhancelevel = 60}))
              borrowed = Game.CardGroup(copy, nil))");
    // The copy has the guid of the player's card, yet a group made from it doesn't count as
    // containing card 1, and it fights at its own level of 30, not at 60.
    Expect({{"copy.Guid, copy.TacticalSkill, copy.TacticalSkillLevel", "1 1007 4"},
            {"borrowed:Contain(1), borrowed:GetInitCard().MainCharacterCard.Level", "false 30"}});
}

TEST_F(InventoryTest, TheBestTeamOfALevelOutlastsAFailedRequest) {
    RunLua(R"(Best = Game.LvPassEquipManager
              LvBestTeam = {OnUpdateBestTeam = noting('updated'), OnUpdateBestTeamError = noting('failed')}
              function answer(code, version)
                  Best.UpdateLvFirstSnap(code, new.LvFirstSnapRsp{lvid = 1201, version = version, snapinfo = {new.SnapSolution{}}})
              end)");
    // A code other than 0 reports a failure and stores nothing, so version 3 can still be read
    // after the failed answer with version 4. A team is found only under its own version: once
    // version 4 is stored, asking for 3 gives nil.
    Expect(
        {{"answer(0, 3) answer(7, 4) return notes()", "updated 1201, failed 7"},
         {"Best.GetLevelBestTeam(1201, 4), #Best.GetLevelBestTeam(1201, 3)", "nil 1"},
         {"answer(0, 4) return Best.GetLevelBestTeam(1201, 3), #Best.GetLevelBestTeam(1201, 4)", "nil 1"},
         {"Best.GetEquipSolution(1) == Best.GetEquipSolution(1), Best.GetEquipSolution(1) == Equip.GetEquipSolution(1)",
          "true false"}});
}

TEST_F(InventoryTest, TheGirlTestStoresAFormationForEachLevelAndAccount) {
    RunLua(R"(Trial = Game.EquipManagerLocal  trial = Trial.Instance  Trial.IsGirlTest = true
              function enter(role, level) Player.Login('a', role, new.PlayerNtf{}) trial:Init(0) Trial.SetLevel(level) end
              function captain() local card = Equip.GetCardGroup(99, 0).MainCharacterCard return card and card.D end)");
    // Level 6 isn't taken, so level 3 stays. The trial's cards all have guid 0 and appear in the
    // lists, but not in GetCardCount. The last row edits the shared copy, fixes it and then saves
    // it; this order turns the captain from 3 to 2, on which the checks of the stored text rely.
    Expect(
        {{"enter(7, 3) Trial.SetLevel(6) return Trial.GetLevel(), captain(), Equip.GetCardGroup(1, 0).Weapon.Level",
          "3 3 70"},
         {"local group = Equip.GetCardGroup(1, 0) return group.MainCharacterCard.Level, "
          "group.MainCharacterCard:GetTotalSkillLevel(), join(group.Weapon.PassiveSkillLevel)",
          "70 20 4 4 4 4 4"},
         {"guids('GetAllCard'), '|', guids('GetAllEquipByType', 2), '|', Equip.GetCardCount()", "0 0 0 | 0 | 0"},
         {"trial:GetSolution():GetWeaponGroup(trial:GetAllWeaponByLevel()[1]).MainCharacterCard.D", "2"},
         {"Equip.CopyEquipSolution(1):RemoveMainCard(3) Trial._default:Fixed() trial:SaveSolution() return captain()",
          "2"}});

    // A stored card or weapon is just the four numbers of its template, with no guid or level, and
    // an empty place is written as zeros instead of being left out.
    const std::string nothing = R"({"G":0,"D":0,"P":0,"L":0})";
    const std::string emptyGroup = R"({"Character":)" + nothing + R"(,"Weapon":)" + nothing + "}";
    EXPECT_EQ(Engine::Settings::GetText("LevelSloution_Is_Default7"), "00100");
    EXPECT_EQ(
        Engine::Settings::GetText("EquipManagerLocal7"),
        R"({"solutions":{"3":{"groups":[{"Character":{"G":1,"D":2,"P":1,"L":1},"Weapon":{"G":2,"D":2,"P":1,"L":1}},)" +
            emptyGroup + "," + emptyGroup + "]}}}");
    // Role 8 has saved nothing and must see the default captain 3, not the 2 of role 7, which
    // comes back when role 7 enters again. Level 2 has no cards to choose from, so its captain is
    // nil.
    Expect({{"Player.Login('a', 8, new.PlayerNtf{}) return captain()", "3"}, // without another Init
            {"enter(7, 3) return captain()", "2"},
            {"enter(7, 2) return captain(), trial:GetAllCardByLevel(), guids('GetAllCard')", "nil nil "}});

    // Clears the stored settings but not what is in memory.
    RunLua("trial:ClearLocalData()");
    EXPECT_EQ(Engine::Settings::GetText("LevelSloution_Is_Default7"), "");
    RunLua("trial:SaveLocalData()");
    EXPECT_EQ(Engine::Settings::GetText("LevelSloution_Is_Default7"), "00100") << "written again from memory";

    ExpectError("can't be read");
    Engine::Settings::SetText("EquipManagerLocal7", R"({"solutions": [)");
    // Role 8 enters first, so that role 7 has to be read from the settings again. The text breaks
    // off in the middle, which logs the expected error and brings back the default captain 3 in
    // place of the saved 2.
    Expect({{"enter(8, 3) enter(7, 3) return captain()", "3"}});
}
} // namespace
