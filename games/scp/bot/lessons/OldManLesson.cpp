#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// A flashlight that goes on in his face drives him back into the floor. Whoever he has caught looks for the way out of his pocket.
class OldManLesson final : public Lesson
{
public:
    Lights Wanted(const Bot& bot, bool isDark) override { return {_flash == Flash::None ? isDark : bot.Status.Light(), false}; }

    void React(Bot& bot) override
    {
        const auto comes = [&](const AnomalyNet& man) { return man.State == OldManTraits::Hunting && bot.DistanceTo(man.Position()) <= Near; };
        const AnomalyNet* man = bot.Find(AnomalyKind::OldMan, comes);
        if (man)
            bot.LookAt(man->Position());
        if (!man)
            _aimSince.reset();
        else if (!_aimSince)
            _aimSince = bot.Now;

        switch (_flash)
        {
        case Flash::None:
            if (!man || bot.Status.Battery < 4 || bot.Now - _flashAt < FlashEvery)
                break;
            _flash = Flash::Dark;
            if (bot.Status.Light())
                bot.Me->FlashlightRpc(false);
            break;
        case Flash::Dark:
            if (!man)
                _flash = Flash::None;
            if (!man || bot.Status.Light() || bot.Now - *_aimSince <= AimSeconds)
                break;
            _flash = Flash::Bright;
            _flashAt = bot.Now;
            bot.Me->FlashlightRpc(true);
            bot.Log("flash at SCP-106");
            break;
        case Flash::Bright:
            if (bot.Now - _flashAt > 1.0)
                _flash = Flash::None;
            break;
        }
    }

    bool Urgent(Bot& bot) override
    {
        if (!bot.Status.InPocket())
        {
            bot.Drop(Job::Pocket);
            return false;
        }
        bot.Take(Job::Pocket, bot.Map().PocketExits[static_cast<size_t>(ExitFor(bot))]);
        return true;
    }

private:
    /// The steps of one flash: the light must be off before it can go on.
    enum class Flash : uint8_t
    {
        None,
        Dark,
        Bright
    };

    static constexpr float Near = 7.5f, HardFrom = 0.7f;
    static constexpr double FlashEvery = 3.0, AimSeconds = 0.35;

    /// On hard stages nobody tells which one leads back.
    static int ExitFor(const Bot& bot)
    {
        if (bot.Spec().T < HardFrom)
            return bot.Status.PocketExit;
        return static_cast<int>(std::hash<std::string>()(bot.Me->UserId()) % bot.Map().PocketExits.size());
    }

    Flash _flash = Flash::None;
    double _flashAt = -FlashEvery;
    std::optional<double> _aimSince;
};

const bool Learned = Lessons::Add<OldManLesson>(AnomalyKind::OldMan);

}

}
