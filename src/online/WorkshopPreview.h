#pragma once

#include "engine/core/Files.h"

// The picture that goes with a level to the workshop. None is taken yet.
class WorkshopPreview {
  public:
    static inline engine::Bytes m_PreviewBytes;
};
