#pragma once

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// Follows a creature: an animal for its meat, an archer to have it over with.
class BotHunting
{
public:
    explicit BotHunting(BotMind& bot) : _bot(bot) {}

    void NewJob(double now)
    {
        _huntGoal.reset();
        _fightSeenAt = now;
    }
    std::optional<uint16_t> NearestAnimal(const Moment& m, float max) const;
    std::optional<uint16_t> ArcherToFight(const Moment& m) const;

    /// One frame after the job's animal.
    void Hunt(const Moment& m);
    /// One frame toward the job's foe; blows are up to the defence.
    void Close(const Moment& m);
    bool FightGoesOn(const Moment& m);

private:
    void StrikeAnimal(const Moment& m, const MobNet& animal, float distance);
    void Chase(const Moment& m, const Vec3& at, float straightFrom, bool straight);

    BotMind& _bot;
    std::optional<Cell> _huntGoal;    ///< Where the way leads.
    double _fightSeenAt = 0.0;
};

}
