#pragma once

// Shows the ToolTipText of the control under the mouse, once the mouse has rested there, or that of a control
// that answers a finger's tap. On the bars, ToolTipTextMobile answers fingers.
class HoverToolTip {
  public:
    static void Update();  // uses GameUI::m_ToolTip
};
