#pragma once

#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/math/Color.h"
#include "engine/math/Vector3.h"

namespace engine {

class Texture;

// Named values for the shaders, set on a material or on a single renderer. These names have an effect:
//   _Stress      how close a bridge piece is to breaking. 0: it shows its own look; 0.01 to 1: its edges get
//                a rim, and the more it carries, the more a warning covers it, first yellow and then red
//   _ColorBlind  1: _Stress has colors that everybody can distinguish
//   _Plane1Position, _Plane1Normal, _Plane2Position, _Plane2Normal
//                on a renderer: its mesh is visible only between these two planes, and fades near them
//   _Waterline, _Presence
//                on the same renderer: the height below which nothing is visible, and the opacity of the mesh
//   _Height      height of the waves on water: 0 is a flat surface, 1 is normal
class MaterialValues {
  public:
    static int IdOf(std::string_view name);

    void Set(int id, float value);
    void Set(std::string_view name, float value) { Set(IdOf(name), value); }
    float Get(int id, float otherwise = 0.0f) const;
    void SetVector(std::string_view name, Vector3 value);
    const Vector3* FindVector(int id) const;

  private:
    std::vector<std::pair<int, float>> m_Values;
    std::vector<std::pair<int, Vector3>> m_Vectors;
};

// How a surface looks. Materials from content/ are shared by all renderers that use them.
struct Material {
    FIELDS(Material)
    // The usual m_RenderQueue of transparent materials.
    static constexpr int Transparent = 3000;

    Color m_Color = Color::White();
    Color m_EmissionColor = Color::Black();  // added to the color, also where there is no light
    std::shared_ptr<const Texture> m_Texture;
    Vector2 m_TextureScale{1.0f, 1.0f};
    int m_RenderQueue = 2000;  // lower numbers are drawn first; from 2500 on, the material is transparent
    bool m_IsLit = true;
    // The surface is drawn as water. The texture then contains the height of the waves: the darker, the
    // higher. The second texture coordinates of the mesh contain the phase of its sway (x; 0 means it doesn't
    // move) and of its glint (y; 0 means it is a side wall).
    bool m_IsWater = false;
    MaterialValues values;
};

}  // namespace engine
