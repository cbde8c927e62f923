#pragma once

struct CampaignLevel;

struct Tip {};

// Advice for builders. There is none yet.
class Tips {
  public:
    static void OpenAutomatically() {}
    static void OpenManually(const CampaignLevel*) {}
};
