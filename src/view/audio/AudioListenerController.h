#pragma once

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "view/audio/AudioUtilites.h"

// The player's ears. The camera is always equally far away and only seems to come closer, so they stand where
// it looks, and step back as the view widens.
class AudioListenerController : public engine::Component {
    FIELDS(AudioListenerController)
    AudioUtilites::Curve AmbienceAttenuationCurve;  // from the widest view at 0 to the closest at 1
    engine::Vector3 _originPos;

    void Started() override;
    void LateUpdate() override;
};
