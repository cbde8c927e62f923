/*
 * Hooks into the camera on the same object, so that just before it renders, an enabled stress view
 * gives way to the original colors.
 */
#include "view/ReplayCamera.h"

#include "bridge/edges/BridgeEdges.h"
#include "engine/content/FieldValues.h"
#include "engine/render/Camera.h"
#include "progress/Profile.h"

FIELDS_OF(ReplayCamera)

void ReplayCamera::Created() {
    Object().Get<engine::Camera>()->beforeRender = [] {
        if (Profile::m_StressViewEnabled) BridgeEdges::SetOriginalColor();
    };
}
