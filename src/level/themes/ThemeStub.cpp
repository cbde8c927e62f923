/*
 * Lists the stored fields of themes, lights and terrain lists, and converts a TerrainTemplate to
 * and from its bare content name, from which Get() loads the object when needed.
 */
#include "level/themes/ThemeStub.h"

#include "engine/content/FieldValues.h"
#include "engine/render/PostProcessing.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Picture.h"

FIELDS_OF(ThemeLight, m_Color, m_Intensity, m_Rotation)
FIELDS_OF(TerrainTemplates, m_BookendPrefabs, m_MiddleIslandPrefabs)
FIELDS_OF(ThemeStub, m_DisplayNameLocID, m_ThemeName, m_ThemeSprite, m_TerrainTemplates,
          m_CustomShapeDefaultColor, m_RockColor, m_AmbientLightColor, m_SunLight, m_BridgeLight,
          m_ThemeTimeOfDay, m_GameSkyMaterial, m_OtherSkies, m_VehicleNightSpotLightsScale,
          m_VehicleNightPointLightsScale, m_WaterColor, m_AmbientAudio, m_PostProcessingProfile)

engine::SceneObject* TerrainTemplate::Get() const {
    // Keeps the result for GetIfLoaded and later calls. While it is null, each call tries to load
    // again.
    if (!m_Template) m_Template = engine::LoadTemplate(m_ContentName);
    return m_Template;
}

void ReadValue(TerrainTemplate& value, const engine::Json& json, engine::FieldReader& reader) {
    // Replaces only the name; a template that was already loaded stays.
    engine::ReadValue(value.m_ContentName, json, reader);
}

engine::Json WriteValue(const TerrainTemplate& value, engine::FieldWriter&) {
    return engine::Json(value.m_ContentName);
}
