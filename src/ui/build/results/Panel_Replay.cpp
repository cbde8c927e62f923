/*
 * Plays the captured frames of a run as a picture with a timeline. Show must have returned true
 * first: it finds the capture, provides a texture of its size and sets the sliders. From then on
 * timelineCurrent drives the picture, because a change of it draws a frame, whether it comes from
 * Advance, a marker or the player. timelineFrom and timelineTo bound the part that is played.
 */
#include "ui/build/results/Panel_Replay.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/render/Texture.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/controls/Slider.h"
#include "input/PointerEvents.h"
#include "ui/PanelHelpers.h"
#include "ui/online/gallery/PlayReplayButton.h"
#include "ui/widgets/TwoStateButton.h"
#include "view/AsyncCapture.h"
#include "view/Cameras.h"

FIELDS_OF(Panel_Replay, rawImage, timelineCurrent, timelineFrom, timelineTo, timelineCurrentPointerEvents,
          m_PlayFromImage, m_PlayFromTimeline)

void Panel_Replay::Created() {
    timelineCurrentPointerEvents->RegisterOnDownDelegate([this] { OnTimelineCurrentDown(); });
}

void Panel_Replay::Enabled() {
    timelineCurrent->m_OnChange.Add(this, [this](float) { TimelineCurrentChanged(); });
    timelineFrom->m_OnChange.Add(this, [this](float) { TimelineFromChanged(); });
    timelineTo->m_OnChange.Add(this, [this](float) { TimelineToChanged(); });
    Connect(*m_PlayFromImage->m_Button, this, &Panel_Replay::OnPlayFromImage);
    Connect(*m_PlayFromTimeline->m_Button, this, &Panel_Replay::OnPlayFromTimeline);
}

void Panel_Replay::Disabled() {
    // Enabled adds the listeners anew each time, so without this they would pile up and run
    // several times per change.
    for (engine::Slider* slider : Sliders()) slider->m_OnChange.RemoveAll();
    m_PlayFromImage->m_Button->m_OnClick.RemoveAll();
    m_PlayFromTimeline->m_Button->m_OnClick.RemoveAll();
}

std::array<engine::Slider*, 3> Panel_Replay::Sliders() const {
    return {timelineCurrent, timelineFrom, timelineTo};
}

bool Panel_Replay::Show(bool play) {
    if (!Cameras::ReplayCamera()) return false;
    if (!_asyncCapture) _asyncCapture = Cameras::m_AsyncCapture;
    // A single frame would leave the sliders no range, so a replay needs at least two.
    if (!_asyncCapture || _asyncCapture->m_NumFrames <= 1 || !PrepareTexture()) return false;

    const auto lastFrame = static_cast<float>(_asyncCapture->m_NumFrames - 1);
    for (engine::Slider* slider : Sliders()) slider->SetLimits(0.0f, lastFrame);
    // Set timelineCurrent last, because moving a marker changes it.
    timelineTo->SetValue(lastFrame);
    timelineFrom->SetValue(0.0f);
    timelineCurrent->SetValue(0.0f);
    _index = 0;
    // Set after the sliders, because the listeners of the markers stop the playing.
    _playing = play;
    m_ElapsedTime = 0.0f;
    ShowFrame(0);
    if (play) m_PlayFromImage->DoPlayIconAnimation();
    return true;
}

bool Panel_Replay::PrepareTexture() {
    const int width = _asyncCapture->width(), height = _asyncCapture->height();
    if (!m_Texture || m_Texture->Width() != width || m_Texture->Height() != height)
        rawImage->m_Texture = m_Texture = AllocateRawImageTexture(width, height);
    if (!m_Texture)
        engine::LogWarning("Could not make a replay picture of " + std::to_string(width) + " x " +
                           std::to_string(height));
    return m_Texture != nullptr;
}

