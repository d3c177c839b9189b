#pragma once
#include "features/preview/PreviewStage.h"
#include <array>
#include <memory>
#include <string>
#include <vector>

namespace Game {
class BaseItem;
class CharacterCard;

// Shows girls and weapons inside the screens: one at the anchor, which can turn, be turned and moved, and any number of
// named ones in the cache, of whose girls one is current. A girl appears in the third frame. A map change clears all.
//
//     Game.PreviewCamera.Show(card, Engine.Vec3(0, -1, 25), false, '')
class PreviewCamera : public PreviewOperations<PreviewCamera> {
  public:
    using Item = std::shared_ptr<BaseItem>;
    using Text = const std::string&;

    std::string hairAnimationPath = "Assets/_Game/AssetBundle/Prefabs/Character/Player/AnimatorController/"
                                    "Player_Preview_Hair.controller";
    std::string mainAnimationPath = "Assets/_Game/AssetBundle/Prefabs/Character/Player/AnimatorController/"
                                    "Player_Preview_Main.controller";
    ObjectPtr CurShowCacheCharactor; // the cached girl who is shown

    static void Initialize();

    // Show a card's girl or a weapon in place of what the anchor holds. Only weapons turn by themselves.
    static void Show(const Item& item, Engine::Vec3 offset, bool rotating, Text _anim);
    static void Show(const Item& item, Engine::Vec3 offset, Text bodyAnim, Text hairAnim); // cards only
    static void Show(std::uint32_t g, std::uint32_t d, std::uint32_t p, std::uint32_t l, Engine::Vec3 offset);
    // Show and hide the anchor and the cache with all that they hold.
    static void Show();
    static void Hide();

    // Turn the shown model by hand, which stops the rotator until the end.
    static void RotationAnchorWeapon(float x, float y, float z);
    static void EndRotationAnchorWeapon();
    static void RotationCacheCharactor(float x, float y, float z);
    static void RotationCacheItem(float x, float y, float z);

    // Put a model into the cache, under the name of its file, or show it again. AddCacheModel takes a place in the
    // world, and puts the model on the layer "ShowModel".
    static void AddCache(Text _name, Engine::Vec3 _pos, Engine::Vec3 _rotation, Engine::Vec3 _scale);
    static void AddCacheModel(Text _name, Engine::Vec3 _pos, Engine::Vec3 _rotation, Engine::Vec3 _scale);
    // Makes a card's girl the current one. She is built at the first time, and `callback` then gets her.
    static void AddCacheCharactor(const Item& _item, Engine::Vec3 _offset, Engine::Vec3 _rotation, Engine::Vec3 _scale,
                                  Text _anim, const Engine::Callback<void(ObjectPtr)>& callback);
    static void HideCache(Text _name);
    static void RemoveAllCache();

    // Play a state of the current girl, or of a cached model.
    static void PlayAnimation(Text _name);
    static void PlayAnimation(Text cacheName, Text animName);

    // Ends the displays that are still being built.
    static void StopCoroutine();
    static void Clear();

    DESCRIBE_CLASS(PreviewCamera, (PreviewStage));

  private:
    using CardId = std::array<std::uint32_t, 4>;

    // Both take the present girl or weapon away at once.
    Engine::Routine DisplayCharacher(std::shared_ptr<CharacterCard> card, Engine::Vec3 offset, std::string bodyAnim,
                                     std::string hairAnim);
    Engine::Routine DisplayWeapon(std::string path, Engine::Vec3 offset);

    void Begin(Engine::Routine display);
    // Puts a card's girl together below her root, and lets her move. Returns false if a part is missing.
    bool Build(const ObjectPtr& root, const CharacterCard& card, Text bodyAnim, Text hairAnim) const;
    ObjectPtr FindCached(const std::string& name, const CardId& card);
    void MakeCurrent(const ObjectPtr& girl);

    struct Cached {
        ObjectPtr model;
        bool isNew = false;
    };

    Cached ShowCached(Text path);

    int nShow = 0; // how often a display at the anchor was begun or given up
    std::vector<std::pair<ObjectPtr, CardId>> cachedCards;
};
} // namespace Game
