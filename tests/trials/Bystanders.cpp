/*
 * Takes a snapshot of the level, the waters and the bridge when it is constructed, and later
 * compares it with the state after an edit. A difference is a test failure unless one of the
 * edited objects accounts for it, which is decided by that object's type and by what belonged to
 * it. So an instance must be made before the edit, and ExpectUntouchedBy called after it with the
 * ids of the edited objects. The entries are found by id, so the order of the game's own lists
 * doesn't matter. Failures don't stop the comparison, and one call can report several.
 */
#include "tests/trials/Bystanders.h"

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

Vector2 PlaceOf(const engine::Component& thing) {
    return thing.GetTransform().Position().XY();
}

std::string ToText(Vector2 place) {
    return std::to_string(place.x) + ", " + std::to_string(place.y);
}

// Anchors are left out, as they are items of the level and are compared there.
std::map<std::string, Vector2> TakeJoints() {
    std::map<std::string, Vector2> joints;
    for (const BridgeJoint* joint : BridgeJoints::m_Joints)
        if (joint->IsActive() && !joint->m_IsAnchor) joints[joint->m_Guid] = PlaceOf(*joint);
    return joints;
}

// A sorted set, as std::ranges::includes needs sorted ranges.
std::set<std::string> TakeEdges() {
    std::set<std::string> edges;
    for (const BridgeEdge* edge : BridgeEdges::m_Edges)
        if (edge->IsActive()) edges.insert(edge->m_Guid);
    return edges;
}

}  // namespace

Bystanders::Bystanders()
    : m_Things(TakeAll()), m_Edges(TakeEdges()), m_Joints(TakeJoints()), m_Waters(TakeWaters()) {}

