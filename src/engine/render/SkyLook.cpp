#include "engine/render/SkyLook.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/render/Mesh.h"

namespace engine {

FIELDS_OF(SkyLayer, m_Mesh, m_Nearness, m_Wind)
FIELDS_OF(SkyLook, m_Top, m_Horizon, m_Layers, m_Haze, m_HazeStart, m_HazeEnd, m_Mist, m_MistHeight,
          m_Lowland)

bool SkyLook::Preload() const {
    const bool isLowlandThere = m_Lowland.Preload();
    const auto isMissing = [](const SkyLayer& layer) { return !layer.m_Mesh.Preload(); };
    // Asks every layer instead of stopping at the first one that is missing, so that all threads have work.
    return std::ranges::count_if(m_Layers, isMissing) == 0 && isLowlandThere;
}

}  // namespace engine
