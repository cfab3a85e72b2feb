/*
 * Derives the train's sounds from the room's elapsed time and the timetable, without any events.
 * Listen places the chugging loop at the chimney and shapes it by the train's speed, then walks
 * through a table of bells, whistles and brakes as their moments pass. The round and the next
 * table entry are remembered between frames, so a cue is dealt with once a round.
 */
#include "games/quillnap/logic/events/PhantomExpress.h"
#include "games/quillnap/sounds/EggSounds.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float ChugCarries = 120, WhistleCarries = 400, BellCarries = 110, BrakesCarry = 120;    // metres
constexpr float ChimneyBack = 4.8f, ChimneyHeight = 3.2f;
// The train.brakes recipe has its final thump 2.1 s after its start, so starting it this much
// early puts the thump at the moment of arrival.
constexpr double BrakeLead = 2.1, CueLate = 0.6;                                                  // seconds
constexpr float FastestLap = 35;                                                                  // seconds for the whole track

struct TrainCue
{
    double Into;    ///< Seconds into a round.
    enum { Bell, Whistle, Brakes } What;
    int Station = -1;
};
// Must stay sorted by Into, since FollowTimetable stops at the first entry that isn't due. Station
// is read for bells only.
constexpr TrainCue Cues[] = {
    {0, TrainCue::Bell, TrainRules::DimensionStation},
    {TrainSchedule::OutAt, TrainCue::Whistle},
    {TrainSchedule::HollowAt - BrakeLead, TrainCue::Brakes},
    {TrainSchedule::HollowAt, TrainCue::Bell, TrainRules::HollowStation},
    {TrainSchedule::BackAt, TrainCue::Whistle},
    {TrainSchedule::HomeAt - BrakeLead, TrainCue::Brakes},
};

/// The phantom express, by its timetable.
class TrainSounds final : public EggSound
{
public:
    using EggSound::EggSound;

    void Listen(const Hearing& now) override
    {
        const bool rides = now.Me && now.Me->OnTrain();
        // Returning here also leaves the timetable unread; on coming back, FollowTimetable catches
        // up and skips what is too old.
        if (!Room.HasBegun() || (!rides && Spaces::Of(now.Ears) == EggSpace::Main))
            return _chug.Fade();
        const double t = Room.TrainElapsed();
        const Vec3 chimney = ExpressTrack::PointAt(std::max(0.0f, TrainSchedule::TrackAt(t) - ChimneyBack)) + Up * ChimneyHeight;
        const TrainStage stage = TrainSchedule::StageAt(t);
        const bool moves = stage == TrainStage::Out || stage == TrainStage::Back;
        // Track covered in 0.1 s around now, without its sign so that both directions count.
        // Divided by 0.1 and by the fastest speed it gives 0 to 1: at half speed the volume is 0.1
        // * 0.65 = 0.065 and the pitch 0.86.
        const float metres = std::abs(TrainSchedule::TrackAt(t + 0.05) - TrainSchedule::TrackAt(t - 0.05));
        const float speed = Clamp01(metres / 0.1f / (ExpressTrack::Length / FastestLap));
        const bool heard = moves && (rides || glm::distance(chimney, now.Ears) < ChugCarries);
        _chug.Play(chimney, heard ? 0.1f * (0.3f + 0.7f * speed) : 0, 0.62f + 0.48f * speed);
        FollowTimetable(t, rides, chimney);
    }
    void Quiet() override { _chug.Fade(); }

private:
    /// Whoever comes in the middle of a round doesn't hear its beginning.
    void FollowTimetable(double t, bool rides, const Vec3& chimney)
    {
        const double into = TrainSchedule::Into(t);
        if (into < 0)
            return;
        if (std::exchange(_round, TrainSchedule::Round(t)) != TrainSchedule::Round(t))
            _next = 0;
        // Entries more than 0.6 s old are passed over in silence but still counted, so joining
        // late doesn't set off all earlier cues together.
        for (; _next < std::size(Cues) && into >= Cues[_next].Into; ++_next)
            if (into - Cues[_next].Into <= CueLate)
                Sound(Cues[_next], rides, chimney, TrainSchedule::PositionAt(t) + Up * 1.2f);
    }

    void Sound(const TrainCue& cue, bool rides, const Vec3& chimney, const Vec3& wheels)
    {
        if (cue.What == TrainCue::Bell)
        {
            const Vec3 door = TrainRules::DoorOf(cue.Station) + Up * 2.4f;
            // Near pulls the bell to 6 m, so the distance has to be put into the volume: 0.65 *
            // 0.5 = 0.325 at 55 m, and never below 0.65 * 0.35.
            if (Out.Distance(door) < BellCarries)
                Out.Near(door, {"train.bell", 0.65f * std::clamp(1 - Out.Distance(door) / BellCarries, 0.35f, 1.0f)});
            return;
        }
        const bool whistle = cue.What == TrainCue::Whistle;
        const std::string_view id = whistle ? "train.whistle" : "train.brakes";
        if (rides)
            return Out.Play({id, whistle ? 0.7f : 0.6f});
        const Vec3& at = whistle ? chimney : wheels;
        const float metres = glm::distance(at, Out.Ears()), range = whistle ? WhistleCarries : BrakesCarry;
        // A whistle 200 m away comes from 10 m in its direction at 0.8 * 0.5 = 0.4. The floor of
        // 0.3 keeps it audible up to the end of its range.
        if (metres <= range)
            Out.At(Out.Pulled(at, metres < 60 ? Speaker::Close : Speaker::Far),
                   {id, (whistle ? 0.8f : 0.65f) * std::clamp(1 - metres / range, 0.3f, 1.0f)});
    }

    Loop _chug{Home, {"train.chug", 6, 120, 0.6f}};
    int _round = -1;
    size_t _next = 0;
};

const bool Joined = EggSounds::Join<TrainSounds>();

}

}
