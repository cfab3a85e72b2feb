/*
 * Plays the sounds of the enchanted forest (brook, wisp, singing mushrooms) and of butterflies and
 * falling stars, through two classes that join EggSounds at start-up. Listen looks at the current
 * state each time and plays what has become due, while OnEvent answers single events and also
 * moves the timers that Listen goes by, so that a cue just played for an event isn't followed at
 * once by the same one. Pauses between cues are counted on now.Time; moments that belong to the
 * game, such as ShowAt and LandsAt, are compared with now.Now.
 */
#include "base/Random.h"
#include "games/quillnap/sounds/EggSounds.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

using Kind = EggEventKind;

// Metres
constexpr float BrookCarries = 28, BrookFades = 10;
constexpr float FlutterCarries = 10, StarCarries = 260, GlintCarries = 25, StreakHeight = 25;
constexpr float WispCarries = 90, WispPull = 7;
// Seconds
constexpr double StreakLate = 0.6, NoteLate = 0.3;
constexpr float WinIsFresh = 4;

constexpr std::string_view Notes[] = {"mushroom.0", "mushroom.1", "mushroom.2", "mushroom.3", "mushroom.4"};
// Sing picks a name by mushroom number, so a ring of another size must fail to compile here
// instead of reading past the names.
static_assert(std::size(Notes) == MushroomRing::Count);

float Between(float low, float high) { return Random::Shared().Range(low, high); }

/// The enchanted forest: its brook, the wisp that leads there, mushrooms that sing.
class ForestSounds final : public EggSound
{
public:
    using EggSound::EggSound;

    void Listen(const Hearing& now) override
    {
        // The brook needs only the ears and goes on without a player; the wisp and the mushrooms
        // are read from the player's own state, hence the check in between.
        Brook(now.Ears);
        if (!now.Me)
            return;
        Wisp(now.Me->Wisp.Value(), now.Time);
        Melody(now.Me->Mushroom.Value(), now.Now);
    }
    void Quiet() override { _brook.Fade(); }

    void OnEvent(const EggEvent& e, const Hearing& now) override
    {
        // Wisp and mushrooms belong to one player each, so events of the others stay silent here.
        if (!now.IsMe(e.Who()))
            return;
        switch (e.Kind)
        {
        case Kind::WispSeen:
            Out.Near(e.Point() + Up * 1.6f, {"wisp.call", 0.9f});
            // Moves the next call in Wisp() 4.5 to 6.5 seconds away, or it could fall on top of
            // this one.
            _wispAt = now.Time + Between(4.5f, 6.5f);
            return;
        case Kind::WispMoved:
            Out.Play({"wisp.away", 0.75f});
            _wispAt = now.Time + 2.6f;
            return;
        case Kind::WispBack:
            Out.Near(e.Point() + Up * 1.6f, {"wisp.back", 0.7f});
            _wispAt = now.Time + 2.6f;
            return;
        case Kind::MushroomStarted:
            return Out.Near(e.Point() + Up * 0.5f, {"mushroom.wake", 0.7f});
        case Kind::MushroomStep:
            return Sing(e.Which(), 0.85f);
        case Kind::MushroomRound:
            return Out.Play({"mushroom.round", 0.75f, 1, 0.35f});
        case Kind::MushroomMistake:
            return Out.Play({"mushroom.wrong", 0.75f});
        case Kind::MushroomWon:
            _wonAt = now.Time;
            return Out.Play({"mushroom.won", 0.9f, 1, 0.35f, true});
        case Kind::SecretEgg:
            // An egg at 102 after a win at 100 gives 2, which is below 4, and takes 2.2; one at
            // 105 takes 0.2. _wonAt starts at -100 so that an egg early in the game doesn't count
            // as following a win.
            return Out.Play({"secret.egg", 0.85f, 1, now.Time - _wonAt < WinIsFresh ? 2.2f : 0.2f, true});
        default:
            return;
        }
    }

private:
    void Brook(const Vec3& ears)
    {
        // More than 28 metres short of the forest the search along the brook is skipped, and the
        // loop fades out where it last was.
        if (ears.z < ValleyLayout::Biomes[ValleyLayout::ForestBiome].Near - BrookCarries)
            return _brook.Fade();
        Vec3 nearest(0.0f);
        float metres = BrookCarries;
        for (size_t i = 1; i < ValleyLayout::Brook.size(); ++i)
        {
            const Vec3 from = ValleyLayout::Brook[i - 1], way = ValleyLayout::Brook[i] - from;
            // How far along this stretch the point nearest to the ears lies, seen from above: 0 is
            // its start, 1 its end. For a stretch 10 metres along x and ears 4 metres along it
            // that is 40 / 100 = 0.4. The lower bound keeps two equal points from dividing by
            // zero.
            const float along = Clamp01(((ears.x - from.x) * way.x + (ears.z - from.z) * way.z) / std::max(way.x * way.x + way.z * way.z, 1e-4f));
            const Vec3 at = from + way * along;
            if (Out.Distance(at) < metres)
            {
                metres = Out.Distance(at);
                nearest = at;
            }
        }
        // Full 0.12 up to 18 metres, 0.06 at 23, nothing from 28 on. If no stretch was near
        // enough, `nearest` is still the origin, which does no harm: Loop::Play keeps its old
        // place when the volume is 0.
        _brook.Play(nearest + Up * 0.2f, 0.12f * Clamp01((BrookCarries - metres) / BrookFades));
    }

