#pragma once

#include <deque>
#include <functional>

struct CampaignWorld;

// What the player's latest mark has led to. It waits for the next moment that has room for a window: a run's
// result, or else building and the menus.
class CampaignNews {
  public:
    enum class Kind { ChallengesOpen, WorldComplete };

    static void Add(Kind kind, const CampaignWorld& world);
    static bool IsWaiting() { return !m_Waiting.empty(); }
    static void Forget() { m_Waiting.clear(); }
    // Goes on once the player has answered, or at once when there are none.
    static void Tell(std::function<void()> goOn);
    static void TellWhereThereIsRoom();

  private:
    struct News {
        Kind kind;
        const CampaignWorld* world;
    };
    static inline std::deque<News> m_Waiting;
};
