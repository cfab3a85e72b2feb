#pragma once

#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/EggRunner.h"
#include "games/quillnap/valley/EggValleyArt.h"
#include "games/quillnap/views/ViewStage.h"

namespace Zuvo::Games::Quillnap
{

/// The moment that a frame shows, as every view gets it.
struct Moment
{
    EggAgent* Me = nullptr;           ///< The player at this device; none before there is a body.
    const FarmNet* Farm = nullptr;    ///< Theirs; none before they have one.
    double Now = 0.0;                 ///< Server's clock: for what all players see alike.
    float Time = 0.0f;                ///< This device's clock, from when it entered the room: for what only has to move.
    float Delta = 0.0f;
    float Dark = 0.0f;                ///< 0 by day to 1 at night.
    EggSpace Space{};                 ///< That the camera looks at.
    ViewCone Eye;

    bool InValley() const { return Space == EggSpace::Main; }
    /// Whether a copy there is worth drawing: near enough, and on the screen.
    bool Sees(const Vec3& p, float metres, float size = 2.0f) const { return Eye.Near(p, metres) && Eye.Shows(p, size); }
    /// The player at this device, or the camera while there is none.
    Vec3 Viewer() const { return Me ? Me->Feet() : Eye.At; }
};

/// A sling's shot, to be drawn.
struct ShownShot
{
    Vec3 From{0.0f}, To{0.0f};
    bool Hit = false, Splashed = false;
    bool Cream = false;    ///< From the blaster.
    bool Flown = false;    ///< It was drawn when this player fired it: only its splash is new.
};

/// Shows one kind of thing that moves or changes: every frame anew from what the room's server tells. A view keeps no state of
/// the game, asks for nothing and changes nothing.
///
/// It joins by itself, from its own .cpp: `const bool Joined = EggViews::Join<KoiView>();`
class EggView
{
public:
    explicit EggView(ViewStage& stage) : Stage(stage), Room(stage.Room), Kit(stage.Kit) {}
    virtual ~EggView() = default;
    EggView(const EggView&) = delete;
    EggView& operator=(const EggView&) = delete;

    /// Before anybody draws: for views that move players' figures, in whose hands others place things.
    virtual void Pose(const Moment&) {}
    /// After the camera and all figures have their place in this frame.
    virtual void Draw(const Moment& now) = 0;
    /// Something has happened in the room. `now` is the last frame's moment.
    virtual void OnEvent(const EggEvent&, const Moment&) {}
    /// Once for each: this player's own at once, those of others when the room tells of them.
    virtual void OnShot(const ShownShot&, const Moment&) {}

protected:
    ViewStage& Stage;
    EggRunner& Room;
    EggArtKit& Kit;
};

}
