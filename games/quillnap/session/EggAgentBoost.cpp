// A boost begins on the player's own device at the press. Server and device must then run the same steps at double speed, or the
// player would be put back: so both count steps, and the device takes back what the server saw otherwise. An egg in hand ends a
// boost, so the device also guesses whether a snatch will succeed.

#include "engine/net/NetManager.h"
#include "games/quillnap/logic/economy/BoostRules.h"
#include "games/quillnap/logic/room/HandRules.h"
#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/EggRunner.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float LeastWait = 1.0f, RoundTrips = 2.5f, SnatchWait = 0.5f;    ///< For an answer, in seconds; round trips by number.
constexpr size_t ImmuneRemembered = 16;

// Guesses time out by this clock, while their At is on the network's clock: the two must not be
// compared.
float Now()
{
    return static_cast<float>(Clock::Real());
}

double RoundTrip()
{
    const NetManager* net = NetManager::Current();
    return net ? net->RoundTripMs() / 1000.0 : 0.0;
}

}

// The press

float EggAgent::AnswerWait(bool snatch) const
{
    // A round trip of 0.2 s gives 0.5, so the least wait of 1 s holds; one of 0.6 s gives 1.5 s,
    // and 2 s for a snatch.
    return std::max(LeastWait, static_cast<float>(RoundTrip()) * RoundTrips) + (snatch ? SnatchWait : 0.0f);
}

bool EggAgent::RequestBoost()
{
    if (!IsSpawned() || !IsClient() || !IsOwner() || BoostPending() || Clock::Real() - _boostBusyAt < BoostBusyPause)
        return false;
    const double pressedAt = LocalTime();
    const uint32_t fromSeq = _motor->NextInputSeq();
    // The request goes out even when the device may not guess, since the server decides. Then
    // nothing is pending, and the boost shows only once the server's values arrive.
    if (MayGuessBoost(pressedAt))
    {
        _boostGuess.Timeout = AnswerWait(false);
        _boostGuess.Add(BoostKey, {pressedAt, fromSeq}, Now());
    }
    BoostRpc(pressedAt, fromSeq);
    return true;
}

bool EggAgent::MayGuessBoost(double t) const
{
    const EggRunner* room = EggRunner::Instance();
    return !Carrying() && t >= StunnedUntil && !HeldAt(t) && t >= NitroUntil + BoostRules::RequestSlack && t >= BoostUntilNow() &&
           t >= BoostReadyAtNow() && !(room && room->Racing(this));
}

void EggAgent::GuessSnatch(int victimClient)
{
    const uint32_t seq = _motor->NextInputSeq();
    const double now = MotorNow();
    // The 0 leaves out earlier cuts that are still unanswered. Answers carry no key, so a snatch
    // that ends no boost is entered as well, with Seq 0.
    const bool ends = BoostedStep(seq, now, 0) && SeenInLagWindow(victimClient, now);
    _snatchCuts.Timeout = AnswerWait(true);
    _snatchCuts.Add(++_snatchKey, {ends ? seq : 0, now}, Now());
}

/// Whether the server will find the victim in reach, as far as the network's delay goes.
bool EggAgent::SeenInLagWindow(int victimClient, double t) const
{
    const EggAgent* victim = ByOwner(static_cast<uint64_t>(std::max(0, victimClient)));
    if (!victim || !victim->_motor->IsSpawned() || t < _robbedUntil)
        return false;
    const auto immune = _immuneUntil.find(victim->ObjectId());
    // The victim is seen as they were at RenderTime, and the request needs half a round trip more.
    // A picture 0.1 s old and a round trip of 0.08 s make 0.14 s to hold against the window.
    return (immune == _immuneUntil.end() || t >= immune->second) && t - victim->_motor->RenderTime() + RoundTrip() / 2 <= HandRules::LagWindow;
}

void EggAgent::OnRoomEvent(const EggEvent& e)
{
    if (!IsOwner() || (e.Kind != EggEventKind::Returned && e.Kind != EggEventKind::Snatched))
        return;
    const double now = MotorNow();
    if (e.Other() == ObjectId())
        _robbedUntil = now + HandRules::SnatchBlockSeconds;
    if (e.Kind != EggEventKind::Snatched)
        return;
    // Only entries that have run out are dropped, so the map may grow beyond this number while
    // more agents are immune.
    if (_immuneUntil.size() > ImmuneRemembered)
        std::erase_if(_immuneUntil, [now](const auto& entry) { return now >= entry.second; });
    _immuneUntil[e.Who()] = now + HandRules::SnatchImmuneSeconds;
}

// Which steps run boosted

EggAgent::SnatchCut EggAgent::OwnCut() const
{
    // With no cut the infinite moment lets the callers' minimum fall on the server's own value.
    SnatchCut first{0, std::numeric_limits<double>::infinity()};
    for (int i = 0; i < _snatchCuts.Count(); ++i)
        if (const SnatchCut& cut = _snatchCuts[i].Data; cut.Seq != 0 && (first.Seq == 0 || cut.Seq < first.Seq))
            first = cut;
    return first;
}

bool EggAgent::BoostedStep(uint32_t seq, double stepTime) const
{
    return BoostedStep(seq, stepTime, OwnCut().Seq);
}

bool EggAgent::BoostedStep(uint32_t seq, double stepTime, uint32_t cut) const
{
    BoostRules::StepWindow window{BoostSteps->From, BoostSteps->To, BoostUntil, cut};
    // A pending guess replaces the server's window as a whole, so steps and end time come from the
    // same press.
    if (const auto guess = _boostGuess.Get(BoostKey))
        window = {guess->From, guess->From + BoostRules::Steps, guess->At + BoostRules::Seconds, cut};
    return BoostRules::StepBoosted(seq, stepTime, window);
}

