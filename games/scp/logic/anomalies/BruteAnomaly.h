#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// Roams the site, hunts whatever it senses, smashes the doors in its way and stops to eat whoever it reaches.
class BruteAnomaly : public Anomaly, public BruteTraits
{
public:
protected:
    struct Habits
    {
        float TakeReach = 0.0f;
        float EatSeconds = 0.0f;
        uint8_t Eating = 0;        ///< its `State` meanwhile
        float BashReach = 2.0f;    ///< to a shut door's middle
        float BashSeconds = 0.0f;
        float RoamSpeed = 0.0f;
        float HuntSpeed = 0.0f;
        float StopShort = 0.0f;    ///< before what it hunts
    };

    explicit BruteAnomaly(AnomalyKind kind) : Anomaly(kind) {}

    /// Where to hunt, if it sees, hears or smells anything.
    virtual std::optional<Vec3> Sense(SiteMatch& m) = 0;
    /// Whether it begins something else in a step in which it would only roam.
    virtual bool Pauses(SiteMatch&) { return false; }

    /// One step of all that.
    void Prowl(SiteMatch& m, float dt, const Habits& habits);
    void HuntAt(const Vec3& goal);
    /// Back to roaming, with nothing in mind.
    void CalmDown();

    float _until = 0.0f;    ///< match `Time` that ends a `State` with a length

private:
    bool BashAhead(SiteMatch& m, const Habits& habits);

    std::optional<Vec3> _goal;
    int _door = -1;    ///< being smashed
    uint8_t _afterBash = Roaming;
};

}
