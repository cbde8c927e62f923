#pragma once

#include <cstdint>
#include <vector>

#include "engine/ui/Image.h"

// Covers the screen behind a window: makes it dark, and keeps presses from what lies there. All of them
// share one darkness, so the level stays equally dark while one window opens over another or takes its place.
class ScreenDuck : public engine::Image {
    FIELDS(ScreenDuck)
    void Created() override;
    void Enabled() override { m_Shown.push_back(this); }
    void Disabled() override { std::erase(m_Shown, this); }
    void Paint(const engine::Brush& brush, const engine::Rect& rect) const override;

    float GetOpacity() const;

  private:
    static float MaxOpenness(size_t first);

    static inline std::vector<const ScreenDuck*> m_Shown;  // the last one belongs to the window in front
    // How far the windows together counted as open when last drawn, and in which frame that was.
    static inline float m_SharedOpenness = 0.0f;
    static inline int64_t m_Frame = 0;
};
