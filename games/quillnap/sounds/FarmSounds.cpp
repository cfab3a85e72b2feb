/*
 * Gives sound to the farms and to how players move between them: the treadmill loop, unlocked
 * plots, income, closed gates, the hill's change and everybody's boosts. Apart from the hill,
 * which comes as an event, Listen finds all of it by polling, and each method swaps the present
 * value for the last one to catch the change. Belts, locks and other players' boosts are heard
 * even without a body of one's own; the rest needs Me and stands behind that check.
 */
#include "engine/world/World.h"
#include "games/quillnap/logic/economy/BoostRules.h"
#include "games/quillnap/logic/map/Gates.h"
#include "games/quillnap/sounds/EggSounds.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

// Metres
constexpr float BeltCarries = 30, UnlockCarries = 80;
// The gap between the two distances keeps a player who jitters at a gate from setting off the
// sound again and again.
constexpr float GateTouch = 0.6f, GateRearm = 3;
// Seconds
constexpr float TickPause = 2.5f, BumpPause = 2.5f;

/// Farms: belts, money, locks; the gates that hold a player back, the hill that turns, and everybody's short sprint.
class FarmSounds final : public EggSound
{
public:
    using EggSound::EggSound;

    void Listen(const Hearing& now) override
    {
        Belt();
        OthersBoosts(now);
        Locks(now);
        if (!now.Me)
            return;
        OwnBoost(*now.Me);
        Money(now);
        Gate(now);
    }
    void Quiet() override { _belt.Fade(); }

    void OnEvent(const EggEvent& e, const Hearing& now) override
    {
        if (e.Kind == EggEventKind::HillForm && now.Me)
            HillTurns(e.Hill(), now);
    }

private:
    void Belt()
    {
        float metres = BeltCarries;
        int nearest = -1;
        // Only one loop exists, so the nearest running belt within 30 m gets it. The list of plots
        // may be shorter than the layout while it is still arriving.
        for (int i = 0; i < std::min(Room.Plots.Count(), ValleyLayout::PlotCount); ++i)
            if (const float away = Out.Distance(ValleyLayout::Plot(i).PadCentre); Room.Plots[i].BeltRuns() && away < metres)
            {
                metres = away;
                nearest = i;
            }
        if (nearest < 0)
            return _belt.Fade();
        const bool used =
            std::ranges::any_of(EggAgent::All(), [nearest](const EggAgent* a) { return a->OnTreadmill && a->RunningPadAt(a->Feet()) == nearest; });
        // Moves by at most 1 per second, so the change between 0.85 and 1 takes about 0.15 s and
        // isn't heard as a jump.
        _beltPitch = MoveTowards(_beltPitch, used ? 1 : 0.85f, Clock::Delta());
        _belt.Play(ValleyLayout::Plot(nearest).PadCentre + Up * 0.3f, used ? 0.5f : 0.12f, _beltPitch);
    }

    /// A chime tells that the next one is ready, once the player could use it.
    void OwnBoost(const EggAgent& me)
    {
        const double t = me.MotorNow();
        const Boost before = std::exchange(_boost, me.BoostingAt(t) ? Boost::On : me.BoostRestLeft(t) > 0 ? Boost::Resting : Boost::Ready);
        // With a new body the state just stored belongs to somebody else's past. This frame only
        // takes it as the start, without a cue.
        if (&me != std::exchange(_boostOf, &me))
        {
            _chimeDue = false;
            return;
        }
        if (_boost == Boost::On && before != Boost::On)
            Out.Play({"egg.boost", 0.75f});
        // Stays due while the boost is ready but the player carries, rides the train or races, and
        // sounds once that ends. Using the boost before then cancels it.
        _chimeDue = _boost == Boost::Ready && (_chimeDue || before == Boost::Resting);
        if (_chimeDue && !me.Carrying() && !me.OnTrain() && !Room.Racing(&me))
        {
            _chimeDue = false;
            Out.Play({"egg.boost.ready", 0.6f});
        }
    }

