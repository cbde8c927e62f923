#pragma once

#include <string_view>

#include "engine/ui/Widget.h"

namespace engine {

// Implemented by components that have to know when their object's closing animation has ended.
class AnimatorListener {
  public:
    virtual ~AnimatorListener() = default;
    virtual void OnAnimationEventTransitionedOut() = 0;
};

// Animates a window when it opens and closes, in real time, because the game's time often stands still.
// Setting the flag "visible" opens the window and clearing it closes the window. The flag "instant" skips the
// animation.
class Animator : public Widget {
    FIELDS(Animator)
  public:
    void SetBool(std::string_view flag, bool value);
    bool GetBool(std::string_view flag) const;
    void Advance(float seconds);  // 0 seconds show a window with the flag "instant" in its new state at once
    bool IsClosing() const { return m_IsClosing; }

    void ModifyLook(Look& look) const override;
    void Enabled() override;
    void Disabled() override;

  private:
    bool* Flag(std::string_view flag);
    void ApplyOpenness();

    float m_OpenTime = 0.2f;
    float m_CloseTime = 0.15f;
    Vector2 m_From;  // offset of a closed window from its normal position
    float m_ClosedScale = 0.94f;
    bool m_IsVisible = false;
    bool m_IsInstant = false;
    bool m_IsClosing = false;
    int m_ShowCount = 0;      // how often the component was enabled; tells its callbacks apart
    float m_Openness = 0.0f;  // from 0 (closed) to 1 (open)
    Vector2 m_AppliedOffset;  // part of the element's position
};

}  // namespace engine
