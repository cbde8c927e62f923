#pragma once

// The streamer's own bridges, put aside for those of viewers. None are kept yet.
class KeloTwitchAutoSaves {
  public:
    static void DeleteAll() {}
};
