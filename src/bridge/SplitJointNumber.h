#pragma once

#include "engine/Component.h"
#include "records/SplitJointPart.h"

// What a click on one part of a three-way split joint means.
class SplitJointNumber : public engine::Component {
    FIELDS(SplitJointNumber)
    SplitJointPart m_SplitJointPart = SplitJointPart::A;
};
