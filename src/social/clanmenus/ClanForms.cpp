#include "social/clanmenus/ClanForms.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/Menus.h"
#include "core/RichTextExtensions.h"
#include "economy/currencies/CurrencyManager.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/interface/text/Text.h"
#include "social/clanmenus/TrophySteps.h"
#include "social/clans/ClanChatHelper.h"
#include "social/clans/ClanEmblem.h"
#include "social/clans/ClanInfoMessage.h"
#include "social/clans/ClanManager.h"
#include "social/textfilter/CheckBadWords.h"
#include "ui/menu/MenuPlace.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/settings/SettingRows.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

/// "1/12" and so on.
std::vector<std::string> Numbers(size_t count) {
    std::vector<std::string> numbers;
    for (size_t number = 1; number <= count; ++number)
        numbers.push_back(fmt::format("{}/{}", number, count));
    return numbers;
}

void Explain(const std::string& text) {
    ToolTipManager::Instance()->OpenToolTip(text);
}

/// Its popup takes the place of the form's, and gives it back.
HttpCallback ErrorOf(ClanSettingsForm& form, const char* key) {
    return [key, comeBack = form.ComeBack()](const HttpRequest&) {
        PopupManager::Instance()->ErrorPopup(Texts::Of(key), Texts::Of("POPUP_TITLE_ERROR"), comeBack);
    };
}

/// Empty for a player whose own name is too long for a team's.
std::string SuggestedName() {
    const std::string player = User::Me()->Username;
    for (const std::string& name : {Texts::Format(Texts::Of("TEAM_NAME_SUFFIX"), player), player})
        if (Texts::Length(name) <= ClanCreateRequest::maxClanNamelength)
            return name;
    return "";
}

} // namespace

void ClanSettingsForm::Describe(Description<ClanSettingsForm>& d) {
    using Self = ClanSettingsForm;
    d.Field("requiredTrophiesSettingController", &Self::requiredTrophiesSettingController, Mark::Required);
    d.Field("clanTypeSettingController", &Self::clanTypeSettingController, Mark::Required);
    d.Field("clanEmblemColorSettingController", &Self::clanEmblemColorSettingController, Mark::Required);
    d.Field("clanEmblemPatternSettingController", &Self::clanEmblemPatternSettingController, Mark::Required);
    d.Field("clanEmblemIconSettingController", &Self::clanEmblemIconSettingController, Mark::Required);
    d.Field("clanLocationSettingController", &Self::clanLocationSettingController, Mark::Required);
    d.Field("clanNameInput", &Self::clanNameInput, Mark::Required);
    d.Field("clanDescriptionInput", &Self::clanDescriptionInput, Mark::Required);
    d.Field("clanEmblem", &Self::clanEmblem, Mark::Required);
    d.Field("checkBadWords", &Self::checkBadWords, Mark::Required);
    d.Method("OnNameChanged", &Self::OnNameChanged);
    d.Method("OnDescriptionChanged", &Self::OnDescriptionChanged);
    d.Method("OnTypeChanged", &Self::OnTypeChanged);
    d.Method("OnTrophiesChanged", &Self::OnTrophiesChanged);
    d.Method("OnLocationChanged", &Self::OnLocationChanged);
    d.Method("OnColorChanged", &Self::OnColorChanged);
    d.Method("OnPatternChanged", &Self::OnPatternChanged);
    d.Method("OnIconChanged", &Self::OnIconChanged);
}

void ClanSettingsForm::Begin(const ClanCreateRequest& initial, bool mayChangeName) {
    if (!std::exchange(isComingBack, false))
        values = initial;
    values.Emblem.resize(3);
    // Each selector tells its choice at once, and so changes the values.
    const ClanCreateRequest shown = values;

    clanNameInput->editable = mayChangeName;
    clanNameInput->SetQuietly(*shown.Name);
    clanDescriptionInput->SetQuietly(*shown.Description);
    clanTypeSettingController->Init(Texts::Of("TEAM_TYPE_TITLE"), ClanManager::TypeNames(), int(shown.Type));
    requiredTrophiesSettingController->Init(Texts::Of("TEAM_REQUIRED_TROPHIES"), TrophyTexts(),
                                            IndexOfStep(shown.MinRank));
    const ClanManager& clans = *ClanManager::Instance();
    const auto place = std::ranges::find(clans.Locations(), *shown.Location);
    clanLocationSettingController->Init(Texts::Of("TEAM_LOCATION_TITLE"), clans.LocationNames(),
                                        place == clans.Locations().end() ? 0 : int(place - clans.Locations().begin()));

    const EmblemData& pieces = clans.EmblemData();
    clanEmblemColorSettingController->Init(Texts::Of("TEAM_EMBLEM_COLOR"), Numbers(pieces.backgroundColors.size()),
                                           shown.Emblem[0]);
    clanEmblemPatternSettingController->Init(Texts::Of("TEAM_EMBLEM_PATTERN"), Numbers(pieces.patterns.size()),
                                             shown.Emblem[1]);
    clanEmblemIconSettingController->Init(Texts::Of("TEAM_EMBLEM_ICON"), Numbers(pieces.icons.size()), shown.Emblem[2]);
}

