#pragma once

// Shows the ToolTipText of the control under the mouse, once the mouse has rested there. For a finger,
// ToolTipTextMobile does this after a tap.
class HoverToolTip {
  public:
    static void Update();  // uses GameUI::m_ToolTip
};
