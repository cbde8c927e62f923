#pragma once

namespace engine {
class Element;
}
class ToolTip;

// Shows the ToolTipText of the control on which the mouse or a pressed finger has rested for a moment, or
// that of a value whose name a finger has tapped. After a tap on a button, a ToolTipTextMobile says what has
// changed.
class HoverToolTip {
  public:
    static void Update();  // uses GameUI::m_ToolTip

    // Places a box on the side of the control that faces the middle of the screen, so that it covers neither
    // the control's bar nor the pointer.
    static void PlaceBeside(ToolTip& box, const engine::Element& control);
};
