/*
 * Sets the engine's picture options. Vertical sync is switched off and a frame rate set in its
 * place: at a refresh rate of 60, a vsyncCount of 2 gives 30, while 0 or less passes 0.
 */
#include "ui/menus/Panel_SettingsGraphics.h"

#include "engine/platform/Quality.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Window.h"
#include "view/Cameras.h"

void Panel_SettingsGraphics::ApplyGraphicsQualitySettings(int vsyncCount) {
    engine::Quality::SetVerticalSyncCount(0);
    engine::Quality::SetAntiAliasing(4);
    engine::Quality::SetShadows(false);
    if (Cameras::m_Instance) Cameras::ApplyGraphicsPrefsToAllPostFX();
    engine::Window::SetFrameRate(vsyncCount > 0 ? engine::Screen::CurrentResolution().refreshRate / vsyncCount
                                                : 0);
}
