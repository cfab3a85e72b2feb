#pragma once

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// Shots at Wailers and bone archers, which don't come near enough for a blow.
class BotBow
{
public:
    explicit BotBow(BotMind& bot) : _bot(bot) {}

    /// True while it aims.
    bool Shoot(const Moment& m);
    void LetGo() { _aimSince.reset(); }
    void OnResult(ActionResult result, uint32_t request);

private:
    struct Mark
    {
        const MobNet* Mob = nullptr;
        float Distance = 20.0f;    ///< How far it shoots.
        float Yaw = 0.0f;
    };
    Mark FindMark(const Moment& m) const;
    bool HoldAim(const Moment& m, const Mark& mark);

    BotMind& _bot;
    std::optional<double> _aimSince;
    double _shootOffUntil = 0.0, _nextShot = 0.0;
    uint32_t _shotSeq = 0;
    uint16_t _shotMob = 0;
    int _shotMisses = 0;
};

}
