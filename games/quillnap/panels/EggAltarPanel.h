#pragma once

#include "games/quillnap/panels/EggTradePanel.h"

namespace Zuvo::Games::Quillnap
{

/// The rift altar takes pets, Rare or better, and gives a rift egg.
class EggAltarPanel final : public EggTradePanel
{
public:
    explicit EggAltarPanel(EggPanels& panels);

protected:
    void Gather(const EggAgent& me, const EggRunner& room) override;
    std::string Obstacle(const EggAgent& me, const EggRunner& room) const override;
    std::vector<Choice> LeastMissed() const override;
    bool Trade(int a, int b, int c) override;

private:
    Choice ChoiceOf(const PetNet& pet) const;

    std::vector<PetNet> _pets;    ///< Those that the altar takes, in the order of the panel.
    EggShown<std::vector<PetNet>> _drawn;
    int _inPen = 0;               ///< How many of all pets are in the pen.
};

}
