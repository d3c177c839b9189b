/*
 * Finds objects in the loaded scenes and tells where they show on the screen. WalkScenes hands
 * each root to WalkBelow, which calls the visitor for everything beneath it but not for the root
 * itself. ScreenCenter builds on ScreenCorners, so both follow the same rule for cameras.
 */
#include "app/devtools/SceneWalk.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"

namespace Game {
using namespace Engine;

std::string ScenePath(const Ref<SceneObject>& object) {
    if (!object) return "";
    std::string path = object->Name();
    // Climbs to the top and puts each name in front: "BtnBack", "Panel/BtnBack", and so on. There
    // is no leading "/", unlike in the paths of WalkScenes.
    for (auto above = object->Parent(); above; above = above->Parent()) path.insert(0, above->Name() + "/");
    return path;
}

void WalkBelow(const Ref<SceneObject>& parent, const std::string& path, const SceneVisit& visit) {
    // Serves as the queue: children go to the end while `next` moves forward, which gives the
    // order level by level without recursion.
    std::vector<SceneNode> nodes{{path, parent}};
    for (std::size_t next = 0; next < nodes.size(); ++next) {
        // Must be a copy: push_back below may move the vector's contents and leave a reference
        // dangling.
        const SceneNode above = nodes[next];
        if (!above.object) continue; // a visit has destroyed it
        for (const Ref<SceneObject>& child : above.object->Children()) {
            // Queued before the visit, but its own children are read only when its turn comes, so
            // what the visitor adds below it is walked too.
            nodes.push_back({above.path + "/" + child->Name(), child});
            visit(SceneNode(nodes.back()));
        }
    }
}

void WalkScenes(const SceneVisit& visit) {
    for (const Ref<Scene>& scene : Scene::AllLoaded()) {
        for (const Ref<SceneObject>& root : scene->Roots()) {
            // Stands inside the loop over the roots, so an exception from one, the visitor's
            // included, skips only the rest of that tree.
            try {
                WalkBelow(root, "/" + root->Name(), visit);
            } catch (const std::exception&) { // the other roots are worth showing all the same
                continue;
            }
        }
    }
}

std::array<Vec3, 4> ScreenCorners(const UiRect& rect) {
    std::array<Vec3, 4> corners = rect.WorldCorners();
    const auto canvas = Canvas::Of(rect.Object());
    const auto camera = canvas ? canvas->EventCamera() : nullptr;
    // Without a canvas or an event camera, the world corners are returned unchanged, just as for
    // the main camera.
    if (!camera || camera == Camera::Main()) return corners;

    for (Vec3& corner : corners) {
        corner = camera->WorldToScreen(corner);
        // Drops the depth that the conversion leaves in z, since only the place on the screen
        // counts.
        corner.z = 0;
    }
    return corners;
}

Vec3 ScreenCenter(const UiRect& rect) {
    const auto corners = ScreenCorners(rect);
    // Corners 0 and 2 are opposite, bottom left and top right: (100, 50) and (300, 150) give (200,
    // 100).
    return (corners[0] + corners[2]) / 2;
}
} // namespace Game