std::shared_ptr<engine::Texture> Panel_Replay::AllocateRawImageTexture(int width, int height) {
    if (width <= 0 || height <= 0) return nullptr;
    return std::make_shared<engine::Texture>(width, height, engine::Color::Black());
}

void Panel_Replay::DisableTimelineMarkers() {
    SetShown(*timelineFrom, false);
    SetShown(*timelineTo, false);
}

void Panel_Replay::ShowFrame(int index) {
    if (!_asyncCapture || !m_Texture) return;
    // With a ring size of 0, the frames are a plain list.
    const int slot = _asyncCapture->m_StartIndex + index, ringSize = _asyncCapture->m_MaxFrames;
    // With a start of 5 in a ring of 10, index 8 gives slot 13 and so frame 3. If there is no
    // frame, the picture before it stays.
    const AsyncCapture::Frame* frame = _asyncCapture->GetFrame(ringSize != 0 ? slot % ringSize : slot);
    if (frame && AsyncCapture::CopyFrame(*frame, *m_Texture)) m_Texture->MarkDirty();
}

void Panel_Replay::Update() {
    if (_playing && _asyncCapture) Advance();
    // Asked again, because Advance may just have rewound and stopped.
    if (_playing)
        m_PlayFromTimeline->TurnOn();
    else
        m_PlayFromTimeline->TurnOff();
}

// Advances by one recorded frame at most.
void Panel_Replay::Advance() {
    const auto framerate = static_cast<float>(_asyncCapture->framerate());
    m_ElapsedTime += engine::Time::UnscaledFrameTime();
    if (framerate <= 0.0f || m_ElapsedTime <= 1.0f / framerate) return;
    // _index runs one ahead of the picture: with timelineTo at 119, showing frame 119 makes it
    // 120, and the next step that falls due rewinds. The last frame thus keeps its full time.
    if (timelineTo->Value() < static_cast<float>(_index)) return Rewind();
    // Keeps the remainder, so the pace holds on average: at 20 frames per second, 0.06 s leaves
    // 0.01 s for the next step.
    m_ElapsedTime -= 1.0f / framerate;
    timelineCurrent->SetValue(static_cast<float>(_index++));
}

void Panel_Replay::Rewind() {
    _playing = false;
    _index = static_cast<int>(timelineFrom->Value());
    timelineCurrent->SetValue(timelineFrom->Value());
    m_PlayFromImage->DisplayPlayIconStatic();
}

void Panel_Replay::OnPlayFromImage() {
    _playing = !_playing;
    if (!_playing) return m_PlayFromImage->DoPauseIconAnimation();
    m_PlayFromImage->DoPlayIconAnimation();
    // At the end of the range, playing starts over from timelineFrom. With timelineTo at 119, a
    // value of 118.6 isn't the end yet.
    if (std::trunc(timelineCurrent->Value()) >= timelineTo->Value())
        timelineCurrent->SetValue(timelineFrom->Value());
    _index = static_cast<int>(timelineCurrent->Value());
    m_ElapsedTime = 0.0f;
}

void Panel_Replay::TimelineCurrentChanged() {
    ShowFrame(static_cast<int>(timelineCurrent->Value()));
}

void Panel_Replay::TimelineFromChanged() {
    // Keeps at least one frame between the markers: with timelineTo at 50, a drag to 60 ends at
    // 49.
    MoveMarker(*timelineFrom, std::min(timelineFrom->Value(), timelineTo->Value() - 1.0f));
}

void Panel_Replay::TimelineToChanged() {
    MoveMarker(*timelineTo, std::max(timelineTo->Value(), timelineFrom->Value() + 1.0f));
}

void Panel_Replay::MoveMarker(engine::Slider& marker, float frame) {
    _playing = false;
    // This can call the marker's listener again, but the value is settled by then, so the second
    // pass asks for the same frame.
    marker.SetValue(std::trunc(frame));
    timelineCurrent->SetValue(std::trunc(frame));
}
