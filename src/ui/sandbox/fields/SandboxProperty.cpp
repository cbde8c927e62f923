/*
 * Holds a table with one row of functions for each supported format, through which
 * SandboxInputField reads, writes, adjusts and prints a value. The templates above the table build
 * most of these functions from pointers to members: they look for a component of the matching kind
 * on the object, then use its field or call its setter. Conversions between stored and displayed
 * units happen inside the read and write functions, so callers see displayed units only. Budgets
 * bypass the object and work on static amounts.
 */
#include "ui/sandbox/fields/SandboxProperty.h"

#include <algorithm>
#include <cmath>
#include <type_traits>

#include "bridge/BridgePhysics.h"
#include "bridge/Budget.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "foundation/utils/UtilsFormat.h"
#include "level/SandboxItem.h"
#include "level/objects/FlyingObject.h"
#include "level/objects/Pillar.h"
#include "level/objects/Platform.h"
#include "level/ramps/Ramp.h"
#include "level/shapes/CustomShape.h"
#include "level/terrain/TerrainIsland.h"
#include "sim/checkpoints/VehicleRestartPhase.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/water/WaterBlock.h"
#include "ui/GameUI.h"

namespace {

using engine::SceneObject;
using engine::Vector3;
using Value = std::optional<float>;

// The member pointer alone determines which component to look for. Whole numbers are converted to
// float, so that fields of different types fit the same table.
template <class Kind, class Number>
Value ReadFrom(const SceneObject& object, Number Kind::*field) {
    const Kind* kind = object.Get<Kind>();
    return kind ? Value(static_cast<float>(kind->*field)) : std::nullopt;
}

// Returns false if the object is of another kind, or if its setter returns false.
template <class Kind, class Result, class Number>
bool WriteTo(const SceneObject& object, Result (Kind::*set)(Number), float value) {
    Kind* kind = object.Get<Kind>();
    if (!kind) return false;
    // A setter that returns bool decides for itself whether the value is accepted. With other
    // setters, finding the component is enough.
    if constexpr (std::is_same_v<Result, bool>) return (kind->*set)(value);
    // Rounds down before the cast, which would cut towards zero: -0.5 becomes -1 instead of 0, and
    // 2.7 becomes 2.
    if constexpr (std::is_integral_v<Number>) value = std::floor(value);
    (kind->*set)(static_cast<Number>(value));
    return true;
}

// Reads a value that different kinds of objects have in different fields. `Fields` lists one for each kind.
template <auto... Fields>
Value Read(const SceneObject* object) {
    Value value;
    // Goes through the fields in order and keeps the first value found. For the rotation of a
    // CustomShape, Vehicle and VehicleStopTrigger yield nothing, the third field matches, and the
    // fourth isn't tried.
    if (object) ((value = value ? value : ReadFrom(*object, Fields)), ...);
    return value;
}

// Sets such a value. `Setters` lists a function for each kind, which clamps the value and updates the object.
template <auto... Setters>
bool Write(SceneObject* object, float value) {
    // Stops at the first setter that succeeds; the result is false if none does. The object must
    // not be null. Change ensures this by reading a value first, which fails without an object.
    return (WriteTo(*object, Setters, value) || ...);
}

// Position.

template <float Vector3::*Axis>
Value ReadPosition(const SceneObject* object) {
    return object ? Value(object->transform.Position().*Axis) : std::nullopt;
}

float SnapPosX(const SceneObject*, float x) {
    return GameUI::SnapPosToGrid({x, 0.0f}).x;
}

// Vehicles and flags stand slightly above the lines of the grid, on the surface of a road.
float SnapPosY(const SceneObject* object, float y) {
    const auto* item = object->Get<SandboxItem>();
    return item ? item->RoundToNearestGridSquare(y) : y;
}

float SnapToGrid(const SceneObject*, float length) {
    return GameUI::RoundToNearestGridSquare(length);
}

// Scales, in percent.

std::string PercentText(float percent) {
    return Utils::FormatPercentage(percent / 100.0f);
}

template <float Vector3::*Axis>
Value ReadAxisScale(const SceneObject* object) {
    return object ? Value(object->transform.LocalScale().*Axis * 100.0f) : std::nullopt;
}

Value ReadScale(const SceneObject* object) {
    // Limited to the two kinds that the SCALE row can write. Other objects have a scale as well,
    // but show no value here.
    if (!object || !(object->Get<FlyingObject>() || object->Get<CustomShape>())) return std::nullopt;
    // A mirrored object has a negative x scale, but its size is shown as positive: -1.5 reads as
    // 150.
    return std::fabs(object->transform.LocalScale().x) * 100.0f;
}

template <auto... Setters>
bool WriteScale(SceneObject* object, float percent) {
    return Write<Setters...>(object, percent / 100.0f);
}

// Weight.

Value ReadWeight(const SceneObject* object) {
    // The object stores mass, and the field shows weight. WriteWeight converts back, so the two
    // factors must be inverse to each other, or writing a value just read would change the mass.
    const Value mass = Read<&Vehicle::m_Mass, &CustomShape::m_Mass>(object);
    return mass ? Value(*mass * BridgePhysics::KgToWu) : std::nullopt;
}

bool WriteWeight(SceneObject* object, float weight) {
    return Write<&Vehicle::SetMass, &CustomShape::SetMass>(object, weight * BridgePhysics::WuToKg);
}

// Budgets. The largest amount means "unlimited". Steps wrap around between the largest and the smallest.

template <int32_t* Amount, int32_t Min, int32_t Unlimited>
struct BudgetValue {
    // Amount is a template argument, so each budget gets its own functions. They also work when
    // nothing is selected.
    static Value Read(const SceneObject*) { return static_cast<float>(*Amount); }

