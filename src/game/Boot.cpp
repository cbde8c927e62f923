#include "game/Boot.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Device.h"
#include "engine/platform/Quality.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Window.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneLoading.h"
#include "engine/ui/Label.h"
#include "foundation/GamePersistentPath.h"
#include "foundation/Localize.h"
#include "online/platform/GooglePlayServicesCloudSave.h"
#include "online/platform/GooglePlayServicesManager.h"
#include "progress/Profile.h"

FIELDS_OF(Boot, m_LoadingStatusText)

void Boot::Created() {
    engine::Time::SetScale(1.0f);
    Localize::SwitchToLanguage(Localize::GetSystemLanguage());  // until the profile is read
    m_LoadingStatusText->m_Color = engine::Color::White();
}

void Boot::Update() {
    if (m_Initialized) {
        GooglePlayServicesManager::CheckForTimeOut();
        GooglePlayServicesCloudSave::UpdateManual();
        Pulse();
        SkipMostFrames();
        return StartMainScene();
    }
    // Another instance of the game is running. This asks again in each frame, because the player may close
    // it.
    if (!GamePersistentPath::TryLock()) return m_LoadingStatusText->SetKey("UI_GAME_IS_OPEN");
    m_LoadingStatusText->SetKey("UI_LOADING");
    m_BootStartTime = engine::Time::Now();
    GooglePlayServicesManager::Init();
    GooglePlayServicesManager::SignIn();
    // The main scene loads a bit in each frame, so the frame rate must not be limited.
    engine::Quality::SetVerticalSyncCount(0);
    engine::Window::SetFrameRate(-1);
    CapResolutionWhenLowOnMemory();
    m_Initialized = true;
}

void Boot::CapResolutionWhenLowOnMemory() {
    if (engine::Device::MemoryMegabytes() >= LOW_MEMORY_MEGABYTES) return;
    const engine::Screen::Resolution screen = engine::Screen::CurrentResolution();
    const int longest = std::max(screen.width, screen.height);
    if (longest <= MAX_RES_WHEN_LOW_MEMORY) return;
    const float scale = static_cast<float>(MAX_RES_WHEN_LOW_MEMORY) / static_cast<float>(longest);
    const auto capped = [&](int side) { return engine::RoundToInt(scale * static_cast<float>(side)); };
    engine::Screen::SetResolution(capped(screen.width), capped(screen.height), true);
}

void Boot::Pulse() {
    m_Theta += FREQUENCY * engine::Time::UnscaledFrameTime();
    const float fraction = (engine::Sin(m_Theta) + 1.0f) * 0.5f;
    m_LoadingStatusText->m_Color = Lerp(engine::Color::White(), m_LoadTextTransparentColor, fraction);
}

// Showing a frame may take longer than the loading that it does. The pause counts from the end of the last
// one shown, so that a slow graphics device doesn't slow down the loading as well.
void Boot::SkipMostFrames() {
    constexpr double Pause = 0.05;
    const double now = engine::Time::SinceStart();
    if (m_WasLastFrameShown) m_LastFrameShownTime = now;
    m_WasLastFrameShown = now - m_LastFrameShownTime >= Pause;
    if (!m_WasLastFrameShown) engine::SkipDrawingThisFrame();
}

void Boot::StartMainScene() {
    if (!m_MainScene) {
        m_MainScene = engine::SceneLoading::LoadInBackground(MAIN_SCENE, engine::SceneMode::Replace);
        m_MainScene->mayActivate = false;
    }
    if (m_MainScene->progress < engine::SceneLoad::Ready) return;
    // If the phone's services don't answer, the game starts without them.
    if (engine::Time::Now() - m_BootStartTime > BOOT_TIMEOUT_SECONDS)
        GooglePlayServicesManager::HandleSignInFailure();
    if (!GooglePlayServicesManager::SignInCompleted() || !Profile::ProfileReadAttempted()) return;
    if (engine::HasWindow()) engine::Device::ReserveMemory();
    m_MainScene->mayActivate = true;
}
