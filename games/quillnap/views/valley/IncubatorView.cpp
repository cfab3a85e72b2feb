/*
 * Draws the farms' eggs with their rings of lights, and tells from changes between frames when an
 * egg has come, begun to glow or gone. A hatching needs two signs that may arrive in either order:
 * the room's event, kept in _told, and an incubator that emptied, kept in _gone. Hatch pairs them
 * by plot and species, then sets off the sparks and hands the newborn over. Signs that find no
 * partner in time are dropped without a show.
 */
#include "games/quillnap/views/EggViews.h"
#include "games/quillnap/views/valley/EggPainter.h"
#include "games/quillnap/views/valley/Newborns.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using namespace SparkColours;

constexpr float Range = 190;
constexpr int PerPlot = PlotSpec::IncubatorSpots, Most = ValleyLayout::PlotCount * PerPlot;
constexpr float HatchNewsWait = 1;    // seconds that the room's word of a hatching and the empty incubator may lie apart
constexpr uint32_t Bone = 0xF1EAD8, Leaf = 0x3E7A2E, Confetti[] = {Star, 0xFF8FC8, Green, 0x6AC8FF, 0xFFFFFF};

/// What special eggs sparkle with when they are laid in, and when they hatch.
struct KindSparks
{
    Spray Laid[2], Hatched[2];
};
// Indexed by the egg's kind, so the rows must stay in the order of the enum. Empty braces leave
// value-initialised sprays, as for nest eggs and for a monster's laying in, which thus gives
// nothing away.
constexpr KindSparks SparksOf[EggKindCount] = {
    /* Nest */ {},
    /* Monster */ {{}, {{0x9BFF5A, 14, 3.2f, 1.1f, 0.16f, -5}}},
    /* Rift */ {{{Violet, 20, 2.8f, 1, 0.14f, -1.5f}, {Sky, 8, 1.8f, 0.8f, 0.1f, -1}}, {{Violet, 16, 3.2f, 1.1f, 0.16f, -3}}},
    /* Lab */ {{{Green, 20, 2.8f, 1, 0.14f, -1.5f}, {Electric, 8, 1.8f, 0.8f, 0.1f, -1}}, {{Green, 16, 3.2f, 1.1f, 0.16f, -3}}},
    /* Experiment */ {{{Electric, 18, 2.8f, 1, 0.14f, -1.5f}, {Gold, 10, 2.2f, 0.9f, 0.12f, -1}},
                      {{Electric, 14, 3.2f, 1.1f, 0.15f, -3}, {Candy, 10, 2.6f, 1, 0.13f, -3}}},
    /* Extinct */ {{{Grain::Dust, 8, 1.6f, 1, 0.4f, -1}, {Bone, 14, 2.4f, 0.9f, 0.11f, -3}},
                   {{Grain::Dust, 10, 2.2f, 1.2f, 0.45f, -0.5f}, {Bone, 14, 3, 1, 0.12f, -4}}},
    /* Secret */ {{{Gold, 20, 2.8f, 1.1f, 0.14f, -1.5f}, {Mint, 12, 2.2f, 1, 0.12f, -1}},
                  {{Gold, 22, 3.4f, 1.3f, 0.16f, -2}, {Mint, 14, 3, 1.2f, 0.14f, -2}}},
    /* Pumpkin */ {{{Orange, 20, 2.8f, 1, 0.14f, -2}, {Gold, 8, 2, 0.9f, 0.1f, -1}},
                   {{Orange, 18, 3.4f, 1.2f, 0.16f, -3}, {Leaf, 8, 2.4f, 1, 0.12f, -3}}},
};
constexpr Spray EchoLaid[] = {{Ghost, 20, 2.6f, 1.2f, 0.13f, -0.5f}, {Gold, 8, 2, 1, 0.1f, -1}};
constexpr Spray EchoHatched[] = {{Gold, 22, 3.4f, 1.3f, 0.16f, -2}, {Ghost, 14, 3, 1.2f, 0.14f, -2}};

/// Eggs in the farms' incubators, each in a ring of twelve lights that counts down, and what they sparkle with as they come and hatch.
class IncubatorView final : public EggView
{
public:
    explicit IncubatorView(ViewStage& stage) : EggView(stage), _painter(stage), _newborns(stage) {}

