/*
 * Compares the level and its bridge before and after an edit. The constructor takes four
 * snapshots, and ExpectUntouchedBy takes new ones and reports differences that the edited objects
 * don't explain. What explains a difference depends on the type of the edited object and on its
 * relations, which come from the old snapshot if it is in there, so that they are known even after
 * a deletion. The bridge and the waters have rules of their own and are compared separately.
 */
#include "tests/trials/SideEffectCheck.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/Content.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Json.h"
#include "engine/math/Numbers.h"
#include "engine/picking/BoxCollider.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/shapes/CustomShape.h"
#include "level/terrain/TerrainIsland.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/water/WaterBlocks.h"

using engine::Vector2;

namespace {

Vector2 PositionOf(const engine::Component& thing) {
    return thing.GetTransform().Position().XY();
}

std::string ToText(Vector2 position) {
    return std::to_string(position.x) + ", " + std::to_string(position.y);
}

// Leaves out the anchors, because they are items of the level and TakeAll has them.
std::map<std::string, Vector2> TakeJoints() {
    std::map<std::string, Vector2> joints;
    for (const BridgeJoint* joint : BridgeJoints::m_Joints)
        if (joint->IsActive() && !joint->m_IsAnchor) joints[joint->m_Guid] = PositionOf(*joint);
    return joints;
}

// The set is sorted by id, which std::ranges::includes relies on later.
std::set<std::string> TakeEdges() {
    std::set<std::string> edges;
    for (const BridgeEdge* edge : BridgeEdges::m_Edges)
        if (edge->IsActive()) edges.insert(edge->m_Guid);
    return edges;
}

}  // namespace

SideEffectCheck::SideEffectCheck()
    : m_Items(TakeAll()), m_Edges(TakeEdges()), m_Joints(TakeJoints()), m_Waters(TakeWaters()) {}

// Joins two sources by the undo id: the serialized records give the text, and the live items give
// type, position and relations. An item without a record in these lists keeps an empty text, so
// that IsLike can compare just its position.
SideEffectCheck::States SideEffectCheck::TakeAll() {
    States things;
    const auto add = [&](const auto& records) {
        for (const auto& record : records) {
            auto plain = record;
            // The height of the water is stored with the ground, but isn't the ground's own.
            if constexpr (requires { plain.m_RightEdgeWaterHeight; }) plain.m_RightEdgeWaterHeight = 0.0f;
            using Record = std::remove_cvref_t<decltype(record)>;
            // The same text serves for the comparison and for the failure message.
            things[record.m_UndoGuid].text = engine::RecordToJson(Record::StaticType(), &plain).ToText(1);
        }
    };
    const auto level = SandboxLayout::SerializeToProxies();
    add(level->m_Vehicles);
    add(level->m_VehicleStopTriggers);
    add(level->m_Checkpoints);
    add(level->m_ZedAxisVehicles);
    add(level->m_TerrainStretches);
    add(level->m_Pillars);
    add(level->m_Platforms);
    add(level->m_Ramps);
    add(level->m_FlyingObjects);
    add(level->m_Rocks);
    add(level->m_CustomShapes);
    for (const SandboxItem* item : SandboxItems::m_Items) {
        State& thing = things[item->m_UndoGuid];
        thing.type = item->m_Type;
        thing.position = PositionOf(*item);
        thing.related = FindRelated(*item);
    }
    return things;
}

