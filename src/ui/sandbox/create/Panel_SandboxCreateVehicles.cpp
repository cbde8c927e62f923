/*
 * Fills the vehicle tray once, when the panel is created: road vehicles by mass, then boats, then
 * planes. Each tile carries its category and prefab in a SandboxCreateObjectListener, which
 * creates the object when the tile is pressed. The tile also reports hovering to ShowDescription,
 * which swaps the hint for a text made from the prefab's default values.
 */
#include "ui/sandbox/create/Panel_SandboxCreateVehicles.h"

#include <algorithm>

#include "bridge/BridgePhysics.h"
#include "engine/content/FieldValues.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/Localize.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/UtilsFormat.h"
#include "input/PointerEvents.h"
#include "records/sim/VehicleProxy.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/parts/VehiclePortrait.h"
#include "ui/PanelHelpers.h"
#include "ui/sandbox/create/SandboxCreateObjectListener.h"

FIELDS_OF_DERIVED(Panel_SandboxCreateVehicles, SandboxDropdownPanel, m_TilePrefab, m_Tiles, m_Hint,
                  m_Description)

using engine::SceneObject;

namespace {

// A prefab without a ZedAxisVehicle must have a Vehicle, which is dereferenced without a test.
// Only road vehicles get a weight in their text.
std::string DescriptionOf(const SceneObject& prefab) {
    const std::string separator = "  ·  ";
    if (const auto* zedAxisVehicle = prefab.Get<ZedAxisVehicle>())
        return Localize::Get(zedAxisVehicle->m_DisplayNameLocKey) + separator +
               Utils::FormatSpeed(zedAxisVehicle->m_DefaultSpeed);
    const Vehicle& vehicle = *prefab.Get<Vehicle>();
    const VehicleProxy defaults = vehicle.DefaultRecord();
    return Localize::Get(vehicle.m_DisplayNameLocKey) + separator +
           Utils::FormatWeight(defaults.m_Mass * BridgePhysics::KgToWu) + separator +
           Utils::FormatSpeed(defaults.m_TargetSpeed);
}

}  // namespace

void Panel_SandboxCreateVehicles::Created() {
    SandboxDropdownPanel::Created();
    engine::SkipDrawingThisFrame();  // creating all the buttons takes long enough
    // Sorted by weight, because that matters most when an author chooses a vehicle.
    Prefabs::Templates onRoad = Prefabs::Instance().Vehicles();
    // The sort is stable, so vehicles of equal mass keep the order in which Prefabs lists them.
    std::ranges::stable_sort(
        onRoad, {}, [](const SceneObject* prefab) { return prefab->Get<Vehicle>()->DefaultRecord().m_Mass; });
    for (SceneObject* prefab : onRoad) AddTile(*prefab, SandboxItemType::VEHICLE);
    // One pass over the list for each type puts the boats before the planes and keeps the list's
    // order within a type. A prefab of another type would get no tile.
    for (const ZedAxisVehicleType type : {ZedAxisVehicleType::BOAT, ZedAxisVehicleType::PLANE})
        for (SceneObject* prefab : Prefabs::Instance().ZedAxisVehicles())
            if (prefab->Get<ZedAxisVehicle>()->m_Type == type)
                AddTile(*prefab, SandboxItemType::ZED_AXIS_VEHICLE);
}

void Panel_SandboxCreateVehicles::AddTile(SceneObject& prefab, SandboxItemType type) {
    SceneObject& tile = SceneObject::Copy(*m_TilePrefab, m_Tiles);
    tile.name = prefab.name;
    auto& listener = *tile.Get<SandboxCreateObjectListener>();
    listener.m_Category = type;
    listener.m_Prefab = &prefab;
    // The callback keeps `this` and a reference to the prefab, so both must live as long as the
    // tile can report hovering.
    tile.Get<PointerEvents>()->RegisterOnHoverChangeDelegate(
        [this, &prefab](bool isHovering) { ShowDescription(isHovering ? &prefab : nullptr); });

    // Icons are square, but a low vehicle leaves much of its icon empty. Only its body has to fit the tile.
    const VehiclePortrait& portrait = VehiclePortrait::Of(prefab);
    engine::Image& picture = *tile.FindChild("Picture")->Get<engine::Image>();
    picture.m_Picture = portrait.icon;
    // Read before SetSize below, because the picture's size in the tile prefab is the limit for
    // the icon.
    const engine::Vector2 maxSize = picture.GetElement().Size();
    // iconHeight is the part of the icon's side that the body takes up. In a box of 100 by 50, a
    // body of 0.4 allows 50 / 0.4 = 125, so the width limits the side to 100 and the body is 40
    // high. A body of 0.8 allows only 62.5.
    const float side = std::min(maxSize.x, maxSize.y / portrait.iconHeight);
    picture.GetElement().SetSize({side, side});
}

// Null stands for no vehicle under the pointer: the hint appears and the description becomes
// empty.
void Panel_SandboxCreateVehicles::ShowDescription(const SceneObject* prefab) {
    SetShown(*m_Hint, !prefab);
    m_Description->SetText(prefab ? DescriptionOf(*prefab) : "");
}
