#pragma once

#include "games/quillnap/bot/jobs/JobFamily.h"

namespace Zuvo::Games::Quillnap
{

/// What the game is about: choosing a nest, taking its egg from under the guardian, and getting home with it.
class Raiding final : public JobFamily
{
public:
    explicit Raiding(EggBotBrain& brain) : JobFamily(brain), _avoidUntil(Spaces::NestCount()) {}

    /// False when no nest is worth it.
    bool RaidNow();
    void RaidAct();
    /// It stands at the nest, so nothing may call it away but an event.
    bool AtNest() const { return _self.Is(Job::Raid) && _atNestSince.has_value(); }

    void HomeAct();
    /// On the way with an egg: a trap or the lute for a guardian close behind.
    void CarryCheck();

    void OnGrab(ActionResult result);
    void OnTrap(ActionResult result) { _self.Tally.TrapsPlaced += result == ActionResult::Ok; }
    void OnLute(ActionResult result);
    /// A guardian has taken the egg back.
    void OnCaught() { AvoidNest(_nest, 25.0); }

private:
    struct Worth
    {
        double Value;      ///< The egg's value, in money.
        double Seconds;    ///< For the whole way, there and back.
    };
    enum class Chance : uint8_t { None, AfterWaiting, Good };

    std::optional<int> BestNest() const;
    std::optional<Worth> WorthOf(int nest) const;
    double ValueOf(const NestNet& egg, int biome) const;
    /// Those that people are on their way to: a bot that stands by for them goes elsewhere, however near it is.
    std::vector<int> PeoplesNests() const;
    /// Some other thief will be there first.
    bool SomeoneAtIt(const Vec3& nest) const;
    /// Whether the bot would get away with an egg of that nest, as things stand or as they will when it comes there. `hasLute`: it may
    /// play the lute on the way.
    Chance Escapes(int nest, const Vec3& from, bool planning, bool hasLute) const;
    void AvoidNest(int nest, double seconds);
    void GiveUpNest(double avoidFor, std::string_view why);

    /// Puts the guardian to sleep before the grab, if the bot wouldn't get away otherwise.
    bool LuteAtNest(const GuardianNet& guardian, float distance);
    bool TrapCheck(const GuardianNet& guardian, float distance);
    bool LuteCheck(float distance);
    bool PlayLute(const std::string& why);
    int TrapsDown() const;
    bool TrapAt(const Vec3& p, float range) const;
    bool LuteReady(double within) const { return _view.Farm.LuteReady(_view.Now + within); }

    int _nest = -1;
    std::optional<double> _atNestSince;
    std::optional<double> _grabAskedAt;
    double _grabAt = 0.0;
    int _grabTries = 0;
    bool _reckless = false;                  ///< Grabs this egg whatever the guardian does.
    std::vector<double> _avoidUntil;         ///< By nest.

    std::optional<double> _trapAt, _luteAt;    ///< When it will react to the guardian behind it.
    double _nextTrap = 0.0, _nextLute = 0.0;
};

}
