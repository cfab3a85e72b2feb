/*
 * Moves a wisp between the spots of its trail, using the networked stage as the sole instruction.
 * Draw first lets Follow update the place, then sets the light and the glow from it, and at last
 * draws the trail. Whether the wisp is out is held in _stage: empty means hidden, and a change of
 * its value starts a flight. The motes live in a ring of their own, so they fade out in peace
 * after the wisp has gone.
 */
#include "engine/graphics/Light.h"
#include "games/quillnap/views/EggViews.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using namespace SparkColours;

constexpr float Range = 170, LightRange = 8, LightWithin = 70;    // metres
constexpr float MetresPerSecond = 22, ShortestFlight = 1.4f, LongestFlight = 4;
constexpr float TrailEvery = 0.05f, TrailEveryWaiting = 0.35f, MoteSeconds = 4;

/// The wisp that leads this player to the forest: waits at a spot of its trail, and flies on in a high arc once they have come.
class WispView final : public EggView
{
public:
    explicit WispView(ViewStage& stage) : EggView(stage), _light(stage.Root.AddChild("WispLight").Add<Light>())
    {
        _light.Tint = Color::Hex(0xBFFFE8);
        _light.Range = LightRange;
        // The light stays off until Draw finds the wisp out and within 70 m of the eye.
        _light.SetEnabled(false);
    }

    void Draw(const Moment& now) override
    {
        const WispNet wisp = now.Me ? now.Me->Wisp.Value() : WispNet{};
        if (wisp.Showing())
            Follow(wisp, now);
        else if (_stage)
        {
            // Clearing the stage makes this burst happen once, and makes the next appearance start
            // at its spot instead of flying there from the old place.
            Stage.Bursts.Throw(_at, {Mint, 18, 2.6f, 1.2f, 0.12f, 0.6f});
            _stage.reset();
        }
        const bool near = _stage && now.Eye.Near(_at, LightWithin);
        if (near != _light.IsEnabled())
            _light.SetEnabled(near);
        if (_stage && now.Sees(_at, Range))
            Glow(now);
        Trail(now.Time);
    }

    /// It bursts into light where it has led them.
    void OnEvent(const EggEvent& e, const Moment&) override
    {
        if (e.Kind == EggEventKind::ForestOpened)
            Stage.Bursts.Throw(e.Point() + Up * WispTrail::Height, {{Mint, 30, 4, 1.6f, 0.15f, 0.2f}, {Candle, 16, 3, 1.4f, 0.12f, 0.2f}}, Range);
    }

private:
    struct Mote
    {
        Vec3 At{0.0f};
        // Long past, so that slots not yet filled count as faded when the view starts.
        float Laid = -100.0f;
    };

    void Follow(const WispNet& wisp, const Moment& now)
    {
        const Vec3 spot = wisp.Spot() + Up * WispTrail::Height;
        const float t = now.Time;
        if (!_stage)
        {
            // A flight takes 4 s at most, so one that began 100 s ago is over and the wisp hovers
            // at once.
            _flightFrom = t - 100;
            _at = spot;
            Stage.Bursts.Throw(spot, {Mint, 16, 2.2f, 1, 0.11f, 0.4f});
        }
        else if (*_stage != wisp.Stage)
        {
            // Starts from where the wisp is now, not from the last spot, so a stage that changes
            // in mid-flight bends the path without a jump.
            _from = _at;
            _flightFrom = t;
            // At 22 m/s, 44 m take 2 s. Below about 31 m the flight still lasts 1.4 s, and beyond
            // 88 m it lasts 4 s, which makes the wisp faster.
            _flight = std::clamp(glm::distance(_from, spot) / MetresPerSecond, ShortestFlight, LongestFlight);
            Stage.Bursts.Throw(_from, {Mint, 12, 2.4f, 0.9f, 0.1f, 0.2f});
        }
        _stage = wisp.Stage;

        const float part = (t - _flightFrom) / _flight;
        if (part < 1)
        {
            // The arc adds 8% of the distance plus 1.5 m, up to 8 m: 44 m give about 5 m. Its sine
            // is zero at both ends, so the arc meets both places.
            const float way = SmoothStep(0, 1, part), height = std::min(0.08f * glm::distance(_from, spot) + 1.5f, 8.0f);
            _at = Zuvo::Lerp(_from, spot, way) + Up * (height * std::sin(Pi * way));
        }
        else
            _at = spot + EggModels::Around(0.9f * t, 0.25f, 0.18f * std::sin(1.7f * t));
        if (t >= _nextMote)
        {
            _nextMote = t + (part < 1 ? TrailEvery : TrailEveryWaiting);
            // Overwrites the oldest of 48 motes. In flight that is about 2.4 s of trail, less than
            // the 4 s a mote can live, so the tail's length is then set by the ring; while
            // waiting, motes fade out first.
            _trail[_mote++ % _trail.size()] = {_at + EggModels::Around(6 * t, part < 1 ? 0 : 0.15f), t};
        }
    }

    /// It throbs when its player is near.
    void Glow(const Moment& now)
    {
        // Full within 3 m, half at 9 m, zero from 15 m on.
        const float t = now.Time, near = Clamp01(1 - (glm::distance(now.Viewer(), _at) - 3) / 12);
        const float pulse = 1 + 0.12f * std::sin(3.1f * t) + 0.25f * near * std::sin(7 * t);
        _wisp.Add(_at, Euler(40 * t, 70 * t, 0), Vec3(pulse));
        _glows.Add(_at, now.Eye.Turn, Vec3(2.4f * pulse));
        _glows.Add(_at, now.Eye.Turn * Euler(0, 0, 30 * t), Vec3(1.1f * pulse));
        _light.Owner().SetPosition(_at);
        _light.Intensity = 1.3f + 0.3f * pulse + 0.6f * near;
    }

    void Trail(float t)
    {
        float sway = 0;
        for (const Mote& mote : _trail)
        {
            const float age = t - mote.Laid;
            // Advanced for faded motes as well, so that a slot keeps its phase and does not jump
            // when others expire.
            sway += 1.7f;
            if (age < MoteSeconds)
                _mint.Add(mote.At + Vec3(0.1f * std::sin(sway + age), -0.25f * age, 0.1f * std::cos(sway + age)),
                          Euler(45, 120 * age + 30 * sway, 45), Vec3(0.09f * (1 - age / MoteSeconds)));
        }
    }

    std::optional<int> _stage;    // of the trail, while it shows
    Vec3 _at{0.0f}, _from{0.0f};
    float _flightFrom = 0.0f, _flight = 1.0f, _nextMote = 0.0f;
    std::array<Mote, 48> _trail;
    size_t _mote = 0;
    Light& _light;
    InstanceSet& _wisp = Stage.Set(Kit.WispMesh());
    InstanceSet& _mint = Stage.Gems(Mint);
    InstanceBatch& _glows = Stage.Glows(Kit.WispGlow);
};

const bool Joined = EggViews::Join<WispView>();

}

}
