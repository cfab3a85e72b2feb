#include "games/scp/hud/Visitor.h"
#include "platform/core/Arrows.h"

// What the line says, and nothing else, brings somebody who plays alone through a site.
namespace Zuvo::Games::Scp::Testing
{

namespace
{

/// Runs where the line's arrow points, looks no farther than the next steps, and knows nothing of the site.
class Obedient
{
public:
    Obedient(std::string_view game, int stage) : _visitor(game, stage, {"phone", "en"})
    {
        _visitor.Me().Invulnerable = true;
        _visitor.TheApp().Input.TouchSprint = true;
    }

    void EmptyFlashlight() { _visitor.Me().Battery = 0.0f; }
    /// Where something may lie: `share` of all those places come before it.
    void BeginAt(float share)
    {
        const SiteMap& map = _visitor.Sim().Map;
        _visitor.GoTo(map.NearestFloor(map.Spots[static_cast<size_t>(share * static_cast<float>(map.Spots.size()))].Position), 0);
        _visitor.Pass(0.5);
    }

    /// Whether they get out in time.
    bool Play()
    {
        constexpr double Reads = 0.25;    // seconds
        while (_visitor.Sim().Outcome == SiteOutcome::Playing)
        {
            const std::string line = _visitor.Prompt();
            const std::optional<float> way = line.find("Wait") == std::string::npos ? WayIn(line) : std::nullopt;
            if (line.find("Turn on your flashlight") != std::string::npos)
                _visitor.Hands().ToggleFlashlight();
            if (way)
                _visitor.Look(RoundWhatStandsInTheWay(*way));
            _visitor.TheApp().Input.TouchMove = {0.0f, way ? 1.0f : 0.0f};
            _visitor.Pass(Reads);
        }
        return _visitor.Sim().Outcome == SiteOutcome::Victory;
    }

    std::string Story()
    {
        return std::to_string(_visitor.Sim().Delivered) + " of " + std::to_string(_visitor.Sim().Needed) + " fuses: " + _visitor.Prompt();
    }

private:
    /// The last arrow: one before it tells where something is.
    std::optional<float> WayIn(const std::string& line) const
    {
        std::optional<float> way;
        size_t last = 0;
        for (size_t sector = 0; sector < std::size(Platform::Arrows); ++sector)
            if (const size_t at = line.rfind(Platform::Arrows[sector]); at != std::string::npos && at >= last)
            {
                way = _visitor.View() + 45.0f * static_cast<float>(sector);
                last = at;
            }
        return way;
    }

    float RoundWhatStandsInTheWay(float way) const
    {
        constexpr float Ahead = 1.5f, Body = 0.35f;    // metres
        const ScpRunner& session = _visitor.Seen();
        const Vec3 feet = _visitor.Agent().Feet();
        const auto opens = [&](int door) { return session.DoorStateOf(door) != DoorState::Locked; };
        for (const float aside : {0.0f, 12.0f, -12.0f, 24.0f, -24.0f, 36.0f, -36.0f})
            if (session.Map()->ClearWalk(feet, feet + HeadingVector(way + aside) * Ahead, Body, opens))
                return way + aside;
        return way;
    }

    Visitor _visitor;
};

}

TEST(TheLine, LeadsOutWithAnEmptyFlashlight)
{
    for (const auto& [game, share] : {std::pair("scp173", 0.0f), {"scp280", 0.3f}, {"scp650", 0.7f}})
    {
        Obedient player(game, 10);
        player.EmptyFlashlight();
        player.BeginAt(share);
        EXPECT_TRUE(player.Play()) << game << ", " << player.Story();
    }
}

TEST(TheLine, LeadsOutPastTheDoorman)
{
    for (const int stage : {1, 4, 5})
    {
        Obedient player("scp303", stage);
        EXPECT_TRUE(player.Play()) << "stage " << stage << ", " << player.Story();
    }
}

}
