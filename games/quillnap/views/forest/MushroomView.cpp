/*
 * Lights the mushrooms of the ring and lets notes rise from them, driven by two sources. Draw asks
 * the player's melody which mushroom sounds now, while OnEvent records the times of steps,
 * finished rounds and the win. Both write to the same few time stamps, and IsLit and Show work out
 * the whole picture from how long ago those were, so no animation has to be stepped or stopped.
 */
#include "games/quillnap/views/EggViews.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float Range = 90;
constexpr int Count = ForestModels::RingMushrooms;
constexpr float FlashSeconds = 0.55f, NoteSeconds = 1.2f;
constexpr float WaveSeconds = 1.2f, ChaseSeconds = 3, ChaseNotes = 3.2f;    // after a round, and after the game is won
constexpr float Lag = 0.12f;                                                // from one mushroom to the next
constexpr float Cap = 0.9f;                                                 // metres up

/// The ring of five mushrooms that plays a melody for this player to repeat.
class MushroomView final : public EggView
{
public:
    explicit MushroomView(ViewStage& stage) : EggView(stage)
    {
        // Far enough in the past that neither the flash (0.55 s) nor the note (1.2 s) runs when
        // the view starts at time 0. The stamps for the wave and the win start at -10 for the same
        // reason.
        _flashedAt.fill(-10);
        for (int i = 0; i < Count; ++i)
        {
            _lit[i] = &Stage.Set(Kit.MushroomLitMesh(i));
            _notes[i] = &Stage.Set(Kit.NoteMesh(i));
        }
    }

    void Draw(const Moment& now) override
    {
        const int played = now.Me && now.Me->Mushroom->Showing() ? now.Me->Mushroom->LitAt(now.Now) : -1;
        // The stamp is set only when the melody moves to another mushroom; setting it in every
        // frame would hold the note at its start. The same mushroom twice in a row gives a second
        // note only if a frame between them saw -1 or another index.
        if (played >= 0 && played != _played)
            _flashedAt[played] = now.Time;
        _played = played;
        if (now.InValley() && now.Sees(ValleyLayout::Current().MushroomRingSpot, Range, 6))
            for (int i = 0; i < Count; ++i)
                Show(i, now);
    }

    void OnEvent(const EggEvent& e, const Moment& now) override
    {
        switch (e.Kind)
        {
        case EggEventKind::MushroomStep:
            // The index comes from the event and is used on a fixed array, so a value outside the
            // ring is dropped.
            if (e.Which() >= 0 && e.Which() < Count)
                _flashedAt[e.Which()] = now.Time;
            break;
        case EggEventKind::MushroomRound: _wavedAt = now.Time; break;
        case EggEventKind::MushroomMistake:
            for (int i = 0; i < Count; ++i)
                Stage.Bursts.Throw(MushroomNet::MushroomAt(i) + Up * Cap, {Grain::Dust, 4, 1.2f, 0.9f, 0.25f, 0.5f});
            break;
        case EggEventKind::MushroomWon:
            _wonAt = now.Time;
            Stage.Bursts.Throw(ValleyLayout::Current().MushroomRingSpot + Up * 1.4f, {SparkColours::Candle, 30, 4, 1.8f, 0.15f, -1}, Range);
            break;
        default: break;
        }
    }

private:
    bool IsLit(int i, float t) const
    {
        // The wave reaches mushroom i after 0.12 * i seconds and lights it for 0.18 s to either
        // side: mushroom 4 glows from 0.30 to 0.66 s. In the chase after a win, a mushroom is lit
        // for 0.3 s of each second, again 0.12 s after the one before it.
        const float wave = t - _wavedAt, won = t - _wonAt;
        return i == _played || t - _flashedAt[i] < FlashSeconds || (wave < WaveSeconds && std::abs(wave - Lag * i) < 0.18f) ||
               (won < ChaseSeconds && Wrap(won - Lag * i, 1) < 0.3f);
    }

    void Show(int i, const Moment& now)
    {
        const float t = now.Time, won = t - _wonAt;
        const Vec3 at = MushroomNet::MushroomAt(i);
        if (IsLit(i, t))
        {
            _lit[i]->Add(at, Euler(0, 72.0f * i, 0), Vec3(1 + 0.04f * std::sin(12 * t)));
            _glows.Add(at + Up * Cap, now.Eye.Turn, Vec3(2.2f));
        }
        // After a win the notes loop, a fifth of a cycle apart, and hide any single note.
        // Otherwise one note rises once from the last flash and has shrunk to nothing when rise
        // reaches 1.
        const float rise = won < ChaseNotes ? Wrap(0.7f * won + 0.2f * i, 1) : (t - _flashedAt[i]) / NoteSeconds;
        if (rise < 1)
            _notes[i]->Add(at + Vec3(0.3f * std::sin(6 * rise + i), 1.1f + 1.6f * rise, 0), now.Eye.Turn * Euler(0, 0, 12 * std::sin(9 * rise)),
                           Vec3(0.9f * (1 - rise)));
    }

    int _played = -1;    // by the melody, in the last frame
    std::array<float, Count> _flashedAt;
    float _wavedAt = -10.0f, _wonAt = -10.0f;
    std::array<InstanceSet*, Count> _lit, _notes;
    InstanceBatch& _glows = Stage.Glows(Kit.WispGlow);
};

const bool Joined = EggViews::Join<MushroomView>();

}

}
