#include "sim/vehicles/parts/VehiclePortrait.h"

#include <map>

#include "engine/math/SplineCurve.h"
#include "engine/render/FlatView.h"
#include "engine/render/Mesh.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Picture.h"
#include "level/SandboxItem.h"
#include "sim/vehicles/ZedAxisVehicle.h"

using engine::FlatView;

const VehiclePortrait& VehiclePortrait::Of(const engine::SceneObject& model) {
    static std::map<std::string, VehiclePortrait> known;
    const auto [entry, isNew] = known.try_emplace(model.name);
    VehiclePortrait& portrait = entry->second;
    if (!isNew) return portrait;
    FlatView inLevel(model);
    portrait.outline = inLevel.Outline();
    auto icon = std::make_shared<engine::Picture>();
    const bool isCrossing = model.Get<ZedAxisVehicle>();
    if (isCrossing) portrait.drawing = inLevel.Drawing();
    // Head on, one boat looks much like another.
    const FlatView view = isCrossing ? FlatView(model, engine::Quaternion::FromEuler({0.0f, -70.0f, 0.0f}))
                                     : std::move(inLevel);
    icon->texture = view.Picture();
    portrait.iconHeight = view.CoveredHeight();
    portrait.icon = std::move(icon);
    return portrait;
}

void VehiclePortrait::Dress(SandboxItem& item, engine::SplineCurve* spline) const {
    if (!item.m_Sprite) item.m_Sprite = icon;
    if (!spline || !spline->m_Points.empty()) return;
    for (const engine::Vector2 corner : outline) spline->m_Points.push_back({corner});
}
