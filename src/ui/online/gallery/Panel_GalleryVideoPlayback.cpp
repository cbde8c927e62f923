// Starts, pauses and ends the replay in Panel_GalleryVideo, and shows its progress.

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/net/VideoPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "online/client/ResponseData.h"
#include "ui/online/gallery/Panel_GalleryVideo.h"
#include "ui/online/gallery/PlayReplayButton.h"
#include "ui/widgets/TwoStateButton.h"

namespace {

// The animation appears only after a moment, so that a short wait doesn't show it, and then stays long enough
// not to flicker.
constexpr float WaitAnimationStartSeconds = 0.5f;
constexpr float MinWaitAnimationEndSeconds = 1.0f;

// Cuts off fractions and doesn't turn minutes into hours, so 75.9 gives "1:15", 5 gives "0:05" and
// 3600 gives "60:00". The clamp keeps the value within the range of int before the cast.
std::string MinutesAndSeconds(double time) {
    const int seconds = static_cast<int>(std::clamp(time, 0.0, 1e6));
    return std::to_string(seconds / 60) + (seconds % 60 < 10 ? ":0" : ":") + std::to_string(seconds % 60);
}

}  // namespace

// Works as a toggle: a playing video is paused, a paused one goes on, and otherwise the replay is
// loaded from its start. Loading only asks for the preparation; PrepareCompleted then calls Play.
// The button and icon change at once, without waiting for that.
void Panel_GalleryVideo::OnPlay() {
    if (m_Entry->video.empty()) return;
    UpdateProgress();
    if (m_VideoPlayer->IsPlaying()) return PausePlayback();
    if (m_VideoPlayer->IsPaused()) {
        m_VideoPlayer->Play();
    } else {
        m_VideoPlayer->url = m_Entry->video;
        m_VideoPlayer->targetTexture = m_RenderTexture;
        m_VideoPlayer->Stop();
        m_VideoPlayer->Prepare();
    }
    m_PlayFromImage->DoPlayIconAnimation();
    m_PlayButton->TurnOff();
}

void Panel_GalleryVideo::PausePlayback() {
    m_VideoPlayer->Pause();
    m_PlayFromImage->DoPauseIconAnimation();
    m_PlayButton->TurnOn();
}

// Frame count and length are taken over here, before Play, because UpdateProgress treats a frame
// count of 0 as a video that isn't ready.
void Panel_GalleryVideo::PrepareCompleted() {
    m_WaitingForPrepare = false;
    m_FrameCount = m_VideoPlayer->FrameCount();
    m_LengthSeconds = m_VideoPlayer->Length();
    m_VideoPlayer->Play();
}

void Panel_GalleryVideo::LoopPointReached() {
    // Must come before Stop, so that the bar and the time are taken from the frame at which the
    // video ended.
    UpdateProgress();
    m_VideoPlayer->Stop();
    m_PlayButton->TurnOn();
    m_PlayFromImage->DisplayPlayIconStatic();
}

// The count goes on after the preparation has ended. Counted from 0, a wait of 0.3 seconds shows
// nothing, one of 0.7 seconds shows the animation until the count passes 1.0, and one of 3 seconds
// hides it at the next update.
void Panel_GalleryVideo::UpdateWaitAnimation() {
    m_NumSecondsWaitingForPrepare += engine::Time::UnscaledFrameTime();
    if (m_WaitingForPrepare && m_NumSecondsWaitingForPrepare > WaitAnimationStartSeconds)
        m_WaitAnimation->SetActive(true);
    if (!m_WaitingForPrepare && m_NumSecondsWaitingForPrepare > MinWaitAnimationEndSeconds)
        m_WaitAnimation->SetActive(false);
}

void Panel_GalleryVideo::UpdateProgress() {
    // Frames count from 0, so the 1 lets the last frame fill the bar: frame 149 of 300 gives 0.5
    // and frame 299 gives 1. Without a frame count there is no division, and the bar is disabled.
    const auto framesShown = static_cast<float>(m_VideoPlayer->Frame() + 1);
    const float progress =
        m_FrameCount == 0 ? 1.0f : std::clamp(framesShown / static_cast<float>(m_FrameCount), 0.0f, 1.0f);
    m_Progress->m_Fill = progress;
    m_Progress->SetEnabled(m_FrameCount > 0);
    m_DurationText->SetText(FormatDuration(progress, m_LengthSeconds));
}

std::string Panel_GalleryVideo::FormatDuration(float progress, double lengthSeconds) {
    // With progress 0.5 and a length of 75 seconds, 37.5 is cut to "0:37" before "1:15".
    return MinutesAndSeconds(static_cast<double>(progress) * lengthSeconds) + "  /  " +
           MinutesAndSeconds(lengthSeconds);
}
