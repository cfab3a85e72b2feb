#pragma once

#include <functional>

#include "games/gloamforge/controls/PlayerView.h"

namespace Zuvo::Games::Gloamforge
{

/// Climbs a pillar of one's own: jump, put a block where one stood, land on it, and again as long as the button is held.
class BuildUp
{
public:
    /// The way to what it needs.
    struct Body
    {
        std::function<void()> Jump;
        std::function<void(const Logic::Cell&, Logic::Block)> PickUp;
        std::function<void(std::string_view)> Hint;                                ///< A text's key.
        std::function<void(const Logic::Cell&)> Frame;                             ///< The block to stand on.
        std::function<uint32_t(const Logic::Cell&, Logic::Item)> Place;            ///< Answers the request's number.
    };

    explicit BuildUp(Body body) : _body(std::move(body)) {}

    /// The player wants up. In the air, or while a hop is under way, that is remembered for a moment.
    void Start(const PlayerView& view, Logic::Item item);
    /// In each frame in which the player may act. `aims`: they still look down, with something to build in hand.
    void Update(const PlayerView& view, Logic::Item item, bool aims, bool held);
    void Stop();
    /// Where they have to stand first: somebody has to move them there.
    const std::optional<Vec3>& Middle() const { return _middle; }
    /// The server's answer to a request.
    void OnResult(Logic::ActionResult result, uint32_t request);

private:
    enum class Hop : uint8_t
    {
        None,
        Asked,     ///< The jump is about to begin.
        Rising,
        Placed
    };

    bool Begin(const PlayerView& view, Logic::Item item);
    bool ClearsFeet(const PlayerView& view);
    void Place(const PlayerView& view);
    static std::optional<Logic::Cell> CellUnderfoot(const PlayerView& view);
    static bool IsUnderEdge(const PlayerView& view);
    void BumpHead(double now);
    void RunOut();
    void Enter(Hop hop, double now)
    {
        _hop = hop;
        _since = now;
    }

    Body _body;
    Hop _hop = Hop::None;
    double _since = 0.0;
    Vec3 _from{0.0f};
    float _top = 0.0f;           ///< The highest the feet have been.
    Logic::Cell _cell;
    Logic::Item _item{};
    uint32_t _request = 0;
    double _wantUntil = -1.0, _triedAt = -1.0;
    std::optional<double> _inWaySince;    ///< What stands at their feet.
    std::optional<Vec3> _middle;
    double _middleUntil = -1.0;
    bool _again = false;         ///< One more as soon as there is ground.
    bool _refused = false;       ///< No more until the player starts anew.
};

}
