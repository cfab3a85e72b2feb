#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// Pursues whoever it sees, opening doors on its way. Those whom it takes rise again as its patients.
class DoctorAnomaly final : public Anomaly, public DoctorTraits
{
public:
    static constexpr float SenseRange = 15.0f;
    static constexpr float WanderSpeed = 1.4f;
    static constexpr float TakeReach = 1.3f;
    static constexpr float LoseAfter = 7.0f;    ///< seconds without sight of its prey
    static constexpr float RiseAfter = 3.0f;

    static float PursueSpeed(const SiteSpec& spec) { return 3.2f + 1.3f * spec.T; }
    static int MaxPatients(const SiteSpec& spec) { return spec.Stage / 10 + 2; }    ///< in a whole match

    DoctorAnomaly() : Anomaly(AnomalyKind::Doctor) {}
    void Tick(SiteMatch& m, float dt) override;

private:
    struct Patient
    {
        Vec3 At{};
        float RisesAt = 0.0f;
    };

    void RaisePatients(SiteMatch& m);
    void Cure(SiteMatch& m);
    void Pursue(SiteMatch& m, float dt);
    void Wander(SiteMatch& m, float dt);
    /// Whether it stops to open a door on its way.
    bool OpensAhead(const SiteMatch& m, const Vec3& goal);

    SitePlayer* _prey = nullptr;
    Vec3 _lastSeen{};
    float _lastSeenAt = 0.0f;               ///< match `Time`
    float _until = 0.0f, _openAt = 0.0f;    ///< match `Time`
    int _opening = -1;    ///< door
    std::optional<Vec3> _wander;
    std::vector<Patient> _patients;    ///< waiting to rise
    int _risen = 0;
};

}
