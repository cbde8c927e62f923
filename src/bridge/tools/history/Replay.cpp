/*
 * Plays a recorded packet backwards or forwards by looking up its action in a table that pairs it
 * with one function for undo and one for redo. The helpers after the dispatch work on the live
 * bridge: they find a piece by the guid in the packet, change it, and then refresh the edges,
 * links or visuals that depend on it.
 */
#include "bridge/tools/history/Replay.h"

#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/history/BridgeRedo.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/build/GameStateBuild.h"
#include "game/build/GameToolMode.h"
#include "game/input/GameInput.h"
#include "ui/GameUI.h"

namespace Replay {

namespace {

struct Operations {
    BridgeAction action;
    void (*undo)(const BridgeActionPacket&);
    void (*redo)(const BridgeActionPacket&);
};

// The result points into a static table, so it stays valid after the call. Rows are matched by
// their action, not by their position, so their order is free. An action without a row is logged
// and gives null, on which Undo and Redo do nothing.
const Operations* OperationsOf(BridgeAction action) {
    using enum BridgeAction;
    static constexpr Operations Table[] = {
        {CREATE_JOINT, BridgeUndo::UndoCreateJoint, BridgeRedo::RedoCreateJoint},
        {DELETE_JOINT, BridgeUndo::UndoDeleteJoint, BridgeRedo::RedoDeleteJoint},
        {CREATE_EDGE, BridgeUndo::UndoCreateEdge, BridgeRedo::RedoCreateEdge},
        {DELETE_EDGE, BridgeUndo::UndoDeleteEdge, BridgeRedo::RedoDeleteEdge},
        {TRANSLATE_JOINT, BridgeUndo::UndoTranslateJoint, BridgeRedo::RedoTranslateJoint},
        {MAKE_ANCHOR, BridgeUndo::UndoMakeAnchor, BridgeRedo::RedoMakeAnchor},
        {PISTON_SLIDER_TRANSLATE, BridgeUndo::UndoTranslatePistonSlider,
         BridgeRedo::RedoTranslatePistonSlider},
        {SPRING_SLIDER_TRANSLATE, BridgeUndo::UndoTranslateSpringSlider,
         BridgeRedo::RedoTranslateSpringSlider},
        {SPLIT_JOINT, BridgeUndo::UndoSplitJoint, BridgeRedo::RedoSplitJoint},
        {UNSPLIT_JOINT, BridgeUndo::UndoUnSplitJoint, BridgeRedo::RedoUnSplitJoint},
    };
    for (const Operations& operations : Table)
        if (operations.action == action) return &operations;
    engine::LogError("Unsupported action " + engine::NameOf(action));
    return nullptr;
}

}  // namespace

bool IsAllowed() {
    // False needs all three at once: the erase tool is active, the button is down, and the pointer
    // isn't over an object that GameUI reports.
    return GameToolMode::GetMode() != GameToolModeType::ERASE ||
           !GameInput::IsDown(BindingType::DRAW_BUILD_PAN) || GameUI::IsPointerOverGameObject();
}

void Undo(const BridgeActionPacket& packet) {
    if (const Operations* operations = OperationsOf(packet.m_Action)) operations->undo(packet);
}

void Redo(const BridgeActionPacket& packet) {
    if (const Operations* operations = OperationsOf(packet.m_Action)) operations->redo(packet);
}

BridgeJoint* FindJoint(const BridgeActionPacket& packet) {
    // Searches by guid instead of using the packet's own joint, so a joint that was deleted and
    // created again under the same guid is still found.
    return BridgeJoints::FindByGuid(packet.m_Joint->m_Guid);
}

void MoveJoint(BridgeJoint& joint, engine::Vector3 position) {
    joint.GetTransform().SetPosition(position);
    // Set together with the transform, so that the joint counts as settled here and a later drag
    // measures its shift from this position.
    joint.m_BuildPos = position;
    joint.TryRecreateSpringVisualizationForAttachedEdges();
    GameStateBuild::ClearFirstBreakAttachedToJoint(joint.m_Guid);
    for (BridgeEdge* edge : BridgeEdges::GetEdgesConnectedToJoint(&joint)) {
        edge->UpdateTransform();
        edge->UpdateJointSelectors();
    }
}

void MovePistonSlider(const BridgeActionPacket& packet, float change) {
    const Piston* piston = Pistons::FindByGuid(packet.m_Piston->m_Guid);
    if (!piston || !piston->m_Slider) return;
    // The change is added to the present value: with 0.2 a slider goes from 0.5 to 0.7, and with
    // -0.2 back again.
    piston->m_Slider->SetNormalizedValue(piston->m_Slider->GetNormalizedValue() + change);
    piston->m_Slider->MakeVisible();
    if (piston->m_Edge) piston->m_Edge->ReinitHydraulicVisualization();
}

void MoveSpringSlider(const BridgeActionPacket& packet, float change) {
    BridgeSpring* spring = BridgeSprings::FindByGuid(packet.m_Spring->m_Guid);
    if (!spring || !spring->m_Slider) return;
    spring->m_Slider->SetNormalizedValue(spring->m_Slider->GetNormalizedValue() + change);
    // The free length is derived from the slider, so this has to follow the new slider value and
    // precede the update of the links.
    spring->UpdateFreeLengthFromSliderPos();
    spring->MaybeRecreateLinks();
    spring->UpdateLinks();
    spring->m_Slider->MakeVisible();
}

}  // namespace Replay
