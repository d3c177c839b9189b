/*
 * Gives the engine's named layers as constants, once as numbers and once as bit masks. The numbers
 * are looked up by name during static initialisation, and the masks are then shifted from them, so
 * `Layers` has to stay above `LayerMasks`. An object is put on a layer by number, while a set of
 * layers is a mask. Both structs also list their constants for reflection, so a new layer needs
 * its constant and its entry in the list.
 */
#pragma once
#include "engine/reflect/Describe.h"
#include "engine/scene/Layers.h"

namespace Game {
// The scene's layers by the names that the game and its scripts use.
struct Layers {
    // Looked up at run time rather than written as a literal, so the constants follow the engine's
    // layer table. They can't be used where a compile-time constant is required, such as a `case`
    // label.
    static inline const int Default = Engine::Layers::Number("Default");
    static inline const int Player = Engine::Layers::Number("Player");
    static inline const int Character = Engine::Layers::Number("Character");
    // The text is the layer's name in the engine and may differ from the constant: this one has a
    // space, as the other environment layers do.
    static inline const int TriggerEnvironment = Engine::Layers::Number("Trigger Environment");
    static inline const int HideObject = Engine::Layers::Number("HideObject");
    static inline const int T4MObj = Engine::Layers::Number("T4MObj");
    static inline const int DynamicEnvironment = Engine::Layers::Number("Dynamic Environment");
    static inline const int TinyEnvironment = Engine::Layers::Number("Tiny Environment");
    static inline const int StaticEnvironment = Engine::Layers::Number("Static Environment");
    // Lower case in the engine's name, unlike the constant; `Background` and `PlayerCollider`
    // differ in the same way.
    static inline const int Road = Engine::Layers::Number("road");
    static inline const int Monster = Engine::Layers::Number("Monster");
    static inline const int Destructible = Engine::Layers::Number("Destructible");
    static inline const int Pawn = Engine::Layers::Number("Pawn");
    static inline const int BossColliderLayer = Engine::Layers::Number("BossColliderLayer");
    static inline const int Highlight = Engine::Layers::Number("Highlight");
    static inline const int UI = Engine::Layers::Number("UI");
    static inline const int UIEffect = Engine::Layers::Number("UIEffect");
    static inline const int Effect = Engine::Layers::Number("Effect");
    // The level map puts its lines on this layer. It has no mask below, so code that needs one
    // must shift the number itself.
    static inline const int ProcesserBgModel = Engine::Layers::Number("ProcesserBgModel");
    static inline const int Background = Engine::Layers::Number("background");
    static inline const int ShowModel = Engine::Layers::Number("ShowModel");
    static inline const int HLODEffect = Engine::Layers::Number("HLODEffect");
    static inline const int Moveable = Engine::Layers::Number("Moveable");
    static inline const int DiyWall = Engine::Layers::Number("DiyWall");
    static inline const int DiyFloor = Engine::Layers::Number("DiyFloor");
    static inline const int RenderTexture = Engine::Layers::Number("RenderTexture");
    static inline const int DropGold = Engine::Layers::Number("DropGold");
    static inline const int PlayerCollider = Engine::Layers::Number("playerCollider");
    // The three Live2D layers are separate numbers; a mask for all of them has to combine three
    // bits.
    static inline const int Live2DLayer = Engine::Layers::Number("Live2DLayer");
    static inline const int Live2DLayer2 = Engine::Layers::Number("Live2DLayer2");
    static inline const int Live2DLayer3 = Engine::Layers::Number("Live2DLayer3");
    static inline const int MP4 = Engine::Layers::Number("MP4");
    static inline const int IgnoreRaycast = Engine::Layers::Number("Ignore Raycast");

    // Reflection gets the names from this list, so a constant left out of it compiles but isn't
    // described.
    DESCRIBE(Layers, (), Default, Player, Character, TriggerEnvironment, HideObject, T4MObj, DynamicEnvironment,
             TinyEnvironment, StaticEnvironment, Road, Monster, Destructible, Pawn, BossColliderLayer, Highlight, UI,
             UIEffect, Effect, ProcesserBgModel, Background, ShowModel, HLODEffect, Moveable, DiyWall, DiyFloor,
             RenderTexture, DropGold, PlayerCollider, Live2DLayer, Live2DLayer2, Live2DLayer3, MP4, IgnoreRaycast)
};

// The same as masks, each with one bit.
struct LayerMasks {
    // A layer numbered 5 gives 32. The shift needs a number from 0 to 31, and layer 31 gives a
    // negative int, so test a masked result against 0 with `!=`, not `>`.
    static inline const int Default = 1 << Layers::Default;
    // Looked up directly, because `Layers` has no constant for water.
    static inline const int Water = 1 << Engine::Layers::Number("Water");
    static inline const int Player = 1 << Layers::Player;
    static inline const int Character = 1 << Layers::Character;
    static inline const int TriggerEnvironment = 1 << Layers::TriggerEnvironment;
    static inline const int HideObject = 1 << Layers::HideObject;
    static inline const int T4MObj = 1 << Layers::T4MObj;
    static inline const int DynamicEnvironment = 1 << Layers::DynamicEnvironment;
    static inline const int TinyEnvironment = 1 << Layers::TinyEnvironment;
    static inline const int StaticEnvironment = 1 << Layers::StaticEnvironment;
    static inline const int Road = 1 << Layers::Road;
    static inline const int Monster = 1 << Layers::Monster;
    static inline const int Destructible = 1 << Layers::Destructible;
    static inline const int Pawn = 1 << Layers::Pawn;
    static inline const int BossColliderLayer = 1 << Layers::BossColliderLayer;
    static inline const int Highlight = 1 << Layers::Highlight;
    static inline const int UI = 1 << Layers::UI;
    static inline const int UIEffect = 1 << Layers::UIEffect;
    static inline const int Moveable = 1 << Layers::Moveable;
    static inline const int Effect = 1 << Layers::Effect;
    static inline const int Background = 1 << Layers::Background;
    static inline const int DiyWall = 1 << Layers::DiyWall;
    static inline const int DiyFloor = 1 << Layers::DiyFloor;
    static inline const int DropGold = 1 << Layers::DropGold;
    static inline const int PlayerCollider = 1 << Layers::PlayerCollider;

    // Not every layer above has a mask here: the model, HLOD, render texture, Live2D, MP4 and
    // "Ignore Raycast" layers are left out.
    DESCRIBE(LayerMasks, (), Default, Water, Player, Character, TriggerEnvironment, HideObject, T4MObj,
             DynamicEnvironment, TinyEnvironment, StaticEnvironment, Road, Monster, Destructible, Pawn,
             BossColliderLayer, Highlight, UI, UIEffect, Moveable, Effect, Background, DiyWall, DiyFloor, DropGold,
             PlayerCollider)
};
} // namespace Game
