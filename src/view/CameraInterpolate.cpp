#include "view/CameraInterpolate.h"

#include "bridge/Bridge.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "foundation/GameSettings.h"
#include "view/CameraControl.h"
#include "view/Cameras.h"
#include "view/PointsOfView.h"

using engine::Quaternion;
using engine::Vector3;

void CameraInterpolate::SlerpTo(Vector3 pivot, Vector3 endPos, Quaternion endRot, float endOrthographicSize,
                                float seconds, bool ease) {
    m_ElapsedSeconds = 0.0f;
    PointsOfView::UpdatePivotBasedOnCamera();  // somebody may have moved the camera without telling
    m_StartPivot = PointsOfView::m_Pivot;
    m_EndPivot = pivot;
    m_StartPos = Cameras::MainTransform().Position();
    m_EndPos = endPos;
    m_StartRot = Cameras::MainTransform().Rotation();
    m_EndRot = endRot;
    m_StartOrthographicSize = Cameras::GetOrthographicSize();
    m_EndOrthographicSize = endOrthographicSize;
    m_TransitionSeconds = seconds;
    m_Ease = ease;
    m_Slerping = true;
}

void CameraInterpolate::UpdateManual() {
    if (!m_Slerping) return;
    m_ElapsedSeconds += engine::Time::UnscaledFrameTime();
    float t = engine::Clamp01(m_ElapsedSeconds / m_TransitionSeconds);
    if (m_Ease) t = engine::SmoothStep(0.0f, 1.0f, t);

    const Vector3 pivot = PointsOfView::m_Pivot = Lerp(m_StartPivot, m_EndPivot, t);
    const Vector3 from = (m_StartPos - pivot).Normalized(), to = (m_EndPos - pivot).Normalized();
    const Vector3 away = (Quaternion::Slerp({}, Quaternion::FromTo(from, to), t) * from).Normalized();
    Cameras::MainTransform().SetPositionAndRotation(pivot + away * GameSettings::CamDistFromPivot(),
                                                    Quaternion::LookRotation(-away));
    // The zoom always eases. With m_Ease it does so twice, and starts and ends even more gently.
    Cameras::SetOrthographicSize(engine::SmoothStep(m_StartOrthographicSize, m_EndOrthographicSize, t));
    Bridge::RefreshZoomDependentVisibility();

    // During the move the camera keeps a fixed distance from the pivot. The final position may have another
    // one.
    if (engine::Approximately(t, 1.0f)) {
        Cameras::MainTransform().SetPositionAndRotation(m_EndPos, m_EndRot);
        m_Slerping = false;
    }
    CameraControl::RegisterTransformUpdate();
}
