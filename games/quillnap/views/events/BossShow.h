#pragma once

#include "games/quillnap/session/StrikeMemory.h"
#include "games/quillnap/views/EggView.h"

namespace Zuvo::Games::Quillnap
{

class Creature;

/// The rift in one frame.
struct RiftMoment
{
    const RiftNet& Rift;
    const Moment& Now;
    const StrikeMemory& Strikes;
    Vec3 Centre{0.0f};
    bool Near = false;        ///< The arena is close enough to be seen.
    bool Known = false;       ///< This rift was seen before: what changes now has just happened.
    bool Turned = false;      ///< Its stage has changed since the last frame.
    float ClosingAt = -1;     ///< By this device's clock, since when it is won or lost; negative before.

    RiftStage Stage() const { return Rift.StageKind(); }
    float Time() const { return Now.Time; }
    /// Seconds on the server's clock, 0 before that moment.
    float Since(double moment) const { return std::max(0.0f, static_cast<float>(Now.Now - moment)); }
    float Risen() const { return Stage() == RiftStage::Rising ? Clamp01(Since(Rift.RisesAt) / static_cast<float>(Logic::RiftSchedule::RiseSeconds)) : 1; }
};

/// What both bosses have in common on screen: they turn toward their quarry, and what is shot off them falls and lies there.
class BossShow
{
public:
    explicit BossShow(ViewStage& stage) : Stage(stage), Kit(stage.Kit) {}
    virtual ~BossShow() = default;

    /// Another rift has begun.
    virtual void Begin(const RiftNet& rift);
    virtual void Draw(const RiftMoment& rift) = 0;
    virtual void Hide() = 0;

protected:
    static constexpr float Range = 270;    ///< Metres, for what it throws around.

    /// Something that came off, from where it hung to where it comes to rest.
    struct Fallen
    {
        Vec3 From{0.0f}, RestAt{0.0f};
        Quat FromTurn = NoRotation, RestTurn = NoRotation;
        float Start = 0;
        bool On = false, Landed = false;
    };
    /// A part of the boss that comes off whole.
    struct Piece
    {
        InstanceSet* Model;
        float DustHeight;    ///< Where it raises dust when it lands.
        Fallen Fall;
    };
    std::vector<Piece> Pieces;

    /// The pieces that are off, by bit. Tells `Break` about parts that were shot off just now.
    uint32_t FollowParts(const RiftMoment& rift, const Creature& boss, bool shown);
    void DrawFallen(const RiftMoment& rift);
    /// Degrees; `rate` a second.
    float Face(const RiftMoment& rift, bool shown, float rate);

    /// The number of the piece that a part is, or -1.
    virtual int PieceOf(int part) const = 0;
    virtual Mat4 PlaceOf(int piece) const = 0;
    /// Where it hangs on a boss that stands still.
    virtual Vec3 HangsAt(int piece) const = 0;
    /// Sets `RestAt` and `RestTurn` for a piece that comes off at `From`.
    virtual void Settle(int piece, Fallen& fall) const = 0;
    virtual void Break(int part, const Vec3& at) = 0;

    ViewStage& Stage;
    EggArtKit& Kit;

private:
    void ComeOff(int piece, const Vec3& from, const Quat& turn, float start, bool landed);

    std::array<uint8_t, RiftNet::PartCount> _hp{};    // in the last frame
    std::optional<float> _yaw;
};

std::unique_ptr<BossShow> MakeOverlordShow(ViewStage& stage);
std::unique_ptr<BossShow> MakeMechShow(ViewStage& stage);

}
