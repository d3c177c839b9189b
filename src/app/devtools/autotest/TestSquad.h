#pragma once
#include <memory>
#include <vector>

namespace Game {
class CharacterCard;
class PlayerFightingData;
class WeaponItem;
} // namespace Game

// Builds the squads of the automatic tests, from templates instead of the player's own items.
namespace Game::TestSquad {
using Card = std::shared_ptr<CharacterCard>;
using Girl = std::shared_ptr<PlayerFightingData>;

// Returns a new card of this level with skills of level 1; null if there is no such template.
Card NewCard(int g, int d, int p, int l, int level);

// Returns a girl with this card and weapon and sets her power; null if one of both is missing. She is her own captain
// if none is given.
Girl NewGirl(const Card& card, const std::shared_ptr<WeaponItem>& weapon, int index, int& power,
             const Card& captain = {});

// Makes the girls the local player's squad. If there are none, it is the one of "team.txt".
void Deploy(std::vector<Girl> girls, int power);
} // namespace Game::TestSquad
