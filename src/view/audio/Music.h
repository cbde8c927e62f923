#pragma once

// The soundtrack. It can't be paused yet.
class Music {
  public:
    static void Init() {}
    static void Start();
};
