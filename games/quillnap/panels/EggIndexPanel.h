#pragma once

#include <tuple>

#include "games/quillnap/panels/EggPanel.h"

namespace Zuvo::Games::Quillnap
{

/// The album: all species by where they come from, those that the player has hatched with face and name.
class EggIndexPanel final : public EggPanel
{
public:
    explicit EggIndexPanel(EggPanels& panels);

    void Refresh(const EggAgent& me, const EggRunner& room) override;

private:
    /// Banners take turns.
    enum class Turn : uint8_t { None, Rift, Lab };
    struct Chip
    {
        const Species* Of;
        Element* Box;
        PetPortrait* Face;
        Label* Text;
        bool IsFound = false;
    };
    struct Group
    {
        Label* Head;
        std::string Name;
        bool Completes = false;    ///< Is worth a word when all are found.
        Turn Kind = Turn::None;
        int Banner = 0;
        std::vector<Chip> Chips{};
    };
    /// Which banner is on, and for how many seconds yet.
    struct TurnsNow
    {
        int Rift, Lab;
        int64_t RiftLeft, LabLeft;

        bool operator==(const TurnsNow&) const = default;
    };

    Group& AddGroup(std::string name);
    void AddBiome(int biome);
    void AddBanners(Turn kind);
    void AddSources(std::string_view key, std::initializer_list<SpeciesSource> sources);
    Element& AddChipRow();
    void AddChips(Group& group, std::span<const Species> species);
    static void AddChip(Group& group, Element& row, const Species& species);

    void ShowFound(const IndexNet& index);
    void ShowHead(const Group& group, const TurnsNow& now) const;
    std::string WhenOf(const Group& group, const TurnsNow& now) const;

    std::vector<Group> _groups;
    EggShown<IndexNet> _drawn;
    EggShown<TurnsNow> _drawnTurns;
};

}
