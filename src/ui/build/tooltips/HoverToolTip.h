#pragma once

// Shows the ToolTipText of the control on which the mouse or a pressed finger has rested for a moment, or
// that of a value whose name a finger has tapped. After a tap on a button, a ToolTipTextMobile says what has
// changed.
class HoverToolTip {
  public:
    static void Update();  // uses GameUI::m_ToolTip
};
