/*
 * Keeps the clips of a controller and gives each bone and member they move one place in a common
 * list, so that a clip's curves need only indexes. Places are only ever added, so the indexes of
 * other clips stay valid when one is replaced. An override shares the graph but has its own lists,
 * so replacing clips in it leaves the original alone.
 */
#include "engine/animation/AnimatorController.h"
#include "engine/reflect/Register.h"
#include <zlib.h>

namespace Engine {
REGISTER(Animation, AnimatorController)

int Animation::Hash(std::string_view text) {
    return static_cast<int>(crc32(0, reinterpret_cast<const Bytef*>(text.data()), static_cast<uInt>(text.size())));
}

int AnimatorGraph::FindParameter(int hash) const {
    for (std::size_t i = 0; i < parameters.size(); ++i)
        if (parameters[i].hash == hash) return static_cast<int>(i);
    return -1;
}

// The place of an entry in the list, to which it is added when it isn't there.
template <class Entry, class Same>
static int PlaceOf(std::vector<Entry>& list, const Entry& entry, Same same) {
    for (std::size_t i = 0; i < list.size(); ++i)
        if (same(list[i], entry)) return static_cast<int>(i);
    list.push_back(entry);
    return static_cast<int>(list.size() - 1);
}

void AnimatorController::LinkCurves(Linked& linked) {
    // Emptied because a replaced clip is linked again. What only the old clip moved stays in the
    // common lists.
    linked.bones.clear();
    linked.members.clear();
    for (const auto& bone : linked.clip->bones) linked.bones.push_back(PlaceOf(bones, bone.name, std::equal_to<>()));
    for (const auto& member : linked.clip->members)
        linked.members.push_back(
            PlaceOf(members, {member.object, member.component, member.member, {}}, [](const auto& a, const auto& b) {
                return std::tie(a.object, a.component, a.member) == std::tie(b.object, b.component, b.member);
            }));
}

void AnimatorController::Link(std::shared_ptr<const AnimationClip> clip) {
    Linked& linked = clips.emplace_back();
    // The name must be read before the next line moves the clip away.
    linked.name = clip->name;
    linked.clip = std::move(clip);
    LinkCurves(linked);
}

Ref<AnimatorController> AnimatorController::Override(std::string copyName) const {
    auto* copy = new AnimatorController;
    copy->name = std::move(copyName);
    copy->graph = graph;
    copy->clips = clips;
    copy->bones = bones;
    copy->members = members;
    return copy;
}

bool AnimatorController::ReplaceClip(std::string_view clipName, std::shared_ptr<const AnimationClip> clip) {
    bool found = false;
    for (Linked& linked : clips) {
        // The original's name is compared and never changed, so a clip can be replaced repeatedly.
        // A null clip replaces nothing.
        if (linked.name != clipName || !clip) continue;
        linked.clip = clip;
        LinkCurves(linked);
        found = true;
    }
    // Grows by one for a successful call, however many entries matched.
    version += found;
    return found;
}

std::shared_ptr<const AnimationClip> AnimatorController::FindClip(std::string_view clipName) const {
    for (const Linked& linked : clips)
        if (linked.clip->name == clipName) return linked.clip;
    return nullptr;
}
} // namespace Engine
