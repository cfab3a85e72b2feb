#include "games/scp/bot/Lesson.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Walk round them. Whom they touched looks for a cure, before anything else.
class PlagueLesson final : public Lesson
{
public:
    bool IsInTheWay(const AnomalyNet&) const override { return true; }

    bool Urgent(Bot& bot) override
    {
        const ItemNet* cure = bot.Status.Infected() ? bot.Nearest(ItemKind::Cure, std::numeric_limits<float>::infinity()) : nullptr;
        if (cure)
            bot.Take(Job::Cure, cure->Position(), cure->Id);
        else
            bot.Drop(Job::Cure);
        return cure != nullptr;
    }
};

const bool Learned = Lessons::Add<PlagueLesson>(AnomalyKind::Plague);

}

}
