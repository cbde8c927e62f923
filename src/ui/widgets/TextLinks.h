#pragma once

#include <string>
#include <string_view>

#include "engine/math/Color.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Widget.h"

namespace engine {
class Label;
}

// Brings the links in a label's text to life: the one under the pointer lights up, and a click follows it.
// The label has to take hits.
class TextLinks : public engine::Widget, public engine::HoverListener, public engine::ClickListener {
    FIELDS(TextLinks)
    engine::Ref<engine::Label> m_Label;
    engine::Color m_HighlightColor;

    static std::string Marked(std::string text);  // so that its links can be told from other words
    // "tip" is the level's own, "tip_3" the third of all. Any other link is an address, of which only those
    // of the web are opened.
    static void Follow(std::string_view link);
    std::string HoveredLink() const;

    bool IsPainted() const override { return true; }
    void Paint(const engine::Brush& brush, const engine::Rect& rect) const override;
    void PointerEntered() override { m_IsHovered = true; }
    void PointerLeft() override { m_IsHovered = false; }
    void Disabled() override { m_IsHovered = false; }
    void Clicked(engine::PointerEvent& event) override;

  private:
    bool m_IsHovered = false;
};
