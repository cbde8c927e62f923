/*
 * Takes a video from its download to pictures in a texture, driven by Update on the main thread.
 * Prepare fetches the file and a job opens it; once that is done, Update moves the time forward
 * and has jobs draw the current frame. m_Job holds one job at a time, an opening while preparing
 * and a drawing later. A job writes its results into its own fields, and Update collects them in a
 * later call. Stop drops the job, so its results are ignored.
 */
#include "engine/net/VideoPlayer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Worker.h"
#include "engine/net/Video.h"
#include "engine/render/Texture.h"

namespace engine {

// Work for the background thread. Until `isDone` is true, the main thread may access only the two atomic
// flags.
struct VideoPlayer::Job {
    std::atomic<bool> isCancelled = false;
    std::atomic<bool> isDone = false;
    std::shared_ptr<Video> video;
    std::string error;
    int frame = -1;
    Bytes pixels;

    static std::shared_ptr<Job> Start(std::function<void(Job&)> work) {
        static Worker worker;  // one thread for all players, so that no Video is ever used by two threads
        auto job = std::make_shared<Job>();
        worker.Add([job, work = std::move(work)] {
            if (!job->isCancelled) work(*job);
            // Must come last: the main thread reads the results as soon as it sees this flag. It
            // is set for cancelled jobs, too.
            job->isDone = true;
        });
        return job;
    }
};

FIELDS_OF(VideoPlayer, isLooping)

void VideoPlayer::Prepare() {
    Stop();
    m_State = State::Preparing;
    // The next Update finds m_Video and finishes the preparation, so prepareCompleted is never
    // called from within Prepare().
    if (m_Video && m_VideoUrl == url) return;
    m_Video = nullptr;
    m_VideoUrl = url;
    m_Download = Http::Get(url, [self = Ref<VideoPlayer>(this)](const HttpReply& reply) {
        if (!self) return;
        if (reply.HasFailed()) return self->Fail("it could not be fetched");
        self->m_Job = Job::Start([file = reply.body](Job& job) { job.video = Video::Open(file, job.error); });
    });
}

void VideoPlayer::Fail(const std::string& reason) {
    LogWarning("A video can't be played: " + reason);
    Stop();
}

void VideoPlayer::Play() {
    if (!IsPrepared()) return;
    if (m_Time >= Length()) m_Time = 0.0;
    m_State = State::Playing;
}

void VideoPlayer::Pause() {
    if (IsPlaying()) m_State = State::Paused;
}

void VideoPlayer::Stop() {
    m_State = State::Stopped;
    Http::Cancel(std::exchange(m_Download, 0));
    // The worker shares ownership of the job and may still be running it. Drawing stops before the
    // next decoding step, but opening a video ignores the flag.
    if (m_Job) m_Job->isCancelled = true;
    m_Job = nullptr;
    m_ShownFrame = -1;
}

void VideoPlayer::Disabled() {
    Stop();
}

int VideoPlayer::Frame() const {
    return IsPrepared() ? m_Video->FrameAt(m_Time) : -1;
}

int VideoPlayer::FrameCount() const {
    return IsPrepared() ? m_Video->FrameCount() : 0;
}

double VideoPlayer::Length() const {
    return IsPrepared() ? m_Video->Length() : 0.0;
}

bool VideoPlayer::IsPictureLate() const {
    return (IsPlaying() || IsPaused()) && targetTexture && m_ShownFrame != Frame();
}

void VideoPlayer::Update() {
    if (IsPreparing()) return FinishPreparing();
    if (IsPlaying()) Advance(Time::UnscaledFrameTime());
    ShowPicture();
}

void VideoPlayer::FinishPreparing() {
    if (m_Job && m_Job->isDone) {
        const std::shared_ptr<Job> opening = std::move(m_Job);
        if (!opening->video) return Fail(opening->error);
        m_Video = opening->video;
    }
    if (!m_Video) return;
    m_Time = m_Video->TimeOf(startFrame);
    m_State = State::Prepared;
    // Comes after the state and time are set, so that a listener can call Play() at once.
    prepareCompleted.Invoke();
}

void VideoPlayer::Advance(double seconds) {
    m_Time += seconds;
    if (m_Time < Length()) return;
    // With a length of 10 s, a time of 10.25 s becomes 0.25 s when looping, and otherwise 10 s,
    // which FrameAt maps to the last frame.
    m_Time = isLooping ? std::fmod(m_Time, Length()) : Length();
    // Pausing before the listeners run lets one of them call Play() to start again from 0.
    if (!isLooping) Pause();
    loopPointReached.Invoke();
}

// Shows the frame that the background thread has drawn, and starts the next one. If a frame is damaged, the
// one before it stays.
void VideoPlayer::ShowPicture() {
    if (m_Job && m_Job->isDone) {
        const std::shared_ptr<Job> drawn = std::move(m_Job);
        // Set even if there are no pixels, otherwise a damaged frame would be drawn again and
        // again.
        m_ShownFrame = drawn->frame;
        if (targetTexture &&
            drawn->pixels.size() == size_t{4} * targetTexture->Width() * targetTexture->Height()) {
            std::ranges::copy(drawn->pixels, targetTexture->Pixels());
            targetTexture->MarkDirty();
        }
    }
    // Frames that pass while a job runs are skipped: if frame 10 is finished when the time has
    // reached frame 13, then 13 is next.
    if (m_Job || !IsPictureLate()) return;
    m_Job = Job::Start([video = m_Video, frame = Frame(), width = targetTexture->Width(),
                        height = targetTexture->Height()](Job& job) {
        job.frame = frame;
        job.pixels = video->Draw(frame, width, height, job.isCancelled);
    });
}

}  // namespace engine