Function<void(bool)> ClanSettingsForm::ComeBack() {
    return [self = Ref(this)](bool) {
        const Ref<PopupController> popup = self ? self->InParents<PopupController>() : nullptr;
        if (!popup)
            return;
        self->isComingBack = true;
        PopupManager::Instance()->OpenPopup(popup->object->name);
    };
}

std::string ClanSettingsForm::Censored(const std::string& text) const {
    std::string censored = checkBadWords->CensorBadWord(text);
    if (censored != text)
        Explain(Texts::Format(Texts::Of("TOOLTIP_BAD_NAME"), text));
    return censored;
}

void ClanSettingsForm::OnNameChanged(std::string text) {
    values.Name = std::string(Trim(Censored(text)));
}

void ClanSettingsForm::OnDescriptionChanged(std::string text) {
    values.Description = Censored(text);
}

void ClanSettingsForm::OnTrophiesChanged(int selection) {
    values.MinRank = TrophySteps().at(selection);
}

void ClanSettingsForm::OnLocationChanged(int selection) {
    values.Location = ClanManager::Instance()->Locations().at(selection);
}

void ClanSettingsForm::SetEmblemPiece(int piece, int index) {
    values.Emblem.at(piece) = index;
    clanEmblem->SetEmblem(values.Emblem);
}

bool ClanSettingsForm::CheckTexts() {
    if (values.Name->empty()) {
        PopupManager::Instance()->ErrorPopup(Texts::Of("TEAM_NAME_CANNOT_BE_EMPTY"), Texts::Of("POPUP_TITLE_ERROR"),
                                             ComeBack());
        return false;
    }
    const auto isClean = [this](const TextInput& input) { return Censored(input.GetText()) == input.GetText(); };
    return isClean(*clanNameInput) && isClean(*clanDescriptionInput);
}

void CreateClanPopup::Describe(Description<CreateClanPopup>& d) {
    d.Field("form", &CreateClanPopup::form, Mark::Required);
    d.Field("priceText", &CreateClanPopup::priceText, Mark::Required);
    d.Method("OnCreatePressed", &CreateClanPopup::OnCreatePressed);
}

void ClanCreateMenuController::Describe(Description<ClanCreateMenuController>& d) {
    d.Base<CreateClanPopup>();
}

void CreateClanPopup::OnEnable() {
    RichTextExtensions::SetCurrencyText(*priceText, Shared::sharedData().Clans.CreatePrice);
    form->Begin({.Name = SuggestedName(),
                 .Location = "GLO",
                 .Badge = ClanManager::Instance()->GetBadgeIDList().at(0),
                 .Description = ""},
                true);
}

void CreateClanPopup::OnCreatePressed() {
    const ClanCreateRequest& values = form->Values();
    if (!values.Name->empty() && Texts::Length(*values.Name) < values.minClanNamelength)
        return Explain(Texts::Format(Texts::Of("TOOLTIP_TEAM_NAME_MIN_CHARS"), values.minClanNamelength));
    if (!form->CheckTexts())
        return;
    if (!CurrencyManager::Instance()->CheckBalance(Currency::gems, Shared::sharedData().Clans.CreatePrice, true,
                                                   form->ComeBack()))
        return;
    if (User::Me()->HasClan())
        return Explain(Texts::Of("TOOLTIP_LEAVE_TEAM_BEFORE_JOINING"));

    const auto complete = [self = Ref(this), place = MenuPlace()](const HttpRequest& reply) {
        if (!reply.IsSuccess())
            return;
        if (!place.IsLeft())
            MenuStateController::OpenMenu(Menus::clan);
        ClanInfoMessage::Send(ClanInfoMessage::CreatedType);
        ClanManager::UpdateUserClanPrefs();
        if (self)
            self->TellCreated(ClanManager::OwnName());
    };
    Backend::Instance()->CreateClan(values, Backend::WithPopup(complete, ErrorOf(*form, "TEAM_CREATE_FAILED")));
}

void EditClanPopup::Describe(Description<EditClanPopup>& d) {
    d.Field("form", &EditClanPopup::form, Mark::Required);
    d.Method("OnSavePressed", &EditClanPopup::OnSavePressed);
}

void EditClanPopup::OnEnable() {
    const Clan clan = User::Me()->Clan.value_or(Clan());
    form->Begin({clan.Name, clan.Location, clan.Badge, clan.Emblem, clan.Description, clan.MinRank, clan.ClanType},
                User::Me()->IsClanLeader());
}

void EditClanPopup::OnSavePressed() {
    if (!User::Me()->Clan || !form->CheckTexts())
        return;
    const ClanCreateRequest& values = form->Values();
    Clan clan = *User::Me()->Clan;
    clan.Name = *values.Name;
    clan.Location = *values.Location;
    clan.Badge = *values.Badge;
    clan.Emblem = values.Emblem;
    clan.Description = *values.Description;
    clan.MinRank = values.MinRank;
    clan.ClanType = values.Type;
    const auto complete = [place = MenuPlace()](const HttpRequest& reply) {
        if (!reply.IsSuccess())
            return;
        if (!place.IsLeft())
            MenuStateController::OpenMenu(Menus::clan);
        ClanInfoMessage::Send(ClanInfoMessage::ChangedSettingsType);
        ClanChatHelper::Instance()->RemoteClanUpdate();
    };
    Backend::Instance()->ChangeClanSettings(clan, Backend::WithPopup(complete, ErrorOf(*form, "TEAM_SETTINGS_FAILED")));
}