    /// When their picture reaches it, not when the news comes.
    void OthersBoosts(const Hearing& now)
    {
        for (const EggAgent* a : EggAgent::All())
        {
            if (a == now.Me || !a->IsSpawned())
                continue;
            // A player seen for the first time enters with nothing due, so a boost that was
            // already running isn't announced.
            const auto [entry, isNew] = _others.try_emplace(a->ObjectId(), OtherBoost{a->BoostUntil, false});
            OtherBoost& boost = entry->second;
            const double until = a->BoostUntil, seen = a->ViewNow();
            // Only a later end that still lies ahead of the time shown for that player counts as a
            // new boost; an end moved back cancels one that is waiting.
            if (const double before = std::exchange(boost.Until, until); before != until)
                boost.Due = until > before && until > seen;
            // The boost starts Seconds before its end. The news can be ahead of the picture, so
            // the cue waits until the player's view time gets there.
            if (!boost.Due || seen < until - BoostRules::Seconds)
                continue;
            boost.Due = false;
            if (seen < until && !a->Carrying())
                Out.Here(a->Feet() + Up * 1.0f, {"egg.boost", 0.55f});
        }
        // Clearing also forgets the present players. They are entered anew in the next frame with
        // nothing due, so at worst a waiting cue is lost.
        if (_others.size() > EggAgent::All().size() + 16)    // most have left
            _others.clear();
    }

    void Money(const Hearing& now)
    {
        // Stored before any test, and -1 without a farm. The first amount that becomes known
        // therefore doesn't count as income, nor does money that came in during the pause tick
        // later.
        const double money = now.Farm ? now.Farm->Money : -1, before = std::exchange(_money, money);
        if (!now.Farm || before < 0 || money <= before || now.Time < _tickAt ||
            ValleyLayout::PlotAt({now.Feet.x, 0, now.Feet.z}) != now.Me->PlotIndex())
            return;
        _tickAt = now.Time + TickPause;
        Out.Play({"coin.tick", 0.3f, {0.95f, 1.08f}});
    }

    void Locks(const Hearing& now)
    {
        for (int i = 0; i < std::min(Room.Plots.Count(), ValleyLayout::PlotCount); ++i)
        {
            const bool locked = Room.Plots[i].LockedAt(now.Now);
            // Sounds only on the step from locked to unlocked, and not if the plot has become
            // free, as when its owner has left.
            if (!std::exchange(_locked[i], locked) || locked || Room.Plots[i].Free())
                continue;
            const Vec3 post = ValleyLayout::Plot(i).LockPost + Up * 1.0f;
            if (!now.Me || now.Me->PlotIndex() != i)
                Out.Here(post, {"farm.unlock", 0.8f});
            else if (now.FromFeet(post) <= UnlockCarries)
                Out.Play({"farm.unlock", 0.6f});
        }
    }

    /// Once, until the player has stepped back.
    void Gate(const Hearing& now)
    {
        const float ahead = now.Me->MaxZIn(now.Space) - now.Feet.z;
        // More than 3 m away arms the sound, within 0.6 m it plays and disarms, and in between
        // nothing changes. An infinite limit means that no gate holds the player, so it disarms.
        if (ahead > GateRearm)
            _bumps = std::isfinite(ahead);
        else if (_bumps && ahead <= GateTouch && now.Time >= _bumpAt)
        {
            _bumps = false;
            _bumpAt = now.Time + BumpPause;
            Out.Play({"gate.closed", 0.6f});
        }
    }

    /// For those who are there, or could go.
    void HillTurns(Logic::HillForm form, const Hearing& now)
    {
        constexpr int Hill = ValleyLayout::HillBiome;
        // Heard from 4 m before the hill onwards, or anywhere if the player's speed already opens
        // its gate.
        if (now.Feet.z < ValleyLayout::Biomes[Hill].Near - 4 && !Gates::IsOpen(Hill, now.Me->SpeedStat))
            return;
        // Merged plays both: hill.light at once, then hill.shadow 0.7 s later.
        Out.Play({form == Logic::HillForm::Shadow ? "hill.shadow" : "hill.light", 0.65f});
        if (form == Logic::HillForm::Merged)
            Out.Play({"hill.shadow", 0.6f, 1, 0.7f});
    }

    enum class Boost { Ready, On, Resting };
    struct OtherBoost
    {
        double Until;
        bool Due;
    };

    Loop _belt{Home, {"treadmill.run", 3, 48, 1.5f}};
    float _beltPitch = 0.85f;
    const EggAgent* _boostOf = nullptr;
    Boost _boost = Boost::Ready;
    bool _chimeDue = false;
    std::map<uint64_t, OtherBoost> _others;    // by the player's object
    double _money = -1;                        // in the last frame; negative while unknown
    float _tickAt = 0, _bumpAt = 0;
    bool _bumps = false;
    // Starts as unlocked, so plots that are open when the room is entered make no sound.
    std::array<bool, ValleyLayout::PlotCount> _locked{};
};

const bool Joined = EggSounds::Join<FarmSounds>();

}

}
