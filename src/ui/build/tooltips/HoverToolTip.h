#pragma once

// Says what the control under a resting mouse does. A finger gets the same by a tap (ToolTipTextMobile).
class HoverToolTip {
  public:
    static void Update();  // in the hub's box for tooltips
};
