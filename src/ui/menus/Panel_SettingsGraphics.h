#pragma once

// The settings' tab about the picture. It has no widgets yet.
class Panel_SettingsGraphics {
  public:
    // The effects take their own settings from the profile.
    static void ApplyGraphicsQualitySettings(int vsyncCount);
};
