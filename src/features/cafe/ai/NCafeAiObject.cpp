/*
 * Resolves the area that an actor shows and keeps the props that scripts hang on girls. The props
 * of all girls share one static list, whose entries carry the guid of their owner. Attaching loads
 * the prop and adds an entry, while both ways of removing go through one helper that destroys the
 * object and drops its entry together.
 */
#include "features/cafe/ai/NCafeAiObject.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/ai/NCafeProp.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/characters/NCafeGirl.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/utils/NCafeUtilsController.h"

using namespace Engine;

namespace Game {
REGISTER(NCafeAiObject)

NCafeAreaType NCafeAiObject::Area() const {
    const auto& utils = NCafeManager::Utils;
    return utils->IsEditorMode() ? utils->GetAreaTypeEditor(area) : area;
}

void NCafeAiObject::CancelEvent(const std::string& action) { NCafeManager::Ai->CancelEvent(this, action); }

// The text is tried as the guid of a living actor first, then as a girl's id under the current
// cafe role. Text that is no number, or that finds nobody, does nothing.
void NCafeAiObject::AttachItem(const std::string& girlId, const std::string& name) {
    const auto id = Text::Try<std::uint32_t>(girlId);
    if (!id) return;
    Ref<NCafeAiObject> girl = NCafeManager::Ai->GetObject(*id);
    if (!girl) girl = NCafeManager::Character->GetGirl(NCafeManager::Data->CafeRoleId(), static_cast<int>(*id));
    if (!girl) return;

    // An entry whose object is already gone doesn't count, so the prop can be hung again.
    const bool hasIt = std::ranges::any_of(sharedAttachs, [&](const SharedAttach& one) {
        return one.owner == girl->Guid && one.name == name && one.object;
    });
    if (hasIt) return;
    const NCafeProp prop = NCafeProp::Load(name);
    if (prop.prefab) sharedAttachs.push_back({girl->Guid, name, prop.Create(girl->Object())});
}

void NCafeAiObject::RemoveAttachs(auto isWanted) {
    std::erase_if(sharedAttachs, [&](const SharedAttach& one) {
        if (!isWanted(one)) return false;
        if (one.object) Scene::Destroy(one.object);
        return true;
    });
}

void NCafeAiObject::RemoveAttach(const std::string& type) {
    RemoveAttachs([&](const SharedAttach& one) { return one.name == type; });
}

// Compares with the stored guid, also for props that were attached by a girl's id.
void NCafeAiObject::RemoveAttach(std::uint32_t girlId) {
    RemoveAttachs([&](const SharedAttach& one) { return one.owner == girlId; });
}

bool NCafeAiObject::HasAttach(std::uint32_t guid) {
    return std::ranges::any_of(sharedAttachs, [&](const SharedAttach& one) { return one.owner == guid; });
}
} // namespace Game
