#pragma once

#include <memory>
#include <string>

struct SandboxLayoutData;

// The level that is loaded.
class Sandbox {
  public:
    static inline std::shared_ptr<const SandboxLayoutData> m_CurrentLayoutData;
    static inline std::string m_CurrentLayoutName;
    static inline bool m_UnsavedChanges = false;
};
