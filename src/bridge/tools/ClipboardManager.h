#pragma once

// Copied pieces of the bridge.
class ClipboardManager {
  public:
    static void ClearClipboard() {}
};
