/*
 * Brings the laboratory to life around the places that the art gives in LabSpots. The screen for
 * each banner is built once as a mesh in the constructor, and Draw picks the one that the room
 * shows now; bubbles and sparks are computed from time and hashes and need no stored state. The
 * sold-out sign follows the room's stock. Events from the lab and the shop add bursts at the same
 * places.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/views/EggViews.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using namespace SparkColours;

constexpr float Range = 110, CoilRange = 85;
constexpr int Bubbles = 9;
constexpr float SparkEvery = 1.1f, SparkSeconds = 0.16f, TipSeconds = 0.04f;

/// The laboratory at work: the banner's pets on its screen, a vat that bubbles, coils that spark; and the shop's sold-out sign.
class LabView final : public EggView
{
public:
    explicit LabView(ViewStage& stage) : EggView(stage), _lab(stage.Art.Lab())
    {
        // Screen reads _lab, which the initializer list has set by now.
        for (int banner = 0; banner < SpeciesCatalog::LabBannerCount; ++banner)
            _screens[banner] = &Stage.Set(Screen(banner));
    }

    void Draw(const Moment& now) override
    {
        if (!now.InValley())
            return;
        if (now.Sees(_lab.VatSurface, Range, 12))
        {
            // The mesh was built from the screen's own place in the lab, so it needs no further
            // transform. The clamp keeps a banner number from the room within the array.
            _screens[std::clamp(Room.LabBannerNow(), 0, SpeciesCatalog::LabBannerCount - 1)]->Add(Mat4(1.0f));
            Vat(now.Time);
        }
        for (size_t i = 0; i < _lab.CoilTops.size(); ++i)
            if (now.Sees(_lab.CoilTops[i], CoilRange))
                Coil(_lab.CoilTops[i], static_cast<int>(i), now.Time);
        if (!Room.Experiment001InStock && now.Sees(_lab.Exp001Spot, Range))
            _soldOut.Add(_lab.Exp001Spot, _lab.ExperimentShopFacing, One);
    }

    void OnEvent(const EggEvent& e, const Moment&) override
    {
        const bool top = e.Kind == EggEventKind::PityTop;
        if (top || e.Kind == EggEventKind::LabOffered)
        {
            Stage.Bursts.Throw(_lab.VatSurface + Up * 0.2f, {{Green, 22, 3, 1.1f, 0.14f, -2}, {Grain::Bubble, 10, 1.6f, 1.2f, 0.16f, 1}}, Range);
            // The stars go with a pity result: PityTop has them by itself, an offer only when it
            // came by pity.
            if (top || e.ByPity())
                Stage.Bursts.Throw(_lab.VatSurface + Up * 0.8f, {Star, 24, 3.6f, 1.3f, 0.15f, -1}, Range);
        }
        else if (e.Kind == EggEventKind::StockSoldOut || e.Kind == EggEventKind::ExperimentBought)
            Stage.Bursts.Throw(_lab.Exp001Spot, {{Green, 14, 2.4f, 0.9f, 0.1f, -2}, {Electric, 8, 2, 0.8f, 0.09f, -1}}, Range);
    }

private:
    /// The banner's species side by side, the rarest in a gold frame.
    MeshPtr Screen(int banner)
    {
        const LabScreen& screen = _lab.LabBannerScreen;
        const std::span species = SpeciesCatalog::LabBanner(banner);
        const Vec3 front = Normalize(glm::cross(Up, screen.Right));
        PaletteMesh model(Kit);
        for (size_t i = 0; i < species.size(); ++i)
        {
            // Centres the row on the screen: three species stand at -1, 0 and 1 steps, four at
            // -1.5 to 1.5. The division by a float makes the whole sum a float, so places left of
            // the middle come out negative and do not wrap round.
            const Vec3 middle = screen.Middle + screen.Right * (screen.Step * (i - (species.size() - 1) / 2.0f)) + Up * 0.02f;
            // The frame goes to the last entry, so the catalog must list the rarest species last.
            // It is a little larger than the portrait and 4 mm behind it, which leaves a rim and
            // keeps the two surfaces from flickering.
            if (i + 1 == species.size())
                model.Quad(middle - front * 0.004f, screen.Right * (screen.Cell + 0.04f), Up * (screen.Cell + 0.04f), 0xFFD54A, PaletteMesh::Glow);
            model.QuadUv(middle, screen.Right * screen.Cell, Up * screen.Cell, Portraits::PortraitRect(species[i].Index), PaletteMesh::Portrait);
        }
        return Kit.MakeMesh(model, "LabBannerScreen" + std::to_string(banner));
    }

    void Vat(float t)
    {
        for (int i = 0; i < Bubbles; ++i)
        {
            // One hash gives several independent draws for a bubble: phase, speed, distance, angle
            // and size. They stay the same over time, so a bubble comes up at the same place
            // again.
            const uint32_t hash = ArtHash::Of(i, 97, 1021);
            const float rise = Wrap(ArtHash::Chance(hash, 0) + t / (0.8f * ArtHash::Chance(hash, 1) + 1.4f), 1);
            // Full size from a quarter of the rise until 85%, then shrinking: at 0.9 it is 0.1 /
            // 0.15, or two thirds. It is zero at both ends, which hides the return to the surface.
            const float grown = std::min({4 * rise, 1.0f, (1 - rise) / 0.15f});
            // The square root spreads the bubbles evenly over the area; without it they would
            // crowd at the centre. A draw of 0.25 lands at half the largest distance, which is 75%
            // of the vat's radius.
            const float radius = 0.75f * _lab.VatRadius * std::sqrt(ArtHash::Chance(hash, 2));
            _bubbles.Add(_lab.VatSurface + EggModels::Around(2 * Pi * ArtHash::Chance(hash, 3), radius, 0.45f * rise + 0.04f), Euler(0, 30 * t, 0),
                         Vec3((0.1f * ArtHash::Chance(hash, 4) + 0.08f) * grown));
        }
        const float rise = Wrap(0.4f * t, 1);
        _green.Add(_lab.VatSurface + EggModels::Around(t, 0.3f, 0.3f + 1.4f * rise), Euler(45, 70 * t, 45), Vec3(0.06f * (1 - rise)));
    }

    /// Strikes somewhere else each time.
    void Coil(const Vec3& top, int i, float t)
    {
        // The whole part numbers the strike and the rest is its age. For coil 1 at 0.8 s the clock
        // is about 1.10, so strike 1 is 0.11 s old: the bolt shows, but the tip, which lasts 0.04
        // s, is gone. The 0.37 keeps the coils from striking together.
        const float clock = t / SparkEvery + 0.37f * i, strike = std::floor(clock), age = (clock - strike) * SparkEvery;
        if (age > SparkSeconds)
            return;
        // The strike's number is part of the hash, so a bolt holds still while it shows and the
        // next one goes another way.
        const uint32_t hash = ArtHash::Of(static_cast<int>(strike), i, 1031);
        // Tilted 60 to 110 degrees from upright, so bolts leave to the side and may dip slightly
        // below level.
        const Quat way = Euler(60 + 50 * ArtHash::Chance(hash, 0), 360 * ArtHash::Chance(hash, 1), 0);
        const float length = 0.8f + 0.6f * ArtHash::Chance(hash, 2);
        _bolts.Add(top, way, {0.7f, length, 0.7f});
        if (age < TipSeconds)
            _electric.Add(top + way * Up * length, Euler(45, 200 * t, 45), Vec3(0.12f));
    }

    const LabSpots& _lab;
    std::array<InstanceSet*, SpeciesCatalog::LabBannerCount> _screens;
    InstanceSet& _bubbles = Stage.Set(Kit.BubbleMesh());
    InstanceSet& _bolts = Stage.Set(Kit.BoltMesh());
    InstanceSet& _soldOut = Stage.Set(Kit.SoldOutMesh());
    InstanceSet& _green = Stage.Gems(Green);
    InstanceSet& _electric = Stage.Gems(Electric);
};

const bool Joined = EggViews::Join<LabView>();

}

}
