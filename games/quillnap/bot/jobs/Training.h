#pragma once

#include "games/quillnap/bot/jobs/JobFamily.h"

namespace Zuvo::Games::Quillnap
{

/// How a bot gets faster, and to biomes where it hasn't been: the treadmill, and a walk through a gate that has opened.
class Training final : public JobFamily
{
public:
    explicit Training(EggBotBrain& brain) : JobFamily(brain) {}

    /// When a gate is near, or nothing but training opens the next one.
    bool TrainNow();
    /// When there is nothing better to do. Without a treadmill it waits.
    void TrainOrWait(std::string_view why);
    /// A bot that has just begun stays for a moment.
    bool HasJustBegun() const;
    void TrainAct();

    bool ScoutNow();
    bool ScoutStill() const { return ScoutsBiome().has_value(); }
    void ScoutAct();

    /// The next biome that speed opens; none when a trail opens it, or none is left.
    std::optional<int> NextGate() const;
    double SecondsToNextGate() const;
    /// Training for it is worth staying; speed is no longer the limit.
    bool IsGateNear() const { return SecondsToNextGate() <= 120.0; }
    /// Everything that makes it faster is bought, so only time on the treadmill helps.
    bool StintAhead() const;

private:
    std::optional<int> ScoutsBiome() const;

    bool _rush = false;
    std::optional<double> _stintFrom;    ///< A long training has begun.
    double _breakUntil = 0.0;
    double _lastStep = 0.0;
};

}
