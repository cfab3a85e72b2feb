#pragma once

#include <string>

#include "base/Task.h"
#include "platform/core/ApiException.h"
#include "platform/records/CampRecords.h"
#include "platform/ui/GameEntry.h"

namespace Zuvo::Games::Survival
{

/// The ways into the forest, and what it asks before play: the class, the camp's difficulty. Each list is read anew whenever it
/// opens.
class SurvivalEntry final : public Platform::GameEntry
{
public:
    using GameEntry::GameEntry;

    Choices Ways(bool friends) override;
    Choices More() override;
    void AddRecords(const AddLine& add) override;

private:
    Task<> FillCamp(Ref<Label> line);
    Task<> FillClass(Ref<Label> line);
    Task<> ShowClasses();
    Task<> ShowDifficulty();

    std::shared_ptr<Element> ClassItem(const Platform::ClassEntryDto& entry, const Platform::ClassListDto& list);
    void ConfirmBuyClass(const std::string& key, int price, int gems);
    Task<> BuyClass(std::string key);
    Task<> PickClass(std::string key);

    std::shared_ptr<Element> DifficultyItem(int number, bool isCurrent);
    Task<> PickDifficulty(int number, bool restart);
    void ConfirmRestart(int number, int night);

    /// A dialog that leads back to the game's own, with a list in it.
    Element& OpenList(std::string_view title, std::string_view body);
    void Refused(const Platform::ApiException& refusal);
};

}
