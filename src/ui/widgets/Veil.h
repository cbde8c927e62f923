#pragma once

#include <vector>

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"

// Covers the screen behind a window, and keeps presses from what lies there. It makes that dark, too, but
// however many veils are shown, there is only one darkness, the SharedVeil. So the level stays equally dark
// while one window opens over another or takes its place.
class Veil : public engine::Graphic {
    FIELDS(Veil)
    void Enabled() override { m_Shown.push_back(this); }
    void Disabled() override { std::erase(m_Shown, this); }

    static inline std::vector<const Veil*> m_Shown;  // the last one belongs to the window in front
};

// Lies behind the window in front, and appears and fades along with the windows that have a Veil.
class SharedVeil : public engine::CanvasGroup {
    FIELDS(SharedVeil)
    SharedVeil() { m_Alpha = 0.0f; }
    void LateUpdate() override;
};
