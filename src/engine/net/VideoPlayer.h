#pragma once

#include <memory>
#include <string>

#include "engine/net/Http.h"
#include "engine/scene/Component.h"
#include "engine/ui/Listeners.h"

namespace engine {

class Texture;
class Video;

// Plays an MP4 or WebM file from the web into a texture, in real time and without sound. Frames are drawn on
// a background thread and skipped when that is too slow.
class VideoPlayer : public Component {
    FIELDS(VideoPlayer)
  public:
    // Downloads and opens `url`, then calls prepareCompleted. On failure, only a warning is logged.
    void Prepare();
    void Play();  // continues a prepared video, or starts it again if it has ended
    void Pause();
    void Stop();  // cancels Prepare(), too; afterwards the video has to be prepared again

    bool IsPreparing() const { return m_State == State::Preparing; }
    bool IsPrepared() const { return m_State > State::Preparing; }
    bool IsPlaying() const { return m_State == State::Playing; }
    bool IsPaused() const { return m_State == State::Paused; }

    int Frame() const;           // -1 until prepared
    int FrameCount() const;      // 0 until prepared
    double Length() const;       // in seconds; 0 until prepared
    bool IsPictureLate() const;  // targetTexture doesn't show Frame() yet

    void Update() override;
    void Disabled() override;

    std::string url;     // http or https
    int startFrame = 0;  // the frame at which the next prepared video starts
    bool isLooping = false;
    std::shared_ptr<Texture> targetTexture;  // shows the video, scaled to fit, from Play() on
    Listeners<> prepareCompleted;
    // Called whenever the end is reached; without isLooping, the video then pauses on its last frame.
    Listeners<> loopPointReached;

  private:
    enum class State { Stopped, Preparing, Prepared, Playing, Paused };
    struct Job;

    void Fail(const std::string& reason);
    void FinishPreparing();
    void Advance(double seconds);
    void ShowPicture();

    State m_State = State::Stopped;
    Http::RequestId m_Download = 0;
    std::shared_ptr<Job> m_Job;      // the current work of the background thread
    std::shared_ptr<Video> m_Video;  // kept after Stop(), because the same video is often played again
    std::string m_VideoUrl;
    double m_Time = 0.0;
    int m_ShownFrame = -1;
};

}  // namespace engine
