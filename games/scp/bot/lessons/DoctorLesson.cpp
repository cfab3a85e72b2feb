#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Run when he comes. His patients are slow: walk round them.
class DoctorLesson final : public Lesson
{
public:
    bool Chases(const Bot& bot, const AnomalyNet& doctor) const override
    {
        return doctor.State == DoctorTraits::Pursuing && bot.DistanceTo(doctor.Position()) < 12.0f;
    }
};

class PatientLesson final : public Lesson
{
public:
    bool IsInTheWay(const AnomalyNet&) const override { return true; }
};

const bool Learned = Lessons::Add<DoctorLesson>(AnomalyKind::Doctor) && Lessons::Add<PatientLesson>(AnomalyKind::Patient);

}

}
