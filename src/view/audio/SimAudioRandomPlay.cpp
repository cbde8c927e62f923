/*
 * Counts down while a run is going on, plays the sound at the object's position and draws the next
 * waiting time. In other game states the countdown stands still.
 */
#include "view/audio/SimAudioRandomPlay.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "foundation/GameStateManager.h"
#include "view/audio/SimAudio.h"

FIELDS_OF(SimAudioRandomPlay, m_AudioGroup, m_MinReplaySeconds, m_MaxReplaySeconds)

void SimAudioRandomPlay::StartCountdown() {
    static engine::Random random;
    // The sign of the draw is dropped: with limits of 2 and 6 seconds, a draw of -0.25 gives 3
    // seconds.
    m_CountdownTimer = engine::Lerp(m_MinReplaySeconds, m_MaxReplaySeconds, std::fabs(random.Next()));
}

void SimAudioRandomPlay::Update() {
    if (GameStateManager::GetState() != GameState::SIM) return;
    m_CountdownTimer -= engine::Time::UnscaledFrameTime();
    if (m_CountdownTimer >= 0.0f) return;
    SimAudio::Play(m_AudioGroup, GetTransform().Position(), false);
    StartCountdown();
}
