#pragma once

#include <memory>
#include <string>

#include "engine/net/Http.h"
#include "engine/scene/Component.h"
#include "engine/ui/Listeners.h"

namespace engine {

class Texture;
class Video;

// Plays an MP4 or WebM file from the web into a texture, without sound and in real time. Its place in the
// video follows the frame's clock alone; the pictures come from another thread, and are skipped when that is
// late.
class VideoPlayer : public Component {
    FIELDS(VideoPlayer)
  public:
    // Fetches `url` and opens it. What can't be fetched or read is a warning, and is never prepared.
    void Prepare();
    void Play();  // of a prepared video: from where it stands
    void Pause();
    void Stop();  // no longer prepared, and a preparation under way is dropped; so does switching it off

    bool IsPreparing() const { return m_State == State::Preparing; }
    bool IsPrepared() const { return m_State > State::Preparing; }
    bool IsPlaying() const { return m_State == State::Playing; }
    bool IsPaused() const { return m_State == State::Paused; }

    int Frame() const;           // -1 until prepared
    int FrameCount() const;      // 0 until prepared
    double Length() const;       // in seconds; 0 until prepared
    bool IsPictureLate() const;  // the target doesn't show Frame() yet

    void Update() override;
    void Disabled() override;

    std::string url;     // http or https
    int startFrame = 0;  // where the next Prepare puts it
    bool isLooping = false;
    std::shared_ptr<Texture> targetTexture;  // the video is fitted into it, from Play on
    Listeners<> prepareCompleted;
    Listeners<> loopPointReached;  // at every end; one that doesn't loop is then paused on its last frame

  private:
    enum class State { Stopped, Preparing, Prepared, Playing, Paused };
    struct Job;

    void GiveUp(const std::string& reason);
    void FinishPreparing();
    void Advance(double seconds);
    void ShowPicture();

    State m_State = State::Stopped;
    Http::Ticket m_Download = 0;
    std::shared_ptr<Job> m_Job;      // what the other thread is doing for it
    std::shared_ptr<Video> m_Video;  // the last one is kept, for it is often played again
    std::string m_VideoUrl;
    double m_Time = 0.0;
    int m_ShownFrame = -1;
};

}  // namespace engine
