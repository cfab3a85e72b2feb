#pragma once

#include <string>

#include "app/Names.h"
#include "base/Task.h"
#include "engine/ui/Label.h"
#include "platform/core/ApiException.h"
#include "platform/core/records/CampRecords.h"

namespace Zuvo::App
{

class GameDialog;

/// What the forest game asks before play: the class, the camp's difficulty. Each list is read anew whenever it opens.
class SurvivalDialogs : public Tracked
{
public:
    SurvivalDialogs(App& app, GameDialog& game) : _app(app), _game(game) {}

    void PlayCamp();
    Task<> FillCamp(Ref<Label> line);
    Task<> FillClass(Ref<Label> line);

    Task<> ShowClasses();
    Task<> ShowDifficulty();

private:
    std::shared_ptr<Element> ClassItem(const ClassEntryDto& entry, const ClassListDto& list);
    void ConfirmBuyClass(const std::string& key, int price, int gems);
    Task<> BuyClass(std::string key);
    Task<> PickClass(std::string key);

    std::shared_ptr<Element> DifficultyItem(int number, bool isCurrent);
    Task<> PickDifficulty(int number, bool restart);
    void ConfirmRestart(int number, int night);

    /// A dialog that leads back to the game's own, with a list in it.
    Element& OpenList(std::string_view title, std::string_view body);
    void Refused(const ApiException& refusal);

    App& _app;
    GameDialog& _game;
};

}
