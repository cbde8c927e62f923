#pragma once

#include "engine/core/Log.h"

// Marks for places in the code that tell the log when a run comes by.
namespace Zv::Debug {

enum class CodeAnnotation { DuplicatedComputations, UnreachableCode };

inline void AnnotateCode(CodeAnnotation annotation) {
    engine::LogInfo(annotation == CodeAnnotation::UnreachableCode ? "UnreachableCode"
                                                                  : "DuplicatedComputations");
}
inline void NotImplemented() {
    engine::LogInfo("Not implemented");
}

}  // namespace Zv::Debug
