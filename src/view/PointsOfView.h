#pragma once

#include <map>

#include "view/PointOfView.h"

// The six views of the current level, the switching between them, and the pivot: the point in the level's
// plane (z = 0) at which the camera looks.
class PointsOfView {
  public:
    static inline std::map<PointOfViewType, PointOfView> m_PointsOfView;
    static inline engine::Vector3 m_Pivot;

    static void OnLayoutLoaded();
    static void FrameObjects();
    // Computes the views again for a level that may have been edited, and returns whether the one for
    // building has changed. The camera and the player's custom views stay as they are.
    [[nodiscard]] static bool FrameEditedLevel();
    // Call in every frame. Shows the whole level again, unless the player has moved the camera.
    static void ReframeIfAspectRatioChanged();
    static engine::Vector3 CalculatePivot();
    static float GetBookendsMidPointX();
    static float GetBookendsMidPointY();

    // Null, with a warning, before the first level was loaded.
    static PointOfView* GetPointOfView(PointOfViewType type);
    static void Set(PointOfViewType type, engine::Vector3 pivot, engine::Vector3 pos, engine::Quaternion rot,
                    float orthographicSize);
    static void StoreCurrentView(PointOfViewType type);
    static PointOfView GetCurrentView();        // as the camera shows it now; has no pivot
    static bool IsShown(PointOfViewType type);  // whether the camera still shows exactly this view

    // Show a view. SetCameraImmediate and SnapTo jump there, RotateTo moves the camera, unless it would have
    // to turn very far.
    static void SetCameraImmediate(const PointOfView& view);
    static void SnapTo(PointOfViewType type);
    static void RotateTo(PointOfViewType type, float durationSeconds);
    static bool DesiredPointOfViewIsTooDifferentFromCurrentView(const PointOfView& view);
    static bool CameraAlreadyAtPointOfView(const PointOfView& view);

    static void UpdatePivotBasedOnCamera();
    // Computes m_Pivot as if the camera had moved by `displacement`. Returns how far the pivot has moved.
    static engine::Vector3 UpdatePivotBasedOnCameraDisplacement(engine::Vector3 displacement);
    // Moves the camera so that the pointer is again over initialClickPosition (in the world).
    static void PanPivot(engine::Vector3 initialClickPosition);

    // Switch the camera and store the choice in the profile.
    static void OnRightView();
    static void OnLeftView();
    static void OnCenterView();
};
