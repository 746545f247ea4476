#include "economy/shop/ShopController.h"

#include "backend/data/SharedEconomy.h"
#include "engine/documents/Texts.h"

std::string ShopController::FormatProductBonusContent(const SharedShopItem& entry) {
    const std::string_view dash = entry.bonusContent.size() > 1 ? "- " : "";
    std::string lines;
    for (std::size_t i = 0; i < entry.bonusContent.size(); ++i) {
        if (entry.bonusContent[i].empty())
            continue;
        const std::string value = i < entry.bonusContentParam.size() ? entry.bonusContentParam[i] : "";
        lines += fmt::format("{}{}\n", dash, Texts::Format(Texts::Of(entry.bonusContent[i]), value));
    }
    return lines;
}
