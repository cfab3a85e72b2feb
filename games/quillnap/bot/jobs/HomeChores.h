#pragma once

#include "games/quillnap/bot/jobs/JobFamily.h"

namespace Zuvo::Games::Quillnap
{

/// What a bot does on its farm in passing: hatches eggs, and uses what makes them and its pets better.
class HomeChores final : public JobFamily
{
public:
    explicit HomeChores(EggBotBrain& brain) : JobFamily(brain) {}

    /// One thing, if there is one to do. Everything here needs the bot to stand at home.
    bool DoOne();
    /// Something waits there that is worth staying for.
    bool Due() const;

    // Incubators of its own: slots by number, none for no such egg
    int FreeSlots() const;
    int ReadyEggs() const;
    int EggsIncubating() const;
    /// The one to hatch next. A potion or serum in hand is kept for a better egg that is nearly ready.
    std::optional<int> ReadySlot() const;
    /// The egg that a potion or serum would serve, if it is ready within that many seconds.
    std::optional<int> PotionTarget(double within) const;
    /// The egg that a luck booster would serve.
    std::optional<int> LuckTarget(double within, double ahead) const;
    std::optional<int> LuminousTarget() const;

    // Worth, as income a second
    static double EggValue(const IncubatorNet& egg);
    double BestEquipped() const;

    void OnHatch(ActionResult result);
    void OnChest(ActionResult result);
    void OnItem(EggRequest request, ActionResult result);

private:
    /// When a thing may be asked for again.
    struct Item
    {
        double NextAt = 0.0;
        bool MayAsk(double clock) const { return clock >= NextAt; }
    };
    struct PetGain
    {
        int PetId;
        double Gain;
    };

    bool UseLuminous();
    bool UseCharm();
    bool UseBooster();
    bool UseEssence();
    bool UseStar();
    bool Hatch();
    bool OpenChest();
    /// The pet that an essence does most for.
    std::optional<PetGain> EssenceTarget() const;
    /// The best egg in an incubator that may still be changed.
    template <typename May>
    std::optional<int> BestEgg(const May& may) const;
    std::optional<int> BestPlainEgg() const;
    double SecondsToHatch(const IncubatorNet& egg) const { return egg.ReadyAt - _view.Now; }

    Item _hatch, _luminous, _charm, _booster, _essence, _star, _chest;
    std::array<double, PlotSpec::IncubatorSpots> _hatchAskedAt{};
};

}
