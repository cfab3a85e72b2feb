/*
 * Turns the raid into sound by two paths. Listen follows Room.Raid and Room.Drones frame by frame
 * for the pod's hum, the whining loops and the zaps, while OnEvent plays the single moments, such
 * as the warning or a fallen drone. Between frames a whine voice remembers which drone it follows,
 * and a slot per drone remembers the last zap it saw, so a loop doesn't jump about and a zap
 * sounds once. Quiet fades the loops and lets the drones go.
 */
#include "games/quillnap/sounds/EggSounds.h"
#include "games/quillnap/sounds/Voices.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using Kind = EggEventKind;

constexpr float WhiskCarries = 70, WhiskFarVolume = 0.55f;
constexpr float PodCarries = 75, PodFades = 20, PodComes = 3, PodLeaves = 3.5f;           // metres, then seconds
// Keeping reaches 5 m farther than taking, so a drone that hovers about 40 m away doesn't make its
// voice come and go.
constexpr float WhineCarries = 40, WhineKeeps = 45, WhineVolume = 0.07f;
constexpr float ZapCarries = 40;
constexpr double ZapLate = 0.5;

/// Dr Whisk and his drones: the three nearest whine, higher and higher until they strike.
class RaidSounds final : public EggSound
{
public:
    using EggSound::EggSound;

    void Listen(const Hearing& now) override
    {
        const RaidNet& raid = Room.Raid;
        if (raid.Active())
            _onAt = now.Time;
        // A new raid number wipes the zaps of the raid before. Fresh entries count as done, so
        // nothing sounds until a drone charges again.
        if (raid.Active() && std::exchange(_number, raid.Number) != raid.Number)
            _zaps = {};
        Pod(raid, now);
        // The cap keeps the index inside _zaps. While the raid isn't on, the count of 0 also makes
        // Whine release its voices.
        const int drones = raid.On() ? std::min(Room.Drones.Count(), DroneRules::Max) : 0;
        Whine(drones, now.Now);
        for (int i = 0; i < drones; ++i)
            Zap(Room.Drones[i], _zaps[i], now.Now);
    }

    void Quiet() override
    {
        _pod.Fade();
        for (Voice& voice : _voices)
        {
            voice.Drone = -1;
            voice.Sound.Fade();
        }
    }

    void OnEvent(const EggEvent& e, const Hearing& now) override
    {
        const bool mine = now.IsMe(e.Who());
        switch (e.Kind)
        {
        case Kind::RaidWarned:
            Out.Play({"raid.alarm", 0.62f, 1, 0, true});
            return Whisk({Voices::WhiskBabble(), 0.85f, 1, 1.3f});
        case Kind::RaidStarted:
            Out.Play({"raid.start", 0.75f, 1, 0, true});
            return Whisk({"whisk.cackle", 0.85f, 1, 0.45f});
        case Kind::RaidEnded:
            Out.Play({"raid.end", 0.7f});
            return Whisk({"whisk.huff", 0.8f, 1, 1});
        case Kind::DroneDown:
        {
            // An index outside the room's drones falls back to 4 m instead of reading past them.
            const float height = e.Drone() >= 0 && e.Drone() < Room.Drones.Count() ? Room.Drones[e.Drone()].Height() : 4;
            const Vec3 at = e.Point() + Up * height;
            if (!mine)
                return Out.Here(at, {"drone.down", 0.8f});
            Out.Near(at, {"drone.down", 0.95f});
            return Out.Play({"samples", 0.75f, 1, 0.65f});
        }
        case Kind::Zapped:
            return mine ? Out.Play({"drone.zapped", 0.85f}) : void();
        case Kind::DronePart:
            return mine ? Out.Play({"part.get", 0.8f, 1, 1.25f}) : void();
        default:
            return;
        }
    }

private:
    struct Voice
    {
        Loop Sound;
        float Pitch;
        int Drone = -1;    ///< That it follows.
    };
    struct ZapSeen
    {
        double At = 0;
        bool Done = true;
    };

    /// From his pod, or as if over a loudspeaker.
    void Whisk(Cue cue)
    {
        // The place is worked out now, not when a delayed line is due, so the line keeps it even
        // if the player moves meanwhile.
        if (glm::distance(RaidNet::WhiskAt(), Out.Ears()) <= WhiskCarries)
            return Out.At(Out.Pulled(RaidNet::WhiskAt(), Speaker::Far), cue);
        cue.Volume *= WhiskFarVolume;
        Out.Play(cue);
    }

