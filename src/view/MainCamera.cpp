#include "view/MainCamera.h"

#include "bridge/edges/BridgeEdges.h"
#include "engine/content/FieldValues.h"
#include "engine/render/Camera.h"
#include "foundation/GameState.h"
#include "progress/Profile.h"

FIELDS_OF(MainCamera)

void MainCamera::Created() {
    Object().Get<engine::Camera>()->beforeImage = BeforeImage;
}

void MainCamera::BeforeImage() {
    const bool showsStress = Profile::m_StressViewEnabled && CurrentState::GetState() == GameState::SIM;
    if (showsStress)
        BridgeEdges::SetStressColor();
    else if (m_StressViewWasEnabled)
        BridgeEdges::SetOriginalColor();
    m_StressViewWasEnabled = showsStress;
}
