#pragma once

#include "games/quillnap/panels/EggBannerBlock.h"
#include "games/quillnap/panels/SecondTap.h"

namespace Zuvo::Games::Quillnap
{

/// Three pets or eggs of the player's for one egg of the banner: what altar and laboratory have in common.
class EggTradePanel : public EggPanel
{
public:
    static constexpr int Wanted = 3;

    void Refresh(const EggAgent& me, const EggRunner& room) final;
    void Closed() override { _sure.Forget(); }

protected:
    /// Something that the player could give.
    struct Choice
    {
        int Id = 0;              ///< The pet's id, or its incubator.
        double ReadyAt = 0.0;    ///< Tells an egg from the next one in the same incubator.
        int Species = 0;
        std::string Text;
        bool Free = true;

        /// The room's clock is set right now and then, so the time of an egg moves a little.
        bool Is(const Choice& other) const { return Id == other.Id && Species == other.Species && std::abs(ReadyAt - other.ReadyAt) < 5.0; }
    };

    /// `family` begins the keys of its texts, `things` ends the one that counts what can be given.
    EggTradePanel(EggPanels& panels, std::string_view family, std::string_view things, std::string_view about, EggBannerBlock::Of banner);

    /// Calls `SetChoices` when they have changed.
    virtual void Gather(const EggAgent& me, const EggRunner& room) = 0;
    /// Why the trade can't be made yet, though three are picked; empty when it can.
    virtual std::string Obstacle(const EggAgent& me, const EggRunner& room) const = 0;
    virtual std::string Warning() const { return {}; }
    /// A line below the banner.
    virtual std::string Promise(const EggAgent&, const EggRunner&) const { return {}; }
    /// The three that the player will miss least.
    virtual std::vector<Choice> LeastMissed() const = 0;
    virtual bool Trade(int a, int b, int c) = 0;

    /// Picks of what is gone are dropped.
    void SetChoices(std::vector<Choice> choices);
    bool IsPicked(int id) const;
    void DropPicks() { _picks.clear(); }

private:
    struct Row
    {
        Button& Pick;
        PetPortrait& Face;
    };

    std::string Key(std::string_view name) const { return _family + std::string(name); }
    void AddRow();
    void Pick(size_t index);
    void PickForMe();
    void Give();
    void ShowChoices();

    const std::string _family, _things;
    std::vector<Choice> _choices, _picks;    ///< The latest pick last.
    SecondTap<int> _sure;

    EggBannerBlock _banner;
    Label &_promise, &_head;
    Button& _offer;
    Label &_note, &_warning;
    Button& _auto;
    Label& _none;
    std::vector<Row> _rows;
};

}
