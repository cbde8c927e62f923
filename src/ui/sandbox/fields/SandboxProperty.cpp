#include "ui/sandbox/fields/SandboxProperty.h"

#include <algorithm>
#include <cmath>

#include "bridge/BridgePhysics.h"
#include "bridge/Budget.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "foundation/utils/UtilsFormat.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/objects/FlyingObject.h"
#include "level/objects/Pillars.h"
#include "level/objects/Platforms.h"
#include "level/objects/Rock.h"
#include "level/ramps/Ramps.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "sim/checkpoints/VehicleRestartPhase.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/water/WaterBlocks.h"
#include "ui/GameUI.h"
#include "ui/sandbox/fields/SandboxInputField.h"

namespace {

using engine::Clamp;
using engine::SceneObject;
using engine::Vector3;
using Limits = SandboxInputField;
using Value = std::optional<float>;

// A number that several kinds of object keep, each in a field of its own.
template <auto... Members>
struct Kept {
    static Value Read(const SceneObject* object) {
        const float* value = Find(object);
        return value ? Value(*value) : std::nullopt;
    }

    template <float Least, float Most>
    static bool Write(SceneObject* object, float value) {
        *Find(object) = Clamp(value, Least, Most);
        return true;
    }

    static float* Find(const SceneObject* object) {
        float* found = nullptr;
        if (object) ((found = found ? found : FindIn(*object, Members)), ...);
        return found;
    }

