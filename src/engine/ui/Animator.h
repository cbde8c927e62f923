#pragma once

#include <string_view>

#include "engine/ui/Widget.h"

namespace engine {

// Hears that the closing animation of its object has ended.
class AnimatorListener {
  public:
    virtual ~AnimatorListener() = default;
    virtual void OnAnimationEventTransitionedOut() = 0;
};

// Brings a window in and out, in real time: the game's own time often stands still. A window opens with the
// flag "visible" and closes without it; the flag "instant" skips the way.
class Animator : public Widget {
    FIELDS(Animator)
  public:
    void SetBool(std::string_view flag, bool value);
    bool GetBool(std::string_view flag) const;
    void Advance(float seconds);  // 0 shows the flags' state in this very frame
    bool IsClosing() const { return m_IsClosing; }

    void Change(Look& look) const override;
    void Enabled() override;
    void Disabled() override;

  private:
    bool* Flag(std::string_view flag);
    void ShowOpenness();

    float m_OpenTime = 0.2f;
    float m_CloseTime = 0.15f;
    Vector2 m_From;  // where a closed window stands, from its place
    float m_ClosedScale = 0.94f;
    bool m_IsVisible = false;
    bool m_IsInstant = false;
    bool m_IsClosing = false;
    int m_Showings = 0;
    float m_Way = 0.0f;  // 0 closed, 1 open
    Vector2 m_Shift;
};

}  // namespace engine
