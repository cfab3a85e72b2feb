#pragma once

#include "games/scp/logic/site/SiteSpec.h"

namespace Zuvo::Games::Scp::Logic
{

/// What the lights and the clock say at one moment.
struct SiteClockReading
{
    float Elapsed = 0.0f;
    int Phase = 0;
    float Light = 0.0f;    ///< of lit cells
    bool Blackout = false;
    bool Flicker = false;    ///< a blackout is about to begin
    float BlackoutLeft = 0.0f;
    float Remaining = 0.0f;    ///< of the time limit
    bool Breached = false;     ///< the anomaly is out
};

/// The stage's lights follow from the elapsed time alone, so server and clients agree without a word.
namespace SiteClock
{

inline constexpr float FlickerSeconds = 2.5f;

/// 0 in a phase without a blackout.
float BlackoutLength(const SiteSpec& spec, int phase);
/// Seconds into the phase.
float BlackoutStart(const SiteSpec& spec, int phase);
/// `gateChargeAt` is when the gate began to charge, negative before.
SiteClockReading Read(const SiteSpec& spec, float elapsed, float gateChargeAt = -1.0f);

}

}
