/*
 * Runs everything that a client draws of the room. LateUpdate waits for the room to arrive, then
 * Begin builds the valley, the stage and one view for each registered maker. From then on each
 * frame takes the main camera, fills `_now`, lets the views pose and draw, and flushes the stage.
 * Room events and the player's own shots arrive through subscriptions and are passed to the views
 * with `_now` as it stands.
 */
#include "games/quillnap/views/EggViews.h"

#include "engine/world/World.h"
#include "games/quillnap/logic/events/EggClock.h"
#include "games/quillnap/session/LocalShots.h"
#include "games/quillnap/session/ThiefBody.h"
#include "platform/scenery/Build.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float BloomFadeSeconds = 2.5f;
constexpr Vec3 WithoutCamera{0, 3, -5};    // from the player's feet

// Registers during static initialisation. The component goes onto the runner's own object because
// LateUpdate looks for the runner there.
const bool Joined = Scenes::Extend(std::string(EggRunner::Scene), [](World& world)
{
    if (!Build::Headless())
        world.FindFirst<EggRunner>()->Owner().Add<EggViews>();
});

/// Without an arm that swings, jam would come out of thin air.
void SwingArm(const EggAgent* shooter)
{
    // Shooter, body and figure may each be missing; then nothing swings.
    if (AvatarAnimator* figure = shooter && shooter->Player() ? shooter->Player()->Animator() : nullptr)
        figure->PlayStrike();
}

/// None when there is nothing left to draw.
std::optional<ShownShot> ShotOf(const EggEvent& e, const EggRunner& room)
{
    // This player's own shot at a part was drawn when fired, so the answer adds a splash or
    // nothing. With a negative Part it was not drawn then, and goes on below like anybody else's.
    const std::optional<LocalShot> own = LocalShots::Answered(room.ClientEventCount);
    if (own && own->Part >= 0)
        return e.Splashed() ? std::optional(ShownShot{.To = own->To, .Hit = true, .Splashed = true, .Flown = true}) : std::nullopt;
    // The fallback: the part's height for a hit, just above the ground for a miss. A hit takes the
    // target's present point instead if there is one.
    Vec3 to = e.Point() + Up * (e.Hit() ? room.Rift->PartHeightOf(e.Target()) : 0.05f);
    if (e.Hit())
        to = room.SlingTargetPoint(e.Target(), room.ServerNow()).value_or(to);
    const EggAgent* shooter = EggAgent::ById(e.Who());
    // With no shooter to be found, the shot comes from two metres above its target.
    return ShownShot{.From = shooter ? ThiefBody::Hand(*shooter) : to + Up * 2.0f, .To = to, .Hit = e.Hit(), .Splashed = e.Splashed()};
}

}

std::vector<EggViews::Maker>& EggViews::Makers()
{
    // Views join from static initialisers in several .cpp files, whose order is not fixed. A local
    // static exists from the first call on, whoever makes it.
    static std::vector<Maker> makers;
    return makers;
}

void EggViews::Begin(EggRunner& room)
{
    _room = &room;
    _startedAt = Clock::Time();
    Object& root = Owner().AddChild("EggViews");
    root.SetPose(Zero, NoRotation);
    _art = &EggValleyArt::Build(root);
    _stage = std::make_unique<ViewStage>(*_room, root, *_art);
    for (const Maker& make : Makers())
        _views.push_back(make(*_stage));
    // Subscribed after the views are made, so that nothing reaches a half-built list.
    _events = _room->ClientEvent.Subscribe([this](const EggEvent& e) { OnEvent(e); });
    _shots = LocalShots::Fired.Subscribe([this](const LocalShot& shot)
    {
        // The arm swings for every shot, but the views hear at once only of those at a part. The
        // others wait for the room's event and ShotOf.
        SwingArm(EggAgent::Local());
        if (shot.Part >= 0)
            for (const auto& view : _views)
                view->OnShot({.From = shot.From, .To = shot.To, .Hit = true, .Cream = _now.Farm && _now.Farm->Blaster}, _now);
    });
}

