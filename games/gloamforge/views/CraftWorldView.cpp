/*
 * Turns an island in use into what is seen and heard, by feeding a list of details through one
 * shared view. `Created` waits for the island; `UseWorld` then makes the view and the details and
 * tells them of the special cells already there. Later block changes reach them through
 * `OnChanged`, and session events and launches through the subscriptions made in `Follow`. Once a
 * frame `LateUpdate` refreshes the shared view before it updates the details.
 */
#include "games/gloamforge/views/CraftWorldView.h"

#include "games/gloamforge/logic/generation/WorldGen.h"
#include "games/gloamforge/logic/world/IslandScan.h"
#include "games/gloamforge/views/details/BeaconModel.h"
#include "games/gloamforge/views/details/Beds.h"
#include "games/gloamforge/views/details/Cages.h"
#include "games/gloamforge/views/details/Ears.h"
#include "games/gloamforge/views/details/Eyeblossoms.h"
#include "games/gloamforge/views/details/Furnaces.h"
#include "games/gloamforge/views/details/Gates.h"
#include "games/gloamforge/views/details/Geodes.h"
#include "games/gloamforge/views/details/GlowLichen.h"
#include "games/gloamforge/views/details/Hearts.h"
#include "games/gloamforge/views/details/Icicles.h"
#include "games/gloamforge/views/details/IronBars.h"
#include "games/gloamforge/views/details/LavaSurface.h"
#include "games/gloamforge/views/details/LightRods.h"
#include "games/gloamforge/views/details/LitTnt.h"
#include "games/gloamforge/views/details/Rims.h"
#include "games/gloamforge/views/details/Screamers.h"
#include "games/gloamforge/views/details/Sleepers.h"
#include "games/gloamforge/views/details/SoulFlames.h"
#include "games/gloamforge/views/details/Torches.h"
#include "games/gloamforge/views/details/WorldLights.h"
#include "games/gloamforge/views/effects/CraftArrowsView.h"
#include "games/gloamforge/views/effects/CraftBats.h"
#include "games/gloamforge/views/effects/CraftBlastsView.h"
#include "games/gloamforge/views/effects/StageSounds.h"
#include "games/gloamforge/views/sky/CraftWeatherView.h"
#include "games/gloamforge/views/sky/RealmAir.h"
#include "games/gloamforge/views/sky/TimeOfDay.h"
#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

/// Where something small that flies between two points meets a block.
std::optional<ParticleSystem::Obstacle> FaceBetween(const VoxelGrid& world, const Vec3& from, const Vec3& to)
{
    const std::optional<VoxelHit> hit = world.Raycast(from, to - from, glm::distance(from, to), true);
    // If both are the same cell, their difference below would be zero and give no direction for
    // the face.
    if (!hit || hit->Before == hit->Cell)
        return std::nullopt;
    // Neighbouring centres differ along one axis, so the difference is the face's normal: coming
    // from (3, 5, 5) into (3, 4, 5) gives (0, 1, 0).
    return ParticleSystem::Obstacle{hit->Point, hit->Before.Center() - hit->Cell.Center()};
}

}

void CraftWorldView::Created()
{
    _island = Owner().Get<IslandBlocks>();
    _used = _island->Used.Subscribe([this] { UseWorld(); });
}

void CraftWorldView::UseWorld()
{
    // `IslandView` binds a reference to the drawing. Without one nothing is made, and `_view`
    // stays null, which the other methods check for.
    if (!_island->Drawing())
        return;
    _view = std::make_unique<IslandView>(Owner(), *_island);
    // Set before the details are made, so that their constructors can already go by it.
    _view->AllAwake = AllCrystalsAwake;
    MakeDetails();

    // Captures a copy of the island's reference and not `this`, because the function is stored
    // outside this component and may be called after it is gone.
    ParticleSystem::Obstacles = [island = _island](const Vec3& from, const Vec3& to)
    { return island ? FaceBetween(island->World(), from, to) : std::nullopt; };

    VoxelGrid& world = _view->World;
    const auto place = [&](const Cell& cell)
    {
        const Block block = world.Get(cell);
        // The list comes first, so a detail that looks up `Cells` from `Placed` finds the new cell
        // there.
        _view->Cells.Add(cell, block);
        for (const auto& detail : _details)
            detail->Placed(cell, block);
    };
    for (const int index : IslandScan::Of(world).Cells)
        place(world.CellAt(index));
    // The scan leaves out some blocks that `SpecialCells` holds, such as torches, so those are
    // picked from the world's lights. Skipping the kept ones avoids adding a cell twice.
    for (const Cell& cell : world.Lights())
        if (const Block block = world.Get(cell); SpecialCells::Holds(block) && !IslandScan::Kept(block))
            place(cell);
    // Subscribed last, so that a change is reported only to details that know what stood there
    // before.
    _changed = world.Changed.Subscribe([this](const Cell& cell, Block before, Block now) { OnChanged(cell, before, now); });
}

