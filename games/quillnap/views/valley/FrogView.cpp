/*
 * Animates the frog and draws the chests around it in three situations. Events add flying or
 * opening chests to one short list; Draw first removes those whose time is up, then places the
 * rest from their age alone. Chests waiting at the player's own farm aren't in that list: they are
 * worked out anew from the farm's count in each frame. All chests go through Place, which adds a
 * body and a lid.
 */
#include "games/quillnap/creatures/FrogRig.h"
#include "games/quillnap/views/EggViews.h"
#include "games/quillnap/views/valley/Places.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

// Beyond this the frog is hidden and not animated, and feeding it throws no chest either, since
// OnEvent asks whether it is shown.
constexpr float Range = 150;
constexpr uint32_t ChestPurple = 0xB57CFF, MonsterGreen = 0x9BFF5A;

// A thrown chest
constexpr float FlySeconds = 0.9f, FlyHeight = 1.8f;
// A chest that opens
constexpr float OpenSeconds = 1.6f, FadeFrom = 1.2f, LidFrom = 0.35f, LidSeconds = 0.45f, SparkleAt = 0.55f;
// Degrees about the hinge. The lid moves from 0.35 to 0.8 seconds, so the sparkle at 0.55 comes
// while it swings, and the shrinking from 1.2 starts well after it has stopped.
constexpr float LidOpen = -115;
// Chests at home
constexpr int MostAtHome = 3;
// The row runs across the plot at 10.2, 8.95 and 7.7.
constexpr float HomeDepth = 21.6f, HomeAcross = 10.2f, HomeSpacing = 1.25f;

/// The hungry frog, and the chests it pays with: thrown to whoever fed it, waiting at their farm, opened at an incubator.
class FrogView final : public EggView
{
public:
    explicit FrogView(ViewStage& stage) : EggView(stage), _frog(stage.Root, stage.Kit)
    {
        _frog.Root->SetPose(ValleyLayout::FrogPosition() + Up * FrogRig::PadHeight, Euler(0, -90, 0));
    }

    void Draw(const Moment& now) override
    {
        DrawFrog(now);
        if (now.Farm)
            ChestsAtHome(now);
        // Must come before the drawing: it keeps the age below the full duration, so that Fly
        // never goes past its target. The test also throws the landing sparks, so it should run
        // once per chest and frame.
        std::erase_if(_chests, [&](const Chest& c) { return IsOver(c, now); });
        for (Chest& chest : _chests)
            chest.Opening ? Open(chest, now) : Fly(chest, now);
    }

    void OnEvent(const EggEvent& e, const Moment& now) override
    {
        if (e.Kind == EggEventKind::FrogFed && _frog.Shown())
        {
            _frog.Burp();
            const EggAgent* fed = EggAgent::ById(e.Who());
            // If whoever fed it can't be found, the chest lands three to the side of the frog.
            const Vec3 to = fed ? fed->Feet() : ValleyLayout::FrogPosition() - Right * 3.0f;
            Add({_frog.Mouth(), to, LookRotation(-Right), now.Time, false});
        }
        else if (e.Kind == EggEventKind::ChestOpened && Places::IsIncubator(e.Incubator()))
        {
            // Incubators are numbered through all plots: the quotient is the plot, the remainder
            // the spot in it. The check above keeps both in range.
            const PlotSpec& plot = ValleyLayout::Plot(e.Incubator() / PlotSpec::IncubatorSpots);
            const Vec3 at = plot.Incubators[e.Incubator() % PlotSpec::IncubatorSpots] - plot.Inward * 1.3f;
            Add({at, at, LookRotation(-plot.Inward), now.Time, true});
        }
    }

private:
    struct Chest
    {
        Vec3 From, To;
        Quat Facing;
        float Start;
        bool Opening;
        bool Sparkled = false;
    };
    static constexpr size_t MostChests = 8;

    // When full, the oldest chest makes room. It vanishes without landing sparks, as IsOver is
    // never asked about it.
    void Add(const Chest& chest)
    {
        if (_chests.size() == MostChests)
            _chests.erase(_chests.begin());
        _chests.push_back(chest);
    }