    void Draw(const Moment& now) override
    {
        // Capped at what _shown can hold.
        const int count = std::min(Room.Incubators.Count(), Most);
        for (int i = 0; i < count; ++i)
        {
            // Stores the new state and yields the old one in one go, so the comparison sees both.
            const IncubatorNet before = std::exchange(_shown[i], Room.Incubators[i]);
            if (_known)
                Compare(before, _shown[i], i, now);
        }
        // Falls back to false when the room has no incubators, so the next ones to arrive count as
        // a beginning again.
        _known = count > 0;
        // After the comparisons, so that an egg gone in this very frame can meet news that is
        // already waiting.
        Hatch(now);
        _newborns.Draw(now);
        // The division keeps out plots whose incubators haven't all arrived, and thereby every
        // index into _shown below count.
        for (int plot = 0; plot < std::min(Room.Plots.Count(), count / PerPlot); ++plot)
        {
            const PlotNet& farm = Room.Plots[plot];
            for (int slot = 0; !farm.Free() && slot < std::min<int>(farm.Incubators, PerPlot); ++slot)
                if (now.Sees(SpotOf(plot * PerPlot + slot), Range))
                    DrawOne(_shown[plot * PerPlot + slot], SpotOf(plot * PerPlot + slot), slot, farm, now);
        }
    }

    /// Eggs also go when they are given away, or with their owner: only those that the room tells of have hatched.
    void OnEvent(const EggEvent& e, const Moment& now) override
    {
        // Stays null for other events. The plot is noted now, so that the pairing needn't look for
        // the player again.
        const EggAgent* owner = e.Kind == EggEventKind::Hatched ? EggAgent::ById(e.Who()) : nullptr;
        if (owner && owner->PlotIndex() >= 0)
            _told.push_back({owner->PlotIndex(), e.Species(), now.Time});
    }

private:
    struct Told
    {
        int Plot, Species;
        float Since;
    };
    struct Gone
    {
        int Incubator;
        // A copy from the frame before, as the incubator itself no longer knows what lay in it.
        IncubatorNet Egg;
        float Since;
    };

    static const Vec3& SpotOf(int i) { return ValleyLayout::Plot(i / PerPlot).Incubators[i % PerPlot]; }
    static bool IsEcho(const IncubatorNet& egg) { return egg.IsSecret() && egg.Species == SpeciesCatalog::Echo.Index; }

    // Compares one incubator's last two states. It throws at most one burst, and notes an egg that
    // may have hatched.
    void Compare(const IncubatorNet& before, const IncubatorNet& egg, int i, const Moment& now)
    {
        const Vec3 at = SpotOf(i) + Up * 0.9f;
        const KindSparks& of = SparksOf[static_cast<int>(egg.EggKindOf())];
        const bool came = egg.HasEgg() && !before.HasEgg(), special = egg.Kind > static_cast<uint8_t>(EggKind::Monster);
        // The glow's burst replaces that of laying in. It is for eggs that begin to glow where
        // they lie, and for kinds after Monster that arrive glowing; a nest or monster egg that
        // arrives so gets the sparks of its kind.
        if (egg.IsLuminous() && !before.IsLuminous() && (before.HasEgg() || special))
            Stage.Bursts.Throw(at, {Gold, 22, 2.6f, 1.1f, 0.14f, -1});
        else if (came)
            Stage.Bursts.Throw(at, IsEcho(egg) ? EchoLaid : of.Laid);

        // An egg marked as taken has been carried off, so its disappearance is no sign of
        // hatching.
        if (before.HasEgg() && before.Taken == 0 && !egg.HasEgg())
            _gone.push_back({i, before, now.Time});
    }

    void Hatch(const Moment& now)
    {
        // Each piece of news uses up one vanished egg at most, so two hatchings on a farm need two
        // empty incubators. Without a match it waits for later frames until its second is over.
        std::erase_if(_told, [&](const Told& told)
        {
            const auto is = [&told](const Gone& gone)
            {
                const bool fits = gone.Egg.Species == told.Species || gone.Egg.IsMonster();    // nobody knew what was in that
                return gone.Incubator / PerPlot == told.Plot && fits;
            };
            // Finds the earliest noted egg that fits, so of two alike the one that went first is
            // taken.
            const auto gone = std::ranges::find_if(_gone, is);
            if (gone == _gone.end())
                return now.Time - told.Since > HatchNewsWait;
            // The erase below makes the iterator invalid, so everything that reads from it has to
            // happen before.
            Cheer(gone->Incubator, gone->Egg);
            _newborns.Hatch(told.Plot, gone->Incubator % PerPlot, told.Species, now);
            _gone.erase(gone);
            return true;
        });
        // What is left after a second was given away or went with its owner.
        std::erase_if(_gone, [&](const Gone& gone) { return now.Time - gone.Since > HatchNewsWait; });
    }

