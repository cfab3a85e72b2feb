/*
 * Fills a site for the start of a stage: one switch on the spec's kind decides which anomalies are
 * built, how many and where. `Anomaly::For` makes a `Cast` for a single use, runs `Make` and
 * passes the finished list to its caller, who then owns it. All chance comes from the caller's
 * generator, so one draw more or fewer here shifts every later draw from it. `Shape` stands apart
 * and builds a single bare disguise.
 */
#include "games/scp/logic/anomalies/AiAnomaly.h"
#include "games/scp/logic/anomalies/BreederAnomaly.h"
#include "games/scp/logic/anomalies/BurningAnomaly.h"
#include "games/scp/logic/anomalies/DoctorAnomaly.h"
#include "games/scp/logic/anomalies/DoormanAnomaly.h"
#include "games/scp/logic/anomalies/EggAnomaly.h"
#include "games/scp/logic/anomalies/FaceAnomaly.h"
#include "games/scp/logic/anomalies/HauntAnomaly.h"
#include "games/scp/logic/anomalies/JarAnomaly.h"
#include "games/scp/logic/anomalies/JumperAnomaly.h"
#include "games/scp/logic/anomalies/MaloAnomaly.h"
#include "games/scp/logic/anomalies/MannequinAnomaly.h"
#include "games/scp/logic/anomalies/MaskAnomaly.h"
#include "games/scp/logic/anomalies/MimicAnomaly.h"
#include "games/scp/logic/anomalies/OldManAnomaly.h"
#include "games/scp/logic/anomalies/OnlookerAnomaly.h"
#include "games/scp/logic/anomalies/PlagueAnomaly.h"
#include "games/scp/logic/anomalies/ProwlerAnomaly.h"
#include "games/scp/logic/anomalies/ReflectionAnomaly.h"
#include "games/scp/logic/anomalies/ReptileAnomaly.h"
#include "games/scp/logic/anomalies/SculptureAnomaly.h"
#include "games/scp/logic/anomalies/ShadowAnomaly.h"
#include "games/scp/logic/anomalies/ShroudAnomaly.h"
#include "games/scp/logic/anomalies/ShyGuyAnomaly.h"
#include "games/scp/logic/anomalies/SkeletonAnomaly.h"
#include "games/scp/logic/anomalies/SleepKillerAnomaly.h"
#include "games/scp/logic/anomalies/StaffAnomaly.h"
#include "games/scp/logic/anomalies/StartlerAnomaly.h"
#include "games/scp/logic/anomalies/VaseAnomaly.h"
#include "games/scp/logic/anomalies/VoicesAnomaly.h"
#include "games/scp/logic/anomalies/VolgaAnomaly.h"
#include "games/scp/logic/anomalies/WoodsAnomaly.h"
#include "games/scp/logic/anomalies/YarnAnomaly.h"

// The anomalies that are in a site when a stage starts, and where.
namespace Zuvo::Games::Scp::Logic
{

namespace
{

/// Puts anomalies into their places, in the order in which they get their ids.
class Cast
{
public:
    Cast(const SiteSpec& spec, const SiteMap& map, Platform::Logic::SimRandom& rng) : _spec(spec), _map(map), _rng(rng) {}

    std::vector<std::unique_ptr<Anomaly>> Make();

private:
    template <class Class, class... Arguments>
    void Add(const Vec3& at, float yaw, Arguments&&... arguments)
    {
        auto anomaly = std::make_unique<Class>(std::forward<Arguments>(arguments)...);
        anomaly->Position = at;
        anomaly->Yaw = yaw;
        _cast.push_back(std::move(anomaly));
    }
    template <class Class>
    void AtStart(int count = 1)
    {
        for (int i = 0; i < count; ++i)
            Add<Class>(_map.AnomalyStart, 0.0f);
    }
    /// Near the start, with an offset for each of them.
    template <class Class, class Offset>
    void Around(int count, float yaw, const Offset& offset)
    {
        for (int i = 0; i < count; ++i)
            Add<Class>(_map.NearestFloor(_map.AnomalyStart + offset(i)), yaw);
    }
    /// One in each of `count` random cells. `place(cell)` finds a spot, or none; when the tries run out there are fewer.
    template <class Class, class Place>
    void Scatter(int count, int tries, const Place& place)
    {
        // Every round uses up a try, whether it places one or not, so the loop ends even on a map
        // without a fitting cell. A count of zero or less places nothing, which lets callers pass
        // a total minus one.
        for (int placed = 0; placed < count && tries > 0; --tries)
        {
            const std::optional<Vec3> spot = place(_map.Cells[_rng.Range(0, static_cast<int>(_map.Cells.size()))]);
            if (!spot)
                continue;
            Add<Class>(*spot, AnyYaw());
            ++placed;
        }
    }
    void Reflections();