    void Wisp(const WispNet& wisp, float time)
    {
        if (!wisp.Showing())
        {
            // Zero means that no call is planned, so a wisp that shows itself again first calls
            // after 1.5 seconds.
            _wispAt = 0;
            return;
        }
        if (_wispAt <= 0)
            _wispAt = time + 1.5f;
        if (time < _wispAt)
            return;
        // The timer restarts before the distance is checked, so a player who comes into range may
        // still wait for the next turn.
        _wispAt = time + Between(4.5f, 6.5f);
        const Vec3 at = wisp.Spot() + Up * 1.6f;
        // Volume follows the true distance, not the pulled place: full up to 64 metres, then
        // falling to 0.35 of it at 90.
        if (const float metres = Out.Distance(at); metres <= WispCarries)
            Out.At(Out.Pulled(at, WispPull), {"wisp.call", 0.9f * Clamp01((WispCarries - metres) / 40 + 0.35f)});
    }

    void Sing(int mushroom, float volume)
    {
        if (mushroom >= 0 && mushroom < MushroomRing::Count)
            Out.Near(MushroomNet::MushroomAt(mushroom) + Up * 0.4f, {Notes[mushroom], volume});
    }

    /// Each note once, while its mushroom is lit.
    void Melody(const MushroomNet& game, double now)
    {
        // A show that ended or has a new start time begins again before the first note; without
        // this a second round would stay silent up to the note reached in the last one.
        if (!game.Showing() || game.ShowAt != _showAt)
            _note = -1;
        _showAt = game.ShowAt;
        // Floor matters before the start: half a step early gives -1, which isn't above _note, so
        // nothing sounds. A plain cast would cut -0.5 to 0 and sing the first note too soon.
        const int note = static_cast<int>(std::floor((now - game.ShowAt) / MushroomRing::ShowStep));
        if (!game.Showing() || note <= _note || note >= game.Length())
            return;
        // Marked as sung even when it turns out too late below, so that after a hitch old notes
        // are dropped and not made up for.
        _note = note;
        if (now - (game.ShowAt + note * MushroomRing::ShowStep) <= NoteLate)
            Sing(game.SequenceAt(note), 0.8f);
    }

    Loop _brook{Home, {"brook.flow", 4, 32}};
    float _wispAt = 0, _wonAt = -100;
    double _showAt = -1;
    int _note = -1;
};

/// Butterflies, and stars that fall and lie there.
class SkySounds final : public EggSound
{
public:
    using EggSound::EggSound;