    void DrawFrog(const Moment& now)
    {
        const bool near = now.Eye.Near(_frog.Root->Position(), Range);
        if (near != _frog.Shown())
            _frog.Show(near);
        if (!near)
            return;
        const EggAgent* watched = Room.FrogLooksAt();
        _frog.Animate(now.Delta, watched ? std::optional(watched->Feet() + Up * 1.5f) : std::nullopt, now.Dark);
        if (_frog.TakePuff())
            Stage.Bursts.Throw(_frog.Mouth(), {{Grain::Bubble, 7, 1.3f, 1.2f, 0.18f, 1.2f}, {SparkColours::Slime, 8, 2, 0.7f, 0.1f, -1}});
    }

    void Place(const Vec3& at, const Quat& turn, float size, float lid)
    {
        const Mat4 chest = Compose(at, turn, Vec3(size));
        _body.Add(chest);
        // Multiplied onto the chest's own matrix, so the lid follows its place, turn and size and
        // adds just the swing about the hinge.
        _lid.Add(chest * Compose(EggModels::ChestHinge, Euler(lid, 0, 0), One));
    }

    /// They jiggle one after the other: there is something inside.
    void ChestsAtHome(const Moment& now)
    {
        const PlotSpec& plot = ValleyLayout::Plot(now.Me->PlotIndex());
        for (int i = 0; i < std::min(now.Farm->Chests, MostAtHome); ++i)
        {
            const Vec3 at = plot.Local(HomeDepth, HomeAcross - HomeSpacing * i);
            if (!now.Sees(at, Sparks::Range))
                continue;
            // Runs from 0 to Pi in the first tenth of a cycle of about 2.9 seconds, then stays at
            // Pi, where the sines are practically zero and the chest rests. In mid-hop it is 0.12
            // up, with the lid open by 14.4 degrees.
            const float part = std::min(Wrap(0.35f * now.Time + 0.31f * i, 1) / 0.1f, 1.0f) * Pi;
            const float hop = 0.12f * std::sin(part);
            Place(at + Up * hop, LookRotation(-plot.Inward) * Euler(0, 8 * std::sin(3 * part), 0), 1, -120 * hop);
        }
    }

    void Fly(const Chest& c, const Moment& now)
    {
        // At half time the chest is 1.8 above the straight line, has turned by 180 degrees and is
        // 0.675 of full size.
        const float part = (now.Time - c.Start) / FlySeconds;
        Place(Zuvo::Lerp(c.From, c.To, part) + Up * (FlyHeight * std::sin(part * Pi)), c.Facing * Euler(360 * part, 0, 0), 0.35f + 0.65f * part, 0);
    }

    bool IsOver(const Chest& c, const Moment& now)
    {
        if (now.Time - c.Start < (c.Opening ? OpenSeconds : FlySeconds))
            return false;
        if (!c.Opening)
            Stage.Bursts.Throw(c.To + Up * 0.4f, {ChestPurple, 12, 2.2f, 0.7f, 0.13f, -5});
        return true;
    }

    void Open(Chest& c, const Moment& now)
    {
        const float age = now.Time - c.Start, rise = Clamp01(age / 0.3f);
        // Pops up from 0.4 to exactly 1 in 0.3 seconds, so the two formulas meet without a jump;
        // at 1.4 seconds it is down to a half.
        const float size = rise < 1 ? 0.4f + 0.75f * rise - 0.15f * rise * rise : 1 - InverseLerp(FadeFrom, OpenSeconds, age);
        const Vec3 at = c.From + Up * (0.25f * rise);
        Place(at, c.Facing, std::max(size, 0.01f), SmoothStep(0, LidOpen, (age - LidFrom) / LidSeconds));
        // The exchange is reached only once the age is right, and lets the burst through a single
        // time.
        if (age >= SparkleAt && !std::exchange(c.Sparkled, true))
            Stage.Bursts.Throw(at + Up * 0.6f, {{ChestPurple, 16, 3, 1, 0.15f, -2}, {MonsterGreen, 12, 2.4f, 0.9f, 0.12f, -2}});
    }

    FrogRig _frog;
    std::vector<Chest> _chests;    // oldest first
    InstanceSet& _body = Stage.Set(Kit.ChestMesh(), ShadowCasting::On);
    InstanceSet& _lid = Stage.Set(Kit.ChestLidMesh(), ShadowCasting::On);
};

const bool Joined = EggViews::Join<FrogView>();

}

}
