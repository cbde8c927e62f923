#pragma once

#include <array>
#include <memory>

#include "engine/scene/Component.h"

namespace engine {
class RawImage;
class Slider;
class Texture;
}  // namespace engine
class AsyncCapture;
class PlayReplayButton;
class PointerEvents;
class TwoStateButton;

// Plays the frames that were recorded during the last run, between two markers on a timeline.
class Panel_Replay : public engine::Component {
    FIELDS(Panel_Replay)
    engine::Ref<engine::RawImage> rawImage;
    engine::Ref<engine::Slider> timelineCurrent, timelineFrom, timelineTo;  // values are frame numbers
    engine::Ref<PointerEvents> timelineCurrentPointerEvents;
    engine::Ref<PlayReplayButton> m_PlayFromImage;
    engine::Ref<TwoStateButton> m_PlayFromTimeline;

    void Created() override;
    void Enabled() override;
    void Update() override;
    void Disabled() override;

    [[nodiscard]] bool Show(bool play);  // returns false when there is no replay
    void Hide() { _playing = false; }
    bool IsPlaying() const { return _playing; }
    void DisableTimelineMarkers();
    void ShowFrame(int index);
    static std::shared_ptr<engine::Texture> AllocateRawImageTexture(int width, int height);

    void OnPlayFromImage();
    void OnPlayFromTimeline() { OnPlayFromImage(); }
    void OnTimelineCurrentDown() { _playing = false; }

  private:
    std::array<engine::Slider*, 3> Sliders() const;
    bool PrepareTexture();
    void Advance();
    void Rewind();
    void TimelineCurrentChanged();
    void TimelineFromChanged();
    void TimelineToChanged();
    void MoveMarker(engine::Slider& marker, float frame);

    engine::Ref<AsyncCapture> _asyncCapture;
    std::shared_ptr<engine::Texture> m_Texture;
    bool _playing = false;
    int _index = 0;              // the frame to show next
    float m_ElapsedTime = 0.0f;  // seconds since the last frame was shown
};
