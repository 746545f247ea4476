/*
 * Fills a titled group: the header is set either as upper-case text or by a localization key, and
 * then both ways hand the objects to SetContentParents, which sorts them into columns.
 */
#include "garage/SlotContainer.h"

#include "engine/describe/Description.h"
#include "engine/documents/Unicode.h"
#include "engine/interface/text/LocalizedText.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "ui/settings/SettingsItemController.h"

void SlotContainer::Describe(Description<SlotContainer>& d) {
    d.Field("headerText", &SlotContainer::headerText, Mark::Required);
    d.Field("contentRoot", &SlotContainer::contentRoot, Mark::Required);
}

void SlotContainer::SetContent(std::string_view header, Objects content) {
    headerText->SetText(Texts::Upper(header));
    SetContentParents(content);
}

void SlotContainer::SetContentLocalized(std::string key, Objects content) {
    headerText->Get<LocalizedText>()->SetKey(std::move(key));
    SetContentParents(content);
}

void SlotContainer::SetContentParents(Objects content) {
    // Counted before the loop, because items put straight under the root become its children too
    // and would pass for columns.
    const int columns = contentRoot->ChildCount();
    for (const Ref<SceneObject>& item : content) {
        const Ref<SettingsItemController> row = item->Get<SettingsItemController>();
        // With two columns, a position of 1 goes into the second child; 2, a negative one, or an
        // item that is no settings row goes under the root.
        const int column = row ? row->CurrentSetting()->containerPos : -1;
        item->SetParent(column >= 0 && column < columns ? contentRoot->Child(column) : contentRoot, Keep::Local);
    }
}
