/*
 * Sounds that lead the player to things: the laboratory's bubbling, the shrine's hum, glints of
 * lost parts, crunching crates and the clanks of the vault. Listen sets both loops by distance,
 * then goes through parts and crates if there is a farm to ask, and the vault last, which depends
 * on the local controls alone. Parts, crates and vault each remember what has sounded, so that
 * calling Listen every frame doesn't repeat it.
 */
#include "base/Random.h"
#include "games/quillnap/controls/EggLocalControls.h"
#include "games/quillnap/sounds/EggSounds.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr float LabCarries = 22, ShrineCarries = 12;                                           // metres
constexpr float GlintEvery = 1.7f;                                                             // seconds
constexpr int VaultClanks = 5;

float Between(float low, float high) { return Random::Shared().Range(low, high); }

/// What waits to be found: lost parts glint, crates crunch, the vault clanks while it opens. And the hums of laboratory and shrine.
class LabSounds final : public EggSound
{
public:
    using EggSound::EggSound;

    void Listen(const Hearing& now) override
    {
        const Vec3 lab = ValleyLayout::StallOf(StallKind::Laboratory).Position + Up * 1.0f;
        // Full 0.2 up to 14 metres, half at 18, silent from 22.
        _bubbles.Play(lab, 0.2f * Clamp01((LabCarries - Out.Distance(lab)) / 8));
        const Vec3 shrine = ValleyLayout::Current().ShrineSpot + Up * 1.0f;
        // Heard only by a player in the hill's zone. It is squared below, so the hum swells late:
        // at 6 of 12 metres 0.5 becomes 0.25 of the full volume.
        const float near = now.Me && now.Zone == ValleyLayout::HillBiome ? Clamp01(1 - now.FromFeet(shrine) / ShrineCarries) : 0;
        _hum.Play(shrine, 0.45f * near * near);
        if (now.Farm)
        {
            Parts(now);
            Crates(now);
        }
        Vault();
    }
    void Quiet() override
    {
        _bubbles.Fade();
        _hum.Fade();
    }

private:
    void Parts(const Hearing& now)
    {
        for (int i = 0; i < VaultRules::LostPartCount; ++i)
        {
            // Time is cut into slots of 1.7 seconds, and each part's slots begin 0.4 of a slot
            // before those of the part ahead of it, so they glint in turn: part 0 enters slot 3 at
            // 5.1 seconds, part 1 at 4.42.
            const int slot = static_cast<int>(now.Time / GlintEvery + 0.4f * i);
            // The exchange comes first, so a slot is used up even if the part is out of earshot,
            // and coming closer doesn't set off a glint between two slots.
            if (std::exchange(_glints[i], slot) == slot || now.Farm->Blaster || now.Farm->HasLostPart(i))
                continue;
            const Vec3& spot = ValleyLayout::Current().LostPartSpots[i];
            if (const float inside = VaultRules::GlintRange - now.FromFeet(spot); inside > 0)
                Out.At(spot + Up * 0.3f, {"lostpart.twinkle", 0.6f * Clamp01(inside / 3), {0.97f, 1.04f}});
        }
    }

    /// Somebody is eating in there.
    void Crates(const Hearing& now)
    {
        constexpr float Carries = ChompyRules::SoundRange;
        for (int i = 0; i < ChompyRules::CrateCount; ++i)
        {
            const Vec3 spot = ValleyLayout::Current().CrateSpots[i] + Up * 0.4f;
            const float metres = now.FromFeet(spot);
            // Crates crunch only between getting the blaster and getting Chompy, and an opened one
            // is quiet. Clearing the timer gives a short first wait on the next approach.
            if (!now.Farm->Blaster || now.Farm->ChompyGiven() || now.Farm->CrateOpened(i) || metres > Carries)
            {
                _crunchAt[i] = 0;
                continue;
            }
            if (_crunchAt[i] <= 0)
                _crunchAt[i] = now.Time + Between(0.4f, 1.2f);
            if (now.Time < _crunchAt[i])
                continue;
            _crunchAt[i] = now.Time + Between(2.4f, 3.8f);
            Out.At(spot, {"crate.crunch", 0.75f * (1 - 0.6f * metres / Carries), {0.95f, 1.08f}});
        }
    }

    /// One bolt after the other, each a tone higher.
    void Vault()
    {
        const EggLocalControls* hands = EggLocalControls::Active();
        if (!hands || !hands->OpeningVault())
        {
            // A broken-off opening starts again from the lowest tone.
            _clanks = 0;
            return;
        }
        // Rounding places the clanks at 10, 30, 50, 70 and 90 percent of the hold, and a long
        // frame makes up for those it passed. Each is two semitones higher: the first has pitch 1,
        // the fifth 2^(8/12), about 1.59.
        for (const int due = static_cast<int>(hands->HoldProgress() * VaultClanks + 0.5f); _clanks < std::min(due, VaultClanks); ++_clanks)
            Out.At(ValleyLayout::Current().VaultSpot + Up * 0.9f, {"vault.clank", 0.85f, std::exp2(_clanks * 2 / 12.0f)});
    }

    Loop _bubbles{Home, {"lab.bubble", 3, 25}}, _hum{Home, {"shrine.hum", 2, 14, 0.6f}};
    std::array<int, VaultRules::LostPartCount> _glints{};
    std::array<float, ChompyRules::CrateCount> _crunchAt{};    // 0 while nobody is near
    int _clanks = 0;
};

const bool Joined = EggSounds::Join<LabSounds>();

}

}
