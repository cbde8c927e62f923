#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

// Groups workshop levels by win rate, which is the share of players who solve them.
struct WorkshopWinRateBuckets {
    FIELDS(WorkshopWinRateBuckets)
    std::vector<engine::Vector2> m_Buckets;    // lowest and highest win rate, 0 to 1
    std::vector<std::string> m_TooltipLocIds;  // one for each bucket
};

// Values for tuning the game. They are loaded with the main scene, from content/templates/game_settings.json.
// Lengths are in metres, angles in degrees. An orthographic size is half the height that the camera sees.
class GameSettings : public engine::Component {
    FIELDS(GameSettings)
    static inline engine::Ref<GameSettings> m_Instance;

    std::string m_DefaultTheme;
    std::string m_StoreLink;  // where the game can be rated; set for each store
    int m_WorldWidth = 0;
    int m_WorldMinY = 0;
    int m_WorldMaxY = 0;
    float m_NodeRadius = 0.0f;
    float m_BridgeWidth = 0.0f;
    float m_TerrainOverhang = 0.0f;     // how far the grass hangs over the edge of a bank
    float m_MiddleTerrainWidth = 0.0f;  // of an island
    float m_MaxSecondsLightsOnAfterVictoryFlagReached = 0.0f;
    // Faster panning than this, in a frame and in the units of GameInput::GetMouseMovement, would keep the
    // release from pasting a copy. But only a button pastes, see ClipboardManager::MaybePaste.
    float m_PasteCancelThresholdX = 0.0f;
    float m_PasteCancelThresholdY = 0.0f;
    float m_TransitionTimeSeconds = 0.0f;  // of the camera, from one point of view to another
    float m_CamDistFromPivot = 0.0f;       // from the camera to the point in the level that it looks at
    float m_TutorialOrthographicSize = 0.0f;
    float m_MinOrthographicSize = 0.0f;
    float m_MaxOrthographicSize = 0.0f;
    float m_MaxOrthographicSizeToShowSplitJointNumbers = 0.0f;
    // The default speeds for the mouse wheel, rotating and panning are from 0 to 1.
    float m_DefaultMouseWheelSpeed = 0.0f;
    float m_DefaultCameraRotateSpeed = 0.0f;
    float m_DefaultCameraPanSpeed = 0.0f;
    float m_PanCameraSpeedX = 0.0f;  // with keys, in metres per second
    float m_PanCameraSpeedY = 0.0f;
    float m_AngleViewYaw = 0.0f;  // of the views from the left and from the right
    float m_AngleViewPitch = 0.0f;
    float m_PivotOffsetY = 0.0f;  // added to the height of the point that the camera looks at
    // Checkpoints grow and shrink by this share of their size, so many times per second.
    float m_CheckpointHearbeatAmplitude = 0.0f;
    float m_CheckpointHeartbeatFrequency = 0.0f;
    float m_CheckpointOutlineWidth = 0.0f;  // a factor, see SandboxItem::DEFAULT_BUILD_MODE_OUTLINE_WIDTH
    engine::Color m_CheckpointHightlightColor;
    ::WorkshopWinRateBuckets m_WorkshopWinRateBuckets;

    void Created() override;

    static const std::string& DefaultTheme() { return m_Instance->m_DefaultTheme; }
    static float WorldWidth() { return static_cast<float>(m_Instance->m_WorldWidth); }
    static float WorldMinY() { return static_cast<float>(m_Instance->m_WorldMinY); }
    static float WorldMaxY() { return static_cast<float>(m_Instance->m_WorldMaxY); }
    static float NodeRadius() { return m_Instance->m_NodeRadius; }
    static float NodeDiameter() { return 2.0f * NodeRadius(); }
    static float BridgeWidth() { return m_Instance->m_BridgeWidth; }
    static float TerrainOverhang() { return m_Instance->m_TerrainOverhang; }
    static float MiddleTerrainWidth() { return m_Instance->m_MiddleTerrainWidth; }
    static float MaxSecondsLightsOnAfterVictoryFlagReached() {
        return m_Instance->m_MaxSecondsLightsOnAfterVictoryFlagReached;
    }
    static float PasteCancelThresholdX() { return m_Instance->m_PasteCancelThresholdX; }
    static float PasteCancelThresholdY() { return m_Instance->m_PasteCancelThresholdY; }
    static float TransitionTimeSeconds() { return m_Instance->m_TransitionTimeSeconds; }
    static float CamDistFromPivot() { return m_Instance->m_CamDistFromPivot; }
    static float TutorialOrthographicSize() { return m_Instance->m_TutorialOrthographicSize; }
    static float MinOrthographicSize() { return m_Instance->m_MinOrthographicSize; }
    static float MaxOrthographicSize() { return m_Instance->m_MaxOrthographicSize; }
    static float MaxOrthographicSizeToShowSplitJointNumbers() {
        return m_Instance->m_MaxOrthographicSizeToShowSplitJointNumbers;
    }
    // The three Default...Normalized functions also work before the main scene is loaded.
    static float DefaultMouseWheelSpeedNormalized();
    static float DefaultCameraRotateSpeedNormalized();
    static float DefaultCameraPanSpeedNormalized();
    static float PanCameraSpeedX() { return m_Instance->m_PanCameraSpeedX; }
    static float PanCameraSpeedY() { return m_Instance->m_PanCameraSpeedY; }
    static float AngleViewYaw() { return m_Instance->m_AngleViewYaw; }
    static float AngleViewPitch() { return m_Instance->m_AngleViewPitch; }
    static float PivotOffsetY() { return m_Instance->m_PivotOffsetY; }
    static float CheckpointHeartbeatAmplitude() { return m_Instance->m_CheckpointHearbeatAmplitude; }
    static float CheckpointHeartbeatFrequency() { return m_Instance->m_CheckpointHeartbeatFrequency; }
    static float PickupsOutlineWidth() { return m_Instance->m_CheckpointOutlineWidth; }
    static const ::WorkshopWinRateBuckets& WorkshopWinRateBuckets() {
        return m_Instance->m_WorkshopWinRateBuckets;
    }
};
