#pragma once

#include "games/scp/bot/BotLegs.h"
#include "games/scp/bot/BotSearch.h"
#include "games/scp/bot/Lesson.h"

namespace Zuvo::Games::Scp
{

/// Plays all of the anomaly games as people do: looks for fuses, brings them to the panel, and leaves by the lift. What there is to
/// know about an anomaly is in its lesson.
class ScpBotPilot final : public Platform::IBotPilot
{
public:
    explicit ScpBotPilot(ScpRunner& session);

    void Tick(Platform::BotHands& hands, float dt) override;
    std::string Outcome() const override { return _outcome; }

private:
    void Hear(const SiteEventNet& event);
    bool FinishIfOver();
    bool RestIfDown();

    void UseLights();
    void MeetAnomalies();
    std::optional<Vec3> Obstacle() const;

    // What to do next
    void Choose();
    bool Flee();
    const AnomalyNet* Danger() const;
    Vec3 RefugeFrom(const Vec3& danger) const;
    bool Refill();
    bool LeaveSite();
    bool DeliverFuses();
    bool IsFinished() const;
    void FindSomething();
    void WaitBeside(const Vec3& person);
    Vec3 WaitSpot() const;

    Bot _bot;
    const Lessons _lessons;
    Lesson& _lesson;    ///< On the game's own anomaly.
    BotSearch _search{_bot};
    BotLegs _legs{_bot};
    Subscription _events;

    double _nextLight = 0.0;
    bool _wasDown = false;
    int _taken = 0;    ///< Times.
    std::string _outcome;
};

}
