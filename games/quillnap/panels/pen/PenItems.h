#pragma once

#include <tuple>

#include "games/quillnap/panels/EggPanel.h"

namespace Zuvo::Games::Quillnap
{

/// What the farm holds besides eggs and pets: a line for each kind of thing that it has, and buttons for those that can be used.
class PenItems
{
public:
    explicit PenItems(EggPanel& panel);

    void Refresh(const EggAgent& me, const EggRunner& room, bool home);

private:
    /// What the lines are made of, with times in whole seconds.
    struct Shown
    {
        FarmNet Farm;
        bool Home, HasRoom, AtFrog, ButterfliesOut;
        int64_t Butterflies, Lute;    ///< Seconds.

        bool operator==(const Shown&) const = default;
    };

    void ShowThings(const Shown& s);
    void ShowRift(const Shown& s);
    void ShowWhisk(const FarmNet& farm);
    void ShowBoosters(const Shown& s);
    void ShowForest(const Shown& s);
    void ShowDimension(const FarmNet& farm);
    void ShowEffect(Label& line, std::string_view key, double factor, float left, std::string_view heldKey, int held);
    void ShowTitle();

    EggPanel& _panel;
    EggShown<Shown> _drawn;

    // From top to bottom
    Label &_title, &_things;
    Button& _openChest;
    Label& _chestNote;
    Button& _feedFrog;
    Label &_frogNote, &_rift, &_milestone, &_potions, &_charms;
    Button& _useCharm;
    Label &_charmNote, &_luminous, &_riftEggs, &_samples, &_vault, &_mech, &_pity, &_serums, &_labEggs, &_chompy, &_owed, &_speed;
    Button& _useSpeed;
    Label& _luck;
    Button& _useLuck;
    Label &_boostNote, &_tree, &_butterflies, &_net, &_essences, &_stars, &_lute, &_candy, &_tickets, &_echo;
};

}
