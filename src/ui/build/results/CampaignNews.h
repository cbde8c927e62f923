#pragma once

#include <deque>
#include <functional>
#include <string>

struct CampaignLevel;
struct CampaignWorld;

// Announces what the player's latest mark has opened or completed. News waits until there is room for a
// window: at the end of a run, or else while building or in the menus.
class CampaignNews {
  public:
    enum class Kind { ChallengesOpen, WorldComplete, CampaignComplete };

    static void Add(Kind kind, const CampaignWorld& world);
    static bool IsWaiting() { return !m_Waiting.empty(); }
    static void Forget() { m_Waiting.clear(); }
    // If the first of the waiting news is of this kind, removes it and returns true. The caller then
    // announces it himself.
    static bool Take(Kind kind);
    static std::string SayFarewell();
    // The open level that the player should turn to after `from`: one without a bridge, or else one that
    // lacks marks, which may be `from` itself. Null if every level has all marks.
    static const CampaignLevel* FindLevelLeft(const CampaignLevel& from);
    static std::string SayWhatIsLeft(const CampaignLevel& level);
    static bool GoTo(const CampaignLevel& level);  // opens it from anywhere
    // Shows the first of the waiting news, and calls `goOn` after the player's answer. Without any news,
    // calls it at once. If the player closes the question with Escape, doesn't call it.
    static void Tell(std::function<void()> goOn);
    static void TellWhereThereIsRoom();

  private:
    struct News {
        Kind kind;
        const CampaignWorld* world;
    };
    static inline std::deque<News> m_Waiting;
};
