#pragma once

#include <map>

#include "view/PointOfView.h"

// The six views of the current level, and the point of the level's plane that the camera looks at.
class PointsOfView {
  public:
    static inline std::map<PointOfViewType, PointOfView> m_PointsOfView;
    static inline engine::Vector3 m_Pivot;
    // Of the screen that the fixed views are made for.
    static inline float m_FramedShape = 0.0f, m_FramedShapeOfRuns = 0.0f;

    static void OnLayoutLoaded();
    static void FrameObjects();
    // Fits the fixed views to a level that may have been edited, and tells whether they have changed. The
    // camera and the player's own views stay.
    [[nodiscard]] static bool FrameEditedLevel();
    // In every frame. A window of another shape shows the whole level again, unless the player has moved the
    // view.
    static void FollowScreenShape();
    static engine::Vector3 CalculatePivot();
    static float GetBookendsMidPointX();
    static float GetBookendsMidPointY();

    static PointOfView* GetPointOfView(PointOfViewType type);  // none, with a warning, before the first level
    static void Set(PointOfViewType type, engine::Vector3 pivot, engine::Vector3 pos, engine::Quaternion rot,
                    float orthographicSize);
    static void SetToCurrentView(PointOfViewType type);
    static PointOfView GetCurrentView();        // of the camera, without a pivot
    static bool IsShown(PointOfViewType type);  // until the player moves the camera away

    static void SetCameraImmediate(const PointOfView& view);
    static void SnapTo(PointOfViewType type);
    static void RotateTo(PointOfViewType type, float durationSeconds);
    static bool DesiredPointOfViewIsTooDifferentFromCurrentView(const PointOfView& view);
    static bool CameraAlreadyAtPointOfView(const PointOfView& view);

    static void UpdatePivotBasedOnCamera();
    // As if the camera stood that much aside. Gives the way that the pivot went.
    static engine::Vector3 UpdatePivotBasedOnCameraDisplacement(engine::Vector3 displacement);
    // Brings this point of the world back under the pointer.
    static void PanPivot(engine::Vector3 initialClickPosition);

    // The player's choice, which the profile keeps.
    static void OnRightView();
    static void OnLeftView();
    static void OnCenterView();
};
