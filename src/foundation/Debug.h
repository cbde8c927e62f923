#pragma once

#include "engine/core/Log.h"

// Annotations for code that should never run or that does work twice: each call writes a line to the log. The
// game contains none at present.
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