double EggAgent::BoostUntilNow() const
{
    if (const auto guess = _boostGuess.Get(BoostKey))
        return guess->At + BoostRules::Seconds;
    return std::min<double>(BoostUntil, OwnCut().At);
}

double EggAgent::BoostReadyAtNow() const
{
    if (const auto guess = _boostGuess.Get(BoostKey))
        return guess->At + BoostRules::Seconds + BoostRules::RestSeconds;
    const double cut = OwnCut().At;
    // A cut also brings the rest forward: a boost until 100 that is cut at 94 is ready at 94 plus
    // the rest, unless the server's moment is earlier.
    return cut < BoostUntil ? std::min(BoostReadyAt.Value(), cut + BoostRules::RestSeconds) : BoostReadyAt.Value();
}

bool EggAgent::BoostingAt(double serverTime) const
{
    const auto guess = _boostGuess.Get(BoostKey);
    // A guess is stamped with the device's local time, so by the server's clock its boost may not
    // have begun yet.
    return (!guess || guess->At <= serverTime) && serverTime < BoostUntilNow();
}

double EggAgent::BoostLeft(double serverTime) const
{
    return BoostingAt(serverTime) ? BoostUntilNow() - serverTime : 0.0;
}

double EggAgent::BoostRestLeft(double serverTime) const
{
    return BoostRules::UntilReady(BoostReadyAtNow(), serverTime);
}

// The server's word

void EggAgent::ServerBoostSteps(uint32_t fromSeq)
{
    const uint32_t first = BoostRules::FirstStep(fromSeq, _motor->LastPlayedSeq());
    BoostSteps = {first, first + BoostRules::Steps};
}

// The end of a window is the first step that is no longer boosted. With step 119 played last, 100
// to 400 becomes 100 to 120. A window from 200 that has not begun becomes 120 to 120, which is
// empty.
void EggAgent::ServerCutBoostSteps()
{
    const uint32_t next = _motor->LastPlayedSeq() + 1;
    if (BoostSteps->To != 0 && next < BoostSteps->To)
        BoostSteps = {std::min(BoostSteps->From, next), next};
}

void EggAgent::SettleBoost(ActionResult result)
{
    _boostGuess.Answer(result == ActionResult::Ok);
    if (result == ActionResult::Busy)
        _boostBusyAt = Clock::Real();
}

void EggAgent::SettleSnatch(ActionResult result)
{
    const auto cut = _snatchCuts.Answer(result == ActionResult::Ok);
    if (!cut)
        return;
    if (result != ActionResult::Ok)
    {
        // Steps since the guessed cut were run without the boost that in fact went on.
        if (cut->Data.Seq != 0)
            Replay();
    }
    else if (cut->Data.Seq == 0 || BoostSteps->To - 1 < cut->Data.Seq)    // without a window the difference is huge: that keeps it
        _snatchCuts.Remove(cut->Key);
}

void EggAgent::BoostStepsChanged(const BoostStepsNet& before, const BoostStepsNet& now)
{
    if (!IsOwner())
        return;
    if (const auto guess = _boostGuess.Remove(BoostKey))
    {
        // When both ends agree, the device has already run the same steps and nothing needs
        // replaying.
        if (now.From != guess->From || now.To != guess->From + BoostRules::Steps)
            Replay();
        return;
    }
    bool foreseen = false;
    // The same start with an earlier end means that the server cut the boost. The loop runs
    // backwards because it removes entries on the way.
    if (now.From == before.From && now.To < before.To)
        for (int i = _snatchCuts.Count() - 1; i >= 0; --i)
        {
            const auto cut = _snatchCuts[i];
            if (cut.Data.Seq == 0 || cut.Data.Seq != now.To)
                continue;
            foreseen = true;
            // An unanswered cut stays, so that its answer still finds it in SettleSnatch.
            if (cut.Answered)
                _snatchCuts.Remove(cut.Key);
        }
    if (!foreseen)
        Replay();
}

void EggAgent::BoostUntilChanged(double before, double now)
{
    // Where the server gives a window of steps, BoostStepsChanged settles the matter; the end time
    // counts only without one.
    if (!IsOwner() || BoostSteps->To != 0)
        return;
    // Read before the loop, which may remove the very cut that foresaw this change.
    const bool foreseen = BoostPending() || OwnCut().Seq != 0;
    if (now < before)
        for (int i = _snatchCuts.Count() - 1; i >= 0; --i)
            if (_snatchCuts[i].Answered)
                _snatchCuts.Remove(_snatchCuts[i].Key);
    if (!foreseen)
        Replay();
}

void EggAgent::DropOldGuesses()
{
    if (_boostGuess.Count() + _snatchCuts.Count() == 0)
        return;
    std::vector<Platform::Logic::Predictions<BoostGuess>::Entry> boosts;
    _boostGuess.TakeExpired(Now(), boosts);
    std::vector<Platform::Logic::Predictions<SnatchCut>::Entry> cuts;
    _snatchCuts.TakeExpired(Now(), cuts);
    // A cut that was never answered no longer holds back the boost, so the steps after it are run
    // again.
    if (std::ranges::any_of(cuts, [](const auto& cut) { return cut.Data.Seq != 0; }))
        Replay();
}

void EggAgent::ForgetGuesses()
{
    _boostGuess = {};
    _snatchCuts = {};
}

}
