#pragma once

#include <memory>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/content/LazyAsset.h"
#include "engine/math/Color.h"

namespace engine {

class Mesh;

// Hills or clouds that are painted on the sky. They are so far away that zooming doesn't change them, and
// have their own colors. The sky reaches from y = -5 to 5, and the mesh is repeated every `Width` units.
struct SkyLayer {
    FIELDS(SkyLayer)
    static constexpr float Width = 32.0f;

    LazyAsset<Mesh> m_Mesh;
    float m_Nearness = 0.0f;  // from 0 to 1: how much the layer moves when the camera moves or turns
    float m_Wind = 0.0f;      // in units per second
};

// The colors of a sky, its layers, and how distant and low things fade.
struct SkyLook {
    FIELDS(SkyLook)
    Color m_Top{0.42f, 0.68f, 0.86f};
    Color m_Horizon{0.95f, 0.94f, 0.86f};
    std::vector<SkyLayer> m_Layers;  // from far to near

    // Everything behind the level fades into this color, between these two depths (z).
    Color m_Haze{0.80f, 0.89f, 0.92f};
    float m_HazeStart = 5.0f;
    float m_HazeEnd = 80.0f;

    // The meshes of the landscape end at y = 0. If the sky is drawn, they are extended down to this height,
    // so that banks and rivers fill the picture even when the camera is far away.
    static constexpr float LandscapeEnd = -7.0f;
    // Between m_MistHeight and LandscapeEnd, the landscape fades into this color. The lower end of the
    // nearest layer should have the same color.
    Color m_Mist;
    float m_MistHeight = 0.0f;
    // Treetops or roofs that are visible through the mist below the landscape. They are repeated like a
    // layer, but stay at their place in the world. Their y starts at LandscapeEnd.
    LazyAsset<Mesh> m_Lowland;

    bool Preload() const;  // starts loading all meshes on other threads; returns true once they are loaded
};

}  // namespace engine
