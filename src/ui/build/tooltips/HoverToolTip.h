#pragma once

// Shows the ToolTipText of the control on which the mouse or a pressed finger has rested for a moment. After
// a tap, a ToolTipTextMobile says what has changed.
class HoverToolTip {
  public:
    static void Update();  // uses GameUI::m_ToolTip
};
