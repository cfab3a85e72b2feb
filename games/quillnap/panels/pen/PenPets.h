#pragma once

#include <tuple>

#include "games/quillnap/panels/SecondTap.h"
#include "games/quillnap/panels/pen/PenRow.h"

namespace Zuvo::Games::Quillnap
{

/// The farm's pets, those that earn before those in storage.
class PenPets
{
public:
    /// What can be done where the player stands.
    struct Place
    {
        bool Home, Sells, Fuses;
    };

    explicit PenPets(EggPanel& panel);

    void Refresh(const EggAgent& me, const Place& here);
    void Forget() { _taps.Forget(); }

private:
    enum class Deed : uint8_t { None, Sell, Fuse, Enchant };
    struct Row
    {
        PetNet Pet;
        Button &Equip, &Sell;
        Button* Fuse;    ///< None without two others of its kind.
        Button &Enchant, &Mount;
        EggShown<Deed> Awaited{};
    };

    void Build(const std::vector<PetNet>& pets, int capacity);
    void AddRow(const PetNet& pet, bool fuses);
    void Do(Deed deed, int petId);
    void ShowAwaited(Row& row);
    void AskMount(const PetNet& pet);

    EggPanel& _panel;
    Element& _head;
    Label& _title;
    Button& _best;
    Label& _penHead;
    Element& _pen;
    Label& _storeHead;
    Element& _store;
    std::vector<Row> _rows;
    SecondTap<std::pair<Deed, int>> _taps;
    EggShown<std::tuple<std::vector<PetNet>, int>> _drawn;    ///< Pets, and how many the pen holds.
};

}