    static bool Write(SceneObject*, float amount) {
        *Amount = engine::Clamp(engine::RoundToInt(amount), Min, Unlimited);
        return true;
    }

    // A negative number is refused instead of being raised to the minimum. Typing -5 leaves the
    // budget alone, and Change puts the old amount back into the text field.
    static bool WriteUnlessNegative(SceneObject*, float amount) {
        return amount >= 0.0f && Write(nullptr, amount);
    }

    // Runs on steps, before Write could clamp them. With a minimum of 0, a step of 1 down from 0
    // gives -1 and turns into Unlimited; a step up from Unlimited exceeds it and turns into Min.
    // Typed amounts don't pass through here.
    static float WrapAround(const SceneObject*, float sum) {
        const int32_t amount = engine::RoundToInt(sum);
        return static_cast<float>(amount < Min ? Unlimited : amount > Unlimited ? Min : amount);
    }
};

using Cash = BudgetValue<&Budget::m_CashBudget, Budget::MIN_CASH_BUDGET, Budget::UNLIMITED_CASH_BUDGET>;

std::string CashText(float amount) {
    // Set also passes the number as typed, to compare its text with that of the stored amount.
    // Rounding makes 1999.6 and a stored 2000 look the same, so no hint appears.
    return Utils::FormatCash(engine::RoundToInt(amount));
}

std::string PiecesText(float count) {
    return Utils::FormatMaterialBudget(engine::RoundToInt(count));
}

// The table.

using enum SandboxInputFieldFormat;
using enum SandboxProperty::Recorded;
constexpr float GridStep = SandboxProperty::GridStep;

// Builds the row of one material budget. Unlike cash, it refuses negative amounts.
template <int32_t* Count, int32_t Min = 0>
constexpr SandboxProperty Pieces(SandboxInputFieldFormat format) {
    using Amount = BudgetValue<Count, Min, Budget::UNLIMITED_MATERIAL_BUDGET>;
    return {format, 1.0f, Amount::Read, Amount::WriteUnlessNegative, PiecesText, Always, Amount::WrapAround};
}

// The columns follow the members of SandboxProperty. Rows that end early are recorded Always and
// have no adjust function. A row with a read function also needs a text function, because Restore
// calls it unchecked. Some rows read from several kinds but write through SandboxItem, so the
// object needs that component to be changed.
constexpr SandboxProperty Properties[] = {
    {POSX, GridStep, ReadPosition<&Vector3::x>, Write<&SandboxItem::SetPosX>, Utils::FormatTwoDecimalPlaces,
     UnlessHeld, SnapPosX},
    {POSY, GridStep, ReadPosition<&Vector3::y>, Write<&SandboxItem::SetPosY>, Utils::FormatTwoDecimalPlaces,
     Always, SnapPosY},
    {ROT, 1.0f,
     Read<&Vehicle::m_RotationDegrees, &VehicleStopTrigger::m_RotationDegrees,
          &CustomShape::m_RotationDegrees, &ZedAxisVehicle::m_RotationDegrees>,
     Write<&SandboxItem::SetRotationDegrees>, Utils::FormatAngle, UnlessHeld},
    {WIDTH, 0.5f, Read<&Platform::m_Width>, Write<&Platform::SetWidth>, Utils::FormatDistance, Always,
     SnapToGrid},
    {HEIGHT, GridStep,
     Read<&Platform::m_Height, &Ramp::m_Height, &VehicleStopTrigger::m_Height, &WaterBlock::m_Height,
          &Pillar::m_Height>,
     Write<&Platform::SetHeight, &Ramp::SetHeight, &VehicleStopTrigger::SetHeight, &WaterBlock::SetHeight,
           &Pillar::SetHeight>,
     Utils::FormatDistance, WhileVisibleExceptWater, SnapToGrid},
    {STRETCH, GridStep, Read<&TerrainIsland::m_HeightAdded>, Write<&TerrainIsland::SetHeightAdded>,
     Utils::FormatDistance, Never},
    {NUM_SEGMENTS, 1.0f, Read<&Ramp::m_NumSegments>, Write<&Ramp::SetNumSegments>, Utils::FormatInteger},

    {SCALE, 1.0f, ReadScale, WriteScale<&FlyingObject::SetScale, &CustomShape::SetScale>, PercentText},
    {SCALEX, 1.0f, ReadAxisScale<&Vector3::x>, WriteScale<&SandboxItem::SetScaleX>, PercentText},
    {SCALEY, 1.0f, ReadAxisScale<&Vector3::y>, WriteScale<&SandboxItem::SetScaleY>, PercentText},
    {SCALEZ, 1.0f, ReadAxisScale<&Vector3::z>, WriteScale<&SandboxItem::SetScaleZ>, PercentText},

    {WEIGHT, 0.5f, ReadWeight, WriteWeight, Utils::FormatWeight},
    {TIME_DELAY, 0.1f,
     Read<&Vehicle::m_TimeDelaySeconds, &ZedAxisVehicle::m_TimeDelaySeconds,
          &HydraulicsPhase::m_TimeDelaySeconds, &VehicleRestartPhase::m_TimeDelaySeconds>,
     Write<&SandboxItem::SetTimeDelay>, Utils::FormatTime},
    {SPEED, 0.5f, Read<&Vehicle::m_TargetSpeed, &ZedAxisVehicle::m_Speed>,
     Write<&Vehicle::SetTargetSpeed, &ZedAxisVehicle::SetSpeed>, Utils::FormatSpeed},
    {BRAKING_FORCE_MULTIPLIER, 0.1f, Read<&Vehicle::m_BrakingForceMultiplier>,
     Write<&Vehicle::SetBrakingForceMultiplier>, Utils::FormatOneDecimalPlace},
    {ACCELERATION, 0.1f, Read<&Vehicle::m_Acceleration>, Write<&Vehicle::SetAcceleration>,
     Utils::FormatAcceleration},
    {DESIRED_ACCELERATION, 0.1f, Read<&Vehicle::m_DesiredAcceleration>,
     Write<&Vehicle::SetDesiredAcceleration>, Utils::FormatAcceleration},
    {SHOCKS_MULTIPLIER, 0.1f, Read<&Vehicle::m_ShocksMultiplier>, Write<&Vehicle::SetShocksMultiplier>,
     Utils::FormatOneDecimalPlace},
    {BOUNCINESS, 0.1f, Read<&CustomShape::m_Bounciness>, Write<&CustomShape::SetBounciness>,
     Utils::FormatTwoDecimalPlaces},
    {PIN_MOTOR_STRENGTH, 0.5f, Read<&CustomShape::m_PinMotorStrength>,
     Write<&CustomShape::SetPinMotorStrength>, Utils::FormatTwoDecimalPlaces},
    {PIN_TARGET_VELOCITY, 0.5f, Read<&CustomShape::m_PinTargetVelocity>,
     Write<&CustomShape::SetPinTargetVelocity>, Utils::FormatTwoDecimalPlaces},

    {BUDGET, 1000.0f, Cash::Read, Cash::Write, CashText, Always, Cash::WrapAround},
    Pieces<&Budget::m_RoadBudget, Budget::MIN_ROAD_BUDGET>(ROAD_BUDGET),
    Pieces<&Budget::m_WoodBudget>(WOOD_BUDGET),
    Pieces<&Budget::m_SteelBudget>(STEEL_BUDGET),
    Pieces<&Budget::m_HydraulicBudget>(HYDRAULIC_BUDGET),
    Pieces<&Budget::m_RopeBudget>(ROPE_BUDGET),
    Pieces<&Budget::m_CableBudget>(CABLE_BUDGET),
    Pieces<&Budget::m_SpringBudget>(SPRING_BUDGET),
    // These two can't be changed: reinforced road uses the budget of road, and no level offers bungee rope.
    {REINFORCED_ROAD_BUDGET, 1.0f, Pieces<&Budget::m_RoadBudget>(ROAD_BUDGET).read, nullptr, PiecesText},
    {BUNGIE_ROPE_BUDGET, 1.0f},
};

}  // namespace

const SandboxProperty* SandboxProperty::Of(SandboxInputFieldFormat format) {
    // The order of the rows doesn't matter, but of two rows with the same format, the second would
    // never be found. The pointer stays valid, as the table is static.
    const auto found = std::ranges::find(Properties, format, &SandboxProperty::format);
    return found == std::end(Properties) ? nullptr : found;
}
