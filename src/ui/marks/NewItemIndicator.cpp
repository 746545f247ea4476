#include "ui/marks/NewItemIndicator.h"

#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "ui/marks/NewItemNotificationController.h"
#include "ui/menu/MenuLink.h"

void NewItemIndicator::Describe(Description<NewItemIndicator>& d) {
    d.Field("mark", &NewItemIndicator::mark, Mark::Required);
}

void NewItemIndicator::OnEnable() {
    NewItemNotificationController::OnMarksChanged.Add(this, &NewItemIndicator::Refresh);
    Refresh();
}

void NewItemIndicator::OnDisable() {
    NewItemNotificationController::OnMarksChanged.Remove(this, &NewItemIndicator::Refresh);
}

void NewItemIndicator::Refresh() {
    mark->SetActive(NewItemNotificationController::Instance()->AnyNewOn(Get<MenuLink>()->menuState));
}
