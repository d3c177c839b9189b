/*
 * Holds two components for the cameras of a timeline. One borrows a render texture from the
 * timeline's pool while it is enabled and shows it in up to three images; the other makes its
 * camera follow a numbered sibling.
 */
#include "features/story/timeline/TimelineCameras.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/text/Text.h"
#include "engine/ui/Image.h"
#include "features/story/timeline/TimelineMgr.h"
#include "game/utils/Utils.h"

using namespace Engine;

REGISTER(Game::Timeline::TL_CameraRendererToTexture, Game::Timeline::TL_CopyCameraParams)

namespace Game::Timeline {
void TL_CameraRendererToTexture::Enabled() {
    if (!curCamera) curCamera = Object()->Get<Camera>();
    if (!curCamera) return;
    if (!curCamera->target) TimelineMgr::Ins()->pool->LoadRenderTexture(curCamera);
    for (const auto& image : {targetImage1, targetImage2, targetImage3}) {
        if (!image) continue;
        image->SetTexture(curCamera->target);
        const float height = image->Rect().Height();
        // Twice as wide as high: a height of 500 gives 1000 by 500.
        if (!Utils::IsWidthMatchMode()) image->Rect().SetSize({height * 2, height}); // as the texture
    }
}

void TL_CameraRendererToTexture::Disabled() {
    if (curCamera) TimelineMgr::Ins()->pool->FreeRendererTexture(curCamera);
}

void TL_CopyCameraParams::Created() { selfCamera = Object()->Get<Camera>(); }

void TL_CopyCameraParams::LateFrame() {
    const auto parent = Object()->Parent();
    // Searches only after the number has changed. If no such camera is found, `curCameraId` stays,
    // so the search is repeated next frame and the former target is followed meanwhile.
    if (cameraId != curCameraId && parent) {
        // For 7, "Camera007" is tried before "Camera7".
        auto other = parent->Child("Camera" + Text::PadLeft(std::to_string(cameraId), 3, '0'));
        if (!other) other = parent->Child("Camera" + std::to_string(cameraId));
        if (other) {
            targetCamera = other->Get<Camera>();
            curCameraId = cameraId;
        }
    }
    if (!selfCamera || !targetCamera || selfCamera == targetCamera) return;
    Object()->SetPosition(targetCamera->Object()->Position());
    Object()->SetLocalScale(targetCamera->Object()->LocalScale());
    selfCamera->halfHeight = targetCamera->halfHeight;
}
} // namespace Game::Timeline
