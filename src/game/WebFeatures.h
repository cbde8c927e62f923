#pragma once

#include "engine/scene/Component.h"

// All that belongs to an edition with a web service: the workshop, the rankings, the weekly challenges and
// live streams. Such an edition starts it once the game has booted, and from then on it updates itself.
class WebFeatures : public engine::Component {
    FIELDS(WebFeatures)
    static void Start();
    static void Stop();  // also a stream that runs

    void Update() override;

  private:
    static inline engine::Ref<WebFeatures> m_Instance;
};
