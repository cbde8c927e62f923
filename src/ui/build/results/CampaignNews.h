#pragma once

#include <deque>
#include <functional>
#include <string>

struct CampaignWorld;

// What the player's latest mark has led to. It waits for the next moment that has room for a window: a run's
// result, or else building and the menus.
class CampaignNews {
  public:
    enum class Kind { ChallengesOpen, WorldComplete, CampaignComplete };

    static void Add(Kind kind, const CampaignWorld& world);
    static bool IsWaiting() { return !m_Waiting.empty(); }
    static void Forget() { m_Waiting.clear(); }
    // True when that comes next; whoever takes it tells it in his own place.
    static bool Take(Kind kind);
    static std::string SayFarewell();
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
