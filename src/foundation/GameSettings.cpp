/*
 * Connects the settings object to the static getters. Created stores the object in m_Instance,
 * through which the getters read it. Only the three functions at the end check for a missing
 * instance and return fixed numbers instead; the getters in the header need Created to have run.
 */
#include "foundation/GameSettings.h"

#include "engine/content/FieldValues.h"

// The entries name the members as the header spells them, so renaming a member means changing it
// here as well.
FIELDS_OF(GameSettings, m_DefaultTheme, m_StoreLink, m_WorldWidth, m_WorldMinY, m_WorldMaxY, m_NodeRadius,
          m_BridgeWidth, m_TerrainOverhang, m_MiddleTerrainWidth, m_MaxSecondsLightsOnAfterVictoryFlagReached,
          m_PasteCancelThresholdX, m_PasteCancelThresholdY, m_TransitionTimeSeconds, m_CamDistFromPivot,
          m_TutorialOrthographicSize, m_MinOrthographicSize, m_MaxOrthographicSize,
          m_MaxOrthographicSizeToShowSplitJointNumbers, m_DefaultMouseWheelSpeed, m_DefaultCameraRotateSpeed,
          m_DefaultCameraPanSpeed, m_PanCameraSpeedX, m_PanCameraSpeedY, m_AngleViewYaw, m_AngleViewPitch,
          m_PivotOffsetY, m_CheckpointHearbeatAmplitude, m_CheckpointHeartbeatFrequency,
          m_CheckpointOutlineWidth, m_CheckpointHightlightColor, m_WorkshopWinRateBuckets)
FIELDS_OF(WorkshopWinRateBuckets, m_Buckets, m_TooltipLocIds)

void GameSettings::Created() {
    // If another GameSettings is created later, the getters switch to that one.
    m_Instance = this;
}

// The numbers below are those of game_settings.json, for the time before it is loaded.
float GameSettings::DefaultMouseWheelSpeedNormalized() {
    return m_Instance ? m_Instance->m_DefaultMouseWheelSpeed : 0.08f;
}

float GameSettings::DefaultCameraRotateSpeedNormalized() {
    return m_Instance ? m_Instance->m_DefaultCameraRotateSpeed : 0.75f;
}

float GameSettings::DefaultCameraPanSpeedNormalized() {
    return m_Instance ? m_Instance->m_DefaultCameraPanSpeed : 0.75f;
}
