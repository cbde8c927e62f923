#pragma once

#include "bridge/tools/trace/ArcShape.h"
#include "foundation/Localize.h"
#include "view/PictureOptions.h"
#include "view/PointOfViewType.h"

// How the player wants to build, see and hear the game. Profile inherits these values, and stores them.
class PlayerSettings {
  public:
    // Building.
    static inline bool m_GridEnabled, m_StressViewEnabled;
    static inline bool m_AutoTriangulateEnabled, m_AutoDrawEnabled, m_EdgeBisectEnabled;
    static inline ArcShape m_ArcShape;
    static inline PointOfViewType m_PointOfViewType;  // from where runs are watched

    // Language, input, sound and picture. Speeds go from 0 to 1, volumes to 100.
    static inline Language m_Language;
    static inline float m_MouseWheelSpeedNormalized, m_CameraRotateSpeedNormalized,
        m_CameraPanSpeedNormalized;
    static inline int m_MasterVolume, m_SFXVolume, m_MusicVolume, m_UIVolume;
    static inline bool m_SirenAudioEnabled;
    static inline PipOption m_PipOption, m_PipOptionWithMouse;
    static inline PipLocation m_PipLocation;
    static inline bool m_ColorBlindModeOn, m_FullScreen, m_Bloom, m_ColorGrading, m_VehicleLights, m_Vsync;
    static inline int m_ScreenWidth, m_ScreenHeight;
    static inline int m_VsyncCount;  // the screen's rate is divided by it; 0 sets no limit
    static inline ShadowResolution m_ShadowResolution;
    static inline AntiAliasingQuality m_AntiAliasingQuality;
};
