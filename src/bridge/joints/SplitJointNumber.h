#pragma once

#include "engine/scene/Component.h"
#include "records/bridge/SplitJointPart.h"

// What a click on one part of a three-way split joint means.
class SplitJointNumber : public engine::Component {
    FIELDS(SplitJointNumber)
    SplitJointPart m_SplitJointPart = SplitJointPart::A;
};