void CraftWorldView::MakeDetails()
{
    // The sky goes by the weather, and the lights by all that shines.
    if (_view->IsIn(Realm::Overworld))
        Make<CraftWeatherView>();
    else
        Make<RealmAir>();
    Make<TimeOfDay>();
    _sleepers = &Make<Sleepers>();
    Make<BeaconModel>();
    Make<Torches>();
    Make<Furnaces>();
    Make<LitTnt>();
    Make<Beds>();
    Make<Cages>();
    Make<Ears>();
    Make<Screamers>();
    Make<Geodes>();
    Make<Icicles>();
    Make<GlowLichen>();
    Make<Eyeblossoms>();
    _hearts = &Make<Hearts>();
    // Lava and gates must be made before `WorldLights`, which takes references to them. These stay
    // valid while `_details` grows, since the list holds pointers and the objects don't move.
    const LavaSurface& lava = Make<LavaSurface>();
    if (_view->IsIn(Realm::EmberDeep))
        Make<SoulFlames>();
    Make<LightRods>();
    Make<IronBars>();
    const Gates& gates = Make<Gates>();
    if (_view->IsIn(Realm::FarIsles))
        Make<Rims>();
    Make<WorldLights>(gates, lava);
    Make<StageSounds>();
    Make<CraftBlastsView>();
    Make<CraftArrowsView>();
    Make<CraftBats>();
}

void CraftWorldView::OnChanged(const Cell& cell, Block before, Block now)
{
    // A guess that is taken back makes no sound, nor does what others had built before one came.
    _view->Quiet = _view->Now == 0.0 || (_runner && _runner->Guesses.IsRestoring());
    // One change can pass through both branches, as when a torch gives way to lit TNT. Removing
    // first keeps each detail from holding the cell under two kinds at once.
    if (SpecialCells::Holds(before))
    {
        _view->Cells.Remove(cell, before);
        for (const auto& detail : _details)
            detail->Removed(cell, before);
    }
    if (SpecialCells::Holds(now))
    {
        _view->Cells.Add(cell, now);
        for (const auto& detail : _details)
            detail->Placed(cell, now);
    }
    // Told last and for any block, special or not, so `Cells` is already up to date here.
    for (const auto& detail : _details)
        detail->Changed(cell, before, now);
}

void CraftWorldView::Follow(CraftRunner* runner)
{
    _runner = runner;
    // Storing the new subscriptions here and below replaces those to a former runner.
    _events = runner->EventReceived.Subscribe([this](const StageEventNet& event)
    {
        for (const auto& detail : _details)
            detail->Happens(event);
    });
    _launches = runner->ArrowReceived.Subscribe([this](const LaunchNet& launch)
    {
        for (const auto& detail : _details)
            detail->Launched(launch);
    });
}

void CraftWorldView::ReadMoment()
{
    CraftRunner* const runner = CraftRunner::In(InWorld());
    // Looked up each frame, since a session may appear after the island or be replaced by another.
    if (runner && _runner != runner)
        Follow(runner);
    IslandView& view = *_view;
    view.Now = InWorld().Time();
    view.Dt = static_cast<float>(InWorld().FrameSeconds());
    view.Camera = Camera::Main();
    // A set `LightFocus` wins over the camera's position; with neither, the origin is used.
    view.Focus = LightFocus.value_or(view.Camera ? view.Camera->Owner().Position() : Zero);
    const Platform::App* const app = Platform::App::Instance();
    view.Calm = app && app->Settings.ReduceFlashing;
    view.Runner = runner;
    view.Look = runner ? runner->Look() : Look;
    // Without a runner the stage counts as playing and not as over, so pictures show a running
    // island.
    view.Playing = !runner || runner->State->IsPlaying();
    view.Over = runner && runner->State->Outcome != StageOutcome::Playing;
}

void CraftWorldView::LateUpdate()
{
    if (!_view)
        return;
    ReadMoment();
    // Details update in the order they were made, so what an earlier one writes into the view can
    // be read by later ones in the same frame.
    for (const auto& detail : _details)
        detail->Update();
}

const StageWorld& CraftWorldView::BuildForClient(int stage)
{
    const StageSpec spec = StageSpec::For(stage);
    // Needs `_island`, which is set in `Created`.
    _island->UseWorld(std::make_shared<StageWorld>(WorldGen::Build(spec)), spec);
    return _island->Gen();
}

int CraftWorldView::AwakeCrystals() const
{
    return _sleepers ? _sleepers->AwakeCrystals() : 0;
}

int CraftWorldView::AwakeCrystalsWithin(const Vec3& at, float reach) const
{
    return _sleepers ? _sleepers->AwakeCrystalsWithin(at, reach) : 0;
}

std::span<const Cell> CraftWorldView::Crystals() const
{
    // The span looks into the view's own list, which may move when a crystal is added or removed,
    // so it should be read at once and not kept.
    return _view ? std::span<const Cell>(_view->Cells.Of(Block::CrystalOre)) : std::span<const Cell>();
}

const AudioSource* CraftWorldView::HeartBeatLoop() const
{
    return _hearts ? _hearts->BeatLoop() : nullptr;
}

std::optional<float> CraftWorldView::HeartPhase() const
{
    const AudioSource* const loop = HeartBeatLoop();
    // A loop can only come from `_hearts`, so that pointer needs no check of its own here.
    return loop && loop->IsPlaying() ? std::optional(_hearts->Phase()) : std::nullopt;
}

}
