#include "game/settings/choice_dialog.h"

#include "engine/ui/ui.h"

namespace game {

ChoiceDialog::ChoiceDialog(engine::Ui& ui, const Interface& interface, Content content,
                           std::function<void(int)> on_pick)
    : sheet_(ui.add<Sheet>(interface, SheetForm{.title = std::move(content.title),
                                                .icon = std::move(content.icon),
                                                .width = 420,
                                                .leads = true,
                                                .closer = std::move(content.closer),
                                                .closer_for = content.closer_for})) {
    auto& column = sheet_->body().add<engine::Column>(16);
    const auto add_line = [&](std::string text) {
        if (!text.empty()) column.add<engine::Label>(std::move(text)).set_wrap(true);
    };
    add_line(std::move(content.question));
    std::vector<engine::ListItem> items;
    for (std::string& choice : content.choices) items.push_back({std::move(choice), static_cast<int>(items.size())});
    choices_ = &column.add<engine::DropDown>(std::move(items), -1,
                                             [pick = std::move(on_pick)](const auto& item) { pick(item.id); });
    add_line(std::move(content.note));
}

void ChoiceDialog::open(int selected) {
    choices_->select(selected);
    sheet_->open();
}

}  // namespace game
