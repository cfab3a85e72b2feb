/*
 * Shows two separate states of the lute: the one that lies in the valley while the player's Farm
 * has no Lute yet, and short performances of tunes. The first is read afresh from Farm in Draw. A
 * performance starts with a LutePlayed event, is kept as a Tune, and is replayed from nothing but
 * its age until Draw drops it.
 */
#include "games/quillnap/session/ThiefBody.h"
#include "games/quillnap/views/EggViews.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using namespace SparkColours;

constexpr float Range = 55, GlintRange = 12;
// A tune has to outlast its notes: note 9 starts at 0.22 * 9 = 1.98 s and lives for 1.4 s, so it
// ends at 3.38 s, before the tune is dropped at 4.1 s.
constexpr float HeldSeconds = 2.6f, TuneSeconds = 4.1f, NoteSeconds = 1.4f, NoteEvery = 0.22f;
constexpr int Notes = 10;
constexpr size_t MostTunes = 4;

/// The lute on its root, until this player has it; and everybody's tunes, which put guardians to sleep.
class LuteView final : public EggView
{
public:
    using EggView::EggView;

    void Draw(const Moment& now) override
    {
        if (now.Farm && !now.Farm->Lute && now.InValley() && now.Sees(_spot, Range))
            OnItsRoot(now);
        std::erase_if(_tunes, [&](const Tune& tune) { return now.Time - tune.Start > TuneSeconds; });
        for (const Tune& tune : _tunes)
            Play(tune, now);
    }

    void OnEvent(const EggEvent& e, const Moment& now) override
    {
        if (e.Kind == EggEventKind::LuteFound)
            Stage.Bursts.Throw(_spot + Up * 0.4f, {{Mint, 18, 2.4f, 1.1f, 0.12f, -0.5f}, {Candle, 10, 2, 1, 0.1f, -0.5f}});
        if (e.Kind != EggEventKind::LutePlayed)
            return;
        // Tunes are appended as they are played, so the front one is the oldest and gives way to a
        // fifth.
        if (_tunes.size() == MostTunes)
            _tunes.erase(_tunes.begin());
        _tunes.push_back({e.Who(), e.Point(), now.Time});
    }

private:
    struct Tune
    {
        uint64_t Player;
        Vec3 At;
        float Start;
    };

    void OnItsRoot(const Moment& now)
    {
        const Quat turn = Euler(0, _spot.x < 0 ? 115 : 65, 4);
        _lute.Add(_spot + Up * 0.02f, turn, One);
        // The glint has full strength within 8 m and fades to nothing at 12 m. It shows for the
        // first 14% of every 2.1 s, about 0.3 s, and the sine below lets it swell and die within
        // that time.
        const float near = Clamp01((GlintRange - glm::distance(now.Viewer(), _spot)) / 4), glint = Wrap(now.Time / 2.1f, 1) / 0.14f;
        if (near > 0 && glint < 1)
            _glows.Add(_spot + turn * Vec3(0, 0.2f, 0.4f), now.Eye.Turn, Vec3(0.55f * near * std::sin(Pi * glint)));
    }

    void Play(const Tune& tune, const Moment& now)
    {
        // Looked up in each frame because the player may be gone by now. The notes then rise from
        // the point where the tune was played, and no lute is held.
        const EggAgent* player = EggAgent::ById(tune.Player);
        const Vec3 feet = player ? player->Feet() : tune.At;
        const float age = now.Time - tune.Start;
        if (player && age < HeldSeconds)
        {
            const Quat facing = ThiefBody::Facing(*player);
            _lute.Add(feet + Up + facing * Vec3(0.18f, 0, 0.3f), facing * Euler(0, 0, -120 + 4 * std::sin(18 * age)) * Euler(90, 0, 0), One);
        }
        for (int i = 0; i < Notes; ++i)
        {
            // Note i waits 0.22 * i seconds. At age 1 s, note 2 stands at (1 - 0.44) / 1.4 = 0.4
            // and is in the air, while note 5 is still below 0 and hidden.
            const float part = (age - NoteEvery * i) / NoteSeconds;
            if (part > 0 && part < 1)
                _notes[i % 2]->Add(feet + EggModels::Around(2.4f * i, 7 * part + 0.6f, 1.6f + 1.4f * std::sin(Pi * part)),
                                   now.Eye.Turn * Euler(0, 0, 15 * std::sin(8 * part + i)), Vec3(1.1f * std::sin(Pi * part)));
        }
    }

    const Vec3 _spot = ValleyLayout::Current().LuteSpot;
    std::vector<Tune> _tunes;    // oldest first
    InstanceSet& _lute = Stage.Set(Kit.LuteMesh());
    std::array<InstanceSet*, 2> _notes{&Stage.Set(Kit.NoteMesh(5)), &Stage.Set(Kit.NoteMesh(6))};
    InstanceBatch& _glows = Stage.Glows(Kit.WispGlow);
};

const bool Joined = EggViews::Join<LuteView>();

}

}
