#pragma once

#include "games/survival/bot/BotLadder.h"
#include "games/survival/bot/BotLegs.h"

namespace Zuvo::Games::Survival
{

/// Survives like a person who knows the game: gathers by day, keeps the fire, guards the camp at night, and helps whoever is down.
/// It reads what every client is told, and asks for things as a player's controls do. The same user always plays alike.
///
/// `BotLadder` chooses its errands, this does them. BotDangers.cpp is about what can't wait for an errand: cold, lightning, and foes.
class SurvivalBotPilot final : public Platform::IBotPilot
{
public:
    explicit SurvivalBotPilot(SurvivalRunner& session) : _session(session), _sight(session) {}

    void Tick(Platform::BotHands& hands, float dt) override;
    std::string Outcome() const override { return _outcome; }

private:
    // A frame
    void Settle(const SurvivorAgent& me);
    bool FinishIfOver(const BotMoment& m);
    void Finish(const std::string& line, const MissionNetState& camp);
    void Play(const BotMoment& m);
    void Walk(const BotMoment& m, const Vec3& goal, bool sprint);
    void Heal(const BotMoment& m);
    void Eat(const BotMoment& m);

    // Its errand
    void Begin(const BotMoment& m, const BotErrand& errand);
    void FollowPrey(const BotMoment& m);
    /// Lets go of the button once the errand is done or in vain. True while it holds on.
    bool KeepHolding(const BotMoment& m);
    void Do(const BotMoment& m);
    void TapFishing(const BotMoment& m);

    // Dangers
    bool DodgeLightning(const BotMoment& m) const;
    bool HuntedByWalker(const BotMoment& m);
    bool WarmUp(const BotMoment& m);
    void PickWarmSpot(const BotMoment& m);
    static float ColdDrain(const BotMoment& m);
    static bool Face(const BotMoment& m, const Vec3& way, float within);
    bool Defend(const BotMoment& m);
    bool DriveOut(const BotMoment& m);
    void ShootAt(const BotMoment& m, const Vec3& foe, float distance);
    /// Calls `visit` for every foe that stands: (place, whether it is after somebody).
    template <typename Visit>
    void EachFoe(const Visit& visit) const;

    static constexpr float Hurt = 50;    ///< Health below this needs care.

    SurvivalRunner& _session;
    BotSight _sight;
    std::string _outcome;

    Random _random;
    bool _isSettled = false;
    BotLegs _legs{_random};
    BotMemory _memory;
    BotLadder _ladder{_sight, _memory, _random};

    BotErrand _errand;
    bool _holding = false;

    // Where it warms up
    struct WarmSpot
    {
        Vec3 Place = Zero;
        float Stop = 0;
        float Seconds = 0;    ///< To walk there.
        float Enough = 0;
    } _warmth;
    bool _warming = false;

    // The earliest next time, by the world's clock
    double _nextPlan = 0, _strikeAt = 0, _shootAt = 0, _eatAt = 0, _healAt = 0, _burnAt = 0, _lanternAt = 0, _fishTapAt = 0;
    // Since when
    double _holdSince = 0, _huntSince = 0;
    std::optional<double> _biteAt, _endSeenAt;
};

}