    void Pod(const RaidNet& raid, const Hearing& now)
    {
        // Rises to 1 in the 3 s after the warning and falls to 0 in the 3.5 s after the raid was
        // last active. WarnedAt belongs to now.Now and _onAt to now.Time, so the two clocks
        // mustn't be swapped.
        const float here =
            raid.Active() ? Clamp01(static_cast<float>(now.Now - raid.WarnedAt) / PodComes) : 1 - Clamp01((now.Time - _onAt) / PodLeaves);
        // Full up to 55 m and silent from 75 m on: at 65 m it is (75 - 65) / 20 = 0.5.
        const float near = Clamp01((PodCarries - glm::distance(RaidNet::WhiskAt(), now.Ears)) / PodFades);
        _pod.Play(RaidNet::WhiskAt(), 0.14f * here * near, raid.Active() ? 1 : 1.3f - 0.3f * here);
    }

    /// A voice keeps its drone until that is gone or far away, and fades out before it takes another.
    void Whine(int drones, double now)
    {
        const auto metres = [&](int i) { return glm::distance(Room.Drones[i].PositionAt(now), Out.Ears()); };
        // The index is compared with the count before Room.Drones is read, because the list may
        // have become shorter since the last frame.
        for (Voice& voice : _voices)
            if (voice.Drone >= drones || (voice.Drone >= 0 && (Room.Drones[voice.Drone].Down() || metres(voice.Drone) > WhineKeeps)))
                voice.Drone = -1;
        for (Voice& voice : _voices)
        {
            if (voice.Drone < 0 && voice.Sound.Silent())
                voice.Drone = NearestFree(drones, metres);
            if (voice.Drone < 0)
            {
                voice.Sound.Fade();
                continue;
            }
            const DroneNet& drone = Room.Drones[voice.Drone];
            // 0 while ZapWarning seconds or more remain, 1 at the strike. The middle voice then
            // plays at volume 0.07 * 1.6 = 0.112 and pitch 1.45.
            const float charged = drone.Charging() ? Clamp01(1 - static_cast<float>((drone.ZapAt - now) / DroneRules::ZapWarning)) : 0;
            voice.Sound.Play(drone.PositionAt(now), WhineVolume * (1 + 0.6f * charged), voice.Pitch * (1 + 0.45f * charged));
        }
    }

    template <typename Metres>
    int NearestFree(int drones, const Metres& metresTo) const
    {
        float nearest = WhineCarries;
        int found = -1;
        for (int i = 0; i < drones; ++i)
            if (!Room.Drones[i].Down() && metresTo(i) < nearest && std::ranges::find(_voices, i, &Voice::Drone) == _voices.end())
            {
                nearest = metresTo(i);
                found = i;
            }
        return found;
    }

    // A ZapAt not seen before arms the entry, and the first frame at or after that moment fires
    // it. Once armed it goes off even if Charging() has turned false by then; only a drone that is
    // down cancels it.
    void Zap(const DroneNet& drone, ZapSeen& zap, double now)
    {
        if (drone.Down())
            zap.Done = true;
        else if (drone.Charging() && drone.ZapAt != zap.At)
            zap = {drone.ZapAt, false};
        if (zap.Done || now < zap.At)
            return;
        // Marked done before the checks for lateness and distance, so a zap that is skipped isn't
        // tried again in the next frame.
        zap.Done = true;
        Vec3 at = drone.PositionAt(zap.At);
        at.y /= 2;
        if (now - zap.At <= ZapLate && glm::distance(at, Out.Ears()) <= ZapCarries)
            Out.At(at, {"drone.zap", 0.8f, {0.94f, 1.06f}});
    }

    static constexpr Loop::Nature WhineNature{"drone.whine", 4, 40};
    Loop _pod{Home, {"whisk.pod", 8, 75, 0.6f}};
    std::array<Voice, 3> _voices{{{{Home, WhineNature}, 0.92f}, {{Home, WhineNature}, 1}, {{Home, WhineNature}, 1.08f}}};
    std::array<ZapSeen, DroneRules::Max> _zaps;
    int _number = -1;
    // The start value lies so far back that the pod is silent until a first raid: (0 + 100) / 3.5
    // is well above 1.
    float _onAt = -100;    // a raid was on last, by this device's clock
};

const bool Joined = EggSounds::Join<RaidSounds>();

}

}
