#pragma once

#include <optional>

#include "engine/math/Rect.h"
#include "engine/ui/AfterLayout.h"

class Sights;

// For words over the level. They stand at their element's own place, or so near to it that they hide nothing
// that the player needs to see (Sights). There they stay until their size, their own place or the view
// has changed, or something comes to lie over them.
class FreeRoom : public engine::AfterLayout {
    FIELDS(FreeRoom)
    void Enabled() override;
    void LaidOut() override;

  private:
    void Choose(Sights& sights, const engine::Rect& home, float scale);

    // In the last frame: the element's own position and size, and where a square metre of the level was.
    engine::Vector2 m_Home, m_Size, m_View[2];
    bool m_IsLate = false;                   // one of these has changed since the place was chosen
    std::optional<engine::Vector2> m_Given;  // the position that the element got here
    engine::Vector2 m_Way;                   // from home to there
    float m_Taken = -1.0f;  // the pixels that had to be covered there; -1 before the first choice
};
