#pragma once

#include <cstdint>

/// The short sprint that every player has. The player's phone starts it at once and the server agrees afterwards, so times
/// have slack and the motor counts in input steps.
namespace Zuvo::Games::Quillnap::Logic::BoostRules
{

inline constexpr float Factor = 2.0f;
inline constexpr double Seconds = 10.0, RestSeconds = 30.0;
inline constexpr double RequestSlack = 0.25;
inline constexpr uint32_t Steps = 300;          ///< input steps in one boost
inline constexpr uint32_t MaxLeadSteps = 30;    ///< how far ahead of the played steps one may be asked for
inline constexpr double StepSlack = 1.0;

/// When a boost that was asked for at that time starts: never in the future, at most a quarter second ago.
double StartFor(double requestTime, double now);
constexpr bool MayStart(double readyAt, double at) { return at >= readyAt - RequestSlack; }
/// Whether a stun or another hold still counts.
constexpr bool StillHeld(double until, double at) { return at + RequestSlack < until; }

constexpr bool On(double until, double time) { return time < until; }
constexpr double Left(double until, double time) { return On(until, time) ? until - time : 0.0; }
constexpr double UntilReady(double readyAt, double time) { return time < readyAt ? readyAt - time : 0.0; }

/// The first step a boost covers: none already played.
uint32_t FirstStep(uint32_t fromSeq, uint32_t played);

/// The steps that run boosted. `To` 0: they are not known yet and time decides. `Cut`: the boost ended early, at this step.
struct StepWindow
{
    uint32_t From = 0, To = 0;
    double Until = 0.0;
    uint32_t Cut = 0;
};
bool StepBoosted(uint32_t seq, double stepTime, const StepWindow& window);

}
