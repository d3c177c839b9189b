#pragma once
#include "engine/scene/SceneObject.h"
#include <optional>
#include <string>

namespace Engine {
class Animator;
}

namespace Game {
struct CharacterCardItemBaseInfo;

// The prefabs that a girl is made of. Hair and cloak hang on bones of the head, which brings the skeleton.
struct GirlLook {
    std::string head;
    std::string body;
    std::string hair;
    std::string cloak; // empty for none
    std::string hairSocket = "hair_socket";
    std::string cloakSocket;

    // Returns an outfit, numbered as in FeatureManage::GetDefaultFeature, or nullopt if it lacks head, body or hair.
    static std::optional<GirlLook> OfSuit(int girlId, int suitId);
    // Returns her default appearance with the body, hair and cloak of a card, if that has any. An unknown girl is
    // logged, and gives nullopt.
    static std::optional<GirlLook> OfCard(int girlId, const CharacterCardItemBaseInfo* card);
};

// Puts a girl together where she doesn't fight: in the cafe, in previews, in draws.
//
//     const auto look = GirlLook::OfSuit(girlId, suitId);
//     if (const auto model = look ? GirlModel::Build(girl, *look) : std::nullopt) model->hair->SetController(…);
class GirlModel {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using AnimatorPtr = Engine::Ref<Engine::Animator>;

    ObjectPtr head;       // below the girl's object
    AnimatorPtr animator; // of the girl's object, with the head's skeleton
    AnimatorPtr hair;     // null if the hair has none
    AnimatorPtr cloak;    // null without a cloak that has one

    // Replaces everything below the girl's object, and merges head and body into one mesh on it, which also scales it
    // to the size of a girl. If the head, the body or the hair can't be loaded, that is logged, and she stays as she
    // was.
    static std::optional<GirlModel> Build(const ObjectPtr& girl, const GirlLook& look);

    // Lets her show expressions (PlayerExpression), and puts her on the layer "ShowModel", for a stage of her own.
    static void PutOnStage(const ObjectPtr& girl, int girlId);

    // The steps, for those who load the parts themselves.
    // Puts a head below the girl's object, whose animator, added if need be, takes the head's place.
    static AnimatorPtr PutHead(const ObjectPtr& girl, const ObjectPtr& head);
    // Copies a prefab to a bone of the girl. Returns null if the prefab is, or if she has no such bone, which is
    // logged.
    static ObjectPtr Attach(const ObjectPtr& girl, const ObjectPtr& prefab, const std::string& socket);
};
} // namespace Game
