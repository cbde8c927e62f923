#pragma once

// The buttons of the materials, with what is left of each.
class Panel_Materials {
  public:
    static void RefreshLimits() {}
    static void SetMaterialIconsAlpha() {}
};
