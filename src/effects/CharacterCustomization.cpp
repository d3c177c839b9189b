/*
 * Joining the meshes of a character's parts only calls NOT_BUILT; the arguments are unused.
 */
#include "effects/CharacterCustomization.h"
#include "engine/NotBuilt.h"

void CharacterCustomization::ComineMeshs(const ObjectPtr&, const ObjectPtr&, const ObjectPtr&, const ObjectPtr&,
                                         const ObjectPtr&) {
    NOT_BUILT("joins the parts' meshes on the root");
}