    float AnyYaw() { return _rng.Range(0.0f, 360.0f); }
    /// Not beside the players' start, nor where they leave.
    static bool Far(const SiteCell& cell)
    {
        return cell.Kind != RoomKind::Spawn && cell.Kind != RoomKind::Exit && cell.Distance > 1;
    }
    /// A random tile of the cell's, with both offsets from `from` up to but not `to`.
    Vec3 TileIn(const SiteCell& cell, int from, int to)
    {
        // With `from` 2 and `to` 7 the offsets run from 2 to 6. x and z are drawn in statements of
        // their own, because C++ doesn't fix the order in which function arguments are evaluated.
        const int x = cell.X * SiteSpec::CellSize + _rng.Range(from, to);
        const int z = cell.Z * SiteSpec::CellSize + _rng.Range(from, to);
        return _map.NearestFloor(SiteMap::Center(x, z));
    }

    const SiteSpec& _spec;
    const SiteMap& _map;
    Platform::Logic::SimRandom& _rng;
    std::vector<std::unique_ptr<Anomaly>> _cast;
};

std::vector<std::unique_ptr<Anomaly>> Cast::Make()
{
    const Vec3& start = _map.AnomalyStart;
    switch (_spec.Kind())
    {
    case AnomalyKind::Sculpture: AtStart<SculptureAnomaly>(); break;
    case AnomalyKind::ShyGuy: AtStart<ShyGuyAnomaly>(); break;
    case AnomalyKind::OldMan: AtStart<OldManAnomaly>(); break;
    case AnomalyKind::Doctor: AtStart<DoctorAnomaly>(); break;
    case AnomalyKind::Burning: AtStart<BurningAnomaly>(); break;
    case AnomalyKind::Mimic: AtStart<MimicAnomaly>(); break;
    case AnomalyKind::Reptile: AtStart<ReptileAnomaly>(); break;
    case AnomalyKind::Woods: AtStart<WoodsAnomaly>(); break;
    case AnomalyKind::Face: AtStart<FaceAnomaly>(); break;
    case AnomalyKind::Malo: AtStart<MaloAnomaly>(); break;
    case AnomalyKind::Yarn: AtStart<YarnAnomaly>(); break;
    case AnomalyKind::Volga: AtStart<VolgaAnomaly>(); break;
    case AnomalyKind::Jar: AtStart<JarAnomaly>(); break;
    case AnomalyKind::Shadow: AtStart<ShadowAnomaly>(ShadowAnomaly::Count(_spec)); break;
    case AnomalyKind::Jumper: AtStart<JumperAnomaly>(JumperAnomaly::Count(_spec)); break;
    case AnomalyKind::Doorman: AtStart<DoormanAnomaly>(DoormanAnomaly::Count(_spec)); break;
    case AnomalyKind::Skeleton: Add<SkeletonAnomaly>(start, AnyYaw()); break;
    case AnomalyKind::Startler: Add<StartlerAnomaly>(start, AnyYaw()); break;
    case AnomalyKind::Prowler: Add<ProwlerAnomaly>(start, AnyYaw()); break;
    // A map without a terminal still gets its anomaly, at the common start. The vase and the
    // haunts fall back in the same way.
    case AnomalyKind::Ai: Add<AiAnomaly>(_map.HasTerminal ? _map.Terminal : start, 180.0f); break;
    case AnomalyKind::Vase: Add<VaseAnomaly>(_map.HasPot ? _map.Pot : start, 0.0f); break;

    case AnomalyKind::Haunt:
        // Just the first one gets true as its last argument; all of them share the same bell
        // position.
        for (int i = 0; i < HauntAnomaly::Count(_spec); ++i)
            Add<HauntAnomaly>(start, 0.0f, _map.HasBell ? _map.Bell : start, i == 0);
        break;
    case AnomalyKind::Voices:
    {
        const int count = VoicesAnomaly::PackSize(_spec);
        for (int i = 0; i < count; ++i)
        {
            // Spreads the pack evenly on a circle of 1.6 m around the start: four of them stand at
            // 0, 90, 180 and 270 degrees, before `NearestFloor` moves them onto the floor.
            const float a = static_cast<float>(i) * (2.0f * Pi / static_cast<float>(count));
            const Vec3 spot = _map.NearestFloor(start + Vec3(std::cos(a), 0.0f, std::sin(a)) * 1.6f);
            Add<VoicesAnomaly>(spot, AnyYaw());
        }
        break;
    }
    case AnomalyKind::SleepKiller:
        // Rows of three, 1.6 m apart: number 0 stands at -1.6, -1.6, number 4 on the start itself
        // and number 8 at 1.6, 1.6. A tenth would open a further row at z 3.2.
        Around<SleepKillerAnomaly>(SleepKillerAnomaly::PackSize(_spec), 0.0f, [](int i) {
            return Vec3(static_cast<float>(i % 3 - 1), 0.0f, static_cast<float>(i / 3 - 1)) * 1.6f;
        });
        break;
    case AnomalyKind::Shroud:
    {
        const int count = ShroudAnomaly::Count(_spec);
        Around<ShroudAnomaly>(count, 180.0f, [&](int i) {
            // Centres the row on the start whatever its length: three stand at -1.2, 0 and 1.2 m,
            // two at -0.6 and 0.6 m.
            return Vec3(1.2f * static_cast<float>(i) - 0.6f * static_cast<float>(count - 1), 0.0f, 0.0f);
        });
        break;
    }

    case AnomalyKind::Plague:
        AtStart<PlagueAnomaly>();
        // One is already at the start, hence the minus one. The others go to the middle of cells
        // that are neither spawn nor exit and lie more than one step away.
        Scatter<PlagueAnomaly>(PlagueAnomaly::StartCount(_spec) - 1, 600,
                               [](const SiteCell& cell) { return Far(cell) ? std::optional(cell.Center()) : std::nullopt; });
        break;
    case AnomalyKind::Onlooker:
        Scatter<OnlookerAnomaly>(OnlookerAnomaly::Count(_spec), 900, [&](const SiteCell& cell) -> std::optional<Vec3> {
            if (!Far(cell))
                return std::nullopt;
            // Up to 1.5 m off the middle on either axis. Two declarators in one statement are
            // evaluated from left to right, so x always takes the first draw.
            const float x = _rng.Range(-1.5f, 1.5f), z = _rng.Range(-1.5f, 1.5f);
            return _map.NearestFloor(cell.Center() + Vec3(x, 0.0f, z));
        });
        break;
    case AnomalyKind::Staff:
        Scatter<StaffAnomaly>(StaffAnomaly::Count(_spec), 1200, [&](const SiteCell& cell) -> std::optional<Vec3> {
            if (!Far(cell))
                return std::nullopt;
            const Vec3 spot = TileIn(cell, 0, SiteSpec::CellSize);
            // Checks the spot again after `TileIn` has moved it to the nearest floor. A spot that
            // fails costs a try, and the next one draws a new cell.
            return _map.OnFloor(spot) ? std::optional(spot) : std::nullopt;
        });
        break;
    case AnomalyKind::Mask:
        AtStart<MaskAnomaly>();
        // One mannequin always stands by the mask, and the scattered ones make up the rest of the
        // count. Those need a cell of kind `Room` but, unlike the eggs, may be close to the
        // players' start.
        Add<MannequinAnomaly>(_map.NearestFloor(start + Vec3(1.5f, 0.0f, 1.5f)), AnyYaw());
        Scatter<MannequinAnomaly>(MaskAnomaly::MannequinCount(_spec) - 1, 900, [&](const SiteCell& cell) {
            return cell.Kind == RoomKind::Room ? std::optional(TileIn(cell, 2, 7)) : std::nullopt;
        });
        break;
    case AnomalyKind::Breeder:
        // They alternate between 1 m to one side and 1 m to the other: 0 at -1, 1 at +1, and a
        // third again at -1.
        for (int i = 0; i < BreederAnomaly::StartCount(_spec); ++i)
            Add<BreederAnomaly>(_map.NearestFloor(start + Vec3(i % 2 == 0 ? -1.0f : 1.0f, 0.0f, 0.0f)), AnyYaw());
        Scatter<EggAnomaly>(BreederAnomaly::StartEggs(_spec), 900, [](const SiteCell& cell) {
            return cell.Kind == RoomKind::Room && cell.Distance > 1 ? std::optional(cell.Center()) : std::nullopt;
        });
        break;
    case AnomalyKind::Reflection: Reflections(); break;

    // Listed one by one instead of under a default, so that compilers which check enum switches
    // can warn when a new kind has no case.
    case AnomalyKind::None:
    case AnomalyKind::Patient:
    case AnomalyKind::Mannequin:
    case AnomalyKind::Egg:
    case AnomalyKind::Potling:
    case AnomalyKind::Bee:
    case AnomalyKind::Chill: break;    // these come during play
    }
    // The move is needed: `_cast` is a member, so a plain return would try to copy a vector of
    // unique pointers, which doesn't compile. It leaves the `Cast` without its list, so `Make` is
    // good for one call.
    return std::move(_cast);
}

/// The keeper in the first mirror, the others each in one of their own.
void Cast::Reflections()
{
    if (_map.Mirrors.empty())
        return;
    // Indexed by place in `Mirrors`, yet the loop below passes `mirror.Id`: the two must be the
    // same number for every mirror.
    std::vector<bool> taken(_map.Mirrors.size());
    const auto put = [&](int mirror, bool keeper) {
        _cast.push_back(std::make_unique<ReflectionAnomaly>(_map.Mirrors[mirror], keeper));
        taken[mirror] = true;
    };
    put(0, true);
    // `_cast` already holds the keeper, so a `StartDots` of 4 adds three more. On a map with too
    // few fitting mirrors the 900 tries run out and fewer appear.
    for (int tries = 900; tries > 0 && static_cast<int>(_cast.size()) < ReflectionAnomaly::StartDots(_spec); --tries)
    {
        const SiteMirror& mirror = _map.Mirrors[_rng.Range(0, static_cast<int>(_map.Mirrors.size()))];
        if (!mirror.Specimen && _map.Cells[mirror.Cell].Distance > 1 && !taken[mirror.Id])
            put(mirror.Id, false);
    }
}

}

std::vector<std::unique_ptr<Anomaly>> Anomaly::For(const SiteSpec& spec, const SiteMap& map, Platform::Logic::SimRandom& rng)
{
    return Cast(spec, map, rng).Make();
}

// Only these five kinds can be worn; any other gives null, so callers must check. Host, id and
// place aren't set here and are left to whoever puts the shape on.
std::unique_ptr<Anomaly> Anomaly::Shape(AnomalyKind kind)
{
    switch (kind)
    {
    case AnomalyKind::Sculpture: return std::make_unique<SculptureAnomaly>();
    case AnomalyKind::ShyGuy: return std::make_unique<ShyGuyAnomaly>();
    case AnomalyKind::Doctor: return std::make_unique<DoctorAnomaly>();
    case AnomalyKind::Voices: return std::make_unique<VoicesAnomaly>();
    case AnomalyKind::Shadow: return std::make_unique<ShadowAnomaly>();
    default: return nullptr;
    }
}

}
