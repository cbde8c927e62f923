#pragma once

#include <vector>

#include "engine/math/Box.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Rect.h"
#include "view/PointOfViewType.h"

// A stored view of the level: a camera pose and its orthographic size. Can compute both so that the whole
// level is visible.
class PointOfView {
  public:
    using BoundsList = std::vector<engine::Box>;
    static constexpr float DEFAULT_ORTHOGRAPHIC_SIZE = 6.0f;

    engine::Vector3 m_Pivot;
    engine::Vector3 m_Pos;
    engine::Vector3 m_DefaultPos;  // FrameObjects starts from this position
    engine::Quaternion m_Rot;
    float m_OrthographicsSize = DEFAULT_ORTHOGRAPHIC_SIZE;
    float m_AspectRatio = 0.0f;  // of the screen for which FrameObjects has computed this view
    PointOfViewType m_Type = PointOfViewType::BUILD;

    PointOfView() = default;
    // Looks at the pivot from the given angles, in degrees. With force_identity_rot the camera looks straight
    // along the z axis instead.
    PointOfView(PointOfViewType type, engine::Vector3 pivot, float yaw, float pitch, bool force_identity_rot);
    void CopyFrom(const PointOfView& source);  // all but the rotation

    // FrameObjects and FrameScene compute this view so that the level fits into the screen. They move the
    // main camera to measure, and then restore its pose.
    void FrameObjects();
    // FrameScene frames only the two banks, and leaves the new orthographic size in the main camera.
    void FrameScene();

    void AdjustOrthographicSizeToFrameBounds(BoundsList list) const;
    static void AdjustCameraPositionToAnchorBookendsBuild();
    static void ZoomOutToShowLabels();
    static void MoveOutFromBehindBars(const BoundsList& list);
    static void AdjustCameraPositionToAnchorBookendsSim(PointOfViewType povType);
    void FrameTallObjects(const BoundsList& list) const;
    static bool BoundsInView(const engine::Box& bounds);  // including a margin
    static bool WorldPosVisible(engine::Vector3 pos);
    static bool ScreenPosVisible(engine::Vector2 screenPos);
    static engine::Rect ScreenRectBetweenBars();  // what the bars leave free of the screen, in pixels

    static void AddVehiclesToBoundsList(BoundsList& list);  // at their starting positions
    static void AddVictoryFlagsToBoundsList(BoundsList& list);
    static void AddBookEndSpawnPointsToBoundsList(BoundsList& list);
    static void AddAnchorsToBoundsList(BoundsList& list);
    static void AddAllJointsToBoundsList_UsedByOrsel(BoundsList& list);
    static void AddBookendsToBounds(BoundsList& list);
};