    void Cheer(int i, const IncubatorNet& egg)
    {
        const Vec3 at = SpotOf(i) + Up * 0.9f;
        // Three neighbours from the list of colours, starting at the incubator's number: incubator
        // 4 takes the last and then the first two.
        for (int j = 0; j < 3; ++j)
            Stage.Bursts.Throw(at, {Confetti[(i + j) % std::size(Confetti)], 9, 2.6f, 0.9f, 0.14f, -5});
        Stage.Bursts.Throw(at, IsEcho(egg) ? EchoHatched : SparksOf[static_cast<int>(egg.EggKindOf())].Hatched);
        if (egg.IsLuminous())
            Stage.Bursts.Throw(at, {Gold, 18, 3.4f, 1.2f, 0.16f, -2});
    }

    void DrawOne(const IncubatorNet& egg, const Vec3& spot, int slot, const PlotNet& farm, const Moment& now)
    {
        if (!egg.HasEgg() || egg.Taken != 0)
            return Ring(spot, 0, false, now.Time);
        const float t = now.Time;
        // ReadyAt is measured on the clock now.Now; the wobbling runs on now.Time.
        const bool ready = now.Now >= egg.ReadyAt;
        // It wobbles and hops: somebody wants out
        const Quat turn = ready ? Euler(9 * std::sin(11 * t + slot), 45.0f * slot, 9 * std::cos(9 * t + slot)) : Euler(0, 6 * t + 45 * slot, 0);
        const float hop = ready ? 0.05f * std::abs(std::sin(7 * t + slot)) : 0;
        _painter.Draw(ShownEgg(egg), spot + Up * (EggModels::IncubatorEggHeight + hop), turn, 1.1f, t);
        const double seconds = Economy::IncubationSeconds(farm, slot, egg.EggKindOf(), static_cast<Rarity>(egg.Rarity));
        // The share of the time that has passed: with 15 of 60 seconds left it is 0.75, nine of
        // the twelve lights. The cast rounds down, so the last light waits for the end. A total of
        // zero counts as done and is never divided by, and more time left than the total gives 0.
        const double done = ready || seconds <= 0 ? 1 : std::clamp(1 - (egg.ReadyAt - now.Now) / seconds, 0.0, 1.0);
        Ring(spot, static_cast<int>(done * EggModels::RingSteps), ready, t);
    }

    /// The first light stands north; they go on clockwise.
    void Ring(const Vec3& spot, int lit, bool ready, float time)
    {
        for (int i = 0; i < EggModels::RingSteps; ++i)
        {
            // Starts at a quarter turn and goes down by a twelfth of a circle per light, so light
            // 3 stands at angle 0.
            const float angle = Pi / 2 - i * 2 * Pi / EggModels::RingSteps;
            const float ripple = ready ? 1 + 0.18f * std::sin(6 * time + 0.5f * i) : 1;
            const Vec3 at = spot + EggModels::Around(angle, EggModels::RingRadius, 0.05f);
            (i < lit ? _lit : _dim).Add(at, Euler(0, -angle * RadToDeg - 90, 0), Vec3(ripple));
        }
    }

    EggPainter _painter;
    Newborns _newborns;
    std::array<IncubatorNet, Most> _shown;    // in the last frame
    std::vector<Told> _told;
    std::vector<Gone> _gone;
    // The first frame with incubators just fills _shown, which until then holds defaults that
    // would make every egg look new.
    bool _known = false;                      // eggs that were there from the beginning don't sparkle
    InstanceSet& _lit = Stage.Set(Kit.RingLit());
    InstanceSet& _dim = Stage.Set(Kit.RingDim());
};

const bool Joined = EggViews::Join<IncubatorView>();

}

}
