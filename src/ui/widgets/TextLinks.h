#pragma once

#include <string>
#include <string_view>

#include "engine/math/Color.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Widget.h"

namespace engine {
class Label;
}

// Makes the links in a label's text work: highlights the one under the pointer, and follows it on a click.
// The label has to take hits.
class TextLinks : public engine::Widget, public engine::HoverListener, public engine::ClickListener {
    FIELDS(TextLinks)
    engine::Ref<engine::Label> m_Label;
    engine::Color m_HighlightColor;

    static std::string AddLinkMarkup(std::string text);  // adds color and underlines to the links
    // "tip_3" opens the third tip of all. Any other link is opened as a web address.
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
