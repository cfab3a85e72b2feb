#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Out of the gas, round the charging gates, smash the cameras that see you, and reboot it when it has gathered power.
class AiLesson final : public Lesson
{
public:
    Lights Wanted(const Bot& bot, bool) override { return {bot.Clock.Blackout, false}; }

    void Hear(Bot& bot, const SiteEventNet& event) override
    {
        if (event.Kind == SiteEventKind::Rebooted)
            _readyAt = bot.Now + event.Value.Seconds() + AiTraits::RebootCooldown;
    }

    /// Stops before a gate that charges, and gets out of one on the side where it stands.
    void React(Bot& bot) override
    {
        const float elapsed = bot.Session.Elapsed();
        for (const TeslaGate& gate : bot.Map().Teslas)
        {
            const TeslaNet& now = bot.Session.Teslas[gate.Id];
            if ((!now.Charging(elapsed) && !now.Firing(elapsed)) || bot.DistanceTo(gate.Center) >= 4.2f)
                continue;
            if (!gate.Contains(bot.Feet))
            {
                bot.Freeze = true;
                bot.LookAt(gate.Center);
                return;
            }
            const Vec3 through = gate.AcrossX ? Forward : Right;
            float side = glm::dot(bot.Feet - gate.Center, through);
            if (std::abs(side) < 0.05f)
                side = glm::dot(HeadingVector(bot.Status.LookDegrees()), through);
            bot.BackAwayFrom(bot.Feet - (side < 0.0f ? -through : through), true);
            return;
        }
    }

    bool Urgent(Bot& bot) override
    {
        if (const std::optional<Vec3> way = GasEscape(bot))
        {
            bot.Take(Job::Escape, *way);
            return true;
        }
        bot.Drop(Job::Escape);
        return Smash(bot) || Reboot(bot);
    }

    void Act(Bot& bot) override
    {
        if (!bot.Is(Job::Smash) || bot.Now - _smashAt <= 0.8 || bot.DistanceTo(bot.Goal) >= 1.6f)
            return;
        _smashAt = bot.Now;
        bot.Me->SmashRpc();
        bot.Drop();
        bot.Log("smash");
    }

private:
    static constexpr int EnoughPower = 177;    ///< Out of 255.
    static constexpr float CameraHalfAngle = 46.0f;

    /// Beyond the nearest door of a room that is or will be full of gas, if the bot is in one.
    static std::optional<Vec3> GasEscape(const Bot& bot)
    {
        const float elapsed = bot.Session.Elapsed();
        for (const AcidRoom& room : bot.Map().AcidRooms)
        {
            const AcidNet& now = bot.Session.Acid[room.Id];
            if (!room.Contains(bot.Feet) || (!now.Alarm(elapsed) && !now.Flooding(elapsed)))
                continue;
            const SiteDoor* nearest = nullptr;
            for (const SiteDoor& door : bot.Map().Doors)
                if (!door.Gate && (door.CellA == room.Cell || door.CellB == room.Cell) &&
                    (!nearest || bot.DistanceTo(door.Center) < bot.DistanceTo(nearest->Center)))
                    nearest = &door;
            if (!nearest)
                continue;
            const Vec3 through = nearest->AcrossX ? Forward : Right;
            return nearest->Center + through * (glm::dot(through, nearest->Center - room.Center()) < 0.0f ? -2.4f : 2.4f);
        }
        return std::nullopt;
    }

    bool Smash(Bot& bot)
    {
        if (bot.Is(Job::Smash) && bot.Session.Cameras[_camera].State != CameraState::Dead && bot.Now - bot.Since < 12.0)
            return true;
        bot.Drop(Job::Smash);
        const SiteCamera* camera = bot.HasLostWay(Job::Smash) ? nullptr : WatchingCamera(bot);
        if (!camera)
            return false;
        _camera = camera->Id;
        bot.Begin(Job::Smash, bot.Map().NearestFloor(camera->Position));
        return true;
    }

    static const SiteCamera* WatchingCamera(const Bot& bot)
    {
        const SiteCamera* nearest = nullptr;
        float within = bot.Skill < 0.35f ? 0.0f : 6.0f;
        for (const SiteCamera& camera : bot.Map().Cameras)
        {
            const CameraNet& now = bot.Session.Cameras[camera.Id];
            const float away = bot.DistanceTo(camera.Position);
            if (now.State != CameraState::Watching || away >= within ||
                (away > 1.0f && !bot.IsFacedFrom(camera.Position, now.YawDegrees(), CameraHalfAngle)) || !bot.IsClear(camera.Position, bot.Feet + Up))
                continue;
            nearest = &camera;
            within = away;
        }
        return nearest;
    }

    /// Standing at its terminal long enough reboots it.
    bool Reboot(Bot& bot)
    {
        if (bot.Is(Job::Reboot) && bot.Now - bot.Since > 10.0)
        {
            bot.Drop();
            _readyAt = bot.Now + 20.0;
        }
        const auto isStrong = [](const AnomalyNet& ai) { return ai.Param > EnoughPower; };
        // The way there may lead further off at first
        const float reach = bot.Is(Job::Reboot) ? 40.0f : 16.0f;
        const bool can = bot.Map().HasTerminal && bot.DistanceTo(bot.Map().Terminal) <= reach && bot.Now >= _readyAt &&
                         !bot.HasLostWay(Job::Reboot) && bot.Find(AnomalyKind::Ai, isStrong);
        if (can)
            bot.Take(Job::Reboot, bot.Map().NearestFloor(bot.Map().Terminal - Forward * 1.1f));
        else
            bot.Drop(Job::Reboot);
        return can;
    }

    int _camera = -1;
    double _smashAt = -10.0, _readyAt = 0.0;
};

const bool Learned = Lessons::Add<AiLesson>(AnomalyKind::Ai);

}

}
