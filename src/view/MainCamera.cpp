/*
 * Hooks into the camera's rendering to recolor the bridge for the stress view.
 */
#include "view/MainCamera.h"

#include "bridge/edges/BridgeEdges.h"
#include "engine/content/FieldValues.h"
#include "engine/render/Camera.h"
#include "foundation/GameStateManager.h"
#include "progress/Profile.h"

FIELDS_OF(MainCamera)

void MainCamera::Created() {
    Object().Get<engine::Camera>()->beforeRender = UpdateStressColors;
}

void MainCamera::UpdateStressColors() {
    const bool showsStress = Profile::m_StressViewEnabled && GameStateManager::GetState() == GameState::SIM;
    // Stress colors are set again before each render, but the original colors are restored once,
    // when the view goes off.
    if (showsStress)
        BridgeEdges::SetStressColor();
    else if (m_StressViewWasEnabled)
        BridgeEdges::SetOriginalColor();
    m_StressViewWasEnabled = showsStress;
}