// A shape has anchors, and a vehicle has a flag and checkpoints. An anchor and a checkpoint also have their
// shape or vehicle.
std::set<std::string> SideEffectCheck::FindRelated(const SandboxItem& item) {
    // Looks at each pair from both sides. For a vehicle with a flag and a checkpoint, the vehicle
    // gets both ids and the checkpoint gets the vehicle's. The flag gets none, so moving a flag
    // excuses no change of its vehicle.
    std::set<std::string> related;
    const auto* vehicle = item.Object().Get<Vehicle>();
    const auto* sign = item.Object().Get<Checkpoint>();
    const auto* shape = item.Object().Get<CustomShape>();
    const auto* anchor = item.Object().Get<BridgeJoint>();
    for (const SandboxItem* other : SandboxItems::m_Items) {
        const auto* joint = other->Object().Get<BridgeJoint>();
        const auto* carrier = other->Object().Get<CustomShape>();
        const auto* flag = other->Object().Get<VehicleStopTrigger>();
        const auto* checkpoint = other->Object().Get<Checkpoint>();
        const auto* car = other->Object().Get<Vehicle>();
        if ((shape && joint && shape->ContainsAnchorGuid(joint->m_Guid)) ||
            (carrier && anchor && carrier->ContainsAnchorGuid(anchor->m_Guid)) ||
            (vehicle && flag && flag->m_VehicleGuid == vehicle->m_Guid) ||
            (vehicle && checkpoint && checkpoint->m_VehicleGuid == vehicle->m_Guid) ||
            (car && sign && sign->m_VehicleGuid == car->m_Guid))
            related.insert(other->m_UndoGuid);
    }
    return related;
}

// Whether it is an anchor that the bridge may have held back before, and that is on or beside its ground
// again.
bool SideEffectCheck::IsBackAt(const SandboxItem& ground, const State& thing) {
    // With ground from x = 2 to 5, an anchor at 5.05 counts as back, and one at 5.2 doesn't. The
    // height isn't compared. The item has to be terrain, since its island is used without a test.
    constexpr float Reach = 0.1f;
    const engine::Box box = ground.Object().Get<TerrainIsland>()->m_BoxCollider->WorldBounds();
    return thing.type == SandboxItemType::ANCHOR && thing.position.x > box.Min().x - Reach &&
           thing.position.x < box.Max().x + Reach;
}

const SideEffectCheck::State& SideEffectCheck::Find(const std::string& guid) const {
    const auto old = m_Items.find(guid);
    if (old != m_Items.end()) return old->second;
    // The next lookup of an added object overwrites this one, so the returned reference must not
    // be kept beyond that. The id has to exist in the level, which ExpectUntouchedBy ensures by
    // dropping the others first.
    static State made;
    const SandboxItem& item = *SandboxItems::FindByGuid(guid);
    return made = {item.m_Type, PositionOf(item), "", FindRelated(item)};
}

// Tells whether editing one object explains that another differs. The other has to be in the old
// snapshot, or at() throws; now is null if it has gone. An object that "stays" is at exactly its
// old position, so that only its record can differ.
bool SideEffectCheck::MayChange(const std::string& edited, const std::string& guid, const State* now) const {
    using enum SandboxItemType;
    if (guid == edited) return true;
    const State &before = m_Items.at(guid), &cause = Find(edited);
    const bool isRelated = cause.related.contains(guid), stays = now && now->position == before.position;
    switch (cause.type) {
        case TERRAIN: {
            const WaterBlock* water =
                now ? WaterBlocks::GetWaterBlockThatIntersectsVerticalLine(now->position.x) : nullptr;
            // Such a vehicle may change if it now lies at the height of the water at its x. If it
            // has gone, there is no water to compare with, and the change is reported.
            if (before.type == ZED_AXIS_VEHICLE)
                return water && engine::Approximately(water->m_Height, now->position.y);
            const SandboxItem* ground = SandboxItems::FindByGuid(edited);
            // Deleted ground explains no change of other objects, and moved ground doesn't explain
            // that one is gone.
            if (!ground || !now) return false;
            // It goes with the ground, or only sideways if it touches the side.
            const Vector2 shift = PositionOf(*ground) - cause.position, own = now->position - before.position;
            // If the ground moves by (3, 1), an object may move by (3, 1) or (3, 0), but not by
            // (0, 1).
            return IsBackAt(*ground, *now) ||
                   (std::fabs(own.x - shift.x) < 0.001f &&
                    (std::fabs(own.y) < 0.001f || std::fabs(own.y - shift.y) < 0.001f));
        }
        case WATER:
            return before.type == ZED_AXIS_VEHICLE;
        case CUSTOM_SHAPE:
            return before.type == ANCHOR && isRelated;
        case VEHICLE:  // a restart phase is added and removed with its checkpoint
            // The flag and the checkpoints may vanish with their vehicle or get another record,
            // but they must not move.
            return before.type == VEHICLE_RESTART_PHASE || (isRelated && (!now || stays));
        case CHECKPOINT:
            // Unlike above, the vehicle must not vanish with its checkpoint.
            return before.type == VEHICLE_RESTART_PHASE || (isRelated && stays);
        case ANCHOR:  // the record of the anchor's shape contains the anchor's id
            return isRelated && stays;
        default:
            return false;
    }
}

