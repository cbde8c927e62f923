#include "progress/Profile.h"

#include <algorithm>
#include <cstdlib>

#include "engine/math/Numbers.h"
#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"
#include "input/Bindings.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/ProfileProxy.h"
#include "ui/settings/Panel_SettingsGraphics.h"
#include "view/Cameras.h"
#include "view/Replays.h"
#include "view/audio/AudioMixerManager.h"

// Sets the values of a new player, except for the tips that were seen and the name for live streams.
void Profile::Init() {
    ProfileProxy defaults;
    defaults.m_ViewedTipLocIds = m_ViewedTipLocIds;
    defaults.m_TwitchUsername = m_TwitchUsername;
    m_Version = CURRENT_VERSION;
    defaults.ApplySettings(m_Version);
}

void Profile::DeserializeProxy(const ProfileProxy& proxy) {
    constexpr float MaxEventEditorHeight = 0.75f;
    const int version = std::min(proxy.m_Version, CURRENT_VERSION);
    proxy.ApplySettings(version);
    m_EventEditorScreenHeightNormalized = std::min(m_EventEditorScreenHeightNormalized, MaxEventEditorHeight);
    m_MouseWheelSpeedNormalized = engine::Clamp01(m_MouseWheelSpeedNormalized);
    // These versions stored ten times the value.
    if (version >= 16 && version <= 55) m_MouseWheelSpeedNormalized *= 0.1f;

    if (version >= 13) {
        m_StoredBindings = proxy.m_Bindings;
        ApplyStoredBindings();
    }
    m_StoredProgress.Reset();
    // Files before version 26 don't hold the campaign's progress, and those before 37 no workshop levels.
    if (version >= 26) {
        m_StoredProgress.m_State = proxy.m_CampaignLevels;
        // Progress that was already read from its own file is merged, not replaced.
        const CampaignLevelStates known = Campaign::m_CampaignProgress.m_State;
        ApplyCampaignLevels(proxy.m_CampaignLevels);
        if (m_ProfileProgressReadAttempted) Campaign::m_CampaignProgress.Merge(known);
    }
    if (version >= 37) ApplySolvedWorkshopLevels(proxy.m_SolvedWorkshopIds);
}

void Profile::Apply() {
    ApplyVolumes();
    ApplyResolution();
    ApplyGraphicsSettings();
    ApplyReplaySetting();
    Localize::SwitchToLanguage(m_Language);
}

void Profile::ApplyVolumes() {
    AudioMixerManager::SetPercentages(m_MasterVolume, m_SFXVolume, m_MusicVolume, m_UIVolume);
}

// A phone always uses its own resolution. On a desktop, the stored resolution may come from a machine with a
// larger display: then the largest that this display offers is used.
void Profile::ApplyResolution() {
    if (engine::Device::IsPhone() || m_ScreenWidth <= 0 || m_ScreenHeight <= 0) return;
    const std::vector<engine::Screen::Resolution> available = engine::Screen::Resolutions();
    const auto stored = std::ranges::find_if(available, [](const engine::Screen::Resolution& each) {
        return each.width == m_ScreenWidth && each.height == m_ScreenHeight;
    });
    const engine::Screen::Resolution size = stored != available.end() ? *stored : available.back();
    engine::Screen::SetResolution(size.width, size.height, m_FullScreen);
}

void Profile::ApplyGraphicsSettings() {
    Panel_SettingsGraphics::ApplyGraphicsQualitySettings(m_VsyncCount);
}

void Profile::ApplyReplaySetting() {
    AsyncCapture* capture = Cameras::m_AsyncCapture.Get();
    if (m_Replays && capture && !capture->m_Initialized)
        capture->Init(Replays::m_ReplayQuality, Replays::MAX_SECONDS_PER_REPLAY);
}

void Profile::ApplyBindings(const std::vector<BindingProxy>& bindings) {
    for (const BindingProxy& stored : bindings) {
        Binding* binding = Bindings::GetBinding(stored.m_BindingType);
        if (!binding) continue;
        binding->m_KeyCode = stored.m_KeyCode;
        binding->m_AltKeyCode = stored.m_AltKeyCode;
    }
}

void Profile::ApplyStoredBindings() {
    if (m_StoredBindings.empty() || Bindings::m_Bindings.empty()) return;
    ApplyBindings(m_StoredBindings);
    Bindings::CheckForSpecialDuplicates();
}

void Profile::ApplyCampaignLevels(const CampaignLevelStates& levels) {
    if (!levels.empty()) Campaign::m_CampaignProgress.m_State = levels;
}

void Profile::ApplySolvedWorkshopLevels(const std::map<std::string, CampaignLevelStatus>& levels) {
    Workshop::m_SolvedLevelIds = levels;
}

int Profile::GetVsyncCountClosestTo30FPS() {
    const int rate = engine::Screen::CurrentResolution().refreshRate;
    const auto distance = [rate](int divisor) { return std::abs(rate / divisor - 30); };
    int best = 1;
    for (int divisor = 2; divisor <= 4; divisor++)
        if (distance(divisor) < distance(best)) best = divisor;
    return best;
}