// Fills each entry in two passes that meet at the undo id: first the text of the saved record,
// then type, place and belongings from the live item. An item without a record in the lists below,
// such as an anchor, keeps an empty text.
Bystanders::Things Bystanders::TakeAll() {
    Things things;
    const auto add = [&](const auto& records) {
        for (const auto& record : records) {
            auto plain = record;
            // The height of the water is stored with the ground, but isn't the ground's own.
            if constexpr (requires { plain.m_RightEdgeWaterHeight; }) plain.m_RightEdgeWaterHeight = 0.0f;
            using Record = std::remove_cvref_t<decltype(record)>;
            // The text is made from the copy, so that a new water height alone doesn't count as a
            // change of the ground.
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
        Thing& thing = things[item->m_UndoGuid];
        thing.type = item->m_Type;
        thing.place = PlaceOf(*item);
        thing.own = OwnOf(*item);
    }
    return things;
}

// A shape has anchors, and a vehicle has a flag and checkpoints. An anchor and a checkpoint also have their
// shape or vehicle.
std::set<std::string> Bystanders::OwnOf(const SandboxItem& item) {
    std::set<std::string> own;
    const auto* vehicle = item.Object().Get<Vehicle>();
    const auto* sign = item.Object().Get<Checkpoint>();
    const auto* shape = item.Object().Get<CustomShape>();
    const auto* anchor = item.Object().Get<BridgeJoint>();
    for (const SandboxItem* other : SandboxItems::m_Items) {
        const auto* joint = other->Object().Get<BridgeJoint>();
        const auto* bearer = other->Object().Get<CustomShape>();
        const auto* flag = other->Object().Get<VehicleStopTrigger>();
        const auto* checkpoint = other->Object().Get<Checkpoint>();
        const auto* car = other->Object().Get<Vehicle>();
        // The links are stored as guids of joints and vehicles, but the result holds undo ids. For
        // a vehicle V with flag F and checkpoint C, V gets {F, C} and C gets {V}, while F gets
        // nothing.
        if ((shape && joint && shape->ContainsAnchorGuid(joint->m_Guid)) ||
            (bearer && anchor && bearer->ContainsAnchorGuid(anchor->m_Guid)) ||
            (vehicle && flag && flag->m_VehicleGuid == vehicle->m_Guid) ||
            (vehicle && checkpoint && checkpoint->m_VehicleGuid == vehicle->m_Guid) ||
            (car && sign && sign->m_VehicleGuid == car->m_Guid))
            own.insert(other->m_UndoGuid);
    }
    return own;
}

// Whether it is an anchor that the bridge may have held back before, and that is on or beside its ground
// again.
bool Bystanders::IsBackAt(const SandboxItem& ground, const Thing& thing) {
    constexpr float Reach = 0.1f;
    // Only x is compared. With a box from x = 2 to 6, an anchor at 6.05 counts as back, and one at
    // 6.2 doesn't. The item must have a TerrainIsland, which MayChange ensures by its case.
    const engine::Box box = ground.Object().Get<TerrainIsland>()->m_BoxCollider->WorldBounds();
    return thing.type == SandboxItemType::ANCHOR && thing.place.x > box.Min().x - Reach &&
           thing.place.x < box.Max().x + Reach;
}

// Prefers the snapshot, so that a moved or deleted object is judged by its old place and
// belongings.
const Bystanders::Thing& Bystanders::Find(const std::string& guid) const {
    const auto old = m_Things.find(guid);
    if (old != m_Things.end()) return old->second;
    // Holds an object that the edit has made. The next call for such an object overwrites it, so
    // the returned reference must be used before that.
    static Thing made;
    const SandboxItem& item = *SandboxItems::FindByGuid(guid);
    return made = {item.m_Type, PlaceOf(item), "", OwnOf(item)};
}

// Whether the edit of one object explains the change of another. The guid must be in the snapshot,
// and now is null if the thing is gone.
bool Bystanders::MayChange(const std::string& edited, const std::string& guid, const Thing* now) const {
    using enum SandboxItemType;
    if (guid == edited) return true;
    const Thing &before = m_Things.at(guid), &cause = Find(edited);
    const bool isOwn = cause.own.contains(guid), stays = now && now->place == before.place;
    switch (cause.type) {
        case TERRAIN: {
            const WaterBlock* water =
                now ? WaterBlocks::GetWaterBlockThatIntersectsVerticalLine(now->place.x) : nullptr;
            // Such a vehicle may change only if it now lies at the surface of the water at its x.
            // Without water there, or if it is gone, the answer is no.
            if (before.type == ZED_AXIS_VEHICLE)
                return water && engine::Approximately(water->m_Height, now->place.y);
            const SandboxItem* ground = SandboxItems::FindByGuid(edited);
            if (!ground || !now) return false;
            // It goes with the ground, or only sideways if it touches the side.
            const Vector2 way = PlaceOf(*ground) - cause.place, own = now->place - before.place;
            // If the ground moved by (3, 1), a thing may have moved by (3, 1) or (3, 0), but not
            // by (0, 1) or (3, 0.5).
            return IsBackAt(*ground, *now) ||
                   (std::fabs(own.x - way.x) < 0.001f &&
                    (std::fabs(own.y) < 0.001f || std::fabs(own.y - way.y) < 0.001f));
        }
        case WATER:
            return before.type == ZED_AXIS_VEHICLE;
        // The shape's anchors may move with it or disappear.
        case CUSTOM_SHAPE:
            return before.type == ANCHOR && isOwn;
        case VEHICLE:  // a restart phase is added and removed with its checkpoint
            // The vehicle's flag and checkpoints may disappear or have a changed record, but not
            // stand elsewhere.
            return before.type == VEHICLE_RESTART_PHASE || (isOwn && (!now || stays));
        case CHECKPOINT:
            // Here the belonging is the vehicle, which must outlast its checkpoint and keep its
            // place.
            return before.type == VEHICLE_RESTART_PHASE || (isOwn && stays);
        case ANCHOR:  // the record of the anchor's shape contains the anchor's id
            return isOwn && stays;
        default:
            return false;
    }
}

void Bystanders::ExpectUntouchedBy(Ids edited) const {
    // A long edit may have added an object and deleted it again.
    std::erase_if(edited, [this](const std::string& guid) {
        // Find looks up the remaining ids without a check for null, so each must be in the
        // snapshot or in the level.
        return !m_Things.contains(guid) && !SandboxItems::FindByGuid(guid);
    });
    const Things things = TakeAll();
    // Goes through the old things only, so added objects are not reported.
    for (const auto& [guid, thing] : m_Things) {
        const auto own = things.find(guid);
        const Thing* now = own == things.end() ? nullptr : &own->second;
        if (thing.type == SandboxItemType::WATER || (now && now->IsLike(thing))) continue;
        // One edited object that explains the change is enough. With no ids, each change found
        // here is a failure.
        if (std::ranges::any_of(edited,
                                [&, &id = guid](const auto& each) { return MayChange(each, id, now); }))
            continue;
        ADD_FAILURE() << "changed: " << engine::NameOf(thing.type) << " at " << ToText(thing.place)
                      << (now ? " is at " + ToText(now->place) : " is gone") << "\n"
                      << thing.text << (now ? now->text : "");
    }
    ExpectBridgeUntouchedBy(edited);
    ExpectWatersUntouchedBy(edited);
}

Bystanders::Waters Bystanders::TakeWaters() {
    Waters waters;
    // The key joins the ids of both grounds and of the water itself, so water between other
    // grounds is another entry.
    for (const WaterBlock* water : WaterBlocks::m_WaterBlocks)
        if (water->Object().IsActive())
            waters[{water->m_LeftTerrain->m_SandboxItem->m_UndoGuid,
                    water->m_RightTerrain->m_SandboxItem->m_UndoGuid, water->m_SandboxItem->m_UndoGuid}] = {
                water->m_Height, water->m_LockPosition};
    return waters;
}

void Bystanders::ExpectWatersUntouchedBy(const Ids& edited) const {
    const Waters now = TakeWaters();
    for (const auto& [ids, water] : m_Waters) {
        const bool isEdited =
            std::ranges::any_of(ids, [&](const auto& id) { return std::ranges::count(edited, id) > 0; });
        const auto own = now.find(ids);
        // An edit of the water or of a ground beside it excuses a change. A key that no longer
        // exists has nothing to be compared with.
        if (isEdited || own == now.end()) continue;
        EXPECT_EQ(own->second, water) << "the water beside other ground has changed";
    }
}

void Bystanders::ExpectBridgeUntouchedBy(const Ids& edited) const {
    using enum SandboxItemType;
    const auto hasEdited = [&](SandboxItemType type) {
        return std::ranges::any_of(edited, [&](const auto& id) { return Find(id).type == type; });
    };
    // Holds after any edit, even one that moves anchors, and so comes before the return below.
    for (const BridgeEdge* edge : BridgeEdges::m_Edges)
        EXPECT_TRUE(!edge->IsActive() || edge->IsValidLength()) << edge->GetLength() << " m long";
    // The bridge follows its anchors, and loses pieces that get too long. Other edits must leave it alone.
    if (hasEdited(ANCHOR) || hasEdited(CUSTOM_SHAPE)) return;
    // Added pieces are allowed, but none of the old ones may be missing.
    EXPECT_TRUE(std::ranges::includes(TakeEdges(), m_Edges)) << "the edit has removed a piece of the bridge";
    // Ground may take joints along. After other edits, a joint that was moved, added or removed
    // makes the maps differ.
    EXPECT_TRUE(hasEdited(TERRAIN) || TakeJoints() == m_Joints) << "the bridge has moved";
}
