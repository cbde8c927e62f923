#pragma once

#include <vector>

#include "engine/math/Box.h"
#include "engine/math/Quaternion.h"
#include "view/PointOfViewType.h"

// A stored pose of the camera, which can fit itself to the level.
class PointOfView {
  public:
    using BoundsList = std::vector<engine::Box>;
    static constexpr float DEFAULT_ORTHOGRAPHIC_SIZE = 6.0f;

    engine::Vector3 m_Pivot;
    engine::Vector3 m_Pos;
    engine::Vector3 m_DefaultPos;  // every framing starts here
    engine::Quaternion m_Rot;
    float m_OrthographicsSize = DEFAULT_ORTHOGRAPHIC_SIZE;
    PointOfViewType m_Type = PointOfViewType::BUILD;

    PointOfView() = default;
    PointOfView(PointOfViewType type, engine::Vector3 pivot, float yaw, float pitch, bool force_identity_rot);
    void CopyFrom(const PointOfView& source);  // keeps its own rotation

    // Both measure with the real camera, and put it back.
    void FrameObjects();
    void FrameScene();  // the banks as a whole; the camera keeps the new zoom

    void AdjustOrthographicSizeToFrameBounds(BoundsList list) const;
    static void AdjustCameraPositionToAnchorBookendsBuild();
    static void MakeRoomForLetters();
    static void MoveOutFromBehindBars(const BoundsList& list);
    static void AdjustCameraPositionToAnchorBookendsSim(PointOfViewType povType);
    void MakeRoomForTops(const BoundsList& list) const;
    static bool BoundsInView(const engine::Box& bounds);  // with a margin around it
    static bool WorldPosVisible(engine::Vector3 pos);
    static bool ScreenPosVisible(engine::Vector2 screenPos);

    static void AddVehiclesToBoundsList(BoundsList& list);  // where they start
    static void AddVictoryFlagsToBoundsList(BoundsList& list);
    static void AddBookEndSpawnPointsToBoundsList(BoundsList& list);
    static void AddAnchorsToBoundsList(BoundsList& list);
    static void AddAllJointsToBoundsList_UsedByOrsel(BoundsList& list);
    static void AddBookendsToBounds(BoundsList& list);
};
