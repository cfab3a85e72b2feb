/*
 * Keeps a record of which pet is in which pen slot and draws the pets from it. Draw goes through
 * the farms, DrawPen brings the records in line with the room's net state, and DrawPet works out
 * place, pose and size. The walk needs no state, since id, farm and server clock determine it; the
 * record adds the time from which a pet pops up. A Hatched event holds its pet back until the
 * newborn's show is over. Far pens are kept up to date as well, so pets don't pop up because
 * somebody comes nearer.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/views/EggViews.h"
#include "games/quillnap/views/valley/Newborns.h"
#include "games/quillnap/views/valley/PetMarks.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float Range = 150, DetailRange = 60, MarkRange = 60, ShadowRange = 40;    // metres
constexpr float PopSeconds = 0.55f;
// A walk takes 5.25 s of the 7 at most, which leaves 1.75 s or more for looking around.
constexpr float SegmentSeconds = 7, WalkAtMost = 5.25f;
constexpr int PerPlot = EggRunner::PenSlotsPerPlot, Most = ValleyLayout::PlotCount * PerPlot;

/// Pets in the farms' pens. Each walks to a place, looks around, walks on; where, follows from its id and the server's clock, so
/// all players see the same.
class PenView final : public EggView
{
public:
    explicit PenView(ViewStage& stage) : EggView(stage), _marks(stage) {}

    void Draw(const Moment& now) override
    {
        for (int plot = 0; plot < std::min(Room.Plots.Count(), ValleyLayout::PlotCount); ++plot)
            DrawPen(ValleyLayout::Plot(plot), now);
        // Set after the first pass over the farms, so that pass treats its pets as old ones and
        // draws them at full size.
        _known = true;
    }

    /// Those that hatch are shown where they do, and come here afterwards.
    void OnEvent(const EggEvent& e, const Moment& now) override
    {
        const EggAgent* owner = e.Kind == EggEventKind::Hatched ? EggAgent::ById(e.Who()) : nullptr;
        // The id alone isn't the key: the farm goes with it, and DrawPen looks the pet up by the
        // same pair.
        if (owner)
            _arrivals[{owner->PlotIndex(), e.Pet()}] = now.Time + Newborns::Seconds;
    }

private:
    struct Inmate
    {
        PenPetNet Pet;
        float Born = 0.0f;    ///< It came into this pen, by this device's clock.
    };

    void DrawPen(const PlotSpec& plot, const Moment& now)
    {
        const std::span pen = std::span(_pens).subspan(plot.Index * PerPlot, PerPlot);
        std::array<Inmate, PerPlot> before;
        // The loop overwrites the records as it goes. When a pet moves from slot 2 to slot 5, slot
        // 2 is already changed by the time 5 is reached, and the copy still knows when the pet was
        // born.
        std::ranges::copy(pen, before.begin());
        const bool near = now.InValley() && !Room.Plots[plot.Index].Free() && now.Eye.Near((plot.PenMin + plot.PenMax) * 0.5f, Range);
        for (int i = 0; i < PerPlot; ++i)
        {
            const int slot = EggRunner::PenIndex(plot.Index, i);
            if (slot < 0 || slot >= Room.PenPets.Count())
                continue;
            const PenPetNet& pet = Room.PenPets[slot];
            // A birth dated back by PopSeconds means that the pet is fully grown at once.
            if (pet != pen[i].Pet)
                pen[i] = {pet, _known ? BornBefore(before, pet.Id, now.Time) : now.Time - PopSeconds};
            // Until its time has come the pet is skipped. Then that moment becomes its birth, so
            // it pops up as the newborn disappears, and the entry is dropped.
            if (const auto arrival = _arrivals.find({plot.Index, pet.Id}); pet.HasPet() && arrival != _arrivals.end())
            {
                if (now.Time < arrival->second)
                    continue;
                pen[i].Born = arrival->second;
                _arrivals.erase(arrival);
            }
            if (near && pet.HasPet())
                DrawPet(plot, pen[i], now);
        }
    }

    /// A pet that only changes places doesn't pop up again.
    static float BornBefore(std::span<const Inmate> pen, int id, float time)
    {
        // Empty slots are passed over, as their id says nothing about a pet.
        const auto old = std::ranges::find_if(pen, [id](const Inmate& i) { return i.Pet.HasPet() && i.Pet.Id == id; });
        return old == pen.end() ? time : old->Born;
    }

    static Vec3 StopOf(const PlotSpec& plot, int seed, int64_t segment)
    {
        const uint32_t hash = ArtHash::Of(seed, static_cast<int>(segment & 0x7FFFFFFF), 5);
        // The factor and the offset map 0 to 0.06 and 1 to 0.94, which keeps the stops off the
        // pen's edges. The multiplication gives a second number from the same hash.
        return plot.PenPoint(ArtHash::Unit(hash) * 0.88f + 0.06f, ArtHash::Unit(hash * 0x85EBCA77u) * 0.88f + 0.06f);
    }

    void DrawPet(const PlotSpec& plot, const Inmate& inmate, const Moment& now)
    {
        const PenPetNet& pet = inmate.Pet;
        const Species* species = SpeciesCatalog::At(pet.Species);
        if (!species)
            return;
        const Family family = species->Family;
        // The mask keeps the seed from being negative, also for the shift below, which gives the
        // pet a clock of its own so that they don't all set out together.
        const int seed = static_cast<int>(ArtHash::Of(pet.Id, plot.Index, 7) & 0x7FFFFFFF);
        const float own = ArtHash::Unit(seed), t = now.Time;

        // Where it goes
        const double clock = now.Now + ArtHash::Unit(seed >> 3) * 35;
        // At clock 16 this is segment 2, and the pet is 2 s into it.
        const auto segment = static_cast<int64_t>(std::floor(clock / SegmentSeconds));
        // One segment's goal is the next one's start, so the path has no gaps.
        const Vec3 from = StopOf(plot, seed, segment), to = StopOf(plot, seed, segment + 1);
        const float pace = (own * 0.3f + 0.85f) * PetModels::Pace(family), metres = glm::distance(from, to);
        // At pace 1, a way of 3 m takes 3 s and the pet stands for the other 4. A way of 8 m is
        // cut to 5.25 s, so the pet covers it faster than its pace. The lower bound keeps a family
        // without pace from a division by zero.
        const float travel = std::min(metres / std::max(pace, 0.1f), WalkAtMost);
        const auto into = static_cast<float>(clock - SegmentSeconds * static_cast<double>(segment));
        const bool walks = travel > into && travel > 0.05f;
        const Vec3 at = walks ? Zuvo::Lerp(from, to, SmoothStep(0, 1, into / travel)) : to;
        if (!now.Sees(at, Range, 3))
            return;

        // How it holds itself
        float heading = metres > 0.01f ? HeadingOf(to - from) : own * 360, pitch = 0, roll = 0, hop = 0;
        if (walks)
        {
            // The sign tells the foot: the roll swings to both sides, while the hop takes the
            // absolute value and so comes twice in a swing.
            const float step = std::sin(pace * into * 5.5f);
            hop = std::abs(step) * PetModels::Hop(family);
            roll = 5 * step;
        }
        else
        {
            heading += 25 * std::sin(0.8f * t + 6 * own);
            // The head goes down just while the sine is above 0.7, so by 50 * 0.3 = 15 degrees at
            // most and with pauses between.
            pitch = 50 * std::max(std::sin(1.7f * t + 9 * own) - 0.7f, 0.0f);
        }
        if (PetModels::Floats(family))
            hop += 0.25f + 0.06f * std::sin(2 * t + 5 * own);
        const auto mutation = static_cast<Mutation>(pet.Mutation);
        if (mutation == Mutation::Zombified)
            roll += 7 * std::sin(2.1f * t + 5 * own);

        // The bound keeps the scale from falling to nothing.
        const float size = std::max(Grown(t - inmate.Born) * pet.SizeFactor(), 0.05f);
        const Mat4 place = Compose(at + Up * hop, Euler(pitch, heading, roll), Vec3(size));
        const Looks& looks = LooksOf(pet.Species, mutation);
        (now.Eye.Near(at, DetailRange) ? looks.Body : looks.FarBody)->Add(place);
        if (looks.Shadow && now.Eye.Near(at, ShadowRange))
            looks.Shadow->Add(place);
        if (!now.Eye.Near(at, MarkRange))
            return;
        // The model's height grows with the size but the hop doesn't, as it moves the pet in
        // metres. Stars and marks are placed by this.
        const float top = hop + size * PetModels::Height(family);
        Stars(pet.Star, at + Up * (top + 0.2f), Euler(0, heading, 0) * Right, t);
        _marks.Draw(mutation, {at, size, top, own, pet.Id}, now);
    }

    /// Pops up out of nothing, a little too far at first.
    static float Grown(float age)
    {
        // Starts at 0.1, is 1 + 0.35 - 0.45 = 0.9 halfway, goes just over 1 towards the end and
        // settles there.
        const float part = age / PopSeconds;
        return part >= 1 ? 1 : 1 + 0.35f * std::sin(part * Pi) - 0.9f * (1 - part);
    }

    void Stars(int count, const Vec3& middle, const Vec3& right, float time)
    {
        for (int i = 0; i < std::min(count, 3); ++i)
            _stars.Add(middle + right * ((i - (count - 1) / 2.0f) * 0.18f), Euler(0, 90 * time + 30 * i, 0), Vec3(0.12f));
    }

    /// Far pets throw no shadow, or each would cost twice.
    struct Looks
    {
        InstanceSet* Body = nullptr;
        InstanceSet* FarBody = nullptr;
        InstanceSet* Shadow = nullptr;
    };

    const Looks& LooksOf(int species, Mutation mutation)
    {
        // A missing body marks an entry just made, so the sets are asked for once per species and
        // mutation. The shadow may be null, which DrawPet checks.
        Looks& looks = _looks[{species, mutation}];
        if (!looks.Body)
            looks = {&Stage.Set(Kit.PetMesh(species, mutation)), &Stage.Set(Kit.FarPetMesh(species, mutation)),
                     Stage.ShadowOf(Kit.PetMesh(species, mutation))};
        return looks;
    }

    // The farms' slots lie one after another: slot i of a farm is at its index * PerPlot + i.
    std::array<Inmate, Most> _pens;
    std::map<std::pair<int, int>, float> _arrivals;    // when a pet comes into the pen, by plot and id
    bool _known = false;    // pets that were there from the beginning don't pop up
    std::map<std::pair<int, Mutation>, Looks> _looks;
    PetMarks _marks;
    InstanceSet& _stars = Stage.Gems(SparkColours::Star);
};

const bool Joined = EggViews::Join<PenView>();

}

}
