#pragma once

#include <memory>

#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {
class Camera;
class Element;
class PostProcessing;
struct PostProcessingProfile;
}  // namespace engine
enum class PipOption : int;

// A finger hides the spot that it works on. While it drags, that spot is shown in a corner of the screen,
// which makes way when the finger comes near.
class PIP_Camera : public engine::Component {
    FIELDS(PIP_Camera)
    engine::Ref<engine::Camera> m_MainCamera, m_BGCamera, m_FGCamera, m_BorderCam;
    engine::Ref<engine::PostProcessing> m_ThemePostProcessingBehavior;

    void Created() override;

    // The player's choice for the hand that he plays with. A mouse covers nothing, so it begins without.
    static PipOption& Option();

    void UpdateManual();
    void EnableAtFingerPos();
    void SetAllCamsActive(bool isActive);
    void SetOrthographicSize(float orthoSize);
    void SetThemePostProcessingProfile(const std::shared_ptr<const engine::PostProcessingProfile>& profile);
    engine::Vector2 GetPipCenterScreenPos() const;
    bool Covers(const engine::Element& element) const;  // in part or whole
};