    void Listen(const Hearing& now) override
    {
        if (Room.ButterfliesOn() && now.Time >= _flutterAt)
            Flutter(now);
        // The timers exist for four stars; further ones in the room would have no sound.
        for (int i = 0; i < std::min<int>(Room.Stars.Count(), _stars.size()); ++i)
            Follow(Room.Stars[i], _stars[i], now);
    }

    void OnEvent(const EggEvent& e, const Hearing& now) override
    {
        if (e.Kind == Kind::ButterfliesStarted)
            _flutterAt = now.Time + 3;
        else if (e.Kind == Kind::StarsComing && e.Count() >= 1)
            Out.Play({"star.twinkle", 0.45f});
        else if (e.Kind == Kind::StarLanded)
        {
            const Vec3 at = e.Point() + Up * 0.5f;
            const float metres = Out.Distance(at);
            // Near landings sound where they are. Farther ones are pulled closer and made quieter
            // by their true distance: at 130 metres 0.9 * 0.5 = 0.45, and never below 0.9 * 0.35.
            if (metres <= Speaker::Carries)
                Out.At(at, {"star.land", 0.9f});
            else if (metres <= StarCarries)
                Out.At(Out.Pulled(at, Speaker::Far), {"star.land", 0.9f * std::clamp(1 - metres / StarCarries, 0.35f, 1.0f)});
        }
    }

private:
    struct Star
    {
        double Heard = 0;    ///< The landing time of the fall that was heard.
        float GlintAt = 0;
    };

    void Flutter(const Hearing& now)
    {
        // Starts at the limit and shrinks with each closer butterfly, so if it is unchanged after
        // the loop, none was in range.
        float metres = FlutterCarries;
        Vec3 nearest(0.0f);
        for (int i = 0; i < Room.Butterflies.Count(); ++i)
            if (const Vec3 at = Room.ButterflyAt(i, now.Now); Room.Butterflies[i].Here() && glm::distance(at, now.Ears) < metres)
            {
                metres = glm::distance(at, now.Ears);
                nearest = at;
            }
        const bool near = metres < FlutterCarries;
        // With none near, look again after half a second, which spares going through all of them
        // each time.
        _flutterAt = now.Time + (near ? Between(1.3f, 2.4f) : 0.5f);
        if (near)
            Out.At(nearest, {"butterfly.flutter", 0.6f * (1 - 0.5f * metres / FlutterCarries), {0.9f, 1.15f}});
    }

    void Follow(const StarNet& net, Star& star, const Hearing& now)
    {
        const StarState state = net.StateAt(now.Now);
        const float metres = Out.Distance(net.Position());
        if (state == StarState::Lying && now.Time >= star.GlintAt)
        {
            star.GlintAt = now.Time + Between(1.6f, 2.4f);
            if (metres < GlintCarries)
                Out.At(net.Position() + Up * 0.4f, {"star.twinkle", 0.6f * (1 - 0.6f * metres / GlintCarries), {0.96f, 1.06f}});
        }
        // The order counts. The exchange runs only while the star falls and notes this landing
        // time at once, so a fall that is too late or too far is used up as well and can't start
        // in the middle of its streak.
        if (state != StarState::Falling || std::exchange(star.Heard, net.LandsAt) == net.LandsAt || now.Now - net.FallsAt() > StreakLate ||
            metres > StarCarries)
            return;
        Out.At(Out.Pulled(net.Position() + Up * StreakHeight, metres < 60 ? Speaker::Close : Speaker::Far),
               {"star.fall", 0.8f * std::clamp(1 - metres / StarCarries, 0.4f, 1.0f)});
    }

    std::array<Star, 4> _stars;
    float _flutterAt = 0;
};

// Set at start-up for the sake of the calls; the second class joins only if the first call
// returned true.
const bool Joined = EggSounds::Join<ForestSounds>() && EggSounds::Join<SkySounds>();

}

}
