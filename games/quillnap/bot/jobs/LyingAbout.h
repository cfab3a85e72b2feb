#pragma once

#include "games/quillnap/bot/jobs/JobFamily.h"

namespace Zuvo::Games::Quillnap
{

/// What can be picked up: crystals, fallen stars, pumpkins, butterflies, lost parts and a dog's memories. They are all fetched alike:
/// the nearest one that nobody else is about to take, and never again the one that couldn't be had.
///
/// Pool bots leave most of it to people.
class LyingAbout final : public JobFamily
{
public:
    explicit LyingAbout(EggBotBrain& brain) : JobFamily(brain) {}

    bool CrystalNow();
    void CrystalAct();
    bool StarNow();
    void StarAct();
    bool ButterflyNow();
    void ButterflyAct();
    bool PumpkinNow();
    void PumpkinAct();

    bool LostPartNow();
    bool LostPartStill() const;
    void LostPartAct();
    bool MemoryNow();
    bool MemoryStill() const;
    void MemoryAct();

    /// The pet that the next fallen star should make a mount; null for none.
    const PetNet* StarTarget() const;
    void OnCatch(ActionResult result);

private:
    struct Rules
    {
        Job What;
        std::string_view Name;
        float Range;              ///< Metres to walk.
        float Arrive;             ///< Metres.
        double GiveUpAfter;       ///< Seconds on the way.
        double StandAtMost;       ///< Seconds on it, which should have picked it up.
        double SkipFor;           ///< Seconds that it leaves one alone after that.
        bool IsShared = true;     ///< Whoever comes first has it.
    };
    static const Rules Crystal, Star, Butterfly, Pumpkin, LostPart, Memory;

    /// What the bot is after of one kind.
    struct Fetching
    {
        int Index = -1;
        double Since = 0.0;
        std::optional<double> ThereSince;
        std::array<double, 32> SkipUntil{};
    };
    struct Spot
    {
        int Index;
        Vec3 At;
    };
    /// How many of an event's things the bot has taken, once the event is told from the one before.
    struct Share
    {
        double Event = 0.0;
        int Before = 0;

        int Taken(double event, int soFar);
    };

    /// Takes the job for the nearest of them, if one is worth it.
    template <typename Spots>
    bool Fetch(Fetching& fetching, const Rules& rules, const Spots& spots, std::string why, float rangeFactor = 1.0f);
    /// True when it stands there. Gives up by itself.
    bool GoTo(Fetching& fetching, const Rules& rules, const Vec3& at);
    /// True when the bot has stood there for long enough and didn't get it.
    bool StandOn(Fetching& fetching, const Rules& rules, const Vec3& at);
    void Skip(Fetching& fetching, const Rules& rules, std::string_view why);
    bool LeavesToPeople() const { return _self.Options.PoolBot && _view.PeopleHere(); }

    bool WantsStar() const;

    Fetching _crystal, _star, _butterfly, _pumpkin, _lostPart, _memory;
    Share _crystalShare, _starShare, _butterflyShare, _pumpkinShare;
    // Ends of the bloom and of the collection whose rest the room has left to people
    double _butterfliesLeftUntil = 0.0, _pumpkinsLeftUntil = 0.0;
};

}
