/*
 * Gathers the fixed texts and layer numbers that code compares with scene data. The texts are
 * views of string literals, so they live as long as the program and need no owner. Comparison is
 * by content and respects case, so changing a text here also means changing the data that carries
 * it.
 */
#pragma once
#include <string_view>

// The names and numbers on which code and scene data agree.
namespace Game::Tags {
using Name = std::string_view;

// Tags of scene objects
inline constexpr Name TAG_TRIGGER = "Trigger";
// LaserScope lets its ray pass objects with this tag, as it does with TAG_TRIGGER.
inline constexpr Name TAG_BULLETTHROUGH = "BulletThrough";
inline constexpr Name TAG_BULLET = "Bullet";
inline constexpr Name TAG_DROPITEM = "DropItem";
inline constexpr Name TAG_PLAYER = "Player";
inline constexpr Name TAG_SPECIAL = "special1";
// The text is "Enemy", unlike the constant's name. LaserScope skips this tag too, except for
// weapons of type HJT.
inline constexpr Name TAG_AI = "Enemy";
inline constexpr Name TAG_NPC = "NPC";
inline constexpr Name TAG_Destructible = "Destructible";
inline constexpr Name TAG_PICKUP = "Pickup";
// Lower case, unlike most tags here, and "Pet" wouldn't match it.
inline constexpr Name TAG_PET = "pet";
inline constexpr Name TAG_ProtectRole = "ProtectRole";
inline constexpr Name TAG_MAINCAMER = "MainCamera";
inline constexpr Name TAG_GameMode = "GameMode";
inline constexpr Name TAG_MODEL = "Model";
inline constexpr Name TAG_COFFEETALKHINT = "CoffeeTalkHint";
inline constexpr Name TAG_COFFEESCENEEAT = "CoffeeSceneEat";
// The spelling is part of the value: data has to carry exactly these letters.
inline constexpr Name TAG_COFFEEBASEMENT = "CoffeeBsement";
inline constexpr Name TAG_COFFEE_DIY_ROOM = "CoffeeDiyRoom";
inline constexpr Name TAG_COFFEENPC = "CoffeeNPC";
inline constexpr Name TAG_COFFEEWEAPONNPC = "CoffeeWeaponNPC";
inline constexpr Name TAG_CAFECAT = "CoffeeSceneCat";
inline constexpr Name TAG_BASEMENTICON = "BasementIcon";
inline constexpr Name TAG_BASEMENTDOOR = "BasementDoor";
inline constexpr Name TAG_BASEMENTLUCKDRAW = "BasementLuckDraw";
inline constexpr Name TAG_BASEMENT_PROCESSER = "BasementProcesser";

// States and events of monsters' and levels' state machines
inline constexpr Name FSM_AI_START = "START";
// Written in mixed case, whereas the start state above is all capitals.
inline constexpr Name FSM_AI_IDLE = "Idle";
inline constexpr Name FSM_AI_BIRTH = "Birth";
inline constexpr Name FSM_AI_MOVE = "Move";
inline constexpr Name FSM_AI_HURT = "Hurt";
inline constexpr Name FSM_AI_BREAK = "Break";
inline constexpr Name FSM_AI_DEATH = "Death";
// Constant and text differ here, so a search through data has to use "IntoLift".
inline constexpr Name FSM_AI_TAKELIFT = "IntoLift";
inline constexpr Name FSM_AI_THINK = "Think";
inline constexpr Name FSM_AI_ActiveActtackCheck = "ActiveCheck";
inline constexpr Name FSM_AI_CHAOS = "Chaos";
inline constexpr Name FSM_AI_DEATHFLY = "DeathFly";
inline constexpr Name FSM_LEVEL_BEGINPLAY = "BeginPlay";
inline constexpr Name FSM_LEVEL_GAMEEND = "GameEnded";

// Animator states
inline constexpr Name ANIM_clamberend = "clamberend";
inline constexpr Name ANIM_Landed = "Landed";
inline constexpr Name HURT_DEFAULT = "hurt";
inline constexpr Name HURT_LEFT = "left";
inline constexpr Name HURT_RIGHT = "right";
inline constexpr Name HURT_FLY = "fly";
inline constexpr Name STAND = "stand";
// Differs from STAND only by its suffix; a comparison by prefix would confuse the two.
inline constexpr Name STAND_F = "stand_F";
inline constexpr Name BIRTH_NORMAL = "Normal";
inline constexpr Name BIRTH_BURROW = "Burrow";
inline constexpr Name BIRTH_CONVEY = "Convey";
inline constexpr Name BIRTH_METEORITE = "Meteorite";
inline constexpr Name BIRTH_CLAMBER = "Clamber";
inline constexpr Name BIRTH_JUMP = "Jump";

// Navigation areas
inline constexpr Name NavMeshAreaFlyMonster = "Fly_Monster";
inline constexpr Name WalkablePos = "Walkable";
inline constexpr Name NavMeshAuto = "Auto";
// The identifier and its text are spelled differently, here and in the next line; the text is what
// gets compared.
inline constexpr Name NavMeshNewDrom = "NewDorm";
inline constexpr Name NavMeshOldDrom = "OldDorm";
inline constexpr Name NavMeshCafe = "Cafe";
inline constexpr Name NavMeshRest = "Rest";

// Collision layers; Game::Layers has the same by name.
inline constexpr int LAYER_PAWN = 8;
// The layers are plain numbers from 8 to 11, not bit masks: 11 taken as a mask would mean layers
// 0, 1 and 3.
inline constexpr int LAYER_BACK = 9;
inline constexpr int LAYER_PLAYERCOLLIDER = 10;
inline constexpr int LAYER_DESTRUCTIBLE = 11;

inline constexpr Name PATH_ELITESKILLTEMPLATE = "";
} // namespace Game::Tags
