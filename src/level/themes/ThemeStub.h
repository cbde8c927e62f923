#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/content/LazyAsset.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "engine/render/SkyLook.h"
#include "engine/scene/Ref.h"
#include "engine/text/TextKey.h"

namespace engine {
class FieldReader;
class FieldWriter;
class Json;
class SceneObject;
struct Picture;
struct PostProcessingProfile;
}  // namespace engine

enum class ThemeTimeOfDay { DAY, NIGHT };
enum class ThemeAudioClip { NONE, PINEMOUNTAINS, VOLCANO, SAVANNA, ZENGARDENS, WESTERN, STEAMPUNK };

struct ThemeLight {
    FIELDS(ThemeLight)
    engine::Color m_Color = engine::Color::White();
    float m_Intensity = 1.0f;
    engine::Quaternion m_Rotation;  // only used for the sun; the bridge's light always comes from the front
};

// The template of a piece of terrain. It is loaded at its first use: a theme has some twenty banks, of
// which a level shows two.
class TerrainTemplate {
  public:
    engine::SceneObject* Get() const;
    engine::SceneObject* GetIfLoaded() const { return m_Template; }
    operator engine::Ref<engine::SceneObject>() const { return Get(); }

  private:
    friend void ReadValue(TerrainTemplate& value, const engine::Json& json, engine::FieldReader& reader);
    friend engine::Json WriteValue(const TerrainTemplate& value, engine::FieldWriter& writer);

    std::string m_ContentName;
    mutable engine::Ref<engine::SceneObject> m_Template;
};

// The templates of a theme's terrain. Levels store indices into these lists: add new templates only at the
// end, and never change the order.
struct TerrainTemplates {
    FIELDS(TerrainTemplates)
    std::vector<TerrainTemplate> m_BookendPrefabs;
    std::vector<TerrainTemplate> m_MiddleIslandPrefabs;
};

// How a theme looks and sounds, as stored in content/themes/<theme>/theme.json.
struct ThemeStub {
    FIELDS(ThemeStub)
    engine::TextKey m_DisplayNameLocID;
    std::string m_ThemeName;  // the name that levels store
    std::shared_ptr<const engine::Picture> m_ThemeSprite;
    engine::LazyAsset<TerrainTemplates> m_TerrainTemplates;
    engine::Color m_CustomShapeDefaultColor;
    engine::Color m_RockColor = engine::Color::White();  // tints the level's rocks to match its cliffs
    engine::Color m_AmbientLightColor;
    ThemeLight m_SunLight;
    std::optional<ThemeLight> m_BridgeLight;  // keeps the bridge readable where the sun is weak
    ThemeTimeOfDay m_ThemeTimeOfDay = ThemeTimeOfDay::DAY;
    engine::SkyLook m_GameSkyMaterial;
    std::vector<engine::SkyLook> m_OtherSkies;  // alternatives to m_GameSkyMaterial; the left bank decides
    float m_VehicleNightSpotLightsScale = 1.0f;
    float m_VehicleNightPointLightsScale = 1.0f;
    engine::Color m_WaterColor;
    ThemeAudioClip m_AmbientAudio = ThemeAudioClip::NONE;
    std::shared_ptr<const engine::PostProcessingProfile> m_PostProcessingProfile;
};