    template <class Kind>
    static float* FindIn(const SceneObject& object, float Kind::*member) {
        Kind* kind = object.Get<Kind>();
        return kind ? &(kind->*member) : nullptr;
    }
};

// Position.

template <float Vector3::*Axis>
Value ReadPosition(const SceneObject* object) {
    return object ? Value(object->transform.Position().*Axis) : std::nullopt;
}

bool WouldPassOtherBank(const TerrainIsland& terrain, float x) {
    const TerrainIsland *left = TerrainIslands::GetLeftTerrain(), *right = TerrainIslands::GetRightTerrain();
    if (!left || !right) return false;
    if (&terrain == left) return x > right->GetTransform().Position().x;
    return &terrain == right && x < left->GetTransform().Position().x;
}

bool MoveTo(SceneObject& object, float Vector3::*axis, float value) {
    Vector3 position = object.transform.Position();
    position.*axis = value;
    object.transform.SetPosition(position);
    SandboxInputField::UpdatePolygonShapes(object);
    return true;
}

bool WritePosX(SceneObject* object, float x) {
    const auto* terrain = object->Get<TerrainIsland>();
    if (!terrain) return MoveTo(*object, &Vector3::x, Clamp(x, Limits::MIN_X, Limits::MAX_X));
    if (WouldPassOtherBank(*terrain, x)) return false;
    return MoveTo(*object, &Vector3::x, Clamp(x, TerrainIslands::MIN_X, TerrainIslands::MAX_X));
}

bool WritePosY(SceneObject* object, float y) {
    return MoveTo(*object, &Vector3::y, Clamp(y, object->Get<Rock>() ? 0.0f : Limits::MIN_Y, Limits::MAX_Y));
}

float SettlePosX(const SceneObject*, float x) {
    return GameUI::SnapPosToGrid({x, 0.0f}).x;
}

// Wheels and flags stand on the surface of a road, a little above the grid's line.
float SettlePosY(const SceneObject* object, float y) {
    const auto* item = object->Get<SandboxItem>();
    return item ? item->RoundToNearestGridSquare(y) : y;
}

float SettleOnGrid(const SceneObject*, float length) {
    return GameUI::RoundToNearestGridSquare(length);
}

// Rotation.

using Rotation = Kept<&Vehicle::m_RotationDegrees, &VehicleStopTrigger::m_RotationDegrees,
                      &CustomShape::m_RotationDegrees, &ZedAxisVehicle::m_RotationDegrees>;

bool WriteRotation(SceneObject* object, float degrees) {
    degrees = *Rotation::Find(object) = std::fmod(degrees, 360.0f);
    if (auto* shape = object->Get<CustomShape>()) shape->UpdateAfterRotation();
    object->transform.SetAngle(degrees);
    if (auto* item = object->Get<SandboxItem>()) item->SetFloatingTextToDefaultPosition();
    SandboxInputField::UpdatePolygonShapes(*object);
    return true;
}

// Sizes.

using Width = Kept<&Platform::m_Width>;
using Height = Kept<&Platform::m_Height, &Ramp::m_Height, &VehicleStopTrigger::m_Height,
                    &WaterBlock::m_Height, &Pillar::m_Height>;
using Stretch = Kept<&TerrainIsland::m_HeightAdded>;

bool WriteWidth(SceneObject* object, float width) {
    Platform& platform = *object->Get<Platform>();
    platform.m_Width = Clamp(width, Platforms::MIN_WIDTH, Limits::MAX_WIDTH);
    platform.RefreshMesh();
    return true;
}

bool WriteHeight(SceneObject* object, float height) {
    if (auto* platform = object->Get<Platform>()) {
        platform->SetHeight(Clamp(height, Platforms::MIN_HEIGHT, Limits::MAX_HEIGHT));
        platform->RefreshMesh();
    } else if (auto* ramp = object->Get<Ramp>()) {
        ramp->m_Height = Clamp(height, Ramps::MIN_HEIGHT, Limits::MAX_HEIGHT);
        ramp->RefreshMesh();
    } else if (auto* flag = object->Get<VehicleStopTrigger>()) {
        flag->m_Height = Clamp(height, VehicleStopTriggers::MIN_POLE_HEIGHT, Limits::MAX_HEIGHT);
        flag->SetPoleScaleForHeight(flag->m_Height);
        SandboxItems::ResolveOverlappingFloatingText();
    } else if (auto* water = object->Get<WaterBlock>()) {
        water->m_Height = Clamp(height, WaterBlocks::MIN_HEIGHT, water->GetMaxHeight());
        if (water->m_LeftTerrain) water->m_LeftTerrain->m_RightEdgeWaterHeight = water->m_Height;
        water->RefreshPosition();
    } else if (auto* pillar = object->Get<Pillar>()) {
        pillar->SetHeight(Clamp(height, Pillars::MIN_HEIGHT, Pillars::MAX_HEIGHT()));
    }
    return true;
}

bool WriteStretch(SceneObject* object, float height) {
    TerrainIsland& terrain = *object->Get<TerrainIsland>();
    const float target = GameUI::RoundToNearestGridSquare(Clamp(height, 0.0f, TerrainIslands::MAX_HEIGHT()));
    terrain.AddHeight(target - terrain.m_HeightAdded);
    return true;
}

Value ReadSegments(const SceneObject* object) {
    const Ramp* ramp = object ? object->Get<Ramp>() : nullptr;
    return ramp ? Value(static_cast<float>(ramp->m_NumSegments)) : std::nullopt;
}

bool WriteSegments(SceneObject* object, float count) {
    Ramp& ramp = *object->Get<Ramp>();
    ramp.m_NumSegments =
        Clamp(engine::RoundToInt(std::floor(count)), Ramps::MIN_NUM_SEGMENTS, Ramp::MostSegments);
    ramp.RefreshMesh();
    return true;
}

// Scales.

constexpr float LeastScale = 0.01f, LeastScaleOfShape = 0.1f;

std::string PercentText(float percent) {
    return Utils::FormatPercentage(percent / 100.0f);
}

Value ReadScale(const SceneObject* object) {
    if (!object || !(object->Get<FlyingObject>() || object->Get<CustomShape>())) return std::nullopt;
    return std::fabs(object->transform.LocalScale().x) * 100.0f;
}

bool WriteScale(SceneObject* object, float percent) {
    engine::Transform& transform = object->transform;
    if (auto* shape = object->Get<CustomShape>()) {
        const float scale =
            Clamp(percent / 100.0f, LeastScaleOfShape, Limits::MAX_NORMALIZED_SCALE_CUSTOM_SHAPE);
        transform.SetLocalScale({std::copysign(scale, transform.LocalScale().x), scale, 1.0f});
        shape->UpdateVisualScale();
    } else {
        const float scale = Clamp(percent / 100.0f, LeastScale, Limits::MAX_NORMALIZED_SCALE_FLYING_OBJECT);
        transform.SetLocalScale({scale, scale, scale});
    }
    SandboxInputField::UpdatePolygonShapes(*object);
    return true;
}

template <float Vector3::*Axis>
Value ReadAxisScale(const SceneObject* object) {
    return object ? Value(object->transform.LocalScale().*Axis * 100.0f) : std::nullopt;
}

template <float Vector3::*Axis, float Most>
bool WriteAxisScale(SceneObject* object, float percent) {
    Vector3 scale = object->transform.LocalScale();
    scale.*Axis = Clamp(percent / 100.0f, LeastScale, Most);
    object->transform.SetLocalScale(scale);
    SandboxInputField::UpdatePolygonShapes(*object);
    return true;
}

// Weight.

using Mass = Kept<&Vehicle::m_Mass, &CustomShape::m_Mass>;

Value ReadWeight(const SceneObject* object) {
    const Value mass = Mass::Read(object);
    return mass ? Value(*mass * BridgePhysics::KgToWu) : std::nullopt;
}

bool WriteWeight(SceneObject* object, float weight) {
    const float mass = weight * BridgePhysics::WuToKg;
    if (object->Get<Vehicle>()) return Mass::Write<Vehicles::MIN_MASS, Vehicles::MAX_MASS>(object, mass);
    return Mass::Write<CustomShapes::MIN_MASS, CustomShapes::MAX_MASS>(object, mass);
}

// Budgets. The largest amount means "unlimited", and stepping goes round from there to nothing.

template <int32_t* Amount, int32_t Least, int32_t Unlimited>
struct Allowance {
    static Value Read(const SceneObject*) { return static_cast<float>(*Amount); }

