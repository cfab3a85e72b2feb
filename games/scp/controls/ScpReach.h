#pragma once

#include "games/scp/session/ScpAgent.h"
#include "games/scp/session/ScpRunner.h"

namespace Zuvo::Games::Scp
{

/// What the player at this device could use from where they stand. Controls, prompts and buttons ask the same, the match decides.
/// Ids are those of the map's fixtures, or places in the session's list of anomalies; −1 is none. Distances are metres over ground.
class ScpReach
{
public:
    static constexpr float Panel = 1.7f, Camera = 2.2f, Mirror = 2.2f, Brood = 2.1f, Egg = 1.6f, Mask = 1.6f, Wardrobe = 1.6f, Yarn = 3.5f;

    ScpReach(const ScpAgent& agent, float cameraYaw);

    bool Offers(ScpTools tool) const { return _session.Game().Offers(tool); }

    int AtAcidPanel() const;
    int NearCamera() const;
    int NearFrozenEgg() const;
    bool NearBrood() const;
    int NearMirror() const;
    bool AtMask() const;
    int NearWardrobe() const;
    bool CanPlaceLed() const;
    bool CanAnswer() const;
    bool CanChalk() const;
    /// Anywhere on the site.
    bool IsThere(AnomalyKind kind, int state) const { return NearestAnomaly(kind, state, std::numeric_limits<float>::max()) >= 0; }
    /// Something that breaks, or wants to be hit.
    bool CanSmash() const;

    /// The potling that a swat would hit.
    int SwatTarget() const;
    /// A swat that hits the one may as well be meant for the other: both cling to the same player.
    bool SameBrood(int target, int other) const;
    /// To whom the potling clings; none when it doesn't.
    const ScpAgent* RiddenBy(const AnomalyNet& potling) const;

    float DistanceTo(const Vec3& place) const;
    float DistanceToMirror(int id) const;

private:
    int NearestAnomaly(AnomalyKind kind, int state, float reach) const;

    const ScpAgent& _agent;
    const ScpRunner& _session;
    const SiteMap& _map;
    const ScpPlayerNet& _me;
    Vec3 _feet;    ///< At height 0, as everything in a map but stairs.
    float _yaw;
};

}
