#include "level/SandboxItemLabel.h"

#include "engine/content/FieldValues.h"
#include "engine/picking/BoxCollider.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/GameStateManager.h"
#include "game/GameStateSandbox.h"
#include "game/build/GameStateBuild.h"
#include "level/SandboxItems.h"
#include "view/Cameras.h"
#include "view/PIP_Camera.h"

FIELDS_OF(SandboxItemLabel, m_Background, m_Text, m_TextColor, m_TextColorDesaturated, m_BackgroundColor,
          m_BackgroundColorDesaturated)

void SandboxItemLabel::Created() {
    m_Collider = Object().Get<engine::BoxCollider>();
    if (m_Collider) m_Collider->m_Size = {1.3f, 1.5f, 2.0f};
}

void SandboxItemLabel::UpdateManual(const std::string& text) {
    const bool isFlyingBack =
        GameStateManager::GetPrevState() == GameState::SIM &&
        (GameStateBuild::m_CameraInTransition || GameStateSandbox::m_CameraInTransition);
    Object().SetActive(!isFlyingBack && !text.empty());
    if (!Object().IsActive()) return;

    engine::Transform& pose = GetTransform();
    pose.SetPositionAndRotation({pose.Position().XY(), SandboxItems::DEFAULT_FLOATING_TEXT_Z}, {});
    // Above a vehicle that faces left it would read backwards.
    const engine::Vector3 scale = pose.LocalScale();
    if (pose.Scale().x < 0.0f) pose.SetLocalScale({-scale.x, scale.y, scale.z});
    m_Text->SetText(text);

    engine::SceneObject& plate = m_Background->Object();
    plate.SetActive(GameStateManager::GetState() == GameState::BUILD);
    const float perStep = 0.32f / plate.Parent()->transform.LocalScale().x;  // in units of its canvas
    plate.Get<engine::Element>()->SetSize({perStep * GetScaleX(text.size()), perStep * 4.3f});

    // Canvases are painted after all cameras, so it would lie on top of the magnifier.
    const PIP_Camera* magnifier = Cameras::m_Instance ? Cameras::m_Instance->m_PIP_Camera.Get() : nullptr;
    plate.Parent()->SetActive(!magnifier || !magnifier->Covers(m_Background->GetElement()));
}

float SandboxItemLabel::GetScaleX(size_t numChars) {
    constexpr float Short[] = {4.0f, 4.0f, 5.5f, 7.0f, 8.0f};
    return numChars < std::size(Short) ? Short[numChars] : 2.0f * static_cast<float>(numChars);
}

void SandboxItemLabel::SetDesaturated(bool desaturated) {
    m_Text->m_Color = desaturated ? m_TextColorDesaturated : m_TextColor;
    m_Background->m_Color = desaturated ? m_BackgroundColorDesaturated : m_BackgroundColor;
}