    static bool Write(SceneObject*, float amount) {
        *Amount = Clamp(engine::RoundToInt(amount), Least, Unlimited);
        return true;
    }

    static bool WriteUnlessNegative(SceneObject*, float amount) {
        return amount >= 0.0f && Write(nullptr, amount);
    }

    static float GoRound(const SceneObject*, float sum) {
        const int32_t amount = engine::RoundToInt(sum);
        return static_cast<float>(amount < Least ? Unlimited : amount > Unlimited ? Least : amount);
    }
};

using Cash = Allowance<&Budget::m_CashBudget, Budget::MIN_CASH_BUDGET, Budget::UNLIMITED_CASH_BUDGET>;

std::string CashText(float amount) {
    return Utils::FormatCash(engine::RoundToInt(amount));
}

std::string PiecesText(float count) {
    return Utils::FormatMaterialBudget(engine::RoundToInt(count));
}

// The table.

using enum SandboxInputFieldFormat;
using enum SandboxProperty::Recorded;
constexpr float GridStep = SandboxProperty::GridStep;

// A number that is only stored.
template <float Least, float Most, auto... Members>
constexpr SandboxProperty Plain(SandboxInputFieldFormat format, float step, std::string (*text)(float)) {
    return {format, step, Kept<Members...>::Read, Kept<Members...>::template Write<Least, Most>, text};
}

template <float Vector3::*Axis, float Most>
constexpr SandboxProperty AxisScale(SandboxInputFieldFormat format) {
    return {format, 1.0f, ReadAxisScale<Axis>, WriteAxisScale<Axis, Most>, PercentText};
}

template <int32_t* Count, int32_t Least = 0>
constexpr SandboxProperty Pieces(SandboxInputFieldFormat format) {
    using Stock = Allowance<Count, Least, Budget::UNLIMITED_MATERIAL_BUDGET>;
    return {format, 1.0f, Stock::Read, Stock::WriteUnlessNegative, PiecesText, Always, Stock::GoRound};
}

constexpr SandboxProperty Properties[] = {
    {POSX, GridStep, ReadPosition<&Vector3::x>, WritePosX, Utils::FormatTwoDecimalPlaces, UnlessHeld,
     SettlePosX},
    {POSY, GridStep, ReadPosition<&Vector3::y>, WritePosY, Utils::FormatTwoDecimalPlaces, Always, SettlePosY},
    {ROT, 1.0f, Rotation::Read, WriteRotation, Utils::FormatAngle, UnlessHeld},
    {WIDTH, 0.5f, Width::Read, WriteWidth, Utils::FormatDistance, Always, SettleOnGrid},
    {HEIGHT, GridStep, Height::Read, WriteHeight, Utils::FormatDistance, WhileShownButNotOfWater,
     SettleOnGrid},
    {STRETCH, GridStep, Stretch::Read, WriteStretch, Utils::FormatDistance, Never},
    {NUM_SEGMENTS, 1.0f, ReadSegments, WriteSegments, Utils::FormatInteger},

    {SCALE, 1.0f, ReadScale, WriteScale, PercentText},
    AxisScale<&Vector3::x, Limits::MAX_NORMALIZED_SCALE_XY>(SCALEX),
    AxisScale<&Vector3::y, Limits::MAX_NORMALIZED_SCALE_XY>(SCALEY),
    AxisScale<&Vector3::z, Limits::MAX_NORMALIZED_SCALE_Z>(SCALEZ),

    {WEIGHT, 0.5f, ReadWeight, WriteWeight, Utils::FormatWeight},
    Plain<0.0f, Limits::MAX_TIME_DELAY, &ZedAxisVehicle::m_TimeDelaySeconds, &Vehicle::m_TimeDelaySeconds,
          &HydraulicsPhase::m_TimeDelaySeconds, &VehicleRestartPhase::m_TimeDelaySeconds>(TIME_DELAY, 0.1f,
                                                                                          Utils::FormatTime),
    Plain<Vehicles::MIN_SPEED, Vehicles::MAX_SPEED, &Vehicle::m_TargetSpeed, &ZedAxisVehicle::m_Speed>(
        SPEED, 0.5f, Utils::FormatSpeed),
    Plain<Vehicles::MIN_BRAKING_INTENSITY, Vehicles::MAX_BREAKING_INTENSITY,
          &Vehicle::m_BrakingForceMultiplier>(BRAKING_FORCE_MULTIPLIER, 0.1f, Utils::FormatOneDecimalPlace),
    Plain<Vehicles::MIN_HORSEPOWER, Vehicles::MAX_HORSEPOWER, &Vehicle::m_Acceleration>(
        ACCELERATION, 0.1f, Utils::FormatAcceleration),
    Plain<Vehicles::MIN_DESIRED_ACCELERATION, Vehicles::MAX_DESIRED_ACCELERATION,
          &Vehicle::m_DesiredAcceleration>(DESIRED_ACCELERATION, 0.1f, Utils::FormatAcceleration),
    Plain<Vehicles::MIN_SHOCKS_MULTIPLIER, Vehicles::MAX_SHOCKS_MULTIPLIER, &Vehicle::m_ShocksMultiplier>(
        SHOCKS_MULTIPLIER, 0.1f, Utils::FormatOneDecimalPlace),
    Plain<0.0f, 1.0f, &CustomShape::m_Bounciness>(BOUNCINESS, 0.1f, Utils::FormatTwoDecimalPlaces),
    Plain<0.0f, CustomShapes::MAX_PIN_MOTOR_STRENGTH, &CustomShape::m_PinMotorStrength>(
        PIN_MOTOR_STRENGTH, 0.5f, Utils::FormatTwoDecimalPlaces),
    Plain<-CustomShapes::MAX_PIN_TARGET_VELOCITY, CustomShapes::MAX_PIN_TARGET_VELOCITY,
          &CustomShape::m_PinTargetVelocity>(PIN_TARGET_VELOCITY, 0.5f, Utils::FormatTwoDecimalPlaces),

    {BUDGET, 1000.0f, Cash::Read, Cash::Write, CashText, Always, Cash::GoRound},
    Pieces<&Budget::m_RoadBudget, Budget::MIN_ROAD_BUDGET>(ROAD_BUDGET),
    Pieces<&Budget::m_WoodBudget>(WOOD_BUDGET),
    Pieces<&Budget::m_SteelBudget>(STEEL_BUDGET),
    Pieces<&Budget::m_HydraulicBudget>(HYDRAULIC_BUDGET),
    Pieces<&Budget::m_RopeBudget>(ROPE_BUDGET),
    Pieces<&Budget::m_CableBudget>(CABLE_BUDGET),
    Pieces<&Budget::m_SpringBudget>(SPRING_BUDGET),
    // Reinforced road is counted with the road, and no level offers bungee rope.
    {REINFORCED_ROAD_BUDGET, 1.0f, Pieces<&Budget::m_RoadBudget>(ROAD_BUDGET).read, nullptr, PiecesText},
    {BUNGIE_ROPE_BUDGET, 1.0f},
};

}  // namespace

const SandboxProperty* SandboxProperty::Of(SandboxInputFieldFormat format) {
    const auto found = std::ranges::find(Properties, format, &SandboxProperty::format);
    return found == std::end(Properties) ? nullptr : found;
}
