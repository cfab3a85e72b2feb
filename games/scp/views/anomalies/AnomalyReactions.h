#pragma once

#include "games/scp/session/SiteNet.h"

namespace Zuvo::Games::Scp
{

class AnomalyView;
class AnomalyEffects;

/// What is heard and seen of an event.
namespace AnomalyReactions
{

/// `view`: of its anomaly, or none.
void Play(const SiteEventNet& event, AnomalyView* view, AnomalyEffects& effects, const Vec3& eye);
/// The pitch of a note that the yarn plays, and whether it is a clash.
struct Tone
{
    bool Clash;
    float Pitch;
};
Tone ToneOf(int note);

}

}