// Goes through the old objects, so added ones aren't reported. If nothing was edited, no
// difference has an excuse.
void SideEffectCheck::ExpectUntouchedBy(Ids edited) const {
    // A long edit may have added an object and deleted it again.
    std::erase_if(edited, [this](const std::string& guid) {
        return !m_Items.contains(guid) && !SandboxItems::FindByGuid(guid);
    });
    const States things = TakeAll();
    for (const auto& [guid, thing] : m_Items) {
        const auto own = things.find(guid);
        const State* now = own == things.end() ? nullptr : &own->second;
        // Water is left to ExpectWatersUntouchedBy, which compares height and lock instead of
        // position and record.
        if (thing.type == SandboxItemType::WATER || (now && now->IsLike(thing))) continue;
        if (std::ranges::any_of(edited,
                                [&, &id = guid](const auto& each) { return MayChange(each, id, now); }))
            continue;
        ADD_FAILURE() << "changed: " << engine::NameOf(thing.type) << " at " << ToText(thing.position)
                      << (now ? " is at " + ToText(now->position) : " is gone") << "\n"
                      << thing.text << (now ? now->text : "");
    }
    ExpectBridgeUntouchedBy(edited);
    ExpectWatersUntouchedBy(edited);
}

SideEffectCheck::Waters SideEffectCheck::TakeWaters() {
    Waters waters;
    for (const WaterBlock* water : WaterBlocks::m_WaterBlocks)
        if (water->Object().IsActive())
            waters[{water->m_LeftTerrain->m_SandboxItem->m_UndoGuid,
                    water->m_RightTerrain->m_SandboxItem->m_UndoGuid, water->m_SandboxItem->m_UndoGuid}] = {
                water->m_Height, water->m_LockPosition};
    return waters;
}

// Compares a water only if it and the ground on both sides are unedited. A water that has got
// another neighbour also has another key: {A, B, W} isn't found if it is now {A, C, W}, and is
// skipped.
void SideEffectCheck::ExpectWatersUntouchedBy(const Ids& edited) const {
    const Waters now = TakeWaters();
    for (const auto& [ids, water] : m_Waters) {
        const bool isEdited =
            std::ranges::any_of(ids, [&](const auto& id) { return std::ranges::count(edited, id) > 0; });
        const auto own = now.find(ids);
        if (isEdited || own == now.end()) continue;
        EXPECT_EQ(own->second, water) << "the water beside other ground has changed";
    }
}

void SideEffectCheck::ExpectBridgeUntouchedBy(const Ids& edited) const {
    using enum SandboxItemType;
    const auto hasEdited = [&](SandboxItemType type) {
        return std::ranges::any_of(edited, [&](const auto& id) { return Find(id).type == type; });
    };
    // Comes before the early return, because pieces have to keep a valid length after any edit.
    for (const BridgeEdge* edge : BridgeEdges::m_Edges)
        EXPECT_TRUE(!edge->IsActive() || edge->IsValidLength()) << edge->GetLength() << " m long";
    // The bridge follows its anchors, and loses pieces that get too long. Other edits must leave it alone.
    if (hasEdited(ANCHOR) || hasEdited(CUSTOM_SHAPE)) return;
    // Asks only that the old pieces are still there, so new ones are accepted.
    EXPECT_TRUE(std::ranges::includes(TakeEdges(), m_Edges)) << "the edit has removed a piece of the bridge";
    // Terrain may shift joints, but even then the pieces above must remain.
    EXPECT_TRUE(hasEdited(TERRAIN) || TakeJoints() == m_Joints) << "the bridge has moved";
}
