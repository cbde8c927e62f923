/*
 * Switches antialiasing and the theme and desaturation effects by writing to shared profiles and
 * enabling components. A theme profile goes to the last camera, the replay camera and the
 * magnifier, and the player's preferences are written into the profile itself.
 */
#include "engine/render/Camera.h"
#include "engine/render/PostProcessing.h"
#include "level/themes/Theme.h"
#include "progress/Profile.h"
#include "view/Cameras.h"
#include "view/PIP_Camera.h"

// The part of Cameras that sets antialiasing and post-processing.

void Cameras::TurnOnMSAA() {
    RenderLastCamera()->m_AllowsMsaa = true;
    // MSAA and the profile's own antialiasing replace each other, so one goes off as the other
    // comes on.
    Theme::m_Instance->m_BuildModePostProcessingProfile->hasAntiAliasing = false;
}

void Cameras::TurnOffMSAA() {
    RenderLastCamera()->m_AllowsMsaa = false;
    const engine::PostProcessingProfile& profile = *Theme::m_Instance->m_BuildModePostProcessingProfile;
    // These fields can be written through a const profile, and the change reaches whoever shares
    // it.
    profile.hasAntiAliasing = true;
    profile.antiAliasingPreset = static_cast<int>(AntiAliasingQuality::EXTREME_PERFORMANCE);
}

void Cameras::EnableDesaturationPostFX() {
    m_DesaturatePostProcessingBehavior->SetEnabled(true);
}

void Cameras::DisableDesaturationPostFX() {
    m_DesaturatePostProcessingBehavior->SetEnabled(false);
}

void Cameras::EnableThemePostProcessing(const Effects& profile) {
    SetThemePostProcessingProfile(profile);
    m_ThemePostProcessingBehavior->SetEnabled(true);
    m_ThemePostProcessingBehavior_Replay->SetEnabled(true);
}

void Cameras::DisableThemePostProcessing() {
    m_ThemePostProcessingBehavior->SetEnabled(false);
    m_ThemePostProcessingBehavior_Replay->SetEnabled(false);
}

void Cameras::SetThemePostProcessingProfile(const Effects& profile) {
    m_ThemePostProcessingBehavior->m_Profile = m_ThemePostProcessingBehavior_Replay->m_Profile = profile;
    // Must follow the assignment, since it writes to the profiles the components hold now.
    ApplyGraphicsPrefsToAllPostFX();
    m_Instance->m_PIP_Camera->SetThemePostProcessingProfile(profile);
}

void Cameras::ApplyGraphicsPrefsToAllPostFX() {
    ApplyGraphicsPrefsToPostFX(*m_ThemePostProcessingBehavior);
    ApplyGraphicsPrefsToPostFX(*m_ThemePostProcessingBehavior_Replay);
}

void Cameras::ApplyGraphicsPrefsToPostFX(const engine::PostProcessing& component) {
    // A component may have no profile yet.
    if (!component.m_Profile) return;
    component.m_Profile->hasColorGrading = Profile::m_ColorGrading;
    const AntiAliasingQuality quality = Profile::m_AntiAliasingQuality;
    // A stored quality outside the enum leaves the preset unchanged.
    if (quality >= AntiAliasingQuality::EXTREME_PERFORMANCE &&
        quality <= AntiAliasingQuality::EXTREME_QUALITY)
        component.m_Profile->antiAliasingPreset = static_cast<int>(quality);
}
