#pragma once

#include "games/quillnap/panels/EggTradePanel.h"

namespace Zuvo::Games::Quillnap
{

/// The laboratory takes eggs out of the player's incubators and gives a lab egg.
class EggLabPanel final : public EggTradePanel
{
public:
    explicit EggLabPanel(EggPanels& panels);

protected:
    void Gather(const EggAgent& me, const EggRunner& room) override;
    std::string Obstacle(const EggAgent& me, const EggRunner& room) const override;
    std::string Warning() const override;
    std::string Promise(const EggAgent& me, const EggRunner& room) const override;
    std::vector<Choice> LeastMissed() const override;
    bool Trade(int a, int b, int c) override;

private:
    /// An incubator with an egg in it.
    struct Egg
    {
        int Slot;
        IncubatorNet In;
        int64_t Seconds;    ///< Until it may hatch.

        bool operator==(const Egg&) const = default;
    };

    Choice ChoiceOf(const Egg& egg) const;

    std::vector<Egg> _eggs;
};

}
