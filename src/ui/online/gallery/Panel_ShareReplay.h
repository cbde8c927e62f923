#pragma once

#include "engine/scene/Component.h"

// Shares the replay of a run. Empty so far, and resumes nothing when it closes.
class Panel_ShareReplay : public engine::Component {
    FIELDS(Panel_ShareReplay)
    bool m_UnPauseOnExit = false;
    bool m_ResumeRecordingReplayOnExit = false;
};
