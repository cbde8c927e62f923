#pragma once

#include <cstdint>
#include <vector>

#include "engine/ui/Image.h"

// Covers the screen behind a window: makes it dark, and keeps presses from what lies there. All veils share
// one darkness. So the level stays equally dark while one window opens over another or takes its place.
class Veil : public engine::Image {
    FIELDS(Veil)
    void Created() override;
    void Enabled() override { m_Shown.push_back(this); }
    void Disabled() override { std::erase(m_Shown, this); }
    void Paint(const engine::Brush& brush, const engine::Rect& rect) const override;

    float Shade() const;  // the share of the light that this veil takes, from 0 to 1

  private:
    static float Openness(size_t first);

    static inline std::vector<const Veil*> m_Shown;  // the last one belongs to the window in front
    // How open the windows count as, all together, and the frame in which that was so.
    static inline float m_SharedOpenness = 0.0f;
    static inline int64_t m_Frame = 0;
};
