#pragma once

#include "engine/scene/Component.h"
#include "records/bridge/SplitJointPart.h"

// Marks a clickable part (A, B or C) of a three-way split joint in the hydraulics controller.
class SplitJointNumber : public engine::Component {
    FIELDS(SplitJointNumber)
    SplitJointPart m_SplitJointPart = SplitJointPart::A;
};
