#pragma once

#include "games/survival/logic/camp/Farming.h"
#include "games/survival/logic/mission/Outcomes.h"
#include "games/survival/logic/sky/WeatherPlan.h"

namespace Zuvo::Games::Survival
{

/// What players are told of. It travels: new kinds go to the end.
enum class FeedbackKind : uint8_t
{
    FireOut, FireLit, BarricadeBroken, RadioPart, SignalSent, Downed, Revived, NightFalls, Dawn, FogRolling, Victory, Defeat, ZombieGroan,
    BloodMoon, FireLevelUp, CampSaved, CampSaveFailed, FireLow, Gust, JunkGround, ClueFound, ScoutFollowing, ScoutRescued, BenchUpgraded,
    DenUnlocked, PeddlerArrived, BedBuilt, WalkerHunts, WalkerRepelled, WalkerTook, RaidComing, RaidRepelled, GemsEarned, CropRipe, PlotBuilt,
    WeatherChanged, CampNotSaved,
};

/// Something that players were told. It travels as its kind and one number, whose meaning depends on the kind: whoever shows or
/// plays it asks the readers below.
class Feedback
{
public:
    Feedback(FeedbackKind kind, int number) : Kind(kind), _number(number) {}
    /// The number for kinds that tell two things. The second is below 10.
    template <typename Second>
    static int Both(int first, Second second)
    {
        return 10 * first + static_cast<int>(second);
    }

    const FeedbackKind Kind;

    int Number() const { return _number; }    ///< A night, a level, how many: what its text counts.
    int SurvivorId() const { return _number; }
    int Scout() const { return _number; }
    int FireLevel() const { return _number; }
    Logic::WeatherKind Weather() const { return static_cast<Logic::WeatherKind>(_number); }
    int Gems() const { return _number / 10; }
    Logic::GemReason GemSource() const { return static_cast<Logic::GemReason>(_number % 10); }
    Logic::CropKind Crop() const { return static_cast<Logic::CropKind>(_number % 10); }

private:
    int _number;
};

}
