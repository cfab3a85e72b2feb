#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// A ball of yarn that rolls up to players and asks. A first answer is paid with a cupcake, a second one by the same player
/// is a lie, and silence ends in six notes and whatever follows them.
class YarnAnomaly final : public Anomaly, public YarnTraits
{
public:
    static constexpr float NoticeRange = 24.0f;
    static constexpr float AskReach = 3.0f, AnswerReach = 3.5f;
    static constexpr float PresenceReach = 16.0f;    ///< it plays only for somebody
    static constexpr float SongSeconds = 18.0f, KittenSeconds = 30.0f, DarkSeconds = 25.0f, BlastSeconds = 3.0f;
    static constexpr float HostileSeconds = 12.0f, HostileReach = 1.3f;
    static constexpr float KittenSpeed = 2.4f;
    static constexpr float ClashEvery = 0.45f;

    static float RollSpeed(const SiteSpec& spec) { return 2.2f + spec.T; }
    static float HostileSpeed(const SiteSpec& spec) { return 3.2f + 0.8f * spec.T; }
    static float AskSeconds(const SiteSpec& spec) { return 3.0f - spec.T; }
    static float CupcakeSeconds(const SiteSpec& spec) { return 20.0f - 8.0f * spec.T; }
    static float RestSeconds(const SiteSpec& spec) { return 4.0f - 2.0f * spec.T; }
    static float NoteEvery(const SiteSpec& spec) { return 1.0f - 0.4f * spec.T; }
    static float BlastWeight(const SiteSpec& spec) { return 1.0f + 3.0f * spec.T; }    ///< the four other effects weigh 2 each
    static int BeeCount(const SiteSpec& spec) { return spec.Stage / 10 + 1; }

    YarnAnomaly() : Anomaly(AnomalyKind::Yarn) {}
    void Tick(SiteMatch& m, float dt) override;
    bool OpensDoors() const override { return true; }
    bool Answer(SiteMatch& m, SitePlayer& p) override;

private:
    /// The nearest player outside the starting room, which is a refuge.
    SitePlayer* NearestOutside(SiteMatch& m, float range) const;

    void Seek(SiteMatch& m, float dt);
    void Wander(SiteMatch& m, float dt);
    void Ask(SiteMatch& m, float dt);
    void Play(SiteMatch& m);
    void Purr(SiteMatch& m, float dt);
    void Chase(SiteMatch& m, float dt);
    void Rest(SiteMatch& m);
    void GiveUp();

    void StartNotes(const SiteMatch& m, bool birthday);
    static Effect PickEffect(SiteMatch& m);
    void Happen(SiteMatch& m, Effect effect);
    void Stay(uint8_t state, float seconds);
    void BakeCupcake(SiteMatch& m);
    void ReleaseBees(SiteMatch& m);
    void Darken(SiteMatch& m);
    void Symphony(SiteMatch& m);

    float _timer = 0.0f;     ///< seconds left of a `State` with a length
    float _noteAt = 0.0f;    ///< match `Elapsed`
    int _notes = 0;
    bool _birthday = false;
    SitePlayer* _asked = nullptr;    ///< or the player who answered
    SitePlayer* _liar = nullptr;
    int _cupcake = -1;     ///< item
    int _darkCell = -1;    ///< that it darkened
    std::optional<Vec3> _wander;
};

}
