/*
 * Passes the room's state on to the ground's art once a frame: first the hill, then the farms,
 * then the curtain of a shut gate. The hill is compared with the form last shown, so its art is
 * set and sparks fly just when the form changes. Farms and curtain are worked out anew in each
 * frame from the net state and the agents. An index of -1 stands for no farm of one's own, and for
 * no curtain.
 */
#include "games/quillnap/logic/map/Gates.h"
#include "games/quillnap/views/EggViews.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float ScreenSeconds = 2.5f;              // each pet on a farm's screen
constexpr float CurtainAhead = 90, CurtainBehind = 15;
constexpr float HillHalfWidth = 60;

/// What the ground itself shows of the room: the hill's form, who has which farm, and the next gate that is shut.
class LandView final : public EggView
{
public:
    using EggView::EggView;

    void Draw(const Moment& now) override
    {
        ShowHill(now);
        ShowPlots(now);
        Stage.Art.SetCurtain(now.Me ? ClosedGateNear(*now.Me) : -1);
    }

private:
    void ShowHill(const Moment& now)
    {
        const HillForm form = Room.Hill();
        // The optional is empty until the first frame and then equals no form, so the art is set
        // at least once. The test below keeps that first time free of sparks.
        if (form == _hill)
            return;
        if (_hill)
            Sparkle(form, now);
        _hill = form;
        Stage.Art.SetHillForm(form);
    }

    /// Gold for light, embers for shadow, beside the camera.
    void Sparkle(HillForm form, const Moment& now)
    {
        const BiomeSpec& hill = ValleyLayout::Biomes[ValleyLayout::HillBiome];
        // The camera's place, pushed into the hill's bounds: with the camera at x = 80 the sparks
        // go up around x = 60.
        const Vec3 at(std::clamp(now.Eye.At.x, -HillHalfWidth, HillHalfWidth), 2, std::clamp(now.Eye.At.z, hill.Near, hill.Far));
        if (!now.Eye.Near(at, Sparks::Range))
            return;
        for (int i = -1; i <= 1; ++i)
        {
            const Vec3 spot = at + Vec3(6.0f * i, 0, 4);
            // A form that is neither light nor shadow passes both tests and gets both colours,
            // side by side.
            if (form != HillForm::Shadow)
                Stage.Bursts.Throw(spot - Right * 2.0f, {SparkColours::Gold, 18, 3.5f, 1.6f, 0.16f, 0.5f});
            if (form != HillForm::Light)
                Stage.Bursts.Throw(spot + Right * 2.0f, {SparkColours::Ember, 18, 3.5f, 1.6f, 0.14f, 0.5f});
        }
    }

    void ShowPlots(const Moment& now)
    {
        const int page = static_cast<int>(now.Time / ScreenSeconds);
        const int mine = now.Me ? now.Me->PlotIndex() : -1;
        for (int plot = 0; plot < std::min(Room.Plots.Count(), ValleyLayout::PlotCount); ++plot)
        {
            const PlotNet& p = Room.Plots[plot];
            const bool owned = !p.Free(), locked = p.LockedAt(now.Now);
            Stage.Art.SetPlot(plot, {
                .Owned = owned,
                .Loading = owned && p.Loaded == PlotNet::Loading,
                .Mine = plot == mine,
                .Locked = locked,
                .Cooling = owned && !locked && now.Now < p.LockReadyAt,
                .Treadmill = owned ? p.Treadmill : uint8_t(0),
                .Incubators = p.Incubators,
                .Belt = !p.BeltRuns() ? uint8_t(0) : OnBelt(plot) ? uint8_t(2) : uint8_t(1),
                .Portrait = PortraitOf(plot, page),
                .Sakura = p.HasSakura(),
            });
            if (Stage.Art.LookOf(plot).Loading)
                Hourglass(plot, now.Time);
        }
    }

    static bool OnBelt(int plot)
    {
        // Somebody counts as on the belt by the treadmill flag together with this farm's index, or
        // by having their feet on its running pad.
        return std::ranges::any_of(EggAgent::All(), [plot](const EggAgent* a)
        {
            return (a->OnTreadmill && a->PlotIndex() == plot) || a->RunningPadAt(a->Feet()) == plot;
        });
    }

    /// The farm's pets in turn, each farm one further than the last.
    int PortraitOf(int plot, int page) const
    {
        // Filled slots are gathered first, so gaps in the pen take no turn. With 3 pets, farm 4 on
        // page 5 shows entry (4 + 5) % 3 = 0. An empty pen gets the egg, which also avoids a
        // remainder by zero.
        int species[EggRunner::PenSlotsPerPlot], count = 0;
        for (int i = 0; i < EggRunner::PenSlotsPerPlot; ++i)
            if (const int slot = EggRunner::PenIndex(plot, i); slot >= 0 && slot < Room.PenPets.Count() && Room.PenPets[slot].HasPet())
                species[count++] = Room.PenPets[slot].Species;
        return count ? species[(plot + page) % count] : Portraits::EggPortrait;
    }

    /// Turns over now and then while a farm is on its way.
    void Hourglass(int plot, float time)
    {
        const float flip = SmoothStep(0, 180, Wrap(0.6f * time, 1));
        _hourglass.Add(ValleyLayout::Plot(plot).Gate + Up * 4.7f, Euler(0, 30 * time, flip), One);
    }

    static int ClosedGateNear(const EggAgent& me)
    {
        if (me.SpaceHere() == EggSpace::Hollow)
            return -1;
        const bool dimension = me.SpaceHere() == EggSpace::Dimension;
        const int next = 1 + (dimension ? DimensionGates::OpenTo(me.SpeedStat) : Gates::OpenTo(me.SpeedStat, me.ForestOpen()));
        const BiomeSpec* biome = Spaces::Spec(next);
        if (!biome || biome->InDimension() != dimension)
            return -1;
        // A gate 80 ahead has its curtain, one 100 ahead has none yet. The curtain stays until the
        // player is 15 past the gate's line.
        const float ahead = biome->Near - me.Feet().z;
        return ahead > -CurtainBehind && ahead < CurtainAhead ? next : -1;
    }

    InstanceSet& _hourglass = Stage.Set(Kit.Hourglass());
    std::optional<HillForm> _hill;
};

const bool Joined = EggViews::Join<LandView>();

}

}
