#pragma once

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "view/audio/AudioUtilites.h"

// Places the listener, from which all sounds are heard. The orthographic camera zooms without moving, so the
// listener stands at the point that the camera looks at, and moves away from there as the view gets wider.
class AudioListenerController : public engine::Component {
    FIELDS(AudioListenerController)
    // Volume of the ambience; x is 0 for the widest view and 1 for the closest.
    AudioUtilites::Curve AmbienceAttenuationCurve;
    engine::Vector3 _originPos;

    void Started() override;
    void LateUpdate() override;
};
