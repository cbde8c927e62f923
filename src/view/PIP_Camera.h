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

// The magnifier. While the player drags something, it shows the spot under the finger, which the finger
// hides, in a corner of the screen. It moves to the other side when the finger comes near.
class PIP_Camera : public engine::Component {
    FIELDS(PIP_Camera)
    engine::Ref<engine::Camera> m_MainCamera, m_BGCamera, m_FGCamera, m_BorderCam;
    engine::Ref<engine::PostProcessing> m_ThemePostProcessingBehavior;

    void Created() override;

    // The player's setting for the input device in use. With a mouse the magnifier is off by default, because
    // a mouse pointer hides nothing.
    static PipOption& Option();

    static bool IsShown();
    void UpdateManual();
    void EnableAtFingerPos();
    void SetAllCamsActive(bool isActive);
    void SetOrthographicSize(float orthoSize);
    void SetThemePostProcessingProfile(const std::shared_ptr<const engine::PostProcessingProfile>& profile);
    engine::Vector2 GetPipCenterScreenPos() const;
    bool Covers(const engine::Element& element) const;  // partly or completely
};
