/*
 * Gives bodies to functions that join meshes, override materials and batch a scene's static
 * objects. Each consists of a NOT_BUILT call with a text that names the function, and none touches
 * its arguments or any state. The text lacks the class, so "Override" stands for that of
 * CharactorMaterials.
 */
#include "effects/CharacterCustomization.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto CharacterCustomization::ComineMeshs(const Engine::Ref<Engine::SceneObject>&,
                                         const Engine::Ref<Engine::SceneObject>&,
                                         const Engine::Ref<Engine::SceneObject>&,
                                         const Engine::Ref<Engine::SceneObject>&,
                                         const Engine::Ref<Engine::SceneObject>&) -> void {
    NOT_BUILT("ComineMeshs");
}

auto CharacterCustomization::CombineSkinnedMeshRenderer(const Engine::Ref<Engine::SceneObject>&) -> void {
    NOT_BUILT("CombineSkinnedMeshRenderer");
}

auto Game::AutoDestroyCombineMesh::UpdateCombineMesh(const Engine::Ref<Engine::Mesh>&, CombineType) -> void {
    NOT_BUILT("UpdateCombineMesh");
}

auto Game::AutoDestroyCombineMesh::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto CharactorMaterials::Override(const Engine::Ref<Engine::SceneObject>&, const Engine::Ref<Engine::Material>&,
                                  CharactorMaterials::Lines) -> void {
    NOT_BUILT("Override");
}

auto CharactorMaterials::Restore(const Engine::Ref<Engine::SceneObject>&) -> void { NOT_BUILT("Restore"); }

auto SceneStaticBatching::Started() -> void { NOT_BUILT("Started"); }

auto SceneStaticBatching::BatchLater() -> Engine::Routine {
    NOT_BUILT("BatchLater");
    // This makes the function a coroutine, which the Routine type needs here. The NOT_BUILT call
    // is thereby part of the coroutine's body and runs when the routine does.
    co_return;
}

auto SceneStaticBatching::Batch() -> void { NOT_BUILT("Batch"); }
