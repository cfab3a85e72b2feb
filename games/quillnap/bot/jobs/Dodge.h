#pragma once

#include "games/quillnap/bot/EggBotSelf.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

/// Stepping out of the way of what is announced: a strike, a zap, a jump. Not before the moment that a person needs to see it.
class Dodge
{
public:
    /// `threat` tells this one from the next, by the moment it lands; none while nothing threatens. `isSafe` judges the point that
    /// the bot already runs to, `find` chooses one. True when it steers the bot in this frame.
    template <typename IsSafe, typename Find>
    bool Step(EggBotSelf& self, const std::optional<double>& threat, const IsSafe& isSafe, const Find& find)
    {
        if (!threat)
        {
            _threat.reset();
            return false;
        }
        if (!_threat || std::abs(*_threat - *threat) > 0.001)
        {
            _threat = threat;
            _reactsAt = self.Clock + std::clamp(self.Skill.DodgeBase * (0.85 + 0.3 * self.Random.NextFloat()), 0.25, 0.6);
            _to.reset();
            _isCounted = false;
        }
        if (self.Clock < _reactsAt)
            return false;
        if (!_to || self.DistanceTo(*_to) < 0.4f || !isSafe(*_to))
        {
            _to = find();
            if (!std::exchange(_isCounted, true))
                ++self.Tally.Dodges;
        }
        self.Head(Platform::Logic::Flat::DirectionXZ(self.View.Position, *_to));
        return self.Move != Zero;
    }

private:
    std::optional<double> _threat;
    double _reactsAt = 0.0;
    std::optional<Vec3> _to;
    bool _isCounted = false;
};

}
