#pragma once

#include <array>

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/anomalies/PerPlayer.h"

namespace Zuvo::Games::Scp::Logic
{

/// Never walks: between one look and the next it stands right behind a player. Turning round to it is a fright, unless
/// somebody saw it first and gave a warning.
class StartlerAnomaly final : public Anomaly, public StartlerTraits
{
public:
    static constexpr float Height = 1.67f;
    static constexpr float BehindGap = 1.2f;
    static constexpr std::array BehindTurns{180.0f, 155.0f, 205.0f, 130.0f, 230.0f};    ///< from where its target looks
    static constexpr float StartleRange = 2.6f;
    static constexpr float Recovery = 1.5f, CompanyRecovery = 3.5f;    ///< of nerve, a second
    static constexpr float CompanyReach = 5.0f;
    static constexpr float FrozenSeconds = 0.8f;
    static constexpr float DarkFactor = 1.4f;    ///< frights are worse there
    static constexpr float LoungeFright = 8.0f;

    static float MoveAfter(const SiteSpec& spec) { return 0.8f - 0.4f * spec.T; }    ///< seconds unseen
    static float MoveEvery(const SiteSpec& spec) { return 6.0f - 3.0f * spec.T; }
    static float LingerSeconds(const SiteSpec& spec) { return 12.0f - 4.0f * spec.T; }    ///< behind one player
    static float StartleFright(const SiteSpec& spec) { return 35.0f + 15.0f * spec.T; }
    static float LoungeChance(const SiteSpec& spec) { return 0.3f * spec.T; }

    StartlerAnomaly() : Anomaly(AnomalyKind::Startler) {}
    void Tick(SiteMatch& m, float dt) override;

private:
    /// Everybody's nerve recovers, faster in company.
    static void Calm(SiteMatch& m, float dt);
    /// Whether anybody sees it, and what comes of that.
    bool Seen(SiteMatch& m);
    void Release();
    void Move(SiteMatch& m);
    SitePlayer* Pick(SiteMatch& m);
    static std::optional<Vec3> BehindOf(const SiteMatch& m, const SitePlayer& p);
    bool Lounge(SiteMatch& m, const SitePlayer& p);
    void Startle(SiteMatch& m, SitePlayer& p);

    SitePlayer* _target = nullptr;    ///< behind whom it stands
    float _unseenFor = 0.0f;
    float _movedAt = -100.0f;       ///< match `Elapsed`
    PerPlayer<char> _loungeSeen;    ///< since it moved
};

}
