#pragma once

#include <boost/describe/enum.hpp>

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// What of the bot's household travels as a request.
enum class Req : uint8_t { Place, Craft, Smelt, Unsmelt, Eat };
BOOST_DESCRIBE_ENUM(Req, Place, Craft, Smelt, Unsmelt, Eat)

/// Makes, smelts, eats and wears what the bot needs next, one request after the other: the next comes when the last has shown its effect.
class BotCrafting
{
public:
    explicit BotCrafting(BotMind& bot) : _bot(bot) {}

    /// One step of it, whenever the last one is done.
    void Requests(const Moment& m);
    bool IsBusy() const { return _act.has_value(); }

    /// Puts a station down.
    bool Place(const Moment& m, const Cell& c, Item item);
    /// Some recipe could be made now if a table were at hand.
    bool TableRecipeReady(const Moment& m);

    // The furnace
    bool SmeltWanted(const Moment& m) const;
    static float FuelUnits(const PackNet& pack);

    // Food
    static Item FirstMeal(const PackNet& pack);
    static bool HasFood(const PackNet& pack) { return FirstMeal(pack) != Item::None || pack.Has(Item::EchoFruit); }

    void OnResult(ActionResult result, uint32_t request);

private:
    /// The request that is under way.
    struct Act
    {
        Req Kind;
        uint32_t Seq;
        double SentAt;
        PackNet Pack;                          ///< When it was sent, as the food.
        uint8_t Food;
        Recipe Made{};
        Cell At;
        Block Put = Block::Air;
        std::optional<ActionResult> Answer{};
        double AnsweredAt = 0.0;
    };

    bool ActFree(const Moment& m);
    bool ShowsEffect(const Moment& m) const;
    void Refused(const Moment& m, const Act& act);
    void BeginAct(const Moment& m, Req kind, uint32_t request) { _act = Act{kind, request, m.Now, m.Pack, m.Me.Food}; }

    // Recipes
    bool Send(const Moment& m, Recipe recipe);
    bool Make(const Moment& m, Recipe recipe);
    bool MakeHandles(const Moment& m, int planksIn);
    bool GetTable(const Moment& m, int planksIn);
    bool TryTools(const Moment& m);
    bool TryBow(const Moment& m);

    // The furnace
    bool TrySmelt(const Moment& m);
    bool TrySmeltIron(const Moment& m);
    bool CanCook(const Moment& m) const;
    bool SendSmelt(const Moment& m, Recipe recipe, int count);
    bool StopSmelt(const Moment& m);

    // Food and clothes
    bool TryEat(const Moment& m);
    bool InClearing(const Vec3& feet) const;
    bool TryWear(const Moment& m);

    BotMind& _bot;
    std::optional<Act> _act;
    double _nextAct = 0.0;
    double _extrasOffUntil = 0.0;    ///< No bows and pumpkins before.
    double _nextEat = 0.0, _nextWear = 0.0;
    int _wearTries = 0;
};
}