void EggViews::OnEvent(const EggEvent& e)
{
    const std::optional<ShownShot> shot = e.Kind == EggEventKind::SlingShot ? ShotOf(e, *_room) : std::nullopt;
    // The player's own arm has swung already when firing. Other kinds of event give no shooter,
    // which SwingArm ignores.
    if (const EggAgent* shooter = e.Kind == EggEventKind::SlingShot ? EggAgent::ById(e.Who()) : nullptr; shooter != EggAgent::Local())
        SwingArm(shooter);
    for (const auto& view : _views)
    {
        view->OnEvent(e, _now);
        if (shot)
            view->OnShot(*shot, _now);
    }
}

void EggViews::LateUpdate()
{
    if (!_room)
    {
        EggRunner& room = *Owner().Get<EggRunner>();
        // Tried again each frame until the runner has spawned; on a server it never gets further.
        if (!room.IsSpawned() || room.IsServer())
            return;
        Begin(room);
    }
    // The order matters: ReadMoment needs the camera, and LightValley needs the Delta that
    // ReadMoment sets.
    TakeCamera();
    ReadMoment();
    LightValley();
    // Sprays are measured from this eye and dated with this time, so it comes before any view can
    // throw one.
    _stage->Bursts.LookFrom(_now.Eye, _now.Time);
    for (const auto& view : _views)
        view->Pose(_now);
    for (const auto& view : _views)
        view->Draw(_now);
    // After the views, so that what they threw in this frame shows in it, and before Flush, since
    // both still add copies to the stage.
    _stage->Bursts.Draw();
    _stage->Waves.Draw(_now.Time);
    _stage->Flush();
    Look();
}

void EggViews::Destroyed()
{
    // Subscriptions end before the views go, so no event reaches a dead one. The views refer to
    // the stage, so it goes last.
    GiveBackCamera();
    _events.Reset();
    _shots.Reset();
    _views.clear();
    _stage.reset();
}

void EggViews::TakeCamera()
{
    Camera* camera = Camera::Main();
    // Checked each frame, as the main camera can change. The old one gets its values back before
    // the new one's are kept.
    if (camera == _camera.Get())
        return;
    GiveBackCamera();
    _camera = camera ? Ref<Camera>(*camera) : Ref<Camera>();
    if (!camera)
        return;
    _cameraFar = camera->Far;
    _cameraBackground = camera->Background;
}

void EggViews::GiveBackCamera()
{
    if (!_camera)
        return;
    _camera->Far = _cameraFar;
    _camera->Background = _cameraBackground;
}

void EggViews::ReadMoment()
{
    EggAgent* me = EggAgent::Local();
    _now.Me = me;
    _now.Farm = me && me->PlotIndex() >= 0 ? &me->Farm.Value() : nullptr;
    _now.Now = _room->ServerNow();
    // Subtracted as doubles and only then narrowed, which keeps the small steps.
    _now.Time = static_cast<float>(Clock::Time() - _startedAt);
    _now.Delta = Clock::Delta();
    // Without a camera, Turn and the opening angles stay as they were; with no player either, so
    // does the eye's place.
    if (_camera)
    {
        _now.Eye.At = _camera->Owner().Position();
        _now.Eye.Turn = _camera->Owner().Rotation();
        _now.Eye.Open(_camera->FieldOfView, _camera->CurrentAspect());
    }
    else if (me)
        _now.Eye.At = me->Feet() + WithoutCamera;
    _now.Space = me ? me->SpaceHere() : Spaces::Of(_now.Eye.At);
}

void EggViews::LightValley()
{
    const double elapsed = _room->Elapsed();
    const float daylight = EggClock::Daylight(elapsed);
    _now.Dark = 1 - daylight;
    _art->SetDaylight(daylight, EggClock::LanternsLit(elapsed));
    // Moves in a straight line, so a full fade takes 2.5 seconds: a frame of 0.05 seconds adds
    // 0.02. Only the value handed to the art is eased.
    _bloom = MoveTowards(_bloom, _room->BloomOn() ? 1.0f : 0.0f, _now.Delta / BloomFadeSeconds);
    _art->Bloom = SmoothStep(0, 1, _bloom);
    _art->BloodMoon = _room->BloodMoonOn();
}

void EggViews::Look()
{
    if (_camera)
        _art->SetView(_now.Eye.Turn, _camera->FieldOfView, _camera->CurrentAspect());
    _art->UpdateCamera(_now.Eye.At, _now.Space);
    if (!_camera)
        return;
    // Overwrites what TakeCamera has kept for GiveBackCamera.
    _camera->Far = _art->FarClipNow();
    _camera->Background = _art->FogColor();
}

}
